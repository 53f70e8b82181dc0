#pragma once

#include <cstdint>

namespace Orvane {
class GameInfo;
}

namespace Orvane::Network::Connector {

/// What a match is paid with; -1 is nothing.
int32_t GetCostItemID(const GameInfo& gameInfo);
/// Gives it back, but for what has come back by itself meanwhile.
void ReturnCost(const GameInfo& gameInfo);

}  // namespace Orvane::Network::Connector
