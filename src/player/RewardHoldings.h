#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>

namespace Orvane {

class RankingEntity;
class TrainingGroundEntity;

/// How much the player has of something that is counted, and how much it may be.
struct Holding {
  int32_t num = 0, max = 0;
  /// Null for what only the backend changes.
  std::function<void(int32_t)> set;

  int32_t room() const { return max > num ? max - num : 0; }
};

/// Nothing for what is not counted. What is missing is made only to be set.
std::optional<Holding> FindHolding(int32_t ID);
/// The entity of the event that the item belongs to. Null for one that the player has not met yet, unless it is made.
std::shared_ptr<RankingEntity> FindRanking(int32_t itemID, bool made);
/// Its challenges; made when the player has none.
TrainingGroundEntity& GetTrainingGround(int32_t itemID);

/// Whether several rewards fit together: what was let in takes room from those after it.
class RewardRoom {
 public:
  bool Take(int32_t ID, int64_t num);

 private:
  std::map<int32_t, int64_t> f_taken;
};

}  // namespace Orvane
