#pragma once

#include "framework/Define.h"

#include <algorithm>
#include <cstdint>

namespace Orvane {

/// What a side has gained in the match that runs.
struct TeamPoints {
  int32_t score() const { return f_score; }
  void SetScore(int32_t score) { f_score = std::clamp(score, 0, Define::SCORE_MAX); }

  /// Pays for tactics. What a turn brings is credited at its end.
  int32_t TTP() const { return f_TTP; }
  void SetTTP(int32_t TTP) { f_TTP = Within(TTP, maxTTP); }
  int32_t addTTP() const { return f_addTTP; }
  void SetAddTTP(int32_t addTTP) { f_addTTP = Within(addTTP, maxTTP); }
  float chargeTTPRate() const { return f_chargeTTPRate; }
  void SetChargeTTPRate(float chargeTTPRate) { f_chargeTTPRate = std::max(chargeTTPRate, 0.0f); }

  /// Flick points: they fill the side gauge.
  int32_t ohajikiPoint() const { return f_ohajikiPoint; }
  void SetOhajikiPoint(int32_t ohajikiPoint) { f_ohajikiPoint = Within(ohajikiPoint, maxOhajikiPoint); }
  int32_t addOhajikiPoint() const { return f_addOhajikiPoint; }
  void SetAddOhajikiPoint(int32_t addOhajikiPoint) { f_addOhajikiPoint = Within(addOhajikiPoint, maxOhajikiPoint); }

  int32_t maxTTP = 0;
  int32_t maxOhajikiPoint = 0;
  /// How the side's last special move went, and how many have failed.
  Define::SpecialMoveProbabilityType lastSuccessType{};
  int32_t failureCount = 0;
  void ApplySpecialMoveSuccess(Define::SpecialMoveProbabilityType type) {
    if (type == Define::SpecialMoveProbabilityType::Failure) ++failureCount;
    lastSuccessType = type;
  }

 private:
  /// A maximum below 0 leaves nothing.
  static int32_t Within(int32_t value, int32_t max) { return std::max(std::min(value, max), 0); }

  int32_t f_score = 0;
  int32_t f_TTP = 0;
  int32_t f_addTTP = 0;
  float f_chargeTTPRate = 1;
  int32_t f_ohajikiPoint = 0;
  int32_t f_addOhajikiPoint = 0;
};

}  // namespace Orvane
