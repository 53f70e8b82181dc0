#pragma once

#include "partner/AssetBundleStorage.h"
#include "partner/AssetProgress.h"
#include "partner/Exceptions.h"
#include "partner/WaitObject.h"

namespace KvSystem::AssetBundle {

struct AssetBundleIndexResult {
  std::shared_ptr<AssetBundleIndex> Index;
  std::string IndexVersion;
};

/// Opens the index file: a bundle with the index in it, packed as a whole or not. Main thread only.
class AssetBundleIndexLoader {
 public:
  /// Throws when the bytes are damaged.
  std::shared_ptr<AssetBundleIndex> Load(const Bytes& bytes) const;
  static bool IsGZip(std::span<const uint8_t> source);
  /// What `Load` reads back.
  static Bytes Save(const AssetBundleIndex& index);
};

/// Brings the newest bundle index, from the storage while the server's version is the one kept there.
class AssetBundleIndexDownloader {
 public:
  AssetBundleIndexDownloader(std::shared_ptr<IAssetBundleSource> source, std::shared_ptr<IAssetBundleStorage> indexStorage,
                             std::shared_ptr<IHttpDownloadAgent> downloadAgent)
      : f_source(std::move(source)), f_storage(std::move(indexStorage)), f_downloadAgent(std::move(downloadAgent)) {}

  /// Completes on a worker, with the maps of the index built.
  IFuture<AssetBundleIndexResult> Fetch() const;

 private:
  std::shared_ptr<IAssetBundleSource> f_source;
  std::shared_ptr<IAssetBundleStorage> f_storage;
  std::shared_ptr<IHttpDownloadAgent> f_downloadAgent;
};

/// What one update hands from step to step.
struct FetchAllAssetBundleContext {
  explicit FetchAllAssetBundleContext(std::shared_ptr<KvSystem::AssetBundle::AssetProgress> assetProgress)
      : AssetProgress(std::move(assetProgress)) {}

  std::shared_ptr<KvSystem::AssetBundle::AssetProgress> AssetProgress;
  std::vector<AssetBundleInfo> DownLoadAssetBundleList;
  std::vector<AssetBundleInfo> ExistAssetBundleList;

  uint64_t DownLoadAssetBundleTotalBytes() const;
};

/// Brings the storage up to one version of the index: fetches what the chosen groups lack, deletes what the index no
/// longer lists, and marks the storage as complete. Hold it by std::make_shared.
class AssetBundleDownloader : public std::enable_shared_from_this<AssetBundleDownloader> {
 public:
  using Groups = std::unordered_set<std::string>;
  using Context = std::shared_ptr<FetchAllAssetBundleContext>;

  AssetBundleDownloader(std::string targetVersion, std::shared_ptr<AssetBundleIndex> index,
                        std::shared_ptr<IAssetBundleSource> source, std::shared_ptr<IAssetBundleStorage> storage,
                        std::shared_ptr<IHttpDownloadAgent> downloadAgent)
      : f_index(std::move(index)), f_targetVersion(std::move(targetVersion)), f_source(std::move(source)),
        f_storage(std::move(storage)), f_downloadAgent(std::move(downloadAgent)) {}

  /// Completes on a worker.
  IFuture<Empty> Fetch(std::shared_ptr<AssetProgress> assetProgress, Groups groups);
  IFuture<Empty> Fetch(std::shared_ptr<AssetProgress> assetProgress, const std::regex& pattern) {
    return Fetch(std::move(assetProgress), BuildDownloadGroupSet(pattern));
  }
  IFuture<Empty> FetchAll(std::shared_ptr<AssetProgress> assetProgress) {
    return Fetch(std::move(assetProgress), std::regex(".*"));
  }

  /// How many bundles and bytes a fetch would bring, and whether there is room for them.
  IFuture<Empty> Check(std::shared_ptr<AssetProgress> assetProgress, Groups groups);
  IFuture<std::shared_ptr<AssetProgress>> Check(Groups groups);
  IFuture<std::shared_ptr<AssetProgress>> Check(const std::regex& pattern) { return Check(BuildDownloadGroupSet(pattern)); }
  IFuture<std::shared_ptr<AssetProgress>> CheckAll() { return Check(std::regex(".*")); }

  /// The groups of the index that the pattern matches somewhere.
  Groups BuildDownloadGroupSet(const std::regex& pattern) const;

  /// Into memory only.
  IFuture<ByteArray> DownloadAssetBundle(const std::string& assetBundleName, std::shared_ptr<IReporter<float>> notifier);
  IFuture<Empty> DownloadAndSaveAssetBundle(const AssetBundleInfo& info);

 private:
  void SetupDownloadTargets(FetchAllAssetBundleContext& fetchContext, const Groups& targetGroups) const;
  IFuture<Context> Prepare(std::shared_ptr<AssetProgress> assetProgress, Groups groups);
  IFuture<Empty> DownloadAndSaveAssetBundles(const Context& fetchContext);
  void AssetBundleIndexInfoPostProcess(FetchAllAssetBundleContext& fetchContext) const;

  std::shared_ptr<AssetBundleIndex> f_index;
  std::string f_targetVersion;
  std::shared_ptr<IAssetBundleSource> f_source;
  std::shared_ptr<IAssetBundleStorage> f_storage;
  std::shared_ptr<IHttpDownloadAgent> f_downloadAgent;
};

/// A bundle failure in the form in which the framework reports errors; its code is the name of the type.
class AssetBundleError : public SimpleErrorObject {
 public:
  AssetBundleError(KvSystemErrorType errorType, std::string errorMessage);
  std::string ToString() const;

  KvSystemErrorType AssetBundleErrorType;
};

enum class AssetBundleDiffType : int32_t { ADDED, UPDATED, REMOVED };

/// One bundle's difference between two indexes.
struct AssetBundleDiffStat {
  std::string Name;
  AssetBundleDiffType DiffType;
};

/// Removes stored bundles whose content is not what the index says.
class AssetBundleStorageRepairer {
 public:
  explicit AssetBundleStorageRepairer(std::shared_ptr<IAssetBundleStorage> storage) : f_storage(std::move(storage)) {}

  std::vector<std::string> InvalidAssetNames(const AssetBundleIndex& index) const;
  /// Answers how many were removed.
  int32_t Repair(const AssetBundleIndex& index, const std::string& assetVersion) const;
  /// Judges by the cached index; without one nothing can be judged.
  int32_t RepairByLocal() const;
  void RemoveAssets(const std::vector<std::string>& invalidAssetNames, const std::string& assetVersion) const;
  static std::string Md5Sum(std::span<const uint8_t> bytesToEncrypt);

 private:
  std::shared_ptr<IAssetBundleStorage> f_storage;
};

}  // namespace KvSystem::AssetBundle
