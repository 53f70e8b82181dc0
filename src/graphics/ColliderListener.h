#pragma once

#include "engine/Colliders.h"
#include "framework/Object.h"

#include <vector>

namespace Orvane {

/// Keeps the objects that touch a part at present.
class ColliderListener final : public Object, public engine::ContactListener {
 public:
  DECLARE_CLASS()

  void AddHitObject(int32_t instanceID);
  void RemoveHitObject(int32_t instanceID) { std::erase(f_hitObjectList, instanceID); }
  /// -1 asks whether anything touches it.
  bool HitTest(int32_t instanceID) const;

  void OnContact(int32_t otherObject, bool entered) override {
    entered ? AddHitObject(otherObject) : RemoveHitObject(otherObject);
  }

 private:
  std::vector<int32_t> f_hitObjectList;
};

}  // namespace Orvane
