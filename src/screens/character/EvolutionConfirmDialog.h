#pragma once

#include "ui/Dialog.h"

#include <memory>

namespace Orvane {

class CharacterEntity;

/// Asks whether a character is to rise in rank, and shows what becomes of its level and its limit breaks.
class EvolutionConfirmDialog final : public Dialog {
 public:
  EvolutionConfirmDialog(std::shared_ptr<CharacterEntity> character, Define::Rarity rarity);

  void OnMenuSpriteSet() override;

 private:
  const std::shared_ptr<CharacterEntity> f_character;
  const Define::Rarity f_rarity;
};

}  // namespace Orvane
