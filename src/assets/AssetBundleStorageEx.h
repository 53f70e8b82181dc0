#pragma once

#include "partner/AssetBundleStorage.h"

#include <mutex>

namespace Orvane {

/// The bytes that arrived are not the bundle, or cannot be written.
struct AssetBundleDownloadException : std::runtime_error {
  AssetBundleDownloadException() : runtime_error("the downloaded bundle is broken") {}
};
/// What was written does not read back as the bundle.
struct AssetBundleSaveException : std::runtime_error {
  AssetBundleSaveException() : runtime_error("the bundle could not be saved") {}
};

/// Writes downloaded files below the cache root under the names of the asset list. A file stands there only whole and with
/// the MD5 digest of the list. Of what is stored it remembers only the present download run; no index is kept.
class AssetBundleStorageEx : public KvSystem::AssetBundle::IAssetBundleStorage,
                             public std::enable_shared_from_this<AssetBundleStorageEx> {
 public:
  using Bytes = engine::Bytes;

  explicit AssetBundleStorageEx(std::string basePath) : f_basePath(std::move(basePath)) {}

  /// Empty for a name that would lead out of the folder.
  std::string PathFor(const std::string& assetName) override;
  std::string TempPathFor(const std::string& assetName);
  Bytes Get(const std::string& assetName) override;
  /// Saved in this run under that digest.
  bool HasFor(const std::string& assetName, const std::string& hash) override;
  void Store(const std::string& assetName, const std::string& hash, std::span<const uint8_t> contents) override;
  bool Remove(const std::string& assetName) override;
  KvSystem::IFuture<KvSystem::Empty> StoreAsync(const std::string& assetName, const std::string& hash,
                                                KvSystem::ByteArray contents, int32_t size = -1) override;
  /// Starts a new run.
  void ResetDictionary();

  std::optional<std::string> HashFor(const std::string&) override { return std::nullopt; }
  std::vector<std::string> StoredAssetNames() override { return {}; }
  std::string CurrentAssetVersion() override { return {}; }
  void Complete(const std::string&) override {}
  std::optional<std::string> CurrentIndexVersion() override { return std::nullopt; }
  std::optional<Bytes> GetIndex() override { return std::nullopt; }
  void StoreIndex(const std::string&, const Bytes&) override {}

 private:
  const std::string f_basePath;
  std::mutex f_lock;
  std::unordered_map<std::string, std::string> f_savedDictionary;
};

}  // namespace Orvane
