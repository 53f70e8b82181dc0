/*
 * Turns the item sheets into records and fills the numbered placeholders in equipment texts.
 * Equipment and secret books pass through one template that enters each record in containers of
 * its own type and in the shared item containers, to which the item sheet then adds. The Create
 * functions build records from rows, and the SetReference functions later turn stored IDs into
 * pointers, so the records they look up must exist by then. Running sums are worked out at load,
 * and the text functions only pick one by limit-break count.
 */
#include "masterdata/Items.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "engine/Numbers.h"
#include "masterdata/Data.h"

namespace Orvane {

namespace {
/// The list of the bag that shows items of this kind.
DataItemType GetCategory(Define::ItemType type) {
  using enum Define::ItemType;
  switch (type) {
    case EvolutionMaterial: return DataItemType::EvolutionMaterial;
    case StrengtheningMaterial:
    case EquipmentMaterial:
    case SkillReleaseMaterial: return DataItemType::StrengtheningMaterial;
    case GachaTicket: return DataItemType::GachaTicket;
    case Boost: return DataItemType::BoostItem;
    case Ranking: return DataItemType::Ranking;
    case Trophy: return DataItemType::Trophy;
    case Other:
    case Recycle:
    case EventMap: return DataItemType::OtherItem;
    default: return DataItemType::Num;
  }
}
}  // namespace

// Empties only the category lists, since clearing the other two would drop the equipment and books
// entered before.
void ItemInfo::Create(CategoryLists& lists, RecordList<ItemInfo>& list, RecordMap<ItemInfo>& dictionary) {
  for (auto& category : lists) category.clear();
  ReadTable(GetSheetName(DataType::ItemInfo), Columns(), [&](Rows& row) {
    auto* item = MakeRecord<ItemInfo>();
    row.Read(item, ITEM);
    if (item->type == Define::ItemType::SecretBook) item->detail.clear();
    Enter(row, item, list, dictionary);
    // A type without a case in GetCategory gives Num, for which At finds no list. Such an item is
    // still entered in the flat list and the dictionary.
    if (RecordList<ItemInfo>* category = lists.At(GetCategory(item->type))) category->push_back(item);
  });
}

void ItemInfo::SetReference(const RecordList<ItemInfo>& list) {
  for (ItemInfo* item : list)
    if (item->recycleItemID != -1) item->recycleItemInfo = Data::GetItemInfo(item->recycleItemID);
}

// Equipment

namespace {
// Clears the two containers of type T but only adds to the shared item containers, which other
// sheets fill too.
template <class T, class Read>
void CreateItems(DataType dataType, RecordList<T>& list, RecordMap<T>& dictionary, RecordList<ItemInfo>& itemInfoList,
                 RecordMap<ItemInfo>& itemInfoDictionary, Read&& read) {
  list.clear();
  dictionary.clear();
  ReadTable(GetSheetName(dataType), T::Columns(), [&](Rows& row) {
    auto* item = MakeRecord<T>();
    read(row, *item);
    Enter(row, item, list, dictionary, itemInfoList, itemInfoDictionary);
  });
}

/// What a placeholder shows: a gain bears its sign.
std::string Signed(int32_t value) { return value > 0 ? "+" + engine::ToText(value) : engine::ToText(value); }

// The count is clamped to 0 to 4, so 7 reads the last total and -1 the first.
int32_t At(const std::array<int32_t, EquipmentInfo::LIMIT_BREAK_NUM>& values, int32_t limitBreakCount) {
  return values[std::clamp(limitBreakCount, 0, EquipmentInfo::LIMIT_BREAK_NUM - 1)];
}

/// "${20}" stands for the attribute, or for whatever else the condition names.
std::string ReplaceCondition(std::string_view text, const EquipmentInfo::Effect& effect) {
  constexpr int32_t CONDITION = 20;
  const std::string& argument = effect.specialConditionArgument[0];
  // A numeric argument such as "2" is looked up in the attribute list, and one that does not parse
  // is put in as it stands.
  const auto attribute = engine::ParseNumber<int32_t>(argument);
  return attribute ? Data::ReplaceText(text, CONDITION, DataListType::Attribute, *attribute)
                   : Data::ReplaceText(text, CONDITION, argument);
}

// With three effects the placeholders are 0 to 2 for normal values, 5 to 7 for special values and
// 8 to 10 for targets. A fourth effect would make the last special value collide with the first
// target at 8.
constexpr int32_t SPECIAL_VALUES = 5;  // the placeholders of special values begin here
constexpr int32_t TARGETS = 8;         // and those of what an effect corrects here
}  // namespace

void EquipmentInfo::CreateEquipment(RecordList<EquipmentInfo>& list, RecordMap<EquipmentInfo>& dictionary,
                                    RecordList<ItemInfo>& itemInfoList, RecordMap<ItemInfo>& itemInfoDictionary) {
  CreateItems(DataType::EquipmentInfo, list, dictionary, itemInfoList, itemInfoDictionary,
              [](Rows& row, EquipmentInfo& equipment) { equipment.SetData(row); });
}

void EquipmentInfo::SetData(Rows& row) {
  row.Read(this, EQUIPMENT);
  type = Define::ItemType::Equipment;
  // The ten-thousands digit of the ID picks the type: 120345 / 10000 is 12, and 12 % 10 is 2, a
  // Grove.
  switch (ID / 10000 % 10) {
    case 1: equipmentType = Define::EquipmentType::Pendant; break;
    case 2: equipmentType = Define::EquipmentType::Grove; break;
    case 3: equipmentType = Define::EquipmentType::Misanga; break;
    default: equipmentType = Define::EquipmentType::Shoes; break;
  }
  for (Effect& effect : effects) {
    // Steps of 10, 5, 5, 0, 0 become totals of 10, 15, 20, 20, 20.
    std::partial_sum(effect.normalValues.begin(), effect.normalValues.end(), effect.normalValuesTotal.begin());
    std::partial_sum(effect.specialValues.begin(), effect.specialValues.end(), effect.specialValuesTotal.begin());
  }
  // Must run once for each read, as a second pass would turn the flags back into marks.
  for (bool* suits :
       {&conditionAttributeWind, &conditionAttributeForest, &conditionAttributeFire, &conditionAttributeMountain,
        &conditionPositionFW, &conditionPositionMF, &conditionPositionDF, &conditionPositionGK})
    *suits = !*suits;
}

std::string EquipmentInfo::GetReplacedText(int32_t limitBreakCount) const {
  std::string text = detail;
  for (int32_t n = 0; n < EQUIPMENT_EFFECT_NUM; ++n) {
    // Effect n owns placeholders n and n + 5, so one detail text can show all three effects. With
    // totals 10, 15, 20, 20, 20 a count of 2 shows "+20".
    text = Data::ReplaceText(text, n, Signed(At(effects[n].normalValuesTotal, limitBreakCount)));
    text = Data::ReplaceText(text, n + SPECIAL_VALUES, Signed(At(effects[n].specialValuesTotal, limitBreakCount)));
  }
  return ReplaceCondition(text, effects[0]);
}

std::string EquipmentInfo::Effect::GetEffectText(int32_t limitBreakCount) const {
  // typeArgument is a number in one of two lists, and the effect type decides which.
  const DataListType targets = type == Define::EquipmentEffectType::SpecialMoveRangeRate
                                   ? DataListType::SpecialMoveType
                                   : DataListType::CharacterParameterType;
  std::string text = effectText;
  // Each n gets this effect's own values, so the text may use any of the three numbers.
  for (int32_t n = 0; n < EQUIPMENT_EFFECT_NUM; ++n) {
    text = Data::ReplaceText(text, n + TARGETS, targets, typeArgument);
    text = Data::ReplaceText(text, n, Signed(At(normalValuesTotal, limitBreakCount)));
    text = Data::ReplaceText(text, n + SPECIAL_VALUES, Signed(At(specialValuesTotal, limitBreakCount)));
  }
  return ReplaceCondition(text, *this);
}

void EquipmentExpTableInfo::Create(RecordMap<EquipmentExpTableInfo>& dictionary) {
  dictionary.clear();
  const EquipmentExpTableInfo* before = nullptr;
  ReadTable(GetSheetName(DataType::EquipmentExpTableInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<EquipmentExpTableInfo>();
    row.Read(record);
    // A total is the previous row's total plus its requirement, so requirements of 100, 200, 300
    // give totals of 0, 100, 300. The rows must therefore stand in ascending order of count.
    if (before != nullptr)
      for (size_t type = 0; type < record->equipmentTypes.size(); ++type)
        std::ranges::transform(before->equipmentTypes.values[type].requiredExps,
                               before->equipmentTypes.values[type].totaldExps,
                               record->equipmentTypes.values[type].totaldExps.begin(), std::plus());
    Enter(row, record, dictionary);
    before = record;
  });
}

// Secret books

void SecretBookInfo::CreateSecretBook(RecordList<SecretBookInfo>& list, RecordMap<SecretBookInfo>& dictionary,
                                      RecordList<ItemInfo>& itemInfoList, RecordMap<ItemInfo>& itemInfoDictionary) {
  CreateItems(DataType::SecretBookInfo, list, dictionary, itemInfoList, itemInfoDictionary,
              [](Rows& row, SecretBookInfo& book) {
                // The type and effect type are not marked for the book sheet, so both are set in
                // code.
                row.Read(&book, BOOK);
                book.type = Define::ItemType::SecretBook;
                book.itemEffectType = Define::ItemEffectType::SecretBook;
              });
}

void SecretBookInfo::SetReference(const RecordList<SecretBookInfo>& list) {
  for (SecretBookInfo* book : list) book->specialMoveInfo = Data::GetSpecialMoveInfo(book->specialMoveID);
}

// The bag, fields and badges

void BelongingsInfo::Create(BelongingsInfo*& belongingsInfo) {
  ReadTable(GetSheetName(DataType::BelongingsInfo), Columns(), [&](Rows& row) {
    // Rows numbered above 0 are passed over, and with no rows at all the caller's pointer stays as
    // it was.
    if (row.no > 0) return;
    auto* record = MakeRecord<BelongingsInfo>();
    row.Read(record);
    belongingsInfo = record;
  });
}

FixedItemListInfo::ItemData FixedItemListInfo::GetItemData(int32_t itemID) const {
  const auto slot = std::ranges::find(gimmickIDs, itemID) - gimmickIDs.begin();
  // -1 is ruled out first because it could match an unused slot, and a failed search gives slot 4.
  // Either way the default ItemData with itemID -1 comes back.
  if (itemID == -1 || slot == ITEM_NUM) return {};
  return {itemID, popCountMin[slot], popCountMax[slot], popCountLimit[slot], entryCoutnLimit[slot]};
}

void StickerInfo::Create(RecordMap<StickerInfo>& dictionary,
                         engine::OrderedMap<Define::StickerType, RecordList<StickerInfo>>& listDictionary) {
  // Both containers are cleared once, ahead of the loop, so that the second sheet adds to the
  // first.
  dictionary.clear();
  listDictionary.clear();
  for (DataType dataType : {DataType::StickerEmblemInfo, DataType::StickerCharacterInfo}) {
    ReadTable(GetSheetName(dataType), Columns(), [&](Rows& row) {
      auto* sticker = MakeRecord<StickerInfo>();
      row.Read(sticker);
      Enter(row, sticker, dictionary);
      listDictionary[sticker->type].push_back(sticker);
    });
  }
}

}  // namespace Orvane
