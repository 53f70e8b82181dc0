#pragma once

#include "player/File.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// Where downloaded content lies on the device and by which names. Below the cache root every folder and file is named
/// by the decimal hash of the word it stands for, inside one folder for each asset group.
class AssetFile : public File {
 public:
  static constexpr std::string_view ASSET_PACKAGE_CODE = "DOPACK";
  static constexpr std::string_view STREAMING_ASSET_DIRECTORY_NAME = "Assets/StreamingAssets/";
  static constexpr std::string_view RESOURCE_INPUT_DIRECTORY = "Assets/Resources/";
  // Folders of the project that builds the bundles.
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_DIRECTORY = "Assets/AssetBundles/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_NECESSARY_DIRECTORY =
      "Assets/AssetBundles/Necessaries/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_GENERAL_DIRECTORY =
      "Assets/AssetBundles/Generals/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_EXPANSION_DIRECTORY =
      "Assets/AssetBundles/Expansions/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_PRIORITIZE_DIRECTORY =
      "Assets/AssetBundles/Prioritizes/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_DEPENDENCIES_INPUT_FILELIST_DIRECTORY =
      "Assets/AssetBundles/FileLists/Dependencies/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_DIRECTORY = "Assets/AssetBundles/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_DIRECTORY = "AssetBundles/data/";
  static constexpr std::string_view ASSET_BUNDLE_ROOT_DIRECTORY = "AssetBundles/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_NECESSARY_DIRECTORY = "Assets/AssetBundles/Necessaries/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_GENERAL_DIRECTORY = "Assets/AssetBundles/Generals/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_EXPANSION_DIRECTORY = "Assets/AssetBundles/Expansions/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_PRIORITIZE_DIRECTORY = "Assets/AssetBundles/Prioritizes/";
  static constexpr std::string_view ASSET_BUNDLE_INPUT_FILELIST_DIRECTORY = "Assets/AssetBundles/FileLists/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_NECESSARY_DIRECTORY = "AssetBundles/data/Necessaries/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_GENERAL_DIRECTORY = "AssetBundles/data/Generals/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_EXPANSION_DIRECTORY = "AssetBundles/data/Expansions/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_PRIORITIZE_DIRECTORY = "AssetBundles/data/Prioritizes/";
  static constexpr std::string_view ASSET_BUNDLE_OUTPUT_FILELIST_DIRECTORY = "AssetBundles/data/FileLists/";
  static constexpr std::string_view ASSET_ENCODE_FILE_OUTPUT_DIRECTORY = "AssetBundles/zqef/";
  static constexpr std::string_view ASSET_PACKING_FILE_OUTPUT_DIRECTORY = "AssetBundles/pack/";
  static constexpr std::string_view ASSET_PACK_LOG_FILE_OUTPUT_DIRECTORY = "AssetBundles/log/";
  static constexpr std::string_view ASSET_JSON_FILE_OUTPUT_DIRECTORY = "AssetBundles/json/";

  static constexpr std::string_view ASSET_ENCODE_FILE_EXTENSION = ".zqef";
  static constexpr std::string_view NECESSARY_DIRECTORY = "Necessaries/";
  static constexpr std::string_view GENERAL_DIRECTORY = "Generals/";
  static constexpr std::string_view EXPANSION_DIRECTORY = "Expansions/";
  static constexpr std::string_view PRIORITIZE_DIRECTORY = "Prioritizes/";
  static constexpr std::string_view DEBUG_DIRECTORY = "Debugs/";
  static constexpr std::string_view HASH_CODE_NECESSARY_DIRECTORY = "2252378999/";
  static constexpr std::string_view HASH_CODE_GENERAL_DIRECTORY = "1958685925/";
  static constexpr std::string_view HASH_CODE_EXPANSION_DIRECTORY = "3936925072/";
  static constexpr std::string_view HASH_CODE_PRIORITIZE_DIRECTORY = "2384367473/";
  static constexpr std::string_view HASH_CODE_FILELIST_DIRECTORY = "2681154167/";
  /// "Excels", the folder of the master-data sheets.
  static constexpr std::string_view HASH_CODE_EXCELS = "1077855353";

  enum class AssetBundleType : int32_t { Necessary, General, Expansion, Prioritize, Num };

  /// Where a resource was found.
  enum class AssetLocation : int32_t {
    Unknown,
    InResourcesDirectory,
    InStreamingAssetsDirectory,
    InTemporaryCacheDirectory,
    InOldTemporaryCacheDirectory,
    InAssetBundlesDirectory,
    InExportedAssetBundlesDirectory,
    InTemporaryCacheNecessaryDirectory,
    InTemporaryCacheGeneralDirectory,
    InTemporaryCacheExpansionDirectory,
    InTemporaryCachePrioritizeDirectory,
    InAssetBundlesNecessaryDirectory,
    InAssetBundlesGeneralDirectory,
    InAssetBundlesExpansionDirectory,
    InAssetBundlesPrioritizeDirectory,
    Num,
  };

  /// The cache folders of the four groups, in the order of AssetBundleType.
  static constexpr std::string_view GROUP_DIRECTORIES[] = {HASH_CODE_NECESSARY_DIRECTORY, HASH_CODE_GENERAL_DIRECTORY,
                                                           HASH_CODE_EXPANSION_DIRECTORY, HASH_CODE_PRIORITIZE_DIRECTORY};

  static std::string_view GetPlatformDirectoryName() { return "android"; }

  // Each ends in "/". The short form leaves out the working folder of the process.
  static std::string GetStreamingAssetsDirectoryName(bool isFull);
  static std::string GetTemporaryCacheDirectoryName(bool isFull);
  static std::string GetOldTemporaryCacheDirectoryName(bool isFull);
  static std::string GetTemporaryCacheDirectoryName(AssetBundleType assetBundleType, bool isFull);
  static std::string GetAssetBundlesDirectoryName(bool isFull);
  static std::string GetAssetBundlesDirectoryName(AssetBundleType assetBundleType, bool isFull);
  static std::string GetExportedAssetBundlesDirectoryName(bool isFull);

  /// "Excels/Foo" becomes "1077855353/" and the hash of "Foo".
  static std::string MakeHashCodeFileName(std::string_view fileName);
  static std::string AddExtensionOfAssetEncode(std::string_view fileName);
  /// Completes a name without extension by the first file beside it that is named like it.
  static std::string AddExtensionOfFile(std::string_view fileName);
  /// Whether the necessary group holds master-data sheets.
  static bool IsExistsExcelDirectries();

  // Deletion by resource name, in every group. What is missing or cannot be deleted is passed over.
  /// A name with "*" empties its folder.
  static void DeleteAssetFiles(std::span<const std::string> fileNames);
  static void DeleteAssetFile(std::string_view fileName);
  /// As the asset list tells them, of the bytes that lie there.
  static std::vector<std::string> GetSumsOfAssetFiles(std::span<const std::string> fileNames);
  static void DeleteAssetDirectoryInFiles(std::string_view directoryName);
  static void DeleteAssetDirectories(std::string_view directoryName);
  /// The one directly below the cache root.
  static void DeleteAssetDirectory(std::string_view directoryName);
};

}  // namespace Orvane
