#pragma once

#include "framework/DefineTypes.h"
#include "match/core/CharacterParam.h"
#include "player/CharacterEntity.h"

#include <cstdint>

namespace Orvane {

/// What step points give to a kind of action: the one that it is about, and a second one for half as much.
struct StepPowers {
  int32_t mainPower = 0, subPower = 0;

  constexpr float rate() const { return static_cast<float>(mainPower) / 20.0f + static_cast<float>(subPower) / 40.0f; }
};
StepPowers StepPointToPower(Define::SpecialMoveType specialMoveType, int32_t stepPointKick, int32_t stepPointDribble,
                            int32_t stepPointBlock, int32_t stepPointCatch);

/// Everybody who performs an override move counts.
StepPowers CalcStepPowers(const CharacterEntity::SpecialMove& specialMove, const CharacterParam& param);

/// The power of an action before rates, luck and the situation act on it.
constexpr float CalcBasePower(float specialMovePower, int32_t level, int32_t GP, StepPowers powers) {
  return (static_cast<float>(GP) * 0.5f + specialMovePower + static_cast<float>(level)) * powers.rate();
}

/// Worked out from the totals of the character, or from what it has at the moment. A limit-break count of -1 is the move's own.
float CalcBasePower(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& characterEntity,
                    bool totalParamUsed, int32_t limitBreakCount = -1);
int32_t CalcBasePowerToInt(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& characterEntity,
                           bool totalParamUsed);

}  // namespace Orvane
