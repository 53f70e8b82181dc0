#pragma once

#include "engine/Scene.h"

#include <optional>

namespace engine {

struct WorldBox {
  Vector3 min, max;

  bool Meets(const WorldBox& other) const {
    return min.x <= other.max.x && other.min.x <= max.x && min.y <= other.max.y && other.min.y <= max.y &&
           min.z <= other.max.z && other.min.z <= max.z;
  }
};

class Collider : public Component {
 public:
  DECLARE_CLASS()

  bool isTrigger = false;
  Vector3 center;

  /// Distance along a ray in the object's own space, its direction as long as a unit of the world; null for a miss. A ray
  /// that starts inside does not meet the collider.
  virtual std::optional<float> Hit(const Ray& local) const = 0;
  /// From the centre to its sides, in the object's own space.
  virtual Vector3 HalfSize() const = 0;
  /// The box along the world's axes that holds it.
  WorldBox bounds() const;

  void HandleEnable() override;
  void HandleDisable() override;
};

class BoxCollider final : public Collider {
 public:
  DECLARE_CLASS()

  Vector3 size{1, 1, 1};
  std::optional<float> Hit(const Ray& local) const override;
  Vector3 HalfSize() const override { return size * 0.5f; }
};

class SphereCollider final : public Collider {
 public:
  DECLARE_CLASS()

  float radius = 0.5f;
  std::optional<float> Hit(const Ray& local) const override;
  Vector3 HalfSize() const override { return {radius, radius, radius}; }
};

class CapsuleCollider final : public Collider {
 public:
  DECLARE_CLASS()

  float radius = 0.5f, height = 2;
  /// 0 x, 1 y, 2 z.
  int32_t direction = 1;
  std::optional<float> Hit(const Ray& local) const override;
  Vector3 HalfSize() const override;
};

/// In the plane of x and y.
class Collider2D : public Component {
 public:
  DECLARE_CLASS()

  Vector2 offset;
  bool isTrigger = false;
  /// As in three dimensions, but a ray that starts inside meets it at once.
  virtual std::optional<float> Hit(Vector2 origin, Vector2 direction) const = 0;
  /// Around the offset, in the object's own space.
  virtual Rect LocalBounds() const = 0;
  WorldBox bounds() const;

  void HandleEnable() override;
  void HandleDisable() override;
};

class PolygonCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  std::vector<Vector2> points;
  std::optional<float> Hit(Vector2 origin, Vector2 direction) const override;
  Rect LocalBounds() const override;
};

class CircleCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  float radius = 0.5f;
  std::optional<float> Hit(Vector2 origin, Vector2 direction) const override;
  Rect LocalBounds() const override { return {-radius, -radius, 2 * radius, 2 * radius}; }
};

class BoxCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  Vector2 size{1, 1};
  std::optional<float> Hit(Vector2 origin, Vector2 direction) const override;
  Rect LocalBounds() const override { return {-size.x / 2, -size.y / 2, size.x, size.y}; }
};

/// Only switches: the game moves its bodies itself. Contacts are told where one of the two has a body.
class Rigidbody final : public Component {
 public:
  DECLARE_CLASS()

  bool freezeAll = false, useGravity = true, isKinematic = false, detectCollisions = true;
};

/// In the plane of x and y bodies fall: a simulated one that is awake, and neither frozen nor kinematic, drops onto the
/// colliders below it and comes to rest there. Whoever is told to sleep stays until it is woken.
class Rigidbody2D final : public Component {
 public:
  DECLARE_CLASS()

  bool freezeAll = false, isKinematic = false, simulated = true;
  float gravityScale = 1;
  Vector2 velocity;
  /// Degrees a second.
  float angularVelocity = 0;
  void Sleep() { f_asleep = true; }
  void WakeUp() { f_asleep = false; }
  bool IsFalling() const { return simulated && !f_asleep && !freezeAll && !isKinematic; }

  void HandleEnable() override;
  void HandleDisable() override;

 private:
  bool f_asleep = false;
};

struct RaycastHit {
  Ref<Component> collider;
  Ref<SceneObject> object;
  Vector3 point;
  float distance = 0;

  explicit operator bool() const { return object != nullptr; }
};

/// The nearest collider on a ray, by where everything stands now. Disabled colliders and inactive objects are not hit.
namespace physics {
inline constexpr uint32_t ALL_LAYERS = 0xFFFFFFFF;
inline constexpr Vector3 GRAVITY{0, -9.81f, 0};

RaycastHit Raycast(const Ray& ray, uint32_t layers = ALL_LAYERS, float distance = 1e30f);
/// Along x and y only. A ray straight into the screen hits what lies under its origin.
RaycastHit Raycast2D(const Ray& ray, uint32_t layers = ALL_LAYERS);

/// The enabled colliders of the plane.
std::span<Collider2D* const> Colliders2D();
/// Bodies of the plane go on for so many seconds.
void MoveBodies(float seconds);

/// Tells the contacts that have begun and ended since the last call, as boxes along the axes see them.
void UpdateContacts();
}  // namespace physics

/// A component that is told of its object's contacts: once for each pair when they begin, and when they end or one of the
/// two is switched off or gone. `other` is then named by its instance id alone.
class ContactListener {
 public:
  virtual void OnContact(int32_t otherObject, bool entered) = 0;

 protected:
  ~ContactListener() = default;
};

}  // namespace engine
