#pragma once

#include "ui/SubScreen.h"

namespace Orvane {

/// What must work even when the game itself cannot start: news, help and settings, finding purchases that
/// have not arrived, throwing the downloaded content away, and checking it.
class TitleMenu final : public HeaderSubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnBackKey() override;

 private:
  enum : int32_t {
    CHILD_MENU_INFORMATION = 200, CHILD_MENU_CONTACT = 201, CHILD_MENU_DELETE_CONFIRM = 202, CHILD_MENU_RESULT = 203,
    CHILD_MENU_CONFIG = 204, CHILD_MENU_SHOP_ITEM_RECOVER = 205, CHILD_MENU_REPAIR_CONFIRM = 206
  };

  void Ask(std::string_view textID, int32_t childMenuNo);
  void Tell(std::string_view textID);
  /// The next list finds no known revision, so that every file is looked at again.
  static void ForgetAssetState();

  engine::Ref<MenuSprite> f_sprite;
  engine::Ref<Menu> f_question;
};

}  // namespace Orvane
