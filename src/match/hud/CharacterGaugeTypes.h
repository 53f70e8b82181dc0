#pragma once

#include <cstdint>

namespace Orvane {

/// Where a character's gauge opens: over its figure, or at the foot of the screen.
enum class GaugeDisplayPosition : int32_t { CharacterCenter, CharacterBottom, CharacterNearBottom, ScreenBottom };

}  // namespace Orvane
