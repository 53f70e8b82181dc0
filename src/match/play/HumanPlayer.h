#pragma once

#include "match/play/Player.h"

namespace Orvane {

/// Touches, turned into arrows and choices. The first finger selects, pulls and lets go; the second one bends the arrow and
/// changes what the pull does.
class HumanPlayer final : public Player {
 public:
  using Player::Player;

  /// Goes on with a touch that began while the computer played.
  void SetupSemiAutoControl() { f_semiAutoStarted = true; }
  /// A pull that began while a lesson spoke counts from its beginning.
  void EnableControl() override;

  void Init() override;
  void ShowRangeOfKeeperThrow(Character* character) override;
  void HideRangeOfKeeperThrow() override;
  void SetPullMode(PullMode pullMode) override;
  void OnAwake() override;
  void OnPause(bool paused) override { f_resumed |= !paused; }

 protected:
  void OnOffenceControl(int32_t updateTime) override;
  void OnOffenceAction(int32_t updateTime) override;
  void OnDefenseControl(int32_t updateTime) override;
  void OnShootControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnDribbleControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnBlockControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnCatchControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnPassComboControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnShootChainControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }

 private:
  void OnTouchBegan(const Vector2& touchPoint);
  void OnTouchBeganOnHeldArrow(const Vector2& touchPoint, const Vector3& ground, Character* touched);
  void OnTouchMoving(const Vector2& touchPoint);
  void OnTouchEnded();
  void OnTouchCanceled();
  void OnSpecialMoveSelect(int32_t updateTime);

  // Steps of a touch. False: the touch does nothing.
  bool BeginPass(const Vector2& touchPoint, Character* touched, Character* receiver);
  bool BeginPull(const Vector2& touchPoint, const Vector3& ground, Character* touched);
  void AimPass(const Vector2& touchPoint, Character* touched);
  void FollowPass(const Vector2& touchPoint);
  void BendArrow();
  bool CancelPullWhenDifferentFromGuide();
  void GiveUp(const Cancel& cancel);

  Character* FindTouchedCharacter(const Vector2& point) const;
  Character* FindCharacterBeside(const Vector3& ground) const;
  bool IsStillWhereItBegan(const Vector2& point) const;
  bool IsStillOn(const Character& character, const Vector2& point) const;
  Character* FindFirstPassReceiver(const Vector3& ground, float range) const;
  void ShowFirstPass() const;
  /// At a kick-off only a pass counts.
  bool RefuseFirstTouch() const;
  bool CanMoveCharacter(const Character* character) const;
  void NextPullMode();
  void StartPullArrowFinger(const Vector2& touchPoint, const Vector3& ground);
  void HideDecisions();
  void CorrectArrowShotPositionTail();
  bool CanRotateView(const Vector2& touchPoint) const;
  void UpdateMenuVisibleByTouchPosition(const Vector2& touchPoint);
  void UpdateCameraZoomByTouchPoint(const Vector2& touchPoint);

  bool f_arrowHeadMoving = false;
  /// Where the touch began, on the screen and on the ground.
  Vector2 f_beganPoint;
  Vector3 f_beganPosition;
  /// The touch began on somebody's sign, and not on him.
  bool f_signTouched = false;
  /// The touch began on who was selected already, or just beside him, and has not left it.
  bool f_keptTouchingCharacter = false;
  bool f_semiAutoStarted = false, f_controlReturned = false, f_resumed = false;
};

}  // namespace Orvane
