/*
 * File access for the game on top of POSIX and std::filesystem, with failures told by the return
 * value. Reading goes through `Stream`. Writing comes in three strengths: `Write` hands the data
 * to the system, `WriteThrough` and `Append` also wait for the disk, and `Replace` fills a
 * temporary file and renames it over the target. Two things are shared by the whole process: the
 * names of temporary files in use, and the persistent folder, which `SetRootFolder` or else the
 * first call of `PersistentFolder` decides.
 */
#include "engine/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <set>

#include "engine/ContentFolder.h"

namespace engine::Files {

namespace fs = std::filesystem;

namespace {

// The length is taken when the file is opened. If it has shrunk since, the result is nothing
// rather than a part. An empty file gives an empty container, which is not a failure.
template <class Container>
std::optional<Container> ReadWhole(const std::string& path) {
  auto stream = Stream::Open(path);
  if (!stream) return std::nullopt;
  Container content(static_cast<size_t>(stream->length()), 0);
  const size_t read = stream->Read({reinterpret_cast<uint8_t*>(content.data()), content.size()});
  if (read != content.size()) return std::nullopt;
  return content;
}

std::span<const uint8_t> Bytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Files of a folder come before those of its subfolders, each group sorted: a.txt, z.txt, then
// b/c.txt. A folder that cannot be opened adds nothing.
void ListInto(const fs::path& folder, std::vector<std::string>& files) {
  std::error_code error;
  std::vector<fs::path> subfolders;
  const size_t first = files.size();
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    std::error_code ignored;
    // A link to a folder may lead back up.
    if (!entry->is_directory(ignored)) files.push_back(entry->path().string());
    else if (!entry->is_symlink(ignored)) subfolders.push_back(entry->path());
  }
  // Sorts only what this call has added; entries before `first` belong to folders already done.
  std::sort(files.begin() + static_cast<ptrdiff_t>(first), files.end());
  std::ranges::sort(subfolders);
  for (const auto& subfolder : subfolders) ListInto(subfolder, files);
}

}  // namespace

std::optional<std::vector<uint8_t>> Read(const std::string& path) { return ReadWhole<std::vector<uint8_t>>(path); }
std::optional<std::string> ReadText(const std::string& path) { return ReadWhole<std::string>(path); }

namespace {
// `Cache` survives the end of the process but not a power cut; `Disk` waits until the device has
// the data.
enum class Reach { Cache, Disk };

// `mode` decides between O_TRUNC and O_APPEND. New files are for their owner alone, while existing
// ones keep their permissions. A failure can leave part of the data in the file.
bool WriteInto(const std::string& path, int mode, std::span<const uint8_t> data, Reach reach) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | mode, 0600);
  if (file < 0) return false;
  while (!data.empty()) {
    // May take less than it was offered: of 10 bytes 6 may be written, and the next round offers
    // the other 4.
    const ssize_t written = write(file, data.data(), data.size());
    // A signal came before anything was written, so the same bytes are offered again.
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) break;
    data = data.subspan(static_cast<size_t>(written));
  }
  const bool kept = reach == Reach::Cache || fdatasync(file) == 0;
  // `close` stands first so that the descriptor is released even after a failure. Some file
  // systems report write errors only here. Data left over means that the loop gave up.
  return close(file) == 0 && kept && data.empty();
}
}  // namespace

bool Write(const std::string& path, std::span<const uint8_t> data) { return WriteInto(path, O_TRUNC, data, Reach::Cache); }
bool WriteThrough(const std::string& path, std::span<const uint8_t> data) { return WriteInto(path, O_TRUNC, data, Reach::Disk); }
bool Append(const std::string& path, std::string_view text) { return WriteInto(path, O_APPEND, Bytes(text), Reach::Disk); }
bool Write(const std::string& path, std::string_view text) { return Write(path, Bytes(text)); }

namespace {

/// Beside a file, and written by nobody else at present. The next write takes over what one that was cut off has left
/// there: remains do not add up.
class TemporaryFile {
 public:
  // The first writer of "save" gets "save.new", and a second one at the same time "save.new+".
  // Only writers within this process are known here.
  explicit TemporaryFile(const std::string& path) : name(path + ".new") {
    std::lock_guard lock(f_lock);
    while (!f_inUse.insert(name).second) name += '+';
  }
  // Releases the name only; the file itself has been renamed or unlinked by `Replace` before.
  ~TemporaryFile() {
    std::lock_guard lock(f_lock);
    f_inUse.erase(name);
  }

  std::string name;

 private:
  inline static std::mutex f_lock;
  inline static std::set<std::string> f_inUse;
};

}  // namespace

// Readers find either the old content or the new, never a mixture, since a rename within one
// folder swaps the file in one step. The new file has the permissions of a new file, not those of
// the old one.
bool Replace(const std::string& path, std::span<const uint8_t> data) {
  // Needed because a rename asks for the rights of the folder and would replace a write-protected
  // file without complaint.
  if (IsReadOnly(path)) return false;
  const TemporaryFile temporary(path);
  // The data must be on disk before the rename; otherwise a power cut could leave the final name
  // on an empty or partial file.
  if (WriteThrough(temporary.name, data) && std::rename(temporary.name.c_str(), path.c_str()) == 0) return true;
  unlink(temporary.name.c_str());
  return false;
}
bool Replace(const std::string& path, std::string_view text) { return Replace(path, Bytes(text)); }

bool Exists(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

bool ExistsFolder(const std::string& path) {
  std::error_code error;
  return fs::is_directory(path, error);
}

// Fails when `to` exists, as `copy_file` does not overwrite unless told to.
bool Copy(const std::string& from, const std::string& to) {
  std::error_code error;
  return fs::copy_file(from, to, error) && !error;
}

bool Move(const std::string& from, const std::string& to) {
  if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return true;
  std::error_code error;
  // The two paths lie on different file systems. The source goes only after a complete copy; if
  // deleting it fails, the result is false and both files exist.
  if (errno == EXDEV) return Copy(from, to) && Delete(from);
  // Some file systems know no rename that spares its target.
  if (errno != EINVAL || fs::symlink_status(to, error).type() != fs::file_type::not_found) return false;
  // A plain rename would overwrite its target, hence the look at `to` beforehand.
  return std::rename(from.c_str(), to.c_str()) == 0;
}

// Removes files and links, but no folders.
bool Delete(const std::string& path) { return unlink(path.c_str()) == 0; }

bool CreateFolder(const std::string& path) {
  std::error_code error;
  // With a slash at its end a path names nothing that could be made.
  const fs::path folder = path.ends_with('/') ? fs::path(path).parent_path() : fs::path(path);
  // True only when something was made: for a folder that already exists `create_directories`
  // returns false without an error.
  return fs::create_directories(folder, error) && !error;
}

bool DeleteFolder(const std::string& path) {
  std::error_code error;
  // Looks at the path itself, so a link to a folder is refused and its target stays untouched.
  if (!fs::is_directory(fs::symlink_status(path, error))) return false;
  // What protects a file here is its folder's mark, not its own.
  fs::permissions(path, fs::perms::owner_all, fs::perm_options::add, error);
  // Each folder gets its rights before `increment` steps into it, which could not be opened
  // otherwise.
  for (fs::recursive_directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
    std::error_code ignored;
    if (entry->is_directory(ignored) && !entry->is_symlink(ignored))
      fs::permissions(entry->path(), fs::perms::owner_all, fs::perm_options::add, ignored);
  }
  // Sets `error` anew, so troubles while changing permissions do not count if the removal
  // succeeds.
  fs::remove_all(path, error);
  return !error;
}

std::vector<std::string> List(const std::string& folder) {
  std::vector<std::string> files;
  ListInto(folder, files);
  return files;
}

std::optional<std::chrono::system_clock::time_point> CreationTime(const std::string& path) {
  struct statx facts;
  if (statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME | STATX_MTIME, &facts) != 0) return std::nullopt;
  // Not every file system records a time of birth. `stx_mask` tells whether it was filled in; if
  // not, the last modification stands in for it.
  const auto& time = facts.stx_mask & STATX_BTIME ? facts.stx_btime : facts.stx_mtime;
  using namespace std::chrono;
  return system_clock::time_point(duration_cast<system_clock::duration>(seconds(time.tv_sec) + nanoseconds(time.tv_nsec)));
}

bool IsHidden(const std::string& path) {
  fs::path name(path);
  // "a/.b/" has an empty last part, so its parent "a/.b" is examined. Only the last name counts: a
  // plain file within a hidden folder is not hidden.
  if (!name.has_filename()) name = name.parent_path();
  return name.filename().string().starts_with('.');
}

// Looks at the owner's write bit, not at whether this process could write. A missing file is not
// read-only, which lets `Replace` create new ones.
bool IsReadOnly(const std::string& path) {
  struct stat facts;
  return stat(path.c_str(), &facts) == 0 && !(facts.st_mode & S_IWUSR);
}

// Not symmetrical: protecting takes the write bit from everybody, lifting it gives it back to the
// owner alone. 0664 becomes 0444 and then 0644.
bool SetReadOnly(const std::string& path, bool readOnly) {
  std::error_code error;
  fs::permissions(path,
                  readOnly ? fs::perms::owner_write | fs::perms::group_write | fs::perms::others_write : fs::perms::owner_write,
                  readOnly ? fs::perm_options::remove : fs::perm_options::add, error);
  return !error;
}

std::optional<Stream> Stream::Open(const std::string& path) {
  std::error_code error;
  if (!fs::is_regular_file(path, error)) return std::nullopt;
  Stream stream;
  stream.f_length = static_cast<int64_t>(fs::file_size(path, error));
  stream.f_stream.open(path, std::ios::binary);
  if (error || !stream.f_stream) return std::nullopt;
  return stream;
}

bool Stream::Seek(int64_t position) {
  // The very end is a valid position, from which `Read` returns 0.
  if (position < 0 || position > f_length) return false;
  // A read that ran into the end leaves the stream in a failed state, in which `seekg` would do
  // nothing.
  f_stream.clear();
  if (!f_stream.seekg(position)) return false;
  f_position = position;
  return true;
}

size_t Stream::Read(std::span<uint8_t> target) {
  f_stream.read(reinterpret_cast<char*>(target.data()), std::streamsize(target.size()));
  const size_t read = static_cast<size_t>(f_stream.gcount());
  f_position += static_cast<int64_t>(read);
  return read;
}

namespace {

std::string& Persistent() {
  static std::string folder;
  return folder;
}

std::string UserFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  // A variable that is set but empty counts as missing, or the path would begin at the root.
  if (data && *data) return data;
  const char* home = std::getenv("HOME");
  if (home && *home) return std::string(home) + "/.local/share";
  // Services and containers may start the game without it. Folders that everybody may write to are no place for saves.
  const passwd* user = getpwuid(getuid());
  return std::string(user && user->pw_dir ? user->pw_dir : "") + "/.local/share";
}

}  // namespace

// The reference is to the shared string itself, so a later `SetRootFolder` changes what holders of
// it see.
const std::string& PersistentFolder() {
  static std::once_flag once;
  std::call_once(once, [] {
    if (Persistent().empty()) SetRootFolder(UserFolder() + "/soccer");
  });
  return Persistent();
}

// Takes no lock, so it belongs before the time when other threads ask for the folder.
void SetRootFolder(const std::string& root) {
  Persistent() = root + "/persistent";
  CreateFolder(Persistent());
  // Nobody else on this machine reads what players own.
  std::error_code error;
  // Replaces all permission bits, so a folder that existed before with wider access is narrowed
  // too.
  fs::permissions(Persistent(), fs::perms::owner_all, error);
}

std::string StreamingFolder() {
  const std::string& content = ContentFolder();
  // Cuts the last character whatever it is, and so relies on `ContentFolder()` ending in a
  // separator.
  return content.substr(0, content.size() - 1);
}

std::string WorkingFolder() {
  std::error_code error;
  return fs::current_path(error).string();
}

}  // namespace engine::Files
