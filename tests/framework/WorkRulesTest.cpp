/*
 * Checks game rules that need no drawing: circle geometry, the choice of a team, the play mode and
 * the progress of an area. The geometry is tested through plain static calls. The other tests run
 * on the player set up by StarterPlayer, change that player or Work(), and read the result back
 * through Work() or the player.
 */
#include "framework/WorkRules.h"

#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/StageEntities.h"
#include "player/StarterPlayer.h"

using namespace Orvane;
using Level = Define::DifficultyLevel;

TEST(WorkRulesTest, LinesCutCircles) {
  using Points = std::array<engine::Vector2, 2>;
  // Cuts the unit circle with a level line at height y that runs left to right. At 0 the crossing
  // further along the line comes first, at 1 the touching point is given twice, and at 2 there is
  // no result.
  const auto cut = [](float y) { return WorkRules::GetIntersectionOfLineAndCircle({-2, y}, {2, y}, {0, 0}, 1); };
  EXPECT_EQ(cut(0), (Points{engine::Vector2(1, 0), engine::Vector2(-1, 0)}));
  EXPECT_EQ(cut(1), (Points{engine::Vector2(0, 1), engine::Vector2(0, 1)}));
  EXPECT_FALSE(cut(2));
  EXPECT_FALSE(WorkRules::GetIntersectionOfLineAndCircle({1, 1}, {1, 1}, {0, 0}, 5)) << "a point is no line";
  // Height is ignored: the circles are 2.9 apart on the ground, less than 1 + 2, though 50 apart
  // in y. The point check below excludes the border itself.
  EXPECT_TRUE(WorkRules::IsInRangeByCircle({0, 50, 0}, 1, {0, 0, 2.9f}, 2));
  EXPECT_FALSE(WorkRules::IsInRangeByPoint({}, 2, {0, 0, 2}));
}

namespace {
class WorkRulesOfPlayerTest : public StarterPlayer {
 protected:
  // Removes the save data after each test so that settings such as the play mode do not carry over
  // to the next.
  ~WorkRulesOfPlayerTest() override { Work().localSaveData->Delete(); }
};
}  // namespace

TEST_F(WorkRulesOfPlayerTest, TheChosenTeamIsTheLatest) {
  for (int32_t no : {3, 5}) player.teamDictionary.Add(no, std::make_shared<TeamEntity>(no));
  EXPECT_EQ(player.GetSelectedTeamNo(), 0);
  Work().SelectTeam(5);
  // Team 3 is now chosen at an earlier clock reading than team 5, so comparing raw times would
  // still answer 5.
  Work().SetUnixTime(Work().GetUnixTime() - 5000);  // the server's clock may go back
  Work().SelectTeam(3);
  EXPECT_EQ(player.GetSelectedTeamNo(), 3);
}

TEST_F(WorkRulesOfPlayerTest, ThePlayModeGoesRound) {
  // Bound by reference, so it shows each change without being read again.
  const auto& mode = Work().localSaveData->systemSetting.playMode;
  for (const auto expected : {GamePlayMode::AutoPlayOn, GamePlayMode::DoubleSpeed, GamePlayMode::AutoPlayOff}) {
    Work().ChangePlayMode(true);
    EXPECT_EQ(mode, expected);
  }
  Work().ChangePlayMode(false);
  Work().ChangePlayMode(false);
  EXPECT_EQ(mode, GamePlayMode::AutoPlayOff);
  Work().SetGamePlayMode(GamePlayMode::TripleSpeed);
  EXPECT_TRUE(Work().autoModeEnabled);
  EXPECT_EQ(Work().gameSpeed, 2);
}

TEST_F(WorkRulesOfPlayerTest, AnAreaIsCompleteWhenNothingIsLeft) {
  const AreaInfo* area = Data::GetAreaInfo(280000100);
  ASSERT_NE(area, nullptr);
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::None);
  for (const StageInfo* info : *area->GetStageInfoList(Level::Lv1)) {
    auto stage = std::make_shared<StageEntity>(info->ID, Level::Lv1);
    // A stage that is entered but has no clear date is enough to move the area from None to
    // Playing.
    player.stageDictionary[info->ID].Add(Level::Lv1, stage);
  }
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Playing);
  for (const auto& [ID, levels] : player.stageDictionary) (*levels.Find(Level::Lv1))->firstClearDate = 1;
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Cleared);
  // Find is dereferenced unchecked, so each stage in the dictionary needs an Lv1 entry. Completed
  // takes more than clear dates: the character count and the achievement dates are filled here
  // too.
  for (const auto& [ID, levels] : player.stageDictionary) {
    StageEntity& stage = **levels.Find(Level::Lv1);
    stage.numGetCharacters = 1;
    for (TrackedLong& date : stage.clearAchievementDates[0]) date = 1;
  }
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Completed);
}
