#pragma once

#include "backend/requests/RankingRequests.h"
#include "player/RankingEntities.h"

#include <array>
#include <optional>
#include <string_view>
#include <vector>

namespace Orvane {

class Menu;
class MenuSprite;

/// Whom the player cheers for in a tournament, up to three, and where they stand.
class CheeredPlayers {
 public:
  using Rank = Network::Connector::RankingRankGet::Rank;
  static constexpr int32_t NUM = LeagueWatchEntity::SUPPORT_PLAYER_NUM;

  explicit CheeredPlayers(int32_t rankingID);

  bool IsAny() const;
  bool IsCheered(int32_t playerID) const;
  /// For one more.
  bool IsRoom() const { return IsCheered(-1); }
  /// False once all of them have been found.
  bool Find(const std::vector<Rank>& ranks);
  /// Nothing happens without room.
  void Add(const Rank& rank);
  void Remove(int32_t slot);
  /// Behind a button of the card; null for any other, and for somebody far from the best.
  const Rank* GetRank(std::string_view buttonName) const;
  /// The slot of a button that removes somebody, or -1.
  static int32_t GetRemoved(std::string_view buttonName);
  void Show(Menu& menu, MenuSprite& card, bool removable) const;

 private:
  std::shared_ptr<LeagueWatchEntity> f_watch;
  std::array<std::optional<Rank>, NUM> f_ranks;
};

}  // namespace Orvane
