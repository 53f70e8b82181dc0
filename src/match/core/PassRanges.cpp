/*
 * Works out how far a character can pass by playing the pass on a state that may be spoiled, and
 * which team-mates are within its reach. Measure sets up passer and ball, pushes, ticks until
 * things rest, and lets Physics predict a flight over the distance found. SearchReceivers plays
 * nothing: it asks Reaches about the present places and writes passCharacters into the state it is
 * given.
 */
#include "match/core/PassRanges.h"

#include "match/core/AfterMoves.h"
#include "match/core/ArrowForces.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"

namespace Orvane {

using engine::Vector3;

namespace {

constexpr int32_t TICK_MAX = 257;
/// A pass that lands within this share of the way always arrives.
constexpr float SUCCESS_RATE = 0.7f;

/// The character at the place, the ball in front of it.
void Place(MatchState& state, CharacterNo no, const Vector3& place) {
  // Both bodies must exist, since neither pointer is tested. The ball touches the character's
  // shape on the +z side, without a gap.
  RigidBody &body = *state.BodyOf(no), &ball = *state.BodyOf(BALL_NO);
  body.position = {place.x, body.position.y, place.z};
  ball.position = {place.x, state.ball.radius, place.z + body.shape.radius + ball.shape.radius};
}

// Ticks first and asks afterwards, so at least one tick is run. A caller who waits for one body
// passes it twice.
void Step(MatchState& state, const RigidBody& last, const RigidBody& other) {
  Physics::ResetReduceCountAll(state);
  for (int32_t tick = 0; tick < TICK_MAX; ++tick) {
    Physics::StepTick(state);
    if (!last.IsVelocityUpdating() && !other.IsVelocityUpdating()) return;
  }
}

}  // namespace

PassReach PassRanges::Measure(MatchState& ahead, CharacterNo no) {
  const CharacterState& character = ahead.character(no);
  RigidBody &body = *ahead.BodyOf(no), &ball = *ahead.BodyOf(BALL_NO);
  const Vector3 place{ahead.pitch.rect.width / 2 - 2 * character.radius, 0, 2 * character.radius - ahead.pitch.rect.height / 2};
  // The other characters leave the simulation, so they cannot cut the ball's path short.
  for (CharacterNo other = 0; other < CHARACTER_NUM; ++other) {
    if (RigidBody* otherBody = ahead.BodyOf(other)) otherBody->simulated = other == no;
  }
  ball.simulated = true;
  ahead.physics.numUpdatePerFrame = 3;
  ahead.turn.played = no;
  ahead.ball.frictionMode = BallFrictionMode::Pass;
  Physics::PrepareLookAhead(ahead, ahead.object(no).body, ahead.object(BALL_NO).body);
  Physics::ResetReduceCountAll(ahead);

  PassReach reach;
  float distance = character.ballThrowRange;
  if (!IsKeeper(character)) {
    Place(ahead, no, place);
    const ArrowForces::PullLimits limits = ArrowForces::GetShotLimits(ahead, no);
    const Vector3 force = ArrowForces::CalcForce(*ahead.defines, limits, limits.max, 0) * character.param.passPowerRate();
    // The empty move becomes the passer's velocity once the push is over, so only the ball travels
    // on.
    Physics::Push(ahead, ahead.object(no).body, force, {});
    Step(ahead, ball, ball);
    distance = Ground::Distance(ball.position, place) + ahead.ball.radius;
    // The second run measures the character's own move after the pass, so the ball must not roll
    // on in it.
    ball.ResetVelocity();

    const Vector3 from = body.position;
    const float angle = Areas::GetForwardAngle(ahead.turn, character.team);
    if (character.movedAfterPass) {
      Physics::AddForce(ahead, ahead.object(no).body, AfterMoves::CalcVelocityAfterPassFromAngle(ahead, force, angle), 1);
    }
    Step(ahead, ball, body);
    reach.distanceAfterPass = Ground::ToThousandths(Ground::Distance(body.position, from));
  } else {
    reach.distanceAfterPass = character.distanceAfterPass;
  }
  reach.distancePass = Ground::ToThousandths(distance);

  // Back to the start, because the prediction begins where the ball lies. With a rolling end 20
  // from the place, the success distance is 20 * 0.7 = 14.
  Place(ahead, no, place);
  const JumpingPosition flight =
      Physics::JumpToPosition(ahead, ahead.object(BALL_NO).body, {place.x, 0, place.z + distance}, true, false);
  const float allowance = Ground::Distance(flight.rollingEndPosition, place);
  reach.distancePassAllowance = Ground::ToThousandths(allowance);
  reach.distancePassSuccess = Ground::ToThousandths(allowance * SUCCESS_RATE);
  return reach;
}

void PassRanges::SearchReceivers(MatchState& state, GameTeam team) {
  for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(team, i);
    CharacterState& character = state.character(no);
    // Emptied before the tests, so whoever has no ball ends with no receivers instead of old ones.
    character.passCharacters = {};
    RigidBody* body = state.BodyOf(no);
    if (body == nullptr || !Rules::IsBallKept(state, no)) continue;
    const bool keeper = IsKeeper(character);
    const Vector3 position = body->position;
    // The reach is asked from where the keeper would throw; his body is put back after the loop.
    if (keeper && state.rules.keeperThrowingMoveMode) body->position = Reaches::GetKeeperThrowingPosition(state, no);
    for (int32_t j = 0; j < state.side(team).characterNum; ++j) {
      const CharacterNo other = Turns::ToNo(team, j);
      const CharacterState& receiver = state.character(other);
      if (other == no || receiver.playEnded || state.BodyOf(other) == nullptr) continue;
      if (!keeper && IsKeeper(receiver)) continue;
      if (Reaches::IsInRangeOfPassSucceeded(state, no, state.BodyOf(other)->position)) character.passCharacters.Add(other);
    }
    body->position = position;
  }
}

}  // namespace Orvane
