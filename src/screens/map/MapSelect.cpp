#include "screens/map/MapSelect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/StageItemGet.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "player/LocalSaveData.h"
#include "screens/home/Header.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/Map.h"
#include "screens/map/SeriesSelect.h"
#include "screens/map/StageProgress.h"
#include "screens/stage/StageCost.h"
#include "screens/stage/StageDetail.h"
#include "screens/stage/StageUnlock.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"

namespace Orvane {

namespace {

constexpr float FIELD_OF_VIEW_STORY = 60, FIELD_OF_VIEW_EVENT = 50, CAMERA_NEAR = 0.1f, CAMERA_FAR = 2000;
constexpr engine::Vector3 CAMERA_ROTATION_STORY{80, 0.5f, 0}, CAMERA_ROTATION_EVENT{66, 0, 0};
/// Ticks in which the covers go.
constexpr int32_t TIME_UNCOVER = 11;
/// Ticks of the curtain before a match.
constexpr int32_t TIME_GAME_START = 60;

}  // namespace

// Life

void MapSelect::OnAwake() {
  SubScreen::OnAwake();
  SetName("MapSelect");
  DisableBase();
  StageProgress::Enter(f_areaInfo);
  f_stageUnlock = AddTask(MakeTask<StageUnlock>(f_areaInfo, StageUnlock::CallbackReleaseConditionDialogClosed::Weak(this, [this](bool opened) {
                            OnStageUnlockConditionClosed(opened);
                          })));
  CheckEffect(false, false);
  if (!f_effectQueue.empty()) CloseBars();
}

void MapSelect::OnStart() {
  SubScreen::OnStart();
  const Wipe* wipe = Work().homeWipe;
  if (Work().tips && Work().tips->IsOpened()) f_transitionType = TransitionType::Tips;
  else if (wipe != nullptr && wipe->GetPlayMode() == Wipe::PlayMode::Blank)
    f_transitionType = wipe->GetWipeType() == Wipe::Type::Trekkal ? TransitionType::AreaMove : TransitionType::TeamStoryTelop;
}

void MapSelect::OnLoad() {
  resourceLoader()->LoadRsPrefab({"MenuPrefabs/Subs/sub_trekkal_header", "MenuPrefabs/Subs/sub_trekkal_buttons", "MenuPrefabs/Subs/sub_common_zoom"}, this);
  resourceLoader()->LoadRsTexture("Textures/Series/Logos/" + f_areaInfo.headerImage, this);
  SOUND::SOUND_GROUP_SET(f_areaInfo.soundSetID);
  const RecordList<StageInfo>& stages = StageProgress::GetStages(f_areaInfo);
  if (!stages.empty()) Data::LoadGroupOfTeam(stages.front()->category, f_areaInfo.ID);
}

void MapSelect::OnLoaded() {
  SubScreen::OnLoaded();
  f_board = AddTask(MakeTask<MapBoard>(f_areaInfo, MapBoard::CallbackCreatedBoard::Once(this, [this] { OnMapBoardCreated(); })));
}

void MapSelect::OnMapBoardCreated() {
  const bool event = StageProgress::IsEventSeries(f_areaInfo.series) || f_areaInfo.series == Define::Series::StrongEnemy;
  Camera& camera = *f_board->GetCamera();
  camera.SetFieldOfView(event ? FIELD_OF_VIEW_EVENT : FIELD_OF_VIEW_STORY);
  camera.SetNearClipPlane(CAMERA_NEAR);
  camera.SetFarClipPlane(CAMERA_FAR);
  f_distanceType = GetDistanceType(static_cast<float>(Work().localSaveData->area.cameraDistance));
  f_board->SetDistanceCameraDefault(f_areaInfo.fieldOfView);
  f_board->SetDistanceCameraMin(f_areaInfo.filedOfViewMin > 0 ? f_areaInfo.filedOfViewMin : f_areaInfo.fieldOfView);
  f_board->SetDistanceCameraMax(f_areaInfo.filedOfViewMax > 0 ? f_areaInfo.filedOfViewMax : f_areaInfo.fieldOfView);
  f_board->SetRotationCamera(event ? CAMERA_ROTATION_EVENT : CAMERA_ROTATION_STORY);
  f_board->SetPositionCamera(f_board->GetPositionStage(Work().selectedTrekkalStageID));
  f_board->SetDistanceCamera(GetDistance(f_distanceType));
  SetBoardControl(false);
  UpdateScaleSprite(f_board->GetDistanceCamera(), true);
  EntryTimerEvent([this] { In(); }, 1);
}

// Into sight

void MapSelect::In() {
  EnableMenuTouch();
  SOUND::BGM().PLAY(Define::BGM::Trekkal, 2, true);
  if (std::ranges::count(f_effectQueue, EffectType::AreaOpen) > 0) f_board->SetAreaOpen(false);
  if (f_transitionType == TransitionType::AreaMove) return WipeIn(Wipe::Type::Trekkal);
  if (f_transitionType == TransitionType::Tips) return Work().tips->Close(true);
  Uncover();
}

void MapSelect::Uncover() {
  for (Wipe* wipe : {Work().wipe.get(), Work().homeWipe.get()})
    if (wipe != nullptr) wipe->FadeIn(Wipe::PlayTime::LittleFast);
  EntryTimerEvent([this] { OnFadeInFinished(); }, TIME_UNCOVER);
}

void MapSelect::OnTipsExited() {
  SubScreen::OnTipsExited();
  Work().tips = nullptr;
  if (f_transitionType == TransitionType::Tips) Uncover();
}

void MapSelect::OnWipeInFinished() {
  SubScreen::OnWipeInFinished();
  Work().homeWipe->ResetRenderLayer();
  Work().homeWipe->ResetDrawPriority();
  OnFadeInFinished();
}

void MapSelect::OnFadeInFinished() {
  if (!f_effectQueue.empty()) return PlayNextEffect();
  if (Work().interruptedStageID == -1) return Open();
  // The player comes back from the team, and goes on with the stage.
  Work().selectedTrekkalStageID = Work().interruptedStageID;
  OpenLater(ChildMenuType::StageDetail);
  MoveCamera(Work().interruptedStageID);
}

void MapSelect::OnOpen(int32_t groupNo) {
  // Without the hook of sub screens, which would put the buttons of the bars to rest.
  Menu::OnOpen(groupNo);
  OpenBars();
}

void MapSelect::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  EnableMap();
  f_board->ShowArrow(Work().GetDifficultyLevel(f_areaInfo.series));
}

// Away

void MapSelect::MoveArea(int32_t areaID) {
  SetExitCode(areaID);
  DisableMap();
  CloseButtons();
  CloseBars();
  Wipe* wipe = Work().homeWipe;
  if (wipe == nullptr) return Leave(areaID);
  wipe->SetRenderLayer(Define::RENDER_LAYER_TRANSITION);
  wipe->SetDrawPriority(100);
  WipeOut(Wipe::Type::Trekkal);
}
void MapSelect::OnWipeOutFinished() {
  SubScreen::OnWipeOutFinished();
  Leave(GetExitCode());
}

void MapSelect::ConnectStageItemGet(const StageInfo& stage) {
  std::vector<ItemGetDialog::GotItemInfo> items;
  for (const StageInfo::FirstClearItem& item : stage.firstClearItems)
    if (item.ID != -1) items.push_back({item.ID, item.num});
  using Network::Connector::StageItemGet;
  ConnectServer(Network::MakeRequest<StageItemGet>(stage.ID, Define::DifficultyLevel::Lv1, false),
                CallbackMethodConnectEnded::Once(this, [this, items](bool success, auto&&...) {
                  if (!success) return EnableMap();
                  f_itemInfoList = items;
                  CloseButtons();
                  CloseBars();
                  f_board->HideArrow();
                  CheckEffect(true, false);
                }));
}

// A match begins

void MapSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  SubScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  if (button == Footer::Button::Play && f_stageDetail != nullptr) ConnectGameStart();
}

void MapSelect::ConnectGameStart() {
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  game->cost = game->stageInfo()->cost;
  if (Work().network == nullptr) return StartGame();
  using Network::Connector::GameStart;
  ConnectServer(Network::MakeRequest<GameStart>(game, GameStart::TeamOf(*game)),
                CallbackMethodConnectEnded::Once(this, [this](bool success, auto&&...) { OnConnectedGameStart(success); }));
}

void MapSelect::OnConnectedGameStart(bool success) {
  if (!success) {
    // The player may change the team, or turn back.
    if (f_stageDetail != nullptr) f_stageDetail->EnableAllButton();
    if (PlayerTeamCard* card = Work().playerTeamCard) {
      card->EnableTeamChange();
      card->EnableCharacterDetail();
      card->EnableButton();
      card->ShowCursor(true);
    }
    return;
  }
  if (!ShowStageCost(PointConsumptionEffect::CallbackMethodExit::Once(this, [this] { StartGame(); }))) StartGame();
}

void MapSelect::StartGame() {
  f_starts = true;
  DisableMap();
  SOUND::BGM().STOP();
  if (Wipe* wipe = Work().wipe) wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart);
  EntryTimerEvent([this] { Leave(Map::EXIT_CODE_GAME); }, TIME_GAME_START);
}

void MapSelect::Leave(int32_t exitCode) {
  if (std::exchange(f_left, true)) return;
  DisableMap();
  Exit(exitCode);
}

// Child menus

void MapSelect::OpenPendingChild() {
  if (f_pendingChild != ChildMenuType::None) OpenChild(std::exchange(f_pendingChild, ChildMenuType::None));
}

void MapSelect::ShowChild(ChildMenuType type, Menu* menu, bool parentControlEnabled) {
  f_child = CreateChildMenu(menu, +type, parentControlEnabled);
}
void MapSelect::ShowDialog(ChildMenuType type, Dialog* dialog, bool parentControlEnabled) {
  dialog->SetOpenSound(Define::SE::Information);
  ShowChild(type, dialog, parentControlEnabled);
}

void MapSelect::OpenChild(ChildMenuType type) {
  switch (type) {
    case ChildMenuType::SeriesSelect: return ShowChild(type, AddTask(MakeTask<SeriesSelect>(true)));
    case ChildMenuType::AreaSelect: {
      AreaSelect* places = AddTask(MakeTask<AreaSelect>(true));
      places->SetSeriesID(Work().localSaveData->area.selectedSeriesID);
      return ShowChild(type, places);
    }
    case ChildMenuType::StageDetail:
      Work().gameInfo = std::make_shared<GameInfo>(Work().selectedTrekkalStageID, Work().GetDifficultyLevel(f_areaInfo.series));
      return ShowChild(type, f_stageDetail = AddTask(MakeTask<StageDetailDialog>(Work().selectedTrekkalStageID)));
    case ChildMenuType::UnlockCondition: return f_stageUnlock->OpenConditionDialog(*StageProgress::FindStage(f_areaInfo, Work().selectedTrekkalStageID));
    case ChildMenuType::ItemGetDialog: {
      std::string title, message;
      Dialog::SplitText(Data::GetText("MAP_ITEM_GET_DIALOG", false), title, message);
      return ShowChild(type, AddTask(MakeTask<ItemGetDialog>(std::exchange(f_itemInfoList, {}), message, title)), true);
    }
    case ChildMenuType::AreaLockDialog: return ShowDialog(type, AddTask(MakeTask<AreaLockDialog>(f_areaInfo.series)));
    default: return EnableMap();
  }
}

void MapSelect::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  const int32_t exitCode = f_child != nullptr ? f_child->GetExitCode() : 0;
  f_child = nullptr;
  switch (ChildMenuType(childMenuNo)) {
    case ChildMenuType::StageDetail:
      f_stageDetail = nullptr;
      if (f_starts) return;
      if (!IsOpened()) return Open();
      f_board->UpdateStageSpriteInfo(MapBoard::Info(Work().localSaveData->area.showInfoType));
      break;
    case ChildMenuType::SeriesSelect:
      if (exitCode != SeriesSelect::EXIT_CODE_CHANGE) break;
      f_seriesSelected = true;
      return OpenChild(ChildMenuType::AreaSelect);
    case ChildMenuType::AreaSelect:
      if (exitCode > AreaSelect::EXIT_CODE_SERIES) return MoveArea(exitCode);
      if (!std::exchange(f_seriesSelected, false) && exitCode != AreaSelect::EXIT_CODE_SERIES) break;
      return OpenChild(ChildMenuType::SeriesSelect);
    case ChildMenuType::AreaLockDialog: return EnableMap();
    case ChildMenuType::ConditionClearDialog:
    case ChildMenuType::DifficultyUnlockDialog:
    case ChildMenuType::Telop: return OnEffectPlayEnded();
    default: break;
  }
  OpenButtons();
  OpenBars();
  EnableMap();
}

}  // namespace Orvane
