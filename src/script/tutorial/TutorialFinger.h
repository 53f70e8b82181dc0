#pragma once

#include "engine/Vector.h"
#include "framework/Task.h"
#include "match/play/Player.h"

namespace Orvane {

class MenuSprite;

/// A hand that shows where to tap, and which way to pull. On request it really does it: the side that plays takes its touch
/// for that of the player.
class TutorialFinger final : public Task {
 public:
  using Vector3 = engine::Vector3;
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_TAP, PHASE_PULL, PHASE_SWING };
  enum class FingerType : int32_t { Normal, Touch };

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  bool IsPlaying() const { return GetPhase() > PHASE_LOAD; }

  void Show();
  void Hide(bool stopMove);
  void SetText(std::string_view text);
  void SetType(FingerType fingerType);
  void SetPosition(const Vector3& position);
  Vector3 GetPosition() const;
  void SetRotation(const Vector3& rotation);
  /// The whole motion moves along with the character from now on.
  void SetCharacter(const Character* character);
  /// Where a pull begins that may begin anywhere: the finger taps the character first.
  void SetAllTouchModePosition(const Vector3& position) { f_allTouchPosition = position; }

  // From where the finger is now.
  void PlayTap(bool loop, bool longTap, bool controlMedal);
  void PlayPull(const Vector3& pullPosition, bool loop, bool controlMedal, bool allTouchMode);
  /// Then it swings round the start, by degrees.
  void PlayPullAndSwing(const Vector3& pullPosition, float swingAngle, bool loop, bool controlMedal, bool allTouchMode);
  void Stop();

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override { LetGo(); }

 private:
  enum class Mode : int32_t { None = -1, Tap, Pull, Swing, PullAndSwing };
  enum class SubPhase : int32_t { None = -1, Drop, Touch, Raise, Pull, Return, SwingLeft, SwingRight, SwingCenter };

  void Load();
  void Tap();
  void Drop();
  void Touch();
  void Raise();
  void Pull();
  void Swing();
  void UpdateEffect();

  void Begin(int32_t phase, SubPhase subPhase, int32_t moveTime);
  void BeginPull(Mode mode, const Vector3& start, const Vector3& end, bool loop, bool controlMedal, bool allTouchMode);
  void EndMotion();
  void BeginTap();
  void SetTapFrom(const Vector3& position);
  /// Down becomes up, and up down.
  void ReverseTap();
  void UpdateTap();
  void UpdatePosition(bool control);
  Vector3 NextArcPoint();
  float share() const { return static_cast<float>(GetPhaseTime()) / static_cast<float>(f_moveTime); }

  void TakeControl(bool controlMedal);
  /// The player's own touches count again.
  void LetGo();

  Mode f_mode = Mode::None;
  SubPhase f_subPhase = SubPhase::None;
  engine::Ref<MenuSprite> f_finger, f_effect;
  engine::Ref<Player> f_player;
  Player::ControlMode f_controlMode = Player::ControlMode::Manual;
  engine::Ref<const Character> f_character;
  int32_t f_moveTime = -1;
  float f_angle = 0, f_addAngle = 0;
  Vector3 f_tapPositionStart, f_tapPositionEnd, f_pullPositionStart, f_pullPositionEnd;
  Vector3 f_startScale, f_endScale;
  /// Where the character stood when it was taken.
  Vector3 f_startCharacterPosition;
  Vector3 f_allTouchPosition;
  bool f_loop = false, f_longTap = false, f_enabledAllTouch = false;
  /// The ripple under the finger plays.
  bool f_updateEffect = false;
};

}  // namespace Orvane
