#pragma once

#include "ui/Dialog.h"
#include "ui/SubScreen.h"

namespace Orvane {

/// A name for the player, typed on the phone's keyboard. Whoever opens it registers the name, and closes it.
class UserNameInputDialog final : public Dialog {
 public:
  /// Empty texts are the usual ones.
  explicit UserNameInputDialog(std::string_view userName, std::string_view message = {}, std::string_view remarks = {},
                               std::string_view title = {});

  const std::string& GetUserName() const { return f_userName; }
  /// Whoever has a name already may keep it; the bar of a new player leads back instead.
  void AllowCancel() { f_cancelAllowed = true; }

  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnBackKey() override;

 private:
  static constexpr int32_t PHASE_MENU_DEFAULT = 0, PHASE_SW_KEYBOARD = 1;

  void UpdateKeyboard();
  void ShowName(std::string_view name);
  /// Only a name that one can read.
  void UpdateOKButton();

  std::string f_userName, f_remarks;
  bool f_cancelAllowed = false;
};

/// How fine the pictures are, as the device can bear it: a slider with three stops.
class SetupRenderQualityDialog final : public Dialog {
 public:
  SetupRenderQualityDialog();

  void OnMenuSpriteSet() override;
  void OnClose(int32_t groupNo) override;
  void OnSliderValueChanged(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) override;
};

/// The first steps of a new player: a name, a look at the card that it stands on, and the quality of the pictures.
class InitialSetup final : public SubScreen {
 public:
  enum : int32_t { EXIT_CODE_NONE = 0, EXIT_CODE_TITLE_BACK = 1, EXIT_CODE_PROFILE_ENTRY = 2 };

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  /// Only the bar leads back: a key that closes the keyboard, pressed once too often, shall not cost the name.
  void OnBackKey() override {}

 private:
  enum : int32_t { CHILD_MENU_NAME_INPUT_DIALOG = 100, CHILD_MENU_PROFILE = 300, CHILD_MENU_RENDER_QUALITY = 400 };

  void Register();
  void End(int32_t exitCode);

  engine::Ref<UserNameInputDialog> f_userNameInputDialog;
  int32_t f_end = EXIT_CODE_NONE;
};

}  // namespace Orvane
