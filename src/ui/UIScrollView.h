#pragma once

#include "engine/Controls.h"
#include "ui/ControlWidget.h"
#include "ui/InfiniteScroll.h"

namespace Orvane {

class UIScrollBar final : public engine::Scrollbar, public ControlWidget {
 public:
  DECLARE_CLASS()

  /// The handle stays as large as the layout has it, however long the list is.
  bool fixedHandleSize = false;

  void Enable() override;
  void Disable() override;
  bool IsEnabled() const { return interactable(); }
  bool AnswersTouches() const override { return f_controlEnabled && !isControlDisabled(); }
  void Pause(bool paused);
  void ResetHandleSize() { SetSize(f_initHandleSize); }
  using ProcessCallback = engine::Delegate<void(UIScrollBar* bar)>;
  /// On every change, whatever the cause.
  void SetValueChangedCallback(const ProcessCallback& callback);

  WidgetType GetWidgetType() const override { return WidgetType::ScrollBar; }
  void HandleAwake() override;
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnMove(engine::MoveDirection direction) override;

 private:
  /// One finger moves it; a second one ends that.
  bool IsHeld() { return f_touched = f_touched && f_controlEnabled; }

  float f_initHandleSize = 0;
  bool f_paused = false, f_touched = false;
};

/// A list that is moved by dragging. Places, speeds and sizes are single numbers along its direction.
class UIScrollView final : public engine::ScrollRect, public ControlWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::ScrollView;

  enum class ScrollState : int32_t { Wait, BeginDrag, EndDrag };

  /// Comes to rest on a whole item.
  bool enabledFixedScroll = false;
  /// False: a drag begins with the first movement.
  bool useDragThreshold = true;
  /// Share of the way to the next item that is made in a second, and the speed below which that begins.
  float fixedScrollPower = 10, fixedScrollVelocity = 200;
  /// Room behind the last item.
  float scrollAreaOffsetSize = 0;
  /// The view reaches down, or to the right, to the edge of the screen, but for this distance.
  bool autoScreenAdjustEnabled = false;
  float screenAdjustOffsetPosition = 0;

  // Where the content stands. It grows towards later entries in a vertical list, and falls in a horizontal one.
  float GetScrollValue() const;
  void SetScrollValue(float scrollValue);
  void SetScrollValueByIndex(int32_t index);
  int32_t GetIndexOfFirstItem() const;
  /// From 0 to 1.
  float GetScrollValueByRatio() const;
  void SetScrollValueByRatio(float scrollValueRatio);
  float GetVelocity() const;
  void SetVelocity(float value);
  engine::RectTransform* GetChildRectTransform() const { return view(); }
  /// How far the list has been moved in its viewport.
  float GetAnchoredPosition() const;
  void SetAnchoredPosition(float value);
  bool IsScrolling() const { return f_scrollState != ScrollState::Wait; }

  // Items
  void AddScrollItem(MenuSprite* menuSprite);
  void RemoveScrollItem(MenuSprite* menuSprite);
  void ClearScrollItems();
  /// Called with each item and the entry that it shows from now on.
  void SetScrollItemCallBack(const OnScrollItemCallBack& callBack);
  void SetScrollItemReservedCount(int32_t numOfReservedItems);
  /// The entry that an item shows, or -1.
  int32_t GetIndexOfItem(const MenuSprite* menuSprite) const;
  /// For all items, whatever their own sizes are.
  void SetItemSize(float itemSize);
  void SetItemMax(int32_t itemMax);
  int32_t GetItemMax() const;
  ItemControllerLimited* GetItemControllerLimited() const;

  // Switches. The list answers touches while its events are on, it is longer than the view, and no one has switched all
  // lists off.
  bool IsEnabledEvent() const;
  void EnableEvent();
  void DisableEvent();
  void StoreControl();
  void RestoreControl();
  /// The whole component: off, it stands still, and later goes on at the same speed.
  void Enable() override;
  void Disable() override;
  bool IsEnabled() const { return f_controlEnabled; }
  bool AnswersTouches() const override { return !isControlDisabled() && !f_paused && IsEnabledEvent(); }
  void Pause(bool paused);
  void SetOperationMode(OperationMode mode) override;
  void SetControlMask(uint32_t controlMask) override;
  void UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) override;

  WidgetType GetWidgetType() const override { return TYPE; }
  void Bind(BaseMenuSprite* menuSprite) override;

  void HandleAwake() override;
  void HandleStart() override;
  void HandleFrame() override;
  void HandleLate() override;
  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  void OnScroll(const engine::PointerEvent& event) override;

 private:
  /// On the content; null for a plain view.
  InfiniteScroll* list() const;
  bool isHorizontal() const;
  /// How far the content has moved on to later entries, and how far it can.
  float GetProgress() const;
  void SetProgress(float progress);
  float GetScrollLength() const;
  void StopDragging();
  void UpdateEvent(bool enabled);
  template <class F>
  void ForScrollBars(F f) const;

  mutable engine::Ref<InfiniteScroll> f_infiniteScroll;
  bool f_dragging = false;
  ScrollState f_scrollState = ScrollState::Wait;
  bool f_paused = false;
  /// While the component is off.
  float f_velocity = 0;
  bool f_eventTriggerEnabled = true, f_lastEventTriggerEnabled = true;
  bool f_storeEventTriggerEnabled = true, f_stored = false;
};

}  // namespace Orvane
