/*
 * Takes a match from the request to the exit of the screen. `ConnectGameStart` asks the backend; a
 * refusal gives the team controls back, while consent shows the cost and then leads to
 * `StartGame`, which lowers the curtain and leaves after a fixed time. `Rest` runs in `StartGame`
 * and again in `Leave`, so an override has to bear two calls.
 */
#include "screens/map/MatchScreen.h"

#include "assets/SoundPlayers.h"
#include "backend/requests/ServerConnector.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "screens/stage/StageCost.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {
/// Ticks of the curtain before a match.
constexpr int32_t TIME_GAME_START = 60;
}  // namespace

bool MatchScreen::ShowCost(PointConsumptionEffect::CallbackMethodExit ended) { return ShowStageCost(std::move(ended)); }

void MatchScreen::ConnectGameStart(const engine::Own<Network::ServerConnector>& request) {
  // Without a network there is neither request nor cost, and `OnGameStarted` is not called.
  if (Work().network == nullptr) return StartGame();
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this](bool success, Network::ErrorType errorType, int32_t) {
                  OnConnectedGameStart(success, errorType);
                }));
}

void MatchScreen::OnConnectedGameStart(bool success, Network::ErrorType errorType) {
  if (!success) {
    // The player may change the team, or turn back.
    if (f_stageDetail != nullptr) f_stageDetail->EnableAllButton();
    if (PlayerTeamCard* card = Screens().playerTeamCard) {
      card->EnableTeamChange();
      card->EnableCharacterDetail();
      card->EnableButton();
      card->ShowCursor(true);
    }
    return OnGameStartRefused(errorType);
  }
  OnGameStarted();
  // The match starts when the flight has ended, or at once when there is none.
  if (!ShowCost(PointConsumptionEffect::CallbackMethodExit::Once(this, [this] { StartGame(); }))) StartGame();
}

void MatchScreen::OnGameStartRefused(Network::ErrorType errorType) {
  if (Network::IsForShop(errorType)) Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
}

void MatchScreen::StartGame() {
  f_starts = true;
  Rest();
  SOUND::BGM().STOP();
  if (Wipe* wipe = Work().wipe) wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart);
  EntryTimerEvent([this] { Leave(f_gameExitCode); }, TIME_GAME_START);
}

void MatchScreen::Leave(int32_t exitCode) {
  // The exchange sets the flag and gives its old value, so a second call does not exit again.
  if (std::exchange(f_left, true)) return;
  Rest();
  Exit(exitCode);
}

}  // namespace Orvane
