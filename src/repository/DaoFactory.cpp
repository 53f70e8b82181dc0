/*
 * Turns rows from the backend into filled tables. One registry, expanded from
 * `repository/Tables.inc`, maps a table's base name to its group and to a function that makes it.
 * `CreateDao` looks the name up, makes the table and lets it read the rows. `CreateJoinedDaos`
 * first gathers the rows under their target names, then goes through `CreateDao` for each.
 */
#include "repository/DaoFactory.h"

#include "repository/MasterTables.h"
#include "repository/PlayerTables.h"

#include <stdexcept>

namespace KvSystem {

namespace {

template <class T>
std::shared_ptr<Dao> Make(OptionalText variant) {
  return std::unique_ptr<Dao>(new T(std::move(variant)));  // `make_shared` for each table would take half of this file's time to compile
}

struct Table {
  DaoFactory::Group group;
  std::shared_ptr<Dao> (*make)(OptionalText variant);
};

const engine::OrderedMap<std::string, Table>& Tables() {
  // Built at the first call, while other threads that arrive wait; it is const from then on.
  static const engine::OrderedMap<std::string, Table> TABLES{
#define PLAYER_TABLE(Name, Group_) {#Name, {DaoFactory::Group::Group_, Make<T3K::PlayerData::Name>}},
#define MASTER_TABLE(Name) {#Name, {DaoFactory::Group::Master, Make<T3K::MasterData::Name>}},
#include "repository/Tables.inc"
#undef PLAYER_TABLE
#undef MASTER_TABLE
  };
  return TABLES;
}

}  // namespace

std::shared_ptr<Dao> DaoFactory::CreateDao(std::string_view daoName, engine::Json data, const TableSchema& schema) {
  const DataNamespace name(daoName);
  // The base name alone picks the entry, so variants such as `Area_ev1` share it.
  const Table* table = Tables().Find(name.basename);
  if (table == nullptr) throw std::invalid_argument("DAO factory not found. " + std::string(daoName));
  const std::shared_ptr<Dao> dao = table->make(name.variant);
  try {
    dao->Read(std::move(data), schema);
  } catch (const std::exception& error) {
    throw std::invalid_argument(std::string(daoName) + ", " + error.what());
  }
  return dao;
}

std::vector<std::shared_ptr<Dao>> DaoFactory::CreateJoinedDaos(const engine::Json& data,
                                                               const std::function<std::string(std::string_view)>& nameOf,
                                                               const TableSchema& schema) {
  engine::OrderedMap<std::string, engine::Json> lists;
  for (const engine::JsonMember& member : data.Members()) {
    if (!member.value.IsList()) throw std::invalid_argument(member.name + ": expected a list");
    // A name that is met for the first time gets a fresh list. Members that map to one name add
    // up: 2 rows and then 3 make one table of 5, in the order of `data`.
    engine::Json& list = lists[nameOf(member.name)];
    if (!list.IsList()) list = engine::Json::List();
    for (const engine::Json& row : member.value.Items()) list.Append(row);
  }
  std::vector<std::shared_ptr<Dao>> tables;
  for (auto& [name, list] : lists) tables.push_back(CreateDao(name, std::move(list), schema));
  return tables;
}

bool DaoFactory::IsPlayerTable(std::string_view name) {
  // Takes a base name: no variant is split off here, and an unknown name answers false.
  const Table* table = Tables().Find(name);
  return table != nullptr && table->group != Group::Master;
}

std::vector<std::string> DaoFactory::Names(Group group) {
  std::vector<std::string> names;
  for (const auto& [name, table] : Tables())
    if (table.group == group) names.push_back(name);
  return names;
}

}  // namespace KvSystem
