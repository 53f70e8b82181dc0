/*
 * Carries out widget operations on a layout by finding the widgets in its registry and calling the
 * matching method on them. Setters pass a small lambda to Each or EachOf, which run it on the
 * widgets selected by a part address. Questions go through Ask, which also needs an answer for
 * when nobody can be asked, and counts read the registry's lists. The registry is fetched anew
 * with GetMenuSpriteInfo on each call and nothing is remembered here, so without one the setters
 * do nothing and the questions give their default.
 */
#include "ui/MenuWidgets.h"

#include "ui/BaseMenuSprite.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"
#include "ui/UIInputField.h"
#include "ui/UIPinHole.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UIToggle.h"

#include <algorithm>

namespace Orvane {

template <class T, class F>
void MenuWidgets::Each(const PartAddress& address, F f) const {
  EachOf<T>(address, f);
}
// Answer is deduced from `none`, so that argument fixes the type of the result as well as its
// default: false makes it a bool, 0 an int, 0.0f a float. A caller who gets `none` back can't tell
// a missing registry from a widget that really answered so.
template <class T, class Answer, class F>
Answer MenuWidgets::Ask(const PartAddress& address, Answer none, F ask) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return none;
  // Else `none` would pass for a true answer.
  info->Expect({T::TYPE}, address);
  return AskWidgets<T>(info->GetList(T::TYPE, address), none, ask);
}
template <class T>
int32_t MenuWidgets::Count() const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  // Without a registry the count is 0, as for a layout with no such widget. GetList's result is
  // dereferenced at once, so it must be non-null even for a kind that has no widgets.
  return info != nullptr ? static_cast<int32_t>(info->GetList(T::TYPE)->size()) : 0;
}
// The fold runs left to right, so EachOf<UIButton, UIToggle> finishes the buttons before it starts
// on the toggles; the template arguments set the order, not the layout. One `f` has to accept all
// listed kinds, either through a shared type such as ControlWidget or as a generic lambda compiled
// for each kind.
template <class... T, class F>
void MenuWidgets::EachOf(const PartAddress& address, F f) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return;
  info->Expect({T::TYPE...}, address);
  (ForWidgets<T>(info->GetList(T::TYPE, address), f), ...);
}

namespace {

// Both conditions are needed: the button's events are on and its object is active in the scene,
// parents included. Hiding a parent is therefore enough to silence the touch questions below.
bool IsActive(const UIButton& button) { return button.IsEnabledEvent() && button.sceneObject()->activeInHierarchy(); }

// Reduces the button's flags to one status. Where several hold at once the order of the tests
// decides: with IsDowned and IsTouched both true the answer is Downed. The outed state has no test
// here, so alone it comes out as Normal, and IsButtonOuted has to be asked for it.
ButtonStatus StatusOf(const UIButton& button) {
  // Tested first, so a disabled or hidden button is Normal even if IsDecided holds.
  // IsButtonDecided can say true for that same button.
  if (!IsActive(button)) return ButtonStatus::Normal;
  if (button.IsDecided()) return ButtonStatus::Decided;
  if (button.IsDecidedEnd()) return ButtonStatus::DecidedEnd;
  if (button.IsDowned()) return ButtonStatus::Downed;
  if (button.IsTouched()) return ButtonStatus::Touched;
  if (button.IsCanceled()) return ButtonStatus::Canceled;
  return button.IsRepeatTouched() ? ButtonStatus::RepeatTouched : ButtonStatus::Normal;
}

}  // namespace

// Buttons

bool MenuWidgets::IsButtonEnabled(const PartAddress& address) const { return Ask<UIButton>(address, false, IsActive); }
void MenuWidgets::EnableButton(const PartAddress& address) {
  Each<UIButton>(address, [](UIButton& button) { button.EnableEvent(); });
}
void MenuWidgets::DisableButton(const PartAddress& address) {
  Each<UIButton>(address, [](UIButton& button) { button.DisableEvent(); });
}
// True calls Disable and false calls Enable, so the flag runs opposite to the widget's methods.
// The event switch that DisableButton uses isn't touched.
void MenuWidgets::InvalidateButton(Switch invalidated, const PartAddress& address) {
  Each<UIButton>(address, [invalidated](UIButton& button) { invalidated ? button.Disable() : button.Enable(); });
}
// Reads IsEnabled, which goes with greying, and not IsEnabledEvent. A button can thus be
// invalidated here while IsButtonEnabled still says true.
bool MenuWidgets::IsButtonInvalidated(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return !button.IsEnabled(); });
}
// The press counts only while the button is active, so one hidden in mid-press stops reporting it
// at once.
bool MenuWidgets::IsButtonDowned(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return IsActive(button) && button.IsDowned(); });
}
bool MenuWidgets::IsButtonTouched(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return IsActive(button) && button.IsTouched(); });
}
bool MenuWidgets::IsButtonCanceled(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return IsActive(button) && button.IsCanceled(); });
}
bool MenuWidgets::IsButtonRepeatTouched(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return IsActive(button) && button.IsRepeatTouched(); });
}
bool MenuWidgets::IsButtonOuted(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return IsActive(button) && button.IsOuted(); });
}
// Unlike the touch questions this doesn't ask IsActive, so a decision can still be read after the
// button has been disabled or hidden.
bool MenuWidgets::IsButtonDecided(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return button.IsDecided(); });
}
// Also read without IsActive. If IsDecided holds at the same time, this says true while
// GetButtonStatus says Decided.
bool MenuWidgets::IsButtonDecidedEnd(const PartAddress& address) const {
  return Ask<UIButton>(address, false, [](const UIButton& button) { return button.IsDecidedEnd(); });
}
void MenuWidgets::SetButtonName(std::string_view name, const PartAddress& address) {
  Each<UIButton>(address, [name](UIButton& button) { button.SetName(name); });
}
void MenuWidgets::SetButtonStatus(ButtonStatus buttonStatus, const PartAddress& address) {
  Each<UIButton>(address, [buttonStatus](UIButton& button) { button.SetStatus(buttonStatus); });
}
// An idle button, an inactive one and a layout without a registry all give Normal; IsButtonEnabled
// helps to tell them apart.
ButtonStatus MenuWidgets::GetButtonStatus(const PartAddress& address) const {
  return Ask<UIButton>(address, ButtonStatus::Normal, StatusOf);
}
bool MenuWidgets::IsButtonAnimating(ButtonStatus buttonStatus, const PartAddress& address) const {
  return Ask<UIButton>(address, false, [buttonStatus](const UIButton& button) { return button.IsAnimating(buttonStatus); });
}
void MenuWidgets::SetButtonSound(const WidgetSound& sound, ButtonStatus buttonStatus, const PartAddress& address) {
  Each<UIButton>(address, [&](UIButton& button) { button.SetSound(sound, buttonStatus); });
}
// The trailing true picks the greyed state. A button that should sound in both states needs
// SetButtonSound as well.
void MenuWidgets::SetInvalidatedButtonSound(const WidgetSound& sound, ButtonStatus buttonStatus, const PartAddress& address) {
  Each<UIButton>(address, [&](UIButton& button) { button.SetSound(sound, buttonStatus, true); });
}
// Each call covers one status. The lambda captures by reference, which relies on Each running it
// before it returns.
void MenuWidgets::SetButtonCallback(const UIButton::ProcessCallback& onCallback, ButtonStatus buttonStatus,
                                    const PartAddress& address) {
  Each<UIButton>(address, [&](UIButton& button) { button.SetCallback(onCallback, buttonStatus); });
}
// Registers an observer under a number. An earlier entry with the same number, name and parent is
// looked up for removal first, so a repeated call replaces it instead of adding a second.
void MenuWidgets::SetButtonEventID(int32_t eventID, const UIButton::EventCollback& onCallback, const PartAddress& address) {
  MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return;
  Each<UIButton>(address, [&](UIButton& button) {
    // An address that selects everything makes entries without a name. Any other gives the
    // button's own: for a button called "ok" the key is the number, "ok" and address.parent.
    const std::string_view name = address.all() ? std::string_view() : std::string_view(button.name());
    // Has to come before the add: it searches with the values of the new entry and could otherwise
    // remove that one.
    button.RemoveEventInfo(button.FindEventInfo(eventID, name, address.parent));
    // Made per button rather than once for the selection, because it carries that button's name
    // and menu sprite.
    button.AddEventInfo(std::make_shared<ButtonEventInfo>(eventID, name, address.parent, button.GetMenuSprite()), onCallback);
  });
}
void MenuWidgets::SetSwitchImageNo(int32_t switchImageNo, const PartAddress& address) {
  Each<UIButton>(address, [switchImageNo](UIButton& button) { button.SetSwitchImageNo(switchImageNo); });
}
int32_t MenuWidgets::GetSwitchImageNo(const PartAddress& address) const {
  return Ask<UIButton>(address, 0, [](const UIButton& button) { return button.GetSwitchImageNo(); });
}
int32_t MenuWidgets::GetButtonTouchingTime(const PartAddress& address) const {
  return Ask<UIButton>(address, 0, [](const UIButton& button) { return button.GetTouchingTime(); });
}
void MenuWidgets::SetButtonColor(int32_t colorSetNo, const PartAddress& address) {
  Each<UIButton>(address, [colorSetNo](UIButton& button) { button.SetButtonColor(colorSetNo); });
}
int32_t MenuWidgets::GetButtonColor(const PartAddress& address) const {
  return Ask<UIButton>(address, 0, [](const UIButton& button) { return button.GetButtonColor(); });
}
void MenuWidgets::PauseButton(Switch paused, const PartAddress& address) {
  Each<UIButton>(address, [paused](UIButton& button) { button.Pause(paused); });
}
void MenuWidgets::SetButtonOperationMode(OperationMode operationMode, const PartAddress& address) {
  Each<UIButton>(address, [operationMode](UIButton& button) { button.SetOperationMode(operationMode); });
}
void MenuWidgets::SetButtonControlMask(uint32_t controlMask, const PartAddress& address) {
  Each<UIButton>(address, [controlMask](UIButton& button) { button.SetControlMask(controlMask); });
}
int32_t MenuWidgets::GetNumOfButtons() const { return Count<UIButton>(); }

// Gives the smallest rectangle around all selected buttons, active or not. One at 0, 0 and one at
// 5, -5, both 10 by 10, give right 15, top 10, x 0 and y -5, so the result is 15 by 15. With no
// button selected the default Rect comes back.
engine::Rect MenuWidgets::GetButtonRange(const PartAddress& address) const {
  bool found = false;
  engine::Rect range;
  Each<UIButton>(address, [&](const UIButton& button) {
    const engine::Rect next = button.GetRange();
    // The first range is taken whole, since merging it would pull the default Rect into the
    // result. std::exchange returns the old flag while setting it, so this happens once.
    if (!std::exchange(found, true)) {
      range = next;
      return;
    }
    // The far edges must be taken before x and y move. Joining x 5, width 10 with x 0, width 3
    // gives right 15; with x already lowered to 0 it would be 10.
    const float right = std::max(range.x + range.width, next.x + next.width),
                top = std::max(range.y + range.height, next.y + next.height);
    range.x = std::min(range.x, next.x);
    range.y = std::min(range.y, next.y);
    range.width = right - range.x;
    range.height = top - range.y;
  });
  return range;
}

// Toggles

void MenuWidgets::EnableToggle(const PartAddress& address) {
  Each<UIToggle>(address, [](UIToggle& toggle) { toggle.EnableEvent(); });
}
void MenuWidgets::DisableToggle(const PartAddress& address) {
  Each<UIToggle>(address, [](UIToggle& toggle) { toggle.DisableEvent(); });
}
void MenuWidgets::SetToggleName(std::string_view name, const PartAddress& address) {
  Each<UIToggle>(address, [name](UIToggle& toggle) { toggle.SetName(name); });
}
// Gives all selected toggles the same state; it neither flips them nor makes them exclude one
// another.
void MenuWidgets::SetToggle(Switch toggleOn, const PartAddress& address) {
  Each<UIToggle>(address, [toggleOn](UIToggle& toggle) { toggle.SetIsOn(toggleOn); });
}
bool MenuWidgets::IsToggleOn(const PartAddress& address) const {
  return Ask<UIToggle>(address, false, [](const UIToggle& toggle) { return toggle.isOn(); });
}
void MenuWidgets::SetToggleCallback(const UIToggle::ProcessCallback& onCallback, ToggleStatus toggleStatus,
                                    const PartAddress& address) {
  Each<UIToggle>(address, [&](UIToggle& toggle) { toggle.SetCallback(onCallback, toggleStatus); });
}
// SetSound goes by ButtonStatus for toggles too, so the status is converted first.
// SetToggleCallback passes its ToggleStatus on unconverted.
void MenuWidgets::SetToggleSound(const WidgetSound& sound, ToggleStatus toggleStatus, const PartAddress& address) {
  Each<UIToggle>(address, [&](UIToggle& toggle) { toggle.SetSound(sound, ToButtonStatus(toggleStatus)); });
}
void MenuWidgets::SetInvalidatedToggleSound(const WidgetSound& sound, ToggleStatus toggleStatus, const PartAddress& address) {
  Each<UIToggle>(address, [&](UIToggle& toggle) { toggle.SetSound(sound, ToButtonStatus(toggleStatus), true); });
}
void MenuWidgets::PauseToggle(Switch paused, const PartAddress& address) {
  Each<UIToggle>(address, [paused](UIToggle& toggle) { toggle.Pause(paused); });
}
void MenuWidgets::SetToggleOperationMode(OperationMode operationMode, const PartAddress& address) {
  Each<UIToggle>(address, [operationMode](UIToggle& toggle) { toggle.SetOperationMode(operationMode); });
}
void MenuWidgets::SetToggleControlMask(uint32_t controlMask, const PartAddress& address) {
  Each<UIToggle>(address, [controlMask](UIToggle& toggle) { toggle.SetControlMask(controlMask); });
}
int32_t MenuWidgets::GetNumOfToggles() const { return Count<UIToggle>(); }

// Sliders

void MenuWidgets::EnableSlider(const PartAddress& address) {
  Each<UISlider>(address, [](UISlider& slider) { slider.Enable(); });
}
// Sliders and input fields are switched with Enable and Disable, the pair that means greying on a
// button.
void MenuWidgets::DisableSlider(const PartAddress& address) {
  Each<UISlider>(address, [](UISlider& slider) { slider.Disable(); });
}
void MenuWidgets::SetSliderName(std::string_view name, const PartAddress& address) {
  Each<UISlider>(address, [name](UISlider& slider) { slider.SetName(name); });
}
void MenuWidgets::SetSliderValue(float value, const PartAddress& address) {
  Each<UISlider>(address, [value](UISlider& slider) { slider.SetValue(value); });
}
// The type of 0.0f matters: with a plain 0 Ask would return an int, and a slider at 0.75 would
// read as 0.
float MenuWidgets::GetSliderValue(const PartAddress& address) const {
  return Ask<UISlider>(address, 0.0f, [](const UISlider& slider) { return slider.GetValue(); });
}
void MenuWidgets::MoveSliderValue(float value, const MoveTiming& timing, const PartAddress& address) {
  Each<UISlider>(address, [&](UISlider& slider) { slider.MoveValue(value, timing); });
}
void MenuWidgets::CancelMoveSliderValue(const PartAddress& address) {
  Each<UISlider>(address, [](UISlider& slider) { slider.CancelMoveValue(); });
}
bool MenuWidgets::IsSliderValueMoving(const PartAddress& address) const {
  return Ask<UISlider>(address, false, [](const UISlider& slider) { return slider.IsValueMoving(); });
}
void MenuWidgets::SetSliderSteps(int32_t steps, const PartAddress& address) {
  Each<UISlider>(address, [steps](UISlider& slider) { slider.SetSteps(steps); });
}
int32_t MenuWidgets::GetSliderSteps(const PartAddress& address) const {
  return Ask<UISlider>(address, 0, [](const UISlider& slider) { return slider.GetSteps(); });
}
void MenuWidgets::SetSliderCallback(const UISlider::ProcessCallback& onCallback, const PartAddress& address) {
  Each<UISlider>(address, [&](UISlider& slider) { slider.SetValueChangedCallback(onCallback); });
}
void MenuWidgets::PauseSlider(Switch paused, const PartAddress& address) {
  Each<UISlider>(address, [paused](UISlider& slider) { slider.Pause(paused); });
}
void MenuWidgets::SetSliderOperationMode(OperationMode operationMode, const PartAddress& address) {
  Each<UISlider>(address, [operationMode](UISlider& slider) { slider.SetOperationMode(operationMode); });
}
void MenuWidgets::SetSliderControlMask(uint32_t controlMask, const PartAddress& address) {
  Each<UISlider>(address, [controlMask](UISlider& slider) { slider.SetControlMask(controlMask); });
}
int32_t MenuWidgets::GetNumOfSliders() const { return Count<UISlider>(); }

// Input fields

void MenuWidgets::EnableInputField(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.Enable(); });
}
void MenuWidgets::DisableInputField(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.Disable(); });
}
void MenuWidgets::SetInputFieldName(std::string_view name, const PartAddress& address) {
  Each<UIInputField>(address, [name](UIInputField& field) { field.SetName(name); });
}
void MenuWidgets::SetInputFieldText(std::string_view text, const PartAddress& address) {
  Each<UIInputField>(address, [text](UIInputField& field) { field.SetText(text); });
}
// The caller gets a string of its own, which later changes to the field don't affect. Without a
// registry it is empty.
std::string MenuWidgets::GetInputFieldText(const PartAddress& address) const {
  return Ask<UIInputField>(address, std::string(), [](const UIInputField& field) { return field.text(); });
}
void MenuWidgets::SetInputFieldLineType(InputFieldLineType lineType, const PartAddress& address) {
  Each<UIInputField>(address, [lineType](UIInputField& field) { field.SetLineType(lineType); });
}
InputFieldLineType MenuWidgets::GetInputFieldLineType(const PartAddress& address) const {
  return Ask<UIInputField>(address, InputFieldLineType::Single, [](const UIInputField& field) { return field.GetLineType(); });
}
void MenuWidgets::SetInputFieldContentType(InputFieldContentType contentType, const PartAddress& address) {
  Each<UIInputField>(address, [contentType](UIInputField& field) { field.SetContentType(contentType); });
}
InputFieldContentType MenuWidgets::GetInputFieldContentType(const PartAddress& address) const {
  return Ask<UIInputField>(address, InputFieldContentType::Standard,
                           [](const UIInputField& field) { return field.GetContentType(); });
}
void MenuWidgets::SetInputFieldKeyboardType(InputFieldKeyboardType keyboardType, const PartAddress& address) {
  Each<UIInputField>(address, [keyboardType](UIInputField& field) { field.SetKeyboardType(keyboardType); });
}
InputFieldKeyboardType MenuWidgets::GetInputFieldKeyboardType(const PartAddress& address) const {
  return Ask<UIInputField>(address, InputFieldKeyboardType::Default,
                           [](const UIInputField& field) { return field.GetKeyboardType(); });
}
// Assigned to the field's member directly, not through a setter, like the hidden input and
// read-only switches below.
void MenuWidgets::SetInputFieldCharacterLimit(int32_t characterLimit, const PartAddress& address) {
  Each<UIInputField>(address, [characterLimit](UIInputField& field) { field.characterLimit = characterLimit; });
}
int32_t MenuWidgets::GetInputFieldCharacterLimit(const PartAddress& address) const {
  return Ask<UIInputField>(address, 0, [](const UIInputField& field) { return field.characterLimit; });
}
void MenuWidgets::EnableInputFieldHiddenMobileInput(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.shouldHideMobileInput = true; });
}
void MenuWidgets::DisableInputFieldHiddenMobileInput(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.shouldHideMobileInput = false; });
}
void MenuWidgets::EnableInputFieldReadOnly(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.readOnly = true; });
}
void MenuWidgets::DisableInputFieldReadOnly(const PartAddress& address) {
  Each<UIInputField>(address, [](UIInputField& field) { field.readOnly = false; });
}
void MenuWidgets::SetInputFieldValidateCallBack(const UIInputField::ProcessValidateCallBack& onCallback,
                                                const PartAddress& address) {
  Each<UIInputField>(address, [&](UIInputField& field) { field.SetInputValidateCallBack(onCallback); });
}
void MenuWidgets::SetInputFieldEditEndCallback(const UIInputField::ProcessEditCallback& onCallback, const PartAddress& address) {
  Each<UIInputField>(address, [&](UIInputField& field) { field.SetEditEndCallback(onCallback); });
}
void MenuWidgets::SetInputFieldChangedValueCallback(const UIInputField::ProcessEditCallback& onCallback,
                                                    const PartAddress& address) {
  Each<UIInputField>(address, [&](UIInputField& field) { field.SetChangedValueCallback(onCallback); });
}
void MenuWidgets::PauseInputField(Switch paused, const PartAddress& address) {
  Each<UIInputField>(address, [paused](UIInputField& field) { field.Pause(paused); });
}
void MenuWidgets::SetInputFieldOperationMode(OperationMode operationMode, const PartAddress& address) {
  Each<UIInputField>(address, [operationMode](UIInputField& field) { field.SetOperationMode(operationMode); });
}
void MenuWidgets::SetInputFieldControlMask(uint32_t controlMask, const PartAddress& address) {
  Each<UIInputField>(address, [controlMask](UIInputField& field) { field.SetControlMask(controlMask); });
}
// Does for input fields what UpdateControl does for the other kinds. That one doesn't reach them,
// so a full update takes both calls.
void MenuWidgets::UpdateInputFieldControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) {
  Each<UIInputField>({}, [&](UIInputField& field) { field.UpdateControl(controlMask, functionDisabled, statusInvalidated); });
}
int32_t MenuWidgets::GetNumOfInputFields() const { return Count<UIInputField>(); }

// All kinds

void MenuWidgets::SetControlMask(uint32_t controlMask, const PartAddress& address) {
  // Input fields and pin holes aren't listed. UpdateControl names the same four kinds; a kind
  // added to one belongs in the other too.
  EachOf<UIButton, UIToggle, UIScrollView, UISlider>(
      address, [controlMask](ControlWidget& widget) { widget.SetControlMask(controlMask); });
}

void MenuWidgets::UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) {
  EachOf<UIButton, UIToggle, UIScrollView, UISlider>(
      {}, [&](ControlWidget& widget) { widget.UpdateControl(controlMask, functionDisabled, statusInvalidated); });
}

// Counts just the four kinds that UpdateControl reaches, so a layout holding only input fields or
// pin holes answers false.
bool MenuWidgets::HasControlComponent() const {
  return Count<UIButton>() + Count<UIToggle>() + Count<UISlider>() + Count<UIScrollView>() > 0;
}

// Needs two passes because the kinds are switched by different methods: buttons, toggles and
// scroll views by their events, sliders and input fields by Enable. Enable isn't called on
// buttons, as there it would belong to greying.
void MenuWidgets::EnableByOperationMode(OperationMode operationMode) {
  EachOf<UIButton, UIToggle, UIScrollView>({}, [](auto& widget) { widget.EnableEvent(); });
  EachOf<UISlider, UIInputField>({}, [](ControlWidget& widget) { widget.Enable(); });
}

// Mirrors EnableByOperationMode kind for kind. Change both together, or a kind could be switched
// off and not on again.
void MenuWidgets::DisableByOperationMode(OperationMode operationMode) {
  EachOf<UIButton, UIToggle, UIScrollView>({}, [](auto& widget) { widget.DisableEvent(); });
  EachOf<UISlider, UIInputField>({}, [](ControlWidget& widget) { widget.Disable(); });
}

void MenuWidgets::StoreWidgetControl() {
  EachOf<UIButton, UIToggle, UIScrollView, UISlider, UIInputField>({}, [](auto& widget) { widget.StoreControl(); });
}

// Has to list the same five kinds as StoreWidgetControl and to run after it; a kind missing here
// would be stored but not restored.
void MenuWidgets::RestoreWidgetControl() {
  EachOf<UIButton, UIToggle, UIScrollView, UISlider, UIInputField>({}, [](auto& widget) { widget.RestoreControl(); });
}

// The only method here that reaches pin holes. Input fields aren't included and need
// PauseInputField.
void MenuWidgets::PauseWidgets(bool paused) {
  EachOf<UIButton, UISlider, UIScrollView, UIToggle, UIPinHole>({}, [paused](auto& widget) { widget.Pause(paused); });
}

}  // namespace Orvane
