#pragma once

#include <cstdint>
#include <string_view>

namespace Orvane {

class MenuSprite;
class Task;

/// What scripts put above all screens. Each sprite is hidden at first, and its layout has to be loaded.
struct ScriptSprites {
  static constexpr std::string_view LETTER_BOX = "MenuPrefabs/Effects/effect_trekkal_letterbox",
                                    SKIP = "MenuPrefabs/Systems/button_simple_skip";

  static MenuSprite* Add(Task& owner, std::string_view layout, std::string_view name, int32_t drawPriority);
  /// Bars at the upper and lower edge of the screen.
  static MenuSprite* AddLetterBox(Task& owner, std::string_view name);
  static MenuSprite* AddSkipButton(Task& owner, std::string_view name);
};

}  // namespace Orvane
