/*
 * Drives scene objects from the keyed curves of an animation's tracks. Construction, and later
 * FindMissing, pass each track through Resolve, which finds the object and, for component values,
 * a raw pointer to the field inside the component. Apply then samples the curves into a cache in
 * each binding and hands it to Write, which uses the object's setters for transforms and
 * WriteField for component memory. Bindings point to the tracks without copying them, so the
 * tracks must outlive the pose and stay where they are.
 */
#include "engine/AnimationPose.h"

#include "engine/RectTransform.h"
#include "engine/Text.h"

namespace engine {

namespace {

using Target = AnimationTrack::Target;

/// The numbers whose curves have keys, over what `present` holds.
template <class Vector>
Vector Mix(const Vector& present, const std::array<float, 4>& values, uint32_t written) {
  // Starting from the present value keeps the numbers without keys as they are: (1, 2, 3) with
  // only bit 1 written and values[1] at 5 gives (1, 5, 3).
  Vector result = present;
  // Treats the vector as a row of floats, so Vector may hold nothing but floats, and no more than
  // the four in `values`.
  auto* numbers = reinterpret_cast<float*>(&result);
  for (size_t i = 0; i < sizeof(Vector) / sizeof(float); ++i)
    if (written & (1u << i)) numbers[i] = values[i];
  return result;
}

template <class T>
bool Replace(void* field, T value) {
  T& present = *static_cast<T*>(field);
  if (present == value) return false;
  present = value;
  return true;
}

}  // namespace

AnimationPose::AnimationPose(SceneObject& root, std::span<const AnimationTrack> tracks) : f_root(&root) {
  f_bindings.reserve(tracks.size());
  for (const AnimationTrack& track : tracks) {
    Binding& binding = f_bindings.emplace_back(Binding{&track});
    // Keys on curves 0 and 2 give the mask 0b101. Curves past the fourth are ignored because
    // `values` has four places.
    for (size_t i = 0; i < std::min<size_t>(track.curves.size(), 4); ++i)
      if (!track.curves[i].keys.empty()) binding.written |= 1u << i;
    Resolve(binding);
  }
}

// An object that isn't found leaves binding.object null, which Apply skips and FindMissing tries
// again. A missing component or field leaves binding.component null instead, and Write then passes
// over the binding.
void AnimationPose::Resolve(Binding& binding) {
  const AnimationTrack& track = *binding.track;
  SceneObject* object = track.path.empty() ? f_root.get() : f_root->FindPath(track.path);
  binding.object = object;
  if (object == nullptr) return;
  if (track.target == Target::Color || track.target == Target::Alpha)
    return FindField(*object, "color", FieldKind::Type::Color, binding);
  if (track.target == Target::Image) return FindField(*object, "image", FieldKind::Type::Asset, binding);
  // The remaining targets need only the object, since Write goes through its setters.
  if (track.target != Target::Field) return;
  const ClassInfo* info = classes::Find(track.component);
  Component* component = info != nullptr ? object->GetComponent(*info) : nullptr;
  if (component == nullptr) return;
  std::span<const Field> fields = classes::FieldsOf(component->classInfo());
  void* place = component;
  // Each name moves `place` into the field just found, and a record supplies the fields for the
  // next name. Anything else supplies none, so a path that goes on past a plain value ends in the
  // return below.
  for (const std::string_view name : Split(track.field, ".")) {
    const auto field = std::ranges::find(fields, name, &Field::name);
    if (field == fields.end()) return;
    place = field->In(place);
    binding.kind = field->kind;
    fields = field->kind->type == FieldKind::Type::Record ? field->kind->fields() : std::span<const Field>();
  }
  // Set only once the whole path is found, so a half-resolved path never gets written.
  binding.component = component;
  binding.field = place;
}

/// Finds the component that shows a colour or an image.
void AnimationPose::FindField(SceneObject& object, std::string_view name, FieldKind::Type type, Binding& binding) {
  for (Component* component : object.components()) {
    for (const Field& field : classes::FieldsOf(component->classInfo())) {
      if (field.name != name || field.kind->type != type) continue;
      binding.component = component;
      binding.field = field.In(static_cast<void*>(component));
      binding.kind = field.kind;
      return;
    }
  }
}

void AnimationPose::FindMissing() {
  for (Binding& binding : f_bindings)
    if (binding.object == nullptr) Resolve(binding);
  // NaN differs from every time, so the next Apply samples all curves again, including those of
  // bindings found just now.
  f_time = std::numeric_limits<float>::quiet_NaN();
}

void AnimationPose::Apply(float time) {
  if (f_root == nullptr) return;
  // At an unchanged time the sampled values are reused, but they are still written, in case
  // something else has changed the target since.
  const bool moved = time != f_time;
  f_time = time;
  for (Binding& binding : f_bindings) {
    if (binding.object == nullptr) continue;
    if (moved) {
      for (uint32_t i = 0, left = binding.written; left != 0; ++i, left >>= 1)
        if (left & 1) binding.values[i] = binding.track->curves[i].Evaluate(time);
    }
    Write(binding, time);
  }
}

void AnimationPose::Write(Binding& binding, float time) {
  SceneObject& object = *binding.object;
  const auto mix = [&](const auto& present) { return Mix(present, binding.values, binding.written); };
  // Calls the setter only for a value that differs, so a pose at rest doesn't keep setting the
  // same transform.
  const auto move = [&](const auto& present, auto set) {
    const auto value = mix(present);
    if (!(value == present)) set(value);
  };
  switch (binding.track->target) {
    case Target::Position:
      return move(object.localPosition(), [&](const Vector3& v) { object.SetLocalPosition(v); });
    case Target::EulerAngles:
      return move(object.localEulerAngles(), [&](const Vector3& v) { object.SetLocalEulerAngles(v); });
    case Target::Scale:
      return move(object.localScale(), [&](const Vector3& v) { object.SetLocalScale(v); });
    case Target::Active:
      if (binding.written != 0) object.SetActive(binding.values[0] >= 0.5f);
      return;
    case Target::AnchoredPosition:
      if (RectTransform* rect = object.rectTransform())
        move(rect->anchoredPosition(), [&](Vector2 v) { rect->SetAnchoredPosition(v); });
      return;
    case Target::Size:
      if (RectTransform* rect = object.rectTransform()) move(rect->sizeDelta(), [&](Vector2 v) { rect->SetSizeDelta(v); });
      return;
    case Target::Color:
    case Target::Alpha:
    case Target::Image:
    case Target::Field:
      // WriteField changes memory behind the component's back, so the component is told, but only
      // when something really changed.
      if (binding.component != nullptr && WriteField(binding, time)) binding.component->HandleFieldsChanged();
      return;
  }
}

bool AnimationPose::WriteField(Binding& binding, float time) {
  using Type = FieldKind::Type;
  const auto vector = [&](auto present) {
    const auto value = Mix(present, binding.values, binding.written);
    return Replace(binding.field, value);
  };
  if (binding.kind->type == Type::Asset) {
    const auto& assets = binding.track->assets;
    // Finds the first entry later than `time`; the one before it is in force. With entries at 0
    // and 0.5, time 0.2 takes the first and 0.5 the second. Before the first entry, or with no
    // entries, the field keeps its asset.
    const auto next = std::ranges::find_if(assets, [&](const auto& entry) { return entry.first > time; });
    if (next == assets.begin() || binding.kind->asset(binding.field) == std::prev(next)->second) return false;
    binding.kind->setAsset(binding.field, std::prev(next)->second);
    return true;
  }
  if (binding.written == 0) return false;
  const float value = binding.values[0];
  // Writes only the alpha, so red, green and blue stay as they are.
  if (binding.track->target == Target::Alpha) return Replace(&static_cast<Color*>(binding.field)->a, value);
  switch (binding.kind->type) {
    case Type::Bool: return Replace(binding.field, value >= 0.5f);
    case Type::Int32:
    // Rounds to the nearest whole number, halves away from zero: 1.5 becomes 2.
    case Type::Enum: return Replace(binding.field, static_cast<int32_t>(std::lround(value)));
    case Type::Float: return Replace(binding.field, value);
    case Type::Vector2: return vector(*static_cast<Vector2*>(binding.field));
    case Type::Vector3: return vector(*static_cast<Vector3*>(binding.field));
    case Type::Vector4: return vector(*static_cast<Vector4*>(binding.field));
    case Type::Color: return vector(*static_cast<Color*>(binding.field));
    case Type::Rect: return vector(*static_cast<Rect*>(binding.field));
    default: return false;
  }
}

}  // namespace engine
