/*
 * Drives a menu from its first load to its exit and keeps its sprite groups, child menus and
 * timers. Load() raises a flag and asks for layouts; OnUpdate() then polls until nothing loads any
 * more, and only then do the hooks run in which a menu builds its groups with SetData(). The same
 * update runs timers, animations and touches, and lets go of children that have exited. Requests
 * to the backend pass through ConnectServer(), and a log shared by all menus records decided
 * buttons.
 */
#include "ui/Menu.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/BuildTime.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "ui/MenuHooks.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/TallLayout.h"

namespace Orvane {

// Type and layer

void Menu::ChangeMenuType(MenuType menuType) {
  f_menuType = menuType;
  // SetData() hands this layer to the sprites it makes, so the type should be set before the
  // groups are built.
  f_renderLayer = GetDefaultRenderLayer(menuType);
}

int32_t Menu::GetDefaultRenderLayer(MenuType menuType) {
  switch (menuType) {
    case MenuType::SubScreen: return Define::RENDER_LAYER_SUBSCREEN;
    case MenuType::Footer: return Define::RENDER_LAYER_FOOTER;
    case MenuType::Header:
    case MenuType::HeaderSubScreen:
    case MenuType::HeaderDialog: return Define::RENDER_LAYER_HEADER;
    case MenuType::FrontSubScreen: return Define::RENDER_LAYER_FRONT_SUBSCREEN;
    case MenuType::Dialog: return Define::RENDER_LAYER_DIALOG;
    case MenuType::TopDialog:
    case MenuType::DemoScreen: return Define::RENDER_LAYER_DIALOG_ON_DIALOG;
    case MenuType::System: return Define::RENDER_LAYER_NETWORK;
    default: return Define::RENDER_LAYER_UI;
  }
}

// When the current task is no menu this falls back to SubScreen, while GetMenuTypeOfCurrentTask()
// answers Default in the same case.
int32_t Menu::GetDefaultRenderLayerByCurrentTask() {
  const Menu* menu = dynamic_cast<Menu*>(taskManager()->GetCurrentTask());
  return GetDefaultRenderLayer(menu != nullptr ? menu->f_menuType : MenuType::SubScreen);
}

Menu::MenuType Menu::GetMenuTypeOfCurrentTask() {
  const Menu* menu = dynamic_cast<Menu*>(taskManager()->GetCurrentTask());
  return menu != nullptr ? menu->f_menuType : MenuType::Default;
}

// Life

void Menu::OnAwake() {
  SetName("Menu");
  ChangeMenuType(MenuType::SubScreen);
}

void Menu::OnAwaked() {
  // Touches are shut off before the load begins, so that the loading time is covered too.
  if (f_allButtonDisableInTransition) DisableMenuTouch();
  Load();
}

void Menu::OnUpdate() {
  // A task that has ended lets go of its locks.
  if (std::erase_if(f_lockOwnerList, HasEnded) > 0 && f_lockOwnerList.empty()) OnLocked(false);
  UpdateTimerEvents();
  // The flag is cleared before the hooks run, so a Download() called from within them counts for
  // the next update.
  if (std::exchange(f_downloading, false)) {
    Tell(&Menu::OnDownloaded, &Menu::OnDownloadedOfChildMenu);
    Tell(&Menu::OnLoad, &Menu::OnLoadOfChildMenu);
  }
  if (f_loading) UpdateLoading();
  UpdateAnimations();
  if (f_screenTouchEnabled) UpdateScreenTouch();
  if (!f_childMenuDictionary.empty()) UpdateChildMenus();
}

// The decided flags last until this late pass, so whoever polls them has to do so before it.
void Menu::OnLateUpdate() {
  f_anyButtonDecided = f_anyButtonDecidedEnd = false;
  if (f_backKeyDisableTime > 0) --f_backKeyDisableTime;
}

void Menu::ProcessBackKey() {
  if (IsPausing() || process != Process::Update || f_backKeyDisableTime != 0) return;
  // Whoever left now would never hear what he has bought or won.
  if (Work().network && Work().network->KeepsTouchesAway()) return;
  OnBackKey();
  f_backKeyDisableTime = BACK_KEY_DISABLE_TIME;
}

void Menu::Exit() {
  if (IsExited()) return;
  // One that ends while it closes has put its base away already, and the next menu may have it by now.
  const Group main = FindGroup(0);
  // A menu that is already closing does not count as open here, even though its group may still be
  // marked as opened.
  const bool open = main != nullptr && (main->opened || main->openAnimating) && !main->closeAnimating;
  // When another task ends the menu, base and header are seen to even if the main group is not
  // open.
  if (open || taskManager()->GetCurrentTask() != this) {
    if (f_baseHideAtClose) HideBase();
    if (!ExistsFrontMenu(this)) RestoreHeaderMenu();
  }
  if (f_allButtonDisableInTransition) EnableMenuTouch();
  Task::Exit();
}

void Menu::OnLateDestroy() {
  // Also reached by a menu that is destroyed without a call of Exit(), which would otherwise leave
  // the screen covered.
  if (f_allButtonDisableInTransition) EnableMenuTouch();
}

// Loading

void Menu::Load() {
  // Even if OnLoad() asks for nothing, OnLoaded() and OnMenuSpriteSet() wait for an update; they
  // never run inside this call.
  f_loading = true;
  Tell(&Menu::OnLoad, &Menu::OnLoadOfChildMenu);
}

void Menu::Download() {
  f_downloading = true;
  Tell(&Menu::OnDownload, &Menu::OnDownloadOfChildMenu);
}

void Menu::UpdateLoading() {
  // With nullptr the question covers the loads of everybody, with `this` only the menu's own.
  // Master data is waited for in both cases.
  if (resourceLoader()->IsLoading(f_ownLoadsOnly ? this : nullptr) || Data::IsLoading()) {
    Tell(&Menu::OnLoading, &Menu::OnLoadingOfChildMenu);
    return;
  }
  const BuildTime building;
  // Cleared before the hooks, so that a Load() made in one of them starts another round instead of
  // being wiped out.
  f_loading = false;
  Tell(&Menu::OnLoaded, &Menu::OnLoadedOfChildMenu);
  Tell(&Menu::OnMenuSpriteSet, &Menu::OnChildMenuSpriteSet);
  // CanOpen() answers with this flag, so by default a menu can be opened only after its sprite
  // hooks have run.
  f_screenTouchEnabled = true;
}

// Layouts

Menu::Group Menu::FindGroup(int32_t groupNo) const {
  // The result shares ownership: a group that a callback resets meanwhile stays valid for whoever
  // still holds it.
  for (const Group& group : f_groupInfoList)
    if (group->no == groupNo) return group;
  return nullptr;
}

Menu::MenuSprites Menu::SetData(const NameList& menuNames, int32_t groupNo, uint32_t controlMask) {
  // The old group has to go first, or two would carry the same number and FindGroup() would keep
  // finding the older.
  ResetData(groupNo);
  auto group = std::make_shared<GroupInfo>(groupNo);
  for (const std::string_view name : menuNames) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(name);
    sprite->SetControlMask(controlMask);
    sprite->SetRenderLayer(f_renderLayer);
    BindWidgets(*sprite);
    group->menuSprites.emplace_back(sprite);
    group->menuNames.emplace_back(name);
  }
  f_groupInfoList.push_back(group);
  return group->menuSprites;
}

MenuSprite* Menu::SetLayout(std::string_view menuName, int32_t groupNo, uint32_t controlMask) {
  return SetData(NameList(menuName), groupNo, controlMask).front();
}

Menu::MenuSprites Menu::SetList(MenuSprite& list, std::string_view row, int32_t rowMax, int32_t max, std::string_view scrollView,
                                int32_t groupNo) {
  const MenuSpriteInfo* info = list.GetMenuSpriteInfo();
  if (const auto* tall = info != nullptr ? info->GetComponent<TallLayout>() : nullptr)
    rowMax = tall->RowsFor(list.GetSize(scrollView).y, rowMax);
  // Only as many rows as can be seen are built: with rowMax 8, a max of 30 gives 8 rows, 3 gives
  // 3, and a negative one gives none. rowMax itself must not be negative, as std::clamp needs
  // ordered bounds.
  const std::vector<std::string_view> rows(static_cast<size_t>(std::clamp(max, 0, rowMax)), row);
  MenuSprites items = SetData(rows, groupNo);
  // Set after SetData(), which has just put a new group in the place of any earlier one.
  GetGroupInfo(groupNo)->isList = true;
  // The list gets the full max, not the number of rows, since it binds its few items to changing
  // places while it scrolls.
  list.SetScrollItems(items, max, scrollView);
  return items;
}

void Menu::ResetData(int32_t groupNo) {
  const Group group = FindGroup(groupNo);
  if (group == nullptr) return;
  for (const auto& sprite : group->menuSprites)
    if (sprite != nullptr) graphic()->RemoveMenuSprite(sprite);
  std::erase(f_groupInfoList, group);
}

Menu::MenuSprites Menu::GetMenuSprites(int32_t groupNo) const {
  const Group group = FindGroup(groupNo);
  return group != nullptr ? group->menuSprites : MenuSprites();
}

void Menu::Show(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.Show(); });
}

void Menu::Hide(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.Hide(); });
}

void Menu::ShowAll() {
  Show();
  for (const auto& [no, menu] : f_childMenuDictionary) menu->Show();
}

void Menu::HideAll() {
  Hide();
  for (const auto& [no, menu] : f_childMenuDictionary) menu->Hide();
}

void Menu::Enable(bool alsoChild) {
  f_enabled = true;
  if (!alsoChild) return;
  // Passes true on, so the whole tree below is reached, whereas ShowAll() stops at the direct
  // children.
  for (const auto& [no, menu] : f_childMenuDictionary) menu->Enable(true);
}

void Menu::Disable(bool alsoChild) {
  f_enabled = false;
  if (!alsoChild) return;
  for (const auto& [no, menu] : f_childMenuDictionary) menu->Disable(true);
}

void Menu::SetColorMode(ColorMode colorMode) {
  const int32_t light = colorMode == ColorMode::Invalid ? 128 : 255;
  ForSprites(-1, [light](MenuSprite& sprite) { sprite.SetMixColor(Color(light, light, light)); });
}

engine::Vector2 Menu::GetResolutionDifference() {
  const engine::Vector2& resolution = systemConfig()->display.resolution;
  // Takes the middle of the screen as zero: with a design 1000 wide and a right edge at 600, x is
  // 600 - 500 = 100.
  return {display()->GetRangeRight() - resolution.x / 2, display()->GetRangeTop() - resolution.y / 2};
}

// Child menus

void Menu::RegisterChildMenu(Menu* menu, int32_t childMenuNo) {
  // If the number is taken, nothing below happens: no parent, no priority, no
  // OnChildMenuCreated().
  if (!f_childMenuDictionary.Add(childMenuNo, engine::Own<Menu>(menu))) return;
  menu->f_parent = this;
  menu->f_no = childMenuNo;
  menu->AwaitAnswer();
  // In each pass a child runs after its parent.
  menu->SetPriority(GetPriority() - 1);
  OnChildMenuCreated(childMenuNo);
}

void Menu::UpdateChildMenus() {
  std::vector<std::pair<int32_t, engine::Own<Menu>>> exited;
  // Exited children are collected first, because removing them, or a hook that creates a new
  // child, would change the dictionary during the walk.
  for (const auto& [no, menu] : f_childMenuDictionary)
    if (menu->IsExited()) exited.emplace_back(no, menu);
  for (const auto& [no, menu] : exited) {
    // The number is free again, while the handles to the child still read its answer.
    f_childMenuDictionary.Remove(no);
    Call(&Menu::OnChildMenuExited, no);
    menu->TakeAnswer();
  }
}

// Timers

int32_t Menu::EntryTimerEvent(engine::Delegate<void()> callbackMethod, int32_t delayTime) {
  // One that is due at once, but entered by a callback, has to outlive this step.
  f_timerEventList.push_back(
      std::make_shared<TimerEvent>(TimerEvent{std::move(callbackMethod), ++f_lastTimerEventID, std::max(delayTime, 1)}));
  // IDs start at 1, so the -1 that stands for "no timer" cannot match one.
  return f_lastTimerEventID;
}

void Menu::CancelTimerEvent(int32_t timerEventID) {
  std::erase_if(f_timerEventList, [timerEventID](const auto& event) { return event->ID == timerEventID; });
}

void Menu::UpdateTimerEvents() {
  if (f_timerEventList.empty()) return;
  // What a callback enters counts from the next step on; what it cancels still runs when it is due now.
  f_updateTimeEventList = f_timerEventList;
  for (const auto& event : f_updateTimeEventList) {
    // A delay of 3 goes to 2, 1 and 0, so the callback runs in the third update.
    if (--event->delayTime > 0) continue;
    f_currentTimerEventID = event->ID;
    Guard(event->callbackMethod);
    f_currentTimerEventID = -1;
  }
  f_updateTimeEventList.clear();
  // Both lists point to the same events, so the counts lowered above show here. Timers entered by
  // a callback start at 1 or more and survive.
  std::erase_if(f_timerEventList, [](const auto& event) { return event->delayTime < 1; });
}

// Requests

void Menu::ConnectServer(const engine::Own<Network::ServerConnector>& serverConnector,
                         CallbackMethodConnectEnded callbackMethodConnectEnded, int32_t connectionNumber,
                         Network::IconType iconType, bool pause, float iconPositonByRatioY) {
  // Trial scenes may show a screen without a backend.
  if (Work().network == nullptr) return callbackMethodConnectEnded(false, Network::ErrorType::None, connectionNumber);
  // Without a network the callback has already run inside this call, with success false, so
  // callers must be ready for an answer before ConnectServer() returns.
  Work().network->RequestToServer(std::move(callbackMethodConnectEnded), connectionNumber, serverConnector, iconType, pause,
                                  iconPositonByRatioY);
}

void Menu::SavePlayerData(CallbackMethodConnectEnded callbackMethodConnectEnded, int32_t connectionNumber,
                          Network::IconType iconType, bool pause, float iconPositonByRatioY) {
  ConnectServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(), std::move(callbackMethodConnectEnded),
                connectionNumber, iconType, pause, iconPositonByRatioY);
}

// Action log

namespace {
struct ActionLogs {
  std::vector<Menu::ActionLog> entries;
};
ActionLogs& Logs() { return ProgramState<ActionLogs>(); }
}  // namespace

void Menu::AddActionLog(const Task* callTask, std::string_view buttonName) {
  auto& entries = Logs().entries;
  // Only the newest entry is compared: A, A, B, A is logged as A, B, A, and the repeated A keeps
  // its first time. callTask must not be null.
  if (!entries.empty() && entries.front().className == callTask->GetName() && entries.front().buttonName == buttonName) return;
  // The oldest entry makes room before the insert, so the log never grows beyond ACTION_LOG_MAX.
  if (entries.size() == ACTION_LOG_MAX) entries.pop_back();
  entries.insert(entries.begin(), {callTask->GetName(), std::string(buttonName), Work().GetUnixTime()});
}

// A view into the live log: the next AddActionLog() may shift or move the entries, so copy what
// has to last.
std::span<const Menu::ActionLog> Menu::GetActionLogs() { return Logs().entries; }

}  // namespace Orvane
