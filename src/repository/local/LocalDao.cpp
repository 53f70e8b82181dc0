/*
 * Implements a table of rows with a log of what happened to them. Each change goes through the
 * log: inserting and removing write to it directly, and a bound row reports its update through
 * `SetDirty`. The log holds one status for each id, merged from successive changes, and
 * `GetDiffList` turns it into operations. Loading and copying go through `Read`, which logs
 * nothing. Changes take the lock through `Lock`, which throws while a `Guard` is reading.
 */
#include "repository/local/LocalDao.h"

#include "engine/World.h"
#include "partner/Exceptions.h"
#include "partner/TypeName.h"

#include <stdexcept>

namespace T3K::Repository::LocalUserData {

using engine::Json;
using DiffStatus = LocalDaoEntryDiffStat::DiffStatus;

namespace {

// Indexed by the number of a `DiffStatus`, so the order must be that of the enum.
constexpr const char* STATUS_NAMES[] = {"INSERTED", "UPDATED", "DELETED", "INSERT_DELETED"};

}  // namespace

void LocalDaoEntry::BindParant(const std::shared_ptr<LocalDao>& table) {
  if (Parent() != nullptr) throw std::logic_error("Trying to re-bind a parent");
  f_parent = table;
}

// The table keys its rows by id, so a new id on a bound row would leave it under its old key.
void LocalDaoEntry::SetID(uint32_t id) {
  if (Parent() != nullptr)
    throw std::invalid_argument("Trying to set ID which is already set. " + Row().IDAsString() + " : " + std::to_string(id));
  Row().SetID(id);
}

void LocalDaoEntry::SetDirty() {
  // A removed row has no table any more and logs nothing here; `RemoveEntry` has already logged
  // it.
  if (const auto table = Parent()) table->MakeUpdateDiffLog(*this);
}

void LocalDaoEntry::Dispose() {
  f_parent.reset();
  Row().isDisposed = true;
}

// A row that is already logged as deleted keeps its status, and the call is only reported.
void LocalDaoEntryDiffStat::MakeDeleted() {
  if (Status == DiffStatus::INSERTED) Status = DiffStatus::INSERT_DELETED;
  else if (Status == DiffStatus::UPDATED) Status = DiffStatus::DELETED;
  else
    engine::World::Current().reportError(std::string("Cannot change status to deleted from status : ") +
                                         STATUS_NAMES[static_cast<int32_t>(Status)]);
}

std::string LocalDaoEntryDiffStat::ToString() const {
  return std::string("[LocalDaoEntryDiffStat: Status=") + STATUS_NAMES[static_cast<int32_t>(Status)] +
         ", ID=" + std::to_string(ID) + "]";
}

// The recursive mutex would let the reading thread change the log that it is walking; the flag
// makes `Lock` refuse that as well. It is set once the mutex is held and cleared before the mutex
// is released.
class LocalDao::Guard {
 public:
  explicit Guard(const LocalDao& dao) : f_dao(dao), f_lock(dao.f_gate) { dao.f_isDiffGuarded = true; }
  ~Guard() { f_dao.f_isDiffGuarded = false; }

 private:
  const LocalDao& f_dao;
  std::scoped_lock<std::recursive_mutex> f_lock;
};

std::unique_lock<std::recursive_mutex> LocalDao::Lock() const {
  if (f_isDiffGuarded) throw KvSystem::InvalidOperationException("DiffLog is busy.");
  return std::unique_lock(f_gate);
}

// `typeid` of the object itself yields the concrete class, not `LocalDao`.
std::string LocalDao::DictionaryKey() const { return KvSystem::TypeName(typeid(*this)); }

// Also true when the log holds only rows that came and went, which `GetDiffList` leaves out.
bool LocalDao::IsChanged() const { return f_entryDiffLogDict.begin() != f_entryDiffLogDict.end(); }

void LocalDao::Read(const Json& rows) {
  if (!rows.IsList() && !rows.IsObject()) throw std::invalid_argument("expected a table");
  const auto read = [this](const Json& row) {
    const Entry entry = MakeEntry();
    entry->Row().Init(row);
    Add(entry);
    // Keeps the next number above the ids that were read: after rows 3 and 7 it is 8.
    if (entry->Row().ID() >= f_sequenceID) f_sequenceID = entry->Row().ID() + 1;
  };
  for (const Json& row : rows.Items()) read(row);
  // The names of the members are ignored; a row's own id becomes its key.
  for (const engine::JsonMember& member : rows.Members()) read(member.value);
}

std::vector<uint8_t> LocalDao::SerializeToBytes() const {
  const std::string text = ToList().Write();
  return {text.begin(), text.end()};
}

void LocalDao::ReadBytes(std::span<const uint8_t> bytes) {
  engine::JsonError error;
  const auto rows = Json::Parse({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, &error, DictionaryKey());
  if (!rows) throw std::invalid_argument(error.Message());
  Read(*rows);
}

LocalDao::Entry LocalDao::GetEntry(const std::string& key) const {
  const Entry* entry = f_entryDict.Find(key);
  return entry == nullptr ? nullptr : *entry;
}

void LocalDao::Add(const Entry& entry) {
  // Checked before the row is bound, so that a refused row still belongs to no table. Binding
  // comes before the dictionary, so a row of another table throws without leaving a trace here.
  if (Exists(entry->Row().IDAsString()))
    throw std::invalid_argument("the table has a row " + entry->Row().IDAsString() + " already");
  entry->BindParant(shared_from_this());
  f_entryDict.Add(entry->Row().IDAsString(), entry);
}

void LocalDao::InsertEntry(const Entry& entry, bool isAutoIncrement) {
  if (entry == nullptr) throw std::invalid_argument("entry is null.");
  const auto lock = Lock();
  // A row that brings its own id takes a number all the same.
  const uint32_t number = f_sequenceID++;
  // Has to come before `Add`, which files the row under its id and binds it, after which `SetID`
  // throws.
  if (isAutoIncrement) entry->SetID(number);
  Add(entry);
  MakeInsertDiffLog(*entry);
}

int32_t LocalDao::InsertEntries(const std::vector<Entry>& entries, bool isAutoIncrement) {
  int32_t count = 0;
  for (const Entry& entry : entries) {
    if (entry == nullptr) {
      engine::World::Current().reportError("Try to insert null entry.. Skip");
      continue;
    }
    // A duplicate id throws out of the loop, and the rows inserted before it stay.
    InsertEntry(entry, isAutoIncrement);
    count++;
  }
  return count;
}

LocalDao::Entry LocalDao::RemoveEntry(const std::string& key) {
  const Entry entry = GetEntry(key);
  if (entry == nullptr) return nullptr;
  // Logged first: if the log is being read, this throws while the row is still in place.
  MakeDeleteDiffLog(*entry);
  entry->Dispose();
  f_entryDict.Remove(key);
  return entry;
}

void LocalDao::Clear() {
  const auto lock = Lock();
  // Walks a copy, as each removal changes the dictionary. The removals are logged one by one, and
  // the numbering goes on from where it was.
  for (const Entry& entry : Entries()) RemoveEntry(entry->Row().IDAsString());
}

void LocalDao::MakeInsertDiffLog(const LocalDaoEntry& entry) {
  const auto lock = Lock();
  // Creates a null pointer for an id that is not in the log yet, hence the test below. If row 7
  // was removed and another row 7 comes, the log says UPDATED, which `GetDiffList` gives as
  // "replace".
  auto& stat = f_entryDiffLogDict[entry.Row().IDAsString()];
  // Whoever reads the log may still have a row that was removed: the new one takes its place.
  const bool replaces = stat != nullptr && stat->Status == DiffStatus::DELETED;
  stat = std::make_shared<LocalDaoEntryDiffStat>(replaces ? DiffStatus::UPDATED : DiffStatus::INSERTED, entry.Row().ID());
}

void LocalDao::MakeUpdateDiffLog(const LocalDaoEntry& entry) {
  const auto lock = Lock();
  f_entryDiffLogDict.Remove(entry.Row().IDAsString());
  f_entryDiffLogDict.Add(entry.Row().IDAsString(),
                         std::make_shared<LocalDaoEntryDiffStat>(DiffStatus::UPDATED, entry.Row().ID()));
}

void LocalDao::MakeDeleteDiffLog(const LocalDaoEntry& entry) {
  const auto lock = Lock();
  // Merges with what is logged: a row inserted and removed within one log ends as INSERT_DELETED.
  if (auto* stat = f_entryDiffLogDict.Find(entry.Row().IDAsString())) (*stat)->MakeDeleted();
  else
    f_entryDiffLogDict.Add(entry.Row().IDAsString(),
                           std::make_shared<LocalDaoEntryDiffStat>(DiffStatus::DELETED, entry.Row().ID()));
}

void LocalDao::ClearDiffLog() {
  // Takes the mutex directly, so it waits for a reader on another thread where `Lock` would throw.
  const std::scoped_lock lock(f_gate);
  f_entryDiffLogDict.clear();
}

Json LocalDao::GetDiffList() const {
  static constexpr const char* OPERATIONS[] = {"add", "replace", "remove"};
  const Guard guard(*this);
  Json list = Json::List();
  for (const auto& [key, stat] : f_entryDiffLogDict) {
    // Has to precede the lookup, as `OPERATIONS` has no name for this status.
    if (stat->Status == DiffStatus::INSERT_DELETED) continue;
    Json operation;
    operation.Set("op", OPERATIONS[static_cast<int32_t>(stat->Status)]);
    operation.Set("path", "/" + key);
    // The row as it is now, not as it was when logged. A removed one is no longer found and gets
    // no value.
    if (const Entry entry = GetEntry(key)) operation.Set("value", entry->Row().ToDict());
    list.Append(std::move(operation));
  }
  return list;
}

Json LocalDao::ToDict() const {
  std::vector<engine::JsonMember> members;
  for (const auto& [key, entry] : f_entryDict) members.push_back({key, entry->Row().ToDict()});
  return members;
}

Json LocalDao::ToList() const {
  Json list = Json::List();
  for (const auto& [key, entry] : f_entryDict) list.Append(entry->Row().ToDict());
  return list;
}

// Goes through JSON, so the copy has rows of its own. Its numbering is worked out from the rows
// present: with 4 as the highest id it goes on at 5, even if the source had got further.
std::shared_ptr<LocalDao> LocalDao::CloneRaw() const {
  auto copy = New();
  copy->Read(ToList());
  return copy;
}

std::shared_ptr<LocalDao> LocalDao::Clone() const {
  const auto lock = Lock();
  auto copy = CloneRaw();
  // Copies the map but not the stats in it: a status changed by `MakeDeleted` shows in both
  // tables, while a stat that is added or replaced stays in one.
  copy->f_entryDiffLogDict = f_entryDiffLogDict;
  return copy;
}

std::string LocalDao::ToString() const {
  const Guard guard(*this);
  std::string text = DictionaryKey() + "\n";
  for (const auto& [key, entry] : f_entryDict) text += key + " : " + entry->Row().ToDict().Write() + "\n";
  for (const auto& [key, stat] : f_entryDiffLogDict) text += stat->ToString() + "\n";
  return text;
}

}  // namespace T3K::Repository::LocalUserData
