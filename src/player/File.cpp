/*
 * Keeps local files recoverable across interrupted writes. A write fills a temporary name, then
 * swaps it in while the old file waits under a copy name, and counts as done once the temporary
 * name is gone. Reads and writes first call RestoreTempFile, which finishes or undoes a swap that
 * stopped halfway. No state is held in memory: which of the three names exist on disk tells how
 * far a swap got.
 */
#include "player/File.h"

#include "engine/Files.h"

#include <ctime>

namespace Files = engine::Files;

namespace Orvane {

namespace {

/// The three names that take part in a write.
struct Names {
  std::string file, temp, copy;

  // For "save" in "files/" the names are "save", "_save" and "__save", all in one folder. A file
  // that a caller itself names "_save" would thus be taken for the temporary one of "save".
  Names(std::string_view fileName, std::string_view directoryName, File::DirectoryPathType type) {
    const std::string folder = File::GetFilePath({}, directoryName, type);
    file = folder + std::string(fileName);
    temp = folder + std::string(File::TEMP_FILE_NAME_PREFIX) + std::string(fileName);
    copy = folder + std::string(File::COPY_FILE_NAME_PREFIX) + std::string(fileName);
  }
};

}  // namespace

std::string File::PERSISTENT_DIRECTORY_NAME() { return Files::PersistentFolder(); }
std::string File::STREAMING_ASSETS_DIRECTORY_NAME() { return Files::StreamingFolder(); }
std::string File::GetCurrentDirectory() { return Files::PersistentFolder() + "/../"; }

// Joins by plain appending, so the folder name must bring its own "/". Relative "cache/" and "a"
// give the persistent folder followed by "/../cache/a". An empty file name gives the path of the
// folder itself, which the folder methods rely on.
std::string File::GetFilePath(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  std::string path = directoryPathType == DirectoryPathType::Relative ? GetCurrentDirectory() : std::string();
  return path.append(directoryName).append(fileName);
}

bool File::Write(std::string_view fileName, std::string_view directoryName, std::span<const uint8_t> buffer, int32_t size,
                 DirectoryPathType directoryPathType) {
  // A span must not be cut beyond its end, hence the minimum: size 10 on a buffer of 4 bytes
  // writes 4.
  if (size >= 0) buffer = buffer.first(std::min(buffer.size(), static_cast<size_t>(size)));
  const Names names(fileName, directoryName, directoryPathType);
  if (!ExistsDirectory(directoryName, directoryPathType)) CreateDirectory(directoryName, directoryPathType);
  // A swap that was cut off may have left the only whole content under the temporary name.
  RestoreTempFile(fileName, directoryName, directoryPathType);
  if (!Files::WriteThrough(names.temp, buffer)) return false;
  SwapTempFile(fileName, directoryName, directoryPathType);
  // SwapTempFile reports nothing, so a temporary file that is still there means that a move
  // failed. If it was the second move, a later restore can still bring in the new content despite
  // the false returned here.
  return !Files::Exists(names.temp);
}

bool File::WriteText(std::string_view fileName, std::string_view directoryName, std::string_view text,
                     DirectoryPathType directoryPathType) {
  return Write(fileName, directoryName, {reinterpret_cast<const uint8_t*>(text.data()), text.size()}, -1, directoryPathType);
}

// At every moment of the swap either the old or the new content can be found again under one of the three names.
void File::SwapTempFile(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  const Names names(fileName, directoryName, directoryPathType);
  if (!Files::Exists(names.temp)) return;
  if (Files::Exists(names.file)) {
    // An older copy has to go to free its name. The current file is still in place, so stopping
    // here loses nothing.
    Files::Delete(names.copy);
    if (!Files::Move(names.file, names.copy)) return;
  }
  // The old content is dropped only once the new one stands under the real name.
  if (Files::Move(names.temp, names.file)) Files::Delete(names.copy);
}

void File::RestoreTempFile(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  const Names names(fileName, directoryName, directoryPathType);
  // Beside a real file the temporary one may be half written, so it is left for the next write to
  // overwrite.
  if (Files::Exists(names.file)) return;
  // The temporary file holds the newer content and wins over the copy. The copy goes back only
  // when it is all that is left.
  if (!Files::Exists(names.temp)) {
    if (Files::Exists(names.copy)) Files::Move(names.copy, names.file);
  } else if (Files::Move(names.temp, names.file)) {
    Files::Delete(names.copy);
  }
}

std::optional<std::vector<uint8_t>> File::Read(std::string_view fileName, std::string_view directoryName,
                                               DirectoryPathType directoryPathType) {
  RestoreTempFile(fileName, directoryName, directoryPathType);
  auto data = Files::Read(GetFilePath(fileName, directoryName, directoryPathType));
  if (data && data->empty()) data.reset();
  return data;
}

std::string File::ReadText(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  RestoreTempFile(fileName, directoryName, directoryPathType);
  return Files::ReadText(GetFilePath(fileName, directoryName, directoryPathType)).value_or(std::string());
}

bool File::Delete(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  // What a write that was cut off has left would take its place at the next read.
  const Names names(fileName, directoryName, directoryPathType);
  // The real file goes last. If the delete stops before that, the file is still there, while in
  // the other order RestoreTempFile could bring back a leftover.
  Files::Delete(names.temp);
  Files::Delete(names.copy);
  return Files::Delete(names.file);
}

bool File::Copy(std::string_view sourceFileName, std::string_view sourceDirectoryName, std::string_view destinationFileName,
                std::string_view destinationDirectoryName, DirectoryPathType directoryPathType) {
  return Files::Copy(GetFilePath(sourceFileName, sourceDirectoryName, directoryPathType),
                     GetFilePath(destinationFileName, destinationDirectoryName, directoryPathType));
}

bool File::Move(std::string_view sourceFileName, std::string_view sourceDirectoryName, std::string_view destinationFileName,
                std::string_view destinationDirectoryName, DirectoryPathType directoryPathType) {
  const std::string from = GetFilePath(sourceFileName, sourceDirectoryName, directoryPathType);
  const std::string to = GetFilePath(destinationFileName, destinationDirectoryName, directoryPathType);
  // Equal paths succeed without a look at the disk, even when no such file exists.
  if (from == to) return true;
  if (!Files::Exists(from)) return false;
  CreateDirectory(destinationDirectoryName, directoryPathType);
  return Files::Move(from, to);
}

bool File::Exists(std::string_view fileName, std::string_view directoryName, DirectoryPathType directoryPathType) {
  // A file whose swap stopped halfway is not found here until a read or a write has restored it.
  return Files::Exists(GetFilePath(fileName, directoryName, directoryPathType));
}

bool File::CreateDirectory(std::string_view directoryName, DirectoryPathType directoryPathType) {
  return Files::CreateFolder(GetFilePath({}, directoryName, directoryPathType));
}

bool File::DeleteDirectory(std::string_view directoryName, DirectoryPathType directoryPathType) {
  return Files::DeleteFolder(GetFilePath({}, directoryName, directoryPathType));
}

bool File::ExistsDirectory(std::string_view directoryName, DirectoryPathType directoryPathType) {
  return Files::ExistsFolder(GetFilePath({}, directoryName, directoryPathType));
}

std::vector<std::string> File::GetAllFilesInDirectory(std::string_view directoryName, DirectoryPathType directoryPathType) {
  return Files::List(GetFilePath({}, directoryName, directoryPathType));
}

std::string File::GetCreationTime(std::string_view fileName, std::string_view directoryName) {
  const auto created = Files::CreationTime(GetFilePath(fileName, directoryName));
  if (!created) return {};
  const std::time_t seconds = std::chrono::system_clock::to_time_t(*created);
  std::tm local{};
  localtime_r(&seconds, &local);
  char text[32];
  // strftime returns the length without the terminator, 19 for a four-digit year, or 0 if the text
  // did not fit, which gives an empty string.
  return std::string(text, std::strftime(text, sizeof text, "%Y/%m/%d %H:%M:%S", &local));
}

bool File::IsHiddenFile(const std::string& fileName) {
  // ".DS_Store" matches anywhere in the path, and a read-only file counts as hidden too.
  return !Files::Exists(fileName) || fileName.find(".DS_Store") != fileName.npos || Files::IsHidden(fileName) ||
         Files::IsReadOnly(fileName);
}

bool File::IsHiddenDirectory(const std::string& fileName) {
  return !Files::ExistsFolder(fileName) || Files::IsHidden(fileName) || Files::IsReadOnly(fileName);
}

}  // namespace Orvane
