/*
 * Adapts the general StageBoard to one area of the story: the overrides choose its squares and
 * routes, and the other methods pass looks, textures and arrows on to the squares in
 * f_mapStageInfoList. Progress is asked of StageProgress each time and not kept here, so arrows
 * have to be set again after it changes. UpdateStage lets the base class work first and then
 * prepares the picture and the routes of the stage whose unlock condition was met.
 */
#include "screens/map/MapBoard.h"

#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/map/MapTelop.h"
#include "screens/map/StageSquareEffects.h"

namespace Orvane {

using Define::DifficultyLevel;
using Define::Series;
using Define::StageType;

MapBoard::MapBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback) : StageBoard(areaInfo, std::move(callback)) {}
MapBoard::~MapBoard() = default;

// Only the story dots are named, because GetLineType gives out no training ground type.
std::vector<std::string_view> MapBoard::GetLayoutNames() const {
  return {MapBoardLine::PREFAB_NAME_STORY, MapBoardStageStory::GetLayoutName(f_areaInfo.series),
          FigureLandingEffect::FILE_NAME_EFFECT, StageUnlockEffect::FILE_NAME, OpenItemEffect::FILE_NAME};
}

engine::Own<MapBoardStageBase> MapBoard::CreateSquare(const StageInfo& stage) const {
  // The tutorial shows Clear whatever was saved. Elsewhere 1 gives Velquin and any other number
  // TeamPower.
  const Info info = f_areaInfo.series == Series::Tutorial          ? Info::Clear
                    : Work().localSaveData->area.showInfoType == 1 ? Info::Velquin
                                                                   : Info::TeamPower;
  // ForSquares and GetLockType cast to this type without a check, so no other kind of square may
  // be made here.
  return engine::Own<MapBoardStageBase>(MakeTask<MapBoardStageStory>(stage, info, Work().GetUnixTime()));
}

MapBoardLine::Type MapBoard::GetLineType(const StageInfo&, const StageInfo& to) const {
  // The target alone decides: a route from a secret stage back to an ordinary one has the default
  // look.
  const bool secret = to.type == StageType::Secret || to.type == StageType::SecretEntrance || to.type == StageType::SecretExit;
  return secret ? MapBoardLine::Type::StoryMap_Secret : MapBoardLine::Type::StoryMap_Default;
}

int32_t MapBoard::selectedStageID() const { return Choices().selectedTrekkalStageID; }

void MapBoard::OnCloseUp(bool begins) {
  SetTextureSizeCharacterThumbnail(begins ? Define::TextureSize::X512 : Define::TextureSize::X256);
  if (begins) HideArrow();
}

// Squares

template <class F>
void MapBoard::ForSquares(F f) const {
  for (const MapStageInfo& entry : f_mapStageInfoList) f(static_cast<MapBoardStageStory&>(*entry.stageSprite));
}

MapBoardStageStory::LockType MapBoard::GetLockType(int32_t stageID) const {
  const auto* stage = static_cast<const MapBoardStageStory*>(GetStageSprite(stageID));
  return stage != nullptr ? stage->GetLockType() : MapBoardStageStory::LockType::None;
}

void MapBoard::SetStageSpriteInfo(Info infoType) {
  ForSquares([=](MapBoardStageStory& square) { square.UpdateInfo(infoType); });
}
void MapBoard::UpdateStageSpriteInfo(Info infoType) {
  const DifficultyLevel level = Work().GetDifficultyLevel(f_areaInfo.series);
  ForSquares([=](MapBoardStageStory& square) {
    if (infoType == Info::TeamPower) square.UpdateTeamParam();
    if (infoType == Info::Velquin) square.UpdateVelquin();
    square.UpdateStamp(level);
    square.SetTexture(Define::TextureSize::X256);
  });
  // ShowArrow only adds arrows, so those of the former difficulty must go first.
  HideArrow();
  ShowArrow(level);
}
void MapBoard::SetTextureSizeCharacterThumbnail(Define::TextureSize textureSize) {
  ForSquares([=](MapBoardStageStory& square) { square.SetTexture(textureSize); });
}

// Arrows

void MapBoard::HideArrow() {
  for (const MapStageInfo& entry : f_mapStageInfoList) entry.stageSprite->HideArrow();
}

void MapBoard::ShowArrow(DifficultyLevel difficultyLevel) {
  if (StageProgress::IsFullyOpen(f_areaInfo)) return;
  // A sign leads from the first match to the stories. The lessons can wait.
  if (f_areaInfo.series == Series::Tutorial && StageProgress::IsStoryNext()) return;
  // In Series1 a released, uncleared stage also needs a visible, cleared stage among its release
  // conditions. For an empty list any_of gives false, so a stage without conditions gets no arrow
  // there.
  const auto isNext = [&](const StageInfo& stage) {
    if (stage.hide || !StageProgress::IsReleased(stage) || StageProgress::IsCleared(stage)) return false;
    if (f_areaInfo.series != Series::Series1) return true;
    return !StageProgress::CleaerdDifficulyLevel(stage) &&
           std::ranges::any_of(stage.releaseConditionInfos, [&](const StageReleaseConditionInfo& condition) {
             const StageInfo* before = StageProgress::FindStage(f_areaInfo, condition.releaseStageID);
             return before != nullptr && !before->hide && StageProgress::IsCleared(*before);
           });
  };
  bool shown = false;
  if (difficultyLevel == DifficultyLevel::Lv1) {
    for (const MapStageInfo& entry : f_mapStageInfoList) {
      if (!isNext(*entry.stageInfo)) continue;
      entry.stageSprite->ShowArrow();
      shown = true;
    }
  }
  // The way to the next area is marked only when no stage was. At a level other than Lv1 that is
  // at once the case, as the loop is skipped.
  if (shown) return;
  for (const MapStageInfo& entry : f_mapStageInfoList)
    if (entry.stageInfo->type == StageType::AreaMovementNext) entry.stageSprite->ShowArrow();
}

// What the player has reached

void MapBoard::UpdateStage(bool setupStageOpenAnimation) {
  StageBoard::UpdateStage(setupStageOpenAnimation);
  if (Choices().unlockConditionSatisfiedStageID == 0) return;
  // A fresh value also empties the sprite list; a sprite left in it could make
  // SetupUnlockCondition take the stage for one already prepared.
  if (!setupStageOpenAnimation) f_openStageInfo = {.ID = selectedStageID()};
  SetupUnlockCondition();
}

/// What the player has achieved in the match has opened a hidden way.
void MapBoard::SetupUnlockCondition() {
  MapStageInfo* opened = FindByID(Choices().unlockConditionSatisfiedStageID);
  if (opened == nullptr ||
      std::ranges::find(f_openStageInfo.stageSpriteList, opened->stageSprite) != f_openStageInfo.stageSpriteList.end())
    return;
  if (opened->cutSprite != nullptr) {
    f_openStageInfo.cutSprite = opened->cutSprite;
    opened->cutSprite->PlayAnimation(MapBoardCut::AnimationType::Lock);
  }
  // A hidden stage has its picture locked but gets no routes.
  if (opened->stageInfo->hide) return;
  for (const StageReleaseConditionInfo& condition : opened->stageInfo->releaseConditionInfos) {
    MapStageInfo* before = FindByID(condition.releaseStageID);
    if (before == nullptr) continue;
    // Routes are kept with the stage they start from, so each is looked up there by its target. A
    // condition without such a route is passed over.
    const auto line = std::ranges::find(before->lineInfoList, opened->stageInfo, &LineInfo::connectStageInfo);
    if (line != before->lineInfoList.end()) SetupLine(*line, *opened, true);
  }
}

}  // namespace Orvane
