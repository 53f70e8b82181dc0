#pragma once

#include "engine/Encoding.h"
#include "engine/OrderedMap.h"
#include "partner/DiskSpaceChecker.h"
#include "partner/WwwBytesFuture.h"

#include <mutex>
#include <optional>
#include <span>

namespace KvSystem::AssetBundle {

using Bytes = engine::Bytes;

/// What is known of the stored bundles: the checksum each was stored under, the groups once completed, and the asset
/// version that the set belongs to.
class LocalIndex {
 public:
  using Dictionary = engine::OrderedMap<std::string, std::string>;

  LocalIndex() = default;
  LocalIndex(std::string version, std::string indexHash, Dictionary hashDictionary, Dictionary completedGroupDictionary)
      : Version(std::move(version)), f_indexHash(std::move(indexHash)), f_hashDictionary(std::move(hashDictionary)),
        f_completedGroupDictionary(std::move(completedGroupDictionary)) {}

  void Add(std::string_view path, std::string_view hash) { Record(f_hashDictionary, path, hash); }
  bool Remove(std::string_view path);
  void Complete(std::string_view groupName, std::string_view hash) { Record(f_completedGroupDictionary, groupName, hash); }
  /// Null for a path that is not recorded.
  const std::string* HashFor(std::string_view path) const { return f_hashDictionary.Find(path); }
  bool IsSameHashFor(std::string_view path, std::string_view hash) const;
  bool Contains(std::string_view path) const { return f_hashDictionary.Contains(path); }
  std::vector<std::string> Pathes() const;
  const std::string& indexHash() const { return f_indexHash; }

  Bytes ToBytes() const;
  /// Nothing when the buffer is damaged.
  static std::optional<LocalIndex> Parse(std::span<const uint8_t> buffer);

  std::string Version;
  /// It differs from the saved file.
  bool IsChanged = false;

 private:
  void Record(Dictionary& dictionary, std::string_view key, std::string_view hash);

  std::string f_indexHash;
  Dictionary f_hashDictionary;
  Dictionary f_completedGroupDictionary;
};

/// Where bundles are kept. Any thread may call it; a failing write or read throws.
class IAssetBundleStorage {
 public:
  virtual ~IAssetBundleStorage() = default;
  /// The checksum the bundle was stored under, nothing when it never was.
  virtual std::optional<std::string> HashFor(const std::string& assetName) = 0;
  virtual std::string PathFor(const std::string& assetName) = 0;
  virtual Bytes Get(const std::string& assetName) = 0;
  virtual bool HasFor(const std::string& assetName, const std::string& hash) = 0;
  virtual void Store(const std::string& assetName, const std::string& hash, std::span<const uint8_t> contents) = 0;
  virtual bool Remove(const std::string& assetName) = 0;
  /// On a worker; a success arrives on the main thread. The bundle is the first `size` bytes, or with -1 all.
  virtual IFuture<Empty> StoreAsync(const std::string& assetName, const std::string& hash, ByteArray contents,
                                    int32_t size = -1) = 0;
  virtual std::vector<std::string> StoredAssetNames() = 0;
  virtual std::string CurrentAssetVersion() = 0;
  /// Ends an update: the stored set now belongs to that version.
  virtual void Complete(const std::string& completedVersion) = 0;

  // The cached bundle index and its version.
  virtual std::optional<std::string> CurrentIndexVersion() = 0;
  virtual std::optional<Bytes> GetIndex() = 0;
  virtual void StoreIndex(const std::string& assetVersion, const Bytes& bytes) = 0;
};

/// Runs `store` on a worker with the bytes that are meant; a success arrives on the main thread.
IFuture<Empty> StoreOnWorker(ByteArray contents, int32_t size, std::function<void(std::span<const uint8_t>)> store);

/// One folder of bundles. A file is there whole or not at all, and what an update had stored before it was cut off is
/// known again at the next start.
class AssetBundleStorage : public IAssetBundleStorage, public std::enable_shared_from_this<AssetBundleStorage> {
 public:
  static constexpr std::string_view AssetBundleExtension = ".tarvo";
  static constexpr std::string_view MetaExtention = ".version";
  static constexpr std::string_view ChangingName = "ChangingIndex";
  static constexpr std::string_view LocalIndexName = "LocalIndex.raw";

  /// Both folders end with "/". The second may hold the checksum files of an earlier storage.
  AssetBundleStorage(std::string basePath, std::string checksumBasePath, float diskfullMarginRate);
  static std::shared_ptr<AssetBundleStorage> Default();

  std::optional<std::string> HashFor(const std::string& assetName) override;
  std::string PathFor(const std::string& assetName) override { return AssetBundleFilePath(assetName); }
  Bytes Get(const std::string& assetName) override;
  bool HasFor(const std::string& assetName, const std::string& hash) override;
  void Store(const std::string& assetName, const std::string& hash, std::span<const uint8_t> contents) override;
  bool Remove(const std::string& assetName) override;
  IFuture<Empty> StoreAsync(const std::string& assetName, const std::string& hash, ByteArray contents,
                            int32_t size = -1) override;
  std::vector<std::string> StoredAssetNames() override;
  std::string CurrentAssetVersion() override;
  void Complete(const std::string& completedVersion) override;
  std::optional<std::string> CurrentIndexVersion() override;
  std::optional<Bytes> GetIndex() override;
  void StoreIndex(const std::string& assetVersion, const Bytes& bytes) override;

 private:
  /// Beside the local index: what has been stored and removed since that was saved, a line each.
  static constexpr std::string_view JournalName = "LocalIndex.journal";

  std::string LocalIndexPath() const { return f_basePath + std::string(LocalIndexName); }
  std::string JournalPath() const { return f_basePath + std::string(JournalName); }
  std::string AssetBundleIndexPath() const { return f_basePath + std::string(ChangingName) + std::string(AssetBundleExtension); }
  std::string AssetBundleIndexVersionPath() const { return f_basePath + std::string(ChangingName) + std::string(MetaExtention); }
  std::string AssetBundleMetaFilePath(std::string_view name) const;
  std::string AssetBundleFilePath(std::string_view name) const;
  std::optional<std::string> ReadOldMetaContent(std::string_view name) const;

  LocalIndex RebuildIndex() const;
  void ReplayJournal();
  bool AppendToJournal(std::string_view name, std::string_view hash);

  const std::string f_basePath;
  const std::string f_checksumBasePath;
  LocalIndex f_localIndex;
  std::mutex f_lock;
  DiskSpaceChecker::DiskFullChecker f_diskFullChecker;
};

}  // namespace KvSystem::AssetBundle
