/*
 * Builds, filters and sorts the lists of characters that team screens show, and answers small
 * questions about them. `GetOwnedCharacters` and `GetTeamMembers` make the base lists;
 * `GetListSort` passes one through a `Filter` and then sorts what is left by a single key. The
 * filter settings are words of bits, and for moves and skills a bit stands for a position in the
 * lists of `GetFilterableSpecialMoves` and `GetFilterableSkills`, so the order of those lists is
 * part of the settings' meaning.
 */
#include "screens/team/CharacterList.h"

#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "screens/team/TeamEdit.h"
#include "ui/Screens.h"

#include <algorithm>
#include <map>
#include <unordered_set>

namespace Orvane {

namespace {

// `GetSortButtonText` uses the sort type as an index into this table, so the order has to follow
// `CharacterSortType`.
constexpr std::array SORT_TEXTS{"SORT_TYPE_RANK", "SORT_TYPE_LEVEL", "SORT_TYPE_POWER", "SORT_TYPE_GETDATE", "SORT_TYPE_NAME",
                                "SORT_TYPE_INDEX", "SORT_TYPE_FAN", "SORT_TYPE_KICK", "SORT_TYPE_DRIBBLE", "SORT_TYPE_BLOCK",
                                "SORT_TYPE_CATCH", "SORT_TYPE_GP", "SORT_TYPE_TP", "SORT_TYPE_LIMITBREAK"};

/// The words of `CharacterSort::filter1`: one for each kind, a bit for each value.
enum Filter1 : size_t { SERIES, POSITION, ATTRIBUTE, RANK, STATUS, SEX, HIDE };
// The order gives the bit positions in the `STATUS` word: `CAN_RANK_UP` is bit 0, with the value
// 1, and `FAVORITE` is bit 3, with the value 8. Reordering would change the meaning of settings
// already made.
enum StatusBit : size_t { CAN_RANK_UP, CAN_OVERRIDE, EVENT_SKILL, FAVORITE };
enum HideBit : size_t { HIGH_LEVEL, MARKED_HIDDEN };
/// Values from here on are never filtered out.
constexpr int32_t SERIES_NUM = 11, POSITION_NUM = 4, ATTRIBUTE_NUM = 4, RANK_NUM = 6, SEX_NUM = 3;
// Level 50 itself already counts as high.
constexpr int32_t HIGH_LEVEL_MIN = 50;

// Words that are all zero mean that the filter is off, not that nothing may pass.
template <size_t N>
bool HasAnyBit(const std::array<int32_t, N>& words) {
  return std::ranges::any_of(words, [](int32_t word) { return word != 0; });
}

/// Among those that somebody can learn up to rank S.
template <class Fits>
bool KnowsSkill(const CharacterInfo& info, Fits fits) {
  return info.skillInfo != nullptr && std::ranges::any_of(info.skillInfo->skillList, [&](const CharacterSkillInfo::Skill& skill) {
    return skill.rarity <= Define::Rarity::S && fits(skill);
  });
}

/// What the filters ask for, looked up once for the whole list.
class Filter {
 public:
  // Sets are looked up only for filters that are in use. The sort settings are kept by reference
  // and have to outlive the filter.
  Filter(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort, bool book) : f_sort(sort) {
    if (HasAnyBit(sort.filter2)) FindAffiliations();
    if (HasAnyBit(specialMoveSort.filter5)) FindSpecialMoves(specialMoveSort);
    // Skill bits start at 0 in the book and at `FIRST_FILTER_BIT` elsewhere, so the same settings
    // read with the wrong `book` would pick other skills.
    if (HasAnyBit(sort.filter3)) FindSkills(book ? 0 : FIRST_FILTER_BIT);
  }

  bool Passes(const CharacterSortInfo& entry) const {
    const CharacterInfo& info = *entry.characterInfo;
    const CharacterEntity& character = *entry.characterSaveData;
    // An entry has to pass each of these tests. Series from 10 upwards share the last bit: series
    // 14 becomes 10.
    return PassesValue(SERIES, std::min(+info.series, SERIES_NUM - 1), SERIES_NUM) &&
           PassesValue(POSITION, +info.fieldPosition, POSITION_NUM) && PassesValue(ATTRIBUTE, +info.attribute, ATTRIBUTE_NUM) &&
           PassesValue(RANK, +character.rarity(), RANK_NUM) && PassesValue(SEX, +info.sex, SEX_NUM) && PassesStatus(character) &&
           !f_hiddenAffiliations.contains(info.affiliationNo) &&
           (!f_specialMoves || KnowsMove(character, *f_specialMoves)) && (!f_skills || HasSkill(info, character));
  }

 private:
  using IDs = std::unordered_set<int32_t>;

  bool Word(Filter1 kind, size_t bit) const { return (static_cast<uint32_t>(f_sort.filter1[kind]) >> bit & 1) != 0; }
  // A word of 0 lets everything through, and so does a value outside the range. With the word 5,
  // binary 101, and a count of 4, the values 0 and 2 pass, 1 and 3 do not, and 4 passes.
  bool PassesValue(Filter1 kind, int32_t value, int32_t count) const {
    return f_sort.filter1[kind] == 0 || value < 0 || value >= count || Word(kind, static_cast<size_t>(value));
  }

  // Unlike the values of one kind, of which any chosen one will do, these bits add up: a character
  // has to meet each one that is set. The search through the events comes last, after the cheaper
  // tests.
  bool PassesStatus(const CharacterEntity& character) const {
    if (Word(HIDE, HIGH_LEVEL) && character.level() >= HIGH_LEVEL_MIN) return false;
    if (Word(HIDE, MARKED_HIDDEN) && character.IsFlagEnabled(CharacterEntity::FlagType::FilterHide)) return false;
    if (Word(STATUS, CAN_RANK_UP) && !character.CanEvolution()) return false;
    if (Word(STATUS, CAN_OVERRIDE) && std::ranges::none_of(character.specialMoves(), [](const auto& move) { return move != nullptr && move->info != nullptr && WithinOverride(*move->info); })) return false;
    if (Word(STATUS, FAVORITE) && !character.favorite) return false;
    return !Word(STATUS, EVENT_SKILL) || FindSpecialSkillEvent(character) != nullptr;
  }

  static bool KnowsMove(const CharacterEntity& character, const IDs& moves) {
    return std::ranges::any_of(character.specialMoves(),
                               [&](const auto& move) { return move != nullptr && moves.contains(move->ID()); });
  }

  // With `releasedInclude` it is not enough that the character can learn the skill; it has to be
  // enabled as well.
  bool HasSkill(const CharacterInfo& info, const CharacterEntity& character) const {
    return KnowsSkill(info, [&](const CharacterSkillInfo::Skill& skill) {
      return f_skills->contains(skill.effectID) && (!f_sort.releasedInclude || character.IsSkllEnabled(skill.flagIndex));
    });
  }

  // A bit stands for the place in the affiliation list, counted from 0, not for the affiliation's
  // number. The unchosen ones are collected, so a number that is missing from the list still
  // passes.
  void FindAffiliations() {
    const auto& affiliations = Data::GetAffiliationInfoList();
    for (size_t i = 0; i < affiliations.size(); ++i)
      if (!HasBit(f_sort.filter2, i)) f_hiddenAffiliations.insert(affiliations[i]->no);
  }

  void FindSpecialMoves(const SpecialMoveSort& specialMoveSort) {
    // An empty set and no set differ: with an empty one nobody passes, while without one the moves
    // are not looked at.
    f_specialMoves.emplace();
    // The bit advances for each move, chosen or not, to stay in step with the list.
    for (size_t bit = FIRST_FILTER_BIT; const SpecialMoveInfo* move : GetFilterableSpecialMoves())
      if (HasBit(specialMoveSort.filter5, bit++)) f_specialMoves->insert(move->ID);
  }

  void FindSkills(size_t bit) {
    f_skills.emplace();
    for (const SkillInfo* skill : GetFilterableSkills())
      if (HasBit(f_sort.filter3, bit++)) f_skills->insert(skill->ID);
  }

  const CharacterSort& f_sort;
  IDs f_hiddenAffiliations;
  std::optional<IDs> f_specialMoves, f_skills;
};

// Name has no number and is sorted by `GetListSort` itself. An unknown type gives 0 for everybody,
// which leaves the order as it was, because the sort is stable.
int64_t SortValue(CharacterSortType sortType, const CharacterEntity& character) {
  using enum CharacterSortType;
  const CharacterParam& param = character.status().totalParam();
  switch (sortType) {
    case Rank: return +character.rarity();
    case Level: return character.level();
    case Power: return TeamParam::CalcCharacterPower(&character, true, TeamParam::CharacterPowerCalcType::ExcludeTeamCorrection);
    case GetDate: return character.latestAcquisitionDate;
    // A book code that cannot be read as a number counts as 0.
    case Index: return engine::ParseNumber<int32_t>(character.info()->bookCode).value_or(0);
    case Fan: return character.numFans;
    case Kick: return param.stepPointKick();
    case Dribble: return param.stepPointDribble();
    case Block: return param.stepPointBlock();
    case Catch: return param.stepPointCatch();
    case GP: return param.GP();
    case TP: return param.TP();
    case LimitBreakNum: return character.limitBreakCount();
    default: return 0;
  }
}

/// Equal ones stay in their order, whichever way the list runs.
template <class KeyOf>
void SortBy(CharacterSortInfoList& list, SortOrder order, KeyOf keyOf) {
  using Entry = std::pair<decltype(keyOf(*list.front())), std::shared_ptr<CharacterSortInfo>>;
  // Keys are worked out once for each entry, not at each comparison, which matters for power and
  // folded names. An empty list is fine, as `list.front()` above is used only for its type.
  std::vector<Entry> entries;
  entries.reserve(list.size());
  // `std::move` is just a cast here, so the key is still computed from a valid entry; the pointer
  // moves when the pair is built.
  for (auto& entry : list) entries.emplace_back(keyOf(*entry), std::move(entry));
  // Descending order swaps the operands. Reversing an ascending result would also turn round those
  // with equal keys.
  std::ranges::stable_sort(entries, [order](const Entry& a, const Entry& b) {
    return order == SortOrder::Ascend ? a.first < b.first : b.first < a.first;
  });
  std::ranges::transform(entries, list.begin(), [](Entry& entry) { return std::move(entry.second); });
}

}  // namespace

// Katakana from U+30A1 to U+30F6 lie 0x60 above their hiragana, so U+30AB becomes U+304B and both
// spellings compare as equal. Other characters, such as the long vowel mark U+30FC, stay as they
// are.
std::u16string FoldKana(std::string_view text) {
  std::u16string units = engine::ToUtf16(text);
  for (char16_t& unit : units)
    if (unit >= u'\u30A1' && unit <= u'\u30F6') unit = static_cast<char16_t>(unit - 0x60);
  return units;
}

// Only moves that can be filtered on at the present time are listed, by their reading. `Filter`
// counts its bits along this order, so whoever sets those bits has to use the same list.
std::vector<const SpecialMoveInfo*> GetFilterableSpecialMoves() {
  std::vector<std::pair<std::u16string, const SpecialMoveInfo*>> moves;
  for (const SpecialMoveInfo* move : Data::GetSpecialMoveInfoList())
    if (move->CanFilterOn(Work().GetUnixTime())) moves.emplace_back(FoldKana(move->phonetic), move);
  std::ranges::stable_sort(moves, {}, [](const auto& move) -> const std::u16string& { return move.first; });
  std::vector<const SpecialMoveInfo*> sorted;
  for (const auto& [name, move] : moves) sorted.push_back(move);
  return sorted;
}

std::vector<const SkillInfo*> GetFilterableSkills() {
  using Type = Define::SkillEffectType;
  std::vector<const SkillInfo*> skills;
  for (const SkillInfo* skill : Data::GetSkillInfoList()) {
    // A skill without effects counts as `None` and stays in the list. Otherwise the first effect
    // alone decides, and skills that begin with a plain parameter change are left out.
    const Type type = skill->effects.empty() ? Type::None : skill->effects.front().type;
    if (type != Type::ParameterRate && type != Type::ParameterFixed && skill->ID != -1 && skill->CanUse(Work().GetUnixTime()))
      skills.push_back(skill);
  }
  return skills;
}

bool HasSkillInSomeCharacter(int32_t skillID) {
  const auto* infos = Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None);
  return infos != nullptr && std::ranges::any_of(*infos, [skillID](const CharacterInfo* info) {
    return KnowsSkill(*info, [skillID](const CharacterSkillInfo::Skill& skill) { return skill.effectID == skillID; });
  });
}

// True when some override names the move among its conditions, so each condition of each override
// may have to be searched.
bool WithinOverride(const SpecialMoveInfo& specialMoveInfo) {
  const auto names = [&](const SpecialMoveOverrideConditionInfo* way) {
    return std::ranges::any_of(way->conditions,
                               [&](const auto& condition) { return condition.specialMoveID == specialMoveInfo.ID; });
  };
  return std::ranges::any_of(Data::GetSpecialMoveOverrideConditionInfoList(), names);
}

CharacterSortInfoList GetOwnedCharacters() {
  CharacterSortInfoList list;
  const auto* infos = Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None);
  if (infos == nullptr) return list;
  // The order is that of the master data; characters whom the player does not have are skipped.
  for (CharacterInfo* info : *infos)
    if (auto character = Work().serverSaveData->GetCharacterEntity(info->ID))
      list.push_back(std::make_shared<CharacterSortInfo>(CharacterSortInfo{0, info, std::move(character)}));
  return list;
}

CharacterSortInfoList GetTeamMembers(const TeamEntity& team) {
  CharacterSortInfoList members;
  // Free places are skipped, but each member keeps his real place number: with places 0 and 2
  // taken, the list has two entries, numbered 0 and 2.
  for (int32_t memberNo = 0; memberNo < Define::TEAM_MEMBER_NUM; ++memberNo)
    if (auto character = Work().serverSaveData->GetCharacterEntity(team.memberIDs[memberNo]))
      members.push_back(std::make_shared<CharacterSortInfo>(CharacterSortInfo{memberNo, character->info(), character}));
  return members;
}

CharacterSortInfoList GetListSort(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort,
                                  const CharacterSortInfoList& baseCharacterSortInfoList, bool book) {
  // What a team gives to its members is no merit of theirs.
  for (const auto& entry : baseCharacterSortInfoList) entry->characterSaveData->ResetTeamCorrection();
  // The result shares its entries with the base list, whose own order stays untouched.
  CharacterSortInfoList list;
  const Filter filter(sort, specialMoveSort, book);
  std::ranges::copy_if(baseCharacterSortInfoList, std::back_inserter(list),
                       [&](const auto& entry) { return filter.Passes(*entry); });
  const auto sortType = static_cast<CharacterSortType>(sort.sortType);
  if (sortType == CharacterSortType::Name)
    SortBy(list, sort.order, [](const CharacterSortInfo& entry) { return FoldKana(entry.characterInfo->sortName); });
  else
    SortBy(list, sort.order,
           [sortType](const CharacterSortInfo& entry) { return SortValue(sortType, *entry.characterSaveData); });
  return list;
}

CharacterSortInfoList GetShelfOrder(int32_t characterID) {
  const LocalSaveData& local = *Work().localSaveData;
  // A new rank or level may take somebody out of the filters or to another place, while the player is still among those he saw.
  const TeamEdit* page = Screens().teamEdit;
  // The first list that contains the character wins: that of the open team page, then the one made
  // from the saved settings, then everybody owned. All three are built before the first is
  // searched.
  for (const CharacterSortInfoList& list :
       {page != nullptr ? page->GetCharacterAllInfoList() : CharacterSortInfoList(),
        GetListSort(local.sort, local.specialMoveSort, GetOwnedCharacters(), false), GetOwnedCharacters()}) {
    const auto isHim = [characterID](const auto& entry) { return entry->characterInfo->ID == characterID; };
    if (std::ranges::any_of(list, isHim)) return list;
  }
  // Reached when the character is in none of the lists, not even among those owned.
  return {};
}

void MarkAsSeen(int32_t characterID) {
  const auto character = Work().serverSaveData->GetCharacterEntity(characterID);
  if (character == nullptr || !character->brandNew) return;
  character->brandNew = false;
}

// The `HIDE` bits belong to `filter1` and count as a filter too; the sort type and the order do
// not.
bool IsFilterActive(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort) {
  return HasAnyBit(sort.filter1) || HasAnyBit(sort.filter2) || HasAnyBit(sort.filter3) || HasAnyBit(specialMoveSort.filter5);
}

std::string GetSortButtonText(CharacterSortType sortType) {
  // A negative type becomes a huge index, so the one comparison covers both ends and gives an
  // empty text.
  const auto index = static_cast<size_t>(sortType);
  return index < SORT_TEXTS.size() ? Data::GetText(SORT_TEXTS[index], true) : std::string();
}

// Returns the first fitting event in the dictionary's order, or null, which `PassesStatus` takes
// as having no event skill.
const EventInfo* FindSpecialSkillEvent(const CharacterEntity& character) {
  for (const auto& [ID, event] : Data::GetEventInfoDictionary())
    if (character.status().CanUseSpecialSkill(ID, true)) return event;
  return nullptr;
}

}  // namespace Orvane
