#pragma once

#include "framework/Color.h"
#include "masterdata/Characters.h"
#include "masterdata/Clips.h"

namespace Orvane {

class CoachEntity;
class ManagerEntity;
struct CoachInfo;
struct ManagerInfo;

struct FormationInfo : Table<FormationInfo, DataType::FormationInfo> {
  static std::span<const Column> Columns();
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
struct TacticsInfo : BaseClipInfo, Table<TacticsInfo, DataType::TacticsInfo> {
  struct TacticsClipActorInfo : ClipActorInfo {
    Define::TacticsEffect tacticsEffect = Define::TacticsEffect::None;
  };

  static std::span<const Column> Columns();
  RULE_COLUMNS(ACTOR_TYPE, ACTOR_CONDITION_TYPE, ACTOR_SUB_CONDITION_TYPE, ACTOR_EFFECT, GP, TP, KP, SP)
  void SetData(Rows& row);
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
  COLUMN(CONSUME_TTP) int32_t consumptionTTP = 0;
  COLUMN(CAN_GET) bool canGet = false;
  COLUMN(BALL_BALLOON) std::array<bool, 2> showedBallBalloons{};
  COLUMN(CONDITION) Define::InvocationCondition invocationCondition{};
  COLUMN(PLAY_ACTOR_NUM) int32_t numOfPlayingActors = 0;
  COLUMN(SE_SOUND_NAME) std::array<std::string, 10> seSoundNames;
  COLUMN(VOICE_SOUND_ID) std::array<int32_t, 3> voiceSoundIDs{};
  COLUMN(DEBUG_LIST_VIEW_HIDDEN) bool hiddenDebugListView = false;
  COLUMN(DUMMY_DATA_USED) bool usedDummyData = false;
  COLUMN(TEXTURE_NAME) std::string textureName;
  int32_t directoryID = 0;
  int32_t fileID = 0;
};

struct TacticsOccurInfo : Table<TacticsOccurInfo, DataType::TacticsOccurInfo> {
  static std::span<const Column> Columns();

  COLUMN(CONDITION) Define::InvocationCondition invocationCondition{};
  COLUMN(DETAIL) std::string detail;
};

struct TacticsEffect {
  int32_t GP = 0;
  int32_t TP = 0;
  int32_t KP = 0;
  int32_t SP = 0;
};

/// Which routes the computer player looks at.
enum class RouteSearchMode : int32_t { Normal, Simple };

struct COMInfo : Table<COMInfo, DataType::COMInfo> {
  static std::span<const Column> Columns();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(FILE_NAME) std::string fileName;
  COLUMN(ROUTE_SEARCH_MODE) RouteSearchMode routeSearchMode{};
};

struct TeamClassInfo : Table<TeamClassInfo, DataType::TeamClassInfo> {
  static std::span<const Column> Columns();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(CLASS) int32_t Class = 0;
  COLUMN(POWER_BORDER) int32_t PowerBorder = 0;
};

struct TeamColorInfo : Table<TeamColorInfo, DataType::TeamColorInfo> {
  static std::span<const Column> Columns();
  RULE_COLUMNS(R, G, B)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  Color color3D;
  Color color2D;
  COLUMN(FRAME) std::string color2DFrameName;
};

/// A team of the computer, once for every difficulty level.
struct TeamInfo {
  enum class Type : int32_t {
    Story, Test, Tutorial, DayOfWeek, Pickup, Multi, Ranking, RankingBoss, TrainingGround, StrongEnemy
  };
  static constexpr int AI_NUM = 3;
  static constexpr uint32_t BOSS = 1;
  static constexpr uint32_t OTHERS = 2;

  using Lists = std::array<std::optional<RecordList<TeamInfo>>, 3>;
  using Dictionaries = std::array<std::optional<RecordMap<TeamInfo>>, 3>;

  static std::span<const Column> Columns();
  static void Create(DataGroup group, Lists& lists, Dictionaries& dictionaries,
                     const CharacterInfo::FixedDictionaries& fixedCharacterInfoDictionaries);
  static void SetReferenceTeamMember(const RecordList<CharacterInfo>& characterInfoList);
  static void SetReference(const RecordList<CharacterInfo>& characterInfoList);
  /// Links only the boss teams of this rival.
  static void SetReference(const RecordList<CharacterInfo>& characterInfoList, int32_t rivalTeamID);
  static void SetReferenceEquipment(TeamInfo& teamInfo, Define::DifficultyLevel difficultyLevel);
  void SetData(Rows& row, Type type);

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
  COLUMN_FOR(BOSS, RIVAL_TEAM_ID) int32_t rivalTeamID = 0;
  FormationInfo* formationInfo = nullptr;
  TacticsInfo* tacticsInfo = nullptr;
  CoachInfo* coachInfo = nullptr;
  ManagerInfo* managerInfo = nullptr;
  int32_t numCoachLimitBreaks = 0;
  int32_t numManagerLimitBreaks = 0;
  // Five on the field, then the bench; 0 is a free place.
  std::array<int32_t, Define::TEAM_MEMBER_NUM> memberIDs{};
  std::array<CharacterInfo*, Define::TEAM_MEMBER_NUM> memberInfos{};
  int32_t captainID = 0;
  CharacterInfo* captainInfo = nullptr;
  std::shared_ptr<CoachEntity> coachEntity;
  std::shared_ptr<ManagerEntity> managerEntity;
};

}  // namespace Orvane
