#include "graphics/SpriteCollection.h"

#include "engine/Image.h"
#include "framework/HashCode.h"

namespace Orvane {

using engine::Image;

DEFINE_CLASS(SpriteCollection, Component, "SpriteCollection", FIELD(SpriteCollection, mainTexture), FIELD(SpriteCollection, sprites))
DEFINE_CLASS(SpriteInfo, Component, "SpriteInfo", FIELD(SpriteInfo, spriteCollection))

void SpriteCollection::AddSprite(std::shared_ptr<Image> image) {
  if (image == nullptr) return;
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

SpriteCollection* RebuildCollection(engine::SceneObject& object, const SpriteCollection* original,
                                    const std::shared_ptr<engine::Texture>& texture, bool sizeAdjust) {
  auto* collection = object.AddComponent<SpriteCollection>();
  collection->mainTexture = texture;
  if (original == nullptr) return collection;
  for (const auto& image : original->sprites) {
    if (image == nullptr) continue;
    const engine::Rect& rect = image->rect;
    float fx = 1, fy = 1, scale = 1;
    if (sizeAdjust && texture != nullptr && rect.width > 0 && rect.height > 0) {
      fx = static_cast<float>(texture->width()) / rect.width;
      fy = static_cast<float>(texture->height()) / rect.height;
      scale = std::max(fx, fy);
    }
    const engine::Vector2 pivot{rect.width > 0 ? image->pivot.x / rect.width : 0.5f,
                                rect.height > 0 ? image->pivot.y / rect.height : 0.5f};
    const auto copy = std::make_shared<Image>(texture, engine::Rect{rect.x * fx, rect.y * fy, rect.width * fx, rect.height * fy},
                                              pivot, image->pixelsPerUnit * scale);
    copy->name = image->name;
    copy->border = image->border;
    collection->AddSprite(copy);
  }
  return collection;
}

}  // namespace Orvane
