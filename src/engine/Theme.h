#pragma once

#include "engine/Json.h"
#include "engine/Vector.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

class Asset;
class Template;

/// The one look of all screens, from content/Theme.json: what layouts name instead of repeating it.
class Theme {
 public:
  Theme();
  static Theme& Get();

  /// "accent", or "accent 40%" for a share of its opacity.
  std::optional<Color> FindColor(std::string_view name) const;
  std::optional<double> FindNumber(std::string_view name) const;
  /// A panel, a button or another piece that layouts `use`.
  std::shared_ptr<Template> FindStyle(std::string_view name);
  /// What "pictures", "materials" and "animations" describe by name.
  std::vector<const Json*> FindAssets(std::string_view name) const;

  const Json& json() const { return f_json; }
  static constexpr const char* FILE_NAME = "Theme.json";

 private:
  Json f_json;
  std::unordered_map<std::string, std::shared_ptr<Template>> f_styles;
};

}  // namespace engine
