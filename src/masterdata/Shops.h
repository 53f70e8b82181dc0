/*
 * Declares the records that describe the shops, what they sell and how the store products of a
 * platform are priced. A field stands next to the sheet column that fills it, so the declarations
 * double as the mapping for reading. A ShopInfo carries the type of its shop, and that type
 * decides which columns of the shop's own item sheet are read into ShopItemInfo. Shops, items and
 * category names are tied together by the same category enum. Periods can be replaced after
 * loading through the SetEventTime functions, which work on a whole list at once.
 */
#pragma once

#include "masterdata/Rewards.h"

namespace Orvane {

// Carries two time windows: the one of the Period base, and a second one in the haveItem times
// that goes with the items in haveItemIDs.
struct ShopInfo : Period, Table<ShopInfo> {
  TABLE(204, ShopInfo, Common, "shop_info", GetShopInfo[ID])
  static constexpr int EVENT_ITEM_NUM = 5;
  static constexpr int HAVE_ITEM_NUM = 5;
  // The arrays have fixed sizes, so a shop with two tabs still holds five entries in categories.
  // Code that walks them must expect entries the sheet leaves blank.
  static constexpr int CATEGORY_NUM = 5;

  /// One tab.
  struct Category {
    Define::ShopItemCategory category{};
    int32_t onSwitchImageNo = 0;
    int32_t offSwitchImageNo = 0;
    std::string messagePageIntroduction;
  };

  // Uses the Shop kind of period, whereas the items go by ShopItem, so replacing the times of a
  // shop does not touch those of its items.
  static void SetEventTime(const RecordList<ShopInfo>& list) { OverridePeriods(list, Define::PeriodType::Shop); }
  /// Who holds one of its items may come in longer.
  bool CanUse(int64_t unixTime) const;
  bool CanUsehaveItemDate(int64_t unixTime) const;
  // The sheet holds the holders' window as text; these two give it as unix time, the unit that
  // CanUse and CanUsehaveItemDate take.
  int64_t haveItemOpenUnixTime() const { return haveItemOpenTimeText.unixTime(); }
  int64_t haveItemCloseUnixTime() const { return haveItemCloseTimeText.unixTime(); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(EVENT_ID) int32_t eventID = 0;
  COLUMN(EVENT_ITEM_ID) std::array<int32_t, EVENT_ITEM_NUM> eventItemIDs{};
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(TYPE) Define::ShopType type{};
  COLUMN(HALF_MENU_BANNER) std::string halfMenuBanner;
  COLUMN(BACK_GROUND_PREFAB_NAME) std::string backGroundPrefabName;
  COLUMN(BOARD_PREFAB_NAME) std::string boardPrefabName;
  COLUMN(SCROLL_ITEM_PREFAB_NAME) std::string scrollItemPrefabName;
  COLUMN(TAB_PREFAB_NAME) std::string tabPrefabName;
  COLUMN(ITEM_CARD_PREFAB_NAME) std::string itemCardPrefabName;
  COLUMN(PUPPET_ID) int32_t puppetID = 0;
  COLUMN(MESSAGE_GREETING) std::string messageGreeting;
  COLUMN(MESSAGE_THANKYOU) std::string messageThankyou;
  // Four columns feed one array here. The second macro argument names the Category member that
  // takes the value, so one tab is put together from the cells with the same index in each column.
  COLUMN(CATEGORY, category) COLUMN(SWITCH_ON, onSwitchImageNo) COLUMN(SWITCH_OFF, offSwitchImageNo)
  COLUMN(MESSAGE_PAGE_INTRODUCTION, messagePageIntroduction) std::array<Category, CATEGORY_NUM> categories;
  COLUMN(HAVE_ITEM_ID) std::array<int32_t, HAVE_ITEM_NUM> haveItemIDs{};
  COLUMN(HAVE_ITEM_OPEN_TIME_TEXT) TimeText haveItemOpenTimeText;
  COLUMN(HAVE_ITEM_CLOSE_TIME_TEXT) TimeText haveItemCloseTimeText;
};

/// Something for sale in one shop. The type of the shop says which columns count.
/// The item that stands for points, free or paid coins, -1 for any other money.
int32_t ItemOfMoney(Define::MoneyType moneyType);

// Items are not in one table: each shop has its own sheet, with the shop ID as part of the sheet
// name. That is why loading goes by shop and the containers are nested.
struct ShopItemInfo : Period {
  SHEET(206, ShopItemInfo, ShopItem, "shop_item_{shop_id}_info")
  static constexpr int ITEM_MAX = 15;
  static constexpr int ARRIVAL_CONDITION_NUM = 2;
  static constexpr int ARRIVAL_CONDITION_PARAM_NUM = 2;
  static constexpr int DAY_OF_WEEK_NUM = 3;
  static constexpr int PURCHASE_CONDITION_PARAM_NUM = 3;
  static constexpr int AVAILABLE_DAY_NUM = 10;
  // One bit for each kind of shop, so that a column can belong to several. With these four bits
  // ~OTHER covers 1 + 2 + 8 = 11, that is NORMAL, REAL_MONEY and EVENT, and OTHER | EVENT is 4 + 8
  // = 12. A fifth bit would at once fall under all the masks written with ~, so those need a check
  // when one is added.
  static constexpr uint32_t NORMAL = 1 << 0, REAL_MONEY = 1 << 1, OTHER = 1 << 2, EVENT = 1 << 3;

  struct Item : DataInfo::Item {
    std::string typeName;
  };
  /// The item is listed when one of its conditions holds.
  struct ArrivalCondition {
    Define::ArrivalCondition type = Define::ArrivalCondition::None;
    std::array<int32_t, ARRIVAL_CONDITION_PARAM_NUM> param{};
  };

  static std::span<const Column> Columns();
  using Dictionaries = engine::OrderedMap<int32_t, RecordMap<ShopItemInfo>>;
  using Lists = engine::OrderedMap<int32_t, RecordList<ShopItemInfo>>;
  // Takes one shop for each call: the outer maps are shared by the shops, the inner ones hold the
  // items of one. A row has no column for the type of its shop, so the caller has to know it from
  // the shop's record first.
  static void Create(int32_t shopID, Define::ShopType shopType, Dictionaries& dictionaries, Lists& lists);
  static void SetReference(const RecordList<ShopItemInfo>& list, int32_t eventID);
  static void SetEventTime(const RecordList<ShopItemInfo>& list) {
    OverridePeriods(list, Define::PeriodType::ShopItem);
  }

  // The type must be that of the shop the sheet belongs to, since it selects among the masked
  // columns. Columns outside the mask give nothing to their fields.
  void SetData(Rows& row, Define::ShopType shopType);
  /// Some items are sold only on certain weekdays or days of the month.
  bool CanUse(int64_t unixTime) const;
  bool IsIndefinitePeriod() const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sortNumber = 0;
  COLUMN(CATEGORY) Define::ShopItemCategory category{};
  // An OTHER shop has neither names nor contents for its items. Of the columns declared here it
  // uses just ID, SORT, CATEGORY, CURRENCY, CURRENCY_ID and PRICE.
  COLUMN_FOR(~OTHER, NAME) std::string name;
  // The masks differ within one entry: the item and its number are there for all kinds but OTHER,
  // the type name for REAL_MONEY alone.
  COLUMN_FOR(~OTHER, ITEM_ID, ID) COLUMN_FOR(~OTHER, ITEM_NUM, num)
  COLUMN_FOR(REAL_MONEY, ITEM_TYPE_NAME, typeName) std::array<Item, ITEM_MAX> items;
  // Not read for REAL_MONEY, where the zero value says nothing about the currency. The same goes
  // for price, so look at the type of the shop before using either.
  COLUMN_FOR(~REAL_MONEY, CURRENCY) Define::MoneyType moneyType{};
  COLUMN_FOR(OTHER | EVENT, CURRENCY_ID) int32_t moneyID = 0;
  COLUMN_FOR(~OTHER, ARRIVAL_CONDITION, type) COLUMN_FOR(~OTHER, ARRIVAL_CONDITION_PARAM, param)
  std::array<ArrivalCondition, ARRIVAL_CONDITION_NUM> arrivalConditions;
  // Starts at -1, unlike limitCount, so that a total the sheet never gave can be told from a total
  // of 0.
  COLUMN_FOR(~OTHER, LIMIT_TOTAL_COUNT) int32_t limitTotalCount = -1;
  // This field and the three below describe one rule together; the parameter, count and reset time
  // have a meaning only along with the type.
  COLUMN_FOR(~OTHER, LIMIT_TYPE) Define::PurchaseLimitType purchaseLimitType = Define::PurchaseLimitType::None;
  COLUMN_FOR(~OTHER, LIMIT_TYPE_PARAM) int32_t purchaseLimitTypeParam = 0;
  COLUMN_FOR(~OTHER, LIMIT_COUNT) int32_t limitCount = 0;
  COLUMN_FOR(~OTHER, LIMIT_RESET_TIME) int32_t limitResetTime = 0;
  COLUMN_FOR(~OTHER, DAYOFWEEK) std::array<Define::DayOfWeek, DAY_OF_WEEK_NUM> dayofweek{};
  COLUMN_FOR(~REAL_MONEY, PRICE) int32_t price = 0;
  COLUMN_FOR(REAL_MONEY, DETAIL) std::string detail;
  COLUMN_FOR(REAL_MONEY, INVENTORY_MESSAGE) std::string inventoryMessage;
  COLUMN_FOR(REAL_MONEY, SKU_UNIQUE_KEY_IOS) std::string skuUniqueKeyOfIOS;
  COLUMN_FOR(REAL_MONEY, SKU_PLATFORM_IOS) std::string skuPlatformOfIOS;
  COLUMN_FOR(REAL_MONEY, SKU_IOS) std::string skuOfIOS;
  COLUMN_FOR(REAL_MONEY, SKU_UNIQUE_KEY_ANDROID) std::string skuUniqueKeyOfAndroid;
  COLUMN_FOR(REAL_MONEY, SKU_PLATFORM_ANDROID) std::string skuPlatformOfAndroid;
  COLUMN_FOR(REAL_MONEY, SKU_ANDROID) std::string skuOfAndroid;
  // One condition with up to three parameters, in EVENT shops only. It is separate from the
  // arrival conditions above, which decide whether the item is listed.
  COLUMN_FOR(EVENT, PURCHASE_CONDITION_TYPE)
  Define::PurchaseCondition purchaseConditionType = Define::PurchaseCondition::None;
  COLUMN_FOR(EVENT, PURCHASE_CONDITION_PARAM)
  std::array<int32_t, PURCHASE_CONDITION_PARAM_NUM> purchaseConditionParams{};
  COLUMN_FOR(NORMAL | REAL_MONEY, SALE_TARGET_ID)
  int32_t saleTargetID = -1;  // the regular offer that this one is a sale of
  // Has the same mask as saleTargetID, so the two are read together or not at all.
  COLUMN_FOR(NORMAL | REAL_MONEY, SALE_TARGET_ENABLED) bool saleTargetEnabled = false;
  COLUMN_FOR(REAL_MONEY, BANNER) std::string banner;
  // Days of the month. A slot still at 0 matches no date, as months begin with day 1.
  COLUMN_FOR(~OTHER, AVAILABLE_DAY) std::array<int32_t, AVAILABLE_DAY_NUM> availableDays{};
  COLUMN_FOR(NORMAL | EVENT, SOLD_OUT_ICON_TYPE) Define::SoldOutIconType soldOutIconType{};
};

// Order and name of a category. The category itself is the key and there is no ID column, so a tab
// of a ShopInfo or a ShopItemInfo finds its entry directly by its own category value.
struct ShopItemCategoryInfo : Table<ShopItemCategoryInfo> {
  TABLE(205, ShopItemCategoryInfo, Common, "shop_item_category_info", GetShopItemCategoryInfo[category])
  Define::ShopItemCategory Key() const { return category; }

  COLUMN(CATEGORY) Define::ShopItemCategory category{};
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
};

/// A shop item that the home screen promotes.
struct ShopItemIconInfo : Table<ShopItemIconInfo> {
  TABLE(207, ShopItemIconInfo, Common, "shop_item_icon_info", GetShopItemIconInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  // Names the item but not its shop, although ShopItemInfo records are filed by shop.
  COLUMN(SHOP_ITEM_ID) int32_t shopItemID = 0;
  COLUMN(ICON_TEXTURE_NAME) std::string iconTextureName;
};

/// A product of a platform's store.
struct RealMoneyShopItemInfo {
  static std::span<const Column> Columns();
  // Needs no mask, because all columns of this type are plain ones that apply to each row.
  void SetData(Rows& row) { row.Read(this); }
  /// Never without an end, nor before the server's time is known.
  bool CanUsed() const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sortNumber = 0;
  COLUMN(NAME) int32_t productID = 0;  // the column holds the product's number
  COLUMN(CATEGORY) int32_t category = 0;
  COLUMN(ITEM_ID) int32_t itemID = 0;
  COLUMN(NUM) int32_t num = 0;
  COLUMN(CURRENCY) Define::MoneyType currency{};
  COLUMN(PRICE) int32_t price = 0;
  COLUMN(LIMIT_TYPE) Define::PurchaseLimitType purchaseLimitType{};
  COLUMN(LIMIT_TYPE_PARAM) int32_t purchaseLimitTypeParam = 0;
  COLUMN(LIMIT_COUNT) int32_t limitCount = 0;
  COLUMN(LIMIT_RESET_TIME) int32_t limitResetTime = 0;
  // Plain numbers, whereas ShopItemInfo holds its weekdays as an enum, so comparing the two takes
  // a cast.
  COLUMN(DAYOFWEEK) std::array<int32_t, 3> dayofweek{};
  COLUMN(BEGIN_TIME) TimeText beginLimitedTime;
  COLUMN(END_TIME) TimeText endLimitedTime;
};

/// A product of a platform's store with items on top.
struct MonetizeInfo {
  static constexpr int ITEM_MAX = 6;

  struct Item {
    int32_t itemID = 0;
    int32_t itemNum = 0;
    int32_t bonusNum = 0;
  };

  static std::span<const Column> Columns();
  // A column that no field declares. SetData has to deal with it itself, which is why price1 and
  // price2 have no COLUMN of their own.
  RULE_COLUMNS(PRICE)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(PRODUCT_ID) std::string productID;
  COLUMN(SORT_NO) int32_t sortNumber = 0;
  COLUMN(SHOP_ITEM_NAME) std::string shopItemName;
  COLUMN(SHOP_ITEM_DETAIL) std::string itemDescription;
  COLUMN(PLATFORM) Define::Platform platform{};
  int32_t price1 = 0;
  int32_t price2 = 0;
  COLUMN(BUY_LIMIT) int32_t buyLimit = 0;
  // A mark in the sheet switches these off.
  COLUMN(SALE) bool sale = false;
  COLUMN(CONSUME) bool consume = false;
  COLUMN(BUNNER_TEXTURE_NAME) std::string textureName;
  // The dates stay text here, not TimeText as in RealMoneyShopItemInfo, so they must be parsed
  // before they can be compared with a unix time.
  COLUMN(BEGIN_TIME) std::string startDate;
  COLUMN(END_TIME) std::string endDate;
  COLUMN(ITEM_ID, itemID) COLUMN(ITEM_NUM, itemNum) COLUMN(BONUS_NUM, bonusNum) std::array<Item, ITEM_MAX> items;
};

}  // namespace Orvane
