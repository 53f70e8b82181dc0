/*
 * Counts stamina back from elapsed time instead of a running timer. Set starts the clock when
 * stamina drops below the maximum, and each Recover call turns the seconds since then into points.
 */
#include "player/StaminaRecovery.h"

#include <algorithm>
#include <limits>

namespace Orvane {

bool StaminaRecovery::Set(int32_t stamina, int64_t unixTime) {
  const bool spent = stamina < f_stamina;
  // Must run before f_stamina is overwritten. Going from 4 to 3 leaves the running clock alone, so
  // the seconds already waited still count.
  if (stamina < STAMINA_RECOVERY_MAX && f_stamina >= STAMINA_RECOVERY_MAX) lastStaminaRecoveryDate = unixTime;
  f_stamina = stamina;
  return spent;
}

bool StaminaRecovery::Recover(int64_t unixTime) {
  if (unixTime < lastStaminaRecoveryDate) lastStaminaRecoveryDate = unixTime;  // the clock went back
  // True is returned once, when a full stamina stops the clock; the next call finds the date at 0
  // and clears the remaining time.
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
  staminaRecoveryDifferenceTime = unixTime - lastStaminaRecoveryDate;
  const int64_t ofNext = staminaRecoveryDifferenceTime % staminaRecoveryTime;
  staminaRecoveryRemaningTime = static_cast<int32_t>(std::max<int64_t>(staminaRecoveryTime - ofNext - 1, 0));
  if (staminaRecoveryDifferenceTime < staminaRecoveryTime) return false;
  const int64_t recovered = staminaRecoveryDifferenceTime / staminaRecoveryTime;
  numStaminaRecoveries = static_cast<int32_t>(std::min<int64_t>(recovered, std::numeric_limits<int32_t>::max()));
  if (numStaminaRecoveries > STAMINA_RECOVERY_MAX - f_stamina) {
    f_stamina = STAMINA_RECOVERY_MAX;  // the next call stops the clock
    return false;
  }
  // While remaining time is left, the odd seconds carry over: 700 seconds at 300 per point give 2
  // points and a date 100 seconds back.
  lastStaminaRecoveryDate = staminaRecoveryRemaningTime != 0 ? unixTime - ofNext : unixTime;
  f_stamina += numStaminaRecoveries;
  return false;
}

}  // namespace Orvane
