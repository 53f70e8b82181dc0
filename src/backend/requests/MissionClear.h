#pragma once

#include "backend/requests/ServerConnector.h"
#include "masterdata/Rewards.h"

#include <vector>

namespace Orvane {
struct MissionInfo;
}

namespace Orvane::Network::Connector {

/// Takes the rewards of missions. Several at once leave out what is better looked at alone, and what the player has no room for.
class MissionClear final : public ServerConnector {
 public:
  enum class OperationType : int32_t { Single, Multiple };
  enum CustomError : int32_t {
    CUSTOM_ERROR_MISSION_NO_EXIST_ALL, CUSTOM_ERROR_MISSION_NO_EXIST, CUSTOM_ERROR_MISSION_EXPIRED, CUSTOM_ERROR_MISSION_ITEM_POSSESSION_OVER
  };

  MissionClear(OperationType operationType, std::vector<MissionInfo*> missions)
      : ServerConnector("MissionClear", ApiType::MissionClear), f_operationType(operationType), f_missions(std::move(missions)) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// What the player has got.
  std::vector<DataInfo::Item> receivedItems;

 private:
  void OnStartConnect() override;
  /// Those of one kind, and then the others: only daily ones can be claimed again.
  void Receive(bool daily);
  void MarkReceived(const MissionInfo& mission) const;

  const OperationType f_operationType;
  const std::vector<MissionInfo*> f_missions;
  std::vector<MissionInfo*> f_accepted;
};

}  // namespace Orvane::Network::Connector
