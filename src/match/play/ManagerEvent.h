#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"

namespace Orvane {

/// What a team's manager does for it in a match: cheers at half-time, and makes items better, more frequent and more.
namespace ManagerEvent {

/// One for each `GimmickSkill`.
using BySkill = engine::EnumArray<Define::GimmickSkill, int32_t>;
struct Range {
  int32_t min = 0, max = 0;
};

/// Whoever has one gets back GP and TP, and what the side saves up for tactics and flicks.
void OnHalfTimeManagerEffect();

// On top of an item's own, in percent.
Range GetItemPowerRate(GameTeam team);
int32_t GetItemEntryRate(GameTeam team);
/// Adds to the weights.
void GetItemLotteryRate(GameTeam team, BySkill& itemEntryRate);
/// Adds to the limits of each kind; answers what every kind may have more.
int32_t GetItemEntryCountUp(GameTeam team, BySkill& itemCounts);

}  // namespace ManagerEvent

}  // namespace Orvane
