#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <span>
#include <system_error>
#include <vector>

/// What a tool makes of content/. A game that runs meanwhile never finds one of these files missing or half written, and what
/// has not changed keeps its time.
class MadeFiles {
 public:
  using Path = std::filesystem::path;

  /// False where it cannot be written.
  bool Put(const Path& file, std::span<const uint8_t> bytes) {
    f_files.insert(file.lexically_normal());
    if (Holds(file, bytes)) return true;
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    Path part = file;
    part += ".part";
    std::ofstream out(part, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
    out.close();
    if (!out) return false;
    std::filesystem::rename(part, file, error);
    return !error;
  }

  /// Takes away what earlier runs have left in a folder of which `isOwn` says that it comes from this tool.
  template <class Test>
  void RemoveOthers(const Path& folder, Test isOwn) const {
    if (!std::filesystem::exists(folder)) return;
    std::vector<Path> others;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
      if (entry.is_regular_file() && isOwn(entry.path()) && !f_files.contains(entry.path().lexically_normal()))
        others.push_back(entry.path());
    for (const Path& other : others) std::filesystem::remove(other);
  }
  void RemoveOthers(const Path& folder) const {
    RemoveOthers(folder, [](const Path&) { return true; });
  }

 private:
  static bool Holds(const Path& file, std::span<const uint8_t> bytes) {
    std::ifstream in(file, std::ios::binary);
    return in && std::ranges::equal(std::vector<char>{std::istreambuf_iterator<char>(in), {}}, bytes, {},
                                    [](char byte) { return static_cast<uint8_t>(byte); });
  }

  std::set<Path> f_files;
};
