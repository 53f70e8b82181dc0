#pragma once

#include "graphics/PartAddress.h"
#include "player/CharacterEntity.h"
#include "ui/Dialog.h"

namespace Orvane {

/// The signs of a move on a card that tells about it.
void ShowMoveSigns(MenuSprite& card, const SpecialMoveInfo& info);
/// With what its use asks for.
void ShowMoveSigns(MenuSprite& card, const SpecialMoveInfo& info, const PartAddress& conditionPart);

/// All about a special move as somebody has learnt it: what it costs and how strong it is now, at first and in the end, and
/// which of his skills have a hand in it. Without a character, the move as it stands in the book:
/// `CreateChildMenu(AddTask(MakeTask<SpecialMoveDetailDialog>(specialMove, character)), CHILD_SPECIAL_MOVE)`.
class SpecialMoveDetailDialog final : public TopDialog {
 public:
  SpecialMoveDetailDialog(std::shared_ptr<CharacterEntity::SpecialMove> specialMove,
                          std::shared_ptr<CharacterEntity> characterEntity);

  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  void ShowValues();
  void ShowLimitBreak();
  void ShowSkills();

  const std::shared_ptr<CharacterEntity::SpecialMove> f_specialMove;
  const std::shared_ptr<CharacterEntity> f_characterEntity;
  const SpecialMoveInfo* const f_info;
};

}  // namespace Orvane
