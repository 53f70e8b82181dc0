/*
 * Carries out operations on scroll views, numbers, pie charts and pin holes for the widgets that a
 * part address selects. A change goes through Each and a question usually through Ask, with a
 * lambda that does the work on one widget; both get the widgets from the registry that
 * GetMenuSpriteInfo returns. Plain pin hole settings go through SetHole and GetHole, which pick
 * the field by a pointer to member. The one field kept here, f_belongingScrollView, concerns the
 * sprite as an item of a list: AddScrollItem writes it, and RemoveScrollItem relies on it to find
 * the right list.
 */
#include "ui/MenuLists.h"

#include "assets/Resource.h"
#include "engine/Texture.h"
#include "ui/MenuSprite.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIPinHole.h"
#include "ui/UIScrollView.h"
#include "ui/ValueWidgets.h"

namespace Orvane {

// Without a registry the call is dropped, and nothing is remembered for a layout that comes later.
// f has to run before this returns: the callers' lambdas capture by reference, and AddScrollItem
// reads its result right after the call. The method is const because it changes the widgets, not
// this object.
template <class T, class F>
void MenuLists::Each(const PartAddress& address, F f) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return;
  info->Expect({T::TYPE}, address);
  ForWidgets<T>(info, address, f);
}
// `none` is the answer without a registry and is also handed to AskWidgets as the fallback. A
// caller therefore can't tell a missing layout from a widget that really answers the same value.
template <class T, class Answer, class F>
Answer MenuLists::Ask(const PartAddress& address, Answer none, F ask) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return none;
  info->Expect({T::TYPE}, address);
  return AskWidgets<T>(info, address, none, ask);
}

// Scroll views

void MenuLists::EnableScroll(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.EnableEvent(); });
}
void MenuLists::DisableScroll(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.DisableEvent(); });
}
void MenuLists::EnableScrollDragThreshold(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.useDragThreshold = true; });
}
void MenuLists::DisableScrollDragThreshold(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.useDragThreshold = false; });
}
void MenuLists::SetScrollName(std::string_view name, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetName(name); });
}
// AxisType::All passes both tests below; a single axis leaves the scrollbar of the other one as it
// was.
void MenuLists::SetScrollbarVisibilityMode(ScrollbarVisibilityMode mode, AxisType axisType, const PartAddress& address) {
  // The cast carries the number over unchanged, so the two enumerations must keep matching values.
  const auto visibility = static_cast<engine::ScrollbarVisibility>(mode);
  Each<UIScrollView>(address, [&](UIScrollView& view) {
    if (axisType == AxisType::Horizontal || axisType == AxisType::All) view.horizontalScrollbarVisibility = visibility;
    if (axisType == AxisType::Vertical || axisType == AxisType::All) view.verticalScrollbarVisibility = visibility;
  });
}
void MenuLists::SetScrollItemMax(int32_t max, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetItemMax(max); });
}
// 0 stands for a list without entries as well as for no list at all.
int32_t MenuLists::GetScrollItemMax(const PartAddress& address) const {
  return Ask<UIScrollView>(address, 0, [](const UIScrollView& view) { return view.GetItemMax(); });
}
void MenuLists::SetScrollVelocity(float velocity, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetVelocity(velocity); });
}
float MenuLists::GetScrollVelocity(const PartAddress& address) const {
  return Ask<UIScrollView>(address, 0.0f, [](const UIScrollView& view) { return view.GetVelocity(); });
}
void MenuLists::SetScrollValue(float value, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetScrollValue(value); });
}
float MenuLists::GetScrollValue(const PartAddress& address) const {
  return Ask<UIScrollView>(address, 0.0f, [](const UIScrollView& view) { return view.GetScrollValue(); });
}
// The index goes to the view as it comes; no range is checked on this side.
void MenuLists::SetScrollValueByIndex(int32_t index, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetScrollValueByIndex(index); });
}

// An item can belong to one list only, so just the first selected view receives it. A null sprite,
// a sprite without a scene object or an address without a view ends the call silently. A missing
// rectangle is reported and the item is left out, while wrong anchors are reported, corrected and
// the item still goes in.
void MenuLists::AddScrollItem(MenuSprite* menuSprite, float itemSize, const PartAddress& address) {
  UIScrollView* view = nullptr;
  // Each has no early exit, so the null test is what keeps the first view and passes over the
  // later ones.
  Each<UIScrollView>(address, [&](UIScrollView& found) { if (view == nullptr) view = &found; });
  const engine::SceneObject* root = menuSprite != nullptr ? menuSprite->GetGameObject() : nullptr;
  if (view == nullptr || root == nullptr) return;
  engine::RectTransform* rect = root->rectTransform();
  const auto warn = [&](const std::string& text) {
    engine::World::Current().reportError("[WARNING] " + text + " <" + root->name() + ">");
  };
  if (rect == nullptr) return warn("ScrollItem has no rectangle.");
  // x 0 is the left edge and y 1 the top one, since the engine's y axis points up.
  constexpr engine::Vector2 LEFT_TOP{0, 1};
  // All three must match. A rectangle stretched along the top, with anchors (0, 1) and (1, 1),
  // fails on the second test and has both anchors and its pivot reset.
  if (!(rect->anchorMin() == LEFT_TOP && rect->anchorMax() == LEFT_TOP && rect->pivot() == LEFT_TOP)) {
    warn("ScrollItem Anchor must be \"LeftTop\". Forced it to change it.");
    rect->SetAnchors(LEFT_TOP, LEFT_TOP);
    rect->SetPivot(LEFT_TOP);
  }
  // RemoveScrollItem compares this link with the view, so an item added without it would never be
  // taken out there.
  menuSprite->SetScrollViewToBelong(view);
  // The overload without a size passes -1, which keeps the size that the view already has; so does
  // 0. A new size is set first, so that the item is added under it.
  if (itemSize > 0) view->SetItemSize(itemSize);
  view->AddScrollItem(menuSprite);
}
// The old items must go before the new ones come. Clearing and the maximum apply to all selected
// views, the items to the first one only. Null items are skipped by AddScrollItem, and an empty
// span leaves a cleared list. The maximum is independent of the span: 8 items may serve 100
// entries.
void MenuLists::SetScrollItems(std::span<const engine::Ref<MenuSprite>> items, int32_t max, const PartAddress& address) {
  ClearScrollItems(address);
  for (MenuSprite* item : items) AddScrollItem(item, address);
  SetScrollItemMax(max, address);
}
// Only the view that the item is linked to acts; for the others, and for a null sprite, nothing
// happens. As the link is cleared here, a second call for the same item has no effect.
void MenuLists::RemoveScrollItem(MenuSprite* menuSprite, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) {
    if (menuSprite == nullptr || menuSprite->GetScrollViewToBelong() != &view) return;
    menuSprite->SetScrollViewToBelong(nullptr);
    view.RemoveScrollItem(menuSprite);
  });
}
// The scroll value returns to 0 before the items go, so a list that is filled again doesn't start
// at the old place.
void MenuLists::ClearScrollItems(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) {
    view.SetScrollValue(0);
    view.ClearScrollItems();
  });
}
void MenuLists::SetScrollItemCallBack(const OnScrollItemCallBack& onScrollItemCallBack, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetScrollItemCallBack(onScrollItemCallBack); });
}
void MenuLists::SetScrollItemReservedCount(int32_t numOfReservedItems, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetScrollItemReservedCount(numOfReservedItems); });
}
// -1 means no answer, because 0 is a valid index.
int32_t MenuLists::GetScrollIndexOfFirstItem(const PartAddress& address) const {
  return Ask<UIScrollView>(address, -1, [](const UIScrollView& view) { return view.GetIndexOfFirstItem(); });
}
int32_t MenuLists::GetScrollIndexOfItem(const MenuSprite* itemMenuSprite, const PartAddress& address) const {
  return Ask<UIScrollView>(address, -1, [&](const UIScrollView& view) { return view.GetIndexOfItem(itemMenuSprite); });
}
bool MenuLists::IsScrolling(const PartAddress& address) const {
  return Ask<UIScrollView>(address, false, [](const UIScrollView& view) { return view.IsScrolling(); });
}
// Only the flag changes. The velocity and the power of the fixed scroll are fields of their own
// and keep their values while it is off, so they can be set before or after.
void MenuLists::EnableScrollFixed(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.enabledFixedScroll = true; });
}
void MenuLists::DisableScrollFixed(const PartAddress& address) {
  Each<UIScrollView>(address, [](UIScrollView& view) { view.enabledFixedScroll = false; });
}
void MenuLists::SetScrollFixedVelocity(float fixedVelocity, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.fixedScrollVelocity = fixedVelocity; });
}
void MenuLists::SetScrollFixedPower(float fixedPower, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.fixedScrollPower = fixedPower; });
}
void MenuLists::PauseScroll(Switch paused, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.Pause(paused); });
}
void MenuLists::SetScrollOperationMode(OperationMode operationMode, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetOperationMode(operationMode); });
}
void MenuLists::SetScrollControlMask(uint32_t controlMask, const PartAddress& address) {
  Each<UIScrollView>(address, [&](UIScrollView& view) { view.SetControlMask(controlMask); });
}
// Uses the default address, the same one that a caller of the other methods gets by leaving the
// address out.
void MenuLists::UpdateScrollControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated) {
  Each<UIScrollView>({}, [&](UIScrollView& view) { view.UpdateControl(controlMask, functionDisabled, statusInvalidated); });
}
// Reads the size of the registry's own list, without an address and without Expect, so a layout
// that has no scroll view can be asked too and gives 0.
int32_t MenuLists::GetNumOfScrollViews() const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  return info != nullptr ? static_cast<int32_t>(info->GetScrollViewList()->size()) : 0;
}
// The link is about this sprite as an item, not about the views inside its own layout. Null
// unlinks it. The view isn't told, so adding and removing should go through AddScrollItem and
// RemoveScrollItem, which keep both sides in step.
void MenuLists::SetScrollViewToBelong(UIScrollView* uiScrollView) { f_belongingScrollView = uiScrollView; }
UIScrollView* MenuLists::GetScrollViewToBelong() const { return f_belongingScrollView; }

// Numbers

void MenuLists::SetNumberVolume(int64_t volume, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) { number.SetVolume(volume); });
}
// Each selected number gets the same target and timing. The call only starts the move:
// IsNumberVolumeMoving tells whether it still runs, and CancelMoveNumberVolume ends it.
void MenuLists::MoveNumberVolume(int64_t volume, const MoveTiming& timing, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) { number.MoveVolume(volume, timing); });
}
void MenuLists::CancelMoveNumberVolume(const PartAddress& address) {
  Each<UINumber>(address, [](UINumber& number) { number.CancelMoveVolume(); });
}
bool MenuLists::IsNumberVolumeMoving(const PartAddress& address) const {
  return Ask<UINumber>(address, false, [](const UINumber& number) { return number.IsVolumeMoving(); });
}
// The first two calls pass an extra false that SetNumberVolume and SetNumberAlignment leave out;
// the padding call comes last and has no such argument. Padding is set either way, so a false
// switch also takes away zeros that an earlier call turned on.
void MenuLists::SetNumberValue(int64_t volume, AlignmentType alignmentType, Switch numberDigitFixed, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) {
    number.SetVolume(volume, false);
    number.SetAlignmentType(alignmentType, false);
    numberDigitFixed ? number.EnableZeroPadding() : number.DisableZeroPadding();
  });
}
void MenuLists::SetNumberAlignment(AlignmentType alignmentType, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) { number.SetAlignmentType(alignmentType); });
}
void MenuLists::EnableNumberZeroPadding(const PartAddress& address) {
  Each<UINumber>(address, [](UINumber& number) { number.EnableZeroPadding(); });
}
void MenuLists::DisableNumberZeroPadding(const PartAddress& address) {
  Each<UINumber>(address, [](UINumber& number) { number.DisableZeroPadding(); });
}
void MenuLists::PlayNumberDrumRoll(int32_t digits, int32_t delayTime, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) { number.PlayDrumRoll(digits, delayTime); });
}
void MenuLists::StopNumberDrumRoll(const PartAddress& address) {
  Each<UINumber>(address, [](UINumber& number) { number.StopDrumRoll(); });
}
bool MenuLists::IsNumberDrumRolling(const PartAddress& address) const {
  return Ask<UINumber>(address, false, [](const UINumber& number) { return number.IsDrumRolling(); });
}
void MenuLists::PauseNumber(Switch paused, const PartAddress& address) {
  Each<UINumber>(address, [&](UINumber& number) { number.Pause(paused); });
}

// Pie charts

void MenuLists::SetPieChartName(std::string_view name, const PartAddress& address) {
  Each<UIPieChart>(address, [&](UIPieChart& chart) { chart.SetName(name); });
}
// Each selected chart gets the element, but one index is returned, that of the last chart visited.
// If two charts answer 2 and 5, the caller gets 5, so the index suits them all only while they
// hold equally many elements. The volume becomes a float, which is exact for whole numbers up to
// 16,777,216.
int32_t MenuLists::AddPieChartElement(int32_t volume, const Color& color, const PartAddress& address) {
  int32_t index = -1;
  Each<UIPieChart>(address, [&](UIPieChart& chart) { index = chart.AddElement(static_cast<float>(volume), color); });
  return index;
}
// The same index is applied to each selected chart.
void MenuLists::RemovePieChartElement(int32_t index, const PartAddress& address) {
  Each<UIPieChart>(address, [&](UIPieChart& chart) { chart.RemoveElement(index); });
}
void MenuLists::SetPieChartElementColor(int32_t index, const Color& color, const PartAddress& address) {
  Each<UIPieChart>(address, [&](UIPieChart& chart) { chart.SetElementColor(index, color); });
}
void MenuLists::SetPieChartElementVolume(int32_t index, float volume, const PartAddress& address) {
  Each<UIPieChart>(address, [&](UIPieChart& chart) { chart.SetElementVolume(index, volume); });
}
int32_t MenuLists::GetNumOfPieChartElements(const PartAddress& address) const {
  return Ask<UIPieChart>(address, 0, [](const UIPieChart& chart) { return chart.GetNumOfElements(); });
}

// Pin holes

template <class T>
void MenuLists::SetHole(T PinHole::*setting, const T& value, const PartAddress& address) {
  // One body serves all the plain fields. T is deduced from the field and from the value, so both
  // must have exactly the same type; that is why SetPinHoleLineColor converts its color before the
  // call. The write takes effect at once and doesn't end a running move, which has its own cancel
  // method.
  Each<UIPinHole>(address, [&](UIPinHole& hole) { hole.*setting = value; });
}
/// The first length above 0, else the last.
float MenuLists::GetHole(float PinHole::*length, const PartAddress& address) const {
  // Ask takes no acceptance test, so the lookup and the Expect call are repeated here.
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return 0;
  info->Expect({WidgetType::PinHole}, address);
  // The last lambda decides which answer ends the search: lengths of 0, 0.3 and 0.5 give 0.3.
  // Without a pin hole the 0 stays.
  return AskWidgets<UIPinHole>(info->GetPinHoleList(address), 0.0f, [&](const UIPinHole& hole) { return hole.*length; },
                               [](float length) { return length > 0; });
}

void MenuLists::SetPinHoleSize(float holeSize, const PartAddress& address) { SetHole(&PinHole::holeSize, holeSize, address); }
float MenuLists::GetPinHoleSize(const PartAddress& address) const { return GetHole(&PinHole::holeSize, address); }
void MenuLists::MovePinHoleSize(float holeSize, const MoveTiming& timing, const PartAddress& address) {
  Each<UIPinHole>(address, [&](UIPinHole& hole) { hole.MoveHoleSize(holeSize, timing); });
}
void MenuLists::CancelMovePinHoleSize(const PartAddress& address) {
  Each<UIPinHole>(address, [](UIPinHole& hole) { hole.CancelMoveHoleSize(); });
}
bool MenuLists::IsPinHoleSizeMoving(const PartAddress& address) const {
  return Ask<UIPinHole>(address, false, [](const UIPinHole& hole) { return hole.IsHoleSizeMoving(); });
}
void MenuLists::SetPinHolePosition(const engine::Vector2& holePosition, const PartAddress& address) {
  SetHole(&PinHole::holePosition, holePosition, address);
}
// A position has no test such as "above 0", so this goes through Ask. The fallback (0, 0) is also
// a real position, the middle of the curtain.
engine::Vector2 MenuLists::GetPinHolePosition(const PartAddress& address) const {
  return Ask<UIPinHole>(address, engine::Vector2(), [](const UIPinHole& hole) { return hole.holePosition; });
}
void MenuLists::MovePinHolePosition(const engine::Vector2& holePosition, const MoveTiming& timing, const PartAddress& address) {
  Each<UIPinHole>(address, [&](UIPinHole& hole) { hole.MoveHolePosition(holePosition, timing); });
}
void MenuLists::CancelMovePinHolePosition(const PartAddress& address) {
  Each<UIPinHole>(address, [](UIPinHole& hole) { hole.CancelMoveHolePosition(); });
}
bool MenuLists::IsPinHolePositionMoving(const PartAddress& address) const {
  return Ask<UIPinHole>(address, false, [](const UIPinHole& hole) { return hole.IsHolePositionMoving(); });
}
void MenuLists::SetPinHoleBlurThick(float blurThick, const PartAddress& address) {
  SetHole(&PinHole::blurThick, blurThick, address);
}
float MenuLists::GetPinHoleBlurThick(const PartAddress& address) const { return GetHole(&PinHole::blurThick, address); }
void MenuLists::SetPinHoleShapeType(PinHoleShapeType shapeType, const PartAddress& address) {
  SetHole(&PinHole::shapeType, shapeType, address);
}
// Circle is also the answer when there is no pin hole.
PinHoleShapeType MenuLists::GetPinHoleShapeType(const PartAddress& address) const {
  return Ask<UIPinHole>(address, PinHoleShapeType::Circle, [](const UIPinHole& hole) { return hole.shapeType; });
}
void MenuLists::SetPinHoleSquareSize(const engine::Vector2& holeSquareSize, const PartAddress& address) {
  SetHole(&PinHole::squareSize, holeSquareSize, address);
}

// An empty name removes the mask, a loaded one sets it, and an unknown one is reported while the
// holes keep the mask they had. Nothing is loaded from here.
void MenuLists::SetPinHoleMaskTexture(std::string_view textureName, const PartAddress& address) {
  // The typed empty pointer selects the texture overload; a bare nullptr would fit
  // std::string_view as well and be ambiguous.
  if (textureName.empty()) return SetPinHoleMaskTexture(std::shared_ptr<engine::Texture>(), address);
  if (const auto resource = Resource::GetInstance()->GetRsTexture(textureName))
    return SetPinHoleMaskTexture(resource->GetTexture(), address);
  engine::World::Current().reportError("[WARNING] File is not loaded! <" + std::string(textureName) + ">");
}
// Each hole stores a shared pointer of its own, so the texture lives at least as long as a hole
// shows it.
void MenuLists::SetPinHoleMaskTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address) {
  SetHole(&PinHole::maskTexture, texture, address);
}
void MenuLists::SetPinHoleMaskTextureSize(float maskTextureSize, const PartAddress& address) {
  SetHole(&PinHole::maskSize, maskTextureSize, address);
}
float MenuLists::GetPinHoleMaskTextureSize(const PartAddress& address) const { return GetHole(&PinHole::maskSize, address); }

// Showing and hiding switch a flag only; size, color and antialiasing of the line survive.
void MenuLists::ShowPinHoleLine(const PartAddress& address) { SetHole(&PinHole::holeLineShowed, true, address); }
void MenuLists::HidePinHoleLine(const PartAddress& address) { SetHole(&PinHole::holeLineShowed, false, address); }
void MenuLists::SetPinHoleLineSize(float holeLineSize, const PartAddress& address) {
  SetHole(&PinHole::holeLineSize, holeLineSize, address);
}
float MenuLists::GetPinHoleLineSize(const PartAddress& address) const { return GetHole(&PinHole::holeLineSize, address); }
void MenuLists::SetPinHoleLineColor(const Color& holeLineColor, const PartAddress& address) {
  SetHole(&PinHole::holeLineColor, holeLineColor.ToEngineColor(), address);
}
Color MenuLists::GetPinHoleLineColor(const PartAddress& address) const {
  const MenuSpriteInfo* info = GetMenuSpriteInfo();
  if (info == nullptr) return Color::white();
  info->Expect({WidgetType::PinHole}, address);
  // The search ends at the first opaque white, 255 in each color part and alpha 1. Red followed by
  // white gives white; white with alpha 0.5 doesn't count as white here.
  return AskWidgets<UIPinHole>(
      info->GetPinHoleList(address), Color::white(), [](const UIPinHole& hole) { return Color(hole.holeLineColor); },
      [](const Color& color) { return color.r() == 255 && color.g() == 255 && color.b() == 255 && color.a() == 1; });
}
void MenuLists::SetPinHoleLineAntialiasing(float holeLineAA, const PartAddress& address) {
  SetHole(&PinHole::holeLineAA, holeLineAA, address);
}
float MenuLists::GetPinHoleLineAntialiasing(const PartAddress& address) const { return GetHole(&PinHole::holeLineAA, address); }
void MenuLists::PausePinHole(Switch paused, const PartAddress& address) {
  Each<UIPinHole>(address, [&](UIPinHole& hole) { hole.Pause(paused); });
}

}  // namespace Orvane
