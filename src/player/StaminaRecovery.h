#pragma once

#include "player/Entity.h"

#include <cstdint>

namespace Orvane {

/// The part of an entity that holds stamina. It comes back by itself, one point after another, until there are five;
/// items can raise it further.
class StaminaRecovery {
 public:
  static constexpr int32_t STAMINA_RECOVERY_MAX = 5;

  StaminaRecovery(Entity* parentEntity, int32_t max, int32_t start)
      : lastStaminaRecoveryDate(parentEntity), f_stamina(parentEntity, {.min = 0, .max = max, .start = start}) {}

  int32_t stamina() const { return f_stamina; }

  /// From when on the next point is counted; 0 while none is coming.
  TrackedLong lastStaminaRecoveryDate;
  /// Seconds for one point, and until the next one.
  int64_t staminaRecoveryTime = 0;
  int32_t staminaRecoveryRemaningTime = 0;
  /// Seconds that had gone by at the last count, and how many points they gave when there were any.
  int64_t staminaRecoveryDifferenceTime = 0;
  int32_t numStaminaRecoveries = 0;

 protected:
  // Both answer whether something happened that the server should hear of soon.
  /// Spending the fifth point starts the clock.
  bool Set(int32_t stamina, int64_t unixTime);
  bool Recover(int64_t unixTime);

  TrackedInt f_stamina;
};

}  // namespace Orvane
