/*
 * Shows the box of an area while something loads, opened or closed by the player's progress.
 * OnLoad requests model and texture, and OnLoaded builds the box from them through StageBoard.
 */
#include "screens/map/StoryTips.h"

#include "assets/ResourceLoader.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/map/StageBoard.h"

namespace Orvane {

// An unknown number falls back to the first tutorial area, as the later methods use the pointer
// unchecked.
StoryTips::StoryTips(int32_t areaNo) : f_areaInfo(Data::GetAreaInfo(areaNo)) {
  if (f_areaInfo == nullptr) f_areaInfo = Data::GetAreaInfo(Define::TUTORIAL_1_AREA_ID);
}

void StoryTips::OnLoad() {
  Tips::OnLoad();
  resourceLoader()->LoadRsPrefab(StageBoard::BackGroundName(*f_areaInfo), this, LOAD_PRIORITY_HIGHEST);
  resourceLoader()->LoadRsTexture(StageBoard::BoxTextureName(*f_areaInfo), this, LOAD_PRIORITY_HIGHEST);
}

void StoryTips::OnLoaded() {
  Tips::OnLoaded();
  Model* box = StageBoard::AddBackGround(*f_areaInfo, *this);
  box->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  const auto* area = Work().serverSaveData->areaDictionary.Find(f_areaInfo->ID);
  // An area without an entry, or with a release date of 0, counts as unopened.
  box->PlayAnimation(area != nullptr && (*area)->releaseDate != 0 ? "opened" : "unopened");
  // The map brings a camera and a light of its own.
  if (engine::SceneObject* view = box->GetGameObject("tips")) view->SetActive(true);
  InitCamera(box->GetGameObject("tips_camera"), true);
  InitLight(box->GetGameObject("tips_light"));
}

}  // namespace Orvane
