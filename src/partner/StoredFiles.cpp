/*
 * Reads and replaces whole files, turning the engine's failure results into exceptions. A name
 * that PathInside refuses travels on as an empty path, which Write rejects before it touches the
 * disk.
 */
#include "partner/StoredFiles.h"

#include "engine/ContentFolder.h"
#include "engine/Files.h"

namespace KvSystem::StoredFiles {

std::string PathInside(std::string_view folder, std::string_view name, std::string_view extension) {
  if (!engine::IsContentName(name)) return {};
  return std::string(folder).append(name).append(extension);
}

std::vector<uint8_t> Read(const std::string& path) {
  auto data = engine::Files::Read(path);
  if (!data) throw std::runtime_error("cannot read " + path);
  return std::move(*data);
}

void Write(const std::string& path, std::span<const uint8_t> data) {
  // Its temporary file would land in the working folder.
  if (path.empty()) throw std::runtime_error("a file name leads out of its folder");
  // For "saves/a.json" this creates "saves"; a path without a slash skips the step.
  if (const size_t slash = path.rfind('/'); slash != path.npos) engine::Files::CreateFolder(path.substr(0, slash));
  if (!engine::Files::Replace(path, data)) throw std::runtime_error("cannot write " + path);
}

void Write(const std::string& path, std::string_view text) {
  Write(path, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

}  // namespace KvSystem::StoredFiles
