/*
 * Checks the random generator, the shared generators that tasks and scenes draw from, the weighted
 * draw built on them, and the text hash. The tests compare generator states as well as results,
 * because a draw too many or too few shifts all that follow.
 */
#include <gtest/gtest.h>

#include <limits>

#include "framework/HashCode.h"
#include "engine/World.h"
#include "framework/Lottery.h"
#include "framework/Random.h"
#include "framework/SystemConfig.h"
#include "framework/XorShift.h"

using namespace Orvane;

TEST(XorShiftTest, RangesAndAdvance) {
  XorShift random(42);
  const auto before = random.GetSeed();
  // The maximum comes first and is included. With the minimum above it, the maximum is returned
  // and the state stays; a range of one value still costs a draw.
  EXPECT_EQ(3, random.NextInt(3, 7));
  EXPECT_EQ(before, random.GetSeed()) << "an empty range draws nothing";
  EXPECT_EQ(5, random.NextInt(5, 5));
  EXPECT_NE(before, random.GetSeed());
  for (int i = 0; i < 1000; ++i) {
    // A minimum below zero acts as 0.
    const int drawn = random.NextInt(10, -4);
    EXPECT_TRUE(drawn >= 0 && drawn <= 10);
    EXPECT_GE(random.NextInt(std::numeric_limits<int32_t>::max(), 0), 0);
  }
}

// The recorded numbers pin the algorithm: a change to the seeding, the steps or the mapping to a
// range breaks them. The last column is the fifth draw of the same generator.
TEST(XorShiftTest, SequenceIsFixedForEver) {
  const struct { int64_t seed; int32_t draws[4]; int32_t raw; } cases[] = {
      {0, {451368, 248120, 630353, 68703}, 181596787},
      {12345, {926197, 629843, 507115, 427893}, 1532025837},
      {-7, {648085, 812787, 448817, 277191}, 592392677},
      {637000000000000000, {92218, 666104, 21092, 624300}, 1094926497}};
  for (const auto& [seed, draws, raw] : cases) {
    XorShift random(seed);
    for (int32_t drawn : draws) EXPECT_EQ(drawn, random.NextInt(999999, 0)) << seed;
    EXPECT_EQ(raw, random.NextInt(std::numeric_limits<int32_t>::max(), 0)) << seed;
  }
}

TEST(XorShiftTest, StatesAreExchanged) {
  XorShift random(-7), peer(1);
  random.NextInt(9, 0);
  // The state is all there is to a generator: a peer that takes it over draws the same numbers.
  peer.SetSeed(random.GetSeed());
  random.StoreSeed();
  const int next = random.NextInt(1 << 30, 0);
  for (int i = 0; i < 5; ++i) random.NextInt(3, 0);
  random.RestoreSeed();
  EXPECT_EQ(next, random.NextInt(1 << 30, 0));
  EXPECT_EQ(next, peer.NextInt(1 << 30, 0));
}

TEST(RandomTest, SeededByTheClockOnce) {
  engine::World world;
  EXPECT_EQ(5u, Random::GetInstance().generators.size()) << "matches use five, whatever the scene says";
  EXPECT_EQ("Random", Random::GetInstance().GetName());
  // Same seed and numbers as in the table above. The second draw goes through Object and continues
  // the sequence, so both ways share one generator.
  Random::SetSeed(12345);
  EXPECT_EQ(926197, Random::NextInt(999999, 0));
  EXPECT_EQ(629843, Object::random().NextInt(999999, 0));
}

TEST(RandomTest, ConfiguredNumber) {
  engine::World world;
  auto* config = world.scene().Create("K4")->AddComponent<SystemConfig>();
  config->numRandomGenerators = 7;
  Object::SetSystemConfig(config);
  EXPECT_EQ(7u, Object::randoms().size());
}

TEST(LotteryTest, DrawsByWeight) {
  engine::World world;
  Lottery lottery;
  const auto state = Object::random().GetSeed();
  EXPECT_EQ(-1, lottery.Choice());
  lottery.Add(6, 0);
  lottery.Add(7, 0);
  EXPECT_EQ(6, lottery.Choice()) << "all weights 0";
  EXPECT_EQ(state, Object::random().GetSeed()) << "nothing was drawn";

  lottery.Add(8, 1);
  lottery.Add(9, 3);
  EXPECT_EQ(4, lottery.CalcTotalWeight());
  for (int i = 0; i < 50; ++i) {
    // A copy foretells the draw without touching the shared generator. Of the total weight 4,
    // number 0 falls to item 8 and 1 to 3 to item 9; the items of weight 0 are out of reach. Equal
    // states afterwards prove one draw per choice.
    XorShift expected = Object::random();
    EXPECT_EQ(expected.NextInt(3, 0) == 0 ? 8 : 9, lottery.Choice());
    EXPECT_EQ(expected.GetSeed(), Object::random().GetSeed());
  }
}

TEST(HashCodeTest, TwoTextsHashAsOne) {
  static_assert(HashCode::Make("abc") == 0x352441C2u);
  // A text given in two parts hashes like the joined one, so callers need not build the joined
  // string.
  EXPECT_EQ(HashCode::Make("part_name"), HashCode::Make("part_", "name"));
  EXPECT_EQ(0u, HashCode::Make("", ""));
}
