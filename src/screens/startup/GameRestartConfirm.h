#pragma once

#include "backend/requests/GameEnd.h"
#include "framework/Task.h"

#include <optional>

namespace Orvane {

class OKDialog;
class YesNoDialog;

/// The last run of the game ended in the middle of a match: the player goes on with it, or gives it up.
class GameRestartConfirm final : public Task {
 public:
  /// The match goes on in all but the first and the last.
  static constexpr int32_t EXIT_CODE_HOME = 0, EXIT_CODE_GAME_STORY = 1, EXIT_CODE_GAME_STADIUM = 2, EXIT_CODE_GAME_RANKING = 3,
                           EXIT_CODE_GAME_TRAINING_GROUND = 4, EXIT_CODE_TITLE = 5;
  enum : int32_t {
    PHASE_SELECT = 1, PHASE_CONNECT_RANKING = 3, PHASE_STAGE_DATA_LOAD = 4, PHASE_NETWORK_BATTLE_FORCE_END = 5,
    PHASE_GAME_DATA_DELETE = 6, PHASE_TIPS_CLOSE = 7,
  };

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Select();
  /// The file on this device is that of the match that the backend knows.
  bool IsSnapshotOfBattle() const;
  /// Neither open nor in the days of its rewards.
  static bool IsEventOver();
  /// Where the match cannot go on: what follows.
  std::optional<int32_t> FindEndPhase() const;
  void ConnectRanking();
  void TellOfForcedEnd();
  void ChooseSounds();
  void ChooseWayBack();
  void StageDataLoad();
  void GameDataDelete();
  void TipsClose();

  engine::Own<YesNoDialog> f_yesNoDialog;
  engine::Own<OKDialog> f_okDialog;
  engine::Own<Network::ServerConnector> f_rankGet;
  engine::Own<Network::Connector::GameRetire> f_gameRetire;
};

}  // namespace Orvane
