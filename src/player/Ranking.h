#pragma once

#include "masterdata/Rankings.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Orvane {

class RankingEntity;
class TrophyEntity;

/// A ranking that the backend holds open, and how the player stands in it. Dates are Unix seconds; both ends belong to a
/// period.
class Ranking {
 public:
  /// What a band of ranks earns.
  struct RankReward {
    struct Item {
      int32_t ID = 0, num = 0;
    };
    /// -1: down to the last.
    int32_t highRank = 0, lowRank = -1;
    std::vector<Item> itemList;
  };

  /// Those of the last look, in the backend's order. A new look makes them anew; who holds an old one keeps it.
  static std::vector<std::shared_ptr<Ranking>>& List();
  /// Null when it is not open.
  static std::shared_ptr<Ranking> Find(int32_t ID);

  /// A match that has rested until the next season counts in neither.
  static bool IsOfPastSeason(int32_t ID, int64_t matchBeganAt);

  /// 0 is now.
  bool IsOpening(int64_t unixTime = 0) const;
  bool IsRewardReceiveOpening(int64_t unixTime = 0) const;
  /// Matches that a mini-convention has allowed until then: two for each day that has begun.
  int32_t CalcTotalPlayCount(int64_t unixTime) const;

  int32_t ID = 0;
  const RankingInfo* info = nullptr;
  int64_t openDate = 0, closeDate = 0, rewardReceiveOpenDate = 0, rewardReceiveCloseDate = 0;
  /// The backend's own number for it.
  int32_t serverUniqueKey = 0;
  /// -1 until somebody has asked.
  int32_t rank = -1;
  int32_t score = 0;
  /// Sorted by rank. Only read for the event's own screen.
  std::vector<RankReward> rankRewardList;
  std::vector<RankingScoreRewardInfo> scoreRewardInfoList;
  /// Null for a level of a score attack that the player has not entered.
  std::shared_ptr<RankingEntity> rankingEntity;
  std::shared_ptr<TrophyEntity> trophyEntity;
};

}  // namespace Orvane
