#pragma once

#include <cstdint>

namespace Orvane {

/// Who plays the player's side, and how fast.
enum class GamePlayMode : int32_t { AutoPlayOff, AutoPlayOn, DoubleSpeed, TripleSpeed, Num };

}  // namespace Orvane
