#pragma once

#include "engine/Canvas.h"
#include "engine/Delegate.h"
#include "engine/Events.h"

namespace engine {

struct ColorBlock {
  static std::span<const Field> Fields();

  Color normalColor;
  Color highlightedColor{245 / 255.0f, 245 / 255.0f, 245 / 255.0f, 1};
  Color pressedColor{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1};
  Color disabledColor{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 128 / 255.0f};
  float colorMultiplier = 1;
  float fadeDuration = 0.1f;
};

enum class SelectionState : int32_t { Normal, Highlighted, Pressed, Disabled };

/// Base of all controls. Every handler is a virtual hook, and the base acts only if the subclass calls it.
class Selectable : public Component, public PointerHandler {
 public:
  DECLARE_CLASS()

  ColorBlock colors;
  Ref<Graphic> targetGraphic;
  /// False leaves the colours alone.
  bool colorTransition = true;

  bool interactable() const { return f_interactable; }
  void SetInteractable(bool interactable);
  bool IsPressed() const { return f_pressed && f_inside; }

  uint32_t pointerWants() const override { return Press | Hover | Select | Move; }
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void HandleEnable() override;
  void HandleDisable() override;

 protected:
  SelectionState currentState() const;
  virtual void DoStateTransition(SelectionState state, bool instant);
  void UpdateState(bool instant = false) { DoStateTransition(currentState(), instant); }

 private:
  bool f_interactable = true;
  bool f_pressed = false;
  bool f_inside = false;
};

class Toggle;

class ToggleGroup final : public Component {
 public:
  DECLARE_CLASS()

  bool allowSwitchOff = false;

  void Register(Toggle* toggle);
  void Unregister(Toggle* toggle);
  /// All others go off.
  void NotifyOn(Toggle* toggle);
  bool AnyTogglesOn() const;

 private:
  std::vector<Ref<Toggle>> f_toggles;
};

class Toggle : public Selectable {
 public:
  DECLARE_CLASS()

  /// Shown while on.
  Ref<Graphic> graphic;
  Delegate<void(bool)> onValueChanged;

  bool isOn() const { return f_isOn; }
  void SetIsOn(bool on, bool notify = true);
  ToggleGroup* group() const { return f_group; }
  void SetGroup(ToggleGroup* group);

  uint32_t pointerWants() const override { return Selectable::pointerWants() | Click; }
  void OnPointerClick(const PointerEvent& event) override;
  void HandleEnable() override;
  void HandleDisable() override;
  void HandleFieldsChanged() override;

 protected:
  virtual void OnToggled(bool on) {}

 private:
  void ShowGraphic(bool instant);

  Ref<ToggleGroup> f_group;
  bool f_isOn = false;
  /// What was last shown and told; animations write the other one.
  bool f_told = false;
};

enum class SlideDirection : int32_t { LeftToRight = 0, RightToLeft = 1, BottomToTop = 2, TopToBottom = 3 };
std::span<const EnumName> NamesOf(SlideDirection);

class Slider : public Selectable {
 public:
  DECLARE_CLASS()

  Ref<RectTransform> fillRect, handleRect;
  SlideDirection direction = SlideDirection::LeftToRight;
  /// On every change of the value, whatever the cause.
  Delegate<void(float)> onValueChanged;

  float minValue() const { return f_minValue; }
  float maxValue() const { return f_maxValue; }
  bool wholeNumbers() const { return f_wholeNumbers; }
  float value() const { return f_value; }
  float normalizedValue() const;
  void SetMinValue(float value);
  void SetMaxValue(float value);
  void SetWholeNumbers(bool whole);
  /// In the units of the range.
  void SetRawValue(float value, bool notify = true);
  void SetNormalizedValue(float value) { SetRawValue(f_minValue + (f_maxValue - f_minValue) * value); }

  uint32_t pointerWants() const override { return Selectable::pointerWants() | Drag; }
  /// The handle moves to the finger.
  void OnPointerDown(const PointerEvent& event) override;
  void OnInitializePotentialDrag(PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnMove(MoveDirection direction) override;
  void HandleEnable() override;
  void HandleFieldsChanged() override;

 protected:
  void UpdateVisuals();

 private:
  void FollowFinger(const PointerEvent& event);

  float f_minValue = 0, f_maxValue = 1, f_value = 0;
  /// The value that was last shown and told; animations write the other one.
  float f_told = 0;
  bool f_wholeNumbers = false;
  Vector2 f_grip;
};

class ScrollRect;

class Scrollbar : public Selectable {
 public:
  DECLARE_CLASS()

  Ref<RectTransform> handleRect;
  SlideDirection direction = SlideDirection::LeftToRight;
  int32_t numberOfSteps = 0;
  Delegate<void(float)> onValueChanged;

  /// 0 to 1.
  float value() const { return f_value; }
  virtual void SetValue(float value, bool notify = true);
  /// Share of the track that the handle fills.
  float size() const { return f_size; }
  void SetSize(float size);

  uint32_t pointerWants() const override { return Selectable::pointerWants() | Drag; }
  void OnPointerDown(const PointerEvent& event) override;
  void OnInitializePotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnMove(MoveDirection direction) override;
  void HandleEnable() override;
  void HandleFieldsChanged() override;

 private:
  void UpdateVisuals();
  void FollowFinger(const PointerEvent& event);

  friend class ScrollRect;

  float f_value = 0, f_size = 0.2f;
  /// The value that was last shown and told; animations write the other one.
  float f_told = 0;
  Vector2 f_grip;
  /// Whose content it moves; the callback stays free for others.
  Ref<ScrollRect> f_scrolled;
};

enum class ScrollMovement : int32_t { Unrestricted = 0, Elastic = 1, Clamped = 2 };
std::span<const EnumName> NamesOf(ScrollMovement);
enum class ScrollbarVisibility : int32_t { Permanent = 0, AutoHide = 1, AutoHideAndExpandViewport = 2 };

/// Vertical content grows downwards: its anchored y rises when it is scrolled down. It moves in its late update.
class ScrollRect : public Component, public PointerHandler {
 public:
  DECLARE_CLASS()

  Ref<RectTransform> content, viewport;
  bool horizontal = true, vertical = true;
  ScrollMovement movementType = ScrollMovement::Elastic;
  float elasticity = 0.1f;
  bool inertia = true;
  /// Share of the speed that is left after a second.
  float decelerationRate = 0.135f;
  float scrollSensitivity = 1;
  Ref<Scrollbar> horizontalScrollbar, verticalScrollbar;
  ScrollbarVisibility horizontalScrollbarVisibility = ScrollbarVisibility::Permanent;
  ScrollbarVisibility verticalScrollbarVisibility = ScrollbarVisibility::Permanent;
  /// Units a second; becomes exactly 0 when the content rests, and takes nothing from positions that code sets.
  Vector2 velocity;
  Delegate<void(Vector2)> onValueChanged;

  void StopMovement() { velocity = {}; }
  /// 0 at the left and the bottom, 1 at the right and the top.
  Vector2 normalizedPosition() const;
  virtual void SetNormalizedPosition(float value, int axis);
  bool dragging() const { return f_dragging; }

  uint32_t pointerWants() const override { return Drag | Scroll; }
  void OnInitializePotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;
  void HandleEnable() override;
  void HandleDisable() override;
  void HandleLate() override;

 protected:
  virtual void SetContentAnchoredPosition(Vector2 position);
  RectTransform* view() const;
  /// How far the content stands beyond its free play, per axis.
  Vector2 Excess(Vector2 delta) const;

 private:
  friend class Scrollbar;

  void Glide(float seconds);
  void FollowScrollbar(const Scrollbar& bar);
  void UpdateScrollbars();

  Vector2 f_pointerStart, f_contentStart, f_lastPosition;
  /// How far the finger has pulled the content in this frame.
  Vector2 f_pulled;
  bool f_dragging = false;
  bool f_updatingBars = false;
};

enum class InputContentType : int32_t {
  Standard, Autocorrected, IntegerNumber, DecimalNumber, Alphanumeric, Name, EmailAddress, Password, Pin, Custom
};
enum class InputLineType : int32_t { SingleLine = 0, MultiLineSubmit = 1, MultiLineNewline = 2 };

struct ScreenKeyboard;

/// Typed through the on-screen keyboard; on a desktop through the real one.
class InputField : public Selectable {
 public:
  DECLARE_CLASS()

  Ref<TextGraphic> textComponent;
  Ref<Graphic> placeholder;
  InputContentType contentType = InputContentType::Standard;
  InputLineType lineType = InputLineType::SingleLine;
  /// As phones number theirs: 4 has digits only.
  int32_t keyboardType = 0;
  /// In 16-bit units; 0 for no limit.
  int32_t characterLimit = 0;
  bool readOnly = false;
  bool shouldHideMobileInput = false;
  Delegate<void(const std::string&)> onEndEdit, onValueChanged;
  /// Asked for each 16-bit unit that is typed: text, place, unit; 0 drops it.
  Delegate<char16_t(const std::string&, int32_t, char16_t)> onValidateInput;

  const std::string& text() const { return f_text; }
  void SetText(std::string_view text);
  bool isFocused() const { return f_keyboard != nullptr; }
  void ActivateInputField();
  void DeactivateInputField();
  void ForceLabelUpdate();
  /// What the keyboard has typed.
  void Append(std::string_view text);

  uint32_t pointerWants() const override { return Selectable::pointerWants() | Click; }
  void OnPointerClick(const PointerEvent& event) override;
  void OnDeselect() override;
  void HandleDisable() override;
  void HandleLate() override;

 protected:
  virtual char16_t Validate(const std::string& text, int32_t place, char16_t unit);

 private:
  /// `before` with what the rules let through of the text behind it.
  std::string Accept(std::string_view before, std::string_view typed);

  std::string f_text, f_textBefore;
  std::shared_ptr<ScreenKeyboard> f_keyboard;
};

}  // namespace engine
