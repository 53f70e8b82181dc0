/*
 * Decides who can shoot, dribble, block, receive or cut a pass as ball and characters stand now.
 * Searches over a side hand a test to Turns::FindFirst, which combines the character's condition,
 * its reach and the moves it can use. The shooter found by one search is an argument of the
 * dribble and block search, where it rules out blocks. Nothing is stored here; besides the
 * returned character, the only other result is the kind of move written to `usableType`.
 */
#include "match/core/BallSearches.h"

#include "framework/Mathf.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Encounters.h"
#include "match/core/MovePower.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

#include <cmath>

namespace Orvane {

using Define::FieldPosition;
using Define::ParamType;
using Define::SpecialMoveType;
using engine::Vector3;

namespace {

// Hands the test the character's state along with its number.
template <class Test>
CharacterNo FindFirst(const MatchState& state, GameTeam team, Test test) {
  return Turns::FindFirst(state, team, [&](CharacterNo no) { return test(no, state.character(no)); });
}

}  // namespace

CharacterNo Rules::GetGoalKeeper(const MatchState& state, GameTeam team) {
  return FindFirst(state, team, [](CharacterNo, const CharacterState& character) { return IsKeeper(character); });
}

bool Rules::IsVelocityUpdating(const MatchState& state) {
  // Characters are numbered below the ball, so this covers them and the ball itself; numbers
  // without a body are skipped.
  for (ObjectNo no = 0; no <= BALL_NO; ++no) {
    const RigidBody* body = state.BodyOf(no);
    if (body != nullptr && body->IsVelocityUpdating()) return true;
  }
  return false;
}

bool Rules::IsBallJumping(const MatchState& state) {
  const RigidBody* ball = state.BodyOf(BALL_NO);
  return ball != nullptr && ball->isJumping && ball->boundCount == 0;
}

// Works with vectors from the ball, (x, z) to the character and (dx, dz) to the defender. The
// comparison is multiplied out, so a zero distance divides nothing, and a defender behind the ball
// has a negative dot product and fails. With the character 10 ahead and a defender of radius 1
// standing 5 ahead and 0.5 aside, 5 * 5.02 is below 1 * 50: shadowed. At 2 aside, 20 * 5.39 is
// above 50: free.
bool Rules::IsShadowed(const MatchState& state, CharacterNo no, float reach) {
  const Vector3 &ball = state.BodyOf(BALL_NO)->position, &place = state.BodyOf(no)->position;
  const float x = place.x - ball.x, z = place.z - ball.z;
  return FindFirst(state, Turns::NotPlayingTeam(state.turn), [&](CharacterNo defender, const CharacterState& character) {
           const Vector3& position = state.BodyOf(defender)->position;
           const float dx = position.x - ball.x, dz = position.z - ball.z;
           const float distance = std::sqrt(dx * dx + dz * dz);
           // Of the angle between both, the tangent is |cross| / dot, and that of half the shadow radius / distance.
           return distance < reach + character.radius &&
                  std::fabs(x * dz - z * dx) * distance <= character.radius * (x * dx + z * dz);
         }) != NO_OBJECT;
}

bool Rules::IsShootRange(const MatchState& state, CharacterNo no) {
  // The test for `NO_OBJECT` has to come first, as the later ones look the character up.
  return no != NO_OBJECT && Reaches::IsInRangeOfSpecialMove(state, no, SpecialMoveType::Shoot, BALL_NO) &&
         CanUseSpecialMove(state, no, SpecialMoveType::Shoot) &&
         !IsShadowed(state, no, Reaches::GetSpecialMoveRange(state.character(no), SpecialMoveType::Shoot));
}

CharacterNo Rules::SearchUsableShoot(const MatchState& state, bool ballChecked) {
  if (ballChecked && !state.ball.specialMoveUsables[SpecialMoveType::Shoot]) return NO_OBJECT;
  return IsShootRange(state, state.turn.played) ? state.turn.played : CharacterNo{NO_OBJECT};
}

CharacterNo Rules::SearchUsableDribbleOrBlock(const MatchState& state, SpecialMoveType& usableType, CharacterNo shooter) {
  usableType = SpecialMoveType::None;
  const TurnState& turn = state.turn;
  if (turn.played == NO_OBJECT || turn.dribbled != NO_OBJECT) return NO_OBJECT;
  if (turn.activeTeam != GameTeam::None && state.side(turn.activeTeam).passModeEnabled) return NO_OBJECT;
  const CharacterState& played = state.character(turn.played);
  if (IsKeeper(played) || played.dribbling) return NO_OBJECT;
  const bool near = Reaches::IsInRangeOfUsableSpecialMoveDribbleOrBlock(state, turn.played);
  // Without a shooter the flicked character itself must be in range; with one, the search goes on
  // regardless.
  if (shooter == NO_OBJECT && !near) return NO_OBJECT;
  return FindFirst(state, Turns::Opponent(played.team), [&](CharacterNo no, const CharacterState& character) {
    if (IsKeeper(character) || IsActiveActionDisabled(character)) return false;
    const auto answers = [&](SpecialMoveType type) {
      return Reaches::IsInRangeOfSpecialMove(state, no, type, BALL_NO) && CanUseSpecialMove(state, no, type);
    };
    if (answers(SpecialMoveType::Dribble)) usableType = SpecialMoveType::Dribble;
    // Block replaces dribble only with a strictly larger range: 5 against 3 gives Block, 5 against
    // 5 stays Dribble.
    if (shooter == NO_OBJECT && answers(SpecialMoveType::Block) &&
        (usableType == SpecialMoveType::None || Reaches::GetSpecialMoveRange(character, SpecialMoveType::Dribble) <
                                                    Reaches::GetSpecialMoveRange(character, SpecialMoveType::Block))) {
      usableType = SpecialMoveType::Block;
    }
    // A candidate without an answer leaves the type at None for the next one, and the search ends
    // at the first that sets it. So the type belongs to the returned character.
    return usableType != SpecialMoveType::None;
  });
}

CharacterNo Rules::SearchUsableDribbleBlock(const MatchState& state, bool dribbleChecked) {
  const CharacterNo played = state.turn.played;
  if (played == NO_OBJECT || (dribbleChecked && !state.character(played).dribbling)) return NO_OBJECT;
  // Range is measured to the running character here, not to the ball, and keepers are not left
  // out.
  return FindFirst(state, Turns::Opponent(state.character(played).team), [&](CharacterNo no, const CharacterState& character) {
    return !IsActiveActionDisabled(character) && Reaches::IsInRangeOfSpecialMove(state, no, SpecialMoveType::Block, played) &&
           CanUseSpecialMove(state, no, SpecialMoveType::Block);
  });
}

bool Rules::IsBestBlock(MatchState& state, const MoveParty& block, const MoveParty& shoot) {
  // Without both moves and both powers there is nothing to compare, and the block does not count
  // as best.
  if (block.move == nullptr || shoot.move == nullptr || block.power == nullptr || shoot.power == nullptr) return false;
  const GameTeam defenders = Turns::NotPlayingTeam(state.turn);
  const int32_t power = block.power->CalcTotalPower(*state.defines);
  const Vector3& ball = state.BodyOf(BALL_NO)->position;
  const Vector3 goal = Areas::CalcPositionOfGoal(state, defenders);
  const Vector3 way = Vector3(goal.x - ball.x, 0, goal.z - ball.z).Normalized();
  return FindFirst(state, defenders, [&](CharacterNo no, const CharacterState& character) {
           const Vector3& position = state.BodyOf(no)->position;
           // `way` has length 1, so the cross product is the distance from the line between ball
           // and goal: with the goal straight along +z, a defender 3 to the side gets 3.
           const float fromWay = std::fabs((position.x - ball.x) * way.z - (position.z - ball.z) * way.x);
           if (no == block.character || fromWay > Reaches::GetSpecialMoveRange(character, SpecialMoveType::Block) ||
               !CanUseSpecialMove(state, no, SpecialMoveType::Block)) {
             return false;
           }
           for (int32_t i = 0; i < character.moveNum; ++i) {
             const UsableMove& move = character.moves[static_cast<size_t>(i)];
             if (!IsMoveUsable(state, no, move, SpecialMoveType::Block, character.param.TP())) continue;
             MovePower other;
             Powers::CalcPower(state, {&move, no, &other}, shoot, PowerSituation::None, {.randomSkillEnabled = true});
             // One stronger move of one defender is enough to lose; equal power leaves the block
             // the best.
             if (other.CalcTotalPower(*state.defines) > power) return true;
           }
           return false;
         }) == NO_OBJECT;
}

bool Rules::IsPassSucceeded(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  return no != state.turn.played && !IsActiveActionDisabled(character) && !IsKeeper(character) &&
         Reaches::CanPassCatch(state, no);
}

bool Rules::IsBallSlowEnoughToCatch(const MatchState& state) {
  const RigidBody* ball = state.BodyOf(BALL_NO);
  return ball != nullptr && ball->velocity.Length() <= state.defines->ToHundredth(ParamType::PassCatchableSpeed);
}

CharacterNo Rules::SearchSucceededInNearPass(const MatchState& state, bool ignoreKept) {
  // These tests concern the ball alone, so a ball that nobody may or can take yet ends the search
  // before any character is looked at.
  if (!IsPassAllowed(state) || IsBallJumping(state) || !IsBallSlowEnoughToCatch(state)) return NO_OBJECT;
  return FindFirst(state, Turns::PlayingTeam(state.turn), [&](CharacterNo no, const CharacterState&) {
    return !(ignoreKept && IsBallKept(state, no)) && IsPassSucceeded(state, no);
  });
}

CharacterNo Rules::SearchPassReceivedCharacter(const MatchState& state, CharacterNo passed) {
  return Turns::FindFirst(state, state.character(passed).team, [&](CharacterNo no) {
    // The list of possible receivers is the passer's own. Unlike IsPassSucceeded, this test asks
    // neither whether the receiver is a keeper nor whether it has played.
    return no != passed && state.character(passed).passCharacters.Has(no) && Reaches::CanPassCatch(state, no);
  });
}

CharacterNo Rules::SearchPassCut(const MatchState& state) {
  return FindFirst(state, Turns::NotPlayingTeam(state.turn), [&](CharacterNo no, const CharacterState& character) {
    return !IsKeeper(character) && Reaches::CanPassCatch(state, no);
  });
}

bool Rules::IsBallKeptByUsableSpecialMoveDribble(const MatchState& state, CharacterNo no) {
  if (state.rules.IsProhibition(Define::Prohibition::Dribble)) return false;
  const GameTeam active = state.turn.activeTeam;
  const CharacterNo keeping = active == GameTeam::None ? CharacterNo{NO_OBJECT} : state.side(active).ballKeptCharacter;
  // Once the active side has a keeping character, no other may run with the ball; without an
  // active side this bars nobody.
  if (keeping != NO_OBJECT && keeping != no) return false;
  // IsBallKept is false while passes are prohibited, so then the range alone decides.
  return IsBallKept(state, no) || Encounters::IsSpecialMoveDribbleUsableRange(state, no);
}

}  // namespace Orvane
