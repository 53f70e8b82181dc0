#pragma once

#include "screens/league/TeamBoard.h"

namespace Orvane {

/// The board of a mini convention. Two matches are allowed each day, and stay for the next days. The team has to meet the
/// conditions of the event.
class MiniConvention final : public TeamBoard {
 public:
  explicit MiniConvention(int32_t rankingID);

  void OnAwake() override;
  std::optional<std::string> CheckError() const override;

 private:
  engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() override;
  std::shared_ptr<Ranking> FindRanking() override { return Ranking::Find(f_receiveID); }
  void SetBoard() override;
  void UpdateBoard() override;

  const int32_t f_receiveID;
};

}  // namespace Orvane
