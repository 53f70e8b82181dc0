#pragma once

#include "engine/Ref.h"

#include <cstdint>
#include <string_view>

namespace Orvane {

class MenuSprite;

/// What tactics cost. Where members take something off, both numbers take turns.
class TacticsCost {
 public:
  void Show(MenuSprite& sprite, std::string_view part, int32_t full, int32_t reduced);
  /// In every tick.
  void Update();

 private:
  void Write(bool reduced) const;

  engine::Ref<MenuSprite> f_sprite;
  std::string_view f_part;
  int32_t f_full = 0, f_reduced = 0;
  float f_time = 0;
};

}  // namespace Orvane
