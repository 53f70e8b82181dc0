/*
 * Decides which secret books and lesson items suit a character and how much experience they yield.
 * Item checks pass through IsFor, which hands the owner stored in the item to BelongsTo, while a
 * move's own conditions are compared with the character's master data. The functions only answer
 * questions and leave the character as it is.
 */
#include "player/SpecialMoveLearning.h"

#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/Strengthening.h"

#include <algorithm>

namespace Orvane {

namespace {

template <class X>
bool Allows(X condition, X value) {
  return +condition == -1 || condition == value;
}
/// The list ends at its first empty place. Without entries it allows all.
template <class List, class X>
bool Allows(const List& conditions, X value) {
  // Entries behind the first -1 are ignored: with {2, 5, -1, 7} the values 2 and 5 pass, 7 does
  // not.
  const auto end = std::ranges::find(conditions, -1, [](auto condition) { return +condition; });
  return end == conditions.begin() || std::find(conditions.begin(), end, value) != end;
}

// The null test has to come first, because BelongsTo reads info() unchecked once an item has an
// owner.
bool IsFor(const CharacterEntity& character, const ItemInfo& item) {
  return character.info() != nullptr && BelongsTo(character, item.itemEffectTypeParam[3]);
}

}  // namespace

bool CanSetSpecialMove(const CharacterEntity& character, const SpecialMoveInfo* specialMoveInfo) {
  const CharacterInfo* info = character.info();
  if (specialMoveInfo == nullptr || info == nullptr) return false;
  return Allows(specialMoveInfo->acquisitionConditionAttribute, info->attribute) &&
         Allows(specialMoveInfo->acquisitionConditionSex, info->sex) &&
         Allows(specialMoveInfo->acquisitionConditionBodyHeights, info->bodyHeight) &&
         Allows(specialMoveInfo->acquisitionConditionBodyShapes, info->bodyShape);
}

bool IsBookForLearning(const CharacterEntity& character, const SecretBookInfo& book) {
  return book.specialMoveInfo != nullptr && character.GetSpecialMove(book.specialMoveID) == nullptr && IsFor(character, book);
}

bool CanStrengthenSpecialMove(const CharacterEntity& character, int32_t slot, const ItemInfo& item) {
  // A negative slot becomes a huge size_t, so this one comparison rejects it together with slots
  // past the end.
  if (static_cast<size_t>(slot) >= character.specialMoves().size() || !IsFor(character, item)) return false;
  const CharacterEntity::SpecialMove& move = *character.specialMoves()[static_cast<size_t>(slot)];
  if (move.info == nullptr) return false;
  if (item.itemEffectType == Define::ItemEffectType::StrengtheningOfSpecialMoveEXP) return item.itemEffectTypeParam[0] > 0;
  const SecretBookInfo* book = Data::GetSecretBookInfo(item.ID);
  return book != nullptr && book->specialMoveID == move.ID();
}

// A book is valued by the rarity of its move, not by its parameter; without a move it gives 0.
int32_t GetSpecialMoveExp(const ItemInfo& item) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(item.ID);
  if (book == nullptr) return item.itemEffectTypeParam[0];
  return book->specialMoveInfo != nullptr ? CharacterEntity::SpecialMove::ToLimitBreakExp(book->specialMoveInfo->rarity, 1) : 0;
}

}  // namespace Orvane
