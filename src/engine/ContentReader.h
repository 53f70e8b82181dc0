#pragma once

#include "engine/FieldJson.h"

namespace engine {

/// Reads values of a content file: knows the colours, sizes and pictures of the theme, finds assets by path and tells the
/// world what does not fit, with file and line.
class ContentReader : public FieldReader {
 public:
  explicit ContentReader(std::string file) : f_file(std::move(file)) {}

  const std::string& file() const { return f_file; }
  void Expected(const Json& at, std::string what) override;

  /// The asset that a text names or an object describes, as one that `accepts` takes; null after a message.
  std::shared_ptr<Asset> FindAsset(const Json& json, const std::function<bool(const std::shared_ptr<Asset>&)>& accepts);
  template <class T>
  std::shared_ptr<T> FindAsset(const Json& json) {
    std::shared_ptr<T> result;
    FindAsset(json, [&](const std::shared_ptr<Asset>& asset) {
      result = std::dynamic_pointer_cast<T>(asset);
      return result != nullptr;
    });
    return result;
  }
  /// Reads a whole record, members that no field takes included.
  template <class T>
  T ReadAs(const Json& json) {
    T record;
    Read(*KindOf<T>(), &record, json);
    return record;
  }

 protected:
  void UnknownMember(const JsonMember& member, std::span<const Field> fields) override;
  std::optional<Color> ColorNamed(std::string_view name) override;
  std::optional<double> NumberNamed(std::string_view name) override;
  void ReadAsset(const FieldKind& kind, void* value, const Json& json) override;

 private:
  std::string f_file;
};

}  // namespace engine
