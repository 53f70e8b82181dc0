/*
 * Tests local tables from single rows up to files. Notes is a small table that logs its changes;
 * NoteRepository reaches it through an accessor, and a transaction writes it to disk while the
 * world steps. Prices is its counterpart for data that ships with the game: a dictionary parsed
 * from a raw asset and read through an accessor of the same kind. The last test covers the
 * conversions from JSON to lists and dictionaries.
 */
#include "../TemporaryFolder.h"
#include "engine/Files.h"
#include "engine/GZip.h"
#include "engine/World.h"
#include "repository/local/DictionaryFactory.h"
#include "repository/local/LocalRepository.h"
#include "repository/local/MasterAccessors.h"

#include <gtest/gtest.h>

namespace T3K::Repository::LocalUserData {
namespace {

using engine::Json;
using namespace KvSystem;

// Just the text is listed as a field; the ID that appears in the JSON comes from the base.
struct NoteEntry : LocalRecord<NoteEntry> {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(NoteEntry, text)};
    return FIELDS;
  }

  OptionalText text;
};
struct Notes final : LocalDaoBase<Notes, NoteEntry> {};

struct Note : Domain::EntityBase<Note, uint32_t> {
  using EntityBase::SetId;
};
struct NoteRepository : LocalDaoRepositoryBase<Notes, std::string> {
  // The id has to belong to a loaded row, as the entry is used without a check. A row with no text
  // gives an empty string.
  std::string Get(const uint32_t& id) const override { return daoAccessor.GetEntry(id)->text.value_or(""); }
};

std::shared_ptr<NoteEntry> NewNote(const char* text) {
  const auto note = std::make_shared<NoteEntry>();
  note->text = text;
  return note;
}

TEST(LocalDataTest, TheLogTellsWhatHasBecomeOfEachRow) {
  const auto notes = std::make_shared<Notes>();
  // The IDs are out of order on purpose: a new row gets one more than the highest, 9 + 1 = 10, and
  // not one more than the last. Reading does not count as a change.
  notes->Read(Json::Parse(R"([{"ID":5,"text":"five"},{"ID":9},{"ID":6}])").value());
  EXPECT_FALSE(notes->IsChanged());
  const auto kept = NewNote("kept"), brief = NewNote("brief");
  notes->InsertEntry(kept, true);
  EXPECT_EQ(kept->ID(), 10u);
  EXPECT_THROW(kept->SetID(3), std::invalid_argument);
  const auto twin = NewNote("twin");
  twin->SetID(10);
  EXPECT_THROW(notes->InsertEntry(twin, false), std::invalid_argument);
  // Row 11 comes and goes before the log is read, so the log says nothing of it.
  notes->InsertEntry(brief, true);
  notes->RemoveEntry(brief->IDAsString());
  notes->RemoveEntry("9");
  std::static_pointer_cast<NoteEntry>(notes->GetEntry("5"))->SetDirty();
  // A change followed by a removal leaves just the removal. The log lists rows in the order in
  // which they were first touched: 10, 9, 5, 6.
  notes->GetEntry("6")->SetDirty();
  const auto six = notes->RemoveEntry("6");
  EXPECT_EQ(notes->GetDiffList().Write(),
            R"([{"op":"add","path":"/10","value":{"ID":10,"text":"kept"}},{"op":"remove","path":"/9"},)"
            R"({"op":"replace","path":"/5","value":{"ID":5,"text":"five"}},{"op":"remove","path":"/6"}])");
  // Whoever has the old row 6 gets the new one in its place; nobody has ever seen 11.
  notes->InsertEntry(six, false);
  notes->InsertEntry(brief, false);
  const Json again = notes->GetDiffList();
  // Both rows return to their old places in the log: 6 stays last, now as a replacement, and 11
  // stands right behind 10, where it was first inserted.
  EXPECT_EQ(again.Items().back()["op"].AsText(), "replace");
  EXPECT_EQ(again[1]["op"].AsText(), "add");
  // Clone takes the log along, whereas CloneRaw starts without changes.
  EXPECT_EQ(notes->Clone()->GetDiffList(), again);
  EXPECT_FALSE(notes->CloneRaw()->IsChanged());
  EXPECT_EQ(notes->GetLastMatchedEntry<NoteEntry>([](const auto&) { return true; },
                                                  [](const auto& a, const auto& b) { return a.ID() < b.ID(); }),
            brief);
}

TEST(LocalDataTest, TablesAreSavedAndLoadedAgain) {
  const TemporaryFolder folder;
  const std::string path = folder.path + "notes";
  engine::World world;
  std::vector<std::string> told;
  world.reportError = [&](std::string_view text) { told.emplace_back(text); };
  // Steps the world until the future ends, for at most 100 steps; one that is still pending then
  // counts as failed.
  const auto wait = [&](const auto& future) {
    for (int i = 0; i < 100 && !future->IsCompleted(); i++) world.Step(1, 1);
    return future->IsRanToCompletion();
  };
  const NoteRepository repository{};
  const auto& accessor = repository.daoAccessor;
  EXPECT_FALSE(accessor.Exists(1));
  const auto missing = accessor.LoadDao(path);
  EXPECT_FALSE(wait(missing));
  // HandleError returns true if it found an exception of the type asked for, and passes it to the
  // lambda.
  EXPECT_TRUE(
      HandleError<LocalFileLoadException>(missing->Exception(), [&](const auto& error) { EXPECT_EQ(error.FailFilePath, path); }));

  ASSERT_TRUE(repository.TryResetLocalData(path));
  Note note;
  const auto entry = repository.GetEntryOrInsert(note);
  entry->text = "first";
  StorableLocalDaoTransaction save;
  save.Register(entry);
  // Commit takes the table as it is at that moment, though the writing ends later. Two commits may
  // thus be under way at once, the later one prevails, and the text set after both must not reach
  // the file.
  const auto first = save.Commit();
  entry->text = "second";
  const auto second = save.Commit();
  entry->text = "never saved";
  EXPECT_TRUE(wait(first) && wait(second));

  accessor.Unload();
  EXPECT_FALSE(accessor.IsDaoLoaded());
  ASSERT_TRUE(wait(accessor.LoadDao(path)));
  EXPECT_TRUE(ExistsSpecification(accessor).IsSatisfiedBy(1));
  EXPECT_EQ(repository.GetList(std::vector{1u}), std::vector<std::string>{"second"});
  EXPECT_EQ(ConvertEntry<NoteEntry>(accessor.GetAllEntries())[0]->text, "second");
  note.SetId(1);
  // A note whose ID is in the table gets the row that is there, not a new one.
  EXPECT_EQ(repository.GetEntryOrInsert(note), accessor.GetEntry(1));
  EXPECT_EQ(accessor.Dao().LocalPath, path);

  StorableLocalDaoTransaction mixed;
  mixed.Register(accessor.GetEntry(1));
  // The entry still belongs to the table that was unloaded above, and one transaction cannot hold
  // rows of two tables.
  EXPECT_THROW(mixed.Register(entry), std::invalid_argument);
  StorableLocalDaoTransaction nothing;
  // A row outside any table leaves nothing to save. The commit ends well but reports it, and this
  // is the sole report in the whole test: failed loads are told through their futures.
  nothing.Register(NewNote("loose"));
  EXPECT_TRUE(wait(nothing.Commit()));
  EXPECT_EQ(told, std::vector<std::string>{"SaveDirtyDao: no current dirty dao"});

  ASSERT_TRUE(engine::Files::Replace(path, std::string("[{")));
  // The file is cut off in the middle of its JSON. Such a load fails without harm to the table in
  // memory.
  const auto broken = accessor.LoadDao(path);
  EXPECT_FALSE(wait(broken));
  EXPECT_TRUE(HandleError<LocalDaoParseException>(broken->Exception(), [](const auto&) {}));
  EXPECT_TRUE(accessor.Exists(1)) << "what was loaded stays";
}

struct Prices {
  // Gives null for an unknown name; the pointer leads into Entries and lasts no longer than they
  // do.
  const int32_t* GetEntry(const std::string& name) const { return Entries.Find(name); }

  DictionaryFactory::Dictionary<int32_t> Entries;
};
struct PriceAccessor final : FlatBuffersAccessorBase<Prices, std::string> {
  // The variant takes the place of {VARIANT} and brings its own underscore: "_summer" makes
  // prices_summer.
  PriceAccessor() : FlatBuffersAccessorBase("prices{VARIANT}") {}
  std::shared_ptr<Prices> Parse(const engine::Bytes& bytes) const override {
    const auto prices = std::make_shared<Prices>();
    prices->Entries = DictionaryFactory::ToDictionary<int32_t>(bytes);
    return prices;
  }
};

/// One file that nobody has enciphered.
struct PlainFile final : RawAsset::IRawAssetStorage, RawAsset::ICrypter {
  std::string HashFor(const std::string&) override { return "hash"; }
  IFuture<Empty> Store(const std::string&, ByteArray, const std::string&) override { return Futures::Return(Empty::Default); }
  // The loader expects packed bytes, so the content is deflated here, while Decrypt hands its
  // input back as it is.
  engine::Bytes Get(const std::string&) override { return engine::GZip::Deflate(content); }
  bool Contains(const std::string& path) override { return path == "prices_summer"; }
  bool Contains(const std::string& path, const std::string&) override { return Contains(path); }
  void Clear() override {}
  engine::Bytes Decrypt(std::span<const uint8_t> data) override { return {data.begin(), data.end()}; }
  std::string HashFor(std::span<const uint8_t>) override { return "hash"; }

  engine::Bytes content;
};

TEST(LocalDataTest, DictionariesShipAsRawAssets) {
  using Texts = DictionaryFactory::Dictionary<std::string>;
  // A round trip keeps the order of insertion, b before a, and an empty text is still found.
  const auto texts = DictionaryFactory::ToDictionary<std::string>(DictionaryFactory::ToFlatbuffers(Texts{{"b", "1"}, {"a", ""}}));
  EXPECT_EQ(texts.begin()->first, "b");
  EXPECT_EQ(*texts.Find("a"), "");

  engine::World world;
  const auto file = std::make_shared<PlainFile>();
  file->content = DictionaryFactory::ToFlatbuffers(DictionaryFactory::Dictionary<int32_t>{{"free", 0}, {"dear", 9}});
  EXPECT_THROW(DictionaryFactory::ToDictionary<int32_t>(std::span(file->content).first(file->content.size() - 8)),
               std::invalid_argument);
  const auto index =
      std::make_shared<RawAsset::RawAssetIndex>(std::vector<std::string>{"prices_summer"}, std::vector<std::string>{"hash"});
  // The same object serves as storage and as crypter.
  const auto loader = std::make_shared<RawAsset::RawAssetLoader>(file, index, file);
  PriceAccessor prices;
  // Nothing is listed for winter, so that load has to fail and leave the accessor empty; summer
  // then fills it.
  for (const char* variant : {"_winter", "_summer"}) {
    const auto loaded = prices.LoadAsync(loader, variant);
    for (int i = 0; i < 100 && !loaded->IsCompleted(); i++) world.Step(1, 1);
    EXPECT_EQ(loaded->IsRanToCompletion(), prices.IsDaoLoaded()) << variant;
  }
  // A price of 0 is found like any other; a missing name would give null instead.
  EXPECT_EQ(*prices.GetEntry("free"), 0);
  EXPECT_TRUE(ExistsSpecification<std::string>(prices).IsSatisfiedBy("dear"));
  EXPECT_FALSE(prices.Exists("none"));
}

TEST(LocalDataTest, ValuesOfAnyKindAreConverted) {
  // A number given as text is read as a number, "8" as 8, while text that is none throws.
  const Json list(std::vector<Json>{7, "8"}), object(std::vector<engine::JsonMember>{{"ball", 1}, {"boot", 2}, {"cup", 3}});
  EXPECT_EQ(ConvertList<int32_t>(list), (std::vector{7, 8}));
  EXPECT_THROW(ConvertList<int32_t>(Json(std::vector<Json>{"many"})), std::invalid_argument);
  // Ball and boot both become the key 'b'. The later one wins, so 2 remains and the three members
  // give two entries.
  const auto byLetter = Convert<char, int64_t>(object, [](const std::string& name) { return name[0]; },
                                               [](const Json& value) { return value.AsInteger(); });
  EXPECT_EQ(byLetter.size(), 2u);
  EXPECT_EQ(*byLetter.Find('b'), 2);
}

}  // namespace
}  // namespace T3K::Repository::LocalUserData
