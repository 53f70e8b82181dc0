#include "screens/home/Home.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/map/Map.h"
#include "ui/Footer.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view GROUND = "MenuPrefabs/Subs/sub_home_ground";
constexpr int32_t WIPE_DRAW_PRIORITY = 2004;

bool IsCleared(int32_t stageID) {
  const auto* levels = Work().serverSaveData->stageDictionary.Find(stageID);
  const auto* stage = levels == nullptr ? nullptr : levels->Find(Define::DifficultyLevel::Lv1);
  return stage != nullptr && (*stage)->firstClearDate > 0;
}

}  // namespace

// Life

void Home::OnAwake() {
  Menu::OnAwake();
  SetName("Home");
  ChangeMenuType(MenuType::Default);
  const auto addBar = [this]<class Bar>(engine::Ref<Bar>& place, int32_t childMenuNo) {
    if (place == nullptr) place = CreateChildMenu(AddTask(MakeTask<Bar>(), Work().main), childMenuNo);
  };
  addBar(Work().header, CHILD_MENU_HEADER);
  addBar(Work().footer, CHILD_MENU_FOOTER);
  addBar(Work().homeFooter, CHILD_MENU_HOMEFOOTER);
  Work().homeWipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_FOOTER, WIPE_DRAW_PRIORITY, true));
  Work().homeWipe->SetName("homeWipe");
}

void Home::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsPrefab(GROUND, this);
}

void Home::OnMenuSpriteSet() {
  MenuSprite* ground = SetData(GROUND, GROUP_GROUND, Define::CONTROL_MASK_UI);
  if (const StageInfo* stage = NextStage()) ground->SetText(stage->name, "text_stage");
}

void Home::OnUpdate() {
  Menu::OnUpdate();
  switch (GetPhase()) {
    case PHASE_LOAD: return OpenFirstScene();
    case PHASE_DIORAMA: return Diorama();
    case PHASE_EXIT: return End();
    default: return;
  }
}

void Home::OnDestroy() { Work().homeWipe = nullptr; }

void Home::OnBackKey() {
  if (HomeFooter* footer = Work().homeFooter; CanMenuTouch() && footer != nullptr && footer->IsSubMenuOpened()) {
    SOUND::SE().PLAY(Define::SE::Cancel);
    footer->CloseSub(false);
  }
}

// Scenes

void Home::OpenFirstScene() {
  const auto ready = [](const Menu* bar) { return !bar->IsLoading(); };
  if (IsLoading() || !ready(Work().header) || !ready(Work().footer) || !ready(Work().homeFooter)) return;
  OpenScene(f_nextScene);
}

void Home::OpenScene(Scene openScene) {
  if (openScene == f_currentScene) return SetHomeFooterButton();
  if (openScene == Scene::Story && f_currentScene != Scene::None) return OpenMap();
  f_currentScene = Scene::Diorama;
  SetHomeFooterButton();
  SetPhase(PHASE_DIORAMA);
}

void Home::SetHomeFooterButton(Scene scene) {
  using Button = HomeFooter::MainButton;
  HomeFooter* footer = Work().homeFooter;
  if (footer == nullptr) return;
  switch (scene) {
    case Scene::Story:
    case Scene::Multi:
    case Scene::League:
    case Scene::TrainingGround:
    case Scene::Rivalcrest:
    case Scene::ScoreAttack:
    case Scene::MiniConvention: return footer->SelectMainButton(Button::Game);
    case Scene::Team: return footer->SelectMainButton(Button::Team);
    case Scene::Diorama: return footer->SelectMainButton(Button::Home);
    case Scene::Gacha: return footer->SelectMainButton(Button::Shop);
    case Scene::Friend: return footer->SelectMainButton(Button::Friend);
    default: return;
  }
}

void Home::Diorama() {
  if (GetPhaseTime() == 0) {
    Open(GROUP_GROUND);
    Work().header->Open();
    Work().header->EnableButton(Header::Button::Num);
    Work().homeFooter->Open();
    Work().homeFooter->EnableButton();
    Work().loading->Close();
    if (Work().tips) Work().tips->Close(true);
    SOUND::BGM().PLAY(Define::BGM::Tutorial, 2);
  }
  // The tips cover the screen when they go.
  Wipe& wipe = *Work().wipe;
  if (!Work().tips && !wipe.IsPlaying() && wipe.GetPlayMode() == Wipe::PlayMode::Blank) wipe.FadeIn(Wipe::PlayTime::Normal);
}

// The way to the next match

/// The first that the player has not won yet, or the last of all.
StageInfo* Home::NextStage() {
  std::vector<StageInfo*> stages;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, Work().GetUnixTime())) {
    const RecordList<StageInfo>* list = area->GetStageInfoList(Define::DifficultyLevel::Lv1);
    if (list == nullptr) continue;
    std::ranges::copy_if(*list, std::back_inserter(stages), [](const StageInfo* stage) {
      return stage->category == StageCategory::Normal && (stage->type == Define::StageType::Match || stage->type == Define::StageType::Boss);
    });
  }
  std::ranges::sort(stages, {}, &StageInfo::ID);
  const auto next = std::ranges::find_if_not(stages, [](const StageInfo* stage) { return IsCleared(stage->ID); });
  return next != stages.end() ? *next : stages.empty() ? nullptr : stages.back();
}

void Home::OpenMap() {
  f_currentScene = Scene::Story;
  SetPhase(PHASE_STORY);
  Close(GROUP_GROUND);
  Work().homeFooter->Close();
  const StageInfo* next = NextStage();
  const int32_t areaID = Work().areaIDInMap < 0 && next != nullptr ? next->areaID : Work().areaIDInMap;
  f_map = CreateChildMenu(AddTask(MakeTask<Map>(areaID)), CHILD_MENU_STORY);
}

void Home::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  if (childMenuNo != CHILD_MENU_STORY) return;
  const int32_t exitCode = f_map->GetExitCode();
  f_map = nullptr;
  exitCode == Map::EXIT_CODE_GAME ? PlayMatch() : OpenScene(Scene::Diorama);
}

void Home::PlayMatch() {
  Work().wipe->FadeOut(Wipe::PlayTime::Normal);
  SetExitCode(EXIT_CODE_GAME);
  SetPhase(PHASE_EXIT);
}

void Home::End() {
  if (!Work().wipe->IsPlaying() && !Data::IsLoading() && !Work().tips) Exit();
}

}  // namespace Orvane
