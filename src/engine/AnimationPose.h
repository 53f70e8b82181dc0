#pragma once

#include "engine/Animator.h"

#include <span>

namespace engine {

/// The tracks of an animation, each resolved once to the object or the field that it writes.
class AnimationPose {
 public:
  AnimationPose(SceneObject& root, std::span<const AnimationTrack> tracks);

  /// Writes the values at this second over whatever stands there.
  void Apply(float time);
  /// Looks again for the parts that were not there yet.
  void FindMissing();

 private:
  struct Binding {
    const AnimationTrack* track;
    Ref<SceneObject> object;
    Ref<Component> component;
    void* field = nullptr;
    const FieldKind* kind = nullptr;
    /// The values at `f_time`; a bit in `written` for each curve that has keys.
    std::array<float, 4> values{};
    uint32_t written = 0;
  };

  void Resolve(Binding& binding);
  static void FindField(SceneObject& object, std::string_view name, FieldKind::Type type, Binding& binding);
  static void Write(Binding& binding, float time);
  static bool WriteField(Binding& binding, float time);

  Ref<SceneObject> f_root;
  std::vector<Binding> f_bindings;
  float f_time = std::numeric_limits<float>::quiet_NaN();
};

}  // namespace engine
