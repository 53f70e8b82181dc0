#pragma once

#include <cstdint>

namespace Orvane::Network {

/// By a base character's ID: his trial is over, and he was not kept. His row stays.
bool HasCharacterLeft(int32_t ID);

}  // namespace Orvane::Network
