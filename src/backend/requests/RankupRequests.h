#pragma once

#include "backend/requests/GrowthRequests.h"
#include "framework/DefineTypes.h"

namespace Orvane {
struct SecretBookInfo;
}  // namespace Orvane

namespace Orvane::Network::Connector {

/// Raises one of the player's characters in rank.
class CharacterRarityUp final : public GrowthRequest {
 public:
  /// Raises the character by one rank, for materials and points.
  CharacterRarityUp(int32_t characterID, StrengtheningMaterials materials)
      : GrowthRequest("CharacterRarityUp", characterID), f_materials(std::move(materials)) {}
  /// To the rank of a copy that the player has got. That costs nothing else.
  CharacterRarityUp(int32_t characterID, Define::Rarity rarity)
      : GrowthRequest("CharacterRarityUp", characterID), f_rarity(rarity) {}

  /// The copy knew a move for which the character has no room. The player finds its book in the present box.
  const SecretBookInfo* secretBook = nullptr;

 private:
  void Grow(CharacterEntity& character) override;
  bool PayWithMaterials(const CharacterEntity& character);
  void SaveMove(const CharacterEntity& character, Define::Rarity copyRarity);
  static void UseCopies(CharacterEntity& character);

  const StrengtheningMaterials f_materials;
  const Define::Rarity f_rarity = Define::Rarity::None;
};

}  // namespace Orvane::Network::Connector
