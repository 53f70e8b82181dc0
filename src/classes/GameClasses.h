#pragma once

#include "engine/ClassInfo.h"

namespace Orvane {

/// The game's component classes that content may name; each program adds them once before its first world.
std::span<const engine::ClassInfo* const> GameClasses();

}  // namespace Orvane
