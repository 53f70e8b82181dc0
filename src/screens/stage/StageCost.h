#pragma once

#include "ui/PointConsumptionEffect.h"

#include <optional>

namespace Orvane {

/// What the match has cost flies to the button "Play", from the header unless it lies elsewhere. False when there is nothing to
/// see: nobody calls back then.
bool ShowStageCost(PointConsumptionEffect::CallbackMethodExit ended, std::optional<engine::Vector3> from = {});

}  // namespace Orvane
