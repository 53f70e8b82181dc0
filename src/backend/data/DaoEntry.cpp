#include "backend/data/DaoEntry.h"

#include "backend/data/Dao.h"
#include "backend/data/ReadItems.h"
#include "engine/FieldJson.h"

#include <stdexcept>

namespace KvSystem {

namespace {

using engine::Json;
using Type = engine::FieldKind::Type;

int64_t Integer(const Json& json) {
  if (json.kind() != Json::Kind::Integer) Expected("an integer");
  return json.AsInteger();
}

}  // namespace

void ReadColumn(const engine::FieldKind& kind, void* value, const Json& json) {
  switch (kind.type) {
    case Type::Bool:
      if (json.kind() != Json::Kind::Bool) Expected("true or false");
      *static_cast<bool*>(value) = json.AsBool();
      break;
    case Type::Int32:
    case Type::UInt32:
    case Type::Enum: *static_cast<uint32_t*>(value) = static_cast<uint32_t>(Integer(json)); break;
    case Type::Int64:
    case Type::UInt64: *static_cast<uint64_t*>(value) = static_cast<uint64_t>(Integer(json)); break;
    case Type::String:
      if (!json.IsText()) Expected("a text");
      *static_cast<std::string*>(value) = json.AsText();
      break;
    case Type::Optional:
      kind.resize(value, 1);
      ReadColumn(*kind.element(), kind.at(value, 0), json);
      break;
    case Type::List: ReadItems(kind, value, json, ReadColumn); break;
    default: Expected("a type that rows can hold");
  }
}

void DaoEntry::SetID(uint32_t id) {
  if (f_bound)
    throw std::invalid_argument("Trying to set ID which is already set. " + IDAsString() + " : " + std::to_string(id));
  f_id = id;
}

void DaoEntry::BindParent(const std::shared_ptr<ModifiableDao>& table) {
  if (f_bound) throw std::logic_error("Trying to re-bind a parent.");
  f_bound = true;
  f_parent = table;
}

Json DaoEntry::ToDict() const {
  std::vector<engine::JsonMember> members{{"ID", f_id}};
  for (const engine::Field& column : Columns())
    members.push_back({std::string(column.name), engine::WriteField(*column.kind, column.In(Start()))});
  return members;
}

void DaoEntry::Init(const Json& row) {
  if (!row.IsObject()) Expected("a row");
  // Rows mostly come as they were written, so the next column is the next member.
  const std::vector<engine::JsonMember>& members = row.Members();
  size_t next = 0;
  const auto find = [&](std::string_view name) -> const Json* {
    const Json* found = next < members.size() && members[next].name == name ? &members[next].value : row.Find(name);
    next++;
    return found == nullptr || found->IsNull() ? nullptr : found;
  };
  std::string_view name = "ID";
  try {
    const Json* id = find(name);
    if (id != nullptr) SetID(static_cast<uint32_t>(Integer(*id)));
    else if (IsRequired(name)) Expected("an integer");
    else SetID(0);
    for (const engine::Field& column : Columns()) {
      name = column.name;
      void* value = const_cast<void*>(column.In(Start()));
      if (const Json* json = find(name)) ReadColumn(*column.kind, value, *json);
      else if (IsRequired(name)) Expected("a value");
      else column.kind->copy(value, column.In(Defaults()));
    }
  } catch (const std::exception& error) {
    throw std::invalid_argument(std::string(name) + ": " + error.what());
  }
}

}  // namespace KvSystem
