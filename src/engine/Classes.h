#pragma once

#include "engine/ClassInfo.h"

namespace engine {

/// The engine's component classes that content may name.
std::span<const ClassInfo* const> EngineClasses();

}  // namespace engine
