#pragma once

#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"

namespace Orvane {

/// What the powers of a contest, and the damage of a hit, lead to.
namespace Verdicts {

struct ShootBlock {
  SpecialMoveResult result;
  /// What the shot has left.
  float shootPower = 0;
};
/// A shot against a block, as the blocker sees it. `basePower` is the shot's own, without all that has come to it.
ShootBlock JudgeShootBlock(int32_t shootPower, int32_t blockPower, float basePower);

/// `None` for no damage.
Define::BlowOffLevel GetBlowOffLevel(int32_t damage);
float GetBlowOffForce(Define::BlowOffLevel level);
CollisionEffectSize GetCollisionEffectSize(int32_t damage);

/// How a block or a save ends, in a banner; `mine`: the defender is the player's own.
TelopType GetJudgeTelop(GameBlockType type, bool mine, SpecialMoveResult result);

}  // namespace Verdicts

}  // namespace Orvane
