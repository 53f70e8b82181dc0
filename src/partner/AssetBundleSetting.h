#pragma once

#include "engine/Field.h"
#include "partner/Setting.h"

namespace KvSystem::AssetBundle {

enum class BuildType : int32_t { UseLocalBundlePath, UseTalliskAPI, UseTestServer, UseOriginalAsset };
enum class ChangeDetectionTypes : int32_t {
  AllDependedFiles, ManifestAssets, ManifestTypeTree, ManifestAssetsAndTypeTree, Migrate
};
enum class AssetCompressType : int32_t { LZMA, LZ4 };

struct BundlePlatform {
  std::string platform;

  static std::span<const engine::Field> Fields();
};

/// The tunable values of the bundle facility. Those that no line here reads belong to the tool that builds bundles:
/// one object serves both. Keys and passwords are set by whoever runs a server, and none is shipped.
class AssetBundleSetting : public Setting<AssetBundleSetting> {
 public:
  static constexpr const char* NAME = "AssetBundleSetting";

  std::string outputFolder = "bundles/";
  std::string baseUrl = "http://127.0.0.1/";
  std::string indexFolder = "Assets/KvSystem/Samples/AssetBundle/Indexes/";
  std::string descriptionFolder = "Assets/KvSystem/Samples/AssetBundle/Descriptions/";
  std::string originalFolder = "Assets/KvSystem/Samples/AssetBundle/Original/";
  BuildType mode = BuildType::UseLocalBundlePath;
  bool debugBuild = true;
  float wwwTimeout = 120;  // seconds
  int32_t assetBundleLoadWorkerNum = 4;
  bool useHttpBasicAuthentication = false;
  std::string username;
  std::string password;
  int32_t preloadPriorityThreshold = 5;
  bool isZlibCompressed = false;
  bool usePrefabInAssetBundle = false;
  float zlibCompressedThreshold = 0.8f;
  std::vector<std::string> zlibExclusiveAssetBundle;
  std::string assetListPrefix;
  bool useFullEncryption = false;
  std::string fullEncryptionSuffix = ".encrypt";
  std::vector<int32_t> fullEncryptionKey;  // a byte each
  bool useSimpleEncryption = false;
  std::string simpleEncryptionSuffix = ".stir";
  int32_t simpleEncryptionSpan = 256;
  int32_t simpleEncryptionInitialSpan = 0;
  int32_t simpleEncryptionKey = 0;  // a byte
  bool useAssetCompress = false;
  std::string assetCompressAffix = ".compressed";
  AssetCompressType assetCompressType = AssetCompressType::LZMA;
  std::vector<std::string> assetGroups;
  bool useGroupDirectory = false;
  std::string runtimeAssetBasePath = "bundles";
  std::vector<BundlePlatform> bundlePlatformList;
  ChangeDetectionTypes changeDetectionType = ChangeDetectionTypes::ManifestAssetsAndTypeTree;
  std::string allDependedFilesSpecificEngineVersion;

  static std::span<const engine::Field> Fields();

  static const AssetBundleSetting& Settings() { return Instance(); }
  static std::string_view GetRuntimePlatform() { return "android"; }
  /// The platform, behind the prefix of the lists when there is one.
  static std::string GetAssetList(std::string_view platform);
  static std::string GetRuntimeAssetList() { return GetAssetList(GetRuntimePlatform()); }
  static std::string PlatformOutputFolder(std::string_view platform);
  static std::string PlatformOutputFolder(const BundlePlatform& platform) { return PlatformOutputFolder(platform.platform); }
  static std::string PlatformRuntimeAssetBasePath(std::string_view platform);

  /// May carry the user's name and password: print it through `WithoutUser`.
  static std::string BaseUrl();
  static std::string VersionFileUrl() { return BaseUrl() + "version.json"; }
  static const BundlePlatform* GetBundlePlatform(std::string_view platform);

  static bool IsMobileDevice();
  static bool IsEditor() { return false; }
  static bool ShouldUseTalliskAPI();
  static bool ShouldUseLocalBundlePath() { return Settings().mode == BuildType::UseLocalBundlePath && IsEditor(); }
  static bool ShouldUseOriginalAsset() { return Settings().mode == BuildType::UseOriginalAsset && IsEditor(); }
  static bool ShouldUseTestServer() { return Settings().mode == BuildType::UseTestServer; }

  /// Deletes the files that lie directly in the bundle cache.
  static void Clear();
};

/// An address as messages and traces may show it.
std::string WithoutUser(std::string url);

}  // namespace KvSystem::AssetBundle
