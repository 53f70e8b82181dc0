#pragma once

#include "backend/data/TalliskApi.h"

namespace KvSystem {

/// What the player has of one currency.
struct Balance {
  static std::span<const engine::Field> Fields();

  int32_t CurrencyId = 0;
  std::string CurrencyName;
  OptionalText Description;
  int32_t Free = 0, Paid = 0, Total = 0;
};

/// A gift that the backend holds for the player.
struct Inventory {
  static std::span<const engine::Field> Fields();

  int64_t ID = 0;
  std::string Message, ItemName;
  int32_t ItemValue = 0;
  std::optional<int32_t> ItemType;
  int32_t ItemCount = 0, Type = 0;
  OptionalText ItemSetName;
  int64_t CreatedAt = 0;
  std::optional<int64_t> ClosedAt, ReceivedAt;
};

struct ClaimedAchievementPrize {
  static std::span<const engine::Field> Fields();

  std::string Key;
  std::vector<int64_t> InventoryIds;
  std::vector<Inventory> Inventories;
};

/// The answer to a save, alone or together with something else.
struct SaveResult : TalliskResponseBase {
  static std::span<const engine::Field> Fields();

  /// 2 asks for another save.
  std::optional<int32_t> DataStatus;
  std::optional<int64_t> CreatedAt, UpdatedAt;
  std::optional<std::vector<Balance>> Balances;
  std::optional<std::vector<ClaimedAchievementPrize>> AchievementPrizes;
  std::optional<int32_t> MessageQueueCount, FriendLimit;
};

}  // namespace KvSystem
