/*
 * Checks how the events of a match turn into counts and the counts into points, and which goals
 * fulfil an achievement. The first test feeds single rules to ScorePoints::Calc without a match.
 * The others run the trial scene as a ranking stage, where the game's own scorer, a separate
 * GameScoreAttack or an AchievementChecker receives events with real characters of both teams. The
 * category and ranking ID are set as soon as the game exists, before any test steps the match on
 * to a play phase.
 */
#include "match/play/GameScoreAttack.h"
#include "match/play/Playing.h"
#include "rules/Choices.h"

#include "engine/World.h"
#include "framework/WorkArea.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "match/core/ScorePoints.h"
#include "match/core/Turns.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameSavePoints.h"
#include "player/GameSaveData.h"
#include "rules/GameInfo.h"
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

using namespace Orvane;
using Type = Define::ScorePointType;
using Calc = Define::ScoreCalcType;

TEST(ScorePointsTest, RulesMakePointsOfCounts) {
  // Add multiplies: 4 * 50 = 200. AddHunderedth divides by 100 and rounds: 3 * 150 / 100 = 4.5
  // becomes 5. AddAndCountMul lets each further count weigh more: 50 * (1 + 2 + 3 + 4) = 500.
  // BallPossession is worth its share of the parameter: 500 * 43 / 100 = 215. ControlTime falls as
  // the count grows: the full 600 at 0, 600 / 7 rounded to 86 at 7, and nothing at 120, the second
  // parameter.
  const struct {
    Type type;
    Calc calc;
    std::array<int32_t, 3> params;
    int32_t count, points;
  } cases[] = {
      {Type::Score, Calc::Add, {50}, 4, 200},
      {Type::Score, Calc::AddHunderedth, {150}, 3, 5},
      {Type::Score, Calc::RateHunderedth, {50}, 4, 2},
      {Type::Score, Calc::AddAndCountMul, {50}, 4, 500},
      {Type::Score, Calc::AddAndCountMul, {50}, 0, 0},
      {Type::GameResult, Calc::Add, {1000}, 1, 1000},
      {Type::GameResult, Calc::Add, {1000}, 0, 0},
      {Type::BallPossession, Calc::Add, {500}, 43, 215},
      {Type::ControlTime, Calc::Add, {600, 120}, 0, 600},
      {Type::ControlTime, Calc::Add, {600, 120}, 7, 86},
      {Type::ControlTime, Calc::Add, {600, 120}, 120, 0},
      {Type::StageLevel, Calc::Rate, {0, 10, 30}, 50, 50},
  };
  for (const auto& c : cases) {
    ScoreAttackTypeInfo rule;
    rule.type = c.type;
    rule.calcType = c.calc;
    rule.typeParams = c.params;
    EXPECT_EQ(ScorePoints::Calc(&rule, c.count), c.points) << +c.type << ' ' << +c.calc << ' ' << c.count;
  }
  // Without a rule there are no points, whatever the count.
  EXPECT_EQ(ScorePoints::Calc(nullptr, 5), 0);
}

namespace {

/// Two computers play a match of a score attack.
class GameScoreAttackTest : public testing::Test {
 protected:
  GameScoreAttackTest() {
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
    Work().gameInfo->rankingID = 500020101;
    Work().gameInfo->stageInfo()->category = StageCategory::Ranking;
  }

  // Leaves the phase first if the game is already in it, so repeated calls reach separate entries
  // into it. Each of the two waits gives up after 6000 ticks without reporting it.
  void StepInto(int32_t phase) {
    for (int32_t tick = 0; tick < 6000 && Playing().game->GetPhase() == phase; ++tick) world.Step(1, 1);
    for (int32_t tick = 0; tick < 6000 && Playing().game->GetPhase() != phase; ++tick) world.Step(1, 1);
  }
  // Needs a running game whose score attack has been made; neither is checked here.
  static GameScoreAttack& scorer() { return *Playing().game->GetScoreAttack(); }

  engine::World world;
};

}  // namespace

TEST_F(GameScoreAttackTest, AMatchBringsPointsAndGoesOnCountingAfterAnInterruption) {
  for (int32_t play = 0; play < 6; ++play) StepInto(Game::PHASE_PLAY);
  ASSERT_NE(Playing().game->GetScoreAttack(), nullptr);
  // Asks the game for its scorer on each call, so the comparison after the restore reads the
  // object that the game holds at that time.
  const auto counts = [] {
    std::vector<int32_t> counts;
    for (int32_t type = 0; type < +Type::Num; ++type) counts.push_back(scorer().GetScoreCount(static_cast<Type>(type)));
    return counts;
  };
  const std::vector<int32_t> before = counts();
  EXPECT_GT(scorer().CalcTotalScorePoints(), 0);
  EXPECT_GT(scorer().GetScoreCount(Type::BallPossession), 0);
  EXPECT_LE(scorer().GetScoreCount(Type::BallPossession), 100);

  GameSaveData& saved = *Work().gameSaveData;
  Playing().game->savePoints->StoreGameSaveData(saved);
  const Character* member = Playing().game->GetCharacters(WorkArea::GetMyTeam()).front().get();
  // Changes the counts after the save, so that equal counts at the end prove that the restore
  // brought them back.
  scorer().EventPassSucceeded(member, true);
  EXPECT_NE(counts(), before);
  Playing().game->savePoints->RestoreGameSaveData(saved);
  EXPECT_EQ(counts(), before);
}

TEST_F(GameScoreAttackTest, BonusesCountFromWhatWasAddedUp) {
  StepInto(Game::PHASE_PLAY);
  const Character *mine = Playing().game->GetCharacters(WorkArea::GetMyTeam())[1].get(),
                  *other = Playing().game->GetCharacters(WorkArea::GetEnemyTeam())[0].get();
  GameScoreAttack score(100);
  // Totals are measured from the value the new scorer starts with, so the checks hold even if that
  // is not 0.
  const int32_t start = score.CalcAddScoreTotalPoints();
  const auto added = [&] { return score.CalcAddScoreTotalPoints() - start; };
  score.EventPassSucceeded(other, false);
  score.EventDamagedGP(WorkArea::GetMyTeam(), 30);
  EXPECT_EQ(added(), 0) << "what the others do";
  score.EventPassSucceeded(mine, false);
  EXPECT_EQ(added(), 30);

  // A plain shot from the penalty area that goes in is one shot, and so is one that the keeper stops.
  score.EventPenaltyAreaShoot(mine);
  score.EventScoreUpdated(WorkArea::GetMyTeam(), GameShootType::Normal, false);
  EXPECT_EQ(score.GetScoreCount(Type::NormalShootCount), 1);
  // The turn change separates the two shots. The shot that the keeper stops counts for the
  // character of the own team, and the one by the other team adds nothing.
  score.EventTurnChanged(true, true);
  score.EventKeeperShotBlocked(mine);
  score.EventKeeperShotBlocked(other);
  EXPECT_EQ(score.GetScoreCount(Type::NormalShootCount), 2);

  const int32_t plain = score.CalcNoItemTotalScorePoints();
  Choices().rankingGameBoostItemRate = 20;
  // The bonus is a percentage rounded to the nearest point in whole numbers: 33 points at 20
  // percent give (660 + 50) / 100 = 7.
  EXPECT_EQ(score.GetItemBoostPoint(), (plain * 20 + 50) / 100);
  EXPECT_EQ(score.CalcTotalScorePoints(), plain + score.GetItemBoostPoint());

  EXPECT_FALSE(score.IsEnabled(Type::Skill));
  // A type that has no points of its own answers -1, which keeps it apart from a type that stands
  // at 0.
  EXPECT_EQ(score.GetScoreTotalPoint(Type::None), -1);
  EXPECT_EQ(GameScoreAttack(-1).CalcTotalScorePoints(), 0);
}

TEST_F(GameScoreAttackTest, AnOwnGoalIsConcededByWhoeverShotIt) {
  StepInto(Game::PHASE_PLAY);
  AchievementInfo clean, shot;
  clean.type = Define::Achievement::ClearWithoutTakingPoints;
  shot.type = Define::Achievement::EarnScoresNormallyWithShots;
  // One goal is enough for the shot achievement, so a single update decides each case.
  shot.typeParams[0] = 1;
  StageInfo stage;
  // The stage keeps pointers to the two local infos, so they have to outlive the checkers.
  stage.achievementInfos[0][0] = &clean;
  stage.achievementInfos[0][1] = &shot;
  const GameTeam mine = WorkArea::GetMyTeam(), other = WorkArea::GetEnemyTeam();
  // Going without conceding depends only on who gets the goal, so it fails in the two rows where
  // the other team scores. The shot achievement also asks who shot: when the other team shoots
  // into its own goal, the goal counts for the own team but not as its shot.
  const struct {
    GameTeam shooter, scored;
    bool clean, shot;
  } CASES[] = {{mine, mine, true, true}, {mine, other, false, false}, {other, other, false, false}, {other, mine, true, false}};
  for (const auto& c : CASES) {
    // A new checker for each row, since a goal conceded in one row would otherwise spoil the next.
    AchievementChecker checker(stage);
    checker.ProcessScoreUpdated(c.scored, Playing().game->GetCharacters(c.shooter)[1].get(), GameShootType::Normal, {},
                                GameHalf::First, false);
    EXPECT_EQ(checker.IsAchievementCleared(AchievementChecker::Category::Normal, 0), c.clean) << +c.shooter << +c.scored;
    EXPECT_EQ(checker.IsAchievementCleared(AchievementChecker::Category::Normal, 1), c.shot) << +c.shooter << +c.scored;
  }
}
