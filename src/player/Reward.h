#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <string>

namespace Orvane {

enum class RewardType : int32_t {
  None = -1, Character, Coach, Formation, HomeBackGround, Item, Manager, Sticker, Tactics, Stamp, CharacterBase, Diorama
};

/// Everything that a player can be given has an ID of nine digits.
struct Reward {
  using Type = RewardType;

  /// The first two digits tell it.
  static Type GetType(int32_t ID);
  /// Empty without a picture. Characters have one of 256 pixels alone.
  static std::string GetIconTextureFullName(int32_t ID, Define::TextureSize textureSize);
};

}  // namespace Orvane
