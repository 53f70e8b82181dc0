#pragma once

#include "engine/Scene.h"

#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {
class Image;
class Texture;
}  // namespace engine

namespace Orvane {

/// A set of images that are known by name.
class SpriteCollection final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// The texture from which the whole set was cut, if there is one.
  std::shared_ptr<engine::Texture> mainTexture;
  std::vector<std::shared_ptr<engine::Image>> sprites;

  /// Of two images with one name the first is found.
  void AddSprite(std::shared_ptr<engine::Image> image);
  std::shared_ptr<engine::Image> GetSprite(uint32_t hashCode) const;
  std::shared_ptr<engine::Image> GetSprite(std::string_view spriteName) const;
  void Clear();

  void HandleFieldsChanged() override { f_hashList.clear(); }
  void HandleDestroy() override { Clear(); }

 private:
  /// Name's key to place in the list; made when first needed.
  mutable std::unordered_map<uint32_t, size_t> f_hashList;
};

/// Names the set from which its part draws.
class SpriteInfo final : public engine::Component {
 public:
  DECLARE_CLASS()

  engine::Ref<SpriteCollection> spriteCollection;
};

/// The same images from another texture, as large as before whatever its resolution. An image that was cut from the set's
/// own texture takes the same share of the new one, any other the whole picture. Added to `object`.
SpriteCollection* RebuildCollection(engine::SceneObject& object, const SpriteCollection* original,
                                    const std::shared_ptr<engine::Texture>& texture);

}  // namespace Orvane
