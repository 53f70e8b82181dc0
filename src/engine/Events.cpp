#include "engine/Events.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Colliders.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(PhysicsRaycaster, Component, "engine.PhysicsRaycaster")
DEFINE_CLASS_ORDERED(EventSystem, Component, "engine.EventSystem", -1'000'000, FIELD(EventSystem, pixelDragThreshold))

namespace {

/// All handlers on the object that take the event. A release reaches switched-off ones too: a press must always end.
template <class F>
void Tell(SceneObject* object, uint32_t wants, F tell, bool always = false) {
  if (object == nullptr) return;
  std::array<Ref<Component>, 8> components;
  size_t count = 0;
  for (Component* c : object->components())
    if (count < components.size()) components[count++] = c;
  for (size_t i = 0; i < count; i++) {
    Component* component = components[i];
    if (component == nullptr || !(always || component->isActiveAndEnabled())) continue;
    auto* handler = dynamic_cast<PointerHandler*>(component);
    if (handler != nullptr && (handler->pointerWants() & wants)) tell(*handler);
  }
}

bool Takes(SceneObject* object, uint32_t wants) {
  bool takes = false;
  Tell(object, wants, [&](PointerHandler&) { takes = true; });
  return takes;
}

/// Where a ray meets the plane of an object, in the object's own space.
std::optional<Vector2> MeetPlane(const SceneObject& object, const Ray& ray) {
  const Matrix4 inverse = object.localToWorld().Inverse();
  const Vector3 origin = inverse.MultiplyPoint(ray.origin), direction = inverse.MultiplyVector(ray.direction);
  if (std::abs(direction.z) < 1e-9f) return std::nullopt;
  const float t = -origin.z / direction.z;
  return Vector2{origin.x + direction.x * t, origin.y + direction.y * t};
}

bool Covers(const SceneObject& object, const Ray& ray, Vector2* at = nullptr) {
  if (object.rectTransform() == nullptr) return false;
  const auto point = MeetPlane(object, ray);
  if (!point || !object.rectTransform()->rect().Contains(*point)) return false;
  if (at != nullptr) *at = *point;
  return true;
}

struct CanvasHits {
  const Canvas& canvas;
  const Ray& ray;
  RaycastHit2 hit;
  std::vector<RaycastHit2>& results;

  void Walk(SceneObject& object) {
    if (!object.activeSelf()) return;
    if (&object != canvas.sceneObject() && object.GetComponent<Canvas>() != nullptr) return;  // answers for itself
    if (auto* mask = object.GetComponent<Mask>(); mask != nullptr && mask->enabled() && !Covers(object, ray)) return;
    if (auto* graphic = object.GetComponent<Graphic>(); graphic != nullptr && graphic->enabled() && graphic->raycastTarget) {
      Vector2 point;
      if (Covers(object, ray, &point) && graphic->IsHit(point)) {
        hit.object = &object;
        results.push_back(hit);
      }
    }
    for (SceneObject* child : object.children()) Walk(*child);
  }
};

}  // namespace

SceneObject* FindPointerTarget(SceneObject* object, uint32_t wants) {
  while (object != nullptr && !Takes(object, wants)) object = object->parent();
  return object;
}

void EventSystem::RaycastAll(Vector2 screenPoint, std::vector<RaycastHit2>& results, const SceneObject* onlyCanvas) const {
  results.clear();
  const Vector3 screen{screenPoint.x, screenPoint.y, 0};
  static thread_local std::vector<GraphicRaycaster*> raycasters;
  raycasters.clear();
  scene().CollectAll(raycasters);
  for (GraphicRaycaster* raycaster : raycasters) {
    if (!raycaster->isActiveAndEnabled() || (onlyCanvas != nullptr && raycaster->sceneObject() != onlyCanvas)) continue;
    const auto* canvas = raycaster->GetComponent<Canvas>();
    if (canvas == nullptr || !canvas->enabled()) continue;
    Camera* camera = canvas->worldCamera;
    for (auto* up = raycaster->sceneObject()->parent(); camera == nullptr && up != nullptr; up = up->parent())
      if (const auto* above = up->GetComponent<Canvas>()) camera = above->worldCamera;
    if (camera == nullptr || !camera->isActiveAndEnabled()) continue;
    const Ray ray = camera->ScreenPointToRay(screen);
    CanvasHits{*canvas, ray, {nullptr, 0, canvas->sorting()->sortingOrder, camera->depth}, results}.Walk(
        *raycaster->sceneObject());
  }
  if (onlyCanvas == nullptr) {
    static thread_local std::vector<PhysicsRaycaster*> watchers;
    watchers.clear();
    scene().CollectAll(watchers);
    for (PhysicsRaycaster* watcher : watchers) {
      const auto* camera = watcher->GetComponent<Camera>();
      if (!watcher->isActiveAndEnabled() || camera == nullptr) continue;
      if (const RaycastHit hit = physics::Raycast(camera->ScreenPointToRay(screen), camera->cullingMask))
        results.push_back({hit.object, hit.distance, std::numeric_limits<int16_t>::max(), camera->depth});
    }
  }
  // Found from back to front; what lies in front comes first.
  std::reverse(results.begin(), results.end());
  std::stable_sort(results.begin(), results.end(), [](const RaycastHit2& a, const RaycastHit2& b) {
    return a.cameraDepth != b.cameraDepth ? a.cameraDepth > b.cameraDepth : a.sortingOrder > b.sortingOrder;
  });
}

const PointerEvent* EventSystem::pointer(int32_t pointerId) const {
  for (const Pointer& p : f_pointers)
    if (p.event.pointerId == pointerId) return &p.event;
  return nullptr;
}

void EventSystem::SetSelected(SceneObject* object) {
  SceneObject* before = f_selected;
  if (before == object) return;
  f_selected = object;
  Tell(before, PointerHandler::Select, [](PointerHandler& h) { h.OnDeselect(); }, true);
  Tell(object, PointerHandler::Select, [](PointerHandler& h) { h.OnSelect(); });
}

SceneObject* EventSystem::HitAt(Vector2 position) {
  RaycastAll(position, f_hits);
  return f_hits.empty() ? nullptr : f_hits[0].object.get();
}

void EventSystem::HandleFrame() {
  const TouchInput& input = World::Current().touches();
  for (const Touch& touch : input.touches()) Process(touch);
  if (input.wheel() != 0) TurnWheel();
}

void EventSystem::TurnWheel() {
  PointerEvent event;
  event.position = World::Current().touches().wheelPosition();
  event.scrollDelta = {0, World::Current().touches().wheel()};
  Tell(FindPointerTarget(HitAt(event.position), PointerHandler::Scroll), PointerHandler::Scroll,
       [&](PointerHandler& h) { h.OnScroll(event); });
}

void EventSystem::Process(const Touch& touch) {
  auto found = std::find_if(f_pointers.begin(), f_pointers.end(),
                            [&](const Pointer& p) { return p.event.pointerId == touch.fingerId; });
  if (found == f_pointers.end()) {
    if (touch.phase != TouchPhase::Began) return;
    found = f_pointers.emplace(f_pointers.end());
    found->event.pointerId = touch.fingerId;
    found->event.position = touch.position;
  }
  // Handlers may end touches of their own accord, so the pointer is worked on outside the list.
  Pointer pointer = std::move(*found);
  pointer.event.delta = touch.position - pointer.event.position;
  pointer.event.position = touch.position;
  const bool cancelled = touch.phase == TouchPhase::Cancelled;
  SceneObject* hit = cancelled ? nullptr : HitAt(touch.position);
  Hover(pointer, hit);
  if (touch.phase == TouchPhase::Began) Press(pointer, hit);
  else if (!(pointer.event.delta == Vector2())) Move(pointer);
  const bool over = touch.phase >= TouchPhase::Ended;
  if (over) Release(pointer, hit, cancelled);

  const int32_t id = pointer.event.pointerId;
  found = std::find_if(f_pointers.begin(), f_pointers.end(), [&](const Pointer& p) { return p.event.pointerId == id; });
  if (found == f_pointers.end()) return;
  if (over) f_pointers.erase(found);
  else *found = std::move(pointer);
}

void EventSystem::Press(Pointer& pointer, SceneObject* hit) {
  PointerEvent& event = pointer.event;
  event.pressPosition = event.position;
  event.eligibleForClick = true;
  event.dragging = false;
  event.useDragThreshold = true;
  SetSelected(FindPointerTarget(hit, PointerHandler::Select));
  SceneObject* pressed = FindPointerTarget(hit, PointerHandler::Press);
  if (pressed == nullptr) pressed = FindPointerTarget(hit, PointerHandler::Click);
  event.pointerPress = pressed;
  Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerDown(event); });
  event.pointerDrag = FindPointerTarget(hit, PointerHandler::Drag);
  Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnInitializePotentialDrag(event); });
}

void EventSystem::Move(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  if (!event.pointerDrag) return;
  if (!event.dragging) {
    const float moved = (event.position - event.pressPosition).Length();
    if (event.useDragThreshold && moved < static_cast<float>(pixelDragThreshold)) return;
    event.dragging = true;
    Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnBeginDrag(event); });
    // A finger that scrolls a list lets go of the button under it.
    if (event.pointerPress != event.pointerDrag) {
      const Ref<SceneObject> pressed = std::exchange(event.pointerPress, nullptr);
      event.eligibleForClick = false;
      Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerUp(event); }, true);
    }
  }
  Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnDrag(event); });
}

void EventSystem::Release(Pointer& pointer, SceneObject* hit, bool cancelled) {
  PointerEvent& event = pointer.event;
  const Ref<SceneObject> pressed = std::exchange(event.pointerPress, nullptr);
  Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerUp(event); }, true);
  const bool clicked = event.eligibleForClick && !event.dragging && !cancelled && pressed &&
                       FindPointerTarget(hit, PointerHandler::Click) == pressed;
  if (clicked) Tell(pressed, PointerHandler::Click, [&](PointerHandler& h) { h.OnPointerClick(event); });
  if (event.dragging)
    Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnEndDrag(event); }, true);
  event.dragging = false;
  Hover(pointer, nullptr);
}

void EventSystem::Hover(Pointer& pointer, SceneObject* target) {
  if (pointer.event.pointerEnter == target && (target != nullptr || pointer.hovered.empty())) return;
  pointer.event.pointerEnter = target;
  const auto covers = [&](SceneObject* object) { return target != nullptr && target->IsChildOf(object); };
  // Everything left behind hears of it, from the inside out; then everything new.
  for (size_t i = 0; i < pointer.hovered.size(); i++)
    if (SceneObject* object = pointer.hovered[i]; object != nullptr && !covers(object))
      Tell(object, PointerHandler::Hover, [&](PointerHandler& h) { h.OnPointerExit(pointer.event); }, true);
  const std::vector<Ref<SceneObject>> before = std::exchange(pointer.hovered, {});
  for (SceneObject* object = target; object != nullptr; object = object->parent()) {
    const bool known = std::any_of(before.begin(), before.end(), [&](const Ref<SceneObject>& r) { return r == object; });
    if (!known && !Takes(object, PointerHandler::Hover)) continue;
    pointer.hovered.emplace_back(object);
    if (!known) Tell(object, PointerHandler::Hover, [&](PointerHandler& h) { h.OnPointerEnter(pointer.event); });
  }
}

void EventSystem::HandleDisable() {
  auto pointers = std::exchange(f_pointers, {});
  for (Pointer& pointer : pointers) Release(pointer, nullptr, true);
}

}  // namespace engine
