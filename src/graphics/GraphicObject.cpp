/*
 * Keeps the parts of a loaded layout and carries out calls on those that an address picks.
 * AddGraphicPartsInfo fills the parts list from a tree of scene objects and then links parts to
 * their parents. Starting a move sets a tween in one slot of a part and enters the part in a
 * second list, that of the moving parts. UpdateMove goes through that list, writes new tween
 * values into the stored place or colour, and drops parts that have come to rest. For visibility,
 * render layer and components, an address of all means the object as a whole, not each part.
 */
#include "graphics/GraphicObject.h"

#include "engine/Colliders.h"
#include "engine/Particles.h"
#include "framework/SystemConfig.h"
#include "graphics/ColliderListener.h"
#include "graphics/Graphic.h"
#include "graphics/TweenAnimation.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

DEFINE_CLASS(GraphicObject, TransformableObject, "GraphicObject")

void GraphicObject::OnAwake() {
  TransformableObject::OnAwake();
  SetName("GraphicObject");
}

void GraphicObject::OnRegistered() {
  if (const SystemConfig* config = systemConfig()) SetRenderLayer(config->layer.default2D);
}

void GraphicObject::Exit() {
  if (!alive()) return;
  // The lists are emptied before the scene objects are destroyed, so they do not keep parts of a
  // layout that is gone.
  OnRemoveInfoAll();
  if (f_object) scene().Destroy(f_object);
  f_object = nullptr;
  scene().Destroy(sceneObject());
}

// Parts

const GraphicObject::PartsList& GraphicObject::GetPartsList(const PartAddress& address) const {
  // Without a layout object the address is not looked at, and the whole list is the answer.
  if (!f_object) return f_partsList.all();
  return f_partsList.Select(address, address.key(), [](const Part& part) { return part.gameObject ? &part : nullptr; });
}

GraphicObject::Part* GraphicObject::FirstPart(const PartAddress& address) const {
  const PartsList& list = GetPartsList(address);
  return list->empty() ? nullptr : list->front().get();
}

GraphicObject::Part* GraphicObject::FindGraphicPartsInfo(int32_t instanceID) const {
  for (const auto& part : *f_partsList.all())
    if (part->instanceID == instanceID) return part.get();
  return nullptr;
}

GraphicObject::Part* GraphicObject::GetGraphicPartsInfo(const SceneObject* partsObject) const {
  return partsObject != nullptr ? FindGraphicPartsInfo(partsObject->instanceID()) : nullptr;
}

SceneObject* GraphicObject::FindParentObject(std::string_view name, const Part* part) {
  // The search begins above the part itself and the nearest match wins. It ends at the first part
  // without a parent link, even if the scene tree goes on upwards.
  for (const Part* up = part != nullptr ? ParentOf(part) : nullptr; up != nullptr; up = ParentOf(up))
    if (up->name() == name) return up->gameObject;
  return nullptr;
}

GraphicObject::Part* GraphicObject::AddGraphicPartsInfo(SceneObject* gameObject, bool inChild) {
  if (gameObject == nullptr) return nullptr;
  // The lambda is handed to itself because it cannot call itself by name. An object is added
  // before its children.
  const auto walk = [this](const auto& self, SceneObject* object) -> void {
    AddPart(object);
    for (SceneObject* child : object->children()) self(self, child);
  };
  if (inChild) walk(walk, gameObject);
  else AddPart(gameObject);
  // Linking waits until the whole tree is in the list, because parents are found there by ID.
  // Parts from earlier calls are linked again too.
  LinkParents();
  // This is the first part of the whole list, not of those just added.
  return f_partsList.empty() ? nullptr : f_partsList.all()->front().get();
}

void GraphicObject::LinkParents() {
  const auto& parts = *f_partsList.all();
  std::vector<std::pair<int32_t, Part*>> byID;
  byID.reserve(parts.size());
  for (const auto& part : parts) byID.emplace_back(part->instanceID, part.get());
  // Sorting by ID allows a binary search for each parent instead of a scan of all parts. The sort
  // is stable, so of two parts with the same ID the earlier one in the list is found.
  std::ranges::stable_sort(byID, {}, &std::pair<int32_t, Part*>::first);
  for (const auto& part : parts) {
    const SceneObject* parent = part->gameObject ? part->gameObject->parent() : nullptr;
    if (parent == nullptr) continue;
    // The search stops at the first ID that is not smaller, so it must still be compared. With IDs
    // 3, 5 and 7, both parent 5 and parent 4 stop at 5, but only parent 5 gives a link.
    const auto found = std::ranges::lower_bound(byID, parent->instanceID(), {}, &std::pair<int32_t, Part*>::first);
    part->parentGraphicPartsInfo = found != byID.end() && found->first == parent->instanceID() ? found->second : nullptr;
  }
}

std::shared_ptr<GraphicObject::Part> GraphicObject::AddPart(SceneObject* object) {
  const auto part = MakePart();
  part->gameObject = object;
  part->instanceID = object->instanceID();
  // The stored place starts as the object's own, so that later writes from the stored values begin
  // where the layout put it.
  part->position = object->localPosition();
  part->scale = object->localScale();
  part->rotation = object->localEulerAngles();
  part->particleSystem = object->GetComponent<engine::ParticleSystem>();
  // A rigid body is looked for only beside a collider of its own kind; without the collider the
  // field stays empty.
  if (auto* collider = object->GetComponent<engine::Collider>()) {
    part->collider = collider;
    part->rigidbody = object->GetComponent<engine::Rigidbody>();
  }
  if (auto* collider = object->GetComponent<engine::Collider2D>()) {
    part->collider2D = collider;
    part->rigidbody2D = object->GetComponent<engine::Rigidbody2D>();
  }
  // One listener hears the contacts of both kinds.
  if (part->collider || part->collider2D) part->colliderListener = object->AddComponent<ColliderListener>();
  if (auto* animation = object->GetComponent<TweenAnimation>()) {
    part->tweenAnimation = animation;
    animation->test = false;
    // A part that starts moving is entered directly. JoinMoves could not do it, because it looks
    // the part up in the parts list, where this one is not yet. The slots asked for must be 0 to
    // 4, as GetTween gives null for others.
    if (animation->Start(255, [&](int32_t slot) -> Tween& { return *part->GetTween(slot); }))
      f_moveGraphicPartsInfoList.push_back(part);
  }
  // The hook runs before the part enters the list, so it gets the part as an argument and cannot
  // find it by ID yet.
  OnGraphicPartsInfoToListAdded(part);
  f_partsList.Add(part);
  return part;
}

void GraphicObject::RemoveGraphicPartsInfoAll() { f_partsList.Clear(); }

void GraphicObject::OnRemoveInfoAll() {
  // Both lists share ownership of the parts, so a part is let go only when both are cleared.
  f_moveGraphicPartsInfoList.clear();
  RemoveGraphicPartsInfoAll();
}

// Moves of parts

void GraphicObject::JoinMoves(Part& part) {
  // A part is entered once at most; a second entry would update its tweens twice in a pass. The
  // list needs the shared pointer, which is taken from the parts list, and a part unknown there is
  // ignored.
  for (const auto& moving : f_moveGraphicPartsInfoList)
    if (moving.get() == &part) return;
  for (const auto& known : *f_partsList.all())
    if (known.get() == &part) return f_moveGraphicPartsInfoList.push_back(known);
}

void GraphicObject::UpdateMove() {
  TransformableObject::UpdateMove();
  const size_t count = f_moveGraphicPartsInfoList.size();
  if (count == 0) return;
  bool rested = false;
  // Parts that join on the way wait for the next frame; a hook that drops the layout ends the pass.
  for (size_t i = 0; i < count && i < f_moveGraphicPartsInfoList.size(); i++) {
    // This copy keeps the part alive if a hook clears both lists while its tweens are being
    // applied.
    const std::shared_ptr<Part> part = f_moveGraphicPartsInfoList[i];
    for (int32_t slot = 0; slot < TWEEN_MAX; slot++)
      if (Tween* tween = part->GetTween(slot); tween->Update()) ApplyMove(*part, slot, tween->GetProgress());
    rested |= !part->IsMoving();
  }
  // Erasing waits for the end of the loop because it shifts the places of later parts. Each part
  // is asked again, since it may have been set moving after its turn.
  if (rested) std::erase_if(f_moveGraphicPartsInfoList, [](const auto& part) { return !part->IsMoving(); });
}

void GraphicObject::ApplyMove(Part& part, int32_t slot, const Vector3& p) {
  switch (slot) {
    case TWEEN_POSITION:
      part.position = p;
      return UpdatePosition(part);
    case TWEEN_ROTATION:
      part.rotation = p;
      return UpdateRotation(part);
    case TWEEN_SCALE:
      part.scale = p;
      return UpdateScale(part);
    case TWEEN_COLOR:
      // The tween carries red, green and blue in x, y and z, and fractions are cut off: 127.9
      // gives 127. Alpha is kept, so a colour move and an alpha move can run side by side.
      part.color = Color(static_cast<int32_t>(p.x), static_cast<int32_t>(p.y), static_cast<int32_t>(p.z), part.color.a());
      return CalculationColor(part);
    default:
      // An alpha move uses x alone.
      part.color.SetA(p.x);
      return CalculationColor(part);
  }
}

void GraphicObject::MoveParts(int32_t slot, const Vector3& end, const MoveTiming& timing, const PartAddress& address,
                              Vector3 (*start)(const Part&)) {
  ForParts(MovedParts(address), [&](Part& part) {
    // Every part starts from its own value and all share one end: parts at x 0 and 10, sent to 20,
    // both arrive at 20.
    part.GetTween(slot)->Move(start(part), end, timing.time, timing.mode, timing.loopType, timing.delayTime);
    JoinMoves(part);
  });
}

bool GraphicObject::IsMoving(int32_t slot, const PartAddress& address) const {
  // Only the first part that the address picks is asked.
  Part* part = FirstPart(MovedParts(address));
  return part != nullptr && part->GetTween(slot)->IsRunning();
}

void GraphicObject::CancelMove(int32_t slot, const PartAddress& address) {
  // The parts stay in the moving list for now; the next UpdateMove drops those with no running
  // tween.
  ForParts(MovedParts(address), [&](Part& part) { part.GetTween(slot)->CancelMove(); });
}

// Tween animations

void GraphicObject::PlayTweenAnimation(Part& part) {
  if (!part.tweenAnimation) return;
  part.tweenAnimation->test = false;
  // A new start forgets old pauses. A bit left over would let a later resume act on a tween that
  // no pause had stopped in this run.
  part.pausedTweens = 0;
  if (part.tweenAnimation->Start(255, [&](int32_t slot) -> Tween& { return *part.GetTween(slot); })) JoinMoves(part);
}

void GraphicObject::CancelTweenAnimation(Part& part) {
  if (!part.tweenAnimation) return;
  // Moves started by MoveParts use the same tweens, so they end here as well.
  for (int32_t slot = 0; slot < TWEEN_MAX; slot++) part.GetTween(slot)->CancelMove();
  part.pausedTweens = 0;
  std::erase_if(f_moveGraphicPartsInfoList, [&](const auto& moving) { return moving.get() == &part; });
}

void GraphicObject::PauseTweenAnimation(bool paused, Part& part) {
  if (!part.tweenAnimation) return;
  for (int32_t slot = 0; slot < TWEEN_MAX; slot++) {
    Tween* tween = part.GetTween(slot);
    const uint32_t bit = 1u << slot;
    // A pause marks the running tweens, and a resume touches only marked ones, so a tween that was
    // at rest is not set going. With slots 0 and 2 running and no bits set, a pause makes
    // pausedTweens 5 (1 + 4), and the resume brings it back to 0.
    if (paused ? !tween->IsRunning() : (part.pausedTweens & bit) == 0) continue;
    part.pausedTweens ^= bit;
    tween->PauseMove(paused);
  }
  // A part whose tweens all rest has left the move pass.
  if (!paused && part.IsMoving()) JoinMoves(part);
}

void GraphicObject::PlayTweenAnimation(const PartAddress& address) {
  ForParts(address, [&](Part& part) { PlayTweenAnimation(part); });
}
void GraphicObject::CancelTweenAnimation(const PartAddress& address) {
  ForParts(address, [&](Part& part) { CancelTweenAnimation(part); });
}
void GraphicObject::PauseTweenAnimation(Switch paused, const PartAddress& address) {
  ForParts(address, [&](Part& part) { PauseTweenAnimation(paused, part); });
}
bool GraphicObject::IsTweenAnimating(const PartAddress& address) const {
  const PartsList& list = GetPartsList(address);
  // Any running tween counts, also one that MoveParts started.
  return std::any_of(list->begin(), list->end(), [](const auto& part) { return part->IsMoving(); });
}

// Visibility, layers, tags, components

void GraphicObject::Show(const PartAddress& address) {
  if (!address.all()) return ForParts(address, [](Part& part) { if (part.gameObject) part.gameObject->SetActive(true); });
  f_visible = true;
  sceneObject()->SetActive(true);
}

void GraphicObject::Hide(const PartAddress& address) {
  if (!address.all()) return ForParts(address, [](Part& part) { if (part.gameObject) part.gameObject->SetActive(false); });
  f_visible = false;
  sceneObject()->SetActive(false);
}

bool GraphicObject::IsShown(const PartAddress& address) const {
  if (address.all()) return f_visible;
  const PartsList& list = GetPartsList(address);
  // One shown part is enough. The part's own switch is read, so a hidden parent makes no
  // difference.
  return std::any_of(list->begin(), list->end(), [](const auto& p) { return p->gameObject && p->gameObject->activeSelf(); });
}

SceneObject* GraphicObject::GetGameObject(const PartAddress& address) const {
  if (address.all()) return f_object;
  for (const auto& part : *GetPartsList(address))
    if (part->gameObject) return part->gameObject;
  return nullptr;
}

void GraphicObject::SetRenderLayer(int32_t renderLayer, Switch inChild, const PartAddress& address) {
  Graphic::GetInstance()->ChangeRenderLayer(true);
  if (!address.all()) return ForParts(address, [&](Part& part) { if (part.gameObject) SetRenderLayer(renderLayer, inChild, *part.gameObject); });
  // The layer is remembered for the whole object alone; that of a part is read back from its scene
  // object.
  f_renderLayer = renderLayer;
  SetRenderLayer(renderLayer, inChild, *sceneObject());
}

void GraphicObject::SetRenderLayer(int32_t renderLayer, bool inChild, SceneObject& gameObject) {
  gameObject.layer = renderLayer;
  if (!inChild) return;
  for (SceneObject* child : gameObject.children()) SetRenderLayer(renderLayer, true, *child);
}

int32_t GraphicObject::GetRenderLayer(const PartAddress& address) const {
  if (address.all()) return f_renderLayer;
  // Layer 0 counts as not set, so the search goes on to the next part.
  for (const auto& part : *GetPartsList(address))
    if (part->gameObject && part->gameObject->layer != 0) return part->gameObject->layer;
  return 0;
}

void GraphicObject::SetTag(std::string_view tag, const PartAddress& address) {
  // A hash of 0 marks a part without a tag, and GetTag passes over it. Setting an empty tag
  // therefore takes the tag away.
  const uint32_t hash = tag.empty() ? 0 : HashCode::Make(tag);
  ForParts(address, [&](Part& part) {
    part.tagHashCode = hash;
    part.tag = tag;
    if (part.gameObject) part.gameObject->tag = tag;
  });
}

std::string GraphicObject::GetTag(const PartAddress& address) const {
  for (const auto& part : *GetPartsList(address))
    if (part->tagHashCode != 0) return part->tag;
  return {};
}

engine::Component* GraphicObject::GetComponent(const engine::ClassInfo& componentType, const PartAddress& address) const {
  // For the whole object the search goes down into the children of the layout; otherwise only the
  // picked parts themselves are searched, and the first find is returned.
  if (address.all()) return f_object ? f_object->GetComponentInChildren(componentType) : nullptr;
  for (const auto& part : *GetPartsList(address))
    if (engine::Component* found = part->gameObject ? part->gameObject->GetComponent(componentType) : nullptr) return found;
  return nullptr;
}

engine::Component* GraphicObject::AddComponent(const engine::ClassInfo& componentType, const PartAddress& address) {
  if (address.all()) return f_object ? f_object->AddComponent(componentType) : nullptr;
  // Every picked part with a scene object gets a component of its own, but the caller receives
  // only the last, or null if there was none.
  engine::Component* last = nullptr;
  ForParts(address, [&](Part& part) { if (part.gameObject) last = part.gameObject->AddComponent(componentType); });
  return last;
}

}  // namespace Orvane
