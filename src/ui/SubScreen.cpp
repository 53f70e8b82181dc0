#include "ui/SubScreen.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "ui/MenuSprite.h"
#include "ui/ScreenStack.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

namespace Orvane {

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
  f_guidedHeader = Work().header;
  if (f_guidedHeader != nullptr) f_guidedHeader->ShowPlayGuideButton(f_playGuideContentID);
}

void SubScreen::OnLateDestroy() {
  Menu::OnLateDestroy();
  if (ScreenStack::Leave(*this)) ExistsFrontMenu(this) ? EvacuateHeaderMenu() : RestoreHeaderMenu();
  if (f_guidedHeader != nullptr) f_guidedHeader->HidePlayGuideButton(f_playGuideContentID);
}

void SubScreen::Open(bool baseShowEnabled) {
  f_baseShowAtOpen = baseShowEnabled;
  Open();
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
    f_hasBars = f_takesBars;
    if (f_hasBars) ClearBars();
    OpenFooterButtons();
  }
  DisableAllButton(false);
}

void SubScreen::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo == 0 && f_buttonEnabledAtOpened) EnableAllButton();
}

void SubScreen::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != 0) return;
  if (Footer* footer = Work().footer; footer != nullptr && !f_footerButtons.empty()) footer->Close();
  if (std::exchange(f_hasBars, false)) {
    if (Header* header = Work().header; header != nullptr && !f_title.empty()) header->CloseSub();
    if (HomeFooter* homeFooter = Work().homeFooter; homeFooter != nullptr && f_homeBarReturns) homeFooter->Open();
  }
  if (!f_buttonEnabledAtClose) DisableAllButton(false);
}

void SubScreen::OnClosed(int32_t groupNo) {
  const GroupInfo* group = GetGroupInfo(groupNo);
  if (group == nullptr || !group->isList) Exit();
}

void SubScreen::Leave(int32_t exitCode) {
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

void SubScreen::TakeBars(std::string_view title) {
  f_takesBars = true;
  f_title = title;
  if (f_hasBars) ClearBars();
}

void SubScreen::ClearBars() const {
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->Close();
  if (Header* header = Work().header; header != nullptr && !f_title.empty()) header->OpenSub(f_title);
}

void SubScreen::EnableAllButton() {
  if (Header* header = Work().header) header->EnableButton(HeaderButton::Num);
  if (Footer* footer = Work().footer) {
    footer->InvalidateButton(false, Footer::Button::Num);
    footer->EnableButton(Footer::Button::Num);
  }
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->EnableButton();
  EnableButton();
}

void SubScreen::DisableAllButton(bool invalidated) {
  if (Header* header = Work().header) header->DisableButton(HeaderButton::Num);
  if (Footer* footer = Work().footer) {
    footer->InvalidateButton(invalidated, Footer::Button::Num);
    footer->DisableButton(Footer::Button::Num);
  }
  if (HomeFooter* homeFooter = Work().homeFooter) homeFooter->DisableButton();
  DisableButton();
}

void SubScreen::InvalidateButtonOfFooter(bool invalid, Footer::Button button, int32_t buttonIndex) {
  if (Footer* footer = Work().footer) footer->InvalidateButton(invalid, button, buttonIndex);
}

void SubScreen::SaveEnableStatus() {
  if (std::exchange(f_saved, true)) return;
  f_tempEnabled = f_enabled;
  f_tempFooterEnabled = f_footerEnabled;
}

void SubScreen::RestoreEnableStatus() {
  f_enabled = f_tempEnabled;
  if (f_enabled) Enable(true);
  f_saved = false;
  f_footerEnabled = f_tempFooterEnabled;
}

void SubScreen::OnBackKey() {
  Footer* footer = Work().footer;
  if (!CanMenuTouch() || footer == nullptr || !footer->IsOpened()) return;
  footer->ChangeButtonStatusToDecided(Footer::Button::Close);
  footer->ChangeButtonStatusToDecided(Footer::Button::Back);
}

// The wipe

void SubScreen::WipeIn(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition, Wipe::Type wipeType) {
  f_wipeStarted = true;
  if (Wipe* wipe = Work().homeWipe) wipe->WipeIn(time, color, focusPosition, wipeType);
}

void SubScreen::WipeOut(Wipe::PlayTime time, const Color& color, const engine::Vector2& focusPosition, bool showLoadingIcon,
                        Wipe::Type wipeType) {
  f_wipeStarted = true;
  if (Header* header = Work().header) header->CloseSub();
  if (Wipe* wipe = Work().homeWipe) wipe->WipeOut(time, color, focusPosition, wipeType, showLoadingIcon);
}

bool SubScreen::IsWipePlaying() const {
  const Wipe* wipe = Work().homeWipe;
  return wipe != nullptr && wipe->IsPlaying();
}

// What it watches

void SubScreen::OnUpdate() {
  Menu::OnUpdate();
  UpdateWipe();
  UpdateFooter();
  UpdateHeader();
  const auto& tips = Work().tips;
  if (tips.assigned() && (tips == nullptr || tips->IsExited())) OnTipsExited();
}

void SubScreen::UpdateWipe() {
  const Wipe* wipe = Work().homeWipe;
  if (!f_wipeStarted || wipe == nullptr || wipe->IsPlaying()) return;
  f_wipeStarted = false;
  const Wipe::PlayMode mode = wipe->GetPlayMode();
  if (mode == Wipe::PlayMode::Blank) OnWipeOutFinished();
  if (mode == Wipe::PlayMode::None) OnWipeInFinished();
}

void SubScreen::UpdateFooter() {
  Footer* footer = Work().footer;
  if (footer == nullptr || !f_footerEnabled || Screens().realMoneyShop != nullptr) return;
  if (!footer->IsAnyButtonDecided() && !footer->IsAnyButtonDecidedEnd()) return;
  const auto report = [this, footer](Footer::Button button, int32_t buttonIndex, int32_t reported) {
    if (footer->IsButtonDecided(button, buttonIndex)) OnButtonDecidedOfFooter(button, reported);
    if (footer->IsButtonDecidedEnd(button, buttonIndex)) OnButtonDecidedEndOfFooter(button, reported);
  };
  for (int32_t i = 0; i < +Footer::Button::Num; ++i) {
    const auto button = Footer::Button(i);
    if (button == Footer::Button::Retry) continue;
    if (button != Footer::Button::Custom) {
      report(button, -1, 0);
      continue;
    }
    for (int32_t index = 0; index < Footer::NUM_INNER_BUTTONS; ++index) report(button, index, index);
  }
}

void SubScreen::UpdateHeader() {
  const Header* header = Work().header;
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
  f_homeBarReturns = true;
  StandInFront();
}

void HeaderSubScreen::EnableAllButton() {
  if (Header* header = Work().header) header->EnableButton(HeaderButton::Num);
  if (Footer* footer = Work().footer) footer->EnableButton(Footer::Button::Num);
  EnableButton();
}

void HeaderSubScreen::DisableAllButton(bool invalidated) {
  if (Header* header = Work().header) header->DisableButton(HeaderButton::Num);
  if (Footer* footer = Work().footer) footer->DisableButton(Footer::Button::Num);
  DisableButton();
}

void FrontSubScreen::OnAwake() {
  SubScreen::OnAwake();
  SetName("FrontSubScreen");
  ChangeMenuType(MenuType::FrontSubScreen);
}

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
