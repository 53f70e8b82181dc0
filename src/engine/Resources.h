#pragma once

#include "engine/Asset.h"
#include "engine/ContentReader.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

/// A text or any other bytes; also made by code from a text.
class TextAsset final : public Asset {
 public:
  explicit TextAsset(std::string text) : text(std::move(text)) {}
  std::string_view kind() const override { return "TextAsset"; }

  std::string text;
  std::span<const uint8_t> bytes() const { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
};

/// Colours of a letter's four corners, kept under a name.
class ColorGradient final : public Asset {
 public:
  std::string_view kind() const override { return "ColorGradient"; }

  Color topLeft, topRight, bottomLeft, bottomRight;
  static std::span<const Field> Fields();
};

/// An asynchronous load. It ends for missing assets too, which stay null.
template <class T>
struct ResourceRequest {
  std::shared_ptr<T> asset;
  bool isDone = false;
};

/// What is built into the game, by path: "/" between folders, no extension. An asset stays loaded until it is unloaded.
class Resources {
 public:
  using Accepts = std::function<bool(const std::shared_ptr<Asset>&)>;

  static Resources& Get();

  /// Null when there is nothing of that type at the path.
  template <class T>
  std::shared_ptr<T> Load(std::string_view path) {
    std::shared_ptr<T> result;
    Find(path, [&](const std::shared_ptr<Asset>& asset) {
      result = std::dynamic_pointer_cast<T>(asset);
      return result != nullptr;
    });
    return result;
  }
  template <class T>
  ResourceRequest<T> LoadAsync(std::string_view path) {
    return {Load<T>(path), true};
  }
  /// A typed data object: `path`.data.json read into a new T by its fields; null when there is none.
  template <class T>
  std::shared_ptr<T> LoadData(std::string_view path) {
    std::shared_ptr<T> result;
    ReadData(path, [&](ContentReader& reader, const Json& json) {
      result = std::make_shared<T>();
      reader.ReadRecord(T::Fields(), result.get(), json);
    });
    return result;
  }

  /// The first asset at the path that is accepted.
  std::shared_ptr<Asset> Find(std::string_view path, const Accepts& accepts);
  /// An asset described inside another file, in the same words as in a file of its own.
  std::shared_ptr<Asset> Make(const Json& json, const std::string& file, const std::string& name, const Accepts& accepts);

  /// Forgets the asset that was found at the path; whoever holds it keeps it.
  void Unload(std::string_view path, const std::shared_ptr<Asset>& asset);
  /// Forgets all that nobody else holds, as long as there is time. False: something is left.
  bool UnloadUnused(const std::function<bool()>& hasTime = nullptr);

 private:
  void ReadData(std::string_view path, const std::function<void(ContentReader&, const Json&)>& read);

  /// Known by file name and place in the table of kinds. An empty entry stands for an asset that is being read right now.
  std::unordered_map<std::string, std::shared_ptr<Asset>> f_loaded;
  std::unordered_map<std::string, std::shared_ptr<Asset>> f_described;
};

/// Reads everything in the content folder and answers what is wrong, a message each.
std::vector<std::string> CheckContent();

}  // namespace engine
