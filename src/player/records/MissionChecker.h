#pragma once

#include "engine/OrderedMap.h"
#include "masterdata/Rewards.h"
#include "player/BattleRecords.h"

#include <array>
#include <cstdint>
#include <memory>
#include <set>
#include <span>
#include <vector>

namespace Orvane {

enum class DataMissionType : int32_t;
class MissionSheetEntity;
struct EventCardMissionSheetInfo;
struct MissionInfo;
struct MissionProgress;

/// Knows how far the player is with each mission. A check measures all that are open now; what it finds stands until the next.
class MissionChecker {
 public:
  enum class Type : int32_t { None = -1, Daily, Normal, Event, Num };
  struct MissionData {
    int32_t ID = 0;
    /// Percent; a hundred is done.
    int32_t clearRate = 0;
    int32_t count = -1, countMax = -1;
    /// The reward was taken.
    bool received = false;
    /// The player has not seen it yet.
    bool newAdded = false;
    int32_t sortNum = 0;
    MissionInfo* missionInfo = nullptr;
    /// The reward. A mission of a day has that of its day.
    const DataInfo::Item* item = nullptr;

    bool IsDone() const { return clearRate >= 100; }
    bool IsWaiting() const { return IsDone() && !received; }
  };
  using Missions = std::vector<MissionData>;

  void CheckMission();
  const Missions& GetMissionDatas(Type type) const { return f_missionList[static_cast<size_t>(type)]; }
  /// After a check: rewards that wait.
  int32_t GetClearedMissionNum();
  /// Missions of today whose reward was not taken.
  int32_t GetUnclearedDailyMissionNum() const;
  /// How far the player is with any mission but one of a day, by what the last check has counted.
  MissionData CheckMissionRate(MissionInfo& missionInfo) const;
  /// The player has looked at all there are.
  void ForgetNew() { f_newIDs.clear(); }
  /// Those that the player has reached, of all stages.
  static int32_t CountStageGoals();
  /// In which nothing is left to win.
  static int32_t CountCompletedAreas();
  /// Whoever owns a character has filled his page of the book.
  static void CheckCharacterBookMission();

  // Cards of nine missions: the beginner's guide, and those of events.
  static constexpr size_t SHEET_MISSION_NUM = 9;
  using SheetMissions = std::array<MissionInfo*, SHEET_MISSION_NUM>;
  static SheetMissions GetEventCardMissions(int32_t sheetID);
  /// For players who have accepted a friend's invitation.
  static bool IsForInvited(const EventCardMissionSheetInfo& sheet);
  /// The cards that the player sees now, in their order.
  static std::vector<const EventCardMissionSheetInfo*> GetEventCardMissionSheets();
  // Rewards that wait since the last check.
  static int32_t GetClearedBeginnersGuideNum();
  static int32_t GetClearedEventCardNum();
  /// Missions on the cards whose reward was not taken.
  static int32_t GetUnclearedEventCardMissionNum();

  static int32_t CalcRate(int64_t num, int64_t max);

 private:
  struct Measure {
    int32_t count = -1, countMax = -1;
  };

  void CheckDaily();
  void CheckNormal();
  void CheckBeginnersGuide();
  void CheckEventCards();
  void CheckEvents(DataMissionType missionType, Missions& missions);
  void CheckSheet(MissionSheetEntity& sheet, std::span<MissionInfo* const> missions) const;
  void Apply(MissionData& mission, const Measure& measure) const;
  /// Sets what the player has reached.
  void Judge(MissionData& mission, MissionProgress& progress) const;
  /// Adds those that are open to a list.
  template <class Progress>
  void Enlist(DataMissionType missionType, engine::OrderedMap<int32_t, std::shared_ptr<Progress>>& dictionary,
              Missions& missions);
  Measure MeasureMission(const MissionInfo& missionInfo) const;
  Measure MeasureMatches(const MissionInfo& missionInfo) const;
  static Measure MeasureStages(const MissionInfo& missionInfo);
  static Measure MeasureTeam(const MissionInfo& missionInfo);
  static Measure MeasureCharacters(const MissionInfo& missionInfo);
  Measure MeasureOthers(const MissionInfo& missionInfo) const;
  /// Measures a mission about other missions.
  Measure MeasureMissions(const MissionInfo& missionInfo) const;
  Measure MeasureDaily(const MissionInfo& missionInfo) const;
  /// On the cards of its event.
  static int32_t CountDoneOnCards(int32_t sheetID);
  static bool IsListed(const MissionInfo& missionInfo);

  std::array<Missions, static_cast<size_t>(Type::Num)> f_missionList;
  Missions f_contractMissions;
  std::set<int32_t> f_newIDs;
  TotalBattleRecordEntity f_allTotalBattleRecordEntity{0}, f_normalTotalBattleRecordEntity{0},
      f_trainingGroundBattleRecordEntity{0};
};

}  // namespace Orvane
