#pragma once

#include "engine/Animator.h"
#include "ui/PressWidget.h"

namespace Orvane {

/// Most of what a player does goes through one of these. Touches reach it between ticks; its tick turns them into states
/// that screens read for one tick, and calls whoever waits for them. After a decision its animation runs to the end
/// before the decision counts as done.
class UIButton final : public engine::Selectable, public PressWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::Button;

  using ProcessCallback = ButtonCallback;
  using EventCollback = ButtonEventCallback;
  enum class ColorMode : int32_t { SingleSet, MultiSet };

  UIButton() : PressWidget(this) {}

  /// The one that answers a finger there, in front of all else at that point of the screen, or null.
  static UIButton* Find(const engine::Vector2& screenPosition);

  // Names of the animations, greyed ones second.
  std::string animationNameNormal = "normal", animationNameInvalid = "invalid";
  std::string animationNameTouched = "touched", animationNameTouchedInvalid = "touched";
  std::string animationNameDecided = "decided", animationNameDecidedInvalid = "decided";
  std::string animationNameCanceled = "canceled", animationNameCanceledInvalid = "canceled";
  ColorMode colorMode = ColorMode::SingleSet;

  bool IsDecidedEnd() const { return f_decidedEnd; }
  /// Whether the last animation that it has played is that of the state.
  bool IsAnimating(ButtonStatus status) const;
  /// As if the player had done it.
  void SetStatus(ButtonStatus status);
  /// One for each state; it replaces the one before.
  void SetCallback(ProcessCallback callback, ButtonStatus status);

  // Observers, which know the button by a number.
  void AddEventInfo(std::shared_ptr<ButtonEventInfo> eventInfo, EventCollback eventCollback);
  void RemoveEventInfo(const ButtonEventInfo* eventInfo);
  void ClearEventInfoList() { f_events.clear(); }
  ButtonEventInfo* FindEventInfo(int32_t eventID, std::string_view partsName, std::string_view parentName) const;
  std::vector<ButtonEventInfo*> FindEventInfoList(int32_t eventID) const;

  /// Greyed or not. Greyed, it can still be decided.
  void Enable() override;
  void Disable() override;
  /// Whether it answers touches.
  bool IsEnabledEvent() const;
  bool AnswersTouches() const override { return !f_paused && !isControlDisabled() && IsEnabledEvent(); }
  void EnableEvent() override;
  void DisableEvent() override;

  int32_t GetButtonColor() const { return f_colorSetNo; }
  void SetButtonColor(int32_t colorSetNo);
  /// What of it can be touched, in the world. Without any such part it is inside out.
  engine::Rect GetRange() const;

  WidgetType GetWidgetType() const override { return TYPE; }
  /// Its part of the menu sprite goes by the name too.
  void SetName(std::string_view name) override;

  uint32_t pointerWants() const override { return Selectable::pointerWants() | Click; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void HandleAwake() override;
  void HandleEnable() override;
  void HandleDisable() override;
  void HandleDestroy() override;
  void HandlePause(bool paused) override;
  void HandleTick() override;

 protected:
  void DoStateTransition(engine::SelectionState state, bool instant) override;

 private:
  struct Event {
    std::shared_ptr<ButtonEventInfo> info;
    EventCollback callback;
  };

  void Call(ButtonStatus status) override;
  void Notify(ButtonStatus status) override;
  void ShowColor(ButtonStatus status) override;
  void PlayAnimation(ButtonStatus status) override;
  int32_t colorSet() const override { return colorMode == ColorMode::MultiSet ? f_colorSetNo : -1; }
  void Reset() override;
  /// As untouched, unless it was pressed: whoever did so gets what he has pressed it for.
  void Renew();
  void Cancel() override;
  void SwitchOff() override { DisableEvent(); }
  void Decide();
  /// It takes no further part in this touch.
  bool IsDone() const { return f_decided || f_decidedEnding || f_decidedEnd || f_released; }
  bool AcceptsFinger(const engine::PointerEvent& event) const;
  /// For a finger that is no longer over it.
  bool HasLeft(const engine::PointerEvent& event) const;
  int32_t AnimationOf(ButtonStatus status) const;
  engine::Animator* Player() const;
  bool IsDecisionAnimated() const;
  void FinishDecision();
  void FollowEnabled();

  bool f_decidedEnding = false, f_decidedEnd = false;
  int32_t f_colorSetNo = 0;
  /// Ticks in which it takes no new press.
  int32_t f_clickEventFrame = 0;
  int32_t f_nextAnimationHashCode = 0;
  ButtonStatus f_lastButtonColorStatus = ButtonStatus::Normal;
  engine::EnumArray<ButtonStatus, ProcessCallback> f_callbacks;
  std::vector<Event> f_events;
  engine::Ref<engine::Animator> f_buttonAnimator;
  /// Two for each state; that of a greyed one comes second.
  engine::EnumArray<ButtonStatus, std::array<int32_t, 2>> f_animations;
};

std::span<const engine::EnumName> NamesOf(UIButton::ColorMode);

}  // namespace Orvane
