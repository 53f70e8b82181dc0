/*
 * Places the parts of a graphic object. A part holds base values for position, rotation and scale
 * beside separate offsets, and the Update functions combine them and write the result to its scene
 * object as local values. Setters store a value and then call the matching Update; the variants
 * with an address do so for the parts it finds, while getters read the first part found. Absolute
 * setters, looking at a target and unhooking go the other way: they change the scene object first
 * and then take its local values back into the base values.
 */
#include "graphics/Graphic.h"
#include "graphics/GraphicObject.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

namespace {

/// `otherwise` where the address has found no part.
template <class Part, class Member>
Vector3 ValueOf(const Part* part, Member member, const Vector3& otherwise = {}) {
  return part != nullptr ? part->*member : otherwise;
}

}  // namespace

// Position

void GraphicObject::UpdatePosition(Part& part) {
  // Base (1, 0, 0), offset (2, 0, 0) and attachment (0, 5, 0) give the local position (3, 5, 0).
  // The three terms stay stored apart, so calling this again does not add the offsets twice.
  if (part.gameObject)
    part.gameObject->SetLocalPosition(part.position + part.positionOffset + part.positionAttachment);
}

void GraphicObject::SetPosition(const Vector3& position, Part& part) {
  part.position = position;
  UpdatePosition(part);
}
void GraphicObject::SetPosition(const Vector3& position, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetPosition(position, part); });
}
Vector3 GraphicObject::GetPosition(const PartAddress& address) const { return ValueOf(FirstPart(address), &Part::position); }

// The scene object turns the world position into a local one, which becomes the base; the offsets
// then come on top. Under an unturned, unscaled parent at x = 10, a position of x = 12 with an
// offset of 1 stores base 2 and local 3, so the object stands at 13 and GetPositionByAbsolute
// gives 12 again.
void GraphicObject::SetPositionByAbsolute(const Vector3& position, Part& part) {
  if (!part.gameObject) return;
  part.gameObject->SetPosition(position);
  part.position = part.gameObject->localPosition();
  UpdatePosition(part);
}
void GraphicObject::SetPositionByAbsolute(const Vector3& position, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetPositionByAbsolute(position, part); });
}
Vector3 GraphicObject::GetPositionByAbsolute(Part& part) const {
  if (!part.gameObject) return {};
  return part.gameObject->position() - (part.positionOffset + part.positionAttachment);
}
Vector3 GraphicObject::GetPositionByAbsolute(const PartAddress& address) const {
  Part* part = FirstPart(address);
  return part != nullptr ? GetPositionByAbsolute(*part) : Vector3();
}

void GraphicObject::SetPositionOffset(const Vector3& offset, Part& part) {
  part.positionOffset = offset;
  UpdatePosition(part);
}
void GraphicObject::SetPositionOffset(const Vector3& offset, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetPositionOffset(offset, part); });
}
Vector3 GraphicObject::GetPositionOffset(const PartAddress& address) const {
  return ValueOf(FirstPart(address), &Part::positionOffset);
}

// An address for all moves only the first part, and the object then remembers that attachment in
// f_positionAttachment as well. A narrower address leaves this field alone.
void GraphicObject::SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize, Switch, const PartAddress& address) {
  const Part* root = address.all() ? FirstPart({}) : nullptr;
  const auto anchor = AnchorOf(attachMode, attachScreenSize);
  ForParts(root != nullptr ? PartAddress(root->name()) : address, [&](Part& part) {
    // Where the mode yields no anchor, the part keeps the attachment it had.
    if (anchor) part.positionAttachment = *anchor;
    UpdatePosition(part);
    if (root != nullptr) f_positionAttachment = part.positionAttachment;
  });
}
Vector3 GraphicObject::GetPositionAttachment(const PartAddress& address) const {
  return ValueOf(FirstPart(address), &Part::positionAttachment);
}

void GraphicObject::MovePosition(const Vector3& position, const MoveTiming& timing, const PartAddress& address) {
  // A time below 1 starts no tween and sets the value at once. Both ways work on base values, so
  // the offsets stay in force during a move.
  if (timing.time < 1) return SetPosition(position, MovedParts(address));
  MoveParts(TWEEN_POSITION, position, timing, address, [](const Part& part) { return part.position; });
}

// Rotation

void GraphicObject::UpdateRotation(Part& part) {
  if (part.gameObject) part.gameObject->SetLocalEulerAngles(part.rotation + part.rotationOffset);
}

void GraphicObject::SetRotation(const Vector3& rotation, Part& part) {
  part.rotation = rotation;
  UpdateRotation(part);
}
void GraphicObject::SetRotation(const Vector3& rotation, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetRotation(rotation, part); });
}
Vector3 GraphicObject::GetRotation(const PartAddress& address) const { return ValueOf(FirstPart(address), &Part::rotation); }

// The world angles come back as local ones and become the base, and SetRotation then adds the
// rotation offset. LookAtPosition takes the offset out first, so the two leave the object turned
// differently when there is an offset.
void GraphicObject::SetRotationByAbsolute(const Vector3& rotation, const PartAddress& address) {
  ForParts(address, [&](Part& part) {
    if (!part.gameObject) return;
    part.gameObject->SetEulerAngles(rotation);
    SetRotation(part.gameObject->localEulerAngles(), part);
  });
}
Vector3 GraphicObject::GetRotationByAbsolute(const PartAddress& address) const {
  const Part* part = FirstPart(address);
  return part != nullptr && part->gameObject ? part->gameObject->eulerAngles() - part->rotationOffset : Vector3();
}

void GraphicObject::SetRotationOffset(const Vector3& offset, const PartAddress& address) {
  ForParts(address, [&](Part& part) {
    part.rotationOffset = offset;
    UpdateRotation(part);
  });
}
Vector3 GraphicObject::GetRotationOffset(const PartAddress& address) const {
  return ValueOf(FirstPart(address), &Part::rotationOffset);
}

void GraphicObject::LookAtPosition(const Vector3& target, const Vector3& worldUp, const PartAddress& address) {
  const Part* root = FirstPart({});
  if (root == nullptr) return;
  // For all, only the first part is turned. Without a first part nothing happens, even for a
  // narrower address.
  ForParts(address.all() ? PartAddress(root->name()) : address, [&](Part& part) {
    if (!part.gameObject) return;
    part.gameObject->LookAt(target, worldUp);
    // UpdateRotation adds the offset again, so it is taken out here. With a local angle of 90 and
    // an offset of 30 the base becomes 60, and the object still faces the target at 90.
    SetRotation(part.gameObject->localEulerAngles() - part.rotationOffset, part);
  });
}
void GraphicObject::LookAtGraphicObject(TransformableObject* targetObject, const Vector3& worldUp, const PartAddress& address) {
  if (targetObject != nullptr) LookAtPosition(targetObject->sceneObject()->position(), worldUp, address);
}

void GraphicObject::MoveRotation(const Vector3& rotation, const MoveTiming& timing, const PartAddress& address) {
  if (timing.time < 1) return SetRotation(rotation, MovedParts(address));
  MoveParts(TWEEN_ROTATION, rotation, timing, address, [](const Part& part) { return part.rotation; });
}

// Scale

void GraphicObject::UpdateScale(Part& part) {
  // The scale offset is a factor for each axis, not a term: scale (2, 2, 2) with offset (0.5, 1,
  // 1) gives (1, 2, 2). One is therefore the value that changes nothing.
  if (part.gameObject) part.gameObject->SetLocalScale(Vector3::Scale(part.scale, part.scaleOffset));
}

void GraphicObject::SetScale(const Vector3& scale, Part& part) {
  part.scale = scale;
  UpdateScale(part);
}
void GraphicObject::SetScale(const Vector3& scale, const PartAddress& address) {
  ForParts(address, [&](Part& part) { SetScale(scale, part); });
}
Vector3 GraphicObject::GetScale(const PartAddress& address) const {
  // Without a part the answer is one and not zero, as one is the scale that leaves a size alone.
  return ValueOf(FirstPart(address), &Part::scale, Vector3::One());
}

void GraphicObject::SetScaleOffset(const Vector3& offset, const PartAddress& address) {
  ForParts(address, [&](Part& part) {
    part.scaleOffset = offset;
    UpdateScale(part);
  });
}
Vector3 GraphicObject::GetScaleOffset(const PartAddress& address) const {
  return ValueOf(FirstPart(address), &Part::scaleOffset, Vector3::One());
}

void GraphicObject::MoveScale(const Vector3& scale, const MoveTiming& timing, const PartAddress& address) {
  if (timing.time < 1) return SetScale(scale, MovedParts(address));
  MoveParts(TWEEN_SCALE, scale, timing, address, [](const Part& part) { return part.scale; });
}

// Billboards

Vector3 ConvertBillBoardPosition(const TransformableObject* target, const Vector3& currentPosition, BillBoardType type) {
  // Without a target the answer is the zero vector, not `currentPosition`.
  if (target == nullptr) return {};
  constexpr uint8_t X = 1, Y = 2, Z = 4;
  static constexpr uint8_t AXES[]{X | Y | Z, X, Y, Z, X | Y, X | Z, Y | Z};
  const auto number = static_cast<size_t>(type);
  // A type outside the table falls back to entry 0, which takes all three axes from the target.
  // Number 5 takes x and z from the target and keeps the current y.
  const uint8_t axes = AXES[number < std::size(AXES) ? number : 0];
  const Vector3 place = target->sceneObject()->position();
  return {axes & X ? place.x : currentPosition.x, axes & Y ? place.y : currentPosition.y, axes & Z ? place.z : currentPosition.z};
}

void GraphicObject::EnableBillBoard(const PartAddress& address) {
  const Graphic* graphic = Graphic::GetInstance();
  if (address.all()) {
    // For all, the switch lies on the object itself and the parts are not touched. A target that
    // was set before is kept; the camera of the render layer only fills a gap.
    if (!f_billBoardTarget) f_billBoardTarget = graphic->GetCamera(f_renderLayer);
    f_billBoardEnabled = true;
    return;
  }
  ForParts(address, [&](Part& part) {
    // The count must be raised before the flag is set and only for a part that was off, so that
    // enabling a part twice counts it once.
    if (!part.billBoardEnabled) ++f_numOfBillBoardObjects;
    if (!part.billBoardTarget) part.billBoardTarget = graphic->GetCamera(part.gameObject ? part.gameObject->layer : 0);
    part.billBoardEnabled = true;
  });
}

void GraphicObject::DisableBillBoard(const PartAddress& address) {
  if (address.all()) {
    f_billBoardEnabled = false;
    return;
  }
  // Only a part that was on lowers the count, so disabling twice does not take it too low. The
  // target stays for the next time.
  ForParts(address, [&](Part& part) { if (std::exchange(part.billBoardEnabled, false)) --f_numOfBillBoardObjects; });
}

void GraphicObject::SetBillBoardType(BillBoardType type, const PartAddress& address) {
  if (address.all()) f_billBoardType = type;
  else ForParts(address, [&](Part& part) { part.billBoardType = type; });
}
void GraphicObject::SetBillBoardTarget(TransformableObject* target, const PartAddress& address) {
  if (address.all()) f_billBoardTarget = target;
  else ForParts(address, [&](Part& part) { part.billBoardTarget = target; });
}

// Hooks

void GraphicObject::SetParentGameObject(SceneObject* parent, Part& part) {
  if (parent != nullptr && part.gameObject) part.gameObject->SetParent(parent, true);
}
SceneObject* GraphicObject::GetParentGameObject(Part& part) const {
  return part.gameObject ? part.gameObject->parent() : nullptr;
}

void GraphicObject::Hook(SceneObject* targetGameObject, const PartAddress& address) {
  ForParts(address, [&](Part& part) { Hook(targetGameObject, part); });
}

void GraphicObject::Hook(SceneObject* targetGameObject, Part& part) {
  if (!part.gameObject) return;
  if (targetGameObject != nullptr) {
    // Only the first hook stores the parent. Going from one hook to another keeps it, so that a
    // null target leads back to where the part began.
    if (!part.firstParentGameObject) part.firstParentGameObject = GetParentGameObject(part);
    SetParentGameObject(targetGameObject, part);
    // The base values are reset, so under the new parent only the offsets and the attachment still
    // shift the part.
    SetPosition({}, part);
    SetRotation({}, part);
    SetScale({1, 1, 1}, part);
  } else if (part.firstParentGameObject) {
    // The parent must change before the local values are read, as they are relative to it. The
    // offsets are then taken out because the setters put them in again: local x = 5 with an offset
    // of 1 and an attachment of 1 stores 3 and writes 5.
    SetParentGameObject(part.firstParentGameObject, part);
    SetPosition(part.gameObject->localPosition() - (part.positionOffset + part.positionAttachment), part);
    SetRotation(part.gameObject->localEulerAngles() - part.rotationOffset, part);
    SetScale(Unscale(part.gameObject->localScale(), part.scaleOffset), part);
  }
}

}  // namespace Orvane
