#pragma once

#include "match/hud/SpecialMoveCard.h"
#include "ui/SubScreen.h"

namespace Orvane {

class Character;
class CharacterCard;
class FadeBase;

/// The five rivals and what special moves they have, over the darkened pitch. Their cards are lent by the footer, which gets
/// them back however the screen ends.
class EnemySpecialMenu final : public FrontSubScreen {
 public:
  static constexpr int32_t MENU_BASE = 0, CHARACTER_MAX = 5, SPECIAL_MOVE_MAX = 2;

  /// The match ends: nobody sees it close.
  void QuickClose();

  void OnAwake() override;
  void OnDestroy() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void SetEnemyInformation(MenuSprite& sprite);
  void ReturnCards();

  std::array<engine::Ref<CharacterCard>, CHARACTER_MAX> f_characterCards;
  std::array<std::array<engine::Ref<SpecialMoveCard>, SPECIAL_MOVE_MAX>, CHARACTER_MAX> f_specialMoveCards;
  engine::Ref<FadeBase> f_fadeBase;
};

}  // namespace Orvane
