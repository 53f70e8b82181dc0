#pragma once
#include <string>
#include <vector>

namespace KvSystem {

/// The root folder of all that the framework downloads.
class KvSystemStorage {
 public:
  static std::string PathForDownload();  ///< with a slash at its end

  /// With everything in it, read-only or not. False when something stays; a folder that is missing is no failure.
  static bool DeleteAll(const std::string& targetDirectoryPath);
  /// Moves a folder below the root. False, and nothing moved, when something stands there already.
  static bool MoveAllToDownloadPath(const std::string& beforeDataPath, const std::string& subRelativePath);
  static std::vector<std::string> GetAllFilesInPath(const std::string& path);
  /// Where the files would lie after that move.
  static std::vector<std::string> DryRunMoveAllToDownloadPath(const std::string& beforeDataPath,
                                                              const std::string& subRelativePath);
};

}  // namespace KvSystem
