#pragma once

#include "engine/Field.h"
#include "engine/OrderedMap.h"
#include "engine/Routine.h"
#include "partner/Future.h"

#include <regex>
#include <unordered_set>

namespace KvSystem::AssetBundle {

/// How a stored bundle is deciphered before it is opened.
enum class EncryptionModes : int32_t { None, Simple, Full };

/// One bundle as the server lists it.
struct AssetBundleInfo {
  std::string name;
  int32_t priority = 0;
  std::string group;
  /// Names the present version: a stored copy is current when it was stored under the same checksum.
  std::string checksum;
  int32_t size = 0;
  bool isZlibCompressed = false;
  bool isAssetCompressed = false;
  EncryptionModes encryptionMode = EncryptionModes::None;
  std::string pathPrefix;
  /// The names by which its assets are asked for.
  std::vector<std::string> entryPathList;
  /// MD5 of the bundle file.
  std::string hash;

  std::string GetEntryPath(std::string_view entryPath) const { return pathPrefix + "/" + std::string(entryPath); }

  static std::span<const engine::Field> Fields();
};

/// Chooses download groups: one by its name, a set of names, or all that a pattern matches somewhere.
class GroupFilter {
 public:
  GroupFilter(std::string_view name) : f_names{std::string(name)} {}
  GroupFilter(const char* name) : GroupFilter(std::string_view(name)) {}
  GroupFilter(std::unordered_set<std::string> names) : f_names(std::move(names)) {}
  GroupFilter(const std::vector<std::string>& names) : f_names(names.begin(), names.end()) {}
  GroupFilter(std::regex pattern) : f_pattern(std::move(pattern)) {}

  bool Includes(const std::string& group) const {
    return f_pattern ? std::regex_search(group, *f_pattern) : f_names.contains(group);
  }

 private:
  std::unordered_set<std::string> f_names;
  std::optional<std::regex> f_pattern;
};

/// Every bundle of one asset version, and which of them holds an asset. Look-ups by path find nothing until the maps
/// have been built.
class AssetBundleIndex : public std::enable_shared_from_this<AssetBundleIndex> {
 public:
  std::string buildTime;
  std::vector<AssetBundleInfo> assetBundleInfoList;
  std::vector<std::string> groupList;

  static std::span<const engine::Field> Fields();

  /// Builds the maps on a worker. Fails when two bundles hold the same path.
  IFuture<Empty> InitInverseDictAsFuture();
  /// Builds them on the main thread, one path a frame.
  engine::Routine InitInverseDict() { return BuildInverseDict(shared_from_this()); }

  const AssetBundleInfo* GetParentAssetBundleInfo(std::string_view assetEntryPath) const;
  /// Empty for a path that no bundle holds.
  std::string GetParentAssetBundleName(std::string_view assetEntryPath) const;
  EncryptionModes GetParentAssetEncryptionMode(std::string_view assetEntryPath) const;
  bool GetParentAssetIsCompressed(std::string_view assetEntryPath) const;
  /// Every path that begins with the text.
  std::vector<std::string> GetChildEntryPathes(std::string_view directoryPath) const;

  uint64_t AssetBundleTotalBytes() const;
  uint64_t AssetBundleTotalBytes(const GroupFilter& groups) const;
  int32_t AssetBundleTotalCounts(const GroupFilter& groups) const;

 private:
  /// Paths to places in the list of bundles, so that they hold for a copy as well.
  using InverseDict = engine::OrderedMap<std::string, size_t>;
  static engine::Routine BuildInverseDict(std::shared_ptr<AssetBundleIndex> self);
  void Enter(InverseDict& dict, const AssetBundleInfo& info, const std::string& path) const;

  std::shared_ptr<const InverseDict> Dict() const { return std::atomic_load(&f_infoInverseDict); }

  /// Replaced as a whole, since workers read it too.
  std::shared_ptr<const InverseDict> f_infoInverseDict;
};

/// Names, paths and thresholds of the whole bundle side.
struct AssetBundleIndexInfo {
  static std::string CacheBasePath();
  static constexpr std::string_view MetaExtention = ".version";
  static constexpr std::string_view AssetBundleExtention = ".tarvo";
  static constexpr int32_t WWWParallelDownloadThreshold = 6;
  static constexpr int32_t DownloadAndSaveJobCountThreshold = 8;
  static constexpr std::string_view FileName = "assetbundleindex.tarvo";
  static constexpr std::string_view AssetName = "AssetBundleIndex_android.asset";
};

/// Knows the server's asset version and where its files lie.
class IAssetBundleSource {
 public:
  virtual ~IAssetBundleSource() = default;
  virtual IFuture<std::string> FetchAssetVersion() = 0;
  /// Ends with "/".
  virtual const std::string& BaseUrl() const = 0;
  virtual std::string GetAssetUrl(std::string_view assetPath) const = 0;
  virtual std::string IndexUrl() const { return BaseUrl() + std::string(AssetBundleIndexInfo::FileName); }
};

/// Files below an address that is known from the start, named with their own extension.
class TalliskAssetBundleSourceEx : public IAssetBundleSource {
 public:
  explicit TalliskAssetBundleSourceEx(std::string url) : f_baseUrl(std::move(url)) {}

  IFuture<std::string> FetchAssetVersion() override;
  const std::string& BaseUrl() const override { return f_baseUrl; }
  std::string GetAssetUrl(std::string_view assetPath) const override { return f_baseUrl + std::string(assetPath); }

 private:
  std::string f_baseUrl;
};

/// Bundles below the address that the backend tells together with the asset version.
class TalliskAssetBundleSource : public IAssetBundleSource, public std::enable_shared_from_this<TalliskAssetBundleSource> {
 public:
  IFuture<std::string> FetchAssetVersion() override;
  const std::string& BaseUrl() const override { return f_baseUrl; }
  std::string GetAssetUrl(std::string_view assetPath) const override;

  /// The reply's address with the folder of this platform's bundles below it.
  static std::string ParseBaseUrl(std::string baseUrl);

 private:
  std::string f_baseUrl;
};

}  // namespace KvSystem::AssetBundle
