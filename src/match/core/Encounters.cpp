/*
 * Finds who may step in while a special shot, a dribble or a pass is under way, and settles who
 * holds the ball. The sides come from the turn, and their members are walked by place, up to the
 * first that passes a test or right through to compare or change them. For a shot the candidates
 * are written in order to `turn.actables`, and the later searches for a block, a catch or a shot
 * chain look at its head, so it has to be filled before them. The pass cut is more than a search:
 * it draws random numbers and ends the play of those who miss.
 */
#include "match/core/Encounters.h"

#include "framework/Mathf.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

#include <algorithm>

namespace Orvane {

using Define::FieldPosition;
using Define::ParamType;
using Define::SpecialMoveType;
using engine::Vector3;

namespace {

bool CanAct(const MatchState& state, CharacterNo no) { return !Rules::IsActiveActionDisabled(state.character(no)); }
// Range and permission have to hold together. `CanAct` is a separate test, which callers add where
// they want it.
bool CanReach(const MatchState& state, CharacterNo no, SpecialMoveType type, ObjectNo other) {
  return Reaches::IsInRangeOfSpecialMove(state, no, type, other) && Rules::CanUseSpecialMove(state, no, type);
}

// The turn decides who attacks, not who holds the ball, so the same search looks at the other side
// once the turn has passed over.
GameTeam Attackers(const MatchState& state) { return Turns::PlayingTeam(state.turn); }
GameTeam Defenders(const MatchState& state) { return Turns::NotPlayingTeam(state.turn); }

const Vector3& BallPosition(const MatchState& state) { return state.object(BALL_NO).position; }
bool IsBallInPenaltyArea(const MatchState& state) {
  return Areas::IsInPenaltyAreaByCircle(state.pitch, BallPosition(state), state.ball.radius, FieldPenaltyArea::All);
}

/// How far the character stands from the straight way of the ball to the goal that is attacked.
float CalcDistanceToShotLine(const MatchState& state, CharacterNo no) {
  // Heights are dropped on both sides of the measure. The way is a segment, not an endless line:
  // with the ball at x 0, z 0 and the goal at 0, 40, a character at 3, 10 is 3 away, but one
  // behind the ball at 3, -4 is measured to the ball itself and is 5 away.
  const Vector3 &ball = BallPosition(state), &position = state.object(no).position;
  const Vector3& goal = state.pitch.goalPositions[static_cast<size_t>(+Areas::GetGoal(state.turn, Defenders(state)))];
  const Vector3 point{position.x, 0, position.z};
  return Ground::Distance(point, Mathf::GetNearestPointOnSegment({ball.x, 0, ball.z}, {goal.x, 0, goal.z}, point));
}

// Slots from `actableNum` on may hold leftovers of an earlier search, as emptying the list just
// sets the count to 0. The count is therefore asked before slot 0 is read.
bool IsFirstActable(const MatchState& state, CharacterNo no) { return state.turn.actableNum > 0 && state.turn.actables[0] == no; }

bool CanBlockShot(const MatchState& state, CharacterNo no, SpecialMoveType playedType) {
  // The kind of move picks what has to be in block range: the dribbler for a dribble, the ball for
  // a shot. Other kinds leave nobody to block, and so does a dribble while `dribbled` is
  // `NO_OBJECT`.
  const ObjectNo target = playedType == SpecialMoveType::Dribble ? state.turn.dribbled
                          : playedType == SpecialMoveType::Shoot ? BALL_NO
                                                                 : NO_OBJECT;
  return target != NO_OBJECT && CanReach(state, no, SpecialMoveType::Block, target);
}

/// Stands within such a circle around the ball.
bool IsAroundBall(const MatchState& state, CharacterNo no, float reach) {
  return Mathf::IsInRangeByCircle(BallPosition(state), reach, state.object(no).position, state.character(no).radius);
}

/// The first of the closest.
template <class Distance, class Test>
CharacterNo FindClosest(const MatchState& state, GameTeam team, Distance distance, Test test) {
  // `NO_OBJECT` stands for "none yet" and is checked before the distances, so `distance` is not
  // asked about nobody. The comparison is strict, which leaves the earlier place in front on a
  // tie. If nobody passes the test, `NO_OBJECT` is returned.
  CharacterNo closest = NO_OBJECT;
  Turns::FindFirst(state, team, [&](CharacterNo no) {
    if (test(no) && (closest == NO_OBJECT || distance(no) < distance(closest))) closest = no;
    // False keeps the walk going, since a later member may be closer.
    return false;
  });
  return closest;
}

}  // namespace

// A special shot in flight

void Encounters::SearchCharacterNearestBallCanUseSpecialMove(MatchState& state) {
  TurnState& turn = state.turn;
  // The list is built anew, so additions of `AddShootChainActableCharacter` have to come after
  // this call or they are lost.
  turn.actableNum = 0;
  const auto add = [&](GameTeam team, auto reachOf) {
    Turns::FindFirst(state, team, [&](CharacterNo no) {
      const SpecialMoveType type = reachOf(no);
      // A keeper needs no usable special move to be entered; the others do. The distance is taken
      // to the whole way of the shot, so somebody far from the ball but close to its path is
      // entered too.
      if (CanAct(state, no) && (type == SpecialMoveType::Keeper || Rules::CanUseSpecialMove(state, no, type)) &&
          CalcDistanceToShotLine(state, no) <= Reaches::GetSpecialMoveRange(state.character(no), type)) {
        turn.actables[static_cast<size_t>(turn.actableNum++)] = no;
      }
      return false;
    });
  };
  const CharacterNo keeper = Rules::GetGoalKeeper(state, Defenders(state));
  // Attackers are entered here if there is no keeper or the keeper can still act. With a keeper
  // that cannot act they are left to `AddShootChainActableCharacter`, which puts them at the front
  // instead of sorting them by distance.
  if (keeper == NO_OBJECT || CanAct(state, keeper)) add(Attackers(state), [](CharacterNo) { return SpecialMoveType::Shoot; });
  add(Defenders(state),
      [&](CharacterNo no) { return IsKeeper(state.character(no)) ? SpecialMoveType::Keeper : SpecialMoveType::Block; });

  // Whoever is less than a hundredth closer does not pass another one: no sort of the standard library takes such an order.
  const auto isCloser = [&](CharacterNo a, CharacterNo b) {
    const auto distance = [&](CharacterNo no) { return Ground::Distance(BallPosition(state), state.object(no).position); };
    // Distances of 5.02 and 5.00 differ by 2 hundredths, so the second is closer; 5.005 and 5.00
    // differ by half a hundredth and count as equal. Equality does not carry over: 5.000 ties with
    // 5.006 and 5.006 with 5.012, yet 5.000 is closer than 5.012.
    return (distance(b) - distance(a)) * 100 >= 1;
  };
  for (int32_t i = 1; i < turn.actableNum; ++i) {
    // An entry moves forward until its neighbour is not clearly farther away. Ties stay in the
    // order of entry, which puts attackers before defenders. As just neighbours are compared,
    // 5.012, 5.006, 5.000 stays as it is.
    for (size_t k = static_cast<size_t>(i); k > 0 && isCloser(turn.actables[k], turn.actables[k - 1]); --k)
      std::swap(turn.actables[k], turn.actables[k - 1]);
  }
}

void Encounters::AddShootChainActableCharacter(MatchState& state, bool keeperMoved) {
  const CharacterNo keeper = Rules::GetGoalKeeper(state, Defenders(state));
  // Goes on just for a keeper that exists, cannot act, was not knocked over and has not tried a
  // special move. In the other cases the list stays as it was sorted.
  if (keeper == NO_OBJECT || CanAct(state, keeper) || state.character(keeper).blowOff || keeperMoved) return;
  TurnState& turn = state.turn;
  Turns::FindFirst(state, Attackers(state), [&](CharacterNo no) {
    // The end is worked out again for each member, because the step below makes the list longer.
    const auto end = turn.actables.begin() + turn.actableNum;
    // Whoever is listed already keeps the old slot, so nobody is entered twice.
    if (std::find(turn.actables.begin(), end, no) == end && CanAct(state, no) && Rules::CanUseSpecialMove(state, no, SpecialMoveType::Shoot) &&
        CalcDistanceToShotLine(state, no) <= Reaches::GetSpecialMoveRange(state.character(no), SpecialMoveType::Shoot)) {
      // The list moves back by one slot to free the first, so the array needs room for one more
      // entry. Of several that are added the last by place ends up first: adding 7 and then 9 to a
      // list of 3 gives 9, 7, 3.
      std::move_backward(turn.actables.begin(), end, end + 1);
      turn.actables[0] = no;
      ++turn.actableNum;
    }
    return false;
  });
}

CharacterNo Encounters::SearchCharacterUsableShootBlock(const MatchState& state, SpecialMoveType playedType) {
  // Without a shooter there is no shot to block, and `positionShoot` is not looked at.
  if (state.turn.shooted == NO_OBJECT) return NO_OBJECT;
  // Whoever has the spot of the shot itself in block range goes first, wherever the ball is by now
  // and whatever the order in `actables`. A character without a body is passed over.
  const CharacterNo atShotPosition = Turns::FindFirst(state, Defenders(state), [&](CharacterNo no) {
    const RigidBody* body = state.BodyOf(no);
    return body != nullptr && Rules::CanUseSpecialMove(state, no, SpecialMoveType::Block) &&
           Mathf::IsInRangeByCircle(body->position, Reaches::GetSpecialMoveRange(state.character(no), SpecialMoveType::Block),
                                    state.ball.positionShoot, state.ball.radius);
  });
  if (atShotPosition != NO_OBJECT) return atShotPosition;
  // Otherwise just the head of `actables` may block, and the ball or the dribbler has to be in
  // range at this moment.
  return Turns::FindFirst(state, Defenders(state),
                          [&](CharacterNo no) { return IsFirstActable(state, no) && CanBlockShot(state, no, playedType); });
}

CharacterNo Encounters::SearchShootBlocker(const MatchState& state, SpecialMoveType playedType) {
  return Turns::FindFirst(state, Defenders(state), [&](CharacterNo no) { return CanBlockShot(state, no, playedType); });
}

CharacterNo Encounters::SearchCharacterUsableBallCatch(const MatchState& state) {
  const CharacterNo keeper = Rules::GetGoalKeeper(state, Defenders(state));
  // The keeper has to be at the head of the list: while somebody closer to the ball stands before
  // it, there is no catch yet. Any of the penalty areas will do, and the radius of the ball counts
  // towards being inside.
  return keeper != NO_OBJECT && IsFirstActable(state, keeper) && CanAct(state, keeper) && IsBallInPenaltyArea(state) &&
                 Reaches::IsInRangeOfSpecialMove(state, keeper, SpecialMoveType::Keeper, BALL_NO)
             ? keeper
             : CharacterNo{NO_OBJECT};
}

CharacterNo Encounters::SearchCharacterUsableShootChain(const MatchState& state) {
  return Turns::FindFirst(state, Attackers(state), [&](CharacterNo no) {
    // The shooter cannot chain onto the shot it has just made, even from the head of the list.
    return IsFirstActable(state, no) && no != state.turn.shooted && CanReach(state, no, SpecialMoveType::Shoot, BALL_NO);
  });
}

CharacterNo Encounters::GetFeildPlayerBlowOffByBall(const MatchState& state, float range) {
  const auto isHit = [&](CharacterNo no) {
    // Those already knocked over are skipped, so a repeated call moves on to the next one once
    // `blowOff` is set.
    return !state.character(no).blowOff && Reaches::IsInRangeOfBlowOff(state, no, range, BALL_NO);
  };
  // Field players go before the keeper whatever their place. The keeper is considered when none of
  // them is hit, and then just while the ball is in a penalty area.
  const CharacterNo found =
      Turns::FindFirst(state, Defenders(state), [&](CharacterNo no) { return !IsKeeper(state.character(no)) && isHit(no); });
  if (found != NO_OBJECT) return found;
  const CharacterNo keeper = Rules::GetGoalKeeper(state, Defenders(state));
  return keeper != NO_OBJECT && isHit(keeper) && IsBallInPenaltyArea(state) ? keeper : CharacterNo{NO_OBJECT};
}

// A dribble

CharacterNo Encounters::SearchCharacterUsableDribbleOrBlockByDribbleShot(const MatchState& state) {
  const CharacterNo played = state.turn.played;
  // A keeper's dribble and a dribble in pass mode cannot be met this way. `played` is checked
  // first because it is used as an index afterwards.
  if (played == NO_OBJECT || state.side(state.turn.activeTeam).passModeEnabled || IsKeeper(state.character(played)) ||
      !state.character(played).dribbling) {
    return NO_OBJECT;
  }
  return Turns::FindFirst(state, Turns::Opponent(state.character(played).team), [&](CharacterNo no) {
    // The range is measured to where the ball lay when the turn started, so the answer does not
    // follow the ball as it moves.
    return !IsKeeper(state.character(no)) && CanAct(state, no) && Rules::CanUseSpecialMove(state, no, SpecialMoveType::Block) &&
           Mathf::IsInRangeByCircle(state.BodyOf(no)->position,
                                    Reaches::GetSpecialMoveRange(state.character(no), SpecialMoveType::Block),
                                    state.ball.positionTurnStart, state.ball.radius);
  });
}

CharacterNo Encounters::SearchHitCharacterByDribbleShot(const MatchState& state) {
  const CharacterNo played = state.turn.played;
  // The dribbler needs a usable dribble move; without one, running into an opponent yields nobody
  // here.
  if (played == NO_OBJECT || !state.character(played).dribbling || !Rules::CanUseSpecialMove(state, played, SpecialMoveType::Dribble))
    return NO_OBJECT;
  return Turns::FindFirst(state, Turns::Opponent(state.character(played).team), [&](CharacterNo no) {
    return CanAct(state, no) && !IsKeeper(state.character(no)) && Reaches::IsInRangeOfPassCatch(state, no, BALL_NO);
  });
}

CharacterNo Encounters::GetFeildPlayerBlowOffByCharacter(const MatchState& state, float range, CharacterNo no) {
  // Keepers are tested like the other defenders, without the penalty area condition of
  // `GetFeildPlayerBlowOffByBall`.
  return Turns::FindFirst(state, Defenders(state), [&](CharacterNo defender) {
    return !state.character(defender).blowOff && Reaches::IsInRangeOfBlowOff(state, defender, range, no);
  });
}

bool Encounters::IsSpecialMoveDribbleUsableRange(const MatchState& state, CharacterNo no) {
  // The range depends on the move: whoever cannot use the special dribble is measured with the
  // range for keeping the ball.
  return Rules::CanUseSpecialMove(state, no, SpecialMoveType::Dribble)
             ? Reaches::IsInRangeOfSpecialMove(state, no, SpecialMoveType::Dribble, BALL_NO)
             : Reaches::IsInRangeOfBallKeep(state, no);
}

CharacterNo Encounters::SearchCharacterRivalryBlockInBallRange(const MatchState& state, CharacterNo dribbled) {
  const float reach = Reaches::GetSpecialMoveRange(state.character(dribbled), SpecialMoveType::Dribble);
  // Two ranges have to hold. The ball must be within the defender's own block range, and the
  // defender must stand in a circle around the ball that is as wide as the dribble range of
  // `dribbled`.
  return FindClosest(
      state, Defenders(state), [&](CharacterNo no) { return Ground::Distance(BallPosition(state), state.object(no).position); },
      [&](CharacterNo no) { return CanReach(state, no, SpecialMoveType::Block, BALL_NO) && IsAroundBall(state, no, reach); });
}

CharacterNo Encounters::SearchCharacterRivalryBlock(const MatchState& state, CharacterNo dribbled) {
  return FindClosest(
      state, Defenders(state),
      [&](CharacterNo no) { return Ground::Distance(state.object(dribbled).position, state.object(no).position); },
      [&](CharacterNo no) {
        // The defender at place 0 is left out, whatever its role or distance.
        return no != Turns::ToNo(Defenders(state), 0) && CanReach(state, no, SpecialMoveType::Block, dribbled);
      });
}

CharacterNo Encounters::SearchCharacterRivalryDribbleInBallRange(const MatchState& state, CharacterNo blocked) {
  // The circle takes its width from the block range of `blocked`; the candidate's own dribble
  // range is not asked.
  const float reach = Reaches::GetSpecialMoveRange(state.character(blocked), SpecialMoveType::Block);
  return FindClosest(
      state, Defenders(state), [&](CharacterNo no) { return Ground::Distance(BallPosition(state), state.object(no).position); },
      [&](CharacterNo no) { return Rules::CanUseSpecialMove(state, no, SpecialMoveType::Dribble) && IsAroundBall(state, no, reach); });
}

bool Encounters::CanBlock(const MatchState& state, GameTeam team, CharacterNo no) {
  const float reach = Reaches::GetSpecialMoveRange(state.character(no), SpecialMoveType::Dribble);
  return Turns::FindFirst(state, Turns::Opponent(team), [&](CharacterNo other) { return IsAroundBall(state, other, reach); }) !=
         NO_OBJECT;
}

// A pass

CharacterNo Encounters::SearchCharacterUsablePassCut(MatchState& state) {
  const SideState& side = state.side(state.turn.activeTeam);
  // A cut needs a pass in pass mode with a known receiver, after the first play of the turn. A
  // jumping ball passes over the defenders.
  if (state.turn.playCount <= 1 || !side.passModeEnabled || side.passReceivedCharacter == NO_OBJECT ||
      Rules::IsBallJumping(state)) {
    return NO_OBJECT;
  }
  return Turns::FindFirst(state, Defenders(state), [&](CharacterNo no) {
    if (!CanAct(state, no) || IsKeeper(state.character(no)) || !Reaches::CanPassCatch(state, no)) return false;
    // With a rate of 30 a draw of 29 cuts the pass and one of 30 misses. Each draw moves
    // `state.random` on, so the tests above must stay ahead of it: another order would change
    // later results as well. After a success the remaining defenders neither draw nor lose their
    // play.
    if (state.random.NextInt(99, 0) < (*state.defines)[ParamType::PassCutRate]) return true;
    state.character(no).playEnded = true;
    state.character(no).overrideEnabled = false;
    return false;
  });
}

CharacterNo Encounters::SearchCharacterSucceeded(const MatchState& state, bool ignoreKept) {
  if (!Rules::IsPassAllowed(state)) return NO_OBJECT;
  const CharacterNo receiver = state.side(state.turn.activeTeam).passReceivedCharacter;
  // Without a receiver, or with one that dribbles, the search for near passes decides. In the
  // other case the named receiver alone can succeed, and `ignoreKept` has no effect.
  if (receiver == NO_OBJECT || state.character(receiver).dribbling) return Rules::SearchSucceededInNearPass(state, ignoreKept);
  return Rules::IsPassSucceeded(state, receiver) ? receiver : CharacterNo{NO_OBJECT};
}

CharacterNo Encounters::GetCharacteClosestToBall(const MatchState& state, GameTeam team) {
  return FindClosest(
      state, team, [&](CharacterNo no) { return Reaches::GetDistance(state, no, BALL_NO); }, [](CharacterNo) { return true; });
}

CharacterNo Encounters::GetCharacteClosestToCharacter(const MatchState& state, CharacterNo target, GameTeam team) {
  // The target may belong to the searched side, where it would win with its distance to itself if
  // it were not excluded.
  return FindClosest(state, team, [&](CharacterNo no) { return Reaches::GetDistance(state, no, target); },
                     [&](CharacterNo no) { return no != target; });
}

// Possession

void Encounters::ClearBallKeptTeam(MatchState& state) {
  for (SideState& side : state.sides) side.ballKept = false;
  for (CharacterState& character : state.characters) character.ballPossession = false;
}

void Encounters::SetBallKeptTeamToggle(MatchState& state, GameTeam team, bool kept) {
  // One side holds the ball and the other does not: passing false for `kept` gives it to the
  // opponent. For nobody, `ClearBallKeptTeam` is the call.
  state.side(team).ballKept = kept;
  state.side(Turns::Opponent(team)).ballKept = !kept;
}

void Encounters::UpdateFreeBallStatus(MatchState& state) {
  state.turn.freeBall = true;
  // `keepIf` just sets flags and takes none back, so the old ones have to go first. One holder on
  // either side is enough to end the free ball, and several characters may possess it at once.
  ClearBallKeptTeam(state);
  const GameTeam active = Attackers(state);
  const auto keepIf = [&](GameTeam team, auto holds) {
    Turns::FindFirst(state, team, [&](CharacterNo no) {
      if (!holds(no)) return false;
      state.turn.freeBall = false;
      state.side(team).ballKept = state.character(no).ballPossession = true;
      return false;
    });
  };
  keepIf(active, [&](CharacterNo no) {
    // A keeper of the active side holds the ball just while it is the selected character.
    return IsKeeper(state.character(no)) ? no == state.side(active).selectedCharacter && Reaches::IsInRangeOfFreeBall(state, no)
                               : Rules::IsBallKept(state, no);
  });
  keepIf(Turns::Opponent(active), [&](CharacterNo no) {
    // For the other side three ranges are enough, each by itself: free ball, usable block or
    // usable dribble. Its keeper is not treated apart.
    return !Rules::IsUnableActionState(state.character(no)) &&
           (Reaches::IsInRangeOfFreeBall(state, no) || CanReach(state, no, SpecialMoveType::Block, BALL_NO) ||
            CanReach(state, no, SpecialMoveType::Dribble, BALL_NO));
  });
}

void Encounters::UpdateEndPlay(MatchState& state, GameTeam team) {
  for (CharacterState& character : Turns::Characters(state, team)) {
    // The two flags are always set as opposites, so whoever can act again is freed from an ended
    // play too.
    character.playEnded = Rules::IsUnableActionState(character);
    character.overrideEnabled = !character.playEnded;
  }
}

bool Encounters::IsUnableActionTeam(const MatchState& state, GameTeam team, bool keeperExcluded) {
  // Looks for one member who can act and answers true if there is none. With `keeperExcluded`, a
  // side whose keeper alone can act counts as unable.
  return Turns::FindFirst(state, team, [&](CharacterNo no) {
           return !Rules::IsUnableActionState(state.character(no)) && !(keeperExcluded && IsKeeper(state.character(no)));
         }) == NO_OBJECT;
}

bool Encounters::IsGoalGuarded(const MatchState& state) {
  if (state.turn.ballInGoalEnabled) return false;
  const GameTeam team = Defenders(state);
  const CharacterNo keeper = Rules::GetGoalKeeper(state, team);
  // The ball has to be in the defenders' own penalty area, unlike in
  // `SearchCharacterUsableBallCatch`, where any will do.
  return keeper != NO_OBJECT && !Rules::IsUnableActionState(state.character(keeper)) &&
         Areas::IsInPenaltyArea(state.pitch, BallPosition(state),
                                Areas::GetPenaltyArea(state.turn, team)) &&
         Reaches::IsInRangeOfBallSlowDown(state, keeper);
}

}  // namespace Orvane
