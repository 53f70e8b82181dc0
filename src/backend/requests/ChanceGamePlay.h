#pragma once

#include "backend/requests/ServerConnector.h"

namespace Orvane::Network::Connector {

/// One turn of the wheel: draws the prize, takes what the turn costs, sends the prize to the present box and saves it all.
class ChanceGamePlay final : public ServerConnector {
 public:
  static constexpr int32_t CUSTOM_ERROR_ID_PLAY_COUNT_OVER_FREE = 0, CUSTOM_ERROR_ID_PLAY_COUNT_OVER_PAY = 1;
  static ErrorInfo::Table CustomErrorInfos();

  /// `costID`: -1 for a free turn, else the ticket or points.
  ChanceGamePlay(int32_t chanceGameID, int32_t costID)
      : ServerConnector("ChanceGamePlay", ApiType::ChanceGamePlay), f_chanceGameID(chanceGameID), f_costID(costID) {}

  /// Among the game's prizes.
  int32_t selectedItemIndex = -1;

 private:
  void OnStartConnect() override;
  void Play();

  const int32_t f_chanceGameID, f_costID;
};

}  // namespace Orvane::Network::Connector
