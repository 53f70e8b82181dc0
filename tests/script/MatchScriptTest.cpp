// A script leads a match: it asks how it stands, changes it, and plays it with a finger of its own.
#include "backend/requests/ServerConnector.h"
#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "match/Drag.h"
#include "match/hud/GameFooter.h"
#include "match/hud/GameGuide.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/Player.h"
#include "masterdata/SheetWriter.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "scenes/Scenes.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptText.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <optional>

using namespace Orvane;

namespace {

// Holds one world for a match and gathers whatever errors it reports. Each test ends with the
// demand that there were none, so an error fails a test even when its own checks pass.
struct MatchScriptTest : testing::Test {
  MatchScriptTest() {
    world.reportError = [this](std::string_view error) { errors.append(error).append("\n"); };
  }
  ~MatchScriptTest() override { EXPECT_EQ(errors, ""); }

  // Asks before every tick, so what is already true costs no time. It asks once more at the end,
  // so a condition that also does something, such as tapping, does it again after it has come
  // true. With a condition that is never true it is simply a wait of so many ticks.
  bool StepUntil(const std::function<bool()>& done, int32_t ticks = 4000) {
    for (int32_t tick = 0; tick < ticks && !done(); ++tick) world.Step(1, tick % 2);
    return done();
  }
  /// The left side's turn, which a person plays.
  void StartMatch() {
    // An assertion that fails in here leaves only this method, not the test that called it.
    FindTrialScene("match")->build(world.scene());
    ASSERT_TRUE(StepUntil([] { return Playing().game != nullptr; }));
    Playing().game->ForceFirstTeam(GameTeam::Left);
    ASSERT_TRUE(StepUntil([] {
      // Written again at every check, not once, so that nothing set while the match loads can hand
      // the left side to the computer or switch the opponent on before play begins.
      Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
      return Playing().game->GetPhase() == Game::PHASE_PLAY && Playing().game->GetPhaseTime() > 40;
    }));
  }
  /// A teacher speaks, and the left side cannot play yet.
  void StartLesson() {
    const engine::Ref<TutorialPlayer> teacher = Playing().game->AddTask(MakeTask<TutorialPlayer>());
    // The teacher is made known to the screens before it starts to play.
    Screens().tutorialPlayer = teacher;
    teacher->Play(TUTORIAL::TYPE::AUTO_MODE);
    Playing().game->GetPlayer(GameTeam::Left)->DisableControl();
  }
  /// Runs to its end. `$a` is what it has found.
  int32_t Run(std::string_view text) {
    // Compiles the text, lets a new player get ready, and only then puts the script into its slot.
    // Each run has a player of its own, so variables do not pass from one run to the next, while
    // changes to the match do.
    std::vector<std::string> wrong;
    const CompiledScript compiled = CompileScript(text, wrong);
    EXPECT_THAT(wrong, testing::ElementsAre());
    engine::Ref<ScriptPlayer> player = Playing().game->AddTask(MakeTask<ScriptPlayer>(-1));
    EXPECT_TRUE(StepUntil([&] { return player->GetPhase() == ScriptPlayer::PHASE_PLAY; }));
    player->slot().script.Read(compiled.script);
    EXPECT_TRUE(StepUntil([&] { return !player->IsPlaying(); })) << text;
    // Read before the player leaves. It is the first variable of the script, which is the one that
    // the text names first, whatever its name.
    const int32_t result = player->GetVariableValue(Script::TEXT_VARIABLE_START);
    player->Exit();
    // A tick for the player to go, so that the next run does not meet it.
    world.Step(1, 1);
    return result;
  }

  engine::World world;
  std::string errors;
};

}  // namespace

// First asks the match through small scripts, then changes it with a larger one and looks at what
// outlasts that script.
TEST_F(MatchScriptTest, ScriptsReadAndChangeTheMatch) {
  StartMatch();
  const auto& mine = Playing().characters[0];
  // The order matters, as all run in the same match. The second turn check gives 0 because the
  // first has used it up, and the check for emptiness gives 1 after GP alone is restored but 0
  // after both are. Setting `$a` to 5 first tells an answer of 0 from no answer: character 7
  // leaves the 5 standing, while the check of the special move writes 0 over it. Values taken from
  // the match are read when the table is built, before any script runs.
  const struct {
    std::string_view text;
    int32_t result;
  } cases[] = {
      {"@GAME_TURN_START_CHECK $a\n", 1},
      {"@GAME_TURN_START_CHECK $a\n", 0},  // it counts once
      {"@SET $a 5\n@GAME_SHOOT_CHARACTER_GET $a\n@SET $a 6\n", 6},
      {"@GAME_CHARACTER_ID_GET $a 2\n", mine[2]->GetID()},
      {"@SET $a 5\n@GAME_CHARACTER_ID_GET $a 7\n", 5},
      {"@SET $a 5\n@GAME_SPECIAL_MOVE_SELECT_CHECK $a 0 4\n", 0},
      {"@GAME_RECOVERY_GP MY_TEAM CHARACTER_ALL RECOVERY_VALUE_1\n@GAME_EMPTY_GP_OR_TP_CHECK $a MY_TEAM\n", 1},
      {"@GAME_RECOVERY_GP_AND_TP MY_TEAM\n@GAME_EMPTY_GP_OR_TP_CHECK $a MY_TEAM\n", 0},
      {"@GAME_CAMERA_MOVE CAMERA_MOVE_TYPE_HIGH\n@GAME_CAMERA_MOVE_CHECK $a\n", 1},
      {"@GAME_SIDE_GAUGE_PARAM_MAX_GET ENEMY_TEAM $a\n", Match().side(GameTeam::Right).points.maxOhajikiPoint},
      // Whoever is nobody is passed over.
      {"@CHARACTER_GET_EFFECT_PLAY 7\n", 0},
      {"@GAME_MEDAL_TOUCH 9 MY_TEAM\n@GAME_RECOVERY_TP 3 9 0\n@GAME_NEXT_TURN 5\n@GAME_ITEM_POSITION_GET 1 $a $b\n", 0},
  };
  for (const auto& c : cases) EXPECT_EQ(Run(c.text), c.result) << c.text;

  Run("@GAME_SCORE_SET 2\n@GAME_PROHIBITION_SET PROHIBITION_PASS TRUE\n@GAME_SIDE_GAUGE_PARAM_SET ENEMY_TEAM "
      "1000\n@GAME_TIMER_STOP\n"
      "@GAME_MEDAL_CONTROL_DISABLE 2 TRUE\n");
  EXPECT_EQ(Match().side(GameTeam::Left).points.score(), 2);
  EXPECT_TRUE(Match().rules.IsProhibition(Define::Prohibition::Pass));
  // The script asked for 1000, and the gauge stands at its maximum.
  EXPECT_EQ(Match().side(GameTeam::Right).points.ohajikiPoint(), Match().side(GameTeam::Right).points.maxOhajikiPoint);
  EXPECT_FALSE(Playing().gameTimerStopped) << "a script that has ended does not hold up the match";
  // Only number 2 has lost control, and it stays so after the script has ended, unlike the stopped
  // timer.
  for (size_t i = 0; i < mine.size(); ++i) EXPECT_EQ(mine[i]->CanControl(), i != 2);
}

// Takes the turn out of the ordinary course first, then lets a script work out a pull, carry it
// out and let go, and watches where the character moves.
TEST_F(MatchScriptTest, AScriptedFingerPullsAndShoots) {
  StartMatch();
  // With a pass the match would wait for another one to be touched.
  Run("@GAME_PROHIBITION_SET PROHIBITION_PASS TRUE\n@GAME_PASS_FIRST_TURN_DISABLE MY_TEAM\n@GAME_TURN_CHANGE "
      "TRUE\n@GAME_TURN_CHANGE_DISABLE\n");
  // The script has changed the turn, so play has to come round again before positions are taken.
  ASSERT_TRUE(StepUntil([] { return Playing().game->GetPhase() == Game::PHASE_PLAY && Playing().game->GetPhaseTime() > 40; }));
  const Character& character = *Playing().characters[0][1];
  // A copy, while `character` refers to the living one, so the two can be compared later.
  const engine::Vector3 start = character.GetPosition();
  // `$y` is named first here, so it is the height that comes back. The 9999 would fail the
  // comparison if the command wrote nothing.
  EXPECT_LT(Run("@SET $y 9999\n@GAME_MEDAL_PULL_POSITION_GET 1 MY_TEAM 0 400 $x $y\n"), GetMedalPosition(character).y - 10)
      << "back from the goal";
  // Here `$x` comes first, so the same command is asked for the other coordinate. At angle 0 the
  // pull goes straight back, and x is that of the character itself.
  EXPECT_EQ(Run("@GAME_MEDAL_PULL_POSITION_GET 1 MY_TEAM 0 400 $x $y\n@GAME_MEDAL_PULL 1 0 $x $y 10\n@TIME_WAIT 12\n"
                "@GAME_MEDAL_PULL_POSITION_RESET TRUE\n"),
            engine::Wrap::To(GetMedalPosition(character).x));
  EXPECT_TRUE(StepUntil([&] { return character.GetPosition().z > start.z + 5; }, 300)) << "against the pull";
  // A straight pull gives a straight shot: it goes forward in z and hardly moves in x.
  EXPECT_NEAR(character.GetPosition().x, start.x, 1);
  // Undoes what the first script arranged: the player has control again and the next turn is his.
  Run("@GAME_PLAYER_CONTROL_ENABLE\n@GAME_NEXT_TURN MY_TEAM\n");
  EXPECT_TRUE(StepUntil([] { return Playing().game->GetPhase() == Game::PHASE_PLAY; }));
  EXPECT_EQ(Playing().game->GetPlayingTeam(), GameTeam::Left);
}

// Puts a formation in place in the middle of a match. What belongs to the match, such as the
// score, has to survive it, and so have the characters.
TEST_F(MatchScriptTest, TeamsComeAnewIntoTheirPlaces) {
  StartMatch();
  const int32_t ID = Playing().characters[0][3]->GetID();
  // The loop asks once a tick whether everyone is in place. Without the wait in it the match would
  // get no time between two questions. Only then is the phase set back to play.
  Run("@GAME_SCORE_SET 1\n@GAME_RECOVERY_GP MY_TEAM CHARACTER_ALL RECOVERY_VALUE_1\n@GAME_FORMATION_SET 0\nagain:\n@TIME_WAIT 1\n"
      "@GAME_CHARACTER_RESET_CHECK $a\n@IF $a IF_EQUAL FALSE\n@GOTO again\n@END_IF\n@GAME_PHASE_SET GAME_PHASE_PLAY\n");
  // The same character stands at the same number, and the score of 1 set before the change is
  // still there.
  EXPECT_EQ(Playing().characters[0][3]->GetID(), ID);
  EXPECT_GT(Playing().characters[0][3]->state().param.GP(), 0);
  EXPECT_EQ(Match().side(GameTeam::Left).points.score(), 1);
  EXPECT_TRUE(StepUntil([] { return Playing().game->GetPhase() == Game::PHASE_PLAY && Playing().game->GetPhaseTime() > 60; }));
}

// Runs a lesson beside a match, presses auto in the middle of it, and follows the question that
// comes up until the player's answer is in the settings.
TEST_F(MatchScriptTest, APlayerChoosesHowToShoot) {
  StartMatch();
  engine::Ref<ScriptPlayer> lesson = Playing().game->AddTask(MakeTask<ScriptPlayer>(220106010));
  const auto& config = Work().localSaveData->config;
  // The dialog does not exist until the lesson needs it, so the pointer is checked first.
  const auto asked = [&] { return lesson->touchModeSelectDialog != nullptr && lesson->touchModeSelectDialog->IsOpened(); };
  // Whoever presses "Auto" while the teacher speaks is asked all the same, and nobody plays on behind the question.
  ASSERT_TRUE(StepUntil([&] { return lesson->IsWaiting() && Playing().game->GetPhase() == Game::PHASE_PLAY; }));
  Playing().autoModeEnabled = true;
  ASSERT_TRUE(StepUntil(asked));
  // Here the time running out is the good result: for 400 ticks the left side must not move.
  EXPECT_FALSE(StepUntil([] { return Playing().game->GetPlayer(GameTeam::Left)->IsMoved(); }, 400));
  // Then he shoots in that way.
  Playing().autoModeEnabled = false;
  // Taps through the lesson at every tick and answers the dialog whenever it is open. Both must
  // come true, the setting and the control, since the setting alone would not show that he can
  // shoot.
  EXPECT_TRUE(StepUntil([&] {
    lesson->OnBackKey();
    if (asked()) lesson->touchModeSelectDialog->ChangeButtonStatusToDecided(Dialog::Button::Item_1);
    return config.doubleTouchShotEnabled && Playing().game->GetPlayer(GameTeam::Left)->IsOffenceControlEnabled();
  }));
  lesson->Exit();
  EXPECT_TRUE(config.doubleTouchShotEnabled) << "the choice outlasts the lesson";
}

// While the lesson explains the choice, its time must not run and nothing may be decided for the
// player.
TEST_F(MatchScriptTest, TheFirstChoiceOfAMoveWaitsForThePlayer) {
  FindTrialScene("choice")->build(world.scene());
  ASSERT_TRUE(StepUntil([] { return Playing().game != nullptr; }));
  const engine::Ref<ScriptPlayer> lesson = Playing().game->AddTask(MakeTask<ScriptPlayer>(220115010));
  const MoveChoice& choice = Playing().game->contests->choice;
  // Taps the lesson on until the choice is open but not yet started, which is the state to be
  // examined.
  EXPECT_TRUE(StepUntil([&] {
    lesson->OnBackKey();
    return choice.IsOpen() && !choice.started;
  }));
  const int64_t left = choice.GetRemainingTime();
  // A wait of 400 ticks. If the clock ran in this state, the remaining time would differ
  // afterwards.
  StepUntil([] { return false; }, 400);
  EXPECT_FALSE(choice.IsDecided());
  EXPECT_EQ(choice.GetRemainingTime(), left);
}

// Fixes the side that kicks off as soon as the game has reached its loading phase, once for each
// side, and looks whether it still holds when play begins.
TEST_F(MatchScriptTest, ALessonSaysWhoKicksOffWhileTheMatchLoads) {
  for (const GameTeam team : {GameTeam::Right, GameTeam::Left}) {
    // A new world for each side, so that the second match owes nothing to the first.
    engine::World other;
    // Takes a later phase as well as the one it was given, so a phase that is passed between two
    // looks is not missed.
    const auto until = [&](int32_t phase) {
      for (int32_t tick = 0; tick < 4000; ++tick, other.Step(1, tick % 2))
        if (Playing().game != nullptr && Playing().game->GetPhase() >= phase) return true;
      return false;
    };
    FindTrialScene("match")->build(other.scene());
    ASSERT_TRUE(until(Game::PHASE_LOAD));
    Playing().game->ForceFirstTeam(team);
    ASSERT_TRUE(until(Game::PHASE_PLAY));
    EXPECT_EQ(Playing().game->GetPlayingTeam(), team);
  }
}

// Plays the first match as a beginner would, through touches alone, up to the first goal and the
// win.
TEST_F(MatchScriptTest, ANewPlayerScoresInTheFirstMatch) {
  FindTrialScene("lesson")->build(world.scene());
  ASSERT_TRUE(StepUntil([] { return Playing().game != nullptr; }));
  // The player taps on while there is something to read, and pulls when it is his turn: too softly at first, then well.
  int32_t shots = 0;
  // Does at most one thing per call: nothing before play has settled, a tap while the teacher
  // holds the controls, a pull when it is the left side's turn to shoot. `IsMoved` keeps it from
  // pulling again after the shot.
  const auto play = [&] {
    const Player* player = Playing().game->GetPlayer(GameTeam::Left);
    if (player == nullptr || Playing().game->GetPhase() != Game::PHASE_PLAY || Playing().game->GetPhaseTime() < 60) return;
    const engine::Vector3 start = Playing().characters[0][4]->GetPosition();
    if (!player->IsOffenceControlEnabled()) return Drag(world, {start});
    if (player->GetScene() != PlayerScene::Offense || player->IsMoved()) return;
    // The first pull ends only 4 away from the character, each later one 12 away. Pulling towards
    // negative z sends the shot towards positive z.
    Drag(world, {start, start + engine::Vector3(0, 0, -4), start + engine::Vector3(0, 0, ++shots == 1 ? -4 : -12)});
  };
  EXPECT_TRUE(StepUntil([&] {
    play();
    return Match().side(GameTeam::Left).points.score() > 0;
  }));
  // One pull that was too soft and one that scored. More would mean that a good pull was lost or
  // that the goal was missed.
  EXPECT_EQ(shots, 2);
  // The first goal wins.
  const engine::Ref<Game> game = Playing().game;
  // The game may be gone between two looks, once it is won, so an empty reference counts as an end
  // too.
  EXPECT_TRUE(StepUntil([&] { return game == nullptr || game->IsGameCleared(); }));
}

// Pulls at a moment when the controls are still closed because the teacher speaks. The pull must
// not be lost but end in a goal.
TEST_F(MatchScriptTest, APullCountsWhileATeacherSpeaks) {
  FindTrialScene("lesson")->build(world.scene());
  ASSERT_TRUE(StepUntil([] {
    const engine::Ref<Game>& game = Playing().game;
    return game != nullptr && game->GetPhase() == Game::PHASE_PLAY && game->GetPhaseTime() > 60 &&
           !game->GetPlayer(GameTeam::Left)->IsOffenceControlEnabled();
  }));
  const engine::Vector3 start = Playing().characters[0][4]->GetPosition();
  // Thirty points: the first on the character, the other 29 all at the same place 12 behind it.
  // The finger is held there for a while instead of letting go at once.
  std::vector<engine::Vector3> pull(30, start + engine::Vector3(0, 0, -12));
  pull.front() = start;
  Drag(world, pull);
  EXPECT_TRUE(StepUntil([] { return Match().side(GameTeam::Left).points.score() > 0; }));
}

// Touches everything around the teacher's balloon in turn, the back key, a button of the footer
// and the pause, and compares the page each time. Only a tap on the balloon itself may turn it.
TEST_F(MatchScriptTest, AQuestionOrAButtonTurnsNoPageOfALesson) {
  StartMatch();
  StartLesson();
  Player* player = Playing().game->GetPlayer(GameTeam::Left);
  // Looks only among sprites that are shown, so a balloon that is hidden counts as none.
  const auto find = [](std::string_view name) -> MenuSprite* {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->GetName() == name && sprite->IsShown()) return sprite;
    return nullptr;
  };
  // Gives an empty text when no balloon is shown, so an empty page stands for a teacher who is
  // silent or covered.
  const auto page = [&find] { return find("TutorialBalloon") != nullptr ? find("TutorialBalloon")->GetText("text_talk") : ""; };
  ASSERT_TRUE(StepUntil([&] { return !page().empty(); }));
  // It is typed to its end.
  StepUntil([] { return false; }, 400);
  const std::string read = page();

  // The key asks whether to leave the match.
  world.touches().PostBackKey();
  ASSERT_TRUE(StepUntil([&] { return find("Dialog") != nullptr; }, 100));
  // The question takes the balloon's place; it comes back with the same page once the answer is
  // no.
  EXPECT_EQ(page(), "");
  StepUntil([] { return false; }, 60);
  find("Dialog")->SetButtonStatus(ButtonStatus::Decided, "button_no");
  ASSERT_TRUE(StepUntil([&] { return !page().empty(); }, 100));
  StepUntil([] { return false; }, 60);
  EXPECT_EQ(page(), read);
  EXPECT_FALSE(player->IsOffenceControlEnabled()) << "the tap that turns it would play as well";

  // Turns a place in the UI into a point on the screen and sends a finger down and up there. Three
  // ticks follow each of the two, and 60 more let the screens react before anything is checked.
  const auto tap = [&](const engine::Vector3& place) {
    const engine::Vector3 point = Work().cameras[Define::CAMERA_UI]->WorldToScreenPosition(place);
    for (const engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
      world.touches().Post({0, phase, {point.x, point.y}});
      StepUntil([] { return false; }, 3);
    }
    StepUntil([] { return false; }, 60);
  };
  ASSERT_TRUE(Playing().gameFooter->IsButtonEnabled(GameFooter::ButtonType::InfoSwitch));
  const bool values = Playing().enabledCharacterInfoView;
  tap(Playing().gameFooter->GetButtonPosition(GameFooter::ButtonType::InfoSwitch));
  // The button has done its work, so the unchanged page is not due to a tap that went astray.
  EXPECT_NE(Playing().enabledCharacterInfoView, values);
  EXPECT_EQ(page(), read);
  tap(find("TutorialBalloon")->GetPositionByAbsolute("balloon"));
  EXPECT_NE(page(), read);

  // The pause gives the bar back, also before the first play.
  Playing().game->SetPhase(Game::PHASE_TUTORIAL);
  tap(Playing().gameFooter->GetButtonPosition(GameFooter::ButtonType::Pause));
  ASSERT_TRUE(StepUntil([] { return !Playing().gameFooter->IsOpened(); }, 100));
  // The key is sent again at every look until the footer is open, as a single press could fall
  // into a moment when nothing takes it.
  ASSERT_TRUE(StepUntil([&] {
    world.touches().PostBackKey();
    return Playing().gameFooter->IsOpened();
  }, 300));
}

// Lets the teacher speak until the balloon would stay for good, then marks that tactics were asked
// for. The balloon has to go without a tap.
TEST_F(MatchScriptTest, AFullGaugeOfTacticsCountsWhileATeacherSpeaks) {
  StartMatch();
  StartLesson();
  Player* player = Playing().game->GetPlayer(GameTeam::Left);
  const auto speaks = [] {
    return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) {
      return sprite && sprite->GetName() == "TutorialBalloon" && sprite->IsShown() && !sprite->GetText("text_talk").empty();
    });
  };
  ASSERT_TRUE(StepUntil(speaks));
  StepUntil([] { return false; }, 400);
  // Shows that time alone does not close the balloon, so what closes it below can only be the
  // mark.
  ASSERT_TRUE(speaks()) << "nobody has tapped yet";
  player->GetParam()->tacticsAsked = true;
  EXPECT_TRUE(StepUntil([&] { return !speaks(); }, 100));
}

// Plays four lessons, each in a world of its own, with the same way of pulling. They differ in the
// character that is pulled and in how often the menu of special moves has to be answered.
TEST_F(MatchScriptTest, ALessonIsWonByDoingItsOneThing) {
  // Who is pulled to the goal or to an opponent. Only a shot has to have a name.
  const struct {
    int32_t stageID, member;
    bool named;
  } lessons[] = {{293010202, 4, true}, {293010203, 0, false}, {293010204, 2, false}, {293010205, 1, false}};
  for (const auto& lesson : lessons) {
    SCOPED_TRACE(lesson.stageID);
    engine::World other;
    // Errors of this world land in the same text, which is checked when the test ends.
    other.reportError = world.reportError;
    lessonStage = lesson.stageID;
    FindTrialScene("lesson")->build(other.scene());
    lessonStage = lesson.stageID;
    const auto until = [&](const std::function<bool()>& done) {
      for (int32_t tick = 0; tick < 4000 && !done(); ++tick) other.Step(1, tick % 2);
      return done();
    };
    ASSERT_TRUE(until([] { return Playing().game != nullptr; }));
    const engine::Ref<Game> game = Playing().game;
    int32_t choices = 0;
    bool asked = false;
    EXPECT_TRUE(until([&] {
      if (game == nullptr || game->IsGameCleared()) return true;
      SpecialMoveMenu* menu = Playing().specialMoveMenu;
      // Keeps the answer of the last tick beside the new one, so `choices` grows when the menu
      // opens and not for every tick that it stays open.
      const bool before = std::exchange(asked, menu != nullptr && game->GetPhase() == Game::PHASE_SPECIAL_MOVE_SELECT &&
                                                   menu->IsOpened() && Match().turn.activeTeam == GameTeam::Left);
      if (asked) {
        choices += !before;
        // The first opening is answered with -1, any later one with the first move of the menu.
        // Where the shot must have a name, the first answer does not do and the menu opens again,
        // which makes two choices. In the other lessons it is enough, which makes one.
        if (choices == 1) menu->SelectSpecialMoveBySpecialMoveID(-1);
        else menu->SelectSpecialMoveBySpecialMoveIndex(0);
        return false;
      }
      const Player* player = game->GetPlayer(GameTeam::Left);
      if (player == nullptr || game->GetPhase() != Game::PHASE_PLAY || game->GetPhaseTime() < 60) return false;
      const engine::Vector3 start = Playing().characters[0][static_cast<size_t>(lesson.member)]->GetPosition();
      // The comma drops the result of the drag and reports that the lesson is not over yet.
      if (!player->IsOffenceControlEnabled()) return Drag(other, {start}), false;
      if (player->GetScene() == PlayerScene::Offense && !player->IsMoved())
        Drag(other, {start, start + engine::Vector3(0, 0, -4), start + engine::Vector3(0, 0, -18)});
      return false;
    }));
    EXPECT_EQ(choices, lesson.named ? 2 : 1);
  }
  // `lessonStage` is shared by all tests, so it is put back for those that follow.
  lessonStage = 293010101;
}

// Shoots the wrong way on purpose, waits for the next turn, and measures how far from the old
// place the character stands then.
TEST_F(MatchScriptTest, WhoeverMissesInALessonTriesAgainFromWhereHeStood) {
  lessonStage = 293010209;
  FindTrialScene("lesson")->build(world.scene());
  ASSERT_TRUE(StepUntil([] { return Playing().game != nullptr; }));
  std::optional<engine::Vector3> start;
  // `left` begins at -1, so a turn that never comes back fails the check for nearness to 0.
  float moved = 0, left = -1;
  EXPECT_TRUE(StepUntil([&] {
    if (Playing().characters[0].size() < 2) return false;
    const engine::Vector3 place = Playing().characters[0][1]->GetPosition();
    // Measured at every tick, since the character is back by the time the next turn begins and
    // only the greatest distance tells that it had been away.
    if (start) moved = std::max(moved, (place - *start).Length());
    const Player* player = Playing().game->GetPlayer(GameTeam::Left);
    if (player == nullptr || Playing().game->GetPhase() != Game::PHASE_PLAY || Playing().game->GetPhaseTime() < 60) return false;
    if (!player->IsOffenceControlEnabled()) return Drag(world, {place}), false;
    if (player->GetScene() != PlayerScene::Offense || player->IsMoved()) return false;
    // It is his turn again after a real move: the distance that is left is noted and the waiting
    // ends. A shot that has moved him no more than 5 does not count; he starts afresh from where
    // he is.
    if (start && moved > 5) return left = (place - *start).Length(), true;
    // Away from the ball.
    start = place;
    return Drag(world, {place, place + engine::Vector3(0, 0, 4), place + engine::Vector3(0, 0, 15)}), false;
  }, 8000));
  EXPECT_GT(moved, 5);
  EXPECT_NEAR(left, 0, 0.1f);
  lessonStage = 293010101;
}
