#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

class CharacterEntity;
struct CharacterInfo;
struct CharacterSort;
struct EventInfo;
struct SpecialMoveSort;

/// What lists of characters are ordered by.
enum class CharacterSortType : int32_t {
  Rank, Level, Power, GetDate, Name, Index, Fan, Kick, Dribble, Block, Catch, GP, TP, LimitBreakNum, Num
};

/// One entry of every list of characters that players sort and filter.
struct CharacterSortInfo {
  /// Its place in the list that its maker has built.
  int32_t index = 0;
  CharacterInfo* characterInfo = nullptr;
  std::shared_ptr<CharacterEntity> characterSaveData;
};
using CharacterSortInfoList = std::vector<std::shared_ptr<CharacterSortInfo>>;

/// All characters that the player has, in the order of the master data.
CharacterSortInfoList GetOwnedCharacters();
/// Those that pass the player's filters, in the player's order. The character book counts skills differently.
CharacterSortInfoList GetListSort(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort,
                                  const CharacterSortInfoList& baseCharacterSortInfoList, bool book);
/// The player's characters as the shelf shows them, and where one of them stands. If its filters hide him, it is all of them.
CharacterSortInfoList GetShelfOrder(int32_t characterID, size_t& index);
/// Whether any filter hides characters of a list.
bool IsFilterActive(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort);
std::string GetSortButtonText(CharacterSortType sortType);
/// For texts in Japanese order: hiragana and katakana count as one.
std::u16string FoldKana(std::string_view text);

// What the signs beside a character tell.
/// The first event now in which the character's special skill acts, or null.
const EventInfo* FindSpecialSkillEvent(const CharacterEntity& character);

}  // namespace Orvane
