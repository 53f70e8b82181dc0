#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/Strengthening.h"

namespace Orvane::Network::Connector {

/// Makes one of the player's characters stronger: checks, takes the materials and saves, all in one step.
class CharacterStrengthen final : public ServerConnector {
 public:
  CharacterStrengthen(int32_t characterID, StrengtheningMaterials materials)
      : ServerConnector("CharacterStrengthen", ApiType::None), f_characterID(characterID), f_materials(std::move(materials)) {}

 private:
  void OnStartConnect() override;
  /// What the materials give. Empty, and the request has failed, when something is wrong with them.
  std::optional<StrengtheningAmounts> Check(const CharacterEntity* character);

  const int32_t f_characterID;
  const StrengtheningMaterials f_materials;
};

/// Lets a character at the highest level of his cap grow further: checks, takes the price and saves, all in one step.
class LevelCapRelease final : public ServerConnector {
 public:
  explicit LevelCapRelease(int32_t characterID) : ServerConnector("LevelCapRelease", ApiType::None), f_characterID(characterID) {}

 private:
  void OnStartConnect() override;

  const int32_t f_characterID;
};

}  // namespace Orvane::Network::Connector
