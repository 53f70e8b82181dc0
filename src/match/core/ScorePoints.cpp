/*
 * Turns the count of a feat into points or percent under one rule. The rule's first parameter is
 * its amount, and the type picks the formula; types without one of their own multiply amount and
 * count. Rounding comes last, so that fractions of an amount still add up.
 */
#include "match/core/ScorePoints.h"

#include "framework/Mathf.h"
#include "masterdata/Rankings.h"

namespace Orvane::ScorePoints {

using CalcType = Define::ScoreCalcType;
using Type = Define::ScorePointType;

namespace {
/// Seconds of a rule for time: whoever needs as long gets nothing.
constexpr size_t PARAM_INDEX_ENABLE_TIME = 1;
}  // namespace

bool IsRate(const ScoreAttackTypeInfo* rule) {
  return rule != nullptr && (rule->calcType == CalcType::Rate || rule->calcType == CalcType::RateHunderedth);
}

int32_t Calc(const ScoreAttackTypeInfo* rule, int32_t count) {
  if (rule == nullptr) return 0;
  const bool hundredth = rule->calcType == CalcType::AddHunderedth || rule->calcType == CalcType::RateHunderedth;
  const float whole = static_cast<float>(rule->typeParams[0]), times = static_cast<float>(count);
  // An amount of 250 in hundredths is 2.5. A stage's level counts as it is, whatever the amount.
  const float each = rule->type == Type::StageLevel ? 1 : hundredth ? whole / 100 : whole;
  switch (rule->type) {
    case Type::GameResult: return count < 1 ? 0 : Mathf::RoundToInt(each);
    case Type::ControlTime:
      // No time at all earns the full amount, and must not reach the division below.
      if (count == 0) return Mathf::RoundToInt(each);
      return count >= rule->typeParams[PARAM_INDEX_ENABLE_TIME] ? 0 : Mathf::RoundToInt(each / times);
    case Type::BallPossession:
    case Type::RemainingRateGP:
    case Type::RemainingRateTP: return Mathf::RoundToInt(times / 100 * each);
    default: break;
  }
  if (rule->calcType != CalcType::AddAndCountMul || each == 0) return Mathf::RoundToInt(each * times);
  // Each one is worth more than the last.
  float sum = 0;
  // With 10 for each, a count of 3 gives 10 + 20 + 30 = 60.
  for (int32_t i = 1; i <= count; ++i) sum += each * static_cast<float>(i);
  return Mathf::RoundToInt(sum);
}

}  // namespace Orvane::ScorePoints
