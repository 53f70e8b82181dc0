/*
 * Fills a record from a JSON answer, driven by the record's field list. For each field, ReadReply
 * has Follow walk the dotted path to a value, and ReadValue converts it by the field's kind.
 * Nested records lead back into ReadReply and list elements back into ReadValue, so one failure
 * anywhere ends the whole read with an exception.
 */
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
      // Lowercased because ReplyText writes a JSON truth value as "True" or "False"; the text
      // "true" passes just as well, while 1 becomes "1" and is refused.
      const std::string text = engine::ToLower(ReplyText(json));
      if (text != "true" && text != "false") Expected("true or false");
      *static_cast<bool*>(value) = text == "true";
      break;
    }
    case Type::Int32:
    // Enums are written as 32 bits, so their underlying type must be that wide. The number is not
    // checked against the enumerators here.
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
      // Runs only once all fields are filled, since hooks such as the sorting of Steps work on the
      // finished members.
      if (kind.afterRead) kind.afterRead(value);
      break;
    case Type::List: ReadItems(kind, value, json, ReadValue); break;
    default: Expected("a type that answers can hold");
  }
}

// {"a": "5 %", "b": [x, y]} becomes [{"value": "5 %", "key": "a"}, x, y]: elements of a list lose
// the name they stood under.
Json MembersAsList(const Json& object) {
  if (!object.IsObject()) Expected("an object");
  Json list = Json::List();
  for (const engine::JsonMember& member : object.Members()) {
    for (const Json& item : member.value.Items()) list.Append(item);
    if (member.value.IsList()) continue;
    Json entry = member.value.IsObject() ? member.value : Json::Object();
    if (!member.value.IsObject()) entry.Set("value", member.value);
    entry.Set("key", member.name);
    list.Append(std::move(entry));
  }
  return list;
}

/// The members of what may be anything; null when there are none.
Json ObjectsOf(const Json& list) {
  // Stays null until the first object turns up, so that an optional list ends up absent instead of
  // empty.
  Json objects;
  for (const Json& item : list.Items()) {
    if (!item.IsObject()) continue;
    if (objects.IsNull()) objects = Json::List();
    objects.Append(item);
  }
  return objects;
}

/// `made` keeps what the answer itself does not hold.
const Json& Follow(std::string_view path, const Json& reply, Json& made) {
  const Json* at = &reply;
  while (!path.empty()) {
    const size_t end = std::min(path.find('.'), path.size());
    const std::string_view name = path.substr(0, end);
    // The new list is complete before it replaces `made`, so `at` may point into the old `made`
    // until then.
    if (name == "*") at = &(made = MembersAsList(*at));
    else if (name == "?") at = &(made = ObjectsOf(*at));
    else at = &(*at)[name];
    // "response.balances" loses 9 characters, the dot included; the last name has no dot, so the
    // cut is held to what remains.
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  return *at;
}

}  // namespace

void ReadReply(std::span<const engine::Field> fields, void* record, const Json& reply) {
  for (const engine::Field& field : fields) {
    try {
      Json made;
      ReadValue(*field.kind, field.In(record), Follow(field.name, reply, made));
    } catch (const std::exception& error) {
      // Each level puts its key in front, as in "balances: total: expected a whole number". Fields
      // read before the failure keep their new values in `record`.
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
