#pragma once

#include "ui/PointConsumptionEffect.h"
#include "ui/SubScreen.h"

namespace Orvane {

class StageDetailDialog;

/// Where matches are chosen: the detail of one lies in front, and the way leads from its button "Play" to the kick-off.
class MatchScreen : public SubScreen {
 public:
  bool IsBusy() const override { return !IsOpened(); }
  /// What lies in front of it, or null.
  Menu* child() const { return f_child; }

 protected:
  explicit MatchScreen(int32_t gameExitCode) : f_gameExitCode(gameExitCode) {}

  /// Nothing can be touched any more.
  virtual void Rest() = 0;
  /// What the match costs flies to its button. False when there is nothing to see.
  virtual bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended);
  /// The backend agrees: the match is paid.
  virtual void OnGameStarted() {}
  /// The player has been told why, and may have asked for the shop.
  virtual void OnGameStartRefused(Network::ErrorType errorType);

  /// With the team that is chosen now.
  void ConnectGameStart(const engine::Own<Network::ServerConnector>& request);
  void StartGame();
  void Leave(int32_t exitCode);

  engine::Ref<Menu> f_child;
  engine::Ref<StageDetailDialog> f_stageDetail;
  /// The match has been paid.
  bool f_starts = false;

 private:
  void OnConnectedGameStart(bool success, Network::ErrorType errorType);

  const int32_t f_gameExitCode;
  bool f_left = false;
};

}  // namespace Orvane
