#pragma once

#include "engine/Delegate.h"
#include "framework/HashCode.h"

#include <cstdint>
#include <string>

namespace Orvane {

class BaseMenuSprite;
class MenuSprite;
class UIButton;
class UIInputField;
class UISlider;
class UIToggle;
struct GraphicRendererInfo;

enum class ButtonStatus : int32_t { Normal, Downed, Decided, DecidedEnd, Touched, Outed, Canceled, RepeatTouched, Num };
enum class ToggleStatus : int32_t { Normal, Downed, Decided, Touched, Outed, Canceled, RepeatTouched, Num };
enum class InputFieldContentType : int32_t {
  Standard, Autocorrected, IntegerNumber, DecimalNumber, Alphanumeric, Name, EmailAddress, Password, Pin, Custom
};
enum class InputFieldLineType : int32_t { Single, Multi };
enum class InputFieldKeyboardType : int32_t {
  Default, ASCIICapable, NumbersAndPunctuation, URL, NumberPad, PhonePad, NamePhonePad, EmailAddress, Social = 9, Search
};
enum class WidgetType : int32_t {
  Button, Text, TextPro, Slider, ScrollView, ScrollBar, Number, Toggle, PinHole, PieChart, InputField, Num
};
enum class TextHorizontalWrapMode : int32_t { Wrap = 0, Overflow = 1 };
enum class AlignmentType : int32_t { None = -1, Left, Center, Right };
enum class AxisType : int32_t { Horizontal, Vertical, All };
enum class ScrollbarVisibilityMode : int32_t { Permanent, AutoHide, AutoHideAndExpandViewport };
enum class PinHoleShapeType : int32_t { Circle, Square, Texture };
enum class TextAlignmentType : int32_t { LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom };
/// How often a widget may be used; the last lets one use of any widget of the sprite end them all.
enum class OperationMode : int32_t { AnyTimes, OnlyOnce, OnlyOnceInGroup };

/// What a button tells those who wait for it under a number: which it is, by its sprite and its address.
struct ButtonEventInfo {
  ButtonEventInfo(int32_t ID, std::string_view partsName, std::string_view parentName, BaseMenuSprite* menuSprite);

  const int32_t ID;
  const engine::Ref<BaseMenuSprite> menuSprite;
  const std::string partsName, parentName;
  const uint32_t partsNameHashCode, parentNameHashCode;
};

/// A sound by its number or by its name; -1 and an empty name are silence.
struct WidgetSound {
  WidgetSound() = default;
  WidgetSound(int32_t number) : number(number) {}
  WidgetSound(std::string_view name) : name(name) {}
  WidgetSound(const char* name) : name(name != nullptr ? name : "") {}
  WidgetSound(std::nullptr_t) {}

  int32_t number = -1;
  std::string name;
};

/// A picture that a part waits for; unseen until it is there.
struct TextureLoadInfo {
  enum class LoadType : int32_t { Resource, External };

  std::shared_ptr<GraphicRendererInfo> rendererInfo;
  std::string fileName;
  bool loading = false;
  LoadType loadType = LoadType::Resource;
};

using ButtonCallback = engine::Delegate<void(UIButton* button)>;
using ButtonEventCallback = engine::Delegate<void(const ButtonEventInfo& eventInfo, ButtonStatus buttonStatus)>;
using ToggleCallback = engine::Delegate<void(UIToggle* toggle)>;
using SliderCallback = engine::Delegate<void(UISlider* slider)>;
using InputEditCallback = engine::Delegate<void(UIInputField* uiInputField)>;
/// What is typed in place of the 16-bit character; 0 for nothing.
using InputValidateCallback = engine::Delegate<char16_t(UIInputField* uiInputField, char16_t charToValidate)>;
/// A list asks the screen to fill the item of that place.
using OnScrollItemCallBack = engine::Delegate<void(MenuSprite* menuSprite, int32_t index)>;

}  // namespace Orvane
