/*
 * Drives the match displays with numbers alone and looks at which parts of their sprites are
 * shown. AddSet() adds a menu and waits until its sprites exist. After that a test sets values,
 * lets the world step and asks the sprite, since most displays carry a change over to the sprite
 * only in a step. Clock, count and gauge keep their state from step to step, so the checks within
 * a test build on each other.
 */
#include "match/hud/GamePowerMenu.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/play/Playing.h"
#include "ui/MenuFixture.h"

namespace {

/// Displays of a match without the match: its numbers are all they read.
struct MatchDisplaysTest : MenuTest {
  // Steps until the menu has sprites, because the tests take the first one without asking whether
  // it is there.
  template <class T, class... Args>
  T* AddSet(Args&&... args) {
    T* menu = Add<T>(std::forward<Args>(args)...);
    EXPECT_TRUE(StepUntil([menu] { return !menu->GetMenuSprites().empty(); }));
    return menu;
  }
};

}  // namespace

TEST_F(MatchDisplaysTest, TheBoardShowsTheClockThatDecides) {
  using Mode = ScoreBoard::Mode;
  auto* board = AddSet<ScoreBoard>();
  board->SetTimeLimit(180);
  board->SetMaxDiplayTime(2700);
  board->SetGameTime(60);
  EXPECT_EQ(board->GetDisplayTime(), 1500);
  const auto* sprite = board->GetMenuSprites(ScoreBoard::MENU_GROUP_SCORE_BOARD).front().get();
  constexpr struct {
    Mode mode;
    bool time, seconds, turns;
  } CASES[] = {{Mode::Timer, true, false, false},
               {Mode::TimerSecond, false, true, false},
               {Mode::TimerHidden, false, false, false},
               {Mode::Turn, false, false, true},
               {Mode::TimerAndTurn, true, false, false}};
  for (const auto& [mode, time, seconds, turns] : CASES) {
    board->SetMode(mode);
    world.Step(1, 1);
    EXPECT_EQ(sprite->IsShown("time"), time) << +mode;
    EXPECT_EQ(sprite->IsShown("time_second"), seconds) << +mode;
    EXPECT_EQ(sprite->IsShown("turn"), turns) << +mode;
  }
  // The player prefers to count turns, and finds it so the next time.
  board->OnButtonDecided("button_score", 0, 0);
  // The loop has left the board in TimerAndTurn, which showed the time. The button swaps it for
  // the turns at once, without a step.
  EXPECT_TRUE(sprite->IsShown("turn"));
}

TEST_F(MatchDisplaysTest, TheLastSecondsAreCalledOnceEach) {
  auto* timer = AddSet<PlayTimer>(GameTeam::Left);
  timer->SetTimeLimit(PlayTimerMode::PlayTime, 10);
  timer->ResetTime();
  timer->Start();
  timer->SetTimeMicroseconds(6'200'000);
  // 3.8 seconds remain and are rounded up to 4, too early for a call.
  EXPECT_EQ(timer->GetRemainingTime(), 4);
  auto* countDown = Add<CountDownEffect>();
  // The timer finds the effect through Playing(), so it must be entered there before the step.
  Playing().countDownEffect = countDown;
  world.Step(1, 1);
  EXPECT_FALSE(countDown->IsShown());
  // All that a jump passes are over. With the last one the clock has stopped.
  timer->SetTimeMicroseconds(10'000'000);
  // Stopped before the step on purpose: the call for the end must still come although the clock no
  // longer runs.
  timer->Stop();
  world.Step(1, 1);
  EXPECT_TRUE(countDown->IsShown());
  countDown->Hide();
  // The time has not changed, so the same second must not be called again.
  world.Step(1, 1);
  EXPECT_FALSE(countDown->IsShown());
  // A reset also forgets which seconds were called, so they can be called anew.
  timer->ResetTime();
  timer->SetTimeMicroseconds(8'500'000);
  world.Step(1, 1);
  EXPECT_FALSE(countDown->IsShown()) << "a match goes on in a contest";
  timer->Start();
  world.Step(1, 1);
  // The time is the same as in the step before. Starting the clock is enough to bring the call
  // that was held back.
  EXPECT_TRUE(countDown->IsShown());
}

TEST_F(MatchDisplaysTest, ThePlayTimeIsSeenWhileItRuns) {
  auto* timer = AddSet<PlayTimer>(GameTeam::Left);
  // Steps first, because the sprite learns of a changed state only then.
  const auto seen = [&] {
    world.Step(1, 1);
    return timer->GetMenuSprites().front()->IsShown("timer");
  };
  EXPECT_FALSE(seen());
  timer->Start();
  timer->Open();
  EXPECT_TRUE(seen());
  // The clock still runs here. The mode alone hides it, and going back to PlayTime shows it again.
  timer->SetTimerMode(PlayTimerMode::PullExtraTime);
  EXPECT_FALSE(seen());
  timer->SetTimerMode(PlayTimerMode::PlayTime);
  EXPECT_TRUE(seen());
  timer->Stop();
  EXPECT_FALSE(seen());
}

TEST_F(MatchDisplaysTest, AFullSideGaugeStaysAGauge) {
  // Added without AddSet() so that the maximum is set before the sprites have loaded.
  auto* gauge = Add<SideGauge>(Define::TeamMenuDirection::Left);
  gauge->SetGaugeValueMax(100);
  ASSERT_TRUE(StepUntil([gauge] { return !gauge->GetMenuSprites().empty(); }));
  const auto* sprite = gauge->GetMenuSprites().front().get();
  gauge->Open();
  gauge->ChangeViewMode(SideGauge::ViewMode::Number);
  gauge->AddGaugeValue(90, true, true);
  world.Step(20, 20);
  EXPECT_TRUE(sprite->IsShown({"number", "button"}));
  EXPECT_EQ(sprite->GetText("text_gauge_value_numer"), "90");
  // 90 and 30 would be 120, but the value stops at the maximum of 100.
  gauge->AddGaugeValue(30, true, false);
  world.Step(20, 20);
  EXPECT_EQ(sprite->GetText("text_gauge_value_numer"), "100");
  // Number view was chosen above, yet a full gauge goes back to its gauge view, now with the
  // effect.
  EXPECT_TRUE(sprite->IsShown({"gauge", "button"}));
  EXPECT_TRUE(sprite->IsShown("effect"));
}

/// A shot may follow at once, as a counter shot does.
TEST_F(MatchDisplaysTest, APowerThatClosesOpensAgain) {
  auto* powers = AddSet<GamePowerMenu>();
  const auto* sprite = powers->GetMenuSprites(0).front().get();
  powers->OpenPanel(GameTeam::Left);
  powers->OpenPanel(GameTeam::Right);
  // Both panels must be fully open first, so that what follows really begins with closing.
  ASSERT_TRUE(StepUntil([&] { return powers->IsPanelOpened(GameTeam::Left) && powers->IsPanelOpened(GameTeam::Right); }));
  // None stands for both sides.
  powers->ClosePanel(GameTeam::None);
  // Kept short so that the panels are reopened soon after they began to close.
  world.Step(2, 2);
  powers->OpenPanel(GameTeam::Left);
  powers->OpenPanel(GameTeam::Right);
  world.Step(20, 20);
  // Enough time has passed for the earlier closing to run out, and it must not hide the panels
  // that were opened since.
  EXPECT_TRUE(sprite->IsShown());
}
