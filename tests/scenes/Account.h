/*
 * Sums up a player's save in a row of numbers, so that two moments can be compared with ==. Now()
 * fills the row by position, so NAMES, ONLY_GROWS and its return value must keep the same order.
 */
#pragma once

#include "framework/WorkArea.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"

#include <array>

/// What a player owns, as far as it must never get lost.
struct Account {
  static constexpr const char* NAMES[] = {"points", "coins", "paid coins", "characters", "experience", "items", "equipment"};
  static constexpr bool ONLY_GROWS[] = {false, false, false, true, true, false, true};
  std::array<int64_t, std::size(NAMES)> numbers{};
  bool operator==(const Account&) const = default;

  static Account Now() {
    const Orvane::ServerSaveData& player = *Orvane::Work().serverSaveData;
    int64_t experience = 0, items = 0;
    for (const auto& [ID, character] : player.characterDictionary) experience += character->exp();
    // Adds up the amounts of all kinds, so an even swap of one item for another does not show.
    for (const auto& [ID, item] : player.itemDictionary) items += item->num;
    return {{player.home->point, player.freeGameMoney, player.chargedGameMoney, std::ssize(player.characterDictionary),
             experience, items, std::ssize(player.equipmentList)}};
  }
};
