/*
 * Runs a screen together with the header, the footer and home's bar that all screens share. The
 * owners in `BarOwners` decide whose bars are seen: a screen enters itself when it first chooses
 * its bars, and the last one still alive has them. Nobody is told when that one goes; each screen
 * asks again through `ShowBars` in every update. The same update polls the wipe, the footer and
 * the header, and passes what it finds to the virtual methods that a screen overrides. Group 0
 * stands for the screen as a whole: its opening and closing move the bars, other groups do not.
 */
#include "ui/SubScreen.h"

#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/MenuSprite.h"
#include "ui/ScreenStack.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

#include <algorithm>

namespace Orvane {

namespace {

/// The last screen has the bars, or waits for its opening.
struct BarOwners {
  // In the order in which they first chose their bars. An entry goes only when its screen is gone,
  // not when it closes.
  std::vector<engine::Ref<SubScreen>> screens;
  /// Whose bars are there now.
  engine::Ref<const SubScreen> shown;
  // As the last owner wanted it. `ShowBars` compares with it, to open the header again after a
  // screen that hid it.
  bool headerHidden = false;
  /// Whether the header's buttons answer. Who has spoken last is the last.
  std::vector<std::pair<engine::Ref<const SubScreen>, bool>> headerAnswers;
};
BarOwners& Owners() { return GameState<BarOwners>(); }

}  // namespace

// The kinds below call this first and then set their own name and type, which this would otherwise
// overwrite.
void SubScreen::OnAwake() {
  Menu::OnAwake();
  SetName("SubScreen");
  f_allButtonDisableInTransition = true;
  ChangeMenuType(MenuType::SubScreen);
  EnableBase();
  DisableWaitUntilAllResourcesLoaded();
}

void SubScreen::OnAwaked() {
  Menu::OnAwaked();
  // The "?" is one of the bars: whoever leaves those of the screen below, or only leads to a page, leaves it, too.
  if (f_playGuideContentID == -1 && f_bars == Bars::Below && GetMenuType() != MenuType::HeaderSubScreen) return;
  // Kept, so that `OnLateDestroy` takes the page back from the same header. After the return above
  // it stays null, and nothing is taken back.
  f_guidedHeader = Work().header;
  if (f_guidedHeader != nullptr) f_guidedHeader->ShowPlayGuideButton(f_playGuideContentID);
}

void SubScreen::OnLateDestroy() {
  Menu::OnLateDestroy();
  LeaveHeader();
  // One that has not taken the place of those below has sent the header aside all the same.
  const bool inFront = ScreenStack::Leave(*this);
  // Asked only after the stack has been left, since the answer of `Leave` decides the second case:
  // other front menus remain, so the header goes aside again for them.
  if (!ExistsFrontMenu(this)) RestoreHeaderMenu();
  else if (inFront) EvacuateHeaderMenu();
  if (f_guidedHeader != nullptr) f_guidedHeader->HidePlayGuideButton(f_playGuideContentID);
}

void SubScreen::Open(bool baseShowEnabled) {
  f_baseShowAtOpen = baseShowEnabled;
  Open();
}

void SubScreen::Open(int32_t groupNo, int32_t delayTime, bool) {
  // Only ever switches on: a disabled screen lays no claim to the bars, but one that already has a
  // claim keeps it. It comes before `Menu::Open`, so that `ShowBars` finds it set.
  f_barsOpen |= f_enabled;
  Menu::Open(groupNo, delayTime, false);
}

void SubScreen::Close(bool baseHideEnabled) {
  f_baseHideAtClose = baseHideEnabled;
  Menu::Close();
}

void SubScreen::StandInFront() { ScreenStack::Enter(*this); }

void SubScreen::OnOpen(int32_t groupNo) {
  if (groupNo == 0) ScreenStack::Arrive(*this);
  Menu::OnOpen(groupNo);
  if (groupNo == 0) {
    ShowBars();
    // `ShowBars` returns early if the bars are already this screen's, and leaves the buttons of an
    // open footer alone. This opens the screen's own in those cases, too.
    OpenFooterButtons();
  }
  // For every group, so that nothing can be pressed on the way in. `OnOpened` wakes the buttons
  // after group 0 alone.
  DisableAllButton(false);
}

void SubScreen::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo == 0 && f_buttonEnabledAtOpened) EnableAllButton();
}

void SubScreen::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != 0) return;
  Footer* footer = Work().footer;
  if (footer != nullptr && !f_footerButtons.empty()) footer->Close();
  if (Header* header = Work().header; header != nullptr && !f_title.empty()) header->CloseSub();
  if (!f_buttonEnabledAtClose) DisableAllButton(false);
  // Until here: what is grey goes as it is.
  f_barsOpen = false;
  if (footer != nullptr) footer->SetOwner(*this, false);
  // Without this, `ShowBars` would take the bars for shown if the same screen opened again, and
  // return.
  if (Owners().shown == this) Owners().shown = nullptr;
}

void SubScreen::OnClosed(int32_t groupNo) {
  const GroupInfo* group = GetGroupInfo(groupNo);
  // A list may close and the screen stays. Any other group ends it, as does a number without a
  // group.
  if (group == nullptr || !group->isList) Exit();
}

void SubScreen::Leave(int32_t exitCode) {
  // The first call wins: after `Leave(1)`, a `Leave(2)` changes neither the exit code nor anything
  // else. This matters for the back key, which can report two buttons in one update.
  if (std::exchange(f_left, true)) return;
  SetExitCode(exitCode);
  DisableAllButton();
  Close();
}

// Buttons

void SubScreen::OpenFooterButtons() const {
  Footer* footer = Work().footer;
  if (footer == nullptr || f_footerButtons.empty()) return;
  // The last screen's bar may still be on its way out.
  if (footer->IsClosing()) footer->Open(Footer::BaseType::Sub, 0, true);
  for (const Footer::Button button : f_footerButtons) footer->Open(button, 0, true);
}

void SubScreen::SetFooterButtons(std::initializer_list<Footer::Button> buttons) {
  f_footerButtons = buttons;
  // Only for a screen that has not chosen yet. After `ShareBars` the choice and the title stay as
  // they are. The list is stored first, because `TakeBars` may open the buttons at once.
  if (f_bars == Bars::Below) TakeBars();
}

void SubScreen::SetBars(Bars bars, std::string_view title) {
  // No caller passes `Below`, so a screen is entered once at most. Choosing again does not move it
  // above a screen that came later.
  if (f_bars == Bars::Below) Owners().screens.emplace_back(this);
  f_bars = bars;
  f_title = title;
  // Makes `ShowBars` apply the new choice instead of returning early. If another screen has the
  // bars, they stay untouched.
  if (Owners().shown == this) Owners().shown = nullptr;
  ShowBars();
}

// Called on opening, on a new choice and in every update. When the screen above is gone, its
// reference is null and is erased here, this one becomes the last, and its bars come back.
void SubScreen::ShowBars() {
  BarOwners& owners = Owners();
  // A child menu is gone once its parent has heard of its end, and has perhaps opened the next one.
  std::erase(owners.screens, nullptr);
  const bool hidden = f_bars == Bars::None;
  // What needs the whole picture may come before the screen opens.
  if ((!f_barsOpen && !hidden) || IsExited() || owners.screens.empty() || owners.screens.back() != this || owners.shown == this)
    return;
  owners.shown = this;
  if (Header* header = Work().header) {
    // True only when the wish flips: after a screen with `None`, one with `Own` opens the header
    // again, while `Own` after `Own` leaves it alone.
    const bool changed = std::exchange(owners.headerHidden, hidden) != hidden;
    if (hidden && header->IsOpened()) header->Close();
    if (!hidden && (changed || f_bars == Bars::Home)) header->Open();
    f_title.empty() ? header->CloseSub() : header->OpenSub(f_title);
  }
  // Whoever stands in front hides it anyway, with the menu that is open above it. Through a blur it would be seen.
  if (HomeFooter* homeFooter = Work().homeFooter;
      homeFooter != nullptr && (ScreenStack::PlaceOf(this) == 0 || GetMenuType() == MenuType::HeaderSubScreen))
    f_bars == Bars::Home ? homeFooter->Open() : homeFooter->Close();
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetOwner(*this, true);
  if (f_bars != Bars::Own) return footer->Close();
  // Another screen has had the place. Else some of the buttons may be closed for a reason.
  if (!footer->IsClosed() && !footer->IsClosing()) return;
  // Takes away the grey that the last screen may have left, before this one's buttons open.
  footer->InvalidateButton(false, Footer::Button::Num);
  OpenFooterButtons();
}

bool SubScreen::AreBarsHidden() {
  auto& screens = Owners().screens;
  // The last entry is dereferenced below, so those of screens that are gone must go first.
  std::erase(screens, nullptr);
  return !screens.empty() && screens.back()->f_bars == Bars::None;
}

void SubScreen::SetHeaderAnswers(bool answers) {
  Header* header = Work().header;
  if (header == nullptr) return;
  auto& spoken = Owners().headerAnswers;
  // Each screen has one entry at most, and speaking again moves it to the end. From A true, B
  // false, a new true from A makes B false, A true.
  std::erase_if(spoken, [this](const auto& each) { return each.first == nullptr || each.first == this; });
  spoken.emplace_back(this, answers);
  answers ? header->EnableButton(HeaderButton::Num) : header->DisableButton(HeaderButton::Num);
}

void SubScreen::LeaveHeader() {
  auto& spoken = Owners().headerAnswers;
  // To be read before the erase, which removes the very entry it asks about.
  const bool last = !spoken.empty() && spoken.back().first == this;
  std::erase_if(spoken, [this](const auto& each) { return each.first == nullptr || each.first == this; });
  Header* header = Work().header;
  // With A true, B false, the end of B wakes the buttons for A. If B was not the last to speak,
  // the header is left as the later one wants it. A screen that is not fully open gets nothing
  // here.
  if (last && header != nullptr && !spoken.empty() && spoken.back().second && spoken.back().first->IsOpened())
    header->EnableButton(HeaderButton::Num);
}

void SubScreen::EnableAllButton() {
  SetHeaderAnswers(true);
  if (Footer* footer = Work().footer) {
    footer->InvalidateButton(false, Footer::Button::Num);
    footer->EnableButton(Footer::Button::Num);
  }
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->EnableButton();
  EnableButton();
}

// `invalidated` greys the footer's buttons only; the header, home's bar and the screen's own
// buttons are just switched off.
void SubScreen::DisableAllButton(bool invalidated) {
  SetHeaderAnswers(false);
  if (Footer* footer = Work().footer) {
    footer->InvalidateButton(invalidated, Footer::Button::Num);
    footer->DisableButton(Footer::Button::Num);
  }
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->DisableButton();
  DisableButton();
}

void SubScreen::InvalidateButtonOfFooter(bool invalid, Footer::Button button, int32_t buttonIndex) {
  if (Footer* footer = Work().footer) footer->SetRest(*this, invalid, true, button, buttonIndex);
}

void SubScreen::AllowButtonOfFooter(bool allowed, Footer::Button button, int32_t buttonIndex) {
  if (Footer* footer = Work().footer) footer->SetRest(*this, !allowed, false, button, buttonIndex);
}

void SubScreen::SaveEnableStatus() {
  // A second save before the restore is ignored. Otherwise save, disable, save, restore would
  // bring back the disabled state instead of the first one.
  if (std::exchange(f_saved, true)) return;
  f_tempEnabled = f_enabled;
  f_tempFooterEnabled = f_footerEnabled;
}

// Without a save before it, this takes the values saved last, or true for both if there were none.
void SubScreen::RestoreEnableStatus() {
  f_enabled = f_tempEnabled;
  if (f_enabled) Enable(true);
  f_saved = false;
  f_footerEnabled = f_tempFooterEnabled;
}

void SubScreen::OnBackKey() {
  Footer* footer = Work().footer;
  if (!CanMenuTouch() || footer == nullptr || !footer->IsOpened()) return;
  if (PlayerTeamCard* card = Screens().playerTeamCard; card != nullptr && card->CloseBack()) return;
  // The key counts as a press on the bar: `UpdateFooter` finds these buttons decided and reports
  // them, so a screen needs no code of its own for the key.
  footer->ChangeButtonStatusToDecided(Footer::Button::Close);
  footer->ChangeButtonStatusToDecided(Footer::Button::Back);
}

// The wipe

void SubScreen::WipeIn(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition, Wipe::Type wipeType) {
  // Marks this screen as the one to be told of the end. It is set even without a wipe;
  // `UpdateWipe` then waits until there is one.
  f_wipeStarted = true;
  if (Wipe* wipe = Work().homeWipe) wipe->WipeIn(time, color, focusPosition, wipeType);
}

void SubScreen::WipeOut(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition, bool showLoadingIcon,
                        Wipe::Type wipeType) {
  f_wipeStarted = true;
  if (Header* header = Work().header) header->CloseSub();
  // The last two arguments change places here: `Wipe` takes the type before the loading icon.
  if (Wipe* wipe = Work().homeWipe) wipe->WipeOut(time, color, focusPosition, wipeType, showLoadingIcon);
}

// True for whichever wipe is playing, not only for one that this screen began.
bool SubScreen::IsWipePlaying() const {
  const Wipe* wipe = Work().homeWipe;
  return wipe != nullptr && wipe->IsPlaying();
}

// What it watches

void SubScreen::OnUpdate() {
  Menu::OnUpdate();
  ShowBars();
  UpdateWipe();
  UpdateFooter();
  UpdateHeader();
  const auto& tips = Work().tips;
  // `assigned` tells tips that have been there and are gone from tips that were never set; both
  // compare equal to null.
  if (tips.assigned() && (tips == nullptr || tips->IsExited())) OnTipsExited();
}

void SubScreen::UpdateWipe() {
  const Wipe* wipe = Work().homeWipe;
  if (!f_wipeStarted || wipe == nullptr || wipe->IsPlaying()) return;
  // Cleared before the calls below, and the mode is read before them, too: `OnWipeOutFinished` may
  // begin the next wipe, whose end must be reported in its turn and not in this pass.
  f_wipeStarted = false;
  const Wipe::PlayMode mode = wipe->GetPlayMode();
  if (mode == Wipe::PlayMode::Blank) OnWipeOutFinished();
  if (mode == Wipe::PlayMode::None) OnWipeInFinished();
}

void SubScreen::UpdateFooter() {
  Footer* footer = Work().footer;
  if (footer == nullptr || !f_footerEnabled || Screens().realMoneyShop != nullptr) return;
  if (!footer->IsAnyButtonDecided() && !footer->IsAnyButtonDecidedEnd()) return;
  // One button can give both reports in the same update, the press before its end.
  const auto report = [this, footer](Footer::Button button, int32_t buttonIndex, int32_t reported) {
    if (footer->IsButtonDecided(button, buttonIndex)) OnButtonDecidedOfFooter(button, reported);
    if (footer->IsButtonDecidedEnd(button, buttonIndex)) OnButtonDecidedEndOfFooter(button, reported);
  };
  for (int32_t i = 0; i < +Footer::Button::Num; ++i) {
    const auto button = Footer::Button(i);
    if (button == Footer::Button::Retry) continue;
    if (button != Footer::Button::Custom) {
      // Asked for with index -1 but reported with 0. Custom buttons are asked for one by one and
      // reported with their own index.
      report(button, -1, 0);
      continue;
    }
    for (int32_t index = 0; index < Footer::NUM_INNER_BUTTONS; ++index) report(button, index, index);
  }
}

void SubScreen::UpdateHeader() {
  const Header* header = Work().header;
  // Of the screens on the stack, those behind another hear nothing of the header.
  if (header == nullptr || !header->IsOpened() || ScreenStack::IsBehind(this)) return;
  if (!header->IsAnyButtonDecided() && !header->IsAnyButtonDecidedEnd()) return;
  for (int32_t i = 0; i < +HeaderButton::Num; ++i) {
    const auto button = HeaderButton(i);
    if (header->IsButtonDecided(button)) OnButtonDecidedOfHeader(button);
    if (header->IsButtonDecidedEnd(button)) OnButtonDecidedEndOfHeader(button);
  }
}

// Kinds

void HeaderSubScreen::OnAwake() {
  SubScreen::OnAwake();
  SetName("HeaderSubScreen");
  ChangeMenuType(MenuType::HeaderSubScreen);
  // Said here, before any opening, so that screens of this kind need not do it themselves.
  StandInFront();
}

// Unlike the base, this leaves home's bar alone and takes no grey away.
void HeaderSubScreen::EnableAllButton() {
  SetHeaderAnswers(true);
  if (Footer* footer = Work().footer) footer->EnableButton(Footer::Button::Num);
  EnableButton();
}

// `invalidated` has no effect in this kind: the footer's buttons are switched off without turning
// grey.
void HeaderSubScreen::DisableAllButton(bool invalidated) {
  SetHeaderAnswers(false);
  if (Footer* footer = Work().footer) footer->DisableButton(Footer::Button::Num);
  DisableButton();
}

// This kind switches only its own buttons, so the calls in the base's `OnOpen` and `OnClose` do
// not reach those of the bars.
void FrontSubScreen::OnAwake() {
  SubScreen::OnAwake();
  SetName("FrontSubScreen");
  ChangeMenuType(MenuType::FrontSubScreen);
}

// Keeps the base's switching of buttons, so its opening and closing do act on the bars' buttons.
void BackSubScreen::OnAwake() {
  SubScreen::OnAwake();
  SetName("BackSubScreen");
  ChangeMenuType(MenuType::Default);
}

void DemoScreen::OnAwake() {
  SubScreen::OnAwake();
  SetName("DemoScreen");
  ChangeMenuType(MenuType::DemoScreen);
}

}  // namespace Orvane
