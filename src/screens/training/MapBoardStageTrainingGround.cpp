/*
 * Gives a square of a training ground its looks and plays its opening effects. UpdateStatus works
 * out the status from the player's progress, UpdatePartsName turns it into the names of an object
 * and a square, and UpdateInfo puts the check mark on that square. Each of these steps reads what
 * the one before has left in the fields, so they depend on that order.
 */
#include "screens/training/MapBoardStageTrainingGround.h"

#include "framework/WorkArea.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "player/StageEntities.h"
#include "rules/StageProgress.h"
#include "rules/TrainingProgress.h"

#include <algorithm>

namespace Orvane {

using Define::StageType;

namespace {

// The four names are the object open and closed, then the square open and closed. An empty name
// means that the kind has no such part.
constexpr MapBoardStageBase::Kind KINDS[]{
    {StageType::TrainingGroundOffense,
     {"button_training_attack_open", "button_training_attack_close", "training_attack_open", "training_secret"}},
    {StageType::TrainingGroundDefense,
     {"button_training_defense_open", "button_training_defense_close", "training_defense_open", "training_secret"}},
    {StageType::TrainingGroundPhysical,
     {"button_training_physical_fitness_open", "button_training_physical_fitness_close", "training_physical_fitness_open",
      "training_secret"}},
    {StageType::TrainingGroundSpecialMove,
     {"button_training_special_move_open", "button_training_special_move_close", "training_special_move_open",
      "training_secret"}},
    {StageType::Start, {"", "", "start", ""}},
    {StageType::Item, {"button_item_open", "button_item_close", "item", ""}},
    {StageType::AreaMovementNext, {"button_next", "", "next", ""}},
    {StageType::AreaMovementBack, {"button_prev", "", "prev", ""}},
};
// All trainings share these parts, so a veiled square does not tell what it trains. Only the
// closed places are filled, because a veiled square is not open.
constexpr MapBoardStageBase::PartsNames VEILED_PARTS{"", "button_training_close", "", "training_secret"};
constexpr std::string_view BUTTON_LOCK = "button_lock";

const AreaInfo& AreaOf(const StageInfo& stage) { return *Data::GetAreaInfo(stage.areaID); }

/// A victory of today leads there.
bool IsReached(const StageInfo& stage) {
  // One cleared stage among the conditions is enough. A hidden one does not count, and without
  // conditions the answer is false.
  return std::ranges::any_of(stage.releaseConditionInfos, [&](const StageReleaseConditionInfo& condition) {
    const StageInfo* before = StageProgress::FindStage(AreaOf(stage), condition.releaseStageID);
    return before != nullptr && !before->hide && StageProgress::IsCleared(*before);
  });
}

}  // namespace

MapBoardStageTrainingGround::MapBoardStageTrainingGround(const StageInfo& stageInfo)
    : MapBoardStageBase(stageInfo, Info::Clear, KINDS) {}

void MapBoardStageTrainingGround::OnAwake() {
  MapBoardStageBase::OnAwake();
  SetName("MapBoardStageTrainingGround");
  CreateSprite(PrefabNames[0]);
  // Veil and lock belong to no row of KINDS, so they are hidden by name before the first Update
  // chooses what to show.
  for (const std::string_view part : {VEILED_PARTS[INDEX_OBJECT_CLOSE], BUTTON_LOCK}) f_sprite->Hide(part);
  Update(false);
  InitNumber();
  f_sprite->SetDrawPriority(PRIORITY_PEDESTAL);
  // Objects that may appear later get their priorities now as well, since the status can change
  // while the sprite stays. Kinds without an object of their own have empty names here.
  for (const std::string_view object :
       {f_partsNames[INDEX_OBJECT_OPEN], f_partsNames[INDEX_OBJECT_CLOSE], VEILED_PARTS[INDEX_OBJECT_CLOSE], BUTTON_LOCK}) {
    if (object.empty()) continue;
    SetDrawPriority(PRIORITY_SHADOW, {"shadow_0", object});
    SetDrawPriority(PRIORITY_OBJECT, {"monument_stand_0", object});
  }
}

bool MapBoardStageTrainingGround::ReleasedStage() const {
  // What the first stage of the area unlocks is open from the start, whatever the player's record
  // says.
  const auto& first = StageProgress::GetStages(AreaOf(f_stageInfo)).front()->unlockStageInfoList;
  if (std::ranges::find(first, &f_stageInfo) != first.end()) return true;
  const auto entity = StageEntity::Find(f_stageInfo);
  // The midnight after the release must have passed: a square released at 22:00 yesterday counts,
  // one released this morning does not until tomorrow.
  return entity != nullptr && entity->releaseDate > 0 &&
         WorkArea::GetUnixTimeOfNextDay(entity->releaseDate) <= Work().GetUnixTime();
}

// Looks

void MapBoardStageTrainingGround::UpdateStatus(bool setOpenEffectMode) {
  // What can be opened today is locked, the rest waits for a victory.
  if (setOpenEffectMode) f_status = Status::OpenEffectWait;
  else if (f_stageInfo.type == StageType::Item) f_status = StageProgress::IsCleared(f_stageInfo) ? Status::Open : Status::Close;
  else if (!StageProgress::IsReleased(f_stageInfo)) f_status = Status::Close;
  else if (StageProgress::IsUnlocked(f_stageInfo)) f_status = Status::Open;
  else f_status = IsReached(f_stageInfo) ? Status::Lock : Status::Close;
}

void MapBoardStageTrainingGround::UpdatePartsName() {
  const bool training = TrainingProgress::IsTraining(f_stageInfo), open = f_status == Status::Open;
  // While the opening effect is awaited, a square released today still counts as unknown, so the
  // veil stays on until the effect.
  const bool known = f_status == Status::OpenEffectWait ? ReleasedStage() : StageProgress::IsReleased(f_stageInfo);
  const PartsNames names = training && !known ? VEILED_PARTS : GetPartsNames();
  // The lock replaces the object of any kind. A start has only empty object names, so nothing
  // stands on it.
  f_objectPartsName = f_status == Status::Lock                             ? BUTTON_LOCK
                      : open || f_stageInfo.type == StageType::Start ? names[INDEX_OBJECT_OPEN]
                                                                           : names[INDEX_OBJECT_CLOSE];
  // Only trainings have a closed square. A closed box keeps its open one, as its other name is
  // empty.
  f_squarePartsName = names[!open && training ? INDEX_SQUARE_CLOSE : INDEX_SQUARE_OPEN];
}

void MapBoardStageTrainingGround::UpdateAnimation(bool setOpenEffectMode) {
  const PartsNames names = GetPartsNames();
  // A start has no object to animate.
  if (names[INDEX_OBJECT_OPEN].empty()) return;
  if (f_stageInfo.type == StageType::Item) return ShowItem(StageProgress::IsCleared(f_stageInfo) || IsReached(f_stageInfo));
  // Before its opening effect an object waits even if its stage is released already.
  const bool stands = !setOpenEffectMode && StageProgress::IsReleased(f_stageInfo);
  f_sprite->PlayAnimation(stands ? "normal" : "wait", names[INDEX_OBJECT_OPEN]);
}

void MapBoardStageTrainingGround::UpdateInfo(Info) {
  if (f_squarePartsName.empty()) return;
  const bool cleared = StageProgress::IsCleared(f_stageInfo);
  // Both marks are set each time, so exactly one of them is visible after a change.
  f_sprite->SetShown(cleared, {"check_open", f_squarePartsName});
  f_sprite->SetShown(!cleared, {"check_close", f_squarePartsName});
}

// Effects

void MapBoardStageTrainingGround::_Play() {
  switch (f_effectType) {
    // The short effect is for squares that were open before today, the full one for those that
    // open now.
    case EffectType::OpenStage: return PlayStageOpen(PrefabNames[ReleasedStage() ? 2 : 1]);
    case EffectType::OpenItem: return PlayItemOpen();
    // An effect that this square does not know ends at once, so that nobody waits for it.
    default: return EndEffect();
  }
}

}  // namespace Orvane
