#pragma once

#include <cstdint>

/// Allocations of the whole program so far: a frame that repeats must not add any. Always 0 in a build without the address
/// sanitizer.
int64_t Allocations();
/// What the program holds now, in bytes; 0 likewise.
int64_t AllocatedBytes();
