/*
 * Decides how the game answers a failed request. Resolve() turns an error code and a request into
 * one row: the request's own if there is one, else a general one, else a built-in restart.
 * Counters on the request let it repeat silently or move on to later rows. YesBehavior() and
 * NoBehavior() turn a row into what a button does. ServerConnector::ErrorInfos() holds general
 * rows, and RoadErrors() makes the rows that request classes share for connection failures.
 */
#include "backend/requests/ErrorTables.h"

#include "backend/requests/AccountRequests.h"
#include "backend/requests/ChanceGamePlay.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/FriendInvitation.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/GachaRequests.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/InformationRequests.h"
#include "backend/requests/ItemRecycle.h"
#include "backend/requests/LoginRequests.h"
#include "backend/requests/MailRequests.h"
#include "backend/requests/MissionClear.h"
#include "backend/requests/NameRequests.h"
#include "backend/requests/OtherPlayers.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/ServerConnector.h"
#include "backend/requests/ShopRequests.h"
#include "backend/requests/StageItemGet.h"
#include "backend/requests/StartRequests.h"
#include "backend/requests/StoreRequests.h"
#include "online/KeloMeetings.h"

namespace Orvane::Network {

namespace {

using Kind = ErrorCode::Kind;

// Functions rather than tables, so that rows kept in a function's static are built at first use.
// Find() sees only what is listed here, so a class left out has no say in its own errors. If code
// and type match in two tables, the earlier one wins.
constexpr ErrorInfo::Table (*TABLES[])() = {
    ServerConnector::ErrorInfos,
    Connector::PlayerDataUpdate::CustomErrorInfos,
    Connector::PushNotificationSetting::CustomErrorInfos,
    Connector::PushNotificationStatusGet::CustomErrorInfos,
    Connector::URLGet::CustomErrorInfos,
    Connector::InformationGet::CustomErrorInfos,
    Connector::ServerDateTimeGet::CustomErrorInfos,
    Connector::RevisionCheck::CustomErrorInfos,
    Connector::AssetListGet::CustomErrorInfos,
    Connector::NetworkReadyUp::CustomErrorInfos,
    Connector::MasterDataGet::CustomErrorInfos,
    Connector::CommonReadyUp::CustomErrorInfos,
    Connector::GameStartBase::CustomErrorInfos,
    Connector::GameEnd::CustomErrorInfos,
    Connector::GameCancel::CustomErrorInfos,
    Connector::MissionClear::CustomErrorInfos,
    Connector::StageItemGet::CustomErrorInfos,
    Connector::ItemRecycle::CustomErrorInfos,
    Connector::ChanceGamePlay::CustomErrorInfos,
    Connector::NameRegister::CustomErrorInfos,
    Connector::BasePlayerDataGet::CustomErrorInfos,
    Connector::EnemyGet::CustomErrorInfos,
    Connector::KeloApplyForMatch::CustomErrorInfos,
    Connector::KeloPrivateStageEnter::CustomErrorInfos,
    Connector::FriendGet::CustomErrorInfos,
    Connector::FriendDelete::CustomErrorInfos,
    Connector::FriendReceivedRequestGet::CustomErrorInfos,
    Connector::FriendSentRequestGet::CustomErrorInfos,
    Connector::FriendRequestAccept::CustomErrorInfos,
    Connector::FriendRequestDelete::CustomErrorInfos,
    Connector::FriendRequestRefuse::CustomErrorInfos,
    Connector::FriendRequestSend::CustomErrorInfos,
    Connector::FriendSearch::CustomErrorInfos,
    Connector::FriendReadyUp::CustomErrorInfos,
    Connector::FriendStaminaPresent::CustomErrorInfos,
    Connector::FriendInvitationMessageSend::CustomErrorInfos,
    Connector::FriendInvitationMessageGet::CustomErrorInfos,
    Connector::BlackListGet::CustomErrorInfos,
    Connector::BlackListRegister::CustomErrorInfos,
    Connector::BlackListRemove::CustomErrorInfos,
    Connector::RankingGet::CustomErrorInfos,
    Connector::RankingRankGet::CustomErrorInfos,
    Connector::RankingReadyUp::CustomErrorInfos,
    Connector::RankingRewardSend::CustomErrorInfos,
    Connector::LeagueSupportRewardGet::CustomErrorInfos,
    Connector::RankingRewardCache::CustomErrorInfos,
    Connector::RankingParticipation::CustomErrorInfos,
    Connector::GameMoneyGet::CustomErrorInfos,
    Connector::RefundReadyUp::CustomErrorInfos,
    Connector::MailGet::CustomErrorInfos,
    Connector::MailReceive::CustomErrorInfos,
    Connector::GachaGet::CustomErrorInfos,
    Connector::GachaPurchasedCountGet::CustomErrorInfos,
    Connector::GachaDraw::CustomErrorInfos,
    Connector::ShopItemGet::CustomErrorInfos,
    Connector::ShopItemPurchase::CustomErrorInfos,
    Connector::StorePurchase::CustomErrorInfos,
    Connector::ShopItemRecover::CustomErrorInfos,
    Connector::ShopItemIconGet::CustomErrorInfos,
    Connector::Login::CustomErrorInfos,
    Connector::PreregisterRewardGet::CustomErrorInfos,
    Connector::VintPlayerSearch::CustomErrorInfos,
    Connector::VintPlayerKeyLink::CustomErrorInfos,
    Connector::VintPlayerKeyCreate::CustomErrorInfos,
    Connector::Q7iDRequest::CreateCustomErrorInfos,
    Connector::Q7iDRequest::UpdateCustomErrorInfos,
};

constexpr int32_t SILENT_TRIES = 3;

// A null row means nothing was found. The end is one past the last row of the same table, which
// keeps Resolve() from walking out of it.
struct Found {
  const ErrorInfo* row = nullptr;
  const ErrorInfo* end = nullptr;
};

// A code is its kind and its number, and the type has to match too: Custom(0) has one row for
// ChanceGamePlay and another for AssetListGet.
Found Find(ErrorCode code, ApiType apiType) {
  for (const auto table : TABLES) {
    const ErrorInfo::Table rows = table();
    for (const ErrorInfo& row : rows)
      if (row.code == code && row.apiType == apiType) return {&row, rows.data() + rows.size()};
  }
  return {};
}

}  // namespace

// The order decides when several switches are set: retry goes before restart, and restart before
// forcedTermination. Without any of them a single button ends the request and hands the caller
// errorType.
Behavior ErrorInfo::YesBehavior() const {
  if (yesBehavior) return *yesBehavior;
  if (retry || dialogType == DialogType::YesNo) return {BehaviorType::Retry, errorType};
  if (restart) return {BehaviorType::Restert, errorType};
  return {forcedTermination ? BehaviorType::ForcedTemination : BehaviorType::None, errorType};
}

// Retry has no part here, so "no" in a YesNo row from RoadErrors() with no other switch ends the
// request.
Behavior ErrorInfo::NoBehavior() const {
  if (noBehavior) return *noBehavior;
  if (restart) return {BehaviorType::Restert, errorType};
  return {forcedTermination ? BehaviorType::ForcedTemination : BehaviorType::None, errorType};
}

ErrorInfo ErrorTables::Resolve(ErrorCode code, ServerConnector& request) {
  // The backend's time-outs and the network's failures are one to the player.
  if (code.kind == Kind::OperationTimeoutException) code = TalliskErrorId::NETWORK_ERROR;
  // The flag for silent retries sits on the root, while the counters belong to the request that
  // failed. It is cleared first so that it speaks of this failure alone.
  ServerConnector& root = request.Root();
  root.f_internalRetry = false;

  // Looking here first lets a class soften a general restart, as ServerDateTimeGet does for
  // ILLEGAL_ARGUMENT.
  Found found = Find(code, request.apiType);
  if (found.row == nullptr) found = Find(code, ApiType::None);
  if (found.row == nullptr)
    return {.code = code, .errorType = ErrorType::Restart, .restart = true, .textID = "NETWORK_ERROR_PERMANENT_TITLE"};

  // The counter moves only for rows with internalRetry and is shared by all codes of the request.
  // Counts 1 to 3 raise the flag and return; the fourth failure goes on to the visible answer.
  // Nothing here sets the counter back.
  if (found.row->internalRetry && ++request.f_internalRetryCounter <= SILENT_TRIES) {
    root.f_internalRetry = true;
    return *found.row;
  }
  if (found.row->retryCount == RetryCount::None) return *found.row;
  // Each row answers for as many failures as it says, the last of a run for all others.
  int32_t left = ++request.f_retryCounter;
  // Takes each row's share off the number of the failure. With rows of One, Two and Three, failure
  // 1 leaves 0 at the first row; failure 3 leaves 2, then 0 at the second; failure 4 leaves 3, 1,
  // then -2 at the third. Failure 7 still has 1 left there, but the table's end holds it on that
  // row. A row with None also stops the walk. Codes are not compared, so the rows of a run must
  // stand together.
  while (found.row->retryCount != RetryCount::None && (left -= static_cast<int32_t>(found.row->retryCount)) > 0 &&
         found.row + 1 != found.end)
    found.row++;
  return *found.row;
}

// These rows have no API type, so they come after a request's own. A code without a row here, such
// as NETWORK_ERROR, is for the request's table to answer.
ErrorInfo::Table ServerConnector::ErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    // The restart switch makes the button restart the game, and errorType goes along with it. The
    // type alone would give BehaviorType::None.
    const auto restart = [&](ErrorCode code, std::string_view text = "NETWORK_ERROR_PERMANENT_TITLE",
                             bool internalRetry = false) {
      rows.push_back(
          {.code = code, .errorType = ErrorType::Restart, .restart = true, .internalRetry = internalRetry, .textID = text});
    };
    using Id = TalliskErrorId;
    for (const Id id :
         {Id::UNKNOWN, Id::UNSUPPORTED_API_CALLED, Id::ILLEGAL_ARGUMENT, Id::PRODUCT_NOT_FOUND, Id::PLAYER_INCLUDED_NG_WORDS,
          Id::PLAYER_VALIDATION_FAILED, Id::INVENTORY_NOT_FOUND, Id::PLAYER_NOT_FOUND, Id::NOT_PERMITTED_NAMESPACES, Id::PLAYER_ID_NOT_FOUND,
          Id::LIMIT_OVER_PLAYER_IDS, Id::USE_FACEBOOK_FORCE_FRIEND, Id::CANNOT_LOWER_FRIENDS_LIMIT, Id::SYSTEM_FRIENDS_LIMIT_EXCEEDED,
          Id::DUPLICATE_PLAYER_ID, Id::MESSAGE_JSON_PARSE_ERROR, Id::OVER_EXPIRED_VALUE, Id::PLAYER_DATA_JSON_PARSE_ERROR,
          Id::MESSAGE_QUEUE_NOT_FOUND, Id::STORE_SERVER_ERROR, Id::CURRENCY_ID_NOT_FOUND, Id::IAB_APP_PUBLIC_KEY_NOT_FOUND,
          Id::EXCEEDED_PRODUCT_QUANTITY_LIMIT, Id::INSUFFICIENT_CURRENCY_QUANTITY, Id::INVALID_JSON_DATA, Id::ITEM_SET_NOT_FOUND,
          Id::KEYS_EXPIRED, Id::KEYS_NOT_FOUND, Id::ACHIEVEMENT_PRIZE_ALREADY_RECEIVED, Id::SAVED_DATA_REACHED_TO_UPDATE_LIMIT,
          Id::INVALID_JSON_PATCH, Id::ACTIVE_GAME_NOT_FOUND, Id::MASTER_GROUP_NOT_FOUND, Id::RIGHT_REQUIRED, Id::PARAMETER_LIMIT_EXCEEDED,
          Id::BAD_REQUEST, Id::FCM_GAME_SETTING_NOT_FOUND, Id::NOT_SUPPORTED_PLATFORM, Id::VINT_SETTING_NOT_FOUND,
          Id::APPLICATION_VERSION_NOT_FOUND, Id::VINT_SERVER_ERROR, Id::INVALID_UDKEY, Id::INVALID_ZQKEY})
      restart(id);
    restart(Id::ANOTHER_VINT_PLAYER_KEYS_ALREADY_EXISTS, "NETWORK_ERROR_PERMANENT_TITLE", true);
    restart(Id::VINT_PLAYER_KEYS_ALREADY_EXISTS, "NETWORK_ERROR_PERMANENT_TITLE", true);
    restart(Id::PLAYER_ACCOUNT_STATUS_IS_SERVER_ACCESS_DENY, "NETWORK_ERROR_PLAYER_ACCOUNT_STATUS_IS_SERVER_ACCESS_DENY");
    restart(Id::INACTIVE_PLAYER_DEVICE, "NETWORK_ERROR_INACTIVE_PLAYER_DEVICE");
    restart(Id::APPLICATION_UNDER_MAINTENANCE, "NETWORK_ERROR_MAINTENANCE_RETURN_TITLE");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_MAINTENANCE_FINISHED), "NETWORK_ERROR_MAINTENANCE_FINISHED");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_UPDATE_MASTER_DATA), "NETWORK_ERROR_UPDATE_MASTER_DATA");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_UPDATE_ASSET_DATA), "");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_UPDATE_SERVER_TIME), "");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_CHANGED_DATE), "NETWORK_ERROR_DATE_CHANGED");
    restart(ErrorCode::Custom(CUSTOM_ERROR_ID_INVALID_DATA_EXIST), "NETWORK_ERROR_INVALID_DATA_EXIST");

    // Although errorType says Restart, forcedTermination is the only switch set, so the button
    // gives ForcedTemination.
    for (const Id id : {Id::PLAYER_TOKEN_CHECK_FAILED, Id::ANOTHER_PROCESS_IN_PROGRESS})
      rows.push_back(
          {.code = id, .errorType = ErrorType::Restart, .forcedTermination = true, .textID = "NETWORK_ERROR_PERMANENT_FINISH"});
    // No switch stands for the forced update, so the behavior is given outright. Without it the
    // button would merely end the request.
    rows.push_back({.code = Id::OLDER_REQUIREMENT_CLIENT_VERSION,
                    .textID = "NETWORK_ERROR_OLDER_REQUIREMENT_CLIENT_VERSION",
                    .yesBehavior = Behavior{BehaviorType::ApplicationForcedUpdate}});

    // What is short can be bought.
    const auto offer = [&](int32_t id, ErrorType shop, std::string_view text) {
      // "Yes" must be given outright, since YesBehavior() would otherwise make it a retry in a
      // dialog of two. It ends the request with a type that IsForShop() recognizes, while "no"
      // ends it with ErrorType::None.
      rows.push_back({.code = ErrorCode::Custom(id), .dialogType = DialogType::YesNo, .textID = text,
                      .yesBehavior = Behavior{BehaviorType::None, shop}, .noBehavior = Behavior{}});
    };
    offer(CUSTOM_ERROR_ID_SHORTAGE_POINT, ErrorType::TransitionGameMoneyShop, "NETWORK_ERROR_SHORTAGE_POINT");
    offer(CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY, ErrorType::TransitionRealMoneyShop, "NETWORK_ERROR_SHORTAGE_FREE_GAME_MONEY");
    offer(CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY, ErrorType::TransitionRealMoneyShop,
          "NETWORK_ERROR_SHORTAGE_CHARGED_GAME_MONEY");
    offer(CUSTOM_ERROR_ID_SHORTAGE_TRAINING_GROUND_STAMINA, ErrorType::TransitionGameMoneyShop,
          "NETWORK_ERROR_SHORTAGE_TRAINING_GROUND_STAMINA");
    offer(CUSTOM_ERROR_ID_SHORTAGE_STAMINA, ErrorType::TransitionGameMoneyShop, "NETWORK_ERROR_SHORTAGE_STAMINA");

    const auto notice = [&](int32_t id, ErrorType errorType, std::string_view text) {
      // Sets no switch, so the button ends the request and only tells the caller errorType. That
      // holds even for Restart, as with CUSTOM_ERROR_ID_DEBUG_RESTART.
      rows.push_back({.code = ErrorCode::Custom(id), .errorType = errorType, .textID = text});
    };
    notice(CUSTOM_ERROR_ID_SHORTAGE_POINT_IN_SHOP, ErrorType::None, "NETWORK_ERROR_SHORTAGE_POINT_IN_SHOP");
    notice(CUSTOM_ERROR_ID_SHORTAGE_FREE_GAME_MONEY_IN_SHOP, ErrorType::None, "NETWORK_ERROR_SHORTAGE_FREE_GAME_MONEY_IN_SHOP");
    notice(CUSTOM_ERROR_ID_SHORTAGE_CHARGED_GAME_MONEY_IN_SHOP, ErrorType::None,
           "NETWORK_ERROR_SHORTAGE_CHARGED_GAME_MONEY_IN_SHOP");
    notice(CUSTOM_ERROR_ID_SHOP_SHORTAGE_STOCK, ErrorType::Update, "NETWORK_ERROR_SHOP_SHORTAGE_STOCK");
    notice(CUSTOM_ERROR_ID_SHOP_EXPIRED, ErrorType::Update, "NETWORK_ERROR_SHOP_EXPIRED");
    notice(CUSTOM_ERROR_ID_UPDATE_RESET_DATE, ErrorType::Update, "NETWORK_ERROR_SHOP_UPDATE_RESET_DATE");
    notice(CUSTOM_ERROR_ID_SHORTAGE_RANKING_STAMINA, ErrorType::None, "NETWORK_ERROR_SHORTAGE_RANKING_STAMINA");
    notice(CUSTOM_ERROR_ID_SHORTAGE_RANKING_MINI_PLAY_COUNT, ErrorType::None, "NETWORK_ERROR_SHORTAGE_RANKING_MINI_PLAY_COUNT");
    notice(CUSTOM_ERROR_ID_SHORTAGE_MEMBER, ErrorType::None, "NETWORK_ERROR_SHORTAGE_MEMBER");
    notice(CUSTOM_ERROR_ID_NOT_SET_CAPTAIN, ErrorType::None, "NETWORK_ERROR_NOT_SET_CAPTAIN");
    notice(CUSTOM_ERROR_ID_SHORTAGE_ITEM, ErrorType::None, "NETWORK_ERROR_SHORTAGE_ITEM");
    notice(CUSTOM_ERROR_ID_DEBUG_NONE, ErrorType::None, "NETWORK_ERROR_DEBUG_NONE");
    notice(CUSTOM_ERROR_ID_DEBUG_UPDATE, ErrorType::Update, "NETWORK_ERROR_DEBUG_UPDATE");
    notice(CUSTOM_ERROR_ID_DEBUG_RETURN, ErrorType::Return, "NETWORK_ERROR_DEBUG_RETURN");
    notice(CUSTOM_ERROR_ID_DEBUG_RESTART, ErrorType::Restart, "NETWORK_ERROR_DEBUG_RESTART");
    notice(CUSTOM_ERROR_ID_DEBUG_GOTO_GAME_MONEY_SHOP, ErrorType::TransitionGameMoneyShop,
           "NETWORK_ERROR_DEBUG_GOTO_GAME_MONEY_SHOP");
    notice(CUSTOM_ERROR_ID_DEBUG_GOTO_REAL_MONEY_SHOP, ErrorType::TransitionRealMoneyShop,
           "NETWORK_ERROR_DEBUG_GOTO_REAL_MONEY_SHOP");

    // Of these two codes only 1 tries again; 0 ends the request with ErrorType::None.
    rows.push_back({.code = ErrorCode::Kelo(1), .retry = true, .textID = "NETWORK_ERROR_RETRY_ONRY"});
    rows.push_back({.code = ErrorCode::Kelo(0), .textID = "NETWORK_ERROR_PERMANENT_NONE"});
    return rows;
  }();
  return ROWS;
}

// The row comes by value and serves as a template: code and retry are overwritten, while the type,
// the dialog and a given text are kept. Time-outs need no row, since Resolve() looks them up as
// NETWORK_ERROR.
std::vector<ErrorInfo> RoadErrors(ErrorInfo row, bool sessionRetriedSilently) {
  using Id = TalliskErrorId;
  std::vector<ErrorInfo> rows;
  row.retry = true;
  // With a single button nothing is asked.
  if (row.textID.empty())
    row.textID = row.dialogType == DialogType::YesNo ? "NETWORK_ERROR_RETRY_NONE" : "NETWORK_ERROR_RETRY_ONRY";
  for (const Id id : {Id::INTERNAL_SERVER_ERROR, Id::NETWORK_ERROR, Id::INTERNAL_CLIENT_ERROR, Id::SESSION_NOT_FOUND}) {
    row.code = id;
    // Once set, the switch stays set for later rows, so SESSION_NOT_FOUND has to be last. If the
    // row came without internalRetry and sessionRetriedSilently is true, the first three rows keep
    // false and only the fourth gets true. A row that came with it keeps it throughout.
    row.internalRetry |= sessionRetriedSilently && id == Id::SESSION_NOT_FOUND;
    rows.push_back(row);
  }
  return rows;
}

// True for the four codes of RoadErrors() and for a time-out. The time-out is listed by itself
// because Resolve() changes only its own copy of the code. A code added to RoadErrors() has to be
// added here separately if it is to count.
bool IsUncertain(const ErrorCode& code) {
  using Id = TalliskErrorId;
  return code == Id::INTERNAL_SERVER_ERROR || code == Id::NETWORK_ERROR || code == Id::INTERNAL_CLIENT_ERROR ||
         code == Id::SESSION_NOT_FOUND || code == ErrorCode::Timeout();
}

}  // namespace Orvane::Network
