#include "screens/map/MapSelect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "repository/PlayerData.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/Map.h"
#include "screens/map/MapDialogs.h"
#include "screens/map/SeriesSelect.h"
#include "screens/map/StageProgress.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::StageType;

namespace {
constexpr const char* HEADER = "MenuPrefabs/Subs/sub_trekkal_header";
constexpr const char* LIST = "MenuPrefabs/Subs/sub_trekkal_stages";
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_trekkal_stage";
constexpr int32_t GROUP_MENU = 0, GROUP_SCROLL = 1;

bool LeadsOn(const StageInfo& stage) { return stage.type == StageType::AreaMovementNext || stage.type == StageType::AreaMovementBack; }
bool IsOpen(const StageInfo& stage) {
  const StageEntity* entity = StageProgress::FindEntity(stage);
  return entity != nullptr && entity->releaseDate > 0 && entity->unlockDate > 0;
}
}  // namespace

void MapSelect::OnAwake() {
  SubScreen::OnAwake();
  SetName("MapSelect");
  DisableBase();
  StageProgress::Enter(f_areaInfo);
  CheckEffect();
  std::ranges::copy_if(StageProgress::GetStages(f_areaInfo, Work().GetDifficultyLevel(f_areaInfo.series)), std::back_inserter(f_stages),
                       [](const StageInfo* stage) { return !stage->hide && (StageProgress::IsPlayed(*stage) || LeadsOn(*stage)); });
}

void MapSelect::OnLoad() {
  resourceLoader()->LoadRsPrefab({HEADER, LIST, ROW}, this);
  if (!f_stages.empty()) Data::LoadGroupOfTeam(f_stages.front()->category, f_areaInfo.ID);
}

void MapSelect::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({HEADER, LIST}, GROUP_MENU, 1);
  sprites[0]->SetText(f_areaInfo.name, "text_area");
  sprites[0]->SetNumberValue(f_areaInfo.sort, AlignmentType::Center, true, "number_area");
  for (const engine::Ref<MenuSprite>& row : SetData(std::vector<std::string_view>(f_stages.size(), ROW), GROUP_SCROLL))
    sprites[1]->AddScrollItem(row, "scroll_view");
  sprites[1]->SetScrollItemMax(static_cast<int32_t>(f_stages.size()), "scroll_view");
  SOUND::BGM().PLAY(Define::BGM::Trekkal, 2);
  PlayEffect();
}

void MapSelect::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || static_cast<size_t>(index) >= f_stages.size()) return;
  const StageInfo& stage = *f_stages[static_cast<size_t>(index)];
  row->SetText(stage.name, "text_stage");
  row->SetShown(StageProgress::IsCleared(stage), "guide");
  row->SetImage("guide_mini_clear", "guide");
  row->SetShown(!IsOpen(stage), "closed");
}

void MapSelect::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo == GROUP_MENU && Work().footer != nullptr) Work().footer->Open(Footer::Button::Back);
}

void MapSelect::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo == GROUP_MENU && Work().footer != nullptr) Work().footer->Close();
}

void MapSelect::OnClosed(int32_t groupNo) {
  SubScreen::OnClosed(groupNo);
  if (groupNo == GROUP_MENU) Exit();
}

// What has happened

void MapSelect::CheckEffect() {
  WorkArea& work = Work();
  AreaEntity& area = *work.serverSaveData->areaDictionary[f_areaInfo.ID];
  const StageInfo* selected = StageProgress::FindStage(f_areaInfo, work.selectedTrekkalStageID);
  const bool cleared = std::exchange(work.stageFirstCleared, false);
  if (area.releaseDate < 1) {
    area.releaseDate = work.GetUnixTime();
    if (work.network != nullptr) work.network->playerData().Update(work.serverSaveData->areaDictionary);
    if (!StageProgress::IsFullyOpen(f_areaInfo)) f_effectQueue.push_back(MapTelop::Type::AreaOpen);
  } else if (cleared && selected != nullptr && selected->clearFlag && f_areaInfo.series != Define::Series::Tutorial) {
    f_effectQueue.push_back(MapTelop::Type::AreaClear);
    if (f_areaInfo.seriesCleared) f_effectQueue.push_back(MapTelop::Type::SeriesClear);
  }
}

void MapSelect::PlayEffect() {
  if (f_effectQueue.empty()) return Open();
  f_child = CreateChildMenu(AddTask(MakeTask<MapTelop>(f_effectQueue.front(), f_areaInfo.ID)), CHILD_TELOP);
  f_effectQueue.pop_front();
}

// What the player touches

void MapSelect::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (itemIndex < 0 || static_cast<size_t>(itemIndex) >= f_stages.size()) return;
  const StageInfo& stage = *f_stages[static_cast<size_t>(itemIndex)];
  if (!IsOpen(stage) || (LeadsOn(stage) && stage.areaMovementID < 1)) {
    f_child = CreateChildMenu(AddTask(MakeTask<AreaLockDialog>(f_areaInfo.series)), CHILD_AREA_LOCK_DIALOG);
    return;
  }
  Work().selectedTrekkalStageID = stage.ID;
  if (LeadsOn(stage)) return Leave(stage.areaMovementID);
  Work().gameInfo = std::make_shared<GameInfo>(stage.ID, stage.difficultyLevel);
  Leave(Map::EXIT_CODE_GAME);
}

void MapSelect::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_series") OpenSeriesSelect();
  if (buttonName == "button_area") OpenAreaSelect();
}

void MapSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Every screen hears the bar; the button is that of the one in front.
  if (button == Footer::Button::Back && GetNumChildMenus() == 0) Leave(Map::EXIT_CODE_HOME_MENU);
}

void MapSelect::Leave(int32_t exitCode) {
  if (std::exchange(f_left, true)) return;
  SetExitCode(exitCode);
  DisableAllButton();
  Close();
}

// What lies in front

void MapSelect::OpenSeriesSelect() {
  Hide(GROUP_MENU);
  f_child = CreateChildMenu(AddTask(MakeTask<SeriesSelect>(false)), CHILD_SERIES_SELECT);
}

void MapSelect::OpenAreaSelect() {
  Hide(GROUP_MENU);
  AreaSelect* places = AddTask(MakeTask<AreaSelect>(false));
  places->SetSeriesID(Work().localSaveData->area.selectedSeriesID);
  f_child = CreateChildMenu(places, CHILD_AREA_SELECT);
}

void MapSelect::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  const int32_t exitCode = f_child->GetExitCode();
  f_child = nullptr;
  if (childMenuNo == CHILD_TELOP) return PlayEffect();
  if (childMenuNo == CHILD_SERIES_SELECT && exitCode == SeriesSelect::EXIT_CODE_CHANGE) {
    f_seriesSelected = true;
    return OpenAreaSelect();
  }
  if (childMenuNo == CHILD_AREA_SELECT) {
    if (exitCode > AreaSelect::EXIT_CODE_SERIES) return Leave(exitCode);
    if (std::exchange(f_seriesSelected, false) || exitCode == AreaSelect::EXIT_CODE_SERIES) return OpenSeriesSelect();
  }
  Return();
}

void MapSelect::Return() {
  Show(GROUP_MENU);
  if (Work().footer != nullptr) Work().footer->Open(Footer::Button::Back);
  EnableAllButton();
}

}  // namespace Orvane
