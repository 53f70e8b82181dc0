/*
 * Ties the player's saved progress on stages, areas and training grounds to master data, and turns
 * the saved battle back into a GameInfo. Setting an ID also looks up the matching info pointers,
 * so the two change together.
 */
#include "player/StageEntities.h"

#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "rules/GameInfo.h"

namespace Orvane {

StageEntity::StageEntity(int32_t ID, Define::DifficultyLevel difficultyLevel) : difficultyLevel(difficultyLevel) { SetID(ID); }

std::shared_ptr<StageEntity> StageEntity::Find(int32_t ID, Define::DifficultyLevel difficultyLevel) {
  // Saved stages are nested, first by ID and then by difficulty; a miss on either level gives
  // null.
  const auto* levels = Work().serverSaveData->stageDictionary.Find(ID);
  const auto* stage = levels == nullptr ? nullptr : levels->Find(difficultyLevel);
  return stage == nullptr ? nullptr : *stage;
}

std::shared_ptr<StageEntity> StageEntity::Find(const StageInfo& stage) { return Find(stage.ID, stage.difficultyLevel); }

void StageEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetStageInfo(ID, difficultyLevel);
  if (f_info != nullptr) f_areaInfo = Data::GetAreaInfo(f_info->areaID);
}

AreaEntity::AreaEntity(int32_t ID) { SetID(ID); }

void AreaEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetAreaInfo(ID);
}

// In the body, ID means the parameter, not the member. The free challenges come from the area that
// uses this ticket at the present time, and the reset date starts at now.
TrainingGroundEntity::TrainingGroundEntity(int32_t ID) : ID(this, {.start = ID}) {
  const int64_t now = Work().GetUnixTime();
  if (const AreaInfo* area = Data::GetAreaInfoByStaminaItemID(ID, now))
    freeChallenges = area->GetNumInitTrainingGroundChallenges(now);
  lastResetDate = now;
}

std::unique_ptr<GameInfo> BattleEntity::CreateGameInfo() const {
  auto gameInfo = std::make_unique<GameInfo>(stageID, static_cast<Define::DifficultyLevel>(stageDifficultyLevel.value()));
  gameInfo->startUnixTime = startDate;
  const StageCategory category = StageInfo::GetCategory(stageID);
  // The event and its power correction are handed over for ranking matches only; for others
  // GameInfo keeps what its constructor set.
  if (category == StageCategory::Ranking || category == StageCategory::RankingBoss) {
    gameInfo->rankingID = eventID;
    gameInfo->rankingPowerCorrectionType = static_cast<Define::RankingPowerCorrectionType>(rankingPowerCorrectionType.value());
  }
  return gameInfo;
}

}  // namespace Orvane
