/*
 * Walks the object tree of a layout, files the widgets it meets by kind and answers lookups by
 * address. `Init` scans once and then binds what it found to a sprite; objects that come later
 * enter through `AddObject`, which most of the `Create` methods use as well. `GetList` gives out
 * selections, and `Expect` builds on it to note addresses that find nothing. `FindError` stands
 * apart: it reads the tree itself, not the lists.
 */
#include "ui/MenuSpriteInfo.h"

#include "engine/Controls.h"
#include "engine/Enum.h"
#include "ui/DisplayWidgets.h"
#include "ui/IUIWidget.h"
#include "ui/UIButton.h"
#include "ui/UICreator.h"
#include "ui/UIInputField.h"
#include "ui/UIPinHole.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UITextPro.h"
#include "ui/UIToggle.h"
#include "ui/ValueWidgets.h"

namespace Orvane {

using engine::Component;
using engine::SceneObject;

namespace {
constexpr engine::EnumName FIND_MODES[] = {{"Standard", 0}, {"Quick", 1}};
}  // namespace

std::span<const engine::EnumName> NamesOf(MenuSpriteInfo::FindMode) { return FIND_MODES; }

DEFINE_CLASS(MenuSpriteInfo, Object, "MenuSpriteInfo", FIELD(MenuSpriteInfo, findMode))

void MenuSpriteInfo::Init(BaseMenuSprite* menuSprite) {
  // A layout that changes its sprite keeps what was found in it.
  if (!f_scanned) {
    // `Clear` resets `f_scanned`, so the flag must be set after it. It also drops widgets taken in
    // before the first scan, which would otherwise be entered twice if they lie below the root.
    Clear();
    f_scanned = true;
    AddObject(sceneObject());
  }
  // Stands outside the scan, so widgets left unbound here are bound by a later `Init`.
  if (systemConfig() == nullptr) return;
  for (const auto& list : f_lists)
    for (const auto& entry : *list.all())
      if (entry->component) entry->widget->Bind(menuSprite);
}

// Depth first, an object before its children, which gives the lists the order of the tree. Nothing
// here looks for an earlier entry, so an object must not be taken in twice.
void MenuSpriteInfo::AddObject(SceneObject* gameObject, bool inChild) {
  if (gameObject == nullptr) return;
  for (Component* component : gameObject->components()) {
    auto* widget = dynamic_cast<IUIWidget*>(component);
    if (widget != nullptr) f_lists[+widget->GetWidgetType()].Add(std::make_shared<WidgetEntry>(WidgetEntry{component, widget}));
  }
  if (!inChild) return;
  for (SceneObject* child : gameObject->children()) AddObject(child);
}

void MenuSpriteInfo::Clear() {
  for (auto& list : f_lists) list.Clear();
  f_scanned = false;
}

const MenuSpriteInfo::List& MenuSpriteInfo::GetList(WidgetType type, const PartAddress& address) const {
  auto& list = const_cast<MenuSpriteInfo*>(this)->f_lists[+type];
  return list.SelectIf(address, address.key(), [this](const PartMatcher& matcher, const WidgetEntry& entry) {
    // An ended component is refused first, because `widget` is a plain pointer that must not be
    // followed by then.
    if (!entry.component || !matcher.MatchesName(entry.widget->GetName())) return false;
    const SceneObject* object = entry.component->sceneObject();
    // `Quick` hands the matcher the root of the layout as a limit, `Standard` hands it none.
    return matcher.MatchesParent(object, findMode == FindMode::Quick ? sceneObject() : nullptr);
  });
}

// One kind with a match is enough: an address that finds just an input field is not noted when
// `InputField` is among the kinds.
void MenuSpriteInfo::Expect(std::initializer_list<WidgetType> types, const PartAddress& address) const {
  if (!MissingParts::IsEnabled()) return;
  for (const WidgetType type : types)
    if (!GetList(type, address)->empty()) return;
  MissingParts::Note(name(), address);
}

// Files the made object alone, without its children, and does not bind it: that is left to `Init`.
// `made` must not be null.
template <class T>
T* MenuSpriteInfo::Enter(T* made) {
  AddObject(made->sceneObject(), false);
  return made;
}

MenuSpriteInfo* MenuSpriteInfo::Create() {
  return UICreator::CreateMenuSpriteInfo(*UICreator::CreateCanvas(nullptr)->sceneObject());
}
UIButton* MenuSpriteInfo::CreateButton(SceneObject* parent) { return Enter(UICreator::CreateButton(Below(parent))); }
UIText* MenuSpriteInfo::CreateText(SceneObject* parent) { return Enter(UICreator::CreateText(Below(parent))); }
UITextPro* MenuSpriteInfo::CreateTextPro(SceneObject* parent) { return Enter(UICreator::CreateTextPro(Below(parent))); }
UISlider* MenuSpriteInfo::CreateSlider(SceneObject* parent) { return Enter(UICreator::CreateSlider(Below(parent))); }
UIScrollView* MenuSpriteInfo::CreateScroll(SceneObject* parent) { return Enter(UICreator::CreateScroll(Below(parent))); }
UIScrollBar* MenuSpriteInfo::CreateScrollBar(std::string_view name, SceneObject* parent, bool horizontal) {
  return Enter(UICreator::CreateScrollBar(name, Below(parent), horizontal));
}
UINumber* MenuSpriteInfo::CreateNumber(SceneObject* parent) { return Enter(UICreator::CreateNumber(Below(parent))); }
UIToggle* MenuSpriteInfo::CreateToggle(SceneObject* parent) { return Enter(UICreator::CreateToggle(Below(parent))); }
UIPinHole* MenuSpriteInfo::CreatePinHole(SceneObject* parent) { return Enter(UICreator::CreatePinHole(Below(parent))); }
UIPieChart* MenuSpriteInfo::CreatePieChart(SceneObject* parent) { return Enter(UICreator::CreatePieChart(Below(parent))); }
UIInputField* MenuSpriteInfo::CreateInputField(SceneObject* parent) { return Enter(UICreator::CreateInputField(Below(parent))); }
// Images and textures have no `WidgetType`, so they bypass `Enter` and stay out of the lists.
UIImage* MenuSpriteInfo::CreateImage(SceneObject* parent) { return UICreator::CreateImage(Below(parent)); }
UITexture* MenuSpriteInfo::CreateTexture(SceneObject* parent) { return UICreator::CreateTexture(Below(parent)); }

std::string MenuSpriteInfo::FindError(const SceneObject* object, bool inChild) const {
  const std::string& name = object->name();
  // `char` may be signed, and then a byte from 0x80 up would be negative and pass; hence the cast.
  const auto wide = [](char c) { return c == ' ' || static_cast<unsigned char>(c) >= 0x80; };
  if (std::ranges::any_of(name, wide)) return name + ": only single-byte letters, and no spaces";
  static const engine::ClassInfo* const ENGINE_CONTROLS[] = {
      &engine::ImageGraphic::Class(), &engine::RawImageGraphic::Class(), &engine::TextGraphic::Class(),
      &engine::TextMesh::Class(),     &engine::Toggle::Class(),          &engine::Scrollbar::Class(),
      &engine::ScrollRect::Class(),   &engine::Slider::Class(),          &engine::InputField::Class()};
  for (Component* component : object->components()) {
    const engine::ClassInfo* info = &component->classInfo();
    // Compares the exact class, so a class derived from an engine control passes.
    if (std::ranges::find(ENGINE_CONTROLS, info) != std::end(ENGINE_CONTROLS))
      return name + ": " + std::string(info->name) + " where the game has a widget of its own";
    const auto* widget = dynamic_cast<const IUIWidget*>(component);
    // On the root, engine graphics of any class count too, even those not listed above.
    if (object == sceneObject() && (widget != nullptr || component->IsA(engine::Graphic::Class())))
      return name + ": the root of a layout is no widget";
    if (widget != nullptr && widget->IsError()) return name + ": " + std::string(info->name) + " is not finished";
  }
  if (inChild) {
    for (const SceneObject* child : object->children())
      if (std::string error = FindError(child); !error.empty()) return error;
  }
  return {};
}

}  // namespace Orvane
