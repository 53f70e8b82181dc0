#pragma once

#include "assets/RsTypes.h"
#include "engine/Asset.h"
#include "engine/Picture.h"
#include "engine/Routine.h"
#include "framework/Task.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class AssetBundle;
}

namespace Orvane {

/// One loaded resource, shared by the tasks that hold it. The store makes a new one for each load.
class RsObject : public std::enable_shared_from_this<RsObject> {
 public:
  /// Whether an asset is what this kind holds.
  using AssetType = bool (*)(const std::shared_ptr<engine::Asset>& asset);
  using Owners = std::vector<engine::Ref<Task>>;

  virtual ~RsObject() = default;

  virtual void Init(std::string_view fileName);
  /// At once, from what is built in.
  virtual bool Load();
  virtual AssetType GetRsType() const;
  /// A step each rendered frame, until it has loaded or failed.
  virtual engine::Routine LoadAsync(LoadMode loadMode);
  virtual void Unload();
  /// Unload it as soon as its load has ended. True when that is now: whoever asks for the file next gets a new load.
  virtual bool EnableUnloadRequest() {
    f_unloadRequest = true;
    return false;
  }
  void DisableUnloadRequest() { f_unloadRequest = false; }
  bool IsUnloadRequest() const { return f_unloadRequest; }
  /// Also as long as a picture of it is being drawn.
  bool IsLoading() const { return f_loading || !f_pictures.done(); }
  bool IsError() const { return f_error; }

  const std::string& GetFileName() const { return f_fileName; }
  uint32_t GetFileNameHashCode() const { return f_fileNameHashCode; }
  const std::vector<std::string>& GetDependencyFileNames() const { return f_dependencyFileNames; }
  int32_t GetAssetLocation() const { return f_assetLocation; }
  const std::shared_ptr<engine::Asset>& GetObject() const { return f_object; }
  /// All that came in the same bundle, in its order.
  const std::vector<std::shared_ptr<engine::Asset>>& GetObjects() const { return f_objects; }
  /// Real seconds that the last load took.
  float GetTimeFinishedForLoading() const { return f_timeFinishedForLoading; }
  void ClearTimeFinishedForLoading() { f_timeFinishedForLoading = 0; }
  /// For developers.
  virtual std::string_view GetClassName() const { return "RsObject"; }

  void AddOwner(Task* owner) { f_owners.emplace_back(owner); }
  void RemoveOwner(Task* owner);
  bool ExistsOwner(const Task* owner) const;
  int32_t GetNumOwners() const { return static_cast<int32_t>(f_owners.size()); }
  Owners GetOwners() const { return f_owners; }
  /// An owner that has ended without letting go holds nothing.
  void DropEndedOwners();

  /// Whether a downloaded or shipped bundle of that name lies where the mode looks.
  static bool ExistsAssetBundleFile(std::string_view fileName, LoadMode loadMode);

 protected:
  /// A place where the mode looks, and the full path there; an empty path stands for the built-in resources.
  struct Place {
    int32_t location;
    std::string path;
  };
  /// In the order of the mode. `name` is the cache name with its ending.
  static std::vector<Place> PlacesOf(LoadMode loadMode, std::string_view name);
  bool LoadBuiltIn();
  /// Its pictures are drawn while the game goes on.
  bool LoadBuiltInAside();
  void Finish(float started);

  std::string f_fileName;
  uint32_t f_fileNameHashCode = 0;
  Owners f_owners;
  bool f_error = false;
  bool f_loading = false;
  engine::PicturesAtWork f_pictures;
  std::shared_ptr<engine::Asset> f_object;
  std::vector<std::shared_ptr<engine::Asset>> f_objects;
  std::shared_ptr<engine::AssetBundle> f_assetBundle;
  bool f_unloadRequest = false;
  std::vector<std::string> f_dependencyFileNames;
  /// An `AssetFile::AssetLocation`.
  int32_t f_assetLocation = 0;
  float f_timeFinishedForLoading = 0;
};

}  // namespace Orvane
