#pragma once

#include <chrono>
#include <cstdint>
#include <fstream>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Files and folders. A failure is a result, never an exception, and everything may be called from any thread.
namespace engine::Files {

/// Nothing when the file is missing or cannot be read.
std::optional<std::vector<uint8_t>> Read(const std::string& path);
std::optional<std::string> ReadText(const std::string& path);

/// Creates the file or overwrites it, in a folder that exists.
bool Write(const std::string& path, std::span<const uint8_t> data);
bool Write(const std::string& path, std::string_view text);
/// Writes a file that is on the disk when this returns, such as one that is about to take another's place.
bool WriteThrough(const std::string& path, std::span<const uint8_t> data);
/// Adds to the file's end, and on the disk as well.
bool Append(const std::string& path, std::string_view text);
/// Writes through a temporary file: whatever happens meanwhile, the old or the new content is there, and whole.
bool Replace(const std::string& path, std::span<const uint8_t> data);
bool Replace(const std::string& path, std::string_view text);

bool Exists(const std::string& path);  ///< a file
bool ExistsFolder(const std::string& path);
/// Both fail when the source is missing or something stands at the target. Moving takes folders too.
bool Copy(const std::string& from, const std::string& to);
bool Move(const std::string& from, const std::string& to);
/// False when there was no such file. A read-only mark does not protect it.
bool Delete(const std::string& path);

/// With its missing parents; false when it exists already or cannot be made.
bool CreateFolder(const std::string& path);
/// With everything in it, read-only or not; false when it is missing or something could not be deleted.
bool DeleteFolder(const std::string& path);
/// The full paths of all files below a folder by name, those of a folder before those of its subfolders.
std::vector<std::string> List(const std::string& folder);

std::optional<std::chrono::system_clock::time_point> CreationTime(const std::string& path);
bool IsHidden(const std::string& path);  ///< its name starts with a dot
bool IsReadOnly(const std::string& path);
bool SetReadOnly(const std::string& path, bool readOnly);

/// A file that is read piece by piece.
class Stream {
 public:
  static std::optional<Stream> Open(const std::string& path);

  int64_t length() const { return f_length; }
  int64_t position() const { return f_position; }
  /// False, and nothing moved, outside the file. Its very end is inside.
  bool Seek(int64_t position);
  /// Fills the target as far as the file goes; answers how much that was.
  size_t Read(std::span<uint8_t> target);

 private:
  std::ifstream f_stream;
  int64_t f_length = 0;
  int64_t f_position = 0;
};

/// The three folders of the game, without a slash at their end. Saves and caches lie beside the persistent folder,
/// in the game's own root above it; the streaming folder is the shipped, read-only content.
const std::string& PersistentFolder();
std::string StreamingFolder();
std::string WorkingFolder();
/// Before anything is saved: tests and headless runs use a root of their own. Made with the persistent folder in it.
void SetRootFolder(const std::string& root);

}  // namespace engine::Files
