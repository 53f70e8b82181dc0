#pragma once

#include "engine/Scene.h"
#include "engine/Touch.h"

#include <deque>
#include <optional>

namespace engine {

class Camera;
class Canvas;

struct RaycastHit2 {
  Ref<SceneObject> object;
  float distance = 0;
  int32_t sortingOrder = 0;
  float cameraDepth = 0;
};

struct PointerEvent {
  int32_t pointerId = 0;
  /// Pixels, y up.
  Vector2 position, pressPosition, delta;
  Vector2 scrollDelta;
  bool dragging = false;
  /// A drag starts only beyond the threshold; a handler of `OnInitializePotentialDrag` may clear it.
  bool useDragThreshold = true;
  bool eligibleForClick = false;
  Ref<SceneObject> pointerPress, pointerDrag, pointerEnter;
};

enum class MoveDirection : int32_t { Left, Up, Right, Down, None };

/// What touches tell a component. The base of a control acts only if its subclass passes the event on, which is how
/// widgets refuse presses and drags. Press, release, enter and exit reach a control even when it is greyed.
class PointerHandler {
 public:
  virtual ~PointerHandler() = default;

  enum Wants : uint32_t { Press = 1, Click = 2, Hover = 4, Drag = 8, Scroll = 16, Select = 32, Move = 64 };
  /// Which of the events it takes; the others go to the nearest object above that takes them.
  virtual uint32_t pointerWants() const = 0;

  virtual void OnPointerDown(const PointerEvent& event) {}
  /// Always to the pressed object, wherever the finger is by then.
  virtual void OnPointerUp(const PointerEvent& event) {}
  virtual void OnPointerClick(const PointerEvent& event) {}
  virtual void OnPointerEnter(const PointerEvent& event) {}
  virtual void OnPointerExit(const PointerEvent& event) {}
  virtual void OnInitializePotentialDrag(PointerEvent& event) {}
  virtual void OnBeginDrag(const PointerEvent& event) {}
  virtual void OnDrag(const PointerEvent& event) {}
  virtual void OnEndDrag(const PointerEvent& event) {}
  virtual void OnScroll(const PointerEvent& event) {}
  virtual void OnSelect() {}
  virtual void OnDeselect() {}
  virtual void OnMove(MoveDirection direction) {}
};

/// On a camera: colliders that the camera sees catch touches like graphics do.
class PhysicsRaycaster final : public Component {
 public:
  DECLARE_CLASS()
};

/// Turns touches into pointer events, in the frame update before all other components.
class EventSystem final : public Component {
 public:
  DECLARE_CLASS()

  /// Pixels that a touch must move to be a drag.
  int32_t pixelDragThreshold = 5;

  /// All raycast targets of all canvases at a screen point, front first: by camera depth, then sorting order, then
  /// distance, then hierarchy, just as they are drawn. `onlyCanvas` asks one canvas alone.
  void RaycastAll(Vector2 screenPoint, std::vector<RaycastHit2>& results, const SceneObject* onlyCanvas = nullptr) const;
  /// The present state of a pointer; null while that finger is not down.
  const PointerEvent* pointer(int32_t pointerId) const;
  SceneObject* selected() const { return f_selected; }
  void SetSelected(SceneObject* object);

  void HandleFrame() override;
  void HandleDisable() override;

 private:
  struct Pointer {
    PointerEvent event;
    /// Who has been told that the finger is over them, from the inside out.
    std::vector<Ref<SceneObject>> hovered;
    bool down = false;
  };
  void Process(const Touch& touch);
  void Press(Pointer& pointer, SceneObject* hit);
  void Move(Pointer& pointer);
  void Release(Pointer& pointer, SceneObject* hit);
  /// Nothing is clicked: to the pressed control the finger has left.
  void Cancel(Pointer& pointer);
  void Hover(Pointer& pointer, SceneObject* target);
  void TurnWheel();
  /// Arrow keys move the value of the selected control.
  void PressArrows();
  SceneObject* HitAt(Vector2 position);

  /// One for each finger that was ever down; handlers may end touches while theirs is told.
  std::deque<Pointer> f_pointers;
  mutable std::vector<RaycastHit2> f_hits;
  Ref<SceneObject> f_selected;
  std::array<bool, 4> f_arrowsHeld{};
};

/// The nearest object at or above that takes them.
SceneObject* FindPointerTarget(SceneObject* object, uint32_t wants);

/// The camera that serves the hits of a canvas: its own, or that of the nearest canvas above.
Camera* EventCamera(const Canvas* canvas);
/// Where a point of the screen lies on the plane of an object in a canvas, in the object's own space.
std::optional<Vector2> FingerOn(const SceneObject& object, Vector2 screenPoint);

}  // namespace engine
