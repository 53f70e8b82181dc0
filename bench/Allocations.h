#pragma once

#include <cstdint>

/// Allocations of the whole program so far: a frame that repeats must not add any.
int64_t Allocations();
