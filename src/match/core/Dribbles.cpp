/*
 * Ties the ball to a character, runs the loop of its dribble and lets the ball go again. Start
 * hooks the ball, StepTick counts the loop, and Cancel ends it and releases the ball.
 * `holdingCharacter` of the ball and `holdsBall` of the character must agree, so HookBall and
 * ReleaseBall change them together, along with the type of the ball's body. Two further functions
 * set up whom a character's body meets and how it slides.
 */
#include "match/core/Dribbles.h"

#include "framework/Mathf.h"

#include <algorithm>

namespace Orvane {

using Define::ParamType;

namespace {

constexpr float FRICTION_MIN = 0.01f, MOVE_FRICTION_MIN = 0.1f;

}  // namespace

void Dribbles::Start(MatchState& state, CharacterNo no, DribbleType type, int32_t timeMax) {
  CharacterState& character = state.character(no);
  RigidBody& body = *state.BodyOf(no);
  character.dribbleType = type;
  body.groupNo = type == DribbleType::SpecialMove ? BodyGroups::SPECIAL_DRIBBLER : BodyGroups::DRIBBLER;
  character.pausedDribble = false;
  // The kind, the group and the pause are updated above even for a running dribble, while its time
  // and the ball stay untouched.
  if (character.dribbling) return;
  character.dribbleTime = 0;
  character.dribbleTimeMax = timeMax;
  character.stopedDribble = false;
  body.moveDirectioned = true;
  HookBall(state, no);
  state.BodyOf(BALL_NO)->groupNo = BodyGroups::CARRIED_BALL;
  character.dribbling = true;
}

void Dribbles::StepTick(MatchState& state, CharacterNo no) {
  CharacterState& character = state.character(no);
  if (!character.dribbling) return;
  state.BodyOf(no)->moveDirectioned = true;
  if (character.pausedDribble) return;
  ++character.dribbleTime;
  if (!character.stopedDribble) {
    // With a length of 60, tick 60 becomes 0 again. Without a length there is no loop, and the
    // check avoids a division by zero.
    if (character.dribbleTimeMax > 0) character.dribbleTime %= character.dribbleTimeMax;
  } else if (character.dribbleTime >= character.dribbleTimeMax) {
    character.dribbleTime = character.dribbleTimeMax;
    Cancel(state, no);
  }
}

void Dribbles::Cancel(MatchState& state, CharacterNo no) {
  CharacterState& character = state.character(no);
  if (!character.dribbling) return;
  RigidBody& body = *state.BodyOf(no);
  body.moveDirectioned = false;
  body.groupNo = BodyGroups::FIELD_PLAYER;
  character.stopedDribble = false;
  character.dribbleType = DribbleType::None;
  character.dribbling = false;
  // Another character may have hooked the ball meanwhile; releasing it then would take it from its
  // new holder.
  if (character.holdsBall) ReleaseBall(state);
}

void Dribbles::HookBall(MatchState& state, CharacterNo no) {
  const CharacterNo holder = state.ball.holdingCharacter;
  // Must come before the new flag is set, since the holder may be the same character.
  if (holder != NO_OBJECT) state.character(holder).holdsBall = false;
  state.ball.holdingCharacter = no;
  state.character(no).holdsBall = true;
  state.object(BALL_NO).synced = false;
  RigidBody& ball = *state.BodyOf(BALL_NO);
  ball.ResetVelocity();
  ball.type = RigidBodyType::Kinematic;
}

void Dribbles::ReleaseBall(MatchState& state) {
  const CharacterNo holder = state.ball.holdingCharacter;
  if (holder == NO_OBJECT) return;
  // Has to run while the holder is still known, because CarryBall does nothing without one.
  CarryBall(state);
  state.ball.holdingCharacter = NO_OBJECT;
  state.character(holder).holdsBall = false;
  RigidBody& ball = *state.BodyOf(BALL_NO);
  ball.ResetVelocity();
  ball.type = RigidBodyType::Dynamic;
  ball.groupNo = BodyGroups::BALL;
  // Nothing follows its body in a look-ahead.
  state.object(BALL_NO).synced = state.object(holder).synced;
}

void Dribbles::CarryBall(MatchState& state) {
  const CharacterNo holder = state.ball.holdingCharacter;
  if (holder == NO_OBJECT) return;
  const RigidBody& body = *state.BodyOf(holder);
  // Both radii together put the ball right against its carrier: 0.5 and 0.2 place it 0.7 away,
  // along z at a rotation of 0.
  const float distance = state.character(holder).radius + state.ball.radius;
  state.BodyOf(BALL_NO)->position = {body.position.x + distance * Mathf::Sin(body.rotation.y), state.ball.radius,
                                     body.position.z + distance * Mathf::Cos(body.rotation.y)};
}

void Dribbles::UpdateBodyGroup(RigidBody& body, bool keeper) {
  body.isKeeper = keeper;
  body.groupNo = keeper ? BodyGroups::KEEPER : BodyGroups::FIELD_PLAYER;
  for (const int32_t group : {BodyGroups::SPECIAL_DRIBBLER, BodyGroups::CARRIED_BALL, BodyGroups::CORNER_HOLE}) body.SetNotAffectGroup(group);
  // Both branches are needed, as a body that changes its role still has the setting of the old
  // one.
  if (keeper) body.ResetNotAffectGroup(BodyGroups::KEEPER_AREA);
  else body.SetNotAffectGroup(BodyGroups::KEEPER_AREA);
}

void Dribbles::UpdateFrictionAndRestitution(RigidBody& body, const CharacterState& character, const DefineParams& defines,
                                            const BodyRecords& records) {
  body.dynamicFriction = static_cast<float>(character.param.medalFriction()) / 100.0f;
  if (records.controlled) {
    const float rate = std::max(character.param.MoveFrictionRate() + 1, MOVE_FRICTION_MIN);
    // A base of 50 and a rate of -0.3 give 0.5 * 0.7 = 0.35. A rate of -2 is held at 0.1 and gives
    // 0.05.
    body.dynamicFriction = std::max(static_cast<float>(records.baseFriction) / 100.0f * rate, FRICTION_MIN);
  }
  body.restitution = static_cast<float>(records.restitution) / 100.0f;
  if (!IsKeeper(character)) return;
  const bool ohajiki = records.ohajikiMode;
  // Applied after the lower limits, so a keeper may slide below them. Both values are set afresh
  // above, so repeated calls do not pile up these rates.
  body.dynamicFriction *= defines.ToHundredth(ohajiki ? ParamType::GKFrictionRateOfOhajikiMode : ParamType::GKFrictionRate);
  body.restitution *= defines.ToHundredth(ohajiki ? ParamType::GKRestitutionRateOfOhajikiMode : ParamType::GKRestitutionRate);
}

}  // namespace Orvane
