#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

struct RangeInfo;

/// How far characters reach. All are circles on the ground around the bodies: heights do not count, and circles that only
/// touch are apart. Who or what is missing is out of reach.
namespace Reaches {

using engine::Vector3;

inline constexpr float ARROW_PULL_RANGE_BASE = 12, BALL_KEEP_RANGE_FP = 6, BALL_KEEP_RANGE_GK = 40;

/// What follows from all that a character has when it enters the pitch. Later losses change nothing in it.
void Update(CharacterState& character, const CharacterParam& totalParam, const RangeInfo& ranges, const DefineParams& defines);

float GetSpecialMoveRange(const CharacterState& character, Define::SpecialMoveType type);
/// What ailments leave of each movement: 1 for all of it.
float GetMoveDistanceCorrection(const CharacterState& character);
float GetArrowPullRange(const CharacterState& character);
float GetArrowPullRangeMin(const MatchState& state, const CharacterState& character);
/// The range of an exhausted one.
float GetArrowPullRangeGPZero(const MatchState& state, const CharacterState& character);

float GetDistance(const MatchState& state, CharacterNo no, const Vector3& position);
/// The largest number for nobody, so that no search for the closest finds it.
float GetDistance(const MatchState& state, CharacterNo no, ObjectNo other);

// The ball or another character
bool IsInRangeOfSpecialMove(const MatchState& state, CharacterNo no, Define::SpecialMoveType type, ObjectNo other);
bool IsInRangeOfPass(const MatchState& state, CharacterNo no, CharacterNo receiver);
bool IsInRangeOfBlowOff(const MatchState& state, CharacterNo no, float range, ObjectNo other);
/// Near enough to catch a pass, or to be met by one.
bool IsInRangeOfPassCatch(const MatchState& state, CharacterNo no, ObjectNo other);
/// A ball that lay there.
bool IsInRangeOfPassCatch(const MatchState& state, CharacterNo no, const Vector3& ballPosition, float ballRadius);
bool IsInRangeOfKizunaSpurt(const MatchState& state, CharacterNo no, CharacterNo other);

// The ball
bool IsInRangeOfUsableSpecialMoveDribbleOrBlock(const MatchState& state, CharacterNo no);
bool IsInRangeOfBallSlowDown(const MatchState& state, CharacterNo no);
bool IsInRangeOfBallKeep(const MatchState& state, CharacterNo no);
bool IsInRangeOfFreeBall(const MatchState& state, CharacterNo no);
bool IsInRangeOfBallHad(const MatchState& state, CharacterNo no);
bool IsInRangeOfDribbleBallCatch(const MatchState& state, CharacterNo no);
/// Whom the ball has touched can catch it wherever it is.
bool CanPassCatch(const MatchState& state, CharacterNo no);

// A place
bool IsInRangeOfBallThrow(const MatchState& state, CharacterNo no, const Vector3& position);
bool IsInRangeOfPass(const MatchState& state, CharacterNo no, const Vector3& position);
/// Up to the very border, unlike all others.
bool IsInRangeOfPassSucceeded(const MatchState& state, CharacterNo no, const Vector3& position);
bool IsInRangeOfPassAllowance(const MatchState& state, CharacterNo no, const Vector3& position);

/// Where a keeper throws the ball from: behind it, within its own penalty area.
Vector3 GetKeeperThrowingPosition(const MatchState& state, CharacterNo no);

// Bonds
/// Enters which partners are near. Answers whether one of them was not before.
bool UpdateKizuna(MatchState& state, CharacterNo no);
/// For a special move after a dribble the dribbler counts as near, wherever it is. Answers whether anybody is.
bool UpdateSpecialMoveKizuna(MatchState& state, CharacterNo no, CharacterNo dribbled);

}  // namespace Reaches

}  // namespace Orvane
