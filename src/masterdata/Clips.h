/*
 * Describes the records of two cut scene sheets and the actors that play in them. The column marks
 * say which cells fill which member, while SetData handles the rule columns itself and builds the
 * actor list out of them. The shared base keeps that list and counts main and sub actors from it
 * on each call.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// A part in a cut scene, cast by a rule rather than by name.
struct ClipActorInfo {
  /// Whether the part costs its player something.
  bool statusChanged() const { return GP != 0 || TP != 0 || KP != 0 || SP != 0; }

  // These defaults stand until SetData overwrites them. It sets type and conditionType, and leaves
  // subConditionType and the four costs as they are here.
  Define::ActorType type = Define::ActorType::None;
  Define::ActorConditionType conditionType = Define::ActorConditionType::None;
  Define::ActorSubConditionType subConditionType = Define::ActorSubConditionType::None;
  // In percent of the player's totals.
  int32_t GP = 0;
  int32_t TP = 0;
  int32_t KP = 0;
  int32_t SP = 0;
};

struct BaseClipInfo {
  int32_t numOfMainActors() const { return CountActors(Define::ActorType::Main); }
  int32_t numOfSubActors() const { return CountActors(Define::ActorType::Sub); }

  // Holds base pointers. In a LineupClipInfo they point to LineupClipActorInfo objects, so
  // reaching the animation fields takes a cast.
  std::vector<ClipActorInfo*> clipActorInfoList;

 private:
  int32_t CountActors(Define::ActorType type) const;
};

struct GoalClipInfo : BaseClipInfo, Table<GoalClipInfo> {
  TABLE(219, GoalClipInfo, Common2, "goal_clip_info", GetGoalClipInfo(ID), GetGoalClipInfoList)
  RULE_COLUMNS(ACTOR_TYPE, ACTOR_CONDITION_TYPE)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(DETAIL) std::string detail;
  COLUMN(GOAL_TIME_STATUS) Define::GoalTimeStatus goalTimeStatus{};
  COLUMN(MAIN_TEAM_GOAL_SHOWN) bool shownGoalOfMainTeam = false;
  COLUMN(SUB_TEAM_GOAL_SHOWN) bool shownGoalOfSubTeam = false;
  COLUMN(PLAY_ACTORS_NUM) int32_t numOfPlayingActors = 0;
  // One array column fills all ten values: cell n of SE_SOUND_ID goes to seSoundIDs[n].
  COLUMN(SE_SOUND_ID) std::array<int32_t, 10> seSoundIDs{};
  COLUMN(VOICE_SOUND_ID) std::array<int32_t, 3> voiceSoundIDs{};
  int32_t fileID = 0;
};

struct LineupClipInfo : BaseClipInfo, Table<LineupClipInfo> {
  TABLE(220, LineupClipInfo, Common2, "lineup_clip_info", GetLineupClipInfo(ID), GetLineupClipInfoList)
  struct LineupClipActorInfo : ClipActorInfo {
    int32_t animationType = 0;  // 0 win, 1 draw, 2 lose, 3 defeat
    int32_t animationNo = 0;    // -1: any
  };

  RULE_COLUMNS(ACTOR_TYPE, ACTOR_CONDITION_TYPE, ACTOR_ANIMATION_TYPE, ACTOR_ANIMATION_NO)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(PLAY_ACTORS_NUM) int32_t numOfPlayingActors = 0;
  COLUMN(SE_SOUND_ID) std::array<int32_t, 10> seSoundIDs{};
  COLUMN(VOICE_SOUND_ID) std::array<int32_t, 3> voiceSoundIDs{};
  // Has no column; SetData derives it from ID, so it is valid only after Read has filled ID.
  int32_t fileID = 0;
};

}  // namespace Orvane
