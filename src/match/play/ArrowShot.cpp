/*
 * Turns a pull on the arrow into a shot force and draws where that shot would take the character
 * and the ball. A pull runs through ArrowShot::OnPulled, which computes the force, lets
 * UpdateGuideLine predict the flick on a copy of the match, and hands the resulting path to two
 * dotted lines, one for the character and one for the ball. A second arrow, the ArrowShotGuide,
 * shares the centre and the distance limits and can supply its own force in place of the pulled
 * one. BuildParts has to finish before OnLoaded, which uses both lines.
 */
#include "assets/ResourceLoader.h"
#include "engine/Wrap.h"
#include "framework/BuildTime.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/core/ArrowForces.h"
#include "match/core/Searches.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <cmath>
#include <utility>

namespace Orvane {

using Define::ParamType;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr const char* CIRCLE = "SpritePrefabs/Effects/Games/effect_game_arrow_5_circle";
constexpr const char* POINT = "SpritePrefabs/Effects/Games/effect_game_arrow_1";
constexpr const char* REFLECT_POINT = "SpritePrefabs/Effects/Games/effect_game_arrow_2";
constexpr const char* ROTATE_GUIDE = "SpritePrefabs/Effects/Games/effect_game_arrow_4";
constexpr const char* JUMP_POINT = "SpritePrefabs/Effects/Games/effect_game_landing_point";
constexpr const char* PENGUIN_POINT = "SpritePrefabs/Effects/Games/effect_game_penguin_point";
constexpr const char* KNOB = "MenuPrefabs/Effects/effect_game_arrow_knob";
constexpr const char* KNOB_GHOST = "MenuPrefabs/Effects/effect_game_arrow_knob_ghost";
constexpr const char* DRIBBLE_MODE = "MenuPrefabs/Effects/effect_game_dribble_mode";
// SetColorType compares the index in this list with the numeric value of ColorType, so the order
// of the names has to follow the enumerators. AnimationNames is tied to AnimationType in the same
// way.
constexpr std::array ColorPartsNames{"shot", "pass", "dribble"};
constexpr std::array AnimationNames{"signal", "satisfy"};

/// 45 degrees.
constexpr int32_t HEAD_ANGLE_LIMIT = 45 * Arrow::FLOATING_POINT_ACCURACY;
constexpr float POINT_SPEACE = 2.5f, POINT_SCALE_MAX = 1.5f;
/// Every fifth dot pulses together; the sixth one tells how to bend the path.
constexpr int32_t ANIMATION_TIME = 2, ANIMATION_INTERVAL = 5, ROTATE_GUIDE_INDEX = 5;

// Gives both arrows a range before a character is known; SetLimitOfDistance(character) replaces it
// later.
void SetFirstLimits(Arrow& arrow) {
  const DefineParams& defines = *Match().defines;
  arrow.SetLimitOfDistance(defines.ToHundredth(ParamType::ArrowShotDistanceMin),
                           defines.ToHundredth(ParamType::ArrowDistanceMax));
}

}  // namespace

ArrowShot::ArrowShot() : f_ahead(std::make_unique<MatchState>()), f_path(std::make_unique<ShotPath>()) {}
ArrowShot::~ArrowShot() = default;

void ArrowShot::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowShot");
  SetFirstLimits(*this);
  f_arrowShotGuide = AddTask(MakeTask<ArrowShotGuide>());
}

void ArrowShot::OnLoad() {
  resourceLoader()->LoadRsPrefab({CIRCLE, POINT, REFLECT_POINT, ROTATE_GUIDE, JUMP_POINT, PENGUIN_POINT, KNOB, DRIBBLE_MODE},
                                 this);
}

// Builds the lines in slices: once the time is used up it returns false, and the next call skips
// the slots that are already filled. True means that both lines exist and that there is still time
// left.
bool ArrowShot::BuildParts() {
  for (size_t i = 0; i < f_arrowShotLines.size(); ++i) {
    if (f_arrowShotLines[i] != nullptr) continue;
    if (!BuildTime::IsLeft()) return false;
    f_arrowShotLines[i] = AddTask(MakeTask<ArrowShotLine>(i == 0));
  }
  return BuildTime::IsLeft();
}

void ArrowShot::OnLoaded() {
  f_circle = graphic()->AddSprite(this);
  f_circle->SetData(CIRCLE);
  f_circle->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  AddKnob(KNOB, Define::DRAW_PRIORITY_GAME_ARROW);
  f_dribbleMode = graphic()->AddMenuSprite(this);
  f_dribbleMode->SetData(DRIBBLE_MODE);
  f_dribbleMode->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_dribbleMode->SetDrawPriority(Define::DRAW_PRIORITY_GAME_ARROW + 1);
  f_arrowShotLines[0]->SetColorType(ArrowShotLine::ColorType::Shot);
  f_arrowShotLines[1]->SetColorType(ArrowShotLine::ColorType::Pass);
  // A character chosen before the circle existed was only stored, so it is selected again here to
  // switch the circle to the right team.
  SelectCharacter(f_selectedCharacter);
  Hide();
  HideDecision();
}

void ArrowShot::SelectCharacter(Character* character) {
  // Stored even when the circle is not loaded yet or the character is null; in both cases the
  // circle keeps its look.
  f_selectedCharacter = character;
  if (f_circle == nullptr || character == nullptr) return;
  const bool mine = character->GetTeam() == Work().GetMyTeam();
  f_circle->Hide("default");
  f_circle->SetShown(mine, "player");
  f_circle->SetShown(!mine, "enemy");
}

// The guide gets the same limits as the pulled arrow, so both measure a pull on one scale.
void ArrowShot::SetLimitOfDistance(const Character& character) {
  const ArrowForces::PullLimits limits = ArrowForces::GetShotLimits(Match(), character.no());
  SetLimitOfDistance(limits.min, limits.max);
  f_arrowShotGuide->SetLimitOfDistance(limits.min, limits.max);
}

void ArrowShot::Reset() {
  SetAngleFromInt(0);
  SetDistanceFromInt(0);
  SetHeadAngleOffsetFromInt(0);
}

// The current limits go into the calculation along with the distance, so they have to be set for
// the character before the pull is evaluated.
Vector3 ArrowShot::CalcForce(float distance, float angle) const {
  return ArrowForces::CalcForce(*Match().defines, {GetDistanceMin(), GetDistanceMax()}, distance, angle);
}
// The guide's force wins only if the caller asks for it, the guide is shown and its force is not
// zero; otherwise the pulled force is returned.
Vector3 ArrowShot::GetForce(bool arrowGuideForceIncluded) const {
  const bool guided = arrowGuideForceIncluded && f_arrowShotGuide->IsShown() && f_arrowShotGuide->GetForce() != Vector3();
  return guided ? f_arrowShotGuide->GetForce() : f_force;
}

// The bend

void ArrowShot::SetHeadAngleOffset(float offset) {
  SetHeadAngleOffsetFromInt(engine::Wrap::To(offset * FLOATING_POINT_ACCURACY));
}
// The bend is kept as a scaled integer and clamped on both sides: 50 degrees is stored as 45 times
// FLOATING_POINT_ACCURACY, and -50 as the negative of that.
void ArrowShot::SetHeadAngleOffsetFromInt(int32_t offset) {
  f_headAngleOffset = std::clamp(offset, -HEAD_ANGLE_LIMIT, HEAD_ANGLE_LIMIT);
}
void ArrowShot::MoveHeadAngleOffset(float offset, float speed, Interpolation::Mode mode, Interpolation::LoopType loopType) {
  // Speed becomes a duration here: going from a bend of 10 to 30 at speed 5 takes |10 - 30| / 5 =
  // 4.
  MoveHeadAngleOffsetFromInt(engine::Wrap::To(offset * FLOATING_POINT_ACCURACY),
                             engine::Wrap::To(std::fabs(GetHeadAngleOffset() - offset) / speed), mode, loopType);
}
void ArrowShot::MoveHeadAngleOffsetFromInt(int32_t offset, int32_t time, Interpolation::Mode mode,
                                           Interpolation::LoopType loopType) {
  const float end = static_cast<float>(offset) / FLOATING_POINT_ACCURACY;
  f_headAngleOffsetMoving = f_headAngleOffsetTween.Move({GetHeadAngleOffset(), 0, 0}, {end, 0, 0}, {time, mode, loopType});
  // When no tween starts, the bend jumps to its end value at once, so the request is not lost.
  if (!f_headAngleOffsetMoving) SetHeadAngleOffsetFromInt(offset);
}
// The head can only point into the half plane in front of the arrow. With the arrow at 100
// degrees, 170 is 70 away and passes, while 200 is 100 away and does not.
bool ArrowShot::IsHeadMovable(float angle) const { return std::fabs(Mathf::CalcAngleDistance(angle, GetAngle())) <= 90; }
float ArrowShot::CalcHeadAngleFromPositionCenter(const Vector3& worldPoint) const {
  // The centre offset is taken off the point first, so the angle is measured from the centre
  // without its offset.
  return CalcAngleFromPositionCenter(worldPoint - GetPositionCenterOffset());
}
float ArrowShot::CalcHeadAngleFromPositionCenter(const Vector2& touchPoint) const {
  return CalcHeadAngleFromPositionCenter(ToGround(touchPoint));
}

bool ArrowShot::UpdateTween() {
  // Remembered before the tween advances, so the update in which the bend stops moving still
  // reports a change.
  const bool headMoving = f_headAngleOffsetMoving;
  if (headMoving) {
    f_headAngleOffsetMoving = f_headAngleOffsetTween.Update();
    if (f_headAngleOffsetMoving) SetHeadAngleOffset(f_headAngleOffsetTween.GetProgress().x);
  }
  // The base call stands first in the condition on purpose: behind headMoving it would be skipped
  // while the head turns, and the arrow's own tween would stand still.
  return Arrow::UpdateTween() || headMoving;
}
void ArrowShot::CancelMove() {
  Arrow::CancelMove();
  // Only the flag is cleared, so the bend stays at the value it reached last.
  f_headAngleOffsetMoving = false;
}

// Shown

void ArrowShot::OnPulled() {
  SlingArrow::OnPulled();
  // Has to come before UpdateGuideLine, which puts f_force into the flick it predicts.
  f_force = CalcForce(GetDistance(true), GetAngle());
  if (f_circle != nullptr) {
    const float size = GetDistance(true) / VIEW_SCALE;
    f_circle->SetScale({size, 1, size});
    f_circle->SetRotation({0, GetAngle(), 0});
  }
  ShowChoice(f_selectedCharacter, IsPullCanceled());
  // A canceled pull skips the prediction, and Hide also forgets the mate who would have received
  // the pass.
  if (IsPullCanceled()) {
    Hide();
    return;
  }
  UpdateGuideLine();
  Show();
}

void ArrowShot::OnCenterPositionUpdate() {
  SlingArrow::OnCenterPositionUpdate();
  if (f_circle != nullptr) f_circle->SetPosition(center());
  // OnLoaded creates this sprite after the knob, so the check on it covers the knob as well.
  if (f_dribbleMode != nullptr) f_dribbleMode->SetPosition(f_knob->GetPosition());
  f_arrowShotGuide->SetPositionCenter(GetPositionCenter());
  f_arrowShotGuide->SetPositionCenterOffset(GetPositionCenterOffset());
}

void ArrowShot::Show() {
  Arrow::Show();
  PlaySEWhenPulling();
  // OnLoaded builds the knob, the circle and the mode sprite together, so the knob stands for all
  // three here and in Hide.
  if (f_knob == nullptr) return;
  f_circle->Show();
  f_knob->Show();
  ShowModeGuide();
}
void ArrowShot::Hide() {
  Arrow::Hide();
  StopSEWhenPulling();
  f_passReceivedCharacter = nullptr;
  if (f_knob == nullptr) return;
  f_circle->Hide();
  f_knob->Hide();
  f_dribbleMode->Hide();
  for (const auto& line : f_arrowShotLines) line->Hide();
}

// While the arrow is hidden the type is only stored, and the next pull uses it. While it is shown,
// the path has to be predicted again, since a dribble changes the flick.
void ArrowShot::SetLineType(LineType lineType) {
  f_lineType = lineType;
  if (!IsShown()) return;
  UpdateGuideLine();
  ShowModeGuide();
}
void ArrowShot::ShowModeGuide() {
  if (f_dribbleMode == nullptr) return;
  // The two parts exclude each other: the ball's shoot range being shown decides whether the
  // sprite offers a run alone or a run or shot.
  const bool shot = Playing().ball->IsEffectRangeShown(EffectRangeType::Shoot);
  f_dribbleMode->SetShown(GetMode() == Mode::Dribble);
  f_dribbleMode->SetShown(!shot, "run");
  f_dribbleMode->SetShown(shot, "run_or_shoot");
}

// Predicts the flick on f_ahead, a copy of the match, so trying out a path leaves the live
// positions alone. The result stays in f_path, where IsBallMoved and IsMateReached read it.
// Without a selected character that has a body, the old path remains and only the receiving mate
// is cleared.
void ArrowShot::UpdateGuideLine() {
  f_passReceivedCharacter = nullptr;
  if (f_selectedCharacter == nullptr || f_selectedCharacter->GetRigidBody() == nullptr) return;
  MatchState& match = Match();
  const bool dribbled = f_lineType == LineType::Dribble;
  Flick flick{f_selectedCharacter->no(), f_force, GetHeadAngleOffset(), dribbled};
  // Who runs to a mate is not asked for a special shot. Both phones have to say the same of it, and one may have an older game.
  flick.spinSlowed = Playing().networkPlayed && dribbled && flick.headAngle != 0;
  *f_ahead = match;
  ShotPaths::Predict(*f_ahead, flick, *f_path);
  // A bent dribble in a network game is predicted twice. The first run, with spinSlowed set,
  // decides which mate is reached; the exchange clears the flag, and the second run gives the path
  // to draw. With a headAngle of 20 both runs happen, with 0 only the first.
  if (std::exchange(flick.spinSlowed, false)) {
    const CharacterNo mate = f_path->passReceived;
    *f_ahead = match;
    ShotPaths::Predict(*f_ahead, flick, *f_path);
    // The second run has overwritten the mate, so the one from the first run is put back.
    f_path->passReceived = mate;
  }
  f_passReceivedCharacter = ToCharacter(f_path->passReceived);
  // Until the shot itself nothing moves the ball.
  match.ball.frictionMode = BallFrictionMode::Shot;
  // This writes to the live match, not to the copy, and comes after the predictions so that they
  // start from the ball as it was.
  match.BodyOf(BALL_NO)->simulated = false;

  // BuildParts fills the slots in order, so the second line existing means that the first one does
  // too.
  if (f_arrowShotLines[1] == nullptr) return;
  f_arrowShotLines[0]->SetColorType(dribbled ? ArrowShotLine::ColorType::Dribble : ArrowShotLine::ColorType::Shot);
  // Under Darkness the lines get no new data, but the mate and the path found above are still kept
  // for the other methods.
  if (Rules::FindCondition(f_selectedCharacter->state(), Define::StatusCondition::Darkness) != nullptr) return;
  f_arrowShotLines[0]->SetData(f_path->character);
  f_arrowShotLines[1]->SetData(f_path->ball);
}

Character* ArrowShot::GetPassReceivedCharacter() const { return f_passReceivedCharacter; }
void ArrowShot::SetPassReceivedCharacter(Character* character) { f_passReceivedCharacter = character; }
bool ArrowShot::IsBallMoved() const { return f_path->ballMoved; }
// Answers for the last prediction: Hide clears f_passReceivedCharacter but leaves f_path as it is.
bool ArrowShot::IsMateReached() const { return f_path->passReceived != NO_OBJECT; }
ArrowShotGuide* ArrowShot::GetArrowShotGuide() const { return f_arrowShotGuide; }

// The line

void ArrowShotLine::OnAwake() {
  SetName("ArrowShotLine");
  const auto add = [this](const char* layout, int32_t drawPriority) {
    Sprite* sprite = graphic()->AddSprite(this);
    sprite->SetData(layout);
    sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
    sprite->SetDrawPriority(drawPriority);
    return sprite;
  };
  for (int32_t i = 0; i < POINT_NUM; ++i) {
    // Each dot gets its own draw priority, rising along the line, and the marks start at POINT_NUM
    // so that they come after the last dot.
    Sprite* point = f_points[static_cast<size_t>(i)] = add(POINT, Define::DRAW_PRIORITY_GAME_ARROW_LINE + i);
    point->SetTag(Define::TAG_GAME_ARROW);
  }
  constexpr int32_t MARKS = Define::DRAW_PRIORITY_GAME_ARROW_LINE + POINT_NUM;
  f_reflectPoint = add(REFLECT_POINT, MARKS);
  f_rotateGuide = add(ROTATE_GUIDE, MARKS + 1);
  f_jumpPoint = add(JUMP_POINT, MARKS + 2);
  f_penguinPoint = add(PENGUIN_POINT, MARKS + 3);
  Hide();
}

void ArrowShotLine::SetColorType(ColorType colorType) {
  if (colorType == f_colorType) return;
  f_colorType = colorType;
  const auto paint = [colorType](Sprite& sprite) {
    for (size_t i = 0; i < ColorPartsNames.size(); ++i)
      sprite.SetShown(static_cast<int32_t>(i) == +colorType, ColorPartsNames[i]);
  };
  paint(*f_reflectPoint);
  for (const auto& point : f_points) paint(*point);
}

void ArrowShotLine::SetData(const ShotPath::Line& path) {
  // Stops the pulse in OnUpdate, and the reset below brings the dots back to scale 1 before they
  // are placed.
  f_showed = false;
  ResetPointScale();
  std::array<ShotPaths::Dot, POINT_NUM> dots;
  // Only the first count entries of dots are read afterwards.
  const int32_t count = ShotPaths::PlaceDots(path, POINT_SPEACE, dots);
  const auto place = [](Sprite& sprite, const ShotPaths::Dot& dot) {
    sprite.SetPosition(dot.position);
    sprite.SetRotation({0, dot.angle, 0});
  };
  for (int32_t i = 0; i < count; ++i) place(*f_points[static_cast<size_t>(i)], dots[static_cast<size_t>(i)]);
  ShowPoints(count);
  // The guide sits on the dot with index 5, so it needs at least six dots; with count at 5 that
  // entry is not used and the guide is hidden.
  const bool guided = f_rotateGuideShowed && count > ROTATE_GUIDE_INDEX;
  if (guided) place(*f_rotateGuide, dots[ROTATE_GUIDE_INDEX]);
  f_rotateGuide->SetShown(guided);

  f_reflectPoint->SetPosition(path.reflect);
  // A zero vector in the path means that there is no such point; the penguin and jump marks follow
  // the same rule.
  f_reflectPoint->SetShown(path.reflect != Vector3());
  const bool swallowed = path.penguin != Vector3();
  const auto mark = [](Sprite& sprite, const Vector3& position, bool shown) {
    sprite.SetPosition(position);
    sprite.SetRotation({0, 0, Playing().viewAngle()}, "transform_p");
    sprite.SetShown(shown, "transform");
  };
  mark(*f_penguinPoint, path.penguin, swallowed);
  // A path that ends at the penguin mark shows no landing point, even if one was predicted.
  mark(*f_jumpPoint, path.jump, !swallowed && path.jump != Vector3());
}

// Touches only the dots whose state changes: from 10 to 7 it hides dots 7, 8 and 9, from 4 to 6 it
// shows 4 and 5. The number must stay between 0 and POINT_NUM.
void ArrowShotLine::ShowPoints(int32_t num) {
  for (int32_t i = f_shownPointNum; i < num; ++i) f_points[static_cast<size_t>(i)]->Show();
  for (int32_t i = num; i < f_shownPointNum; ++i) f_points[static_cast<size_t>(i)]->Hide();
  f_shownPointNum = num;
}

void ArrowShotLine::SetShown(bool shown) {
  f_showed = shown;
  ShowPoints(shown ? POINT_NUM : 0);
  f_reflectPoint->SetShown(shown);
  f_rotateGuide->SetShown(shown);
  f_jumpPoint->SetShown(shown, "transform");
  f_penguinPoint->SetShown(shown, "transform");
}
void ArrowShotLine::Show() { SetShown(true); }
void ArrowShotLine::Hide() {
  ResetPointScale();
  SetShown(false);
}

void ArrowShotLine::ResetPointScale() {
  if (f_pointScaleUpIndex == 0 && f_pointScaleDownIndex == 0) return;
  for (const auto& point : f_points) {
    // The running scale move is canceled before the size is set, so it cannot go on changing the
    // dot afterwards.
    point->CancelMoveScale();
    point->SetScale({1, 1, 1});
  }
  // Both indexes go back together, because OnUpdate takes equal indexes as the sign to grow.
  f_pointScaleUpIndex = f_pointScaleDownIndex = 0;
}

void ArrowShotLine::OnUpdate() {
  if (!f_showed) return;
  // The indexes take turns. At 0 and 0, dots 0, 5, 10 and so on grow and the up index becomes 1;
  // now they differ, so the same dots shrink once they have finished growing, and the down index
  // becomes 1. Equal again, group 1 starts to grow while group 0 is still shrinking.
  const bool growing = f_pointScaleUpIndex == f_pointScaleDownIndex;
  int32_t& group = growing ? f_pointScaleUpIndex : f_pointScaleDownIndex;
  // The first dot speaks for its whole group, since all of them are started together with the same
  // time.
  if (f_points[static_cast<size_t>(group)]->IsScaleMoving()) return;
  const float scale = growing ? POINT_SCALE_MAX : 1;
  for (int32_t i = group; i < POINT_NUM; i += ANIMATION_INTERVAL)
    f_points[static_cast<size_t>(i)]->MoveScale({scale, scale, scale},
                                                {ANIMATION_TIME, growing ? Interpolation::Mode::Add : Interpolation::Mode::Sub});
  // Wraps from 4 back to 0, so the five groups follow each other in a loop.
  group = (group + 1) % ANIMATION_INTERVAL;
}

// The guide of scripts

void ArrowShotGuide::OnAwake() {
  Arrow::OnAwake();
  SetName("ArrowShotGuide");
  SetFirstLimits(*this);
}
void ArrowShotGuide::OnLoad() { resourceLoader()->LoadRsPrefab({KNOB_GHOST}, this); }
void ArrowShotGuide::OnLoaded() {
  AddKnob(KNOB_GHOST, Define::DRAW_PRIORITY_GAME_ARROW_GUIDE);
  // Has to follow AddKnob, because PlayAnimation does nothing without a knob.
  PlayAnimation(AnimationType::Signal);
  Hide();
}
void ArrowShotGuide::OnUpdate() {
  Arrow::OnUpdate();
  // While shown, the guide is evaluated anew on each update. Once OnPulled hides it for a canceled
  // pull, this stops until something shows it again.
  if (IsShown()) OnPulled();
}
void ArrowShotGuide::OnPulled() {
  SlingArrow::OnPulled();
  IsPullCanceled() ? Hide() : Show();
}
void ArrowShotGuide::Show() {
  Arrow::Show();
  if (f_knob != nullptr) f_knob->Show();
}
void ArrowShotGuide::Hide() {
  Arrow::Hide();
  if (f_knob != nullptr) f_knob->Hide();
}
void ArrowShotGuide::PlayAnimation(AnimationType animationType) {
  if (f_knob != nullptr) f_knob->PlayAnimation(AnimationNames[static_cast<size_t>(animationType)]);
}

}  // namespace Orvane
