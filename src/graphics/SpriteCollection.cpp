/*
 * Keeps named images in a vector and finds them by hash or by full name. The hash index is a cache
 * over the vector: empty means not built yet, otherwise it holds positions in the vector, so it
 * has to be dropped when `sprites` is changed from outside. RebuildCollection makes a second set,
 * whose images show another texture, and fills it through AddSprite.
 */
#include "graphics/SpriteCollection.h"

#include "engine/Image.h"
#include "framework/HashCode.h"

namespace Orvane {

using engine::Image;

DEFINE_CLASS(SpriteCollection, Component, "SpriteCollection", FIELD(SpriteCollection, mainTexture),
             FIELD(SpriteCollection, sprites))
DEFINE_CLASS(SpriteInfo, Component, "SpriteInfo", FIELD(SpriteInfo, spriteCollection))

void SpriteCollection::AddSprite(std::shared_ptr<Image> image) {
  if (image == nullptr) return;
  // Indexing just the new image over a filled vector would make an unbuilt index look complete:
  // with two unindexed images and a third added here, GetSprite would no longer find the first two
  // by hash.
  if (!f_hashList.empty() || sprites.empty()) f_hashList.try_emplace(HashCode::Make(image->name), sprites.size());
  sprites.push_back(std::move(image));
}

std::shared_ptr<Image> SpriteCollection::GetSprite(uint32_t hashCode) const {
  if (f_hashList.empty())
    for (size_t i = 0; i < sprites.size(); i++)
      if (sprites[i] != nullptr) f_hashList.try_emplace(HashCode::Make(sprites[i]->name), i);
  const auto found = f_hashList.find(hashCode);
  return found != f_hashList.end() ? sprites[found->second] : nullptr;
}

std::shared_ptr<Image> SpriteCollection::GetSprite(std::string_view spriteName) const {
  for (const auto& image : sprites)
    if (image != nullptr && image->name == spriteName) return image;
  return nullptr;
}

void SpriteCollection::Clear() {
  mainTexture = nullptr;
  sprites.clear();
  f_hashList.clear();
}

namespace {

/// What an image of the set shows of a texture that takes the place of its own.
engine::Rect ShareOf(const Image& image, const SpriteCollection& set, const engine::Texture& texture) {
  const auto width = static_cast<float>(texture.width()), height = static_cast<float>(texture.height());
  if (image.texture == nullptr || image.texture != set.mainTexture) return {0, 0, width, height};
  // From a texture of 512 x 512 to one of 1024 x 1024 both factors are 2, so {64, 0, 128, 32}
  // becomes {128, 0, 256, 64}.
  const float x = width / static_cast<float>(image.texture->width()), y = height / static_cast<float>(image.texture->height());
  return {image.rect.x * x, image.rect.y * y, image.rect.width * x, image.rect.height * y};
}

}  // namespace

SpriteCollection* RebuildCollection(engine::SceneObject& object, const SpriteCollection* original,
                                    const std::shared_ptr<engine::Texture>& texture) {
  auto* collection = object.AddComponent<SpriteCollection>();
  collection->mainTexture = texture;
  if (original == nullptr) return collection;
  for (const auto& image : original->sprites) {
    if (image == nullptr) continue;
    const engine::Rect& old = image->rect;
    const engine::Rect rect = texture != nullptr ? ShareOf(*image, *original, *texture) : old;
    const bool empty = old.width <= 0 || old.height <= 0;
    // Pixels per unit grow with the picture: 128 pixels at 100 become 256 at 200, still 1.28
    // units. If the sides grow unequally, the larger ratio keeps both within the old size.
    const float scale = empty ? 1 : std::max(rect.width / old.width, rect.height / old.height);
    // The stored pivot is in pixels and is handed on as a fraction of the size, which an empty
    // rectangle cannot give; that one gets the centre.
    const engine::Vector2 pivot =
        empty ? engine::Vector2(0.5f, 0.5f) : engine::Vector2(image->pivot.x / old.width, image->pivot.y / old.height);
    const auto copy = std::make_shared<Image>(texture, rect, pivot, image->pixelsPerUnit * scale);
    // The name must be set before AddSprite, which may hash it.
    copy->name = image->name;
    copy->border = {image->border.x * scale, image->border.y * scale, image->border.z * scale, image->border.w * scale};
    collection->AddSprite(copy);
  }
  return collection;
}

}  // namespace Orvane
