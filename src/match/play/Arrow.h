#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"
#include "framework/Tween.h"

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <span>

namespace Orvane {

class ArrowPassGuide;
class ArrowShotGuide;
class ArrowShotLine;
class Character;
class MenuSprite;
class Sprite;
struct MatchState;
struct ShotPath;

/// What is pulled on the pitch to aim. Angles are degrees, 0 along +z and 90 along +x. Angle and distance are kept as
/// integers, 65535 to the unit, which is how they reach the opponent. While its control is disabled, no pull does anything.
class Arrow : public Task {
 public:
  using Vector2 = engine::Vector2;
  using Vector3 = engine::Vector3;

  static constexpr int32_t FLOATING_POINT_ACCURACY = 65535;
  /// Pixels of the pulled images for each unit of the pitch.
  static constexpr float VIEW_SCALE = 11;

  /// What the pull is measured from.
  virtual void SetPositionCenter(const Vector3& position);
  const Vector3& GetPositionCenter() const { return f_positionCenter; }
  /// From there to where the arrow is drawn.
  virtual void SetPositionCenterOffset(const Vector3& offset);
  const Vector3& GetPositionCenterOffset() const { return f_positionCenterOffset; }
  const Vector3& GetPositionTail() const { return f_positionTail; }
  /// After the camera has moved.
  void UpdatePositionCenter() { OnCenterPositionUpdate(); }

  void SetAngle(float angle);
  void SetAngleFromInt(int32_t angle);
  float GetAngle() const { return static_cast<float>(f_angle) / FLOATING_POINT_ACCURACY; }
  int32_t GetAngleToInt() const { return f_angle; }
  void SetDistance(float distance);
  void SetDistanceFromInt(int32_t distance);
  float GetDistance(bool limit) const;
  int32_t GetDistanceToInt() const { return f_distance; }
  float GetDistanceMin() const { return static_cast<float>(f_distanceMin) / FLOATING_POINT_ACCURACY; }
  float GetDistanceMax() const { return static_cast<float>(f_distanceMax) / FLOATING_POINT_ACCURACY; }
  void SetLimitOfDistance(float min, float max);

  // A speed for each tick, or a number of ticks
  void MoveAngle(float angle, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType);
  void MoveAngleFromInt(int32_t angle, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType);
  void MoveDistance(float distance, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType);
  void MoveDistanceFromInt(int32_t distance, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType);
  bool IsAngleMoving() const { return f_angleMoving; }
  bool IsDistanceMoving() const { return f_distanceMoving; }
  virtual void CancelMove();

  virtual void Pull(const Vector2& touchPoint) = 0;
  virtual void Pull(float angle, float distance);
  virtual void PullFromInt(int32_t angle, int32_t distance);

  virtual void Show() { f_showed = true; }
  virtual void Hide() { f_showed = false; }
  bool IsShown() const { return f_showed; }
  /// The handle that a second touch takes.
  virtual void ShowDecision();
  virtual void HideDecision() { f_decisionShowed = false; }
  bool IsDecisionShown() const { return f_decisionShowed; }
  void EnableControl() { f_controlEnabled = true; }
  void DisableControl() { f_controlEnabled = false; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  static constexpr int32_t PHASE_WAIT = 0, PHASE_LOAD = 1;

  /// Moves on; true while anything has moved.
  virtual bool UpdateTween();
  virtual void OnLoad() {}
  /// Before `OnLoaded`, with the same resources: what is too much for one frame. Asked again until it is all there.
  virtual bool BuildParts() { return true; }
  virtual void OnLoaded() {}
  /// Shows the pull as it is now.
  virtual void OnPulled() {}
  virtual void OnUpdateDecisionAnimation(int32_t updateTime) {}
  virtual void OnCenterPositionUpdate() {}

  /// Where it is drawn.
  Vector3 center() const { return f_positionCenter + f_positionCenterOffset; }
  static Vector3 Ahead(const Vector3& start, float angle, float distance);
  static Vector3 ToGround(const Vector2& touchPoint);
  /// These look at the way from there to the centre.
  float CalcAngleFromPositionCenter(const Vector3& position) const;
  float CalcDistanceFromPositionCenter(const Vector3& position) const;
  /// Until it crosses a line of the pitch.
  static float CalcLineLength(const Vector3& start, float angle, float distance);
  /// Along the ground, from the rim of the one who plays the ball.
  void LayOutLine(Sprite& line, const Vector3& end, const Character* character) const;
  /// Too short to count. While the camera moves nothing is.
  bool IsPullCanceled() const;
  /// The scale of what is drawn on the screen, so that it lies where the finger is, however high the camera and long the phone.
  float GetCameraScale() const;
  /// The angle as the screen shows it.
  float GetScreenAngle() const;

  void PlaySEWhenPulling();
  void StopSEWhenPulling();

  bool f_controlEnabled = true, f_showed = false;
  Vector3 f_positionCenter, f_positionCenterOffset, f_positionTail;
  int32_t f_angle = 0, f_distance = 0;
  int32_t f_distanceMin = std::numeric_limits<int32_t>::min(), f_distanceMax = std::numeric_limits<int32_t>::max();

 private:
  TweenAngle f_angleTween;
  Tween f_distanceTween;
  bool f_angleMoving = false, f_distanceMoving = false, f_decisionShowed = false;
  int32_t f_decisionUpdateTime = 0, f_pullSEChannelNo = -1;
};

/// Has a knob on the screen, which lies where the arrow has its centre.
class KnobArrow : public Arrow {
 public:
  bool IsTailTouched(const Vector2& touchPoint) const;
  /// Where its handle is on the screen.
  Vector3 GetDecisionPosition() const;

 protected:
  void AddKnob(const char* layout, int32_t drawPriority);
  void OnCenterPositionUpdate() override;

  engine::Ref<MenuSprite> f_knob;
};

/// Flies away from the finger, which pulls the knob back from the centre.
class SlingArrow : public KnobArrow {
 public:
  using Arrow::Pull;
  void Pull(const Vector2& touchPoint) override;

  using Arrow::Show;
  using Arrow::Hide;
  void ShowDecision() override;
  void HideDecision() override;

 protected:
  void OnPulled() override;
  void OnUpdateDecisionAnimation(int32_t updateTime) override;
  /// Whom nobody pulls any more is marked as one who could be pulled.
  static void ShowChoice(Character* character, bool chosen);
};

/// Flicks a character, and shows what will come of it.
class ArrowShot final : public SlingArrow {
 public:
  enum class Mode : int32_t { Shot, Dribble };
  enum class LineType : int32_t { Shot, Dribble, Num };

  ArrowShot();
  ~ArrowShot() override;

  void SelectCharacter(Character* character);
  using Arrow::SetLimitOfDistance;
  void SetLimitOfDistance(const Character& character);
  void Reset();
  Vector3 CalcForce(float distance, float angle) const;
  void SetForce(const Vector3& force) { f_force = force; }
  /// A shown guide may have a force of its own.
  Vector3 GetForce(bool arrowGuideForceIncluded) const;

  // Bends the path: up to 45 degrees to either side
  void SetHeadAngleOffset(float offset);
  void SetHeadAngleOffsetFromInt(int32_t offset);
  float GetHeadAngleOffset() const { return static_cast<float>(f_headAngleOffset) / FLOATING_POINT_ACCURACY; }
  int32_t GetHeadAngleOffsetToInt() const { return f_headAngleOffset; }
  void MoveHeadAngleOffset(float offset, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType);
  void MoveHeadAngleOffsetFromInt(int32_t offset, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType);
  bool IsHeadAngleOffsetMoving() const { return f_headAngleOffsetMoving; }
  /// Not behind the character's back.
  bool IsHeadMovable(float angle) const;
  /// From where the arrow is drawn.
  float CalcHeadAngleFromPositionCenter(const Vector3& worldPoint) const;
  float CalcHeadAngleFromPositionCenter(const Vector2& touchPoint) const;

  void SetLineType(LineType lineType);
  LineType GetLineType() const { return f_lineType; }
  Mode GetMode() const { return f_lineType == LineType::Dribble ? Mode::Dribble : Mode::Shot; }
  void UpdateGuideLine();
  /// What letting go begins, if not a plain shot.
  void ShowModeGuide();
  Character* GetPassReceivedCharacter() const;
  void SetPassReceivedCharacter(Character* character);
  /// In the last look-ahead, also once the arrow has gone.
  bool IsBallMoved() const;
  bool IsMateReached() const;
  ArrowShotGuide* GetArrowShotGuide() const;

  void CancelMove() override;
  void Show() override;
  void Hide() override;
  void OnAwake() override;

 protected:
  bool UpdateTween() override;
  void OnLoad() override;
  bool BuildParts() override;
  void OnLoaded() override;
  void OnPulled() override;
  void OnCenterPositionUpdate() override;

 private:
  Vector3 f_force;
  int32_t f_headAngleOffset = 0;
  Tween f_headAngleOffsetTween;
  bool f_headAngleOffsetMoving = false;
  LineType f_lineType = LineType::Shot;
  engine::Ref<Character> f_selectedCharacter, f_passReceivedCharacter;
  engine::Ref<Sprite> f_circle;
  engine::Ref<MenuSprite> f_dribbleMode;
  /// The character's and the ball's.
  std::array<engine::Ref<ArrowShotLine>, 2> f_arrowShotLines;
  engine::Ref<ArrowShotGuide> f_arrowShotGuide;
  /// Kept between look-ahead and look-ahead.
  std::unique_ptr<MatchState> f_ahead;
  std::unique_ptr<ShotPath> f_path;
};

/// Points from who passes to where the finger is.
class PassArrow : public Arrow {
 public:
  void SelectCharacter(Character* character);
  using Arrow::Pull;
  void Pull(const Vector2& touchPoint) override;
  void PullByWorldPosition(const Vector3& position);
  /// The passer moves on by a part of it.
  Vector3 CalcForce(float angle, float distance) const;

 protected:
  void OnPulled() override;
  float CalcAngleTo(const Vector3& position) const;

  engine::Ref<Character> f_selectedCharacter;
};

/// Lofts the ball to a team-mate.
class ArrowPass final : public PassArrow {
 public:
  /// Where a pass is sure to succeed, and where it may.
  enum class CircleType : int32_t { In, Out, Num };

  void SelectCharacter(Character* character);
  void SetCircleSize(CircleType type, float size);
  float GetCircleSize(CircleType type) const { return f_circleSizes[static_cast<size_t>(type)]; }
  void ShowCircle();
  void HideCircle();
  using Arrow::Show;
  void Show(bool circleShowed);
  void Hide() override { Hide(true); }
  void Hide(bool circleHidden);
  void Reset();
  void SetPassReceivedCharacter(Character* character);
  Character* GetPassReceivedCharacter() const;
  ArrowPassGuide* GetArrowPassGuide() const;
  /// To where the ball just reaches the receiver, if there is one.
  void GetAngleAndDistance(float& angle, float& distance, float margin) const;
  Vector3 CalcPassPosition() const;
  Vector3 CalcForceMax() const;

  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnLoaded() override;
  void OnPulled() override;
  void OnCenterPositionUpdate() override;

 private:
  std::array<float, 2> f_circleSizes{};
  engine::Ref<Sprite> f_circle, f_line, f_point;
  engine::Ref<Character> f_passReceivedCharacter;
  engine::Ref<ArrowPassGuide> f_arrowPassGuide;
};

/// Lets a pull begin far from the character.
class ArrowFinger final : public KnobArrow {
 public:
  void Pull(const Vector2& touchPoint) override;
  void Pull(float angle, float distance) override;
  void PullFromInt(int32_t, int32_t) override {}
  void Use(bool used) { f_using = used; }
  bool IsUsing() const { return f_using; }
  void Show() override;
  void Hide() override;
  void ShowDecision() override;
  void HideDecision() override;
  void OnAwake() override;
  void OnUpdate() override;

 protected:
  void OnLoad() override;
  void OnLoaded() override;
  void OnUpdateDecisionAnimation(int32_t updateTime) override;

 private:
  Vector2 f_touchEffectiveRangeLeftTop, f_touchEffectiveRangeRightBottom;
  bool f_using = false;
};

/// The goalkeeper's throw.
class ArrowThrow final : public SlingArrow {
 public:
  void SelectCharacter(Character* character);
  void SetPassReceivedCharacter(Character* character);
  Character* GetPassReceivedCharacter() const;
  using Arrow::SetLimitOfDistance;
  void SetLimitOfDistance(const Character& character);
  /// As far as the longest pull throws.
  void SetCircleSize(float size);
  float GetCircleSize() const { return f_circleSize; }
  using Arrow::Pull;
  void Pull(const Vector2& touchPoint) override { Pull(touchPoint, {}); }
  /// Snaps to one of the characters.
  void Pull(const Vector2& touchPoint, std::span<Character* const> characters);
  const Vector3& GetPositionThrow() const { return f_positionThrow; }
  void SetPositionThrow(const Vector3& end);
  float CalcThrowAngle(const Vector3& end) const;
  float CalcThrowDistance(const Vector3& end) const;
  using Arrow::Show;
  using Arrow::Hide;
  void Show(bool circleShowed);
  void Hide(bool circleHidden);
  void OnAwake() override;

 protected:
  void OnLoad() override;
  void OnLoaded() override;
  void OnPulled() override;
  void OnCenterPositionUpdate() override;

 private:
  void UpdatePositionThrow();

  engine::Ref<Sprite> f_line, f_point;
  Vector3 f_positionThrow;
  float f_circleSize = 0;
  engine::Ref<Character> f_selectedCharacter, f_passReceivedCharacter;
};

}  // namespace Orvane
