#pragma once

#include "match/play/GameTopic.h"

#include <array>
#include <limits>

namespace Orvane {

/// What sides and characters gain and spend: GP, TP, TTP and flick points, and the damage that takes them.
class GamePools final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  // What a side brings along
  void SetupTeamParam(TeamParam& teamParam);
  void ReflectSpecialSkill(TeamParam& teamParam);
  /// Skills that act on the team, anew. Both sides for `None`.
  void ResetCharacterCorrectionSkill(Team team);

  // TP
  void AddTPOfCharacter(Character* character, int32_t TP, bool characterGaugeShowed, bool effectEnabled);
  void AddTPAtShot(Team team, Character* shotCharacter, bool effectEnabled);
  void AddTPAtTurnStart(Team team);

  // TTP
  void SetTTP(Team team, int32_t TTP, bool gaugeMoving);
  void AddTTP(Team team, int32_t addTTP, bool gaugeMoving);
  int32_t GetTacticsTTP(Team team) const;
  /// Tactics are paid with a full gauge.
  void ApplyMaxTTP(Team team);

  // Flick points
  bool CanStartOhajikiMode() const;
  /// For the turn that begins: a plain flick, without any special action.
  void EnableOhajikiMode();
  void DisableOhajikiMode();
  void AddOhajikiPoint(Team team, int32_t point);
  /// The side plays its flick turn with them.
  void UseOhajikiPoint(Team team);
  bool IsOhajikiPointUsed(Team team) const { return f_ohajikiPointUsed[static_cast<size_t>(+team)]; }
  /// Takes them from the sides that have just used them.
  void ResetOhajikiPoint();
  void ResetGoalOhajikiPoint();
  void ResetInactiveCharacterFriction();

  // Damage
  struct BlowOff {
    /// Pushed away from here, or along an angle.
    const Vector3* position = nullptr;
    float angle = 0;
    bool motionPlayed = true;
  };
  void StrikeBySpecialMove(Character& attacker, Character& target, const Move& specialMove, const BlowOff& blowOff,
                           bool skillsIncluded = false);
  /// The burst of an element, or of a move's.
  void PlayAttributeEffect(Define::AttributeEffect attribute, const Vector3& position, CollisionEffectSize size);
  void PlayAttributeEffect(const Move& specialMove, const Character& user, const Vector3& position, CollisionEffectSize size);
  /// What was dealt.
  int32_t AddDamageOfCharacter(Character* attackCharacter, Character* targetCharacter, const Vector3& velocity,
                               CharacterDamageType damageType, Define::StatusCondition statusConditionIcon);
  /// Falls where it stands.
  static constexpr float NO_BLOW_OFF_ANGLE = std::numeric_limits<float>::max();
  /// The angle points to the attacker.
  void BlowOffCharacter(Character* targetCharacter, float angle, Define::BlowOffLevel level, bool sePlayed, bool motionPlayed,
                        float forceOffsetZ);
  void ConsumeNormalShotGP();
  bool IsEmptyGPOrTP(Team team) const;
  void RecoveryGPAndTP(Team team);

  // Ailments
  void AddTurnStatusCondition();
  void ResetStatusCondition();

  /// The figure that the side has acted with; it pays for a plain shot.
  engine::Ref<Character> tempPlayerControlCharacter;

 private:
  void ReflectCoachSkill(TeamParam& teamParam);
  void ReflectFirstTTP(TeamParam& teamParam);
  /// Percent that the side's tactics cost less.
  int32_t GetReduceTTP(Team team) const;
  void ResetKeeperFriction();
  void ResetCharacterFriction(Team team);
  void AddDamageGP(Character* targetCharacter, int32_t damageGP, bool shownShockEffect, Define::StatusCondition statusCondition);

  std::array<bool, 2> f_ohajikiPointUsed{};
};

}  // namespace Orvane
