/*
 * Raises a character in rank, paid for either with materials and points or with a stocked copy.
 * Both ways meet in one sequence: check and pay, apply the new rank, use up the stock, write log
 * and record, then save. A check that refuses ends the request before anything is consumed.
 */
#include "backend/requests/RankupRequests.h"

#include "analytics/CharacterJson.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Mail.h"
#include "player/Rankup.h"
#include "player/records/RecordManager.h"

namespace Orvane::Network::Connector {

void CharacterRarityUp::Grow(CharacterEntity& character) {
  const std::vector<Define::Rarity> copies = GetStockedRarities(character);
  const bool byCopy = f_rarity != Define::Rarity::None;
  if (byCopy && std::ranges::find(copies, f_rarity) == copies.end()) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  if (!byCopy && !PayWithMaterials(character)) return;

  const auto rarity = byCopy ? f_rarity : static_cast<Define::Rarity>(+character.rarity() + 1);
  const GrowthLog log(character);
  // Has to come before `Rankup`: the mail it creates is given `character.rarity()`, which is still
  // the old rank here.
  if (byCopy) SaveMove(character, copies.front());
  Rankup(character, rarity, GetRankupLimitBreakExp(character, rarity));
  UseCopies(character);
  log.Add(HadoopLogType::CharacterRarityUp, {f_characterID, SpentJson(f_materials)});
  RecordManager::RecordRankUpCharacter(f_characterID, rarity);
  Save();
}

bool CharacterRarityUp::PayWithMaterials(const CharacterEntity& character) {
  RankupPlan plan(character);
  // The null test comes first because the cost is read again below. `SetError` returns nothing, so
  // the comma operator supplies the false.
  if (plan.cost() == nullptr || !plan.IsLevelReached()) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT), false;
  if (!plan.HasPoints()) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_POINT)), false;
  if (!plan.Select(f_materials) || !plan.CanRankup()) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM)), false;
  Reward::Consume(Reward::Route::CharacterRarityUp, Define::ITEM_ID_POINT, plan.cost()->needPoint);
  for (const auto& [itemID, num] : f_materials)
    Reward::Consume(Reward::Route::CharacterRarityUp, itemID, static_cast<int32_t>(num));
  return true;
}

/// Copies of the better ranks bring the second move that the character was born with.
void CharacterRarityUp::SaveMove(const CharacterEntity& character, Define::Rarity copyRarity) {
  const int32_t specialMoveID = character.info()->specialMoveIDs[1];
  // A copy below A leaves no book, nor does a move that the second slot already holds.
  if (copyRarity < Define::Rarity::A || specialMoveID == character.specialMoves()[1]->ID()) return;
  const auto& books = Data::GetSecretBookInfoList();
  const auto book = std::ranges::find(books, specialMoveID, &SecretBookInfo::specialMoveID);
  if (specialMoveID == -1 || book == books.end()) return;
  secretBook = *book;
  Mail::CreateDuplicateSecretBookByCharacterRarityUp(secretBook->ID, 1, f_characterID, character.rarity());
}

/// Those up to the new rank live on in the limit breaks.
void CharacterRarityUp::UseCopies(CharacterEntity& character) {
  // Gathered first, so that no stock is consumed while the dictionary is being walked.
  std::vector<std::pair<int32_t, int32_t>> used;
  for (const auto& [characterID, stock] : character.GetStockDictionary()) {
    const CharacterInfo* copy = Data::GetCharacterInfo(characterID);
    // The character has its new rank by now. With a rank value of 4, stocks of 3 and 4 go
    // completely, and one of 5 stays.
    if (copy != nullptr && copy->rarity <= +character.rarity()) used.emplace_back(characterID, stock->num);
  }
  for (const auto& [characterID, num] : used) character.ConsumeStock(characterID, num);
}

}  // namespace Orvane::Network::Connector
