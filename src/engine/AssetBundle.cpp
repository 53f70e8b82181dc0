/*
 * Packs files into one block of bytes and serves them from it again. The loaders wrap their source
 * in a ReadStream and meet in LoadFromStream, which checks it, reads the directory and registers
 * the bundle as a content layer. The layer and ReadFile both go through FindFile, which seeks in
 * the one shared stream. LoadAsset asks f_resources first, falls back to the raw file, and records
 * what it hands out in f_loaded so that Unload can destroy it.
 */
#include "engine/AssetBundle.h"

#include "engine/Bytes.h"
#include "engine/ContentFolder.h"
#include "engine/Resources.h"
#include "engine/World.h"

#include <zlib.h>

namespace engine {

// "SBDL", the number of files, then for each the lengths of its name and its content, and the name. The contents follow
// in the same order. Numbers are little-endian.
namespace {

// Written little-endian, the bytes are 53 42 44 4C, the letters "SBDL".
constexpr uint32_t MAGIC = 0x4C444253;
constexpr int64_t LENGTH_IN_MEMORY = 262144;

class MemoryStream final : public ReadStream {
 public:
  explicit MemoryStream(std::vector<uint8_t> bytes) : f_bytes(std::move(bytes)) {}
  int64_t length() const override { return static_cast<int64_t>(f_bytes.size()); }
  int64_t position() const override { return f_position; }
  // The end itself is a valid position. A refused seek leaves the position as it was, so it stays
  // within 0 and length(), which Read needs for its subtraction.
  bool Seek(int64_t position) override {
    if (position < 0 || position > length()) return false;
    f_position = position;
    return true;
  }
  // With 10 bytes, position 8 and a target of 4 this copies 2. At the end it answers 0, which ends
  // the loop in ChecksumOf.
  size_t Read(std::span<uint8_t> target) override {
    const size_t count = std::min(target.size(), static_cast<size_t>(length() - f_position));
    std::copy_n(f_bytes.begin() + f_position, count, target.begin());
    f_position += static_cast<int64_t>(count);
    return count;
  }

 private:
  std::vector<uint8_t> f_bytes;
  int64_t f_position = 0;
};

/// The part of a file behind an offset.
class FileStream final : public ReadStream {
 public:
  // Seeks at once, since position() subtracts the offset and would otherwise start below 0.
  FileStream(Files::Stream stream, int64_t offset) : f_stream(std::move(stream)), f_offset(offset) { f_stream.Seek(offset); }
  int64_t length() const override { return f_stream.length() - f_offset; }
  int64_t position() const override { return f_stream.position() - f_offset; }
  // The range is checked before the offset is added, so no seek lands in the bytes ahead of the
  // bundle.
  bool Seek(int64_t position) override { return position >= 0 && position <= length() && f_stream.Seek(position + f_offset); }
  size_t Read(std::span<uint8_t> target) override { return f_stream.Read(target); }

 private:
  Files::Stream f_stream;
  int64_t f_offset;
};

uint32_t ChecksumOf(ReadStream& stream) {
  uLong crc = crc32(0, nullptr, 0);
  std::vector<uint8_t> chunk(65536);
  while (const size_t count = stream.Read(chunk)) crc = crc32(crc, chunk.data(), uInt(count));
  // ReadDirectory reads from wherever the stream stands, so it has to be back at the start.
  stream.Seek(0);
  return static_cast<uint32_t>(crc);
}

/// "Menus/shop.picture.json" is the asset "Menus/shop".
std::string_view PathOf(std::string_view fileName) { return fileName.substr(0, fileName.find('.', fileName.rfind('/') + 1)); }

}  // namespace

std::shared_ptr<AssetBundle> AssetBundle::LoadFromStream(std::unique_ptr<ReadStream> stream, uint32_t crc) {
  if (!stream || (crc != 0 && ChecksumOf(*stream) != crc)) return nullptr;
  // A match has hundreds open, nearly as many as a process may have files. Only large ones are read piece by piece.
  if (const int64_t length = stream->length(); length <= LENGTH_IN_MEMORY) {
    std::vector<uint8_t> bytes(static_cast<size_t>(std::max<int64_t>(length, 0)));
    // A stream that gives less than its length leaves a shorter copy, and the directory is then
    // checked against what really arrived.
    bytes.resize(stream->Read(bytes));
    stream = std::make_unique<MemoryStream>(std::move(bytes));
  }
  auto bundle = std::make_shared<AssetBundle>();
  bundle->f_stream = std::move(stream);
  if (!bundle->ReadDirectory()) return nullptr;
  // The callback holds a plain pointer: a shared one would keep the bundle alive through its own
  // layer, and the destructor that removes the layer would not run. Registering comes after
  // ReadDirectory, so a refused bundle has no layer to take back.
  bundle->f_layer = AddContentLayer([bundle = bundle.get()](std::string_view fileName, std::string* content) {
    return bundle->FindFile(fileName, content);
  });
  return bundle;
}

std::shared_ptr<AssetBundle> AssetBundle::LoadFromMemory(std::vector<uint8_t> bytes, uint32_t crc) {
  return LoadFromStream(std::make_unique<MemoryStream>(std::move(bytes)), crc);
}

std::shared_ptr<AssetBundle> AssetBundle::LoadFromFile(const std::string& path, uint32_t crc, uint64_t offset) {
  auto stream = Files::Stream::Open(path);
  // Compared as unsigned before the cast, so a huge offset is refused instead of turning negative.
  if (!stream || offset > static_cast<uint64_t>(stream->length())) return nullptr;
  return LoadFromStream(std::make_unique<FileStream>(std::move(*stream), static_cast<int64_t>(offset)), crc);
}

AssetBundle::AssetBundle() : f_resources(std::make_unique<Resources>()) {}
// The layer's callback points at this object and must go with it; the loaded assets stay usable.
AssetBundle::~AssetBundle() { Unload(false); }

// Offsets are not stored but summed up from the end of the directory. Two files with names of 4
// letters and contents of 10 and 20 bytes have a directory of 8 + 2 * 16 = 40 bytes, so they start
// at 40 and 50. No files at all is still a valid bundle.
bool AssetBundle::ReadDirectory() {
  if (ReadNumber<uint32_t>(*f_stream) != MAGIC) return false;
  const auto count = ReadNumber<uint32_t>(*f_stream);
  if (!count) return false;
  for (uint32_t i = 0; i < *count; ++i) {
    const auto nameLength = ReadNumber<uint32_t>(*f_stream);
    const auto size = ReadNumber<uint64_t>(*f_stream);
    // The name must fit into what is left of the stream before memory is set aside for it.
    if (!size || *nameLength > static_cast<uint64_t>(f_stream->length() - f_stream->position())) return false;
    Entry entry{.name = std::string(*nameLength, '\0'), .size = *size};
    if (f_stream->Read({reinterpret_cast<uint8_t*>(entry.name.data()), *nameLength}) != *nameLength) return false;
    f_entries.push_back(std::move(entry));
  }
  uint64_t offset = static_cast<uint64_t>(f_stream->position());
  for (Entry& entry : f_entries) {
    // Subtracting from the length avoids the sum offset + size, which could overflow with a large
    // stored size. The offset never passes the length, so the difference does not wrap.
    if (entry.size > static_cast<uint64_t>(f_stream->length()) - offset) return false;
    entry.offset = offset;
    offset += entry.size;
  }
  return true;
}

// Two passes over the same files, because the whole directory comes before the first content.
// Field order and widths must match ReadDirectory.
std::vector<uint8_t> AssetBundle::Pack(std::span<const File> files) {
  ByteWriter writer;
  writer.Write(MAGIC);
  writer.Write(static_cast<uint32_t>(files.size()));
  for (const auto& [name, content] : files) {
    writer.Write(static_cast<uint32_t>(name.size()));
    writer.Write(static_cast<uint64_t>(content.size()));
    writer.Write(AsBytes(name));
  }
  for (const auto& [name, content] : files) writer.Write(AsBytes(content));
  return writer.Take();
}

std::vector<std::string> AssetBundle::fileNames() const {
  std::vector<std::string> names;
  for (const Entry& entry : f_entries) names.push_back(entry.name);
  return names;
}

// Without `content` it only tells whether the file is there and leaves the stream alone. Of two
// entries with one name the first counts. After Unload there are no entries, so the missing stream
// is not touched.
bool AssetBundle::FindFile(std::string_view fileName, std::string* content) {
  const auto entry = std::ranges::find_if(f_entries, [&](const Entry& each) { return each.name == fileName; });
  if (entry == f_entries.end() || !content) return entry != f_entries.end();
  content->resize(entry->size);
  return f_stream->Seek(static_cast<int64_t>(entry->offset)) &&
         f_stream->Read({reinterpret_cast<uint8_t*>(content->data()), content->size()}) == content->size();
}

std::optional<std::string> AssetBundle::ReadFile(std::string_view fileName) {
  std::string content;
  return FindFile(fileName, &content) ? std::optional(std::move(content)) : std::nullopt;
}

// "Menus/shop.picture.json" and "Menus/shop.png" give "Menus/shop" once, at the place of the
// first.
std::vector<std::string> AssetBundle::GetAllAssetNames() const {
  std::vector<std::string> pathes;
  for (const Entry& entry : f_entries)
    if (std::ranges::find(pathes, PathOf(entry.name)) == pathes.end()) pathes.emplace_back(PathOf(entry.name));
  return pathes;
}

std::shared_ptr<Asset> AssetBundle::LoadAsset(std::string_view path, const Accepts& accepts) {
  // Null is refused here, so `accepts` is not called with it.
  const Accepts wanted = [&](const std::shared_ptr<Asset>& asset) { return asset && (!accepts || accepts(asset)); };
  if (path.starts_with('/')) path.remove_prefix(1);
  const std::string_view name = PathOf(path);
  std::shared_ptr<Asset> asset;
  // "shop.png" is cut to "shop" and fits "Menus/shop" by its last part. A path that yields nothing
  // acceptable does not end the search; the next fitting one is tried.
  for (const std::string& each : GetAllAssetNames())
    if (!asset && (each == name || std::string_view(each).substr(each.rfind('/') + 1) == name))
      asset = f_resources->Find(each, wanted);
  if (!asset) {
    // Any file by its whole name, as text or bytes.
    if (auto content = ReadFile(path)) asset = std::make_shared<TextAsset>(std::move(*content));
    if (!wanted(asset)) return nullptr;
    asset->name = name.substr(name.rfind('/') + 1);
  }
  // Keeps the asset alive until Unload, even if the caller lets go of it. The same one may be
  // listed repeatedly, which Destroy allows.
  f_loaded.push_back(asset);
  return asset;
}

// Paths for which LoadAsset finds nothing acceptable are left out.
std::vector<std::shared_ptr<Asset>> AssetBundle::LoadAllAssets(const Accepts& accepts) {
  std::vector<std::shared_ptr<Asset>> assets;
  for (const std::string& path : GetAllAssetNames())
    if (auto asset = LoadAsset(path, accepts)) assets.push_back(std::move(asset));
  return assets;
}

void AssetBundle::Unload(bool unloadAllLoadedObjects) {
  if (unloadAllLoadedObjects)
    for (const auto& asset : f_loaded) asset->Destroy();
  f_loaded.clear();
  // The layer goes before the stream and entries that its callback reads. Setting f_layer to 0
  // lets the destructor call Unload again after an explicit one.
  if (f_layer != 0) RemoveContentLayer(std::exchange(f_layer, 0));
  f_stream = nullptr;
  f_entries.clear();
}

// Defined here so that the AssetRequest template in the header does without World.h.
int64_t detail::FrameNow() { return World::Current().clock().frameCount(); }

}  // namespace engine
