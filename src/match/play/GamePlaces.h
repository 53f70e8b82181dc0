#pragma once

#include "match/play/GameTopic.h"

namespace Orvane {

struct FormationPositionInfo;
struct TutorialCharacterPositionInfo;
struct TutorialPositionInfo;

/// Where everybody stands when play begins.
class GamePlaces final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  static constexpr float BALL_MODEL_RADIUS = 1.65f;

  // Restarts
  /// Stages with places of their own for everybody start without a pass, and so do those that forbid it.
  bool IsPassStartRuleEnabled() const;
  void ResetField(FieldResetType fieldResetType);
  void ResetFieldGoalAfter();
  void SetBallPosition();
  /// Where all stand from the next restart on; the formations' own places when there is no such lesson.
  void SetTutorialPositionInfo(int32_t tutorialPositionID);
  void SetTrainingPositionInfo(int32_t stageID);

  // Formations
  void SetFormation(Team team, Half half, bool passStart, int32_t formationID);
  void MoveFormation(Team team, Half half, bool kickoff, int32_t formationID);
  void ResetFirstPassCharacter(Team team, int32_t formationID);
  Define::FieldPosition GetFieldPosition(Team team, const FormationPositionInfo* info, int32_t place) const;

  // Bodies
  void SyncRigidbodyToFieldObject(bool synced);
  void CopyFieldObjectPositionToRigidBodyPosition();
  void ResetVelocityOfFieldObject();
  void ResetVelocityOfOtherThanDynamicFieldObject();

  /// The coming turn begins with a pass.
  bool restartField = false;

 private:
  int32_t GetPassStartPositionIndex(Team team, const FormationPositionInfo* info) const;
  /// Null where the stage has no place of its own for the character.
  const TutorialCharacterPositionInfo* GetFixedFormationPosition(Team team, int32_t index) const;
  void SelectFirstPassCharacter(Team team, Character* character);

  /// The places of a tutorial or a training, where everybody has one of its own.
  TutorialPositionInfo* f_fixedPositions = nullptr;
  /// The field has been reset once: nobody drops onto the pitch any more.
  bool f_fallen = false;
};

}  // namespace Orvane
