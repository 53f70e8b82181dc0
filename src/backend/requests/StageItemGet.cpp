/*
 * Gives the items for the first clear of a stage, once. Those with an achievement key are claimed
 * through AchievementReceive and the others added directly, while what does not fit goes by mail
 * or, where that is not allowed, stops the request. All refusals come before the first change to
 * the player's data.
 */
#include "backend/requests/StageItemGet.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/Mail.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Define::DifficultyLevel;

namespace {
// An unknown stage gives no items and no error; a missing entity is refused later, in
// OnStartConnect.
StageItemGet::Items ItemsOf(int32_t stageID, DifficultyLevel difficultyLevel) {
  const StageInfo* stage = Data::GetStageInfo(stageID, difficultyLevel);
  return stage == nullptr ? StageItemGet::Items() : stage->firstClearItems;
}
}  // namespace

ErrorInfo::Table StageItemGet::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {
      {.apiType = ApiType::StageItemGet, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_OVER_ITEM), .textID = "NETWORK_ERROR_STAGE_OVER_ITEM"},
  };
  return ROWS;
}

StageItemGet::StageItemGet(int32_t stageID, DifficultyLevel difficultyLevel, bool excessItemMailSendEnabled)
    : StageItemGet(stageID, difficultyLevel, ItemsOf(stageID, difficultyLevel), excessItemMailSendEnabled) {}

StageItemGet::StageItemGet(int32_t stageID, DifficultyLevel difficultyLevel, Items firstClearItems,
                           bool excessItemMailSendEnabled)
    : ServerConnector("StageItemGet", ApiType::StageItemGet), f_stageEntity(StageEntity::Find(stageID, difficultyLevel)),
      f_firstClearItems(std::move(firstClearItems)), f_excessItemMailSendEnabled(excessItemMailSendEnabled) {}

void StageItemGet::OnStartConnect() {
  if (f_stageEntity == nullptr) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  // Who asks again has them already.
  if (f_stageEntity->firstClearDate > 0) return SetSuccess();
  Items fitting, excess;
  RewardRoom room;
  // Places with an ID of 0 or less are empty. An item goes whole into one of the lists and is not
  // split.
  for (const auto& item : f_firstClearItems)
    if (item.ID > 0) (room.Take(item.ID, item.num) ? fitting : excess).push_back(item);
  if (!excess.empty() && !f_excessItemMailSendEnabled) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_OVER_ITEM));

  constexpr auto ROUTE = RewardRoute::StageTypeIsItem;
  std::vector<AchievementClaim> claims;
  HadoopLog::ServerGrants grants;
  for (const auto& item : fitting) {
    // Only items without a key are added here. For the rest a claim is collected, as adding them
    // too would give them twice.
    if (item.achievementKey.empty()) {
      Reward::Add(ROUTE, item.ID, item.num);
      continue;
    }
    claims.push_back({.achievementKey = item.achievementKey, .route = ROUTE});
    grants.Add(item.ID, item.num, ROUTE);
  }
  const int32_t stageID = f_stageEntity->ID();
  for (const auto& item : excess) Mail::CreateExceededStageTypeIsItem(item.ID, item.num, stageID, f_stageEntity->difficultyLevel);
  mailSent = !excess.empty();
  // From now on the check at the top ends a repeated request before anything is given.
  f_stageEntity->firstClearDate = Work().GetUnixTime();
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                 std::move(claims), true);
}

}  // namespace Orvane::Network::Connector
