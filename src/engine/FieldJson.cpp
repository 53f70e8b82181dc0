/*
 * Moves values between JSON and memory, guided by the `FieldKind` of each field instead of its C++
 * type. Reading passes from `ReadRecord` to `Read` for each member that has a field, and `Read`
 * calls back into both for nested records, lists and optional values. A value that does not fit
 * goes to the virtual `Expected`, and reading goes on with the next one, so one bad member does
 * not cost the rest. `WriteField` and `WriteFields` walk the same structure in the other
 * direction.
 */
#include "engine/FieldJson.h"

#include "engine/Text.h"

#include <charconv>

namespace engine {

namespace {

using Type = FieldKind::Type;

// Nothing is checked here: `kind.type` must already have told that the memory holds a T.
// Enumerations pass as int32_t, which works because `MakeKind` insists on 32 bits.
template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}
template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}

Json Numbers(std::initializer_list<std::pair<const char*, float>> parts) {
  std::vector<JsonMember> members;
  for (const auto& [name, value] : parts) members.push_back({name, value});
  return members;
}

}  // namespace

// "#FF8800" is read as 0xFF8800 and shifted to 0xFF8800FF, so it becomes opaque: red 255/255 = 1,
// green 136/255 = 0.533, blue 0, alpha 1.
std::optional<Color> ParseColor(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  uint32_t bits = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // `from_chars` stops at the first character that is no hex digit without calling it an error, so
  // "#12345G" is caught only by comparing `end`.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  if (text.size() == 7) bits = bits << 8 | 0xFF;
  const auto channel = [&](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
  return Color{channel(24), channel(16), channel(8), channel(0)};
}

// Runs no hooks of the record itself; `Read` calls `afterRead` for records that come through it. A
// member that occurs twice is read twice, and the later one counts.
void FieldReader::ReadRecord(std::span<const Field> fields, void* record, const Json& json) {
  if (!json.IsObject()) return Expected(json, "an object in { }");
  size_t next = 0;  // members mostly come in the order of the fields
  for (const JsonMember& member : json.Members()) {
    // The search starts behind the last match and wraps around. With fields a, b, c and members b,
    // c, a, only b needs a second try; c and a are found at once. An empty field list never
    // reaches the modulo.
    size_t tried = 0;
    while (tried < fields.size() && fields[(next + tried) % fields.size()].name != member.name) ++tried;
    if (tried == fields.size()) {
      UnknownMember(member, fields);
      continue;
    }
    const Field& field = fields[(next + tried) % fields.size()];
    // May grow past the number of fields, since it is only used modulo that number. An unknown
    // member leaves it alone, so the next member is still tried at the expected place.
    next += tried + 1;
    Read(*field.kind, field.In(record), member.value);
  }
}

void FieldReader::Read(const FieldKind& kind, void* value, const Json& json) {
  // Reports a misfit itself, so callers only have to skip the assignment when nothing comes back.
  const auto number = [&]() -> std::optional<double> {
    if (json.IsNumber()) return json.AsNumber();
    const std::optional<double> named = json.IsText() ? NumberNamed(json.AsText()) : std::nullopt;
    if (!named) Expected(json, "a number");
    return named;
  };
  const auto whole = [&]<class T>(T& target) {
    int64_t read = 0;
    // Integers are taken directly, because a detour through double would lose digits above 2^53,
    // as in 64-bit ids.
    if (json.kind() == Json::Kind::Integer) read = json.AsInteger();
    else if (const auto real = number()) read = Json(*real).AsInteger();
    else return;
    // Hashes and masks are written with a sign or without.
    if (sizeof(T) == 4 && read != static_cast<int32_t>(read) && read != static_cast<uint32_t>(read))
      return Expected(json, "a whole number of 32 bits");
    // For 32 bits anything from -2^31 to 2^32-1 gets here, and the cast keeps the bit pattern:
    // 4294967295 and -1 both store -1 in an int32_t.
    target = T(read);
  };
  switch (kind.type) {
    case Type::Bool:
      // Serves `Flag` as well, whose only member is a bool.
      if (json.kind() == Json::Kind::Bool) As<bool>(value) = json.AsBool();
      else Expected(json, "true or false");
      break;
    case Type::Int32: whole(As<int32_t>(value)); break;
    case Type::UInt32: whole(As<uint32_t>(value)); break;
    case Type::Int64: whole(As<int64_t>(value)); break;
    case Type::UInt64: whole(As<uint64_t>(value)); break;
    case Type::Float:
      if (const auto read = number()) As<float>(value) = static_cast<float>(*read);
      break;
    case Type::Double:
      if (const auto read = number()) As<double>(value) = *read;
      break;
    case Type::String:
      if (json.IsText()) As<std::string>(value) = json.AsText();
      else if (json.IsNull()) As<std::string>(value).clear();
      else Expected(json, "a text in double quotes");
      break;
    case Type::Vector2: {
      auto& v = As<Vector2>(value);
      return ReadNumbers(json, {{"x", &v.x}, {"y", &v.y}});
    }
    case Type::Vector3: {
      auto& v = As<Vector3>(value);
      return ReadNumbers(json, {{"x", &v.x}, {"y", &v.y}, {"z", &v.z}});
    }
    case Type::Vector4: {
      auto& v = As<Vector4>(value);
      return ReadNumbers(json, {{"x", &v.x}, {"y", &v.y}, {"z", &v.z}, {"w", &v.w}});
    }
    case Type::Quaternion: {
      auto& v = As<Quaternion>(value);
      return ReadNumbers(json, {{"x", &v.x}, {"y", &v.y}, {"z", &v.z}, {"w", &v.w}});
    }
    case Type::Rect: {
      auto& v = As<Rect>(value);
      return ReadNumbers(json, {{"x", &v.x}, {"y", &v.y}, {"width", &v.width}, {"height", &v.height}});
    }
    case Type::Color: return ReadColor(json, As<Color>(value));
    case Type::Enum: return ReadEnum(kind, As<int32_t>(value), json);
    case Type::Record:
      // Nested fields are complete before the hook runs. It also runs when the JSON was no object
      // and nothing was read.
      ReadRecord(kind.fields(), value, json);
      if (kind.afterRead) kind.afterRead(value);
      break;
    case Type::List: return ReadList(kind, value, json);
    case Type::Optional:
      // An old value is discarded first, so members that the JSON leaves out get their defaults
      // and not what was there before.
      kind.resize(value, json.IsNull() ? 0 : 1);
      if (!json.IsNull()) Read(*kind.element(), kind.at(value, 0), json);
      break;
    case Type::Reference: return ReadReference(kind, value, json);
    case Type::Asset: return ReadAsset(kind, value, json);
  }
}

/// [1, 2, 3], {"x": 1} or one number for all.
void FieldReader::ReadNumbers(const Json& json, std::initializer_list<std::pair<const char*, float*>> parts) {
  if (json.IsNumber()) {
    // A single 0.5 for a colour sets r, g, b and also a to 0.5.
    for (const auto& [name, part] : parts) *part = json.AsFloat();
  } else if (json.IsList() && json.Size() <= parts.size()) {
    // A shorter list fills from the front: [1, 2] leaves the z of a `Vector3` alone. Each item
    // goes through `Read`, so named numbers work here and a bad item is reported by itself.
    auto part = parts.begin();
    for (const Json& item : json.Items()) Read(*KindOf<float>(), (part++)->second, item);
  } else if (json.IsObject()) {
    // Parts that the object lacks keep their values, and names that are no part are passed over
    // without a report.
    for (const auto& [name, part] : parts)
      if (const Json* item = json.Find(name)) Read(*KindOf<float>(), part, *item);
  } else {
    Expected(json, "up to " + std::to_string(parts.size()) + " numbers in [ ]");
  }
}

void FieldReader::ReadColor(const Json& json, Color& color) {
  if (!json.IsText()) return ReadNumbers(json, {{"r", &color.r}, {"g", &color.g}, {"b", &color.b}, {"a", &color.a}});
  // The hex form is tried before `ColorNamed`, so a name that reads as a hex colour never gets
  // that far.
  std::optional<Color> named = ParseColor(json.AsText());
  if (!named) named = ColorNamed(json.AsText());
  if (named) color = *named;
  else Expected(json, "a colour such as \"#FF8800\"");
}

// Without names every integer is accepted. With names, a number must equal a listed value and a
// text must match a listed name, upper or lower case alike.
void FieldReader::ReadEnum(const FieldKind& kind, int32_t& value, const Json& json) {
  const bool number = json.kind() == Json::Kind::Integer;
  if (number && !kind.names) {
    value = static_cast<int32_t>(json.AsInteger());
    return;
  }
  // Gathers the names during the search, so that a miss can report "one of A, B, C".
  std::string known;
  if (kind.names) {
    for (const EnumName& entry : kind.names()) {
      if (number ? json.AsInteger() == int64_t{entry.value} : json.IsText() && ToLower(entry.name) == ToLower(json.AsText())) {
        value = entry.value;
        return;
      }
      known += (known.empty() ? "one of " : ", ") + std::string(entry.name);
    }
  }
  Expected(json, known.empty() ? "a whole number" : known);
}

void FieldReader::ReadList(const FieldKind& kind, void* value, const Json& json) {
  if (!json.IsList()) return Expected(json, "a list in [ ]");
  if (kind.resize) {
    kind.resize(value, 0);  // so that every element starts from its defaults
    kind.resize(value, json.Size());
  }
  // Only lists of a fixed length can differ from the JSON here. Surplus items are ignored, and
  // elements without an item keep their values: [7, 8] read into three elements leaves the third
  // as it was.
  const size_t count = std::min(kind.count(value), json.Size());
  for (size_t i = 0; i < count; ++i) Read(*kind.element(), kind.at(value, i), json[i]);
}

Json WriteField(const FieldKind& kind, const void* value) {
  switch (kind.type) {
    case Type::Bool: return As<bool>(value);
    case Type::Int32:
    case Type::Enum: return As<int32_t>(value);
    case Type::UInt32: return As<uint32_t>(value);
    case Type::Int64: return As<int64_t>(value);
    case Type::UInt64: return As<uint64_t>(value);
    case Type::Float: return As<float>(value);
    case Type::Double: return As<double>(value);
    case Type::String: return As<std::string>(value);
    case Type::Vector2: {
      const auto& v = As<Vector2>(value);
      return Numbers({{"x", v.x}, {"y", v.y}});
    }
    case Type::Vector3: {
      const auto& v = As<Vector3>(value);
      return Numbers({{"x", v.x}, {"y", v.y}, {"z", v.z}});
    }
    case Type::Vector4: {
      const auto& v = As<Vector4>(value);
      return Numbers({{"x", v.x}, {"y", v.y}, {"z", v.z}, {"w", v.w}});
    }
    case Type::Quaternion: {
      const auto& v = As<Quaternion>(value);
      return Numbers({{"x", v.x}, {"y", v.y}, {"z", v.z}, {"w", v.w}});
    }
    case Type::Rect: {
      const auto& v = As<Rect>(value);
      return Numbers({{"x", v.x}, {"y", v.y}, {"width", v.width}, {"height", v.height}});
    }
    case Type::Color: {
      const auto& v = As<Color>(value);
      return Numbers({{"r", v.r}, {"g", v.g}, {"b", v.b}, {"a", v.a}});
    }
    case Type::Record:
      // The hook may change the record, so the constness of `value` is only nominal for records
      // that have one.
      if (kind.beforeWrite) kind.beforeWrite(const_cast<void*>(value));
      return WriteFields(kind.fields(), value);
    case Type::List: {
      Json list = Json::List();
      // `at` takes a mutable list, but the elements are only read here, apart from what their own
      // hooks do.
      void* items = const_cast<void*>(value);
      for (size_t i = 0, count = kind.count(value); i < count; ++i) list.Append(WriteField(*kind.element(), kind.at(items, i)));
      return list;
    }
    case Type::Optional:
      // Leads to the null at the end, which `Read` turns back into an empty optional value.
      if (kind.count(value) == 0) break;
      return WriteField(*kind.element(), kind.at(const_cast<void*>(value), 0));
    // Reached from inside lists and optional values, as `WriteFields` leaves such fields out. A
    // list of references thus becomes a list of nulls of the same length.
    case Type::Reference:
    case Type::Asset: break;
  }
  return nullptr;
}

Json WriteFields(std::span<const Field> fields, const void* record) {
  std::vector<JsonMember> members;
  for (const Field& field : fields) {
    // Left out rather than written as null, so reading the result back leaves these fields
    // untouched.
    if (field.kind->type == Type::Reference || field.kind->type == Type::Asset) continue;
    members.push_back({std::string(field.name), WriteField(*field.kind, field.In(record))});
  }
  return members;
}

}  // namespace engine
