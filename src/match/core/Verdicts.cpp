/*
 * Turns the numbers of a contest or a hit into outcomes by fixed thresholds, with results that
 * depend on the arguments alone. Blow-off levels double as row numbers of the force table, so the
 * enum and the table must be changed together.
 */
#include "match/core/Verdicts.h"

#include <algorithm>
#include <array>
#include <limits>

namespace Orvane {

using Define::BlowOffLevel;
using Result = SpecialMoveResult;

namespace {

struct BlowOffStep {
  int32_t damageMax;
  float force;
};
// Upper bounds are inclusive and must ascend. The last one takes any damage, so the search in
// GetBlowOffLevel always finds a row.
constexpr std::array<BlowOffStep, 5> BLOW_OFF_STEPS{
    {{9, 30}, {19, 50}, {29, 70}, {39, 90}, {std::numeric_limits<int32_t>::max(), 110}}};

}  // namespace

// A block of 80 against a shot of 100 gives a share of 0.8, which costs the shot a fifth of
// basePower. From 130 the block holds, and below 50 it fails; in both cases basePower is returned
// whole.
Verdicts::ShootBlock Verdicts::JudgeShootBlock(int32_t shootPower, int32_t blockPower, float basePower) {
  const float share = static_cast<float>(blockPower) / static_cast<float>(shootPower);
  if (share >= 1.3f) return {Result::Success, basePower};
  if (share < 0.5f) return {Result::Failed, basePower};
  return {Result::PowerDown, (1 - 0.25f * share) * basePower};
}

BlowOffLevel Verdicts::GetBlowOffLevel(int32_t damage) {
  if (damage < 1) return BlowOffLevel::None;
  const auto step = std::ranges::find_if(BLOW_OFF_STEPS, [&](const BlowOffStep& each) { return damage <= each.damageMax; });
  // The row number becomes the level: damage 15 gives row 1, whose force is 50.
  return static_cast<BlowOffLevel>(step - BLOW_OFF_STEPS.begin());
}

float Verdicts::GetBlowOffForce(BlowOffLevel level) {
  // Clamping keeps the index inside the table, so a level below 0 gets the first row's force.
  return BLOW_OFF_STEPS[static_cast<size_t>(std::clamp(+level, 0, +BlowOffLevel::Level5))].force;
}

CollisionEffectSize Verdicts::GetCollisionEffectSize(int32_t damage) {
  // Negative damage is handled apart, or it would count as Small.
  if (damage < 0) return CollisionEffectSize::Medium;
  return damage <= 5 ? CollisionEffectSize::Small : damage <= 10 ? CollisionEffectSize::Medium
         : damage <= 20 ? CollisionEffectSize::Large : CollisionEffectSize::OverLarge;
}

TelopType Verdicts::GetJudgeTelop(GameBlockType type, bool mine, Result result) {
  // A counter counts as held for shots and dribbles only; the default case accepts nothing but
  // Success.
  const bool held = result == Result::Success || result == Result::CounterShoot;
  switch (type) {
    case GameBlockType::Shoot:
      if (result == Result::PowerDown) return mine ? TelopType::ShootPowerDownEnemy : TelopType::ShootPowerDown;
      if (!mine) return held ? TelopType::ShootFailed : TelopType::ShootSuccess;
      return result == Result::CounterShoot ? TelopType::Counter : held ? TelopType::BlockSuccess : TelopType::BlockFailed;
    case GameBlockType::Dribble:
      if (!mine) return held ? TelopType::ThroughFailed : TelopType::ThroughSuccess;
      return result == Result::CounterShoot ? TelopType::Counter
             : held                         ? TelopType::DribbleBlockSuccess
                                            : TelopType::DribbleBlockFailed;
    default:
      if (!mine) return result == Result::Success ? TelopType::ShootCatch : TelopType::ShootCatchBreak;
      return result == Result::Success ? TelopType::ShootCatchSuccess : TelopType::ShootCatchFailed;
  }
}

}  // namespace Orvane
