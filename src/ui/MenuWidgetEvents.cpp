/*
 * Carries what happens on widgets and on the touch panel to the hooks of a menu, and switches its
 * widgets on and off. `BindWidgets` puts the receivers on a sprite; those for buttons, sliders and
 * toggles go through `Report`, which asks `FindPlace` where the widget sits and lets `Tell` call
 * the hooks. `UpdateScreenTouch` follows taps and pinches from call to call by flags in the menu.
 * `Lock` and `Unlock` keep a list of owners and work through `DisableControl` and `EnableControl`,
 * which store and restore the widgets' own settings.
 */
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "ui/MenuHooks.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/ScreenStack.h"
#include "ui/UIButton.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UIToggle.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

// The button states `Normal`, `Outed` and `Canceled` get no receiver, and toggles report `Decided`
// alone.
void Menu::BindWidgets(MenuSprite& menuSprite) {
  // The type of `receive` picks, among the overloads of each name, the one that takes a
  // `UIButton*`. A target that is no button arrives there as null.
  const auto bind = [&](ButtonStatus status, void (Menu::*receive)(UIButton*)) {
    menuSprite.SetButtonCallback(
        UIButton::ProcessCallback::Weak(
            this, [this, receive](engine::RefTarget* button) { (this->*receive)(dynamic_cast<UIButton*>(button)); }),
        status);
  };
  bind(ButtonStatus::Downed, &Menu::OnButtonDowned);
  bind(ButtonStatus::Touched, &Menu::OnButtonTouched);
  bind(ButtonStatus::RepeatTouched, &Menu::OnButtonRepeatTouched);
  bind(ButtonStatus::Decided, &Menu::OnButtonDecided);
  bind(ButtonStatus::DecidedEnd, &Menu::OnButtonDecidedEnd);
  menuSprite.SetSliderCallback(UISlider::ProcessCallback::Weak(this, [this](UISlider* slider) { OnSliderValueChanged(slider); }));
  menuSprite.SetToggleCallback(UIToggle::ProcessCallback::Weak(this, [this](UIToggle* toggle) { OnToggleDecided(toggle); }),
                               ToggleStatus::Decided);
  menuSprite.SetScrollItemCallBack(
      OnScrollItemCallBack::Weak(this, [this](MenuSprite* item, int32_t index) { OnScrolling(item, index); }));
}

// Reports

template <class Widget>
Menu::WidgetPlace Menu::FindPlace(const Widget& widget) const {
  WidgetPlace place{std::string(widget.name())};
  BaseMenuSprite* sprite = widget.GetMenuSprite();
  if (sprite == nullptr) return place;
  if (const UIScrollView* list = sprite->GetScrollViewToBelong()) {
    place.inList = true;
    place.itemIndex = list->GetIndexOfItem(engine::Cast<MenuSprite>(sprite));
    // The search goes on with the sprite that holds the list, while the item survives as
    // `itemIndex`. A button on item 7 of a list whose sprite is third in group 2 gives item 7,
    // sprite 2, group 2.
    sprite = list->GetMenuSprite();
  }
  // The first group that holds the sprite wins; with none, `groupNo` keeps its starting value.
  for (const Group& group : f_groupInfoList) {
    const auto found = std::ranges::find_if(group->menuSprites, [sprite](const auto& entry) { return entry == sprite; });
    if (found == group->menuSprites.end()) continue;
    place.spriteIndex = static_cast<int32_t>(found - group->menuSprites.begin());
    place.groupNo = group->no;
    break;
  }
  return place;
}

template <class Widget, class Hook, class OfChild, class ListHook, class ListOfChild, class... More>
void Menu::Report(Widget* widget, Hook hook, OfChild ofChild, ListHook listHook, ListOfChild listOfChild, More... more) {
  if (widget == nullptr) return;
  const WidgetPlace place = FindPlace(*widget);
  const std::string_view name = place.name;
  // A list item is told even when no group holds its list; any other widget is passed over while
  // `groupNo` is -1. `name` points into `place`, so a hook that keeps it must copy the text.
  if (place.inList) {
    Tell(listHook, listOfChild, place.itemIndex, name, place.spriteIndex, place.groupNo, more...);
  } else if (place.groupNo != -1) {
    Tell(hook, ofChild, name, place.spriteIndex, place.groupNo, more...);
  }
}

namespace {
/// The hook among its namesakes.
using WidgetHook = void (Menu::*)(std::string_view, int32_t, int32_t);
using TouchedHook = void (Menu::*)(std::string_view, int32_t, int32_t, int32_t);
}  // namespace

void Menu::OnButtonDowned(UIButton* button) {
  Report(button, WidgetHook(&Menu::OnButtonDowned), &Menu::OnButtonDownedOfChildMenu, &Menu::OnScrollButtonDowned,
         &Menu::OnScrollButtonDownedOfChildMenu);
}

void Menu::OnButtonTouched(UIButton* button) {
  // `Report` checks for null too, but the touching time is read from the button before that call.
  if (button == nullptr) return;
  Report(button, TouchedHook(&Menu::OnButtonTouched), &Menu::OnButtonTouchedOfChildMenu, &Menu::OnScrollButtonTouched,
         &Menu::OnScrollButtonTouchedOfChildMenu, button->GetTouchingTime());
}

void Menu::OnButtonRepeatTouched(UIButton* button) {
  Report(button, WidgetHook(&Menu::OnButtonRepeatTouched), &Menu::OnButtonRepeatTouchedOfChildMenu,
         &Menu::OnScrollButtonRepeatTouched, &Menu::OnScrollButtonRepeatTouchedOfChildMenu);
}

void Menu::OnButtonDecided(UIButton* button) {
  // Set before the hooks run, and even for a null button or one that `Report` passes over.
  f_anyButtonDecided = true;
  if (button != nullptr) AddActionLog(this, button->name());
  Report(button, WidgetHook(&Menu::OnButtonDecided), &Menu::OnButtonDecidedOfChildMenu, &Menu::OnScrollButtonDecided,
         &Menu::OnScrollButtonDecidedOfChildMenu);
}

void Menu::OnButtonDecidedEnd(UIButton* button) {
  f_anyButtonDecidedEnd = true;
  Report(button, WidgetHook(&Menu::OnButtonDecidedEnd), &Menu::OnButtonDecidedEndOfChildMenu,
         &Menu::OnScrollButtonDecidedEnd, &Menu::OnScrollButtonDecidedEndOfChildMenu);
}

void Menu::OnSliderValueChanged(UISlider* slider) {
  Report(slider, WidgetHook(&Menu::OnSliderValueChanged), &Menu::OnSliderValueChangedOfChildMenu,
         &Menu::OnScrollSliderValueChanged, &Menu::OnScrollSliderValueChangedOfChildMenu);
}

void Menu::OnToggleDecided(UIToggle* toggle) {
  Report(toggle, WidgetHook(&Menu::OnToggleDecided), &Menu::OnToggleDecidedOfChildMenu, &Menu::OnScrollToggleDecided,
         &Menu::OnScrollToggleDecidedOfChildMenu);
}

// Looks up the sprite itself, not a list it belongs to, and tells the parent menu the group and
// this menu's own number. Without a parent, or with a sprite in no group, nothing happens.
void Menu::OnScrolling(MenuSprite* menuSprite, int32_t index) {
  for (const Group& group : f_groupInfoList) {
    if (std::ranges::none_of(group->menuSprites, [menuSprite](const auto& entry) { return entry == menuSprite; })) continue;
    if (Menu* parent = f_parent) parent->OnScrollingOfChildMenu(menuSprite, index, group->no, f_no);
    return;
  }
}

// The screen

bool Menu::CanScreenBeTapped() const {
  const auto moves = [](const Wipe* wipe) { return wipe != nullptr && wipe->IsPlaying(); };
  // A wipe that does not exist counts as standing still.
  return CanMenuTouch() && !moves(Work().wipe) && !moves(Work().homeWipe);
}

void Menu::UpdateScreenTouch() {
  if (ScreenStack::IsBehind(this)) {
    // Whatever finger goes up after the screen before it has come down there.
    f_tapBegan = false;
    // The pinch flag stays as it was, so a pinch that ended meanwhile is reported as ended on the
    // first call in front.
    return;
  }
  if (const TouchPanel* panel = input()->touchPanel()) {
    const engine::Vector3 position = panel->GetTouchPosition(TouchPanel::PositionType::View);
    switch (panel->GetTouchStatus()) {
      case TouchPanel::TouchStatus::Began:
        // A tap must be allowed both here and when the finger goes up: one begun during a wipe
        // does not count, even if the wipe is over by then.
        f_tapBegan = CanScreenBeTapped();
        OnScreenTouchBegan(position);
        break;
      case TouchPanel::TouchStatus::Moved:
      case TouchPanel::TouchStatus::Stationary: OnScreenTouching(position); break;
      case TouchPanel::TouchStatus::Ended:
        // The exchange stands first, so the flag is cleared whatever the other checks say.
        // `OnScreenTapped` comes before `OnScreenTouchEnded`.
        if (std::exchange(f_tapBegan, false) && panel->IsTapped() && CanScreenBeTapped()) OnScreenTapped(position);
        OnScreenTouchEnded(position);
        break;
      case TouchPanel::TouchStatus::Canceled:
      case TouchPanel::TouchStatus::Out: OnScreenTouchCanceled(position); break;
      case TouchPanel::TouchStatus::None: break;
    }
  }
  if (input()->IsPinching()) {
    // Kept in a field because the end is reported when the fingers no longer give a distance.
    // Distances 100 and 120, then none, give began 100, pinching 100, pinching 120, ended 120.
    f_lastPinchDistance = input()->GetPinchDistance();
    if (!std::exchange(f_pinchStarted, true)) OnPinchBegan(f_lastPinchDistance);
    OnPinching(f_lastPinchDistance);
  } else if (std::exchange(f_pinchStarted, false)) {
    OnPinchEnded(f_lastPinchDistance);
  }
}

// Switches

void Menu::EnableButton(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.EnableButton(); });
}

void Menu::DisableButton(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.DisableButton(); });
}

void Menu::EnableInputField(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.EnableInputField(); });
}

void Menu::DisableInputField(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.DisableInputField(); });
}

void Menu::EnableSlider(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.EnableSlider(); });
}

void Menu::DisableSlider(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.DisableSlider(); });
}

void Menu::EnableToggle(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.EnableToggle(); });
}

void Menu::DisableToggle(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.DisableToggle(); });
}

void Menu::EnableScroll(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.EnableScroll(); });
}

void Menu::DisableScroll(int32_t groupNo) {
  ForSprites(groupNo, [](MenuSprite& sprite) { sprite.DisableScroll(); });
}

void Menu::EnableControl(int32_t groupNo) {
  f_controlEnabled = true;
  // Stored settings are used up by one call, and the flag is one for the whole menu, not for a
  // group. So `groupNo` must be the one given to the `DisableControl` that stored them. Without
  // stored settings, all five kinds are switched on.
  if (std::exchange(f_controlStatusStored, false)) {
    ForSprites(groupNo, [](MenuSprite& sprite) { sprite.RestoreWidgetControl(); });
    return;
  }
  EnableButton(groupNo);
  EnableSlider(groupNo);
  EnableToggle(groupNo);
  EnableScroll(groupNo);
  EnableInputField(groupNo);
}

void Menu::DisableControl(int32_t groupNo, bool controlStatusStored) {
  f_controlEnabled = false;
  if (controlStatusStored) {
    f_controlStatusStored = true;
    // Must come before the switches below, or the stored settings would all be "off" and restoring
    // them would leave the widgets dead.
    ForSprites(groupNo, [](MenuSprite& sprite) { sprite.StoreWidgetControl(); });
  }
  DisableButton(groupNo);
  DisableSlider(groupNo);
  DisableToggle(groupNo);
  DisableScroll(groupNo);
  DisableInputField(groupNo);
}

// Without an owner the current task is taken. An owner is listed once however often it locks, so a
// single `Unlock` releases it.
void Menu::Lock(Task* owner) {
  if (owner == nullptr) owner = taskManager()->GetCurrentTask();
  if (owner == nullptr || std::find(f_lockOwnerList.begin(), f_lockOwnerList.end(), owner) != f_lockOwnerList.end()) return;
  f_lockOwnerList.emplace_back(owner);
  // Just the first owner disables the widgets. Doing it again for a second one would store
  // settings that are already off.
  if (f_lockOwnerList.size() == 1) OnLocked(true);
}

void Menu::Unlock(Task* owner) {
  if (owner == nullptr) owner = taskManager()->GetCurrentTask();
  // An owner that holds no lock changes nothing, so it cannot open a menu that others have locked.
  if (owner == nullptr || std::erase(f_lockOwnerList, owner) == 0) return;
  // Owners that ended without unlocking are dropped here: if A and B lock and A ends, `Unlock` by
  // B empties the list and opens the menu.
  std::erase_if(f_lockOwnerList, HasEnded);
  if (f_lockOwnerList.empty()) OnLocked(false);
}

void Menu::UnlockAll() {
  f_lockOwnerList.clear();
  // Runs even when nobody held a lock; with no stored settings, `EnableControl` then switches on
  // every kind.
  OnLocked(false);
}

// Locking stores the settings, so a widget that was off before the lock is off again after it.
void Menu::OnLocked(bool locked) { locked ? DisableControl(-1, true) : EnableControl(-1); }

// The cover comes from the work area, not from this menu, and `CanMenuTouch` is false while it is
// shown.
void Menu::DisableMenuTouch() {
  if (MenuSprite* cover = Work().overMenuSprite) cover->Show();
}

void Menu::EnableMenuTouch() {
  if (MenuSprite* cover = Work().overMenuSprite) cover->Hide();
}

bool Menu::CanMenuTouch() const {
  const MenuSprite* cover = Work().overMenuSprite;
  // A missing cover does not block touches.
  return (cover == nullptr || !cover->IsShown()) && !ExistsMenuOnTop() && !ScreenStack::IsBehind(this);
}

}  // namespace Orvane
