// Where gimmicks may appear.
#include <gtest/gtest.h>

#include "match/Pitches.h"
#include "match/core/GridLottery.h"

namespace Orvane {

constexpr int32_t ITEM = 240010101;

TEST(GridLotteryTest, EveryPositionLiesInACell) {
  // Cells run from 0 at low x and high z to 246 at the opposite corner, with the centre halfway at
  // 123.
  EXPECT_EQ(Grid::ToCell({0, 0, 0}), 123);
  EXPECT_EQ(Grid::ToCell({25, 0, -40}), 246);
  EXPECT_EQ(Grid::ToCell({-60, 0, 60}), 0);
  for (int32_t cell = 0; cell < Grid::CELL_NUM; ++cell) EXPECT_EQ(Grid::ToCell(Grid::ToPosition(cell)), cell);
}

TEST(GridLotteryTest, GimmicksKeepAwayFromEverybodyAndFromTheGoals) {
  TestPitch pitch;
  MatchState& state = *pitch.state;
  // A fixed seed makes the draws the same on each run.
  state.gimmickRandom.SetSeed(7);
  const CharacterNo character = pitch.AddCharacter(GameTeam::Left, {8, 0, 8});
  pitch.AddBall({0, 1.6f, 0});
  GridLottery lottery(GridLottery::Area::WithoutGoals, {2, 2});
  lottery.radii[ITEM] = 2;
  // Measured flat, without y, so the ball's height of 1.6 does not add to its distance.
  const auto distance = [&](ObjectNo no, const engine::Vector3& position) {
    const engine::Vector3 way = state.object(no).position - position;
    return engine::Vector3(way.x, 0, way.z).Length();
  };
  int32_t entered = 0;
  // Each drawn item is written into the state, so the next Update has to keep clear of it too. The
  // loop ends when Draw finds no free cell and returns -1.
  for (ObjectNo no = FIRST_GIMMICK_NO; no < OBJECT_NUM; ++no, ++entered) {
    lottery.Update(state);
    const int32_t cell = lottery.Draw(state, ITEM);
    if (cell == -1) break;
    const engine::Vector3 position = Grid::ToPosition(cell);
    EXPECT_FALSE(std::abs(position.z) > 26 && std::abs(position.x) < 14) << "in front of a goal";
    // The item's radius of 2 and a gap of 2 make 4, to which the radius of the other body is
    // added. Two items need 2 + 2 + 2 = 6.
    EXPECT_GE(distance(character, position), 4 + state.BodyOf(character)->shape.radius);
    EXPECT_GE(distance(BALL_NO, position), 4 + state.BodyOf(BALL_NO)->shape.radius);
    for (ObjectNo other = FIRST_GIMMICK_NO; other < no; ++other) EXPECT_GE(distance(other, position), 6);
    state.gimmick(no).ID = ITEM;
    state.object(no).position = position;
  }
  // Guards against a lottery that gives up early, which would pass the distance checks with hardly
  // a draw.
  EXPECT_GT(entered, 20);
  EXPECT_EQ(lottery.Draw(state, ITEM + 100), -1) << "its size is unknown";
}

}  // namespace Orvane
