/*
 * Looks up the shared look in one JSON document that is read once, when the world first makes its
 * theme. Colors, numbers and assets are looked up in the JSON on each call. Styles are turned into
 * templates on first use and kept in a map, so later callers share one template.
 */
#include "engine/Theme.h"

#include "engine/ContentFolder.h"
#include "engine/FieldJson.h"
#include "engine/Numbers.h"
#include "engine/Template.h"
#include "engine/World.h"

namespace engine {

Theme::Theme() {
  JsonError error;
  // A missing file is parsed as empty text, and a parse error is reported to the world instead of
  // thrown.
  if (auto json = Json::Parse(ReadContentFile(FILE_NAME).value_or(""), &error, FILE_NAME)) f_json = std::move(*json);
  else World::Current().reportError(error.Message());
}

Theme& Theme::Get() { return World::Current().State<Theme>(); }

std::optional<Color> Theme::FindColor(std::string_view name) const {
  float alpha = 1;
  if (const size_t space = name.find(' '); space != name.npos && name.ends_with('%')) {
    alpha = ParseNumber<float>(name.substr(space, name.size() - 1 - space)).value_or(100) / 100;
    name = name.substr(0, space);
  }
  const Json& value = f_json["colors"][name];
  // A name that the theme gives no text for is parsed as a color itself.
  std::optional<Color> color = ParseColor(value.IsText() ? value.AsText() : name);
  if (color) color->a *= alpha;
  return color;
}

std::optional<double> Theme::FindNumber(std::string_view name) const {
  const Json& value = f_json["sizes"][name];
  return value.IsNumber() ? std::optional(value.AsNumber()) : std::nullopt;
}

std::shared_ptr<Template> Theme::FindStyle(std::string_view name) {
  const Json* style = f_json["styles"].Find(name);
  if (!style) return nullptr;
  const auto [entry, fresh] = f_styles.try_emplace(std::string(name));
  if (!fresh) return entry->second;  // null while the style is being read: it cannot use itself
  std::shared_ptr<Template> read = Template::Read(*style, FILE_NAME, std::string(name));
  // Looked up again, since reading may add other styles, and a rehash would invalidate `entry`.
  return f_styles[std::string(name)] = std::move(read);
}

std::vector<const Json*> Theme::FindAssets(std::string_view name) const {
  std::vector<const Json*> found;
  for (const char* group : {"pictures", "materials", "animations"})
    if (const Json* asset = f_json[group].Find(name)) found.push_back(asset);
  return found;
}

}  // namespace engine
