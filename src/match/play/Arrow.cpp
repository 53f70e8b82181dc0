/*
 * Keeps an aiming arrow as a centre, an angle and a distance, and lays out its pictures when these
 * change. A touch is projected onto the ground, measured from the centre and passed to Pull, which
 * stores the result and updates the view. Moves over time run in OnUpdate and go through the same
 * Pull. On top of this, SlingArrow draws a tail behind the centre, and ArrowFinger stretches a
 * band towards the finger. The knob may still be null before loading has ended, so the methods
 * that draw it check for that.
 */
#include "match/play/Arrow.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Wrap.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/core/Ground.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "ui/MenuSprite.h"

#include <cmath>

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr const char* KNOB_GUIDE = "guide";
constexpr const char* FINGER_LAYOUT = "MenuPrefabs/Effects/effect_game_arrow_finger";
constexpr float PULL_SE_VOLUME = 0.25f;
/// The knob's band at scale 1 has the length of 25 units.
constexpr float KNOB_SLIDER_SCALE = 0.04f;
// Taken off the half width and half height of the pitch, so that lines end before its edge.
constexpr float SIDE_LINE_WIDTH = 0.5f, GOAL_LINE_WIDTH = 0.8f;
constexpr int32_t HANDLE_ANIMATION_TIME = 16;

// Angles and distances are held as integers in this scale; the getters divide by the same factor.
int32_t ToFixed(float value) { return engine::Wrap::To(value * Arrow::FLOATING_POINT_ACCURACY); }

/// The handle beckons with two pictures in turn.
void AnimateHandle(MenuSprite& sprite, const PartAddress& handle, int32_t time) {
  // The picture changes at ticks 0, 8, 16 and so on: the first one at 0 and 16, the second at 8.
  // Between these nothing is set.
  if (time % (HANDLE_ANIMATION_TIME / 2) != 0) return;
  sprite.SetImage(time % HANDLE_ANIMATION_TIME == 0 ? "arrow_handle_1" : "arrow_handle_2", handle);
}

}  // namespace

void Arrow::OnAwake() {
  SetName("Arrow");
  SetPhase(PHASE_LOAD);
}

void Arrow::OnUpdate() {
  if (IsLoading()) {
    // The first tick of the phase starts the loading. Later ticks wait for the loader and then ask
    // BuildParts until it answers true, so OnLoaded runs once with the parts in place.
    if (GetPhaseTime() == 0) {
      OnLoad();
    } else if (!resourceLoader()->IsLoading() && BuildParts()) {
      OnLoaded();
      SetPhase(PHASE_WAIT);
    }
  }
  // UpdateTween has just stored new values; pulling with them brings the pictures up to date. The
  // distance is passed without limits, so that the stored one is not cut.
  if (UpdateTween()) Pull(GetAngle(), GetDistance(false));
  if (f_decisionShowed) OnUpdateDecisionAnimation(f_decisionUpdateTime++);
}

void Arrow::OnDestroy() { StopSEWhenPulling(); }

// Place and pull

void Arrow::SetPositionCenter(const Vector3& position) {
  f_positionCenter = position;
  OnCenterPositionUpdate();
}
void Arrow::SetPositionCenterOffset(const Vector3& offset) {
  f_positionCenterOffset = offset;
  OnCenterPositionUpdate();
}

void Arrow::SetAngle(float angle) { f_angle = ToFixed(Mathf::AdjustAngle(angle)); }
// Taken as it is: unlike SetAngle, this neither scales nor adjusts, so the caller has to pass a
// scaled value.
void Arrow::SetAngleFromInt(int32_t angle) { f_angle = angle; }
void Arrow::SetDistance(float distance) { f_distance = ToFixed(distance); }
void Arrow::SetDistanceFromInt(int32_t distance) { f_distance = distance; }
float Arrow::GetDistance(bool limit) const {
  // With limits of 2 and 10, a distance of 12 gives 10, 1 gives 2 and 5 stays. Without the limit
  // the raw distance comes back, which IsPullCanceled needs.
  const int32_t distance = !limit ? f_distance : f_distance > f_distanceMax ? f_distanceMax : std::max(f_distance, f_distanceMin);
  return static_cast<float>(distance) / FLOATING_POINT_ACCURACY;
}
void Arrow::SetLimitOfDistance(float min, float max) {
  f_distanceMin = ToFixed(min);
  f_distanceMax = ToFixed(max);
}

void Arrow::Pull(float angle, float distance) {
  if (!f_controlEnabled) return;
  SetAngle(angle);
  SetDistance(distance);
  OnPulled();
}
// Stores the integers exactly as given, without the way through float that Pull takes.
void Arrow::PullFromInt(int32_t angle, int32_t distance) {
  if (!f_controlEnabled) return;
  SetAngleFromInt(angle);
  SetDistanceFromInt(distance);
  OnPulled();
}

void Arrow::ShowDecision() {
  f_decisionShowed = true;
  f_decisionUpdateTime = 0;
}

// Moves

void Arrow::MoveAngle(float angle, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType) {
  // Speed is the way for each tick: 90 degrees at a speed of 3 take 30 ticks.
  const float way = Mathf::CalcAngleDistance(Mathf::AdjustAngle(angle), GetAngle());
  MoveAngleFromInt(ToFixed(Mathf::AdjustAngle(angle)), engine::Wrap::To(std::fabs(way / speed)), mode, loopType);
}
void Arrow::MoveAngleFromInt(int32_t angle, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType) {
  // Without any time there is nothing to interpolate, so the angle is set at once.
  if (time == 0) {
    SetAngle(static_cast<float>(angle) / FLOATING_POINT_ACCURACY);
    return;
  }
  const float way = Mathf::CalcAngleDistance(static_cast<float>(angle) / FLOATING_POINT_ACCURACY, GetAngle());
  // This tween takes the start and the way to go, not the end as the one for the distance does.
  f_angleTween.Move(GetAngle(), way, time, mode, loopType, 0);
  f_angleMoving = true;
}
void Arrow::MoveDistance(float distance, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType) {
  MoveDistanceFromInt(ToFixed(distance), engine::Wrap::To(std::fabs(GetDistance(false) - distance) / speed), mode, loopType);
}
void Arrow::MoveDistanceFromInt(int32_t distance, int32_t time, Interpolation::Mode mode, Interpolation::LoopType loopType) {
  const float end = static_cast<float>(distance) / FLOATING_POINT_ACCURACY;
  // The distance travels in x of a vector. When Move reports that nothing moves, the end value is
  // stored directly.
  f_distanceMoving = f_distanceTween.Move({GetDistance(false), 0, 0}, {end, 0, 0}, {time, mode, loopType});
  if (!f_distanceMoving) SetDistanceFromInt(distance);
}
// The arrow stays at the values that were stored last.
void Arrow::CancelMove() { f_angleMoving = f_distanceMoving = false; }

bool Arrow::UpdateTween() {
  // Noted before the tweens advance, so the tick in which the last one ends still counts as moving
  // and leads to a final Pull.
  const bool moving = f_angleMoving || f_distanceMoving;
  if (f_angleMoving) {
    f_angleMoving = f_angleTween.Update();
    if (f_angleMoving) SetAngle(f_angleTween.GetProgress());
  }
  if (f_distanceMoving) {
    f_distanceMoving = f_distanceTween.Update();
    if (f_distanceMoving) SetDistance(f_distanceTween.GetProgress().x);
  }
  return moving;
}

// Measures

Vector3 Arrow::Ahead(const Vector3& start, float angle, float distance) {
  return Ground::Point(start, angle, distance, start.y);
}
Vector3 Arrow::ToGround(const Vector2& touchPoint) {
  return Playing().field == nullptr ? Vector3() : Playing().field->TouchPointToGroundTouchPosition(touchPoint);
}
float Arrow::CalcAngleFromPositionCenter(const Vector3& position) const {
  // The angle points away from the position, as with a slingshot: a position straight towards
  // negative z gives 90 - 90 = 0, which aims at positive z, and one towards positive x gives -90.
  return Mathf::Atan2(position.z - f_positionCenter.z, position.x - f_positionCenter.x) * -Mathf::Rad2Deg - 90;
}
float Arrow::CalcDistanceFromPositionCenter(const Vector3& position) const {
  return Ground::Distance(f_positionCenter, position);
}

float Arrow::CalcLineLength(const Vector3& start, float angle, float distance) {
  // Height is dropped, because the border lines below lie at zero.
  const Vector3 from(start.x, 0, start.z), to = Ahead(from, angle, distance);
  const PitchRect& rect = Match().pitch.rect;
  const float x = rect.width * 0.5f - SIDE_LINE_WIDTH, z = rect.height * 0.5f - GOAL_LINE_WIDTH;
  // An end inside the borders needs no cut. With a width of 68, x may reach 34 - 0.5 = 33.5 on
  // either side.
  if (std::fabs(to.x) <= x && std::fabs(to.z) <= z) return distance;
  const std::array<std::array<Vector3, 2>, 4> lines{{{{{-x, 0, -z}, {x, 0, -z}}}, {{{-x, 0, z}, {x, 0, z}}},
                                                     {{{-x, 0, -z}, {-x, 0, z}}}, {{{x, 0, -z}, {x, 0, z}}}}};
  for (const auto& [lineStart, lineEnd] : lines) {
    const Vector3 crossing = Mathf::CalcIntersectionLineAndLine(from, to, lineStart, lineEnd);
    // A zero vector stands for no crossing. The first border that is crossed sets the length; if
    // none is, the full distance remains.
    if (crossing != Vector3()) return Vector3::Distance(from, crossing);
  }
  return distance;
}

bool Arrow::IsPullCanceled() const {
  // Goes by the raw distance, since the limited one does not fall below the minimum. While the
  // view moves, a short pull does not count as cancelled.
  return GetDistance(false) < GetDistanceMin() && !Hud().IsViewMoving();
}
float Arrow::GetCameraScale() const {
  // Projects ten units of ground along z into the menu and compares their length there with the
  // one at plain VIEW_SCALE: twice as long gives 2. If either end cannot be projected, the scale
  // is 1.
  constexpr float LENGTH = 10;
  const auto start = ToMenuPosition(center()), end = ToMenuPosition(center() + Vector3{0, 0, LENGTH});
  return start && end ? Mathf::CalcDistance(start->x, start->y, end->x, end->y) / (LENGTH * VIEW_SCALE) : 1;
}
float Arrow::GetScreenAngle() const {
  return GetAngle() + Playing().viewAngle();
}

// Sight and sound

void Arrow::LayOutLine(Sprite& line, const Vector3& end, const Character* character) const {
  constexpr const char* SHADOW = "shadow";
  const float radius = character == nullptr ? 0 : character->GetRadius();
  const Vector3 start = center();
  line.SetPosition(start);
  line.SetRotation({0, GetAngle(), 0}, SHADOW);
  // The line starts at the rim of the character and still ends at the same point: 10 units with a
  // radius of 1.5 leave 8.5. Inside the radius the length is 0, not negative.
  line.SetScale({1, 1, std::max(Ground::Distance(start, end) - radius, 0.0f)}, SHADOW);
  line.SetPositionOffset(Ahead({}, GetAngle(), radius), SHADOW);
}

void Arrow::PlaySEWhenPulling() {
  // -1 means that no channel is held. Calls during one pull therefore do not start the sound
  // again.
  if (f_pullSEChannelNo != -1) return;
  f_pullSEChannelNo = SOUND::SE().PLAY(Define::SE::MedalPull, -1);
  SOUND::SE().VOLUME_SET(f_pullSEChannelNo, PULL_SE_VOLUME);
}
void Arrow::StopSEWhenPulling() {
  // The number is reset as the sound stops, so a second call does nothing.
  if (f_pullSEChannelNo != -1) SOUND::SE().STOP(std::exchange(f_pullSEChannelNo, -1), 0);
}

// The knob

void KnobArrow::AddKnob(const char* layout, int32_t drawPriority) {
  f_knob = graphic()->AddMenuSprite(this);
  f_knob->SetData(layout);
  f_knob->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_knob->SetDrawPriority(drawPriority);
}

void KnobArrow::OnCenterPositionUpdate() {
  // When the centre has no place in the menu, the knob stays where it was.
  const auto position = ToMenuPosition(center());
  if (f_knob != nullptr && position) f_knob->SetPosition(*position);
}

Vector3 KnobArrow::GetDecisionPosition() const {
  return f_knob == nullptr ? Vector3() : f_knob->GetPositionByAbsolute(KNOB_GUIDE);
}
bool KnobArrow::IsTailTouched(const Vector2& touchPoint) const {
  return f_knob != nullptr && f_knob->HitTest(touchPoint, KNOB_GUIDE);
}

// A slingshot

void SlingArrow::Pull(const Vector2& touchPoint) {
  const Vector3 position = ToGround(touchPoint);
  Pull(CalcAngleFromPositionCenter(position), CalcDistanceFromPositionCenter(position));
}

void SlingArrow::OnPulled() {
  // The negative distance puts the tail behind the centre. It uses the limited distance, so the
  // picture stops at the maximum even if the finger goes on.
  f_positionTail = Ahead(center(), GetAngle(), -GetDistance(true));
  f_positionTail.y = GetPositionCenter().y;
  OnCenterPositionUpdate();
  if (f_knob == nullptr) return;
  const float length = GetCameraScale() * GetDistance(true), angle = GetScreenAngle();
  // The band has its plain length at 25 units: 50 * 0.04 doubles it.
  f_knob->SetScale({1, length * KNOB_SLIDER_SCALE, 1}, "slider_scale");
  f_knob->SetPosition({0, -length * VIEW_SCALE, 0}, "transform_p");
  // The knob turns with the arrow, and the handle inside it is turned back by the same angle, so
  // its picture stays upright.
  f_knob->SetRotation({0, 0, -angle});
  f_knob->SetRotation({0, 0, angle}, "transform_p");
}

void SlingArrow::ShowDecision() {
  Arrow::ShowDecision();
  if (f_knob == nullptr) return;
  // The plain point and the beckoning one trade places; HideDecision undoes this.
  f_knob->Hide({"point1", "point"});
  f_knob->Show({KNOB_GUIDE, "point"});
}
void SlingArrow::HideDecision() {
  Arrow::HideDecision();
  if (f_knob == nullptr) return;
  f_knob->Show({"point1", "point"});
  f_knob->Hide({KNOB_GUIDE, "point"});
}
void SlingArrow::OnUpdateDecisionAnimation(int32_t updateTime) {
  if (f_knob != nullptr) AnimateHandle(*f_knob, {KNOB_GUIDE, "point"}, updateTime);
}

void SlingArrow::ShowChoice(Character* character, bool chosen) {
  if (character == nullptr || character->GetMedal() == nullptr) return;
  character->GetMedal()->Select(chosen);
  if (chosen) character->ShowChoiceEffect(false);
}

// Under the finger

void ArrowFinger::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowFinger");
  constexpr float TAIL_RADIUS_2D = 40;
  const Display* display = this->display();
  const TouchPanel* panel = input()->touchPanel();
  // The edges are drawn in by the radius of the tail, so that it stays on the display. The top is
  // the larger y, which is why Pull clamps from bottom to top.
  f_touchEffectiveRangeLeftTop =
      panel->ToScreenPosition({display->GetRangeLeft() + TAIL_RADIUS_2D, display->GetRangeTop() - TAIL_RADIUS_2D, 0});
  f_touchEffectiveRangeRightBottom =
      panel->ToScreenPosition({display->GetRangeRight() - TAIL_RADIUS_2D, display->GetRangeBottom() + TAIL_RADIUS_2D, 0});
}

void ArrowFinger::OnLoad() { resourceLoader()->LoadRsPrefab({FINGER_LAYOUT}, this); }
void ArrowFinger::OnLoaded() {
  AddKnob(FINGER_LAYOUT, Define::DRAW_PRIORITY_GAME_ARROW_FINGER);
  Hide();
  HideDecision();
}

void ArrowFinger::OnUpdate() {
  Arrow::OnUpdate();
  // The view can move under a still finger, so the knob is placed anew on each tick while it is
  // shown.
  if (IsShown()) OnCenterPositionUpdate();
}

void ArrowFinger::Pull(const Vector2& touchPoint) {
  if (!f_controlEnabled) return;
  const Vector2 &leftTop = f_touchEffectiveRangeLeftTop, &rightBottom = f_touchEffectiveRangeRightBottom;
  // Clamped before the projection, so angle and distance belong to the tail as drawn, not to a
  // finger beyond the edge.
  f_positionTail =
      ToGround({std::clamp(touchPoint.x, leftTop.x, rightBottom.x), std::clamp(touchPoint.y, rightBottom.y, leftTop.y)});
  Pull(CalcAngleFromPositionCenter(f_positionTail), CalcDistanceFromPositionCenter(f_positionTail));
}

void ArrowFinger::Pull(float angle, float distance) {
  if (!f_controlEnabled || f_knob == nullptr) return;
  constexpr float SIZE = 80, SIZE_MIN = 96;
  SetAngle(angle);
  SetDistance(distance);
  // The raw distance is used here, without the limits that SlingArrow applies. The band is 80 high
  // plus the length.
  const float length = distance * VIEW_SCALE * GetCameraScale(), height = std::max(length + SIZE, SIZE),
              screenAngle = GetScreenAngle();
  f_knob->SetRotation({0, 0, -screenAngle});
  f_knob->SetSize({SIZE, height}, "base");
  f_knob->SetPosition({0, -length, 0}, "transform_p");
  f_knob->SetRotation({0, 0, screenAngle}, "transform_p");
  // A band that is hardly longer than the tail is hidden: a length of 10 gives 90 and hides it, 20
  // gives 100 and shows it.
  height > SIZE_MIN ? Show() : Hide();
}

void ArrowFinger::Show() {
  Arrow::Show();
  if (f_knob != nullptr) f_knob->Show();
}
void ArrowFinger::Hide() {
  Arrow::Hide();
  if (f_knob != nullptr) f_knob->Hide();
}
void ArrowFinger::ShowDecision() {
  Arrow::ShowDecision();
  if (f_knob != nullptr) f_knob->Show(KNOB_GUIDE);
}
void ArrowFinger::HideDecision() {
  Arrow::HideDecision();
  if (f_knob != nullptr) f_knob->Hide(KNOB_GUIDE);
}
void ArrowFinger::OnUpdateDecisionAnimation(int32_t updateTime) {
  if (f_knob != nullptr) AnimateHandle(*f_knob, {KNOB_GUIDE, "transform_p"}, updateTime);
}

}  // namespace Orvane
