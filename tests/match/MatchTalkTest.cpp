/*
 * Runs the trial match scene up to the start of play, then stages the end of a match won 2:1 and
 * follows the announcer until it closes. The first part watches how many character figures are on
 * the figure view layer; errors reported by the world are gathered throughout and checked at the
 * end.
 */
#include "engine/World.h"
#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/Announcer.h"
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(MatchTalkTest, LendsTheFiguresOnlyUntilTheKickOffAndTheAnnouncerHasTheLastWord) {
  engine::World world;
  std::string errors;
  world.reportError = [&](std::string_view error) { errors.append(error).append("\n"); };
  FindTrialScene("match")->build(world.scene());
  // Characters that are missing or have no figure yet count as not lent, so it can be called from
  // the first tick on.
  const auto lent = [] {
    int32_t count = 0;
    for (const auto& characters : Playing().characters)
      for (const auto& character : characters)
        count +=
            character && character->GetFigure() && character->GetFigure()->GetRenderLayer() == Define::RENDER_LAYER_FIGUREVIEW;
    return count;
  };
  int32_t mostLent = 0;
  for (int32_t tick = 0; tick < 3000 && !(Playing().game && Playing().game->GetPhase() == Game::PHASE_PLAY); ++tick) {
    world.Step(1, tick % 2);
    mostLent = std::max(mostLent, lent());
  }
  ASSERT_TRUE(Playing().game && Playing().game->GetPhase() == Game::PHASE_PLAY);
  EXPECT_EQ(mostLent, 10);
  EXPECT_EQ(lent(), 0);

  Playing().game->SetPhase(Game::PHASE_WAIT);
  Match().side(GameTeam::Left).points.SetScore(2);
  Match().side(GameTeam::Right).points.SetScore(1);
  Hud().PlayTelop(TelopType::SecondHalfEnd);
  Announcer& announcer = *Playing().announcer;
  int32_t ticks = 0;
  // The first ten ticks run whatever CanClose says, so that an early true does not cut the count
  // short.
  for (; ticks < 600 && (ticks < 10 || !announcer.CanClose()); ++ticks) world.Step(1, 1);
  EXPECT_NEAR(ticks, Announcer::DEFAULT_AUTO_CLOSE_TIME, 10);
  EXPECT_TRUE(Hud().IsTelopPlaying());
  for (ticks = 0; ticks < 600 && announcer.IsPlaying(); ++ticks) world.Step(1, 1);
  EXPECT_TRUE(announcer.IsClosed());
  EXPECT_EQ(errors, "");
}
