/*
 * Turns backend JSON into rows held by id and back, and marks the rows that are put in or taken
 * out. Both kinds of Read build rows through MakeEntry and Init; the immutable table gives up at
 * the first bad row, while the modifiable one keeps what it can and reports the rest. A modifiable
 * table's Read also sets the schema mark that ToDict writes and raises the counter from which
 * InsertEntry takes numbers, so stored rows are read before new ones go in. Copies are made by
 * writing the rows to JSON and reading them into a new table.
 */
#include "backend/data/Dao.h"

#include "backend/data/TransactionSetting.h"
#include "engine/Executor.h"
#include "engine/Text.h"
#include "engine/World.h"

#include <stdexcept>

namespace KvSystem {

using engine::Json;

namespace {

/// The rows of a table, whether they came in a list or by their names.
template <class F>
void ForEachRow(Json& data, F f) {
  for (const Json& row : data.Items()) f(const_cast<Json&>(row));
  for (const engine::JsonMember& member : data.Members()) f(const_cast<Json&>(member.value));
  if (!data.IsList() && !data.IsObject()) throw std::invalid_argument("expected a table");
}

/// The row without the values that it cannot hold, of which `faults` tells.
template <class Make>
Json Readable(const Json& row, Make makeEntry, std::vector<std::string>& faults) {
  std::vector<engine::JsonMember> members = row.Members();
  // Each value is tried on a fresh row with only the ID beside it, so a failure points to that one
  // value. A bad ID fails in every trial, and then nothing is left of the row.
  std::erase_if(members, [&](const engine::JsonMember& member) {
    Json alone;
    alone.Set("ID", row["ID"]);
    alone.Set(member.name, member.value);
    try {
      makeEntry()->Init(alone);
      return false;
    } catch (const std::invalid_argument& error) {
      faults.push_back(error.what());
      return true;
    }
  });
  return members;
}

}  // namespace

// "Area" leaves the variant unset, "Area_" sets it to an empty text, and "Area_ev1_x" gives "Area"
// and "ev1".
DataNamespace::DataNamespace(std::string_view text) {
  const size_t end = text.find(delimiter);
  basename = text.substr(0, end);
  if (end == text.npos) return;
  text.remove_prefix(end + 1);
  variant = text.substr(0, text.find(delimiter));
}

std::string DataNamespace::VariantFormat(std::string_view b, std::string_view v) {
  return std::string(b) + delimiter + std::string(v);
}

std::vector<std::string> DataNamespace::NameWithVariant(std::vector<std::string> keys, const OptionalText& variant) {
  if (variant)
    for (std::string& key : keys) key = VariantFormat(key, *variant);
  return keys;
}

TableSchema TableSchema::Current() {
  const auto& setting = TransactionSetting::Instance();
  return {setting.playerDaoSchemaKey, setting.playerDaoSchemaValue};
}

Json Dao::ToDict() const {
  std::vector<engine::JsonMember> members;
  for (const auto& [id, row] : f_entries) members.push_back({std::to_string(id), row->ToDict()});
  return members;
}

Json Dao::ToList() const {
  Json list = Json::List();
  for (const auto& [id, row] : f_entries) list.Append(row->ToDict());
  return list;
}

std::shared_ptr<DaoEntry> Dao::GetEntry(uint32_t id) const {
  const auto* row = f_entries.Find(id);
  return row == nullptr ? nullptr : *row;
}

std::shared_ptr<Dao> Dao::CopyTo(std::shared_ptr<Dao> table) const {
  // A list carries no schema mark, so Read converts nothing here. A modifiable copy counts afresh
  // from its highest id: if row 3 of three was removed, the copy goes on with 3, the original with
  // 4.
  table->Read(ToList(), TableSchema::Current());
  return table;
}

// Rows read before a throw stay in the table.
void ImmutableDao::Read(Json data, const TableSchema& schema) {
  ForEachRow(data, [&](Json& json) {
    const std::shared_ptr<DaoEntry> row = MakeEntry();
    row->Init(json);
    if (!f_entries.Add(row->ID(), row)) throw std::invalid_argument(Name() + " already contains " + row->IDAsString());
  });
}

void ModifiableDao::Read(Json data, const TableSchema& schema) {
  f_schema = schema;
  bool old = false;
  OptionalText stored;
  if (data.IsObject()) {
    std::vector<engine::JsonMember> rows = data.Members();
    std::erase_if(rows, [&](const engine::JsonMember& member) {
      // The mark lies among the rows and has to come out first, or it would be read as one of
      // them.
      if (member.name != schema.key) return false;
      if (member.value.IsText()) stored = member.value.AsText();
      return true;
    });
    data = std::move(rows);
    // Without a text mark `stored` is unset, which differs from any value, so such rows are
    // converted too.
    old = stored != schema.value;
  }
  // One value that cannot be read must not keep the player from all the others.
  std::vector<std::string> faults;
  ForEachRow(data, [&](Json& json) {
    try {
      std::shared_ptr<DaoEntry> row = MakeEntry();
      if (old) row->SchemaConvertion(stored, json);
      try {
        row->Init(json);
      } catch (const std::invalid_argument&) {
        // The values are tried singly only after the whole row has failed. A new row then takes
        // the rest, as the failed one may be half filled.
        const Json readable = Readable(json, [this] { return MakeEntry(); }, faults);
        (row = MakeEntry())->Init(readable);
      }
      // A repeated id throws here and ends among the faults; the first row stays.
      Add(row);
      // Ids 3 and 7 leave the counter at 8, whatever their order.
      if (row->ID() >= f_sequenceID) f_sequenceID = row->ID() + 1;
    } catch (const std::invalid_argument& error) {
      faults.push_back(error.what());
    }
  });
  // Copies that players see of each other have no mark.
  if (old && stored && !engine::OnWorker())
    engine::World::Current().reportError("Schema Changed From: " + *stored + " to: " + schema.value);
  for (const std::string& fault : faults) engine::World::Current().reportError("Left out of the table " + Name() + ": " + fault);
}

Json ModifiableDao::ToDict() const {
  Json table = Dao::ToDict();
  table.Set(f_schema.key, f_schema.value);
  return table;
}

void ModifiableDao::Add(const std::shared_ptr<DaoEntry>& entry) {
  // Checked before binding, so that a refused row does not get this table as its parent.
  if (f_entries.Contains(entry->ID())) throw std::invalid_argument(Name() + " has a row " + entry->IDAsString() + " already");
  entry->BindParent(std::static_pointer_cast<ModifiableDao>(shared_from_this()));
  f_entries.Add(entry->ID(), entry);
}

// The counter rises by one even for a row with its own id: 50 put in at counter 4 leaves 5. A
// number is also spent when Add throws.
void ModifiableDao::InsertEntry(const std::shared_ptr<DaoEntry>& entry, bool isAutoIncrement) {
  if (entry == nullptr) throw std::invalid_argument("valus is null.");
  // A row that brings its own id takes a number all the same.
  const uint32_t number = f_sequenceID++;
  if (isAutoIncrement) entry->SetID(number);
  Add(entry);
  entry->status = DiffStatus::INSERTED;
}

// A repeated id throws out of the loop, and the rows before it stay inserted.
int32_t ModifiableDao::InsertEntries(const std::vector<std::shared_ptr<DaoEntry>>& entries, bool isAutoIncrement) {
  int32_t inserted = 0;
  for (const auto& entry : entries) {
    if (entry == nullptr) {
      engine::World::Current().reportError("Try to insert null entry.. Skip");
      continue;
    }
    InsertEntry(entry, isAutoIncrement);
    ++inserted;
  }
  return inserted;
}

std::shared_ptr<DaoEntry> ModifiableDao::RemoveEntry(uint32_t id) {
  std::shared_ptr<DaoEntry> row = GetEntry(id);
  if (row == nullptr) return nullptr;
  // The marks stay on the row after it has left the table, for whoever still holds it.
  row->status = DiffStatus::DELETED;
  row->isDisposed = true;
  f_entries.Remove(id);
  return row;
}

int32_t ModifiableDao::RemoveMatchedEntries(const std::function<bool(const DaoEntry&)>& match) {
  // The matches are gathered first, since removing rows would disturb a walk over the table.
  const auto rows = GetAllMatchedEntry<DaoEntry>(match);
  for (const auto& row : rows) RemoveEntry(row->ID());
  return static_cast<int32_t>(rows.size());
}

void ModifiableDao::Clear() {
  // Goes row by row so that each is marked as deleted. The counter is not reset, so new rows do
  // not take the old numbers.
  RemoveMatchedEntries([](const DaoEntry&) { return true; });
}

}  // namespace KvSystem
