/*
 * Reads the area tables into records and ties them to their stages and series. The Create methods
 * have to run first, since the linking methods walk the lists that these fill and match by ID.
 * Areas of the days of the week live in a dictionary of their own, whose Sunday list holds every
 * one of them and so serves as the full list for later steps. Linking appends pointers without
 * clearing, so a second run over the same records would enter the stages twice.
 */
#include "masterdata/Areas.h"

#include "engine/Wrap.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"

namespace Orvane {

using Level = Define::DifficultyLevel;

void AreaInfo::SetData(Rows& row, Category kind) {
  category = kind;
  switch (kind) {
    // The second argument differs by kind, while the record type and the column table are shared.
    case Category::Trekkal: row.Read(this, STORY); break;
    case Category::DayOfWeek: row.Read(this, DAY); break;
    case Category::TrainingGround:
      row.Read(this, TRAINING);
      series = Define::Series::TrainingGround;
      break;
    case Category::StrongEnemy:
      row.Read(this, ENEMY);
      series = Define::Series::StrongEnemy;
      // An enemy area without an event of its own, marked by -1, uses its ID as the event.
      if (eventID == -1) eventID = ID;
      break;
  }
  // Fractions are cut towards zero: 45.7 becomes 45.
  for (float* value : {&fieldOfView, &filedOfViewMin, &filedOfViewMax}) *value = std::trunc(*value);
}

void AreaInfo::CreateCommon(RecordList<AreaInfo>& list, RecordMap<AreaInfo>& dictionary) {
  constexpr std::pair<DataType, Category> SHEETS[] = {{DataType::AreaInfo, Category::Trekkal},
                                                      {DataType::TrainingGroundAreaInfo, Category::TrainingGround},
                                                      {DataType::StrongEnemyAreaInfo, Category::StrongEnemy}};
  // Cleared once before the loop, because the three sheets go into the same list and dictionary,
  // one after the other.
  list.clear();
  dictionary.clear();
  for (const auto& [dataType, category] : SHEETS) {
    ReadTable(GetSheetName(dataType), Columns(), [&, category = category](Rows& row) {
      auto* area = MakeRecord<AreaInfo>();
      area->SetData(row, category);
      Enter(row, area, list, dictionary);
    });
  }
}

void AreaInfo::CreateDayOfWeek(DayOfWeekDictionary& dictionary) {
  dictionary.clear();
  // The subscript creates an empty list for each day. Find below then misses just for values that
  // are no day, and a day without areas still has a list.
  for (int32_t day = 0; day < +Define::DayOfWeek::Num; ++day) dictionary[static_cast<Define::DayOfWeek>(day)];
  ReadTable(GetSheetName(DataType::DayOfWeekAreaInfo), Columns(), [&](Rows& row) {
    auto* area = MakeRecord<AreaInfo>();
    area->SetData(row, Category::DayOfWeek);
    RecordList<AreaInfo>* day = dictionary.Find(area->dayOfWeek);
    // The next line uses the pointer, so Fail must not return here.
    if (day == nullptr) row.Fail("DAY_OF_WEEK", "no day of the week");
    day->push_back(area);
    // Sunday offers the areas of the other days too. A Monday area stands in two lists as the same
    // record; a Sunday area is already in its list and must not be entered twice.
    if (area->dayOfWeek != Define::DayOfWeek::Sunday) dictionary[Define::DayOfWeek::Sunday].push_back(area);
  });
}

void AreaInfo::SetReference(const RecordList<AreaInfo>& list, const StageLists& normalStageInfoLists,
                            const RecordList<StageInfo>& tutorialStageInfoList, const StageLists& pickupStageInfoLists,
                            const RecordList<StageInfo>& eventNoDifficultyStageInfoList,
                            const DayOfWeekDictionary& dayOfWeekAreaInfoDictionary,
                            const RecordList<StageInfo>& dayOfWeekStageInfoList,
                            const RecordList<StageInfo>& trainingGroundStageInfoList,
                            const RecordList<StageInfo>& strongEnemyStageInfoList) {
  const auto link = [](AreaInfo& area, const RecordList<StageInfo>& stages, Level level) {
    // An area without a matching stage gets none, and its list for that level stays empty.
    for (StageInfo* stage : stages)
      if (stage->areaID == area.ID) area.AddStageInfoList(stage, level);
  };
  for (AreaInfo* area : list) {
    for (Level level : {Level::Lv1, Level::Lv2, Level::Lv3}) {
      link(*area, normalStageInfoLists[+level], level);
      // A higher level of pick-up stages opens with as many stages as its number.
      const RecordList<StageInfo>& pickups = pickupStageInfoLists[+level];
      // The count covers the pick-up stages of all areas together, and the comparison is strict:
      // two stages are enough for a level numbered 1 but not for one numbered 2.
      if (std::ssize(pickups) > +level) link(*area, pickups, level);
    }
    // These stages come without a difficulty and are filed under Lv1, after the normal and pick-up
    // stages of that level.
    for (const auto* stages : {&eventNoDifficultyStageInfoList, &tutorialStageInfoList, &trainingGroundStageInfoList,
                               &strongEnemyStageInfoList})
      link(*area, *stages, Level::Lv1);
  }
  if (const auto* everyDay = dayOfWeekAreaInfoDictionary.Find(Define::DayOfWeek::Sunday))
    for (AreaInfo* area : *everyDay) link(*area, dayOfWeekStageInfoList, Level::Lv1);
}

void AreaInfo::SetEventTime(const RecordList<AreaInfo>& list, const DayOfWeekDictionary& dayOfWeekAreaInfoDictionary) {
  // CreateCommon puts no day areas into its list, so they need the second call.
  OverridePeriods(list, Define::PeriodType::Area);
  if (const auto* everyDay = dayOfWeekAreaInfoDictionary.Find(Define::DayOfWeek::Sunday))
    OverridePeriods(*everyDay, Define::PeriodType::Area);
}

const RecordList<StageInfo>* AreaInfo::GetStageInfoList(Level difficultyLevel) const {
  // A negative level becomes a huge number here and fails the bounds check. An empty list also
  // answers null, so callers have one case to test.
  const auto level = static_cast<size_t>(+difficultyLevel);
  return level < f_stageInfoLists.size() && !f_stageInfoLists[level].empty() ? &f_stageInfoLists[level] : nullptr;
}

void AreaInfo::AddStageInfoList(StageInfo* stageInfo, Level difficultyLevel) {
  f_stageInfoLists.at(+difficultyLevel).push_back(stageInfo);
}

int32_t AreaInfo::GetNumInitTrainingGroundChallenges(int64_t unixTime) const {
  // With 3 by default and 2 from the event, the answer is 5 within the event's period and 3
  // outside. An extra of 0 or less is ignored.
  const bool more = numEventAddChallenges > 0 && IsInPeriod(unixTime, eventOpenUnixTime(), eventCloseUnixTime());
  return engine::Wrap::Add(numDefaultInitChallenges, more ? numEventAddChallenges : 0);
}

int32_t AreaInfo::GetMaxDailyTrainingGroundChallenges(int64_t) const {
  // One parameter serves all areas at any time, so the time argument has no name.
  return Data::GetDefineParam(Define::ParamType::TrainingGroundChallengeMaxPurchases);
}

void SeriesInfo::SetReference(const RecordList<SeriesInfo>& list, const RecordList<AreaInfo>& areaInfoList) {
  for (SeriesInfo* series : list)
    for (AreaInfo* area : areaInfoList)
      if (area->seriesID == series->ID) series->areaInfoList.push_back(area);
}

}  // namespace Orvane
