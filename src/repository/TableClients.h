/*
 * Keeps members of `ServerSaveData` in step with tables of the backend's player data. `OnSync`
 * fills the member from the rows, `EnterData` lists the member's entities in `entityList`, and
 * `OnUpdate` carries a changed entity into its row and registers that row with the transaction.
 * `OnSync` leaves `entityList` empty, so `EnterData` has to follow it. The clients differ in how
 * an entity finds its row: by its key, as row 0, or by a number that the table gave out. `Link`
 * moves the values both ways, and the first flag of `Columns` is true on the way from row to
 * entity.
 */
#pragma once

#include "backend/requests/NetworkManager.h"
#include "player/ServerSaveData.h"
#include "repository/Columns.h"
#include "repository/PlayerClients.h"

#include <algorithm>
#include <set>

namespace Orvane::Network {

using KvSystem::StorableDaoTransaction;

// Clients made of a member of `ServerSaveData`, a table, and what the table holds of its entity:
//
//   static void Link(const Columns& link, StickerEntry& row, StickerEntity& sticker) { link(row.brandNew, sticker.brandNew); }
//   KeyedClient<&ServerSaveData::stickerDictionary, Sticker>

template <class Entity>
int32_t KeyOf(const Entity& entity) {
  // The first member that exists decides, so the order matters for an entity with several: one
  // that has both `teamNo` and `ID` is found by `teamNo`.
  if constexpr (requires { entity.teamNo; }) return entity.teamNo;
  else if constexpr (requires { entity.primaryKey; }) return entity.primaryKey;
  else if constexpr (requires { entity.playerID; }) return entity.playerID;
  else if constexpr (requires { entity.ID(); }) return entity.ID();
  else return entity.ID;
}

template <class Entity>
int32_t GroupOf(const Entity& entity) {
  // Decided at compile time: an entity without `eventID` must have `loginBonusID`, or the template
  // does not compile.
  if constexpr (requires { entity.eventID; }) return entity.eventID;
  else return entity.loginBonusID;
}

// Only picks a constructor that the entity has; the callers run `Link` afterwards for the other
// columns.
template <class Entity, class Row>
std::shared_ptr<Entity> MakeEntity(const Row& row) {
  const auto ID = static_cast<int32_t>(row.ID());
  // This test has to come before the one for `limitBreakExp` alone, as these rows have that member
  // too and their entities take three arguments.
  if constexpr (requires { row.equipmentID; })
    return std::make_shared<Entity>(row.equipmentID, row.limitBreakExp, int64_t{row.ID()});
  else if constexpr (requires { row.effectTime; })
    return std::make_shared<Entity>(row.eventID, row.itemID, row.usedDate, row.effectTime, int64_t{row.ID()});
  else if constexpr (std::is_constructible_v<Entity, int32_t>) return std::make_shared<Entity>(ID);
  else if constexpr (requires { row.limitBreakExp; }) return std::make_shared<Entity>(ID, row.limitBreakExp);
  else if constexpr (std::is_default_constructible_v<Entity>) return std::make_shared<Entity>();
  else return std::make_shared<Entity>(ID, Entity::SavePriority::High);
}

/// Between one table and the part of `ServerSaveData` that it fills.
template <auto TOPIC, class Table>
class TableClient : public PlayerDataClient {
 public:
  TableClient() : PlayerDataClient(std::string(Table::NAME)) {}

  const void* Topic() const override { return &Part(); }

 protected:
  using Row = typename Table::Entry;
  // Looked up through `Work()` on each call, so it follows the save data that is current. `Topic`
  // hands out the address of this same member.
  static auto& Part() { return (*Work().serverSaveData).*TOPIC; }
  static Table& Rows() { return Work().network->playerData().context->template Table<Table>(); }

  template <class Entity>
  static void Write(StorableDaoTransaction& transaction, const std::shared_ptr<Row>& row, Entity& entity, bool added) {
    // The overload of `Link` is looked up by the argument types when the template is instantiated,
    // so a pair of row and entity without one fails to compile.
    Link(Columns(false, added), *row, entity);
    entity.Store();
    transaction.Register(row);
  }
  template <class Entity>
  static void Write(StorableDaoTransaction& transaction, Entity& entity, int32_t key) {
    // A new row gets its id before it is inserted, because `false` tells the table not to number
    // it. `added` travels on through `Columns`, so that `Link` can tell a new row from an old one.
    std::shared_ptr<Row> row = Rows().GetEntry(static_cast<uint32_t>(key));
    const bool added = row == nullptr;
    if (added) {
      row = std::make_shared<Row>();
      row->SetID(static_cast<uint32_t>(key));
      Rows().InsertEntry(row, false);
    }
    Write(transaction, row, entity, added);
  }

  static void Remove(StorableDaoTransaction& transaction, const Row& row) {
    const auto removed = Rows().RemoveEntry(row.ID());
    // Without such a row there is nothing to register, and the save priority stays as it was.
    if (removed == nullptr) return;
    transaction.Register(removed);
    Work().network->playerData().highSavePriorityUpdated = true;
  }
  /// Looks only at the rows that have such a date.
  static void KeepNewest(StorableDaoTransaction& transaction, size_t count, int64_t Row::*date) {
    // Sorts by ascending date and cuts the newest `count` off the end, so that what is left is to
    // be removed. With a count of 2 and the dates 50, 0, 10 and 30, the 0 is dropped from the
    // list, 10, 30, 50 remain, and the row of 10 goes. Among equal dates the row that the table
    // lists first goes first.
    auto rows = Rows().GetAllEntries();
    std::erase_if(rows, [date](const auto& row) { return (*row).*date == 0; });
    if (rows.size() <= count) return;
    std::ranges::stable_sort(rows, {}, [date](const auto& row) { return (*row).*date; });
    rows.resize(rows.size() - count);
    for (const auto& row : rows) Remove(transaction, *row);
  }
};

/// An entity a row.
template <auto TOPIC, class Table>
class KeyedClient : public TableClient<TOPIC, Table> {
  using Base = TableClient<TOPIC, Table>;

 public:
  void EnterData() override {
    this->entityList.clear();
    for (const auto& [key, entity] : Base::Part()) this->entityList.push_back(entity);
  }
  void OnSync(PlayerDataClient::Context& context) override {
    this->entityList.clear();
    auto& part = Base::Part();
    part.clear();
    for (const auto& row : context.template Table<Table>().GetAllEntries()) {
      if (!IsRead(row->ID())) continue;
      const auto entity = MakeEntity<Entity>(*row);
      Link(Columns(true, false), *row, *entity);
      entity->Store();
      // The key is read after `Link`, which may have set the very member that `KeyOf` uses.
      part.Add(KeyOf(*entity), entity);
    }
  }

 protected:
  using Entity = typename std::decay_t<decltype(Base::Part().begin()->second)>::element_type;
  // Goes through `uint32_t` to match row ids, which are unsigned: the key -1 becomes 4294967295,
  // as it does in `Write`.
  static int64_t NumberOf(const Entity& entity) { return static_cast<uint32_t>(KeyOf(entity)); }
  virtual bool IsRead(uint32_t ID) const { return true; }
  bool OnUpdate(StorableDaoTransaction& transaction, Orvane::Entity& entity) override {
    // The cast holds because `EnterData` lists only entities of this part.
    auto& changed = static_cast<Entity&>(entity);
    this->Write(transaction, changed, KeyOf(changed));
    return true;
  }
};

/// Row 0, whose entity is there even before the row.
template <auto TOPIC, class Table>
class SingleClient : public TableClient<TOPIC, Table> {
  using Base = TableClient<TOPIC, Table>;

 public:
  void EnterData() override { this->entityList = {Base::Part()}; }
  void OnSync(PlayerDataClient::Context& context) override {
    this->entityList.clear();
    const auto entity = std::make_shared<Entity>();
    // Without a row the entity keeps its default values, and still replaces the one from before.
    if (const auto row = context.template Table<Table>().GetEntry(0)) Link(Columns(true, false), *row, *entity);
    entity->Store();
    Base::Part() = entity;
  }

 protected:
  using Entity = typename std::decay_t<decltype(Base::Part())>::element_type;
  bool OnUpdate(StorableDaoTransaction& transaction, Orvane::Entity& entity) override {
    this->Write(transaction, static_cast<Entity&>(entity), 0);
    return true;
  }
};

/// Rows that the table numbers: an entity has the number -1 until its first save. The part is one list, or one for each
/// `GroupOf` its entities.
template <auto TOPIC, class Table>
class NumberedClient : public TableClient<TOPIC, Table> {
  using Base = TableClient<TOPIC, Table>;
  using Place = typename std::decay_t<decltype(Base::Part())>::value_type;
  // The elements of a map are pairs and have `second`, those of a list are the pointers to the
  // entities. This tells the two layouts apart.
  static constexpr bool GROUPED = requires(Place place) { place.second; };
  // Gives both layouts a list type whose `value_type` is the pointer to an entity, so that
  // `Entity` is derived in one way. For a plain list the vector serves only as a wrapper for that.
  template <class T>
  struct ListOf {
    using Type = std::vector<T>;
  };
  template <class Key, class List>
  struct ListOf<std::pair<Key, List>> {
    using Type = List;
  };

 public:
  void EnterData() override {
    this->entityList.clear();
    if constexpr (GROUPED)
      for (const auto& [group, entities] : Base::Part())
        this->entityList.insert(this->entityList.end(), entities.begin(), entities.end());
    else this->entityList.assign(Base::Part().begin(), Base::Part().end());
  }
  void OnSync(PlayerDataClient::Context& context) override {
    this->entityList.clear();
    auto& part = Base::Part();
    part.clear();
    for (const auto& row : context.template Table<Table>().GetAllEntries()) {
      const auto entity = MakeEntity<Entity>(*row);
      NumberOf(*entity) = row->ID();
      Link(Columns(true, false), *row, *entity);
      entity->Store();
      if constexpr (GROUPED) part[GroupOf(*entity)].push_back(entity);
      else part.push_back(entity);
    }
  }

 protected:
  using Entity = typename ListOf<Place>::Type::value_type::element_type;

  // A reference, since `OnSync` and `OnUpdate` write the row's number into the entity through it.
  static TrackedLong& NumberOf(Entity& entity) {
    if constexpr (requires { entity.uniqueID; }) return entity.uniqueID;
    else if constexpr (requires { entity.messageID; }) return entity.messageID;
    else return entity.ID;
  }
  bool OnUpdate(StorableDaoTransaction& transaction, Orvane::Entity& changed) override {
    auto& entity = static_cast<Entity&>(changed);
    TrackedLong& number = NumberOf(entity);
    // An entity whose number finds no row is treated like a new one. One with -1 gets a fresh row;
    // if the table numbers that 8, the entity has 8 before `Write` runs, and its next save finds
    // row 8 again.
    std::shared_ptr<typename Base::Row> row = number < 0 ? nullptr : Base::Rows().GetEntry(static_cast<uint32_t>(number));
    const bool added = row == nullptr;
    if (added) {
      row = std::make_shared<typename Base::Row>();
      Base::Rows().InsertEntry(row, true);
      number = row->ID();
    }
    Base::Write(transaction, row, entity, added);
    return true;
  }
};

/// A `KeyedClient` or `NumberedClient` whose rows go with their entities.
template <class Base>
class OwnedClient final : public Base {
 public:
  void EnterData() override {
    Base::EnterData();
    f_entered = true;
  }
  // An entity that left the list can no longer report a change itself, so the differing counts
  // give it away.
  bool HasChanged() const override { return Base::HasChanged() || this->Rows().size() != this->entityList.size(); }
  void OnSync(PlayerDataClient::Context& context) override {
    Base::OnSync(context);
    f_entered = false;
  }

 private:
  void OnAllUpdated(StorableDaoTransaction& transaction) override {
    // After a load the list is empty, which does not mean that the player has nothing.
    if (!f_entered) return;
    // The entities' numbers must be settled by now, as a row whose number is not among them is
    // removed. With the rows 1, 2 and 3 and the entities 1 and 3, row 2 goes.
    std::set<int64_t> owned;
    for (const auto& entity : this->entityList) owned.insert(Base::NumberOf(static_cast<typename Base::Entity&>(*entity)));
    for (const auto& row : this->Rows().GetAllEntries())
      if (!owned.contains(row->ID())) this->Remove(transaction, *row);
  }

  bool f_entered = false;
};

// Makes the clients in the order of the template arguments. They are pushed one by one because an
// initializer list would have to copy the `unique_ptr`s.
template <class... Clients>
PlayerDataClients ClientList() {
  PlayerDataClients clients;
  (clients.push_back(std::make_unique<Clients>()), ...);
  return clients;
}

}  // namespace Orvane::Network
