/*
 * Decides whether a character can reach the ball, another character or a spot. Update stores the
 * ranges that depend on parameters and growth steps, so it must run before the arrow pull, ball
 * throw and dribble catch queries and again when those inputs change. Most queries work out a
 * reach and pass it to IsNear, which compares two circles, or to IsCentreNear, which treats the
 * other object as a point. The Kizuna functions use the same tests to rebuild the set of bound
 * partners nearby.
 */
#include "match/core/Reaches.h"

#include "framework/Mathf.h"
#include "masterdata/Growth.h"
#include "match/core/Conditions.h"
#include "match/core/Ground.h"
#include "match/core/PitchAreas.h"

#include <limits>
#include <utility>

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;
using engine::Vector3;

namespace {

// Anything that is neither the ball nor a character counts as a point.
float RadiusOf(const MatchState& state, ObjectNo no) {
  return no == BALL_NO ? state.ball.radius : IsCharacterNo(no) ? state.character(no).radius : 0;
}

// The reach is measured from the centre of the character, and its own radius is not added here.
// Callers that want it, such as IsInRangeOfBallHad, add it themselves. A character without a body
// reaches nothing.
bool IsNear(const MatchState& state, CharacterNo no, float reach, const Vector3& position, float radius) {
  const RigidBody* body = state.BodyOf(no);
  return body != nullptr && Mathf::IsInRangeByCircle(body->position, reach, position, radius);
}

// Adds the size of the other object, so touching its rim can be enough. An object without a body
// is never near.
bool IsNear(const MatchState& state, CharacterNo no, float reach, ObjectNo other) {
  const RigidBody* body = state.BodyOf(other);
  return body != nullptr && IsNear(state, no, reach, body->position, RadiusOf(state, other));
}

/// Its centre.
bool IsCentreNear(const MatchState& state, CharacterNo no, float reach, ObjectNo other) {
  const RigidBody* body = state.BodyOf(other);
  return body != nullptr && IsNear(state, no, reach, body->position, 0);
}

// Steps outside the table use its first or last entry.
int32_t AtStep(const RangeInfo::Percentages& percentages, int32_t step) {
  return percentages[static_cast<size_t>(Mathf::Clamp(step, 0, Define::CHARACTER_STEP_MAX - 1))];
}

}  // namespace

void Reaches::Update(CharacterState& character, const CharacterParam& totalParam, const RangeInfo& ranges,
                     const DefineParams& defines) {
  // The steps come from totalParam, the range values from the character's own param. Condition
  // effects are left out here and applied when the arrow range is asked for.
  character.arrowPullRange = static_cast<float>(AtStep(ranges.arrowPullRangePercentages, totalParam.stepPointKick())) / 100.0f *
                             ARROW_PULL_RANGE_BASE;
  // Two percentages multiplied: a range value of 2000 and a step entry of 50 give 20 * 0.5 = 10.
  character.ballThrowRange = static_cast<float>(character.param.ballThrowRange()) / 100.0f *
                             static_cast<float>(AtStep(ranges.ballThrowRangePercentages, totalParam.stepPointCatch())) / 100.0f;
  // Taken from the current dribble move range, so a later change to that parameter does not show
  // until the next Update.
  character.dribbleBallCatchRange =
      GetSpecialMoveRange(character, SpecialMoveType::Dribble) * defines.ToHundredth(ParamType::DribbleBallCatchRangeRate);
}

float Reaches::GetSpecialMoveRange(const CharacterState& character, SpecialMoveType type) {
  // The range values must lie in a row from SpecialMoveRangeShoot, in the order of
  // SpecialMoveType. They are stored in hundredths: 250 is a reach of 2.5.
  const int32_t value = +CharacterParam::ValueType::SpecialMoveRangeShoot + +type;
  return static_cast<float>(character.param.values[static_cast<size_t>(value)]) / 100.0f;
}

// The correction is a percentage on top: 20 gives 1.2, and -20 gives 0.8.
float Reaches::GetMoveDistanceCorrection(const CharacterState& character) {
  return 1 + static_cast<float>(Conditions::GetCorrection(character, ConditionCorrection::MoveDistance)) / 100.0f;
}

float Reaches::GetArrowPullRange(const CharacterState& character) {
  // Corrected on each call, so a new condition takes effect without another Update. The two limits
  // below are scaled the same way and stay in proportion.
  return character.arrowPullRange * GetMoveDistanceCorrection(character);
}
float Reaches::GetArrowPullRangeMin(const MatchState& state, const CharacterState& character) {
  return state.defines->ToHundredth(ParamType::ArrowShotDistanceMin) * GetMoveDistanceCorrection(character);
}
float Reaches::GetArrowPullRangeGPZero(const MatchState& state, const CharacterState& character) {
  return state.defines->ToHundredth(ParamType::ArrowDistanceMaxGPZero) * GetMoveDistanceCorrection(character);
}

float Reaches::GetDistance(const MatchState& state, CharacterNo no, const Vector3& position) {
  const RigidBody* body = state.BodyOf(no);
  // The largest float stands for unreachable, so comparisons against a normal range fail without a
  // separate check.
  if (body == nullptr) return std::numeric_limits<float>::max();
  return Ground::Distance(body->position, position);
}
float Reaches::GetDistance(const MatchState& state, CharacterNo no, ObjectNo other) {
  const RigidBody* body = state.BodyOf(other);
  return body == nullptr ? std::numeric_limits<float>::max() : GetDistance(state, no, body->position);
}

bool Reaches::IsInRangeOfSpecialMove(const MatchState& state, CharacterNo no, SpecialMoveType type, ObjectNo other) {
  return IsNear(state, no, GetSpecialMoveRange(state.character(no), type), other);
}
bool Reaches::IsInRangeOfPass(const MatchState& state, CharacterNo no, CharacterNo receiver) {
  return IsNear(state, no, Ground::FromThousandths(state.character(no).distancePass), receiver);
}
bool Reaches::IsInRangeOfBlowOff(const MatchState& state, CharacterNo no, float range, ObjectNo other) {
  // Just the centre of the other object counts, so a large one is not caught earlier than a small
  // one.
  return IsCentreNear(state, no, state.character(no).medalScale * range, other);
}
bool Reaches::IsInRangeOfPassCatch(const MatchState& state, CharacterNo no, ObjectNo other) {
  // Looks up position and radius, then leaves the decision to the form below, which can also be
  // asked about a ball that is somewhere else.
  const RigidBody* body = state.BodyOf(other);
  return body != nullptr && IsInRangeOfPassCatch(state, no, body->position, RadiusOf(state, other));
}
bool Reaches::IsInRangeOfPassCatch(const MatchState& state, CharacterNo no, const Vector3& ballPosition, float ballRadius) {
  const float reach = state.defines->ToHundredth(ParamType::PassCatchRange) * state.character(no).medalScale;
  return IsNear(state, no, reach, ballPosition, ballRadius);
}
bool Reaches::IsInRangeOfKizunaSpurt(const MatchState& state, CharacterNo no, CharacterNo other) {
  // Must come first, because the other character is looked up below.
  if (other == NO_OBJECT) return false;
  const CharacterState& character = state.character(no);
  // Captains bind from further away.
  const float rate = character.captain || state.character(other).captain ? 3 : 2;
  return IsNear(state, no, 2 * state.ball.radius * rate * character.medalScale, other);
}

bool Reaches::IsInRangeOfUsableSpecialMoveDribbleOrBlock(const MatchState& state, CharacterNo no) {
  return IsNear(state, no, state.defines->ToHundredth(ParamType::SpecialMoveRangeUsableDribbleAndBlock), BALL_NO);
}
bool Reaches::IsInRangeOfBallSlowDown(const MatchState& state, CharacterNo no) {
  // The prohibition switches this off whatever the distance.
  return !state.rules.IsProhibition(Define::Prohibition::KeeperBallSlowDown) &&
         IsInRangeOfSpecialMove(state, no, SpecialMoveType::Keeper, BALL_NO);
}
bool Reaches::IsInRangeOfBallKeep(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  // Keepers have their own base range here. IsInRangeOfFreeBall uses the field player range for
  // everyone.
  return IsNear(state, no, character.medalScale * (IsKeeper(character) ? BALL_KEEP_RANGE_GK : BALL_KEEP_RANGE_FP), BALL_NO);
}
bool Reaches::IsInRangeOfFreeBall(const MatchState& state, CharacterNo no) {
  return IsNear(state, no, state.character(no).medalScale * BALL_KEEP_RANGE_FP, BALL_NO);
}
bool Reaches::IsInRangeOfBallHad(const MatchState& state, CharacterNo no) {
  // Room for two balls side by side between the rim of the character and the centre of the ball.
  return IsCentreNear(state, no, state.character(no).radius + 4 * state.ball.radius, BALL_NO);
}
bool Reaches::IsInRangeOfDribbleBallCatch(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  return IsCentreNear(state, no, character.radius + character.dribbleBallCatchRange, BALL_NO);
}
bool Reaches::CanPassCatch(const MatchState& state, CharacterNo no) {
  // A character in the hit list of the ball may catch it at any distance.
  return state.ball.ExistHitList(no) || IsInRangeOfPassCatch(state, no, BALL_NO);
}

bool Reaches::IsInRangeOfBallThrow(const MatchState& state, CharacterNo no, const Vector3& position) {
  return IsNear(state, no, state.character(no).ballThrowRange, position, 0);
}
bool Reaches::IsInRangeOfPass(const MatchState& state, CharacterNo no, const Vector3& position) {
  return IsNear(state, no, Ground::FromThousandths(state.character(no).distancePass), position, 0);
}
bool Reaches::IsInRangeOfPassSucceeded(const MatchState& state, CharacterNo no, const Vector3& position) {
  // Measured from centre to centre, with the limit itself included. The pass allowance works the
  // same way.
  return GetDistance(state, no, position) <= Ground::FromThousandths(state.character(no).distancePassSuccess);
}
bool Reaches::IsInRangeOfPassAllowance(const MatchState& state, CharacterNo no, const Vector3& position) {
  return GetDistance(state, no, position) <= Ground::FromThousandths(state.character(no).distancePassAllowance);
}

Vector3 Reaches::GetKeeperThrowingPosition(const MatchState& state, CharacterNo no) {
  const CharacterState& keeper = state.character(no);
  // Both the ball and the keeper need a body here, as neither is checked for null.
  const Vector3& ball = state.BodyOf(BALL_NO)->position;
  // Behind the ball
  const float side = Areas::IsOffenceOnTop(state.turn, keeper.team) ? -1 : 1, r = 2 * keeper.radius;
  const PitchRect& area = state.pitch.penaltyAreas[static_cast<size_t>(+Areas::GetGoal(state.turn, keeper.team))];
  // Sideways the keeper may stand up to two of its radii outside the penalty area, but lengthways
  // it stays two radii inside. The height is kept.
  return {Mathf::Clamp(ball.x, area.x - area.width / 2 - r, area.x + area.width / 2 + r), state.BodyOf(no)->position.y,
          Mathf::Clamp(ball.z + side * (keeper.radius + state.ball.radius), area.z - area.height / 2 + r,
                       area.z + area.height / 2 - r)};
}

bool Reaches::UpdateKizuna(MatchState& state, CharacterNo no) {
  CharacterState& character = state.character(no);
  // Takes the old set and empties the stored one in a single step, so partners who have moved away
  // drop out.
  const CharacterSet before = std::exchange(character.nearKizunaCharacters, {});
  bool anyNew = false;
  for (CharacterNo partner = 0; partner < CHARACTER_NUM; ++partner) {
    if (!character.kizunaCharacters.Has(partner) || !IsInRangeOfKizunaSpurt(state, no, partner)) continue;
    character.nearKizunaCharacters.Add(partner);
    // Only a partner who was not near before counts as new. Going from 3 and 5 to just 5 returns
    // false, and going to 5 and 7 returns true. The set of the partner is not touched.
    anyNew |= !before.Has(partner);
  }
  return anyNew;
}

bool Reaches::UpdateSpecialMoveKizuna(MatchState& state, CharacterNo no, CharacterNo dribbled) {
  // Has to run first, since it empties the set and would remove the dribbled partner again. Its
  // result is not needed, as this function reports whether anyone is near, new or not.
  UpdateKizuna(state, no);
  CharacterState& character = state.character(no);
  // A bound partner who was dribbled past counts as near at any distance, until the next
  // UpdateKizuna measures again.
  if (character.kizunaCharacters.Has(dribbled)) character.nearKizunaCharacters.Add(dribbled);
  return !character.nearKizunaCharacters.IsEmpty();
}

}  // namespace Orvane
