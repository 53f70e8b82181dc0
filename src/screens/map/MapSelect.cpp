/*
 * Runs one board of the map from loading to leaving. On waking it queues what has happened since
 * the last visit; once the board is created, the camera is set and the cover lifted, that queue is
 * played, and then the map opens for touch. A touched square is stored in
 * `Choices().selectedTrekkalStageID`, from which the child menus and the effects read it. A menu
 * that has to wait for the camera is kept in `f_pendingChild`. While something is shown the map is
 * disabled, and each path has to enable it again or leave.
 */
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
#include "masterdata/Events.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/contract/ProvisionalContract.h"
#include "screens/home/NewsBanner.h"
#include "screens/items/RewardDetail.h"
#include "screens/map/AreaSelect.h"
#include "screens/map/Map.h"
#include "screens/map/SeriesSelect.h"
#include "screens/missions/MissionMenu.h"
#include "screens/stage/StageDetail.h"
#include "screens/stage/StageUnlock.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"

namespace Orvane {

using Define::StageType;

namespace {

constexpr float FIELD_OF_VIEW_STORY = 60, FIELD_OF_VIEW_EVENT = 50;
constexpr engine::Vector3 CAMERA_ROTATION_STORY{80, 0.5f, 0}, CAMERA_ROTATION_EVENT{66, 0, 0};

// The kinds of square that lead to another place instead of a match; `DecideStage` follows their
// `areaMovementID`.
bool LeadsOn(StageType type) {
  return type == StageType::AreaMovementNext || type == StageType::AreaMovementBack || type == StageType::SecretEntrance ||
         type == StageType::SecretExit;
}

}  // namespace

MapSelect::MapSelect(AreaInfo& area)
    : BoardScreen(area, Map::EXIT_CODE_GAME), f_event(StageProgress::IsEventSeries(area.series)) {}

// Life

void MapSelect::OnAwake() {
  SubScreen::OnAwake();
  SetName("MapSelect");
  using enum Define::URLType;
  SetPlayGuide(f_event                                            ? PlayGuide_TeamStory
               : f_areaInfo.series == Define::Series::StrongEnemy ? PlayGuide_StrongEnemy
                                                                  : PlayGuide_StoryMap);
  DisableBase();
  const bool characterAdded = StageProgress::Enter(f_areaInfo).characterAdded;
  f_stageUnlock =
      AddTask(MakeTask<StageUnlock>(f_areaInfo, StageUnlock::CallbackReleaseConditionDialogClosed::Weak(
                                                    this, [this](bool opened) { OnStageUnlockConditionClosed(opened); })));
  // This fills the queue without playing it: nothing is in sight yet, and `OnFadeInFinished` or
  // `Appear` takes the first entry later.
  CheckEffect(false, false);
  // Comes after `CheckEffect`, so that the trial character is told of last. The story is queued
  // before the contract because entries are played from the front.
  if (characterAdded) {
    AddStory(Data::GetProvisionalContractInfo(FindTrialCharacter())
                 ->scriptIDs[ProvisionalContractInfo::ScriptType::ProvisionalContract]);
    f_effectQueue.push_back(EffectType::ProvisionalContract);
  }
  if (!f_effectQueue.empty()) HideBars();
}

void MapSelect::OnStart() {
  SubScreen::OnStart();
  const Wipe* wipe = Work().homeWipe;
  // Open tips win over the wipe. With neither, the type stays `None`, and `In` goes the same plain
  // way as for `TeamStoryTelop`.
  if (Work().tips && Work().tips->IsOpened()) f_transitionType = TransitionType::Tips;
  else if (wipe != nullptr && wipe->GetPlayMode() == Wipe::PlayMode::Blank)
    f_transitionType = wipe->GetWipeType() == Wipe::Type::Trekkal ? TransitionType::AreaMove : TransitionType::TeamStoryTelop;
}

void MapSelect::OnLoad() {
  resourceLoader()->LoadRsPrefab(GetLayouts(), this);
  CreateBanner();
  resourceLoader()->LoadRsTexture(GetHeaderTexture(), this);
  SOUND::SOUND_GROUP_SET(f_areaInfo.soundSetID);
  const RecordList<StageInfo>& stages = StageProgress::GetStages(f_areaInfo);
  // The category is read from the first stage, so a place without stages has to be passed over.
  if (!stages.empty()) Data::LoadGroupOfTeam(stages.front()->category, f_areaInfo.ID);
}

void MapSelect::CreateBanner() {
  // Whole division puts three neighbouring series values into one story: 3, 4 and 5 all give 1.
  // The highest value that passes is 8, which gives 2; 9 gives 3, for which `excepted` has no
  // entry.
  const int32_t story = +f_areaInfo.series / 3;
  if (f_areaInfo.series < Define::Series::Series1 || story > 2) return;
  const int64_t now = Work().GetUnixTime();
  const auto& drops = Data::GetGlobalDropInfoList();
  // Takes the first drop in the list that does not except this story and can be used now. Later
  // ones are not looked at, so there is one banner at most.
  const auto drop = std::ranges::find_if(drops, [=](const GlobalDropInfo* each) {
    const bool excepted[] = {each->exceptVaro, each->exceptSelik, each->exceptDrovan};
    return !excepted[story] && each->CanUse(now);
  });
  if (drop != drops.end()) f_banner = AddTask(MakeTask<NewsBanner>(NewsBanner::Mode::Story, (*drop)->bannerID, false));
}

void MapSelect::OnLoaded() {
  SubScreen::OnLoaded();
  // Nothing comes into sight before the board calls back; the camera and the entry are set going
  // from there.
  f_board = AddTask(MakeTask<MapBoard>(f_areaInfo, MapBoard::CallbackCreatedBoard::Once(this, [this] { OnMapBoardCreated(); })));
}

void MapSelect::OnMapBoardCreated() {
  // `f_event` alone would not do here: strong rivals share the camera of the events.
  const bool event = StageProgress::IsEventSeries(f_areaInfo.series) || f_areaInfo.series == Define::Series::StrongEnemy;
  SetUpCamera(event ? FIELD_OF_VIEW_EVENT : FIELD_OF_VIEW_STORY, event ? CAMERA_ROTATION_EVENT : CAMERA_ROTATION_STORY,
              static_cast<float>(Work().localSaveData->area.cameraDistance), Choices().selectedTrekkalStageID);
  // The timer lets the board's callback return before `In` begins to work on `f_board`.
  EntryTimerEvent([this] { In(); }, 1);
}

// Into sight

void MapSelect::In() {
  EnableMenuTouch();
  SOUND::BGM().PLAY(Define::BGM::Trekkal, 2, true);
  // Has to happen while the map is still covered, or the opened board would be seen before the
  // effect that opens it.
  if (std::ranges::count(f_effectQueue, EffectType::AreaOpen) > 0) f_board->SetAreaOpen(false);
  // Wipe and tips end in callbacks of their own: `OnWipeInFinished` goes straight to
  // `OnFadeInFinished`, and `OnTipsExited` takes the way through `Appear`.
  if (f_transitionType == TransitionType::AreaMove) return WipeIn(Wipe::Type::Trekkal);
  if (f_transitionType == TransitionType::Tips) return Work().tips->Close(true);
  Appear();
}

/// The gate of a strong rival lifts the covers itself.
void MapSelect::Appear() {
  // This holds only when `AreaOpen` is the very first entry. If a story stands before it, the map
  // is uncovered in the usual way and `OnFadeInFinished` plays the queue.
  const bool gate =
      f_areaInfo.series == Define::Series::StrongEnemy && !f_effectQueue.empty() && f_effectQueue.front() == EffectType::AreaOpen;
  gate ? PlayNextEffect() : Uncover();
}

void MapSelect::OnTipsExited() {
  SubScreen::OnTipsExited();
  Work().tips = nullptr;
  // Only an entry that has waited for the tips goes on from here; for the other entries the map is
  // uncovered elsewhere.
  if (f_transitionType == TransitionType::Tips) Appear();
}

void MapSelect::OnWipeInFinished() {
  SubScreen::OnWipeInFinished();
  // The wipe is shared between screens. `MoveArea` in the place before has raised its layer and
  // priority, and both are put back here.
  Work().homeWipe->ResetRenderLayer();
  Work().homeWipe->ResetDrawPriority();
  OnFadeInFinished();
}

void MapSelect::OnFadeInFinished() {
  // This method can run twice in one entry: first to start the queue, then again from
  // `OnConnectedEffectPlayEnded` when the queue is empty and the map is not open yet.
  const int32_t stageID = GetInterruptedStageID();
  if (!f_effectQueue.empty()) return PlayNextEffect();
  if (stageID == -1) return ShowNextStage(), Open();
  // An interrupted match brings its details back before the map has opened. When that dialog
  // exits, `OnChildMenuExited` finds the map unopened and opens it.
  Choices().selectedTrekkalStageID = stageID;
  OpenLater(ChildMenuType::StageDetail);
  MoveCamera(stageID);
}

void MapSelect::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  OpenExtras();
  EnableMap();
  f_board->ShowArrow(Work().GetDifficultyLevel(f_areaInfo.series));
  Teach();
}

// Away

void MapSelect::MoveArea(int32_t areaID) {
  // The exit code keeps the destination while the wipe runs; `OnWipeOutFinished` reads it back and
  // leaves with it.
  SetExitCode(areaID);
  DisableMap();
  CloseButtons();
  HideBars();
  Wipe* wipe = Work().homeWipe;
  // Without a wipe no callback would come, so the screen leaves at once.
  if (wipe == nullptr) return Leave(areaID);
  wipe->SetRenderLayer(Define::RENDER_LAYER_TRANSITION);
  wipe->SetDrawPriority(100);
  WipeOut(Wipe::Type::Trekkal);
}
void MapSelect::OnWipeOutFinished() {
  SubScreen::OnWipeOutFinished();
  // Serves two ways out: to another place, with its ID from `MoveArea`, and home when an event has
  // ended, with the code that `CanStart` has set.
  Leave(GetExitCode());
}

void MapSelect::ConnectStageItemGet(const StageInfo& stage) {
  std::vector<ItemGetDialog::GotItemInfo> items;
  // An ID of -1 marks an empty slot. With slots 7, -1 and 9 the list holds 7 and 9.
  for (const StageInfo::FirstClearItem& item : stage.firstClearItems)
    if (item.ID != -1) items.push_back({item.ID, item.num});
  using Network::Connector::StageItemGet;
  ConnectServer(Network::MakeRequest<StageItemGet>(stage.ID, Define::DifficultyLevel::Lv1, false),
                CallbackMethodConnectEnded::Once(this, [this, items](bool success, auto&&...) {
                  // A failed request leaves the box as it was; the player gets the map back and
                  // can touch the square again.
                  if (!success) return EnableMap();
                  // Has to be filled before `CheckEffect`: a list that is not empty is what queues
                  // `StageItemGet`, and what makes `OnConnectedEffectPlayEnded` open the dialog.
                  f_itemInfoList = items;
                  CloseButtons();
                  HideBars();
                  f_board->HideArrow();
                  CheckEffect(true, false);
                }));
}

// Squares

bool MapSelect::CanTouch(const StageInfo& stage) const {
  if (!StageProgress::IsReleased(stage) || stage.type == StageType::None || stage.type == StageType::Start) return false;
  // A box that has been opened cannot be opened a second time.
  if (stage.type == StageType::Item && StageProgress::IsCleared(stage)) return false;
  // In the first series, boxes and ways onward also look at the stages before them; other squares,
  // and all other series, need no more than the checks above.
  const bool guarded =
      stage.type == StageType::Item || stage.type == StageType::AreaMovementNext || stage.type == StageType::SecretEntrance;
  if (f_areaInfo.series != Define::Series::Series1 || !guarded) return true;
  const auto& conditions = stage.releaseConditionInfos;
  // A visible stage that has been cleared ends the search with yes. Hidden or missing stages are
  // passed over, but when one is the last condition the answer is no: a hidden stage alone
  // refuses, while a hidden one followed by a visible cleared one allows the touch.
  for (const StageReleaseConditionInfo& condition : conditions) {
    const StageInfo* before = StageProgress::FindStage(f_areaInfo, condition.releaseStageID);
    if (before == nullptr || before->hide) {
      // Compares addresses, so the loop has to run by reference; a copy would not be equal to the
      // last element.
      if (&condition == &conditions.back()) return false;
    } else if (StageProgress::IsCleared(*before)) {
      return true;
    }
  }
  return true;
}

void MapSelect::DecideStage(const StageInfo& stage) {
  // Each branch below has to give the map back itself or start something that does so at its end.
  DisableMap();
  Choices().selectedTrekkalStageID = stage.ID;
  // The timed lock is asked first, because its dialog takes the place of the usual unlock
  // conditions.
  if (f_board->GetLockType(stage.ID) == MapBoardStageStory::LockType::TimedExpression)
    return OpenChild(ChildMenuType::AreaLockDialog);
  if (!StageProgress::IsUnlocked(stage)) {
    // The menu is noted before the camera sets off, since `OnCameraMoved` opens whatever is
    // pending at its arrival.
    OpenLater(ChildMenuType::UnlockCondition);
    return MoveCamera(stage.ID);
  }
  if (stage.type == StageType::Item) return ConnectStageItemGet(stage);
  // A way without an area ID above 0 leads nowhere yet, and the lock dialog is shown instead.
  if (LeadsOn(stage.type))
    return stage.areaMovementID > 0 ? MoveArea(stage.areaMovementID) : OpenChild(ChildMenuType::AreaLockDialog);
  if (!StageProgress::IsPlayed(stage)) return EnableMap();
  OpenLater(ChildMenuType::StageDetail);
  CloseButtons();
  MoveCamera(stage.ID);
}

// A match begins

void MapSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  SubScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  // `CanStart` is asked last because it opens a dialog when it refuses; without the stage details
  // on screen nothing may pop up.
  if (button == Footer::Button::Play && f_stageDetail != nullptr && CanStart()) ConnectGameStart();
}

bool MapSelect::CanStart() {
  const auto refuse = [this](std::string_view text) {
    OKDialog* dialog = AddTask(MakeTask<OKDialog>(Data::GetText(text, false)));
    dialog->SetOpenSound(Define::SE::Alarm);
    // Goes past `ShowChild` on purpose of `f_child`: the stage details stay open beneath this
    // dialog, and `f_child` has to go on pointing to them.
    CreateChildMenu(dialog, +ChildMenuType::OKDilalog);
    return false;
  };
  // Even where a team is lent, the player has to have one.
  const ServerSaveData& player = *Work().serverSaveData;
  const auto* team = player.teamDictionary.Find(player.GetSelectedTeamNo());
  const bool lent = Work().gameInfo->stageInfo()->teamID > 0 && f_areaInfo.series != Define::Series::Tutorial;
  // A missing team and a team with a single empty place, marked by -1, are both refused.
  if (lent && (team == nullptr || std::ranges::any_of((*team)->memberIDs, [](int32_t ID) { return ID == -1; })))
    return refuse("GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_TEAM");
  const EventInfo* event = f_areaInfo.series == Define::Series::StrongEnemy ? Data::GetEventInfo(f_areaInfo.eventID) : nullptr;
  // Only strong rivals are bound to a time here. For the other series, and when no event is found,
  // `event` is null and the match may start.
  if (event == nullptr || event->IsOpening(Work().GetUnixTime())) return true;
  // Set before the dialog opens: when it exits, this code tells `OnChildMenuExited` to wipe out to
  // the home menu. After the other refusal the buttons of the stage details are enabled again.
  SetExitCode(Map::EXIT_CODE_HOME_MENU);
  return refuse("MAP_DIALOG_EVENT_END");
}

/// What an event makes stronger counts from now on.
void MapSelect::OnGameStarted() {
  // The ID comes from different fields: an event place is its own event, while strong rivals name
  // theirs in `eventID`.
  if (f_event) Choices().selectedEventID = f_areaInfo.ID;
  if (f_areaInfo.series == Define::Series::StrongEnemy) Choices().selectedEventID = f_areaInfo.eventID;
}

void MapSelect::ConnectGameStart() {
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  // The cost is put into the game before the request is built from it.
  game->cost = game->stageInfo()->cost;
  using Network::Connector::GameStart;
  BoardScreen::ConnectGameStart(Network::MakeRequest<GameStart>(game, GameStart::TeamOf(*game)));
}

// Child menus

int32_t MapSelect::GetStageID(int32_t number) const { return StageProgress::GetStageID(f_areaInfo, number); }

void MapSelect::OnCameraMoved() {
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_MOVED);
  OpenPendingChild();
}

void MapSelect::OpenPendingChild() {
  // The field is cleared before the menu opens, so that another camera movement does not open it
  // again, and a menu noted meanwhile is not wiped away.
  if (f_pendingChild != ChildMenuType::None) OpenChild(std::exchange(f_pendingChild, ChildMenuType::None));
}

void MapSelect::ShowChild(ChildMenuType type, Menu* menu, bool parentControlEnabled) {
  // Remembered so that `OnChildMenuExited` can read the exit code of the menu.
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
      // Whoever has not won it yet begins at the first level.
      if (!Work().CanPlayHardMode(Choices().selectedTrekkalStageID)) {
        Work().SetDifficultyLevel(f_areaInfo.series, Define::DifficultyLevel::Lv1);
        Work().localSaveData->Save(true);
      }
      // Whoever was at his team meanwhile still wants the same match, and as many in a row.
      if (GetInterruptedStageID() == -1)
        Work().gameInfo =
            std::make_shared<GameInfo>(Choices().selectedTrekkalStageID, Work().GetDifficultyLevel(f_areaInfo.series));
      // Kept apart from `f_child` with its own type, because the footer's Play button asks for it
      // and a refused start enables its buttons again.
      return ShowChild(type, f_stageDetail = AddTask(MakeTask<StageDetailDialog>(Choices().selectedTrekkalStageID)));
    case ChildMenuType::UnlockCondition:
      // This one does not go through `ShowChild`: `f_stageUnlock` opens the dialog, and the answer
      // arrives in `OnStageUnlockConditionClosed`.
      return f_stageUnlock->OpenConditionDialog(*StageProgress::FindStage(f_areaInfo, Choices().selectedTrekkalStageID));
    case ChildMenuType::ItemGetDialog: {
      std::string title, message;
      Dialog::SplitText(Data::GetText("MAP_ITEM_GET_DIALOG", false), title, message);
      // The list is emptied as it is handed over. Otherwise the next check would queue the box
      // again and show the same items once more.
      return ShowChild(type, AddTask(MakeTask<ItemGetDialog>(std::exchange(f_itemInfoList, {}), message, title)), true);
    }
    case ChildMenuType::ProvisionalContract: return ShowChild(type, AddTask(MakeTask<ProvisionalContract>(FindTrialCharacter())));
    case ChildMenuType::Mission:
      return ShowChild(type, AddTask(MakeTask<MissionMenu>(f_event ? MissionChecker::Type::Event : MissionChecker::Type::Normal,
                                                           f_areaInfo.ID)));
    case ChildMenuType::RewardDetail: return ShowChild(type, AddTask(MakeTask<RewardDetailDialog>(f_rewardID)));
    case ChildMenuType::AreaLockDialog: return ShowDialog(type, AddTask(MakeTask<AreaLockDialog>(f_areaInfo.series)));
    default: return EnableMap();
  }
}

void MapSelect::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (ChildMenuType(childMenuNo) == ChildMenuType::OKDilalog)
    return GetExitCode() == Map::EXIT_CODE_HOME_MENU ? WipeOut(Wipe::Type::Normal) : f_stageDetail->EnableAllButton();
  // The exit code has to be read before the reference is dropped; without a remembered menu it
  // counts as 0.
  const int32_t exitCode = f_child != nullptr ? f_child->GetExitCode() : 0;
  f_child = nullptr;
  switch (ChildMenuType(childMenuNo)) {
    case ChildMenuType::StageDetail:
      f_stageDetail = nullptr;
      // A match is about to begin, so the map behind must not come back.
      if (f_starts) return;
      // The details of an interrupted match were shown before the map opened, so the opening is
      // made up for now.
      if (!IsOpened()) return Open();
      // What was skipped there counts as well.
      UpdateHead();
      UpdateDifficultySprite();
      f_board->UpdateStageSpriteInfo(MapBoard::Info(Work().localSaveData->area.showInfoType));
      break;
    case ChildMenuType::SeriesSelect:
      if (exitCode != SeriesSelect::EXIT_CODE_CHANGE) break;
      // A series with a single place needs no list: the player goes there at once, or stays if it
      // is this one.
      if (const auto places = AreaSelect::GetPlaces(Work().localSaveData->area.selectedSeriesID); places.size() == 1) {
        if (places.front()->ID == f_areaInfo.ID) break;
        return MoveArea(places.front()->ID);
      }
      // Makes the way back from the list of places lead to the shelf of stories and not to the
      // map.
      f_seriesSelected = true;
      return OpenChild(ChildMenuType::AreaSelect);
    case ChildMenuType::AreaSelect:
      // Codes above `EXIT_CODE_SERIES` are IDs of places.
      if (exitCode > AreaSelect::EXIT_CODE_SERIES) return MoveArea(exitCode);
      // The exchange stands first so that the mark is cleared whatever the exit code is. The shelf
      // opens again if the player came from it or has asked for it; otherwise the map returns.
      if (!std::exchange(f_seriesSelected, false) && exitCode != AreaSelect::EXIT_CODE_SERIES) break;
      return OpenChild(ChildMenuType::SeriesSelect);
    case ChildMenuType::RewardDetail:
    // `DecideStage` shows the lock dialog without closing the panels, so touch is all that has to
    // come back.
    case ChildMenuType::AreaLockDialog: return EnableMap();
    case ChildMenuType::Mission:
      UpdateHead();
      break;
    case ChildMenuType::ItemGetDialog:
      // The story of an opened box waits until its items have been shown; it is queued now and
      // played at once if there is one.
      AddStoryOfStage(*StageProgress::FindStage(f_areaInfo, Choices().selectedTrekkalStageID), true);
      if (!f_effectQueue.empty()) return PlayNextEffect();
      ShowNextStage();
      break;
    // These menus are steps of the effect queue, and their exit is what plays the next step.
    case ChildMenuType::ConditionClearDialog:
    case ChildMenuType::FriendNumUpDialog:
    case ChildMenuType::StadiumUnlockDialog:
    case ChildMenuType::DifficultyUnlockDialog:
    case ChildMenuType::ProvisionalContractEffect:
    case ChildMenuType::Telop: return OnEffectPlayEnded();
    default: break;
  }
  OpenButtons();
  ShareBars();
  EnableMap();
}

}  // namespace Orvane
