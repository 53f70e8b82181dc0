/*
 * Raises the friend limit after a stage clear and tells whether the day after a present has come.
 */
#include "player/FriendEntities.h"

#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"

namespace Orvane {

bool FriendEntity::ReleaseLimitLevelByStageClear(int32_t stageID) {
  const StageInfo* stage = Data::GetStageInfo(stageID, Define::DifficultyLevel::Lv1);
  const AreaInfo* area = stage == nullptr ? nullptr : Data::GetAreaInfo(stage->areaID);
  if (!CanFriendMaxLimitRelease() || area == nullptr || !area->friendMaxLimitReleased || !stage->clearFlag) return false;
  limitLevel += 1;
  update = true;
  return true;
}

// 0 stays 0, which IsPast counts as reached once the clock is not 0, so a first present can go at
// once.
int64_t FriendPresentEntity::NextDay(int64_t unixTime) { return unixTime == 0 ? 0 : Work().GetUnixTimeOfNextDay(unixTime); }

bool FriendPresentEntity::IsPast(int64_t unixTime) {
  const int64_t now = Work().GetUnixTime();
  return now != 0 && now >= unixTime;
}

}  // namespace Orvane
