#pragma once

#include "framework/Color.h"
#include "framework/Tween.h"
#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

#include <span>

namespace engine {
class Texture;
}

namespace Orvane {

class MenuSpriteInfo;
class UIScrollView;
struct PinHole;

/// The operations on the lists, numbers, charts and curtains of a layout, by part address. Setters reach all selected widgets; a
/// question is answered by the first one with something to say.
class MenuLists {
 public:
  /// The layout's registry of widgets; null without one.
  virtual MenuSpriteInfo* GetMenuSpriteInfo() const = 0;

  // Scroll views. The items of a list are menu sprites of their own.
  void EnableScroll(const PartAddress& address = {});
  void DisableScroll(const PartAddress& address = {});
  void EnableScrollDragThreshold(const PartAddress& address = {});
  /// A drag begins with the first movement.
  void DisableScrollDragThreshold(const PartAddress& address = {});
  void SetScrollName(std::string_view name, const PartAddress& address = {});
  void SetScrollbarVisibilityMode(ScrollbarVisibilityMode mode, AxisType axisType, const PartAddress& address = {});
  /// How many entries the list has, however few items show them.
  void SetScrollItemMax(int32_t max, const PartAddress& address = {});
  int32_t GetScrollItemMax(const PartAddress& address = {}) const;
  /// Units a second.
  void SetScrollVelocity(float velocity, const PartAddress& address = {});
  float GetScrollVelocity(const PartAddress& address = {}) const;
  void SetScrollValue(float value, const PartAddress& address = {});
  float GetScrollValue(const PartAddress& address = {}) const;
  void SetScrollValueByIndex(int32_t index, const PartAddress& address = {});
  /// Into the first selected list. A size above 0 is that of all its items from now on.
  void AddScrollItem(MenuSprite* menuSprite, const PartAddress& address = {}) { AddScrollItem(menuSprite, -1, address); }
  void AddScrollItem(MenuSprite* menuSprite, float itemSize, const PartAddress& address = {});
  /// The items of the first selected list, in place of what it had, and how many entries it has.
  void SetScrollItems(std::span<const engine::Ref<MenuSprite>> items, int32_t max, const PartAddress& address = {});
  void RemoveScrollItem(MenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveScrollItems(const PartAddress& address = {}) { ClearScrollItems(address); }
  void ClearScrollItems(const PartAddress& address = {});
  /// Called with each item and the entry that it shows from now on.
  void SetScrollItemCallBack(const OnScrollItemCallBack& onScrollItemCallBack, const PartAddress& address = {});
  void SetScrollItemReservedCount(int32_t numOfReservedItems, const PartAddress& address = {});
  /// The first entry in view.
  int32_t GetScrollIndexOfFirstItem(const PartAddress& address = {}) const;
  /// The entry that an item shows, or -1.
  int32_t GetScrollIndexOfItem(const MenuSprite* itemMenuSprite, const PartAddress& address = {}) const;
  bool IsScrolling(const PartAddress& address = {}) const;
  /// The list comes to rest on a whole item.
  void EnableScrollFixed(const PartAddress& address = {});
  void DisableScrollFixed(const PartAddress& address = {});
  void SetScrollFixedVelocity(float fixedVelocity, const PartAddress& address = {});
  void SetScrollFixedPower(float fixedPower, const PartAddress& address = {});
  void PauseScroll(Switch paused, const PartAddress& address = {});
  void SetScrollOperationMode(OperationMode operationMode, const PartAddress& address = {});
  void SetScrollControlMask(uint32_t controlMask, const PartAddress& address = {});
  void UpdateScrollControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated);
  int32_t GetNumOfScrollViews() const;
  /// The list of which this sprite is an item.
  void SetScrollViewToBelong(UIScrollView* uiScrollView);
  UIScrollView* GetScrollViewToBelong() const;

  // Numbers
  void SetNumberVolume(int64_t volume, const PartAddress& address = {});
  void MoveNumberVolume(int64_t volume, const MoveTiming& timing, const PartAddress& address = {});
  void CancelMoveNumberVolume(const PartAddress& address = {});
  bool IsNumberVolumeMoving(const PartAddress& address = {}) const;
  /// Fixed: with leading zeros.
  void SetNumberValue(int64_t volume, AlignmentType alignmentType, Switch numberDigitFixed, const PartAddress& address = {});
  void SetNumberAlignment(AlignmentType alignmentType, const PartAddress& address = {});
  void EnableNumberZeroPadding(const PartAddress& address = {});
  void DisableNumberZeroPadding(const PartAddress& address = {});
  /// Random digits until a result is revealed: stop, then set the number. The delay counts frames.
  void PlayNumberDrumRoll(int32_t digits, int32_t delayTime, const PartAddress& address = {});
  void StopNumberDrumRoll(const PartAddress& address = {});
  bool IsNumberDrumRolling(const PartAddress& address = {}) const;
  void PauseNumber(Switch paused, const PartAddress& address = {});

  // Pie charts
  void SetPieChartName(std::string_view name, const PartAddress& address = {});
  /// Answers the index of the new element; -1 where there is no chart.
  int32_t AddPieChartElement(int32_t volume, const Color& color, const PartAddress& address = {});
  void RemovePieChartElement(int32_t index, const PartAddress& address = {});
  void SetPieChartElementColor(int32_t index, const Color& color, const PartAddress& address = {});
  void SetPieChartElementVolume(int32_t index, float volume, const PartAddress& address = {});
  int32_t GetNumOfPieChartElements(const PartAddress& address = {}) const;

  // Pin holes, in shares of the curtain's longer side and from its middle
  void SetPinHoleSize(float holeSize, const PartAddress& address = {});
  float GetPinHoleSize(const PartAddress& address = {}) const;
  void MovePinHoleSize(float holeSize, const MoveTiming& timing, const PartAddress& address = {});
  void CancelMovePinHoleSize(const PartAddress& address = {});
  bool IsPinHoleSizeMoving(const PartAddress& address = {}) const;
  void SetPinHolePosition(const engine::Vector2& holePosition, const PartAddress& address = {});
  engine::Vector2 GetPinHolePosition(const PartAddress& address = {}) const;
  void MovePinHolePosition(const engine::Vector2& holePosition, const MoveTiming& timing, const PartAddress& address = {});
  void CancelMovePinHolePosition(const PartAddress& address = {});
  bool IsPinHolePositionMoving(const PartAddress& address = {}) const;
  void SetPinHoleBlurThick(float blurThick, const PartAddress& address = {});
  float GetPinHoleBlurThick(const PartAddress& address = {}) const;
  void SetPinHoleShapeType(PinHoleShapeType shapeType, const PartAddress& address = {});
  PinHoleShapeType GetPinHoleShapeType(const PartAddress& address = {}) const;
  void SetPinHoleSquareSize(const engine::Vector2& holeSquareSize, const PartAddress& address = {});
  /// The owner has loaded it; an empty name takes the texture away.
  void SetPinHoleMaskTexture(std::string_view textureName, const PartAddress& address = {});
  void SetPinHoleMaskTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address = {});
  void SetPinHoleMaskTextureSize(float maskTextureSize, const PartAddress& address = {});
  float GetPinHoleMaskTextureSize(const PartAddress& address = {}) const;
  void ShowPinHoleLine(const PartAddress& address = {});
  void HidePinHoleLine(const PartAddress& address = {});
  void SetPinHoleLineSize(float holeLineSize, const PartAddress& address = {});
  float GetPinHoleLineSize(const PartAddress& address = {}) const;
  void SetPinHoleLineColor(const Color& holeLineColor, const PartAddress& address = {});
  /// White if any of them is white, otherwise that of the last.
  Color GetPinHoleLineColor(const PartAddress& address = {}) const;
  void SetPinHoleLineAntialiasing(float holeLineAA, const PartAddress& address = {});
  float GetPinHoleLineAntialiasing(const PartAddress& address = {}) const;
  void PausePinHole(Switch paused, const PartAddress& address = {});

 protected:
  ~MenuLists() = default;

 private:
  template <class T, class F>
  void Each(const PartAddress& address, F f) const;
  template <class T, class Answer, class F>
  Answer Ask(const PartAddress& address, Answer none, F ask) const;
  template <class T>
  void SetHole(T PinHole::*setting, const T& value, const PartAddress& address);
  float GetHole(float PinHole::*length, const PartAddress& address) const;

  engine::Ref<UIScrollView> f_belongingScrollView;
};

}  // namespace Orvane
