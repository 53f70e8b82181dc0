/*
 * Runs short scripts, written as text, against the player that carries them out, and looks at its
 * variables, windows, puppets and finger. Each test compiles its text through the fixture, which
 * loads it into a player that is held back until all is in place. The test then steps the world by
 * an exact number of ticks, so that it can tell what happens within one tick from what has to
 * wait. Most results come back through the script's first variable.
 */
#include "script/ScriptPlayer.h"

#include "graphics/Graphic.h"
#include "player/LocalSaveData.h"
#include "masterdata/Data.h"
#include "masterdata/SheetWriter.h"
#include "script/ScriptText.h"
#include "script/story/BalloonWindow.h"
#include "script/story/Puppet.h"
#include "script/tutorial/TutorialBalloonWindow.h"
#include "script/tutorial/TutorialFinger.h"
#include "ui/MenuFixture.h"

#include <gmock/gmock.h>

namespace {

class ScriptPlayerTest : public MenuTest {
 protected:
  /// A player whose first command runs in the next tick.
  ScriptPlayer* Start(std::string_view text, int32_t scriptID = -1) {
    std::vector<std::string> wrong;
    const CompiledScript compiled = CompileScript(text, wrong);
    EXPECT_THAT(wrong, testing::ElementsAre());
    auto* player = Add<ScriptPlayer>(scriptID);
    EXPECT_TRUE(StepUntil([player] { return player->GetPhase() == ScriptPlayer::PHASE_PLAY; }));
    player->slot().script.Read(compiled.script);
    player->slot().texts.Read(SheetEx(CompileSheet(compiled.texts)));
    // Shared, not a plain local, because the player keeps the condition and goes on asking it
    // after this method has returned.
    const auto started = std::make_shared<bool>(false);
    player->HoldUntil([started] { return *started; });
    world.Step(10, 10);
    *started = true;
    return player;
  }
  /// What stands in the balloon of a story.
  static std::string TextOf(ScriptPlayer* player) {
    // Gives the text as far as it is typed, not the whole page. The window must exist already.
    return player->messageWindow->GetMenuSprites()[0]->GetText("text_talk_center");
  }
  // Variables are numbered, not named, here: this is `$a` in scripts that name it first.
  static int32_t FirstVariable(ScriptPlayer* player) { return player->GetVariableValue(Script::TEXT_VARIABLE_START); }
};

}  // namespace

// Each script gets a single tick and must be over after it, even with loops and subroutines in it.
TEST_F(ScriptPlayerTest, AScriptThatWaitsForNothingRunsInOneTick) {
  // Arithmetic never stops a script. Dividing by 0 gives 0, -7 / 2 drops the fraction towards zero
  // to -3, and the smallest number divided by -1 stays what it is. Products wrap at 32 bits:
  // 5000000000 - 4294967296 = 705032704. The subroutine is run twice and the end adds one: 3 + 3 +
  // 1 = 7.
  const struct {
    std::string_view text;
    int32_t result;
  } cases[] = {
      {"@SET $a 7\n@DIV $a 0\n", 0},
      {"@SET $a -7\n@DIV $a 2\n", -3},
      {"@SET $a -2147483648\n@DIV $a -1\n", std::numeric_limits<int32_t>::min()},
      {"@SET $a 1000000000\n@MUL $a 5\n", 705032704},
      {"@IF 1 IF_EQUAL 2\n@SET $a 1\n@ELSE\n@SET $a 2\n@END_IF\n", 2},
      {"@IF 1 IF_EQUAL 2\n@SET $a 1\n@END_IF\n@ADD $a 5\n", 5},
      // A chain goes on behind the branch that was taken, also when there was another chain in it.
      {"@IF 1 IF_LESS 2\n@IF 1 IF_EQUAL 2\n@END_IF\n@ADD $a 1\n@ELSE_IF 1 IF_LESS 2\n@ADD $a 10\n@ELSE\n@ADD $a 100\n@END_IF\n", 1},
      {"again:\n@ADD $a 1\n@IF $a IF_LESS 5\n@GOTO again\n@END_IF\n", 5},
      {"@GOSUB more\n@GOSUB more\n@GOTO end\nmore:\n@ADD $a 3\n@RETURN\nend:\n@ADD $a 1\n", 7},
      // What cannot go on is over.
      {"@SET $a 1\n@RETURN\n@SET $a 2\n", 1},
      {"@SET $a 1\n@BACK\n@SET $a 2\n", 1},
      {"@SET $a 1\n@IF 1 IF_EQUAL 2\n@SET $a 2\n", 1},
  };
  for (const auto& c : cases) {
    ScriptPlayer* player = Start(c.text);
    world.Step(1, 1);
    EXPECT_FALSE(player->IsPlaying()) << c.text;
    EXPECT_EQ(FirstVariable(player), c.result) << c.text;
    player->Exit();
  }
}

TEST_F(ScriptPlayerTest, ACircleLetsTheGameGoOn) {
  ScriptPlayer* player = Start("@SET $a 0\nagain:\n@GOTO again\n");
  // The loop has no end and no wait in it, so this line returns only because the player breaks off
  // within a tick and carries on in the next.
  world.Step(3, 3);
  EXPECT_TRUE(player->IsPlaying());
}

// The called script doubles its own `$a` from 3 to 6. Back in the caller `$a` is still 3, and 3 +
// 10 = 13. With shared variables it would be 16.
TEST_F(ScriptPlayerTest, ACallReturnsToItsPlaceWithItsOwnVariables) {
  ScriptPlayer* player = Start("@SET $a 3\n@CALL 229900010 $a\n@ADD $a 10\n");
  world.Step(1, 1);
  // The call makes the player load the other script, so it has to reach its playing phase a second
  // time.
  EXPECT_TRUE(StepUntil([player] { return player->GetPhase() == ScriptPlayer::PHASE_PLAY; }));
  std::vector<std::string> wrong;
  // The slot is now that of the called script, and its content is replaced by a text of the test's
  // own.
  player->slot().script.Read(CompileScript("@RECIEVE_ARGUMENT_GET $a 0\n@MUL $a 2\n@SET $b $a\n@BACK\n", wrong).script);
  world.Step(1, 1);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(FirstVariable(player), 13);
}

TEST_F(ScriptPlayerTest, ATrialScriptTellsHowItRuns) {
  ScriptPlayer* player = Start("@DEBUG_PRINT 2\n@DEBUG_PRINT 9\n@SET $a 1\n", 229900010);
  // Begins after the start, so only what the one tick prints is caught. Of the two prints only one
  // gives a line, and the script goes on to the end regardless.
  testing::internal::CaptureStderr();
  world.Step(1, 1);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "The lesson begins.\n");
  EXPECT_EQ(FirstVariable(player), 1);
}

// Two ticks are not enough to get past a wait of 2, and a hold keeps the script standing even when
// that time is long over.
TEST_F(ScriptPlayerTest, HoldsAndWaits) {
  ScriptPlayer* player = Start("@TIME_WAIT 2\n@SET $a 1\n@TIME_WAIT 0\n@SET $a 2\n");
  world.Step(2, 2);
  EXPECT_EQ(FirstVariable(player), 0);
  bool done = false;
  player->HoldUntil([&done] { return done; });
  world.Step(5, 5);
  EXPECT_EQ(FirstVariable(player), 0);
  done = true;
  world.Step(1, 1);
  // One tick carries it through both assignments, so a wait of 0 costs no tick.
  EXPECT_EQ(FirstVariable(player), 2);
}

// Three taps for two pages: the first comes while the page is still being typed and does not turn
// it, the second turns it, the third ends the message and lets the script go on.
TEST_F(ScriptPlayerTest, ATapShowsThePageThenTurnsIt) {
  // The typing must take time, or there would be no half-written page to tap on.
  Work().localSaveData->config.messageSpeed = Define::MessageSpeed::Normal;
  ScriptPlayer* player = Start("@MESSAGE_WINDOW_OPEN\n@MESSAGE_WINDOW_PLAY text\n  : One by one.\n  : And again.\n@SET $a 1\n");
  const auto tap = [&] {
    player->OnBackKey();
    world.Step(1, 1);
  };
  const auto isTyped = [player] { return player->messageWindow->OutputtedMessage(); };
  EXPECT_TRUE(StepUntil([&] { return TextOf(player).starts_with("One"); }));
  EXPECT_FALSE(isTyped());
  tap();
  EXPECT_FALSE(TextOf(player).starts_with("And")) << "what is not there as a whole cannot be turned";
  EXPECT_TRUE(StepUntil(isTyped));
  EXPECT_EQ(TextOf(player), "One by one.");
  tap();
  EXPECT_TRUE(StepUntil([&] { return isTyped() && TextOf(player) == "And again."; }));
  EXPECT_TRUE(player->IsWaiting());
  tap();
  world.Step(1, 1);
  EXPECT_FALSE(player->IsPlaying());
  EXPECT_EQ(FirstVariable(player), 1);
}

// The argument tells whether the skipping is done in a match. There the balloon of a story stays,
// while that of a lesson can be skipped.
TEST_F(ScriptPlayerTest, TheSkipButtonLeavesOutWhatIsSaid) {
  ScriptPlayer* player =
      Start("@MESSAGE_WINDOW_OPEN\n@MESSAGE_WINDOW_PLAY text\n  : A\n@MESSAGE_WINDOW_PLAY text\n  : B\n@ADD $a 1\n");
  EXPECT_TRUE(StepUntil([player] { return player->IsWaiting(); }));
  player->SkipMessage(true);
  EXPECT_TRUE(player->IsWaiting()) << "in a match stories are not skipped";
  player->SkipMessage(false);
  EXPECT_TRUE(StepUntil([player] { return !player->IsPlaying(); }));
  EXPECT_EQ(FirstVariable(player), 1);
  // The script has no command to close the window; skipping has put it away.
  EXPECT_FALSE(player->messageWindow->IsShown());

  player = Start(
      "@TUTORIAL_BALLOON_OPEN\n@TUTORIAL_BALLOON_PLAY text\n  : A\n@TUTORIAL_BALLOON_PLAY text\n  : "
      "B\n@TUTORIAL_BALLOON_CLOSE\n@ADD $a 1\n");
  EXPECT_TRUE(StepUntil([player] { return player->tutorialBalloonWindow->IsOpened(); }));
  player->SkipMessage(true);
  EXPECT_TRUE(StepUntil([player] { return !player->IsPlaying(); }));
  EXPECT_EQ(FirstVariable(player), 1);
  EXPECT_FALSE(player->tutorialBalloonWindow->IsOpened());
}

// A puppet is found by the number it was created with, while its place in the list can change.
TEST_F(ScriptPlayerTest, PuppetsKeepTheirNumbersInAnyOrder) {
  ScriptPlayer* player =
      Start("@CHARACTER_CREATE 4 1\n@CHARACTER_CREATE 7 1\n@CHARACTER_CREATE 9 1\n@CHARACTER_POSITION_SET 7 -2\n@TIME_WAIT 50\n");
  world.Step(5, 5);
  const PuppetStage& stage = player->puppets;
  Puppet *a = stage.Find(4), *b = stage.Find(7), *c = stage.Find(9);
  ASSERT_THAT(stage.GetPuppets(), testing::ElementsAre(a, b, c));
  EXPECT_EQ(b->GetPositionGrid(), -2);
  // Places beyond the ends are brought back into the list: 99 moves `a` to the end, and -5 moves
  // `c` to the front.
  player->puppets.SetOrder(a, 99);
  EXPECT_THAT(stage.GetPuppets(), testing::ElementsAre(b, c, a));
  player->puppets.SetOrder(c, -5);
  EXPECT_THAT(stage.GetPuppets(), testing::ElementsAre(c, b, a));
  EXPECT_EQ(stage.Find(4), a);
}

// Shows the same puppet in two pictures, one after the other. The second has to open and be read
// like the first.
TEST_F(ScriptPlayerTest, WhoeverShowedAPictureShowsAnother) {
  Data::CreateInstance();
  Data::SetOwner(main);
  Data::LoadGroupOfCommon({});
  // Loading goes on over many ticks. The limit keeps the test from hanging, and the assertion
  // below tells whether the data has come.
  for (int i = 0; i < 3000 && Data::IsLoading(); ++i) world.Step(1, 1);
  ASSERT_TRUE(Puppet::FindInfo(140003201));
  const std::string page = " text\n  140003201 evening: Look.\n",
                    picture = "@MENU_IMAGE_BALLOON_OPEN" + page + "@MENU_IMAGE_BALLOON_PLAY" + page + "@MENU_IMAGE_BALLOON_CLOSE\n";
  ScriptPlayer* player = Start(picture + "@SET $a 1\n" + picture + "@SET $a 2\n");
  // Taps at every tick until the script has counted so many pictures. If the second did not open,
  // the script would stand still at 1 and the time would run out.
  const auto readUntil = [&](int32_t pictures) {
    return StepUntil([=] {
      player->OnBackKey();
      return FirstVariable(player) == pictures;
    });
  };
  EXPECT_TRUE(readUntil(1));
  EXPECT_TRUE(readUntil(2));
}

// The second argument decides: with false the pull ends by itself between tick 45 and tick 55,
// with the finger at its goal, and with true it still goes on after 300.
TEST_F(ScriptPlayerTest, TheFingerPullsOnceOrForEver) {
  ScriptPlayer* player = Start("@TIME_WAIT 1000\n");
  TutorialFinger& finger = *player->finger;
  constexpr engine::Vector3 START{10, 20, 0}, END{10, -100, 0};
  finger.SetPosition(START);
  finger.PlayPull(END, false, false, false);
  world.Step(45, 45);
  EXPECT_TRUE(finger.IsPlaying());
  world.Step(10, 10);
  EXPECT_FALSE(finger.IsPlaying());
  EXPECT_NEAR(finger.GetPosition().y, END.y, 1);

  finger.SetPosition(START);
  finger.PlayPull(END, true, false, false);
  world.Step(300, 300);
  EXPECT_TRUE(finger.IsPlaying());
  finger.Hide(true);
  EXPECT_FALSE(finger.IsPlaying());
}

// A report can be taken once and only within its tick. A wait is ended by the report it names, and
// by no other.
TEST_F(ScriptPlayerTest, WhatScreensReport) {
  constexpr TUTORIAL::EVENT OPENED{1201}, CLOSED{1202};
  ScriptPlayer* player = Start("@TIME_WAIT 100\n");
  world.Step(1, 1);
  player->RecievedEventTypes(OPENED);
  EXPECT_FALSE(player->Take(CLOSED));
  EXPECT_TRUE(player->Take(OPENED));
  EXPECT_FALSE(player->Take(OPENED)) << "it counts once";
  player->RecievedEventTypes(OPENED);
  world.Step(1, 1);
  EXPECT_FALSE(player->Take(OPENED)) << "it is forgotten at the end of the tick";

  player->WaitFor(OPENED);
  player->RecievedEventTypes(CLOSED);
  world.Step(1, 1);
  EXPECT_TRUE(player->IsWaiting());
  player->RecievedEventTypes(OPENED);
  // The wait ends with the report itself; no tick is needed in between.
  EXPECT_FALSE(player->IsWaiting());
}

// The player puts its own touch panel in place and the script closes the ways of touching. Leaving
// restores both, except for settings that were changed in the meantime.
TEST_F(ScriptPlayerTest, ItGivesBackWhatItTook) {
  auto& config = Work().localSaveData->config;
  config.pullAnywhereEnabled = config.gameGuideEnabled = true;
  config.doubleTouchShotEnabled = false;
  TouchPanel* before = TaskManager::GetInstance()->graphic()->GetTouchPanel();
  // Closed, opened and closed again: the second closing must not take the closed state for the one
  // to be restored.
  ScriptPlayer* player = Start("@ALL_TOUCH_MODE_DISABLE\n@ALL_TOUCH_MODE_ENABLE\n@ALL_TOUCH_MODE_DISABLE\n@TIME_WAIT 100\n");
  EXPECT_EQ(TaskManager::GetInstance()->graphic()->GetTouchPanel(), player->touchPanel());
  world.Step(1, 1);
  EXPECT_FALSE(config.pullAnywhereEnabled);
  config.gameGuideEnabled = false;
  config.doubleTouchShotEnabled = true;
  player->Exit();
  EXPECT_TRUE(config.pullAnywhereEnabled);
  EXPECT_TRUE(config.doubleTouchShotEnabled && !config.gameGuideEnabled) << "what the player has changed meanwhile stays";
  EXPECT_EQ(TaskManager::GetInstance()->graphic()->GetTouchPanel(), before);
}
