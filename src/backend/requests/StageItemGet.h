#pragma once

#include "backend/requests/ServerConnector.h"
#include "masterdata/Stages.h"

#include <vector>

namespace Orvane {
class StageEntity;
}

namespace Orvane::Network::Connector {

/// Squares of the map that hold items instead of a match: who comes there for the first time gets them, and the square
/// counts as won. What does not fit stops it all, unless it may go to the present box.
class StageItemGet final : public ServerConnector {
 public:
  using Items = std::vector<StageInfo::FirstClearItem>;

  static constexpr int32_t CUSTOM_ERROR_ID_OVER_ITEM = 0;
  static ErrorInfo::Table CustomErrorInfos();

  /// The stage's own items.
  StageItemGet(int32_t stageID, Define::DifficultyLevel difficultyLevel, bool excessItemMailSendEnabled);
  StageItemGet(int32_t stageID, Define::DifficultyLevel difficultyLevel, Items firstClearItems, bool excessItemMailSendEnabled);

  bool mailSent = false;

 private:
  void OnStartConnect() override;

  const std::shared_ptr<StageEntity> f_stageEntity;
  const Items f_firstClearItems;
  const bool f_excessItemMailSendEnabled;
};

}  // namespace Orvane::Network::Connector
