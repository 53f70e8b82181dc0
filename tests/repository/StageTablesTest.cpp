// Where the progress of each kind of stage is kept, and what becomes of rows of another shape.
#include "../TemporaryFolder.h"
#include "Session.h"
#include "backend/requests/StageItemGet.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/StageEntities.h"
#include "repository/PlayerTables.h"

using namespace Orvane;
using namespace Orvane::Network;
using Level = Define::DifficultyLevel;
using T3K::PlayerData::StageEntry;

namespace {

constexpr int32_t STAGE = 290070100;
constexpr int32_t MOVED = 290070101;

struct StageTablesTest : testing::Test {
  // Puts a fresh entity in the place of whatever was there, so earlier wins and dates are gone.
  StageEntity& Meet(int32_t ID, Level level) {
    std::shared_ptr<StageEntity>& stage = game.player.stageDictionary[ID][level];
    stage = std::make_shared<StageEntity>(ID, level);
    return *stage;
  }
  // False when a changed stage has no table to go to; its differences then stay open. Otherwise
  // the changes are in the rows afterwards, where Row finds them.
  bool Write() {
    driver.Update(game.player.stageDictionary);
    KvSystem::StorableDaoTransaction transaction;
    return driver.UpdateRegistar(transaction);
  }
  std::shared_ptr<StageEntry> Row(std::string_view table, int32_t ID = STAGE) {
    return driver.context->Rows<StageEntry>(table)->GetEntry(static_cast<uint32_t>(ID));
  }
  // Callers fill the row through the reference after it was inserted. That relies on the table
  // holding this very object, as the local pointer is gone by then.
  StageEntry& AddRow(std::string_view table, int32_t ID) {
    const auto row = std::make_shared<StageEntry>();
    row->SetID(static_cast<uint32_t>(ID));
    driver.context->Rows<StageEntry>(table)->InsertEntry(row, false);
    return *row;
  }

  // The order of these three matters: the session needs the folder's path, and the driver belongs
  // to the session's network.
  const TemporaryFolder folder;
  Session game{folder.path + "backend.db"};
  PlayerData& driver = game.network->playerData();
};

TEST_F(StageTablesTest, KindSeriesAndLevelTellTheTable) {
  // Only the stage under test may be left, so that the result of Write depends on it alone.
  game.player.stageDictionary.clear();
  StageEntity& stage = Meet(STAGE, Level::Lv1);
  ASSERT_TRUE(stage.info() != nullptr && stage.areaInfo() != nullptr);
  struct Case {
    StageCategory category;
    int32_t series;
    Level level;
    /// Nowhere without a name.
    const char* table;
  };
  using enum StageCategory;
  // The number in the name is the series plus one: 3 gives VQ04 and 8 gives VQ09, while 10 and -1
  // fall back to VQ01. Tutorial, Stadium and DayOfWeek have one table without a level in its name.
  const Case CASES[] = {{Normal, 0, Level::Lv2, "StageVQ01Lv2"},
                        {Normal, 3, Level::Lv2, "StageVQ04Lv2"},
                        {Normal, 8, Level::Lv3, "StageVQ09Lv3"},
                        {Normal, 10, Level::Lv1, "StageVQ01Lv1"},
                        {Normal, -1, Level::Lv3, "StageVQ01Lv3"},
                        {Normal, 3, Level::None, nullptr},
                        {Pickup, 3, Level::Lv3, "StagePickupLv3"},
                        {Pickup, 3, Level::None, nullptr},
                        {Tutorial, 0, Level::Lv1, "StageTutorial"},
                        {Stadium, 0, Level::Lv2, "StageMulti"},
                        {DayOfWeek, 0, Level::Lv1, "StageDayOfWeek"},
                        {TrainingGround, 0, Level::Lv1, "StageTrainingGroundLv1"},
                        {StrongEnemy, 0, Level::Lv1, "StageStrongEnemyLv1"},
                        {EventNoDifficulty, 0, Level::Lv1, "StageEventNoDifficultyLv1"},
                        {Training, 0, Level::Lv1, nullptr},
                        {Ranking, 0, Level::Lv1, nullptr},
                        {RankingBoss, 0, Level::Lv1, nullptr},
                        {Friend, 0, Level::Lv1, nullptr}};
  for (const Case& c : CASES) {
    SCOPED_TRACE(testing::Message() << +c.category << " " << c.series << " " << +c.level);
    // The master data is changed in place. The entity stays filed under Lv1 throughout, so the
    // level in the table's name comes from the stage's info.
    stage.info()->category = c.category;
    stage.info()->difficultyLevel = c.level;
    stage.areaInfo()->series = static_cast<Define::Series>(c.series);
    // One more win makes sure that there is something to write, even if the case before has just
    // written the stage.
    stage.numWins += 1;
    EXPECT_EQ(Write(), c.table != nullptr);
    EXPECT_EQ(stage.GetNumDiffrences() == 0, c.table != nullptr);
    if (c.table == nullptr) continue;
    ASSERT_NE(Row(c.table), nullptr);
    EXPECT_EQ(Row(c.table)->numWins, stage.numWins);
  }
}

TEST_F(StageTablesTest, EachCharacterKeepsTheMomentInWhichItCame) {
  StageEntity& stage = Meet(STAGE, Level::Lv1);
  stage.areaInfo()->series = static_cast<Define::Series>(3);
  const auto textsAfter = [&](int32_t num, int64_t now) {
    Work().SetUnixTime(now);
    stage.numGetCharacters = num;
    // Changes with each call, so that the stage has a difference to write even when the number of
    // characters stays at 4.
    stage.boostDate = now;
    EXPECT_TRUE(Write());
    std::string texts;
    // Cutting off 17 characters leaves the seconds of each date. The minute below is a multiple of
    // 60, so minute + 1 reads as 01.
    for (const auto& text : Row("StageVQ04Lv1")->characterGetDateTexts.value()) texts += text.value().substr(17) + " ";
    return texts;
  };
  const int64_t minute = 1'700'000'040;
  EXPECT_EQ(textsAfter(2, minute + 1), "01 01 ");
  // New characters get the present moment and the old ones keep theirs: going from 2 to 4 at
  // second 02 adds two texts. A smaller number cuts from the end, so the one left at second 04
  // still reads 01.
  EXPECT_EQ(textsAfter(4, minute + 2), "01 01 02 02 ");
  EXPECT_EQ(textsAfter(4, minute + 3), "01 01 02 02 ");
  EXPECT_EQ(textsAfter(1, minute + 4), "01 ");
  EXPECT_EQ(textsAfter(0, minute + 5), "");
}

TEST_F(StageTablesTest, RowsOfAnyShapeAreRead) {
  using Dates = std::vector<int64_t>;
  using Rows = std::vector<KvSystem::OptionalList<int64_t>>;
  using Secrets = std::vector<int32_t>;
  struct Case {
    std::optional<Rows> dates;
    std::optional<Secrets> secrets;
    std::array<int64_t, 3> readDates;
    std::array<int32_t, 2> readSecrets;
  };
  // Lists that are too short are filled up, dates with 0 and secrets with -1: {1, 2} becomes {1,
  // 2, 0}. Lists that are too long are cut to three dates and two secrets, and a missing list
  // reads like an empty one.
  const Case CASES[] = {{Rows{Dates{1, 2, 3}}, Secrets{4, 5}, {1, 2, 3}, {4, 5}},
                        {Rows{Dates{1, 2}}, Secrets{4}, {1, 2, 0}, {4, -1}},
                        {Rows{Dates{1, 2, 3, 4}, Dates{9}}, Secrets{4, 5, 6}, {1, 2, 3}, {4, 5}},
                        {Rows{std::nullopt}, std::nullopt, {}, {-1, -1}},
                        {std::nullopt, std::nullopt, {}, {-1, -1}}};
  int32_t ID = 1000;
  for (const Case& c : CASES) {
    StageEntry& row = AddRow("StageVQ02Lv3", ++ID);
    row.clearAchievementDates = c.dates;
    row.clearSecretAchievementStageIDs = c.secrets;
    // Both numbers lie outside their range and are read as 999 and 0.
    row.numGetCharacters = 1200;
    row.numWins = -5;
  }
  // ID is still that of the last case, 1005, which thereby has rows on two levels.
  AddRow("StageVQ02Lv1", ID);
  // Of two rows for the same stage and level the first counts, unless the other lies where the stage is saved now.
  AddRow("StageVQ01Lv1", STAGE).numWins = 3;
  AddRow("StageTutorial", STAGE).numWins = 9;
  AddRow("StageVQ01Lv1", MOVED).numWins = 3;
  AddRow("StageVQ07Lv1", MOVED).numWins = 9;
  // This entity has no row in any table, so the sync has to drop it.
  Meet(77, Level::Lv1);
  driver.SyncData(SyncDataType::Common);

  auto& stages = game.player.stageDictionary;
  EXPECT_FALSE(stages.Contains(77));
  ASSERT_TRUE(stages[STAGE].Contains(Level::Lv1));
  EXPECT_EQ(stages[STAGE][Level::Lv1]->numWins, 3);
  EXPECT_EQ(stages[MOVED][Level::Lv1]->numWins, 9);
  EXPECT_EQ(stages[ID].size(), 2u);
  ID = 1000;
  for (const Case& c : CASES) {
    SCOPED_TRACE(++ID);
    const auto* stage = stages[ID].Find(Level::Lv3);
    ASSERT_NE(stage, nullptr);
    for (int32_t i = 0; i < 3; ++i) EXPECT_EQ((*stage)->clearAchievementDates[0][i], c.readDates[static_cast<size_t>(i)]);
    for (int32_t i = 0; i < 2; ++i) EXPECT_EQ((*stage)->clearSecretAchievementStageIDs[i], c.readSecrets[static_cast<size_t>(i)]);
    EXPECT_EQ((*stage)->numGetCharacters, 999);
    EXPECT_EQ((*stage)->numWins, 0);
    // Reading must not count as a change, not even where a value was trimmed on the way in.
    EXPECT_EQ((*stage)->GetNumDiffrences(), 0);
  }
}

TEST_F(StageTablesTest, GiftsOfAStageThatNobodyHasMetLeaveNoTrace) {
  constexpr int32_t UNKNOWN = 77;
  EXPECT_FALSE(game.Send<Connector::StageItemGet>(UNKNOWN, Level::Lv1, true)->IsSuccess());
  EXPECT_FALSE(game.player.stageDictionary.Contains(UNKNOWN));
  // An entity left behind by the refused request would be a stage without master data; writing
  // still works, as there is none.
  EXPECT_TRUE(Write());
}

}  // namespace
