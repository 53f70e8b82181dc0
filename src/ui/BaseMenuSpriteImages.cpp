/*
 * Puts images, sprite collections, textures, fill amounts and colours on the selected parts of a
 * layout. Setters go through ForRenderers, and image changes end in ShowImage, which finds a
 * sprite by the hash of its name in the collection the part holds. A texture that is not loaded
 * yet becomes an entry in f_textureLoadList and its part turns transparent;
 * ReflectTextureToGraphicObject later passes the loaded texture to PutTexture, which ends the
 * wait. A collection built for a texture belongs to its record in spriteCollectionCreated, and is
 * destroyed only after the record has moved on to another.
 */
#include "assets/Resource.h"
#include "engine/Image.h"
#include "engine/Material.h"
#include "ui/BaseMenuSprite.h"
#include "ui/DisplayWidgets.h"
#include "ui/UITextPro.h"

namespace Orvane {

using LoadType = TextureLoadInfo::LoadType;

// Runs f on each selected record. An address that selects nothing is noted under the layout's file
// name and is otherwise harmless, so callers need no check of their own.
template <class F>
void BaseMenuSprite::ForRenderers(const PartAddress& address, F f) const {
  const auto list = GetRendererList(address);
  if (list->empty()) MissingParts::Note(f_fileName, address);
  for (const auto& record : *list) f(record);
}

// As ForRenderers, but parts without a uiImage are passed over silently.
template <class F>
void BaseMenuSprite::ForImages(const PartAddress& address, F f) const {
  ForRenderers(address, [&](const auto& record) { if (record->uiImage) f(*record->uiImage); });
}

// Images

void BaseMenuSprite::ShowImage(uint32_t imageHashCode, Record& record) {
  const SpriteCollection* collection = record.spriteInfo ? record.spriteInfo->spriteCollection.get() : nullptr;
  // The hash last shown counts as already done, so whoever swaps the collection must reset
  // lastSpriteHashCode first, or the same name would keep the old sprite.
  if (!record.uiImage || collection == nullptr || imageHashCode == record.lastSpriteHashCode) return;
  record.lastSprite = record.uiImage->image = collection->GetSprite(imageHashCode);
  record.lastSpriteHashCode = imageHashCode;
  if (record.lastSprite == nullptr || !record.rectTransform || !record.imageAutoResized) return;
  // Bounds are in units and the rect in layout pixels: a sprite of 0.64 by 0.32 units gives a size
  // of 64 by 32.
  const engine::Rect bounds = record.lastSprite->bounds();
  record.rectTransform->SetSize({bounds.width * PIXEL_TO_UNITS, bounds.height * PIXEL_TO_UNITS});
}

void BaseMenuSprite::SetImage(std::string_view imageName, const PartAddress& address) {
  const uint32_t hash = HashCode::Make(imageName);
  ForRenderers(address, [&](const auto& record) { ShowImage(hash, *record); });
}
void BaseMenuSprite::SetImageToGameObject(std::string_view imageName, int32_t instanceID) {
  SetImageToGameObject(HashCode::Make(imageName), instanceID);
}
// Searches the whole layout and stops at the first record with this ID; an unknown ID changes
// nothing and is not noted.
void BaseMenuSprite::SetImageToGameObject(uint32_t imageHashCode, int32_t instanceID) {
  for (const auto& record : *f_graphicRendererList.all())
    if (record->instanceID == instanceID) return ShowImage(imageHashCode, *record);
}

bool BaseMenuSprite::IsInCamera(const PartAddress& address) const {
  const auto& list = GetRendererList(address);
  return std::any_of(list->begin(), list->end(), [](const auto& r) { return r->uiImage && r->uiImage->IsInCamera(); });
}

// The record must have a spriteInfo, which is not tested here; both callers test it. The image now
// showing is looked up again by its name in the new collection. With a null collection ShowImage
// returns early, so that image stays.
void BaseMenuSprite::UseCollection(SpriteCollection* collection, Record& record) {
  record.spriteCollectionOverrided = true;
  record.spriteInfo->spriteCollection = collection;
  record.lastSprite = nullptr;
  record.lastSpriteHashCode = 0;
  if (record.uiImage && record.uiImage->image != nullptr) ShowImage(HashCode::Make(record.uiImage->image->name), record);
}

void BaseMenuSprite::SetCollection(SpriteCollection* spriteCollection, const PartAddress& address) {
  ForRenderers(address, [&](const auto& record) {
    if (!record->uiImage || !record->spriteInfo) return;
    // Taken out of the record first and destroyed last, so the record never points at a destroyed
    // collection in between.
    const auto own = std::exchange(record->spriteCollectionCreated, nullptr);
    UseCollection(spriteCollection, *record);
    if (own) scene().Destroy(own);
  });
}
void BaseMenuSprite::SetCollection(std::string_view spriteCollectionName, const PartAddress& address) {
  if (spriteCollectionName.empty()) return SetCollection(static_cast<SpriteCollection*>(nullptr), address);
  // A collection that is not loaded leaves the parts as they are; unlike SetTexture, nothing is
  // queued for later.
  if (const auto resource = Resource::GetInstance()->GetRsSpriteCollection(spriteCollectionName))
    SetCollection(resource->GetSpriteCollection(), address);
}

/// An animation that shows an image of the layout's own set is answered by the image of that name in the new set.
void BaseMenuSprite::KeepImages() {
  for (const auto& record : *f_graphicRendererList.all()) {
    if (!record->spriteCollectionOverrided || !record->uiImage || record->uiImage->image == nullptr ||
        !record->gameObject->activeInHierarchy())
      continue;
    auto& shown = record->uiImage->image;
    // Still the sprite that ShowImage put there, so nothing has written over it.
    if (shown == record->lastSprite) continue;
    // The name is hashed only when the foreign sprite changes, not on each pass.
    if (shown != record->lastBaseSprite) {
      record->lastBaseSprite = shown;
      record->lastBaseSpriteHashCode = HashCode::Make(shown->name);
    }
    // ShowImage would return early for an equal hash, so the known sprite is put back directly. If
    // "a" is showing and an animation writes the layout's own "a", lastSprite returns at once; if
    // it writes "b", ShowImage looks "b" up.
    if (record->lastBaseSpriteHashCode == record->lastSpriteHashCode && record->lastSprite != nullptr) shown = record->lastSprite;
    else ShowImage(record->lastBaseSpriteHashCode, *record);
  }
}

// Textures

void BaseMenuSprite::AddTextureLoadInfo(const std::shared_ptr<Record>& record, std::string_view fileName, bool loading,
                                        LoadType loadType) {
  // A record has at most one entry, so a newer request replaces the older one. Finished entries
  // stay in the list with loading false. Without an entry and without a load to wait for, the
  // alpha is left alone.
  const auto known = std::ranges::find_if(f_textureLoadList,
                                  [&](const TextureLoadInfo& info) { return info.rendererInfo == record; });
  if (known != f_textureLoadList.end()) *known = {record, std::string(fileName), loading, loadType};
  else if (loading) f_textureLoadList.push_back({record, std::string(fileName), loading, loadType});
  else return;
  // Only raised here; ReflectTextureToGraphicObject is what clears it.
  f_textureLoading |= loading;
  SetAlpha(loading ? 0 : record->defaultAlpha, *record->graphicPartsInfo);
}

void BaseMenuSprite::SetTexture(std::string_view textureName, const PartAddress& address) {
  if (textureName.empty()) return SetTexture(std::shared_ptr<engine::Texture>(), address);
  const Resource* store = Resource::GetInstance();
  const bool external = textureName.find("://") != std::string_view::npos;
  if (external) {
    // Already loaded, so it is set at once and the part never turns transparent.
    if (const auto resource = store->GetRsExternalTexture(textureName)) return SetTexture(resource->GetTexture(), address);
  } else if (const auto resource = store->GetRsTexture(textureName)) {
    return SetTexture(resource->GetTexture(), address);
  }
  ForRenderers(address, [&](const auto& record) {
    AddTextureLoadInfo(record, textureName, true, external ? LoadType::External : LoadType::Resource);
  });
}

void BaseMenuSprite::SetTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address) {
  ForRenderers(address, [&](const auto& record) { PutTexture(texture, record); });
}

// Ends any wait first, so the alpha comes back even when the texture cannot be applied. A
// uiTexture also accepts null; for an image, null keeps the present collection.
void BaseMenuSprite::PutTexture(const std::shared_ptr<engine::Texture>& texture, const std::shared_ptr<Record>& record) {
  AddTextureLoadInfo(record, "", false, LoadType::Resource);
  if (record->uiTexture) {
    record->uiTexture->texture = texture;
    return;
  }
  if (!record->spriteInfo || texture == nullptr || !record->uiImage) return;
  // RebuildCollection reads the present collection, which may be the one created for an earlier
  // texture, so that one has to live until the new one is in use.
  const auto own = std::exchange(record->spriteCollectionCreated,
                                 RebuildCollection(*record->gameObject, record->spriteInfo->spriteCollection, texture));
  UseCollection(record->spriteCollectionCreated, *record);
  if (own) scene().Destroy(own);
}

void BaseMenuSprite::ReflectTextureToGraphicObject() {
  if (f_textureLoadList.empty()) return;
  // Cleared up front and raised again by each entry that still waits.
  f_textureLoading = false;
  const Resource* store = Resource::GetInstance();
  for (size_t i = 0; i < f_textureLoadList.size(); i++) {
    // A copy, because PutTexture overwrites this same list entry through AddTextureLoadInfo while
    // it still uses the record passed to it.
    const TextureLoadInfo info = f_textureLoadList[i];
    if (!info.loading) continue;
    std::shared_ptr<engine::Texture> texture;
    bool loaded = false;
    if (info.loadType == LoadType::External) {
      const auto resource = store->GetRsExternalTexture(info.fileName);
      if (resource != nullptr) texture = resource->GetTexture();
      // A part whose picture cannot be fetched shows itself without it.
      loaded = resource != nullptr || store->HasFailed(info.fileName);
    } else {
      const auto resource = store->GetRsTexture(info.fileName);
      if ((loaded = resource != nullptr)) texture = resource->GetTexture();
    }
    if (loaded) PutTexture(texture, info.rendererInfo);
    else f_textureLoading = true;
  }
}

std::shared_ptr<engine::Texture> BaseMenuSprite::GetTexture(const PartAddress& address) const {
  // The first texture found wins. A part with an empty uiTexture is skipped without looking at its
  // collection.
  for (const auto& record : *GetRendererList(address)) {
    if (record->uiTexture) {
      if (record->uiTexture->texture != nullptr) return record->uiTexture->texture;
    } else if (record->spriteInfo && record->spriteInfo->spriteCollection) {
      if (const auto& texture = record->spriteInfo->spriteCollection->mainTexture) return texture;
    }
  }
  return nullptr;
}

bool BaseMenuSprite::IsTextureSet(const PartAddress& address) const {
  if (f_textureLoadList.empty()) return true;
  const auto& list = GetRendererList(address);
  // Entries outlive their load, so the loading flag decides, not their presence in the list.
  return std::ranges::none_of(f_textureLoadList, [&](const TextureLoadInfo& info) {
    return info.loading && std::find(list->begin(), list->end(), info.rendererInfo) != list->end();
  });
}

// Textures of other kinds stay in place.
void BaseMenuSprite::RemoveRenderTextureAll() {
  for (const auto& record : *f_graphicRendererList.all())
    if (record->uiTexture && record->uiTexture->texture != nullptr && record->uiTexture->texture->kind() == "RenderTexture")
      record->uiTexture->texture = nullptr;
}

void BaseMenuSprite::SetUVRect(const engine::Rect& rect, const PartAddress& address) {
  ForRenderers(address, [&](const auto& record) { if (record->uiTexture) record->uiTexture->uvRect = rect; });
}

// Fill

void BaseMenuSprite::SetFillAmount(float fillAmount, const PartAddress& address) {
  ForImages(address, [&](UIImage& image) { image.SetFillAmount(fillAmount); });
}
// Gives the first amount that is not 1: parts at 1, 0.4 and 0.7 give 0.4. The result is 1 when all
// are full or no image is selected.
float BaseMenuSprite::GetFillAmount(const PartAddress& address) const {
  for (const auto& record : *GetRendererList(address))
    if (record->uiImage && record->uiImage->GetFillAmount() != 1) return record->uiImage->GetFillAmount();
  return 1;
}
void BaseMenuSprite::MoveFillAmount(float fillAmount, const MoveTiming& timing, const PartAddress& address) {
  ForImages(address, [&](UIImage& image) { image.MoveFillAmount(fillAmount, timing); });
}
void BaseMenuSprite::CancelMoveFillAmount(const PartAddress& address) {
  ForImages(address, [](UIImage& image) { image.CancelMoveFillAmount(); });
}
// One moving image is enough; an empty selection gives false.
bool BaseMenuSprite::IsFillAmountMoving(const PartAddress& address) const {
  const auto& list = GetRendererList(address);
  return std::any_of(list->begin(), list->end(), [](const auto& r) { return r->uiImage && r->uiImage->IsFillAmountMoving(); });
}
void BaseMenuSprite::PauseRenderer(Switch paused, const PartAddress& address) {
  ForImages(address, [&](UIImage& image) { image.Pause(paused); });
}

// Colour and material

void BaseMenuSprite::ReflectColorToObject(const Color& color, Part& part) {
  const Record* record = GetGraphicRendererInfo(part);
  // Parts with a trailRenderer are left out, so their colour is not changed here.
  if (record == nullptr || record->trailRenderer || !record->gameObject) return;
  if (auto* graphic = record->gameObject->GetComponent<engine::Graphic>()) graphic->SetColor(color.ToEngineColor());
}

// The image's material comes before the texture's; a part with neither gives null.
std::shared_ptr<engine::Material> BaseMenuSprite::GetMaterial(Part& part) const {
  const Record* record = GetGraphicRendererInfo(part);
  if (record == nullptr) return nullptr;
  if (record->uiImage) return record->uiImage->GetMaterial();
  return record->uiTexture ? record->uiTexture->GetMaterial() : nullptr;
}

}  // namespace Orvane
