/*
 * Aims a lofted pass and the goalkeeper's throw, draws both on the pitch and works out where the
 * ball is to go. A touch is projected to the ground and measured from the centre as an angle and a
 * distance, from which the `OnPulled` overrides derive an end point and lay out the line and its
 * point. The pass points towards the finger, the throw away from it. The pass hands its character
 * and centre on to a guide task, whose values replace its own while the guide is in use. That
 * guide is made in `OnAwake`, so the pass must be awake before either is set. Sprites exist only
 * from `OnLoaded` on, hence the null checks.
 */
#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/core/ArrowForces.h"
#include "match/core/Ground.h"
#include "match/core/Reaches.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <cmath>

namespace Orvane {

using Define::ParamType;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr const char* CIRCLE = "SpritePrefabs/Effects/Games/effect_game_circle_3";
constexpr const char* LINE = "SpritePrefabs/Effects/Games/effect_game_throw";
constexpr const char* POINT = "SpritePrefabs/Effects/Games/effect_game_throw_point";
constexpr const char* KNOB = "MenuPrefabs/Effects/effect_game_arrow_knob";
constexpr const char* PARTS_NAME_CIRCLE = "circle";
constexpr const char* PARTS_NAME_SHADOW = "shadow";
// Indexed by `CircleType`, so the order must stay In, Out.
constexpr std::array SerclePartsNames{"in", "out"};
constexpr float POSITION_OFFSET_Y_CIECLE = 1;
/// Within which a throw snaps to a team-mate.
constexpr float SNAP_ANGLE = 12, SNAP_DISTANCE = 2;

// Needs the defines of the match, so a match must be there before an arrow awakes. The throw can
// replace these limits by those of its character.
void SetFirstLimits(Arrow& arrow) {
  const DefineParams& defines = *Match().defines;
  arrow.SetLimitOfDistance(defines.ToHundredth(ParamType::ArrowPassDistanceMin),
                           defines.ToHundredth(ParamType::ArrowDistanceMax));
}

Sprite* AddFlatSprite(Task& owner, const char* layout, int32_t drawPriority) {
  Sprite* sprite = Task::graphic()->AddSprite(&owner);
  sprite->SetData(layout);
  sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  sprite->SetDrawPriority(drawPriority);
  return sprite;
}

}  // namespace

// What a pass and its guide have in common

void PassArrow::SelectCharacter(Character* character) { f_selectedCharacter = character; }
// The base measures from the position to the centre; half a turn makes it point from the centre
// outwards. For a position straight ahead along +z the base gives 180, and 180 - 180 = 0.
float PassArrow::CalcAngleTo(const Vector3& position) const {
  return Mathf::AdjustAngle(CalcAngleFromPositionCenter(position) - 180);
}
void PassArrow::Pull(const Vector2& touchPoint) { PullByWorldPosition(ToGround(touchPoint)); }
void PassArrow::PullByWorldPosition(const Vector3& position) {
  Pull(CalcAngleTo(position), CalcDistanceFromPositionCenter(position));
}
// The tail lies on the ground and stops at the line of the pitch, while the stored distance keeps
// its full length.
void PassArrow::OnPulled() {
  const Vector3 start = center();
  f_positionTail = Ahead({start.x, 0, start.z}, GetAngle(), CalcLineLength(start, GetAngle(), GetDistance(false)));
}
// The character's own pass distance is the upper end of the range; without a character the limit
// of the arrow stands in.
Vector3 PassArrow::CalcForce(float angle, float distance) const {
  const float reach = f_selectedCharacter == nullptr ? GetDistanceMax() : f_selectedCharacter->GetDistancePass();
  return ArrowForces::CalcForce(*Match().defines, {GetDistanceMin(), reach}, distance, angle);
}

void ArrowPassGuide::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowPassGuide");
  SetFirstLimits(*this);
}
// The rate has an effect in `CalcForceMax` alone, and stays until this overload is called again.
void ArrowPassGuide::Pull(float angle, float distance, float maxPowerCorrectionRate) {
  f_maxPowerCorrectionRate = maxPowerCorrectionRate;
  Pull(angle, distance);
}
void ArrowPassGuide::GetAngleAndDistance(float& angle, float& distance) const {
  angle = GetAngle();
  distance = GetDistance(false);
  if (f_selectedCharacter == nullptr) return;
  // A keeper is held to the range of his throw, others to that of their pass: a pull of 30 by a
  // keeper who throws 20 gives 20.
  const bool keeper = IsKeeper(*f_selectedCharacter);
  distance = std::min(distance, keeper ? f_selectedCharacter->GetBallThrowRange() : f_selectedCharacter->GetDistancePass());
}
Vector3 ArrowPassGuide::CalcForceMax() const { return CalcForce(GetAngle(), GetDistanceMax() * f_maxPowerCorrectionRate); }

// The pass

void ArrowPass::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowPass");
  SetFirstLimits(*this);
  f_arrowPassGuide = AddTask(MakeTask<ArrowPassGuide>());
}

void ArrowPass::OnLoad() { resourceLoader()->LoadRsPrefab({CIRCLE, LINE, POINT}, this); }
void ArrowPass::OnLoaded() {
  f_circle = AddFlatSprite(*this, CIRCLE, Define::DRAW_PRIORITY_GAME_ARROW);
  f_line = AddFlatSprite(*this, LINE, Define::DRAW_PRIORITY_GAME_ARROW + 1);
  f_point = AddFlatSprite(*this, POINT, Define::DRAW_PRIORITY_GAME_ARROW + 2);
  // The prefab is shared with the throw, which uses this part for its range. The pass has a circle
  // sprite of its own.
  f_line->Hide(PARTS_NAME_CIRCLE);
  // Sizes set before loading were only stored, so they are put on the new sprite here.
  for (const CircleType type : {CircleType::In, CircleType::Out}) SetCircleSize(type, GetCircleSize(type));
  Hide();
  HideDecision();
}

void ArrowPass::SelectCharacter(Character* character) {
  PassArrow::SelectCharacter(character);
  f_arrowPassGuide->SelectCharacter(character);
}
void ArrowPass::SetPassReceivedCharacter(Character* character) { f_passReceivedCharacter = character; }
Character* ArrowPass::GetPassReceivedCharacter() const { return f_passReceivedCharacter; }
ArrowPassGuide* ArrowPass::GetArrowPassGuide() const { return f_arrowPassGuide; }
// Clears the pull alone: the characters, the limits and the circles stay as they are.
void ArrowPass::Reset() {
  SetAngleFromInt(0);
  SetDistanceFromInt(0);
}

void ArrowPass::SetCircleSize(CircleType type, float size) {
  const auto index = static_cast<size_t>(type);
  f_circleSizes[index] = size;
  if (f_circle != nullptr) f_circle->SetScale({size, size, 1}, SerclePartsNames[index]);
}
void ArrowPass::ShowCircle() {
  if (f_circle != nullptr) f_circle->Show();
}
void ArrowPass::HideCircle() {
  if (f_circle != nullptr) f_circle->Hide();
}
void ArrowPass::Show(bool circleShowed) {
  Arrow::Show();
  PlaySEWhenPulling();
  if (f_line != nullptr) f_line->Show();
  if (f_point != nullptr) f_point->Show();
  if (circleShowed) ShowCircle();
}
void ArrowPass::Hide(bool circleHidden) {
  Arrow::Hide();
  StopSEWhenPulling();
  if (f_line != nullptr) f_line->Hide();
  if (f_point != nullptr) f_point->Hide();
  if (circleHidden) HideCircle();
}

// The base comes first, as it sets the tail that the line and the point are laid to. Both sprites
// are made together, so one check covers them.
void ArrowPass::OnPulled() {
  PassArrow::OnPulled();
  if (f_line != nullptr) {
    LayOutLine(*f_line, f_positionTail, f_selectedCharacter);
    f_point->SetPosition({f_positionTail.x, GetPositionCenter().y + 1, f_positionTail.z});
  }
  // With false the circles are left alone, so that the range does not flicker while the finger
  // moves in and out of a cancelled pull.
  IsPullCanceled() ? Hide(false) : Show(false);
}
void ArrowPass::OnCenterPositionUpdate() {
  const Vector3 position = center();
  // Before the check for sprites, because the guide has to follow the centre even while nothing is
  // loaded.
  f_arrowPassGuide->SetPositionCenter(GetPositionCenter());
  f_arrowPassGuide->SetPositionCenterOffset(GetPositionCenterOffset());
  if (f_line == nullptr) return;
  f_line->SetPosition(position);
  f_circle->SetPosition({position.x, POSITION_OFFSET_Y_CIECLE, position.z});
}

void ArrowPass::GetAngleAndDistance(float& angle, float& distance, float margin) const {
  angle = GetAngle();
  distance = GetDistance(false);
  // A receiver overrules the pull: both values are measured anew to the spot where the ball comes
  // closest to him.
  if (f_passReceivedCharacter != nullptr && Playing().ball != nullptr) {
    const Vector3 position = Playing().ball->CalcClosestPositionToCharacter(*f_passReceivedCharacter, margin);
    angle = CalcAngleTo(position);
    distance = CalcDistanceFromPositionCenter(position);
  }
  // Applies to the receiver's spot too, so the result can end short of it: 12 away with a sure
  // reach of 9 gives 9.
  if (f_selectedCharacter != nullptr) distance = std::min(distance, f_selectedCharacter->GetDistancePassSuccess());
}
Vector3 ArrowPass::CalcPassPosition() const {
  float angle, distance;
  // Both overloads fill the angle and the distance on every path, which is why the two may start
  // without a value.
  if (f_arrowPassGuide->CanUse()) f_arrowPassGuide->GetAngleAndDistance(angle, distance);
  else GetAngleAndDistance(angle, distance, 0);
  const Vector3 start = center();
  return Ahead({start.x, 0, start.z}, angle, distance);
}
Vector3 ArrowPass::CalcForceMax() const {
  return f_arrowPassGuide->CanUse() ? f_arrowPassGuide->CalcForceMax() : CalcForce(GetAngle(), GetDistanceMax());
}

// The throw

void ArrowThrow::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowThrow");
  SetFirstLimits(*this);
}
void ArrowThrow::OnLoad() { resourceLoader()->LoadRsPrefab({LINE, POINT, KNOB}, this); }
void ArrowThrow::OnLoaded() {
  f_line = AddFlatSprite(*this, LINE, Define::DRAW_PRIORITY_GAME_ARROW);
  f_point = AddFlatSprite(*this, POINT, Define::DRAW_PRIORITY_GAME_ARROW + 1);
  AddKnob(KNOB, Define::DRAW_PRIORITY_GAME_ARROW);
  SetCircleSize(f_circleSize);
  Hide(true);
  HideDecision();
}

void ArrowThrow::SelectCharacter(Character* character) { f_selectedCharacter = character; }
void ArrowThrow::SetPassReceivedCharacter(Character* character) { f_passReceivedCharacter = character; }
Character* ArrowThrow::GetPassReceivedCharacter() const { return f_passReceivedCharacter; }
// The longest pull is half the throwing range, so a range of 16 is reached with a pull of 8.
// `SetCircleSize` sets separately how far that pull throws.
void ArrowThrow::SetLimitOfDistance(const Character& character) {
  SetLimitOfDistance(Match().defines->ToHundredth(ParamType::ArrowPassDistanceMin), character.GetBallThrowRange() / 2);
}
// The circle is a part of the line's sprite here, not a sprite of its own. Before loading the size
// is just kept, and `OnLoaded` applies it.
void ArrowThrow::SetCircleSize(float size) {
  f_circleSize = size;
  if (f_line != nullptr) f_line->SetScale({size, 1, size}, PARTS_NAME_CIRCLE);
}

// Compares the pull with the one each team-mate would need, and takes over the needed angle and
// distance of the best match. Without a match the pull stays as the finger made it.
void ArrowThrow::Pull(const Vector2& touchPoint, std::span<Character* const> characters) {
  const Vector3 touched = ToGround(touchPoint), start = center();
  const float distance = CalcDistanceFromPositionCenter(touched);
  // No half turn here, unlike in the pass: the way from the finger to the centre is already the
  // way the ball flies.
  float angle = Mathf::AdjustAngle(CalcAngleFromPositionCenter(touched));
  float best = SNAP_ANGLE, snappedAngle = angle, snappedDistance = distance;
  for (const Character* character : characters) {
    // Without a selected character there is nobody to measure the reach from, so nothing snaps.
    if (character == nullptr || IsKeeper(*character) || f_selectedCharacter == nullptr ||
        !Reaches::IsInRangeOfPass(Match(), f_selectedCharacter->no(), character->no())) {
      continue;
    }
    const Vector3& position = character->GetPosition();
    const float needed = CalcThrowDistance(position);
    const float way = Ground::Angle(start, position);
    // Only the angle ranks the candidates; the distance, in units of the pull, just has to be near
    // enough. At 30 degrees, a mate at 38 lowers `best` from 12 to 8, then one at 25 wins with 5.
    if (std::fabs(angle - way) >= best || std::fabs(needed - distance) >= SNAP_DISTANCE) continue;
    best = std::fabs(angle - way);
    snappedAngle = way;
    snappedDistance = needed;
  }
  Arrow::Pull(snappedAngle, snappedDistance);
}

void ArrowThrow::OnPulled() {
  SlingArrow::OnPulled();
  // Must precede the drawing, which reads the end point set here.
  UpdatePositionThrow();
  if (f_line != nullptr) {
    LayOutLine(*f_line, f_positionThrow, f_selectedCharacter);
    f_point->SetPosition({f_positionThrow.x, GetPositionCenter().y + 1, f_positionThrow.z});
  }
  ShowChoice(f_selectedCharacter, IsPullCanceled());
  IsPullCanceled() ? Hide(false) : Show(false);
}
void ArrowThrow::OnCenterPositionUpdate() {
  SlingArrow::OnCenterPositionUpdate();
  if (f_line != nullptr) f_line->SetPosition(center());
}

// The share of the longest pull becomes the same share of the circle: 2 of 5 with a circle of 20
// lands 8 away, or at the line of the pitch if that is nearer. A maximum of 0 would divide by zero
// and counts as no pull.
void ArrowThrow::UpdatePositionThrow() {
  const Vector3 start = center();
  const float pull = GetDistanceMax() == 0 ? 0 : GetDistance(true) / GetDistanceMax();
  f_positionThrow = Ahead({start.x, 0, start.z}, GetAngle(), CalcLineLength(start, GetAngle(), f_circleSize * pull));
}
// The end point is derived again from the stored pull, so the limits and the line of the pitch can
// leave it short of `end`.
void ArrowThrow::SetPositionThrow(const Vector3& end) {
  SetAngle(CalcThrowAngle(end));
  SetDistance(CalcThrowDistance(end));
  UpdatePositionThrow();
}
// Takes the target of the throw, not the finger, and therefore needs the half turn.
float ArrowThrow::CalcThrowAngle(const Vector3& end) const { return Mathf::AdjustAngle(CalcAngleFromPositionCenter(end) - 180); }
// The inverse of `UpdatePositionThrow`: 8 away with a circle of 20 and a longest pull of 5 needs 8
// / 20 * 5 = 2.
float ArrowThrow::CalcThrowDistance(const Vector3& end) const {
  const Vector3 start = center();
  return f_circleSize == 0 ? 0 : Ground::Distance(start, end) / f_circleSize * GetDistanceMax();
}

void ArrowThrow::Show(bool circleShowed) {
  Arrow::Show();
  PlaySEWhenPulling();
  // The line stands for the knob and the point as well, since `OnLoaded` makes all three before it
  // first calls `Hide`.
  if (f_line == nullptr) return;
  f_knob->Show();
  f_line->Show(PARTS_NAME_SHADOW);
  f_point->Show();
  if (circleShowed) f_line->Show(PARTS_NAME_CIRCLE);
}
void ArrowThrow::Hide(bool circleHidden) {
  Arrow::Hide();
  StopSEWhenPulling();
  if (f_line == nullptr) return;
  f_knob->Hide();
  // Hidden by parts, so that a cancelled pull takes away the shadow and leaves the circle of the
  // range.
  f_line->Hide(PARTS_NAME_SHADOW);
  f_point->Hide();
  if (circleHidden) f_line->Hide(PARTS_NAME_CIRCLE);
}

}  // namespace Orvane
