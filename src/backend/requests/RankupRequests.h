#pragma once

#include "backend/requests/ServerConnector.h"
#include "framework/DefineTypes.h"
#include "player/Strengthening.h"

namespace Orvane {
class CharacterEntity;
struct SecretBookInfo;
}  // namespace Orvane

namespace Orvane::Network::Connector {

/// Raises one of the player's characters in rank: checks, takes what it costs and saves, all in one step.
class CharacterRarityUp final : public ServerConnector {
 public:
  /// By one rank, for materials and points.
  CharacterRarityUp(int32_t characterID, StrengtheningMaterials materials)
      : ServerConnector("CharacterRarityUp", ApiType::None), f_characterID(characterID), f_materials(std::move(materials)) {}
  /// To the rank of a copy that the player has got. That costs nothing else.
  CharacterRarityUp(int32_t characterID, Define::Rarity rarity)
      : ServerConnector("CharacterRarityUp", ApiType::None), f_characterID(characterID), f_rarity(rarity) {}

  /// The copy knew a move for which the character has no room. The player finds its book in the present box.
  const SecretBookInfo* secretBook = nullptr;

 private:
  void OnStartConnect() override;
  bool PayWithMaterials(const CharacterEntity& character);
  void SaveMove(const CharacterEntity& character, Define::Rarity copyRarity);
  static void UseCopies(CharacterEntity& character);

  const int32_t f_characterID;
  const StrengtheningMaterials f_materials;
  const Define::Rarity f_rarity = Define::Rarity::None;
};

}  // namespace Orvane::Network::Connector
