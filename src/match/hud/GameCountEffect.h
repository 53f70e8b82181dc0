#pragma once

#include "graphics/Effect.h"

#include <array>
#include <string_view>

namespace Orvane {

class MenuSprite;

/// Both edges of the screen glow while a half is about to end. Its layouts have been loaded with the match.
class GameCountEffect final : public EffectObject {
 public:
  static constexpr std::array<std::string_view, 2> FileNames{"MenuPrefabs/Effects/effect_game_time_count_left",
                                                             "MenuPrefabs/Effects/effect_game_time_count_right"};

  void OnStart() override;
};

}  // namespace Orvane
