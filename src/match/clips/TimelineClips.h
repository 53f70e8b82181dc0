#pragma once

#include "engine/Timeline.h"

namespace Orvane {

/// What timelines may hold beside curves: words for the code that plays them. Each program adds them once, like the
/// component classes.
std::span<const engine::ClipKind> GameClipKinds();

}  // namespace Orvane
