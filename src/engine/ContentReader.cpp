/*
 * Turns JSON values into colours, numbers and assets, and reports what does not fit to the current
 * world. Names of colours and numbers go to the theme. Assets come from Resources, where a
 * callback decides whether a candidate fits; ReadAsset uses the field itself as that callback.
 */
#include "engine/ContentReader.h"

#include "engine/Mesh.h"
#include "engine/Resources.h"
#include "engine/Theme.h"
#include "engine/World.h"

namespace engine {

void ContentReader::Expected(const Json& at, std::string what) {
  World::Current().reportError(JsonError{f_file, at.line(), at.column(), std::move(what)}.Message());
}

void ContentReader::UnknownMember(const JsonMember& member, std::span<const Field> fields) {
  std::string known;
  for (const Field& field : fields) known += (known.empty() ? "" : ", ") + std::string(field.name);
  Expected(member.value, (known.empty() ? "no fields" : "one of the fields " + known) + ", not \"" + member.name + "\"");
}

std::optional<Color> ContentReader::ColorNamed(std::string_view name) { return Theme::Get().FindColor(name); }

std::optional<double> ContentReader::NumberNamed(std::string_view name) { return Theme::Get().FindNumber(name); }

std::shared_ptr<Asset> ContentReader::FindAsset(const Json& json, const Resources::Accepts& accepts) {
  Resources& resources = Resources::Get();
  std::shared_ptr<Asset> asset;
  if (json.IsObject()) {
    asset = resources.Make(json, f_file, "", accepts);
    if (!asset) Expected(json, "what this field takes: a picture with shapes, a material with a shader, a mesh with primitives");
    return asset;
  }
  const std::string& name = json.AsText();
  // The first theme entry that fits wins, and Resources is asked for the name only if none did.
  // The theme's file name goes along because this JSON comes from there, not from f_file.
  for (const Json* named : Theme::Get().FindAssets(name))
    if (!asset) asset = resources.Make(*named, Theme::FILE_NAME, name, accepts);
  if (!asset) asset = resources.Find(name, accepts);
  if (!asset) Expected(json, "the name of a fitting asset, not \"" + name + "\"");
  return asset;
}

void ContentReader::ReadAsset(const FieldKind& kind, void* value, const Json& json) {
  if (json.IsNull()) return kind.setAsset(value, nullptr);
  // An asset of the wrong kind shows by the field reading back null after it was set. The former
  // asset is then put back, so a failed search leaves the field as it was.
  FindAsset(json, [&](const std::shared_ptr<Asset>& asset) {
    const std::shared_ptr<Asset> before = kind.asset(value);
    kind.setAsset(value, asset);
    if (kind.asset(value) != nullptr) return true;
    kind.setAsset(value, before);
    return false;
  });
}

}  // namespace engine
