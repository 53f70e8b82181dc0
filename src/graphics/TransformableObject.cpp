/*
 * Holds the base values for position, rotation and scale and writes the scene object's local
 * transform from them, combined with their offsets and, for position, the screen anchor. Setters
 * store a value and call the matching update method. Moves run on one tween per slot: StartMove
 * starts them, and OnLateUpdate passes their progress to virtual hooks, which for these three lead
 * back to the setters. Code that places the scene object directly has to take the offsets out
 * again before it stores a base value, or they would count twice.
 */
#include "graphics/TransformableObject.h"

#include "graphics/Display.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

DEFINE_CLASS(TransformableObject, Object, "TransformableObject")

Vector3 Unscale(const Vector3& value, const Vector3& offset) {
  // A scale of 6 under an offset of 2 gives 3. By 0 nothing can be recovered, so the value stays
  // as it is.
  const auto divide = [](float v, float by) { return by == 0 ? v : v / by; };
  return {divide(value.x, offset.x), divide(value.y, offset.y), divide(value.z, offset.z)};
}

void TransformableObject::OnAwake() {
  Object::OnAwake();
  SetName("TransformableObject");
}

void TransformableObject::Exit() { scene().Destroy(sceneObject()); }

void TransformableObject::OnLateUpdate() {
  if (!f_paused) UpdateMove();
}

void TransformableObject::UpdateMove() {
  if (!f_moving) return;
  using Hook = void (TransformableObject::*)(const Vector3&);
  // The order must match the TWEEN_ constants, since a tween's slot is the index into this table.
  // The calls are virtual, so overrides in derived classes are reached.
  static constexpr Hook HOOKS[TWEEN_MAX] = {
      &TransformableObject::OnUpdateOfMovePosition, &TransformableObject::OnUpdateOfMoveRotation,
      &TransformableObject::OnUpdateOfMoveScale, &TransformableObject::OnUpdateOfMoveColor,
      &TransformableObject::OnUpdateOfMoveAlpha};
  for (size_t i = 0; i < f_tweens.size(); i++)
    if (f_tweens[i].Update()) (this->*HOOKS[i])(f_tweens[i].GetProgress());
  // Worked out after the hooks have run, so that a move started by a hook still counts. Once it is
  // false, UpdateMove returns early until StartMove sets it again.
  f_moving = std::ranges::any_of(f_tweens, [](const Tween& t) { return t.IsRunning(); });
}

bool TransformableObject::StartMove(int32_t slot, const Vector3& start, const Vector3& end, const MoveTiming& timing) {
  const bool started = f_tweens[static_cast<size_t>(slot)].Move(start, end, timing);
  // Or-ed in, because a move that does not start must not stop the update of other slots.
  f_moving |= started;
  return started;
}

// Position

void TransformableObject::SetPosition(const Vector3& position) {
  // A running move is not cancelled here, as its own progress arrives through this setter; the
  // next progress writes over a value set from outside.
  f_position = position;
  UpdatePosition();
}

void TransformableObject::SetPositionOffset(const Vector3& offset) {
  f_positionOffset = offset;
  UpdatePosition();
}

void TransformableObject::SetPositionByAbsolute(const Vector3& position) {
  sceneObject()->SetPosition(position);
  // The given place becomes the base, and the offset and anchor come on top. Under an unscaled,
  // unturned parent at the origin, 100 with an offset of 10 puts the object at 110, and
  // GetPositionByAbsolute answers 100 again.
  f_position = sceneObject()->localPosition();
  UpdatePosition();
}

Vector3 TransformableObject::GetPositionByAbsolute() const {
  return sceneObject()->position() - (f_positionOffset + f_positionAttachment);
}

void TransformableObject::UpdatePosition() {
  sceneObject()->SetLocalPosition(f_position + f_positionOffset + f_positionAttachment);
}

void TransformableObject::MovePosition(const Vector3& position, const MoveTiming& timing) {
  // The tween runs over the base value alone; SetPosition adds offset and anchor at each progress,
  // so both may change during a move.
  if (!StartMove(TWEEN_POSITION, f_position, position, timing)) SetPosition(position);
}

std::optional<Vector3> TransformableObject::AnchorOf(AttachMode attachMode, AttachScreenSize attachScreenSize) {
  // The display is read even for AttachMode::None, so it must exist before any call.
  const Display& display = *Display::GetInstance();
  engine::Vector2 half;
  switch (attachScreenSize) {
    case AttachScreenSize::Full: half = {display.GetScreenRight(), display.GetScreenTop()}; break;
    case AttachScreenSize::Adjust: half = {display.GetRangeRight(), display.GetRangeTop()}; break;
    case AttachScreenSize::Fixed: half = {display.GetFixedRight(), display.GetFixedTop()}; break;
    default: return std::nullopt;
  }
  const int32_t mode = static_cast<int32_t>(attachMode);
  if (mode < 1 || mode > 9) return Vector3();
  // The modes go row by row from the top left.
  const int32_t column = (mode - 1) % 3 - 1, row = 1 - (mode - 1) / 3;
  return Vector3{half.x * static_cast<float>(column), half.y * static_cast<float>(row), 0};
}

void TransformableObject::SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize, Switch force) {
  // The anchor is stored as a result, not followed. After the display's measures change, the same
  // mode has to be set with `force` to compute it again.
  if (attachMode == f_attachMode && attachScreenSize == f_attachScreenSize && !force) return;
  f_attachMode = attachMode;
  f_attachScreenSize = attachScreenSize;
  // An unknown area leaves the former anchor in place.
  if (const auto anchor = AnchorOf(attachMode, attachScreenSize)) f_positionAttachment = *anchor;
  UpdatePosition();
}

// Rotation

void TransformableObject::SetRotation(const Vector3& rotation) {
  f_rotation = rotation;
  UpdateRotation();
}

void TransformableObject::SetRotationOffset(const Vector3& offset) {
  f_rotationOffset = offset;
  UpdateRotation();
}

void TransformableObject::SetRotationByAbsolute(const Vector3& rotation) {
  // As with position, the given angles become the base and the offset is added to them.
  sceneObject()->SetEulerAngles(rotation);
  f_rotation = sceneObject()->localEulerAngles();
  UpdateRotation();
}

Vector3 TransformableObject::GetRotationByAbsolute() const { return sceneObject()->eulerAngles() - f_rotationOffset; }

void TransformableObject::UpdateRotation() { sceneObject()->SetLocalEulerAngles(f_rotation + f_rotationOffset); }

void TransformableObject::LookAtGraphicObject(TransformableObject* targetObject, const Vector3& worldUp) {
  if (targetObject != nullptr) LookAtPosition(targetObject->sceneObject()->position(), worldUp);
}

void TransformableObject::LookAtPosition(const Vector3& target, const Vector3& worldUp) {
  sceneObject()->LookAt(target, worldUp);
  // LookAt has already turned the object fully to the target. Taking the offset out of the base
  // lets UpdateRotation add it back, so the object still faces the target.
  SetRotation(sceneObject()->localEulerAngles() - f_rotationOffset);
}

void TransformableObject::MoveRotation(const Vector3& rotation, const MoveTiming& timing) {
  if (!StartMove(TWEEN_ROTATION, f_rotation, rotation, timing)) SetRotation(rotation);
}

// Scale

void TransformableObject::SetScale(const Vector3& scale) {
  f_scale = scale;
  UpdateScale();
}

void TransformableObject::SetScaleOffset(const Vector3& offset) {
  f_scaleOffset = offset;
  UpdateScale();
}

// The scale offset is a factor, not a summand, so its neutral value is 1.
void TransformableObject::UpdateScale() { sceneObject()->SetLocalScale(Vector3::Scale(f_scale, f_scaleOffset)); }

void TransformableObject::MoveScale(const Vector3& scale, const MoveTiming& timing) {
  if (!StartMove(TWEEN_SCALE, f_scale, scale, timing)) SetScale(scale);
}

// Hooks

void TransformableObject::Hook(SceneObject* targetGameObject, Switch changedScale) {
  SceneObject* object = sceneObject();
  if (targetGameObject == nullptr) {
    // Without a remembered parent null changes nothing.
    if (!f_firstParentGameObject) return;
    object->SetParent(f_firstParentGameObject, true);
    // The base values are taken from the local transform under the old parent, less what the
    // update methods put on top, so the setters leave the object where it is.
    SetPosition(object->localPosition() - (f_positionOffset + f_positionAttachment));
    SetRotation(object->localEulerAngles() - f_rotationOffset);
    SetScale(Unscale(object->localScale(), f_scaleOffset));
    return;
  }
  // Kept from the first hook on, so a chain of hooks still leads back to the first parent.
  if (!f_firstParentGameObject) f_firstParentGameObject = object->parent();
  // Has to be read before the parent changes, as it is the size to be kept.
  const Vector3 worldScale = object->lossyScale();
  object->SetParent(targetGameObject, true);
  SetPosition({});
  SetRotation({});
  if (changedScale) return SetScale({1, 1, 1});
  const Vector3 local = object->localScale(), world = object->lossyScale();
  // Local by world scale is what the new parents contribute. To keep 2 where local 1 shows as 4,
  // the result is 2 * (1 / 4) = 0.5. A world scale of 0 has no ratio, so the local value stays.
  const auto keep = [](float wanted, float now, float all) { return all == 0 ? now : wanted * (now / all); };
  SetScale({keep(worldScale.x, local.x, world.x), keep(worldScale.y, local.y, world.y), keep(worldScale.z, local.z, world.z)});
}

}  // namespace Orvane
