#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

/// Where a text could not be read, and what should have stood there.
struct JsonError {
  std::string file;
  int line = 0;
  int column = 0;
  std::string expected;

  /// "Theme.json:12:5: expected a colour".
  std::string Message() const;
};

struct JsonMember;

/// One JSON value. Members keep their order, and whole numbers stay apart from those written with a point.
/// Look-ups that miss answer a null value, so a path of them needs a test only at its end.
class Json {
  using Value =
      std::variant<std::monostate, bool, int64_t, uint64_t, double, std::string, std::vector<Json>, std::vector<JsonMember>>;

 public:
  enum class Kind : uint8_t { Null, Bool, Integer, Number, Text, List, Object };

  Json() = default;
  Json(std::nullptr_t);
  Json(std::same_as<bool> auto value) : f_value(value) {}
  template <std::integral T>
  requires(!std::same_as<T, bool>) Json(T value)
      : f_value(std::unsigned_integral<T> && static_cast<uint64_t>(value) > static_cast<uint64_t>(INT64_MAX)
                    ? Value(static_cast<uint64_t>(value))
                    : Value(static_cast<int64_t>(value))) {}
  Json(double value);
  Json(float value);  ///< as the shortest text that reads back as the same float: 0.1, not 0.10000000149
  Json(std::string value);
  Json(std::string_view value);
  Json(const char* value);
  Json(std::vector<Json> items);
  Json(std::vector<JsonMember> members);
  static Json List();
  static Json Object();

  /// Nothing when the text is not JSON; `error` then names the place. Comments and trailing commas are allowed,
  /// since people write these texts too.
  static std::optional<Json> Parse(std::string_view text, JsonError* error = nullptr, std::string_view file = {});
  /// Parses a file; one that cannot be opened is an error in line 0.
  static std::optional<Json> ReadFile(const std::string& path, JsonError* error = nullptr);

  std::string Write(bool indented = false) const;

  Kind kind() const;
  bool IsNull() const { return kind() == Kind::Null; }
  bool IsText() const { return kind() == Kind::Text; }
  bool IsList() const { return kind() == Kind::List; }
  bool IsObject() const { return kind() == Kind::Object; }
  bool IsNumber() const { return kind() == Kind::Integer || kind() == Kind::Number; }

  /// Each answers `otherwise` for a value of another kind; numbers convert into each other, cut and saturated.
  bool AsBool(bool otherwise = false) const;
  int64_t AsInteger(int64_t otherwise = 0) const;  ///< unsigned values above the signed range keep their 64 bits
  double AsNumber(double otherwise = 0) const;
  float AsFloat(float otherwise = 0) const { return static_cast<float>(AsNumber(otherwise)); }
  const std::string& AsText() const;
  std::string AsText(std::string_view otherwise) const { return IsText() ? AsText() : std::string(otherwise); }

  /// Empty for a value of another kind.
  const std::vector<Json>& Items() const;
  const std::vector<JsonMember>& Members() const;
  size_t Size() const;  ///< of items or members

  /// The last member of that name, or null.
  const Json* Find(std::string_view name) const;
  Json* Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }
  const Json& operator[](std::string_view name) const;
  const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
  const Json& operator[](size_t index) const;

  /// Replaces a member or adds it at the end. A value that was no object becomes one.
  Json& Set(std::string_view name, Json value);
  Json& Append(Json value);

  /// Where the value started in the text it was read from; 0 for one made by code.
  int line() const { return static_cast<int>(f_line); }
  int column() const { return static_cast<int>(f_column); }

  /// Positions do not count.
  bool operator==(const Json& other) const;

 private:
  friend struct JsonBuilder;
  Value f_value;
  uint32_t f_line = 0;
  uint32_t f_column = 0;
};

struct JsonMember {
  std::string name;
  Json value;

  bool operator==(const JsonMember&) const = default;
};

// Here, where both are complete: the value holds members, and a member holds a value.
inline Json::Json(std::nullptr_t) {}
inline Json::Json(double value) : f_value(value) {}
inline Json::Json(std::string value) : f_value(std::move(value)) {}
inline Json::Json(std::string_view value) : f_value(std::string(value)) {}
inline Json::Json(const char* value) : f_value(std::string(value)) {}
inline Json::Json(std::vector<Json> items) : f_value(std::move(items)) {}
inline bool Json::operator==(const Json& other) const { return f_value == other.f_value; }
inline Json Json::List() { return std::vector<Json>(); }
inline Json::Json(std::vector<JsonMember> members) : f_value(std::move(members)) {}
inline Json Json::Object() { return std::vector<JsonMember>(); }

}  // namespace engine
