#pragma once

#include "assets/RsKinds.h"
#include "framework/NameList.h"
#include "framework/Object.h"

namespace Orvane {

/// The one store of loaded resources. A resource stays while a task holds it, and an exiting task lets go of all it held.
class Resource final : public Object {
 public:
  DECLARE_CLASS()
  using LoadMode = Orvane::LoadMode;
  using RsType = Orvane::RsType;
  using RsPointer = std::shared_ptr<RsObject>;

  static Resource* GetInstance() { return &Single<Resource>("Resource"); }

  /// Counts for the loads that start from now on.
  void SetLoadMode(LoadMode loadMode) { f_loadMode = loadMode; }
  LoadMode GetLoadMode() const { return f_loadMode; }
  int32_t GetNumRsObject() const { return static_cast<int32_t>(f_rsList.size()); }
  const std::vector<RsPointer>& GetRsObjectList() const { return f_rsList; }

  /// Names begin with the folder of their kind, such as "MenuPrefabs/". A record that still loads counts as absent unless
  /// it is included.
  RsPointer GetRsObject(std::string_view fileName, bool loadingIncluded = false) const;
  bool ExistsRsObject(std::string_view fileName) const { return GetRsObject(fileName) != nullptr; }
  /// At once, from what is built in. Answers what is registered under the name afterwards, loading or not.
  RsPointer LoadRsObject(RsPointer rsObject, std::string_view fileName, Task* owner);
  /// Starts the load and answers its record; null when it has failed already. The record tells how it goes on.
  RsPointer LoadRsObjectAsync(RsPointer rsObject, std::string_view fileName, const RsObject::Owners& owners);
  RsPointer LoadRsObjectAsync(RsType type, std::string_view fileName, Task* owner);
  /// Whether the last load in the background failed, and nobody has asked for the name since.
  bool HasFailed(std::string_view fileName) const;
  void ForgetFailure(std::string_view fileName);
  void UnloadRsObject(std::string_view fileName, Task* owner = nullptr);
  /// Adds the owner to a record, which then is not unloaded.
  static void Attach(RsObject& rsObject, Task* owner);
  void UnloadTaskOwned(Task* owner);
  /// For a bundle that `dependent` needs, by the kind that its name tells. Null when that bundle itself waits for
  /// `dependent`: bundles that need each other load side by side.
  RsPointer LoadDependency(const std::string& fileName, const RsObject& dependent);

  void UnloadRsObjects(const NameList& fileNames, Task* owner = nullptr);
  /// At once, and whether all are there now.
  bool LoadRsObjects(RsType type, const NameList& fileNames, Task* owner = nullptr);

  // For each kind K: LoadRsK, UnloadRsK, GetRsK, ExistsRsK, LoadRsKAsync.
#define RESOURCE_KIND(K)                                                                                              \
  bool LoadRs##K(const NameList& fileNames, Task* owner = nullptr) { return LoadRsObjects(RsType::K, fileNames, owner); } \
  RsPointer LoadRs##K##Async(std::string_view fileName, Task* owner = nullptr) {                                      \
    return LoadRsObjectAsync(RsType::K, fileName, owner);                                                             \
  }                                                                                                                   \
  void UnloadRs##K(const NameList& fileNames, Task* owner = nullptr) { UnloadRsObjects(fileNames, owner); }           \
  /* Null unless it has loaded, and is of this kind. */                                                               \
  std::shared_ptr<Rs##K> GetRs##K(std::string_view fileName) const {                                                  \
    return std::dynamic_pointer_cast<Rs##K>(GetRsObject(fileName));                                                   \
  }                                                                                                                   \
  bool ExistsRs##K(std::string_view fileName) const { return ExistsRsObject(fileName); }

  RESOURCE_KIND(Prefab)
  RESOURCE_KIND(Binary)
  RESOURCE_KIND(Sound)
  RESOURCE_KIND(Text)
  RESOURCE_KIND(Sheet)
  RESOURCE_KIND(Texture)
  RESOURCE_KIND(ExternalTexture)
  RESOURCE_KIND(Animation)
  RESOURCE_KIND(SpriteCollection)
  RESOURCE_KIND(Material)
  RESOURCE_KIND(AnimationController)
  RESOURCE_KIND(TimelineClip)
  RESOURCE_KIND(AssetList)
#undef RESOURCE_KIND

  /// The kind that the folders in a name stand for; the first of the table that occurs.
  static RsType ConvertFileNameToRsType(std::string_view fileName);
  /// Null for `None`.
  static RsPointer MakeRsObject(RsType type);
  /// Whether a name has been downloaded or shipped as a file.
  bool ExistsAssetBundleFile(std::string_view fileName) const;
  /// Frees every asset that nobody refers to.
  static void UnloadUnusedAssets();
  /// Makes the next shader ready, so that no picture has to wait for it. True once all of them are.
  static bool WarmupAllShaders();
  void ClearTimeFinishedForLoading();
  /// For developers: what is loaded, how long it took, and for whom.
  std::string DumpRsObjectList(bool shownDetail) const;

  void OnAwake() override;

 private:
  engine::Routine Load(RsPointer rsObject, std::string fileName, RsObject::Owners owners, std::shared_ptr<RsPointer> first);
  void Unload(std::string_view fileName, Task* owner, std::vector<const RsObject*>& chain);
  void Drop(const RsObject* rsObject);
  void ReportMissing(std::string_view fileName, const Task* owner) const;

  std::vector<RsPointer> f_rsList;
  /// Hashes of names.
  std::vector<uint32_t> f_failures;
  LoadMode f_loadMode = LoadMode::PrioritizeExternal;
};

}  // namespace Orvane
