#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>

namespace Orvane {

/// What a button of the gacha draws.
enum class GachaDrawType : int32_t { OnceWithMoney, MultipleWithMoney, MultipleWithTicket, Tutorial, Num };
/// The box in which a character arrives; the later, the better.
enum class GachaBoxDesign : int32_t { A, B, C, D, E, F, Num };

/// One thing that the player has just got, as the screens show it. Some good characters arrive in a plain box first: the
/// "dummy" is what is seen until it opens.
struct AcquiredCharacterInfo {
  enum class Type : int32_t { Character, Item, Num };

  AcquiredCharacterInfo() = default;
  AcquiredCharacterInfo(int32_t characterID, Define::Rarity rarity) : characterID(characterID) { SetRarity(rarity); }
  AcquiredCharacterInfo(int32_t itemID, int32_t num) : type(Type::Item), itemID(itemID), num(num) {}

  /// Chooses the boxes, some of them by lot.
  void SetRarity(Define::Rarity value);
  Define::Rarity rarity() const { return f_rarity; }
  Define::Rarity dummyRarity() const { return f_dummyRarity; }
  GachaBoxDesign boxDesign() const { return f_boxDesign; }
  GachaBoxDesign dummyBoxDesign() const { return f_dummyBoxDesign; }

  Type type = Type::Character;
  int32_t characterID = -1, itemID = -1;
  /// How many there are of an item.
  int32_t num = 0;
  // Before, and what this one added.
  int32_t limitBreakCount = 0, limitBreakExp = 0, acquiredLimitBreakExp = 0;
  bool firstGet = false;
  /// It turned into items.
  bool itemChanged = false;
  /// The player had it at a lower rarity.
  bool highRarityGet = false;

 private:
  Define::Rarity f_rarity{}, f_dummyRarity{};
  GachaBoxDesign f_boxDesign{}, f_dummyBoxDesign{};
};

}  // namespace Orvane
