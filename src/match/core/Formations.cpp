/*
 * Supplies where each member of a side stands at the start, which way it looks and which place
 * kicks off. A given layout goes before the built-in tables; both are written for the right side
 * and turned for the left, except the four-a-side stage, which has a table for either side.
 * Turning for the second half is left to the caller.
 */
#include "match/core/Formations.h"

#include "masterdata/Positions.h"
#include "match/core/Scores.h"

#include <span>

namespace Orvane::Formations {

namespace {

constexpr float BALL_MODEL_RADIUS = 1.65f, GAP = 0.1f;
constexpr int32_t DEFENSIVE_FORMATION_ID = 200012000, FOUR_A_SIDE_STAGE_ID = 290010120;

struct Spot {
  float x, z;
};
// The index is the place.
constexpr Spot DEFENSIVE[]{{0, 32}, {5.7f, 8.9f}, {-5.7f, 8.9f}, {-14, 21}, {14, 21}};
constexpr Spot STANDARD[]{{0, 32}, {-14, 9.6f}, {0, 9.6f}, {14, 9.6f}, {0, 21}};
constexpr Spot FOUR_RIGHT[]{{0, 32}, {-14, 11}, {0, 11}, {14, 11}}, FOUR_LEFT[]{{0, -32}, {14, -6}, {-14, -6}, {0, -14}};

// A place beyond the table, such as 4 with four spots, yields the zero position.
Vector3 At(std::span<const Spot> spots, int32_t place) {
  if (place < 0 || static_cast<size_t>(place) >= spots.size()) return {};
  const Spot& spot = spots[static_cast<size_t>(place)];
  return {spot.x, 0, spot.z};
}

// Squares keep the order of the lengths, which is all that a comparison needs.
float SquaredLength(const Vector3& position) {
  return position.x * position.x + position.y * position.y + position.z * position.z;
}

}  // namespace

Vector3 GetPosition(GameTeam team, const FormationPositionInfo* info, int32_t place, int32_t formationID, int32_t stageID) {
  const bool left = team == GameTeam::Left;
  if (info != nullptr) {
    const Vector3 position = info->GetPosition(place);
    // A layout turns by half a circle: 5, 20 becomes -5, -20. The built-in tables below change z
    // alone, so -14, 9.6 becomes -14, -9.6.
    return left ? Vector3{-position.x, position.y, -position.z} : position;
  }
  if (stageID == FOUR_A_SIDE_STAGE_ID) return left ? At(FOUR_LEFT, place) : At(FOUR_RIGHT, place);
  const Vector3 position = formationID == DEFENSIVE_FORMATION_ID ? At(DEFENSIVE, place) : At(STANDARD, place);
  return {position.x, 0, left ? -position.z : position.z};
}

Vector3 GetKickOffPosition(GameTeam team, float radius) {
  // A radius of 2 gives 3.75, negative for the left side.
  const float distance = radius + BALL_MODEL_RADIUS + GAP;
  return {0, 0, team == GameTeam::Left ? -distance : distance};
}

Vector3 GetRotation(GameTeam team, GameHalf half) { return {0, Scores::AttacksTop(half, team) ? 0.0f : -180.0f, 0}; }

int32_t GetKickOffPlace(const FormationPositionInfo& info, uint32_t unables) {
  int32_t best = 0;
  float bestDistance = SquaredLength(info.GetPosition(0));
  for (int32_t place = 1; place < static_cast<int32_t>(info.positions.size()); ++place) {
    const Define::FieldPosition role = info.GetFieldPosition(place), bestRole = info.GetFieldPosition(best);
    // A smaller role value wins. With `unables` 6, places 1 and 2 rest: 6 >> 1 & 1 is 1, 6 >> 3 &
    // 1 is 0.
    if (role == Define::FieldPosition::GK || (unables >> place & 1u) != 0 || bestRole < role) continue;
    const float distance = SquaredLength(info.GetPosition(place));
    // At the same distance the later one kicks off.
    if (role == bestRole && bestDistance < distance) continue;
    best = place;
    bestDistance = distance;
  }
  // Place 0 is just the starting value for the comparison and cannot kick off.
  return best == 0 ? -1 : best;
}

}  // namespace Orvane::Formations
