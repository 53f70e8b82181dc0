#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

/// A number in a text of a menu sprite that counts to its new value within a second, with a sound, a pop and a colour. The
/// screen that keeps it updates it in every tick.
class UpDownValue {
 public:
  static constexpr int32_t TIME_ADD = 30;
  static constexpr float SCALE = 1.2f;

  /// `preposition` stands before the number; `signShown` puts a plus or a minus there.
  UpDownValue(int32_t initValue, MenuSprite* menuSprite, std::string_view textAreaName, std::string_view partsName = {},
              Define::SE upSound = Define::SE::None, Define::SE downSound = Define::SE::None, bool signShown = false,
              std::string_view preposition = {});

  /// Counts to `value`, which lies `n` from the value before.
  void Add(int32_t n, int32_t value);
  /// `forced` writes the text although nothing has changed.
  void Update(bool forced);

  /// What the text shows, and where it counts to.
  int32_t displayValue, currentValue;
  Define::SE upSound, downSound;

 private:
  engine::Ref<MenuSprite> menuSprite;
  std::string textAreaName, partsName, preposition;
  engine::Vector3 scale;
  int32_t addValue = 0;
  bool adding = false;
  bool signShown;
};

}  // namespace Orvane
