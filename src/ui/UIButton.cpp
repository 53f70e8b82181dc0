/*
 * Turns finger events and scripted statuses into presses, with their looks, sounds and callbacks.
 * The pointer handlers begin a touch, note whether the finger is outside, and decide or cancel;
 * HandleTick then finishes the operation and clears the flags that last one tick. A decision goes
 * through f_decided, until the next tick ends, then f_decidedEnding, while its animation plays,
 * then f_decidedEnd, for one tick more. Whether the button reacts also depends on switches in
 * Graphic that buttons share, and FollowEnabled brings its state in line with them.
 */
#include "ui/UIButton.h"

#include "engine/Events.h"
#include "engine/RectTransform.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "graphics/Graphic.h"
#include "ui/BaseMenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::PointerEvent;

namespace {
constexpr engine::EnumName COLOR_MODES[] = {{"SingleSet", 0}, {"MultiSet", 1}};
// The number of ticks that must pass after a decision before the next; Decide sets it and
// HandleTick counts it down.
constexpr int32_t DECISION_PAUSE = 7;
}  // namespace

std::span<const engine::EnumName> NamesOf(UIButton::ColorMode) { return COLOR_MODES; }

DEFINE_CLASS(UIButton, Selectable, "UIButton", PRESS_WIDGET_FIELDS(UIButton), FIELD(UIButton, colorMode),
             FIELD(UIButton, animationNameNormal), FIELD(UIButton, animationNameInvalid), FIELD(UIButton, animationNameTouched),
             FIELD(UIButton, animationNameTouchedInvalid), FIELD(UIButton, animationNameDecided),
             FIELD(UIButton, animationNameDecidedInvalid), FIELD(UIButton, animationNameCanceled),
             FIELD(UIButton, animationNameCanceledInvalid))

UIButton* UIButton::Find(const engine::Vector2& screenPosition) {
  const engine::EventSystem& events = *Graphic::GetInstance()->GetEventSystem();
  std::vector<engine::RaycastHit2> hits;
  events.RaycastAll(screenPosition, hits);
  // The topmost hit decides, and the search goes from it to the object that handles a press.
  const engine::SceneObject* pressed =
      hits.empty() ? nullptr : engine::FindPointerTarget(hits.front().object, engine::PointerHandler::Press);
  // One that is pressed at its edge has shrunk from under the finger meanwhile.
  for (const engine::Touch& touch : engine::World::Current().touches().touches()) {
    const engine::PointerEvent* pointer = events.pointer(touch.fingerId);
    // A finger counts as the one meant if it was pressed less than 1 from the given position; what
    // it holds replaces the result of the raycast.
    if (pointer != nullptr && pointer->pointerPress != nullptr && (pointer->pressPosition - screenPosition).Length() < 1)
      pressed = pointer->pointerPress.get();
  }
  auto* button = pressed != nullptr ? pressed->GetComponent<UIButton>() : nullptr;
  // A button that is switched off in either way counts as none.
  return button != nullptr && button->interactable() && button->IsEnabledEvent() ? button : nullptr;
}

// Life

void UIButton::HandleAwake() {
  Attach(*this);
  // The wish starts out equal to the actual state, or FollowEnabled would flip a button that was
  // set up as not interactable.
  f_controlEnabled = interactable();
  f_buttonAnimator = GetComponent<engine::Animator>();
  // Each pair holds the animation for an interactable button at 0 and for the other at 1, which is
  // how AnimationOf picks. An empty second name falls back on the touched animation; Normal below
  // has no such fallback.
  const auto hashes = [this](const std::string& name, const std::string& invalidName) {
    return std::array{engine::AnimationHash(name),
                      engine::AnimationHash(invalidName.empty() ? animationNameTouched : invalidName)};
  };
  f_animations[ButtonStatus::Normal] = {engine::AnimationHash(animationNameNormal), engine::AnimationHash(animationNameInvalid)};
  f_animations[ButtonStatus::Downed] = hashes(animationNameTouched, animationNameTouchedInvalid);
  f_animations[ButtonStatus::Decided] = hashes(animationNameDecided, animationNameDecidedInvalid);
  f_animations[ButtonStatus::Canceled] = hashes(animationNameCanceled, animationNameCanceledInvalid);
}

void UIButton::HandleEnable() {
  Selectable::HandleEnable();
  // A press cut short by switching the object off must not go on when it comes back, so both
  // directions start from nothing.
  Reset();
  Look(ButtonStatus::Normal);
}

void UIButton::HandleDisable() {
  Selectable::HandleDisable();
  Reset();
  Look(ButtonStatus::Normal);
}

// A destroyed button gets no further tick in which to release the finger.
void UIButton::HandleDestroy() { LetFingerGo(); }

void UIButton::HandlePause(bool paused) {
  // A decision under way is left to run its course; any other touch is suspended.
  if (paused && !f_decided && !f_decidedEnding && !f_decidedEnd) OnSuspend();
}

// Switches

void UIButton::Enable() {
  // This records what the button's user wants, and interactable() what is in force. They differ
  // while the shared switches hold the button down, so the wish is stored even if nothing else
  // changes.
  f_controlEnabled = true;
  // Leaving here spares a touch in progress from the reset in Renew.
  if (interactable()) return;
  SetInteractable(true);
  Renew();
}

void UIButton::Disable() {
  f_controlEnabled = false;
  if (!interactable()) return;
  SetInteractable(false);
  Renew();
}

bool UIButton::IsEnabledEvent() const {
  const Graphic* graphic = Graphic::GetInstance();
  // The button's own switch must be on, and besides that either the common one or an exemption for
  // this id.
  return f_eventTriggerEnabled && (graphic->IsButtonEnabled() || graphic->IsButtonNotDisabled(id()));
}

void UIButton::EnableEvent() {
  if (IsEnabledEvent()) return;
  Renew();
  f_eventTriggerEnabled = true;
}

void UIButton::DisableEvent() {
  if (!IsEnabledEvent()) return;
  // A decision made since the last tick is kept, so that HandleTick can still finish it.
  if (!f_decided) {
    Reset();
    Look(ButtonStatus::Normal);
  }
  f_eventTriggerEnabled = false;
}

void UIButton::SetStatus(ButtonStatus status) {
  switch (status) {
    case ButtonStatus::Normal: SetNormal(); break;
    case ButtonStatus::Downed:
      if (!f_downed) BeginTouch();
      break;
    case ButtonStatus::Decided: Decide(); break;
    case ButtonStatus::DecidedEnd:
      // Reset clears f_decidedEnd too, so the flag is set after it.
      Reset();
      f_decidedEnd = true;
      break;
    case ButtonStatus::Touched: SimulateTouch(); break;
    case ButtonStatus::Canceled:
      // A press already released in this tick is not cancelled a second time.
      if (!f_released) Cancel();
      break;
    case ButtonStatus::RepeatTouched: SimulateRepeat(); break;
    default: break;
  }
}

void UIButton::SetName(std::string_view name) {
  IUIWidget::SetName(name);
  // Within a menu sprite the record of this part takes the new name as well; elsewhere only the
  // widget's own name changes.
  const BaseMenuSprite* sprite = GetMenuSprite();
  if (GraphicPartsInfo* part = sprite != nullptr ? sprite->GetGraphicPartsInfo(sceneObject()) : nullptr) part->SetName(name);
}

// Whoever waits for it

void UIButton::SetCallback(ProcessCallback callback, ButtonStatus status) {
  // A status without a place of its own yields null, and the callback is then dropped.
  if (ProcessCallback* place = f_callbacks.At(status)) *place = std::move(callback);
}

void UIButton::AddEventInfo(std::shared_ptr<ButtonEventInfo> eventInfo, EventCollback eventCollback) {
  f_events.push_back({std::move(eventInfo), std::move(eventCollback)});
}

void UIButton::RemoveEventInfo(const ButtonEventInfo* eventInfo) {
  // Compared by address, not by content: an equal copy is not found, and an unknown pointer
  // changes nothing.
  const auto found = std::ranges::find_if(f_events, [eventInfo](const Event& event) { return event.info.get() == eventInfo; });
  if (found != f_events.end()) f_events.erase(found);
}

ButtonEventInfo* UIButton::FindEventInfo(int32_t eventID, std::string_view partsName, std::string_view parentName) const {
  // Hashes are compared, not the names, and all three values must match. The caller gets a plain
  // pointer that does not keep the entry alive.
  const uint32_t parts = HashCode::Make(partsName), parent = HashCode::Make(parentName);
  for (const Event& event : f_events)
    if (event.info->ID == eventID && event.info->partsNameHashCode == parts && event.info->parentNameHashCode == parent)
      return event.info.get();
  return nullptr;
}

std::vector<ButtonEventInfo*> UIButton::FindEventInfoList(int32_t eventID) const {
  std::vector<ButtonEventInfo*> found;
  for (const Event& event : f_events)
    if (event.info->ID == eventID) found.push_back(event.info.get());
  return found;
}

void UIButton::Call(ButtonStatus status) {
  const CurrentTaskScope scope(GetOwner());
  f_callbacks[status](this);
}

void UIButton::Notify(ButtonStatus status) {
  if (f_events.empty()) return;
  const CurrentTaskScope scope(GetOwner());
  // The observers may come and go.
  for (size_t i = 0, count = f_events.size(); i < count && i < f_events.size(); ++i) {
    // A copy, since the callback may remove its own entry and would otherwise destroy the function
    // it runs in. Entries added during the round lie beyond `count` and wait for the next one.
    const Event event = f_events[i];
    event.callback(*event.info, status);
  }
}

// Looks

void UIButton::SetButtonColor(int32_t colorSetNo) {
  f_colorSetNo = colorSetNo;
  // The last status is painted again, so a new colour set shows at once, without waiting for a
  // change of status.
  ShowColor(f_lastButtonColorStatus);
}

void UIButton::ShowColor(ButtonStatus status) {
  f_lastButtonColorStatus = status;
  PressWidget::ShowColor(status);
}

engine::Animator* UIButton::Player() const {
  engine::Animator* animator = f_buttonAnimator;
  // Null also while the object is inactive, so callers need a single test.
  return animator != nullptr && sceneObject()->activeInHierarchy() ? animator : nullptr;
}

int32_t UIButton::AnimationOf(ButtonStatus status) const {
  const bool known = status == ButtonStatus::Normal || status == ButtonStatus::Downed || status == ButtonStatus::Decided ||
                     status == ButtonStatus::Canceled;
  // Statuses without an animation give -1, which PlayAnimation takes as nothing to do.
  return known ? f_animations[status][interactable() ? 0 : 1] : -1;
}

void UIButton::PlayAnimation(ButtonStatus status) {
  engine::Animator* animator = Player();
  const int32_t animation = AnimationOf(status);
  if (animator == nullptr || animation == -1) return;
  animator->SetTrigger(animation);
  // Remembered because IsAnimating compares with what was last asked for, not with the state the
  // animator has reached.
  f_nextAnimationHashCode = animation;
}

bool UIButton::IsAnimating(ButtonStatus status) const {
  return Player() != nullptr && AnimationOf(status) == f_nextAnimationHashCode;
}

void UIButton::DoStateTransition(engine::SelectionState state, bool instant) {
  // A button disabled during a pause keeps its colour, so that pausing does not change how it
  // looks.
  if (state == engine::SelectionState::Normal || (state == engine::SelectionState::Disabled && !f_paused))
    ShowColor(ButtonStatus::Normal);
}

engine::Rect UIButton::GetRange() const {
  // The box starts inside out, so the first graphic sets all four limits.
  constexpr float FAR = std::numeric_limits<float>::max();
  engine::Vector2 least{FAR, FAR}, most{-FAR, -FAR};
  for (const engine::Graphic* graphic : sceneObject()->GetComponentsInChildren<engine::Graphic>()) {
    if (!graphic->raycastTarget || !graphic->isActiveAndEnabled()) continue;
    // The opposite corner is worked out from size and scale: a corner at (10, 20) with a rect of
    // 50 by 30 at scale 2 reaches to (110, 80).
    const engine::Vector3 corner = graphic->rectTransform()->worldCorners()[0], scale = graphic->sceneObject()->lossyScale();
    const engine::Rect rect = graphic->rectTransform()->rect();
    least = {std::min(least.x, corner.x), std::min(least.y, corner.y)};
    most = {std::max(most.x, corner.x + rect.width * scale.x), std::max(most.y, corner.y + rect.height * scale.y)};
  }
  return {least.x, least.y, most.x - least.x, most.y - least.y};
}

// Steps

void UIButton::Reset() {
  // Ends the pause after a decision early, so a button that was reset can be decided again at
  // once.
  f_clickEventFrame = 0;
  f_decidedEnding = f_decidedEnd = false;
  PressWidget::Reset();
}

void UIButton::Renew() {
  // Enable and Disable may be called from a decision's callback; that decision must still reach
  // its end.
  if (f_decided || f_decidedEnding) return;
  Reset();
  Look(ButtonStatus::Normal);
}

void UIButton::Decide() {
  // Drops a second decision, whether from the same press or from a script during the pause.
  if (f_decided || f_clickEventFrame > 0) return;
  f_outed = f_decidedEnd = f_downed = f_touched = false;
  // f_released sends the next tick to Rest instead of Hold.
  f_decidedEnding = f_released = f_decided = true;
  f_clickEventFrame = DECISION_PAUSE;
  Look(ButtonStatus::Decided);
  PlaySound(ButtonStatus::Decided);
  // Told last, so that callbacks already find the flags and the look of a decided button.
  Tell(ButtonStatus::Decided);
}

void UIButton::Cancel() {
  f_released = true;
  Look(ButtonStatus::Canceled);
  if (!f_paused) PlaySound(ButtonStatus::Canceled);
  Tell(ButtonStatus::Canceled);
}

// Touches

void UIButton::OnPointerDown(const PointerEvent& event) {
  // CatchFinger stands last because it has an effect: the finger is taken only when every other
  // condition holds.
  if (f_paused || isControlDisabled() || !f_waitingForInput || !IsEnabledEvent() || !Graphic::GetInstance()->IsButtonReloaded() ||
      !CatchFinger(event.pointerId))
    return;
  if (!IsDone()) BeginTouch();
}

bool UIButton::AcceptsFinger(const PointerEvent& event) const {
  // Only the finger that was caught counts, so a second one on the same button is ignored.
  return event.pointerId == f_currentMainFingerID && !f_paused && IsEnabledEvent();
}

void UIButton::OnPointerEnter(const PointerEvent& event) {
  // A finger that slides back before it is lifted counts as inside again.
  if (AcceptsFinger(event) && f_touched) f_outed = false;
}

void UIButton::OnPointerExit(const PointerEvent& event) {
  if (AcceptsFinger(event) && f_touched) f_outed = true;
}

/// A pressed button shrinks, so that a finger at its edge is beside it without having moved. One that the system takes away
/// has left it wherever it was, and so has one over which something else has opened meanwhile.
bool UIButton::HasLeft(const PointerEvent& event) const {
  // Farther than this from where it was pressed, the finger has left and no raycast is needed.
  constexpr float STILL = 8;
  if (!event.eligibleForClick || (event.position - event.pressPosition).Length() > STILL) return true;
  std::vector<engine::RaycastHit2> hits;
  Graphic::GetInstance()->GetEventSystem()->RaycastAll(event.position, hits);
  return std::ranges::any_of(hits, [this](const engine::RaycastHit2& hit) { return hit.object->IsChildOf(sceneObject()); });
}

void UIButton::OnPointerUp(const PointerEvent& event) {
  // All have been put to sleep while it was held: it must not keep the finger from the others.
  if (event.pointerId == f_currentMainFingerID && !IsEnabledEvent()) return Renew();
  if (!AcceptsFinger(event) || IsDone()) return;
  f_released = f_upped = true;
  // A drag cancels an interactable button; one that is not interactable gets neither Cancel nor
  // Decide from it.
  if ((f_outed && HasLeft(event)) || (event.dragging && interactable())) {
    Cancel();
  } else if (!event.dragging) {
    Graphic::GetInstance()->ReloadButton();
    Decide();
  }
}

void UIButton::OnPointerClick(const PointerEvent& event) {
  // IsDone keeps a press that OnPointerUp has already settled from being decided again.
  if (!AcceptsFinger(event) || IsDone()) return;
  Graphic::GetInstance()->ReloadButton();
  Decide();
}

// The tick

void UIButton::HandleTick() {
  const TouchPanel* panel = Graphic::GetInstance()->GetTouchPanel();
  // Catches a finger that slid off and is gone from the panel while the button still counts it as
  // outside.
  if (IsOuted() && !f_decided && !f_decidedEnding && panel != nullptr && panel->GetTouchStatus() == TouchPanel::TouchStatus::None)
    Cancel();
  AdvanceSwitchImage();
  if (f_decided) FinishOperation();
  if (f_upped && !f_outed && !f_decided) {
    Look(ButtonStatus::Canceled);
    if (!f_paused) PlaySound(ButtonStatus::Canceled);
  }
  // The end flag set by FinishDecision is cleared here one tick later. Without a running animation
  // a decision ends in the first tick after it was made.
  if (!f_decidedEnding) {
    f_decidedEnd = false;
  } else if (!IsDecisionAnimated()) {
    FinishDecision();
  }
  // These three last from the event to this point. f_touched and f_outed are not among them, as
  // they describe the finger over many ticks.
  f_upped = f_downed = f_decided = false;

  if (f_touched && !f_released) {
    Hold();
  } else {
    Rest();
    // Until a decision is over no other button can be pressed.
    if (!f_decidedEnding) LetFingerGo();
  }

  if (const engine::Animator* animator = Player(); animator != nullptr && animator->initialized()) {
    const engine::AnimationStateInfo state = animator->currentState();
    const auto isOf = [&](ButtonStatus status) {
      return std::ranges::find(f_animations[status], state.shortNameHash) != f_animations[status].end();
    };
    // An animation that has run out leads back to Normal, whether it was the one for an
    // interactable button or the other.
    if (state.normalizedTime >= 1 && (isOf(ButtonStatus::Decided) || isOf(ButtonStatus::Canceled)))
      PlayAnimation(ButtonStatus::Normal);
  }
  f_released = false;
  // Tested before it is counted down: after a decision the counter goes from 7 to 0 in seven
  // ticks, and the eighth lets OnPointerDown through again.
  f_waitingForInput = f_clickEventFrame < 1;
  if (!f_waitingForInput) --f_clickEventFrame;
  FollowEnabled();
}

bool UIButton::IsDecisionAnimated() const {
  const engine::Animator* animator = Player();
  if (animator == nullptr || !animator->initialized()) return false;
  const engine::AnimationStateInfo state = animator->currentState();
  // Only the animation of an interactable button holds up the end of a decision.
  return state.shortNameHash == f_animations[ButtonStatus::Decided][0] && state.normalizedTime < 1;
}

void UIButton::FinishDecision() {
  // Told while f_decidedEnding is still set, so an Enable or Disable in the callback does not
  // reset the button midway.
  Tell(ButtonStatus::DecidedEnd);
  f_decidedEnding = false;
  f_decidedEnd = true;
  LetFingerGo();
}

void UIButton::FollowEnabled() {
  const Graphic* graphic = Graphic::GetInstance();
  const bool shownInvalid =
      isSystemStatusInvalidated() || (graphic->IsButtonStatusInvalidated() && !graphic->IsButtonNotDisabled(id()));
  if (shownInvalid && interactable()) {
    // Disable also clears the wish, so it is saved around the call. An enabled button under a
    // shared lock thus has interactable() false and the wish true, and once the lock is gone the
    // difference below enables it again.
    const bool enabled = f_controlEnabled;
    Disable();
    f_controlEnabled = enabled;
  } else if (!shownInvalid && f_controlEnabled != interactable()) {
    f_controlEnabled ? Enable() : Disable();
  }
}

}  // namespace Orvane
