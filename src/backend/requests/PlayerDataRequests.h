#pragma once

#include "backend/data/Transaction.h"
#include "backend/requests/ServerConnector.h"
#include "player/Mail.h"

#include <vector>

namespace Orvane::Network::Connector {

/// Saves what has changed of the player, alone or in one step with something that must not happen without it:
/// `StartChild<PlayerDataUpdate>(&Mail::OnSaved, StorableDaoTransaction::Inventories(ids))`. Alone it is only sent when
/// something of importance has changed; the rest goes along with a later save.
class PlayerDataUpdate final : public ServerConnector {
 public:
  using Action = KvSystem::StorableDaoTransaction::Action;
  explicit PlayerDataUpdate(Action action = {});
  static ErrorInfo::Table CustomErrorInfos();

  /// What the backend said; empty when nothing was sent. Balances in it are the player's already.
  KvSystem::SaveResult result;

 private:
  void OnStartConnect() override;
  void OnSaved(const KvSystem::SaveResult& saved);

  const Action f_action;
  std::shared_ptr<KvSystem::StorableDaoTransaction> f_transaction;
};

/// Saves, and lets the backend hand out rewards by their keys in the same step. They come to the present box, unless the game
/// has shown them as `received`.
class AchievementReceive final : public ServerConnector {
 public:
  enum class Type : int32_t { Normal, Repeat };
  AchievementReceive(Type type, std::vector<AchievementClaim> achievementList, bool received);

 private:
  void OnStartConnect() override;

  const Type f_type;
  const std::vector<AchievementClaim> f_achievementList;
  const bool f_received;
};

/// Loads everything that the backend keeps of the player.
class PlayerDataSync final : public ServerConnector {
 public:
  PlayerDataSync();

 private:
  void OnStartConnect() override;
};

/// What the player has of the currencies that the backend keeps: coins and tickets.
class GameMoneyGet final : public ServerConnector {
 public:
  GameMoneyGet() : ServerConnector("GameMoneyGet", ApiType::GameMoneyGet) {}
  static ErrorInfo::Table CustomErrorInfos();
  /// The balances of an answer become the player's.
  static void Take(const engine::Json& balances);
  /// The backend's number of an item that is kept there, -1 for any other.
  static int32_t CurrencyOf(int32_t itemID);

 private:
  void OnStartConnect() override;
};

/// After the end of the service: who asks for a refund, and for how many coins.
class RefundReadyUp final : public ServerConnector {
 public:
  RefundReadyUp() : ServerConnector("RefundReadyUp", ApiType::RefundReadyUp, RevisionCheckType::None) {}
  static ErrorInfo::Table CustomErrorInfos();

  std::string name;
  int32_t numChargedMoneies = 0;

 private:
  void OnStartConnect() override;
  void GetBalance();
};

}  // namespace Orvane::Network::Connector
