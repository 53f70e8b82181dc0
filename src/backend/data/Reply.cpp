#include "backend/data/Reply.h"

#include "backend/data/ReadItems.h"
#include "engine/Numbers.h"
#include "engine/Text.h"

#include <algorithm>
#include <stdexcept>

namespace KvSystem {

namespace {

using engine::Json;
using Type = engine::FieldKind::Type;

template <class T>
void ReadNumber(void* value, const Json& json) {
  const auto number = engine::ParseNumber<T>(ReplyText(json));
  if (!number || json.IsNull()) Expected("a whole number");
  *static_cast<T*>(value) = *number;
}

void ReadValue(const engine::FieldKind& kind, void* value, const Json& json) {
  switch (kind.type) {
    case Type::Bool: {
      const std::string text = engine::ToLower(ReplyText(json));
      if (text != "true" && text != "false") Expected("true or false");
      *static_cast<bool*>(value) = text == "true";
      break;
    }
    case Type::Int32:
    case Type::Enum: ReadNumber<int32_t>(value, json); break;
    case Type::UInt32: ReadNumber<uint32_t>(value, json); break;
    case Type::Int64: ReadNumber<int64_t>(value, json); break;
    case Type::Float: ReadNumber<float>(value, json); break;
    case Type::Double: ReadNumber<double>(value, json); break;
    case Type::String:
      if (json.IsNull()) Expected("a text");
      *static_cast<std::string*>(value) = ReplyText(json);
      break;
    case Type::Optional:
      kind.resize(value, json.IsNull() ? 0 : 1);
      if (!json.IsNull()) ReadValue(*kind.element(), kind.at(value, 0), json);
      break;
    case Type::Record:
      if (!json.IsObject()) Expected("an object");
      ReadReply(kind.fields(), value, json);
      break;
    case Type::List: ReadItems(kind, value, json, ReadValue); break;
    default: Expected("a type that answers can hold");
  }
}

}  // namespace

void ReadReply(std::span<const engine::Field> fields, void* record, const Json& reply) {
  for (const engine::Field& field : fields) {
    try {
      ReadValue(*field.kind, field.In(record), reply[field.name]);
    } catch (const std::exception& error) {
      throw std::invalid_argument(std::string(field.name) + ": " + error.what());
    }
  }
}

std::optional<int64_t> ReplyNumber(const Json& value) { return engine::ParseNumber<int64_t>(ReplyText(value)); }

std::string ReplyText(const Json& value) {
  switch (value.kind()) {
    case Json::Kind::Text: return value.AsText();
    case Json::Kind::Null: return {};
    case Json::Kind::Bool: return value.AsBool() ? "True" : "False";
    default: return value.Write();
  }
}

}  // namespace KvSystem
