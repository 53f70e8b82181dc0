/*
 * Resets and copies the counters of daily missions, and answers questions about a player's
 * trophies. The trophy methods find the class that belongs to a number of trophies and compare it
 * with another class or with its own limits, without changing anything.
 */
#include "player/MissionEntities.h"

#include "framework/Random.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"

#include <algorithm>

namespace Orvane {

void DailyMissionRecordEntity::Init() {
  EachField([](TrackedInt& field) { field = 0; });
}

void DailyMissionRecordEntity::CopyTo(DailyMissionRecordEntity& other) const { CopyNumbers(*this, other); }

namespace {
constexpr int32_t TROPHIES_OF_LOSS = 20, TROPHIES_OF_WIN = 40;

int32_t ClassNumberOf(int32_t numTrophies) {
  // 0 stands for trophies that belong to no class.
  const ClassInfo* info = Data::GetClassInfoByNumTrophy(numTrophies);
  return info == nullptr ? 0 : info->number;
}
}  // namespace

int32_t TrophyEntity::GetClassNumber() const { return ClassNumberOf(num); }

int32_t TrophyEntity::GetMatchingSearchNumber() const {
  const ClassInfo* info = Data::GetClassInfoByNumTrophy(num);
  return info == nullptr ? 0 : info->matchingSearchNumber;
}

int32_t TrophyEntity::GetTrophiesInMatchingSearchRange() const {
  const int32_t searchNumber = GetMatchingSearchNumber();
  // These start crossed: if no class matches, `min` stays above `max` and the player's own number
  // is returned.
  int32_t min = 999999999, max = 0;
  for (const ClassInfo* info : Data::GetClassInfoList()) {
    if (info->matchingSearchNumber != searchNumber) continue;
    min = std::min(min, info->trophyNumMin);
    max = std::max(max, info->trophyNumMax);
  }
  return min > max ? num.value() : Random::NextInt(max, min);
}

bool TrophyEntity::CanTeamPowerGroupDown() const {
  return numConsecutiveLosses > 2 && GetClassNumber() == ClassNumberOf(numLastWonTrophies);
}

TrophyEntity::OpponentDifferenceStatus TrophyEntity::GetOpponentDifferenceStatus(int32_t numOpponentTrophies) const {
  // Class 3 against class 7 gives 4, held to 2, so the enum needs two values on either side of
  // `Same`.
  const int32_t higher = ClassNumberOf(numOpponentTrophies) - GetClassNumber();
  return static_cast<OpponentDifferenceStatus>(+OpponentDifferenceStatus::Same + std::clamp(higher, -2, 2));
}

bool TrophyEntity::CheckNextClassDown() const {
  const ClassInfo* info = Data::GetClassInfoByNumTrophy(num);
  // With a lower limit of 100, 110 trophies are at risk (90 left), 120 are not.
  return info != nullptr && std::max(num - TROPHIES_OF_LOSS, 0) < info->trophyNumMin && info->trophyNumMin != TROPHY_MIN &&
         !info->downStopped;
}

bool TrophyEntity::CheckNextClassUp() const {
  const ClassInfo* info = Data::GetClassInfoByNumTrophy(num);
  const int32_t next = num + TROPHIES_OF_WIN;
  return info != nullptr && next > info->trophyNumMax && ClassNumberOf(next) > info->number;
}

}  // namespace Orvane
