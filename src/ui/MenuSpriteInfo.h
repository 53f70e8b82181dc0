#pragma once

#include "framework/Object.h"
#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

#include <array>

namespace Orvane {

class IUIWidget;
class UIButton;
class UIImage;
class UIInputField;
class UINumber;
class UIPieChart;
class UIPinHole;
class UIScrollBar;
class UIScrollView;
class UISlider;
class UIText;
class UITextPro;
class UITexture;
class UIToggle;

/// A widget of a layout; it may have ended since.
struct WidgetEntry {
  engine::Ref<engine::Component> component;
  IUIWidget* widget = nullptr;

  /// Null once it has ended. `T` is the class of the list's kind.
  template <class T>
  T* As() const {
    return static_cast<T*>(component.get());
  }
};

/// The registry on the root of a layout: its widgets by kind, in the order of the tree, and found by address. What an
/// address has found once it finds again, whatever the widgets are called by then.
class MenuSpriteInfo final : public Object {
 public:
  DECLARE_CLASS()
  using List = PartRegistry<WidgetEntry>::Selection;

  /// Whether a parent path may begin above the layout.
  enum class FindMode : int32_t { Standard, Quick };
  FindMode findMode = FindMode::Standard;

  /// Finds the widgets of the layout and binds them to the sprite.
  void Init(BaseMenuSprite* menuSprite);
  /// Takes in an object, with all below it when `inChild`.
  void AddObject(engine::SceneObject* gameObject, bool inChild = true);
  void Clear();

  // Makes a widget below `parent`, or below this object, and takes it in.
  /// On a canvas of its own.
  static MenuSpriteInfo* Create();
  UIButton* CreateButton(engine::SceneObject* parent = nullptr);
  UIText* CreateText(engine::SceneObject* parent = nullptr);
  UITextPro* CreateTextPro(engine::SceneObject* parent = nullptr);
  UISlider* CreateSlider(engine::SceneObject* parent = nullptr);
  UIScrollView* CreateScroll(engine::SceneObject* parent = nullptr);
  UIScrollBar* CreateScrollBar(std::string_view name, engine::SceneObject* parent, bool horizontal);
  UINumber* CreateNumber(engine::SceneObject* parent = nullptr);
  UIToggle* CreateToggle(engine::SceneObject* parent = nullptr);
  UIPinHole* CreatePinHole(engine::SceneObject* parent = nullptr);
  UIPieChart* CreatePieChart(engine::SceneObject* parent = nullptr);
  UIInputField* CreateInputField(engine::SceneObject* parent = nullptr);
  UIImage* CreateImage(engine::SceneObject* parent = nullptr);
  UITexture* CreateTexture(engine::SceneObject* parent = nullptr);

  const List& GetList(WidgetType type, const PartAddress& address = {}) const;
  const List& GetButtonList(const PartAddress& address = {}) const { return GetList(WidgetType::Button, address); }
  const List& GetTextList(const PartAddress& address = {}) const { return GetList(WidgetType::Text, address); }
  const List& GetTextProList(const PartAddress& address = {}) const { return GetList(WidgetType::TextPro, address); }
  const List& GetSliderList(const PartAddress& address = {}) const { return GetList(WidgetType::Slider, address); }
  const List& GetScrollViewList(const PartAddress& address = {}) const { return GetList(WidgetType::ScrollView, address); }
  const List& GetScrollBarList(const PartAddress& address = {}) const { return GetList(WidgetType::ScrollBar, address); }
  const List& GetNumberList(const PartAddress& address = {}) const { return GetList(WidgetType::Number, address); }
  const List& GetToggleList(const PartAddress& address = {}) const { return GetList(WidgetType::Toggle, address); }
  const List& GetPinHoleList(const PartAddress& address = {}) const { return GetList(WidgetType::PinHole, address); }
  const List& GetPieChartList(const PartAddress& address = {}) const { return GetList(WidgetType::PieChart, address); }
  const List& GetInputFieldList(const PartAddress& address = {}) const { return GetList(WidgetType::InputField, address); }

  /// Notes an address that finds no widget of these kinds.
  void Expect(std::initializer_list<WidgetType> types, const PartAddress& address) const;

  /// What a layout must not have: names beyond one byte a letter or with a space, a widget on its root, one of the
  /// engine's own controls in place of the game's, unfinished widgets. Empty when all is well.
  std::string FindError(const engine::SceneObject* gameObject, bool inChild = true) const;
  bool IsError() const { return !FindError(sceneObject()).empty(); }

  void HandleDestroy() override { Clear(); }

 private:
  template <class T>
  T* Enter(T* made);
  engine::SceneObject* Below(engine::SceneObject* parent) const { return parent != nullptr ? parent : sceneObject(); }

  std::array<PartRegistry<WidgetEntry>, static_cast<size_t>(WidgetType::Num)> f_lists;
  bool f_scanned = false;
};

std::span<const engine::EnumName> NamesOf(MenuSpriteInfo::FindMode);

// `T` is the class of the list's kind; the forms with an address take the kind that it names.
/// Calls `f` with each widget of a list that still lives.
template <class T, class F>
void ForWidgets(const MenuSpriteInfo::List& list, F f) {
  const MenuSpriteInfo::List kept = list;
  for (const auto& entry : *kept)
    if (T* widget = entry->template As<T>()) f(*widget);
}

/// Asks the widgets of a list in turn until one gives a `settled` answer. The last answer counts, or `none`.
template <class T, class Answer, class F, class Settled>
Answer AskWidgets(const MenuSpriteInfo::List& list, Answer none, F ask, Settled settled) {
  for (const auto& entry : *list) {
    const T* widget = entry->template As<T>();
    if (widget != nullptr && settled(none = ask(*widget))) break;
  }
  return none;
}
/// The first answer other than `none`.
template <class T, class Answer, class F>
Answer AskWidgets(const MenuSpriteInfo::List& list, const Answer& none, F ask) {
  return AskWidgets<T>(list, none, ask, [&](const Answer& answer) { return !(answer == none); });
}

template <class T, class F>
void ForWidgets(const MenuSpriteInfo* info, const PartAddress& address, F f) {
  if (info != nullptr) ForWidgets<T>(info->GetList(T::TYPE, address), f);
}
template <class T, class Answer, class F>
Answer AskWidgets(const MenuSpriteInfo* info, const PartAddress& address, const Answer& none, F ask) {
  return info != nullptr ? AskWidgets<T>(info->GetList(T::TYPE, address), none, ask) : none;
}

}  // namespace Orvane
