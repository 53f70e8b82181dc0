/*
 * Decides whether using a boost item needs a word with the player first, and supplies the dialogs
 * for it. `Find` turns the state of the running boost into a custom error code, and `AddRows`
 * gives a request the matching rows, so a request that uses the one needs the other.
 */
#include "backend/requests/BoostQuestion.h"

#include "backend/requests/ServerConnector.h"
#include "player/Item.h"

namespace Orvane::Network {

// Empty when no boost stands in the way. The same boost gives a separate code if its effect time
// would be exceeded.
std::optional<ErrorCode> BoostQuestion::Find(int32_t itemID, int64_t unixTime) {
  switch (Item::GetBoostItemStatus(itemID, unixTime)) {
    case Item::BoostItemStatus::UsingDifferent:
      return ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_DIFFERENT);
    case Item::BoostItemStatus::UsingSame:
      return ErrorCode::Custom(Item::IsEffetTimeExcessOfBoostItem(itemID, unixTime)
                                   ? ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE_EFFECT_TIME_EXCESS
                                   : ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE);
    default: return std::nullopt;
  }
}

void BoostQuestion::AddRows(std::vector<ErrorInfo>& rows, ApiType apiType, int32_t handlingNo) {
  // Yes hands `handlingNo` back to the request, which must know that number; no does nothing
  // further.
  const Behavior taken{BehaviorType::InterruptHandling, ErrorType::None, handlingNo};
  const auto ask = [&](int32_t id, std::string_view text) {
    rows.push_back({.apiType = apiType, .code = ErrorCode::Custom(id), .dialogType = DialogType::YesNo, .textID = text,
                    .yesBehavior = taken, .noBehavior = Behavior{}});
  };
  ask(ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE, "NETWORK_ERROR_BOOST_ITEM_USING_SAME");
  ask(ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_DIFFERENT, "NETWORK_ERROR_BOOST_ITEM_USING_DIFFERENT");
  // This row has no yes or no: the player is only told.
  rows.push_back({.apiType = apiType,
                  .code = ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE_EFFECT_TIME_EXCESS),
                  .textID = "NETWORK_ERROR_BOOST_ITEM_USING_SAME_EFFECT_TIME_EXCESS"});
}

}  // namespace Orvane::Network
