/*
 * Declares the records for the areas of the stage map and for the series that group them, together
 * with the sheet columns that fill them. Rows from four sheets share one area record, and a bit
 * mask on a column tells which kinds of area have it. Reading comes first; the SetReference
 * functions then link a series to its areas and an area to its stages. A caller can so walk from
 * story line to board to stage.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

// A forward declaration is enough, because this header holds stages only through pointers and
// RecordList.
struct StageInfo;

/// One board of stages.
struct AreaInfo : Period {
  SHEET(2, AreaInfo, Common, "area_info")
  SHEET(23, DayOfWeekAreaInfo, Common, "day_of_week_area_info")
  SHEET(25, TrainingGroundAreaInfo, Common, "area_training_ground_info")
  SHEET(27, StrongEnemyAreaInfo, Common, "area_strong_enemy_info")
  enum class Category : int32_t { Trekkal, DayOfWeek, TrainingGround, StrongEnemy };
  // Num stands last, so its number, 2, is the count of the banner types before it. A new type
  // belongs in front of it.
  enum class BannerType : int32_t { Footer, Record, Num };
  static constexpr int PUPPET_MAX = 6;
  // One bit for each kind of area, so that a column can be given to several kinds at once.
  static constexpr uint32_t STORY = 1;
  static constexpr uint32_t DAY = 2;
  static constexpr uint32_t TRAINING = 4;
  static constexpr uint32_t ENEMY = 8;
  // Every kind but the day-of-week areas: 1 | 4 | 8 = 13, which leaves out the 2 of DAY.
  static constexpr uint32_t BOARD = STORY | TRAINING | ENEMY;

  /// Day-of-week areas by their day. Sunday lists those of every day.
  using DayOfWeekDictionary = engine::OrderedMap<Define::DayOfWeek, RecordList<AreaInfo>>;
  using StageLists = std::array<RecordList<StageInfo>, 3>;

  static std::span<const Column> Columns();
  static void CreateCommon(RecordList<AreaInfo>& list, RecordMap<AreaInfo>& dictionary);
  static void CreateDayOfWeek(DayOfWeekDictionary& dictionary);
  // The lists are const but hold plain pointers, so the records can be linked while the lists keep
  // their members. Areas and stages must both have been read before this call.
  static void SetReference(const RecordList<AreaInfo>& list, const StageLists& normalStageInfoLists,
                           const RecordList<StageInfo>& tutorialStageInfoList, const StageLists& pickupStageInfoLists,
                           const RecordList<StageInfo>& eventNoDifficultyStageInfoList,
                           const DayOfWeekDictionary& dayOfWeekAreaInfoDictionary,
                           const RecordList<StageInfo>& dayOfWeekStageInfoList,
                           const RecordList<StageInfo>& trainingGroundStageInfoList,
                           const RecordList<StageInfo>& strongEnemyStageInfoList);
  static void SetEventTime(const RecordList<AreaInfo>& list, const DayOfWeekDictionary& dayOfWeekAreaInfoDictionary);

  // The category has to come from the caller, because no column of the row names it.
  void SetData(Rows& row, Category category);
  /// Null when the area has no stage of the difficulty.
  const RecordList<StageInfo>* GetStageInfoList(Define::DifficultyLevel difficultyLevel) const;
  void AddStageInfoList(StageInfo* stageInfo, Define::DifficultyLevel difficultyLevel);
  /// Challenges granted at a daily reset of a training ground.
  int32_t GetNumInitTrainingGroundChallenges(int64_t unixTime) const;
  int32_t GetMaxDailyTrainingGroundChallenges(int64_t unixTime) const;

  Category category{};
  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN_FOR(STORY | ENEMY, SERIES_ID) int32_t seriesID = 0;
  COLUMN(NAME) std::string name;
  COLUMN_FOR(STORY | DAY | ENEMY, DETAIL) std::string detail;
  COLUMN_FOR(STORY, SERIES) Define::Series series{};
  COLUMN_FOR(STORY | ENEMY, TYPE) Define::AreaType type{};
  COLUMN_FOR(BOARD, MAPSIZE) int32_t mapsize = 0;
  COLUMN_FOR(STORY | ENEMY, RESET_TIMING) Define::ResetTiming resetTiming{};
  COLUMN_FOR(STORY, FRIEND_MAX_LIMIT_RELEASED) bool friendMaxLimitReleased = false;
  COLUMN_FOR(STORY, SERIES_CLEAR) bool seriesCleared = false;
  COLUMN_FOR(STORY | ENEMY, UNLOCK_CONDITION) Define::UnlockCondition unlockCondition{};
  COLUMN_FOR(STORY | ENEMY, UNLOCK_CONDITION_PARAM) int32_t unlockConditionParam = 0;
  // The using-declaration makes no second field. It names the inherited one again so that it can
  // carry a mask here.
  COLUMN_FOR(STORY | DAY | ENEMY, OPEN_TIME_TEXT) using Period::openTimeText;
  COLUMN_FOR(STORY | DAY | ENEMY, CLOSE_TIME_TEXT) using Period::closeTimeText;
  COLUMN_FOR(BOARD, FIELD_OF_VIEW_DEFAULT) float fieldOfView = 0;  // whole numbers
  COLUMN_FOR(BOARD, FIELD_OF_VIEW_MIN) float filedOfViewMin = 0;
  COLUMN_FOR(BOARD, FIELD_OF_VIEW_MAX) float filedOfViewMax = 0;
  COLUMN(MODEL_NAME) std::string modelName;
  COLUMN_FOR(BOARD, BOX_TEXTURE_NAME) std::string boxTextureName;
  COLUMN_FOR(BOARD, CREASE_TYPE) Define::CreaseType creaseType{};
  COLUMN_FOR(BOARD, HEADER_IMAGE) std::string headerImage;
  COLUMN_FOR(BOARD, SOUND_SET) int32_t soundSetID = 0;
  // Meaningful for day-of-week areas alone; in the other kinds it keeps its default, which says
  // nothing about their day.
  COLUMN_FOR(DAY, DAY_OF_WEEK) Define::DayOfWeek dayOfWeek{};
  COLUMN_FOR(BOARD, BANNER_TEXTURE_NAME) engine::EnumArray<BannerType, std::string> bannerTextureNames;
  COLUMN_FOR(BOARD, STICKER_ID) int32_t stickerID = 0;
  // PUPPET_MAX sizes this array and puppetPriorities alike, so changing it keeps the two equally
  // long.
  COLUMN_FOR(STORY, PUPPET_ID) std::array<int32_t, PUPPET_MAX> puppetIDs{};
  COLUMN_FOR(STORY, PUPPET_PRIORITY) std::array<int32_t, PUPPET_MAX> puppetPriorities{};
  COLUMN_FOR(BOARD, JINGLE_ID) int32_t jingleID = 0;
  COLUMN_FOR(TRAINING, STAMINA_ITEM_ID) int32_t staminaItemID = 0;
  COLUMN_FOR(TRAINING, DEFAULT_INIT_CHALLENGE_NUM) int32_t numDefaultInitChallenges = 0;
  COLUMN_FOR(TRAINING, COMPLIMENTARY_PASS_ADD_CHALLENGE_NUM) int32_t numComplimentaryPassAddChallenges = 0;
  COLUMN_FOR(TRAINING, EVENT_ADD_CHALLENGE_NUM) int32_t numEventAddChallenges = 0;
  // Training grounds have an event window of their own, because the mask of the inherited period
  // leaves them out.
  COLUMN_FOR(TRAINING, EVENT_OPEN_DATE) TimeText eventOpenDate;
  COLUMN_FOR(TRAINING, EVENT_CLOSE_DATE) TimeText eventCloseDate;
  COLUMN_FOR(ENEMY, MONEY_ID) int32_t moneyID = 0;
  COLUMN_FOR(ENEMY, EVENT_ID) int32_t eventID = 0;

  // Only training ground rows supply the date, so ask this of no other kind of area.
  int64_t eventOpenUnixTime() const { return eventOpenDate.unixTime(); }
  int64_t eventCloseUnixTime() const { return eventCloseDate.unixTime(); }

 private:
  // One list for each of three difficulty levels, reached from outside through AddStageInfoList
  // and GetStageInfoList.
  std::array<RecordList<StageInfo>, 3> f_stageInfoLists;
};

/// A story line of the map.
struct SeriesInfo : Period, Table<SeriesInfo> {
  TABLE(6, SeriesInfo, Common, "series_info", GetSeriesInfo(ID))
  static void SetReference(const RecordList<SeriesInfo>& list, const RecordList<AreaInfo>& areaInfoList);
  // Works on the records that the list points to, so the series have to be read before.
  static void SetEventTime(const RecordList<SeriesInfo>& list) { OverridePeriods(list, Define::PeriodType::Series); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(SERIES) Define::Series series{};
  COLUMN(NAME) std::string name;
  COLUMN(FILE_NAME) std::string fileName;
  RecordList<AreaInfo> areaInfoList;
};

}  // namespace Orvane
