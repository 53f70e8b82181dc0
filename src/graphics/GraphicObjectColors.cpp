/*
 * Keeps the colours of the whole object and of its parts, and writes them and other properties to
 * the parts' materials. A colour setter first stores its value in f_color or in the part's color
 * or mixColor, then CalculationColor multiplies the three and ReflectColorToObject passes the
 * product to the material. Whole-object moves feed their progress back through the same setters.
 * The material property setters bypass the stored colours, so the next calculation overwrites
 * whatever they wrote to a part's colour property.
 */
#include "engine/Material.h"
#include "graphics/GraphicObject.h"

namespace Orvane {

using engine::Material;
using engine::Vector3;

namespace {

/// Red, green and blue; alpha has operations of its own.
void TakeColor(Color& to, const Color& from) { to = Color(from.r(), from.g(), from.b(), to.a()); }

// Moves work on a Vector3, so the three channels travel as x, y and z. Alpha is left out and has a
// slot of its own.
Vector3 Numbers(const Color& color) {
  return {static_cast<float>(color.r()), static_cast<float>(color.g()), static_cast<float>(color.b())};
}

}  // namespace

void SetColorProperty(Material& material, std::string_view propertyName, const Color& color) {
  const engine::PropertyId id(propertyName);
  if (!material.HasProperty(id)) return;
  // The present colour is read back first because the material takes all four channels at once.
  // Red 255, 0, 0 written over 10, 20, 30 with alpha 0.5 gives 255, 0, 0, still with alpha 0.5.
  Color changed(material.GetColor(id));
  TakeColor(changed, color);
  material.SetColor(id, changed.ToEngineColor());
}

void SetAlphaProperty(Material& material, std::string_view propertyName, float alpha) {
  const engine::PropertyId id(propertyName);
  if (!material.HasProperty(id)) return;
  Color changed(material.GetColor(id));
  changed.SetA(alpha);
  material.SetColor(id, changed.ToEngineColor());
}

// Unlike SetColorProperty, this replaces alpha too, since the colour passed in is written whole.
void GraphicObject::TintMaterial(const Color& color, Part& part) const {
  const auto material = GetMaterial(part);
  if (material == nullptr) return;
  if (material->HasProperty(part.colorPropertyName))
    material->SetColor(engine::PropertyId(part.colorPropertyName), color.ToEngineColor());
  else
    material->SetColor(color.ToEngineColor());
}

// The product goes to the material and not back into part.color, so repeated calls do not darken
// the part further. Anything that changes one of the three factors has to call this afterwards, or
// the old colour stays on show.
void GraphicObject::CalculationColor(Part& part) {
  ReflectColorToObject(part.color.ToMuitiply(part.mixColor.ToMuitiply(f_color)), part);
}

void GraphicObject::ReflectColorToObject(const Color& color, Part& part) {
  const auto material = GetMaterial(part);
  // There is no fallback to the main colour here, as there is in TintMaterial: without the
  // property, the material stays untouched.
  if (material != nullptr && material->HasProperty(part.colorPropertyName))
    material->SetColor(engine::PropertyId(part.colorPropertyName), color.ToEngineColor());
}

// The whole object

void GraphicObject::SetColor(const Color& color) {
  TakeColor(f_color, color);
  f_colorChanged = true;
  // f_color is a factor in what each part shows, so the parts have to be calculated again after it
  // changes.
  ForParts({}, [this](Part& part) { CalculationColor(part); });
}

void GraphicObject::SetAlpha(float alpha) {
  f_color.SetA(alpha);
  f_colorChanged = true;
  ForParts({}, [this](Part& part) { CalculationColor(part); });
}

// The object has no mix colour of its own. The value lands in the parts' mixColor, and
// f_colorChanged stays as it was.
void GraphicObject::SetMixColor(const Color& color) { SetMixColor(color, {}); }

void GraphicObject::MoveColor(const Color& color, const MoveTiming& timing) {
  // When StartMove answers false, the end colour is set at once, so the request is not lost.
  if (!StartMove(TWEEN_COLOR, Numbers(f_color), Numbers(color), timing)) SetColor(color);
}
void GraphicObject::MoveAlpha(float alpha, const MoveTiming& timing) {
  // Only x carries the alpha, and OnUpdateOfMoveAlpha reads only x.
  if (!StartMove(TWEEN_ALPHA, {f_color.a(), 0, 0}, {alpha, 0, 0}, timing)) SetAlpha(alpha);
}
void GraphicObject::OnUpdateOfMoveColor(const Vector3& p) {
  // The casts drop the fraction, so a progress of 127.9 sets 127. The alpha of this temporary
  // colour does not matter, because SetColor copies only red, green and blue.
  SetColor(Color(static_cast<int32_t>(p.x), static_cast<int32_t>(p.y), static_cast<int32_t>(p.z)));
}

// Parts

void GraphicObject::SetColor(const Color& color, const PartAddress& address) {
  ForParts(address, [&](Part& part) {
    TakeColor(part.color, color);
    CalculationColor(part);
  });
}
Color GraphicObject::GetColor(const PartAddress& address) const {
  const Part* part = FirstPart(address);
  // This is the part's own colour, before the mix colour and the object's colour are multiplied
  // in. White stands in when no part is selected.
  return part != nullptr ? part->color : Color::white();
}

void GraphicObject::SetMixColor(const Color& color, const PartAddress& address) {
  ForParts(address, [&](Part& part) {
    TakeColor(part.mixColor, color);
    CalculationColor(part);
  });
}
Color GraphicObject::GetMixColor(const PartAddress& address) const {
  const Part* part = FirstPart(address);
  return part != nullptr ? part->mixColor : Color::white();
}

// The overload with an address comes through here for each part, so a subclass that overrides this
// one changes both.
void GraphicObject::SetAlpha(float alpha, Part& part) {
  part.color.SetA(alpha);
  CalculationColor(part);
}
void GraphicObject::SetAlpha(float alpha, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetAlpha(alpha, part); });
}
float GraphicObject::GetAlpha(const PartAddress& address) const {
  const Part* part = FirstPart(address);
  return part != nullptr ? part->color.a() : 1;
}

void GraphicObject::MoveColor(const Color& color, const MoveTiming& timing, const PartAddress& address) {
  // A time below 1 sets the end colour without a move. The setter knows nothing of moves, so
  // MovedParts has to translate the address here.
  if (timing.time < 1) return SetColor(color, MovedParts(address));
  // Each part starts from its own present colour, so parts with different colours can share one
  // call. The lambda must not capture anything, because MoveParts takes a plain function pointer.
  MoveParts(TWEEN_COLOR, Numbers(color), timing, address, [](const Part& part) { return Numbers(part.color); });
}
void GraphicObject::MoveAlpha(float alpha, const MoveTiming& timing, const PartAddress& address) {
  if (timing.time < 1) return SetAlpha(alpha, MovedParts(address));
  MoveParts(TWEEN_ALPHA, {alpha, 0, 0}, timing, address, [](const Part& part) { return Vector3{part.color.a(), 0, 0}; });
}

void GraphicObject::SetColorPropertyName(std::string_view propertyName, const PartAddress& address) {
  // Only the name changes. The new property gets its colour at the next CalculationColor, and the
  // old one keeps what was last written to it.
  ForParts(address, [&](Part& part) { part.colorPropertyName = propertyName; });
}

// Materials

void GraphicObject::SetMaterial(const std::shared_ptr<Material>& material, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetMaterial(material, part); });
}

std::shared_ptr<Material> GraphicObject::GetMaterial(const PartAddress& address) const {
  // Parts without a material are skipped, so the answer may come from a later part than the first
  // one selected.
  for (const auto& part : *GetPartsList(address))
    if (auto material = GetMaterial(*part)) return material;
  return nullptr;
}

namespace {

/// Calls `set` for each selected part's material that has the property.
template <class List, class MaterialOf, class Set>
void ForProperty(const List& list, std::string_view propertyName, MaterialOf materialOf, Set set) {
  // The list is walked by reference and not kept as in ForParts, so `set` must not replace the
  // layout. An empty selection passes without a note to MissingParts.
  if (propertyName.empty()) return;
  const engine::PropertyId id(propertyName);
  for (const auto& part : *list) {
    const std::shared_ptr<Material> material = materialOf(*part);
    if (material != nullptr && material->HasProperty(id)) set(*material, id);
  }
}

}  // namespace

void GraphicObject::SetMaterialPropertyOfTexture(std::string_view propertyName, const std::shared_ptr<engine::Texture>& texture,
                                                 const PartAddress& address) {
  // This case has to come before ForProperty, which ignores an empty name.
  if (propertyName.empty()) {
    ForParts(address, [&](Part& part) {
      if (const auto material = GetMaterial(part)) material->SetMainTexture(texture);
    });
    return;
  }
  ForProperty(GetPartsList(address), propertyName, [this](Part& part) { return GetMaterial(part); },
              [&](Material& material, engine::PropertyId id) { material.SetTexture(id, texture); });
}

void GraphicObject::SetMaterialPropertyOfInteger(std::string_view propertyName, int32_t value, const PartAddress& address) {
  ForProperty(GetPartsList(address), propertyName, [this](Part& part) { return GetMaterial(part); },
              [&](Material& material, engine::PropertyId id) { material.SetInt(id, value); });
}

void GraphicObject::SetMaterialPropertyOfFloat(std::string_view propertyName, float value, const PartAddress& address) {
  ForProperty(GetPartsList(address), propertyName, [this](Part& part) { return GetMaterial(part); },
              [&](Material& material, engine::PropertyId id) { material.SetFloat(id, value); });
}

void GraphicObject::SetMaterialPropertyOfColor(std::string_view propertyName, const Color& color, const PartAddress& address) {
  // An empty name means nothing here; only the texture setter reads it as the main one.
  if (propertyName.empty()) return;
  ForParts(address, [&](Part& part) {
    if (const auto material = GetMaterial(part)) SetColorProperty(*material, propertyName, color);
  });
}

void GraphicObject::SetMaterialPropertyOfAlpha(std::string_view propertyName, float alpha, const PartAddress& address) {
  if (propertyName.empty()) return;
  ForParts(address, [&](Part& part) {
    if (const auto material = GetMaterial(part)) SetAlphaProperty(*material, propertyName, alpha);
  });
}

void GraphicObject::SetMaterialPropertyOfVector4(std::string_view propertyName, const engine::Vector4& vector,
                                                 const PartAddress& address) {
  ForProperty(GetPartsList(address), propertyName, [this](Part& part) { return GetMaterial(part); },
              [&](Material& material, engine::PropertyId id) { material.SetVector(id, vector); });
}

}  // namespace Orvane
