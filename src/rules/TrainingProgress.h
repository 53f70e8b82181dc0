#pragma once

#include "masterdata/Stages.h"

namespace Orvane {

/// What the player has of a training ground today: its tickets, and which of its stages are open. Each midnight the stages
/// close again and the free tickets are back; what was bought stays. No screen is needed to ask.
namespace TrainingProgress {

/// The player enters the area: whatever is missing of its progress is made up for, and the first stages open.
void Enter(const AreaInfo& area);
/// Whatever has seen its last reset on an earlier day begins anew. True when there was any.
bool InitTrainingGroundEntityEveryDay(int64_t now);
/// How many matches the player can still begin there today, as far as it is known.
int32_t GetRemainingChallengesToday(int32_t areaID);
/// What a match costs now: nothing once its stage has been paid for.
int32_t GetCost(const StageInfo& stage);
/// One of the items that lie on a square, by weight; null for an empty one.
const StageInfo::FirstClearItem* GetFirstClearItem(const StageInfo& stage);

/// A match of the training ground, not a square to pass.
bool IsTraining(const StageInfo& stage);

}  // namespace TrainingProgress
}  // namespace Orvane
