#pragma once

#include <cstdint>

namespace Orvane {

/// Against an opponent who has won again and again the player may pay for a match in which he is weaker. It belongs to its
/// stage, and waits there until it begins, even after a new start of the game. There is one at a time.
namespace EasierMatch {

/// Where one waits; -1 for nowhere.
int32_t GetStageID();
void Wait(int32_t stageID);
/// A match begins. True when it is the easier one.
bool Begin(int32_t stageID);

}  // namespace EasierMatch
}  // namespace Orvane
