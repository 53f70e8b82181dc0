/*
 * Builds a layout of images and trails and keeps two registries beside its parts, one for
 * renderers and one for animators. `SetData` starts this, and each part added to the layout passes
 * through `OnGraphicPartsInfoToListAdded`, which fills both. Setters and getters then pick entries
 * by `PartAddress`. In each frame `OnUpdate` plays the animations, then `OnLateUpdate` turns
 * billboards and replaces images the animators wrote by those of an exchanged set. Order and flip
 * of the whole sprite are stored here, so they carry over from one layout to the next.
 */
#include "graphics/Sprite.h"

#include "assets/Resource.h"
#include "engine/Image.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "engine/Template.h"
#include "engine/Wrap.h"
#include "graphics/Graphic.h"

namespace Orvane {

using engine::ImageRenderer;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

DEFINE_CLASS(Sprite, GraphicObject, "Sprite")

Sprite::Sprite() : AnimatedParts({}) {}

// An address that finds no renderer is noted together with the layout's name, and `f` is not
// called.
template <class F>
void Sprite::ForRenderers(const PartAddress& address, F f) const {
  const auto list = GetRendererList(address);
  if (list->empty()) MissingParts::Note(f_fileName, address);
  for (const auto& record : *list) f(*record);
}

// A value equal to `T()` counts as no answer: of two parts with priorities 0 and 3 the result is
// 3. If no part gives anything else, `T()` itself comes back.
template <class T, class F>
T Sprite::FirstAnswer(const PartAddress& address, F f) const {
  for (const auto& record : *GetRendererList(address))
    if (const T answer = f(*record); !(answer == T())) return answer;
  return T();
}

// Without a layout object the address is ignored and the whole list is returned. Otherwise the
// lambda gives `Select` the part behind each record, or null once the record's object is gone.
const PartRegistry<Sprite::Record>::Selection& Sprite::GetRendererList(const PartAddress& address) const {
  if (!f_object) return f_graphicRendererList.all();
  return const_cast<Sprite*>(this)->f_graphicRendererList.Select(
      address, address.key(), [](const Record& r) { return r.gameObject ? r.graphicPartsInfo.get() : nullptr; });
}

const AnimatedParts::AnimatorList& Sprite::GetAnimatorList(const PartAddress& address) const {
  if (!f_object) return f_graphicAnimatorList.all();
  return const_cast<Sprite*>(this)->f_graphicAnimatorList.Select(
      address, address.key(), [](const GraphicAnimatorInfo& i) { return i.gameObject ? i.graphicPartsInfo.get() : nullptr; });
}

// Finds the record by the identity of the part, not by its name. Parts without an image or trail
// have no record, so callers must expect null.
Sprite::Record* Sprite::RecordOf(Part& part) const {
  if (!part.gameObject) return nullptr;
  for (const auto& record : *f_graphicRendererList.all())
    if (record->graphicPartsInfo.get() == &part) return record.get();
  return nullptr;
}

// Life

void Sprite::OnAwake() {
  GraphicObject::OnAwake();
  SetName("Sprite");
}

void Sprite::OnRemoveInfoAll() {
  // Whoever still holds a record reaches nothing through it.
  for (const auto& record : *f_graphicRendererList.all()) record->Init();
  f_graphicRendererList.Clear();
  f_graphicAnimatorList.Clear();
  GraphicObject::OnRemoveInfoAll();
}

void Sprite::SetData(std::string_view fileName) {
  if (!SetLayout(fileName, true)) return;
  // The new parts know nothing yet of the sprite's flip and priority, so both are applied again.
  // The flag set last holds animations back until the next `OnUpdate`.
  SetFlipMode(f_flipMode);
  SetDrawPriority(f_drawPriority);
  f_dataSetting = true;
}

void Sprite::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  GraphicObject::OnGraphicPartsInfoToListAdded(part);
  SceneObject* object = part->gameObject;
  auto* image = object->GetComponent<ImageRenderer>();
  auto* trail = image == nullptr ? object->GetComponent<engine::TrailRenderer>() : nullptr;
  if (image != nullptr || trail != nullptr) {
    const auto record = std::make_shared<Record>();
    record->gameObject = object;
    record->graphicPartsInfo = part;
    record->instanceID = object->instanceID();
    record->spriteRenderer = image;
    record->trailRenderer = trail;
    // This must be read before the sprite's own priority is added, as it is the part's share
    // alone. A layout order of 3 stays 3 here even when the renderer later shows 103.
    record->drawPriority = image != nullptr ? image->sortingOrder : trail->sortingOrder;
    if (image != nullptr) {
      part->color = Color(image->color);
      record->spriteInfo = object->GetComponent<SpriteInfo>();
    }
    f_graphicRendererList.Add(record);
  }
  // Independent of the renderer: a part with neither image nor trail can still have an animator.
  if (auto info = MakeAnimatorInfo(part)) f_graphicAnimatorList.Add(std::move(info));
}

void Sprite::OnPause(bool paused) {
  GraphicObject::OnPause(paused);
  PauseAnimationsBySystem(paused);
}

void Sprite::OnUpdate() {
  GraphicObject::OnUpdate();
  // Cleared before the animations run, because `IsReadyToAnimate` refuses while it is set.
  f_dataSetting = false;
  if (f_visible) UpdateAnimations();
}

void Sprite::OnLateUpdate() {
  GraphicObject::OnLateUpdate();
  UpdateBillBoard();
  // Without animators no animation replaces the images, so there is nothing to put back.
  if (!f_graphicAnimatorList.empty()) KeepImages();
}

// Images

void Sprite::ShowImage(uint32_t imageHashCode, Record& record) {
  const SpriteCollection* collection = record.spriteInfo ? record.spriteInfo->spriteCollection.get() : nullptr;
  if (!record.spriteRenderer || collection == nullptr) return;
  // The image and its hash are remembered together, for `KeepImages` to compare with what an
  // animator shows. If the set has no such image, both the renderer and the memory hold none.
  record.lastSprite = record.spriteRenderer->image = collection->GetSprite(imageHashCode);
  record.lastSpriteHashCode = imageHashCode;
}

void Sprite::SetImage(std::string_view imageName, const PartAddress& address) {
  const uint32_t hash = HashCode::Make(imageName);
  ForRenderers(address, [&](Record& record) { ShowImage(hash, record); });
}

void Sprite::SetImageToGameObject(std::string_view imageName, int32_t instanceID) {
  SetImageToGameObject(HashCode::Make(imageName), instanceID);
}
void Sprite::SetImageToGameObject(uint32_t imageHashCode, int32_t instanceID) {
  for (const auto& record : *f_graphicRendererList.all())
    if (record->instanceID == instanceID) return ShowImage(imageHashCode, *record);
}

// Moves a part to another set and shows the image of the same name there at once. The remembered
// image is dropped first, or `KeepImages` could bring back one of the old set. The override mark
// is what makes `KeepImages` care for this part from now on.
void Sprite::UseCollection(SpriteCollection* collection, Record& record) {
  if (!record.spriteRenderer || !record.spriteInfo) return;
  record.spriteCollectionOverrided = true;
  record.spriteInfo->spriteCollection = collection;
  record.lastSprite = nullptr;
  record.lastSpriteHashCode = 0;
  if (record.spriteRenderer->image != nullptr) ShowImage(HashCode::Make(record.spriteRenderer->image->name), record);
}

void Sprite::SetCollection(SpriteCollection* collection, const PartAddress& address) {
  ForRenderers(address, [&](Record& record) {
    // A set built by an earlier `SetTexture` is destroyed only after the part has moved on, since
    // `UseCollection` still reads the name of the image on show.
    const auto own = std::exchange(record.spriteCollectionCreated, nullptr);
    UseCollection(collection, record);
    if (own) scene().Destroy(own);
  });
}
void Sprite::SetCollection(std::string_view collectionName, const PartAddress& address) {
  if (const auto resource = Resource::GetInstance()->GetRsSpriteCollection(collectionName))
    SetCollection(resource->GetSpriteCollection(), address);
}

void Sprite::SetTexture(const std::shared_ptr<engine::Texture>& texture, Switch sizeAdjust, const PartAddress& address) {
  ForRenderers(address, [&](Record& record) {
    if (!record.spriteRenderer || !record.spriteInfo) return;
    // Without a set, what it shows is all of it.
    if (record.spriteInfo->spriteCollection == nullptr && record.spriteRenderer->image != nullptr) {
      // The single image becomes a set of one, which gives `RebuildCollection` something to work
      // from.
      record.spriteInfo->spriteCollection = record.gameObject->AddComponent<SpriteCollection>();
      record.spriteInfo->spriteCollection->AddSprite(record.spriteRenderer->image);
    }
    // On a second call the source is the set built by the first one. It must therefore live until
    // the new set is built and in use, and is destroyed last.
    const auto own = std::exchange(
        record.spriteCollectionCreated,
        RebuildCollection(*record.gameObject, record.spriteInfo->spriteCollection, texture));
    UseCollection(record.spriteCollectionCreated, record);
    if (own) scene().Destroy(own);
  });
}
void Sprite::SetTexture(std::string_view textureName, Switch sizeAdjust, const PartAddress& address) {
  if (const auto resource = Resource::GetInstance()->GetRsTexture(textureName))
    SetTexture(resource->GetTexture(), sizeAdjust, address);
}

/// An animation that shows an image of the layout's own set is answered by the image of that name in the new set.
void Sprite::KeepImages() {
  ForRenderers({}, [this](Record& record) {
    if (!record.spriteCollectionOverrided || !record.spriteRenderer || record.spriteRenderer->image == nullptr ||
        !record.gameObject->activeInHierarchy())
      return;
    // The name is hashed only when the image differs from the last one seen here, not in every
    // frame.
    if (record.spriteRenderer->image != record.lastBaseSprite) {
      record.lastBaseSprite = record.spriteRenderer->image;
      record.lastBaseSpriteHashCode = HashCode::Make(record.lastBaseSprite->name);
    }
    // Suppose the new set's "walk1" is on show and the animator writes the layout's "walk1": the
    // hashes agree, so the remembered image goes back without a search. When it writes "walk2",
    // they differ and `ShowImage` looks in the new set.
    if (record.lastSprite != nullptr && record.lastSpriteHashCode == record.lastBaseSpriteHashCode)
      record.spriteRenderer->image = record.lastSprite;
    else
      ShowImage(record.lastBaseSpriteHashCode, record);
  });
}

// Order, flip, size

void Sprite::SetDrawPriority(int32_t priority, Record& record) {
  if (!record.spriteRenderer && !record.trailRenderer) return;
  // The record keeps the part's own priority and only the renderer gets the sum. With 3 for the
  // part and 100 for the sprite it draws at 103; if the sprite changes to 200, it draws at 203 and
  // the record still says 3.
  record.drawPriority = priority;
  (record.spriteRenderer ? record.spriteRenderer->sortingOrder : record.trailRenderer->sortingOrder) = priority + f_drawPriority;
}

void Sprite::SetDrawPriority(int32_t priority, const PartAddress& address) {
  // Stored before the loop, because the overload for a record adds it. For the whole sprite each
  // part is handed its own priority again, so only the sum changes.
  if (address.all()) f_drawPriority = priority;
  ForRenderers(address, [&](Record& record) { SetDrawPriority(address.all() ? record.drawPriority : priority, record); });
}

int32_t Sprite::GetDrawPriority(const PartAddress& address) const {
  if (address.all()) return f_drawPriority;
  return FirstAnswer<int32_t>(address, [](const Record& record) { return record.drawPriority; });
}

void Sprite::SetFlipMode(FlipMode mode, const PartAddress& address) {
  // The unsigned cast turns negative values into large ones, so this one test refuses them too.
  if (static_cast<uint32_t>(mode) > 3) return;
  if (address.all()) f_flipMode = mode;
  ForRenderers(address, [&](Record& record) {
    if (!record.spriteRenderer) return;
    record.spriteRenderer->flipX = mode == FlipMode::MirrorV || mode == FlipMode::Rotate;
    record.spriteRenderer->flipY = mode == FlipMode::MirrorH || mode == FlipMode::Rotate;
  });
}

Sprite::FlipMode Sprite::GetFlipMode(const PartAddress& address) const {
  if (address.all()) return f_flipMode;
  // Rebuilds the enum from its numbers: `flipX` alone gives 2, `MirrorV`; `flipY` alone gives 1,
  // `MirrorH`; both give 3, `Rotate`. Parts that are not flipped are passed over, so the first
  // flipped one answers.
  return static_cast<FlipMode>(FirstAnswer<int32_t>(address, [](const Record& record) -> int32_t {
    const ImageRenderer* image = record.spriteRenderer;
    return image != nullptr ? (image->flipX ? 2 : 0) + (image->flipY ? 1 : 0) : 0;
  }));
}

void Sprite::SetSize(const Vector2& size, const PartAddress& address) {
  ForRenderers(address, [&](Record& record) { if (record.spriteRenderer) record.spriteRenderer->size = size; });
}
Vector2 Sprite::GetSize(const PartAddress& address) const {
  return FirstAnswer<Vector2>(
      address, [](const Record& record) { return record.spriteRenderer ? record.spriteRenderer->size : Vector2(); });
}

// Colour and material

void Sprite::ReflectColorToObject(const Color& color, Part& part) {
  // Only images take the colour; for a trail nothing happens.
  const Record* record = RecordOf(part);
  if (record != nullptr && record->spriteRenderer) record->spriteRenderer->color = color.ToEngineColor();
}

// Copies properties into the material the renderer already has, so the given one is not shared and
// later changes to it do not reach the part. Null changes nothing.
void Sprite::SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) {
  const auto own = GetMaterial(part);
  if (own != nullptr && material != nullptr) own->CopyPropertiesFrom(*material);
}

std::shared_ptr<engine::Material> Sprite::GetMaterial(Part& part) const {
  const Record* record = RecordOf(part);
  return record != nullptr && record->spriteRenderer ? record->spriteRenderer->material() : nullptr;
}

void Sprite::UpdateBillBoard() {
  // The whole sprite turns before its parts. Turning it afterwards would carry them along and away
  // from their targets.
  if (f_billBoardEnabled && f_billBoardTarget) LookAtPosition(ConvertBillBoardPosition(f_billBoardTarget, {}, f_billBoardType));
  if (f_numOfBillBoardObjects == 0) return;
  ForParts({}, [this](Part& part) {
    if (!part.billBoardEnabled || !part.billBoardTarget || !part.gameObject) return;
    part.gameObject->LookAt(ConvertBillBoardPosition(part.billBoardTarget, {}, part.billBoardType));
    // `LookAt` aims in the world, while the part's rotation is set in local angles, so the result
    // is read back and passed on.
    SetRotation(part.gameObject->localEulerAngles(), part);
  });
}

// Numbers for the animators

namespace {
// An unknown name gives 0, the same as a stored 0.
float ConditionOf(const GraphicAnimatorInfo& info, std::string_view name) {
  for (const auto& [known, value] : info.conditions)
    if (known == name) return value;
  return 0;
}
}  // namespace

// Each animator holds its own list, so one name may have different values in different parts. A
// known name is overwritten and a new one appended, which keeps names unique.
void Sprite::SetAnimationConditionsOfFloat(std::string_view name, float value, const PartAddress& address) {
  for (const auto& info : *GetAnimatorList(address)) {
    auto& conditions = info->conditions;
    const auto known = std::ranges::find_if(conditions, [&](const auto& c) { return c.first == name; });
    if (known != conditions.end()) known->second = value;
    else conditions.emplace_back(name, value);
  }
}

// Zero counts as no answer: if the first animator holds 0 and the second 5, the result is 5.
float Sprite::GetAnimationConditionsOfFloat(std::string_view name, const PartAddress& address) const {
  for (const auto& info : *GetAnimatorList(address))
    if (const float value = ConditionOf(*info, name); value != 0) return value;
  return 0;
}

void Sprite::SetAnimationConditionsOfInteger(std::string_view name, int32_t value, const PartAddress& address) {
  SetAnimationConditionsOfFloat(name, static_cast<float>(value), address);
}
// Here -1 is the value passed over, not 0. An animator that does not know the name answers 0 and
// ends the search; -1 comes back when the address finds no animator or all of them hold -1.
int32_t Sprite::GetAnimationConditionsOfInteger(std::string_view name, const PartAddress& address) const {
  for (const auto& info : *GetAnimatorList(address))
    if (const int32_t value = engine::Wrap::To(ConditionOf(*info, name)); value != -1) return value;
  return -1;
}
void Sprite::SetAnimationConditionsOfBool(std::string_view name, Switch value, const PartAddress& address) {
  SetAnimationConditionsOfFloat(name, value ? 1 : 0, address);
}
// True as soon as one of the addressed animators holds something other than 0; a flag never set
// reads as false.
bool Sprite::GetAnimationConditionsOfBool(std::string_view name, const PartAddress& address) const {
  return GetAnimationConditionsOfFloat(name, address) != 0;
}

}  // namespace Orvane
