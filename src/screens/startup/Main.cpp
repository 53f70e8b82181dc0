/*
 * Runs the whole game as a chain of phases: each tick OnUpdate calls the handler of the current
 * phase, and the handlers choose the phase that follows. The start goes from Boot over the version
 * check, the shared tasks and the saved settings to DataLoadWait. From the title on, Play keeps
 * the running part in f_part and hands over its exit code once it has ended. The parts share
 * Work(), which OnAwake renews first, and f_homeOpenPlace remembers where home opens next. Where a
 * fresh start is needed, ForceExitAll ends the tasks, and K4 makes a new Main.
 */
#include "screens/startup/Main.h"

#include "analytics/AdjustHelper.h"
#include "assets/AssetBundleDownloader.h"
#include "assets/AssetBundleManager.h"
#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "assets/PublishedPictures.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/RsKinds.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/AsyncServerConnector.h"
#include "backend/requests/NetworkManager.h"
#include "backend/sdk/TalliskManager.h"
#include "engine/Device.h"
#include "engine/Version.h"
#include "framework/Date.h"
#include "framework/GameTime.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/Input.h"
#include "framework/Notification.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "match/hud/MatchHud.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"
#include "player/AccountSaveData.h"
#include "player/K4LocalNotification.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/HomeScreens.h"
#include "screens/online/EnemyChoice.h"
#include "screens/startup/GameRestartConfirm.h"
#include "screens/startup/InitialSetup.h"
#include "screens/startup/PreparationData.h"
#include "screens/startup/SplashCanvas.h"
#include "screens/title/Title.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Dialog.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/LetterBoxMask.h"
#include "ui/Loading.h"
#include "ui/Screens.h"
#include "ui/TapEffect.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

#include <thread>

namespace Orvane {

namespace {

// The first line of this text is the version name, the second the build number.
constexpr std::string_view VERSION_TEXT_NAME = "Texts/version";
constexpr std::string_view COMMON_PREFABS[] = {
    "MenuPrefabs/Dialogs/dialog_1_yesno", "MenuPrefabs/Dialogs/dialog_1_ok", "MenuPrefabs/Subs/sub_common_raycast", "MenuPrefabs/Subs/sub_common_footer",
    "MenuPrefabs/Systems/button_arrow_left", "MenuPrefabs/Systems/button_arrow_right"};
constexpr std::string_view INTERNAL_SOUNDS[] = {"Sounds/BGM_000", "Sounds/SE_000", "Sounds/JINGLE_000", "Sounds/VO_9000001"};
constexpr std::string_view COMMON_SOUNDS[] = {"Sounds/BGM_001", "Sounds/SE_001", "Sounds/JINGLE_001"};
constexpr std::string_view GENERAL_SOUNDS[] = {"Sounds/BGM_002", "Sounds/BGM_004", "Sounds/JINGLE_002", "Sounds/SE_002"};
/// Shown before any master data is there.
constexpr std::string_view NO_STORAGE_TEXT =
    "<title>No space left</title><message>Your device is full, so the game\ncannot start.\n\n"
    "Please delete apps or files that you\nno longer need, and try again.</message>";
/// Texts may be what is damaged.
constexpr std::string_view DAMAGE_TEXT =
    "<title>Damaged data</title><message>Some data are damaged. The game\nrepairs what it has downloaded.\n"
    "If you read this again, please\ninstall the game anew.</message>";
// The mark lies in ProgramState and not in Work() or Main, since it has to outlive a restart:
// TellOfDamage raises it and may end all tasks, DataLoadWait of the next Main reads it, and
// LowStorage lowers it when it picks its text.
struct Damage {
  bool found = false;
};

/// Files load side by side, few while the first picture plays.
constexpr int32_t PARALLEL_LOADS = 6, PARALLEL_LOADS_BEHIND_SPLASH = 2;

/// Without a graphics card it is the processors that draw, and 30 pictures a second are wanted.
Define::RenderQuality SuitingQuality() {
  using enum Define::RenderQuality;
  // The count matters only where Quality::IsSparing() holds; elsewhere the answer is Middle. There
  // 2 processors give Low, 4 give Middle and 8 give High. hardware_concurrency() may return 0 when
  // the count is unknown, which ends up as Low.
  const uint32_t processors = std::thread::hardware_concurrency();
  return !Quality::IsSparing() ? Middle : processors < 4 ? Low : processors < 8 ? Middle : High;
}

}  // namespace

// These spans own nothing. They view the constant arrays above, which live as long as the program,
// so they stay valid across restarts.
const std::span<const std::string_view> Main::CommonPrefabNames = COMMON_PREFABS;
const std::span<const std::string_view> Main::InternalSoundNames = INTERNAL_SOUNDS;
const std::span<const std::string_view> Main::CommonSoundNames = COMMON_SOUNDS;
const std::span<const std::string_view> Main::GeneralSoundNames = GENERAL_SOUNDS;

Main::Main() {
  SetName("Main");
  SetPauseMask(PAUSE_MASK_SYSTEM);
}

void Main::OnAwake() {
  // Has to come first: the lines below and CreateCamera() put their results into Work(), and a
  // renewal after them would lose those.
  RenewWork();
  Work().main = this;
  resource()->SetLoadMode(LoadMode::PrioritizeExternal);
  CreateCamera();
  Work().letterBoxMask = AddTask(MakeTask<LetterBoxMask>());
  Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_TRANSITION, 100, true));
  Work().wipe->SetName("wipe");

  const engine::SceneObject* splash = engine::World::Current().scene().Find("SplashCanvas");
  f_splashCanvas = splash == nullptr ? nullptr : splash->GetComponent<SplashCanvas>();
  // EndSplash() destroys the splash, so a Main made after a restart finds none. The checks on
  // f_splashCanvas and f_appLaunchd then skip whatever waits for it.
  f_appLaunchd = f_splashCanvas != nullptr;
  // Whatever a lesson has locked went on with the game before.
  taskManager()->EnableBackKey();
  // Behind the splash touches stay off until Title() turns them on again, or LowStorage() if the
  // start stops there.
  f_appLaunchd ? input()->touchPanel()->Disable() : input()->touchPanel()->Enable();
  systemConfig()->resourceLoader.numParallelLoadingFiles = f_appLaunchd ? PARALLEL_LOADS_BEHIND_SPLASH : PARALLEL_LOADS;
  Work().wipe->Blank(f_appLaunchd ? Color::white() : Color::black());
}

void Main::OnStart() {
  Work().loginTimeSaveData->Load();
  Notification::GetInstance();
  K4LocalNotification::RemoveLoginNotification();
  K4LocalNotification::RemoveEventTicketFilledNotification();
  K4LocalNotification::CancelBallNotification();
  K4LocalNotification::CancelAllNotification();
  SetPhase(PHASE_BOOT);
}

void Main::OnSuspend() {
  K4LocalNotification::LoginNotification();
  // Phones end games that rest without a word, and some screens save when they close. Without a version nothing has been read yet.
  if (LocalSaveData& settings = *Work().localSaveData; settings.systemSetting.saveVersion > 0) settings.Save(true);
}
void Main::OnResume() { K4LocalNotification::RemoveLoginNotification(); }

void Main::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_BOOT: Boot(); break;
    case PHASE_VERSION_CHECK: VersionCheck(); break;
    case PHASE_LOAD_DATA: LoadData(); break;
    case PHASE_LOCAL_SAVE_DATA: LoadLocalSaveData(); break;
    case PHASE_DATA_LOAD_WAIT: DataLoadWait(); break;
    case PHASE_TITLE: Title(); break;
    case PHASE_DATA_PREPARATION: DataPreparation(); break;
    case PHASE_INTIAL_SET_UP: IniticalSetUp(); break;
    case PHASE_HOME: Home(); break;
    case PHASE_MULTI: EnemyChoice(); break;
    case PHASE_GAME: Game(); break;
    case PHASE_GAME_RESTART_CONFIRM: ConfirmGameRestart(); break;
    case PHASE_LOW_STORAGE: LowStorage(); break;
    default: break;
  }
  if (Work().timeUpdateEnabled) UpdateTime();
  int32_t& frame = Work().sharedAnimationFrame;
  // Starts over at 0 one step before the largest int32_t, so the addition cannot overflow:
  // 2147483645 becomes 2147483646, and that becomes 0.
  frame = frame >= std::numeric_limits<int32_t>::max() - 1 ? 0 : frame + 1;
}

// The start

void Main::Boot() {
  // Phase time 0 is the first tick of a phase. Here it sets the loads going, and the ticks after
  // it wait at IsLoading() below, so that Open() is not called on a Loading that is still busy.
  if (GetPhaseTime() == 0) {
    Work().loading = AddTask(MakeTask<Loading>());
    resourceLoader()->LoadRsText(VERSION_TEXT_NAME, this, 1);
    resourceLoader()->LoadRsPrefab(CommonPrefabNames, this);
    // Nearly every screen shows some of these signs. They are too many to be read together with the first one.
    resourceLoader()->LoadRsSpriteCollection("Spritecollections/team", this);
    resourceLoader()->LoadRsSound(InternalSoundNames, this);
    Data::DeleteInstance();
    Data::CreateInstance();
    return;
  }
  if (Work().loading->IsLoading()) return;
  // The splash covers the start by itself, so only a restart shows the loading screen here.
  // DataLoadWait() closes it under the same condition.
  if (!f_splashCanvas) Work().loading->Open(Loading::Type::Resource, Loading::Size::Large);
  // The test is strict: exactly 50 megabytes are too few. The result is kept because LowStorage()
  // picks its text by it, and learns from a false one that LoadData() has not run.
  f_firstStorageChecked = Work().GetFreeSpaceOfStorage() > STORAGE_MIN;
  SetPhase(f_firstStorageChecked ? PHASE_VERSION_CHECK : PHASE_LOW_STORAGE);
}

void Main::VersionCheck() {
  const auto version = resource()->GetRsText(VERSION_TEXT_NAME);
  if (version == nullptr) return;
  // A missing line reads as an empty text, so a short version file gives an empty name or build
  // number and no null access.
  const auto line = [&version](int32_t number) {
    const std::string* text = version->GetText(number);
    return text == nullptr ? std::string() : *text;
  };
  Work().versionName = line(0);
  Work().buildNo = line(1);
  // Whoever makes the game has files for each build.
  Work().assetVersion =
      KvSystem::TalliskLoginSetting::Instance().IsProductGameID() ? std::string(engine::Version()) : Work().buildNo;
  // Needs buildNo from above, and must run before the master data are loaded: after an update it
  // deletes the files that Data lists for removal, and the load would otherwise still find them.
  CheckAssetVersion();
  Data::DeleteInstance();
  Data::CreateInstance();
  Data::LoadGroupOfImportant();
  if (!Work().mangaSaveData->Load()) Work().mangaSaveData->Init();
  if (!Work().flyerSaveData->Load()) Work().flyerSaveData->Init();
  SetPhase(PHASE_LOAD_DATA);
}

/// After an update of the game, what was downloaded for the old one is looked through again.
void Main::CheckAssetVersion() {
  AssetListSaveData& list = *Work().assetListSaveData;
  const auto codeOf = [](std::string_view build) {
    return std::string(build) + "_" + KvSystem::TalliskLoginSetting::Instance().talliskGameId;
  };
  const std::string code = codeOf(std::string(engine::Version()) + "." + Work().buildNo);
  const bool known = list.Load();
  // This is a reference into the list. The tests that use it must stay above the line that writes
  // versionCode, or they would compare the new code with itself.
  const std::string& before = list.assetData.versionCode;
  if (known && before == code) return;
  if (!known) list.Init();
  // That build could lose all master data and still believe them to be there.
  else if ((before.empty() || before == codeOf("1.0.5.20")) && !list.assetData.downloadAssetRevision.empty() &&
           !AssetFile::IsExistsExcelDirectries())
    list.SetRepairFlag(AssetListSaveData::RepairFlag::IssueRankingRemoveExcels_1_0_5);
  AssetBundleManager::assetCheckRevision().clear();
  // Saved together with the emptied revision and the emptied list of unreadable files, so the
  // renewal happens once for each build: the next start finds its own code and leaves at the
  // return above.
  list.assetData.versionCode = code;
  list.assetData.downloadAssetRevision.clear();
  list.assetData.unreadable.clear();
  list.Save(true);
  const std::vector<std::string> outdated(std::begin(Data::VersionupRemoveFiles), std::end(Data::VersionupRemoveFiles));
  AssetFile::DeleteAssetFiles(outdated);
}

void Main::LoadData() {
  // The shared tasks come in two batches. These are added while files still load; the ones further
  // down wait until everything asked for in the name of this task has arrived, the prefabs and
  // sounds from Boot() among it.
  if (GetPhaseTime() == 0) {
    Work().effect = AddTask(MakeTask<Effect>());
    Work().informationBar = AddTask(MakeTask<InformationBar>());
    Work().assetBundle = AddTask(MakeTask<AssetBundleManager>());
    Work().assetDownloader = AddTask(MakeTask<AssetBundleDownloader>());
    Work().mangaDownloader = AddTask(MakeTask<MangaDownloader>());
    Work().flyerDownloader = AddTask(MakeTask<FlyerDownloader>());
    SOUND::Init(AddTask(MakeTask<SoundManager>()));
    return;
  }
  if (resourceLoader()->IsLoading(this)) return;
  // Later phases use these tasks straight away, so they have to exist before the phase changes:
  // LoadLocalSaveData() needs tapEffect, DataPreparation() needs badge, and Home() needs network.
  Work().network = AddTask(MakeTask<NetworkManager>());
  Work().recordManager = std::make_shared<RecordManager>();
  Work().missionChecker = std::make_shared<MissionChecker>();
  Work().badge = AddTask(MakeTask<Badge>());
  Work().cache = AddTask(MakeTask<Cache>());
  Work().tapEffect = AddTask(MakeTask<TapEffect>());
  Screens().tutorialPlayer = AddTask(MakeTask<TutorialPlayer>());
  CreateBaseSet();
  SetPhase(PHASE_LOCAL_SAVE_DATA);
}

void Main::LoadLocalSaveData() {
  LocalSaveData& settings = *Work().localSaveData;
  // False means that no settings could be loaded, for example on a first start. The version set
  // here marks them as usable, which OnSuspend() asks for before it saves, and the player begins
  // in the first tutorial area.
  if (!LoadSettings()) {
    settings.systemSetting.saveVersion = LocalSaveData::SAVE_DATA_VERSION;
    settings.area.selectedAreaID() = settings.area.productionAreaID = Define::TUTORIAL_1_AREA_ID;
    settings.Save(true);
  }
  AdjustHelper::Setup();

  // The settings hold percent, the sound players take a factor: 80 becomes 0.8. The cast stands
  // before the division, because whole numbers would give 0 for everything below 100.
  SOUND::BGM().VOLUME_MASTER_SET(static_cast<float>(settings.config.bgmVolume) / 100);
  SOUND::SE().VOLUME_MASTER_SET(static_cast<float>(settings.config.seVolume) / 100);
  SOUND::VOICE().VOLUME_MASTER_SET(static_cast<float>(settings.config.voiceVolume) / 100);
  if (settings.config.renderQuality == Define::RenderQuality::Unset) {
    // Chosen once and saved. After that the value is no longer Unset, so a later start does not
    // overwrite what the player has picked.
    settings.config.renderQuality = SuitingQuality();
    settings.Save(true);
  }
  // The function holds no reference to settings but asks Work() at each call, so it follows a
  // later change of the setting as well as a renewed Work().
  graphic()->SetRenderQualitySource([] { return Work().localSaveData->config.renderQuality; });
  Work().SetRenderQuality(settings.config.renderQuality);
  Work().ChangeFrameRate(settings.config.frameRate, true);
  // A finger is as thick on a fine screen as on a coarse one.
  const int32_t threshold = graphic()->GetDragThreshold();
  graphic()->SetDragThreshold(
      std::max(threshold, static_cast<int32_t>(engine::Device::Current().dpi * static_cast<float>(threshold) / 160)));
  if (settings.config.tapEffectEnabled) Work().tapEffect->Show();
  else Work().tapEffect->Hide();
  SetPhase(PHASE_DATA_LOAD_WAIT);
}

// True means that the start may go on, also when there was no splash or it is gone already. While
// it is false, the callers have to come back and ask again.
bool Main::EndSplash() {
  if (!f_splashCanvas) return true;
  if (!f_splashCanvas->IsFinished()) return false;
  engine::World::Current().scene().Destroy(f_splashCanvas->sceneObject());
  f_splashCanvas = nullptr;
  // No animation is left that the loads could disturb, so 6 files at a time may load instead of 2.
  systemConfig()->resourceLoader.numParallelLoadingFiles = PARALLEL_LOADS;
  return true;
}

void Main::DataLoadWait() {
  // Waits for the important master data. VersionCheck() began that load, and it goes on while the
  // phases in between do their work.
  if (Data::IsLoading()) return;
  if (!f_splashCanvas) Work().loading->Close();
  // Damage found by the Main before this one, or during this load, is told before the title can
  // open.
  if (EndSplash()) SetPhase(ProgramState<Damage>().found ? PHASE_LOW_STORAGE : PHASE_TITLE);
}

void Main::TellOfDamage() {
  // Further reports change nothing until the message has been shown, as the mark is up already.
  if (std::exchange(ProgramState<Damage>().found, true)) return;
  AssetBundleManager::assetCheckRevision().clear();
  Work().assetListSaveData->assetData.downloadAssetRevision.clear();
  Work().assetListSaveData->Save(true);
  // Up to PHASE_DATA_LOAD_WAIT nothing has to be ended, since that phase sees the mark itself. The
  // phases with higher numbers, from PHASE_TITLE on, need a restart, so that the new Main passes
  // through DataLoadWait() and comes to the message.
  if (GetPhase() > PHASE_DATA_LOAD_WAIT) taskManager()->ForceExitAll();
}

void Main::LowStorage() {
  if (GetPhaseTime() == 0) {
    if (f_splashCanvas) {
      if (!EndSplash()) return SetPhaseTime(0);
      Work().wipe->Blank();
    }
    input()->touchPanel()->Enable();
    // False means that Boot() came here directly. LoadData() would have made the base set and the
    // sound manager, so they are made here in its place.
    if (!f_firstStorageChecked) {
      CreateBaseSet();
      SOUND::Init(AddTask(MakeTask<SoundManager>()));
    }
  } else if (GetPhaseTime() == 1) {
    // Read and lowered in one step. If the mark stayed up, the start after this message would end
    // here again instead of reaching the title.
    const bool damaged = std::exchange(ProgramState<Damage>().found, false);
    // What was repaired has to be read again.
    if (damaged) Resource::UnloadUnusedAssets();
    f_systemOKDialog = AddTask(MakeTask<SystemOKDialog>(damaged                 ? std::string(DAMAGE_TEXT)
                                                        : f_firstStorageChecked ? Data::GetText("LOW_STORAGE_WARNING", true)
                                                                                : std::string(NO_STORAGE_TEXT)));
  } else if (f_systemOKDialog && !f_systemOKDialog->IsExited()) {
    // While the dialog is open, each tick sets the phase time back to 2. Once it has exited, the
    // time runs on to 10, and the restart follows.
    SetPhaseTime(2);
  } else if (GetPhaseTime() >= 10) {
    taskManager()->ForceExitAll();
  }
}

// From one part of the game to the next

template <class Make>
std::optional<int32_t> Main::Play(Make make) {
  // The first call makes the part and returns nothing, and so do the later ones until the part has
  // exited. An empty optional equals no exit code, so the callers can compare without asking first
  // whether there is a value.
  if (!f_part) {
    f_part = make();
    return {};
  }
  if (!f_part->IsExited()) return {};
  // Emptying f_part is what lets the next call make a new part, be it in another phase or in the
  // same one. The pointer that exchange hands back keeps the ended part alive until its code has
  // been read.
  return std::exchange(f_part, nullptr)->GetExitCode();
}

void Main::Title() {
  using Orvane::Title;
  const auto exitCode = Play([this] {
    if (f_appLaunchd) input()->touchPanel()->Enable();
    // Only the first title after the splash gets true. The flag is lowered in the same step, so a
    // title reached by going back from the initial set-up gets false.
    const engine::Own<Orvane::Title> title = MakeTask<Title>(std::exchange(f_appLaunchd, false));
    Screens().title = AddTask(title);
    return title;
  });
  if (exitCode == Title::EXIT_CODE_HOME) SetPhase(PHASE_DATA_PREPARATION);
  if (exitCode == Title::EXIT_CODE_INITIAL) SetPhase(PHASE_INTIAL_SET_UP);
  // Somebody else plays from now on: nothing of the last player may stay.
  if (exitCode == Title::EXIT_CODE_RESTART) taskManager()->ForceExitAll();
}

void Main::IniticalSetUp() {
  const auto exitCode = Play([this] {
    const auto setUp = MakeTask<InitialSetup>();
    AddTask(setUp);
    return setUp;
  });
  if (exitCode == InitialSetup::EXIT_CODE_PROFILE_ENTRY) SetPhase(PHASE_DATA_PREPARATION);
  if (exitCode == InitialSetup::EXIT_CODE_TITLE_BACK) SetPhase(PHASE_TITLE);
}

void Main::DataPreparation() {
  const auto exitCode = Play([this] {
    // True only straight after the title. It is false after the initial set-up and after a
    // download that home has asked for.
    const auto preparation = MakeTask<PreparationData>(GetLastPhase() == PHASE_TITLE);
    AddTask(preparation);
    return preparation;
  });
  if (exitCode == PreparationData::EXIT_CODE_TITLE) taskManager()->ForceExitAll();
  if (exitCode != PreparationData::EXIT_CODE_HOME) return;
  Work().badge->EnableAsyncSereverConnection();
  f_homeOpenPlace =
      Flags().tutorialFinished ? Orvane::Home::Place{Orvane::Home::Scene::Diorama} : Orvane::Home::GetPlaceOfBeginner();
  // An id of -1 means that no match is left over. Any other leads to the question whether to go on
  // with it.
  SetPhase(Work().serverSaveData->battle->gameID == -1 ? PHASE_HOME : PHASE_GAME_RESTART_CONFIRM);
}

void Main::ConfirmGameRestart() {
  const auto exitCode = Play([this] {
    const auto confirm = MakeTask<GameRestartConfirm>();
    AddTask(confirm);
    return confirm;
  });
  if (!exitCode) return;
  using Scene = Orvane::Home::Scene;
  // HOME keeps the place that DataPreparation() has chosen. The codes that lead into a match set
  // the place first, because Game() returns to f_homeOpenPlace in the end, as if the match had
  // been started from there.
  switch (*exitCode) {
    case GameRestartConfirm::EXIT_CODE_HOME: return SetPhase(PHASE_HOME);
    case GameRestartConfirm::EXIT_CODE_TITLE: return SetPhase(PHASE_TITLE);
    case GameRestartConfirm::EXIT_CODE_GAME_STADIUM: f_homeOpenPlace = {Scene::Multi}; break;
    case GameRestartConfirm::EXIT_CODE_GAME_RANKING:
      f_homeOpenPlace = {HomeScreens::SceneOfRanking(Work().gameInfo->rankingID)};
      break;
    case GameRestartConfirm::EXIT_CODE_GAME_TRAINING_GROUND: f_homeOpenPlace = {Scene::TrainingGround}; break;
    default:
      f_homeOpenPlace = {Work().gameInfo->stageInfo()->category == StageCategory::DayOfWeek ? Scene::DailyStage : Scene::Story};
      break;
  }
  StartGame();
}

void Main::Home() {
  using Orvane::Home;
  using Scene = Home::Scene;
  // Runs once for each opening of home, so the flags are worked out again whenever the player
  // returns, but not while home is open.
  const auto exitCode = Play([this] {
    // Friends can invite the player from now on.
    Work().network->kelo->Login();
    Flags().homeCharacterReleased = Date::UnixTimeToDateTime(Work().GetUnixTime()) >= Data::HomeCharacterReleaseDateTime;
    Flags().itemExchangeReleased = Data::IsFunctionEnabled(Define::FunctionType::ItemExchange);
    Flags().friendInviteReleased = Data::GetEventInfo(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS) != nullptr;
    Flags().realMoneyShopReleased = Data::IsFunctionEnabled(Define::FunctionType::RealMoneyShop);
    Resource::UnloadUnusedAssets();
    // Taken out and put back to Diorama in one step, so a place counts for a single opening unless
    // an exit code sets it anew.
    const Home::Place place = std::exchange(f_homeOpenPlace, {Scene::Diorama});
    const auto home = MakeTask<Home>(place.scene, place.option);
    Screens().home = AddTask(home);
    return home;
  });
  if (!exitCode) return;
  ExitHomeFooter();
  if (exitCode == Home::EXIT_CODE_TITLE) return taskManager()->ForceExitAll();
  // Where the player comes back to.
  constexpr std::pair<int32_t, Scene> SCENES[] = {
      {Home::EXIT_CODE_GAME, Scene::Story}, {Home::EXIT_CODE_GAME_VS_FRIEND, Scene::Diorama}, {Home::EXIT_CODE_MULTI, Scene::Multi},
      {Home::EXIT_CODE_DAILY, Scene::DailyStage}, {Home::EXIT_CODE_LEAGUE, Scene::League},
      {Home::EXIT_CODE_TRAINING_GROUND, Scene::TrainingGround}, {Home::EXIT_CODE_RIVAL_CREST, Scene::Rivalcrest},
      {Home::EXIT_CODE_SCORE_ATTACK, Scene::ScoreAttack}, {Home::EXIT_CODE_MINI_CONVENTION, Scene::MiniConvention},
      {Home::EXIT_CODE_DOWNLOAD, Scene::Story}};
  const auto scene = std::ranges::find(SCENES, *exitCode, &std::pair<int32_t, Scene>::first);
  // A code outside the table leaves the phase as it is. Play() has emptied f_part by then, so the
  // next tick opens home again, at Diorama.
  if (scene == std::end(SCENES)) return;
  f_homeOpenPlace = {scene->second};
  if (exitCode == Home::EXIT_CODE_DOWNLOAD) return SetPhase(PHASE_DATA_PREPARATION);
  if (IsEnemyChosen(*exitCode)) SetPhase(PHASE_MULTI);
  else StartGame();
}

void Main::StartGame() {
  // Stays open across the change of phase. Game() closes it when the match is ready to be seen.
  Work().loading->Open(Loading::Type::Resource, Loading::Size::Large);
  SetPhase(PHASE_GAME);
}

bool Main::IsEnemyChosen(int32_t homeExitCode) {
  using Orvane::Home;
  const bool againstPlayers = Work().localSaveData->config.playAgainstPlayer;
  if (homeExitCode == Home::EXIT_CODE_MULTI) return againstPlayers;
  // Of the codes left, only LEAGUE needs a closer look. RIVAL_CREST looks for an opponent whatever
  // the setting says; the others, such as GAME or DAILY, do not.
  if (homeExitCode != Home::EXIT_CODE_LEAGUE) return homeExitCode == Home::EXIT_CODE_RIVAL_CREST;
  const RankingInfo* ranking = Choices().rankingInfo;
  // Without a ranking the player's setting decides. With one it can be overruled: VsHumanOn gives
  // true though the setting is off, and VsHumanOff or a boss stage gives false though it is on.
  const auto versusType = ranking != nullptr ? ranking->versusType : Define::RankingVersusType::VsHumanSelect;
  if (Work().gameInfo->stageInfo()->category == StageInfo::Category::RankingBoss ||
      versusType == Define::RankingVersusType::VsHumanOff)
    return false;
  return againstPlayers || versusType == Define::RankingVersusType::VsHumanOn;
}

void Main::EnemyChoice() {
  using Orvane::EnemyChoice;
  const auto exitCode = Play([this] {
    Resource::UnloadUnusedAssets();
    const auto choice = MakeTask<EnemyChoice>();
    AddTask(choice);
    return choice;
  });
  if (exitCode == EnemyChoice::EXIT_CODE_GAME) StartGame();
  if (exitCode == EnemyChoice::EXIT_CODE_HOME) SetPhase(PHASE_HOME);
}

/// It outlives the home that has made it. The other two bars serve the match as well.
void Main::ExitHomeFooter() {
  if (Work().homeFooter) Work().homeFooter->Exit();
  Work().homeFooter = nullptr;
}

void Main::Game() {
  using Orvane::Game;
  const auto exitCode = Play([this] {
    Resource::UnloadUnusedAssets();
    const auto game = MakeTask<Game>(std::make_unique<MatchHud>());
    Playing().game = AddTask(game);
    return game;
  });
  // It builds the pitch out of sight. A match that goes on begins with its kick-off.
  const int32_t beginning = Playing().gameRestarted ? Game::PHASE_KICKOFF : Game::PHASE_VS;
  // The test for Blank leaves a wipe alone that has been faded in before, as this line is reached
  // in each tick of the match.
  if (Playing().game && Playing().game->GetPhase() == beginning && Work().wipe->GetPlayMode() == Wipe::PlayMode::Blank) {
    Work().loading->Close();
    Work().wipe->FadeIn(Wipe::PlayTime::Normal);
  }
  // The next one begins at once.
  if (exitCode == Game::EXIT_CODE_RETRY) Work().loading->Open(Loading::Type::Resource, Loading::Size::Large);
  if (exitCode == Game::EXIT_CODE_REPEAT && Work().localSaveData->config.playAgainstPlayer) return SetPhase(PHASE_MULTI);
  // Leaves here while the match runs, but also after RETRY, and after REPEAT when
  // playAgainstPlayer is off. In those two cases the phase stays and f_part is empty, so the next
  // tick makes a new match.
  if (exitCode != Game::EXIT_CODE_PLAYEND && exitCode != Game::EXIT_CODE_PLAYEND_HOME) return;
  if (exitCode == Game::EXIT_CODE_PLAYEND_HOME) f_homeOpenPlace = {Orvane::Home::Scene::Diorama};
  if (f_homeOpenPlace.scene == Orvane::Home::Scene::Diorama && Choices().lastHomePlayedBGM != -1)
    SOUND::BGM().PLAY(Choices().lastHomePlayedBGM, 2, true);
  // Without tips to read the screen is blank until home stands.
  if (!Work().tips) Work().wipe->Blank();
  SetPhase(PHASE_HOME);
}

// The clock

void Main::UpdateTime() { UpdateLoginTime(AdvanceGameClock()); }

void Main::UpdateLoginTime(int32_t elapsedTime) {
  // Only home and matches count as play.
  if (elapsedTime < 1 || GetPhase() < PHASE_HOME || GetPhase() > PHASE_GAME) return;
  LoginTimeSaveData& played = *Work().loginTimeSaveData;
  // Has to be compared before lastUpdateTime is renewed below; afterwards both sides would name
  // the same day.
  const bool newDay = WorkArea::UnixTimeToDateValue(played.lastUpdateTime) != WorkArea::UnixTimeToDateValue(Work().GetUnixTime());
  const int32_t before = std::exchange(played.loginTime, newDay ? 0 : played.loginTime + elapsedTime);
  played.lastUpdateTime = Work().GetUnixTime();
  // Saves when the count enters another minute, not at each step: 59 to 60 saves, 60 to 61 does
  // not. A new day after a count of 130 saves too, because 2 minutes turn into 0.
  if (played.loginTime / 60 != before / 60) played.AsyncSave();
}

}  // namespace Orvane
