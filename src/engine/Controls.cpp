/*
 * Runs the shared behaviour of controls and the values of toggles, sliders and scroll bars.
 * Pointer handlers keep two flags, from which the state and so the colour of the target graphic
 * follow. Values go through one setter per control, which corrects them, shows them and then tells
 * listeners. Beside each value stands f_told, the last one that passed the setter;
 * HandleFieldsChanged uses it to replay a value that was written straight into the field.
 */
#include "engine/Controls.h"

#include "engine/Camera.h"
#include "engine/Enum.h"
#include "engine/World.h"

namespace engine {

std::span<const Field> ColorBlock::Fields() {
  static const Field fields[] = {FIELD(ColorBlock, normalColor),     FIELD(ColorBlock, highlightedColor),
                                 FIELD(ColorBlock, pressedColor),    FIELD(ColorBlock, disabledColor),
                                 FIELD(ColorBlock, colorMultiplier), FIELD(ColorBlock, fadeDuration)};
  return fields;
}

DEFINE_CLASS(Selectable, Component, "engine.Selectable", FIELD(Selectable, colors), FIELD(Selectable, targetGraphic),
             FIELD(Selectable, colorTransition), FIELD_NAMED(Selectable, f_interactable, "interactable"))
DEFINE_CLASS(ToggleGroup, Component, "engine.ToggleGroup", FIELD(ToggleGroup, allowSwitchOff))
DEFINE_CLASS(Toggle, Selectable, "engine.Toggle", FIELD(Toggle, graphic), FIELD_NAMED(Toggle, f_group, "group"),
             FIELD_NAMED(Toggle, f_isOn, "isOn"))
DEFINE_CLASS(Slider, Selectable, "engine.Slider", FIELD(Slider, fillRect), FIELD(Slider, handleRect),
             FIELD(Slider, direction), FIELD_NAMED(Slider, f_minValue, "minValue"),
             FIELD_NAMED(Slider, f_maxValue, "maxValue"), FIELD_NAMED(Slider, f_wholeNumbers, "wholeNumbers"),
             FIELD_NAMED(Slider, f_value, "value"))
DEFINE_CLASS(Scrollbar, Selectable, "engine.Scrollbar", FIELD(Scrollbar, handleRect), FIELD(Scrollbar, direction),
             FIELD(Scrollbar, numberOfSteps), FIELD_NAMED(Scrollbar, f_value, "value"),
             FIELD_NAMED(Scrollbar, f_size, "size"))

// Selectable

void Selectable::SetInteractable(bool interactable) {
  if (f_interactable == interactable) return;
  f_interactable = interactable;
  UpdateState();
}

SelectionState Selectable::currentState() const {
  // The order is the priority: disabled beats pressed, and pressed beats highlighted. A finger
  // that slides off while held gives Normal, and Pressed again on its return, because f_pressed
  // outlasts the exit.
  if (!f_interactable) return SelectionState::Disabled;
  if (IsPressed()) return SelectionState::Pressed;
  return f_inside ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::DoStateTransition(SelectionState state, bool instant) {
  Graphic* target = targetGraphic;
  if (!colorTransition || target == nullptr || !sceneObject()->activeInHierarchy()) return;
  // Must keep the order of SelectionState, whose number is the index: Pressed is 2 and takes the
  // third colour.
  const Color wanted[] = {colors.normalColor, colors.highlightedColor, colors.pressedColor, colors.disabledColor};
  target->CrossFadeColor(wanted[+state] * colors.colorMultiplier, instant ? 0 : colors.fadeDuration);
}

void Selectable::OnPointerDown(const PointerEvent&) {
  f_pressed = true;
  UpdateState();
}
void Selectable::OnPointerUp(const PointerEvent&) {
  f_pressed = false;
  UpdateState();
}
void Selectable::OnPointerEnter(const PointerEvent&) {
  f_inside = true;
  UpdateState();
}
void Selectable::OnPointerExit(const PointerEvent&) {
  f_inside = false;
  UpdateState();
}
void Selectable::HandleEnable() { UpdateState(true); }
// Without this, a press held while the control goes off would still count in HandleEnable, which
// derives the state from these flags.
void Selectable::HandleDisable() { f_pressed = f_inside = false; }

// Toggle

void ToggleGroup::Register(Toggle* toggle) {
  // Taking the toggle out before adding it keeps it in the list once, however often it registers.
  // Dead references go in the same pass.
  std::erase_if(f_toggles, [&](const Ref<Toggle>& t) { return !t || t == toggle; });
  f_toggles.emplace_back(toggle);
}
void ToggleGroup::Unregister(Toggle* toggle) {
  std::erase_if(f_toggles, [&](const Ref<Toggle>& t) { return !t || t == toggle; });
}
void ToggleGroup::NotifyOn(Toggle* toggle) {
  // Works on a copy, since SetIsOn runs callbacks that may register or unregister toggles and so
  // change f_toggles during the loop.
  const auto toggles = f_toggles;
  for (const Ref<Toggle>& other : toggles)
    if (other && other != toggle) other->SetIsOn(false);
}
bool ToggleGroup::AnyTogglesOn() const {
  return std::ranges::any_of(f_toggles, [](const Ref<Toggle>& t) { return t && t->isOn(); });
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (f_group) f_group->Unregister(this);
  f_group = group;
  // A toggle that is not active just remembers its group; HandleEnable registers it later.
  if (group == nullptr || !isActiveAndEnabled()) return;
  group->Register(this);
  if (f_isOn) group->NotifyOn(this);
}

void Toggle::SetIsOn(bool on, bool notify) {
  if (f_isOn == on) return;
  // The last one of a group that needs a choice stays on.
  if (!on && f_group && isActiveAndEnabled() && !f_group->allowSwitchOff) {
    // Goes off on trial, so that AnyTogglesOn counts just the others. With A on and B off, a click
    // on A finds no other and A stays on. A click on B turns B on first, so A finds B and may go
    // off.
    f_isOn = false;
    if (!f_group->AnyTogglesOn()) {
      f_isOn = true;
      return;
    }
  }
  // Must be set before NotifyOn: the others ask the group while they go off, and have to find this
  // toggle on already.
  f_isOn = f_told = on;
  ShowGraphic(false);
  if (on && f_group && isActiveAndEnabled()) f_group->NotifyOn(this);
  OnToggled(on);
  if (notify) onValueChanged(on);
}

void Toggle::ShowGraphic(bool instant) {
  if (Graphic* check = graphic) check->CrossFadeColor({1, 1, 1, f_isOn ? 1.0f : 0.0f}, instant ? 0 : colors.fadeDuration);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (isActiveAndEnabled() && interactable()) SetIsOn(!f_isOn);
}
void Toggle::HandleEnable() {
  Selectable::HandleEnable();
  if (f_group) {
    f_group->Register(this);
    if (f_isOn) f_group->NotifyOn(this);
  }
  ShowGraphic(true);
}
void Toggle::HandleDisable() {
  Selectable::HandleDisable();
  if (f_group) f_group->Unregister(this);
}
void Toggle::HandleFieldsChanged() {
  // The new value already stands in f_isOn, where SetIsOn would see no change and return. Putting
  // the last told value back first makes it run in full: told false and written true becomes a
  // normal switch from off to on.
  const bool written = std::exchange(f_isOn, f_told);
  SetIsOn(written);
}

// Slider and scroll bar

namespace {

// Relies on the numbers of SlideDirection, where 2 and 3 are the vertical ones.
bool IsVertical(SlideDirection direction) { return +direction >= 2; }
bool IsReversed(SlideDirection direction) {
  return direction == SlideDirection::RightToLeft || direction == SlideDirection::TopToBottom;
}

RectTransform* ParentRect(const Ref<RectTransform>& rect) {
  const SceneObject* parent = rect ? rect->sceneObject()->parent() : nullptr;
  return parent != nullptr ? parent->rectTransform() : nullptr;
}

/// How the finger holds a handle: from its middle, or from its middle's place when it took hold beside it.
Vector2 GripOf(const Ref<RectTransform>& handle, Vector2 screen) {
  if (!handle) return {};
  const auto at = FingerOn(*handle->sceneObject(), screen);
  // The result is zero when the finger misses the handle, and callers take zero as the sign to
  // bring the handle to the finger.
  return at && handle->rect().Contains(*at) ? *at - handle->rect().center() : Vector2();
}

/// Share of the way along the track, before reversal. `length` is what the handle itself takes of the track.
std::optional<float> ShareAt(const RectTransform& track, Vector2 screen, Vector2 grip, bool vertical, float length) {
  const auto at = FingerOn(*track.sceneObject(), screen);
  if (!at) return std::nullopt;
  const Rect r = track.rect();
  const Vector2 from = *at - grip - Vector2{r.x, r.y};
  // The handle's middle can travel the track less one handle length. On a track of 200 with a
  // handle of 40, a finger at 120 without grip gives (120 - 20) / 160 = 0.625. A handle that fills
  // the track leaves no room, and returning nothing avoids a division by zero.
  const float room = (vertical ? r.height : r.width) - length;
  if (room <= 0) return std::nullopt;
  return std::clamp(((vertical ? from.y : from.x) - length * 0.5f) / room, 0.0f, 1.0f);
}

/// What an arrow key does to a value: a step up, down or none.
float StepOf(MoveDirection move, SlideDirection direction) {
  const bool vertical = IsVertical(direction);
  // Keys across the axis give 0. On a reversed control the sign flips, so Right lowers a
  // RightToLeft value and the handle still moves right.
  const float step = move == (vertical ? MoveDirection::Up : MoveDirection::Right) ? 1
                     : move == (vertical ? MoveDirection::Down : MoveDirection::Left) ? -1 : 0;
  return IsReversed(direction) ? -step : step;
}

void SetAnchorsAlong(RectTransform& rect, bool vertical, float from, float to) {
  Vector2 min = rect.anchorMin(), max = rect.anchorMax();
  (vertical ? min.y : min.x) = from;
  (vertical ? max.y : max.x) = to;
  rect.SetAnchors(min, max);
}

}  // namespace

float Slider::normalizedValue() const {
  // A range with equal ends counts as 0, which avoids a division by zero.
  return f_maxValue == f_minValue ? 0 : std::clamp((f_value - f_minValue) / (f_maxValue - f_minValue), 0.0f, 1.0f);
}
void Slider::SetMinValue(float value) {
  f_minValue = value;
  SetRawValue(f_value);
  UpdateVisuals();
}
void Slider::SetMaxValue(float value) {
  f_maxValue = value;
  SetRawValue(f_value);
  // Needed even when the value stays, as SetRawValue then returns early though the share has
  // changed: 5 is half of 0 to 10 but a quarter of 0 to 20.
  UpdateVisuals();
}
void Slider::SetWholeNumbers(bool whole) {
  f_wholeNumbers = whole;
  SetRawValue(f_value);
}
void Slider::SetRawValue(float value, bool notify) {
  // If the lower limit stands above the upper one, the lower one wins; std::clamp would be
  // undefined there.
  value = std::max(f_minValue, std::min(value, f_maxValue));
  if (f_wholeNumbers) value = std::nearbyint(value);
  if (value == f_value) return;
  f_value = f_told = value;
  UpdateVisuals();
  if (notify) onValueChanged(value);
}

void Slider::UpdateVisuals() {
  const float share = normalizedValue();
  const bool reversed = IsReversed(direction), vertical = IsVertical(direction);
  // A reversed fill grows from the far end: a share of 0.3 spans 0.7 to 1, with the handle at 0.7.
  if (fillRect) SetAnchorsAlong(*fillRect, vertical, reversed ? 1 - share : 0, reversed ? 1 : share);
  const float at = reversed ? 1 - share : share;
  if (handleRect) SetAnchorsAlong(*handleRect, vertical, at, at);
}

void Slider::FollowFinger(const PointerEvent& event) {
  // Finger positions are measured on the handle's parent, or on the fill's parent for a slider
  // without a handle.
  const RectTransform* track = ParentRect(handleRect);
  if (track == nullptr) track = ParentRect(fillRect);
  if (track == nullptr) return;
  // Length 0 lets the handle's anchor run from end to end of the track, matching UpdateVisuals,
  // which puts both anchors at the share itself.
  if (const auto share = ShareAt(*track, event.position, f_grip, IsVertical(direction), 0))
    SetNormalizedValue(IsReversed(direction) ? 1 - *share : *share);
}

void Slider::OnPointerDown(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !interactable()) return;
  Selectable::OnPointerDown(event);
  f_grip = GripOf(handleRect, event.position);
  // A handle taken beside its middle stays put until the drag, and f_grip then keeps it from
  // jumping under the finger.
  if (f_grip == Vector2()) FollowFinger(event);
}
void Slider::OnInitializePotentialDrag(PointerEvent& event) { event.useDragThreshold = false; }
void Slider::OnDrag(const PointerEvent& event) {
  if (isActiveAndEnabled() && interactable()) FollowFinger(event);
}
void Slider::OnMove(MoveDirection move) {
  // With whole numbers a tenth of the range could round straight back: in 0 to 3, a step from 1
  // would reach 1.3 and end at 1 again.
  const float size = f_wholeNumbers ? 1 : (f_maxValue - f_minValue) * 0.1f;
  if (interactable()) SetRawValue(f_value + size * StepOf(move, direction));
}
void Slider::HandleEnable() {
  Selectable::HandleEnable();
  UpdateVisuals();
}
void Slider::HandleFieldsChanged() {
  const float written = std::exchange(f_value, f_told);
  SetRawValue(written);
  // The range or direction may have been written while the value stayed, in which case SetRawValue
  // redraws nothing.
  UpdateVisuals();
}

void Scrollbar::SetValue(float value, bool notify) {
  value = std::clamp(value, 0.0f, 1.0f);
  if (numberOfSteps > 1) {
    // Five steps make four gaps: 0.6 becomes 2.4, rounds to 2 and ends as 0.5. With 0 or 1 steps
    // the value moves freely.
    const float steps = static_cast<float>(numberOfSteps - 1);
    value = std::nearbyint(value * steps) / steps;
  }
  if (value == f_value) return;
  f_value = f_told = value;
  UpdateVisuals();
  // The scroll rect follows even when notify is false, and before the listeners hear of the
  // change.
  if (f_scrolled) f_scrolled->FollowScrollbar(*this);
  if (notify) onValueChanged(value);
}
void Scrollbar::SetSize(float size) {
  size = std::clamp(size, 0.0f, 1.0f);
  if (size == f_size) return;
  f_size = size;
  UpdateVisuals();
}
void Scrollbar::UpdateVisuals() {
  if (!handleRect) return;
  // The handle has 1 - f_size of the track to move in, so it stays inside at both ends. Value 0.25
  // with size 0.2 spans 0.2 to 0.4, or 0.6 to 0.8 when reversed.
  const float from = f_value * (1 - f_size);
  const bool reversed = IsReversed(direction);
  SetAnchorsAlong(*handleRect, IsVertical(direction), reversed ? 1 - from - f_size : from, reversed ? 1 - from : from + f_size);
}
void Scrollbar::FollowFinger(const PointerEvent& event) {
  const RectTransform* track = ParentRect(handleRect);
  if (track == nullptr) return;
  const bool vertical = IsVertical(direction);
  const Vector2 size = track->size();
  // The length is the handle's share in track units, 40 for a size of 0.2 on 200, so the finger's
  // way matches the free way in UpdateVisuals.
  if (const auto share = ShareAt(*track, event.position, f_grip, vertical, (vertical ? size.y : size.x) * f_size))
    SetValue(IsReversed(direction) ? 1 - *share : *share);
}
void Scrollbar::OnPointerDown(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !interactable()) return;
  Selectable::OnPointerDown(event);
  f_grip = GripOf(handleRect, event.position);
  if (f_grip == Vector2()) FollowFinger(event);
}
void Scrollbar::OnInitializePotentialDrag(PointerEvent& event) { event.useDragThreshold = false; }
void Scrollbar::OnBeginDrag(const PointerEvent&) {}
void Scrollbar::OnDrag(const PointerEvent& event) {
  if (isActiveAndEnabled() && interactable()) FollowFinger(event);
}
void Scrollbar::OnMove(MoveDirection move) {
  // One key press covers exactly one gap, 0.25 with five steps; a tenth would round back to where
  // it was.
  const float size = numberOfSteps > 1 ? 1 / static_cast<float>(numberOfSteps - 1) : 0.1f;
  if (interactable()) SetValue(f_value + size * StepOf(move, direction));
}
void Scrollbar::HandleEnable() {
  Selectable::HandleEnable();
  UpdateVisuals();
}
void Scrollbar::HandleFieldsChanged() {
  const float written = std::exchange(f_value, f_told);
  SetValue(written);
  // Size and direction can be written without a new value, and SetValue then returns before it
  // redraws.
  UpdateVisuals();
}

}  // namespace engine
