#pragma once

#include "engine/Vector.h"

#include <optional>

namespace Orvane {

/// Where a point of the pitch is seen, for a display in front of it. Nothing while one of the two cameras is missing.
std::optional<engine::Vector3> ToMenuPosition(const engine::Vector3& position);

}  // namespace Orvane
