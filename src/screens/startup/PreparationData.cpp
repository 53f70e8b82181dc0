/*
 * Works as a state machine: OnUpdate calls the handler of the current phase, which typically
 * starts its work while GetPhaseTime() is 0, polls on later calls and then names the next phase.
 * The asset list is brought up to date first, missing files are fetched or put off, and tables and
 * sounds are loaded before the player data is synced. A player still in the lessons passes the
 * file check twice, first for the groups needed now, then for all four. Refusals and failed
 * requests meet in Refuse, and CleanUp acts on the exit code.
 */
#include "screens/startup/PreparationData.h"

#include "assets/AssetBundleDownloader.h"
#include "assets/AssetBundleManager.h"
#include "assets/AssetListSaveData.h"
#include "assets/PublishedPictures.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/StartRequests.h"
#include "engine/Numbers.h"
#include "engine/Version.h"
#include "engine/World.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "match/play/PositionInfoData.h"
#include "player/LocalSaveData.h"
#include "player/NewPlayer.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "rules/Flags.h"
#include "screens/startup/Main.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Dialog.h"
#include "ui/DownloadDialogs.h"
#include "ui/Footer.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

namespace Orvane {

using Network::MakeRequest;
using Network::Connector::CommonReadyUp;

void PreparationData::OnAwake() {
  SetName("PreparationData");
  // The first draw comes here out of its lesson, which has locked everything.
  graphic()->EnableWidget();
  taskManager()->EnableBackKey();
  // Kept so that OnDestroy can put the limit back if the task goes away while DataLoad has it
  // raised.
  f_parallelLoads = systemConfig()->resourceLoader.numParallelLoadingFiles;
  const int32_t date = WorkArea::UnixTimeToDateValue(Work().GetUnixTime());
  // The year stands above the last four digits: 20250614 / 10000 gives 2025. Year and week are
  // later compared with the saved ones to tell whether this week's comic has been shown.
  f_year = date / 10000;
  f_weekNo = MangaDownloader::GetWeekNo(date);
}

void PreparationData::OnDestroy() { resourceLoader()->SetNumParallelLoadingFiles(f_parallelLoads); }

void PreparationData::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_TIPS_OPEN: TipsOpen(); break;
    case PHASE_LOAD: Load(); break;
    case PHASE_CONNECT: Connect(); break;
    case PHASE_RIVISION_SAVE: RevisionSave(); break;
    case PHASE_FILE_UPDATE_CHECK: FileUpdateCheck(); break;
    case PHASE_FADE_IN: FadeIn(); break;
    case PHASE_DOWNLOAD: Download(); break;
    case PHASE_FADE_OUT: FadeOut(); break;
    case PHASE_DOWNLOAD_CONFIRM: DownloadConfirm(); break;
    case PHASE_DATA_LOAD: DataLoad(); break;
    case PHASE_CLEAN_UP: CleanUp(); break;
    case PHASE_PLAYER_DATA_SYNC: PlayerDataSync(); break;
    case PHASE_PLAYER_DATA_VERSION_UPDATE_SAVE: PlayerDataVersionUpdateSave(); break;
    case PHASE_COMMON_READY_UP_SEQUENTIAL: CommonReadyUpSequential(); break;
    case PHASE_STORAGE_INSUFFICIENT: StorageInsufficient(); break;
    case PHASE_ASSET_FILE_DELETE: AssetFileDelete(); break;
    default: break;
  }
}

// The tips

void PreparationData::TipsOpen() {
  if (GetPhaseTime() > 0) {
    if (Work().tips && Work().tips->IsOpened() && !Work().assetDownloader->IsProcessing()) SetPhase(PHASE_LOAD);
    return;
  }
  Work().assetDownloader->Cancel();
  Work().wipe->Blank();
  Work().wipe->ResetRenderLayer();
  Work().wipe->ResetDrawPriority();

  const auto exists = [](const PublishedPictures& pictures) {
    return pictures.GetLastSavedTexture() || pictures.GetDownloadedTexture();
  };
  const MangaSaveData& manga = *Work().mangaSaveData;
  const bool flyerExists = exists(*Work().flyerDownloader);
  // World view comes with a new app version or when no picture is stored. Past this test at least
  // one picture exists, so the last branch can count on a flyer: it is reached without a comic, or
  // with a comic already seen this week and a flyer at hand. A comic seen this week with no flyer
  // beside it is shown again.
  if (manga.appVersion != engine::Version() || (!exists(*Work().mangaDownloader) && !flyerExists))
    f_tipsType = TipsType::WorldView;
  else if (exists(*Work().mangaDownloader) && (manga.viewYear != f_year || manga.viewWeekNo != f_weekNo || !flyerExists))
    f_tipsType = TipsType::Manga;
  else f_tipsType = TipsType::Flyer;
  // They outlive this task.
  if (f_tipsType == TipsType::WorldView) Work().tips = AddTask(MakeTask<WorldViewTips>(), Work().main);
  else if (f_tipsType == TipsType::Manga) Work().tips = AddTask(MakeTask<MangaTips>(), Work().main);
  else Work().tips = AddTask(MakeTask<FlyerTips>(), Work().main);
}

void PreparationData::ShowProgress(float now, int32_t count, int32_t max, std::string_view textID) {
  Tips& tips = *Work().tips;
  tips.ShowGauge();
  tips.SetGauge(now, 100);
  tips.SetCounter(count, max);
  tips.SetMessage(Data::GetText(textID, true));
}

// Downloads

void PreparationData::Load() {
  if (resourceLoader()->IsLoading(this)) return;
  Work().tips->HideGauge();
  ChooseDownload();
  Work().assetBundle->AssetListUpdate(f_fromTitle);
  SetPhase(PHASE_FADE_IN);
}

// A finished tutorial asks for all four groups, a played GACHA_2 for Necessary and Prioritize,
// anything earlier for Necessary alone. Both flags survive only in the middle case, so an earlier
// consent to the background download counts only there.
void PreparationData::ChooseDownload() {
  const bool drawn = TutorialPlayer::PlayedTutorial(TUTORIAL::TYPE::GACHA_2);
  SetDownload(Flags().tutorialFinished ? DownloadType::All : drawn ? DownloadType::TutorialGacha : DownloadType::Tutorial);
  if (f_downloadType != DownloadType::TutorialGacha)
    Flags().backGroundDownloadEnabled = Flags().tutorialGachaDownloadRequired = false;
}

void PreparationData::SetDownload(DownloadType downloadType) {
  f_downloadType = downloadType;
  f_assetGroupList = {AssetGroup::Necessary};
  if (downloadType != DownloadType::Tutorial) f_assetGroupList.push_back(AssetGroup::Prioritize);
  if (downloadType == DownloadType::BackGround || downloadType == DownloadType::All)
    f_assetGroupList.insert(f_assetGroupList.end(), {AssetGroup::General, AssetGroup::Expansion});
}

/// What the lesson needs is here.
void PreparationData::LookForRest() {
  // BackGround is no lesson type for FileUpdateCheck, so the second pass through the check cannot
  // lead back here.
  SetDownload(DownloadType::BackGround);
  SetPhase(PHASE_CONNECT);
}

void PreparationData::FadeIn() {
  if (GetPhaseTime() == 0) Work().wipe->FadeIn(Wipe::PlayTime::Fast);
  else if (!Work().wipe->IsPlaying()) SetPhase(PHASE_CONNECT);
}

void PreparationData::Connect() {
  const AssetBundleManager& assets = *Work().assetBundle;
  if (!assets.IsUpdating()) {
    Work().tips->HideGauge();
    return SetPhase(PHASE_RIVISION_SAVE);
  }
  if (assets.GetStatus() == AssetBundleManager::Status::AssetCheck)
    ShowProgress(assets.GetCheckProgress(), assets.GetNumOfCheckFiles(), assets.GetMaxOfCheckFiles(),
                 "NETWORK_ASSETBUNDLE_FILE_CHECK");
  if (assets.GetStatus() == AssetBundleManager::Status::AssetMove)
    ShowProgress(assets.GetMoveProgress(), assets.GetNumOfMoveFiles(), assets.GetMaxOfMoveFiles(),
                 "NETWORK_ASSETBUNDLE_CACHE_CLEAN");
}

void PreparationData::RevisionSave() {
  // A failed save leaves the phase unchanged, so this runs again: it waits while the warning is
  // open, drops it once it is closed and then repeats the save.
  if (f_okDialog && !f_okDialog->IsExited()) return;
  f_okDialog = nullptr;
  AssetListSaveData::AssetData& known = Work().assetListSaveData->assetData;
  known.assetRevision = Work().assetBundle->assetRevision;
  if (Work().assetBundle->updateTime != 0) known.updateTime = Work().assetBundle->updateTime;
  // Without it the next start would look through everything again.
  if (Work().assetListSaveData->Save(true)) return SetPhase(PHASE_FILE_UPDATE_CHECK);
  // The storage has filled up since the tips have opened. Once there is room, it is tried again.
  f_okDialog = MakeTask<OKDialog>(Data::GetText("LOW_STORAGE_WARNING", true));
  AddTask(f_okDialog);
  f_okDialog->SetOpenSound(Define::SE::Error);
}

// With files missing, a lesson type goes to Download and the player waits, while BackGround goes
// on to DataLoad and leaves the fetching to CleanUp. With none missing, a lesson type still has to
// look for the rest; the other types first delete files marked for removal, if there are any.
void PreparationData::FileUpdateCheck() {
  const bool forLesson = f_downloadType == DownloadType::Tutorial || f_downloadType == DownloadType::TutorialGacha;
  if (Work().assetBundle->GetMaxOfUpdateFiles(f_assetGroupList) > 0) {
    // Whoever has agreed before is not asked again.
    if (Flags().backGroundDownloadEnabled) return SetPhase(forLesson ? PHASE_DOWNLOAD : PHASE_DATA_LOAD);
    // While the gacha download is still marked as required, the question about the rest is left
    // out and counts as a no: CleanUp then starts nothing and the flag stays set.
    f_downloadSkipped = f_downloadType == DownloadType::BackGround && Flags().tutorialGachaDownloadRequired;
    SetPhase(f_downloadSkipped ? PHASE_DATA_LOAD : PHASE_DOWNLOAD_CONFIRM);
  } else if (forLesson) {
    LookForRest();
  } else if (Work().assetBundle->GetNumOfRemoveFiles() > 0) {
    SetPhase(PHASE_ASSET_FILE_DELETE);
  } else {
    GoOn();
  }
}

void PreparationData::GoOn() {
  if (f_downloadType == DownloadType::All) {
    // Kept apart from assetRevision, which RevisionSave stores before any file is fetched. This
    // one is written only after the download phase is over or had nothing to fetch.
    Work().assetListSaveData->assetData.downloadAssetRevision = Work().assetBundle->assetRevision;
    Work().assetListSaveData->Save(true);
  }
  SetPhase(PHASE_DATA_LOAD);
}

float PreparationData::GetMegabytes() const {
  return static_cast<float>(Work().assetBundle->GetSizeOfUpdateFiles(f_assetGroupList)) / (1024.0f * 1024.0f);
}

void PreparationData::DownloadConfirm() {
  const float size = GetMegabytes();
  if (GetPhaseTime() == 0) {
    std::string_view question = "NETWORK_ASSETBUNDLE_DOWNLOAD_NEW_DATA_CONFIRM";
    if (f_downloadType == DownloadType::Tutorial) question = "NETWORK_ASSETBUNDLE_DOWNLOAD_TUTORIAL_CONFIRM";
    else if (f_downloadType == DownloadType::BackGround) question = "NETWORK_ASSETBUNDLE_DOWNLOAD_PLAYABLE_CONFIRM";
    else if (Flags().tutorialGachaDownloadRequired) question = "NETWORK_ASSETBUNDLE_DOWNLOAD_TUTORIAL_CONTINUED_CONFIRM";
    f_downloadConfirmDialog = MakeTask<DownloadConfirmDialog>(Data::GetText(question, true), size);
    AddTask(f_downloadConfirmDialog);
    return;
  }
  if (!f_downloadConfirmDialog->IsExited()) return;
  const bool agreed = f_downloadConfirmDialog->GetSelectedButton() == Dialog::Button::Yes;
  f_downloadConfirmDialog = nullptr;
  const bool beside = f_downloadType == DownloadType::BackGround;
  // The answer matters later only for BackGround, which goes on to DataLoad either way and has
  // StartDownloadWhilePlayingGames read it. The other types leave for the title after a no. After
  // a yes, 200 MB to fetch need more than 300 MB plus STORAGE_MIN free.
  f_downloadSkipped = !agreed;
  // Half as much again: a file lies there twice while it is unpacked.
  if (agreed && Work().GetFreeSpaceOfStorage() <= size * 1.5f + Main::STORAGE_MIN) return SetPhase(PHASE_STORAGE_INSUFFICIENT);
  if (beside) return SetPhase(PHASE_DATA_LOAD);
  if (agreed) return SetPhase(PHASE_DOWNLOAD);
  SOUND::BGM().STOP(0.5f);
  Refuse();
}

/// The player did not want to, or could not: back to the title.
void PreparationData::Refuse() {
  SetExitCode(EXIT_CODE_TITLE);
  SetPhase(PHASE_FADE_OUT);
}

void PreparationData::StorageInsufficient() {
  if (GetPhaseTime() == 0) {
    // The same sum as in DownloadConfirm, less what is free. An exact fit is turned away there and
    // gives 0 here, and space freed in the meantime can make it negative; the text then names 1.
    const float missing = GetMegabytes() * 1.5f + Main::STORAGE_MIN - Work().GetFreeSpaceOfStorage();
    const std::string size =
        engine::FormatText(Data::GetText("NETWORK_ASSETBUNDLE_DATA_SIZE", true), missing <= 0 ? 1.0f : missing);
    f_okDialog = MakeTask<OKDialog>(
        engine::FormatText(Data::GetText("NETWORK_ERROR_ASSETBUNDLE_DOWNLOAD_INSUFFICIENT_STORAGE", true), size));
    AddTask(f_okDialog);
    f_okDialog->SetOpenSound(Define::SE::Error);
    return;
  }
  if (!f_okDialog->IsExited()) return;
  f_okDialog = nullptr;
  Refuse();
}

void PreparationData::Download() {
  AssetBundleDownloader& downloader = *Work().assetDownloader;
  if (GetPhaseTime() == 0) {
    // The network stays disabled until the downloader has stopped, so a new way out of this phase
    // must also pass EnableConnect below.
    Work().network->DisableConnect();
    const AssetInfoList files = Work().assetBundle->GetUpdatedAssetInfoList(f_assetGroupList);
    f_maxOfUpdateFiles = static_cast<int32_t>(files.size());
    // The player waits for it, whatever an earlier download beside the game did.
    downloader.SetErrorMode(AssetBundleDownloader::ErrorMode::DialogOpen);
    downloader.Download(files, 1);
    downloader.HideLoadingIcon();
    Flags().updatedAssetFiles = true;
    return ShowProgress(0, 0, f_maxOfUpdateFiles, "NETWORK_ASSETBUNDLE_DOWNLOADING");
  }
  ShowProgress(downloader.GetTotalProgress(), downloader.GetNumOfDownloadedFiles(), f_maxOfUpdateFiles,
               "NETWORK_ASSETBUNDLE_DOWNLOADING");
  if (downloader.IsProcessing()) return;
  Work().network->EnableConnect();
  Work().tips->SetMessage(Data::GetText("NETWORK_ASSETBUNDLE_DOWNLOAD_SUCCESS", true));
  if (f_downloadType != DownloadType::All) {
    // The groups just fetched are taken off the list first, because the next check counts four
    // groups that include them.
    Work().assetBundle->RemoveUpdatedAssetInfoList(f_assetGroupList);
    return LookForRest();
  }
  if (Work().assetBundle->GetNumOfRemoveFiles() > 0) SetPhase(PHASE_ASSET_FILE_DELETE);
  else GoOn();
}

void PreparationData::AssetFileDelete() {
  if (GetPhaseTime() == 0) Work().assetBundle->AssetFileDelete();
  else if (!Work().assetBundle->IsUpdating()) GoOn();
}

// Tables, and what the player owns

/// Each half has three steps.
void PreparationData::ShowStep(int32_t done, std::string_view textID) {
  constexpr int32_t STEPS = 3;
  // std::exchange hands back the old count, so the gauge is redrawn only when the count changes.
  // Integer division gives 33, 66 and 100 for one, two and three steps.
  if (std::exchange(f_doneSteps, done) != done) ShowProgress(static_cast<float>(done * 100 / STEPS), done, STEPS, textID);
}

void PreparationData::DataLoad() {
  Task* main = Work().main;
  if (GetPhaseTime() == 0) {
    resourceLoader()->SetNumParallelLoadingFiles(RESOURCE_LOAD_PARALLEL_LOADING_FILE_MAX);
    if (Flags().updatedAssetFiles) Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    f_dataStep = 0;
    f_doneSteps = -1;
    std::vector sounds(Main::CommonSoundNames.begin(), Main::CommonSoundNames.end());
    // While files of the General group are still to come, only the common sounds are loaded.
    if (Work().assetBundle->GetMaxOfUpdateFiles({AssetGroup::General}) == 0)
      sounds.insert(sounds.end(), Main::GeneralSoundNames.begin(), Main::GeneralSoundNames.end());
    resource()->UnloadRsSound(sounds, main);
    resourceLoader()->LoadRsSound(sounds, main);
    f_request = Work().network->RequestToServer(
        MakeRequest<CommonReadyUp>(CommonReadyUp::Mode::ParallelProcessing, f_downloadType == DownloadType::All),
        Network::IconType::Small, false);
    return;
  }
  const bool shadersReady = Resource::WarmupAllShaders();
  // The tables' files come one group after the other; the bar does not go back for the next.
  const int32_t done = (f_dataStep > 2) + !resourceLoader()->IsLoading(main) + !f_request->IsConnecting();
  // Each finished part adds one: f_dataStep 3 with the sounds ready and the request still open
  // makes 2. The maximum keeps the gauge from dropping when more files start to load for main.
  ShowStep(std::max(done, f_doneSteps), "NETWORK_PREPARING");
  PositionInfoData& positions = *Work().positionInfoData;
  // Returning here skips both the switch and the increment, so a step starts only when the files
  // of the one before have arrived.
  if (Data::IsLoading() || positions.IsLoading()) return;
  constexpr std::span<const int32_t> NO_EVENTS;
  switch (f_dataStep) {
    case 0:
      Data::ClearEventMission();
      Data::LoadGroupOfEventMission(NO_EVENTS);
      break;
    case 1:
      Data::ClearProvisionalMission();
      Data::LoadGroupOfProvisionalMission(NO_EVENTS);
      break;
    case 2: positions.Load(); break;
    default:
      if (f_request->IsConnecting() || resourceLoader()->IsLoading(main) || !shadersReady) return;
      // Put back before the result is looked at, so that a failed request leaves the normal limit
      // too.
      resourceLoader()->SetNumParallelLoadingFiles(f_parallelLoads);
      if (!f_request->IsSuccess()) return Refuse();
      f_request = nullptr;
      return SetPhase(PHASE_PLAYER_DATA_SYNC);
  }
  f_dataStep++;
}

void PreparationData::PlayerDataSync() {
  ServerSaveData& player = *Work().serverSaveData;
  Work().network->playerData().SyncData(SyncDataType::Common);
  player.SetItemInfoList(Data::GetItemInfoList());
  // Who has a team without any lesson knows the game; who has had all of them needs a team.
  if (player.tutorialDictionary.empty() && !player.characterDictionary.empty()) TutorialPlayer::ClearAll();
  if (Flags().tutorialFinished && player.characterDictionary.empty()) GiveFirstTeam();
  // If the server already has the common data in this save version, the update request is skipped.
  if (player.server->versions[static_cast<size_t>(SyncDataType::Common)] == ServerSaveData::SAVE_VERSION_COMMON)
    return SetPhase(PHASE_COMMON_READY_UP_SEQUENTIAL);
  player.UpdateServerVersion(SyncDataType::Common);
  SetPhase(PHASE_PLAYER_DATA_VERSION_UPDATE_SAVE);
}

void PreparationData::PlayerDataVersionUpdateSave() {
  if (GetPhaseTime() == 0) {
    ShowStep(1, "NETWORK_LOADING_PLAYER");
    f_request =
        Work().network->RequestToServer(MakeRequest<Network::Connector::PlayerDataUpdate>(), Network::IconType::Small, false);
  } else if (!f_request->IsConnecting()) {
    if (f_request->IsSuccess()) SetPhase(PHASE_COMMON_READY_UP_SEQUENTIAL);
    else Refuse();
  }
}

void PreparationData::CommonReadyUpSequential() {
  if (GetPhaseTime() == 0) {
    ShowStep(2, "NETWORK_LOADING_PLAYER");
    // DataLoad sent the same request in parallel mode beside the tables. This one goes out only
    // after the player data has been synced and, where needed, its update has succeeded.
    f_request = Work().network->RequestToServer(
        MakeRequest<CommonReadyUp>(CommonReadyUp::Mode::SequentialProcessing, f_downloadType == DownloadType::All),
        Network::IconType::Small, false);
    return;
  }
  if (f_request->IsConnecting()) return;
  if (!f_request->IsSuccess()) return Refuse();
  f_request = nullptr;
  ChooseTitleSkin();
  Data::ClearShopItemInfoList();
  SetExitCode(EXIT_CODE_HOME);
  SetPhase(PHASE_FADE_OUT);
}

/// The title of the season that the player sees outside, for the next start.
void PreparationData::ChooseTitleSkin() {
  const int64_t now = engine::World::Current().clock().unixTime();
  const auto& skins = Data::GetTitleInfoList();
  // The first usable entry in list order wins; with none, -1 is stored. An unchanged ID comes back
  // equal from std::exchange, and nothing is saved.
  const auto skin = std::ranges::find_if(skins, [now](const TitleInfo* info) { return info->CanUse(now); });
  int32_t& chosen = Work().localSaveData->title.titleInfoID;
  if (const int32_t ID = skin == skins.end() ? -1 : (*skin)->ID; std::exchange(chosen, ID) != ID)
    Work().localSaveData->Save(true);
}

// The end

void PreparationData::FadeOut() {
  // Only after the two dialog phases does the wipe fade out here. On other ways the first call
  // does nothing, and a later one goes to CleanUp as soon as no wipe is playing.
  if (GetPhaseTime() == 0 && (GetLastPhase() == PHASE_DOWNLOAD_CONFIRM || GetLastPhase() == PHASE_STORAGE_INSUFFICIENT))
    Work().wipe->FadeOut(Wipe::PlayTime::Fast);
  else if (GetPhaseTime() > 0 && !Work().wipe->IsPlaying()) SetPhase(PHASE_CLEAN_UP);
}

void PreparationData::CleanUp() {
  Work().tips->HideGauge();
  Resource::UnloadUnusedAssets();
  Flags().updatedAssetFiles = false;
  if (GetExitCode() == EXIT_CODE_HOME) {
    SaveShownPictures();
    // A type other than All is BackGround by now, since the lesson types pass LookForRest before
    // they reach DataLoad.
    if (f_downloadType != DownloadType::All) StartDownloadWhilePlayingGames();
  } else {
    Flags().backGroundDownloadEnabled = Flags().tutorialGachaDownloadRequired = false;
    Work().tips->Exit();
  }
  if (Work().footer) Work().footer->Exit();
  Exit(GetExitCode());
}

void PreparationData::StartDownloadWhilePlayingGames() {
  // Set before the early return, so it replaces the dialog mode of Download even when nothing is
  // started here.
  Work().assetDownloader->SetErrorMode(AssetBundleDownloader::ErrorMode::RetryAuto);
  if (f_downloadSkipped) return;
  Flags().tutorialGachaDownloadRequired = false;
  Flags().backGroundDownloadEnabled = true;
  // What is needed first comes first.
  const AssetInfoList files = Work().assetBundle->GetUpdatedAssetInfoList(
      {AssetGroup::Prioritize, AssetGroup::Necessary, AssetGroup::General, AssetGroup::Expansion});
  if (files.empty()) return;
  Work().assetDownloader->Download(files, 1);
  Work().assetDownloader->ShowLoadingIcon();
}

/// The same comic is not shown twice in a week, and each flyer comes once in a round.
void PreparationData::SaveShownPictures() {
  MangaSaveData& manga = *Work().mangaSaveData;
  // Compared before the next line overwrites the saved version; afterwards the two would be equal
  // and a new version would go unsaved after a world view or a flyer.
  const bool versionChanged = manga.appVersion != engine::Version();
  manga.appVersion = engine::Version();
  if (f_tipsType == TipsType::Manga) {
    manga.viewYear = f_year;
    manga.viewWeekNo = f_weekNo;
  }
  if (versionChanged || f_tipsType == TipsType::Manga) manga.Save(true);

  FlyerSaveData& flyers = *Work().flyerSaveData;
  // A flyer start takes over the downloader's list of shown IDs. A comic start empties the saved
  // list if the downloader says so, and otherwise the flyer data is left unsaved.
  if (f_tipsType == TipsType::Flyer) flyers.config.shownIDList = Work().flyerDownloader->GetShownIDList();
  else if (f_tipsType == TipsType::Manga && Work().flyerDownloader->IsClearShownIDList()) flyers.config.shownIDList.clear();
  else return;
  flyers.Save(true);
}

}  // namespace Orvane
