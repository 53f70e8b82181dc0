/*
 * Declares the records for formations, tactics, team colours and classes, and for the computer's
 * teams. Members marked COLUMN are read from a sheet; the others are filled by SetData or by the
 * linking functions of TeamInfo. A TeamInfo starts with bare IDs, and its pointers, member places
 * and staff entities stay empty until SetReference has run. Lists and Dictionaries hold one
 * optional container per difficulty level, indexed by the level's number.
 */
#pragma once

#include "framework/Color.h"
#include "masterdata/Characters.h"
#include "masterdata/Clips.h"

namespace Orvane {

// Only pointers and shared_ptr members use these types here, so declarations are enough. Code that
// makes an entity, such as SetReferenceEquipment, needs the full type.
class CoachEntity;
class ManagerEntity;
struct CoachInfo;
struct ManagerInfo;

struct FormationInfo : Table<FormationInfo> {
  TABLE(229, FormationInfo, Common2, "formation_info", GetFormationInfo(ID), GetFormationInfoList)
  /// Asks for the formation's position file as well.
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(CAN_GET) bool canGet = false;
  COLUMN(NAME) std::string name;
  COLUMN(DETAIL) std::string detail;
  COLUMN(TEXTURE_NAME) std::string textureName;
};

/// A team's set play.
struct TacticsInfo : BaseClipInfo, Table<TacticsInfo> {
  TABLE(230, TacticsInfo, Common2, "tactics_info", GetTacticsInfo(ID), GetTacticsInfoList)
  struct TacticsClipActorInfo : ClipActorInfo {
    // Set from ACTOR_EFFECT at the actor's own index.
    Define::TacticsEffect tacticsEffect = Define::TacticsEffect::None;
  };

  // The columns that SetData fetches by name and index, once per actor slot. A column added there
  // belongs in this list too.
  RULE_COLUMNS(ACTOR_TYPE, ACTOR_CONDITION_TYPE, ACTOR_SUB_CONDITION_TYPE, ACTOR_EFFECT, GP, TP, KP, SP)
  void SetData(Rows& row);
  // Chosen by usedDummyData alone; fileID is not part of it.
  std::string_view directoryName() const;
  /// What it costs when members take off so many percent.
  int32_t CalcTTP(int32_t reduction) const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(TYPE) int32_t type = 0;
  COLUMN(NAME) std::string name;
  COLUMN(DETAIL) std::string detail;
  COLUMN(CONDITION_EFFECT) std::string conditionEffect;
  COLUMN(ATTRIBUTE_EFFECT) Define::AttributeEffect attributeEffect{};
  COLUMN(OVERALL_EFFECT) Define::TacticsOverallEffect overallEffect{};
  // The full cost, before CalcTTP takes a reduction off.
  COLUMN(CONSUME_TTP) int32_t consumptionTTP = 0;
  COLUMN(CAN_GET) bool canGet = false;
  COLUMN(BALL_BALLOON) std::array<bool, 2> showedBallBalloons{};
  COLUMN(CONDITION) Define::InvocationCondition invocationCondition{};
  // Does not limit how many actors SetData reads.
  COLUMN(PLAY_ACTOR_NUM) int32_t numOfPlayingActors = 0;
  COLUMN(SE_SOUND_NAME) std::array<std::string, 10> seSoundNames;
  COLUMN(VOICE_SOUND_ID) std::array<int32_t, 3> voiceSoundIDs{};
  COLUMN(DEBUG_LIST_VIEW_HIDDEN) bool hiddenDebugListView = false;
  COLUMN(DUMMY_DATA_USED) bool usedDummyData = false;
  COLUMN(TEXTURE_NAME) std::string textureName;
  int32_t directoryID = 0;
  // Derived from ID by SetData, not read from a column.
  int32_t fileID = 0;
};

struct TacticsOccurInfo : Table<TacticsOccurInfo> {
  TABLE(231, TacticsOccurInfo, Common2, "tactics_occur_info", GetTacticsOccurInfo(invocationCondition))

  COLUMN(CONDITION) Define::InvocationCondition invocationCondition{};
  COLUMN(DETAIL) std::string detail;
};

// Four plain amounts, not tied to a table. Not to be confused with Define::TacticsEffect, which an
// actor's tacticsEffect holds.
struct TacticsEffect {
  int32_t GP = 0;
  int32_t TP = 0;
  int32_t KP = 0;
  int32_t SP = 0;
};

/// Which routes the computer player looks at.
enum class RouteSearchMode : int32_t { Normal, Simple };

struct COMInfo : Table<COMInfo> {
  TABLE(228, COMInfo, Common2, "com_info", GetCOMInfo(ID))

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FILE_NAME) std::string fileName;
  COLUMN(ROUTE_SEARCH_MODE) RouteSearchMode routeSearchMode{};
};

struct TeamClassInfo : Table<TeamClassInfo> {
  TABLE(233, TeamClassInfo, Common2, "team_class_info", GetTeamClassInfo(ID), GetTeamClassInfoList)

  COLUMN(ID) int32_t ID = 0;
  COLUMN(CLASS) int32_t Class = 0;
  COLUMN(POWER_BORDER) int32_t PowerBorder = 0;
};

struct TeamColorInfo : Table<TeamColorInfo> {
  TABLE(232, TeamColorInfo, Common2, "team_color_info", GetTeamColorInfo(ID))
  RULE_COLUMNS(R, G, B)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  // Both colours are built in SetData from the indexed R, G and B columns.
  Color color3D;
  Color color2D;
  // Holds the bare name while the row is read and the path under "Textures/Medals/" once SetData
  // is done.
  COLUMN(FRAME) std::string color2DFrameName;
};

/// A team of the computer, once for every difficulty level.
struct TeamInfo {
  // All these sheets fill the same record. The type member tells the kinds apart afterwards.
  SHEET(234, Team00Info, Team00, "team_00_info")
  SHEET(235, Team10Info, Team10, "team_10_info")
  SHEET(236, Team20Info, Team20, "team_20_info")
  SHEET(237, TeamTestInfo, TeamTest, "team_test_info")
  SHEET(238, TeamTutorialInfo, TeamTutorial, "team_tutorial_info")
  SHEET(239, TeamMultiInfo, TeamMulti, "team_multi_info")
  SHEET(240, TeamRankingInfo, TeamRanking, "team_ranking_info")
  SHEET(241, TeamRankingBossInfo, TeamRankingBoss, "team_ranking_boss_info")
  SHEET(242, TeamPickupInfo, TeamPickup, "team_pickup_info")
  SHEET(243, TeamDayOfWeekInfo, TeamDayOfWeek, "team_day_of_week_info")
  SHEET(244, TeamTrainingGroundInfo, TeamTrainingGround, "team_training_ground_info")
  SHEET(245, TeamStrongEnemyInfo, TeamStrongEnemy, "team_strong_enemy_info")
  enum class Type : int32_t {
    Story, Test, Tutorial, DayOfWeek, Pickup, Multi, Ranking, RankingBoss, TrainingGround, StrongEnemy
  };
  static constexpr int AI_NUM = 3;
  // SetData passes BOSS or OTHERS to Read, which ties columns marked for BOSS to the boss teams.
  static constexpr uint32_t BOSS = 1;
  static constexpr uint32_t OTHERS = 2;

  using Lists = std::array<std::optional<RecordList<TeamInfo>>, 3>;
  using Dictionaries = std::array<std::optional<RecordMap<TeamInfo>>, 3>;

  static std::span<const Column> Columns();
  // Replaces the teams of the lists as the group demands, then reads the group's sheet. It links
  // nothing, so SetReference has to follow.
  static void Create(DataGroup group, Lists& lists, Dictionaries& dictionaries,
                     const CharacterInfo::FixedDictionaries& fixedCharacterInfoDictionaries);
  // Fills member places and captains only; formation, tactics and staff are left alone.
  static void SetReferenceTeamMember(const RecordList<CharacterInfo>& characterInfoList);
  static void SetReference(const RecordList<CharacterInfo>& characterInfoList);
  /// Links only the boss teams of this rival.
  static void SetReference(const RecordList<CharacterInfo>& characterInfoList, int32_t rivalTeamID);
  // Works from the IDs already in the team, so the row must have been read before.
  static void SetReferenceEquipment(TeamInfo& teamInfo, Define::DifficultyLevel difficultyLevel);
  void SetData(Rows& row, Type type);

  // Comes from the group being loaded, not from a column.
  Type type{};
  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(PLAYER_NAME) std::string playerName;
  COLUMN(COM_ID) std::array<int32_t, AI_NUM> aiIDs{};
  COLUMN(TEAM_COLOR) int32_t teamColor = 0;
  COLUMN(STICKER_ID) int32_t stickerID = 0;
  COLUMN(FORMATION_ID) int32_t formationID = 0;
  COLUMN(TACTICS_ID) int32_t tacticsID = 0;
  COLUMN(COACH_ID) int32_t coachID = 0;
  COLUMN(MANAGER_ID) int32_t managerID = 0;
  // Stays 0 for teams that are not bosses. SetReference compares it with the rival it is given.
  COLUMN_FOR(BOSS, RIVAL_TEAM_ID) int32_t rivalTeamID = 0;
  // This and the next three pointers are null until SetReferenceEquipment looks them up by the IDs
  // above.
  const FormationInfo* formationInfo = nullptr;
  const TacticsInfo* tacticsInfo = nullptr;
  CoachInfo* coachInfo = nullptr;
  ManagerInfo* managerInfo = nullptr;
  // The coach's limitBreakCount for this team's difficulty. It is handed on as limit break
  // experience, from which the entity's limit break is worked out. It stays 0 without a coach.
  int32_t numCoachLimitBreaks = 0;
  int32_t numManagerLimitBreaks = 0;
  // Five on the field, then the bench; 0 is a free place.
  std::array<int32_t, Define::TEAM_MEMBER_NUM> memberIDs{};
  // Runs parallel to memberIDs: the same index means the same member, and null goes with a 0
  // there.
  std::array<CharacterInfo*, Define::TEAM_MEMBER_NUM> memberInfos{};
  // Set together with captainInfo from the member marked as captain; 0 and null if there is none.
  int32_t captainID = 0;
  CharacterInfo* captainInfo = nullptr;
  std::shared_ptr<CoachEntity> coachEntity;
  std::shared_ptr<ManagerEntity> managerEntity;
};

}  // namespace Orvane
