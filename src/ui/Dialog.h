#pragma once

#include "framework/DefineTypes.h"
#include "ui/Menu.h"

#include <functional>

namespace Orvane {

struct DialogLook;

/// A question or a notice in front of a screen. Whoever opens it waits for the button, or for the dialog's end:
/// `CreateChildMenu(AddTask(MakeTask<YesNoDialog>(text)), CHILD_QUIT)`.
class Dialog : public Menu {
 public:
  enum class Button : int32_t {
    None = -1, OK, Yes, No, Close, Plus, Minus, Item_0, Item_1, Item_2, Item_3, Item_4, Item_5, Item_6, Item_7, Item_8,
    Item_9, Item_A, Item_B, Item_C, Item_D, Item_E, Item_F, Num
  };

  /// Where a button stands in the layouts.
  struct ButtonInfo {
    Button button;
    std::string_view buttonName;
    int32_t spriteIndex = 0;
  };
  static const std::span<const ButtonInfo> DefaultButtonInfos;

  static constexpr int32_t SPRITE_DIALOG = 0;

  Dialog();
  explicit Dialog(const DialogLook& look);

  /// "<title>Pause</title><message>Go on?</message>". Text without tags is the message, and the title stays.
  static void SplitText(std::string_view text, std::string& title, std::string& message);

  virtual Button GetSelectedButton() const { return f_selectedButton; }
  void ResetSelectedButton() { f_selectedButton = Button::None; }
  /// A button that ends the dialog.
  virtual bool IsButtonDecided() const { return f_buttonDecided; }
  /// Without, the owner closes the dialog.
  void EnableAutoClose() { f_autoCloseEnabled = true; }
  void DisableAutoClose() { f_autoCloseEnabled = false; }

  const ButtonInfo* GetButtonInfo(Button button) const;
  std::string_view GetButtonName(Button button) const;
  // Before the layout is there they are kept until it opens.
  virtual void SetButtonLabel(Button button, std::string_view label);
  virtual void SetButtonSound(Button button, Define::SE se);
  virtual void ShowButton(Button button);
  virtual void HideButton(Button button);
  using Menu::EnableButton;
  using Menu::DisableButton;
  virtual void EnableButton(Button button);
  virtual void DisableButton(Button button);
  /// Greyed out.
  void InvalidateButton(Button button, bool invalidated);
  /// As if the player had pressed it.
  void ChangeButtonStatusToDecided(Button button);

  virtual void SetOpenSound(Define::SE se) { f_seAtOpen = se; }
  virtual void SetCloseSound(Define::SE se) { f_seAtClose = se; }
  void EnableBoxShadow() { f_boxShadowEnabled = true; }
  void DisableBoxShadow() { f_boxShadowEnabled = false; }
  virtual void ShowBoxShadow();
  virtual void HideBoxShadow();
  /// Like `SetItemIcon`, in the larger icon of dialogs.
  void SetRewardIcon(MenuSprite& menuSprite, int32_t itemID, int32_t numItems);
  virtual void SetGuideMessage(std::string_view guideMessage) {}

  using Menu::Open;
  using Menu::Close;
  void Open() override;
  /// The base always goes with the dialog.
  void Close(bool baseHideEnabled) { Menu::Close(); }

  bool CanMenuTouch() const override { return Menu::CanMenuTouch() && IsOpened(); }
  void OnAwake() override;
  void OnAwaked() override;
  /// The layout of its look; dialogs without one load their own.
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Menu::Exit;
  void Exit() override;
  void OnBackKey() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnLateDestroy() override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  /// Builds the layout as the look has it, with title and message.
  void SetUp();

  /// Subclasses that need another one set it before it loads.
  std::string_view f_menuSpritePrefab;
  MenuSprites f_menuSprites;
  std::span<const ButtonInfo> f_buttonInfos;
  /// The buttons that end the dialog. Dialogs that offer a choice add their own.
  std::vector<Button> f_closeButtonList;
  std::string f_title, f_message;
  Button f_selectedButton = Button::None;
  /// `None` for a part that is no button of the dialog.
  Button FindButton(std::string_view buttonName) const;

 private:
  template <class F>
  void ForButton(Button button, F f);
  /// Presses those of them that a finger could press.
  void Decide(std::initializer_list<std::string_view> buttonNames);

  const DialogLook& f_look;
  /// What the owner has asked of the buttons before there were any.
  std::vector<std::function<void()>> f_buttonSettings;
  bool f_autoCloseEnabled = true;
  bool f_buttonDecided = false;
  bool f_boxShadowEnabled = true;
  Define::SE f_seAtOpen = Define::SE::None, f_seAtClose = Define::SE::None;
};

/// On the layer of the header.
class HeaderDialog : public Dialog {
 public:
  using Dialog::Dialog;
  void OnAwake() override;
};

/// In front of other dialogs.
class TopDialog : public Dialog {
 public:
  using Dialog::Dialog;
  void OnAwake() override;
};

/// Errors and the network, in front of everything. The rest of the game hears of it by signals.
class SystemDialog : public Dialog {
 public:
  using Dialog::Dialog;
  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;

 protected:
  bool f_networkError = false;
};

/// A title, a message and the buttons to answer.
template <class Base>
class TextDialog : public Base {
 public:
  void OnMenuSpriteSet() override {
    Base::OnMenuSpriteSet();
    this->Open();
  }

 protected:
  TextDialog(std::string_view text, const DialogLook& look) : Base(look) {
    Dialog::SplitText(text, this->f_title, this->f_message);
  }
};

class OKDialog final : public TextDialog<Dialog> {
 public:
  explicit OKDialog(std::string_view text);
};

class YesNoDialog : public TextDialog<Dialog> {
 public:
  explicit YesNoDialog(std::string_view text);
};

class TopOKDialog final : public TextDialog<TopDialog> {
 public:
  explicit TopOKDialog(std::string_view text);
};

class TopYesNoDialog final : public TextDialog<TopDialog> {
 public:
  explicit TopYesNoDialog(std::string_view text);
};

class SystemOKDialog final : public TextDialog<SystemDialog> {
 public:
  explicit SystemOKDialog(std::string_view text);
};

/// A failure on the way to the server, or its refusal. Its owner closes it.
class NetworkOKDialog final : public TextDialog<SystemDialog> {
 public:
  /// `networkError`: the rest of the game hears that the road itself has failed.
  explicit NetworkOKDialog(std::string_view text, bool networkError = false);
};

class NetworkYesNoDialog final : public TextDialog<SystemDialog> {
 public:
  /// A text without a title gets the one of network errors.
  explicit NetworkYesNoDialog(std::string_view text);
};

}  // namespace Orvane
