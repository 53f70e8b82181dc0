/*
 * Checks how player data moves between JSON and memory, using a small table of its own with fields
 * of the kinds under test. Single rows go through Init, ToDict and Clone, then whole tables give
 * out IDs, convert rows of another schema and join several members. A bad row throws from Init,
 * while a table goes on with its other rows and tells engine::World, so tests that count such
 * reports set reportError first.
 */
#include "backend/data/Dao.h"
#include "engine/World.h"
#include "repository/DaoFactory.h"

#include <gtest/gtest.h>

using engine::Json;
using namespace KvSystem;

namespace {

struct GardenEntry : Record<GardenEntry> {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(GardenEntry, trees), FIELD(GardenEntry, planted), FIELD(GardenEntry, open),
                                           FIELD(GardenEntry, name),  FIELD(GardenEntry, beds),    FIELD(GardenEntry, notes),
                                           FIELD(GardenEntry, flags)};
    return FIELDS;
  }
  // Writes the version it was given into the name, so a test can see from a row whether the
  // conversion ran and with what.
  void SchemaConvertion(const OptionalText& version, Json& row) override { row.Set("name", version.value_or("none")); }

  int32_t trees = 0;
  int64_t planted = 0;
  bool open = false;
  OptionalText name;
  OptionalList<OptionalList<int32_t>> beds;
  OptionalList<OptionalText> notes;
  OptionalList<engine::Flag> flags;
};
using Garden = PlayerTable<"Garden", GardenEntry>;

std::shared_ptr<Garden> Read(std::string_view json) {
  auto table = std::make_shared<Garden>();
  table->Read(Json::Parse(json).value(), {});
  return table;
}

TEST(DaoTest, RowsAreReadStrictlyAndWrittenWhole) {
  struct Case {
    const char *row, *written;  // null: refused
  };
  const char* EMPTY = R"({"ID":7,"trees":0,"planted":0,"open":false,"name":null,"beds":null,"notes":null,"flags":null})";
  // Integers keep their low bits: 4294967297 is 2^32 + 1 and becomes 1 in the 32-bit trees but
  // stays whole in the 64-bit planted, 2147483648 turns into -2147483648, and an ID of -1 into
  // 4294967295. Nulls inside lists drop out, so [[1,null,3],null,[]] is written as [[1,3],[]]. A
  // missing ID or a wrong type refuses the row, 5.0 for an integer included.
  const Case CASES[] = {
      {R"({"ID":7})", EMPTY},
      {R"({"ID":7,"trees":null,"name":null,"other":3})", EMPTY},
      {R"({"ID":-1,"trees":4294967297,"planted":4294967297,"open":true,"name":""})",
       R"({"ID":4294967295,"trees":1,"planted":4294967297,"open":true,"name":"","beds":null,"notes":null,"flags":null})"},
      {R"({"flags":[true,null,false],"notes":["a",null],"beds":[[1,null,3],null,[]],"ID":1,"trees":2147483648})",
       R"({"ID":1,"trees":-2147483648,"planted":0,"open":false,"name":null,"beds":[[1,3],[]],"notes":["a"],"flags":[true,false]})"},
      {R"({"trees":1})", nullptr},
      {R"({"ID":"1"})", nullptr},
      {R"({"ID":1,"trees":5.0})", nullptr},
      {R"({"ID":1,"open":1})", nullptr},
      {R"({"ID":1,"name":5})", nullptr},
      {R"({"ID":1,"beds":[1]})", nullptr},
      {R"([])", nullptr},
  };
  for (const auto& [row, written] : CASES) {
    GardenEntry entry;
    // Leftovers from an earlier use. Init must put them back, since the first case expects trees 0
    // and beds null although its row names neither.
    entry.trees = 9;
    entry.beds.emplace();
    if (written == nullptr) {
      EXPECT_THROW(entry.Init(Json::Parse(row).value()), std::invalid_argument) << row;
      continue;
    }
    entry.Init(Json::Parse(row).value());
    EXPECT_EQ(entry.ToDict().Write(), written);
    EXPECT_EQ(entry.Clone()->ToDict().Write(), written);
  }
}

TEST(DaoTest, TablesNumberTheirRowsAndKnowTheirSchema) {
  engine::World world;
  const auto table = Read(R"({"schemaVersion":"Initial Version","3":{"ID":3},"5":{"ID":9,"trees":2}})");
  // Rows are known by their ID, not by the member that held them: the one under "5" has ID 9, so
  // the sequence stands at 10 and GetEntry(5) finds nothing.
  EXPECT_EQ(table->sequenceID(), 10u);
  EXPECT_EQ(table->GetEntry(5), nullptr);
  EXPECT_EQ(table->Entries<GardenEntry>().back()->trees, 2);
  EXPECT_FALSE(table->Entries<GardenEntry>().front()->name);

  const auto fifty = std::make_shared<GardenEntry>(), next = std::make_shared<GardenEntry>();
  fifty->SetID(50);
  // With false a row keeps its own ID and leaves the sequence alone, so the next row gets 11, not
  // 51.
  table->InsertEntry(fifty, false);
  table->InsertEntry(next, true);
  EXPECT_EQ(next->ID(), 11u);
  EXPECT_EQ(next->status, DiffStatus::INSERTED);
  EXPECT_THROW(table->InsertEntry(next, true), std::invalid_argument);
  EXPECT_THROW(table->InsertEntry(fifty->Clone(), false),
               std::invalid_argument);
  EXPECT_EQ(table->RemoveEntry(50), fifty);
  EXPECT_EQ(fifty->status, DiffStatus::DELETED);
  EXPECT_EQ(table->RemoveEntry(50), nullptr);
  EXPECT_EQ(table->ToDict().Members().back().name, "schemaVersion");
  EXPECT_EQ(table->size(), 3u);

  const auto copy = std::static_pointer_cast<Garden>(table->Clone());
  EXPECT_EQ(copy->ToDict().Write(), table->ToDict().Write());
  // Row 11 is INSERTED in the table, but its copy starts as UPDATED.
  EXPECT_EQ(copy->GetEntry(11)->status, DiffStatus::UPDATED);
  int32_t faults = 0;
  std::string told;
  world.reportError = [&](std::string_view text) { ++faults, told = text; };
  // The null is reported and skipped, and the two real rows get 12 and 13. The result counts just
  // the rows that went in.
  EXPECT_EQ(copy->InsertEntries({std::make_shared<GardenEntry>(), nullptr, std::make_shared<GardenEntry>()}, true), 2);
  EXPECT_EQ(faults, 1);
  EXPECT_EQ(copy->GetLastMatchedEntry<GardenEntry>([](const auto&) { return true; })->ID(), 13u);
  EXPECT_EQ(copy->GetFirstMatchedEntry<GardenEntry>([](const auto& row) { return row.ID() > 11; })->ID(), 12u);
  EXPECT_EQ(copy->GetFirstMatchedEntry<GardenEntry>([](const auto& row) { return row.ID() > 13; }), nullptr);
  EXPECT_EQ(table->size(), 3u);

  // Rows of another schema, or of none, pass through their conversion first. A list has no schema.
  EXPECT_EQ(Read(R"({"1":{"ID":1},"schemaVersion":"old"})")->Entries<GardenEntry>()[0]->name, "old");
  EXPECT_EQ(told, "Schema Changed From: old to: Initial Version");
  EXPECT_EQ(Read(R"({"1":{"ID":1}})")->Entries<GardenEntry>()[0]->name, "none");
  EXPECT_FALSE(Read(R"([{"ID":1}])")->Entries<GardenEntry>()[0]->name);
  EXPECT_EQ(Read("[]")->sequenceID(), 1u);
  EXPECT_THROW(Read("3"), std::invalid_argument);
}

TEST(DaoTest, OneTableIsMadeOutOfTheRowsOfSeveralMembers) {
  const Json data = Json::Parse(R"({"a_1":[{"ID":1,"type":2}],"b":[],"a_2":[{"ID":4,"type":3}]})").value();
  const auto nameOf = [](std::string_view member) {
    return std::string(member.starts_with("a") ? "EventTime" : "DebugEventTime");
  };
  // Both a-members map to EventTime and share one table of two rows; the empty b still yields a
  // table.
  const auto tables = DaoFactory::CreateJoinedDaos(data, nameOf, {});
  ASSERT_EQ(tables.size(), 2u);
  EXPECT_EQ(tables[0]->Name(), "EventTime");
  EXPECT_EQ(tables[0]->size(), 2u);
  EXPECT_EQ(tables[1]->size(), 0u);
}

TEST(DaoTest, AValueThatCannotBeReadCostsNothingElse) {
  engine::World world;
  std::vector<std::string> told;
  world.reportError = [&](std::string_view text) { told.emplace_back(text); };
  // Three reports come from here: the trees of row 1, which fall back to their default while the
  // name survives, the 7 that is no row, and the second row with ID 2.
  const auto table = Read(R"({"schemaVersion":"Initial Version","1":{"ID":1,"trees":"","name":"rose"},"2":{"ID":2,"trees":4},"3":7,"4":{"ID":2,"trees":9}})");
  EXPECT_EQ(table->size(), 2u);
  const auto rows = table->Entries<GardenEntry>();
  EXPECT_EQ(rows[0]->name, "rose");
  EXPECT_EQ(rows[0]->trees, GardenEntry().trees);
  EXPECT_EQ(rows[1]->trees, 4) << "the first of two rows stays";
  EXPECT_EQ(told.size(), 3u);
}

}  // namespace
