#pragma once

#include "screens/league/TeamBoard.h"

#include <memory>

namespace Orvane {

class CheeredPlayers;
struct LeagueMatchInfo;

namespace Network::Connector {
class LeagueSupportRewardGet;
class RankingTopRankGet;
}

/// A round of the tournament. Whoever has no points there yet comes to its gate first, to enter the field or to cheer from the
/// stands.
class RivalcrestBase : public TeamBoard {
 public:
  ~RivalcrestBase() override;

  void OnAwake() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  RivalcrestBase(const LeagueMatchInfo& league, std::string_view layout);

  /// What the player may do at the gate. `admitted`: they have the ticket, if one is needed.
  virtual void CheckEntranceGate(bool admitted) = 0;

 private:
  enum class Place { Gate, Field, Stands };
  enum : int32_t { CHILD_MENU_CHEER_SETTING = CHILD_MENU_OF_EVENT, CHILD_MENU_USER };

  engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() override;
  std::shared_ptr<Ranking> FindRanking() override;
  void SetBoard() override;
  void UpdateBoard() override;
  bool IsTeamShown() const override { return f_place == Place::Field; }
  void OnTold() override;
  void GoTo(Place place);

  // Cheering
  /// The round is over, and whoever has cheered has not been rewarded yet.
  bool IsCheerRewardWaiting() const;
  void ConnectCheerRankGet(int32_t page);
  void OpenCheerSetting();
  void ConnectLeagueSupportRewardSend();

  const LeagueMatchInfo& f_league;
  const std::shared_ptr<CheeredPlayers> f_cheered;
  Place f_place = Place::Gate;
  engine::Own<Network::Connector::RankingTopRankGet> f_rankingCheerGet;
  engine::Own<Network::Connector::LeagueSupportRewardGet> f_leagueSupportRewardGet;
};

}  // namespace Orvane
