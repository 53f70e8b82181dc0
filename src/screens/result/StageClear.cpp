/*
 * Records a won stage in the shared stage dictionary, queues the rewards of a first win as mail
 * and releases the stages behind it, before the dictionary goes to the network's player data.
 */
#include "screens/result/StageClear.h"

#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "player/Mail.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "repository/PlayerData.h"

namespace Orvane {

namespace {

void Release(const StageInfo& stage, int64_t now) {
  // Secret ones open by what was done in the match.
  if (stage.type == Define::StageType::Secret || stage.type == Define::StageType::SecretEntrance) return;
  const auto* levels = Work().serverSaveData->stageDictionary.Find(stage.ID);
  // Find adds nothing, so a stage without an Lv1 entry is passed over here. A releaseDate above 0
  // keeps its value through later wins.
  const auto* entity = levels == nullptr ? nullptr : levels->Find(Define::DifficultyLevel::Lv1);
  if (entity == nullptr || (*entity)->releaseDate > 0) return;
  (*entity)->releaseDate = now;
  if ((*entity)->unlockDate <= 0 && stage.unlockConditionInfos[0].type == Define::UnlockCondition::None) (*entity)->unlockDate = now;
}

}  // namespace

void SaveStageClear(const StageInfo& stage) {
  auto& stages = Work().serverSaveData->stageDictionary;
  const int64_t now = Work().GetUnixTime();
  auto& entity = stages[stage.ID][stage.difficultyLevel];
  if (entity == nullptr) entity = std::make_shared<StageEntity>(stage.ID, stage.difficultyLevel);
  // firstClearDate guards against giving the rewards twice: a second win finds it above 0 and
  // creates no mail.
  if (entity->firstClearDate <= 0) {
    entity->firstClearDate = now;
    Work().stageFirstCleared = true;
    for (const StageInfo::FirstClearItem& item : stage.firstClearItems)
      if (item.ID > 0) Mail::CreateStageFirstClearReward(item.achievementKey, item.ID, item.num, stage.ID, stage.difficultyLevel);
  }
  // Stands outside the block above, so a repeated win also releases stages that were not released
  // yet.
  for (const StageInfo* next : stage.unlockStageInfoList) Release(*next, now);
  Work().network->playerData().Update(stages);
  // Else a kill would keep the victory and lose its rewards.
  Mail::UpdatePlayerData();
}

}  // namespace Orvane
