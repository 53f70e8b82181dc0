#pragma once

#include "match/play/GameTopic.h"

namespace Orvane {

/// How the pitch looks: from which side, what all figures show at once, and what is hidden for a clip.
class GameView final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  static constexpr int32_t STATUS_CONDITION_SWITCH_TIME = 30;

  // From where
  void InitGameCameraAngle();
  void UpdateTopView();
  void RotateView();
  void ReflectCameraDirectionToFieldObject();

  // Views
  ViewMode GetViewMode() const { return f_viewMode; }
  void SetViewMode(ViewMode viewMode, bool forced);
  MedalDetailViewMode GetCharacterMedalDetailViewMode() const { return f_characterMedalDetailViewMode; }
  void UpdateMedalDetail();

  // Figures
  /// The texture of the shirt that a whole side wears, wherever its members come from.
  std::string GetKit(Team team) const;
  /// Sets both sides back for `None`.
  void ResetCharacterPose(Team team);
  void SetCharacterPose(int32_t poseType, Team team);
  void UpdateKizunaSpurt();
  void ShowCharacters();
  void HideCharacters();
  void ShowTrailEffects();
  void HideTrailEffects();
  void EnableHitEffectOfCharacters();
  void DisableHitEffectOfCharacters();
  /// Sweat and stars: only while a side may act.
  void ShowCharacterStatusEffects();
  void HideCharacterStatusEffects();
  void SetVisibleOfCharacterGuidEffect(Team team, bool visible, bool animationPlay);

  // Ailments take turns on the cards and over the figures.
  void ShowStatusConditionIcon();
  void HideStatusConditionIcon();
  void UpdateStatusCondition();

  // Clips
  /// One is seen, and the match is hidden until its end.
  bool clipPlaying = false;
  void HideUnnecessaryObjectsForClipPlayback(ClipType clipType);
  /// The match goes on at the speed that the player has chosen.
  void ShowUnnecessaryObjectsForClipPlayback(ClipType clipType);
  /// Whoever stands between the camera and these two.
  void HideCharactersOfFront(const Character* mainTargetCharacter, const Character* subTargetCharacter);
  /// Which goal would hide what lies there; `None` while the camera is above the pitch.
  static Define::Direction GetDirectionOfEnabledGoalDitherMask(float positionZ);
  /// Both goals are seen, but for the one that would hide the character.
  static void DisableGoalDitherMask(const Character* mainCharacter);
  /// For an animation that keeps its pace whatever the speed of the match.
  static float ConvertFixedAnimationSpeed(float baseSpeed);
  void HideEffectRangeAll();
  /// What somebody has said with a stamp outlives a whistle.
  void CancelEffectAll(bool stampsToo);
  bool IsUIEffectPlayPhase() const { return GetPhase() != PHASE_GOAL; }

 private:
  void SetCharacterViewMode(CharacterViewMode viewMode, bool forced);

  ViewMode f_viewMode = ViewMode::Medal;
  CharacterViewMode f_characterViewMode = CharacterViewMode::Figure;
  MedalDetailViewMode f_characterMedalDetailViewMode = MedalDetailViewMode::None;
  bool f_detailTurned = false;
  /// Since ailments have last taken turns.
  int32_t f_statusConditionEffectTime = 0;
  bool f_statusConditionEffectVisibled = false;
};

}  // namespace Orvane
