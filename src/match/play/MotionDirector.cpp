/*
 * Plays motions that move characters and the ball over several ticks. `MotionDirector` keeps them
 * in a fixed set of slots and runs each one per update: the first run starts it, and each run
 * updates it and counts its time. A motion that has exited is no longer run but keeps its slot
 * until it is removed. Removal clears it first, which takes back what it did to its character or
 * the ball.
 */
#include "match/play/MotionDirector.h"

#include "assets/SoundPlayers.h"
#include "engine/Colliders.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/core/Ground.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/ZqRigidBody.h"

#include <cmath>

namespace Orvane {

using engine::Vector3;
using Define::BallMotionType;
using Define::CharacterMotionType;
using Define::MotionCategory;

namespace {

/// For somebody who is blown off: how high he flies and lies, and for how many ticks he spins.
constexpr float BLOW_HEIGHT = 15, LYING_HEIGHT = 3;
// 12 steps of 15 degrees make 180, so the flight follows half a sine wave with its top at step 6.
constexpr int32_t BLOW_STEPS = 12, SPIN_TIME = 18;
constexpr float BLOW_STEP_ANGLE = 15;
constexpr int32_t MOVE_TIME_MAX = 999, STEP_SOUND_INTERVAL = 8;

// Gives 0 or 1 for x and 0 to 6 for y and z, drawn in that order from the match's random source.
// `SpinOf` turns {1, 3, 3} into {90, 1800, 0} degrees.
Vector3 DrawSpin() {
  XorShift& random = Match().random;
  const auto draw = [&](int32_t count) { return static_cast<float>(random.NextInt(2147483647, 0) % count); };
  const float x = draw(2), y = draw(7), z = draw(7);
  return {x, y, z};
}
/// On a side, on its back or on its front, after five whole turns.
Vector3 SpinOf(const Vector3& param) { return {param.x * 180 - 90, param.y * 30 - 90 + 1800, param.z * 30 - 90}; }

}  // namespace

// The time goes up after the update, so `OnUpdate` still sees the count of the runs before it.
void BaseMotion::Run() {
  if (!std::exchange(f_started, true)) OnStart();
  OnUpdate();
  ++time;
}
// `OnDestroy` runs once, however often this is called.
void BaseMotion::Clear() {
  if (!std::exchange(cleared, true)) OnDestroy();
}

// Characters

void CharacterMotion::OnStart() {
  // `SetBlowMotion` has put the motion in the middle of its course already; starting it would push
  // the body and draw a spin again.
  if (f_skipStart || character == nullptr) return;
  switch (static_cast<CharacterMotionType>(motionType)) {
    case CharacterMotionType::BlowOff: return StartBlowOff();
    case CharacterMotionType::HookBall: return character->HookBall(Playing().ball);
    case CharacterMotionType::MoveStraight: {
      RigidBody& body = character->body();
      // While the tween sets the position, the body must not be driven by physics as well.
      // `OnDestroy` gives back both type and group.
      body.type = RigidBodyType::Kinematic;
      body.groupNo = BodyGroups::SPECIAL_DRIBBLER;
      const Vector3& position = character->GetPosition();
      // The way takes about one tick per unit of length: 45.7 gives 45. Anything shorter than 1
      // still gets one tick.
      f_tween.Move(position, vector3,
                   {std::max(static_cast<int32_t>((vector3 - position).Length()), 1), Interpolation::Mode::Sub});
    }
  }
}

void CharacterMotion::StartBlowOff() {
  CharacterFigure& figure = *character->GetFigure();
  // A volume of 1 means that he lies there from the start: no push, no flight, and the spin's end
  // is taken at once. The motion exits, yet the figure stays down until the motion is cleared.
  if (volume == 1) {
    figure.SetPositionOffset({0, LYING_HEIGHT, 0});
    figure.SetRotationOffset(figure.GetRotationOffset() + SpinOf(DrawSpin()));
    return Exit();
  }
  character->DisableHitEffect();
  figure.SetPositionOffset({});
  character->GetRigidBody()->AddForce(vector3);
  // Counts steps of the flight, not degrees.
  launchAngle = 0;
  blowRotationParam = DrawSpin();
  StartSpin();
}
// The end is relative to the rotation the figure has now, so the figure's rotation must be right
// before this is called.
void CharacterMotion::StartSpin() {
  const Vector3& rotation = character->GetFigure()->GetRotationOffset();
  f_tween.Move(rotation, rotation + SpinOf(blowRotationParam), {SPIN_TIME, Interpolation::Mode::Sub});
}

void CharacterMotion::OnUpdate() {
  if (exited || character == nullptr) return;
  if (motionType == +CharacterMotionType::MoveStraight) return UpdateMoveStraight();
  if (motionType != +CharacterMotionType::BlowOff) return;
  bool moved = false;
  // Still lifts at 12 and so counts up to 13, where the sine is below zero and the lying height
  // takes over. The last lift thus leaves him lying.
  if (launchAngle <= BLOW_STEPS) {
    ++launchAngle;
    LiftFigure();
    moved = true;
  }
  if (f_tween.Update()) {
    character->GetFigure()->SetRotationOffset(f_tween.GetProgress());
    moved = true;
  }
  // Flight, spin and the slide of the body end at different times; the motion lasts until the last
  // of them is over.
  if (!moved && !character->IsVelocityUpdating()) Exit();
}
// Step 6 is at 90 degrees and gives the full 15; step 12 would give 0 and is held at 3.
void CharacterMotion::LiftFigure() {
  character->GetFigure()->SetPositionOffset(
      {0, std::max(LYING_HEIGHT, Mathf::Sin(launchAngle * BLOW_STEP_ANGLE) * BLOW_HEIGHT), 0});
}

void CharacterMotion::UpdateMoveStraight() {
  // Also ends a move whose tween has not arrived after 1000 ticks.
  if (time > MOVE_TIME_MAX) return Exit();
  if (f_tween.Update()) character->SetPosition(f_tween.GetProgress());
  // At ticks 0, 8, 16 and so on.
  if (time % STEP_SOUND_INTERVAL == 0) SOUND::SE().PLAY(Define::SE::Run);
  // Pushes the time past the limit, so the next run exits instead of this one.
  if (!f_tween.IsRunning()) time = MOVE_TIME_MAX + 1;
}

void CharacterMotion::OnDestroy() {
  if (character == nullptr) return;
  switch (static_cast<CharacterMotionType>(motionType)) {
    case CharacterMotionType::BlowOff:
      // The offsets go back to zero, which sets the figure upright again where the body has come
      // to rest.
      character->GetFigure()->SetPositionOffset({});
      character->GetFigure()->SetRotationOffset({});
      return character->EnableHitEffect();
    case CharacterMotionType::HookBall: return character->HookBall(nullptr);
    case CharacterMotionType::MoveStraight: {
      RigidBody& body = character->body();
      // Speed is dropped before the body becomes dynamic again, so that he does not drift on from
      // where the move has brought him.
      body.ResetVelocity();
      body.type = RigidBodyType::Dynamic;
      body.groupNo = BodyGroups::FIELD_PLAYER;
    }
  }
}

// Solves the throw for its launch speed at a given angle in degrees. Over 100 on level ground at
// 45 degrees, the tangent is 1 and twice the squared cosine is 1, so the square of the speed is
// 400 times the strength of gravity.
float CharacterMotion::ComputeVectorFromAngle(const Vector3& startPosition, const Vector3& targetPosition, float angle) {
  const float distance = Ground::Distance(startPosition, targetPosition);
  const float cosine = Mathf::Cos(angle), tangent = Mathf::Sin(angle) / cosine;
  // Bodies fall four times as fast as in the world outside.
  const float square = distance * distance * (4 * engine::physics::GRAVITY.y) /
                       (2 * cosine * cosine * (targetPosition.y - startPosition.y - distance * tangent));
  // A target on or above the line of launch cannot be reached at this angle and gets speed 0.
  return square > 0 ? Mathf::Sqrt(square) : 0;
}
// Splits a speed into a part along the ground towards the target and a part upwards: 10 at 30
// degrees gives about 8.7 ahead and 5 up.
Vector3 CharacterMotion::ConvertFloatToVector3(float vector, float angle, const Vector3& startPosition,
                                               const Vector3& targetPosition) {
  const Vector3 way = Vector3(targetPosition.x - startPosition.x, 0, targetPosition.z - startPosition.z).Normalized();
  const float ahead = vector * Mathf::Cos(angle);
  return {way.x * ahead, vector * Mathf::Sin(angle), way.z * ahead};
}

// Takes up a blow that is under way, from its spin, its step and the ticks that the spin has run.
// It has to come before the first run, or `OnStart` has already acted. The character must be set,
// as its figure is used at once.
void CharacterMotion::SetBlowMotion(const Vector3& rotationParam, float newLaunchAngle, float motionTime) {
  f_skipStart = true;
  launchAngle = newLaunchAngle;
  blowRotationParam = rotationParam;
  StartSpin();
  // Only after `StartSpin`, which sets the tween going from its beginning.
  f_tween.SetElapsedTime(motionTime);
  if (launchAngle <= BLOW_STEPS) LiftFigure();
}

// Ball

void BallMotion::OnStart() {
  if (motionType != +BallMotionType::StraightToGoal || Playing().ball == nullptr) return;
  const Field& field = *Playing().field;
  f_goalPosition = direction == Define::Direction::TopToBottom ? field.GetGoalPositionOfBottom() : field.GetGoalPositionOfTop();
  const Vector3 way = f_goalPosition - Playing().ball->GetPosition();
  // Height is left out, so the ball's distance from the ground does not slow it.
  f_velocity = Vector3{way.x, 0, way.z}.Normalized();
}

void BallMotion::OnUpdate() {
  Ball* ball = Playing().ball;
  if (motionType != +BallMotionType::StraightToGoal || ball == nullptr) return;
  // Stops at the goal on either side: from 98 with a step of 5 towards 100 it yields 100, not 103.
  // Each axis is held on its own, and one without a step stays where it is.
  const auto advance = [this](float from, float way, float goal) {
    const float step = way * volume;
    return step > 0 ? std::min(from + step, goal) : step < 0 ? std::max(from + step, goal) : from;
  };
  const Vector3& position = ball->GetPosition();
  ball->SetPosition(advance(position.x, f_velocity.x, f_goalPosition.x), position.y,
                    advance(position.z, f_velocity.z, f_goalPosition.z));
}

// Only a bound effect leaves something to take back; a ball sent to the goal stays where it is.
void BallMotion::OnDestroy() {
  if (motionType == +BallMotionType::BindEffect && Playing().ball != nullptr) Playing().ball->RemoveEffect();
}

// The director

void MotionDirector::OnAwake() {
  SetName("MotionDirector");
  SetPriority(Define::PRIORITY_MOTION_DIRECTOR);
}
void MotionDirector::OnUpdate() {
  // While play is halted the motions stand still, and their time with them.
  if (!IsPlaying()) return;
  for (const std::unique_ptr<BaseMotion>& motion : f_motionList)
    if (motion != nullptr && !motion->exited) motion->Run();
}

// Takes the first free slot and answers null when there is none, so callers have to test the
// result. The director owns the motion; the pointer is good until its removal.
template <class T>
T* MotionDirector::Add(MotionCategory category, int32_t motionType, float volume, const Vector3& vector3, int32_t effectID) {
  const auto slot = std::find(f_motionList.begin(), f_motionList.end(), nullptr);
  if (slot == f_motionList.end()) return nullptr;
  auto motion = std::make_unique<T>();
  T* added = motion.get();
  added->category = category;
  added->motionType = motionType;
  added->volume = volume;
  added->vector3 = vector3;
  added->effectID = effectID;
  *slot = std::move(motion);
  return added;
}
void MotionDirector::AddBallMotion(BallMotionType type, Define::Direction direction, float volume, const Vector3& vector3,
                                   int32_t effectID) {
  // The direction can be set after adding, because `OnStart` waits for the director's next update.
  if (auto* motion = Add<BallMotion>(MotionCategory::Ball, +type, volume, vector3, effectID)) motion->direction = direction;
}
CharacterMotion* MotionDirector::AddCharacterMotion(CharacterMotionType type, Character* character, float volume,
                                                    const Vector3& vector3, int32_t effectID) {
  // The same motion is not started twice for one character. Null therefore means either that it
  // plays already or that no slot is free.
  if (IsCharacterMotionPlaying(type, character)) return nullptr;
  auto* motion = Add<CharacterMotion>(MotionCategory::Character, +type, volume, vector3, effectID);
  if (motion != nullptr) motion->character = character;
  return motion;
}

BaseMotion* MotionDirector::Find(MotionCategory category, int32_t motionType, const Character* character) const {
  for (const std::unique_ptr<BaseMotion>& motion : f_motionList) {
    if (motion == nullptr || motion->category != category || motion->motionType != motionType) continue;
    // Without a character the first motion of that kind will do. The cast holds because a
    // character is only passed along with the character category, whose motions are all
    // `CharacterMotion`.
    if (character == nullptr || static_cast<const CharacterMotion&>(*motion).character.get() == character) return motion.get();
  }
  return nullptr;
}
CharacterMotion* MotionDirector::GetCharacterMotion(CharacterMotionType type, const Character* character) const {
  return static_cast<CharacterMotion*>(Find(MotionCategory::Character, +type, character));
}
// A motion that has exited but is still in its slot counts as playing.
bool MotionDirector::IsBallMotionPlaying(BallMotionType type) const { return Find(MotionCategory::Ball, +type) != nullptr; }

// Null or a motion that is not in the list does nothing, so the result of `Find` can be passed on
// untested.
void MotionDirector::Remove(const BaseMotion* motion) {
  for (std::unique_ptr<BaseMotion>& slot : f_motionList) {
    if (slot == nullptr || slot.get() != motion) continue;
    // Cleared while it still exists, as `OnDestroy` needs its type and character.
    slot->Clear();
    slot = nullptr;
    return;
  }
}
void MotionDirector::RemoveBallMotion(BallMotionType type) { Remove(Find(MotionCategory::Ball, +type)); }
void MotionDirector::RemoveCharacterMotion(const CharacterMotion* motion) { Remove(motion); }
void MotionDirector::RemoveCharacterMotion(CharacterMotionType type, const Character* character) {
  Remove(GetCharacterMotion(type, character));
}
void MotionDirector::RemoveMotions() {
  // `Remove` empties slots but never takes them out of the list, so the loop may go on over it.
  for (const std::unique_ptr<BaseMotion>& motion : f_motionList) Remove(motion.get());
}
// Counts taken slots, including those of motions that have exited.
int32_t MotionDirector::GetNumOfMotions() const {
  return MOTION_NUM - static_cast<int32_t>(std::count(f_motionList.begin(), f_motionList.end(), nullptr));
}

}  // namespace Orvane
