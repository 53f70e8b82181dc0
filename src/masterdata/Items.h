/*
 * Declares the records for items and for the bag, drops, field items, stickers and stamps around
 * them. Fields marked COLUMN take their value from a sheet row, while unmarked ones are worked out
 * or linked afterwards. Equipment and secret books derive from ItemInfo, so they can stand in the
 * same item list, and bit masks tell which of the common columns their own sheets give. Static
 * Create functions fill containers passed in by the caller, and SetReference functions follow once
 * records can be looked up by ID.
 */
#pragma once

#include "masterdata/Characters.h"
#include "masterdata/Rewards.h"

namespace Orvane {

// Only a pointer to it is held, so the full type is not needed here.
struct SpecialMoveInfo;

/// Anything that is held in a count. Equipment and secret books are items too, with sheets of their own.
struct ItemInfo : Period {
  SHEET(160, ItemInfo, Common, "item_info")
  static constexpr int EVEMT_ID_NUM = 10;
  static constexpr int ITEM_EFFECT_PARAM_NUM = 6;
  // One bit for each sheet, so a column can name several, as in ITEM | EQUIPMENT. A field whose
  // mask leaves a sheet out gets no value from that sheet.
  static constexpr uint32_t ITEM = 1;
  static constexpr uint32_t EQUIPMENT = 2;
  static constexpr uint32_t BOOK = 4;

  using CategoryLists = engine::EnumArray<DataItemType, RecordList<ItemInfo>>;

  static std::span<const Column> Columns();
  /// The flat list and the dictionary hold equipment and secret books already.
  static void Create(CategoryLists& lists, RecordList<ItemInfo>& list, RecordMap<ItemInfo>& dictionary);
  // Links recycleItemInfo, so it must follow the loading of the items that can be named there.
  static void SetReference(const RecordList<ItemInfo>& list);
  static void SetEventTime(const RecordList<ItemInfo>& list) { OverridePeriods(list, Define::PeriodType::Item); }

  COLUMN(ID) int32_t ID = 0;
  // Equipment and books have their type set in code.
  COLUMN_FOR(ITEM, ITEM_TYPE) Define::ItemType type{};
  COLUMN(SORT) int32_t sort = 0;
  COLUMN_FOR(ITEM, SERVER_UNIQUE_ID) int32_t serverUniqueID = -1;  // the backend's number for it
  COLUMN(NAME) std::string name;
  COLUMN(DETAIL) std::string detail;
  COLUMN(ICON_FILE_NAME) std::string iconFileName;
  COLUMN(RECYCLE_ITEM_ID) int32_t recycleItemID = 0;
  COLUMN(RECYCLE_ITEM_NUM) int32_t recycleItemNum = 0;
  // Null until SetReference runs, and after that too when recycleItemID is -1.
  ItemInfo* recycleItemInfo = nullptr;
  // The using lines attach columns to members inherited from Period, so that the item sheet can
  // give these times.
  COLUMN_FOR(ITEM, OPEN_TIME_TEXT) using Period::openTimeText;
  COLUMN_FOR(ITEM, CLOSE_TIME_TEXT) using Period::closeTimeText;
  COLUMN_FOR(ITEM, EVENT_IDS) std::array<int32_t, EVEMT_ID_NUM> eventIDs{};
  COLUMN_FOR(ITEM | EQUIPMENT, ITEM_EFFECT_TYPE) Define::ItemEffectType itemEffectType{};
  COLUMN(ITEM_EFFECT_PARAM) std::array<int32_t, ITEM_EFFECT_PARAM_NUM> itemEffectTypeParam{};
  // Plain items and books keep the enum's zero value.
  COLUMN_FOR(EQUIPMENT, RARITY) Define::ItemRarity rarity{};
};

// Equipment with up to three effects, whose values depend on the limit-break count. SetData
// derives the equipment type, the totals and the final condition flags from the raw row, so the
// record is not ready for use before it has run.
struct EquipmentInfo : ItemInfo {
  SHEET(158, EquipmentInfo, Common, "equipment_info")
  static constexpr int EQUIPMENT_EFFECT_NUM = 3;
  static constexpr int SPECIAL_CONDITION_ARGUMENT_NUM = 6;
  static constexpr int EQUIPMENT_CONDITION_OTHER_PARAM_NUM = 5;
  // Counts run from 0 to 4, and the text functions clamp others into that range.
  static constexpr int LIMIT_BREAK_NUM = 5;

  struct Effect {
    Define::EquipmentEffectType type{};
    int32_t typeArgument = 0;
    Define::EquipmentEffectSpecialCondition specialCondition{};
    // The first argument fills the condition placeholder, as an attribute number or as plain text.
    std::array<std::string, SPECIAL_CONDITION_ARGUMENT_NUM> specialConditionArgument;
    // What each limit break adds, and the sum up to it.
    std::array<int32_t, LIMIT_BREAK_NUM> normalValues{};
    // Entry i is the sum of normalValues 0 to i, so entry 0 equals the first value rather than 0.
    std::array<int32_t, LIMIT_BREAK_NUM> normalValuesTotal{};
    std::array<int32_t, LIMIT_BREAK_NUM> specialValues{};
    std::array<int32_t, LIMIT_BREAK_NUM> specialValuesTotal{};
    // A template with numbered placeholders. GetEffectText works on a copy, so it can be asked
    // again with another count.
    std::string effectText;

    std::string GetEffectText(int32_t limitBreakCount) const;
  };

  static std::span<const Column> Columns();
  static void CreateEquipment(RecordList<EquipmentInfo>& list, RecordMap<EquipmentInfo>& dictionary,
                              RecordList<ItemInfo>& itemInfoList, RecordMap<ItemInfo>& itemInfoDictionary);
  void SetData(Rows& row);
  // Fills a copy of the inherited detail text with values from all effects, but with the condition
  // of the first only.
  std::string GetReplacedText(int32_t limitBreakCount) const;

  // Has no column, because SetData takes it from a digit of the ID.
  Define::EquipmentType equipmentType{};
  // Each column fills one member of Effect, and the place in the array tells which effect it
  // belongs to.
  COLUMN(EQUIPMENT_EFFECT_TYPE, type) COLUMN(EQUIPMENT_EFFECT_TYPE_ARGUMENT, typeArgument)
  COLUMN(EQUIPMENT_EFFECT_SPECIAL_CONDITION, specialCondition)
  COLUMN(EQUIPMENT_EFFECT_SPECIAL_CONDITION_ARGUMENT, specialConditionArgument)
  COLUMN(EQUIPMENT_EFFECT_PARAM_NORMAL, normalValues) COLUMN(EQUIPMENT_EFFECT_PARAM_SPECIAL, specialValues)
  COLUMN(EQUIPMENT_EFFECT_TEXT, effectText) std::array<Effect, EQUIPMENT_EFFECT_NUM> effects;
  COLUMN(EXP) int32_t exp = 0;
  // Who may wear it; -1 sets no condition.
  COLUMN(EQUIPMENT_CONDITION_LEVEL) int32_t conditionLevel = 0;
  COLUMN(EQUIPMENT_CONDITION_SEX) Define::Sex conditionSex{};
  // Whom it suits. A mark in the sheet bars the attribute or position.
  COLUMN(EQUIPMENT_CONDITION_ATTRIBUTE_WIND) bool conditionAttributeWind = false;
  // Straight after the read true means barred, and once SetData has inverted it true means suited.
  // The same holds for the other attribute and position flags.
  COLUMN(EQUIPMENT_CONDITION_ATTRIBUTE_FOREST) bool conditionAttributeForest = false;
  COLUMN(EQUIPMENT_CONDITION_ATTRIBUTE_FIRE) bool conditionAttributeFire = false;
  COLUMN(EQUIPMENT_CONDITION_ATTRIBUTE_MOUNTAIN) bool conditionAttributeMountain = false;
  COLUMN(EQUIPMENT_CONDITION_POSITION_FW) bool conditionPositionFW = false;
  COLUMN(EQUIPMENT_CONDITION_POSITION_MF) bool conditionPositionMF = false;
  COLUMN(EQUIPMENT_CONDITION_POSITION_DF) bool conditionPositionDF = false;
  COLUMN(EQUIPMENT_CONDITION_POSITION_GK) bool conditionPositionGK = false;
  COLUMN(EQUIPMENT_CONDITION_RANK) int32_t conditionRank = 0;
  COLUMN(EQUIPMENT_CONDITION_OHTER_TYPE) Define::EquipmentConditionOhterType conditionOhterType{};
  COLUMN(EQUIPMENT_CONDITION_OTHER_PARAM)
  std::array<int32_t, EQUIPMENT_CONDITION_OTHER_PARAM_NUM> conditionOtherParams{};
};

/// Experience that equipment needs from one limit-break count to the next.
struct EquipmentExpTableInfo {
  TABLE(159, EquipmentExpTableInfo, Common, "equipment_exp_table_info", GetEquipmentExpTableInfo[count])
  /// Experience for each rarity.
  struct EquipmentType {
    engine::EnumArray<Define::ItemRarity, int32_t> requiredExps;
    // The sum of the requirements of all rows before this one, so the first row has 0. Create
    // works it out, as no column gives it.
    engine::EnumArray<Define::ItemRarity, int32_t> totaldExps;
  };

  static void Create(RecordMap<EquipmentExpTableInfo>& dictionary);
  int32_t Key() const { return count; }

  COLUMN(COUNT) int32_t count = 0;
  // Looked up by equipment type first and by rarity second.
  COLUMN(REQUIRED_EXP, requiredExps) engine::EnumArray<Define::EquipmentType, EquipmentType> equipmentTypes;
};

/// Teaches a special move.
struct SecretBookInfo : ItemInfo {
  SHEET(161, SecretBookInfo, Common, "secret_book_info")
  static std::span<const Column> Columns();
  static void CreateSecretBook(RecordList<SecretBookInfo>& list, RecordMap<SecretBookInfo>& dictionary,
                               RecordList<ItemInfo>& itemInfoList, RecordMap<ItemInfo>& itemInfoDictionary);
  static void SetReference(const RecordList<SecretBookInfo>& list);

  COLUMN(SPECIAL_MOVE_ID) int32_t specialMoveID = 0;
  // Null until SetReference looks up specialMoveID.
  const SpecialMoveInfo* specialMoveInfo = nullptr;
};

/// Layouts and tabs of the bag. The sheet holds one row.
struct BelongingsInfo {
  SHEET(157, BelongingsInfo, Common, "belongings_info")
  struct Category {
    std::string name;
    // One category can gather up to five item types.
    std::array<Define::ItemType, 5> itemTypes{};
    int32_t onSwitchImageNo = 0;
    int32_t offSwitchImageNo = 0;
  };

  static std::span<const Column> Columns();
  // Takes the pointer by reference so that it can be set to the new record.
  static void Create(BelongingsInfo*& belongingsInfo);

  COLUMN(PREFAB_NAME_BACK_GROUND) std::string backGroundPrefabName;
  COLUMN(PREFAB_NAME_BOARD) std::string boardPrefabName;
  COLUMN(PREFAB_NAME_SCROLL_ITEM) std::string scrollItemPrefabName;
  COLUMN(PREFAB_NAME_ITEM_CARD) std::string itemCardPrefabName;
  COLUMN(CATEGORY_NAME, name) COLUMN(CATEGORY_ITEM_TYPE, itemTypes) COLUMN(CATEGORY_SWITCH_ON, onSwitchImageNo)
  COLUMN(CATEGORY_SWITCH_OFF, offSwitchImageNo) std::array<Category, 5> categories;
};

/// Drops of a campaign: they count for every won match but those it excepts.
struct GlobalDropInfo : Table<GlobalDropInfo> {
  TABLE(156, GlobalDropInfo, Common, "global_drop_info", GetGlobalDropInfoList)
  int64_t openUnixTime() const { return openTimeText.unixTime(); }
  int64_t endUnixTime() const { return endTimeText.unixTime(); }
  // The caller passes the time in, so a drop can be tested for a moment other than now.
  bool CanUse(int64_t unixTime) const { return IsInPeriod(unixTime, openUnixTime(), endUnixTime()); }

  COLUMN(ID) int32_t itemID = 0;
  COLUMN(ITEM_NUM) int32_t itemNum = 0;
  COLUMN(DROP_PROBABILITY) int32_t dropProbability = 0;  // in percent
  COLUMN(EXCEPT_VARO) bool exceptVaro = false;
  COLUMN(EXCEPT_SELIK) bool exceptSelik = false;
  COLUMN(EXCEPT_DROVAN) bool exceptDrovan = false;
  COLUMN(DROP_TUTORIAL) bool dropTutorial = false;
  COLUMN(EXCEPT_STADIUM) bool exceptStadium = false;
  COLUMN(EXCEPT_TEAM_STORY) bool exceptTeamStory = false;
  COLUMN(EXCEPT_RANKING) bool exceptRanking = false;
  COLUMN(EXCEPT_RANKING_BOSS) bool exceptRankingBoss = false;
  COLUMN(EXCEPT_TRAINING_GROUND) bool exceptTrainingGround = false;
  COLUMN(EXCEPT_STRONG_ENEMY) bool exceptStrongEnemy = false;
  COLUMN(OPEN_TIME_TEXT) TimeText openTimeText;
  COLUMN(END_TIME_TEXT) TimeText endTimeText;
  COLUMN(BANNER_ID) int32_t bannerID = 0;
};

/// Items that lie on the field of a stage.
struct FixedItemListInfo : Table<FixedItemListInfo> {
  TABLE(140, FixedItemListInfo, Common, "separate_item_list_info", GetFixedItemListInfo(ID))
  static constexpr int ITEM_NUM = 4;

  // One slot of the list as a single value. A default one, with itemID -1, means that the list has
  // no such item.
  struct ItemData {
    void Init() { *this = {}; }

    int32_t itemID = -1;
    int32_t popCountMin = 0;
    int32_t popCountMax = 0;
    int32_t popCountLimit = 0;
    int32_t entryCountLimit = 0;
  };

  ItemData GetItemData(int32_t itemID) const;

  COLUMN(ID) int32_t ID = 0;
  // The five arrays run in parallel: slot n of each describes the same item. GetItemData searches
  // this one and reads the others at the place it finds.
  COLUMN(GIMMICK_ID) std::array<int32_t, ITEM_NUM> gimmickIDs{};
  COLUMN(POP_COUNT_MIN) std::array<int32_t, ITEM_NUM> popCountMin{};
  COLUMN(POP_COUNT_MAX) std::array<int32_t, ITEM_NUM> popCountMax{};
  COLUMN(POP_COUNT_LIMIT) std::array<int32_t, ITEM_NUM> popCountLimit{};
  COLUMN(ENTRY_COUNT_LIMIT) std::array<int32_t, ITEM_NUM> entryCoutnLimit{};
};

/// The badge that a player shows.
struct StickerInfo {
  // Two sheets share this record, so Create reads both with the same Columns().
  SHEET(163, StickerEmblemInfo, Important, "sticker_emblem_info")
  SHEET(164, StickerCharacterInfo, Important, "sticker_character_info")
  static std::span<const Column> Columns();
  static void Create(RecordMap<StickerInfo>& dictionary,
                     engine::OrderedMap<Define::StickerType, RecordList<StickerInfo>>& listDictionary);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  // Also the key under which Create groups the stickers.
  COLUMN(TYPE) Define::StickerType type{};
  COLUMN(NAME) std::string name;
  COLUMN(DETAIL) std::string detail;
  COLUMN(TEXTURE_NAME) std::string textureName;
};

/// Shown on the cards of the opponent choice while an opponent is searched.
struct MatchingStickerInfo : Table<MatchingStickerInfo> {
  TABLE(189, MatchingStickerInfo, Common, "matching_sticker_info", GetMatchingStickerInfo)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXTURE_NAME) std::string textureName;
};

/// A picture message of a match.
struct StampInfo : Table<StampInfo> {
  TABLE(162, StampInfo, Common, "stamp_info", GetStampInfo(ID), GetStampList)
  static constexpr int ATTRIBUTE_NUM = 3;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(TEXTURE_NAME) std::string textureName;
  // All three slots hold the enum's zero value until a row is read.
  COLUMN(ATTRIBUTE) std::array<Define::StampAttribute, ATTRIBUTE_NUM> attributes{};
};

}  // namespace Orvane
