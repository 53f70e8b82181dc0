#pragma once

#include <cstdint>

namespace Orvane {

enum class RsType : int32_t {
  None = -1, Prefab, Binary, Sound, Text, Sheet, Texture, Animation, SpriteCollection, Material, AnimationController,
  TimelineClip, DependencyData, ExternalTexture, AssetList
};

/// Where a load looks first: in what came with the game, or in what was downloaded.
enum class LoadMode : int32_t { PrioritizeInternal, PrioritizeExternal, PrioritizeExternalNecessary, InternalOnly, ExternalOnly };

}  // namespace Orvane
