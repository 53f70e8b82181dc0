// The same stage once more.
#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "player/LocalSaveData.h"
#include "screens/home/Header.h"
#include "screens/result/GameResult.h"
#include "screens/result/GameResultMenu.h"
#include "screens/stage/StageCost.h"
#include "screens/stage/StageDetail.h"
#include "ui/Wipe.h"

namespace Orvane {

using Button = Footer::Button;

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
  if (f_stageDetailDialog == nullptr) {
    if (!f_resultMenu->IsClosed(GameResultMenu::MENU_LEVELUP)) return;
    f_stageDetailDialog = MakeTask<StageDetailDialog>(stage.ID, true, CallbackMethodOpened::Weak(this, [] { Work().footer->EnableAllButton(); }));
    AddTask(f_stageDetailDialog);
    footer.SetButtonLabel(Button::Play, std::to_string(stage.cost));
    footer.SetPlayButtonIcon(stage.costType);
    footer.SetAutoMode(Work().localSaveData->systemSetting.playMode);
    for (const Button button : {Button::Close, Button::Play, Button::Auto}) footer.Open(button, 0, true, false);
  } else if (f_stageDetailDialog->IsExited()) {
    Leave();
  }
}

void GameResult::OnButtonDecidedEndOfFooter(Button button, int32_t buttonIndex) {
  SubScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  if (button == Button::Play && GetPhase() == PHASE_CONFIRM_RETRY) ConnectGameStart();
}

void GameResult::ConnectGameStart() {
  Work().footer->DisableAllButton();
  f_stageDetailDialog->DisableAllButton();
  SetPhase(PHASE_RETRY_CONNECT);
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  game->cost = game->stageInfo()->cost;
  using namespace Network::Connector;
  const auto team = GameStart::TeamOf(*game);
  const bool training = game->stageInfo()->category == StageCategory::TrainingGround;
  const engine::Own<GameStartBase> request = training ? engine::Own<GameStartBase>(Network::MakeRequest<GameStartTrainingGround>(game, team))
                                                      : engine::Own<GameStartBase>(Network::MakeRequest<GameStart>(game, team));
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this](bool success, auto&&...) {
    if (!success) {
      Work().footer->EnableAllButton();
      f_stageDetailDialog->EnableAllButton();
      return SetPhase(PHASE_CONFIRM_RETRY);
    }
    const auto wipeOut = [this] { SetPhase(PHASE_RETRY_WIPEOUT); };
    if (!ShowStageCost(PointConsumptionEffect::CallbackMethodExit::Once(this, wipeOut))) wipeOut();
  }));
}

void GameResult::WipeOutForRetry() {
  if (GetPhaseTime() == 0) Work().wipe->WipeOut(Wipe::PlayTime::LittleSlow, Wipe::Type::GameStart);
  else if (!Work().wipe->IsPlaying()) End(EXIT_CODE_RETRY);
}

}  // namespace Orvane
