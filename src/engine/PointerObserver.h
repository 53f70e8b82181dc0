#pragma once

#include <cstdint>
#include <functional>

namespace engine {

struct PointerEvent;
class SceneObject;

/// Hears of everything that fingers do to controls, just before the control does. For those who look for faults: a part of
/// the world's state, `World::Current().State<PointerObserver>()`.
struct PointerObserver {
  enum class EventType : int32_t { Down, Up, Click, BeginDrag, Drag, EndDrag };

  std::function<void(EventType, const PointerEvent&, SceneObject&)> onEvent;
};

}  // namespace engine
