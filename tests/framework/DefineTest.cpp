#include "framework/Define.h"

#include <gtest/gtest.h>

using namespace Orvane;

// Values that follow one another are not spelt out in the lists: the last ones of long runs tell whether all are there.
TEST(DefineTest, LongRunsEndWhereDataExpectsThem) {
  EXPECT_EQ(904, +Define::ParamType::AudienceNumLevel5);
  EXPECT_EQ(974, +Define::ParamType::ResultAutoSendingTime);
  EXPECT_EQ(55, +Define::ActorConditionType::Partner);
  EXPECT_EQ(463406800, +Define::SE::FiguregetChance);
  EXPECT_EQ(14, +Define::Series::EventNoDifficulty);
  EXPECT_EQ(50, +Define::MiniConventionType::Num);
}
