/*
 * Runs the bar at the top of the screen: the counters for stamina, points and money, its buttons,
 * and a sub bar with a title and two side slots into which screens put their own sprites. Much of
 * it does nothing until OnMenuSpriteSet has built the counters and set f_ready. While the bar is
 * open OnUpdate follows the stamina; points and money count to new amounts when Update is called.
 * What a screen wants of a button is kept in f_buttonsEnabled, apart from what the sprite answers,
 * so that it outlasts a lock. TakeSubBar and ReturnSubBar let the sub bar be lent out and put
 * back.
 */
#include "screens/home/Header.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/Playing.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/home/HomeScreens.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::array<std::string_view, Header::SPRITE_NUM> LAYOUTS = {"MenuPrefabs/Subs/sub_common_header_main",
                                                                      "MenuPrefabs/Subs/sub_common_header_sub"};
// Indexed by Header::Button, so the order has to follow that enum.
constexpr std::array<std::string_view, static_cast<size_t>(Header::Button::Num)> BUTTONS = {"button_shop", "button_how_to_play",
                                                                               "button_filter", "button_reload"};
// Button::Num is not among them: it stands for all buttons and both slots, and would make
// EnableButton and DisableButton call themselves without end.
constexpr Header::Button ALL_BUTTONS[] = {Header::Button::Shop, Header::Button::PlayGuide, Header::Button::Filter, Header::Button::Reload};
constexpr engine::Vector3 OUT_OF_SIGHT{0, 5000, 0};
/// Before all screens.
constexpr int32_t PRIORITY = Task::DEFAULT_PRIORITY + 8192;

// The way is measured from currentValue and not from displayValue, which may still be on its way.
// From 120 to 100 the difference is -20.
void CountTo(UpDownValue& value, int32_t target) { value.Add(target - value.currentValue, target); }

}  // namespace

// Life

void Header::OnAwake() {
  Menu::OnAwake();
  SetName("Header");
  ChangeMenuType(MenuType::Header);
  SetPauseMask(PAUSE_MASK_SYSTEM);
  SetPriority(PRIORITY);
}

void Header::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
}

void Header::OnMenuSpriteSet() {
  std::ranges::copy(SetData(LAYOUTS, 0, Define::CONTROL_MASK_HEADER), f_menuSprites.begin());
  for (const auto& sprite : f_menuSprites) {
    sprite->SetExisted(false);
    sprite->PlayAnimation(ANIMATION_NAME_IDLE);
  }
  MenuSprite* main = f_menuSprites[SPRITE_MAIN];
  main->SetAttachMode(AttachMode::Top);
  f_menuSprites[SPRITE_SUB]->Hook(main->GetGameObject("null_sub"));
  for (const Button button : {Button::Shop, Button::PlayGuide, Button::Reload})
    main->SetButtonSound(+Define::SE::Decide, ButtonStatus::Decided, BUTTONS[static_cast<size_t>(button)]);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::HEADER_PLAY_GUIDE, *main, BUTTONS[static_cast<size_t>(Button::PlayGuide)]);
  ResetSaleGuideText();
  ResetRenderLayer();
  ResetDrawPriority();
  // Both side parts stay hidden until a slot is given a sprite.
  f_menuSprites[SPRITE_SUB]->Hide({f_left.part});
  f_menuSprites[SPRITE_SUB]->Hide({f_right.part});

  // The two stamina counters below start from the fields that this fills, so it has to come first.
  CalcStamina();
  constexpr auto POINT = Define::SE::PointConsume, GAIN = Define::SE::CoinGet, LOSS = Define::SE::CoinConsume;
  f_staminaValue.emplace(f_stamina, main, "text_value", "stamina", POINT, POINT);
  f_staminaStockValue.emplace(f_staminaStock, main, "text_value_stock", "stamina", POINT, POINT, true);
  f_pointValue.emplace(PlayerSave().home->point, main, "text_value", "point", POINT, POINT);
  f_freeMoneyValue.emplace(PlayerSave().freeGameMoney, main, "text_value", "free_money", GAIN, LOSS);
  f_chargedMoneyValue.emplace(PlayerSave().chargedGameMoney, main, "text_value", "charge_money", GAIN, LOSS);
  // Set only after the last counter exists, as UpdateValues reads them all without asking. The
  // calls after it need it set: SetTitle and DisableButton would otherwise leave the sprites
  // alone.
  f_ready = true;
  UpdateValues(true);
  // A title given while the layouts were loading was only remembered; here it reaches the text.
  SetTitle(f_title);
  DisableButton(Button::Num);
}

void Header::OnUpdate() {
  Menu::OnUpdate();
  // A closed bar neither counts nor runs down the delay of the sale guide.
  if (!f_mainOpened) return;
  CalcStamina();
  UpdateValues(false);
  UpdateSaleGuide();
}

// Opening and closing

void Header::Open() {
  // A call before the sprites are there is lost and not made up for later, so whoever opens the
  // bar must do so once it is ready.
  if (f_mainOpened || !f_ready) return;
  f_menuSprites[SPRITE_MAIN]->PlayAnimation({ANIMATION_NAME_OPEN, ANIMATION_NAME_WAIT});
  f_mainOpened = true;
}

void Header::Close(bool moreClosed) {
  if (!f_ready) return;
  // With moreClosed the first call only sets the mark and leaves the bar open; the second one in a
  // row closes it. A call without it closes at once and clears the mark.
  if (moreClosed && !std::exchange(f_mainMoreClosed, true)) return;
  f_mainMoreClosed = false;
  f_menuSprites[SPRITE_MAIN]->PlayAnimation(ANIMATION_NAME_CLOSE);
  f_mainOpened = false;
  Menu::Close(-1, 0, true);
}

void Header::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  // What screens have hooked in is given back only when group 0 has closed, so it stays in place
  // during the closing animation.
  if (groupNo != 0) return;
  RemoveHook();
  ResetRenderLayer();
  ResetDrawPriority();
}

void Header::Show(int32_t) {
  for (const auto& sprite : f_menuSprites) sprite->SetPosition({});
}

void Header::Hide(int32_t) {
  // Moved away instead of closed: f_mainOpened, the animations and the counters go on as before,
  // and Show needs only to set the position back.
  for (const auto& sprite : f_menuSprites) sprite->SetPosition(OUT_OF_SIGHT);
}

void Header::OpenSub() {
  if (f_subOpened || !f_ready) return;
  f_menuSprites[SPRITE_SUB]->PlayAnimation({ANIMATION_NAME_OPEN, ANIMATION_NAME_WAIT});
  f_subOpened = true;
}

void Header::OpenSub(std::string_view titleText) {
  if (!titleText.empty()) SetTitle(titleText);
  OpenSub();
}

void Header::CloseSub() {
  // A sub bar that is not open plays no closing animation. f_subOpened can be true only once the
  // sprites exist, so f_ready need not be asked here.
  if (!std::exchange(f_subOpened, false)) return;
  f_menuSprites[SPRITE_SUB]->PlayAnimation(ANIMATION_NAME_CLOSE);
}

void Header::SetTitle(std::string_view titleText) {
  f_title = titleText;
  if (f_ready) f_menuSprites[SPRITE_SUB]->SetText(f_title, "text_subtitle");
}

// What the player owns

void Header::CalcStamina() {
  const int32_t stamina = PlayerSave().home->stamina();
  f_stamina = std::min(stamina, STAMINA_MAX);
  f_staminaStock = stamina - STAMINA_MAX;
}

void Header::CountStamina() {
  CountTo(*f_staminaValue, f_stamina);
  CountTo(*f_staminaStockValue, f_staminaStock);
}

void Header::Update() {
  if (!f_ready) return;
  CalcStamina();
  CountStamina();
  CountTo(*f_pointValue, PlayerSave().home->point);
  CountTo(*f_freeMoneyValue, PlayerSave().freeGameMoney);
  CountTo(*f_chargedMoneyValue, PlayerSave().chargedGameMoney);
  // Forced, so the part beside the stamina is set anew even if its mode is the same.
  UpdateValues(true);
}

// Counts the stamina like Update, but without a sound. The sounds are taken away before counting
// begins and put back after one unforced step; points and money are not touched.
void Header::UpdateStaminaBattleCancel() {
  if (!f_ready) return;
  const auto setSound = [this](Define::SE sound) {
    for (auto* value : {&f_staminaValue, &f_staminaStockValue}) (*value)->upSound = (*value)->downSound = sound;
  };
  setSound(Define::SE::None);
  CalcStamina();
  CountStamina();
  f_staminaValue->Update(false);
  UpdateStaminaStock(false);
  setSound(Define::SE::PointConsume);
}

void Header::UpdateValues(bool forced) {
  f_staminaValue->Update(forced);
  UpdateStaminaStock(forced);
  for (auto* value : {&f_pointValue, &f_freeMoneyValue, &f_chargedMoneyValue}) (*value)->Update(forced);
}

void Header::UpdateStaminaStock(bool forced) {
  f_staminaStockValue->Update(forced);
  // Judged by what is seen: the numbers may still be counting.
  const int32_t stamina = f_staminaValue->displayValue, stock = f_staminaStockValue->displayValue;
  using Mode = StaminStockDisplayMode;
  // The two counters run separately, so the bar can already look full while the stock still shows
  // less than nothing. Until the stock has caught up, the part shown before stays.
  if (stamina >= STAMINA_MAX && stock < 0) return;
  // Below the maximum the time to the next recovery is shown, at exactly the maximum the word for
  // full, and above it the stock.
  const Mode mode = stamina < STAMINA_MAX ? Mode::RecoveryTime : stock == 0 ? Mode::StockMax : Mode::Stock;
  const bool changed = mode != f_staminStockDisplayMode || forced;
  if (changed) ShowStaminaStock(mode);
  if (mode == Mode::RecoveryTime) UpdateRecoveryTime(changed);
}

void Header::ShowStaminaStock(StaminStockDisplayMode mode) {
  f_staminStockDisplayMode = mode;
  using Mode = StaminStockDisplayMode;
  constexpr std::pair<Mode, std::string_view> PARTS[] = {
      {Mode::Stock, "text_value_stock"}, {Mode::StockMax, "text_value_max"}, {Mode::RecoveryTime, "text_time"}};
  // Exactly one of the three parts is shown; the others are hidden in the same pass.
  for (const auto& [shownIn, part] : PARTS) f_menuSprites[SPRITE_MAIN]->SetShown(shownIn == mode, {part, "stamina"});
}

void Header::UpdateRecoveryTime(bool forced) {
  // The text is renewed every tenth tick, or at once when the mode has just changed, so that no
  // old time shows up. 125 seconds give 2:05, and a negative rest gives 0:00.
  if (GetPhaseTime() % 10 == 0 || forced) {
    const int32_t seconds = std::max(0, PlayerSave().home->staminaRecoveryRemaningTime);
    f_menuSprites[SPRITE_MAIN]->SetText(engine::FormatText("{0}:{1:D2}", seconds / 60, seconds % 60), {"text_time", "stamina"});
  }
  // This is where stamina that recovers by itself gets into the counters: OnUpdate works out
  // f_stamina on each tick, and a difference starts the counting.
  if (f_stamina != f_staminaValue->currentValue) CountStamina();
}

engine::Vector3 Header::GetPositionOfStaminaIcon() const {
  return f_menuSprites[SPRITE_MAIN]->GetGameObject("null_effect_stamina")->position();
}

engine::Vector3 Header::GetPositionOfMoneyIcon() const {
  return f_menuSprites[SPRITE_MAIN]->GetGameObject("null_effect_money")->position();
}

// Buttons

void Header::EnableButton(Button button) {
  // A button that may not be enabled is actively disabled, here and in the checks below, so an
  // earlier wish does not come back when a lock ends.
  if (!Flags().tutorialFinished) return DisableButton(button);
  if (button == Button::Num) {
    for (const Button each : ALL_BUTTONS) EnableButton(each);
    EnableLeftButton();
    EnableRightButton();
    return;
  }
  if (button == Button::Shop && (!Flags().realMoneyShopReleased || HomeScreens::COMMON.realMoneyShop == nullptr))
    return DisableButton(button);
  // Without an entry on the stack there is nothing to open. OnPlayGuideShow therefore asks again
  // once the button is shown.
  if (button == Button::PlayGuide && f_playGuideContentIDStack.empty()) return DisableButton(button);
  if (!f_ready) return;
  // The wish is noted even under a lock; the sprite itself follows when OnLocked ends the lock.
  f_buttonsEnabled[button] = true;
  if (!IsLocked()) Answer(button, true);
}

void Header::DisableButton(Button button) {
  if (button == Button::Num) {
    for (const Button each : ALL_BUTTONS) DisableButton(each);
    DisableLeftButton();
    DisableRightButton();
    return;
  }
  f_buttonsEnabled[button] = false;
  Answer(button, false);
}

void Header::Answer(Button button, bool answers) {
  if (!f_ready) return;
  MenuSprite& main = *f_menuSprites[SPRITE_MAIN];
  const std::string_view name = BUTTONS[static_cast<size_t>(button)];
  answers ? main.EnableButton(name) : main.DisableButton(name);
  // Enabling and validity are changed together, so the two never disagree for a button that goes
  // through here.
  main.InvalidateButton(!answers, name);
}

void Header::OnLocked(bool locked) {
  Menu::OnLocked(locked);
  // A lock silences the sprites but leaves f_buttonsEnabled alone. At its end each wished button
  // goes through EnableButton, so the conditions of tutorial, shop and guide are checked again and
  // not just restored.
  for (const Button each : ALL_BUTTONS) locked ? Answer(each, false) : f_buttonsEnabled[each] ? EnableButton(each) : DisableButton(each);
  for (Slot* slot : {&f_left, &f_right})
    if (locked || slot->enabled) slot->Answer(!locked);
}

bool Header::IsButtonEnabled(Button button) const {
  return !f_ready || f_menuSprites[SPRITE_MAIN]->IsButtonEnabled(BUTTONS[static_cast<size_t>(button)]);
}
bool Header::IsButtonDecided(Button button) const {
  return f_ready && f_menuSprites[SPRITE_MAIN]->IsButtonDecided(BUTTONS[static_cast<size_t>(button)]);
}
bool Header::IsButtonDecidedEnd(Button button) const {
  return f_ready && f_menuSprites[SPRITE_MAIN]->IsButtonDecidedEnd(BUTTONS[static_cast<size_t>(button)]);
}

void Header::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  // While the menu of all functions lies over the screen the header's buttons have no effect.
  if (Work().overMenuSprite->IsShown()) return;
  if (buttonName == BUTTONS[static_cast<size_t>(Button::Shop)]) CallRealMoneyShop(true);
  if (buttonName == BUTTONS[static_cast<size_t>(Button::PlayGuide)]) CallPlayGuide();
}

void Header::CallRealMoneyShop(bool openLimit, Callback exitCallback) {
  // One shop at a time, and only if somebody has registered how to make one. When it returns here
  // the exit callback is dropped without being called.
  if (Screens().realMoneyShop != nullptr || HomeScreens::COMMON.realMoneyShop == nullptr) return;
  f_realMoneyShopExitCallback = std::move(exitCallback);
  CreateChildMenu(HomeScreens::COMMON.realMoneyShop(*this, openLimit), CHILD_MENU_REAL_MONEY_SHOP);
}

void Header::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_PLAY_GUIDE) {
    // CallPlayGuide refuses to open a guide while this pointer is set, so it has to be cleared for
    // the next one.
    f_playGuide = nullptr;
    Work().main->Signal(Define::SIGNAL_PLAYGUIDE_END);
  }
  if (childMenuNo != CHILD_MENU_REAL_MONEY_SHOP) return;
  std::exchange(f_realMoneyShopExitCallback, {})();
  Screens().realMoneyShop = nullptr;
}

bool Header::HitTest() const {
  const TouchPanel* panel = input()->touchPanel();
  if (!f_ready || !panel->IsTouching()) return false;
  const engine::Vector3 point = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
  // True for a touch on either bar, whether or not a button lies there.
  return std::ranges::any_of(f_menuSprites, [&point](const auto& sprite) { return sprite->HitTest({point.x, point.y}); });
}

void Header::Slot::Set(Header& header, MenuSprite* menuSprite) {
  // The first sprite keeps the slot: another one is refused until Reset or Take has emptied it.
  // Before the header is ready the sprite is not remembered either.
  if (sprite != nullptr || !header.f_ready) return;
  sprite = menuSprite;
  MenuSprite& sub = *header.f_menuSprites[SPRITE_SUB];
  sprite->Hook(sub.GetGameObject(part));
  sprite->SetRenderLayer(sub.GetRenderLayer());
  sprite->SetDrawPriority(PRIORITY_BUTTON);
  sprite->SetExisted(false);
  sub.Show({part});
}

void Header::Slot::Reset(Header& header) {
  // The sprite of a screen that ends goes with it.
  const Task* caller = taskManager()->GetCurrentTask();
  // If the running task is the one that is ending, its sprite is left alone and only the pointer
  // is dropped. Otherwise the sprite is unhooked and goes back to its screen.
  if (sprite != nullptr && (caller == nullptr || !caller->IsExited())) {
    sprite->SetExisted(true);
    sprite->Hook(nullptr);
  }
  sprite = nullptr;
  if (header.f_ready) header.f_menuSprites[SPRITE_SUB]->Hide({part});
}

void Header::Slot::Enable(const Header& header, bool enable) {
  enabled = enable;
  // Switching off works at once even under a lock; switching on is only noted then and carried out
  // by OnLocked.
  if (!enable || !header.IsLocked()) Answer(enable);
}

void Header::Slot::Answer(bool answers) {
  if (sprite == nullptr) return;
  answers ? sprite->EnableButton() : sprite->DisableButton();
  sprite->InvalidateButton(!answers);
}

Header::Guest Header::Slot::Take(const Header& header) {
  // Lends the slot's contents out without unhooking the sprite or hiding its part. Because the
  // slot is empty afterwards, Set accepts the sprite of the next screen.
  return {std::exchange(sprite, nullptr), header.f_ready && header.f_menuSprites[SPRITE_SUB]->IsShown({part}), enabled};
}

void Header::Slot::Return(Header& header, const Guest& guest) {
  // The sprite is put in directly and not through Set, since Take never unhooked it. The part is
  // shown only if it was before and the sprite is still there.
  sprite = guest.sprite;
  if (header.f_ready) header.ShowSubPart(guest.shown && sprite != nullptr, part);
  Enable(header, guest.enabled);
}

Header::SubBar Header::TakeSubBar() {
  // The two slots and the list of hooked sprites are emptied by this, while title and opened state
  // are only copied. The borrower can then fill the sub bar without touching what belongs to the
  // other screen.
  return {f_title, f_subOpened, f_left.Take(*this), f_right.Take(*this), std::exchange(f_hookedMenuSpriteList, {})};
}

void Header::ReturnSubBar(SubBar subBar) {
  // Brings the bar back to the state it was taken in; if it is in that state already, neither call
  // plays an animation.
  subBar.opened ? OpenSub() : CloseSub();
  SetTitle(subBar.title);
  f_left.Return(*this, subBar.left);
  f_right.Return(*this, subBar.right);
  f_hookedMenuSpriteList = std::move(subBar.hooked);
}

void Header::ShowSubPart(bool shown, std::string_view part) { f_menuSprites[SPRITE_SUB]->SetShown(shown, part); }

void Header::Hook(MenuSprite* menuSprite) {
  menuSprite->Hook(f_menuSprites[SPRITE_SUB]->GetGameObject("null_header"));
  // A sprite that is hooked in again is attached anew but listed once, so RemoveHook gives it back
  // a single time.
  if (std::ranges::any_of(f_hookedMenuSpriteList, [menuSprite](const auto& sprite) { return sprite == menuSprite; })) return;
  menuSprite->SetExisted(false);
  f_hookedMenuSpriteList.emplace_back(menuSprite);
}

void Header::RemoveHook() {
  // The list is emptied before the first sprite is given back, and entries that have become null
  // in the meantime are passed over.
  for (const auto& sprite : std::exchange(f_hookedMenuSpriteList, {})) {
    if (sprite == nullptr) continue;
    sprite->SetExisted(true);
    sprite->Hook(nullptr);
  }
}

// How to play

void Header::ShowPlayGuideButton(int32_t playGuideContentID) {
  // The newest entry decides which guide the button opens; those below come back when it is
  // hidden. An ID of -1 on top keeps the button away for that screen.
  f_playGuideContentIDStack.push_back(playGuideContentID);
  UpdatePlayGuide();
}

void Header::HidePlayGuideButton(int32_t playGuideContentID) {
  // The next screen may have begun before this one ends.
  const auto last = std::ranges::find(f_playGuideContentIDStack.rbegin(), f_playGuideContentIDStack.rend(), playGuideContentID);
  // A reverse iterator's base lies one place behind its element, hence the step back. With 4 and 9
  // on the stack, hiding 4 finds index 0 with base 1, erases index 0 and leaves 9 on top for the
  // screen that has already begun. An ID that is not there changes nothing.
  if (last != f_playGuideContentIDStack.rend()) f_playGuideContentIDStack.erase(std::prev(last.base()));
  UpdatePlayGuide();
}

void Header::ResetPlayGuide() { f_playGuideContentIDStack.clear(); }

void Header::UpdatePlayGuide() {
  if (!f_ready) return;
  // At most one timer is pending: an older one is called off before a new one can be set,
  // otherwise it could show the button for an entry that is gone. -1 means that none is pending.
  CancelTimerEvent(std::exchange(f_playGuideShowTimerEventID, -1));
  // Hidden first in every case, even if another guide follows, so the button comes back only
  // through OnPlayGuideShow.
  f_menuSprites[SPRITE_MAIN]->Hide(BUTTONS[static_cast<size_t>(Button::PlayGuide)]);
  if (f_playGuideContentIDStack.empty() || f_playGuideContentIDStack.back() == -1 || HomeScreens::COMMON.playGuide == nullptr)
    return;
  f_playGuideShowTimerEventID = EntryTimerEvent([this] { OnPlayGuideShow(); }, 1);
}

/// The button comes once the screen has come to rest.
void Header::OnPlayGuideShow() {
  f_playGuideShowTimerEventID = -1;
  const Wipe *wipe = Work().wipe, *homeWipe = Work().homeWipe;
  // Without a wipe, or with neither home nor a match there, it gives up without a new timer; the
  // next UpdatePlayGuide starts again.
  if (wipe == nullptr || (homeWipe == nullptr && Playing().game == nullptr)) return;
  // During a match the wipe of the home is not asked, and it may be null then. The order of the
  // condition keeps it from being read.
  const bool covered = wipe->IsPlaying() || (Playing().game == nullptr && homeWipe->IsPlaying());
  if (covered || resourceLoader()->IsLoading(nullptr)) {
    // Tries again with the same short timer until nothing covers the screen and nothing is loading
    // any more.
    f_playGuideShowTimerEventID = EntryTimerEvent([this] { OnPlayGuideShow(); }, 1);
    return;
  }
  f_menuSprites[SPRITE_MAIN]->Show(BUTTONS[static_cast<size_t>(Button::PlayGuide)]);
  // While there was nothing to read, nobody could wake it.
  EnableButton(Button::PlayGuide);
}

void Header::CallPlayGuide() {
  if (f_playGuide != nullptr || f_playGuideContentIDStack.empty() || HomeScreens::COMMON.playGuide == nullptr) return;
  // The guide of the topmost entry is opened, so it fits the screen that asked last.
  f_playGuide = CreateChildMenu(HomeScreens::COMMON.playGuide(*this, f_playGuideContentIDStack.back()), CHILD_MENU_PLAY_GUIDE);
}

// Sales and news

void Header::UpdateSaleGuide() {
  const Home* home = Screens().home;
  const bool idle = home != nullptr && home->CanBackKeyReaction();
  // Counts down by one for each update in which the home could react to the back key. A single
  // update in which it cannot starts the full delay again, so the guide appears only after an
  // unbroken rest.
  f_saleGuideDelayTime = idle ? std::max(0, f_saleGuideDelayTime - 1) : SALE_GUIDE_DELAY;
  const bool onSale = Flags().tutorialFinished && Flags().realMoneyShopOnSale && Flags().realMoneyShopReleased;
  f_menuSprites[SPRITE_MAIN]->SetShown(onSale && f_saleGuideDelayTime == 0, "guide");
}

void Header::SetSaleGuideText(std::string_view saleGuideText) {
  f_menuSprites[SPRITE_MAIN]->SetText(saleGuideText, {"text_guide", "guide"});
}
void Header::ResetSaleGuideText() { SetSaleGuideText(Data::GetText("SHOP_REALMONEY_SALE_GUIDE", true)); }
void Header::ShowNotifyMark() { f_menuSprites[SPRITE_MAIN]->SetShown(Flags().tutorialFinished, "notice"); }
void Header::HideNotifyMark() { f_menuSprites[SPRITE_MAIN]->Hide("notice"); }

// Order

void Header::SetRenderLayer(int32_t renderLayer) {
  // The slots' sprites go along with the two bars. Empty slots and sprites that are not loaded yet
  // are null and are passed over, so this may be called before the header is ready.
  for (const auto& sprite : {f_menuSprites[SPRITE_MAIN], f_menuSprites[SPRITE_SUB], f_left.sprite, f_right.sprite})
    if (sprite != nullptr) sprite->SetRenderLayer(renderLayer);
}

int32_t Header::GetRenderLayer() const {
  return f_ready ? f_menuSprites[SPRITE_MAIN]->GetRenderLayer() : GetDefaultRenderLayer(MenuType::Header);
}

void Header::ResetDrawPriority() {
  // Sets main bar, sub bar and slots back to their own priorities, which matters after a screen
  // has moved them. OnClosed does this after the hooked sprites have been given back.
  const std::pair<MenuSprite*, int32_t> priorities[] = {{f_menuSprites[SPRITE_MAIN], PRIORITY_MAIN}, {f_menuSprites[SPRITE_SUB], PRIORITY_SUB},
                                                        {f_left.sprite, PRIORITY_BUTTON}, {f_right.sprite, PRIORITY_BUTTON}};
  for (const auto& [sprite, priority] : priorities)
    if (sprite != nullptr) sprite->SetDrawPriority(priority);
}

}  // namespace Orvane
