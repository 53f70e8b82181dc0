#pragma once

#include "screens/character/FigurePager.h"
#include "screens/growth/CharacterStrengtheningTypes.h"
#include "screens/growth/MaterialEffect.h"
#include "screens/growth/StrengtheningMode.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class Dialog;

/// Where characters grow. A tab for each mode says in what; the player leafs through the characters, and sees what something will do before it is used up.
class CharacterStrengthening final : public HeaderSubScreen {
 public:
  using Mode = CharacterStrengtheningMode;

  /// Without a list the player leafs through the shelf.
  CharacterStrengthening(CharacterSortInfoList characters, int32_t characterID, Mode mode = Mode::Strengthen);
  ~CharacterStrengthening() override;

  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnAllOpend() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;

  // For the modes
  /// It waits for the player's next step.
  bool IsReady() const {
    return CanMenuTouch() && GetNumChildMenus() == 0 && !f_pager.IsTurning() && !f_sending && !f_absorbing && !mode().IsBusy();
  }
  CharacterEntity& character() const { return *characterEntity(); }
  const std::shared_ptr<CharacterEntity>& characterEntity() const { return f_pager.character(); }
  /// The list has that many entries, in such rows.
  void ShowList(std::string_view row, int32_t count);
  /// Those in view are filled anew, and the bar's buttons follow what is chosen.
  void ShowSelection();
  /// It stands still for a moment under a finger that counts.
  void LockScroll();
  void Alert(std::string_view text);
  /// Whoever says no has to choose anew.
  void Ask(std::string_view text, std::function<void()> yes);
  void Ask(Dialog* dialog, std::function<void()> yes, std::function<void()> no = [] {});
  /// Asks whether to buy what is missing on that page of the main shop. The mode is refreshed when the player is back.
  void OfferShop(std::string_view text, int32_t pageNo);
  void ShowDetail(Dialog* dialog);
  void ShowItem(int32_t itemID);
  /// Takes what the request needs, and saves. Afterwards the mode is refreshed, and then hears of the success.
  void Send(engine::Own<Network::ServerConnector> request, std::function<void()> succeeded);
  /// The character takes in what was used up; `absorbed` shows what comes of it. No button wakes before all that is over.
  void Absorb(MenuSprite& panel, const StrengtheningMaterials& materials, MaterialEffect::Targets targets,
              std::function<void(MaterialEffect&)> absorbed);

 private:
  static constexpr int32_t SCROLL_ITEM_MAX = 6, CHILD_MENU_DIALOG = 2, CHILD_MENU_DETAIL = 3, CHILD_MENU_CONFIRM = 5;

  StrengtheningMode& mode() const { return *f_modes[static_cast<size_t>(f_mode)]; }
  void SetMode(Mode mode);
  void SendLesson() const;
  void ShowCharacter();
  void ShowNotice();
  /// The list stays where it is.
  void RefreshMode(bool restocked);
  void AllowLeaving(bool allowed);
  void UpdateFooterButtons();
  void CallShop(int32_t shopID, int32_t pageNo);

  FigurePager f_pager;
  std::array<std::unique_ptr<StrengtheningMode>, static_cast<size_t>(Mode::Num)> f_modes;
  Mode f_mode;
  engine::Ref<MenuSprite> f_sprite;
  engine::Own<Network::ServerConnector> f_serverConnector;
  engine::Ref<MaterialEffect> f_materialEffect;
  bool f_sending = false, f_absorbing = false;
  engine::Ref<Dialog> f_question;
  std::function<void()> f_yes, f_no;
  int32_t f_disableScrollCount = 0;
};

}  // namespace Orvane
