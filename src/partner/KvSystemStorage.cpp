/*
 * Builds paths below the download root and moves, lists or deletes folders through the engine's
 * file functions.
 */
#include "partner/KvSystemStorage.h"

#include <filesystem>

#include "engine/Files.h"

namespace KvSystem {

std::string KvSystemStorage::PathForDownload() { return engine::Files::PersistentFolder() + "/KvSystemDownload/"; }

bool KvSystemStorage::DeleteAll(const std::string& targetDirectoryPath) {
  return !engine::Files::ExistsFolder(targetDirectoryPath) || engine::Files::DeleteFolder(targetDirectoryPath);
}

bool KvSystemStorage::MoveAllToDownloadPath(const std::string& beforeDataPath, const std::string& subRelativePath) {
  const auto target = std::filesystem::path(PathForDownload()) / subRelativePath;
  // Only the parent is made, since a folder created at the target itself would stand in the way of
  // the move.
  engine::Files::CreateFolder(target.parent_path());
  return engine::Files::Move(beforeDataPath, target);
}

std::vector<std::string> KvSystemStorage::GetAllFilesInPath(const std::string& path) { return engine::Files::List(path); }

std::vector<std::string> KvSystemStorage::DryRunMoveAllToDownloadPath(const std::string& beforeDataPath,
                                                                      const std::string& subRelativePath) {
  auto files = GetAllFilesInPath(beforeDataPath);
  const auto target = std::filesystem::path(PathForDownload()) / subRelativePath;
  // The part below the source folder is kept: with beforeDataPath "/old" and subRelativePath "a",
  // "/old/x/y.bin" becomes "a/x/y.bin" below the download root.
  for (auto& file : files) file = target / std::filesystem::path(file).lexically_relative(beforeDataPath);
  return files;
}

}  // namespace KvSystem
