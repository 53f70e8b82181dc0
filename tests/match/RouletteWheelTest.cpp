/*
 * Checks that a wheel's parts fill the circle in the wanted proportion, that a stop drawn for a
 * side lands on that side, and that making a wheel uses up a known count of random numbers.
 */
#include "match/core/RouletteWheel.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(RouletteWheelTest, EveryDegreeBelongsToOneSideAndNoPartIsTooThinToSee) {
  for (const int32_t keeperRate : {0, 3, 5, 6, 35, 50, 74, 95, 100}) {
    for (int32_t seed = 1; seed < 40; ++seed) {
      SCOPED_TRACE(testing::Message() << keeperRate << "%, seed " << seed);
      XorShift random(seed);
      const RouletteWheel wheel = RouletteWheel::Make(keeperRate, random);
      int32_t keeper = 0, all = 0;
      for (const RouletteWheel::Part& part : wheel.parts) {
        all += part.width;
        if (part.keeper) keeper += part.width;
        if (wheel.parts.size() > 2) {
          EXPECT_GE(part.width, 5);
        }
      }
      EXPECT_EQ(all, 360);
      EXPECT_NEAR(keeper, keeperRate * 3.6, 0.5);
      // 5% is 18 degrees and gives two parts, 6% is about 22 and gives more. With just two, a part
      // may be thinner than 5 degrees or even empty.
      EXPECT_EQ(wheel.parts.size() == 2, std::min(keeper, 360 - keeper) < 20);
      for (const bool keeperWins : {false, true}) {
        if ((keeperWins ? keeper : 360 - keeper) == 0) continue;
        EXPECT_EQ(wheel.parts[wheel.Find(wheel.DrawStop(random, keeperWins))].keeper, keeperWins);
      }
    }
  }
}

TEST(RouletteWheelTest, WheelsDrawTheSameNumbersForAllWhoSeeThem) {
  XorShift random(7), counted(7);
  const RouletteWheel wheel = RouletteWheel::Make(3, random);
  // 129 draws come before the one for the offset, though a rate of 3 leaves just two parts.
  for (int32_t i = 0; i < 1 + 4 * 32; ++i) counted.NextInt(0, 0);
  EXPECT_EQ(wheel.offset, counted.NextInt(360, 0));
  EXPECT_EQ(random.GetSeed(), counted.GetSeed());
  EXPECT_EQ(wheel.Find(wheel.parts[0].width - 1), 0u);
  EXPECT_EQ(wheel.Find(wheel.parts[0].width), 1u) << "a part begins with its first degree";
  EXPECT_EQ(wheel.Find(360), 1u);
}
