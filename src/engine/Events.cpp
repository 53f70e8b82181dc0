/*
 * Finds what lies under a screen point and turns touches, wheel and arrow keys into calls on the
 * handlers of scene objects. Hits from canvases and colliders are merged into one list, front
 * first, and a touch or wheel event climbs from the front hit to the nearest ancestor that takes
 * it. Between frames a Pointer keeps what its finger pressed, drags and hovers over. Handlers may
 * change the scene or end a touch while they are told, which is why the code holds references and
 * tests `down` again between steps.
 */
#include "engine/Events.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Colliders.h"
#include "engine/Keys.h"
#include "engine/PointerObserver.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(PhysicsRaycaster, Component, "engine.PhysicsRaycaster")
DEFINE_CLASS_ORDERED(EventSystem, Component, "engine.EventSystem", -1'000'000, FIELD(EventSystem, pixelDragThreshold))

namespace {

/// All handlers on the object that take the event. What ends something reaches switched-off ones too: a press, a drag
/// and a finger's visit must always end.
template <class F>
void Tell(SceneObject* object, uint32_t wants, F tell, bool always = false) {
  if (object == nullptr) return;
  // The takers are gathered before the first call, since a handler may change the component list
  // that the loop above walks. Each is tested again just before its turn, because an earlier one
  // may have removed or disabled it. A fifth taker on one object is not told.
  std::array<std::pair<Ref<Component>, PointerHandler*>, 4> takers;
  size_t count = 0;
  for (Component* component : object->components())
    if (auto* handler = dynamic_cast<PointerHandler*>(component); handler != nullptr && (handler->pointerWants() & wants))
      if (count < takers.size()) takers[count++] = {component, handler};
  for (size_t i = 0; i < count; i++)
    if (Component* component = takers[i].first; component != nullptr && (always || component->isActiveAndEnabled()))
      tell(*takers[i].second);
}

using EventType = PointerObserver::EventType;

// Called before the matching Tell, so the observer hears of an event ahead of the handlers.
void Note(EventType type, const PointerEvent& event, SceneObject* object) {
  if (object == nullptr) return;
  if (const auto& observer = World::Current().State<PointerObserver>().onEvent) observer(type, event, *object);
}

bool Takes(SceneObject* object, uint32_t wants) {
  bool takes = false;
  // Goes through Tell without `always`, so a disabled handler does not count and the search for a
  // target climbs past it.
  Tell(object, wants, [&](PointerHandler&) { takes = true; });
  return takes;
}

/// Where a ray meets the plane of an object, in the object's own space. What is shrunk to nothing has no plane.
std::optional<Vector2> MeetPlane(const SceneObject& object, const Ray& ray) {
  // A zero scale flattens the matrix, which then has no inverse.
  if (const Vector3 scale = object.lossyScale(); scale.x == 0 || scale.y == 0) return std::nullopt;
  const Matrix4 inverse = object.localToWorld().Inverse();
  const Vector3 origin = inverse.MultiplyPoint(ray.origin), direction = inverse.MultiplyVector(ray.direction);
  if (std::abs(direction.z) < 1e-9f) return std::nullopt;
  // In local space the plane is z = 0. From z = -10 with a direction of z = 2, t is 5, and x and y
  // are taken five directions along.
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

// A mask cuts only while it and a Graphic on the same object are both enabled, and it cuts by the
// rectangle, not by the drawn shape.
bool IsMaskedOut(const SceneObject& object, const Ray& ray) {
  const auto* mask = object.GetComponent<Mask>();
  const auto* shape = mask != nullptr && mask->enabled() ? object.GetComponent<Graphic>() : nullptr;
  return shape != nullptr && shape->enabled() && !Covers(object, ray);
}

// Gathers the hits of one canvas. `hit` arrives with distance, sorting order and camera depth
// filled in; Walk sets only the object and appends a copy.
struct CanvasHits {
  const Canvas& canvas;
  const Ray& ray;
  RaycastHit2 hit;
  std::vector<RaycastHit2>& results;

  // Climbs from the canvas to the one it sorts with, which must therefore be itself or an
  // ancestor. A canvas that sorts by itself skips the loop, and its own mask is tested in Walk.
  void Start() {
    // A canvas that sorts with the one around it is cut by the same masks.
    for (const SceneObject *object = canvas.sceneObject(), *top = canvas.sorting()->sceneObject(); object != top;) {
      object = object->parent();
      if (IsMaskedOut(*object, ray)) return;
    }
    Walk(*canvas.sceneObject());
  }

  // Returning early drops the whole subtree, so an inactive object or a mask that the ray misses
  // hides its children too. A disabled graphic only misses its own hit; its children are still
  // visited.
  void Walk(SceneObject& object) {
    if (!object.activeSelf()) return;
    if (&object != canvas.sceneObject() && object.GetComponent<Canvas>() != nullptr) return;  // answers for itself
    if (IsMaskedOut(object, ray)) return;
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

/// Whether `a` comes before `b` in the hierarchy: parents before children, siblings in their order.
bool ComesBefore(const SceneObject* a, const SceneObject* b) {
  // An object does not come before itself, as the sort needs a strict order.
  if (a == b || a->IsChildOf(b)) return false;
  if (b->IsChildOf(a)) return true;
  while (a->parent() != nullptr && !b->IsChildOf(a->parent())) a = a->parent();
  while (b->parent() != a->parent()) b = b->parent();
  // Both have climbed to the level where they are siblings, or roots. For list/row1/icon and
  // list/row2/label, row1 and row2 are compared here.
  return a->siblingIndex() < b->siblingIndex();
}

}  // namespace

SceneObject* FindPointerTarget(SceneObject* object, uint32_t wants) {
  while (object != nullptr && !Takes(object, wants)) object = object->parent();
  return object;
}

Camera* EventCamera(const Canvas* canvas) {
  while (canvas != nullptr && !canvas->worldCamera) {
    // The search goes on from the parent, so that it moves up instead of finding the same canvas
    // again.
    const SceneObject* above = canvas->sceneObject()->parent();
    canvas = above != nullptr ? above->GetComponentInParent<Canvas>() : nullptr;
  }
  return canvas != nullptr ? canvas->worldCamera.get() : nullptr;
}

std::optional<Vector2> FingerOn(const SceneObject& object, Vector2 screenPoint) {
  const Camera* camera = EventCamera(object.GetComponentInParent<Canvas>());
  if (camera == nullptr) return std::nullopt;
  return MeetPlane(object, camera->ScreenPointToRay(screenPoint));
}

void EventSystem::RaycastAll(Vector2 screenPoint, std::vector<RaycastHit2>& results, const SceneObject* onlyCanvas) const {
  results.clear();
  // Kept between calls to reuse the storage, hence the clear before each collection.
  static thread_local std::vector<GraphicRaycaster*> raycasters;
  raycasters.clear();
  scene().CollectAll(raycasters);
  for (GraphicRaycaster* raycaster : raycasters) {
    if (!raycaster->isActiveAndEnabled() || (onlyCanvas != nullptr && raycaster->sceneObject() != onlyCanvas)) continue;
    const auto* canvas = raycaster->GetComponent<Canvas>();
    if (canvas == nullptr || !canvas->enabled()) continue;
    const Camera* camera = EventCamera(canvas);
    if (camera == nullptr || !camera->isActiveAndEnabled()) continue;
    const Ray ray = camera->ScreenPointToRay(screenPoint);
    const Canvas* sorting = canvas->sorting();
    const SceneObject& eye = *camera->sceneObject();
    // Measured along the view direction to the sorting canvas, so all graphics of a canvas, and of
    // those that sort with it, share one distance and are left to the hierarchy.
    const float distance = Vector3::Dot(sorting->sceneObject()->position() - eye.position(), eye.forward());
    CanvasHits{*canvas, ray, {nullptr, distance, sorting->sortingOrder, camera->depth}, results}.Start();
  }
  // A question about one canvas leaves the colliders out.
  if (onlyCanvas == nullptr) {
    static thread_local std::vector<PhysicsRaycaster*> watchers;
    watchers.clear();
    scene().CollectAll(watchers);
    for (PhysicsRaycaster* watcher : watchers) {
      const auto* camera = watcher->GetComponent<Camera>();
      if (!watcher->isActiveAndEnabled() || camera == nullptr) continue;
      const Ray ray = camera->ScreenPointToRay(screenPoint);
      RaycastHit hit = physics::Raycast(ray, camera->cullingMask);
      // The 2D colliders are asked only when the 3D ray found nothing and the camera is
      // orthographic.
      if (!hit && camera->orthographic) hit = physics::Raycast2D(ray, camera->cullingMask);
      // The highest 16-bit sorting order, 32767, puts a collider ahead of canvases with a lower
      // order at the same camera depth.
      if (hit)
        results.push_back({hit.object, hit.distance, std::numeric_limits<int16_t>::max(), camera->depth});
    }
  }
  std::ranges::sort(results, [](const RaycastHit2& a, const RaycastHit2& b) {
    if (a.cameraDepth != b.cameraDepth) return a.cameraDepth > b.cameraDepth;
    // Distances are compared in steps of 1/64: 10 and 10.004 both round to 640 and count as equal,
    // while 10.02 gives 641 and lies behind. Rounding keeps the order consistent, which a
    // tolerance between pairs would not: a could equal b and b equal c, yet a differ from c.
    if (a.sortingOrder != b.sortingOrder) return a.sortingOrder > b.sortingOrder;
    // What stands in one plane is told apart by the hierarchy alone.
    if (const auto near = std::lround(a.distance * 64), far = std::lround(b.distance * 64); near != far) return near < far;
    // The arguments are swapped because what comes later in the hierarchy is in front: a child is
    // hit before its parent.
    return ComesBefore(b.object, a.object);
  });
}

const PointerEvent* EventSystem::pointer(int32_t pointerId) const {
  for (const Pointer& p : f_pointers)
    if (p.down && p.event.pointerId == pointerId) return &p.event;
  return nullptr;
}

void EventSystem::SetSelected(SceneObject* object) {
  SceneObject* before = f_selected;
  if (before == object) return;
  // Set before anyone is told, so a handler that asks selected() gets the new object.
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
  PressArrows();
}

void EventSystem::PressArrows() {
  // In the order of the directions.
  constexpr Key ARROWS[] = {Key::Left, Key::Up, Key::Right, Key::Down};
  const Keys& keys = World::Current().State<Keys>();
  for (size_t i = 0; i < f_arrowsHeld.size(); i++) {
    const bool held = keys.IsHeld(ARROWS[i]);
    // The exchange stores the key's state even when nothing is selected, and only the change from
    // up to held passes. A key held for ten frames gives one move. The index doubles as the
    // MoveDirection value.
    if (!std::exchange(f_arrowsHeld[i], held) && held)
      Tell(f_selected, PointerHandler::Move, [&](PointerHandler& h) { h.OnMove(MoveDirection(i)); });
  }
}

void EventSystem::TurnWheel() {
  /// What a notch of the wheel moves a list by.
  constexpr float UNITS_A_NOTCH = 40;
  PointerEvent event;
  event.position = World::Current().touches().wheelPosition();
  // Two notches give a scrollDelta of 80 upwards.
  event.scrollDelta = {0, World::Current().touches().wheel() * UNITS_A_NOTCH};
  Tell(FindPointerTarget(HitAt(event.position), PointerHandler::Scroll), PointerHandler::Scroll,
       [&](PointerHandler& h) { h.OnScroll(event); });
}

void EventSystem::Process(const Touch& touch) {
  const auto find = [&](auto fits) { return std::ranges::find_if(f_pointers, fits); };
  auto found = find([&](const Pointer& p) { return p.down && p.event.pointerId == touch.fingerId; });
  if (touch.phase == TouchPhase::Began) {
    // A finger that begins while its id is still down has its old touch ended first, and the same
    // slot is used again. Otherwise a free slot is taken, and only then is one added. Adding at
    // the end of a deque leaves references to other pointers valid.
    if (found != f_pointers.end()) Cancel(*found);
    if (found == f_pointers.end()) found = find([](const Pointer& p) { return !p.down; });
    if (found == f_pointers.end()) found = f_pointers.emplace(f_pointers.end());
    found->event = {.pointerId = touch.fingerId, .position = touch.position};
    found->down = true;
  } else if (found == f_pointers.end()) {
    // A touch that did not begin here, or was cancelled, is ignored until its id begins again.
    return;
  }
  Pointer& pointer = *found;
  // Must come before the position is overwritten. A touch that begins was just given its own
  // position, so its delta is zero.
  pointer.event.delta = touch.position - pointer.event.position;
  pointer.event.position = touch.position;
  if (touch.phase == TouchPhase::Cancelled) return Cancel(pointer);
  const Ref<SceneObject> hit = HitAt(touch.position);
  Hover(pointer, hit);
  // Hover has called handlers, and one of them may have cancelled this touch, for example by
  // disabling the event system.
  if (touch.phase == TouchPhase::Began && pointer.down) Press(pointer, hit);
  else if (pointer.down && !(pointer.event.delta == Vector2())) Move(pointer);
  // A touch that ends elsewhere than it last was moves first, so a drag gets its final step before
  // it is released.
  if (touch.phase == TouchPhase::Ended && pointer.down) Release(pointer, hit);
}

void EventSystem::Press(Pointer& pointer, SceneObject* hit) {
  PointerEvent& event = pointer.event;
  event.pressPosition = event.position;
  event.eligibleForClick = true;
  // A press where nothing takes Select clears the selection.
  SetSelected(FindPointerTarget(hit, PointerHandler::Select));
  SceneObject* pressed = FindPointerTarget(hit, PointerHandler::Press);
  // An object that takes Click but not Press is remembered for the click, though the Tell below
  // passes it over.
  if (pressed == nullptr) pressed = FindPointerTarget(hit, PointerHandler::Click);
  event.pointerPress = pressed;
  event.pointerDrag = FindPointerTarget(hit, PointerHandler::Drag);
  Note(EventType::Down, event, pressed);
  Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerDown(event); });
  Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnInitializePotentialDrag(event); });
}

void EventSystem::Move(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  if (!event.pointerDrag) return;
  if (!event.dragging) {
    const float moved = (event.position - event.pressPosition).Length();
    // With a threshold of 5, a finger 3 right and 4 up from its press has moved exactly 5 and
    // starts the drag; 3 and 3 is about 4.2 and waits.
    if (event.useDragThreshold && moved < static_cast<float>(pixelDragThreshold)) return;
    event.dragging = true;
    Note(EventType::BeginDrag, event, event.pointerDrag);
    Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnBeginDrag(event); });
    // A finger that scrolls a list lets go of the button under it.
    if (event.pointerPress != event.pointerDrag) {
      // Emptying pointerPress keeps Release from telling the same object of the release twice. An
      // object that takes both press and drag keeps its press until the finger lifts.
      const Ref<SceneObject> pressed = std::exchange(event.pointerPress, nullptr);
      event.eligibleForClick = false;
      Note(EventType::Up, event, pressed);
      Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerUp(event); }, true);
    }
  }
  // The step that begins the drag is also its first OnDrag. The event's delta covers the last step
  // only, not the way since the press.
  Note(EventType::Drag, event, event.pointerDrag);
  Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnDrag(event); });
}

void EventSystem::Release(Pointer& pointer, SceneObject* hit) {
  PointerEvent& event = pointer.event;
  // Cleared first, so that a handler which disables the event system does not make HandleDisable
  // release this pointer again.
  pointer.down = false;
  const Ref<SceneObject> pressed = std::exchange(event.pointerPress, nullptr);
  Note(EventType::Up, event, pressed);
  Tell(pressed, PointerHandler::Press, [&](PointerHandler& h) { h.OnPointerUp(event); }, true);
  // The climb from the present hit must end at the pressed object, so a finger that slid off and
  // came back still clicks, unless a drag began.
  if (event.eligibleForClick && !event.dragging && pressed && FindPointerTarget(hit, PointerHandler::Click) == pressed) {
    Note(EventType::Click, event, pressed);
    Tell(pressed, PointerHandler::Click, [&](PointerHandler& h) { h.OnPointerClick(event); });
  }
  if (std::exchange(event.dragging, false)) {
    Note(EventType::EndDrag, event, event.pointerDrag);
    Tell(event.pointerDrag, PointerHandler::Drag, [&](PointerHandler& h) { h.OnEndDrag(event); }, true);
  }
  // The finger is gone, so its visits end, after release, click and end of drag.
  Hover(pointer, nullptr);
}

void EventSystem::Cancel(Pointer& pointer) {
  pointer.event.eligibleForClick = false;
  // Here the exits come before the release, unlike in Release. Handlers told of them may already
  // have released the pointer, hence the test that follows.
  Hover(pointer, nullptr);
  if (pointer.down) Release(pointer, nullptr);
}

void EventSystem::Hover(Pointer& pointer, SceneObject* target) {
  // A null target passes while `hovered` still has entries, so that those visits are ended even if
  // pointerEnter is already null.
  if (pointer.event.pointerEnter == target && (target != nullptr || pointer.hovered.empty())) return;
  pointer.event.pointerEnter = target;
  // Everything left behind hears of it, from the inside out; then everything new.
  const std::vector<Ref<SceneObject>> before = std::exchange(pointer.hovered, {});
  for (SceneObject* object = target; object != nullptr; object = object->parent())
    if (Takes(object, PointerHandler::Hover)) pointer.hovered.emplace_back(object);
  // The loops run over copies, since a handler may cancel this touch and so replace
  // pointer.hovered. From one button to another in the same panel, the first hears the exit and
  // the second the enter; the panel is in both lists and hears nothing.
  const std::vector<Ref<SceneObject>> now = pointer.hovered;
  const auto isIn = [](const std::vector<Ref<SceneObject>>& list, SceneObject* object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  for (SceneObject* object : before)
    if (!isIn(now, object)) Tell(object, PointerHandler::Hover, [&](PointerHandler& h) { h.OnPointerExit(pointer.event); }, true);
  for (SceneObject* object : now)
    if (!isIn(before, object)) Tell(object, PointerHandler::Hover, [&](PointerHandler& h) { h.OnPointerEnter(pointer.event); });
}

void EventSystem::HandleDisable() {
  // By index with the size read anew, because iterators of a deque do not survive an added
  // pointer.
  for (size_t i = 0; i < f_pointers.size(); i++)
    if (f_pointers[i].down) Cancel(f_pointers[i]);
}

}  // namespace engine
