/*
 * Shows one scene at a time as the child menu `f_mainMenu`, between bars and wipes that are shared
 * through the work area. A wish for another scene passes from `OpenScene`, by way of a save where
 * the old scene needs one, to `OpenSceneSub` and `ActScene`; from there phases carry it on, a step
 * each update, through `ChangeScene` and `EnterScene` to `ShowScene`. `f_request` holds the wish
 * until the save answers, `f_next` until the cover is closed, and then it becomes `f_current`.
 * Scenes that end by themselves report to `OnSceneExited`, which may end home through `End` and
 * `UpdateExit`.
 */
#include "screens/home/Home.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamEntity.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/HomeScreens.h"
#include "screens/map/Map.h"
#include "screens/map/MapTelop.h"
#include "screens/map/StoryTips.h"
#include "screens/online/FriendBattleRequestNotify.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/ScreenStack.h"
#include "ui/Screens.h"
#include "ui/SubScreen.h"
#include "ui/Tips.h"

#include <algorithm>

namespace Orvane {

using HomeScreens::SceneDoor;

namespace {

/// What the end of a scene's screen means: home ends as well, with the last number, or shows another scene.
struct MatchExit {
  Home::Scene scene;
  int32_t exitCode, homeExitCode;
};
// Searched before `SCENE_EXITS`, with scene and code together as the key: 1 from the league ends
// home, while 1 from `Multi` is not listed here and leads to the story by the other table.
constexpr MatchExit MATCH_EXITS[] = {
    {Home::Scene::Story, Map::EXIT_CODE_GAME, Home::EXIT_CODE_GAME}, {Home::Scene::Story, 6, Home::EXIT_CODE_DOWNLOAD},
    {Home::Scene::Multi, 3, Home::EXIT_CODE_MULTI}, {Home::Scene::Gacha, 5, Home::EXIT_CODE_DOWNLOAD},
    {Home::Scene::TrainingGround, 1, Home::EXIT_CODE_TRAINING_GROUND}, {Home::Scene::DailyStage, 1, Home::EXIT_CODE_DAILY},
    {Home::Scene::League, 1, Home::EXIT_CODE_LEAGUE}, {Home::Scene::Rivalcrest, 1, Home::EXIT_CODE_RIVAL_CREST},
    {Home::Scene::ScoreAttack, 1, Home::EXIT_CODE_SCORE_ATTACK}, {Home::Scene::MiniConvention, 1, Home::EXIT_CODE_MINI_CONVENTION},
};
struct SceneExit {
  Home::Scene scene;
  int32_t exitCode;
  Home::Scene next;
};
constexpr SceneExit SCENE_EXITS[] = {
    {Home::Scene::Story, 3, Home::Scene::Team}, {Home::Scene::Story, 4, Home::Scene::Multi}, {Home::Scene::Story, 5, Home::Scene::Gacha},
    {Home::Scene::Multi, 0, Home::Scene::Diorama}, {Home::Scene::Multi, 1, Home::Scene::Story}, {Home::Scene::Multi, 2, Home::Scene::Team},
};

/// The place that opens with a title of its own: an event that the player has not been to.
bool IsFirstVisitToEvent(int32_t areaID) {
  const AreaInfo* area = Data::GetAreaInfo(areaID);
  if (area == nullptr || !StageProgress::IsEventSeries(area->series)) return false;
  const auto* entity = Work().serverSaveData->areaDictionary.Find(areaID);
  // An entry alone does not prove a visit: with a release date of 0 or less the event still counts
  // as new, just as with no entry.
  return entity == nullptr || (*entity)->releaseDate <= 0;
}

// Both are asked because `ActScene` covers with one or the other, depending on the scene.
bool IsWipePlaying() { return Work().homeWipe->IsPlaying() || Work().wipe->IsPlaying(); }

}  // namespace

// Life

void Home::OnAwake() {
  Menu::OnAwake();
  SetName("Home");
  ChangeMenuType(MenuType::Default);
  WorkArea::CheckStadiumUnlock();
  DisableButtonAtOpened();
  // A bar that already stands is kept as it is; only an empty place gets a new one. New bars hang
  // under the main task, not under home.
  const auto addBar = [this]<class Bar>(engine::Ref<Bar>& place, int32_t childMenuNo) {
    if (place == nullptr) place = CreateChildMenu(AddTask(MakeTask<Bar>(), Work().main), childMenuNo);
  };
  addBar(Work().header, CHILD_MENU_HEADER);
  addBar(Work().footer, CHILD_MENU_FOOTER);
  addBar(Work().homeFooter, CHILD_MENU_HOMEFOOTER);
  // Unlike the bars, this wipe is made anew with each home, and `OnDestroy` empties its place
  // again.
  Work().homeWipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_FOOTER, Define::DRAW_PRIORITY_HOME_WIPE, true));
  Work().homeWipe->SetName("homeWipe");
  Screens().friendBattleRequestNotify = AddTask(MakeTask<FriendBattleRequestNotify>(FriendBattleRequestNotify::Direction::Up));
  CheckPlumwoodCollabo();
}

/// While a certain guest is in town, every team stands in its room, once.
void Home::CheckPlumwoodCollabo() {
  constexpr int32_t EVENTS[] = {501023000, 501024000}, ROOM = 341000100;
  bool& done = Work().localSaveData->diorama.plumwoodCollaboDone;
  const auto isOpen = [](int32_t eventID) {
    const EventInfo* event = Data::GetEventInfo(eventID);
    return event != nullptr && event->IsOpening(0);
  };
  // With neither event open the mark stays unset, so a later call, at the next start of home or
  // the next entry to the diorama, can still do the work.
  if (done || std::ranges::none_of(EVENTS, isOpen)) return;
  ServerSaveData& player = *Work().serverSaveData;
  // Added only if the player lacks it, so that an entry already there is not replaced.
  if (!player.homeBackGroundDictionary.Contains(ROOM))
    player.homeBackGroundDictionary.Add(ROOM, std::make_shared<HomeBackGroundEntity>(ROOM));
  for (const auto& [no, team] : player.teamDictionary) team->bgID = ROOM;
  // Set before saving, so that the mark is part of what is written. From then on a team that is
  // given another room keeps it.
  done = true;
  Work().localSaveData->Save(true);
}

void Home::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  LoadSideMenus();
  const AreaInfo* area = Data::GetAreaInfo(Work().localSaveData->area.selectedAreaID());
  // A selected area that the master data does not know leaves the sounds as they are.
  if (f_next.scene != Scene::League && area != nullptr) SOUND::SOUND_GROUP_SET(area->soundSetID);
}

// The phases of home itself each end the update with their own step. In a scene's phase
// `ShowScene` runs at every update: it first builds the screen and later uncovers it.
void Home::OnUpdate() {
  Menu::OnUpdate();
  switch (GetPhase()) {
    case PHASE_LOAD: return OpenFirstScene();
    case PHASE_TELOP: return PlayTelop();
    case PHASE_PHASE_CHANGE: return ChangeScene();
    case PHASE_TIPS_OPEN: return OpenTips();
    case PHASE_EXIT: return UpdateExit();
    default:
      if (const SceneDoor* door = HomeScreens::FindByPhase(GetPhase())) ShowScene(*door);
      LeadBeginner();
      UpdateBattleNotifyMark();
  }
}

void Home::OnDestroy() { Work().homeWipe = nullptr; }

void Home::Lock(Task* owner) {
  // Reaches only the screen of the present scene; while there is none, the call has no effect.
  if (f_mainMenu != nullptr) f_mainMenu->Lock(owner);
}

void Home::Unlock(Task* owner) {
  if (f_mainMenu != nullptr) f_mainMenu->Unlock(owner);
}

// The way to another scene: what the player has changed is saved, the screen is covered, the old scene ends, the new one
// comes, and once it stands it is uncovered.

void Home::OpenFirstScene() {
  const auto ready = [](const Menu* bar) { return !bar->IsLoading(); };
  // Nothing is lost by leaving here: the phase stays at loading, and the next update asks again.
  if (IsLoading() || !ready(Work().header) || !ready(Work().footer) || !ready(Work().homeFooter)) return;
  // With no scene to leave there is nothing to save, so this runs through `OpenSceneSub` at once.
  // If the scene was refused, `f_current` is still `None` on the next line, and the diorama takes
  // its place.
  OpenScene(f_next.scene, f_next.option);
  if (f_current.scene == Scene::None) OpenScene(Scene::Diorama);
}

// `Title` needs no door: `OpenSceneSub` answers it by ending home before any door is looked up.
bool Home::HasScreen(Scene scene) { return scene == Scene::Title || HomeScreens::IsOpen(HomeScreens::Find(scene)); }

// Asks for a scene, which may be refused now or after the save. An option of -1 means no
// particular choice, `forced` lets the present scene be opened afresh, and `notPreventBySub` goes
// ahead despite an open sub dialog or sub menu.
void Home::OpenScene(Scene openScene, int32_t option, bool forced, bool notPreventBySub) {
  if (Screens().otherMenu != nullptr || Screens().figureView != nullptr || f_yesNoDialog != nullptr || !HasScreen(openScene))
    return RefuseScene();
  constexpr Scene KEEPS_GACHA[] = {Scene::Story,      Scene::Gacha,       Scene::League,
                                   Scene::Rivalcrest, Scene::ScoreAttack, Scene::MiniConvention};
  if (std::ranges::find(KEEPS_GACHA, openScene) == std::end(KEEPS_GACHA)) Choices().gachaID = 0;
  SetHomeFooterButton(openScene);
  // Kept in a member because the save answers later, and its callback brings nothing but home
  // itself.
  f_request = {{openScene, option}, forced, notPreventBySub};
  Flags().enableCheckLoginMission = false;
  // The phase tells which scene is being left. Without a door for it, a save function or a
  // standing screen, there is nothing to wait for.
  const SceneDoor* left = HomeScreens::FindByPhase(GetPhase());
  if (left == nullptr || left->save == nullptr || f_mainMenu == nullptr) return OpenSceneSub();
  // Keeps the player from touching the menu while the save is under way. `RefuseScene` or the end
  // of `Uncover` allows it again.
  DisableMenuTouch();
  left->save();
  // Whatever comes of it: failures have had their dialogs.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) { OpenSceneSub(); }), 0);
}

// Takes back what a request has already changed, touch and footer, so that the present scene can
// go on.
void Home::RefuseScene() {
  EnableMenuTouch();
  SetHomeFooterButton();
  Work().homeFooter->EnableButton();
}

void Home::OpenSceneSub() {
  const Scene scene = f_request.scene;
  // Asked only after the save, so that a dialog or menu that opened while waiting also holds the
  // change back.
  if (!f_request.notPreventBySub && (f_subDialog != nullptr || f_subMenu != nullptr)) return RefuseScene();
  if (scene == Scene::Title) {
    DisableAllButton();
    return End(EXIT_CODE_TITLE);
  }
  DisableMenuTouch();
  ApplyOption(f_request);
  HomeFooter& homeFooter = *Work().homeFooter;
  homeFooter.ResetRenderLayer();
  homeFooter.CloseSub(false);
  if (Choices().interruptedStageID == -1) {
    Work().homeWipe->ResetRenderLayer();
    Work().homeWipe->ResetDrawPriority();
  }
  if (scene != Scene::Gacha) Choices().gachaID = -1;
  // The first scene has nothing to cover or clear away, so its phase is set directly, past
  // `ActScene` and `EnterScene`; a story that comes first therefore has neither telop nor tips
  // here.
  if (f_current.scene == Scene::None) {
    f_current = f_request;
    SetPhase(HomeScreens::Find(scene)->phase);
  } else if (scene != f_current.scene || f_request.forced) {
    Work().footer->Close();
    ActScene(f_request);
  } else {
    RefuseScene();
  }
}

// Hands the option to the place where the scene's screen looks for it. With -1 the earlier choice
// stays, so story with -1 keeps the last area; only `Gacha` takes over the -1 as well.
void Home::ApplyOption(const Place& place) {
  const bool chosen = place.option != -1;
  switch (place.scene) {
    case Scene::Gacha: Choices().gachaID = place.option; break;
    case Scene::Story: if (chosen) Choices().areaIDInMap = place.option; break;
    case Scene::League:
    case Scene::Rivalcrest:
    case Scene::MiniConvention: if (chosen) Choices().homeSelectRankingID = place.option; break;
    case Scene::ScoreAttack: if (chosen) Choices().homeSelectScoreAttackID = place.option; break;
    case Scene::TrainingGround: if (chosen) Choices().areaIDInTrainingGround = place.option; break;
    default: break;
  }
}

// Begins to cover the old scene, which stays beneath without control until `ChangeScene` removes
// it.
void Home::ActScene(const Place& place) {
  SetHomeFooterButton(place.scene);
  DisableAllButton();
  if (f_mainMenu != nullptr) f_mainMenu->DisableControl();
  f_next = place;
  SetPhase(PHASE_PHASE_CHANGE);

  WorkArea& work = Work();
  if (place.scene == Scene::Story) {
    // An area that is unknown or cannot be used now, such as one remembered from earlier, gives
    // way to the first tutorial.
    const AreaInfo* area = Data::GetAreaInfo(Choices().areaIDInMap);
    if (area == nullptr || !area->CanUse(0)) Choices().areaIDInMap = Define::TUTORIAL_1_AREA_ID;
    Choices().changeAreaID = Choices().areaIDInMap;
  }
  const bool story = place.scene == Scene::Story, training = place.scene == Scene::TrainingGround;
  const int32_t areaID = training ? Choices().areaIDInTrainingGround : Choices().areaIDInMap;
  const bool firstVisit = (story || training) && IsFirstVisitToEvent(areaID);
  if (firstVisit) SOUND::BGM().STOP(2);
  const AreaInfo* ground = Data::GetAreaInfo(areaID);
  // Chooses the wipe. An ordinary story area takes the common one, and so does training on an area
  // that is unknown or of another series; an event seen for the first time in the story takes
  // home's own, like the remaining scenes.
  const bool everywhere =
      (story && !firstVisit) || (training && (ground == nullptr || ground->series != Define::Series::TrainingGround));
  if (everywhere) work.wipe->FadeOut(Wipe::PlayTime::LittleFast);
  else work.homeWipe->WipeOut(Wipe::PlayTime::LittleFast, Color::black(), {}, Wipe::Type::Normal, !firstVisit);
}

void Home::ChangeScene() {
  WorkArea& work = Work();
  work.homeFooter->DisableButton();
  // Until the cover is closed, each update ends here. Clearing away any sooner would show the old
  // scene coming apart.
  if (IsWipePlaying()) return;
  work.header->CloseSub();
  CloseMenu();
  if (PlayerTeamCard* card = Screens().playerTeamCard) {
    card->Close();
    card->Hide();
  }
  work.homeFooter->CloseSub(true);
  // The member is emptied before the exit, so that whatever the exit sets off no longer finds a
  // sub menu.
  if (f_subMenu != nullptr) std::exchange(f_subMenu, nullptr)->Exit();
  ForgetFunctions();
  ScreenStack::Clear();
  work.footer->Close();
  HideBaseAll();
  if (f_mainMenu != nullptr) f_mainMenu->Exit(-1);
  work.effect->CancelAll();
  // Moves the places on by one: from the diorama to the team, `f_prev` becomes the diorama and
  // `f_current` the team. `EnterScene` reads `f_current`, so this must come first.
  f_prev = std::exchange(f_current, f_next);
  SetHomeFooterButton();
  EnterScene();
}

// Only the story takes a detour before its own phase: the telop for an event not yet visited, the
// tips otherwise. The look-up of the door relies on `OpenScene` having turned away scenes without
// one.
void Home::EnterScene() {
  if (f_current.scene == Scene::Diorama) CheckPlumwoodCollabo();
  if (f_current.scene == Scene::Story)
    return SetPhase(IsFirstVisitToEvent(Choices().areaIDInMap) ? PHASE_TELOP : PHASE_TIPS_OPEN);
  SetPhase(HomeScreens::Find(f_current.scene)->phase);
}

// Runs at each update but makes the tips only once. The footer goes when they are fully open, and
// they stay until `Uncover` is done with them.
void Home::OpenTips() {
  if (!Work().tips) Work().tips = AddTask(MakeTask<StoryTips>(Choices().areaIDInMap), Work().main);
  if (!Work().tips->IsOpened()) return;
  Work().homeFooter->Close();
  SetPhase(HomeScreens::Find(f_current.scene)->phase);
}

void Home::PlayTelop() {
  // Phase time 0 is the first update of the phase, so the bars close and the effect starts just
  // once; later updates only wait for its end.
  if (GetPhaseTime() == 0) {
    Work().header->Close();
    Work().homeFooter->Close();
    f_telopEffect = AddTask(MakeTask<MapTelop>(MapTelop::Type::TeamStoryStart, Choices().areaIDInMap));
  } else if (f_telopEffect == nullptr || f_telopEffect->IsExited()) {
    f_telopEffect = nullptr;
    SetPhase(HomeScreens::Find(f_current.scene)->phase);
  }
}

void Home::ShowScene(const SceneDoor& door) {
  if (f_mainMenu != nullptr) return Uncover();
  // Whatever a scene begins with is to be seen.
  if (const Tips* tips = Work().tips; tips != nullptr && !tips->IsRead()) return;
  // Tells `Uncover` that its work is still to be done. Set before the screen is made, so that a
  // screen uncovering itself can have the last word.
  f_covered = true;
  if (SubScreen* screen = door.open != nullptr ? door.open(*this) : nullptr) {
    f_mainMenu = CreateChildMenu(screen, door.childMenuNo);
    f_wipeEnable = true;
  } else {
    // Nothing to show there: no player shall stand in the dark.
    f_current = {Scene::Diorama};
    // Setting the phase is enough: the next update finds the diorama's door and comes back here
    // with it.
    SetHomeFooterButton();
    SetPhase(HomeScreens::Find(Scene::Diorama)->phase);
  }
}

// A screen that has handed over to a child menu may not count as open itself, so a child together
// with a screen that is not busy will do. Needs `f_mainMenu`, which `ShowScene` has checked.
bool Home::IsSceneOpened() const {
  return f_mainMenu->IsOpened() || (f_mainMenu->GetNumChildMenus() > 0 && !f_mainMenu->IsBusy());
}

/// Screens with a way of their own to come in have uncovered themselves by now.
void Home::Uncover() {
  // What there was to read goes first: an open scene may begin with a word of its own.
  if (Tips* tips = Work().tips; f_covered && f_mainMenu->IsOpening() && tips != nullptr && tips->IsOpened() && !tips->IsClosing())
    return tips->Close(true);
  // Once the scene is uncovered, each further update stops here.
  if (!f_covered || !IsSceneOpened()) return;
  Work().loading->Close();
  if (!SubScreen::AreBarsHidden()) Work().header->Open();
  // The tips must be gone before a wipe opens. Each update until then returns, and their place is
  // emptied only after their exit.
  if (Tips* tips = Work().tips; tips != nullptr && !tips->IsExited()) {
    if (tips->IsOpened() && !tips->IsClosing()) tips->Close(true);
    return;
  }
  Work().tips = nullptr;
  bool free = true;
  // Either wipe may have covered the scene. One that rests on blank is started once, as it is
  // playing by the next update; `free` holds only when neither covers anything.
  for (Wipe* wipe : {Work().wipe.get(), Work().homeWipe.get()}) {
    if (!wipe->IsPlaying() && wipe->GetPlayMode() == Wipe::PlayMode::Blank) wipe->FadeIn(Wipe::PlayTime::LittleFast);
    free &= wipe->GetPlayMode() == Wipe::PlayMode::None;
  }
  if (!free) return;
  // Touch and buttons come back only now, so that nothing can be pressed while a wipe is still
  // opening.
  f_covered = false;
  EnableMenuTouch();
  EnableAllButton();
}

// Goes back by the usual way, so the scene that is left becomes the previous one: after story,
// team and back, a second call leads to the team again. The team comes without its old option, and
// where nothing came before, the diorama opens.
void Home::OpenPrevScene() {
  Work().homeFooter->DisableButton();
  if (f_mainMenu != nullptr) f_mainMenu->DisableControl();
  f_next = f_prev;
  if (f_next.scene == Scene::Team) f_next.option = -1;
  if (f_next.scene == Scene::None) f_next.scene = Scene::Diorama;
  OpenScene(f_next.scene, f_next.option);
}

void Home::JumpToLastTutorial() {
  const bool second = Flags().tutorialFinished && Work().serverSaveData->areaDictionary.Contains(Define::TUTORIAL_2_AREA_ID);
  const int32_t areaID = second ? Define::TUTORIAL_2_AREA_ID : Define::TUTORIAL_1_AREA_ID;
  // Opens the story unless the tutorial is finished and its map already stands there. The request
  // is forced because the player may be in the story on another area, where a plain one would be
  // refused.
  if (!Flags().tutorialFinished || Screens().map == nullptr || Screens().map->GetAreaID() != areaID)
    return OpenScene(Scene::Story, areaID, true);
  SOUND::SE().PLAY(Define::SE::Cancel);
  Work().homeFooter->CloseGameMenu();
  RefuseScene();
}

void Home::SetHomeFooterButton(Scene scene) {
  using Button = HomeFooter::MainButton;
  HomeFooter* footer = Work().homeFooter;
  if (footer == nullptr) return;
  // Scenes for playing share one button: going from `League` to `ScoreAttack` leaves `Game`
  // selected. `Title` and `None` have no button and change nothing.
  switch (scene) {
    case Scene::Story:
    case Scene::Multi:
    case Scene::League:
    case Scene::DailyStage:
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

// The end of a scene

void Home::OnSceneExited(Scene scene, int32_t exitCode) {
  // The first match decides, and the tables come before the rules for story and team below. A code
  // that fits nowhere leaves home as it is.
  for (const MatchExit& exit : MATCH_EXITS)
    if (exit.scene == scene && exit.exitCode == exitCode) return End(exit.homeExitCode);
  for (const SceneExit& exit : SCENE_EXITS)
    if (exit.scene == scene && exit.exitCode == exitCode) return SetPhase(HomeScreens::Find(exit.next)->phase);
  if (scene == Scene::Story && exitCode == Map::EXIT_CODE_HOME_MENU) return OpenScene(Scene::Diorama);
  if (scene != Scene::Team) return;
  if (Choices().interruptedStageID == -1) {
    // With the team as `f_current` and the diorama as `f_prev`, the two change places and the
    // diorama's phase follows, without a save or a wipe.
    if (f_prev.scene != Scene::Diorama) return;
    // Otherwise the button of the team would not lead back to it.
    f_prev = std::exchange(f_current, f_prev);
    SetHomeFooterButton();
    SetPhase(HomeScreens::Find(Scene::Diorama)->phase);
  } else if (f_prev.scene == Scene::Story) {
    // Back to the area in the local save, as another may have been chosen on the map since.
    Choices().areaIDInMap = Work().localSaveData->area.selectedAreaID();
  }
}

// Only begins the end: the exit itself waits in `UpdateExit` until the screen is covered.
void Home::End(int32_t exitCode) {
  Work().wipe->FadeOut(Wipe::PlayTime::Normal);
  SetExitCode(exitCode);
  SetPhase(PHASE_EXIT);
}

void Home::UpdateExit() {
  if (GetPhaseTime() == 0) {
    const bool match = GetExitCode() != EXIT_CODE_TITLE && GetExitCode() != EXIT_CODE_DOWNLOAD;
    if (match) SOUND::BGM().PLAY(SOUND::BGM().LAST_PLAYED_BGM_ID_GET(), 2);
    Work().footer->Close();
    // Read after the music may have been started above, so that the number noted is that of the
    // music now playing.
    Choices().lastHomePlayedBGM = SOUND::BGM().PLAYING_SOUND_NO_GET();
  }
  // Asked at each update: home stays until the cover is closed, no master data is loading and the
  // tips are gone.
  if (!Work().wipe->IsPlaying() && !Data::IsLoading() && !Work().tips) Exit();
}

}  // namespace Orvane
