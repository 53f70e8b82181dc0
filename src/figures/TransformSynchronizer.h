#pragma once

#include "engine/Scene.h"

#include <vector>

namespace Orvane {

/// Lets the bones of a thing that is worn, a cape or a scarf, stand as the bones of the same names in the body do.
/// Each is placed within its own parent, so both skeletons have to branch alike.
class TransformSynchronizer final : public engine::Component {
 public:
  DECLARE_CLASS()

  struct SynchroInfo {
    engine::Ref<engine::SceneObject> sourceObject, synchroObject;
    bool synchronizedPosition = true, synchronizedRotation = true, synchronizedScale = true;
  };
  std::vector<SynchroInfo> synchroInfos;

  /// Its own object and all below it, still without sources.
  void AddSynchroObjectInChildren();
  int32_t GetNumOfSynchroObjects() const { return static_cast<int32_t>(synchroInfos.size()); }
  const std::string& GetSynchroObjectName(int32_t index) const;
  void SetSynchroObject(int32_t index, engine::SceneObject* synchroObject) { synchroInfos[index].synchroObject = synchroObject; }
  const std::string& GetSourceObjectName(int32_t index) const;
  void SetSourceObject(int32_t index, engine::SceneObject* sourceObject) { synchroInfos[index].sourceObject = sourceObject; }
  /// Drops what lacks one of the two.
  void RemoveEmpty();

  void HandleLate() override;
};

}  // namespace Orvane
