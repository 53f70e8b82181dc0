/*
 * Checks how sheet rows become records, without the store around them. The first test is driven by
 * the column descriptions of the record types: it writes a sheet that fits them, reads the row
 * into a record, and compares the bytes at the described offsets with the sheet. The other tests
 * write tables by hand and call Create directly; they cover faulty rows, overflow, the order of
 * tables joined from several sheets, and periods. Faults are gathered in the load, so one bad row
 * or sheet does not stop the rest.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/Numbers.h"
#include "framework/GameTime.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Clips.h"
#include "masterdata/Events.h"
#include "masterdata/Fields.h"
#include "masterdata/Figures.h"
#include "masterdata/Friends.h"
#include "masterdata/Gachas.h"
#include "masterdata/Growth.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/PowerUpBoards.h"
#include "masterdata/Rankings.h"
#include "masterdata/Shops.h"
#include "masterdata/Skills.h"
#include "masterdata/Sounds.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "masterdata/Stages.h"
#include "masterdata/Tables.h"
#include "masterdata/Teams.h"
#include "masterdata/Texts.h"

using namespace Orvane;
using engine::ToText;

namespace {
/// What the cell holds after the row was read, as the sheet would write it.
std::string ValueText(const Column& column, const std::byte* value) {
  // The argument only selects the type; its value is overwritten with the cell's bytes.
  const auto as = [value]<class T>(T number) {
    std::memcpy(&number, value, sizeof(T));
    return ToText(number);
  };
  switch (column.cell) {
    case Column::Cell::Integer: return as(int32_t());
    case Column::Cell::Long: return as(int64_t());
    case Column::Cell::Fraction: return as(float());
    case Column::Cell::Hash: return as(uint32_t());
    case Column::Cell::Flag: return *reinterpret_cast<const bool*>(value) ? "1" : "";
    case Column::Cell::Text: return *reinterpret_cast<const std::string*>(value);
    case Column::Cell::Time: return reinterpret_cast<const TimeText*>(value)->text();
    case Column::Cell::Colour: {
      const Color& color = *reinterpret_cast<const Color*>(value);
      // The parts are packed as red, green, blue and written as six hex digits, the same form that
      // Sample gives for a colour.
      return "#" + ToText(color.r() << 16 | color.g() << 8 | color.b(), "x6");
    }
    case Column::Cell::Any: break;
  }
  return "";
}

/// A value that no other cell of the row has, where the type allows it.
std::string Sample(const Column& column, int number) {
  switch (column.cell) {
    case Column::Cell::Flag: return "1";
    case Column::Cell::Text: return "text " + ToText(number);
    case Column::Cell::Time:
      // The number is taken as minutes of a day: 1000 becomes 16:40:00. Times repeat only after
      // 1440 numbers.
      return "2021/01/01 " + ToText(number / 60 % 24, "D2") + ":" + ToText(number % 60, "D2") + ":00";
    case Column::Cell::Colour: return "#" + ToText(0x102030 + number, "x6");
    default: return ToText(number);
  }
}

template <class Record>
void ExpectColumnsReadBack(const char* table) {
  const auto columns = Record::Columns();
  std::string names, cells;
  int number = 1000;
  std::set<std::string_view> seen;
  for (const Column& column : columns) {
    // The name is noted last, so a column that is skipped for its kind does not use it up. A name
    // shared by several columns gets one set of cells, since the sheet must not have a heading
    // twice.
    if (column.cell == Column::Cell::Any || column.list != nullptr || !seen.insert(column.name).second) continue;
    for (int i = 0; i < column.entries * column.run; ++i) {
      // The comma in front gives both lines an empty first cell, so headings and values stay in
      // step.
      names += "," + std::string(column.name) + "[" + ToText(i) + "]";
      cells += "," + Sample(column, number++);
    }
  }
  const SheetEx sheet(CompileSheet(names + "\n" + cells + "\n", columns));
  const Rows row(sheet, columns);
  // Columns that several kinds of rows read differently share a name, so each column is read by itself.
  for (const Column& column : columns) {
    if (column.cell == Column::Cell::Any || column.list != nullptr) continue;
    // A fresh record for each column keeps values read for other kinds of rows out of the
    // comparison.
    Record record;
    row.Read(&record, column.kinds);
    int index = 0;
    for (int n = 0; n < column.entries; ++n) {
      for (int m = 0; m < column.run; ++m, ++index) {
        // The sheet numbers the cells straight through while the record nests them. With 2 entries
        // of a run of 3, index 4 is n 1 and m 1: one entrySize plus one valueSize from the start.
        const std::byte* value = reinterpret_cast<const std::byte*>(&record) + column.offset + n * column.entrySize +
                                 column.valueAt + m * column.valueSize;
        EXPECT_EQ(ValueText(column, value), sheet.GetString(0, column.name, index))
            << table << " " << column.name << index;
      }
    }
  }
}
}  // namespace

TEST(RecordTest, EveryColumnOfEveryRecordReadsBack) {
// Each DATA_TYPE entry of the included list becomes one call, so a table added there is tested
// without a change here.
#define DATA_TYPE(name, group, file, Record) ExpectColumnsReadBack<Record>(#name);
#include "masterdata/DataTypes.inc"
#undef DATA_TYPE
}

using testing::ElementsAre;
using testing::HasSubstr;

TEST(RecordTest, ARowThatFailsIsLeftOutAlone) {
  Tables tables;
  tables.Add("item_info", "ID\n1\n");
  // The second row with ID 5 is refused and the first keeps its place; ID 7 after it is still
  // read.
  tables.Add("event_time_info", "ID,EVENT_NAME\n5,cup\n6,league\n5,again\n7,never\n");
  // A blank time is allowed, while a word or a bare number is a fault that costs the row.
  tables.Add("series_info", "ID,OPEN_TIME_TEXT\n1,2021/01/01\n2,tomorrow\n3,\n4,44197\n");
  tables.load.files["Excels/school_info"] = SheetEx::Bytes{1, 2, 3};
  tables.Add("multi_mode_info", "ID\n3\n");

  RecordMap<EventInfo> events;
  RecordList<SeriesInfo> series;
  RecordList<SchoolInfo> schools;
  RecordList<MultiModeInfo> modes;
  EventInfo::Create(events);
  SeriesInfo::Create(series);
  SchoolInfo::Create(schools);
  MultiModeInfo::Create(modes);

  EXPECT_EQ(events.size(), 3u);
  EXPECT_EQ((*events.Find(5))->eventName, "cup");
  EXPECT_THAT(IDs(series), ElementsAre(1, 3));
  EXPECT_TRUE(schools.empty());
  EXPECT_THAT(IDs(modes), ElementsAre(3));
  // Rows are counted with the heading as row 1, so "5,again" is row 4. The faults stand in the
  // order of the Create calls above.
  EXPECT_THAT(tables.load.faults,
              ElementsAre("Excels/event_time_info: row 4, column ID: another row has the same key",
                          "Excels/series_info: row 3, column OPEN_TIME_TEXT: \"tomorrow\" is no date and time",
                          "Excels/series_info: row 5, column OPEN_TIME_TEXT: \"44197\" is no date and time",
                          HasSubstr("Excels/school_info: ")));
}

TEST(RecordTest, ExtremeNumbersWrap) {
  Tables tables;
  tables.Add("coach_exp_table_info", "COUNT,EXP\n0,2147483647\n1,2147483647\n2,2147483647\n");
  RecordMap<CoachExpTableInfo> coaches;
  CoachExpTableInfo::Create(coaches);
  EXPECT_FALSE(coaches.empty());
  CharacterParamInfo param;
  param.GP = std::numeric_limits<int32_t>::max();
  // The record is added to itself, so the argument changes during the call. Twice 2147483647 is
  // 4294967294, which wraps to -2 in 32 bits.
  param.Add(param);
  EXPECT_EQ(param.GP, -2);
}

TEST(RecordTest, TablesOfAllSeriesFollowTheOrderOfTheSeries) {
  Tables tables;
  tables.Add("character_home_other_info", "ID,NAME\n9,last\n");
  tables.Add("character_home_selik_1_info", "ID,NAME\n4,third\n2,fourth\n");
  tables.Add("character_home_varo_2_info", "ID,NAME\n7,first\n1,second\n");
  // The list starts with a stale entry, which Create must clear: five records are expected and no
  // null.
  RecordList<HomeCharacterInfo> list{nullptr};
  RecordMap<HomeCharacterInfo> dictionary;
  HomeCharacterInfo::Create(list, dictionary);
  // The sheets were added in the opposite order, so the order comes from the series, with the
  // table of the others last. Within a sheet the rows keep their order, not that of their IDs.
  EXPECT_THAT(IDs(list), ElementsAre(7, 1, 4, 2, 9));
  // List and map share the same record, so a change made through one is seen through the other.
  EXPECT_EQ(*dictionary.Find(2), list[3]);
}

TEST(RecordTest, PeriodsOpenCloseAndAreMovedByTheServer) {
  constexpr int64_t NEW_YEAR = 1609426800;  // 2021-01-01 00:00 at UTC+9
  Tables tables;
  // The rows are: no period, ten seconds, an opening without an end, and ID 2 once more without a
  // period.
  tables.Add("series_info",
             "ID,OPEN_TIME_TEXT,CLOSE_TIME_TEXT\n1,,\n2,2021/01/01 00:00:00,2021/01/01 00:00:10\n3,2021/01/01,\n2,,\n");
  RecordList<SeriesInfo> list;
  SeriesInfo::Create(list);
  ASSERT_EQ(list.size(), 4u);
  const auto usable = [&](int64_t time) {
    std::vector<bool> result;
    for (const SeriesInfo* series : list) result.push_back(series->CanUse(time));
    return result;
  };
  // The third row is unusable at all four times: an opening time without a closing one does not
  // mean open for good.
  EXPECT_THAT(usable(NEW_YEAR - 1), ElementsAre(true, false, false, true));
  EXPECT_THAT(usable(NEW_YEAR), ElementsAre(true, true, false, true));
  // The closing second itself still counts; one second later the series is closed.
  EXPECT_THAT(usable(NEW_YEAR + 10), ElementsAre(true, true, false, true));
  EXPECT_THAT(usable(NEW_YEAR + 11), ElementsAre(true, false, false, true));
  gameUnixTime = NEW_YEAR + 5;
  // Time 0 stands for the game clock, which is now inside the ten seconds.
  EXPECT_THAT(usable(0), ElementsAre(true, true, false, true));
  EXPECT_FALSE(TitleInfo().CanUse(0)) << "a title without a period leaves the usual one its place";
  EXPECT_FALSE(RealMoneyShopItemInfo().CanUsed()) << "a product without an end is not sold";
  gameUnixTime = 0;

  // Of two moves for the same series the later one wins, and the unreadable one after it changes
  // nothing. The move for an area and the one for the unknown ID 8 must leave the list alone.
  tables.load.eventTimes = {{2, Define::PeriodType::Series, "2021/01/02", "2021/01/03"},
                            {2, Define::PeriodType::Area, "", ""},
                            {2, Define::PeriodType::Series, "2021/01/05", "2021/01/06"},
                            {2, Define::PeriodType::Series, "no time", ""},
                            {8, Define::PeriodType::Series, "", ""}};
  SeriesInfo::SetEventTime(list);
  EXPECT_EQ(list[1]->openTimeText.text(), "2021/01/05");
  // From January 1 to January 5 are 4 days of 86400 seconds, so the stored Unix time must move
  // along with the text.
  EXPECT_EQ(list[1]->openUnixTime(), NEW_YEAR + 4 * 86400);
  EXPECT_TRUE(list[3]->CanUse(1)) << "only the first record of an ID is moved";
}
