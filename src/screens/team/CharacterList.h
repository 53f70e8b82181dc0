#pragma once

#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

class CharacterEntity;
class TeamEntity;
struct CharacterInfo;
struct CharacterSort;
struct EventInfo;
struct SkillInfo;
struct SpecialMoveInfo;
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
/// As they stand on a card, from left to right.
CharacterSortInfoList GetTeamMembers(const TeamEntity& team);
/// Those that pass the player's filters, in the player's order. The character book counts skills differently.
CharacterSortInfoList GetListSort(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort,
                                  const CharacterSortInfoList& baseCharacterSortInfoList, bool book);
/// Among whom the player has found this one: on the page of teams, the shelf or the card; elsewhere, whoever the shelf would
/// show, or everybody if its filters hide him.
CharacterSortInfoList GetShelfOrder(int32_t characterID);
/// Whom the player has looked at is no longer new.
void MarkAsSeen(int32_t characterID);
/// Whether any filter hides characters of a list.
bool IsFilterActive(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort);
std::string GetSortButtonText(CharacterSortType sortType);
/// For texts in Japanese order: hiragana and katakana count as one.
std::u16string FoldKana(std::string_view text);

// Filters with more values than a word has bits.
template <size_t N>
bool HasBit(const std::array<int32_t, N>& words, size_t bit) {
  return bit / 32 < N && (static_cast<uint32_t>(words[bit / 32]) >> bit % 32 & 1) != 0;
}
template <size_t N>
void FlipBit(std::array<int32_t, N>& words, size_t bit) {
  if (bit / 32 < N) words[bit / 32] = static_cast<int32_t>(static_cast<uint32_t>(words[bit / 32]) ^ 1u << bit % 32);
}
/// The bit of the first skill and of the first special move in the filters of these lists. The book's skills begin with 0.
inline constexpr size_t FIRST_FILTER_BIT = 2;
std::vector<const SkillInfo*> GetFilterableSkills();
/// Whether there is anybody who can learn it up to rank S.
bool HasSkillInSomeCharacter(int32_t skillID);
std::vector<const SpecialMoveInfo*> GetFilterableSpecialMoves();
/// It is part of what several players do together.
bool WithinOverride(const SpecialMoveInfo& specialMoveInfo);

// What the signs beside a character tell.
/// The first event now in which the character's special skill acts, or null.
const EventInfo* FindSpecialSkillEvent(const CharacterEntity& character);

}  // namespace Orvane
