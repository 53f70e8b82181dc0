/*
 * Checks the rules that Work() applies to a player: the chosen team, the play modes, the progress
 * of an area and the opening of an event. Each test puts entities into the player of the fixture
 * or calls a setter, then reads the outcome back through Work(), the player or Playing(). The
 * local save is shared between Work() and the tests, so the fixture deletes it at its end.
 */
#include "framework/WorkRules.h"
#include "match/play/Playing.h"

#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/Ranking.h"
#include "player/StageEntities.h"
#include "player/StarterPlayer.h"

using namespace Orvane;
using Level = Define::DifficultyLevel;

namespace {
class WorkRulesOfPlayerTest : public StarterPlayer {
 protected:
  // The play mode lives in the local save, so a save left behind could carry one test's mode into
  // the next.
  ~WorkRulesOfPlayerTest() override { Work().localSaveData->Delete(); }
};
}  // namespace

TEST_F(WorkRulesOfPlayerTest, TheChosenTeamIsTheLatest) {
  for (int32_t no : {3, 5}) player.teamDictionary.Add(no, std::make_shared<TeamEntity>(no));
  EXPECT_EQ(player.GetSelectedTeamNo(), 0);
  Work().SelectTeam(5);
  // The second choice now comes 5000 earlier than the first by the clock. If the newest time stamp
  // decided, team 5 would still be the answer.
  Work().SetUnixTime(Work().GetUnixTime() - 5000);  // the server's clock may go back
  Work().SelectTeam(3);
  EXPECT_EQ(player.GetSelectedTeamNo(), 3);
}

TEST_F(WorkRulesOfPlayerTest, ThePlayModeGoesRound) {
  const auto& mode = Work().localSaveData->systemSetting.playMode;
  for (const auto expected : {GamePlayMode::AutoPlayOn, GamePlayMode::DoubleSpeed, GamePlayMode::AutoPlayOff}) {
    Work().ChangePlayMode(true);
    EXPECT_EQ(mode, expected);
  }
  // Two calls with false lead from AutoPlayOff back to AutoPlayOff, while two with true would end
  // at DoubleSpeed.
  Work().ChangePlayMode(false);
  Work().ChangePlayMode(false);
  EXPECT_EQ(mode, GamePlayMode::AutoPlayOff);
  Work().SetGamePlayMode(GamePlayMode::TripleSpeed);
  EXPECT_TRUE(Playing().autoModeEnabled);
  EXPECT_EQ(Playing().gameSpeed, GameSpeed::Fastest);
}

TEST_F(WorkRulesOfPlayerTest, AnAreaIsCompleteWhenNothingIsLeft) {
  const AreaInfo* area = Data::GetAreaInfo(280000100);
  ASSERT_NE(area, nullptr);
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::None);
  for (const StageInfo* info : *area->GetStageInfoList(Level::Lv1)) {
    auto stage = std::make_shared<StageEntity>(info->ID, Level::Lv1);
    player.stageDictionary[info->ID].Add(Level::Lv1, stage);
  }
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Playing);
  // Find gives a pointer to the shared pointer of the stage, hence the two dereferences.
  for (const auto& [ID, levels] : player.stageDictionary) (*levels.Find(Level::Lv1))->firstClearDate = 1;
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Cleared);
  for (const auto& [ID, levels] : player.stageDictionary) {
    StageEntity& stage = **levels.Find(Level::Lv1);
    // Clearing alone gives Cleared. Completed is expected once a character count and the dates of
    // the first achievement row are set too.
    stage.numGetCharacters = 1;
    for (TrackedLong& date : stage.clearAchievementDates[0]) date = 1;
  }
  EXPECT_EQ(Work().GetAreaProgress(*area, Level::Lv1), Define::MapProgress::Completed);
}

TEST_F(WorkRulesOfPlayerTest, ARankingHasItsOwnPeriod) {
  constexpr int32_t EVENT = 500010100;
  EXPECT_TRUE(Work().IsEventOpening(EVENT)) << "without one, the event decides";
  auto ranking = std::make_shared<Ranking>();
  ranking->ID = EVENT;
  // The period ended one tick ago. Adding 100 below puts its end 99 ahead, and the list sees that
  // because it shares the pointer.
  ranking->closeDate = Work().GetUnixTime() - 1;
  Ranking::List().push_back(ranking);
  EXPECT_FALSE(Work().IsEventOpening(EVENT)) << "only its rewards are left";
  ranking->closeDate += 100;
  EXPECT_TRUE(Work().IsEventOpening(EVENT));
}
