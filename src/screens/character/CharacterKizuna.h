#pragma once

#include "graphics/PartAddress.h"
#include "player/KizunaPartners.h"
#include "screens/character/FigurePager.h"
#include "ui/SubScreen.h"

namespace Orvane {

/// With whom a character has a bond, which of them the player has, and what the bonds do for the character together.
class CharacterKizuna final : public HeaderSubScreen {
 public:
  /// Without a list the player leafs through the shelf.
  CharacterKizuna(CharacterSortInfoList characters, int32_t characterID);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

  /// He can be drawn now.
  bool ExistInGacha(const CharacterInfo& partner) const;

  const std::shared_ptr<CharacterEntity>& character() const { return f_pager.character(); }

 private:
  static constexpr int32_t CHILD_MENU_DETAIL = 0;

  bool IsIdle() const { return CanMenuTouch() && GetNumChildMenus() == 0 && !f_pager.IsTurning(); }

  void ShowCharacter();
  void ShowPartner(const KizunaPartner& partner, std::string_view button);
  void ShowEffects();
  void SetSeal(const CharacterInfo& info, const PartAddress& part);

  FigurePager f_pager;
  KizunaPartners f_partners;
  engine::Ref<MenuSprite> f_display, f_board;
};

}  // namespace Orvane
