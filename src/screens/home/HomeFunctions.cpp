/*
 * Opens the screens and dialogs that lie over home and gives the home menu back when they exit.
 * CallFunction stores what is wanted in f_function and closes the menu; once the closing is
 * reported, CreateSubMenu takes the function, opens its door from HomeScreens and keeps the result
 * as sub screen, sub dialog or other menu. OnChildMenuExited is the way back: it runs the caller's
 * callback, clears the pointer, then goes on to a waiting function, the other menu or RestoreMenu.
 * The shops at the end run beside this, with pointers of their own.
 */
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Shops.h"
#include "player/records/MissionChecker.h"
#include "screens/diorama/DioramaTeamEditMenu.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/HomeScreens.h"
#include "screens/home/OtherMenu.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/shop/Shop.h"
#include "screens/team/TeamEdit.h"
#include "ui/Dialog.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/SubScreen.h"

#include <algorithm>

namespace Orvane {

using HomeScreens::FunctionDoor;

namespace {

/// Each of the two menus of missions leads to the other.
constexpr int32_t EXIT_CODE_MISSION = 1, EXIT_CODE_EVENT_CARD_MISSION = 2;

}  // namespace

// The real money shop and the quit dialog have no row among the function doors, so they are
// answered for here. For other functions Find may give null, which IsOpen has to take.
bool Home::HasScreen(Function function) {
  if (function == Function::RealMoneyShop) return HomeScreens::COMMON.realMoneyShop != nullptr;
  return function == Function::Quit || HomeScreens::IsOpen(HomeScreens::Find(function));
}

// HomeGround asks this before it logs in, so the login waits until the footer is open, both wipes
// have ended and no sub screen or sub dialog is in front.
bool Home::CanMenuCall() const {
  const HomeFooter* footer = Work().homeFooter;
  return footer != nullptr && footer->IsOpened() && !Work().wipe->IsPlaying() && !Work().homeWipe->IsPlaying() &&
         Screens().friendBattleGuest == nullptr && f_subMenu == nullptr && f_subDialog == nullptr;
}

// The way in

void Home::CallFunction(Function function, int32_t parameter, bool immediately, FunctionExitCallback functionExitCallback,
                        std::string_view parameterString) {
  // A finger may be as quick as the back key: home asks whether to leave, and gives all back afterwards.
  if (f_yesNoDialog != nullptr) return;
  if (!HasScreen(function)) return RestoreMenu();
  if (function == Function::RealMoneyShop) return Work().header->CallRealMoneyShop(true, std::move(functionExitCallback));
  f_function = function;
  f_functionParameter = parameter;
  f_parameterString = parameterString;
  f_functionExitCallback = std::move(functionExitCallback);
  if (function == Function::Information || function == Function::OtherMenu) return CreateSubMenu();
  // Closed already, they would not report it.
  if (IsClosed(GROUP_HOME_MENU)) immediately = true;
  // Unless immediately is set, nothing opens here: the function stays in f_function until OnClosed
  // or OnClosedOfChildMenu calls CreateSubMenu.
  CloseMenu();
  DisableMainMenu();
  if (immediately) CreateSubMenu();
}

// Replaces the sub screen in front by another function. Function and callback wait in the
// f_afterClose fields until OnExitSubMenu takes them over, since the closing screen must still run
// its own f_functionExitCallback. The parameter has no waiting copy and is written at once.
void Home::CloseAndCallFunction(Function function, int32_t parameter, FunctionExitCallback functionExitCallback) {
  if (f_subMenu == nullptr) return CallFunction(function, parameter, true, std::move(functionExitCallback));
  f_fromOtherMenu = false;
  f_afterCloseFunction = function;
  f_functionParameter = parameter;
  f_afterCloseExitCallback = std::move(functionExitCallback);
  f_subMenu->Close(true);
}

void Home::CallGrowth(Function function, int32_t characterID) {
  if (auto* pages = dynamic_cast<DioramaTeamEditMenu*>(f_subMenu.get()))
    return pages->ChangePage(DioramaTeamEditMenu::MenuOf(function), characterID);
  FunctionExitCallback show([this] {
    // This runs before OnChildMenuExited clears f_subMenu, so the exiting pages can still be asked
    // which character they are on.
    const auto* pages = dynamic_cast<DioramaTeamEditMenu*>(f_subMenu.get());
    if (pages != nullptr && Screens().characterProfile != nullptr) Screens().characterProfile->TurnTo(pages->GetCharacterID());
    if (Screens().teamEdit != nullptr) Screens().teamEdit->ShowGrowth();
  });
  f_subMenu == nullptr ? CallFunction(function, characterID, false, std::move(show))
                       : CloseAndCallFunction(function, characterID, std::move(show));
}

void Home::CreateSubMenu() {
  // More than one closing may call this for the same function. The first call that gets through
  // empties f_function, and later ones stop here.
  if (f_function == Function::None || f_subDialog != nullptr || f_subMenu != nullptr) return;
  f_bootingFunction = std::exchange(f_function, Function::None);
  if (f_bootingFunction == Function::Quit) {
    OpenQuitDialog();
  } else if (const FunctionDoor* door = HomeScreens::Find(f_bootingFunction); HomeScreens::IsOpen(door)) {
    if (door->childMenuNo == CHILD_MENU_OTHERMENU && f_otherMenu != nullptr) return;
    Menu* menu = door->open(*this);
    // A door answers null when it has nothing to show, such as the login bonus on a day without
    // one. The menu may have been closed for it and has to be restored.
    if (menu == nullptr) {
      ForgetFunctions();
      return RestoreMenu();
    }
    // It happens in home's own scene.
    if (door->childMenuNo == -1) return;
    CreateChildMenu(menu, door->childMenuNo);
    // Where the pointer goes decides the way back: OnChildMenuExited looks for sub screens in
    // f_subMenu and for dialogs in f_subDialog.
    if (door->childMenuNo == CHILD_MENU_OTHERMENU) f_otherMenu = menu;
    else if (auto* screen = dynamic_cast<SubScreen*>(menu)) (f_subMenu = screen)->StandInFront();
    else f_subDialog = dynamic_cast<Dialog*>(menu);
  }
  // Information and the other menu get here without CallFunction having disabled the scene behind
  // them.
  DisableMainMenu();
}

/// What was to follow a screen belongs to that visit.
void Home::ForgetFunctions() {
  f_function = f_afterCloseFunction = f_bootingFunction = Function::None;
  f_afterCloseExitCallback = {};
  f_fromOtherMenu = false;
}

void Home::OpenQuitDialog() {
  if (f_yesNoDialog != nullptr) return;
  f_yesNoDialog =
      CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText("HOME_CONFIRM_TITLE_HEADER", true))), CHILD_MENU_TITLE_CONFIRM);
  f_yesNoDialog->SetOpenSound(Define::SE::Information);
  f_yesNoDialog->DisableAutoClose();
}

void Home::OnButtonDecidedEndOfChildMenu(std::string_view, int32_t, int32_t, int32_t childMenuNo) {
  if (childMenuNo != CHILD_MENU_TITLE_CONFIRM || f_yesNoDialog == nullptr) return;
  if (f_yesNoDialog->GetSelectedButton() != Dialog::Button::Yes) return f_yesNoDialog->Close(true);
  Work().network->DisableConnect();
  End(EXIT_CODE_TITLE);
}

void Home::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  if (groupNo == GROUP_HOME_MENU) CreateSubMenu();
}

void Home::OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_HOMEFOOTER && groupNo != HomeFooter::GROUP_MAIN) CreateSubMenu();
}

// The way back

void Home::OnChildMenuExited(int32_t childMenuNo) {
  // The callback below is taken out of its field before it runs, so one that calls another
  // function can store a new callback without losing it.
  Menu::OnChildMenuExited(childMenuNo);
  // A shop in front of a function leaves the function's caller waiting.
  std::exchange(childMenuNo == CHILD_MENU_INTERRUPT_SHOP ? f_interruptShopExitCallback : f_functionExitCallback, {})();
  // Scenes are told by their child number, so the numbers in SCENES must differ from the
  // CHILD_MENU values handled below.
  if (const HomeScreens::SceneDoor* door = HomeScreens::FindByChild(childMenuNo)) {
    if (f_mainMenu == nullptr) return;
    const int32_t exitCode = f_mainMenu->GetExitCode();
    f_mainMenu = nullptr;
    return OnSceneExited(door->scene, exitCode);
  }
  switch (childMenuNo) {
    case CHILD_MENU_SUB:
    case CHILD_MENU_MISSION: {
      if (f_subMenu == nullptr) return;
      // f_subMenu has to be empty before anything follows, because CreateSubMenu refuses to open
      // while it is set.
      const int32_t exitCode = std::exchange(f_subMenu, nullptr)->GetExitCode();
      // Codes 1 and 2 are read this way only for the mission menus. Code 2 from the missions opens
      // EventCardMission at once, without restoring home; code 1 leads back. A function in
      // f_afterCloseFunction goes on waiting meanwhile.
      if (childMenuNo == CHILD_MENU_MISSION && (exitCode == EXIT_CODE_MISSION || exitCode == EXIT_CODE_EVENT_CARD_MISSION)) {
        f_function = exitCode == EXIT_CODE_MISSION ? Function::Mission : Function::EventCardMission;
        return CreateSubMenu();
      }
      f_bootingFunction = Function::None;
      return OnExitSubMenu();
    }
    case CHILD_MENU_DIALOG:
    case CHILD_MENU_INFORMATION:
      f_subDialog = nullptr;
      f_bootingFunction = Function::None;
      return OnExitSubMenu();
    case CHILD_MENU_OTHERMENU: return OnExitOtherMenu(std::exchange(f_otherMenu, nullptr)->GetExitCode());
    case CHILD_MENU_TITLE_CONFIRM:
      f_yesNoDialog = nullptr;
      // In the exit phase home itself is ending, so its menu must not come back.
      if (GetPhase() == PHASE_EXIT) return;
      return f_fromOtherMenu ? CallFunction(Function::OtherMenu) : RestoreMenu();
    case CHILD_MENU_INTERRUPT_SHOP:
    case CHILD_MENU_HOME_SHOP: return OnExitShop();
    default: return;
  }
}

void Home::OnExitSubMenu() {
  if (f_afterCloseFunction != Function::None) {
    f_function = std::exchange(f_afterCloseFunction, Function::None);
    f_functionExitCallback = std::exchange(f_afterCloseExitCallback, {});
    CreateSubMenu();
  } else if (f_fromOtherMenu) {
    // The other menu lies over the home menu, which therefore has to be open first.
    OpenMenu();
    Work().homeFooter->DisableButtonAtOpened();
    CallFunction(Function::OtherMenu);
  } else {
    RestoreMenu();
  }
}

void Home::OnExitOtherMenu(int32_t exitCode) {
  f_function = OtherMenu::FunctionOf(exitCode);
  if (f_function == Function::None || !HasScreen(f_function)) {
    f_function = Function::None;
    f_fromOtherMenu = false;
    return RestoreMenu();
  }
  CreateSubMenu();
  // Null here means a dialog, a function in home's own scene, or a door that opened nothing. The
  // home menu is left alone then; it is closed only behind a sub screen.
  if (f_subMenu == nullptr) return;
  Work().header->DisableButton(Header::Button::Num);
  Work().homeFooter->DisableButton();
  CloseMenu();
}

/// The scene is the player's again.
void Home::RestoreMenu() {
  Work().header->EnableButton(Header::Button::Num);
  HomeFooter& homeFooter = *Work().homeFooter;
  homeFooter.EnableButtonAtOpened();
  homeFooter.InvalidateButton(false);
  homeFooter.EnableButton();
  // Over another scene the home menu stays shut, but the buttons and touch come back all the same.
  if (IsOwnScene()) OpenMenu();
  EnableMainMenu();
  EnableMenuTouch();
}

void Home::EnableMainMenu() {
  EnableControl();
  if (f_mainMenu != nullptr) f_mainMenu->RestoreEnableStatus();
}

// Pairs with EnableMainMenu, which restores the status saved here. The saving has to come before
// Disable changes it.
void Home::DisableMainMenu() {
  if (f_mainMenu == nullptr) return;
  f_mainMenu->SaveEnableStatus();
  f_mainMenu->Disable(true);
  f_mainMenu->DisableFooterDecide();
}

void Home::EnableAllButton() {
  Work().homeFooter->EnableButton();
  Work().header->EnableButton(Header::Button::Num);
  EnableButton(GROUP_HOME_MENU);
  Unlock(this);
}

void Home::DisableAllButton() {
  Work().homeFooter->DisableButton();
  Work().header->DisableButton(Header::Button::Num);
  DisableButton(GROUP_HOME_MENU);
  Lock(this);
}

// Shops over other screens

bool Home::IsEventID(int32_t ID) {
  const Define::EventType type = WorkArea::GetEventType(ID);
  return type == Define::EventType::Ranking || type == Define::EventType::PickUp;
}

int32_t Home::ConvertEventIDToShopID(int32_t eventID) {
  const RecordList<ShopInfo>& shops = Data::GetShopInfoList(false, 0);
  const auto shop = std::ranges::find(shops, eventID, &ShopInfo::eventID);
  return shop != shops.end() ? (*shop)->ID : Define::SHOP_ID_VELQUINMART;
}

// Opens a shop over the current screen, one at a time. shopID may also be the ID of an event: if
// shop 7 has eventID 500, a Ranking event 500 opens shop 7.
void Home::CallInterruptShop(int32_t shopID, int32_t pageNo, FunctionExitCallback functionExitCallback, bool fromShopCalled) {
  if (Screens().interruptShop != nullptr) return;
  if (HomeScreens::COMMON.shop == nullptr) return EnableMenuTouch();
  DisableMenuTouch();
  f_interruptShopExitCallback = std::move(functionExitCallback);
  Work().main->Signal(Define::SIGNAL_SHOP_START);
  Screens().interruptShop = CreateChildMenu(
      HomeScreens::COMMON.shop(*this, IsEventID(shopID) ? ConvertEventIDToShopID(shopID) : shopID, pageNo, fromShopCalled),
      CHILD_MENU_INTERRUPT_SHOP);
}

void Home::OnSignal(int32_t signalCode) {
  if (signalCode == Define::SIGNAL_SHORTAGE_POINT) CallInterruptShop(Define::SHOP_ID_VELQUINMART, Shop::VELQUINMART_PAGE_RECOVERY);
}

void Home::CallHomeShop(int32_t shopID, int32_t pageNo) {
  if (Screens().homeShop != nullptr) return;
  if (HomeScreens::COMMON.shop == nullptr) return RestoreMenu();
  Work().main->Signal(Define::SIGNAL_SHOP_START);
  Screens().homeShop = CreateChildMenu(HomeScreens::COMMON.shop(*this, shopID, pageNo, false), CHILD_MENU_HOME_SHOP);
}

void Home::OnExitShop() {
  Screens().interruptShop = nullptr;
  // Only CallHomeShop fills homeShop, so a pointer found here tells which kind of shop has exited.
  // Clearing it lets the next one open.
  const bool fromBar = std::exchange(Screens().homeShop, nullptr) != nullptr;
  Work().footer->EnableAllButton();
  EnableAllButton();
  if (fromBar) {
    // What was bought may have fulfilled something.
    Work().missionChecker->CheckMission();
    UpdateNotifyMark();
    Work().homeFooter->SetShopMenu();
  }
  EnableMenuTouch();
  Work().main->Signal(Define::SIGNAL_SHOP_END);
}

}  // namespace Orvane
