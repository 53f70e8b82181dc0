/*
 * Builds the layout of a menu sprite from a prefab or a copied object and registers its parts in
 * lists of canvases, renderers, animators and particles. `Rebuild` drops the old layout, makes the
 * new one and gives it the layer, priority, colour and visibility that the sprite already had. The
 * other methods pick parts from these lists by address, so they find nothing once
 * `OnRemoveInfoAll` has emptied them. Frame updates advance animations and bring in textures that
 * are still loading.
 */
#include "ui/BaseMenuSprite.h"

#include "assets/Resource.h"
#include "engine/Camera.h"
#include "engine/Events.h"
#include "engine/Image.h"
#include "engine/Particles.h"
#include "engine/Template.h"
#include "framework/BuildTime.h"
#include "framework/SystemConfig.h"
#include "graphics/Camera.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/DisplayWidgets.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/TallLayout.h"
#include "ui/UITextPro.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

DEFINE_CLASS(BaseMenuSprite, GraphicObject, "BaseMenuSprite")

ButtonEventInfo::ButtonEventInfo(int32_t ID, std::string_view partsName, std::string_view parentName, BaseMenuSprite* menuSprite)
    : ID(ID), menuSprite(menuSprite), partsName(partsName), parentName(parentName), partsNameHashCode(HashCode::Make(partsName)),
      parentNameHashCode(HashCode::Make(parentName)) {}

BaseMenuSprite::BaseMenuSprite() : AnimatedParts({.loopsAnimate = false, .alwaysForced = false}) {}

namespace {

// Keeps the order within 16 signed bits: 40000 becomes 32767, and -40000 becomes -32768.
int32_t SortingOrder(int32_t order) { return std::clamp(order, -32768, 32767); }

/// All registries select by the part of a record.
template <class Record>
const typename PartRegistry<Record>::Selection& SelectBy(const PartRegistry<Record>& registry, const PartAddress& address) {
  // The cast lets the const getters use `Select`, which is not const. A record whose object is
  // gone offers no part to compare.
  return const_cast<PartRegistry<Record>&>(registry).Select(
      address, address.key(), [](const Record& record) { return record.gameObject ? record.graphicPartsInfo.get() : nullptr; });
}

}  // namespace

const BaseMenuSprite::Selection<GraphicCanvasInfo>& BaseMenuSprite::GetCanvasList(const PartAddress& address) const {
  // Without a layout the address is replaced by the empty one, which stands for the whole sprite.
  // The three getters below do the same.
  return SelectBy(f_graphicCanvasList, f_object ? address : PartAddress());
}
const BaseMenuSprite::Selection<BaseMenuSprite::Record>& BaseMenuSprite::GetRendererList(const PartAddress& address) const {
  return SelectBy(f_graphicRendererList, f_object ? address : PartAddress());
}
const AnimatedParts::AnimatorList& BaseMenuSprite::GetAnimatorList(const PartAddress& address) const {
  return SelectBy(f_graphicAnimatorList, f_object ? address : PartAddress());
}
const ParticleParts::ParticleList& BaseMenuSprite::GetParticleList(const PartAddress& address) const {
  return SelectBy(f_graphicParticleList, f_object ? address : PartAddress());
}

// Compares parts by identity and not by name. Null for a part that draws nothing itself, such as
// one with just a canvas.
BaseMenuSprite::Record* BaseMenuSprite::GetGraphicRendererInfo(Part& part) const {
  for (const auto& record : *f_graphicRendererList.all())
    if (record->graphicPartsInfo.get() == &part) return record.get();
  return nullptr;
}

// Layout

void BaseMenuSprite::OnAwake() {
  GraphicObject::OnAwake();
  SetName("MenuSprite");
}

MenuSpriteInfo* BaseMenuSprite::GetMenuSpriteInfo() const { return static_cast<MenuSpriteInfo*>(f_menuSpriteInfo.get()); }

void BaseMenuSprite::AddMenuSpriteInfo(SceneObject* layoutRoot) {
  auto* info = layoutRoot->GetComponent<MenuSpriteInfo>();
  // A layout that brings its own info keeps it, together with what was set in it; others get a new
  // one.
  if (info == nullptr) info = layoutRoot->AddComponent<MenuSpriteInfo>();
  f_menuSpriteInfo = info;
  info->Init(this);
}

void BaseMenuSprite::RemoveLayout() {
  if (!f_object) return;
  // The lists are emptied while the objects still exist, since their records refer to them.
  // Destroying at once means that the old layout is gone before `Rebuild` makes the next one.
  OnRemoveInfoAll();
  scene().DestroyNow(f_object);
  f_object = nullptr;
}

template <class F>
void BaseMenuSprite::Rebuild(std::string_view name, F instantiate) {
  // Asking for the layout that is already there changes nothing, so its parts keep their present
  // state. An empty name gets past this and removes the layout without building another.
  if (f_object && !name.empty() && f_object->name() == name) return;
  const BuildTime building;
  const std::string layoutName(name);
  RemoveLayout();
  if (layoutName.empty()) return;
  // Built while active, so that the parts awake into their own states; hidden again at the end.
  sceneObject()->SetActive(true);
  SceneObject* object = instantiate();
  if (object != nullptr) {
    // The next call compares its name with this one, so the object must bear the requested name
    // and not the one it was instantiated with.
    object->SetName(layoutName);
    f_object = object;
    AddMenuSpriteInfo(object);
    AddGraphicPartsInfo(object, true);
    // Both are kept as the cameras see them: a menu sprite has chosen its band already.
    GraphicObject::SetRenderLayer(f_renderLayer, true);
    BaseMenuSprite::SetDrawPriority(f_drawPriority, PartAddress());
    // Applied only when somebody has set a colour; otherwise the parts keep those of the layout.
    if (f_colorChanged) SetColor(f_color);
    // Marks the frame in which the layout was made; the next `OnUpdate` clears it.
    f_dataSetting = true;
  }
  // Also needed when nothing could be instantiated, because the sprite's object was made active
  // above in either case.
  if (!f_visible) Hide();
}

// The name is stored even when the prefab is missing. The old layout is then gone all the same,
// and the sprite stays empty.
void BaseMenuSprite::SetData(std::string_view fileName) {
  engine::Clock& clock = engine::World::Current().clock();
  const float started = clock.realtimeSinceStartup();
  f_fileName = fileName;
  Rebuild(f_fileName, [&]() -> SceneObject* {
    const auto resource = Resource::GetInstance()->GetRsPrefab(f_fileName);
    const auto layout = resource != nullptr ? resource->GetGameObject() : nullptr;
    SceneObject* made = layout != nullptr ? layout->Instantiate(sceneObject()) : nullptr;
    // Grows by what the visible range has over the configured height: a range of 1560 with a
    // resolution of 1334 gives 226.
    if (auto* tall = made != nullptr ? made->GetComponent<TallLayout>() : nullptr)
      tall->Grow(display()->GetRangeArea().y - systemConfig()->display.resolution.y);
    return made;
  });
  if (!f_fileName.empty()) f_timeFinishedForSetting = clock.realtimeSinceStartup() - started;
}

void BaseMenuSprite::SetDataByMenuSpriteInfo(MenuSpriteInfo* menuSpriteInfo) {
  // Without a source the name is empty, and `Rebuild` returns before it calls the function that
  // dereferences `source`.
  SceneObject* source = menuSpriteInfo != nullptr ? menuSpriteInfo->sceneObject() : nullptr;
  f_fileName = source != nullptr ? source->name() : std::string();
  Rebuild(f_fileName, [&] { return scene().Clone(*source, sceneObject()); });
}

// One part can enter several lists, for example as a canvas with an animator, while a part with
// none of these components enters none. The rectangle is noted here because size, pivot and their
// getters work on it.
void BaseMenuSprite::OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {
  GraphicObject::OnGraphicPartsInfoToListAdded(part);
  part->rectTransform = part->gameObject->rectTransform();
  AddCanvasInfo(part);
  AddRendererInfo(part);
  if (auto info = MakeAnimatorInfo(part)) f_graphicAnimatorList.Add(std::move(info));
  AddParticleInfo(part);
}

// Null when the layer has no camera. `f_renderLayer` has to be up to date before this is asked.
engine::Camera* BaseMenuSprite::CameraOfLayer() const {
  const Camera* camera = Graphic::GetInstance()->GetCamera(f_renderLayer);
  return camera != nullptr ? camera->GetEngineCamera() : nullptr;
}

void BaseMenuSprite::AddCanvasInfo(const std::shared_ptr<Part>& part) {
  auto* canvas = part->gameObject->GetComponent<engine::Canvas>();
  if (canvas == nullptr) return;
  canvas->pixelPerfect = false;
  canvas->renderMode = engine::CanvasRenderMode::World;
  canvas->worldCamera = CameraOfLayer();
  const auto info = std::make_shared<GraphicCanvasInfo>();
  info->gameObject = part->gameObject;
  info->canvas = canvas;
  info->canvasScaler = part->gameObject->GetComponent<engine::CanvasScaler>();
  info->graphicRaycaster = part->gameObject->GetComponent<engine::GraphicRaycaster>();
  // The order given in the layout is kept as a base. `SetDrawPriority` adds to it each time, so
  // repeated calls do not pile up.
  info->drawPriority = canvas->sortingOrder;
  info->graphicPartsInfo = part;
  f_graphicCanvasList.Add(info);
}

void BaseMenuSprite::AddRendererInfo(const std::shared_ptr<Part>& part) {
  SceneObject* object = part->gameObject;
  const auto record = std::make_shared<Record>();
  engine::Graphic* graphic = nullptr;
  // The first kind that is found decides, so a part has at most one renderer record. A part with
  // none of the five kinds gets no record.
  if (auto* image = object->GetComponent<UIImage>()) {
    graphic = image;
    record->uiImage = image;
    const auto* rect = object->rectTransform();
    if (image->image != nullptr && rect != nullptr) {
      const engine::Rect bounds = image->image->bounds();
      // True when the layout gave the part exactly the size of its image in units. An image of 200
      // by 100 pixels must measure 200 and 100 times `PIXEL_TO_UNITS`.
      record->imageAutoResized = rect->size() == Vector2{bounds.width * PIXEL_TO_UNITS, bounds.height * PIXEL_TO_UNITS};
    }
  } else if (auto* texture = object->GetComponent<UITexture>()) {
    graphic = texture;
    record->uiTexture = texture;
  } else if (auto* text = object->GetComponent<UIText>()) {
    graphic = text;
    record->uiText = text;
  } else if (auto* textPro = object->GetComponent<UITextPro>()) {
    graphic = textPro;
    record->uiTextPro = textPro;
  } else if (auto* trail = object->GetComponent<engine::TrailRenderer>()) {
    record->trailRenderer = trail;
    record->drawPriority = trail->sortingOrder;
  } else {
    return;
  }
  if (graphic != nullptr) {
    part->color = Color(graphic->color());
    record->instanceID = object->instanceID();
    // For a graphic the priority is its place among its siblings, for a trail its sorting order.
    // `SetDrawPriority` for a record writes it back in the same two ways.
    record->drawPriority = object->siblingIndex();
    if (!record->uiTextPro) record->defaultAlpha = graphic->color().a;
  }
  if (record->uiImage || record->uiTexture) record->spriteInfo = object->GetComponent<SpriteInfo>();
  record->gameObject = object;
  record->rectTransform = object->rectTransform();
  record->graphicPartsInfo = part;
  f_graphicRendererList.Add(record);
}

void BaseMenuSprite::OnRemoveInfoAll() {
  RemoveRenderTextureAll();
  f_textureLoadList.clear();
  // Records are shared, and somebody may still hold one after the list is cleared, so each is
  // emptied first. The parts they refer to go last, in the base class.
  for (const auto& record : *f_graphicRendererList.all()) record->Init();
  f_graphicRendererList.Clear();
  f_graphicAnimatorList.Clear();
  f_graphicCanvasList.Clear();
  RemoveParticleInfoAll();
  GraphicObject::OnRemoveInfoAll();
}

void BaseMenuSprite::Exit() {
  RemoveRenderTextureAll();
  GraphicObject::Exit();
}

// Frames and pauses

void BaseMenuSprite::OnUpdate() {
  GraphicObject::OnUpdate();
  // Cleared on the first update after a rebuild, even while the sprite is hidden.
  f_dataSetting = false;
  // Animations of a hidden sprite are not advanced here.
  if (f_visible) UpdateAnimations();
}

void BaseMenuSprite::OnGraphicUpdate() {
  // Textures arrive some time after they were asked for, so this looks again each frame until none
  // is awaited.
  if (f_textureLoading) ReflectTextureToGraphicObject();
}

void BaseMenuSprite::OnLateUpdate() {
  GraphicObject::OnLateUpdate();
  // Only animations put images into parts behind the sprite's back.
  if (!f_graphicAnimatorList.empty()) KeepImages();
}

void BaseMenuSprite::OnPause(bool paused) {
  GraphicObject::OnPause(paused);
  PauseWidgets(paused);
  PauseAnimationsBySystem(paused);
  PauseParticlesBySystem(paused);
}

void BaseMenuSprite::Show(const PartAddress& address) {
  GraphicObject::Show(address);
  // A list has taken the layout out of its sprite.
  if (address.all() && f_object && sceneObject()->childCount() == 0) f_object->SetActive(true);
}
void BaseMenuSprite::Hide(const PartAddress& address) {
  GraphicObject::Hide(address);
  // The counterpart to `Show`: a layout that has been moved out is no longer a child of the
  // sprite's object and must be switched off by itself.
  if (address.all() && f_object && sceneObject()->childCount() == 0) f_object->SetActive(false);
}

// Order and place

void BaseMenuSprite::SetDrawPriority(int32_t drawPriority, const PartAddress& address) {
  if (!address.all()) {
    // Works on its own copy of the selection while the parts change places. Setting single parts
    // leaves `f_drawPriority` as it is.
    const auto list = GetRendererList(address);
    for (const auto& record : *list) BaseMenuSprite::SetDrawPriority(drawPriority, *record);
    return;
  }
  f_drawPriority = drawPriority;
  // The sprite's priority is an offset, so the canvases keep their order among themselves: bases 0
  // and 3 with priority 100 become 100 and 103. Particles are moved by the same offset and stay
  // between the canvases where the layout put them.
  for (const auto& info : *f_graphicCanvasList.all())
    if (info->canvas) info->canvas->sortingOrder = SortingOrder(info->drawPriority + drawPriority);
  for (const auto& info : *f_graphicParticleList.all())
    if (info->renderer) info->renderer->sortingOrder = SortingOrder(info->drawPriority + drawPriority);
}

void BaseMenuSprite::SetDrawPriority(int32_t drawPriority, Record& record) {
  // Texts are left where they are; only images, textures and trails take a priority of their own.
  if (!record.uiImage && !record.uiTexture && !record.trailRenderer) return;
  record.drawPriority = drawPriority;
  if (record.trailRenderer) record.trailRenderer->sortingOrder = drawPriority;
  // Graphics on one canvas are drawn in the order of siblings, so moving the part moves it to the
  // front or back. This shifts the places of its siblings, whose records are not updated.
  if (record.rectTransform) record.gameObject->SetSiblingIndex(drawPriority);
}

// For parts, 0 counts as not set and the first other value wins: 0, 0, 5 gives 5. The result is 0
// when none has one.
int32_t BaseMenuSprite::GetDrawPriority(const PartAddress& address) const {
  if (address.all()) return f_drawPriority;
  for (const auto& record : *GetRendererList(address))
    if (record->drawPriority != 0) return record->drawPriority;
  return 0;
}

void BaseMenuSprite::SetOverrideSorting(Switch enabled, const PartAddress& address) {
  for (const auto& info : *GetCanvasList(address))
    if (info->canvas) info->canvas->overrideSorting = enabled;
}

void BaseMenuSprite::Hook(SceneObject* targetGameObject, Switch changedScale) {
  GraphicObject::Hook(targetGameObject, changedScale);
  // Passing null, which hooks onto nothing, leaves the sorting of the canvases as it was.
  if (targetGameObject != nullptr) EnableCanvasOverrideSorting();
}

// The camera comes from `f_renderLayer` and not from the argument, so the field must hold the new
// layer before this runs. On a layer without a camera, a canvas keeps the one it had.
void BaseMenuSprite::SetRenderLayer(int32_t renderLayer, bool inChild, SceneObject& gameObject) {
  gameObject.layer = renderLayer;
  if (auto* canvas = gameObject.GetComponent<engine::Canvas>())
    if (engine::Camera* camera = CameraOfLayer()) canvas->worldCamera = camera;
  if (!inChild) return;
  for (SceneObject* child : gameObject.children()) SetRenderLayer(renderLayer, true, *child);
}

namespace {
Vector2 RangeEdge() { return {Display::GetInstance()->GetRangeRight(), Display::GetInstance()->GetRangeTop()}; }
}  // namespace

void BaseMenuSprite::SetPositionByRatio(const Vector2& ratio) {
  // Ratios are percentages of the distance from the middle to the edge. With the right edge at
  // 640, a ratio of 50 gives 320 and -100 gives the left edge at -640. Depth is not touched.
  const Vector2 edge = RangeEdge();
  SetPosition({ratio.x / 100 * edge.x, ratio.y / 100 * edge.y, f_position.z});
}
Vector2 BaseMenuSprite::GetPositionByRatio() const {
  const Vector2 edge = RangeEdge();
  // Before the range is known an edge may be 0; the ratio is then 0 instead of a division by zero.
  return {edge.x == 0 ? 0 : f_position.x / edge.x * 100, edge.y == 0 ? 0 : f_position.y / edge.y * 100};
}
void BaseMenuSprite::MovePositionByRatio(const Vector2& ratio, const MoveTiming& timing) {
  const Vector2 edge = RangeEdge();
  MovePosition({ratio.x / 100 * edge.x, ratio.y / 100 * edge.y, f_position.z}, timing);
}

void BaseMenuSprite::SetSize(const Vector2& size, const PartAddress& address) {
  ForParts(address, [&](Part& part) { if (part.rectTransform) part.rectTransform->SetSize(size); });
}
// Gives the first size that is not zero, so holders without an extent are passed over. Zero when
// no part has one.
Vector2 BaseMenuSprite::GetSize(const PartAddress& address) const {
  for (const auto& part : *GetPartsList(address))
    if (part->rectTransform && !(part->rectTransform->size() == Vector2())) return part->rectTransform->size();
  return {};
}
void BaseMenuSprite::SetPivot(const Vector2& pivot, const PartAddress& address) {
  ForParts(address, [&](Part& part) { if (part.rectTransform) part.rectTransform->SetPivot(pivot); });
}
// The middle is the usual pivot, so the first part that differs from it decides. With several
// parts the answer need not be that of the first one.
Vector2 BaseMenuSprite::GetPivot(const PartAddress& address) const {
  constexpr Vector2 MIDDLE{0.5f, 0.5f};
  for (const auto& part : *GetPartsList(address))
    if (part->rectTransform && !(part->rectTransform->pivot() == MIDDLE)) return part->rectTransform->pivot();
  return MIDDLE;
}

bool BaseMenuSprite::HitTest(const Vector2& point, const PartAddress& address) const {
  const engine::EventSystem* events = Graphic::GetInstance()->GetEventSystem();
  std::vector<engine::RaycastHit2> hits;
  const auto isOwn = [&](const engine::RaycastHit2& hit) {
    if (!hit.object) return false;
    // For the whole sprite anything below the layout's root counts. Without a layout, any object
    // hit on the canvas does.
    if (address.all()) return !f_object || hit.object->IsChildOf(f_object);
    // For a named part the hit must be on that very object; one on its child does not count unless
    // the address selects the child too.
    return std::ranges::any_of(*GetPartsList(address),
                               [&](const auto& part) { return part->instanceID == hit.object->instanceID(); });
  };
  const auto isHitOn = [&](const SceneObject* canvas) {
    events->RaycastAll(point, hits, canvas);
    return std::ranges::any_of(hits, isOwn);
  };
  for (const auto& info : *f_graphicCanvasList.all())
    if (info->graphicRaycaster && isHitOn(info->gameObject)) return true;
  // What has no canvas of its own, such as the row of a list, is touched on the one that it lies on.
  if (!f_object || f_object->GetComponent<engine::Canvas>()) return false;
  // Looks upwards for the nearest canvas. A hit there still has to pass `isOwn`, so touching a
  // neighbouring row does not count.
  const auto* around = f_object->GetComponentInParent<engine::Canvas>();
  return around && isHitOn(around->sceneObject());
}

// Images, textures and both kinds of text are reached through their common base class. Trails are
// left out, because they are renderers without a raycast target, and so are records whose object
// is gone.
void BaseMenuSprite::SetRaycastTarget(Switch enabled, const PartAddress& address) {
  for (const auto& record : *GetRendererList(address))
    if (auto* graphic =
            record->gameObject && !record->trailRenderer ? record->gameObject->GetComponent<engine::Graphic>() : nullptr)
      graphic->raycastTarget = enabled;
}

}  // namespace Orvane
