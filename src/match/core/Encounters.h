#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Who meets a special shot, a dribbler or a pass, and who holds the ball. As in `BallSearches.h` the first by place is the
/// answer where nothing else is said, and `NO_OBJECT` means nobody.
namespace Encounters {

// A special shot in flight

/// Enters into the turn who can still act on it, closest to the ball first.
void SearchCharacterNearestBallCanUseSpecialMove(MatchState& state);
/// Behind a keeper that has played already, those who can shoot on come first. `keeperMoved`: the keeper has tried a special move.
void AddShootChainActableCharacter(MatchState& state, bool keeperMoved);
/// Who blocks the ball, or a dribbler: the kind of the move that is played tells.
CharacterNo SearchCharacterUsableShootBlock(const MatchState& state, Define::SpecialMoveType playedType);
/// Anybody who can block it now, whether or not others are closer.
CharacterNo SearchShootBlocker(const MatchState& state, Define::SpecialMoveType playedType);
/// The keeper, once the ball has come to a penalty area.
CharacterNo SearchCharacterUsableBallCatch(const MatchState& state);
CharacterNo SearchCharacterUsableShootChain(const MatchState& state);
/// The next one whom the shot knocks over.
CharacterNo GetFeildPlayerBlowOffByBall(const MatchState& state, float range);

// A dribble

/// Can block a dribble right where it begins.
CharacterNo SearchCharacterUsableDribbleOrBlockByDribbleShot(const MatchState& state);
/// Is run into by the one who dribbles.
CharacterNo SearchHitCharacterByDribbleShot(const MatchState& state);
CharacterNo GetFeildPlayerBlowOffByCharacter(const MatchState& state, float range, CharacterNo no);
/// The ball lies where its dribble begins.
bool IsSpecialMoveDribbleUsableRange(const MatchState& state, CharacterNo no);
/// The closest one who can block the dribbler at the ball.
CharacterNo SearchCharacterRivalryBlockInBallRange(const MatchState& state, CharacterNo dribbled);
CharacterNo SearchCharacterRivalryBlock(const MatchState& state, CharacterNo dribbled);
CharacterNo SearchCharacterRivalryDribbleInBallRange(const MatchState& state, CharacterNo blocked);
/// An opponent of the side stands within the character's reach of the ball.
bool CanBlock(const MatchState& state, GameTeam team, CharacterNo no);

// A pass

/// Draws once for each defender that the ball reaches. Who misses it has played.
CharacterNo SearchCharacterUsablePassCut(MatchState& state);
/// `ignoreKept`: without those who have the ball already.
CharacterNo SearchCharacterSucceeded(const MatchState& state, bool ignoreKept);

CharacterNo GetCharacteClosestToBall(const MatchState& state, GameTeam team);
/// Another one than the target.
CharacterNo GetCharacteClosestToCharacter(const MatchState& state, CharacterNo target, GameTeam team);

// Possession

/// Who holds the ball as a turn begins. Both sides may; a free ball is nobody's.
void UpdateFreeBallStatus(MatchState& state);
void ClearBallKeptTeam(MatchState& state);
void SetBallKeptTeamToggle(MatchState& state, GameTeam team, bool kept);
/// Whoever cannot act has played.
void UpdateEndPlay(MatchState& state, GameTeam team);
/// `keeperExcluded`: it may not open the play.
bool IsUnableActionTeam(const MatchState& state, GameTeam team, bool keeperExcluded);
/// A keeper that was not outplayed stands ready where the ball is: it cannot go in.
bool IsGoalGuarded(const MatchState& state);

}  // namespace Encounters

}  // namespace Orvane
