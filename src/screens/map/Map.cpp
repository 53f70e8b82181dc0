/*
 * Shows one area at a time through a child MapSelect and replaces it when the child exits. An exit
 * code from 1 to 6 ends the map and is passed on; another is taken as the ID of the next area, so
 * area IDs must lie outside that range. If no area was found by the start, the map exits towards
 * home.
 */
#include "screens/map/Map.h"

#include "assets/Resource.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/home/Home.h"
#include "screens/map/MapSelect.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {
int32_t LastAreaID() {
  // The area of the selected stage goes before the saved one; a saved ID of 0 or less gives way to
  // the constant.
  if (const StageInfo* stage = Data::GetStageInfo(Choices().selectedTrekkalStageID, Define::DifficultyLevel::Lv1))
    return stage->areaID;
  const int32_t saved = Work().localSaveData->area.selectedAreaID();
  return saved > 0 ? saved : Define::TUTORIAL_1_AREA_ID;
}
}  // namespace

Map::Map(int32_t areaID) { GoTo(areaID < 0 ? LastAreaID() : areaID); }

void Map::GoTo(int32_t areaID) {
  AreaInfo* area = Data::GetAreaInfo(areaID);
  // An unknown ID keeps the present area, so after a child's exit the same place opens again.
  if (area == nullptr) return;
  AreaInfo* earlier = StageProgress::FindEarlierArea(*area);
  f_areaInfo = earlier != nullptr ? earlier : area;
}

int32_t Map::GetAreaID() const { return f_areaInfo != nullptr ? f_areaInfo->ID : -1; }
bool Map::IsBusy() const { return f_mapSelect == nullptr || f_mapSelect->IsBusy(); }

void Map::OnAwake() {
  SubScreen::OnAwake();
  SetName("Map");
}

void Map::OnStart() {
  SubScreen::OnStart();
  f_areaInfo != nullptr ? CreateMap() : Exit(EXIT_CODE_HOME_MENU);
}

void Map::CreateMap() {
  auto& settings = Work().localSaveData->area;
  if (StageProgress::IsEventSeries(f_areaInfo->series) || f_areaInfo->series == Define::Series::StrongEnemy) {
    // Saved apart, so that these areas don't overwrite the one that LastAreaID reads.
    settings.selectedEventAreaID = f_areaInfo->ID;
  } else {
    settings.selectedSeriesID = f_areaInfo->seriesID;
    settings.selectedAreaID() = f_areaInfo->ID;
  }
  Work().localSaveData->Save(true);
  Choices().areaIDInMap = f_areaInfo->ID;
  // Whoever comes back from the team finds the same place.
  if (Screens().home != nullptr) Screens().home->ChangePrevOption(f_areaInfo->ID);
  f_mapSelect = CreateChildMenu(AddTask(MakeTask<MapSelect>(*f_areaInfo)), MENU_MAP_SELECT);
}

void Map::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // Read before the reference to the child is dropped.
  const int32_t exitCode = f_mapSelect->GetExitCode();
  f_mapSelect = nullptr;
  Resource::UnloadUnusedAssets();
  if (exitCode >= EXIT_CODE_GAME && exitCode <= EXIT_CODE_LAST) return Exit(exitCode);
  GoTo(exitCode);
  CreateMap();
}

}  // namespace Orvane
