/*
 * Lets the player sort and filter characters on several pages. The constructors copy the stored
 * settings, the buttons change these copies, and Save writes them back, to the local save data or
 * to the criteria of the book. The part shared with SortDialog (order, key and `filter1`) is
 * worked on in `f_sort`, the rest in `f_characterSort` and `f_specialMoveSort`. Two lists depend
 * on other choices, the affiliations on the chosen series and the special moves on the buttons
 * above them, so a change there has to rebuild the list.
 */
#include "screens/team/TeamSort.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "screens/team/CharacterList.h"
#include "ui/MenuSprite.h"

#include <set>

namespace Orvane {

namespace {

using Detail = Define::SpecialMoveDetailType;

/// Behind the words of `ListSort::filter1`.
enum Word : size_t { SERIES = 0, AFFILIATION = 7, SKILL, SPECIAL_MOVE };
// Gives the bits 0 to 10. SeriesBit puts all later series on the last: 3 stays 3, 12 becomes
// min(12, 10) = 10.
constexpr int32_t SERIES_NUM = 11;
/// What follows is the name of a sign.
constexpr std::string_view TAG = "button_tag_";

/// The buttons above the special moves. Of the first two kinds those are offered that have one of the chosen values, of the
/// conditions those that meet all.
enum class Kind { Type, Attribute, Condition };
struct MoveFilter {
  std::string_view button;
  Kind kind;
  bool (*passes)(const SpecialMoveInfo& move);
};
template <Detail DETAIL>
bool IsDetail(const SpecialMoveInfo& move) { return move.IsSpecialMoveDetailType(DETAIL); }
template <Define::SpecialMoveType TYPE>
bool IsType(const SpecialMoveInfo& move) { return move.type == TYPE; }
template <Define::Attribute ATTRIBUTE>
bool IsAttribute(const SpecialMoveInfo& move) { return move.attribute == ATTRIBUTE; }
bool NeedsSeveral(const SpecialMoveInfo& move) {
  return std::ranges::any_of(move.specialMoveClipInfos,
                             [](const SpecialMoveClipInfo* clip) { return clip->numOfParticipants > 1; });
}
// The place in this table is the index into `filter4`, which Save writes to the save data. Moving
// an entry would give stored choices another meaning.
constexpr MoveFilter MOVE_FILTERS[] = {
    {"button_tag_shoot", Kind::Type, IsDetail<Detail::Shoot>},
    {"button_tag_longshoot", Kind::Type, IsDetail<Detail::LongShoot>},
    {"button_tag_dribble", Kind::Type, IsType<Define::SpecialMoveType::Dribble>},
    {"button_tag_block", Kind::Type, IsType<Define::SpecialMoveType::Block>},
    {"button_tag_catch", Kind::Type, IsDetail<Detail::Catch>},
    {"button_tag_punch", Kind::Type, IsDetail<Detail::Punch>},
    {"button_tag_wind", Kind::Attribute, IsAttribute<Define::Attribute::Wind>},
    {"button_tag_wood", Kind::Attribute, IsAttribute<Define::Attribute::Forest>},
    {"button_tag_fire", Kind::Attribute, IsAttribute<Define::Attribute::Fire>},
    {"button_tag_mountain", Kind::Attribute, IsAttribute<Define::Attribute::Mountain>},
    {"button_tag_none", Kind::Attribute, IsAttribute<Define::Attribute::Naught>},
    {"button_radio_0", Kind::Condition, [](const SpecialMoveInfo& move) { return move.statusCondition != -1; }},
    {"button_radio_1", Kind::Condition, [](const SpecialMoveInfo& move) { return move.IsExistenceCondition(); }},
    {"button_radio_2", Kind::Condition, NeedsSeveral},
    {"button_radio_3", Kind::Condition, WithinOverride},
};

/// The last one stands for all later ones.
int32_t SeriesBit(Define::Series series) { return std::min(+series, SERIES_NUM - 1); }
/// The player's characters, or all that there are.
std::vector<const CharacterInfo*> FindListed(bool all) {
  std::vector<const CharacterInfo*> listed;
  const auto* infos = Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None);
  if (infos == nullptr) return listed;
  std::ranges::copy_if(*infos, std::back_inserter(listed), [all](const CharacterInfo* info) {
    return all || Work().serverSaveData->characterDictionary.Contains(info->ID);
  });
  return listed;
}
uint32_t FindSeries(bool all) {
  // The last button is offered in any case, even if no listed character falls under it. A negative
  // series is left out below, since shifting by it would be undefined.
  uint32_t series = 1u << (SERIES_NUM - 1);
  for (const CharacterInfo* info : FindListed(all))
    if (+info->series >= 0) series |= 1u << SeriesBit(info->series);
  return series;
}

/// What can be said of characters whom nobody has.
constexpr CharacterSortType BOOK_KEYS[] = {CharacterSortType::Power, CharacterSortType::Name,    CharacterSortType::Index,
                                           CharacterSortType::Kick,  CharacterSortType::Dribble, CharacterSortType::Block,
                                           CharacterSortType::Catch, CharacterSortType::GP,      CharacterSortType::TP};

std::string_view TypeSign(const SpecialMoveInfo& move) {
  using enum Define::SpecialMoveType;
  switch (move.type) {
    case Dribble: return "game_special_icon_dribble";
    case Block: return "game_special_icon_block";
    case Keeper: return IsDetail<Detail::Punch>(move) ? "game_special_icon_punch" : "game_special_icon_catch";
    default: return move.longShoot ? "game_special_icon_longshoot" : "game_special_icon_shoot";
  }
}

}  // namespace

TeamSort::TeamSort()
    : SortDialog({}, Mode::Sort, static_cast<int32_t>(Mode::Num)), f_specialMoveSort(Work().localSaveData->specialMoveSort) {
  SetSort(Work().localSaveData->sort);
}

// Only a pointer to the book is kept, and Save writes through it, so the book must outlive the
// dialog. A non-null `f_book` also tells the other methods to list all characters and leave out
// the choices meant for owned ones.
TeamSort::TeamSort(CharacterCriteria& book, const CharacterSort& first)
    : SortDialog({}, Mode::Sort, static_cast<int32_t>(Mode::Num)), f_book(&book), f_first(first),
      f_specialMoveSort(book.specialMoveSort) {
  SetSort(book.sort);
}

void TeamSort::SetSort(const CharacterSort& sort) {
  // Order, key and `filter1` exist twice from here on. The choices are made in `f_sort`, and the
  // copy in `f_characterSort` is out of date until Save.
  f_characterSort = sort;
  f_sort = {sort.order, sort.sortType, sort.filter1};
}

// What there is to choose

void TeamSort::AddChoices() {
  const bool owned = f_book == nullptr;
  std::vector<CharacterSortType> keys(std::begin(BOOK_KEYS), std::end(BOOK_KEYS));
  if (owned) {
    // For owned characters the nine keys of the book are overwritten with the full range, 0 to Num
    // - 1.
    keys.resize(static_cast<size_t>(CharacterSortType::Num));
    for (size_t key = 0; key < keys.size(); ++key) keys[key] = static_cast<CharacterSortType>(key);
  }
  AddKeys(keys, GetSortButtonText);
  AddFilter({.word = SERIES, .heading = "FILTER_INDEX_SERIES", .count = SERIES_NUM, .list = DataListType::Series, .offered = FindSeries(!owned)});
  AddFilter({1, "FILTER_INDEX_POSITION", 4, DataListType::FieldPosition});
  AddFilter({2, "FILTER_INDEX_AFFILIATION", 4, DataListType::Attribute});
  if (owned) AddFilter({3, "FILTER_INDEX_RARITY", 6, DataListType::Rarity});
  if (owned) AddFilter({.word = 4, .heading = "FILTER_INDEX_STATUS", .texts = {"FILTER_CANEVOLUTION", "FILTER_CANOVERRIDE", "FILTER_EVENT", "FILTER_FAVORITE"}});
  AddFilter({5, "FILTER_INDEX_SEX", 3, DataListType::Sex});
  if (owned) AddFilter({.word = 6, .heading = "FILTER_INDEX_HIDE", .texts = {"FILTER_LV50", "FILTER_HIDE_SET"}});
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  for (const std::string_view part : {"text_released", "button_released"}) sprite.SetShown(owned, part);
  sprite.SetText(Data::GetText("FILTER_TEXT_NO_EXIST", true), "text_message");
  // The icon is named after the button: `button_tag_fire` gives `game_special_icon_fire`. The
  // radio buttons lack the prefix and are passed over.
  for (const MoveFilter& filter : MOVE_FILTERS)
    if (filter.button.starts_with(TAG))
      sprite.SetImage("game_special_icon_" + std::string(filter.button.substr(TAG.size())), {"sign", filter.button});
  ListAffiliations();
  ListSkills();
  ListSpecialMoves();
}

void TeamSort::ListAffiliations() {
  std::set<int32_t> listed;
  for (const CharacterInfo* info : FindListed(f_book != nullptr)) listed.insert(info->affiliationNo);
  const auto& all = Data::GetAffiliationInfoList();
  std::vector<std::pair<int32_t, Choice>> offered;
  // The bit of an affiliation is its index in the full list, but the order on screen follows its
  // number. With number 7 at index 0 and number 3 at index 1, the second is shown first and still
  // carries bit 1. If no series is chosen, none is excluded.
  for (size_t i = 0; i < all.size(); ++i)
    if (listed.contains(all[i]->no) && (f_sort.filter1[SERIES] == 0 || SortDialog::IsFilterOn(SERIES, SeriesBit(all[i]->series))))
      offered.emplace_back(all[i]->no, Choice{all[i]->name, static_cast<int32_t>(i), AFFILIATION});
  std::ranges::stable_sort(offered, {}, [](const auto& entry) { return entry.first; });
  std::vector<Choice> choices;
  for (auto& [no, choice] : offered) choices.push_back(std::move(choice));
  SetChoices(Mode::Filtering2, std::move(choices));
}

void TeamSort::ListSkills() {
  std::vector<Choice> choices;
  for (size_t bit = FIRST_FILTER_BIT; const SkillInfo* skill : GetFilterableSkills())
    choices.push_back({skill->name, static_cast<int32_t>(bit++), SKILL});
  SetChoices(Mode::Filtering3, std::move(choices));
}

void TeamSort::ListSpecialMoves() {
  std::vector<Choice> choices;
  for (size_t bit = FIRST_FILTER_BIT; const SpecialMoveInfo* move : GetFilterableSpecialMoves()) {
    const auto attribute = static_cast<size_t>(move->attribute);
    const std::string_view sign =
        attribute < std::size(Data::SpecialMoveImageNames) ? Data::SpecialMoveImageNames[attribute] : std::string_view();
    if (IsOffered(*move)) choices.push_back({move->name, static_cast<int32_t>(bit), SPECIAL_MOVE, {TypeSign(*move), sign}});
    // Counts refused moves as well, because the bit belongs to the place in the full list. If the
    // first is refused and the second offered, the second still has FIRST_FILTER_BIT + 1, as Save
    // expects.
    ++bit;
  }
  f_menuSprites[SPRITE_DIALOG]->SetShown(choices.empty(), "text_message");
  SetChoices(Mode::Filtering4, std::move(choices));
}

bool TeamSort::IsOffered(const SpecialMoveInfo& move) const {
  // A kind refuses a move if one of its buttons is chosen and the move passes one that is not.
  // With only fire chosen, a wind move passes the unchosen wind test and is dropped; with no
  // attribute chosen `any` stays false and the kind refuses nothing.
  for (const Kind kind : {Kind::Type, Kind::Attribute}) {
    bool any = false, refused = false;
    for (size_t i = 0; i < std::size(MOVE_FILTERS); ++i) {
      if (MOVE_FILTERS[i].kind != kind) continue;
      any |= f_specialMoveSort.filter4[i];
      refused |= !f_specialMoveSort.filter4[i] && MOVE_FILTERS[i].passes(move);
    }
    if (any && refused) return false;
  }
  // Conditions work the other way: each chosen one must pass, and those not chosen have no say.
  for (size_t i = 0; i < std::size(MOVE_FILTERS); ++i)
    if (MOVE_FILTERS[i].kind == Kind::Condition && f_specialMoveSort.filter4[i] && !MOVE_FILTERS[i].passes(move)) return false;
  return true;
}

// What is chosen

void TeamSort::ToggleFilter(size_t word, int32_t value) {
  const auto bit = static_cast<size_t>(value);
  switch (word) {
    case AFFILIATION: return FlipBit(f_characterSort.filter2, bit);
    case SKILL: return FlipBit(f_characterSort.filter3, bit);
    case SPECIAL_MOVE: return FlipBit(f_specialMoveSort.filter5, bit);
    default: SortDialog::ToggleFilter(word, value);
  }
  // The three words above have returned already. Another series changes which affiliations may be
  // shown, so their list is made anew; bits set in `filter2` stay until Save sorts them out.
  if (word == SERIES) ListAffiliations();
}

bool TeamSort::IsFilterOn(size_t word, int32_t value) const {
  const auto bit = static_cast<size_t>(value);
  switch (word) {
    case AFFILIATION: return HasBit(f_characterSort.filter2, bit);
    case SKILL: return HasBit(f_characterSort.filter3, bit);
    case SPECIAL_MOVE: return HasBit(f_specialMoveSort.filter5, bit);
    default: return SortDialog::IsFilterOn(word, value);
  }
}

void TeamSort::UpdateImages() {
  SortDialog::UpdateImages();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetSwitchImageNo(!f_characterSort.releasedInclude, "button_released");
  for (size_t i = 0; i < std::size(MOVE_FILTERS); ++i)
    sprite.SetShown(f_specialMoveSort.filter4[i], {"chosen", MOVE_FILTERS[i].button});
}

void TeamSort::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto* filter = std::ranges::find(MOVE_FILTERS, buttonName, &MoveFilter::button);
  if (filter != std::end(MOVE_FILTERS)) {
    bool& chosen = f_specialMoveSort.filter4[static_cast<size_t>(filter - MOVE_FILTERS)];
    chosen = !chosen;
    ListSpecialMoves();
  } else if (buttonName == "button_released") {
    f_characterSort.releasedInclude = !f_characterSort.releasedInclude;
  } else {
    return SortDialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
  }
  UpdateImages();
}

void TeamSort::Reset() {
  SetSort(f_first);
  f_specialMoveSort = {};
  // Both lists follow from what was just reset. The skills depend on no choice and can stay.
  ListAffiliations();
  ListSpecialMoves();
}

void TeamSort::ResetPage() {
  switch (GetMode()) {
    case Mode::Filtering2: f_characterSort.filter2 = {}; return;
    case Mode::Filtering3:
      f_characterSort.filter3 = {};
      f_characterSort.releasedInclude = false;
      return;
    case Mode::Filtering4:
      f_specialMoveSort = {};
      return ListSpecialMoves();
    default: break;
  }
  // The sort page takes back order and key and keeps the filters; a filter page that gets here
  // does the reverse.
  if (GetMode() == Mode::Sort) f_sort = {f_first.order, f_first.sortType, f_sort.filter1};
  else f_sort.filter1 = {};
  ListAffiliations();
}

void TeamSort::Save() {
  // What the lists no longer offer would filter without being seen.
  const auto& affiliations = Data::GetAffiliationInfoList();
  // An affiliation whose series is not chosen loses its bit. With only series 3 chosen, one of
  // series 12 counts as bit 10, which is off, so it is dropped. With no series chosen, nothing is.
  for (size_t i = 0; i < affiliations.size(); ++i)
    if (f_sort.filter1[SERIES] != 0 && HasBit(f_characterSort.filter2, i) &&
        !SortDialog::IsFilterOn(SERIES, SeriesBit(affiliations[i]->series)))
      FlipBit(f_characterSort.filter2, i);
  for (size_t bit = FIRST_FILTER_BIT; const SpecialMoveInfo* move : GetFilterableSpecialMoves()) {
    // The counter runs over all moves as in ListSpecialMoves, or the wrong bit would be flipped.
    // As HasBit is asked first, the flip can only clear.
    if (HasBit(f_specialMoveSort.filter5, bit) && !IsOffered(*move)) FlipBit(f_specialMoveSort.filter5, bit);
    ++bit;
  }
  // Must come before both ways of storing below, or the order, key and `filter1` from before the
  // dialog would be saved.
  std::tie(f_characterSort.order, f_characterSort.sortType, f_characterSort.filter1) =
      std::tie(f_sort.order, f_sort.sortType, f_sort.filter1);
  if (f_book != nullptr) {
    *f_book = {f_characterSort, f_specialMoveSort};
    return;
  }
  Work().localSaveData->sort = f_characterSort;
  Work().localSaveData->specialMoveSort = f_specialMoveSort;
  Work().localSaveData->Save(true);
}

}  // namespace Orvane
