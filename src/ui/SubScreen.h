#pragma once

#include "ui/Footer.h"
#include "ui/HeaderTypes.h"
#include "ui/Menu.h"
#include "ui/Wipe.h"

namespace Orvane {

class Header;

/// A full screen under the application's bars. It hears of the bars' buttons, switches them along with its own, and ends
/// as soon as one of its groups has closed.
class SubScreen : public Menu {
 public:
  using Menu::Open;
  void Open() override { Open(-1, 0, false); }
  /// Never forced: a screen that closes opens again when it has closed.
  void Open(int32_t groupNo, int32_t delayTime = 0, bool forced = false) override;
  void Open(bool baseShowEnabled);
  using Menu::Close;
  void Close(bool baseHideEnabled);

  /// To be said before it opens: it lies over whatever is shown, which gives way until it has ended (see `ScreenStack`).
  void StandInFront();

  /// With those of the bars.
  virtual void EnableAllButton();
  virtual void DisableAllButton(bool invalidated = false);
  void EnableFooterDecide() { f_footerEnabled = true; }
  void DisableFooterDecide() { f_footerEnabled = false; }
  /// Grey; pressed, it still answers, and may tell why. It stays so until told otherwise, whoever wakes the bar meanwhile.
  void InvalidateButtonOfFooter(bool invalid, Footer::Button button, int32_t buttonIndex = -1);
  /// The same for one that has nothing to tell: while it is not allowed, it is grey and dead.
  void AllowButtonOfFooter(bool allowed, Footer::Button button, int32_t buttonIndex = -1);
  void SaveEnableStatus();
  void RestoreEnableStatus();

  // The bars: the header with a title, and below either home's bar or the screen's own buttons, which share that place. The last
  // screen to come that cares about them has them, from its opening until it has ended and nothing has followed it; then the
  // one below has its own again. Said while it is open, each of these changes them at once.
  /// The screen's own buttons, which open and close along with its group 0.
  void SetFooterButtons(std::initializer_list<Footer::Button> buttons);
  void OpenFooterButtons() const;
  /// It does not leave them to those below.
  bool HasOwnBars() const { return f_bars != Bars::Below; }
  /// Home's bar gives way to the screen's own buttons.
  void TakeBars(std::string_view title = {}) { SetBars(Bars::Own, title); }
  /// Home's bar is the way out.
  void ShareBars(std::string_view title = {}) { SetBars(Bars::Home, title); }
  /// There is something to see that needs the whole picture.
  void HideBars() { SetBars(Bars::None, {}); }
  /// By the screen that has them now.
  static bool AreBarsHidden();

  /// The page about this screen, for the header's "?". To be said in `OnAwake`.
  void SetPlayGuide(Define::URLType page) { f_playGuideContentID = +page; }
  /// Lets go of everything and closes, once: later answers and presses change nothing.
  void Leave(int32_t exitCode);

  // The wipe between screens. Its end is reported to whoever began it.
  void WipeIn(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition,
              Wipe::Type wipeType = Wipe::Type::Normal);
  void WipeIn(Wipe::Type wipeType = Wipe::Type::Normal) { WipeIn(Wipe::PlayTime::LittleFast, Color::black(), {}, wipeType); }
  void WipeOut(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition, bool showLoadingIcon = true,
               Wipe::Type wipeType = Wipe::Type::Normal);
  void WipeOut(Wipe::Type wipeType = Wipe::Type::Normal) {
    WipeOut(Wipe::PlayTime::LittleFast, Color::black(), {}, true, wipeType);
  }
  virtual bool IsWipePlaying() const;
  virtual void OnWipeInFinished() {}
  virtual void OnWipeOutFinished() {}

  virtual void OnButtonDecidedOfHeader(HeaderButton button) {}
  virtual void OnButtonDecidedEndOfHeader(HeaderButton button) {}
  virtual void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {}
  virtual void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {}
  /// In every tick until the tips are put away.
  virtual void OnTipsExited() {}

  using Menu::IsOpened;
  /// A list of its own that has closed leaves it open.
  bool IsOpened() const override { return f_opened || (IsOpened(0) && !IsOpening()); }
  bool CanMenuTouch() const override { return Menu::CanMenuTouch() && IsOpened(); }
  void OnAwake() override;
  void OnAwaked() override;
  void OnLateDestroy() override;
  void OnUpdate() override;
  void OnBackKey() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 protected:
  /// The header's buttons, until another screen says so. When that has ended, they are again as this one has left them.
  void SetHeaderAnswers(bool answers);

  /// It hears of the bar's buttons.
  bool f_footerEnabled = true;

 private:
  enum class Bars : uint8_t { Below, Own, Home, None };

  void UpdateWipe();
  void UpdateFooter();
  void UpdateHeader();
  void SetBars(Bars bars, std::string_view title);
  void ShowBars();
  void LeaveHeader();

  std::vector<Footer::Button> f_footerButtons;
  /// `Below`: those of the screen below stay.
  Bars f_bars = Bars::Below;
  std::string f_title;
  /// It has opened, and not closed yet.
  bool f_barsOpen = false;
  int32_t f_playGuideContentID = -1;
  /// That offers it.
  engine::Ref<Header> f_guidedHeader;
  bool f_left = false;
  bool f_wipeStarted = false;
  bool f_tempFooterEnabled = true, f_tempEnabled = true;
  bool f_saved = false;
};

/// On the layer of the header, in front of other screens.
class HeaderSubScreen : public SubScreen {
 public:
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;
  void OnAwake() override;
};

/// In front of the bars, which it leaves alone.
class FrontSubScreen : public SubScreen {
 public:
  void EnableAllButton() override { EnableButton(); }
  void DisableAllButton(bool invalidated = false) override { DisableButton(); }
  bool IsBusy() const override { return !IsOpened(); }
  void OnAwake() override;
};

/// Behind everything, without a base.
class BackSubScreen : public SubScreen {
 public:
  void OnAwake() override;
};

class DemoScreen : public SubScreen {
 public:
  void EnableAllButton() override { EnableButton(); }
  void DisableAllButton(bool invalidated = false) override { DisableButton(); }
  void OnAwake() override;
};

}  // namespace Orvane
