/*
 * Describes the rows of the gacha and roulette sheets as records, with column marks that tie sheet
 * columns to fields. GachaInfo takes sheets of unlike shape into one type and puts a bit mask on
 * many columns, so a field that a kind lacks stays at its default. Step-up gachas have a table of
 * their own, and their SetReference is handed the gacha lists, which therefore have to be filled
 * first.
 */
#pragma once

#include "masterdata/Record.h"
#include "masterdata/Rewards.h"

namespace Orvane {

struct CharacterInfo;

/// The lottery for characters. Sheets of six kinds fill the records.
struct GachaInfo : Period {
  SHEET(147, GachaNoarmalInfo, Common, "Gachas/gacha_normal_info")
  SHEET(148, GachaEventInfo, Common, "Gachas/gacha_event_info")
  SHEET(150, GachaStepUpDetailInfo, Common, "Gachas/gacha_step_up_detail_info")
  SHEET(151, GachaTicketInfo, Common, "Gachas/gacha_ticket_info")
  SHEET(152, GachaTutorialInfo, Common, "Gachas/gacha_tutorial_info")
  SHEET(153, GachaWeeklyInfo, Common, "Gachas/gacha_weekly_info")
  enum class DrawType : int32_t { None = -1, Once, Multiple, Num };
  static constexpr int OPTION_PARAM_NUM = 2;
  static constexpr int GUIDE_PARAM_NUM = 4;
  static constexpr int PICK_UP_CHARACTER_NUM = 3;
  static constexpr int PICK_UP_DATE_NUM = 3;
  // Who reads a column: a bit for each `Define::GachaType`.
  static constexpr uint32_t NORMAL = 1 << 0, EVENT = 1 << 1, GROUP = 1 << 2, STEP = 1 << 3, TICKET = 1 << 4;
  // Bit 5 has no name, but a mask made with ~ still contains it: ~STEP clears bit 3 alone, so a
  // type numbered 5 reads those columns as well. Check the ~ masks whenever a type is added.
  static constexpr uint32_t WEEKLY = 1 << 6;

  /// A character in the window. Its picture may change up to three times.
  struct PickupInfo {
    int32_t characterID = 0;
    std::string text;
    float drawingAreaSize = 0;
    std::string moveTexture;
    // Entry n of openDates, closeDates and moveTextures describes one picture, so the three arrays
    // must keep the same order.
    std::array<TimeText, PICK_UP_DATE_NUM> openDates;
    std::array<TimeText, PICK_UP_DATE_NUM> closeDates;
    std::array<std::string, PICK_UP_DATE_NUM> moveTextures;

    /// A picture without both its dates is never shown.
    bool CanUse(int32_t index, int64_t unixTime) const;
    /// Dates without a picture of their own show the usual one.
    void FillTextures();
  };
  using PickupInfos = std::array<PickupInfo, PICK_UP_CHARACTER_NUM>;

  static std::span<const Column> Columns();
  using Lists = engine::EnumArray<Define::GachaType, RecordList<GachaInfo>>;
  static void Create(Lists& lists, RecordMap<GachaInfo>& dictionary);
  static void SetEventTime(const RecordMap<GachaInfo>& dictionary);
  void SetData(Rows& row, Define::GachaType type);

  Define::GachaType type{};
  COLUMN(ID) int32_t ID = 0;
  // Steps skip this column and the others marked ~STEP. GachaStepUpInfo has fields of the same
  // names, such as sort and banner, from which a step can be completed.
  COLUMN_FOR(~STEP, SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN_FOR(~STEP, BANNER) std::string banner;
  COLUMN_FOR(~STEP, ATTENTION) std::string attention;
  // Steps do read the option, unlike the banner or the cost, so two steps of one series can differ
  // in it. A ticket gacha keeps None.
  COLUMN_FOR(~TICKET, OPTION_TYPE) Define::GachaOptionType optionType = Define::GachaOptionType::None;
  COLUMN_FOR(~TICKET, OPTION_PARAM)
  std::array<int32_t, OPTION_PARAM_NUM> optionParams{};  // the first is the rarity that is certain
  // The third argument names a member of PickupInfo, so one column is spread over the three
  // characters. The date and TEXTURE columns have a further level: 3 characters by 3 dates makes 9
  // values.
  COLUMN_FOR(~STEP, PICK_UP_CHARACTER_ID, characterID) COLUMN_FOR(~STEP, PICK_UP_TEXT, text)
  COLUMN_FOR(~STEP, PICK_UP_DRAWING_AREA_SIZE, drawingAreaSize) COLUMN_FOR(~STEP, MOVE_TEXTURE, moveTexture)
  COLUMN_FOR(~STEP, OPEN_DATE, openDates) COLUMN_FOR(~STEP, CLOSE_DATE, closeDates)
  COLUMN_FOR(~STEP, TEXTURE, moveTextures) std::array<PickupInfo, PICK_UP_CHARACTER_NUM> pickupInfos;
  COLUMN_FOR(~STEP, PERIOD_TEXT) std::string periodText;
  // The using line makes no second field: the text lands in the member inherited from Period,
  // where code written for Period finds it.
  COLUMN_FOR(~STEP, OPEN_TIME_TEXT) using Period::openTimeText;
  COLUMN_FOR(~STEP, CLOSE_TIME_TEXT) using Period::closeTimeText;
  COLUMN_FOR(~STEP, COST_ID) int32_t costID = 0;
  COLUMN_FOR(~STEP, BOX_ID) int32_t boxID = 0;
  // NORMAL | STEP is 1 + 8 = 9, and ~ turns it round. A normal gacha keeps 0 and empty names here,
  // while a step has its counterparts in GachaStepUpInfo.
  COLUMN_FOR(~(NORMAL | STEP), BGM_ID) int32_t bgmID = 0;
  COLUMN_FOR(~(NORMAL | STEP), BGM_SHEET_NAME) std::string bgmSheetName;
  COLUMN_FOR(~(NORMAL | STEP), WIPE_NAME) std::string wipeName;
  // Place 0 is the price for Once and place 1 for Multiple. None is -1 and must not be used as an
  // index.
  COLUMN_FOR(NORMAL | EVENT | WEEKLY, PRE_SALE_PRICE) engine::EnumArray<DrawType, int32_t> preSalePrice;
  COLUMN_FOR(STEP, PARENT_ID) int32_t parentID = 0;
  COLUMN_FOR(STEP, STEP_NUM) int32_t stepNum = 0;  // from 1 on
  COLUMN_FOR(~STEP, TEXTURE_FOLDER_ID) std::string textureFolderID;
  COLUMN_FOR(STEP, GUIDE_TYPE) Define::GachaGuideType guideType = Define::GachaGuideType::None;
  COLUMN_FOR(STEP, GUIDE_PARAM) std::array<std::string, GUIDE_PARAM_NUM> guideParams;
};

/// A variant of the show around a draw, with its weight by the best rarity drawn.
struct GachaEffectInfo {
  SHEET(155, GachaEffectInfo, Common, "Gachas/gacha_effect_info")
  enum class Probability : int32_t { S, A, B, Num };
  enum class TireStrap : int32_t { A, B, Num };

  static std::span<const Column> Columns();
  using Lists = engine::EnumArray<Define::GachaDrawCount, RecordList<GachaEffectInfo>>;
  static void Create(Lists& lists, RecordMap<GachaEffectInfo>& dictionary);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(DRAW_COUNT) Define::GachaDrawCount drawCount{};
  // The weights lie in the order S, A, B, so changing the order of the enum would hand them to
  // other rarities.
  COLUMN(PROBABILITY) engine::EnumArray<Probability, int32_t> probabilities;
  COLUMN(SHOOT_BALL_TYPE) Define::GachaShootBallType shootBallType{};
  COLUMN(CROSS_BALL) bool crossBallShowed = false;
  COLUMN(TIRE_STRAP) engine::EnumArray<TireStrap, bool> tireStrapsShowed;
  COLUMN(TRICK) bool trickEnabled = false;
};

/// One character of a gacha's line-up.
struct GachaLineupInfo {
  static std::span<const Column> Columns();
  void SetData(Rows& row) { row.Read(this); }

  COLUMN(ID) int32_t characterID = 0;
  COLUMN(WEIGHT) int32_t weight = 0;
  // No column fills it, so it is null until characterID has been looked up.
  CharacterInfo* characterInfo = nullptr;
};

/// Gachas that are drawn one after the other. Its steps take over all that is common to them.
struct GachaStepUpInfo : Period, Table<GachaStepUpInfo> {
  TABLE(149, GachaStepUpInfo, Common, "Gachas/gacha_step_up_info", GetGachaStepUpInfoList)
  static constexpr int PARAM_NUM = 2;
  static constexpr int STEP_NUM = 5;

  // The gacha lists are const but hold pointers, so the GachaInfo records behind them can still be
  // changed. That is what lets the steps receive the common values.
  static void SetReference(const RecordList<GachaStepUpInfo>& list, const GachaInfo::Lists& gachaInfoLists);
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(BANNER) std::string banner;
  COLUMN(ATTENTION) std::string attention;
  // The same columns as in GachaInfo, without masks because one sheet fills them. The array type
  // is the same too, so a plain assignment passes the whole set to a step.
  COLUMN(PICK_UP_CHARACTER_ID, characterID) COLUMN(PICK_UP_TEXT, text)
  COLUMN(PICK_UP_DRAWING_AREA_SIZE, drawingAreaSize) COLUMN(MOVE_TEXTURE, moveTexture) COLUMN(OPEN_DATE, openDates)
  COLUMN(CLOSE_DATE, closeDates) COLUMN(TEXTURE, moveTextures)
  std::array<GachaInfo::PickupInfo, GachaInfo::PICK_UP_CHARACTER_NUM> pickupInfos;
  COLUMN(COST_ID) int32_t costID = 0;
  COLUMN(BOX_ID) int32_t boxID = 0;
  COLUMN(BGM_ID) int32_t bgmID = 0;
  COLUMN(BGM_SHEET_NAME) std::string bgmSheetName;
  COLUMN(WIPE_NAME) std::string wipeName;
  COLUMN(TEXTURE_FOLDER_ID) std::string textureFolderID;
  COLUMN(STEP_UP_TYPE) Define::GachaStepUpType stepUpType{};
  COLUMN(STEP_UP_TYPE_PARAM) std::array<int32_t, PARAM_NUM> stepUpParams{};  // first and last step, from 1 on
  COLUMN(STEP_UP_MAX) int32_t stepUpMax = 0;
  // Points to GachaInfo records and holds no copies, so a change to a step is seen here too.
  RecordList<GachaInfo> stepUpGachaInfoList;
};

/// One week of the rotation.
struct GachaWeeklyRotationInfo : Table<GachaWeeklyRotationInfo> {
  TABLE(154, GachaWeeklyRotationInfo, Common, "Gachas/gacha_weekly_rotation_info")
  static constexpr int GACHA_NUM = 4;


  COLUMN(ID) int32_t ID = 0;
  COLUMN(GACHA_ID) std::array<int32_t, GACHA_NUM> gachaIDs{};
};

/// A roulette of ten prizes.
struct ChanceGameInfo : Period, Table<ChanceGameInfo> {
  TABLE(29, ChanceGameInfo, Common, "chance_game_info", GetChanceGameInfo(ID))
  static constexpr int REWARD_NUM = 10;

  struct Item : DataInfo::Item {
    int32_t probability = 0;
  };

  static void SetReference(const RecordList<ChanceGameInfo>&) {}
  static void SetEventTime(const RecordList<ChanceGameInfo>& list) {
    OverridePeriods(list, Define::PeriodType::ChanceGame);
  }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(COST) int32_t cost = 0;
  COLUMN(PAY_PLAY_COUNT) int32_t payPlayCount = 0;
  COLUMN(FREE_PLAY_COUNT) int32_t freePlayCount = 0;
  // ID names the member of Item here, not the ID of the game above. Place n of the four columns
  // together makes prize n.
  COLUMN(ITEM_ID, ID) COLUMN(ITEM_NUM, num) COLUMN(ITEM_ACHIEVEMENT_KEY, achievementKey)
  COLUMN(ITEM_PROBABILITY, probability) std::array<Item, REWARD_NUM> items;
};

/// Who stands beside the roulette on a day.
struct ChanceGameCharacterInfo : Table<ChanceGameCharacterInfo> {
  TABLE(30, ChanceGameCharacterInfo, Common, "chance_game_character_info", GetChanceGameCharacterInfo(dayOfWeek))
  static constexpr int CHARACTER_NUM = 3;


  COLUMN(DAY_OF_WEEK) Define::DayOfWeek dayOfWeek{};
  // The three arrays go together by index: place n of each belongs to the same character.
  COLUMN(CHARACTER_ID) std::array<int32_t, CHARACTER_NUM> characterIDs{};
  COLUMN(CHARACTER_DEFAULT_FACE_ID) std::array<int32_t, CHARACTER_NUM> characterDefaultFaceIDs{};
  COLUMN(CHARACTER_FACE_ID) std::array<int32_t, CHARACTER_NUM> characterFaceIDs{};
};

}  // namespace Orvane
