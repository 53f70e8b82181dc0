#pragma once

#include "engine/Scene.h"

#include <optional>

namespace engine {

class Collider : public Component {
 public:
  DECLARE_CLASS()

  bool isTrigger = false;
  Vector3 center;

  /// Distance along a ray in the object's own space, its direction as long as a unit of the world; null for a miss.
  virtual std::optional<float> Hit(const Ray& local) const { return std::nullopt; }
};

class BoxCollider final : public Collider {
 public:
  DECLARE_CLASS()

  Vector3 size{1, 1, 1};
  std::optional<float> Hit(const Ray& local) const override;
};

class SphereCollider final : public Collider {
 public:
  DECLARE_CLASS()

  float radius = 0.5f;
  std::optional<float> Hit(const Ray& local) const override;
};

class CapsuleCollider final : public Collider {
 public:
  DECLARE_CLASS()

  float radius = 0.5f, height = 2;
  /// 0 x, 1 y, 2 z.
  int32_t direction = 1;
  std::optional<float> Hit(const Ray& local) const override;
};

/// In the plane of x and y.
class Collider2D : public Component {
 public:
  DECLARE_CLASS()

  Vector2 offset;
  bool isTrigger = false;
  virtual bool Contains(Vector2 local) const { return false; }
};

class PolygonCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  std::vector<Vector2> points;
  bool Contains(Vector2 local) const override;
};

class CircleCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  float radius = 0.5f;
  bool Contains(Vector2 local) const override;
};

class BoxCollider2D final : public Collider2D {
 public:
  DECLARE_CLASS()

  Vector2 size{1, 1};
  bool Contains(Vector2 local) const override;
};

/// Only switches: the game moves its bodies itself.
class Rigidbody final : public Component {
 public:
  DECLARE_CLASS()

  bool freezeAll = false, useGravity = true, isKinematic = false, detectCollisions = true;
};

class Rigidbody2D final : public Component {
 public:
  DECLARE_CLASS()

  bool freezeAll = false, isKinematic = false, simulated = true;
  float gravityScale = 1;
  Vector2 velocity;
  void Sleep() { f_asleep = true; }
  void WakeUp() { f_asleep = false; }
  bool IsSleeping() const { return f_asleep; }

 private:
  bool f_asleep = false;
};

struct RaycastHit {
  Ref<Object> collider;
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
/// The first 2D collider under a point, seen along z.
RaycastHit Raycast2D(const Ray& ray, uint32_t layers = ALL_LAYERS);
}  // namespace physics

/// Told of contacts once for each pair: when they begin, and when they end or one of them is switched off.
class ContactListener : public Component {
 public:
  DECLARE_CLASS()

  virtual void OnContact(Object* own, SceneObject* other, bool trigger, bool entered) {}
};

}  // namespace engine
