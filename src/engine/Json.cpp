/*
 * Reads JSON text into a tree of values that know their line and column, and writes such a tree
 * back. Parse lets rapidjson's reader send its events to a JsonBuilder, which keeps the lists and
 * objects still open on a stack and moves each into its parent when it closes; the outermost value
 * becomes the root. Place follows the reader through the same text to find where values begin.
 * Reading is lenient, with comments and trailing commas, while writing produces neither. Asking a
 * value for another kind gives a fallback or a shared empty object instead of an error.
 */
#include "engine/Json.h"

#include "engine/Files.h"
#include "engine/Text.h"

#include <charconv>
#include <cmath>
#include <rapidjson/error/error.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>

namespace engine {

namespace {

// The accessors return references, and these stand in where there is nothing to refer to.
const Json NOTHING;
const std::string NO_TEXT;
const std::vector<Json> NO_ITEMS;
const std::vector<JsonMember> NO_MEMBERS;

// Deeper texts are attacks or accidents, and values are copied and destroyed recursively.
constexpr size_t MAX_DEPTH = 256;

const char* Expected(rapidjson::ParseErrorCode code) {
  switch (code) {
    case rapidjson::kParseErrorDocumentRootNotSingular: return "the end of the text";
    case rapidjson::kParseErrorObjectMissName: return "a member name in double quotes";
    case rapidjson::kParseErrorObjectMissColon: return "\":\" after the member's name";
    case rapidjson::kParseErrorObjectMissCommaOrCurlyBracket: return "\",\" or \"}\" after a member";
    case rapidjson::kParseErrorArrayMissCommaOrSquareBracket: return "\",\" or \"]\" after a value";
    case rapidjson::kParseErrorStringUnicodeEscapeInvalidHex: return "four hexadecimal digits after \"\\u\"";
    case rapidjson::kParseErrorStringUnicodeSurrogateInvalid: return "the second half of a surrogate pair";
    case rapidjson::kParseErrorStringEscapeInvalid: return "one of \" \\ / b f n r t u after a backslash";
    case rapidjson::kParseErrorStringMissQuotationMark: return "a closing double quote";
    case rapidjson::kParseErrorStringInvalidEncoding: return "text in UTF-8 without control characters";
    case rapidjson::kParseErrorNumberTooBig: return "a number that fits into 64 bits";
    case rapidjson::kParseErrorNumberMissFraction: return "digits after the decimal point";
    case rapidjson::kParseErrorNumberMissExponent: return "digits in the exponent";
    // Only Open stops the reader this way: the other events answer true, and RawNumber is used
    // only when numbers are read as strings, which Parse does not ask for.
    case rapidjson::kParseErrorTermination: return "at most 256 levels of nesting";
    default: return "a value";
  }
}

/// Foreign bytes that are no UTF-8 become U+FFFD: nobody could read them back, nor anything beside them.
std::string Readable(std::string_view text) {
  std::string readable;
  readable.reserve(text.size());
  for (size_t at = 0; at < text.size();) AppendCharacter(readable, NextCharacter(text, at));
  return readable;
}

/// Follows the reader through the text, so that every value knows its line.
struct Place {
  std::string_view text;
  size_t at = 0;
  uint32_t line = 1;
  size_t lineStart = 0;

  // Goes forward only; a target behind `at` changes nothing. So the whole text is scanned for line
  // breaks just once, however many values it has.
  void MoveTo(size_t end) {
    for (end = std::min(end, text.size()); at < end; ++at) {
      if (text[at] == '\n') ++line, lineStart = at + 1;
    }
  }
  // Passes what may stand between two values: white space, commas, colons and comments. The reader
  // has already accepted this stretch, so a slash here begins a comment and not an error.
  void SkipToValue() {
    while (at < text.size()) {
      const char c = text[at];
      if (c == '/' && at + 1 < text.size()) {
        const bool toLineEnd = text[at + 1] == '/';
        const size_t end = text.find(toLineEnd ? "\n" : "*/", at + 2);
        MoveTo(end == text.npos ? text.size() : end + (toLineEnd ? 1 : 2));
      } else if (std::string_view(" \t\r\n,:").find(c) != std::string_view::npos) {
        MoveTo(at + 1);
      } else {
        return;
      }
    }
  }
};

}  // namespace

/// Receives the reader's events and builds the tree.
struct JsonBuilder {
  rapidjson::MemoryStream& stream;
  Place place;
  Json root;
  std::vector<Json> open;          // lists and objects still being read
  std::vector<std::string> names;  // of the members that wait for their value

  bool Add(Json value) {
    place.SkipToValue();
    value.f_line = place.line;
    value.f_column = static_cast<uint32_t>(place.at - place.lineStart + 1);
    // Past the value's end, or the commas and slashes inside a string would be taken for
    // separators and comments by the next search.
    place.MoveTo(stream.Tell());
    return Put(std::move(value));
  }
  bool Put(Json value) {
    if (open.empty()) {
      root = std::move(value);
    } else if (auto* items = std::get_if<std::vector<Json>>(&open.back().f_value)) {
      items->push_back(std::move(value));
    } else {
      // The last name belongs to this object: objects nested in it have used up their own names
      // before they closed.
      std::get<std::vector<JsonMember>>(open.back().f_value).push_back({std::move(names.back()), std::move(value)});
      names.pop_back();
    }
    return true;
  }
  bool Open(Json value) {
    place.SkipToValue();
    value.f_line = place.line;
    value.f_column = static_cast<uint32_t>(place.at - place.lineStart + 1);
    place.MoveTo(stream.Tell() + 1);  // the reader still stands before the bracket
    open.push_back(std::move(value));
    // The 257th open bracket answers false, which makes the reader stop with a termination error.
    return open.size() <= MAX_DEPTH;
  }
  bool Close() {
    place.MoveTo(stream.Tell() + 1);
    Json done = std::move(open.back());
    open.pop_back();
    // Put and not Add, because the place was noted at the opening bracket and must not become that
    // of the closing one.
    return Put(std::move(done));
  }

  bool Null() { return Add(nullptr); }
  bool Bool(bool value) { return Add(value); }
  bool Int(int value) { return Add(value); }
  bool Uint(unsigned value) { return Add(value); }
  bool Int64(int64_t value) { return Add(value); }
  bool Uint64(uint64_t value) { return Add(value); }
  bool Double(double value) { return Add(value); }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }
  bool String(const char* text, rapidjson::SizeType size, bool) { return Add(std::string(text, size)); }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    // Moves past the name, or the value's search would stop at the name's opening quote.
    place.MoveTo(stream.Tell());
    names.emplace_back(text, size);
    return true;
  }
  bool StartObject() { return Open(Json::Object()); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool StartArray() { return Open(Json::List()); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

  template <class Writer>
  static void Write(Writer& writer, const Json& json) {
    // The cases follow the order of the alternatives in f_value, as does the table in kind(). A
    // new alternative has to be added to both.
    switch (json.f_value.index()) {
      case 0: writer.Null(); break;
      case 1: writer.Bool(std::get<bool>(json.f_value)); break;
      case 2: writer.Int64(std::get<int64_t>(json.f_value)); break;
      case 3: writer.Uint64(std::get<uint64_t>(json.f_value)); break;
      case 4: {
        const double value = std::get<double>(json.f_value);
        if (!std::isfinite(value)) {
          writer.Null();  // JSON has no text for it
          break;
        }
        char text[40];
        // The shortest text that reads back as the same double. It takes at most 24 characters,
        // which leaves room for the two that may follow.
        char* end = std::to_chars(text, text + 32, value).ptr;
        // 3.0 comes out as "3" and would be read back as an integer, so it becomes "3.0". A text
        // with an exponent is read as a double anyway.
        if (std::string_view(text, end - text).find_first_of(".e") == std::string_view::npos) *end++ = '.', *end++ = '0';
        writer.RawValue(text, end - text, rapidjson::kNumberType);
        break;
      }
      case 5: {
        const std::string text = Readable(json.AsText());
        writer.String(text.data(), rapidjson::SizeType(text.size()));
        break;
      }
      case 6:
        writer.StartArray();
        for (const Json& item : json.Items()) Write(writer, item);
        writer.EndArray();
        break;
      default:
        writer.StartObject();
        for (const JsonMember& member : json.Members()) {
          const std::string name = Readable(member.name);
          writer.Key(name.data(), rapidjson::SizeType(name.size()));
          Write(writer, member.value);
        }
        writer.EndObject();
    }
  }
};

// Zero means that the line or column is unknown and leaves it out: "a.json:3:7: expected a value",
// but "a.json: expected a readable file".
std::string JsonError::Message() const {
  std::string place = file.empty() ? "text" : file;
  if (line > 0) place += ":" + std::to_string(line);
  if (column > 0) place += ":" + std::to_string(column);
  return place + ": expected " + expected;
}

Json::Json(float value) {
  char text[32];
  double exact = value;
  if (std::isfinite(value)) {
    const char* end = std::to_chars(text, text + sizeof text, value).ptr;
    double shortest = 0;
    std::from_chars(text, end, shortest);
    if (static_cast<float>(shortest) == value) exact = shortest;
  }
  f_value = exact;
}

std::optional<Json> Json::Parse(std::string_view text, JsonError* error, std::string_view file) {
  // A UTF-8 byte order mark is no JSON. It goes before the stream and the builder get the text, so
  // both count their offsets from the same start.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  rapidjson::MemoryStream stream(text.data(), text.size());
  JsonBuilder builder{stream, {text}, {}, {}, {}};
  rapidjson::Reader reader;
  // The iterative reader keeps its state off the call stack, so nesting cannot exhaust that before
  // Open refuses it. Full precision makes written doubles come back unchanged.
  constexpr unsigned FLAGS = rapidjson::kParseIterativeFlag | rapidjson::kParseFullPrecisionFlag | rapidjson::kParseCommentsFlag |
                             rapidjson::kParseTrailingCommasFlag | rapidjson::kParseValidateEncodingFlag;
  const rapidjson::ParseResult result = reader.Parse<FLAGS>(stream, builder);
  if (!result.IsError()) return std::move(builder.root);
  if (error) {
    // The builder's own place stands at the last piece it received, which may be well before the
    // error, so the offset is counted anew from the start.
    Place place{text};
    place.MoveTo(result.Offset());
    *error = {std::string(file), static_cast<int>(place.line), static_cast<int>(place.at - place.lineStart + 1),
              Expected(result.Code())};
  }
  return std::nullopt;
}

std::optional<Json> Json::ReadFile(const std::string& path, JsonError* error) {
  if (const auto text = Files::ReadText(path)) return Parse(*text, error, path);
  if (error) *error = {path, 0, 0, "a readable file"};
  return std::nullopt;
}

std::string Json::Write(bool indented) const {
  rapidjson::StringBuffer buffer;
  if (indented) {
    rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(buffer);
    writer.SetIndent(' ', 2);
    JsonBuilder::Write(writer, *this);
  } else {
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    JsonBuilder::Write(writer, *this);
  }
  return {buffer.GetString(), buffer.GetSize()};
}

Json::Kind Json::kind() const {
  constexpr Kind KINDS[] = {Kind::Null,   Kind::Bool, Kind::Integer, Kind::Integer,
                            Kind::Number, Kind::Text, Kind::List,    Kind::Object};
  return KINDS[f_value.index()];
}

bool Json::AsBool(bool otherwise) const {
  const bool* value = std::get_if<bool>(&f_value);
  return value ? *value : otherwise;
}

int64_t Json::AsInteger(int64_t otherwise) const {
  if (auto* value = std::get_if<int64_t>(&f_value)) return *value;
  if (auto* value = std::get_if<uint64_t>(&f_value)) return static_cast<int64_t>(*value);
  auto* value = std::get_if<double>(&f_value);
  if (!value || std::isnan(*value)) return otherwise;
  // 2^63 is the first double beyond the range, and casting it would be undefined. So 1e300 gives
  // INT64_MAX, while 2.9 and -2.9 lose their fraction and give 2 and -2.
  if (*value >= 0x1p63) return INT64_MAX;
  return *value < -0x1p63 ? INT64_MIN : static_cast<int64_t>(*value);
}

double Json::AsNumber(double otherwise) const {
  if (auto* value = std::get_if<int64_t>(&f_value)) return static_cast<double>(*value);
  if (auto* value = std::get_if<uint64_t>(&f_value)) return static_cast<double>(*value);
  auto* value = std::get_if<double>(&f_value);
  return value ? *value : otherwise;
}

const std::string& Json::AsText() const {
  auto* value = std::get_if<std::string>(&f_value);
  return value ? *value : NO_TEXT;
}

const std::vector<Json>& Json::Items() const {
  auto* value = std::get_if<std::vector<Json>>(&f_value);
  return value ? *value : NO_ITEMS;
}

const std::vector<JsonMember>& Json::Members() const {
  auto* value = std::get_if<std::vector<JsonMember>>(&f_value);
  return value ? *value : NO_MEMBERS;
}

// At most one of the two is filled; a value that is neither list nor object has size 0.
size_t Json::Size() const { return Items().size() + Members().size(); }

// Parsing keeps members of the same name side by side. Searching from the back lets the last one
// win: `{"a":1,"a":2}` answers 2.
const Json* Json::Find(std::string_view name) const {
  const std::vector<JsonMember>& members = Members();
  for (auto member = members.rbegin(); member != members.rend(); ++member) {
    if (member->name == name) return &member->value;
  }
  return nullptr;
}

// A missing member reads as null, which has no members either, so a chain such as json["a"]["b"]
// needs no checks in between.
const Json& Json::operator[](std::string_view name) const {
  const Json* found = Find(name);
  return found ? *found : NOTHING;
}

const Json& Json::operator[](size_t index) const { return index < Items().size() ? Items()[index] : NOTHING; }

// Whatever is no object loses its value and becomes an empty one first. The answered reference
// holds only until another member is added, since the members may then move in memory.
Json& Json::Set(std::string_view name, Json value) {
  if (!IsObject()) f_value = std::vector<JsonMember>();
  if (Json* found = Find(name)) return *found = std::move(value);
  return std::get<std::vector<JsonMember>>(f_value).emplace_back(JsonMember{std::string(name), std::move(value)}).value;
}

// As with Set, a value of another kind is replaced by an empty list, and the next Append may
// invalidate the reference.
Json& Json::Append(Json value) {
  if (!IsList()) f_value = std::vector<Json>();
  return std::get<std::vector<Json>>(f_value).emplace_back(std::move(value));
}

}  // namespace engine
