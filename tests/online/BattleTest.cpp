#include "online/Duel.h"

#include <gtest/gtest.h>

namespace {

void Expect(const Duel& duel) {
  for (const std::string& fault : duel.faults) ADD_FAILURE() << fault;
  EXPECT_GT(duel.seen[0].size(), 2u);
}

}  // namespace

/// The number of the match chooses who plays. In the last one fingers do.
class BattleTest : public testing::TestWithParam<int32_t> {};

TEST_P(BattleTest, TwoGamesAgreeOnEveryPlayOfAWholeMatch) { Expect(Duel(GetParam(), Trouble::DateJumps)); }
INSTANTIATE_TEST_SUITE_P(Matches, BattleTest, testing::Values(1, 2, 18));

TEST(BattleLineTest, WhoLosesTheConnectionLeavesAndTheOtherPlaysOnAgainstTheComputer) {
  Expect(Duel(35, Trouble::LineBreaks));
}
