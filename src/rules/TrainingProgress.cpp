/*
 * Keeps the saved daily state of the training areas and answers what can still be played there and
 * at what cost. The state lies in three dictionaries of the save: grounds by stamina item, areas
 * by ID, stages by ID and difficulty. Areas with the same stamina item therefore share one ground,
 * with its tickets and paid stages. Enter fills the gaps in these dictionaries; the daily reset
 * works on the grounds it finds there and passes over areas without an entry.
 */
#include "rules/TrainingProgress.h"

#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"

#include <algorithm>

namespace Orvane::TrainingProgress {

using Define::StageType;

namespace {

TrainingGroundEntity* FindGround(const AreaInfo& area) {
  const auto* ground = PlayerSave().trainingGroundDictionary.Find(area.staminaItemID);
  return ground != nullptr ? ground->get() : nullptr;
}

/// What the first square leads to, but for what is closed on this day of the week until it is paid for.
void UnlockStagesOfToday(const AreaInfo& area, int64_t now) {
  const RecordList<StageInfo>& stages = StageProgress::GetStages(area);
  if (stages.empty()) return;
  const Define::DayOfWeek today = Work().GetDayOfWeekToToday();
  for (const StageInfo* stage : stages.front()->unlockStageInfoList) {
    const auto entity = StageEntity::Find(*stage);
    if (entity == nullptr) continue;
    // A release date is written once and then kept, while the unlock date below is renewed at each
    // call.
    if (entity->releaseDate < 1) entity->releaseDate = now;
    if (!stage->LockStage(today) || stage->unlockConditionInfos[0].type == Define::UnlockCondition::None)
      entity->unlockDate = now;
  }
}

/// Squares that were opened stay open, but their matches are to be won again.
void InitStageData(const AreaInfo& area, int64_t now) {
  if (!PlayerSave().areaDictionary.Contains(area.ID)) return;
  const RecordList<StageInfo>& stages = StageProgress::GetStages(area);
  for (const StageInfo* stage : stages) {
    const auto entity = StageEntity::Find(*stage);
    // The first square keeps its dates. Enter sets them only when it creates the entity, so
    // clearing them here would leave the square closed at the next visit.
    if (entity == nullptr || stage->hide || stage == stages.front()) continue;
    entity->unlockDate = entity->firstClearDate = 0;
  }
  // Has to follow the loop, which would otherwise wipe the unlock dates set here.
  UnlockStagesOfToday(area, now);
  Choices().selectedTrainingGroundStageID = -1;
  // A victory elsewhere has still to be shown.
  const StageInfo* played = Work().gameInfo != nullptr ? Work().gameInfo->stageInfo() : nullptr;
  if (played != nullptr && played->areaID == area.ID) Choices().areaFirstCleared = Choices().stageFirstCleared = false;
}

void Refill(TrainingGroundEntity& ground) {
  const AreaInfo* area = Data::GetAreaInfoByStaminaItemID(ground.ID, 0);
  // Without an area for this ground the number compared is the current one, so nothing is booked.
  const int32_t num = area != nullptr ? area->GetNumInitTrainingGroundChallenges(0) : ground.freeChallenges.value();
  if (num == ground.freeChallenges) return;
  Reward::Add(Reward::Route::TrainingGroundChallengeInit, ground.ID, num);
}

}  // namespace

// Relies on the order of the enum: whatever type stands between these two counts as training.
bool IsTraining(const StageInfo& stage) {
  return stage.type >= StageType::TrainingGroundOffense && stage.type <= StageType::TrainingGroundSpecialMove;
}

void Enter(const AreaInfo& area) {
  WorkArea& work = Work();
  ServerSaveData& player = PlayerSave();
  const int64_t now = work.GetUnixTime();
  if (FindGround(area) == nullptr) {
    player.trainingGroundDictionary.Add(area.staminaItemID, std::make_shared<TrainingGroundEntity>(area.staminaItemID));
  }
  if (!player.areaDictionary.Contains(area.ID)) {
    const auto entity = std::make_shared<AreaEntity>(area.ID);
    entity->createDate = entity->releaseDate = now;
    player.areaDictionary.Add(area.ID, entity);
  }

  const RecordList<StageInfo>& stages = StageProgress::GetStages(area);
  bool created = false;
  for (const StageInfo* stage : stages) {
    // The reference points into the save, so the assignment below stores the new entity there.
    std::shared_ptr<StageEntity>& entity = player.stageDictionary[stage->ID][stage->difficultyLevel];
    if (entity != nullptr) continue;
    entity = std::make_shared<StageEntity>(stage->ID, stage->difficultyLevel);
    if (stage == stages.front()) entity->releaseDate = entity->unlockDate = entity->firstClearDate = now;
    created = true;
  }
  // Runs after the loop because the lookup passes over stages whose entities do not exist yet. A
  // visit that creates nothing unlocks nothing.
  if (created) {
    UnlockStagesOfToday(area, now);
    Choices().stageFirstCleared = true;
  }
  Choices().areaIDInTrainingGround = area.ID;
  if (StageProgress::FindStage(area, Choices().selectedTrainingGroundStageID) == nullptr)
    Choices().selectedTrainingGroundStageID = stages.empty() ? -1 : stages.front()->ID;
}

bool InitTrainingGroundEntityEveryDay(int64_t now) {
  ServerSaveData& player = PlayerSave();
  bool reset = false;
  for (const auto& [ID, ground] : player.trainingGroundDictionary) {
    // A ground is due as soon as now reaches the start of the day after its last reset; the exact
    // second counts as due.
    if (WorkArea::GetUnixTimeOfNextDay(ground->lastResetDate) > now) continue;
    reset = true;
    ground->lastResetDate = now;
    ground->firstWipePlayed = false;
    // With the slots emptied, GetCost asks the full cost again for stages paid for earlier.
    for (int32_t slot = 0; slot < TrainingGroundEntity::UNLOCK_STAGE_ID_MAX; ++slot) ground->unlockStageIDs[slot] = 0;
    Refill(*ground);
    for (const AreaInfo* area : Data::GetAreaInfoList(false, 0))
      if (area->category == AreaInfo::Category::TrainingGround && area->staminaItemID == ID) InitStageData(*area, now);
  }
  return reset;
}

// The smaller of stages left and matches affordable: with 5 open stages, 2 challenges remaining
// and 1 open stage paid for, the result is min(5, 2 + 1) = 3.
int32_t GetRemainingChallengesToday(int32_t areaID) {
  const AreaInfo* area = Data::GetAreaInfo(areaID);
  if (area == nullptr) return 0;
  const TrainingGroundEntity* ground = FindGround(*area);
  if (ground == nullptr) return area->GetNumInitTrainingGroundChallenges(0);
  const bool visited = PlayerSave().areaDictionary.Contains(areaID);
  int32_t open = 0, paid = 0;
  for (const StageInfo* stage : StageProgress::GetStages(*area)) {
    if (stage->hide || !IsTraining(*stage) || (visited && StageProgress::IsCleared(*stage))) continue;
    ++open;
    if (visited) paid += static_cast<int32_t>(std::ranges::count(ground->unlockStageIDs, stage->ID));
  }
  return std::min(open, ground->remainingChallenges() + paid);
}

int32_t GetCost(const StageInfo& stage) {
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  const TrainingGroundEntity* ground = area == nullptr ? nullptr : FindGround(*area);
  return ground != nullptr && std::ranges::count(ground->unlockStageIDs, stage.ID) > 0 ? 0 : stage.cost;
}

// Draws by weight, negative weights counting as 0. With weights 3, 0 and 2 the sum is 5; a draw of
// 3 passes the first item and becomes 0, the second is not above 0, and the third is returned.
const StageInfo::FirstClearItem* GetFirstClearItem(const StageInfo& stage) {
  int32_t sum = 0;
  for (const StageInfo::FirstClearItem& item : stage.firstClearItems)
    if (item.ID > 0) sum += std::max(item.probability, 0);
  int32_t drawn = sum > 0 ? Random::NextInt(2147483647, 0) % sum : 0;
  const StageInfo::FirstClearItem* first = nullptr;
  for (const StageInfo::FirstClearItem& item : stage.firstClearItems) {
    if (item.ID <= 0) continue;
    if (first == nullptr) first = &item;
    if (item.probability > drawn) return &item;
    drawn -= std::max(item.probability, 0);
  }
  // Reached with an item when no weight is positive: then the first one with a valid ID is given.
  return first;
}

}  // namespace Orvane::TrainingProgress
