/*
 * Hands out rewards and notes for each character received how its limit break changed. The first
 * pass adds the rewards and sums up per baseID; the second copies the finished sums into every
 * entry.
 */
#include "player/AfterAcquisitionInfo.h"

#include "engine/OrderedMap.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane {

void AfterAcquisitionInfo::SetInfoAndRewardAdd(Reward::Route route, std::span<const Entry> entries) {
  const auto limitBreakExpOf = [](int32_t baseID) {
    const auto* character = Work().serverSaveData->characterDictionary.Find(baseID);
    // -1 tells a character the player does not have from one with 0 experience.
    return character != nullptr ? (*character)->limitBreakExp() : -1;
  };
  if (!entries.empty()) rewardType = Reward::GetType(entries.front().itemID);
  // All copies of a character together, whatever their rarity.
  engine::OrderedMap<int32_t, Character> totals;
  // Held back until all entries are added, because a later copy still changes the totals.
  std::vector<std::pair<int32_t, Character>> copies;
  for (size_t i = 0; i < entries.size(); ++i) {
    const auto [ID, num] = entries[i];
    const CharacterInfo* info = Reward::GetType(ID) == Reward::Type::Character ? Data::GetCharacterInfo(ID) : nullptr;
    if (info == nullptr) {
      Reward::Add(route, ID, num);
      continue;
    }
    // Must be read before Reward::Add, which the gain below is measured against.
    const int32_t before = limitBreakExpOf(info->baseID);
    if (!totals.Contains(info->baseID))
      totals.Add(info->baseID, {.firstGet = before < 0, .startLimitBreakExp = std::max(before, 0)});
    Character& total = totals[info->baseID];
    Character copy{.ID = ID, .itemList = Reward::Add(Reward::Route::Gacha, ID, std::max(num, 1)), .index = static_cast<int32_t>(i)};
    total.itemConverted |= !copy.itemList.empty();
    // A new character counts from 0, not from -1. If two copies bring it to 0 and then to 10, the
    // gains are 0 and 10, and both entries show 10.
    total.acquiredLimitBreakExp += limitBreakExpOf(info->baseID) - std::max(before, 0);
    copies.emplace_back(info->baseID, std::move(copy));
  }
  for (auto& [baseID, copy] : copies) {
    const Character& total = totals[baseID];
    copy.firstGet = total.firstGet;
    copy.startLimitBreakExp = total.startLimitBreakExp;
    copy.acquiredLimitBreakExp = total.acquiredLimitBreakExp;
    copy.itemConverted = total.itemConverted;
    characterList.push_back(std::move(copy));
  }
}

}  // namespace Orvane
