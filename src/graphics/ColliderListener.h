#pragma once

#include "engine/Colliders.h"

#include <vector>

namespace Orvane {

/// Keeps the objects that touch a part at present.
class ColliderListener final : public engine::ContactListener {
 public:
  DECLARE_CLASS()

  void AddHitObject(engine::SceneObject* gameObject);
  void RemoveHitObject(engine::SceneObject* gameObject);
  /// -1 asks whether anything touches it.
  bool HitTest(int32_t instanceID) const;

  void OnContact(engine::Object* own, engine::SceneObject* other, bool trigger, bool entered) override;

 private:
  std::vector<int32_t> f_hitObjectList;
};

}  // namespace Orvane
