#pragma once

#include <benchmark/benchmark.h>

#include "engine/World.h"

/// Steps the world by a tick and a frame at a time, and reports what a frame costs besides its time: allocations, draw
/// calls, and how many of its microseconds go into the picture.
void RunFrames(benchmark::State& state, engine::World& world);
