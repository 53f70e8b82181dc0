#pragma once

#include "screens/league/EventBoard.h"
#include "screens/team/TeamChoice.h"

#include <optional>
#include <string>

namespace Orvane {

struct StageInfo;

/// The board of a mini convention. Two matches are allowed each day, and stay for the next days. The team that shall play
/// stands on the board, and has to meet the conditions of the event.
class MiniConvention final : public EventBoard {
 public:
  explicit MiniConvention(int32_t rankingID);

  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnDestroy() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

  /// What to tell a player whose team may not play.
  std::optional<std::string> CheckError() const;

 private:
  enum : int32_t { CHILD_MENU_NOTICE = CHILD_MENU_OWN };

  engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() override;
  std::shared_ptr<Ranking> FindRanking() override { return Ranking::Find(f_receiveID); }
  bool LoadTeams(int32_t step) override { return false; }
  int32_t TakeScene() override;
  void SetBoard() override;
  void UpdateBoard() override;
  void ShowBoard(bool shown) override;
  void SetControl(bool enabled) override;
  void OnReturned(int32_t stageID) override { SetControl(true); }

  void Play();
  /// Matches cost nothing but one of the day's.
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override { return false; }
  void OnGameStartRefused(Network::ErrorType errorType) override { SetControl(true); }
  const StageInfo* FindStage() const;

  const int32_t f_receiveID;
  TeamChoice f_team;
};

}  // namespace Orvane
