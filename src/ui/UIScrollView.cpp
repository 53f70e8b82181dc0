/*
 * Lets the engine's scroll bar and scroll rect answer touches only while the control state allows
 * it, and turns places and speeds along the list's direction into single numbers. A drag runs from
 * OnBeginDrag through OnDrag to OnEndDrag, which reports the finished operation. HandleFrame then
 * draws the content towards a whole item and sets the state back to Wait once the speed is zero.
 * HandleLate compares IsEnabledEvent with its last result, so that a change from outside also
 * reaches the bars.
 */
#include "ui/UIScrollView.h"

#include "engine/Wrap.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/BaseMenuSprite.h"

namespace Orvane {

using engine::PointerEvent;
using engine::Vector2;

DEFINE_CLASS(UIScrollBar, Scrollbar, "UIScrollBar", FIELD(UIScrollBar, fixedHandleSize))
DEFINE_CLASS(UIScrollView, ScrollRect, "UIScrollView", FIELD(UIScrollView, enabledFixedScroll),
             FIELD(UIScrollView, useDragThreshold), FIELD(UIScrollView, scrollAreaOffsetSize),
             FIELD(UIScrollView, autoScreenAdjustEnabled), FIELD(UIScrollView, screenAdjustOffsetPosition))

// Scroll bars

void UIScrollBar::HandleAwake() {
  Attach(*this);
  f_controlEnabled = interactable();
  // Kept for ResetHandleSize, which the view calls from HandleLate for a bar with a fixed handle.
  f_initHandleSize = size();
}

void UIScrollBar::Enable() {
  f_controlEnabled = true;
  SetInteractable(true);
}
void UIScrollBar::Disable() {
  f_controlEnabled = f_touched = false;
  SetInteractable(false);
}
void UIScrollBar::Pause(bool paused) {
  if (std::exchange(f_paused, paused) != paused) SetEnabled(!paused);
}

void UIScrollBar::SetValueChangedCallback(const ProcessCallback& callback) {
  // The callback is captured by value, so it outlives the caller's object, and it runs with the
  // bar's owner as the current task.
  onValueChanged = [this, callback](float) {
    const CurrentTaskScope scope(GetOwner());
    callback(this);
  };
}

void UIScrollBar::OnPointerDown(const PointerEvent& event) {
  // A press while the bar is already held turns the flag off, so a second finger ends the hold and
  // IsHeld refuses the drags that follow.
  f_touched = !f_touched && !isControlDisabled() && f_controlEnabled;
  if (f_touched) Scrollbar::OnPointerDown(event);
}
void UIScrollBar::OnInitializePotentialDrag(PointerEvent& event) {
  if (f_touched && f_controlEnabled) Scrollbar::OnInitializePotentialDrag(event);
}
void UIScrollBar::OnBeginDrag(const PointerEvent& event) {
  if (IsHeld()) Scrollbar::OnBeginDrag(event);
}
void UIScrollBar::OnDrag(const PointerEvent& event) {
  if (IsHeld()) Scrollbar::OnDrag(event);
}
void UIScrollBar::OnPointerUp(const PointerEvent& event) {
  // Its look is let go in any case.
  Scrollbar::OnPointerUp(event);
  // The flag is cleared even when control is off; only a hold that lasted until the release counts
  // as an operation.
  if (std::exchange(f_touched, false) && f_controlEnabled) FinishOperation();
}
void UIScrollBar::OnMove(engine::MoveDirection direction) {
  // A directional move during a hold is not carried out; it ends the hold instead.
  if (!f_touched && !isControlDisabled() && f_controlEnabled) Scrollbar::OnMove(direction);
  else f_touched = false;
}

// Scroll views

template <class F>
void UIScrollView::ForScrollBars(F f) const {
  // Bars that are not of this class are passed over, so they never follow the view's switches.
  for (engine::Scrollbar* bar : {verticalScrollbar.get(), horizontalScrollbar.get()})
    if (auto* own = engine::Cast<UIScrollBar>(bar)) f(*own);
}

InfiniteScroll* UIScrollView::list() const {
  // Only a hit is remembered. A view without a list searches its children again on each call.
  if (!f_infiniteScroll) {
    const auto found = sceneObject()->GetComponentsInChildren<InfiniteScroll>();
    if (!found.empty()) f_infiniteScroll = found.front();
  }
  return f_infiniteScroll;
}

void UIScrollView::HandleAwake() {
  Attach(*this);
  f_controlEnabled = enabled();
}

void UIScrollView::Bind(BaseMenuSprite* menuSprite) {
  ControlWidget::Bind(menuSprite);
  const SystemConfig& config = *Orvane::Object::systemConfig();
  fixedScrollPower = config.scroll.fixedPower;
  fixedScrollVelocity = config.scroll.fixedVelocity;
  // A bar that cannot be moved would only be in the way.
  horizontalScrollbarVisibility = verticalScrollbarVisibility = engine::ScrollbarVisibility::AutoHide;
}

void UIScrollView::HandleStart() {
  // The list has to be there before isHorizontal is asked, since that reads its direction without
  // a check.
  if (!autoScreenAdjustEnabled || list() == nullptr || !viewport) return;
  const Display& display = *Display::GetInstance();
  const engine::Vector3 place = viewport->sceneObject()->position();
  Vector2 size = viewport->size();
  // With the right edge at 960, the viewport at 100 and an offset of 20, the width becomes 840.
  // Downwards the signs swap, because y grows upwards.
  if (isHorizontal()) size.x = display.GetRangeRight() - place.x - screenAdjustOffsetPosition;
  else size.y = place.y - display.GetRangeBottom() - screenAdjustOffsetPosition;
  viewport->SetSize(size);
}

// Place and speed

bool UIScrollView::isHorizontal() const { return list()->direction == InfiniteScroll::Direction::Horizontal; }

float UIScrollView::GetScrollValue() const {
  return list() != nullptr && content ? list()->Along(content->anchoredPosition()) : 0;
}
void UIScrollView::SetScrollValue(float scrollValue) {
  // The other axis is set to 0, so any sideways shift of the content is lost.
  if (list() != nullptr && content)
    content->SetAnchoredPosition(isHorizontal() ? Vector2{scrollValue, 0} : Vector2{0, scrollValue});
}

float UIScrollView::GetProgress() const { return list() != nullptr && content ? -list()->GetAnchoredPosition() : 0; }
void UIScrollView::SetProgress(float progress) {
  // Progress grows towards later entries in both directions. With items of 120, index 3 is
  // progress 360: y = 360 in a vertical list, x = -360 in a horizontal one.
  if (list() != nullptr) SetScrollValue(isHorizontal() ? -progress : progress);
}
void UIScrollView::SetScrollValueByIndex(int32_t index) {
  if (list() != nullptr) SetProgress(list()->itemSize * static_cast<float>(index));
}
int32_t UIScrollView::GetIndexOfFirstItem() const {
  const InfiniteScroll* items = list();
  // The test of the size keeps a list with no item size from dividing by zero; it gives index 0.
  return items != nullptr && items->itemSize > 0 ? engine::Wrap::To<int32_t>(GetProgress() / items->itemSize) : 0;
}

float UIScrollView::GetScrollLength() const {
  // Negative when the content is shorter than the view.
  return list() != nullptr && content ? list()->Along(content->size()) - list()->Along(view()->size()) : 0;
}
void UIScrollView::SetScrollValueByRatio(float scrollValueRatio) { SetProgress(GetScrollLength() * scrollValueRatio); }
float UIScrollView::GetScrollValueByRatio() const {
  const float length = GetScrollLength();
  // Content of 1000 in a view of 400 can move 600, so progress 150 gives 0.25. Content pulled past
  // an end still gives 0 or 1, and a list that cannot move gives 0.
  return length > 0 ? std::clamp(GetProgress(), 0.0f, length) / length : 0;
}

float UIScrollView::GetVelocity() const {
  if (list() == nullptr) return 0;
  // Positive means towards earlier entries in both directions: vertical content that moves up at
  // 300 gives -300.
  return isHorizontal() ? velocity.x : -velocity.y;
}
void UIScrollView::SetVelocity(float value) {
  if (list() == nullptr) return;
  // Remembered as well, because Enable sets this speed again when it switches the component on.
  f_velocity = value;
  if (isHorizontal()) velocity.x = value;
  else velocity.y = -value;
}

float UIScrollView::GetAnchoredPosition() const {
  if (list() == nullptr || !viewport) return 0;
  return isHorizontal() ? viewport->anchoredPosition().x : -viewport->anchoredPosition().y;
}
void UIScrollView::SetAnchoredPosition(float value) {
  if (list() != nullptr && viewport) viewport->SetAnchoredPosition(isHorizontal() ? Vector2{value, 0} : Vector2{0, -value});
}

// Items

void UIScrollView::AddScrollItem(MenuSprite* menuSprite) {
  if (InfiniteScroll* items = list()) items->AddItemToScroll(menuSprite);
}
void UIScrollView::RemoveScrollItem(MenuSprite* menuSprite) {
  if (InfiniteScroll* items = list()) items->RemoveItemToScroll(menuSprite);
}
void UIScrollView::ClearScrollItems() {
  if (InfiniteScroll* items = list()) items->ClearItemsToScroll();
}
void UIScrollView::SetScrollItemCallBack(const OnScrollItemCallBack& callBack) {
  if (InfiniteScroll* items = list()) items->SetScrollItemCallBack(callBack);
}
void UIScrollView::SetScrollItemReservedCount(int32_t numOfReservedItems) {
  if (InfiniteScroll* items = list()) items->SetScrollItemReservedCount(numOfReservedItems);
}
int32_t UIScrollView::GetIndexOfItem(const MenuSprite* menuSprite) const {
  return list() != nullptr ? list()->GetIndexOfItem(menuSprite) : -1;
}
void UIScrollView::SetItemSize(float itemSize) {
  InfiniteScroll* items = list();
  if (items == nullptr) return;
  items->reflectedItemSizeAutomatically = false;
  items->itemSize = itemSize;
}
ItemControllerLimited* UIScrollView::GetItemControllerLimited() const {
  return list() != nullptr ? list()->GetComponent<ItemControllerLimited>() : nullptr;
}
void UIScrollView::SetItemMax(int32_t itemMax) {
  if (ItemControllerLimited* controller = GetItemControllerLimited()) controller->SetItemMax(itemMax, true);
}
int32_t UIScrollView::GetItemMax() const {
  const ItemControllerLimited* controller = GetItemControllerLimited();
  return controller != nullptr ? controller->GetItemMax() : 0;
}

// Switches

bool UIScrollView::IsEnabledEvent() const {
  // A plain view has no list to ask, so only its own switch and the global one count for it.
  if (!f_eventTriggerEnabled || (list() != nullptr && !list()->CanScrolling())) return false;
  const Graphic* graphic = Graphic::GetInstance();
  // While scrolling is off for all, a view can still be exempt by its instance ID.
  return graphic->IsScrollEnabled() || graphic->IsScrollNotDisabled(instanceID());
}

void UIScrollView::UpdateEvent(bool enabled) {
  if (enabled) {
    f_controlEnabled = true;
    ForScrollBars([](UIScrollBar& bar) { bar.Enable(); });
  } else {
    // Content that is still gliding would otherwise go on after its events are off.
    StopMovement();
    ForScrollBars([](UIScrollBar& bar) { bar.Disable(); });
  }
}
void UIScrollView::EnableEvent() {
  f_eventTriggerEnabled = true;
  // Applied at once: after an off and on between two frames HandleLate would see no change, and
  // the bars would stay off. If something else still forbids events, HandleLate switches the bars
  // on later.
  if (IsEnabledEvent()) UpdateEvent(true);
}
void UIScrollView::DisableEvent() {
  f_eventTriggerEnabled = false;
  UpdateEvent(false);
}

void UIScrollView::StoreControl() {
  f_storeEventTriggerEnabled = f_eventTriggerEnabled;
  f_stored = true;
}
void UIScrollView::RestoreControl() {
  // Without an earlier StoreControl nothing happens. The stored state is kept, so it can be
  // restored more than once.
  if (f_stored) f_storeEventTriggerEnabled ? EnableEvent() : DisableEvent();
}

void UIScrollView::Enable() {
  f_controlEnabled = true;
  // In a pause only the wish is noted; the end of the pause then switches the component on.
  if (!enabled() && !f_paused) {
    SetEnabled(true);
    SetVelocity(f_velocity);
  }
  if (IsEnabledEvent()) ForScrollBars([](UIScrollBar& bar) { bar.Enable(); });
}
void UIScrollView::Disable() {
  if (!IsEnabledEvent()) return;
  if (enabled()) {
    // Read before the component goes off, for Enable to hand back.
    f_velocity = GetVelocity();
    SetEnabled(false);
  }
  ForScrollBars([](UIScrollBar& bar) { bar.Disable(); });
  f_controlEnabled = false;
}

void UIScrollView::Pause(bool paused) {
  if (std::exchange(f_paused, paused) == paused) return;
  // The end of a pause does not wake a view that was disabled in the meantime.
  if (paused || f_controlEnabled) SetEnabled(!paused);
  ForScrollBars([&](UIScrollBar& bar) { bar.Pause(paused); });
}

void UIScrollView::SetOperationMode(OperationMode mode) {
  ControlWidget::SetOperationMode(mode);
  ForScrollBars([&](UIScrollBar& bar) { bar.SetOperationMode(mode); });
}
void UIScrollView::SetControlMask(uint32_t controlMask) {
  ControlWidget::SetControlMask(controlMask);
  ForScrollBars([&](UIScrollBar& bar) { bar.SetControlMask(controlMask); });
}
void UIScrollView::UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) {
  ControlWidget::UpdateControl(controlMask, functionDisabled, statusInvalidated);
  ForScrollBars([&](UIScrollBar& bar) { bar.UpdateControl(controlMask, functionDisabled, statusInvalidated); });
}

// Frames

void UIScrollView::HandleFrame() {
  // Snapping waits until the finger is off and the glide has slowed down, so that it does not
  // fight the inertia.
  const bool snaps = enabledFixedScroll && !f_dragging && list() != nullptr && velocity.Length() <= fixedScrollVelocity;
  // A size of 0 skips the block, which also protects fmod from a zero divisor.
  if (const float size = snaps ? list()->itemSize : 0; size > 0) {
    // With items of 100, place 260 leaves 60, more than half, so the way is +40 to 300; place 230
    // goes back 30 to 200. At -260 the rest is -60 and the way -40, to -300.
    const float value = GetScrollValue(), rest = std::fmod(value, size);
    float way = std::abs(rest) > 0.5f * size ? (value > 0 ? size : -size) - rest : -rest;
    // A whole item may lie beyond the end, where no list stays.
    way += list()->Along(Excess(isHorizontal() ? Vector2{way, 0} : Vector2{0, way}));
    // At power 10 and a frame of 0.02 s a fifth of the way is made: 260 becomes 268. The limit of
    // 1 keeps a long frame from overshooting the item.
    SetScrollValue(value + way * std::min(1.0f, fixedScrollPower * engine::World::Current().clock().deltaTime()));
  }
  // Any list comes to rest: only then can its items be picked up.
  if (f_scrollState == ScrollState::EndDrag && velocity == Vector2()) f_scrollState = ScrollState::Wait;
}

void UIScrollView::HandleLate() {
  ScrollRect::HandleLate();
  // A handle as long as its bar says that there is nothing to scroll.
  ForScrollBars([](UIScrollBar& bar) { if (bar.fixedHandleSize && bar.size() < 1) bar.ResetHandleSize(); });
  const bool enabled = IsEnabledEvent();
  // The global switch and the length of the list can change without a call to this view; such a
  // change is noticed here.
  if (std::exchange(f_lastEventTriggerEnabled, enabled) != enabled) UpdateEvent(enabled);
}

// Touches

void UIScrollView::StopDragging() {
  f_dragging = false;
  StopMovement();
}

void UIScrollView::OnInitializePotentialDrag(PointerEvent& event) {
  // Set even when the view does not answer, since the event itself carries the setting.
  event.useDragThreshold = useDragThreshold;
  if (AnswersTouches()) ScrollRect::OnInitializePotentialDrag(event);
}
void UIScrollView::OnBeginDrag(const PointerEvent& event) {
  // A second finger ends the drag of the first.
  if (f_dragging || !AnswersTouches()) return StopDragging();
  ScrollRect::OnBeginDrag(event);
  f_scrollState = ScrollState::BeginDrag;
  // Set last, and only for an accepted drag. Once StopDragging has cleared it, further OnDrag
  // calls just hold the content still until a new drag begins.
  f_dragging = true;
}
void UIScrollView::OnDrag(const PointerEvent& event) {
  if (f_dragging && IsEnabledEvent()) ScrollRect::OnDrag(event);
  else StopDragging();
}
void UIScrollView::OnEndDrag(const PointerEvent& event) {
  ScrollRect::OnEndDrag(event);
  f_dragging = false;
  // After two fingers there may be two ends; only the first finds BeginDrag, so the operation is
  // reported once.
  if (f_scrollState != ScrollState::BeginDrag) return;
  f_scrollState = ScrollState::EndDrag;
  if (IsEnabledEvent()) FinishOperation();
}
void UIScrollView::OnScroll(const PointerEvent& event) {
  if (AnswersTouches()) ScrollRect::OnScroll(event);
  else StopMovement();
}

}  // namespace Orvane
