/*
 * Translates resource names into paths on the device and deletes or sums up the files found there.
 * A name is hashed part by part and put behind the cache root and a group folder; since the caller
 * does not say which group holds a resource, the operations by name try all four. Other functions
 * build the folder names of the cache and of the bundle project, in full or without the working
 * folder.
 */
#include "assets/AssetFile.h"

#include "engine/Files.h"
#include "engine/Text.h"
#include "framework/Convert.h"
#include "framework/HashCode.h"

namespace Files = engine::Files;

namespace Orvane {

namespace {

// Indexed by AssetBundleType, so the order must follow that enum.
constexpr std::string_view INPUT_DIRECTORIES[] = {
    AssetFile::ASSET_BUNDLE_INPUT_NECESSARY_DIRECTORY, AssetFile::ASSET_BUNDLE_INPUT_GENERAL_DIRECTORY,
    AssetFile::ASSET_BUNDLE_INPUT_EXPANSION_DIRECTORY, AssetFile::ASSET_BUNDLE_INPUT_PRIORITIZE_DIRECTORY};

// With "/app" as working folder, "/app/data/x/" becomes "/data/x/": the slash stays in front.
std::string Short(std::string full, bool isFull) { return isFull ? full : engine::Replace(full, Files::WorkingFolder(), {}); }

std::string InWorkingFolder(std::string_view name, bool isFull) {
  return isFull ? Files::WorkingFolder() + "/" + std::string(name) : std::string(name);
}

std::string BelowRoot(std::string_view folder) { return File::GetFilePath("data/", folder); }

template <class F>
void ForEachGroupFolder(std::string_view name, F&& f) {
  // The group names bring their own closing "/", so the hashed name can follow directly.
  for (std::string_view group : AssetFile::GROUP_DIRECTORIES)
    f(AssetFile::GetTemporaryCacheDirectoryName(true).append(group) + AssetFile::MakeHashCodeFileName(name));
}

}  // namespace

std::string AssetFile::GetStreamingAssetsDirectoryName(bool isFull) {
  return Short(STREAMING_ASSETS_DIRECTORY_NAME() + "/", isFull);
}
std::string AssetFile::GetTemporaryCacheDirectoryName(bool isFull) { return Short(BelowRoot(DOCUMENT_DIRECTORY_NAME), isFull); }
std::string AssetFile::GetOldTemporaryCacheDirectoryName(bool isFull) { return Short(BelowRoot(CACHE_DIRECTORY_NAME), isFull); }

std::string AssetFile::GetTemporaryCacheDirectoryName(AssetBundleType assetBundleType, bool isFull) {
  const size_t type = static_cast<size_t>(assetBundleType);
  // A value outside the four groups, such as Num, yields the cache root itself. A negative one
  // becomes a huge size_t and ends up there too.
  return GetTemporaryCacheDirectoryName(isFull).append(type < std::size(GROUP_DIRECTORIES) ? GROUP_DIRECTORIES[type] : "");
}

std::string AssetFile::GetAssetBundlesDirectoryName(bool isFull) { return InWorkingFolder(ASSET_BUNDLE_INPUT_DIRECTORY, isFull); }

std::string AssetFile::GetAssetBundlesDirectoryName(AssetBundleType assetBundleType, bool isFull) {
  const size_t type = static_cast<size_t>(assetBundleType);
  return InWorkingFolder(type < std::size(INPUT_DIRECTORIES) ? INPUT_DIRECTORIES[type] : ASSET_BUNDLE_INPUT_DIRECTORY, isFull);
}

std::string AssetFile::GetExportedAssetBundlesDirectoryName(bool isFull) {
  return InWorkingFolder(std::string(ASSET_ENCODE_FILE_OUTPUT_DIRECTORY).append(GetPlatformDirectoryName()) + "/", isFull);
}

std::string AssetFile::MakeHashCodeFileName(std::string_view fileName) {
  std::string name;
  // Hashing each part by itself keeps the folder structure: the hashed name of a folder is the
  // beginning of the hashed names of its files, on which deletion by folder relies.
  for (std::string_view part : engine::Split(fileName, "/")) {
    if (!name.empty()) name += '/';
    name += std::to_string(HashCode::Make(part));
  }
  return name;
}

std::string AssetFile::AddExtensionOfAssetEncode(std::string_view fileName) {
  std::string name(fileName);
  return name.ends_with(ASSET_ENCODE_FILE_EXTENSION) ? name : name.append(ASSET_ENCODE_FILE_EXTENSION);
}

std::string AssetFile::AddExtensionOfFile(std::string_view fileName) {
  // Without a slash, rfind gives npos, and adding 1 wraps to 0: the folder is empty and the whole
  // name is the last part.
  const size_t folderEnd = fileName.rfind('/') + 1;
  const std::string_view folder = fileName.substr(0, folderEnd), last = fileName.substr(folderEnd);
  if (last.find('.') != last.npos) return std::string(fileName);
  // Only the search needs the full path; the result keeps the folder as the caller wrote it.
  const std::string full =
      folder.find(Files::WorkingFolder()) != folder.npos ? std::string(folder) : InWorkingFolder(folder, true);
  for (const std::string& path : Files::List(full)) {
    const std::string_view found = std::string_view(path).substr(path.rfind('/') + 1);
    // The sizes rule out files in subfolders. For "/app/Foo/" (9) and "icon.png" (8), only a path
    // of 17 characters fits. The dot must follow at once, so "icon" finds "icon.png" but not
    // "icon2.png".
    if (path.size() == full.size() + found.size() && found.size() > last.size() && found.starts_with(last) &&
        found[last.size()] == '.')
      return std::string(folder).append(found);
  }
  return std::string(fileName);
}

bool AssetFile::IsExistsExcelDirectries() {
  return Files::ExistsFolder(GetTemporaryCacheDirectoryName(AssetBundleType::Necessary, true).append(HASH_CODE_EXCELS));
}

void AssetFile::DeleteAssetFiles(std::span<const std::string> fileNames) {
  for (std::string_view name : fileNames) {
    if (name.empty()) continue;
    if (name.find('*') == name.npos) DeleteAssetFile(name);
    else DeleteAssetDirectoryInFiles(name.substr(0, std::min(name.rfind('/'), name.size())));
  }
}

void AssetFile::DeleteAssetFile(std::string_view fileName) {
  // The extension is added after hashing. "Excels/Foo" in the necessary group is
  // "2252378999/1077855353/", the hash of "Foo" and ".zqef".
  ForEachGroupFolder(fileName, [](const std::string& path) { Files::Delete(AddExtensionOfAssetEncode(path)); });
}

std::vector<std::string> AssetFile::GetSumsOfAssetFiles(std::span<const std::string> fileNames) {
  std::vector<std::string> sums;
  for (const std::string& name : fileNames)
    ForEachGroupFolder(name, [&sums](const std::string& path) {
      // A name adds up to four sums, and none where no file can be read, so positions in the
      // result do not match those of the names.
      if (const auto data = Files::Read(AddExtensionOfAssetEncode(path))) sums.push_back(Convert::BytesToMD5(*data));
    });
  return sums;
}

void AssetFile::DeleteAssetDirectoryInFiles(std::string_view directoryName) {
  ForEachGroupFolder(directoryName, [](const std::string& folder) {
    // The search starts behind the separator, and a further slash means a subfolder, whose files
    // stay. For the folder "/c/12", "/c/12/34.zqef" is deleted and "/c/12/7/34.zqef" is kept.
    for (const std::string& path : Files::List(folder))
      if (path.find('/', folder.size() + 1) == path.npos) Files::Delete(path);
  });
}

void AssetFile::DeleteAssetDirectories(std::string_view directoryName) {
  // Unlike DeleteAssetDirectoryInFiles, this takes the subfolders along.
  ForEachGroupFolder(directoryName, [](const std::string& folder) { Files::DeleteFolder(folder); });
}

void AssetFile::DeleteAssetDirectory(std::string_view directoryName) {
  Files::DeleteFolder(GetTemporaryCacheDirectoryName(true) + MakeHashCodeFileName(directoryName));
}

}  // namespace Orvane
