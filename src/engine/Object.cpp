/*
 * Gives objects their numbers and keeps one table of classes for lookup by name and for their
 * fields. Add fills the names that Find reads; FieldsOf builds a class's list on first request and
 * keeps it. One lock guards both maps.
 */
#include "engine/Object.h"

#include <atomic>
#include <mutex>

namespace engine {

Object::Object() {
  static int32_t last = 0;
  f_instanceID = ++last;
}

const ClassInfo& Object::Class() {
  static const ClassInfo info{.name = "engine.Object"};
  return info;
}

namespace classes {

namespace {
struct Table {
  std::unordered_map<std::string_view, const ClassInfo*> byName;
  std::unordered_map<const ClassInfo*, std::vector<Field>> fields;
  std::mutex lock;
};
// Made on first use, so classes can be added while other statics are still being set up.
Table& Get() {
  static Table table;
  return table;
}
}  // namespace

const ClassInfo* Find(std::string_view name) {
  Table& table = Get();
  const std::lock_guard lock(table.lock);
  const auto found = table.byName.find(name);
  return found == table.byName.end() ? nullptr : found->second;
}

void Add(std::span<const ClassInfo* const> list) {
  Table& table = Get();
  const std::lock_guard lock(table.lock);
  // A later class of the same name replaces the earlier one. The key does not own its characters,
  // so the name must outlive the table.
  for (const ClassInfo* info : list) table.byName[info->name] = info;
}

std::span<const Field> FieldsOf(const ClassInfo& info) {
  Table& table = Get();
  const std::lock_guard lock(table.lock);
  const auto [entry, made] = table.fields.try_emplace(&info);
  if (made) {
    std::vector<const ClassInfo*> line;
    for (const ClassInfo* c = &info; c != nullptr; c = c->base) line.push_back(c);
    // From the root down, so inherited fields come first. `fields()` runs under the lock and must
    // not call back into this table.
    for (size_t i = line.size(); i-- > 0;) {
      if (line[i]->fields == nullptr) continue;
      const auto own = line[i]->fields();
      entry->second.insert(entry->second.end(), own.begin(), own.end());
    }
  }
  return entry->second;
}

}  // namespace classes

}  // namespace engine
