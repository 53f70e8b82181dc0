/*
 * Plays one candidate action forward in a scratch copy of the match and notes what comes of it.
 * BeginCandidate renews the copy f_ahead from the template f_base; the caller then places the ball
 * and adds the forces, and UpdateDynamicWorldUntilFieldObjectMoveEnd steps the physics until
 * something decides the action or all is at rest. Between steps the helpers look for contests, the
 * end of a dribble, receivers and the keeper's grip on the ball. They leave their marks in f_ahead
 * and the result, and CalcRiskPoints rates the state that remains.
 */
#include "framework/Mathf.h"
#include "match/com/ActionSearch.h"
#include "match/core/AfterMoves.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/MovePower.h"
#include "match/core/Physics.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

namespace Orvane {

using Define::FieldPosition;
using Define::SpecialMoveType;
using engine::Vector3;

void ActionSearch::BeginCandidate() {
  // Luck goes on from one candidate to the next.
  const XorShift random = f_ahead->random;
  *f_ahead = *f_base;
  // Without this each candidate would replay the same random draws, because the whole state was
  // just copied over.
  f_ahead->random = random;
}

void ActionSearch::PutBallToAngle(float angle) {
  const float radius = f_ahead->ball.radius;
  // The centres lie one character radius plus one ball radius apart, so the two just touch: radii
  // of 1.5 and 0.5 give 2.
  ball().position = Ground::Point(PositionOf(f_no), angle, character().radius + radius, radius);
}

void ActionSearch::AddForceLoopShotCharacter() {
  MatchState& ahead = *f_ahead;
  const Vector3 velocity =
      IsKeeper(character())
          ? AfterMoves::CalcVelocityAfterThrow(ahead, f_no, ArrowForces::CalcForce(*ahead.defines, f_limits, f_limits.max, 0).Length())
          : AfterMoves::CalcVelocityAfterPass(ahead, f_no, ArrowForces::CalcPassForceMax(ahead, f_no, 0));
  if (velocity != Vector3()) Physics::AddForce(ahead, ahead.object(f_no).body, velocity, 1);
}

// False means that a stop was requested and the result is unfinished. Reaching the tick limit
// counts as a normal end, with the objects taken where they are. The search type is a copy, which
// UpdateDribble may turn from Dribble into Shot without the caller noticing.
bool ActionSearch::UpdateDynamicWorldUntilFieldObjectMoveEnd(SearchType searchType, ActionResult& result) {
  MatchState& ahead = *f_ahead;
  if (searchType == SearchType::Pass) {
    ball().type = RigidBodyType::Kinematic2;
    body().isPulled = body().moveDirectioned = true;
  } else {
    // Asked before the first step, so it tells about the place the action starts from.
    result.shootRange = Rules::IsShootRange(ahead, f_no);
  }
  if (searchType == SearchType::Dribble) {
    body().velocity *= character().param.dribbleSpeedRate();
    // The ball is carried: UpdateDribble sets it before the runner after each step until it is let
    // go.
    ball().simulated = false;
  }

  // How a lofted ball fares
  bool landed = false, received = false;
  for (int32_t tick = 0; tick <= DYNAMIC_WORLD_UPDATE_LIMIT; ++tick) {
    if (f_stopped.stop_requested()) return false;
    ahead.object(BALL_NO).hitObject = NO_OBJECT;
    bool ended = false;
    for (int32_t step = 0; step < ahead.physics.numUpdatePerFrame; ++step) {
      Physics::Step(ahead, step);
      ++f_stepCount;
      if (searchType == SearchType::Pass) {
        // The slowing multiplies the speed, so it is done at one step of the tick and not at each.
        if (step == 2) SlowDownBall();
        // This looks at the reception of an earlier step, so the run goes on a little after it.
        // With 5 steps a tick, a reception at step 3 sets `ended` at step 4 and the run stops
        // after that tick; one at step 4 lets the whole next tick run.
        ended |= received;
        if (landed) {
          received = received || MarkPassReceiver();
        } else if (ball().boundCount >= 1 || !ball().isJumping) {
          // From the first bounce, or once it no longer jumps, the ball collides as a normal body.
          // Receivers count from the next step on, and cuts no longer do.
          ball().type = RigidBodyType::Dynamic;
          landed = true;
        } else {
          result.passCut = result.passCut || Rules::SearchPassCut(ahead) != NO_OBJECT;
        }
      } else {
        result.ballHitCount += ball().hitCount;
        if (SearchContest(searchType, result)) return true;
        // On the step that ends the dribble the type becomes Shot, so the checks below and the
        // following steps already use the rules for shots.
        const bool shot = searchType == SearchType::Dribble && UpdateDribble(searchType);
        if (SearchPassReceivedCharacter(searchType)) return true;
        if ((step == 2 || shot) && SlowDownBall()) result.ballSlowedDown = true;
      }
      if (!Rules::IsVelocityUpdating(ahead)) return true;
    }
    if (ended) return true;
  }
  return true;
}

// Takes the first able mate, in side order, whose body the ball touched last. The mark is set in
// f_ahead, where GetPassSucceededCharacter finds it later.
bool ActionSearch::MarkPassReceiver() {
  for (int32_t i = 0; i < f_ahead->side(f_team).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(f_team, i);
    CharacterState& mate = f_ahead->character(no);
    if (no == f_no || Rules::IsUnableActionState(mate) || ball().lastHitRigidBody != f_ahead->object(no).body) continue;
    return mate.passSucceeded = true;
  }
  return false;
}

bool ActionSearch::SearchContest(SearchType searchType, ActionResult& result) {
  const MatchState& ahead = *f_ahead;
  SpecialMoveType type;
  // The shoot contest is entered once per candidate, as EnterContest sets `used`. Against the
  // keeper alone it does not end the run; an opponent in the way does, and gets a second entry
  // under his own move.
  if (f_shootSearched && !result.contests[SpecialMoveType::Shoot].used && Rules::SearchUsableShoot(ahead, false) != NO_OBJECT) {
    EnterContest(result, SpecialMoveType::Shoot, SpecialMoveType::Shoot, f_enemyKeeper, SpecialMoveType::Keeper);
    const CharacterNo enemy = Rules::SearchUsableDribbleOrBlock(ahead, type, f_no);
    if (enemy != NO_OBJECT) {
      EnterContest(result, type, SpecialMoveType::Shoot, enemy, type);
      return true;
    }
  }
  if (searchType == SearchType::Dribble) {
    const CharacterNo enemy = Rules::SearchUsableDribbleBlock(ahead, false);
    if (enemy != NO_OBJECT) EnterContest(result, SpecialMoveType::Block, SpecialMoveType::Dribble, enemy, SpecialMoveType::Block);
    return enemy != NO_OBJECT;
  }
  const CharacterNo enemy = Rules::SearchUsableDribbleOrBlock(ahead, type, NO_OBJECT);
  if (enemy == NO_OBJECT) return false;
  // The move of this character is the counterpart of the opponent's: against a Dribble he uses
  // Block, against a Block he uses Dribble.
  EnterContest(result, type, type == SpecialMoveType::Dribble ? SpecialMoveType::Block : SpecialMoveType::Dribble, enemy, type);
  return true;
}

void ActionSearch::EnterContest(ActionResult& result, SpecialMoveType slot, SpecialMoveType mine, CharacterNo enemy,
                                SpecialMoveType theirs) {
  // The bonds are brought up to date for the present positions before the powers are computed. An
  // ID of -1 marks an empty place.
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    if (f_ahead->character(no).ID != -1) Reaches::UpdateKizuna(*f_ahead, no);
  }
  result.contests[slot] = {true, Powers::GetMaxSpecialMovePower(*f_ahead, f_no, mine, enemy),
                           enemy == NO_OBJECT ? 0 : Powers::GetMaxSpecialMovePower(*f_ahead, enemy, theirs, f_no)};
}

bool ActionSearch::UpdateDribble(SearchType& searchType) {
  MatchState& ahead = *f_ahead;
  const RigidBody& runner = body();
  const ObjectNo hit = runner.lastHitRigidBody == NO_BODY ? ObjectNo{NO_OBJECT} : ahead.physics[runner.lastHitRigidBody].owner;
  const bool lost =
      !runner.IsVelocityUpdating() || ahead.ball.hitPenguin || (IsCharacterNo(hit) && ahead.character(hit).team == f_enemyTeam);
  const FieldPenaltyArea enemyArea = Areas::GetPenaltyArea(ahead.turn, f_enemyTeam);
  if (!lost && !(Areas::IsInPenaltyAreaByCircle(ahead.pitch, runner.position, character().radius, enemyArea) &&
                 Areas::IsHitGoalLine(ahead.pitch, runner.position, runner.position + runner.velocity.Normalized() * 30,
                                      FieldGoalArea::All))) {
    PutBallToAngle(runner.rotation.y);
    return false;
  }
  // Taken before the runner's velocity is reset below, or it would be zero. A velocity of 10 with
  // a rate of 0.5 gives a force of 5.
  const Vector3 force = runner.velocity * character().dribbleShootRate;
  ball().simulated = true;
  ball().ResetVelocity();
  searchType = SearchType::Shot;
  // A lost ball is left lying where it was carried, without any push.
  if (lost) return false;
  body().ResetVelocity();
  Physics::AddForce(ahead, ahead.object(BALL_NO).body, force, 1);
  return true;
}

// During a dribble a mate counts only if he has a usable Shoot; for a shot any receiver ends the
// run.
bool ActionSearch::SearchPassReceivedCharacter(SearchType searchType) {
  const CharacterNo receiver = Rules::SearchSucceededInNearPass(*f_ahead, false);
  if (receiver == NO_OBJECT ||
      (searchType == SearchType::Dribble && Rules::GetNumUsableSpecialMove(*f_ahead, receiver, SpecialMoveType::Shoot) == 0)) {
    return false;
  }
  return f_ahead->character(receiver).passSucceeded = true;
}

bool ActionSearch::SlowDownBall() {
  // The check for a keeper comes first because the number is used as an index afterwards.
  if (f_enemyKeeper == NO_OBJECT || !Reaches::IsInRangeOfBallSlowDown(*f_ahead, f_enemyKeeper) ||
      !Areas::IsInPenaltyAreaByCircle(f_ahead->pitch, ball().position, f_ahead->ball.radius, FieldPenaltyArea::All)) {
    return false;
  }
  const CharacterState& keeper = f_ahead->character(f_enemyKeeper);
  // Both rates apply together: 0.5 and 0.8 leave 0.4 of the speed.
  ball().MulVelocity(keeper.ballSpeedDownRate * keeper.param.gkShotSpeedDownRate());
  return true;
}

// Adds up the dangers of the final positions. One own field player in the coat is enough to avoid
// the first penalty. An opponent in the field may add two amounts, for reaching the ball and for a
// free line to it, while a keeper adds at most one, and only with the ball in a penalty area.
int32_t ActionSearch::CalcRiskPoints() const {
  const MatchState& ahead = *f_ahead;
  const Vector3& ball = PositionOf(BALL_NO);
  bool guarded = false;
  for (int32_t i = 0; i < ahead.side(f_team).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(f_team, i);
    guarded |= !IsKeeper(ahead.character(no)) && Areas::IsInCoat(ahead, PositionOf(no), f_team);
  }
  int32_t points = guarded ? 0 : RISK_POINT_CHARACTER_NOT_IN_MY_COAT;
  for (int32_t i = 0; i < ahead.side(f_enemyTeam).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(f_enemyTeam, i);
    const bool keeper = IsKeeper(ahead.character(no)), keeps = Reaches::IsInRangeOfBallKeep(ahead, no);
    if (keeper) {
      if (keeps && Areas::IsInPenaltyArea(ahead.pitch, ball, FieldPenaltyArea::All)) points += RISK_POINT_BALL_IN_RANGE_KEEP_GK;
      continue;
    }
    if (keeps) points += RISK_POINT_BALL_IN_RANGE_KEEP_FP;
    // The line is free when the first body met on the way to the ball is the ball itself.
    if (Physics::GetFirstHitRigidBody(ahead.physics, ahead.object(no).body, ball) == ahead.object(BALL_NO).body)
      points += RISK_POINT_BALL_ON_ORBIT;
  }
  return points;
}

}  // namespace Orvane
