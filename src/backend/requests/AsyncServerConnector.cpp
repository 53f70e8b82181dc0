/*
 * Works through a queue of background requests, one at a time, and uses it to fetch home's lists
 * ahead of need. `RequestToServerAsync` appends an entry, and `OnUpdate` starts it, repeats it on
 * failure and finally calls its callback. `Cache` builds on this: its callbacks read the answer or
 * queue the next request, as the chain of rankings does with one shared entry.
 */
#include "backend/requests/AsyncServerConnector.h"

#include "backend/requests/FriendRequests.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/StoreRequests.h"
#include "framework/WorkArea.h"
#include "player/Ranking.h"
#include "rules/Flags.h"

namespace Orvane {

using namespace Network;
using Connector::FriendCache;
using Connector::RankingRewardCache;

// The list is emptied before the first call, so each listener hears once, and one that adds
// another does not disturb the loop.
void AsyncServerConnector::ServerConnectorInfo::ExecuteCallback() {
  for (const CallbackMethodConnectSuccess& listener : std::exchange(callBackInfoList, {})) listener();
}

AsyncServerConnector::InfoPtr AsyncServerConnector::RequestToServerAsync(engine::Own<ServerConnector> serverConnector,
                                                                         CallbackMethodConnectEnded ended,
                                                                         InfoPtr reuseServerConnectorInfo) {
  // A reused entry keeps its `retryCount` and listeners but gets a new request and callback, so it
  // must not still be queued or running.
  const InfoPtr info =
      reuseServerConnectorInfo != nullptr ? std::move(reuseServerConnectorInfo) : std::make_shared<ServerConnectorInfo>();
  info->serverConnector = std::move(serverConnector);
  info->serverConnector->asyncConnected = true;
  info->callabackMethod = std::move(ended);
  info->connectStatus = ConnectStatus::Connecting;
  f_serverConnectorInfoQueue.push_back(info);
  return info;
}

void AsyncServerConnector::Start() { f_currentServerConnectorInfo->serverConnector->StartConnect(Work().GetUnixTime(), false); }

void AsyncServerConnector::OnUpdate() {
  if (f_currentServerConnectorInfo == nullptr) {
    if (f_serverConnectorInfoQueue.empty()) return;
    f_currentServerConnectorInfo = f_serverConnectorInfoQueue.front();
    f_serverConnectorInfoQueue.pop_front();
    Start();
  }
  // Kept in locals because the callback below may reuse the entry and put another request into it.
  const InfoPtr info = f_currentServerConnectorInfo;
  const engine::Own<ServerConnector> request = info->serverConnector;
  if (request->IsRunning()) return;
  // A fresh entry gets four attempts in all: the first and three retries.
  if (!request->IsSuccess() && info->retryCount < RETRY_COUNT_MAX) {
    ++info->retryCount;
    return Start();
  }
  // Slot and status are settled before the callback, which may queue the same entry again and set
  // it to `Connecting`; done afterwards, this would overwrite that. A failure leaves `Idle`, so
  // `Ended` stands for success.
  f_currentServerConnectorInfo = nullptr;
  info->connectStatus = request->IsSuccess() ? ConnectStatus::Ended : ConnectStatus::Idle;
  info->callabackMethod(request->IsSuccess(), request->GetErrorType());
}

void Cache::UpdateByAsyncServerConnection() {
  constexpr int64_t SERVER_CONNECT_INTERVAL_TIME = 600;
  // Asked at 1000, the shop is asked again from 1601 on, not at 1600. The time is noted before the
  // answer, so a failure waits as long.
  if (const int64_t now = Work().GetUnixTime(); f_serverConnectTime + SERVER_CONNECT_INTERVAL_TIME < now) {
    f_serverConnectTime = now;
    // The bar above says that there are bargains, also to whoever has not looked into the shop yet.
    const auto best = MakeRequest<Connector::ShopItemIconGet>();
    RequestToServerAsync(best, CallbackMethodConnectEnded::Weak(this, [best](bool success, ErrorType) {
      if (success) Flags().realMoneyShopOnSale = best->icon != nullptr;
    }));
  }
  // What follows is queued once per `Cache`, even if it fails. Further rankings are queued only as
  // the one before ends, and so come behind these three lists.
  if (std::exchange(f_firstConnected, true)) return;
  UpdateRankingReward(0);
  for (const auto list : {FriendCache::List::BlackList, FriendCache::List::Friends, FriendCache::List::SentRequests})
    RequestToServerAsync(MakeRequest<FriendCache>(list));
}

/// One after the other; the chain ends with the first that fails.
void Cache::UpdateRankingReward(size_t index) {
  // With two rankings this runs for 0 and 1, and the call with 2 tells the listeners.
  const auto& rankings = Ranking::List();
  if (index >= rankings.size()) {
    if (f_rankingReward != nullptr) f_rankingReward->ExecuteCallback();
    return;
  }
  const auto ended = [this, index](bool success, ErrorType) {
    if (success) UpdateRankingReward(index + 1);
  };
  // Passing the entry back in keeps the listeners, and shares the retries, over the whole chain.
  f_rankingReward = RequestToServerAsync(MakeRequest<RankingRewardCache>(rankings[index]->serverUniqueKey),
                                         CallbackMethodConnectEnded::Weak(this, ended), f_rankingReward);
}

void Cache::AddCallbackRankingReward(CallbackMethodConnectSuccess callbackMethodConnectSuccess) {
  // An entry counts as connecting from the moment it is queued, so listeners are also taken while
  // it waits its turn.
  if (f_rankingReward != nullptr && f_rankingReward->IsConnecting())
    f_rankingReward->callBackInfoList.push_back(std::move(callbackMethodConnectSuccess));
}

}  // namespace Orvane
