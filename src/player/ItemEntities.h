#pragma once

#include "player/Entity.h"

#include <cstdint>

namespace Orvane {

struct ChanceGameInfo;
struct ItemInfo;

// What the player holds and buys. Dates are Unix seconds, 0 is never.

class ItemEntity final : public TrackedEntity<ItemEntity> {
 public:
  explicit ItemEntity(int32_t ID);
  TRACKED_FIELDS(ID, total, num)

  TrackedInt ID;
  /// Got in all.
  TrackedInt total{this, {.min = 0, .max = 999999999}};
  /// Held now. Some coins may be more than 999.
  TrackedInt num;
};

/// One use of an item that acts for a time.
class BoostItemEntity final : public TrackedEntity<BoostItemEntity> {
 public:
  /// Which of the item's effect parameters holds the minutes.
  static constexpr int32_t INDEX_BOOST_TIME = 1;

  BoostItemEntity(int32_t eventID, int32_t itemID, int64_t usedDate, int32_t effectTime, int64_t uniqueID);
  TRACKED_FIELDS(uniqueID, eventID, f_itemID, usedDate, effectTime)

  /// At the time 0 the game clock counts.
  bool IsInEffect(int64_t unixTime = 0) const { return TimeOrNow(unixTime) < usedDate + effectTime; }
  int32_t GetRemainingEffectTime(int64_t unixTime = 0) const;
  int32_t itemID() const { return f_itemID; }
  void SetItemID(int32_t itemID);
  ItemInfo* itemInfo() const { return f_itemInfo; }

  /// The server's number for it, -1 for a use that only the device knows.
  TrackedLong uniqueID;
  /// -1: everywhere.
  TrackedInt eventID;
  TrackedLong usedDate;
  /// Seconds.
  TrackedInt effectTime;

 private:
  static int64_t TimeOrNow(int64_t unixTime);

  TrackedInt f_itemID{this};
  ItemInfo* f_itemInfo = nullptr;
};

/// What was bought of an article: in the period that its limit counts for, and in all.
class ShopEntity final : public TrackedEntity<ShopEntity> {
 public:
  explicit ShopEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, num, total, lastResetDate, brandNew, firstIntroduced)

  TrackedInt ID;
  TrackedInt num{this, {.min = 0, .max = 999999999}};
  TrackedInt total{this, {.min = 0, .max = 999999999}};
  /// When that period began.
  TrackedLong lastResetDate{this};
  TrackedBool brandNew{this, true};
  /// The player was told that it has arrived.
  TrackedBool firstIntroduced{this};
  /// The counts were set back, so the next save must not add to the stored ones.
  bool resetEnabled = false;
};

/// The last purchase. Every save of it adds a line to the log of purchases.
class ShopLogEntity final : public TrackedEntity<ShopLogEntity> {
 public:
  TRACKED_FIELDS(ID, num)

  TrackedInt ID{this};
  TrackedInt num{this, {.min = 0, .max = 999999999}};
};

class GachaEntity final : public TrackedEntity<GachaEntity> {
 public:
  explicit GachaEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, count)

  void SetCount(int32_t index, int32_t value) { count[static_cast<size_t>(index)] = value; }
  int32_t GetCount(int32_t index) const { return count[static_cast<size_t>(index)]; }

  TrackedInt ID;
  TrackedIntArray<2> count{this, {.min = 0, .max = 999999999}};
};

/// Plays of today and in all.
class ChanceGameEntity final : public TrackedEntity<ChanceGameEntity> {
 public:
  explicit ChanceGameEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, freePlayCount, payPlayCount, totalPlayCount)

  /// Whether a free play is left today.
  bool CanFree() const;

  TrackedInt ID;
  TrackedInt freePlayCount{this, {.min = 0, .max = 99999999}};
  TrackedInt payPlayCount{this, {.min = 0, .max = 99999999}};
  TrackedInt totalPlayCount{this, {.min = 0, .max = 999999999}};
};

/// Marks work with the server that takes several steps, so that it is finished after an interruption.
class TransactionEntity final : public TrackedEntity<TransactionEntity> {
 public:
  /// A ranking reset holds the score attack and the ranking, an easier match its stage until it begins.
  enum class Type : int32_t { RankingReset, EasierMatch };
  static constexpr int32_t INT_VALUE_NUM = 10;
  static constexpr int32_t FLAG_NUM = 2;

  explicit TransactionEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, processing, intValues, flags)

  void Reset();
  void EnableFlag(int32_t flag) { flags.Set(flag, true); }
  void DisableFlag(int32_t flag) { flags.Set(flag, false); }
  bool IsFlagEnabled(int32_t flag) const { return flags.IsSet(flag); }

  TrackedInt ID;
  TrackedBool processing{this};
  TrackedIntArray<INT_VALUE_NUM> intValues{this, {.start = -1}};
  TrackedFlags<FLAG_NUM> flags{this};
};

}  // namespace Orvane
