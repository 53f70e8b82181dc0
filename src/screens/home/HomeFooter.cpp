/*
 * Runs the bar at the bottom of home and the two panels above it, one for ways to play and one for
 * shops. The bar and the panels are three groups of one menu, and flags that change as a group
 * begins to open or close say which of them are up. A touch on the bar asks home for a scene or
 * toggles a panel, while a touch inside a panel acts only after the server has answered a revision
 * check. The selected bar button is remembered and decides how the bar looks and which buttons
 * react. Lists, marks and balloons are worked out anew as groups open and close, and some of them
 * on a timer too.
 */
#include "screens/home/HomeFooter.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/CommonRequests.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "rules/Flags.h"
#include "screens/home/Badge.h"
#include "screens/home/HomeScreens.h"
#include "screens/stadium/StadiumDialogs.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view BAR = "MenuPrefabs/Subs/sub_home_footer", GAME_MENU = "MenuPrefabs/Subs/sub_home_footer_game_menu";
constexpr std::string_view EVENT_BANNER = "MenuPrefabs/Systems/child_scroll_banner_game",
                           SERIES_ROW = "MenuPrefabs/Systems/child_scroll_trekkal_series";
constexpr std::string_view SHOP_MENU = "MenuPrefabs/Subs/sub_home_footer_shop_menu",
                           SHOP_BANNER = "MenuPrefabs/Systems/child_scroll_banner_coin_shop";
// Both panels rest at 2002. The base of the one that has opened gets 2003, so the two differ while
// one replaces the other.
constexpr int32_t DRAW_PRIORITY_MENU = 2002, DRAW_PRIORITY_OPEN_MENU = 2003, MARK_INTERVAL = 30;

using Button = HomeFooter::MainButton;

struct MainButtonLook {
  // `base` and `label` are stems of image names. The selected button takes the same name with
  // "_pressed" added, so "button_base_s" needs "button_base_s_pressed" beside it.
  std::string_view name, base, label;
  TUTORIAL::BUTTON tutorialID;
  /// `None` for what opens a menu above the bar.
  Home::Scene scene = Home::Scene::None;
  Define::SE sound = Define::SE::TitleDecide;
};
// Indexed by the value of the button, so the rows must keep the order of the enum. A row left out
// would still compile, as an empty one at the end.
constexpr std::array<MainButtonLook, static_cast<size_t>(Button::Num)> MAIN_BUTTONS = {{
    {"button_1", "button_base_s", "button_label_main_1", TUTORIAL::BUTTON::HOME_FOOTER_DIORAMA, Home::Scene::Diorama},
    {"button_2", "button_base_s", "button_label_main_2", TUTORIAL::BUTTON::HOME_FOOTER_FRIEND, Home::Scene::Friend},
    {"button_3", "button_base_m", "button_label_main_3", TUTORIAL::BUTTON::HOME_FOOTER_GAME, Home::Scene::None, Define::SE::Decide},
    {"button_4", "button_base_s", "button_label_main_4", TUTORIAL::BUTTON::HOME_FOOTER_SHOP, Home::Scene::None, Define::SE::Decide},
    {"button_5", "button_base_s", "button_label_main_5", TUTORIAL::BUTTON::HOME_FOOTER_TEAM, Home::Scene::Team},
}};
// The index is not checked: a value without a row, such as `Num`, must not come here.
const MainButtonLook& LookOf(Button button) { return MAIN_BUTTONS[static_cast<size_t>(button)]; }

/// What lessons wait for on the panels above the bar.
struct PanelButton {
  int32_t groupNo;
  std::string_view name;
  TUTORIAL::BUTTON tutorialID;
};
constexpr PanelButton PANEL_BUTTONS[] = {
    {HomeFooter::GROUP_GAME, "button_game_story", TUTORIAL::BUTTON::HOME_FOOTER_STORY}, {HomeFooter::GROUP_GAME, "button_game_stadium", TUTORIAL::BUTTON::HOME_FOOTER_STADIUM},
    {HomeFooter::GROUP_GAME, "button_game_event", TUTORIAL::BUTTON::HOME_FOOTER_EVENT}, {HomeFooter::GROUP_GAME, "button_game_tutorial", TUTORIAL::BUTTON::HOME_FOOTER_TUTORIAL},
    {HomeFooter::GROUP_SHOP, "button_shop_gacha", TUTORIAL::BUTTON::HOME_FOOTER_GACHA},
};
// Indexed by group number: the bar, the game panel, the shop panel.
constexpr std::array<TUTORIAL::EVENT, HomeFooter::GROUP_NUM> OPENED_EVENTS = {
    TUTORIAL::EVENT::FOOTER_OPENED, TUTORIAL::EVENT::FOOTER_OPENED_GAME, TUTORIAL::EVENT::FOOTER_OPENED_SHOP};

/// Whether there is anything behind it. Closed ones are grey.
bool IsReleased(Button button) {
  // Game and shop have no scene in the table, so they are decided before the general question
  // about screens. For the shop, either the shop itself or the lottery is enough.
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
  // `EnableButton(-1)` takes this back.
  DisableButtonAtOpened();
}

void HomeFooter::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  // The panels and their rows come with the bar, so `OpenSub` has only to show what is there.
  resourceLoader()->LoadRsPrefab({BAR, GAME_MENU, EVENT_BANNER, SERIES_ROW, SHOP_MENU, SHOP_BANNER}, this, LOAD_PRIORITY_HIGH);
}

void HomeFooter::OnMenuSpriteSet() {
  // Each panel starts as a row of banners, and then single slots are replaced. In the game panel
  // this gives the base, the event banners and, from `SPRITE_GAME_SERIES_1` to the end, the series
  // rows. `OnScrolling` tells the kinds apart by these same positions, so both must change
  // together.
  std::vector<std::string_view> game(SPRITE_GAME_NUM, EVENT_BANNER), shop(SPRITE_SHOP_NUM, SHOP_BANNER);
  game[SPRITE_GAME_BASE] = GAME_MENU;
  std::fill(game.begin() + SPRITE_GAME_SERIES_1, game.end(), SERIES_ROW);
  shop[SPRITE_SHOP_BASE] = SHOP_MENU;
  // The order here must match the group numbers, by which `f_sprites` is indexed.
  f_sprites = {SetData({BAR}, GROUP_MAIN, Define::CONTROL_MASK_FOOTER), SetData(game, GROUP_GAME, Define::CONTROL_MASK_FOOTER),
               SetData(shop, GROUP_SHOP, Define::CONTROL_MASK_FOOTER)};
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo) {
    for (const auto& sprite : f_sprites[static_cast<size_t>(groupNo)]) {
      sprite->SetExisted(false);
      // The general sound comes first; the calls with a button's name further down replace it for
      // single buttons.
      sprite->SetButtonSound(+Define::SE::TitleDecide, ButtonStatus::Decided);
    }
    MenuSprite& base = *BaseOf(groupNo);
    base.SetAttachMode(AttachMode::Bottom);
    base.PlayAnimation(ANIMATION_NAME_IDLE);
    // The bar needs none of what follows: only panels have a close button, and only they stay
    // hidden until `OpenSub`.
    if (groupNo == GROUP_MAIN) continue;
    base.SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, "button_close");
    base.Hide("notice");
    base.Hide();
  }
  for (const MainButtonLook& look : MAIN_BUTTONS) {
    BaseOf(GROUP_MAIN)->SetButtonSound(+look.sound, ButtonStatus::Decided, look.name);
    TUTORIAL::BUTTON_SET(look.tutorialID, *BaseOf(GROUP_MAIN), look.name);
  }
  for (const PanelButton& button : PANEL_BUTTONS) TUTORIAL::BUTTON_SET(button.tutorialID, *BaseOf(button.groupNo), button.name);
  for (const std::string_view button : {"button_game_story", "button_game_event"})
    BaseOf(GROUP_GAME)->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, button);
  for (int32_t button = 0; button < +Button::Num; ++button) SetNotifyMark(Button(button), 0);
  ResetRenderLayer();
  ResetDrawPriority();
  DisableButton();
}

void HomeFooter::OnUpdate() {
  Menu::OnUpdate();
  // Nothing is refreshed before the bar is open, and then only when the alive time is a multiple
  // of 30. The shop guide's turn moves on at the same beat, before the guide is updated, so that
  // the update sees the new turn.
  if (!IsOpened() || GetAliveTime() % MARK_INTERVAL != 0) return;
  UpdateNotifyMark();
  ++f_shopGuideTurn;
  UpdateShopGuide();
}

// The base is the first sprite of its group. It is null until `OnMenuSpriteSet` has run, so
// whatever may be called earlier has to check.
MenuSprite* HomeFooter::BaseOf(int32_t groupNo) const {
  const MenuSprites& sprites = f_sprites[static_cast<size_t>(groupNo)];
  return sprites.empty() ? nullptr : sprites.front().get();
}

// Opening and closing

void HomeFooter::Open() {
  // A second call while the bar is up does nothing. The marks are brought up to date first, so the
  // bar comes in with the present ones.
  if (f_menuOpened[GROUP_MAIN]) return;
  UpdateNotifyMark();
  Open(GROUP_MAIN, 0, true);
}

void HomeFooter::Close() {
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo)
    if (f_menuOpened[static_cast<size_t>(groupNo)]) Close(groupNo, 0, true);
}

void HomeFooter::OpenSub(int32_t groupNo) {
  // The base was hidden after loading, or when the panel last closed, so it has to be shown before
  // it can open.
  BaseOf(groupNo)->Show();
  Open(groupNo, 0, true);
}

void HomeFooter::OpenWith(int32_t groupNo, std::string_view list) {
  // Does nothing if the bar is already up. The panel must be opened before its list, which is a
  // part of it.
  Open();
  OpenSub(groupNo);
  ShowList(groupNo, list, true);
}

void HomeFooter::CloseSub(int32_t groupNo) {
  if (f_menuOpened[static_cast<size_t>(groupNo)]) Close(groupNo, 0, true);
}

void HomeFooter::CloseSub(bool forced) {
  // May be called before the sprites are there. `forced` also closes panels that are not marked as
  // open.
  if (BaseOf(GROUP_MAIN) == nullptr) return;
  for (const int32_t groupNo : {GROUP_GAME, GROUP_SHOP})
    if (f_menuOpened[static_cast<size_t>(groupNo)] || forced) Close(groupNo, 0, true);
}

void HomeFooter::SetPosition(float x, float y) {
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo)
    if (MenuSprite* base = BaseOf(groupNo)) base->SetPosition({x, y, 0});
}

void HomeFooter::OnOpen(int32_t groupNo) {
  // Set as the opening begins and cleared in `OnClose`, not at the end of either movement. The
  // guards in `Open` and `CloseSub` therefore already count a panel that is on its way.
  f_menuOpened[static_cast<size_t>(groupNo)] = true;
  if (groupNo == GROUP_MAIN) DisableButton();
}

void HomeFooter::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo == GROUP_MAIN) {
    // The contents of both panels are prepared with the bar, and each panel sets its own again
    // when it opens.
    SetShopMenu();
    SetEventList();
    SetSeriesList();
  } else {
    const int32_t other = groupNo == GROUP_GAME ? GROUP_SHOP : GROUP_GAME;
    Work().halfMenuSprite->Show();
    if (groupNo == GROUP_GAME) {
      SetGameMenu();
      SetEventList();
      SetSeriesList();
    } else {
      SetShopMenu();
      ShowRealMoneyShopSaleButton();
    }
    UpdateNotifyMark();
    BaseOf(other)->SetDrawPriority(DRAW_PRIORITY_MENU);
    BaseOf(groupNo)->SetDrawPriority(DRAW_PRIORITY_OPEN_MENU);
    // The call names the base class and one group, so the bar and the panel that has just opened
    // keep their buttons.
    Menu::DisableButton(other);
    EnableButton(groupNo);
    // A touch on the bar has selected this button already, but `OpenWith` has not, so it is done
    // here for both ways.
    SelectMainButton(groupNo == GROUP_GAME ? MainButton::Game : MainButton::Shop);
  }
  UpdateGameGuide();
  UpdateShopGuide();
  // Sent last, so that a waiting lesson finds the panel filled and its buttons enabled.
  TUTORIAL::EVENT_SEND(OPENED_EVENTS[static_cast<size_t>(groupNo)]);
}

void HomeFooter::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != GROUP_MAIN) {
    // An open list goes down with its menu.
    f_list[static_cast<size_t>(groupNo)] = {};
    // The player may be on the way from one menu to the other.
    if (!IsGameMenuOpened() || !IsShopMenuOpened()) {
      Work().halfMenuSprite->Hide();
      ResetRenderLayer();
      ResetDrawPriority();
      // While a panel was open, its own button was the selected one. Home puts back the one for
      // the scene the player is in, if home still exists.
      if (Screens().home != nullptr) Screens().home->SetHomeFooterButton();
    }
  }
  // Cleared only after the test above, for which the closing panel still has its flag set. The
  // balloons follow because they depend on what is open now.
  f_menuOpened[static_cast<size_t>(groupNo)] = false;
  UpdateGameGuide();
  UpdateShopGuide();
}

void HomeFooter::OnClosed(int32_t groupNo) {
  // Its cover would keep every touch from the screen behind.
  if (groupNo != GROUP_MAIN) return BaseOf(groupNo)->Hide();
  // A panel cannot stay without its bar. Layer, priority and greyed buttons go back to normal here
  // too, so the next opening does not inherit what was changed in the meantime.
  CloseSub(false);
  ResetRenderLayer();
  ResetDrawPriority();
  InvalidateButton(false);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::FOOTER_CLOSED);
}

// The bar

void HomeFooter::EnableButton(int32_t groupNo) {
  if (Screens().figureView != nullptr) return;
  if (groupNo == -1) EnableButtonAtOpened();
  // The bar's buttons are not enabled as a group: `SelectMainButton` decides for each, or buttons
  // with nothing behind them would react as well. As long as nothing has been selected, none of
  // them is enabled here.
  if (groupNo == -1 || groupNo == GROUP_MAIN) SelectMainButton(f_selectedMainButton);
  for (const int32_t each : {GROUP_GAME, GROUP_SHOP})
    if (groupNo == -1 || groupNo == each) Menu::EnableButton(each);
  if (BaseOf(GROUP_MAIN) == nullptr) return;
  SetGameMenu();
}

void HomeFooter::DisableButton(int32_t groupNo) { Menu::DisableButton(groupNo); }

void HomeFooter::SelectMainButton(MainButton mainButton) {
  MenuSprite* bar = BaseOf(GROUP_MAIN);
  if (mainButton == MainButton::None) return;
  // Remembered even when the bar is not loaded yet, so that `EnableButton` can apply the choice
  // later. `None` leaves the last choice as it is.
  f_selectedMainButton = mainButton;
  if (bar == nullptr) return;
  for (int32_t i = 0; i < +MainButton::Num; ++i) {
    const MainButtonLook& look = LookOf(MainButton(i));
    const bool selected = MainButton(i) == mainButton;
    const std::string_view pressed = selected ? "_pressed" : "";
    bar->SetImage(std::string(look.base).append(pressed), {"base", look.name});
    bar->SetImage(std::string(look.label).append(pressed), {"label", look.name});
    // There are three outcomes. A button with nothing behind it is grey and does not react. The
    // selected button of a scene has its normal colour but does not react, as the player is there
    // already. All others react: with the team selected, button_5 rests while button_1 can be
    // touched.
    const bool released = IsReleased(MainButton(i));
    bar->InvalidateButton(!released, look.name);
    // What opens a menu closes it again.
    const bool enabled = released && (!selected || look.scene == Home::Scene::None);
    enabled ? bar->EnableButton(look.name) : bar->DisableButton(look.name);
  }
  // It depends on where the player is.
  UpdateGameGuide();
}

void HomeFooter::InvalidateButton(bool invalidated) {
  if (BaseOf(GROUP_MAIN) == nullptr) return;
  BaseOf(GROUP_MAIN)->InvalidateButton(invalidated);
  // Lifting it from the whole bar also lifts it from buttons that have nothing behind them.
  // Selecting the same button again makes those grey once more.
  if (!invalidated) SelectMainButton(f_selectedMainButton);
}

void HomeFooter::SetMainButtonStatus(MainButton mainButton, bool decided) {
  MenuSprite* bar = BaseOf(GROUP_MAIN);
  const std::string_view name = LookOf(mainButton).name;
  // Lets code press a button as a finger would; one that is disabled is left alone.
  if (bar != nullptr && bar->IsButtonEnabled(name))
    bar->SetButtonStatus(decided ? ButtonStatus::Decided : ButtonStatus::DecidedEnd, name);
}

bool HomeFooter::IsButtonDecided(MainButton mainButton) const {
  return BaseOf(GROUP_MAIN) != nullptr && BaseOf(GROUP_MAIN)->IsButtonDecided(LookOf(mainButton).name);
}

bool HomeFooter::IsButtonDecidedEnd(MainButton mainButton) const {
  return BaseOf(GROUP_MAIN) != nullptr && BaseOf(GROUP_MAIN)->IsButtonDecidedEnd(LookOf(mainButton).name);
}

engine::Vector3 HomeFooter::GetButtonPosition(MainButton mainButton) const {
  // The sprites must be loaded before this is asked.
  return BaseOf(GROUP_MAIN)->GetGameObject(LookOf(mainButton).name)->position();
}

void HomeFooter::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t groupNo) {
  Home* home = Screens().home;
  if (home == nullptr || home->IsSubMenuRunning() || !CanMenuTouch()) return;
  if (groupNo != GROUP_MAIN) {
    // Buttons in a panel need more than those of the bar: nothing may be in the way of a function.
    if (!home->CanMenuCall()) return;
    // The close button belongs to the list, not to the panel. With no list open its name is empty,
    // and `ShowList` returns at once.
    return buttonName == "button_close" ? ShowList(groupNo, f_list[static_cast<size_t>(groupNo)], false)
                                        : CheckRevision(groupNo, buttonName);
  }
  // Finds the row by the name of the button; names that are not in the table are ignored.
  const auto look = std::ranges::find(MAIN_BUTTONS, buttonName, &MainButtonLook::name);
  if (look == MAIN_BUTTONS.end()) return;
  if (look->scene != Home::Scene::None) {
    CloseSub(false);
    return home->OpenScene(look->scene);
  }
  const bool game = look->name == LookOf(MainButton::Game).name;
  const int32_t menu = game ? GROUP_GAME : GROUP_SHOP, other = game ? GROUP_SHOP : GROUP_GAME;
  if (f_menuOpened[static_cast<size_t>(menu)]) return CloseSub(menu);
  // The new panel opens before the other one closes. Going from game to shop, `OnClose` for the
  // game panel then finds both open and leaves the half cover and the selected button alone. The
  // other way round, the cover would be hidden in between.
  OpenSub(menu);
  SelectMainButton(game ? MainButton::Game : MainButton::Shop);
  CloseSub(other);
}

void HomeFooter::SetNotifyMark(MainButton mainButton, int32_t num) {
  if (MenuSprite* bar = BaseOf(GROUP_MAIN)) Badge::SetMark(*bar, LookOf(mainButton).name, num);
}

void HomeFooter::UpdateNotifyMark() {
  // There is no count for friends, only whether something is new, hence `SOMETHING` in place of a
  // number.
  const bool requests = IsReleased(MainButton::Friend) && Work().badge->IsUpdated(Badge::Category::Friend);
  SetNotifyMark(MainButton::Friend, requests ? Badge::SOMETHING : 0);
  UpdateShopNotifyMark();
}

/// Balloons that point at the way to play: one at the bar, or at the open menu.
void HomeFooter::UpdateGameGuide() {
  struct Place {
    MenuSprite* sprite;
    std::string_view button;
    bool open;
  };
  // There an arrow points at the match itself.
  const bool onMap = Screens().home != nullptr && Screens().home->GetCurrentScene() == Home::Scene::Story;
  // The two conditions exclude each other, as one needs the game panel open and the other needs it
  // closed. So at most one place shows a balloon, and none does in the panel while a list covers
  // it.
  const Place places[] = {{BaseOf(GROUP_GAME), "button_game_story", IsGameMenuOpened() && f_list[GROUP_GAME].empty()},
                          {BaseOf(GROUP_MAIN), "button_3", IsOpened() && !IsGameMenuOpened() && !onMap}};
  std::string_view guide;
  std::string text;
  const EventDateTimeInfo* labelling = Data::GetEventDateTimeInfo(Define::EventDateTimeType::StoryVaroLabeling);
  const bool elsewhere = f_selectedMainButton == MainButton::Friend || f_selectedMainButton == MainButton::Shop;
  const bool played = IsAnySeriesPlayed();
  // Before the tutorial is finished `guide` stays empty and every balloon is hidden. After it, a
  // player who has played no series is pointed to the game, except while the friend or shop button
  // is selected. One who has played gets the ribbon, if the first series exists and its period is
  // open.
  if (Flags().tutorialFinished && !played && !elsewhere) {
    guide = "guide_tutorial";
    text = Data::GetText("HOME_FOOTER_GAME_GUIDE_PLAY", true);
  } else if (Flags().tutorialFinished && played && ExistsSeries(Define::Series::Series1) && labelling != nullptr &&
             labelling->IsOpening(0)) {
    guide = "guide_ribbon";
    text = Data::GetText("HOME_FOOTER_GAME_GUIDE_SERIES_VARO", true);
  }
  for (const Place& place : places) {
    // All four pairs of place and balloon are set each time, so one shown earlier disappears when
    // its condition no longer holds. A balloon without text is not shown either.
    for (const std::string_view each : {"guide_tutorial", "guide_ribbon"}) {
      const bool shown = place.open && each == guide && !text.empty();
      place.sprite->SetShown(shown, {each, place.button});
      if (shown) place.sprite->SetText(text, {"text_message", place.button});
    }
  }
}

// The panels above the bar

void HomeFooter::CheckRevision(int32_t groupNo, std::string_view buttonName) {
  // Kept in a member because the answer comes later, when the text behind the view may be gone.
  // The callback reads it from there.
  f_decidedButtonName = buttonName;
  ConnectServer(Network::MakeRequest<Network::Connector::RevisionCheck>(),
                CallbackMethodConnectEnded::Weak(this, [this, groupNo](bool success, Network::ErrorType, int32_t) {
                  // If the check fails, the button does nothing further here.
                  if (success) groupNo == GROUP_GAME ? OnGameButton(f_decidedButtonName) : OnShopButton(f_decidedButtonName);
                }), -1, Network::IconType::Small);
}

void HomeFooter::ShowList(int32_t groupNo, std::string_view list, bool shown) {
  // Asking for the state that is already there does nothing, so the animation does not start over.
  if (list.empty() || IsListShown(groupNo, list) == shown) return;
  MenuSprite& base = *BaseOf(groupNo);
  f_list[static_cast<size_t>(groupNo)] = shown ? list : std::string_view();
  // A panel has two lists in the same place, and only the chosen one is shown. On closing both
  // stay as they are, so the list remains visible while its animation runs.
  if (shown) {
    for (const std::string_view each : {"list", "list_2"}) base.SetShown(each == list, each);
    base.EnableScroll({"scroll_view", list});
  }
  // The list's name completes that of the animation: "list_2" gives "open_list_2" and
  // "close_list_2".
  base.PlayAnimation(std::string(shown ? "open_" : "close_").append(list));
  UpdateGameGuide();
}

void HomeFooter::FillList(int32_t groupNo, std::string_view list, int32_t firstSprite, int32_t numSprites, int32_t num) {
  MenuSprite& base = *BaseOf(groupNo);
  const PartAddress view("scroll_view", list);
  // The items of the last filling must go first, or the same sprites would be added again.
  base.ClearScrollItems(view);
  for (int32_t i = 0; i < numSprites; ++i) {
    MenuSprite* sprite = f_sprites[static_cast<size_t>(groupNo)][static_cast<size_t>(firstSprite + i)];
    // A fixed set of sprites serves a list of any length. With 4 sprites and 2 entries, two are
    // added and two hidden; with 10 entries all 4 are added, the maximum is 10, and `OnScrolling`
    // gives each sprite the entry it stands for.
    sprite->SetShown(i < num);
    if (i < num) base.AddScrollItem(sprite, view);
  }
  base.SetScrollItemMax(num, view);
}

void HomeFooter::OnScrolling(MenuSprite* menuSprite, int32_t index) {
  for (int32_t groupNo = GROUP_GAME; groupNo < GROUP_NUM; ++groupNo) {
    const MenuSprites& sprites = f_sprites[static_cast<size_t>(groupNo)];
    // The sprite alone does not say what it shows, so its group and its position there are looked
    // up. In the shop, positions before `SPRITE_SHOP_EVENT_BANNER_1` are lotteries and the rest
    // event shops; in the game panel, events come before `SPRITE_GAME_SERIES_1` and series from
    // there on. A negative index fills nothing.
    const auto sprite = std::ranges::find_if(sprites, [menuSprite](const auto& each) { return each == menuSprite; });
    if (sprite == sprites.end() || index < 0) continue;
    if (groupNo == GROUP_SHOP)
      return sprite - sprites.begin() < SPRITE_SHOP_EVENT_BANNER_1 ? UpdateGacha(*menuSprite, static_cast<size_t>(index))
                                                                   : UpdateEventShop(*menuSprite, static_cast<size_t>(index));
    return sprite - sprites.begin() < SPRITE_GAME_SERIES_1 ? UpdateEvent(*menuSprite, static_cast<size_t>(index))
                                                           : UpdateSeries(*menuSprite, index);
  }
}

void HomeFooter::OpenOKDialog(std::string_view textName) {
  // Comes before the test, so touches are enabled again even when the dialog is already open.
  EnableMenuTouch();
  if (f_okDialog != nullptr) return;
  f_okDialog = CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), CHILD_MENU_OK_DIALOG);
  f_okDialog->SetOpenSound(Define::SE::Information);
}

void HomeFooter::OpenStadiumLockedDialog() {
  EnableMenuTouch();
  if (f_stadiumLockedDialog != nullptr) return;
  f_stadiumLockedDialog = CreateChildMenu(AddTask(MakeTask<StadiumLockedDialog>()), CHILD_MENU_STADIUM_LOCKED);
  f_stadiumLockedDialog->SetOpenSound(Define::SE::Information);
}

void HomeFooter::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  // Until this is cleared, `OpenOKDialog` opens no other dialog and taps beside a panel are
  // ignored.
  if (childMenuNo == CHILD_MENU_OK_DIALOG) f_okDialog = nullptr;
}

// Touches

void HomeFooter::OnScreenTapped(const engine::Vector3&) {
  // Only for an open panel with nothing in front of it, neither a dialog nor the shop.
  if (!IsSubMenuOpened() || f_okDialog != nullptr || f_stadiumLockedDialog != nullptr || Screens().homeShop != nullptr) return;
  const int32_t groupNo = IsShopMenuOpened() ? GROUP_SHOP : GROUP_GAME;
  const TouchPanel& panel = *input()->touchPanel();
  const engine::Vector3 began = panel.GetBeganTouchPosition(TouchPanel::PositionType::Screen);
  // One beside the open menu closes it, unless the finger comes from the menu.
  const MenuSprite& menu = *BaseOf(groupNo);
  // Two points count: where the finger came down and where it is now. A drag from the panel to the
  // free area leaves it open, and so does a tap that ends outside the free area.
  if (menu.HitTest({began.x, began.y}, "raycast_menu") || !menu.HitTest(panel.GetTouchPointOnScreen(), "raycast_free")) return;
  // No button is involved that would make the sound, so it is played here.
  SOUND::SE().PLAY(Define::SE::Cancel);
  CloseSub(groupNo);
}

bool HomeFooter::HitTest() const {
  const TouchPanel* panel = input()->touchPanel();
  if (!panel->IsTouching()) return false;
  // Banners and rows count as well as the three bases.
  return std::ranges::any_of(f_sprites, [point = panel->GetTouchPointOnScreen()](const MenuSprites& sprites) {
    return std::ranges::any_of(sprites, [&point](const auto& sprite) { return sprite->HitTest(point); });
  });
}

// Order

void HomeFooter::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  for (const MenuSprites& sprites : f_sprites)
    for (const auto& sprite : sprites) sprite->SetRenderLayer(renderLayer);
}

void HomeFooter::ResetRenderLayer() { SetRenderLayer(Define::RENDER_LAYER_FOOTER); }

void HomeFooter::ResetDrawPriority() {
  BaseOf(GROUP_MAIN)->SetDrawPriority(Define::DRAW_PRIORITY_HOME_FOOTER);
  // This also takes back the higher priority that `OnOpened` gave to the base of the open panel.
  for (const int32_t groupNo : {GROUP_GAME, GROUP_SHOP})
    for (const auto& sprite : f_sprites[static_cast<size_t>(groupNo)]) sprite->SetDrawPriority(DRAW_PRIORITY_MENU);
}

}  // namespace Orvane
