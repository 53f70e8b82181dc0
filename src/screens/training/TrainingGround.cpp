/*
 * Runs the map of a training ground: it shows what has changed, lets the player choose a square,
 * and starts a match or opens a box. Effects wait in f_playEffectQueue; PlayNextEffect takes the
 * first, and OnEffectPlayEnded comes back for the next until the queue is empty and the map can
 * open or resume. A chosen training passes from DecideStage through the camera's move to
 * OnCameraMoved, which opens the detail, and from there to the footer's play button. A box goes to
 * the server instead, and its answer fills the queue again. OnChildMenuExited leads back from
 * whatever lay over the map.
 */
#include "screens/training/TrainingGround.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/StageItemGet.h"
#include "framework/Define.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "rules/TrainingProgress.h"
#include "screens/map/MapTelop.h"
#include "screens/stage/StageCost.h"
#include "screens/stage/StageDetail.h"
#include "screens/training/TrainingGroundBoard.h"
#include "screens/training/TrainingGroundHeader.h"
#include "script/tutorial/Teach.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"

#include <algorithm>

namespace Orvane {

using Define::StageType;

namespace {
constexpr std::string_view LAYOUT_SCALE = "MenuPrefabs/Subs/sub_common_zoom",
                           LAYOUT_SKIP = "MenuPrefabs/Systems/button_simple_skip";
constexpr float CAMERA_FIELD_OF_VIEW = 60;
constexpr engine::Vector3 CAMERA_ROTATION{80, 0.5f, 0};
constexpr int32_t PRIORITY_INFO = 20;
}  // namespace

StageBoard* TrainingGround::stageBoard() const { return f_board; }

// Into sight

void TrainingGround::OnAwake() {
  BoardScreen::OnAwake();
  SetName("TrainingGround");
  SetPlayGuide(Define::URLType::PlayGuide_TrainingGround);
  DisableBase();
  TrainingProgress::Enter(f_areaInfo);
  // The entry is found by the stamina item, not by the area's ID, and has to exist once Enter has
  // run. Its last reset decides which midnight ends the day: if that was yesterday, f_nextDay has
  // already passed when the map opens.
  TrainingGroundEntity& ground = *Work().serverSaveData->trainingGroundDictionary[f_areaInfo.staminaItemID];
  // Midnight may have passed at home.
  f_nextDay = WorkArea::GetUnixTimeOfNextDay(ground.lastResetDate > 0 ? ground.lastResetDate.value() : Work().GetUnixTime());
  // On the first visit the gate is queued before CheckEffect adds anything, so it plays first.
  // f_playEffectFirstOpen stays set until the stages open, and gives that effect its skip button.
  if (!ground.firstWipePlayed) {
    ground.firstWipePlayed = f_playEffectFirstOpen = true;
    f_playEffectQueue.push_back(EffectType::AreaOpen);
  }
  CheckEffect();
  if (!f_playEffectQueue.empty()) HideBars();
}

void TrainingGround::OnStart() {
  BoardScreen::OnStart();
  f_subHeader = AddTask(MakeTask<TrainingGroundHeader>(
      f_areaInfo, TrainingGroundHeader::CallbackControl::Weak(this, [this](bool enabled) { SetControl(enabled); }),
      TrainingGroundHeader::CallbackPurchased::Weak(this, [this](Define::ShopItemCategory category) { OnPurchased(category); })));
}

void TrainingGround::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT_SCALE, LAYOUT_SKIP}, this);
  SOUND::SOUND_GROUP_SET(f_areaInfo.soundSetID);
  Data::LoadGroupOfTeam(StageCategory::TrainingGround, f_areaInfo.ID);
}

void TrainingGround::OnLoaded() {
  BoardScreen::OnLoaded();
  f_board = AddTask(
      MakeTask<TrainingGroundBoard>(f_areaInfo, StageBoard::CallbackCreatedBoard::Once(this, [this] { OnBoardCreated(); })));
}

void TrainingGround::OnMenuSpriteSet() {
  BoardScreen::OnMenuSpriteSet();
  // Layouts, PLACES and the SPRITE_ indices must keep the same order, since the loop below pairs
  // them by position.
  f_sprites = SetData({LAYOUT_SCALE, LAYOUT_SKIP}, 0, 1);
  constexpr std::pair<std::string_view, AttachMode> PLACES[] = {{"TrainingGroundScale", AttachMode::RightBottom},
                                                                {"TrainingGroundSkipButton", AttachMode::RightTop}};
  for (size_t i = 0; i < f_sprites.size(); ++i) {
    MenuSprite& sprite = *f_sprites[i];
    sprite.SetName(PLACES[i].first);
    sprite.SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
    sprite.SetDrawPriority(PRIORITY_INFO);
    sprite.SetAttachMode(PLACES[i].second);
    sprite.SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided);
  }
  SetScaleSprite(*f_sprites[SPRITE_SCALE]);
  // SetSkippable brings the button back for the one effect that can be skipped.
  f_sprites[SPRITE_SKIP]->Hide();
  Idle();
}

void TrainingGround::OnBoardCreated() {
  SetUpCamera(CAMERA_FIELD_OF_VIEW, CAMERA_ROTATION, f_areaInfo.fieldOfView, Choices().selectedTrainingGroundStageID);
  // In is left to a timer, so it does not run within the board's own callback.
  EntryTimerEvent([this] { In(); }, 1);
}

void TrainingGround::In() {
  EnableMenuTouch();
  SOUND::BGM().PLAY(Define::BGM::Trekkal, 2, true);
  f_closesTips = Work().tips && Work().tips->IsOpened();
  // Open tips are closed first. OnTipsExited then calls In a second time, when there are none left
  // and it can go on.
  if (f_closesTips) return Work().tips->Close(true);
  // The gate lifts the covers itself.
  !f_playEffectQueue.empty() && f_playEffectQueue.front() == EffectType::AreaOpen ? PlayNextEffect() : Uncover();
}

void TrainingGround::OnTipsExited() {
  BoardScreen::OnTipsExited();
  // This has to be cleared before In, which looks at the tips again.
  Work().tips = nullptr;
  if (f_closesTips) In();
}

void TrainingGround::OnFadeInFinished() {
  const int32_t stageID = GetInterruptedStageID();
  // Effects come before anything else. After the last one OnConnectedEffectPlayEnded can call this
  // again, now with an empty queue.
  if (!f_playEffectQueue.empty()) return PlayNextEffect();
  if (stageID == -1) return Open();
  Choices().selectedTrainingGroundStageID = stageID;
  // The flag must be set before the camera moves, because OnCameraMoved opens the detail only when
  // it finds it. The map itself is not open yet, and Resume opens it later.
  f_opensDetail = true;
  MoveCamera(stageID);
}

void TrainingGround::OnOpen(int32_t groupNo) {
  BoardScreen::OnOpen(groupNo);
  // After an interrupted match the header was opened along with the detail, so it may be there
  // already.
  if (!f_subHeader->IsOpened()) f_subHeader->Open();
}

void TrainingGround::OnOpened(int32_t groupNo) {
  BoardScreen::OnOpened(groupNo);
  TUTORIAL::TEACH(*this, TUTORIAL::TYPE::TRAINING_GROUND, [this] { EnableMap(); });
}

/// Whatever is shown here belongs to a day.
void TrainingGround::OnUpdate() {
  BoardScreen::OnUpdate();
  // Whoever has read it takes everything with him.
  if (IsExited()) return;
  // TellOfNewDay sets f_child, so the notice appears once and not at every update. With a detail
  // open, the footer's play button makes the same check.
  if (IsOpened() && f_child == nullptr && !f_starts && Work().GetUnixTime() >= f_nextDay) TellOfNewDay();
}

void TrainingGround::TellOfNewDay() {
  DisableMap();
  f_child =
      CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("NETWORK_ERROR_DATE_CHANGED", false))), +ChildMenuType::OKDilalog);
}

// Squares

bool TrainingGround::CanTouch(const StageInfo& stage) const {
  // One cleared stage before this one is enough.
  const bool wonBefore = std::ranges::any_of(stage.releaseConditionInfos, [this](const StageReleaseConditionInfo& condition) {
    const StageInfo* before = StageProgress::FindStage(f_areaInfo, condition.releaseStageID);
    return before != nullptr && StageProgress::IsCleared(*before);
  });
  // A box can be touched only once the way to it is won, and only until it has been opened.
  if (stage.type == StageType::Item) return wonBefore && !StageProgress::IsCleared(stage);
  return stage.type != StageType::Start && (wonBefore || StageProgress::IsReleased(stage));
}

void TrainingGround::DecideStage(const StageInfo& stage) {
  // Starts and the ways to other areas do nothing here.
  if (stage.type != StageType::Item && !TrainingProgress::IsTraining(stage)) return;
  // The ID is kept in Choices because OnCameraMoved needs it later and receives no stage.
  Choices().selectedTrainingGroundStageID = stage.ID;
  DisableMap();
  // A box needs no camera and no detail, so it leaves before f_opensDetail is set. The map stays
  // disabled until Resume.
  if (stage.type == StageType::Item) return ConnectStageItemGet(stage);
  CloseButtons();
  f_opensDetail = true;
  MoveCamera(stage.ID);
}

void TrainingGround::OnCameraMoved() {
  // The camera may also move for other reasons. Only a move that was to end in a detail goes on,
  // and the flag is used up by it.
  if (!std::exchange(f_opensDetail, false)) return;
  const int32_t stageID = Choices().selectedTrainingGroundStageID;
  Work().gameInfo = std::make_shared<GameInfo>(stageID, Define::DifficultyLevel::Lv1);
  f_stageDetail = AddTask(MakeTask<StageDetailDialog>(stageID));
  f_child = CreateChildMenu(f_stageDetail.get(), +ChildMenuType::StageDetail);
  // Whoever looks at a match may want a ticket for it.
  f_subHeader->IsOpened() ? f_subHeader->EnableButton() : f_subHeader->Open();
  // Resume shows the banner again when the detail is closed.
  f_subHeader->ShowBanner(false);
}

void TrainingGround::OnChildMenuExited(int32_t childMenuNo) {
  BoardScreen::OnChildMenuExited(childMenuNo);
  f_child = nullptr;
  switch (ChildMenuType(childMenuNo)) {
    case ChildMenuType::StageDetail:
      // This is cleared even when a match starts, but then the map stays as it is.
      f_stageDetail = nullptr;
      if (f_starts) return;
      // A ticket may have won there.
      f_board->UpdateStage(false);
      return Resume();
    // Everything on the map belongs to the day that is over, so all tasks are left once the notice
    // is read.
    case ChildMenuType::OKDilalog: return taskManager()->ForceExitAll();
    // A telop is one of the queued effects, and its exit is the sign to play the next.
    case ChildMenuType::Telop: return OnEffectPlayEnded();
    default: return Resume();
  }
}

void TrainingGround::Resume() {
  // A detail shown before the map had opened leads here with nothing to restore, so the map opens
  // in the usual way. Otherwise the buttons, bars and banner that were put away come back one by
  // one.
  if (!IsOpened()) return Open();
  OpenButtons();
  ShareBars();
  f_subHeader->IsOpened() ? f_subHeader->ShowBanner(true) : f_subHeader->Open();
  EnableMap();
}

void TrainingGround::EnableAllButton() {
  BoardScreen::EnableAllButton();
  // The header exists only from OnStart on, so this must also work without it.
  if (f_subHeader != nullptr) f_subHeader->EnableButton();
}
void TrainingGround::DisableAllButton(bool invalidated) {
  BoardScreen::DisableAllButton(invalidated);
  if (f_subHeader != nullptr) f_subHeader->DisableButton();
}

void TrainingGround::OpenButtons() { f_sprites[SPRITE_SCALE]->PlayAnimation({"open", "wait"}); }
void TrainingGround::CloseButtons() { f_sprites[SPRITE_SCALE]->PlayAnimation("close"); }

// A match begins

void TrainingGround::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  BoardScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  if (button != Footer::Button::Play || f_stageDetail == nullptr) return;
  // The day is checked before ticket and server, so nothing is spent on a match of yesterday.
  if (Work().GetUnixTime() >= f_nextDay) return TellOfNewDay();
  // A stage that cannot be played yet goes to the header to be unlocked. A purchase there comes
  // back through OnPurchased, and the player can press play again.
  if (!f_stageDetail->CanPlay()) return f_subHeader->UnlockStage(f_stageDetail->GetStageID());
  // The header is disabled while the request is under way. OnGameStartRefused enables it again.
  f_subHeader->DisableButton();
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  using Network::Connector::GameStartTrainingGround;
  ConnectGameStart(Network::MakeRequest<GameStartTrainingGround>(game, GameStartTrainingGround::TeamOf(*game)));
}

bool TrainingGround::ShowCost(PointConsumptionEffect::CallbackMethodExit ended) {
  return ShowStageCost(std::move(ended), f_subHeader->GetPositionTicket());
}

void TrainingGround::OnGameStartRefused(Network::ErrorType errorType) {
  f_subHeader->EnableButton();
  using enum Network::ErrorType;
  if (errorType == TransitionGameMoneyShop || errorType == TransitionRealMoneyShop) f_subHeader->CallItemGetDialog();
}

void TrainingGround::SetControl(bool enabled) {
  // Control belongs to whatever lies on top: the detail if there is one, otherwise the map.
  if (f_stageDetail == nullptr) return enabled ? EnableMap() : DisableMap();
  enabled ? f_stageDetail->EnableAllButton() : f_stageDetail->DisableAllButton();
}

void TrainingGround::OnPurchased(Define::ShopItemCategory category) {
  if (category == Define::ShopItemCategory::TrainingGroundStageUnlock) {
    // Unlocking the stage pays for the match, so the GameInfo that the play button sends costs
    // nothing more. The board and the button are refreshed afterwards.
    Work().gameInfo->cost = 0;
    f_board->UpdateStage(false);
    if (f_stageDetail != nullptr) f_stageDetail->UpdateUnlockPlayButton();
  } else if (f_stageDetail != nullptr) {
    f_stageDetail->UpdateFooterOfTrainingGround();
  }
}

// What has happened since the ground was last seen is shown first, one thing after the other

void TrainingGround::CheckEffect() {
  // A first victory goes before the contents of a box, and one call queues only one of them.
  // OnConnectedEffectPlayEnded therefore clears the flag before it opens a box, or the stages
  // would open again in place of the item.
  if (Choices().stageFirstCleared) f_playEffectQueue.push_back(EffectType::StageOpen);
  else if (!f_itemInfoList.empty()) f_playEffectQueue.push_back(EffectType::StageItemGet);
}

void TrainingGround::PlayNextEffect() {
  // The queue must not be empty here. The entry is taken off before its effect starts, because the
  // end of the effect can lead straight back into this method.
  const EffectType effectType = f_playEffectQueue.front();
  f_playEffectQueue.pop_front();
  const auto play = [this](StageBoard::EffectType type) {
    f_board->PlayEffect(type, StageBoard::CallbackPlayEndedEffect::Once(this, [this] { OnEffectPlayEnded(); }));
  };
  const auto telop = [this](MapTelop::Type type) {
    f_child = CreateChildMenu(AddTask(MakeTask<MapTelop>(type)), +ChildMenuType::Telop);
  };
  switch (effectType) {
    // Telops are child menus, so their end arrives through OnChildMenuExited and not through a
    // callback of the board.
    case EffectType::AreaOpen: return telop(MapTelop::Type::TrainingGroundOpen);
    case EffectType::AreaClear: return telop(MapTelop::Type::TrainingGroundClear);
    case EffectType::StageOpen:
      // The button is offered only for the stages that open on the first visit. The flag is used
      // up, so later openings run without it.
      if (std::exchange(f_playEffectFirstOpen, false)) SetSkippable(true);
      return play(StageBoard::EffectType::StageOpen);
    case EffectType::StageUnlock: return play(StageBoard::EffectType::StageUnlcok);
    case EffectType::StageItemGet: return play(StageBoard::EffectType::ItemOpen);
    case EffectType::CostCousume:
      // When no cost is shown nobody calls back, so the queue is moved on by hand.
      if (!ShowCost(PointConsumptionEffect::CallbackMethodExit::Once(this, [this] { OnEffectPlayEnded(); }))) OnEffectPlayEnded();
  }
}

void TrainingGround::SetSkippable(bool skippable) {
  f_skippable = skippable;
  MenuSprite& skip = *f_sprites[SPRITE_SKIP];
  if (!skippable) return skip.Hide();
  skip.Show();
  skip.EnableButton();
  skip.PlayAnimation({"open", "wait"});
}

void TrainingGround::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  BoardScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // A press counts only while the effect that offers the button is running.
  if (buttonName == "button_skip" && f_skippable) f_board->StopStageOpen();
}

void TrainingGround::OnEffectPlayEnded() {
  // The button goes before anything else starts, or it would stay on the screen during the next
  // effect.
  if (f_skippable) SetSkippable(false);
  if (!f_playEffectQueue.empty()) return PlayNextEffect();
  if (f_board->GetShownStageID() > 0) Choices().selectedTrainingGroundStageID = f_board->GetShownStageID();
  // The contents of a box are shown at once. Closing that dialog leads to Resume, so the saving
  // below is not part of this way.
  if (!f_itemInfoList.empty()) return OpenItemGetDialog();
  // Without a network there is nothing to wait for, and the ground opens directly.
  if (Work().network == nullptr) return OnConnectedEffectPlayEnded();
  // The ground opens even when nothing could be saved: what has changed goes with the next request.
  SavePlayerData(CallbackMethodConnectEnded::Once(this, [this](auto&&...) { OnConnectedEffectPlayEnded(); }));
}

void TrainingGround::OnConnectedEffectPlayEnded() {
  // The victory is read and cleared in one step, so what follows, a box included, no longer sees
  // it.
  const bool won = std::exchange(Choices().stageFirstCleared, false);
  Choices().areaFirstCleared = false;
  // Several ways open at once, all over the ground.
  BringIntoSight(f_board->GetShownStageIDs(), 0);
  if (IsOpened()) return Resume();
  // A victory has opened the way to a box, which opens as well.
  const StageInfo* stage = StageProgress::FindStage(f_areaInfo, f_board->GetShownStageID());
  // After a victory that leads to a box the way is: the stages open, the data is saved, the box is
  // requested here, its effect plays, its dialog opens, and Resume opens the map.
  if (won && stage != nullptr && stage->type == StageType::Item && !StageProgress::IsCleared(*stage)) ConnectStageItemGet(*stage);
  else OnFadeInFinished();
}

// Boxes

void TrainingGround::ConnectStageItemGet(const StageInfo& stage) {
  const StageInfo::FirstClearItem* drawn = TrainingProgress::GetFirstClearItem(stage);
  // Without an item there is nothing to request. Resume gives back the map that DecideStage has
  // disabled.
  if (drawn == nullptr) return Resume();
  using Network::Connector::StageItemGet;
  const engine::Own<StageItemGet> request =
      Network::MakeRequest<StageItemGet>(stage.ID, Define::DifficultyLevel::Lv1, StageItemGet::Items{*drawn}, true);
  // The request is captured because mailSent is read from it once the answer is there. The drawn
  // item is held by pointer only, so its record has to last until then.
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this, request, drawn](bool success, auto&&...) {
    if (!success) return Resume();
    f_itemInfoList = {{drawn->ID, drawn->num}};
    f_mailSent = request->mailSent;
    // A box touched on the open map has buttons and bars to put away. One that follows a victory
    // comes before the map opens.
    if (IsOpened()) {
      CloseButtons();
      HideBars();
    }
    // The list was filled just above, so CheckEffect is sure to queue something for PlayNextEffect
    // to take.
    CheckEffect();
    PlayNextEffect();
  }));
}

void TrainingGround::OpenItemGetDialog() {
  std::string title, message;
  Dialog::SplitText(Data::GetText(f_mailSent ? "MAP_ITEM_GET_DIALOG_MAIL_SENT" : "MAP_ITEM_GET_DIALOG", false), title, message);
  // The list is emptied as it is handed over. Otherwise the next effect to end would show the same
  // items again.
  f_child = CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::exchange(f_itemInfoList, {}), message, title)),
                            +ChildMenuType::ItemGetDialog);
}

}  // namespace Orvane
