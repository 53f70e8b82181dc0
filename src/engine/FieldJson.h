#pragma once

#include "engine/Field.h"
#include "engine/Json.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Fills fields from JSON. Members are matched to fields by name: a field without a member keeps its value. A value that
/// does not fit is told to `Expected` and leaves its field as it was. Saves and replies use this class as it is; content
/// adds the names of its colours, assets and parts.
class FieldReader {
 public:
  virtual ~FieldReader() = default;

  void Read(const FieldKind& kind, void* value, const Json& json);
  void ReadRecord(std::span<const Field> fields, void* record, const Json& json);

 protected:
  virtual void Expected(const Json& at, std::string what) {}
  virtual void UnknownMember(const JsonMember& member, std::span<const Field> fields) {}
  /// A text where a colour or a number belongs.
  virtual std::optional<Color> ColorNamed(std::string_view name) { return std::nullopt; }
  virtual std::optional<double> NumberNamed(std::string_view name) { return std::nullopt; }
  virtual void ReadReference(const FieldKind& kind, void* value, const Json& json) {}
  virtual void ReadAsset(const FieldKind& kind, void* value, const Json& json) {}

 private:
  void ReadNumbers(const Json& json, std::initializer_list<std::pair<const char*, float*>> parts);
  void ReadColor(const Json& json, Color& color);
  void ReadEnum(const FieldKind& kind, int32_t& value, const Json& json);
  void ReadList(const FieldKind& kind, void* value, const Json& json);
};

/// "#RRGGBB" or "#RRGGBBAA".
std::optional<Color> ParseColor(std::string_view text);

/// Fields in order of declaration; enumerations as numbers, vectors as objects. References and assets are left out.
Json WriteField(const FieldKind& kind, const void* value);
Json WriteFields(std::span<const Field> fields, const void* record);

/// One record as a JSON object. `OnBeforeSerialize()` runs first where the record has one, so it must not be constant.
template <class T>
std::string ToJson(T& record, bool indented = false) {
  return WriteField(*KindOf<T>(), &record).Write(indented);
}
/// A fresh record filled from the text, `OnAfterDeserialize()` called at the end; nothing when the text is no JSON object.
template <class T>
std::optional<T> FromJson(std::string_view text) {
  const std::optional<Json> json = Json::Parse(text);
  if (!json || (KindOf<T>()->type == FieldKind::Type::Record ? !json->IsObject() : !json->IsList())) return std::nullopt;
  T record;
  FieldReader().Read(*KindOf<T>(), &record, *json);
  return record;
}

}  // namespace engine
