#pragma once

#include <cstdint>

namespace Orvane {

class CharacterEntity;
struct ItemInfo;
struct SecretBookInfo;
struct SpecialMoveInfo;

/// A character keeps the move of its first slot for ever. Books put others into this one.
constexpr int32_t LEARNING_SLOT = 1;

/// Some moves are only for characters of one attribute, sex, height or shape.
bool CanSetSpecialMove(const CharacterEntity& character, const SpecialMoveInfo* specialMoveInfo);
/// It teaches a move that the character does not have, and is not kept for somebody else.
bool IsBookForLearning(const CharacterEntity& character, const SecretBookInfo& book);
/// It gives experience to the move of that slot: a lesson for any move, or a further book about it.
bool CanStrengthenSpecialMove(const CharacterEntity& character, int32_t slot, const ItemInfo& item);
/// What one piece of it gives. Another book about the same move is worth its first limit break.
int32_t GetSpecialMoveExp(const ItemInfo& item);

}  // namespace Orvane
