/*
 * Switches the colliders of parts on and off and answers whether a part is hit. A part answers
 * only while its hitTestEnabled flag is set and it has a colliderListener, and a collider that is
 * switched off silences it as well. Touches between objects are looked up in the listener by
 * instance ID, while a screen position becomes a ray from the camera that is cast into the scene.
 */
#include "engine/Colliders.h"
#include "graphics/Camera.h"
#include "graphics/ColliderListener.h"
#include "graphics/GraphicObject.h"

namespace Orvane {

// The bodies of parts never move by themselves: they are frozen while they collide, and led by hand while they do not.

void GraphicObject::EnableCollider(Part& part) {
  if (part.collider) {
    part.collider->SetEnabled(true);
    if (engine::Rigidbody* body = part.rigidbody) {
      // With isKinematic off, physics would be free to push the body, so freezeAll has to hold it
      // in place. A part that has both kinds of collider gets only this one switched.
      body->freezeAll = body->detectCollisions = true;
      body->useGravity = body->isKinematic = false;
    }
  } else if (part.collider2D) {
    part.collider2D->SetEnabled(true);
    if (engine::Rigidbody2D* body = part.rigidbody2D) {
      body->freezeAll = true;
      body->gravityScale = 0;
      body->isKinematic = false;
    }
  }
}

void GraphicObject::DisableCollider(Part& part) {
  if (part.collider) {
    part.collider->SetEnabled(false);
    if (engine::Rigidbody* body = part.rigidbody) {
      body->isKinematic = true;
      body->detectCollisions = false;
    }
  } else if (part.collider2D) {
    part.collider2D->SetEnabled(false);
    if (part.rigidbody2D) part.rigidbody2D->isKinematic = true;
  }
}

void GraphicObject::EnableHitTest(Part& part) {
  // The flag and the collider are separate: EnableCollider alone does not make a part answer.
  part.hitTestEnabled = true;
  EnableCollider(part);
}

void GraphicObject::DisableHitTest(Part& part) {
  part.hitTestEnabled = false;
  // The collider goes off even if EnableCollider had switched it on separately.
  DisableCollider(part);
}

void GraphicObject::EnableCollider(const PartAddress& address) {
  ForParts(address, [this](Part& part) { EnableCollider(part); });
}
void GraphicObject::DisableCollider(const PartAddress& address) {
  ForParts(address, [this](Part& part) { DisableCollider(part); });
}
void GraphicObject::EnableHitTest(const PartAddress& address) {
  ForParts(address, [this](Part& part) { EnableHitTest(part); });
}
void GraphicObject::DisableHitTest(const PartAddress& address) {
  ForParts(address, [this](Part& part) { DisableHitTest(part); });
}

bool GraphicObject::HitTest(const GraphicObject* targetObject, const PartAddress& address) const {
  if (targetObject == nullptr) return false;
  const auto touches = [&](const std::shared_ptr<Part>& part) {
    if (!part->hitTestEnabled || !part->colliderListener) return false;
    // A part with neither kind of collider passes this check and leaves the answer to its
    // listener.
    if ((part->collider && !part->collider->enabled()) || (part->collider2D && !part->collider2D->enabled())) return false;
    // All parts of the target count, whatever the address says, and their own hitTestEnabled is
    // not asked.
    const auto& others = *targetObject->f_partsList.all();
    return std::ranges::any_of(others,
                       [&](const auto& other) { return part->colliderListener->HitTest(other->instanceID); });
  };
  const PartsList& list = GetPartsList(address);
  // An empty selection gives false.
  return std::any_of(list->begin(), list->end(), touches);
}

bool GraphicObject::HitTest(const Vector3& screenPosition, const Camera* camera, const PartAddress& address) const {
  if (camera == nullptr) return false;
  const engine::Ray ray = camera->ScreenPositionToRay({screenPosition.x, screenPosition.y, 0});
  const PartsList& list = GetPartsList(address);
  return std::any_of(list->begin(), list->end(), [&](const auto& part) { return HitTest(ray, *part); });
}

bool GraphicObject::HitTest(const engine::Ray& ray, Part& part) const {
  if (!part.gameObject || !part.hitTestEnabled || !part.colliderListener) return false;
  engine::RaycastHit hit;
  // The ray is limited to the part's own layer: layer 5 gives the mask 32. The remainder keeps the
  // shift below the 32 bits of the mask. The 2D cast takes no mask.
  if (part.collider && part.collider->enabled())
    hit = engine::physics::Raycast(ray, 1u << (static_cast<uint32_t>(part.gameObject->layer) % 32));
  else if (part.collider2D && part.collider2D->enabled())
    hit = engine::physics::Raycast2D(ray);
  // The object hit must be the part itself; hitting another one counts as a miss. Without an
  // enabled collider no ray is cast and `hit` stays empty.
  return hit && hit.object->instanceID() == part.instanceID;
}

}  // namespace Orvane
