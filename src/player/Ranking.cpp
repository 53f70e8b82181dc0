/*
 * Looks up the rankings of the last look, which the game state holds, and weighs times against
 * their periods. A search goes through the list by ID and may come back null, so its users check
 * for that first.
 */
#include "player/Ranking.h"

#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"

#include <algorithm>

namespace Orvane {

namespace {
struct OpenRankings {
  std::vector<std::shared_ptr<Ranking>> list;
};
bool IsWithin(int64_t unixTime, int64_t open, int64_t close) {
  return Data::IsInBetweenTime(unixTime == 0 ? Work().GetUnixTime() : unixTime, open, close);
}
}  // namespace

std::vector<std::shared_ptr<Ranking>>& Ranking::List() { return GameState<OpenRankings>().list; }

std::shared_ptr<Ranking> Ranking::Find(int32_t ID) {
  const auto found = std::ranges::find(List(), ID, [](const auto& ranking) { return ranking->ID; });
  return found == List().end() ? nullptr : *found;
}

// False also for a ranking that is not open and for a match without a beginning. One that began
// exactly at the opening belongs to the present season.
bool Ranking::IsOfPastSeason(int32_t ID, int64_t matchBeganAt) {
  const auto ranking = Find(ID);
  return ranking != nullptr && matchBeganAt != 0 && matchBeganAt < ranking->openDate;
}

bool Ranking::IsOpening(int64_t unixTime) const { return IsWithin(unixTime, openDate, closeDate); }
bool Ranking::IsRewardReceiveOpening(int64_t unixTime) const {
  return IsWithin(unixTime, rewardReceiveOpenDate, rewardReceiveCloseDate);
}

int32_t Ranking::CalcTotalPlayCount(int64_t unixTime) const {
  constexpr int64_t DAY = 86400;
  // Counting from the midnight before the opening makes the day change at midnight. After an
  // opening at noon, the same evening gives 0 * 2 + 2 = 2 matches, and one in the morning gives 1
  // * 2 + 2 = 4.
  const int64_t firstMidnight = Work().GetUnixTimeOfNextDay(openDate) - DAY;
  return static_cast<int32_t>((unixTime - firstMidnight) / DAY) * 2 + 2;
}

}  // namespace Orvane
