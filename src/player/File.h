#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// The local files of the game. They lie in the application's own root, beside the persistent folder. A write fills a
/// temporary file first and swaps it in; a read completes a swap that was cut off. Failures are results, never errors.
class File {
 public:
  static constexpr std::string_view DOCUMENT_DIRECTORY_NAME = "files/";
  static constexpr std::string_view CACHE_DIRECTORY_NAME = "cache/";
  static constexpr std::string_view DOCUMENT_DIRECTORY_NAME_OLD = "Documents/";
  static constexpr std::string_view TEMP_FILE_NAME_PREFIX = "_";
  static constexpr std::string_view COPY_FILE_NAME_PREFIX = "__";

  static std::string PERSISTENT_DIRECTORY_NAME();
  static std::string STREAMING_ASSETS_DIRECTORY_NAME();

  /// Relative folders lie below the root, absolute ones are used as they stand. Folder names end in "/".
  enum class DirectoryPathType : int32_t { Relative, Absolute };

  /// A size of -1 is the whole buffer.
  static bool Write(std::string_view fileName, std::string_view directoryName, std::span<const uint8_t> buffer, int32_t size = -1,
                    DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static bool WriteText(std::string_view fileName, std::string_view directoryName, std::string_view text,
                        DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  /// Nothing when the file is missing, empty or unreadable.
  static std::optional<std::vector<uint8_t>> Read(std::string_view fileName, std::string_view directoryName,
                                                  DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static std::string ReadText(std::string_view fileName, std::string_view directoryName,
                              DirectoryPathType directoryPathType = DirectoryPathType::Relative);

  static bool Delete(std::string_view fileName, std::string_view directoryName,
                     DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  /// Neither replaces a file that stands at the destination.
  static bool Copy(std::string_view sourceFileName, std::string_view sourceDirectoryName, std::string_view destinationFileName,
                   std::string_view destinationDirectoryName, DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static bool Move(std::string_view sourceFileName, std::string_view sourceDirectoryName, std::string_view destinationFileName,
                   std::string_view destinationDirectoryName, DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static bool Exists(std::string_view fileName, std::string_view directoryName,
                     DirectoryPathType directoryPathType = DirectoryPathType::Relative);

  static bool CreateDirectory(std::string_view directoryName, DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static bool DeleteDirectory(std::string_view directoryName, DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  static bool ExistsDirectory(std::string_view directoryName, DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  /// Full paths, subfolders included.
  static std::vector<std::string> GetAllFilesInDirectory(std::string_view directoryName,
                                                         DirectoryPathType directoryPathType = DirectoryPathType::Relative);

  static std::string GetFilePath(std::string_view fileName, std::string_view directoryName,
                                 DirectoryPathType directoryPathType = DirectoryPathType::Relative);
  /// The application's root.
  static std::string GetCurrentDirectory();
  /// Local time as "yyyy/MM/dd HH:mm:ss"; empty for a missing file.
  static std::string GetCreationTime(std::string_view fileName, std::string_view directoryName);
  /// Full paths. What is missing counts as hidden.
  static bool IsHiddenFile(const std::string& fileName);
  static bool IsHiddenDirectory(const std::string& fileName);

  static void SwapTempFile(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType);
  static void RestoreTempFile(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType);
};

}  // namespace Orvane
