/*
 * Writes the parameters of a call as JSON text. WriteValue walks the tree and appends to one
 * string, calling itself for nested lists and objects; WriteText quotes and escapes both texts and
 * member names. Nothing is kept between calls.
 */
#include "backend/sdk/Parameters.h"

#include "engine/Numbers.h"
#include "engine/Text.h"

namespace KvSystem {

namespace {

using engine::Json;

void WriteText(std::string& out, std::string_view text) {
  out += '"';
  engine::ForEachUnit(text, [&](char16_t unit) {
    static constexpr std::string_view PLAIN = "\"\\\b\f\n\r\t", LETTER = "\"\\bfnrt";
    const size_t escape = unit < 0x80 ? PLAIN.find(static_cast<char>(unit)) : PLAIN.npos;
    if (escape != PLAIN.npos) (out += '\\') += LETTER[escape];
    else if (unit >= 0x20 && unit <= 0x7E) out += static_cast<char>(unit);
    else (out += "\\u") += engine::ToText(static_cast<uint16_t>(unit), "x4");
  });
  out += '"';
}

void WriteValue(std::string& out, const Json& json) {
  switch (json.kind()) {
    case Json::Kind::Null: out += "null"; break;
    case Json::Kind::Bool: out += json.AsBool() ? "true" : "false"; break;
    case Json::Kind::Integer:
    case Json::Kind::Number: out += engine::ToText(json.AsNumber()); break;
    case Json::Kind::Text: WriteText(out, json.AsText()); break;
    case Json::Kind::List: {
      const char* before = "[";
      for (const Json& item : json.Items()) {
        WriteValue(out += before, item);
        before = ", ";
      }
      out += json.Size() == 0 ? "[]" : "]";
      break;
    }
    case Json::Kind::Object: {
      const char* before = "{";
      for (const engine::JsonMember& member : json.Members()) {
        WriteText(out += before, member.name);
        WriteValue(out += ':', member.value);
        before = ", ";
      }
      out += json.Size() == 0 ? "{}" : "}";
      break;
    }
  }
}

}  // namespace

std::string Parameters::Write() const {
  std::string text;
  WriteValue(text, f_members);
  return text;
}

}  // namespace KvSystem
