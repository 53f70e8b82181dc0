/*
 * Checks that the team at play follows from the team that opened and the current turn, and that a
 * copied MatchState goes its own way from the point of copying.
 */
#include <gtest/gtest.h>

#include "match/core/PitchAreas.h"
#include "match/core/Turns.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/COMPlayer.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/HumanPlayer.h"
#include "match/play/MotionDirector.h"
#include "match/play/SpecialMove.h"
#include "match/play/ZqDynamicWorld.h"

namespace Orvane {

TEST(MatchStateTest, TheSidesTakeTurns) {
  TurnState turn;
  turn.firstPlayTeam = GameTeam::Right;
  EXPECT_EQ(Turns::PlayingTeam(turn), GameTeam::Right);
  turn.playTurn = GamePlayTurn::Second;
  EXPECT_EQ(Turns::PlayingTeam(turn), GameTeam::Left);
  EXPECT_EQ(Turns::NotPlayingTeam(turn), GameTeam::Right);
}

TEST(MatchStateTest, ACopyPlaysOnAlone) {
  const auto match = std::make_unique<MatchState>();
  match->random.SetSeed(7);
  const auto copy = std::make_unique<MatchState>(*match);
  // Equal numbers show that the copy took over the generator's state. Each side draws once from
  // its own generator, so an extra draw on one of them would break the match.
  EXPECT_EQ(copy->random.NextInt(1000, 0), match->random.NextInt(1000, 0));
  copy->characters[3].param.SetGP(20);
  EXPECT_EQ(match->characters[3].param.GP(), 0);
}

}  // namespace Orvane
