#pragma once

namespace Orvane {

struct StageInfo;

/// Against an opponent who has won again and again the player may pay for a match in which he is weaker. It belongs to its
/// stage and level, and waits there until it begins, even after a new start of the game. There is one at a time.
namespace EasierMatch {

/// Whether one waits anywhere.
bool IsWaiting();
bool IsWaiting(const StageInfo& stage);
void Wait(const StageInfo& stage);
/// A match begins. True when it is the easier one.
bool Begin(const StageInfo& stage);

}  // namespace EasierMatch
}  // namespace Orvane
