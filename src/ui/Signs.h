#pragma once

#include "ui/MenuSprite.h"

#include <iterator>

namespace Orvane {

/// Shows the image that a table has for a value (see the names in Data). A value beyond the table keeps what is there
/// and gives false.
template <class Images, class X>
bool SetSign(MenuSprite& sprite, const Images& images, X value, const PartAddress& part) {
  const auto index = static_cast<size_t>(value);
  if (index >= std::size(images)) return false;
  sprite.SetImage(images[index], part);
  return true;
}

/// The image for the condition that the special move of a secret book brings on; empty without one.
std::string ConditionSignOf(int32_t itemID);

}  // namespace Orvane
