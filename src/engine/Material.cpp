/*
 * Stores what a material sets itself and asks the shader for the rest. Numbers are looked up among
 * the set values first, then in the shader's defaults; setters go through Touch, which makes the
 * entry if need be and takes a new version. Keywords are kept by name, and UpdateKeywords turns
 * them into bits by their places in the present shader's list, so it must run after a change of
 * either. Versions come from one counter for all materials.
 */
#include "engine/Material.h"

#include "engine/Wrap.h"

namespace engine {

namespace {

const PropertyId MAIN_TEXTURE("_MainTex"), MAIN_COLOR("_Color");

uint64_t NextVersion() {
  // The first number given out is 1, so a cache can let 0 stand for a slot that holds nothing yet.
  static uint64_t last = 0;
  return ++last;
}

}  // namespace

Material::Material(std::shared_ptr<Shader> shader) : f_version(NextVersion()) { SetShader(std::move(shader)); }

Material::Material(const Material& other)
    : Asset(other),
      renderQueue(other.renderQueue),
      f_shader(other.f_shader),
      f_values(other.f_values),
      f_keywords(other.f_keywords),
      f_keywordBits(other.f_keywordBits),
      f_tags(other.f_tags),
      f_version(NextVersion()) {}

void Material::SetShader(std::shared_ptr<Shader> shader) {
  f_shader = std::move(shader);
  // A queue set by hand is lost here, while a null shader leaves the queue as it was.
  if (f_shader != nullptr) renderQueue = f_shader->renderQueue;
  UpdateKeywords();
}

bool Material::Covers() const {
  // A hole property above 0 lets things show through: at 0.5 the material does not cover, even if
  // its shader says it can.
  return f_shader != nullptr && f_shader->covers &&
         std::ranges::none_of(f_shader->holes, [this](PropertyId id) { return GetFloat(id) > 0; });
}

bool Material::HasProperty(PropertyId id) const { return f_shader != nullptr && f_shader->FindProperty(id) != nullptr; }

const Material::Value* Material::Find(PropertyId id) const {
  const auto found = std::ranges::find(f_values, id.value, [](const Value& v) { return v.id.value; });
  return found != f_values.end() ? &*found : nullptr;
}

// A new entry starts from the shader's default, so setting only x or only a texture keeps the
// other parts. From then on the entry answers, also under a later shader with another default. Use
// the reference at once: the next new entry may move the list.
Material::Value& Material::Touch(PropertyId id) {
  f_version = NextVersion();
  if (const Value* value = Find(id)) return const_cast<Value&>(*value);
  const ShaderProperty* property = f_shader != nullptr ? f_shader->FindProperty(id) : nullptr;
  return f_values.emplace_back(Value{id, property != nullptr ? property->value : Vector4()});
}

Vector4 Material::ValueOf(PropertyId id) const {
  if (const Value* value = Find(id)) return value->value;
  const ShaderProperty* property = f_shader != nullptr ? f_shader->FindProperty(id) : nullptr;
  return property != nullptr ? property->value : Vector4();
}

int32_t Material::GetInt(PropertyId id) const { return Wrap::To(ValueOf(id).x); }
void Material::SetInt(PropertyId id, int32_t value) { SetFloat(id, static_cast<float>(value)); }

float Material::GetFloat(PropertyId id) const { return ValueOf(id).x; }
void Material::SetFloat(PropertyId id, float value) {
  // An equal value leaves the version alone, but a first one is stored even if it equals the
  // shader's default, so that a later shader finds it.
  if (const Value* old = Find(id); old == nullptr || old->value.x != value) Touch(id).value.x = value;
}

Color Material::GetColor(PropertyId id) const {
  const Vector4 v = ValueOf(id);
  return {v.x, v.y, v.z, v.w};
}
void Material::SetColor(PropertyId id, const Color& c) { SetVector(id, {c.r, c.g, c.b, c.a}); }

Vector4 Material::GetVector(PropertyId id) const { return ValueOf(id); }
void Material::SetVector(PropertyId id, const Vector4& value) {
  if (const Value* old = Find(id); old == nullptr || old->value != value) Touch(id).value = value;
}

std::shared_ptr<Texture> Material::GetTexture(PropertyId id) const {
  const Value* value = Find(id);
  return value != nullptr ? value->texture : nullptr;
}
void Material::SetTexture(PropertyId id, std::shared_ptr<Texture> texture) {
  if (const Value* old = Find(id); old == nullptr || old->texture != texture) Touch(id).texture = std::move(texture);
}

Vector2 Material::GetTextureOffset(PropertyId id) const {
  const Value* value = Find(id);
  return value != nullptr ? Vector2{value->placement.z, value->placement.w} : Vector2();
}
void Material::SetTextureOffset(PropertyId id, Vector2 offset) {
  Value& value = Touch(id);
  value.placement.z = offset.x, value.placement.w = offset.y;
}
Vector2 Material::GetTextureScale(PropertyId id) const {
  const Value* value = Find(id);
  return value != nullptr ? Vector2{value->placement.x, value->placement.y} : Vector2{1, 1};
}
void Material::SetTextureScale(PropertyId id, Vector2 scale) {
  Value& value = Touch(id);
  value.placement.x = scale.x, value.placement.y = scale.y;
}

std::shared_ptr<Texture> Material::mainTexture() const { return GetTexture(MAIN_TEXTURE); }
void Material::SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture(MAIN_TEXTURE, std::move(texture)); }
Color Material::color() const {
  // Where the colour is neither set nor declared, GetColor would answer four zeros.
  return Find(MAIN_COLOR) != nullptr || HasProperty(MAIN_COLOR) ? GetColor(MAIN_COLOR) : Color();
}
void Material::SetColor(const Color& color) { SetColor(MAIN_COLOR, color); }

void Material::CopyPropertiesFrom(const Material& other) {
  if (&other == this) return;
  f_values = other.f_values;
  f_keywords = other.f_keywords;
  // The names come from the other material, but the bits must follow this one's own shader.
  UpdateKeywords();
}

void Material::UpdateKeywords() {
  f_version = NextVersion();
  f_keywordBits = 0;
  if (f_shader == nullptr) return;
  // If the shader lists A, B and C, and A and C are enabled, the bits are 1 + 4 = 5. A name that
  // the shader lacks sets no bit but stays in the list for a later shader.
  for (size_t i = 0; i < f_shader->keywords.size(); ++i)
    if (IsKeywordEnabled(f_shader->keywords[i])) f_keywordBits |= 1u << i;
}

void Material::EnableKeyword(std::string_view keyword) {
  if (IsKeywordEnabled(keyword)) return;
  f_keywords.emplace_back(keyword);
  UpdateKeywords();
}
void Material::DisableKeyword(std::string_view keyword) {
  if (std::erase(f_keywords, keyword) != 0) UpdateKeywords();
}
bool Material::IsKeywordEnabled(std::string_view keyword) const {
  return std::ranges::find(f_keywords, keyword) != f_keywords.end();
}

void Material::SetOverrideTag(std::string_view tag, std::string_view value) {
  // Erased first, so a tag has one entry at most and an empty value simply removes it.
  std::erase_if(f_tags, [&](const auto& entry) { return entry.first == tag; });
  if (!value.empty()) f_tags.emplace_back(tag, value);
}
// The answer points into the stored tag, so it holds only until the tags change.
std::string_view Material::GetTag(std::string_view tag) const {
  for (const auto& [name, value] : f_tags)
    if (name == tag) return value;
  return {};
}

void Material::OnDestroy() {
  f_shader = nullptr;
  f_values = {};
}

}  // namespace engine
