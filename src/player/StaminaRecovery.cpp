#include "player/StaminaRecovery.h"

#include <algorithm>

namespace Orvane {

bool StaminaRecovery::Set(int32_t stamina, int64_t unixTime) {
  const bool spent = stamina < f_stamina;
  if (stamina < STAMINA_RECOVERY_MAX && f_stamina >= STAMINA_RECOVERY_MAX) lastStaminaRecoveryDate = unixTime;
  f_stamina = stamina;
  return spent;
}

bool StaminaRecovery::Recover(int64_t unixTime) {
  if (unixTime < lastStaminaRecoveryDate) lastStaminaRecoveryDate = unixTime;  // the clock went back
  if (lastStaminaRecoveryDate == 0 || f_stamina >= STAMINA_RECOVERY_MAX) {
    const bool complete = lastStaminaRecoveryDate != 0;
    if (complete) lastStaminaRecoveryDate = 0;
    else staminaRecoveryRemaningTime = 0;
    return complete;
  }
  if (staminaRecoveryTime <= 0) {
    lastStaminaRecoveryDate = unixTime;  // nothing comes back
    return false;
  }
  const int64_t passed = unixTime - lastStaminaRecoveryDate, ofNext = passed % staminaRecoveryTime;
  staminaRecoveryRemaningTime = static_cast<int32_t>(std::max<int64_t>(staminaRecoveryTime - ofNext - 1, 0));
  if (passed < staminaRecoveryTime) return false;
  const int64_t recovered = passed / staminaRecoveryTime;
  if (f_stamina + recovered > STAMINA_RECOVERY_MAX) {
    f_stamina = STAMINA_RECOVERY_MAX;  // the next call stops the clock
    return false;
  }
  lastStaminaRecoveryDate = staminaRecoveryRemaningTime != 0 ? unixTime - ofNext : unixTime;
  f_stamina += static_cast<int32_t>(recovered);
  return false;
}

}  // namespace Orvane
