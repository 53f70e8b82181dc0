#pragma once

#include "backend/sdk/TalliskError.h"

#include <optional>
#include <span>

namespace Orvane::Network {

using KvSystem::TalliskErrorId;

/// What the caller of a failed request is told.
enum class ErrorType : int32_t { None, Update, Return, Restart, TransitionGameMoneyShop, TransitionRealMoneyShop, Num };
/// The player has too little, and agreed to go where there is more.
constexpr bool IsForShop(ErrorType errorType) {
  return errorType == ErrorType::TransitionGameMoneyShop || errorType == ErrorType::TransitionRealMoneyShop;
}
enum class DialogType : int32_t { YesNo, OK };
/// How many failures a row answers before the next row of its table does; the last one answers all others.
enum class RetryCount : int32_t { None = -1, One = 1, Two, Three };
/// What a dialog's button does.
enum class BehaviorType : int32_t {
  None,  ///< ends the request and tells the caller
  Retry,
  Restert,  ///< the whole game
  ForcedTemination,
  InterruptHandling,  ///< hands `transitionDestination` to the failed request
  ApplicationForcedUpdate,
};
/// The loading icon of a request.
enum class IconType : int32_t { None = -1, Normal, Small };

/// One for each kind of request.
enum class ApiType : int32_t {
  None, Debug, MasterData, UserDataClear, ServerDateTimeGet, RevisionCheck, NetworkReadyUpCreateInstance,
  NetworkReadyUpInitSetting, NetworkReadyUpMaintenanceCheck, CommonReadyUp, NetworkSync, Login, CommonDataSync,
  NGWordCheck, TransactionRecovery, DummyServerConnector, RefundReadyUp, PlayerDataSync, PlayerDataUpdate,
  PlayerDataGet, MailGet, MailReceive, MissionClear, ShopItemGet, ShopItemPurchase, ShopItemIconGet, ShopItemRecover,
  GameMoneyGet, PushNotificationSetting, PushNotificationStatusGet, RankingGet, RankingRankGet, RankingRewardSend,
  RankingReadyUp, RankingParticipation, RankingRewardCache, InformationGet, InformationDetailURLGet, URLGet, FriendGet,
  FriendDelete, FriendReceivedRequestGet, FriendSentRequestGet, FriendRequestAccept, FriendRequestDelete,
  FriendRequestRefuse, FriendRequestSend, FriendSearch, FriendReadyUp, FriendStaminaPresent, FriendCache,
  FriendSentRequestCache, FriendInvitationMessageSend, FriendInvitationMessageArrivedCheck, FriendInvitationMessageGet,
  BlackListGet, BlackListRegister, BlackListRemove, BlackListCache, GameStart, GameEnd, EnemyGet, GameCancel,
  GameRetire, GameSkip, GachaGet, GachaDraw, GachaTutorial, GachaPurchaseCountGet, NotificationCountGet, AssetListGet,
  AchievementReceive, ChanceGamePlay, StageItemGet, PreregisterRewardGet, LeagueSupportRewardGet, ItemRecycle,
  KeloLogin, KeloLogout, KeloRandomMatch, KeloRandomMatchCancel, KeloStageEnter, KeloStageLeave, KeloStageMemberCheck,
  KeloApplyForMatch, KeloReturnProcessing, VintPlayerSearch, VintPlayerKeyLink, VintPlayerKeyCreate, Q7iDUpdate,
  Q7iDCreate, Num,
};

/// What went wrong: the kind, and its number in that kind.
struct ErrorCode {
  enum class Kind : int32_t {
    None = -1, CustomError, TalliskException, Q7iDError, OperationTimeoutException, SystemException, KeloError, Num
  };

  constexpr ErrorCode() = default;
  constexpr ErrorCode(TalliskErrorId id) : kind(Kind::TalliskException), number(static_cast<int32_t>(id)) {}
  /// A code of the game's own, see `ServerConnector`.
  static constexpr ErrorCode Custom(int32_t id) { return {Kind::CustomError, id}; }
  /// A code of the account service, which counts differently while the device has no game key.
  static constexpr ErrorCode Q7iD(int32_t code, bool keyExists = true) {
    return {Kind::Q7iDError, code + (keyExists ? 0 : 10000)};
  }
  static constexpr ErrorCode Kelo(int32_t code) { return {Kind::KeloError, code}; }
  static constexpr ErrorCode Timeout() { return {Kind::OperationTimeoutException, 0}; }
  static constexpr ErrorCode System() { return {Kind::SystemException, 0}; }

  constexpr bool operator==(const ErrorCode&) const = default;

  Kind kind = Kind::None;
  int32_t number = 0;

 private:
  constexpr ErrorCode(Kind kind, int32_t number) : kind(kind), number(number) {}
};

struct Behavior {
  BehaviorType type = BehaviorType::None;
  ErrorType errorType = ErrorType::None;
  int32_t transitionDestination = -1;
};

/// How the game answers one failure of one kind of request. Each request class lists its rows in a table:
///
///   {.apiType = ApiType::MailGet, .code = TalliskErrorId::NETWORK_ERROR, .retry = true, .textID = "NETWORK_ERROR_RETRY_ONRY"}
///
/// Rows of the general table have no API type and answer for every request without a row of its own.
struct ErrorInfo {
  using Table = std::span<const ErrorInfo>;

  Behavior YesBehavior() const;
  Behavior NoBehavior() const;

  ApiType apiType = ApiType::None;
  ErrorCode code;
  ErrorType errorType = ErrorType::None;
  DialogType dialogType = DialogType::OK;
  // What the button does, the first that is set. In a dialog of two, yes always tries again.
  bool retry = false;
  bool restart = false;
  bool forcedTermination = false;
  RetryCount retryCount = RetryCount::None;
  /// Three more tries before anybody hears of it.
  bool internalRetry = false;
  /// A request that ran this one as a step may answer with a row of its own.
  bool overWriteEnabled = true;
  std::string_view textID;
  /// In place of what the switches say.
  std::optional<Behavior> yesBehavior = {}, noBehavior = {};
};

}  // namespace Orvane::Network
