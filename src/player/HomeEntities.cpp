/*
 * Sets up the starting values that depend on master data or the clock.
 */
#include "player/HomeEntities.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"

namespace Orvane {

HomeEntity::HomeEntity() : StaminaRecovery(this, 1004, 0) {
  // Widened before the multiplication, so the product is 64-bit.
  staminaRecoveryTime = int64_t{60} * Data::GetDefineParam(Define::ParamType::StaminaRecoveryTime);
}

void HomeEntity::SetStamina(int32_t stamina) { Set(stamina, Work().GetUnixTime()); }

HomeCharacterEntity::HomeCharacterEntity() : todayPurchaseResetDate(this, {.start = Work().GetUnixTime()}) {}

}  // namespace Orvane
