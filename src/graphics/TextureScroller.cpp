/*
 * Moves textures by a distance that grows with the frame time. OnStart looks up the drawable
 * above, the widget or renderer on the same object and their materials; OnUpdate then runs the
 * scroll entries unless that drawable is paused. An entry ends either in the UV window of a widget
 * or in the texture offset of a material. The materials are fetched once, so a material that is
 * exchanged later is not followed.
 */
#include "graphics/TextureScroller.h"

#include "engine/Enum.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "framework/Mathf.h"
#include "ui/DisplayWidgets.h"

namespace Orvane {

using engine::Vector2;

namespace {
constexpr std::string_view MAIN_TEXTURE = "_MainTex";

/// Into the rectangle's own size, which may be tiny.
float Wrap(float place, float size) {
  // A remainder by 0 would be NaN, so a window without size keeps its place.
  if (size <= 0) return place;
  const float rest = std::fmod(place, size);
  // std::fmod keeps the sign of its first argument: -0.25 in a size of 1 leaves -0.25, which
  // becomes 0.75.
  return rest < 0 ? rest + size : rest;
}
}  // namespace

std::span<const engine::EnumName> NamesOf(TextureScroller::DIRECTION) {
  static constexpr engine::EnumName NAMES[] = {{"UNSET", 0}, {"UP", 1}, {"DOWN", 2}, {"LEFT", 3}, {"RIGHT", 4}, {"ANGLE", 5}};
  return NAMES;
}

std::span<const engine::Field> TextureScroller::ScrollInfo::Fields() {
  static const engine::Field FIELDS[] = {
      FIELD(ScrollInfo, targetMaterialNo), FIELD(ScrollInfo, direction), FIELD(ScrollInfo, angle), FIELD(ScrollInfo, speed),
      FIELD(ScrollInfo, propertyName),     FIELD(ScrollInfo, offsetUV)};
  return FIELDS;
}

DEFINE_CLASS(TextureScroller, GraphicObject, "TextureScroller", FIELD(TextureScroller, scrollInfos))

void TextureScroller::OnAwake() {
  // It stands on an object of the layout, which keeps its name.
  const std::string name = GetName();
  GraphicObject::OnAwake();
  SetName(name);
}

void TextureScroller::OnStart() {
  f_graphicObject = Object::FindParentObject<GraphicObject>(sceneObject());
  if (f_graphicObject) SetOwner(f_graphicObject->GetOwner());
  if ((f_uiTexture = sceneObject()->GetComponent<UITexture>())) f_materials = {f_uiTexture->GetMaterial()};
  // A renderer comes second and so replaces the widget's single material when the object has both.
  if ((f_renderer = sceneObject()->GetComponent<engine::Renderer>())) f_materials = f_renderer->materials();
}

void TextureScroller::OnUpdate() {
  if (f_graphicObject && f_graphicObject->IsPaused()) return;
  if (!f_renderer && !f_uiTexture) return;
  for (ScrollInfo& info : scrollInfos) Scroll(info);
}

void TextureScroller::Scroll(ScrollInfo& info) {
  // An entry without a property name scrolls the main texture.
  const std::string_view property = info.propertyName.empty() ? MAIN_TEXTURE : std::string_view(info.propertyName);
  // The window of a widget moves on from where it is; everything else is placed by the whole distance.
  const bool movesWindow = !f_renderer && property == MAIN_TEXTURE;
  const float step = engine::World::Current().clock().deltaTime() * info.speed;
  // At speed 0.5 and a frame of 0.02 seconds the step is 0.01. The window already holds the
  // earlier steps, so adding up the distance there would count them again; a material offset is
  // written afresh and needs the sum.
  info.totalSpeed = movesWindow ? step : info.totalSpeed + step;

  Vector2 offset = info.offsetUV;
  switch (info.direction) {
    case DIRECTION::UNSET: break;
    case DIRECTION::UP: offset.y += info.totalSpeed; break;
    case DIRECTION::DOWN: offset.y -= info.totalSpeed; break;
    case DIRECTION::LEFT: offset.x -= info.totalSpeed; break;
    case DIRECTION::RIGHT: offset.x += info.totalSpeed; break;
    // Angle 0 gives (1, 0) and so runs like RIGHT.
    case DIRECTION::ANGLE: offset = offset + Vector2{Mathf::Cos(info.angle), Mathf::Sin(info.angle)} * info.totalSpeed; break;
  }
  // Whole turns are dropped and the sign stays: 2.25 becomes 0.25, and -1.25 becomes -0.25.
  offset = {std::fmod(offset.x, 1.0f), std::fmod(offset.y, 1.0f)};
  if (movesWindow) {
    // OnUpdate goes on only with a renderer or a widget, so without a renderer the widget is
    // there.
    engine::Rect& window = f_uiTexture->uvRect;
    window.x = Wrap(window.x + offset.x, window.width);
    // A negative material number turns into a huge size_t and fails the bounds check, so such an
    // entry does nothing.
    window.y = Wrap(window.y + offset.y, window.height);
  } else if (const auto number = static_cast<size_t>(info.targetMaterialNo);
             number < f_materials.size() && f_materials[number] != nullptr) {
    f_materials[number]->SetTextureOffset(engine::PropertyId(property), offset);
  }
}

}  // namespace Orvane
