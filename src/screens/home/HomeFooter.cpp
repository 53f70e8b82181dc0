#include "screens/home/HomeFooter.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "screens/home/Badge.h"
#include "screens/home/HomeGround.h"
#include "screens/home/HomeScreens.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::array<std::string_view, HomeFooter::GROUP_NUM> LAYOUTS = {"MenuPrefabs/Subs/sub_home_footer", "MenuPrefabs/Subs/sub_home_footer_game_menu"};
constexpr std::string_view BUTTON_STORY = "button_game_story", BUTTON_CLOSE = "button_close";
constexpr int32_t DRAW_PRIORITY_MENU = 2002;

using Button = HomeFooter::MainButton;

struct MainButtonLook {
  std::string_view name, base, label;
  /// `None` for what opens a menu above the bar.
  Home::Scene scene = Home::Scene::None;
  Define::SE sound = Define::SE::TitleDecide;
};
constexpr std::array<MainButtonLook, size_t(Button::Num)> MAIN_BUTTONS = {{
    {"button_1", "button_base_s", "button_label_main_1", Home::Scene::Diorama},
    {"button_2", "button_base_s", "button_label_main_2", Home::Scene::Friend},
    {"button_3", "button_base_m", "button_label_main_3", Home::Scene::None, Define::SE::Decide},
    {"button_4", "button_base_s", "button_label_main_4", Home::Scene::None, Define::SE::Decide},
    {"button_5", "button_base_s", "button_label_main_5", Home::Scene::Team},
}};
const MainButtonLook& LookOf(Button button) { return MAIN_BUTTONS[size_t(button)]; }

/// Whether there is anything behind it. Closed ones are grey.
bool IsReleased(Button button) {
  if (button == Button::Game) return true;
  if (button == Button::Shop) return HomeScreens::COMMON.shop != nullptr || Home::HasScreen(Home::Scene::Gacha);
  return Home::HasScreen(LookOf(button).scene);
}

}  // namespace

// Life

void HomeFooter::OnAwake() {
  Menu::OnAwake();
  SetName("HomeFooter");
  ChangeMenuType(MenuType::Footer);
  SetPauseMask(Define::PAUSE_MASK_HOME_MENU);
  DisableButtonAtOpened();
}

void HomeFooter::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsPrefab(LAYOUTS, this, LOAD_PRIORITY_HIGH);
}

void HomeFooter::OnMenuSpriteSet() {
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo) {
    MenuSprite* sprite = SetData(LAYOUTS[size_t(groupNo)], groupNo, Define::CONTROL_MASK_FOOTER);
    f_menuSprites[size_t(groupNo)] = sprite;
    sprite->SetExisted(false);
    sprite->SetAttachMode(AttachMode::Bottom);
    sprite->PlayAnimation(ANIMATION_NAME_IDLE);
  }
  for (const MainButtonLook& look : MAIN_BUTTONS)
    f_menuSprites[GROUP_MAIN]->SetButtonSound(+look.sound, ButtonStatus::Decided, look.name);
  for (int32_t button = 0; button < +Button::Num; ++button) SetNotifyMark(Button(button), 0);
  MenuSprite& game = *f_menuSprites[GROUP_GAME];
  game.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, BUTTON_STORY);
  game.SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, BUTTON_CLOSE);
  game.Hide();
  ResetRenderLayer();
  ResetDrawPriority();
  DisableButton();
}

// Opening and closing

void HomeFooter::Open() {
  if (!f_menuOpened[GROUP_MAIN]) Open(GROUP_MAIN, 0, true);
}

void HomeFooter::Close() {
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo)
    if (f_menuOpened[size_t(groupNo)]) Close(groupNo, 0, true);
}

void HomeFooter::OpenGameMenu() {
  Show(GROUP_GAME);
  Open(GROUP_GAME, 0, true);
}

void HomeFooter::CloseGameMenu() { CloseSub(false); }

void HomeFooter::CloseSub(bool forced) {
  if (f_menuSprites[GROUP_GAME] != nullptr && (f_menuOpened[GROUP_GAME] || forced)) Close(GROUP_GAME, 0, true);
}

void HomeFooter::SetPosition(float x, float y) {
  for (const auto& sprite : f_menuSprites)
    if (sprite != nullptr) sprite->SetPosition({x, y, 0});
}

void HomeFooter::OnOpen(int32_t groupNo) {
  f_menuOpened[size_t(groupNo)] = true;
  if (groupNo == GROUP_MAIN) DisableButton();
}

void HomeFooter::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo != GROUP_GAME) return;
  Work().halfMenuSprite->Show();
  EnableButton(GROUP_GAME);
}

void HomeFooter::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  f_menuOpened[size_t(groupNo)] = false;
  if (groupNo != GROUP_GAME) return;
  Work().halfMenuSprite->Hide();
  if (Work().home != nullptr) Work().home->SetHomeFooterButton();
}

void HomeFooter::OnClosed(int32_t groupNo) {
  // Its cover would keep every touch from the screen behind.
  if (groupNo == GROUP_GAME) Hide(GROUP_GAME);
  if (groupNo != GROUP_MAIN) return;
  CloseSub(false);
  ResetRenderLayer();
  ResetDrawPriority();
}

// Buttons

void HomeFooter::EnableButton(int32_t groupNo) {
  if (groupNo == -1) EnableButtonAtOpened();
  if (groupNo != GROUP_GAME) SelectMainButton(f_selectedMainButton);
  if (groupNo != GROUP_MAIN) Menu::EnableButton(GROUP_GAME);
}

void HomeFooter::DisableButton(int32_t groupNo) { Menu::DisableButton(groupNo); }

void HomeFooter::SelectMainButton(MainButton mainButton) {
  MenuSprite* bar = f_menuSprites[GROUP_MAIN];
  if (mainButton == MainButton::None) return;
  f_selectedMainButton = mainButton;
  if (bar == nullptr) return;
  for (int32_t i = 0; i < +MainButton::Num; ++i) {
    const MainButtonLook& look = LookOf(MainButton(i));
    const bool selected = MainButton(i) == mainButton;
    const std::string_view pressed = selected ? "_pressed" : "";
    bar->SetImage(std::string(look.base).append(pressed), {"base", look.name});
    bar->SetImage(std::string(look.label).append(pressed), {"label", look.name});
    const bool released = IsReleased(MainButton(i));
    bar->InvalidateButton(!released, look.name);
    // Game closes its menu again.
    const bool enabled = released && (!selected || mainButton == MainButton::Game);
    enabled ? bar->EnableButton(look.name) : bar->DisableButton(look.name);
  }
}

void HomeFooter::InvalidateButton(bool invalidated) {
  if (f_menuSprites[GROUP_MAIN] == nullptr) return;
  f_menuSprites[GROUP_MAIN]->InvalidateButton(invalidated);
  if (!invalidated) SelectMainButton(f_selectedMainButton);
}

void HomeFooter::ChangeMainButtonStatusToDecided(MainButton mainButton) {
  MenuSprite* bar = f_menuSprites[GROUP_MAIN];
  const std::string_view name = LookOf(mainButton).name;
  if (bar != nullptr && bar->IsButtonEnabled(name)) bar->SetButtonStatus(ButtonStatus::Decided, name);
}

bool HomeFooter::IsButtonDecided(MainButton mainButton) const {
  return f_menuSprites[GROUP_MAIN] != nullptr && f_menuSprites[GROUP_MAIN]->IsButtonDecided(LookOf(mainButton).name);
}

bool HomeFooter::IsButtonDecidedEnd(MainButton mainButton) const {
  return f_menuSprites[GROUP_MAIN] != nullptr && f_menuSprites[GROUP_MAIN]->IsButtonDecidedEnd(LookOf(mainButton).name);
}

void HomeFooter::OnButtonDecided(std::string_view, int32_t, int32_t) { f_menuTouched = true; }

void HomeFooter::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t groupNo) {
  Home* home = Work().home;
  if (home == nullptr || !CanMenuTouch()) return;
  if (groupNo == GROUP_GAME) {
    if (buttonName == BUTTON_STORY || buttonName == BUTTON_CLOSE) CloseGameMenu();
    const StageInfo* next = HomeGround::NextStage();
    if (buttonName == BUTTON_STORY) home->OpenScene(Home::Scene::Story, next != nullptr ? next->areaID : -1);
  } else if (buttonName == LookOf(MainButton::Game).name) {
    if (f_menuOpened[GROUP_GAME]) return CloseGameMenu();
    OpenGameMenu();
    SelectMainButton(MainButton::Game);
  } else {
    const auto look = std::ranges::find(MAIN_BUTTONS, buttonName, &MainButtonLook::name);
    if (look == MAIN_BUTTONS.end() || look->scene == Home::Scene::None) return;
    CloseGameMenu();
    home->OpenScene(look->scene);
  }
}

void HomeFooter::SetNotifyMark(MainButton mainButton, int32_t num) {
  if (MenuSprite* bar = f_menuSprites[GROUP_MAIN]) Badge::SetMark(*bar, LookOf(mainButton).name, num);
}

// Touches. One beside the open menu closes it.

void HomeFooter::OnScreenTouchBegan(const engine::Vector3&) {
  const engine::Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
  f_menuTouched = IsGameMenuOpened() && f_menuSprites[GROUP_GAME]->HitTest({point.x, point.y}, "raycast_menu");
}

void HomeFooter::OnScreenTouchEnded(const engine::Vector3&) {
  if (f_menuTouched || !IsGameMenuOpened() || !CanMenuTouch()) return;
  const engine::Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
  if (!f_menuSprites[GROUP_GAME]->HitTest({point.x, point.y}, "raycast_free")) return;
  SOUND::SE().PLAY(Define::SE::Cancel);
  CloseGameMenu();
}

bool HomeFooter::HitTest() const {
  const TouchPanel* panel = input()->touchPanel();
  if (!panel->IsTouching()) return false;
  const engine::Vector3 point = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
  return std::ranges::any_of(f_menuSprites, [&point](const auto& sprite) { return sprite != nullptr && sprite->HitTest({point.x, point.y}); });
}

// Order

void HomeFooter::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  for (const auto& sprite : f_menuSprites)
    if (sprite != nullptr) sprite->SetRenderLayer(renderLayer);
}

void HomeFooter::ResetRenderLayer() { SetRenderLayer(Define::RENDER_LAYER_FOOTER); }

void HomeFooter::ResetDrawPriority() {
  f_menuSprites[GROUP_MAIN]->SetDrawPriority(Define::DRAW_PRIORITY_HOME_FOOTER);
  f_menuSprites[GROUP_GAME]->SetDrawPriority(DRAW_PRIORITY_MENU);
}

}  // namespace Orvane
