#pragma once

#include "backend/requests/ServerConnector.h"
#include "masterdata/Rewards.h"
#include "player/AfterAcquisitionInfo.h"
#include "player/Entity.h"
#include "player/Mail.h"

#include <memory>
#include <vector>

namespace Orvane {
struct MissionInfo;
struct MissionProgress;
}

namespace Orvane::Network::Connector {

/// Takes the rewards of missions. Several at once leave out what is better looked at alone, and what the player has no room for.
class MissionClear final : public ServerConnector {
 public:
  enum class OperationType : int32_t { Single, Multiple };
  enum CustomError : int32_t {
    CUSTOM_ERROR_MISSION_NO_EXIST_ALL, CUSTOM_ERROR_MISSION_NO_EXIST, CUSTOM_ERROR_MISSION_EXPIRED,
    CUSTOM_ERROR_MISSION_ITEM_POSSESSION_OVER
  };

  /// A mission of a day gives what its day promises.
  struct Prize {
    const MissionInfo* mission = nullptr;
    const DataInfo::Item* item = nullptr;
  };

  MissionClear(OperationType operationType, std::vector<Prize> prizes)
      : ServerConnector("MissionClear", ApiType::MissionClear), f_operationType(operationType), f_prizes(std::move(prizes)) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// What the player has got.
  std::vector<DataInfo::Item> receivedItems;
  AfterAcquisitionInfo afterAcquisitionInfo;

 private:
  void OnStartConnect() override;
  /// Those of one kind, and then the others: only daily ones can be claimed again.
  void Receive(bool daily);
  void MarkReceived(const MissionInfo& mission) const;
  static bool IsDaily(const Prize& prize);
  MissionProgress* FindOfToday(const MissionInfo& mission) const;
  bool IsOver(const Prize& prize) const;

  const OperationType f_operationType;
  const std::vector<Prize> f_prizes;
  std::vector<Prize> f_accepted;
};

/// Takes the rewards of cards of missions. They come to the present box.
class MissionSheetClear : public ServerConnector {
 public:
  /// For one mission, or for a whole card.
  struct Prize {
    int32_t ID = 0;
    const DataInfo::Item* item = nullptr;
    int64_t closeUnixTime = 0;
    /// When the player has got it.
    std::shared_ptr<TrackedLong> date;
    bool ofSheet = false;
  };

  /// After a failure: what only the backend can give was not received. The rest has its mail, which the next save takes along.
  void TakeBack() const;

 protected:
  using CreateMail = Mail::Claim (*)(std::string_view key, int32_t itemID, int32_t numItems, int32_t ID);
  MissionSheetClear(std::string_view name, CreateMail ofMission, CreateMail ofSheet, std::vector<Prize> prizes)
      : ServerConnector(name, ApiType::MissionClear), f_ofMission(ofMission), f_ofSheet(ofSheet), f_prizes(std::move(prizes)) {}

 private:
  void OnStartConnect() override;

  const CreateMail f_ofMission, f_ofSheet;
  const std::vector<Prize> f_prizes;
};

class MissionClearBeginnersGuid final : public MissionSheetClear {
 public:
  explicit MissionClearBeginnersGuid(std::vector<Prize> prizes)
      : MissionSheetClear("MissionClearBeginnersGuid", Mail::CreateBeginnersGuideReward, Mail::CreateBeginnersGuideSheetReward,
                          std::move(prizes)) {}
};

class MissionClearEventCard final : public MissionSheetClear {
 public:
  explicit MissionClearEventCard(std::vector<Prize> prizes)
      : MissionSheetClear("MissionClearEventCardMission", Mail::CreateEventCardMissonReward,
                          Mail::CreateEventCardMissionSheetReward, std::move(prizes)) {}
};

}  // namespace Orvane::Network::Connector
