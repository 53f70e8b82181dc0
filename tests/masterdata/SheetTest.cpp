/*
 * Checks how CSV text becomes a compiled sheet and how that is read back. CompileSheet and
 * CompileTable turn text into bytes, and SheetEx opens the bytes and answers by row and column,
 * with a default where a cell can't give the wanted type. Bad content is refused with a SheetError
 * when compiling, damaged bytes with the same error when opening. The last test covers the names
 * that connect tables with their files.
 */
#include "framework/Scramble.h"
#include "masterdata/DataTypes.h"
#include "masterdata/SheetWriter.h"

using namespace Orvane;

namespace {
// Has one member for each type a column can have. COLUMNS refers to the members; no object of it
// is filled.
struct Cells {
  int32_t whole = 0;
  int64_t large = 0;
  float fraction = 0;
  uint32_t hash = 0;
  std::string text;
};
constexpr Column COLUMNS[] = {COL(Cells, ALL_KINDS, "WHOLE", whole), COL(Cells, ALL_KINDS, "LARGE", large),
                              COL(Cells, ALL_KINDS, "FRACTION", fraction), COL(Cells, ALL_KINDS, "HASH", hash),
                              COL(Cells, ALL_KINDS, "TEXT", text)};

// Returns the text of the error, or an empty one if the table compiles. The compiled bytes are
// thrown away.
std::string FaultOf(std::string_view csv, std::string_view table) {
  try {
    CompileTable(csv, table);
  } catch (const SheetError& error) {
    return error.what();
  }
  return "";
}
}  // namespace

TEST(SheetTest, CellsConvertAsFarAsTheyFit) {
  // Each cell is read in every form, whatever its column holds. What doesn't fit gives -1 as an
  // integer and 0 as a float or hash: 4294967296 is too large for both int32_t and a hash. Halves
  // go to the even neighbour, so 1.5 and 2.5 both become 2. A float can't hold 4294967295 and
  // rounds it up.
  const struct {
    const char* column;
    const char* cell;
    int32_t integer;
    int64_t large;
    float fraction;
    uint32_t hash;
    const char* text;
  } cases[] = {
      {"WHOLE", "12", 12, 12, 12, 12, "12"},
      {"WHOLE", "-3", -3, -3, -3, 0, "-3"},
      {"WHOLE", "", -1, -1, 0, 0, ""},
      {"LARGE", "4294967296", -1, 4294967296, 4294967296.0f, 0, "4294967296"},
      {"FRACTION", "1.5", 2, 2, 1.5f, 2, "1.5"},
      {"FRACTION", "2.5", 2, 2, 2.5f, 2, "2.5"},
      {"FRACTION", "-0.75", -1, -1, -0.75f, 0, "-0.75"},
      {"HASH", "4294967295", -1, 4294967295, 4294967296.0f, 4294967295, "4294967295"},
      {"TEXT", "12", 12, 12, 12, 12, "12"},
      {"TEXT", "twelve", -1, -1, 0, 0, "twelve"},
      {"TEXT", "0.25", -1, -1, 0.25f, 0, "0.25"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(std::string(c.column) + " " + c.cell);
    // The index 1 used below counts in this list of names, not in the file, where OTHER doesn't
    // exist. The nameless second column keeps the row from being blank when the tested cell is
    // empty.
    const SheetEx sheet(CompileSheet(std::string(c.column) + ",\n" + c.cell + ",note\n", COLUMNS), {"OTHER", c.column});
    EXPECT_EQ(sheet.GetInteger(0, 1), c.integer);
    EXPECT_EQ(sheet.GetLong(0, 1), c.large);
    EXPECT_EQ(sheet.GetFloat(0, 1), c.fraction);
    EXPECT_EQ(sheet.GetHashCode(0, 1), c.hash);
    EXPECT_EQ(sheet.GetString(0, 1), c.text);
    EXPECT_EQ(sheet.IsNullOrEmpty(0, 1), *c.text == '\0');
  }
}

TEST(SheetTest, ArrayColumnsAreFoundByNameAndIndex) {
  const SheetEx sheet(CompileSheet("A,A[2],B[0],B[02]\n1,2,3,4\n"));
  EXPECT_EQ(sheet.GetMaxRows(), 1);
  EXPECT_EQ(sheet.GetInteger(0, "A", 0), 1);
  EXPECT_EQ(sheet.GetInteger(0, "A", 2), 2);
  EXPECT_EQ(sheet.GetInteger(0, "A", 1), -1);
  EXPECT_EQ(sheet.GetInteger(0, "B"), 3);
  EXPECT_EQ(sheet.GetInteger(0, "B[02]", 2), 4) << "an index with a leading zero stays part of the name";
  EXPECT_EQ(sheet.GetInteger(1, "A"), -1);
  EXPECT_EQ(sheet.GetInteger(-1, "A"), -1);
  // A name without an index means index 0, so these two headings would be the same column.
  EXPECT_THROW(CompileSheet("A,A[0]\n1,2\n"), SheetError);
}

TEST(SheetTest, DamagedFilesFailWithoutHarm) {
  const SheetEx::Bytes good = CompileSheet("ID,NAME,F\n1,one,1.5\n2,two,\n");
  for (size_t size = 0; size < good.size(); ++size)
    EXPECT_THROW(SheetEx(SheetEx::Bytes(good.begin(), good.begin() + size)), SheetError) << size;
  // Counts and lengths far beyond the file.
  for (size_t at = 0; at < 16; ++at) {
    for (uint8_t byte : {0x7F, 0xFF, 0x80}) {
      SheetEx::Bytes bytes = good;
      // The bytes are stored scrambled. They are decoded for the change and encoded again, so that
      // the reader meets exactly this byte.
      Scramble::Decode(bytes);
      bytes[at] = byte;
      Scramble::Encode(bytes);
      try {
        const SheetEx sheet(std::move(bytes));
        // A changed byte may still leave a readable sheet. Then its row count has to stay within
        // what the file could hold.
        EXPECT_LE(sheet.GetMaxRows(), static_cast<int32_t>(good.size()));
      } catch (const SheetError&) {
      }
    }
  }
}

TEST(SheetTest, FaultsInTheContentNameRowAndColumn) {
  // Rows are counted as in the text, with the heading as row 1, so the bad cell of the second
  // record is in row 3.
  EXPECT_EQ(FaultOf("ID,SROT\n1,2\n", "Excels/series_info"), "row 1, column SROT: the table has no such column");
  EXPECT_EQ(FaultOf("ID,SORT\n1,2\n3,x\n", "Excels/series_info"), "row 3, column SORT: \"x\" is not a whole number");
  EXPECT_EQ(FaultOf("ID,PARAM[3]\n", "Excels/achievement_info"), "row 1, column PARAM[3]: there are only 3 of them");
  EXPECT_NE(FaultOf("ID,OPEN_TIME_TEXT\n1,soon\n", "Excels/series_info"), "");
  EXPECT_NE(FaultOf("ID\n1\n", "Excels/serious_info"), "");
  for (const auto& [csv, fault] : {std::pair{"ID,SORT\n", "the table has no rows"}, {"ID,SORT\n1\n", "row 2: fewer cells"},
                                   {"ID,SORT\n1,2\n1,3\n", "row 3: row 2 has the ID 1 already"}, {"ID,SORT,NAME\n1,2,a\xFF\n", "row 2: a text is not"}})
    EXPECT_TRUE(FaultOf(csv, "Excels/series_info").starts_with(fault)) << FaultOf(csv, "Excels/series_info");
  EXPECT_EQ(FaultOf("ID,FIELD_ID,FORM_MATCH\n290000101,1,MATCH\n", "Excels/normal_stage00_lv1_info"), "");
  EXPECT_EQ(FaultOf("ID,BANNER\n1,cup\n", "Excels/event_card_mission_sheet_info"), "");
  // The first row lacks a cell, which is allowed only because its heading starts with #. A missing
  // SORT cell is a fault above.
  EXPECT_EQ(FaultOf("DEFINE,TEXT,#JAPANESE\nA,One\nB,Two,2\n", "Excels/home_text"), "") << "notes may be missing";
  EXPECT_EQ(FaultOf("ID,CLOTHES_DEBUG,SERIES_DEBUG\n1,red,first\n", "Excels/story_character_info"), "");
}

TEST(SheetTest, SheetsThatScreensReadThemselvesKeepTheirTexts) {
  // These names accept columns that no record type knows. The score rewards below are checked in
  // spite of the number in their name.
  for (const char* name : {"Excels/Gachas/gacha_info_1", "Excels/Match/Common/talk_12", "Excels/team_story_talk_info",
                           "Binaries/Scripts/Informations/information_schedule"})
    EXPECT_EQ(FaultOf("ID,TEXT\n1,Hello\n", name), "") << name;
  EXPECT_NE(FaultOf("ID,SCROE\n1,2\n", "Excels/ranking_score_reward_info_500000001"), "");
  // Texts must come back exactly as written, with leading zeros and trailing ones, and still be
  // readable as numbers.
  const SheetEx sheet(CompileTable("A,B,C,D,E\n007,7,1.50,1.5,-0\n", "Binaries/x"));
  std::string texts;
  for (const char* column : {"A", "B", "C", "D", "E"})
    texts += sheet.GetString(0, SheetEx::ColumnInfo(std::string_view(column))) + " ";
  EXPECT_EQ(texts, "007 7 1.50 1.5 -0 ");
  EXPECT_EQ(sheet.GetInteger(0, "A"), 7);
  EXPECT_EQ(sheet.GetFloat(0, "C"), 1.5f);
}

TEST(SheetTest, FilesAreNamedByRuleAndException) {
  EXPECT_EQ(GetSheetName(DataType::CharacterInfo), "Excels/character_{series_name}_info");
  EXPECT_EQ(GetSheetName(DataType::LevelUpParamFWNormalInfo), "Excels/level_up_param_fw_normal_info");
  EXPECT_EQ(GetSheetName(DataType::RankingPointRewardInfo), "");
  EXPECT_EQ(+DataType::BallEffectInfo, 276);
  EXPECT_EQ(GetDataTypes(DataGroup::Important).size(), 34u);
  EXPECT_EQ(GetDataTypes(DataGroup::Common).size(), 204u);
  // Here selik_2 stands in for the series name. The last name below would fit that pattern too,
  // yet it belongs to no type.
  EXPECT_EQ(FindDataType("Excels/character_selik_2_info"), DataType::CharacterInfo);
  // This also fits the pattern of the numbered shop sheets, so the exact name has to win.
  EXPECT_EQ(FindDataType("Excels/shop_item_icon_info"), DataType::ShopItemIconInfo);
  EXPECT_EQ(FindDataType("Excels/shop_item_10010000_info"), DataType::ShopItemInfo);
  EXPECT_EQ(FindDataType("Excels/character_base_info"), std::nullopt);
}
