#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

struct MoveParty;

/// Who comes into play while ball and characters move. Every search looks through a side in the order of its places, and the
/// first who fits is the answer; `NO_OBJECT` for nobody.
namespace Rules {

CharacterNo GetGoalKeeper(const MatchState& state, GameTeam team);
/// Has played already, or lies on the ground.
inline bool IsActiveActionDisabled(const CharacterState& character) { return character.playEnded || character.blowOff; }

/// A character or the ball still moves.
bool IsVelocityUpdating(const MatchState& state);
/// In its first arc, before it bounces.
bool IsBallJumping(const MatchState& state);

// Special moves

/// A defender nearer than `reach` stands between the ball and the character.
bool IsShadowed(const MatchState& state, CharacterNo no, float reach);
/// Near enough to shoot with a special move, with a free line and a move to do it.
bool IsShootRange(const MatchState& state, CharacterNo no);
/// Whoever was flicked, if it can shoot now. `ballChecked`: only while the ball takes such shots.
CharacterNo SearchUsableShoot(const MatchState& state, bool ballChecked);
/// An opponent that answers it with the kind of move whose range is larger. `shooter` is who can shoot now: then only dribbles
/// answer.
CharacterNo SearchUsableDribbleOrBlock(const MatchState& state, Define::SpecialMoveType& usableType, CharacterNo shooter);
/// An opponent that blocks it while it runs with the ball. `dribbleChecked`: only while it does.
CharacterNo SearchUsableDribbleBlock(const MatchState& state, bool dribbleChecked);
/// No other defender on the way to the goal has a stronger block.
bool IsBestBlock(MatchState& state, const MoveParty& block, const MoveParty& shoot);

// Passes

inline bool IsPassAllowed(const MatchState& state) { return state.ball.passed && !state.ball.hitPenguin; }
/// Could receive the ball where it is now.
bool IsPassSucceeded(const MatchState& state, CharacterNo no);
/// A faster one only goes to whom it strikes.
bool IsBallSlowEnoughToCatch(const MatchState& state);
/// The first of the playing side who gets a ball that rolls slowly.
CharacterNo SearchSucceededInNearPass(const MatchState& state, bool ignoreKept);
/// A team-mate to whom the character could pass, and who would catch the ball.
CharacterNo SearchPassReceivedCharacter(const MatchState& state, CharacterNo passed);
/// A defender in the way of a pass.
CharacterNo SearchPassCut(const MatchState& state);

/// May pass the ball.
inline bool IsBallKept(const MatchState& state, CharacterNo no) {
  return state.character(no).ballKept && !state.rules.IsProhibition(Define::Prohibition::Pass);
}
/// May run with the ball.
bool IsBallKeptByUsableSpecialMoveDribble(const MatchState& state, CharacterNo no);

}  // namespace Rules

}  // namespace Orvane
