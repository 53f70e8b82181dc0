#pragma once

namespace Orvane {

struct StageInfo;

/// The player has won the stage: the map knows it from then on, the stages behind it open, and what the first win gives waits
/// in the present box. The next save sends it.
void SaveStageClear(const StageInfo& stage);

}  // namespace Orvane
