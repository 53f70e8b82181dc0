// Plays the same stage once more.
#include "analytics/GameLog.h"
#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Stages.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/EasierMatch.h"
#include "rules/GameInfo.h"
#include "screens/home/Header.h"
#include "screens/result/GameResult.h"
#include "screens/result/GameResultMenu.h"
#include "screens/result/WeakenOffer.h"
#include "screens/shop/Shop.h"
#include "screens/stage/StageCost.h"
#include "screens/stage/StageDetail.h"
#include "screens/training/TrainingGroundHeader.h"
#include "ui/Wipe.h"

namespace Orvane {

using Button = Footer::Button;

// Goes by the stage's category, and whatever isn't named here can be played again. A training
// ground allows it only after a defeat, and only while trainingGroundInitialized is not set in the
// match's end.
bool GameResult::CanRetry() const {
  switch (Work().gameInfo->stageInfo()->category) {
    case StageCategory::Stadium:
    case StageCategory::Ranking:
    case StageCategory::RankingBoss:
    case StageCategory::Friend: return false;
    case StageCategory::TrainingGround: return f_losed && !f_gameEnd->trainingGroundInitialized;
    default: return true;
  }
}

/// From the third defeat in a row on.
bool GameResult::IsWeakenOffered() const {
  constexpr int32_t PATIENCE = 2;
  return f_losed && Work().gameInfo->stageInfo()->category == StageCategory::Normal && Playing().loseRetryCount > PATIENCE &&
         !EasierMatch::IsWaiting();
}

// Works over many ticks: the first makes the offer and locks the footer, the later ones wait for
// it to exit. Declining ends the result, weakening goes on to the retry, and every other exit code
// leads back to the members' page.
void GameResult::OfferWeakening() {
  if (GetPhaseTime() == 0) {
    Work().footer->DisableAllButton();
    f_weakenOffer = MakeTask<WeakenOffer>();
    AddTask(f_weakenOffer);
  }
  if (!f_weakenOffer->IsExited()) return;
  // The exchange empties f_weakenOffer in the same step that reads the answer, so a later offer
  // does not meet the old one.
  const int32_t answer = std::exchange(f_weakenOffer, nullptr)->GetExitCode();
  Work().footer->EnableAllButton();
  if (answer == WeakenOffer::EXIT_CODE_DECLINED) return Leave();
  if (answer == WeakenOffer::EXIT_CODE_WEAKENED) return StartRetry();
  SetPhase(PHASE_LEVELUP);
  // Starting at 1 skips what a phase does at time 0. ShowExperience, for one, opens its page there
  // and would open it a second time.
  SetPhaseTime(1);
}

/// The tickets that are left. More can be bought there.
void GameResult::AddTrainingGroundHeader() {
  const AreaInfo* area = Data::GetAreaInfo(Work().gameInfo->stageInfo()->areaID);
  // Without an area the header stays null. ConfirmRetry, ShowCost and OnGameStartRefused each test
  // for that and treat the stage as one without tickets.
  if (area == nullptr) return;
  // A match that was resumed has not come from there.
  Choices().areaIDInTrainingGround = area->ID;
  f_trainingGroundHeader = AddTask(MakeTask<TrainingGroundHeader>(*area, TrainingGroundHeader::CallbackControl::Weak(this, [this](bool enabled) {
    if (f_stageDetailDialog == nullptr) return;
    enabled ? f_stageDetailDialog->EnableAllButton() : f_stageDetailDialog->DisableAllButton();
  }), TrainingGroundHeader::CallbackPurchased::Weak(this, [this](Define::ShopItemCategory) {
    if (f_stageDetailDialog != nullptr) f_stageDetailDialog->UpdateFooterOfTrainingGround();
  })));
}

void GameResult::StartRetry() {
  Work().footer->Close(Button::Retry);
  Work().footer->Close(Button::Center);
  f_resultMenu->CloseMenu(GameResultMenu::MENU_LEVELUP);
  SetPhase(PHASE_CONFIRM_RETRY);
}

/// The stage shows itself as it does on the map, and the team can be changed.
void GameResult::ConfirmRetry() {
  Footer& footer = *Work().footer;
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  // The dialog is made once, in the first tick that finds the members' page closed. After a
  // refused start the phase comes back here with the dialog still up, and then only its exit is
  // watched for.
  if (f_stageDetailDialog == nullptr) {
    if (!f_resultMenu->IsClosed(GameResultMenu::MENU_LEVELUP)) return;
    EndConfetti();
    f_stageDetailDialog = MakeTask<StageDetailDialog>(stage.ID, true, CallbackMethodOpened::Weak(this, [this] {
      // Whoever plays several in a row, or has paid for an easier match, has agreed before.
      if (IsRepeating() || EasierMatch::IsWaiting(*Work().gameInfo->stageInfo())) ConnectGameStart();
    }));
    AddTask(f_stageDetailDialog);
    footer.SetButtonLabel(Button::Play, std::to_string(stage.cost));
    if (f_trainingGroundHeader != nullptr) {
      footer.ChangePlayButtonIcon(Footer::PlayButtonIcon::TrainingGroundTicket);
      f_trainingGroundHeader->Open();
    } else {
      footer.SetPlayButtonIcon(stage.costType);
    }
    for (const Button button : {Button::Close, Button::Play, Button::Auto}) footer.Open(button, 0, true, false);
  } else if (f_stageDetailDialog->IsExited()) {
    Leave();
  }
}

void GameResult::OnButtonDecidedEndOfFooter(Button button, int32_t buttonIndex) {
  SubScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  // Play counts only in this phase. ConnectGameStart leaves the phase at once, so a second press
  // can't send a second request.
  if (button == Button::Play && GetPhase() == PHASE_CONFIRM_RETRY) ConnectGameStart();
}

// The count is of repeats still to come. Outside the training ground ConnectGameStart takes one
// off for each start: from 2 it goes to 1 and then 0, where the dialog waits for Play again unless
// an easier match is waiting.
bool GameResult::IsRepeating() const { return Work().gameInfo->autoRestartCount > 0; }

/// Experience would be lost on somebody whose level can be raised first.
void GameResult::StopRepeat() {
  if (GetPhaseTime() == 0) {
    Work().gameInfo->autoRestartCount = 0;
    Work().footer->DisableAllButton();
  }
  if (!IsNoticeRead("MAP_REPEAT_PLAY_STOPPED")) return;
  Work().footer->EnableAllButton();
  SetPhase(PHASE_LEVELUP);
  SetPhaseTime(1);
}

// Only StrongEnemy stages are tied to an event here. A stage whose area or event isn't found
// counts as not over, so it can still be started.
bool GameResult::IsEventOver() const {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  const AreaInfo* area = stage.category == StageCategory::StrongEnemy ? Data::GetAreaInfo(stage.areaID) : nullptr;
  const EventInfo* event = area == nullptr ? nullptr : Data::GetEventInfo(area->eventID);
  return event != nullptr && !event->IsOpening(Work().GetUnixTime());
}

void GameResult::EndEvent() {
  f_eventEnded = IsNoticeRead("RESULT_DIALOG_EVENT_END");
  if (f_eventEnded) Leave();
}

void GameResult::ConnectGameStart() {
  Work().footer->DisableAllButton();
  f_stageDetailDialog->DisableAllButton();
  // Asked before anything is counted down or sent, so an event that has ended uses up no repeat
  // and sends no request.
  if (IsEventOver()) return SetPhase(PHASE_EVENT_ENDED);
  SetPhase(PHASE_RETRY_CONNECT);
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  using namespace Network::Connector;
  const auto team = GameStart::TeamOf(*game);
  const bool training = game->stageInfo()->category == StageCategory::TrainingGround;
  // Stages that were opened for coins are free: there the dialog knows the cost.
  if (!training) game->cost = game->stageInfo()->cost;
  // Taken off before the answer is known. A refusal doesn't give it back but sets the count to 0,
  // which ends the series.
  if (!training && IsRepeating()) --game->autoRestartCount;
  const engine::Own<GameStartBase> request =
      training ? engine::Own<GameStartBase>(Network::MakeRequest<GameStartTrainingGround>(game, team))
               : engine::Own<GameStartBase>(Network::MakeRequest<GameStart>(game, team));
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this](bool success, Network::ErrorType errorType, int32_t) {
    if (!success) return OnGameStartRefused(errorType);
    ++GameLog::Current().continuedCount;
    // On false the wipe is started here; on true that is left to the callback given in ShowCost,
    // which runs when the effect ends.
    if (!ShowCost()) SetPhase(PHASE_RETRY_WIPEOUT);
  }));
}

bool GameResult::ShowCost() {
  auto ended = PointConsumptionEffect::CallbackMethodExit::Once(this, [this] { SetPhase(PHASE_RETRY_WIPEOUT); });
  if (f_trainingGroundHeader == nullptr) return ShowStageCost(std::move(ended));
  return ShowStageCost(std::move(ended), f_trainingGroundHeader->GetPositionTicket());
}

/// What is missing can be had without leaving the result.
void GameResult::OnGameStartRefused(Network::ErrorType errorType) {
  using enum Network::ErrorType;
  Work().gameInfo->autoRestartCount = 0;
  Work().footer->EnableAllButton();
  f_stageDetailDialog->EnableAllButton();
  SetPhase(PHASE_CONFIRM_RETRY);
  if (errorType == TransitionRealMoneyShop) return Work().header->CallRealMoneyShop(true);
  if (errorType != TransitionGameMoneyShop) return;
  if (f_trainingGroundHeader != nullptr) return f_trainingGroundHeader->CallItemGetDialog();
  OnSignal(Define::SIGNAL_SHORTAGE_POINT);
}

void GameResult::OnSignal(int32_t signalCode) {
  // The callback uses the dialog without a test, so the shop is called only while there is one.
  if (signalCode == Define::SIGNAL_SHORTAGE_POINT && f_stageDetailDialog != nullptr)
    f_resultMenu->CallShop(Shop::VELQUINMART_PAGE_RECOVERY, CallbackMethodClosed::Weak(this, [this] { f_stageDetailDialog->EnableAllButton(); }));
}

void GameResult::WipeOutForRetry() {
  if (GetPhaseTime() == 0) Work().wipe->WipeOut(Wipe::PlayTime::LittleSlow, Wipe::Type::GameStart);
  else if (!Work().wipe->IsPlaying()) End(EXIT_CODE_RETRY);
}

}  // namespace Orvane
