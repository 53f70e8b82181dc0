#pragma once

#include "engine/Asset.h"
#include "engine/Files.h"

#include <functional>

namespace engine {

/// Bytes that are read piece by piece from any place.
class ReadStream {
 public:
  virtual ~ReadStream() = default;
  virtual int64_t length() const = 0;
  virtual int64_t position() const = 0;
  virtual bool Seek(int64_t position) = 0;
  /// Fills the target as far as the stream goes; answers how much that was.
  virtual size_t Read(std::span<uint8_t> target) = 0;
};

/// Content files packed into one, which can be loaded as if they lay in the content folder. While a bundle is open its
/// files come before built-in ones of the same name, and before those of bundles opened earlier. What was loaded from it
/// outlives it. Main thread only.
class AssetBundle {
 public:
  using File = std::pair<std::string, std::string>;  // name, as in the content folder, and bytes

  /// Null for what is no whole bundle, or has not the CRC-32 that is asked for; 0 asks for none.
  static std::shared_ptr<AssetBundle> LoadFromStream(std::unique_ptr<ReadStream> stream, uint32_t crc = 0);
  static std::shared_ptr<AssetBundle> LoadFromMemory(std::vector<uint8_t> bytes, uint32_t crc = 0);
  static std::shared_ptr<AssetBundle> LoadFromFile(const std::string& path, uint32_t crc = 0, uint64_t offset = 0);
  static std::vector<uint8_t> Pack(std::span<const File> files);

  AssetBundle();
  ~AssetBundle();

  std::string name;
  /// The packed files in stored order.
  std::vector<std::string> fileNames() const;
  std::optional<std::string> ReadFile(std::string_view fileName);

  using Accepts = std::function<bool(const std::shared_ptr<Asset>&)>;
  /// Finds an asset by its path or its last name alone. The ending may be there; any file can be had as a text by its whole name.
  std::shared_ptr<Asset> LoadAsset(std::string_view path, const Accepts& accepts = {});
  /// One for each path, in stored order: the first is the main one.
  std::vector<std::shared_ptr<Asset>> LoadAllAssets(const Accepts& accepts = {});
  /// The paths of the assets, in stored order.
  std::vector<std::string> GetAllAssetNames() const;
  /// Closes the file. With `unloadAllLoadedObjects` everything loaded from it is destroyed, even while it is shown.
  void Unload(bool unloadAllLoadedObjects);

 private:
  struct Entry {
    std::string name;
    uint64_t offset = 0;
    uint64_t size = 0;
  };
  bool ReadDirectory();
  bool FindFile(std::string_view fileName, std::string* content);

  std::unique_ptr<ReadStream> f_stream;
  std::vector<Entry> f_entries;
  std::vector<std::shared_ptr<Asset>> f_loaded;
  std::unique_ptr<class Resources> f_resources;
  int f_layer = 0;
};

namespace detail {
int64_t FrameNow();
}

/// An operation of the engine that is done in a later frame, also when it found nothing.
template <class T>
class AssetRequest {
 public:
  explicit AssetRequest(T result) : f_result(std::move(result)), f_frame(detail::FrameNow()) {}
  bool isDone() const { return detail::FrameNow() > f_frame; }
  float progress() const { return isDone() ? 1.0f : 0.0f; }
  /// Empty until it is done.
  const T& result() const { return isDone() ? f_result : f_none; }

 private:
  T f_result;
  T f_none{};
  int64_t f_frame;
};

}  // namespace engine
