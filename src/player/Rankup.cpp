/*
 * Plans and carries out a character's rise in rank. The constructor of RankupPlan finds the cost
 * of the next rank, then gathers the fitting materials the player owns, then chooses as many as
 * are needed; each step builds on the one before. After that the choice changes only in the plan,
 * and nothing here consumes points or materials. Rising with stocked copies goes without a plan:
 * the functions at the end tell the ranks within reach and the limit break experience, which is
 * handed to Rankup.
 */
#include "player/Rankup.h"

#include "engine/Wrap.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"

#include <algorithm>
#include <limits>
#include <ranges>

namespace Orvane {

namespace {

/// Places in `ItemInfo::itemEffectTypeParam`. The first three are also the needs in their order.
enum : size_t { PARAM_RARITY, PARAM_FIELD_POSITION, PARAM_ATTRIBUTE, PARAM_OWNER };

// The first parameter that is not -1 decides, so an item with both a rank and an element counts
// for the rank. Parameters of -1, 2, -1 give need 1. When all three are -1 the result is 3, which
// matches no need.
size_t NeedOf(const ItemInfo& item) {
  const auto& params = item.itemEffectTypeParam;
  return static_cast<size_t>(
      std::find_if(params.begin(), params.begin() + PARAM_OWNER, [](int32_t param) { return param != -1; }) - params.begin());
}

/// Materials for positions come in grades, which the last digit of their number tells.
int32_t GradeOf(const EvolutionInfo& cost) {
  // The first item of the cost that names a position decides: a number ending in 3 asks for grade
  // 3. Without one the grade is -1, which no last digit equals, so no material for positions fits.
  for (const NeedItem& need : cost.needItems)
    if (const ItemInfo* item = Data::GetItemInfo(need.itemID);
        item != nullptr && item->itemEffectTypeParam[PARAM_FIELD_POSITION] != -1)
      return item->ID % 10;
  return -1;
}

/// Some are for one event, one character or one club alone.
bool IsFor(const CharacterInfo& info, int32_t owner) {
  // An owner that is no event is compared with the character's ID when its number is that of a
  // character, and otherwise with the club.
  if (owner == -1) return true;
  if (Data::GetEventInfo(owner) != nullptr) return owner == info.eventID;
  const Reward::Type type = Reward::GetType(owner);
  return owner == (type == Reward::Type::Character || type == Reward::Type::CharacterBase ? info.ID : info.affiliationNo);
}

}  // namespace

RankupPlan::RankupPlan(const CharacterEntity& character) : f_levelReached(character.level() >= Define::RANKUP_ENABLE_LEVEL) {
  // Leaving early keeps the cost null and the materials empty. GetNeed reads the cost without a
  // check, so whoever asks about needs has to look at the cost first.
  if (character.info() == nullptr || character.rarity() > Define::Rarity::A) return;
  const CharacterEvolutionInfo* step =
      Data::GetCharacterEvolutionInfo(character.info()->evolutionMaterialIDs[static_cast<size_t>(character.rarity())]);
  if (step == nullptr) return;
  f_cost = &step->evolutionInfo;
  FindMaterials(character);
  SelectMax();
}

void RankupPlan::FindMaterials(const CharacterEntity& character) {
  const CharacterInfo& info = *character.info();
  const int32_t grade = GradeOf(*f_cost);
  const auto fits = [&](const ItemInfo& item) {
    const auto& params = item.itemEffectTypeParam;
    // A parameter of -1 sets no condition.
    const auto is = [&](size_t param, int32_t value) { return params[param] == -1 || params[param] == value; };
    return is(PARAM_RARITY, +character.rarity() + 1) && is(PARAM_FIELD_POSITION, +info.fieldPosition) &&
           is(PARAM_ATTRIBUTE, +info.attribute) && (params[PARAM_FIELD_POSITION] == -1 || item.ID % 10 == grade) &&
           IsFor(info, params[PARAM_OWNER]);
  };
  // Going need by need keeps the materials grouped, and within a need the last of the master data
  // come first. This order also decides what SelectMax takes first and what falls away once the
  // list is full.
  for (size_t need = 0; need < NEED_NUM; ++need)
    for (const ItemInfo* item : std::views::reverse(Data::GetItemInfoList())) {
      if (item->itemEffectType != Define::ItemEffectType::RarityUp || NeedOf(*item) != need || !fits(*item)) continue;
      const int32_t num = Reward::GetNumPossessions(item->ID);
      if (num > 0 && f_materials.size() < MATERIAL_MAX) f_materials.push_back({item, need, num});
    }
}

int32_t RankupPlan::GetNumSelects(size_t need) const {
  int32_t sum = 0;
  for (const Material& material : f_materials)
    if (material.need == need) sum += material.numSelects;
  return sum;
}

StrengtheningMaterials RankupPlan::GetSelection() const {
  StrengtheningMaterials selection;
  for (const Material& material : f_materials)
    if (material.numSelects > 0) selection.push_back({material.item->ID, material.numSelects});
  return selection;
}

bool RankupPlan::HasPoints() const {
  return f_cost != nullptr && Reward::GetNumPossessions(Define::ITEM_ID_POINT) >= f_cost->needPoint;
}

bool RankupPlan::CanRankup() const {
  // HasPoints is also false without a cost, so the loop below never reads a null one.
  if (!HasPoints() || !f_levelReached) return false;
  for (size_t need = 0; need < NEED_NUM; ++need)
    if (!IsSatisfied(need)) return false;
  return true;
}

// Choosing

void RankupPlan::SelectMax() {
  // All counts must be zero before the first is chosen, because GetMissing sums over every
  // material of a need. With 10 needed and 6 and 8 owned, the first gives 6 and the second min(8,
  // 4) = 4.
  for (Material& material : f_materials) material.numSelects = 0;
  for (Material& material : f_materials) material.numSelects = std::min(material.num, GetMissing(material.need));
  for (size_t need = 0; need < NEED_NUM; ++need) f_maxSelects[need] = GetNumSelects(need);
}

bool RankupPlan::IsChanged() const {
  for (size_t need = 0; need < NEED_NUM; ++need)
    if (GetNumSelects(need) != f_maxSelects[need]) return true;
  return false;
}

void RankupPlan::Add(size_t index) {
  Material& material = f_materials.at(index);
  // When all that are owned are chosen, or nothing is missing, the count falls back to 0.
  const bool more = material.numSelects < material.num && GetMissing(material.need) > 0;
  material.numSelects = more ? material.numSelects + 1 : 0;
}

void RankupPlan::Remove(size_t index) {
  Material& material = f_materials.at(index);
  const auto restricted = [](const Material& entry) { return entry.item->itemEffectTypeParam[PARAM_OWNER] != -1; };
  if (material.numSelects > 0) {
    --material.numSelects;
  } else if (!restricted(material)) {
    material.numSelects = std::min(material.num, GetMissing(material.need));
  } else {
    // What few can use goes first: the others make room for it.
    material.numSelects = std::min(material.num, GetNeed(material.need));
    // The material has just taken all it can, so the sum may be too high, and each unrestricted
    // one gives back at most what it has. With 10 needed, 6 chosen here and 8 and 2 in the others,
    // the excess of 6 turns 8 into 2 and leaves the last alone.
    for (Material& other : f_materials)
      if (other.need == material.need && !restricted(other))
        other.numSelects -= std::clamp(-GetMissing(material.need), 0, other.numSelects);
    // An excess that remains comes from other restricted materials, which keep their share. If
    // another holds 7 of 10, the 6 here shrink to 3.
    material.numSelects -= std::max(-GetMissing(material.need), 0);
  }
}

bool RankupPlan::Select(const StrengtheningMaterials& selection) {
  for (Material& material : f_materials) material.numSelects = 0;
  for (const auto& [itemID, num] : selection) {
    const auto found = std::ranges::find(f_materials, itemID, [](const Material& material) { return material.item->ID; });
    // Counts already chosen are taken off, so an item listed twice is held to what is owned and
    // needed in total. A refusal leaves the entries before it chosen. Too few are no reason to
    // refuse; CanRankup finds that out.
    if (found == f_materials.end() || num < 1 || num > std::min(found->num - found->numSelects, GetMissing(found->need)))
      return false;
    found->numSelects += static_cast<int32_t>(num);
  }
  return true;
}

// Rising

std::vector<Define::Rarity> GetStockedRarities(const CharacterEntity& character) {
  std::vector<Define::Rarity> rarities;
  for (int32_t rarity = +character.rarity() + 1; rarity <= +Define::Rarity::S; ++rarity)
    if (character.GetStock(static_cast<Define::Rarity>(rarity)) != nullptr)
      rarities.push_back(static_cast<Define::Rarity>(rarity));
  return rarities;
}

// Copies count by their own rank, above the present one and up to the new one. If the present rank
// is worth 10, the next 20 and the new one 40, two copies of the next and one of the new give 10 +
// 40 + 40 - 40 = 50. The sum is kept in 64 bits and cut to the 32-bit limit at the end.
int32_t GetRankupLimitBreakExp(CharacterEntity& character, Define::Rarity rarity) {
  const LimitBreakExpTableInfo* first = Data::GetLimitBreakExpTableInfo(0);
  if (first == nullptr) return 0;
  int64_t exp = first->requiredExp[character.rarity()];
  for (const auto& [characterID, stock] : character.GetStockDictionary()) {
    const CharacterInfo* copy = Data::GetCharacterInfo(characterID);
    if (copy == nullptr || copy->rarity <= +character.rarity() || copy->rarity > +rarity) continue;
    exp += int64_t{stock->num} * first->requiredExp[static_cast<Define::Rarity>(copy->rarity)];
  }
  // The one that makes the rank.
  if (character.GetStock(rarity) != nullptr) exp -= first->requiredExp[rarity];
  return static_cast<int32_t>(std::min<int64_t>(exp, std::numeric_limits<int32_t>::max()));
}

void Rankup(CharacterEntity& character, Define::Rarity rarity, int32_t limitBreakExp) {
  // Read before the rise, so the final value is the old experience plus the gain, whatever the
  // steps between do to it.
  const int32_t before = character.limitBreakExp();
  character.IncreaseRarity(rarity, Reward::Route::CharacterRarityUp, false);
  character.SetLevelCap(0);
  character.SetLimitBreakExp(engine::Wrap::Saturated(before, limitBreakExp));
}

}  // namespace Orvane
