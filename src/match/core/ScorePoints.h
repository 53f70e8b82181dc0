#pragma once

#include <cstdint>

namespace Orvane {

struct ScoreAttackTypeInfo;

/// What a rule of an event makes of a feat that was counted. Rules without an amount of their own are worth nothing.
namespace ScorePoints {

/// The rule gives a percentage of what all the others are worth together.
bool IsRate(const ScoreAttackTypeInfo* rule);
/// Points, or percent.
int32_t Calc(const ScoreAttackTypeInfo* rule, int32_t count);

}  // namespace ScorePoints
}  // namespace Orvane
