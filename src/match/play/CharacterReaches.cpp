// How far a character reaches, and where it runs on to: the rules stand in `core`.
#include "framework/WorkArea.h"
#include "framework/Mathf.h"
#include "masterdata/Data.h"
#include "match/core/AfterMoves.h"
#include "match/core/BallSearches.h"
#include "match/core/Encounters.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

using engine::Vector3;

// The same call as in EnterPitch. TakeStatus leaves it out, so totals that change during a match
// alter the reach only once this has run.
void Character::UpdateParams() {
  Reaches::Update(state(), f_characterEntity->status().totalParam(), *Data::GetRangeInfo(), *Match().defines);
}

float Character::GetSpecialMoveRange(SpecialMoveType type) const { return Reaches::GetSpecialMoveRange(state(), type); }
float Character::GetMoveDistanceCorrectionParam() const { return Reaches::GetMoveDistanceCorrection(state()); }
float Character::GetArrowPullRange() const { return Reaches::GetArrowPullRange(state()); }
// This and the GPZero range are given the match as well, so unlike the getters above they can
// depend on more than the character's own state.
float Character::GetArrowPullRangeMin() const { return Reaches::GetArrowPullRangeMin(Match(), state()); }
float Character::GetArrowPullRangeGPZero() const { return Reaches::GetArrowPullRangeGPZero(Match(), state()); }

// The ball and others. Nobody, and no ball, is out of reach.

bool Character::IsInRangeOfSpecialMove(SpecialMoveType type, const Ball* ball) const {
  // The pointer becomes a number before the rules see it, null included, so the answer for no ball
  // is given by the rules and not here.
  return Reaches::IsInRangeOfSpecialMove(Match(), no(), type, ToNo(ball));
}
bool Character::IsInRangeOfSpecialMove(SpecialMoveType type, const Character* character) const {
  return Reaches::IsInRangeOfSpecialMove(Match(), no(), type, ToNo(character));
}
bool Character::IsInRangeOfSpecialMove(SpecialMoveType type, const Vector3& position, float radius) const {
  // Measures from the body to a free circle, for places where neither a ball nor a character with
  // a number stands.
  return Mathf::IsInRangeByCircle(GetBodyPosition(), GetSpecialMoveRange(type), position, radius);
}
bool Character::IsInRangeOfUsableSpecialMoveDribbleOrBlock(const Ball* ball) const {
  // The rule is told only who asks, not which ball, so the argument counts for nothing beyond
  // being null or not. The same holds for the four ball tests that follow, and without the check
  // they would answer for the match's ball even when the caller has none.
  return ball != nullptr && Reaches::IsInRangeOfUsableSpecialMoveDribbleOrBlock(Match(), no());
}
bool Character::IsInRangeOfBallSlowDown(const Ball* ball) const {
  return ball != nullptr && Reaches::IsInRangeOfBallSlowDown(Match(), no());
}
bool Character::IsInRangeOfBallKeep(const Ball* ball) const {
  return ball != nullptr && Reaches::IsInRangeOfBallKeep(Match(), no());
}
bool Character::IsInRangeOfFreeBall(const Ball* ball) const {
  return ball != nullptr && Reaches::IsInRangeOfFreeBall(Match(), no());
}
bool Character::IsInRangeOfBallHad(const Ball* ball) const {
  return ball != nullptr && Reaches::IsInRangeOfBallHad(Match(), no());
}
bool Character::IsInRangeOfPassCatch(const Ball* ball) const { return Reaches::IsInRangeOfPassCatch(Match(), no(), ToNo(ball)); }
// The ball has no name because it is not used: the answer depends on the match and this character
// alone.
bool Character::CanPassCatch(const Ball&) const { return Reaches::CanPassCatch(Match(), no()); }
bool Character::IsInRangeOfPass(const Character* character) const {
  // The receiver's number is read directly instead of through ToNo, so the null check has to stand
  // in front.
  return character != nullptr && Reaches::IsInRangeOfPass(Match(), no(), character->no());
}
// The range comes from the caller here, not from the character's state as with special moves.
bool Character::IsInRangeOfBlowOff(float range, const Ball* ball) const {
  return Reaches::IsInRangeOfBlowOff(Match(), no(), range, ToNo(ball));
}
bool Character::IsInRangeOfBlowOff(float range, const Character* character) const {
  return Reaches::IsInRangeOfBlowOff(Match(), no(), range, ToNo(character));
}
bool Character::IsHitCharacter(const Character& character) const {
  // A hit is the pass catch test with another character's number, so a change to that rule also
  // changes who counts as hit. IsHitBall borrows it in the same way.
  return Reaches::IsInRangeOfPassCatch(Match(), no(), character.no());
}
bool Character::IsHitBall(const Ball& ball) const { return Reaches::IsInRangeOfPassCatch(Match(), no(), ball.no()); }
float Character::GetDistanceToBall(const Ball& ball) const { return Reaches::GetDistance(Match(), no(), ball.no()); }
float Character::GetDistanceToCharacter(const Character* character) const {
  return Reaches::GetDistance(Match(), no(), ToNo(character));
}

// Places

bool Character::IsInRangeOfPassSucceeded(const Vector3& fieldPosition) const {
  return Reaches::IsInRangeOfPassSucceeded(Match(), no(), fieldPosition);
}
// Reduces the receiver to the place of its body, so a pass to a character and one to that bare
// spot are judged alike.
bool Character::IsInRangeOfPassSucceeded(const Character& receiver) const {
  return IsInRangeOfPassSucceeded(receiver.GetBodyPosition());
}
bool Character::IsInRangeOfPassAllowance(const Vector3& fieldPosition) const {
  return Reaches::IsInRangeOfPassAllowance(Match(), no(), fieldPosition);
}
bool Character::IsInRangeOfBallThrow(const engine::Vector2& touchPoint) const {
  // The touch is first brought onto the ground, after which both forms share one test. It needs a
  // field in the running match.
  return IsInRangeOfBallThrowByWorldPosition(Playing().field->TouchPointToGroundTouchPosition(touchPoint));
}
bool Character::IsInRangeOfBallThrowByWorldPosition(const Vector3& worldPosition) const {
  return Reaches::IsInRangeOfBallThrow(Match(), no(), worldPosition);
}

// Passes

void Character::SetDistancePass(float distance) { state().distancePass = Ground::ToThousandths(distance); }
// Like the other pass distances, this is kept in thousandths: 2.5 is stored as 2500, and whoever
// reads the state has to count in the same unit.
void Character::SetDistancePassSuccess(float distance) { state().distancePassSuccess = Ground::ToThousandths(distance); }
void Character::SetDistancePassAllowance(float distance) { state().distancePassAllowance = Ground::ToThousandths(distance); }
void Character::SetDistanceAfterPass(float distance) { state().distanceAfterPass = Ground::ToThousandths(distance); }

bool Character::IsBallKept() const { return Rules::IsBallKept(Match(), no()); }
bool Character::IsSpecialMoveDribbleUsableRange() const { return Encounters::IsSpecialMoveDribbleUsableRange(Match(), no()); }
bool Character::IsBallKeptByUsableSpecialMoveDribble() const {
  return Rules::IsBallKeptByUsableSpecialMoveDribble(Match(), no());
}

void Character::AddPassCharacter(const Character& character) { state().passCharacters.Add(character.no()); }
// Looks only at the numbers that AddPassCharacter has gathered and measures nothing itself, so it
// is false for a receiver nobody has added, however near.
bool Character::CanPass(const Character& receiver) const { return state().passCharacters.Has(receiver.no()); }

Vector3 Character::CalcVelocityAfterPass(const Vector3& force) const {
  // Whoever does not move after a pass gets a zero vector, and the rules are not asked at all.
  return f_characterEntity->status().movedAfterPass ? AfterMoves::CalcVelocityAfterPass(Match(), no(), force) : Vector3();
}
Vector3 Character::CalcVelocityAfterPassFromAngle(const Vector3& force, float angle) const {
  // The rule gets no character number, so apart from the flag two characters with equal force and
  // angle get the same velocity.
  return f_characterEntity->status().movedAfterPass ? AfterMoves::CalcVelocityAfterPassFromAngle(Match(), force, angle)
                                                    : Vector3();
}

// Special moves by kind

bool Character::IsSpecialMoveUsable(SpecialMoveType type) const { return Rules::IsSpecialMoveUsable(Match(), no(), type); }
int32_t Character::GetNumUsableSpecialMove(SpecialMoveType type) const {
  return Rules::GetNumUsableSpecialMove(Match(), no(), type);
}

}  // namespace Orvane
