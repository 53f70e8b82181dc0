#pragma once

#include "ui/PointConsumptionEffect.h"

namespace Orvane {

/// What the match has cost flies from the header to the button "Play". False when there is nothing to see: nobody calls back then.
bool ShowStageCost(PointConsumptionEffect::CallbackMethodExit ended);

}  // namespace Orvane
