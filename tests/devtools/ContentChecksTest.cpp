// The game's own content keeps what it promises.
#include "../TemporaryFolder.h"
#include "devtools/ContentChecks.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "masterdata/SheetWriter.h"

#include <gmock/gmock.h>

using namespace Orvane;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Turns an error the world reports into a test failure. ADD_FAILURE does not leave the test, so
// later checks still run.
struct ContentChecksTest : testing::Test {
  ContentChecksTest() {
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
  }
  engine::World world;
};

}  // namespace

// A check returns its faults as texts, so an empty list is a pass and a failed match prints them.
// No folder is set here: these run on the content in force, so a test that sets a folder must not
// leave it behind.
TEST_F(ContentChecksTest, NothingIsPromisedThatNobodyCanGet) {
  EXPECT_THAT(ContentChecks::EverythingHasASource(), IsEmpty());
  EXPECT_THAT(ContentChecks::CountedPrizesHaveKeys(), IsEmpty());
  EXPECT_THAT(ContentChecks::NumbersLeadSomewhere(), IsEmpty());
  EXPECT_THAT(ContentChecks::CatalogueHolds(), IsEmpty());
  EXPECT_THAT(ContentChecks::TablesCanBeRead(), IsEmpty());
  EXPECT_THAT(ContentChecks::DownloadsAreAskedFor(), IsEmpty());
  EXPECT_THAT(ContentChecks::MissionsCanBeDone(), IsEmpty());
  EXPECT_THAT(ContentChecks::GoodsCanBeBought(), IsEmpty());
  EXPECT_THAT(ContentChecks::MissionsAreCounted(), IsEmpty());
  EXPECT_THAT(ContentChecks::MatchesKeepTheirRules(), IsEmpty());
}

TEST_F(ContentChecksTest, WhatTheGameCanDoIsMetOrExcused) {
  EXPECT_THAT(ContentChecks::FeaturesHaveExamples(), IsEmpty());
  EXPECT_THAT(ContentChecks::LayoutsExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::ControlsExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::SignalsAreSent(), IsEmpty());
  EXPECT_THAT(ContentChecks::KindsExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::SoundsExist(), IsEmpty());
}

// Needs a suite name of its own, since GoogleTest does not allow TEST and TEST_F in one suite.
TEST(ContentChecksFaultsTest, FeaturesWithoutExampleAreNamed) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder.path + "Excels");
  ASSERT_TRUE(engine::Files::Write(folder.path + "Excels/gimmick_info.csv", "ID,HP,WEIGHT,SKILL\n5,0,8,0\n"));
  // An excuse is a table or kind followed by one or more names. RecoveryTP is excused, Flight is
  // reported because no such skill exists, and WEIGHT because the 8 above is an example. ID has an
  // example too, 5, but its excuse stands under the remark that one is being made and must not be
  // reported.
  ASSERT_TRUE(engine::Files::Write(folder.path + "Excels/WithoutExample.txt", "GimmickSkill RecoveryTP Flight  # nobody needs it\nGimmickInfo WEIGHT\n# An example is being made\nGimmickInfo ID\n"));
  engine::SetContentFolder(folder.path);
  const auto faults = ContentChecks::FeaturesHaveExamples();
  // Compares only the start of a fault. The space that ends most of the names keeps HP from
  // matching a longer column name.
  const auto names = [&faults](std::string_view start) {
    return std::ranges::any_of(faults, [start](const std::string& fault) { return fault.starts_with(start); });
  };
  EXPECT_TRUE(names("GimmickInfo HP ")) << "0 is no example of a number";
  EXPECT_TRUE(names("GimmickSkill Damage ") && names("AccessoriesInfo NAME "));
  // The only row has SKILL 0. Unlike the 0 in HP, it counts as an example, both of the column and
  // of RecoveryGP.
  EXPECT_FALSE(names("GimmickInfo WEIGHT ") || names("GimmickInfo SKILL ") || names("GimmickSkill RecoveryGP "));
  EXPECT_FALSE(names("GimmickSkill RecoveryTP "));
  EXPECT_TRUE(names("Excels/WithoutExample.txt: there is no GimmickSkill Flight"));
  EXPECT_TRUE(names("Excels/WithoutExample.txt: GimmickInfo WEIGHT has an example now"));
  EXPECT_FALSE(names("Excels/WithoutExample.txt: GimmickInfo ID"));
  engine::SetContentFolder("");
}

TEST_F(ContentChecksTest, GoodsThatNobodyCanBuyAreNamed) {
  // Replaces a single table and answers false for other names, so the rest of the game's content
  // stays in reach. content may be null, and then only the answer counts.
  const int layer = engine::AddContentLayer([](std::string_view name, std::string* content) {
    constexpr std::string_view STALL = "Excels/shop_item_40010100_info";
    if (name != std::string(STALL) + ".bytes") return false;
    // Sound is the sound offer: 361800011 has a source in the game's own content, so row 1 gives
    // no fault. The other rows each break one thing: a price of 0, a currency nothing gives, an
    // empty CURRENCY_ID.
    const SheetEx::Bytes bytes = CompileTable("ID,NAME,ITEM_ID[0],ITEM_NUM[0],CURRENCY,CURRENCY_ID,PRICE\n"
                                              "1,Sound,361800001,1,3,361800011,5\n2,Gift,361800001,1,3,361800011,0\n"
                                              "3,Dream,361800001,1,3,77,5\n4,Riddle,361800001,1,3,,5\n", STALL);
    if (content != nullptr) content->assign(bytes.begin(), bytes.end());
    return true;
  });
  EXPECT_THAT(ContentChecks::GoodsCanBeBought(), ElementsAre(HasSubstr("2 Gift has no price"), HasSubstr("3 Dream costs 77, which nothing gives"),
                                                             HasSubstr("4 Riddle costs something that does not exist")));
  engine::RemoveContentLayer(layer);
}

TEST_F(ContentChecksTest, NumbersSayWhatIsSo) {
  EXPECT_THAT(ContentChecks::PowersAreTold(), IsEmpty());
  EXPECT_THAT(ContentChecks::HarderLevelsBringMore(), IsEmpty());
  EXPECT_THAT(ContentChecks::OddsTellTheTruth(), IsEmpty());
  EXPECT_THAT(ContentChecks::EquipmentExplainsItself(), IsEmpty());
  EXPECT_THAT(ContentChecks::TeamNamesFitCards(), IsEmpty());
  EXPECT_THAT(ContentChecks::StagesHavePitches(), IsEmpty());
  EXPECT_THAT(ContentChecks::StagesStandOnMaps(), IsEmpty());
}

TEST_F(ContentChecksTest, WhoeverAsksForWordsFindsThemAndTheyFit) {
  EXPECT_THAT(ContentChecks::PagesExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::QuotedNamesExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsExist(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsOnce(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsWhole(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsFilled(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsFit(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsStandFree(), IsEmpty());
  EXPECT_THAT(ContentChecks::TextsCanBeSeen(), IsEmpty());
}

TEST_F(ContentChecksTest, WordsHalfUnderSomethingAreFoundUnlessBothTakeTurns) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder.path + "MenuPrefabs");
  // The parts are 100 wide, so sign, 80 to the left of count, overlaps its box by 20, and closed,
  // 60 to the right, by 40.
  ASSERT_TRUE(engine::Files::Write(folder.path + "MenuPrefabs/card.json", R"({"size": [600, 100], "parts": {
    "count": {"size": [100, 30], "at": [100, 0], "UITextPro": {"text": "left: 3", "fontSize": 24, "alignment": "left"}},
    "sign": {"size": [100, 30], "at": [20, 0], "UIImage": {}},
    "closed": {"size": [100, 30], "at": [160, 0], "UIImage": {}}}})"));
  engine::SetContentFolder(folder.path);
  EXPECT_THAT(ContentChecks::TextsStandFree(), ElementsAre(HasSubstr("half on closed"), HasSubstr("half on sign")));
  // Names the card and the two parts that take turns. Only that pair is excused, so sign stays.
  // The file is written between two calls, so the check has to read the folder anew.
  ASSERT_TRUE(engine::Files::Write(folder.path + "MenuPrefabs/TakingTurns.txt", "card count closed  # all have gone\n"));
  EXPECT_THAT(ContentChecks::TextsStandFree(), ElementsAre(HasSubstr("half on sign")));
  engine::SetContentFolder("");
}

TEST_F(ContentChecksTest, WordsOfNearlyTheColourOfTheirGroundAreFound) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder.path + "MenuPrefabs");
  // White on #FFB800 has the contrast (1 + 0.05) / (0.555 + 0.05), about 1.7, while dark reaches
  // about 9. The plate comes after pale and dark but before lit, so only lit is judged against it,
  // blended with the ground below: about 13.
  ASSERT_TRUE(engine::Files::Write(folder.path + "MenuPrefabs/card.json", R"({"size": [600, 100], "parts": {
    "ground": {"size": [600, 100], "UIImage": {"color": "#FFB800"}},
    "pale": {"size": [100, 30], "UITextPro": {"text": "GK", "fontSize": 24, "color": "#FFFFFF"}},
    "dark": {"size": [100, 30], "UITextPro": {"text": "GK", "fontSize": 24, "color": "#14233F"}},
    "plate": {"size": [200, 60], "UIImage": {"color": "#000000C0"}},
    "lit": {"size": [100, 30], "UITextPro": {"text": "GK", "fontSize": 24, "color": "#FFFFFF"}}}})"));
  engine::SetContentFolder(folder.path);
  EXPECT_THAT(ContentChecks::TextsCanBeSeen(), ElementsAre(HasSubstr("pale \"GK\" cannot be read, 1.7:1")));
  engine::SetContentFolder("");
}

TEST(ContentChecksFaultsTest, EmptyPromisesAreNamed) {
  // No fixture here, because its handler would turn the expected report of the missing picture
  // into a failure.
  engine::World world;
  world.reportError = [](std::string_view) {};  // of the picture that is missing on purpose
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder.path + "Excels/Gachas");
  std::filesystem::create_directories(folder.path + "Backend");
  // ASSERT_TRUE leaves only this lambda: after a failed write the test is marked failed but goes
  // on.
  const auto write = [&](const std::string& file, std::string_view text) {
    ASSERT_TRUE(engine::Files::Write(folder.path + file, text));
  };
  write("Excels/item_info.csv", "ID,NAME,SERVER_UNIQUE_ID\n5,Lost button,\n6,Coins,2\n");
  write("Excels/rarity_info.csv", "RARITY,RELEASE_LEVEL[0]\n0,60\n");
  // Mission 1 wants level 70 where RELEASE_LEVEL ends at 60; mission 2 wants exactly 60, which is
  // allowed. Mission 1 gives item 6 without a key, and mission 2 gives two where the achievement
  // day gives one.
  write("Excels/normal_mission_info.csv",
        "ID,TYPE_ID,TYPE_PARAM[0],REWARD_ID,REWARD_NUM,REWARD_ACHIEVEMENT_KEY\n1,13370,70,6,1,\n2,13370,60,6,2,day\n");
  // Rows share the ID 6, so faults are told apart by name. Band lacks the ${0} that shows its
  // effect, Racers its level 21, Scarf the name of character 49, and Lost key points to a
  // character 10 that is not there. Boots and Diary are the correct counterparts. Token and Flag
  // share the condition 2, but only Flag, with effect 101, is at fault. Whistle is left to
  // KindsExist.
  write("Excels/equipment_info.csv",
        "ID,NAME,DETAIL,EQUIPMENT_CONDITION_LEVEL,EQUIPMENT_CONDITION_OHTER_TYPE,EQUIPMENT_CONDITION_OTHER_PARAM[0],"
        "EQUIPMENT_EFFECT_TYPE[0],EQUIPMENT_EFFECT_SPECIAL_CONDITION[0]\n"
        "6,Band,Soft.,1,,\n6,Boots,\"Kick ${0}, from level 11.\",11,,\n6,Racers,Kick ${0}.,21,,\n"
        "6,Diary,Ann Reed's. TP ${0}.,1,1,49\n6,Scarf,TP ${0}.,1,1,49\n6,Lost key,TP ${0}.,1,1,10\n"
        "6,Token,Wheel ${0}.,1,,,230,2\n6,Flag,Kick ${0}.,1,,,101,2\n6,Whistle,Nothing ${0}.,1,,,170,\n");
  write("Excels/character_base_a_info.csv", "ID,FULL_NAME\n49,Ann Reed\n");
  // The weights stand 1 to 3, but the probabilities in the catalogue 1 to 2. 100 is marked in
  // INCREASE and still comes less often than 101.
  write("Excels/Gachas/gacha_info_11.csv", "ID,WEIGHT,INCREASE\n100,10,1\n101,30,\n");
  // An empty OPTION_TYPE differs from 0: 22 and 23 both have GUIDE_TYPE 1, and only 22 is
  // reported.
  write("Excels/Gachas/gacha_step_up_detail_info.csv", "ID,OPTION_TYPE,GUIDE_TYPE\n21,,\n22,,1\n23,0,1\n");
  write("Excels/a_stage_lv1_info.csv", "ID,COST,ADD_EXP\n7,1,80\n8,1,80\n");
  // From level 1 to 2 the cost of both stages doubles, but only 7 doubles its ADD_EXP.
  write("Excels/a_stage_lv2_info.csv", "ID,COST,ADD_EXP\n7,2,160\n8,2,80\n");
  // The second name is the longest, yet it is not reported: its row has no PLAYER_NAME.
  write("Excels/team_ranking_info.csv", "ID,NAME,PLAYER_NAME\n1,Weir Street Sparks,Ben\n2,Kettle Hill Gardeners,\n");
  write("Backend/Neighbours.data.json", R"({"neighbours": [{"team": "Lighthouse Keepers"}, {"team": "Mill Lane"}]})");
  write("Excels/url_info.csv", "URL_TYPE,TEMPLATE_NAME\n0,help\n1,terms\n");
  // The quoted comma stays inside its cell. The unquoted one in A_C cuts the text after "One" and
  // pushes the rest into the next column.
  write("Excels/a_text.csv", "DEFINE,TEXT,#JAPANESE\nA_B,One,１\nA_B,\"Two, three\"\nA_C,One, two\n");
  write("Excels/ball_info.csv", "ID,RADIUS\n1,100\n");
  write("Excels/field_info.csv", "ID,BALL_ID\n1,1\n2,9\n3,\n");
  // An empty beginTime is accepted, "soon" is not. The product has no key, so its fault says null.
  // On the help page "Lost button" is an item's name, while nothing is called "Go".
  write("Backend/Catalogue.data.json", R"({"masters": {"EventTime": [{"ID": 8, "type": 3, "beginTime": "", "endTime": "soon"}, {"ID": 8, "type": 5}]}, "pages": {"help": "data:,![Textures/none] Press \"Lost button\", then \"Go\"."}, "achievements": [{"key": "day", "items": [{"quantity": 1}]}], "products": [{"label": 11, "item_sets": ["round"]}],
    "itemSets": [{"name": "round", "items": [{"value": 100, "probability": 1}, {"value": 101, "probability": 2}]}]})");
  // Set only once the files are written. The checks share this folder and ElementsAre wants the
  // exact list, so a row added for one check can upset another.
  engine::SetContentFolder(folder.path);
  EXPECT_THAT(ContentChecks::EverythingHasASource(), ElementsAre("item_info: nothing gives 5 Lost button"));
  EXPECT_THAT(ContentChecks::CountedPrizesHaveKeys(), ElementsAre(HasSubstr("1 gives 6 without a key"), HasSubstr("2 gives 6 in another number")));
  EXPECT_THAT(ContentChecks::NumbersLeadSomewhere(), ElementsAre("field_info: 2 names 9 in BALL_ID, which does not exist",
                                                                 "field_info: 3 needs something in BALL_ID", "character_base_a_info: 49 has no row in character_figure_"));
  EXPECT_THAT(ContentChecks::CatalogueHolds(), ElementsAre(HasSubstr("already contains 8"), HasSubstr("8 has the time soon"), HasSubstr("product null costs")));
  EXPECT_THAT(ContentChecks::MissionsCanBeDone(), ElementsAre("normal_mission_info: 1 wants 70, and there are 60"));
  EXPECT_THAT(ContentChecks::HarderLevelsBringMore(), ElementsAre(HasSubstr("a_stage_lv2_info: 8 costs more")));
  EXPECT_THAT(ContentChecks::EquipmentExplainsItself(),
              ElementsAre(HasSubstr("Band does not tell what"), HasSubstr("Racers does not tell that it takes level 21"),
                          HasSubstr("Scarf does not tell that it is for Ann Reed"), HasSubstr("Lost key is for 10, who is nobody"),
                          HasSubstr("Flag looks at the score")));
  EXPECT_THAT(ContentChecks::KindsExist(), ElementsAre(HasSubstr("equipment_info: 6 has the EQUIPMENT_EFFECT_TYPE[0] 170")));
  EXPECT_THAT(ContentChecks::TeamNamesFitCards(), ElementsAre(HasSubstr("Lighthouse Keepers"), HasSubstr("Weir Street Sparks")));
  EXPECT_THAT(ContentChecks::PagesExist(), ElementsAre(HasSubstr("terms"), HasSubstr("help: no picture Textures/none")));
  EXPECT_THAT(ContentChecks::QuotedNamesExist(), ElementsAre(HasSubstr("nothing is called Go")));
  EXPECT_THAT(ContentChecks::TextsOnce(), ElementsAre(HasSubstr("A_B")));
  EXPECT_THAT(ContentChecks::TextsWhole(), ElementsAre(HasSubstr("A_C ends")));
  EXPECT_THAT(ContentChecks::OddsTellTheTruth(),
              ElementsAre(HasSubstr("100 comes no more often"), HasSubstr("101 has a weight"), HasSubstr("22 promises a rank")));
  engine::SetContentFolder("");
}
