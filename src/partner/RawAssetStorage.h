#pragma once

#include "engine/Encoding.h"
#include "engine/Field.h"
#include "engine/OrderedMap.h"
#include "partner/Future.h"
#include "partner/Setting.h"
#include "partner/WwwBytesFuture.h"

#include <span>

/// Raw assets are plain files, such as tables, that the framework delivers beside its bundles. They are kept exactly as
/// they were downloaded, and every use compares them with their SHA-256 digest, written as 64 lower-case digits.
namespace KvSystem::RawAsset {

using Bytes = engine::Bytes;
class ICrypter;

/// The files of one version. It does not change once it is made.
class IRawAssetIndex {
 public:
  virtual ~IRawAssetIndex() = default;
  /// Null for a path without a digest.
  virtual const std::string* HashFor(std::string_view path) const = 0;
  virtual const std::vector<std::string>& Pathes() const = 0;
  /// Entry i belongs to path i.
  virtual const std::vector<std::string>& Hashes() const = 0;
  virtual bool IsEncryptedFor(std::string_view path) const = 0;
};

/// Both constructors throw when a path occurs twice or the lists do not match.
class RawAssetIndex : public IRawAssetIndex {
 public:
  explicit RawAssetIndex(std::span<const uint8_t> data);
  /// Marks every file as enciphered.
  RawAssetIndex(std::vector<std::string> pathes, std::vector<std::string> hashes);

  const std::string* HashFor(std::string_view path) const override;
  const std::vector<std::string>& Pathes() const override { return f_pathes; }
  const std::vector<std::string>& Hashes() const override { return f_hashes; }
  bool IsEncryptedFor(std::string_view path) const override;

 private:
  struct Entry {
    std::string hash;
    bool hasHash = false;
    bool isEncrypted = false;
  };
  void Add(const std::string& path, Entry entry);

  engine::OrderedMap<std::string, Entry> f_entries;
  std::vector<std::string> f_pathes;
  std::vector<std::string> f_hashes;
};

/// Where raw assets are kept. Paths that lead out of it are refused.
class IRawAssetStorage {
 public:
  virtual ~IRawAssetStorage() = default;
  /// Throws when the asset has no digest stored.
  virtual std::string HashFor(const std::string& path) = 0;
  virtual IFuture<Empty> Store(const std::string& path, ByteArray data, const std::string& hash) = 0;
  virtual Bytes Get(const std::string& path) = 0;
  virtual bool Contains(const std::string& path) = 0;
  virtual bool Contains(const std::string& path, const std::string& hash) = 0;
  virtual void Clear() = 0;
};

/// One folder of files, each with its digest in a small file beside it.
class RawAssetStorage : public IRawAssetStorage {
 public:
  static constexpr std::string_view HashFileExtension = ".hash";

  explicit RawAssetStorage(std::shared_ptr<ICrypter> crypter) : f_crypter(std::move(crypter)) {}

  static std::string CacheBasePath();
  static std::string PathFor(std::string_view path);
  static std::string HashPathFor(std::string_view path);

  std::string HashFor(const std::string& path) override;
  IFuture<Empty> Store(const std::string& path, ByteArray data, const std::string& hash) override;
  Bytes Get(const std::string& path) override;
  bool Contains(const std::string& path) override;
  bool Contains(const std::string& path, const std::string& hash) override;
  /// Folders stay.
  void Clear() override;

 private:
  std::shared_ptr<ICrypter> f_crypter;
};

class RawAssetSettings : public Setting<RawAssetSettings> {
 public:
  static constexpr const char* NAME = "RawAssetSettings";

  // The tools that produce raw assets read these.
  bool isBypassMode = false;
  std::string generatePath;
  std::string generatePathPrefix = "/raw";
  std::string searchPath;
  std::vector<std::string> searchPatterns;
  std::string indexName;
  std::string versionJsonName = "raw";

  std::vector<int32_t> key;  // a byte each
  float wwwTimeout = 120;    // seconds
  int32_t rawAssetLoadWorkerNum = 4;

  static std::span<const engine::Field> Fields();
};

/// Brings over what earlier versions kept elsewhere.
class RawAssetDownloadDataMigrator {
 public:
  static std::string PathForOldDownload();
  /// False when something stands in the new place already.
  static bool MigrationAllOldDataToDownlaodPath();
};

}  // namespace KvSystem::RawAsset
