// A match played by hand: recorded touches select, pull and let go.
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Stages.h"
#include "match/core/Clocks.h"
#include "match/hud/Balloons.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/Drag.h"
#include "match/play/GameControl.h"
#include "match/play/GameGoals.h"
#include "match/play/HumanPlayer.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "player/LocalSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "scenes/Scenes.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace Orvane {

using engine::Vector3;
using Scene = PlayerScene;

// The fixture runs a whole match inside a simulated world. Its constructor leaves a running game
// with the left side to begin. A test then calls WaitForTurn, may set up a situation with
// PlayFrom, and sends touches through Drag, Touch or the world's own queue. The game reacts while
// the world is stepped, so a touch needs some Wait after it before its effect can be checked.
struct SideControlTest : testing::Test {
  SideControlTest() {
    FindTrialScene("match")->build(world.scene());
    // The count ends the loop should the scene not come up. The line after it dereferences the
    // game, so the game has to exist by then.
    for (int frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
    Playing().game->ForceFirstTeam(GameTeam::Left);
  }
  Player& player() { return *Playing().game->GetPlayer(GameTeam::Left); }
  /// The left side's turn, seen from above.
  void WaitForTurn() {
    // Three things must hold at once: the scene is Offense, the player is in play, and nothing on
    // the pitch is still rolling. Touches sent earlier would meet a view or figures that are still
    // changing.
    const auto ready = [this] {
      return player().GetScene() == Scene::Offense && player().IsPlaying() && !player().IsObjectMoving();
    };
    // Both flags are cleared after each step, so that neither the automatic mode nor the
    // computer's rival stays on if a step sets it. If the turn is ready at the call, the loop is
    // skipped and the flags keep their values.
    for (int tick = 0; tick < 5000 && (Playing().game->GetPhase() != Game::PHASE_PLAY || !ready()); ++tick) {
      world.Step(1, tick % 2);
      Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
    }
    // The state is asked for again after these ticks, because the loop may also have ended by its
    // count, and because the turn has to be still open once the view had time to settle.
    Wait(40);
    ASSERT_TRUE(ready());
  }

  void Wait(int ticks) {
    for (int tick = 0; tick < ticks; ++tick) world.Step(1, 1);
  }

  // The scope operator is needed: inside the fixture the plain name would find this member, which
  // hides the free function.
  void Drag(std::initializer_list<Vector3> places) { ::Drag(world, places); }
  /// Another play of the same turn, with the ball somewhere else.
  void PlayFrom(float x, float z) {
    // The centre lies one radius above the ground, so the ball rests on the grass. It is moved
    // before the scene is entered anew, so that Offense begins with the ball already in its new
    // place.
    Playing().ball->SetPosition(x, Playing().ball->GetRadius(), z);
    player().EndTactics();
    player().GetParam()->offenceBegan = false;
    player().ChangeScene(Scene::Offense, true);
    Wait(5);
  }
  /// A finger that is down goes on to places beside a figure, so many of its radii to the right and up.
  void Touch(const Character& character, engine::TouchPhase phase, std::initializer_list<engine::Vector2> places) {
    // Touches are posted in screen coordinates, while figures stand in pitch coordinates. The
    // object camera translates between the two as it stands at the moment of the call.
    const auto seen = [](const Vector3& place) { return Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place); };
    const Vector3 middle = seen(character.GetPosition());
    // The radius on the screen is the distance between two projected points, the middle and a
    // point one radius to its right. A place of {0, -3} is thus three such radii below the middle.
    // Middle and radius are measured once per call: if the figure moves between two places of one
    // call, the later place still refers to where it stood before.
    const float radius = seen(character.GetPosition() + Vector3{character.GetRadius(), 0, 0}).x - middle.x;
    for (const engine::Vector2& place : places) {
      world.touches().Post({.phase = phase, .position = engine::Vector2{middle.x, middle.y} + place * radius});
      // The steps between two places let the game see them one after the other, as a moving
      // finger.
      Wait(2);
    }
  }
  /// A field player of the side, as far from the ball as can be.
  Character& FindFreeCharacter() {
    // The keeper and whoever keeps the ball are passed over, and of two at the same distance the
    // first stays. The result is dereferenced without a check, so the side needs at least one
    // other figure.
    Character* found = nullptr;
    for (Character* character : Playing().characters[0]) {
      if (character->GetFieldPosition() == Define::FieldPosition::GK || character->IsBallKept()) continue;
      if (found == nullptr || character->GetDistanceToBall(*Playing().ball) > found->GetDistanceToBall(*Playing().ball))
        found = character;
    }
    return *found;
  }

  engine::World world;
};

TEST_F(SideControlTest, AClosedLaptopStopsTheClocks) {
  WaitForTurn();
  // The ampersand belongs to the first name alone: "played" follows the clock as it runs, while
  // "before" is a copy of its value now.
  const int64_t &played = Match().sides[0].playClock.timeMicroseconds, before = played;
  // This is one hour in microseconds, passing between two ticks. The first tick after the jump may
  // count nothing, neither the hour nor a normal step, and the second one counts again.
  world.virtualClock()->Advance(3'600'000'000);
  Wait(1);
  EXPECT_EQ(played, before);
  Wait(1);
  EXPECT_GT(played, before);
}

TEST_F(SideControlTest, TouchesPassShootAndGiveUp) {
  WaitForTurn();
  // The cards make room for further commands. All can be pressed, the way back too.
  GameFooter& footer = *Playing().gameFooter;
  footer.SwitchMenu();
  Wait(20);
  EXPECT_TRUE(footer.IsButtonEnabled(GameFooter::ButtonType::EnemyTeam) &&
              footer.IsButtonEnabled(GameFooter::ButtonType::SubMenu));
  // They come back alone when a pull has pushed them aside.
  footer.Close();
  Wait(20);
  // The menu is opened again with the type it had when it was closed. The base group must return
  // by itself, without the cards of the special moves.
  footer.Open(footer.GetMenuType(), 0, true);
  Wait(20);
  EXPECT_TRUE(footer.IsOpened(GameFooter::MENU_GROUP_BASE));
  EXPECT_FALSE(footer.GetMenuSprites(GameFooter::MENU_GROUP_SPECIAL_MOVE).front()->IsShown());
  footer.SwitchMenu();
  Wait(20);
  EXPECT_TRUE(footer.IsTouching({320, 36})) << "between two buttons a finger is on the bar, and not on the pitch";

  // At the kick-off one has the ball, and only passes it.
  Character* passer = player().GetSelectedCharacter();
  ASSERT_TRUE(passer != nullptr && player().IsPassModeEnabled());
  Character* receiver = nullptr;
  // There is no break, so the last mate who can be passed to becomes the receiver.
  for (Character* character : Playing().characters[0]) {
    if (passer->CanPass(*character)) receiver = character;
  }
  ASSERT_TRUE(receiver);
  Drag({Playing().ball->GetPosition()});
  EXPECT_FALSE(player().IsMoved()) << "a tap at the ball gives it to nobody";
  Drag({receiver->GetPosition()});
  EXPECT_EQ(player().GetPassReceivedCharacter(), receiver);
  // Taken right after the touch, so that the distance below measures the flight of the ball. The
  // ball has to cover more than three units in 40 ticks.
  const Vector3 kickOff = Playing().ball->GetPosition();
  Wait(40);
  EXPECT_GT(Vector3::Distance(Playing().ball->GetPosition(), kickOff), 3);

  // The ball lies far from everybody: whoever is touched can run.
  WaitForTurn();
  PlayFrom(0, 25);
  Character& character = FindFreeCharacter();
  const Vector3 start = character.GetPosition();
  // A pull of eight units towards negative z, which returns to its first place before the finger
  // is lifted.
  Drag({start, start + Vector3{0, 0, -8}, start});
  EXPECT_FALSE(player().IsMoved()) << "given up: the pull went back to where it came from";
  EXPECT_EQ(player().GetScene(), Scene::Offense);

  // Who was touched last is forgotten with the choice: the next touch chooses anew.
  Drag({start});
  ASSERT_EQ(player().GetSelectedCharacter(), &character);
  const Vector3 point = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(start);
  // The finger comes down and stays there while the choice is cancelled from outside. CancelAll
  // then takes it away without a lift, and the same tap as before has to choose the same figure
  // again.
  world.touches().Post({.phase = engine::TouchPhase::Began, .position = {point.x, point.y}});
  Wait(3);
  player().CancelControl({});
  world.touches().CancelAll();
  Wait(3);
  Drag({start});
  EXPECT_EQ(player().GetSelectedCharacter(), &character);
  player().CancelControl({});

  // Time runs out during a pull: there is a little more of it.
  PlayClock& clock = player().side().playClock;
  // The pull is set up directly instead of by touches, so that the arrow is at full length when
  // the time is put to its limit. The next tick finds the time used up, and has to switch to the
  // extra time instead of ending the play.
  player().PrepareCharacterControl(&character, false, true);
  Playing().arrowShot->Pull(0.0f, Playing().arrowShot->GetDistanceMax());
  Clocks::SetTime(clock, Clocks::TimeLimit(clock));
  Wait(1);
  EXPECT_EQ(clock.mode, PlayTimerMode::PullExtraTime);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(Define::SE::Expiration));
  EXPECT_TRUE(player().IsPlaying());
  // Mode and control are put back, so that the steps below begin with the normal play time and
  // without a pull.
  Clocks::SetMode(clock, PlayTimerMode::PlayTime);
  player().CancelControl({});

  // An arrow that is let go while the match rests shoots nobody.
  const auto touch = [&](engine::TouchPhase phase, float back) {
    const Vector3 place = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(start - Vector3{0, 0, back});
    world.touches().Post({.phase = phase, .position = {place.x, place.y}});
    Wait(3);
  };
  touch(engine::TouchPhase::Began, 0);
  touch(engine::TouchPhase::Moved, 10);
  EXPECT_TRUE(player().IsArrowShown());
  // The finger is lifted while the pause lasts. When the pause ends, the pull must be gone: an
  // arrow left over would belong to no finger.
  player().SetPauseMask(Define::PAUSE_MASK_DIALOG);
  player().UpdatePause(Define::PAUSE_MASK_DIALOG, true);
  touch(engine::TouchPhase::Ended, 10);
  player().UpdatePause(Define::PAUSE_MASK_DIALOG, false);
  Wait(3);
  EXPECT_FALSE(player().IsMoved() || player().IsArrowShown());

  // The pull goes towards negative z in two steps, so the figure has to run towards positive z,
  // which is what the check on its position asks for.
  Drag({start, start + Vector3{0, 0, -4}, start + Vector3{0, 0, -10}});
  EXPECT_TRUE(player().IsMoved());
  EXPECT_EQ(player().GetSelectedCharacter(), &character);
  // Another finger on the panel of his moves comes too late to hold him back.
  footer.OnButtonDecided("", 0, GameFooter::MENU_GROUP_SPECIAL_MOVE);
  Wait(30);
  EXPECT_GT(character.GetPosition().z, start.z + 3) << "against the pull";
  EXPECT_FALSE(clock.started);
  // Rolling figures delay the change of sides, so the turn is followed tick by tick, for at most
  // 1500 ticks.
  for (int tick = 0; tick < 1500 && Playing().game->GetPlayingTeam() == GameTeam::Left; ++tick) Wait(1);
  EXPECT_EQ(Playing().game->GetPlayingTeam(), GameTeam::Right);
  // The clean-up is called by hand, so that what it leaves behind can be looked at while the world
  // still exists.
  Playing().game->CleanUp();
  EXPECT_FALSE(Graphic::GetInstance()->IsMultiTouch()) << "in menus one finger counts";
}

TEST_F(SideControlTest, AFigureIsTouchedWhereverItIsTouched) {
  using engine::TouchPhase;
  using engine::Vector2;
  WaitForTurn();
  // The cases below take at least 656 ticks for one figure: 164 for the eight cases, times four
  // settings. With the clocks running, the turn could end in between.
  Playing().gameTimerStopped = Playing().playTimerStopped = true;
  // "down" and "way" count in radii from the middle of the figure, as Touch expects them.
  struct Case {
    const char* what;
    Vector2 down;
    std::initializer_list<Vector2> way;
    /// Where it flies when the finger is lifted; none while it is not pulled.
    std::optional<float> angle;
  };
  // Angles count against the pull: straight down gives 0, to the left gives 90. The cases without
  // an angle end on the figure or just beside it. The arrays behind the lists live as long as this
  // array does, because the cases are built in place as aggregates.
  const Case cases[] = {
      {"a tap above the middle", {0, 0.7f}, {{0, 0.7f}}, {}},
      {"a tap that slips", {0.9f, 0}, {{0.9f, 0.1f}, {1, -0.2f}}, {}},
      {"one that slips off the edge", {0, -1.2f}, {{0, -1.4f}}, {}},
      {"from one end of the figure to the other", {0, 0.9f}, {{0, 0}, {0, -0.9f}}, {}},
      {"through the figure", {0, 0.9f}, {{0, 0}, {0, -3}}, 0},
      {"to the left", {-0.9f, 0}, {{-3, 0}}, 90},
      {"back onto the figure", {0, 0}, {{0, -3}, {0.6f, -0.6f}}, {}},
      {"far beyond the picture", {0, 0}, {{0, -3}, {0, -50}, {0, -100}}, 0},
  };
  LocalSaveData::Config& config = Work().localSaveData->config;
  const auto playWithAllSettings = [&](const Character& touched, const auto& check) {
    // The two settings are tried in all four combinations. The last one leaves both switched on,
    // which matters for what follows the rounds.
    for (const auto& [twoTouches, anywhere] : {std::pair{false, false}, {true, false}, {false, true}, {true, true}}) {
      config.doubleTouchShotEnabled = twoTouches;
      config.pullAnywhereEnabled = anywhere;
      for (const Case& each : cases) {
        SCOPED_TRACE(testing::Message() << each.what << "; with two touches: " << twoTouches << ", from anywhere: " << anywhere);
        Touch(touched, TouchPhase::Began, {each.down});
        Touch(touched, TouchPhase::Moved, each.way);
        EXPECT_EQ(Playing().arrowShot->IsShown(), each.angle.has_value());
        if (each.angle) {
          // The remainder brings the difference into the range from -180 to 180. An angle of 358
          // against an expected 0 gives -2, which is within the five degrees, where a plain
          // difference would fail.
          EXPECT_NEAR(std::remainder(Playing().arrowShot->GetAngle() - *each.angle, 360.0f), 0, 5);
        }
        // The check runs while the finger is still down, because arrows and receivers are gone
        // once the touch is cancelled. It may lift the finger itself.
        check(each);
        world.touches().CancelAll();
        Wait(3);
        // A choice can outlast its finger, so it is cleared as well before the next case begins.
        player().CancelControl({});
        Wait(12);
      }
    }
  };

  // Who has the ball touches a mate, in any play but the first.
  PlayFrom(Playing().ball->GetPosition().x, Playing().ball->GetPosition().z);
  ASSERT_TRUE(player().IsPassModeEnabled());
  const Character& passer = *player().GetSelectedCharacter();
  const auto mate = std::ranges::find_if(Playing().characters[0], [&](const auto& each) { return passer.CanPass(*each); });
  ASSERT_NE(mate, Playing().characters[0].end());
  // A pull must choose the mate instead of the passer, and a touch with a single step must mark
  // him as the receiver. The two cases that move within the figure in two steps, and the one that
  // returns to it, are checked for their missing arrow alone.
  playWithAllSettings(**mate, [&](const Case& each) {
    if (each.angle) {
      EXPECT_EQ(player().GetSelectedCharacter(), *mate);
    } else if (each.way.size() == 1) {
      EXPECT_EQ(Playing().arrowPass->GetPassReceivedCharacter(), *mate);
    }
  });
  // The sign "Pass here" means him as well.
  const float side = (*mate)->GetMedal()->GetBalloon()->GetHookPosition() == MedalBalloon::HookPosition::Top ? 1.0f : -1.0f;
  Touch(**mate, TouchPhase::Began, {{0.8f, 1.9f * side}});
  Touch(**mate, TouchPhase::Moved, {{0.7f, 1.8f * side}});
  EXPECT_EQ(Playing().arrowPass->GetPassReceivedCharacter(), *mate);
  world.touches().CancelAll();
  Wait(3);

  // Nobody has it: whoever is touched can run, and whoever lets go outside of the picture gives up.
  PlayFrom(0, 25);
  const Character& runner = FindFreeCharacter();
  playWithAllSettings(runner, [&](const Case& each) {
    // Pulled cases are let go a hundred radii below the figure, the others where their way ended.
    // Neither may make him run or leave an arrow behind.
    Touch(runner, TouchPhase::Ended, {each.angle ? Vector2(0, -100) : *std::prev(each.way.end())});
    EXPECT_FALSE(player().IsMoved() || player().IsArrowShown());
  });

  // An arrow that is held after a short pull lies on the figure, and is let go all the same.
  config.pullAnywhereEnabled = false;
  const auto tap = [&](const Vector2& place) {
    Touch(runner, TouchPhase::Began, {place});
    Touch(runner, TouchPhase::Ended, {place});
  };
  Touch(runner, TouchPhase::Began, {{0, 0}});
  Touch(runner, TouchPhase::Moved, {{0, -1.8f}});
  Touch(runner, TouchPhase::Ended, {{0, -1.8f}});
  EXPECT_TRUE(player().GetParam()->arrowTailPositionHolding);
  // The second touch comes down at 1.2 radii, between the middle and the end of the arrow held at
  // 1.8. Lifting it there has to shoot.
  tap({0, -1.2f});
  EXPECT_TRUE(player().IsMoved());
}

TEST_F(SideControlTest, ASignMeansWhomItHangsAtWhoeverStandsBelow) {
  using engine::TouchPhase;
  WaitForTurn();
  Playing().gameTimerStopped = Playing().playTimerStopped = true;
  PlayFrom(Playing().ball->GetPosition().x, Playing().ball->GetPosition().z);
  Character& passer = *player().GetSelectedCharacter();
  ASSERT_TRUE(player().IsPassModeEnabled());
  const auto& mine = Playing().characters[0];
  const auto mate = std::ranges::find_if(mine, [&](const auto& each) { return passer.CanPass(*each); });
  // The mate who is passed to, the passer and the keeper are left out, so this figure has no other
  // part in the test.
  const auto other = std::ranges::find_if(mine, [&](const auto& each) { return each != *mate && each != &passer && !IsKeeper(*each); });
  const auto keeper = std::ranges::find_if(mine, [](const auto& each) { return IsKeeper(*each); });
  ASSERT_TRUE(mate != mine.end() && other != mine.end() && keeper != mine.end());
  /// Somewhere above or below its thing.
  const auto placeOf = [](const FieldObjectBalloon& sign, Vector3 place) {
    int seen = 0;
    Vector3 sum;
    place.z -= 15;
    for (int i = 0; i < 120; ++i, place.z += 0.25f) {
      if (sign.Covers(*ToMenuPosition(place), {})) sum += place, ++seen;
    }
    EXPECT_GT(seen, 0);
    return sum * (1.0f / static_cast<float>(std::max(seen, 1)));
  };
  const auto touch = [&](TouchPhase phase, const Vector3& place) {
    const Vector3 seen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place);
    world.touches().Post({.phase = phase, .position = {seen.x, seen.y}});
    Wait(2);
  };
  // The cast gives the empty entry the same type as the others, without which the list has no
  // common element type. An empty entry means that nobody stands below the sign.
  for (Character* below : {static_cast<Character*>(nullptr), other->get(), Playing().characters[1][1].get(), keeper->get()}) {
    SCOPED_TRACE(below == nullptr ? "nobody" : below == keeper->get() ? "the keeper" : below == other->get() ? "a mate" : "a rival");
    const Vector3 home = below != nullptr ? below->GetPosition() : Vector3();
    // The height is kept from home, and just x and z are taken over. Without a figure it still
    // waits, so that all rounds take the same time.
    const auto stand = [&](const Vector3& place) {
      if (below != nullptr) below->SetPosition({place.x, home.y, place.z});
      Wait(2);
    };
    // The touch at the ball's sign slips two units and is lifted. It must neither pull nor pass,
    // and must not choose the figure placed below it.
    const Vector3 pass = placeOf(*Playing().ball->GetBallBalloon(), Playing().ball->GetPosition());
    stand(pass);
    touch(TouchPhase::Began, pass);
    touch(TouchPhase::Moved, pass + Vector3(2, 0, 0));
    EXPECT_FALSE(Playing().arrowPass->IsShown() || Playing().arrowShot->IsShown());
    touch(TouchPhase::Ended, pass + Vector3(2, 0, 0));
    EXPECT_FALSE(player().IsMoved());
    EXPECT_EQ(player().GetSelectedCharacter(), &passer) << "he keeps the ball";

    // Measured anew, because the mate's sign hangs elsewhere than the one at the ball.
    const Vector3 here = placeOf(*(*mate)->GetMedal()->GetBalloon(), (*mate)->GetPosition());
    stand(here);
    touch(TouchPhase::Began, here);
    touch(TouchPhase::Moved, here + Vector3(2, 0, 0));
    EXPECT_EQ(Playing().arrowPass->GetPassReceivedCharacter(), *mate);
    world.touches().CancelAll();
    // The figure goes home before the next round, which would otherwise find it in front of the
    // sign.
    stand(home);
    player().CancelControl({});
    Wait(10);
  }
  // It hangs in the way of whoever pulls him back from the ball.
  Touch(passer, TouchPhase::Began, {{0, 0}});
  Touch(passer, TouchPhase::Moved, {{0, -0.8f}, {0, -1.6f}});
  EXPECT_TRUE(Playing().arrowShot->IsShown());
}

TEST_F(SideControlTest, ATapJustBesideSomebodyMeansHim) {
  WaitForTurn();
  Playing().gameTimerStopped = Playing().playTimerStopped = true;
  const Vector3 ball = Playing().ball->GetPosition();
  PlayFrom(ball.x, ball.z);
  const Character* passer = player().GetSelectedCharacter();
  ASSERT_TRUE(player().IsPassModeEnabled());
  const auto found = std::ranges::find_if(Playing().characters[0], [&](const auto& each) { return passer->CanPass(*each); });
  ASSERT_NE(found, Playing().characters[0].end());
  const Character* mate = *found;
  // Where one there is broken off, a pull that comes back to him gives up all the same.
  const Vector3 place = passer->GetPosition();
  // The point is 4.2 units to the left of the passer, beside him and not on him. The touch there
  // is broken off without a lift, and must leave nothing behind that changes how the next pull
  // ends.
  const Vector3 beside = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(place - Vector3(4.2f, 0, 0));
  world.touches().Post({.phase = engine::TouchPhase::Began, .position = {beside.x, beside.y}});
  Wait(3);
  world.touches().CancelAll();
  Wait(3);
  // It ends 2.5 units from his middle, not exactly where it began, and still counts as given up.
  Drag({place, place - Vector3(0, 0, 8), place - Vector3(0, 0, 2.5f)});
  EXPECT_FALSE(player().IsMoved());
  // One on the grass that slips in its last moment does nothing, and the next one passes.
  const Vector3 grass = place + Vector3(12, 0, 3);
  // A slip of 2.6 units on the grass is too far for a tap. The pass mode has to survive it, so
  // that the next touch can still pass.
  Drag({grass, grass - Vector3(0, 0, 2.6f)});
  EXPECT_TRUE(!player().IsMoved() && player().IsPassModeEnabled());
  struct Case {
    const char* what;
    const Character* character;
    /// How far to the left of him a finger comes down, and goes.
    std::initializer_list<float> way;
    bool moved;
    const Character* receiver;
  };
  // The distances decide. From 4.2 to 4 is still a tap beside the figure: it passes to a mate, and
  // does nothing at the one with the ball. From 4.2 to 3.2 is a slip and does nothing either. The
  // long way across his middle, ending one unit to his right, is a pull and moves without a
  // receiver.
  const Case cases[] = {
      {"a mate", mate, {4.2f, 4}, true, mate},
      {"whoever has the ball", passer, {4.2f, 4}, false, nullptr},
      {"a press there that slips onto him", passer, {4.2f, 3.2f}, false, nullptr},
      {"a pull that ends on him", passer, {4.2f, 3.2f, 2, 0, -1}, true, nullptr},
      {"the grass", passer, {8, 8}, true, nullptr},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    // Each round begins a new play, since the one before may have kicked the ball away or left a
    // receiver.
    PlayFrom(ball.x, ball.z);
    std::vector<Vector3> places;
    // The places are worked out after the new play has begun, from where the figure stands then.
    // Their number differs from case to case, hence the vector and the free function that takes
    // it.
    for (const float left : each.way) places.push_back(each.character->GetPosition() - Vector3(left, 0, 0));
    ::Drag(world, places);
    EXPECT_EQ(player().IsMoved(), each.moved);
    EXPECT_EQ(player().GetPassReceivedCharacter(), each.receiver);
  }
  // So do the values that hang above him, once they are shown.
  for (const bool shown : {false, true}) {
    Playing().enabledCharacterBalloon = shown;
    PlayFrom(ball.x, ball.z);
    Drag({mate->GetPosition() + Vector3(5, 0, 5)});
    EXPECT_EQ(player().GetPassReceivedCharacter(), shown ? mate : nullptr);
  }
}

TEST_F(SideControlTest, WhomTheKeeperPushesAsideIsPulledAllTheSame) {
  using engine::TouchPhase;
  WaitForTurn();
  Playing().gameTimerStopped = Playing().playTimerStopped = true;
  Character& mate = FindFreeCharacter();
  // Where the keeper steps to throw.
  const Vector3 place(6.3f, mate.GetPosition().y, -33);
  mate.SetPosition(place);
  // The ball is given to the keeper by writing the state directly. The flag is cleared for the
  // others, so that PlayFrom finds one owner.
  for (Character* character : Playing().characters[0]) character->state().ballKept = IsKeeper(*character);
  PlayFrom(3, -28);
  ASSERT_TRUE(player().IsPassModeEnabled() && IsKeeper(*player().GetSelectedCharacter()));
  Wait(20);
  // "Values" leaves the ring away in which he keeps balls: it is as wide as the pitch.
  for (const bool shown : {true, false}) {
    Playing().enabledCharacterBalloon = shown;
    Wait(2);
    EXPECT_FALSE(player().GetSelectedCharacter()->IsEffectRangeOfBallKeepShown());
  }
  const Vector3 aside = mate.GetPosition() - place;
  // The keeper must really have pushed him away. The check also keeps the division in the next
  // line from dividing by zero.
  ASSERT_GT(aside.Length(), 1);
  // This is a direction of length one, against the push, with z of the pitch as y of the screen. A
  // push of (3, 0, 4) has the length 5 and gives (-0.6, -0.8).
  const engine::Vector2 back = engine::Vector2{aside.x, aside.z} * (-1 / aside.Length());
  // He stands where he stood again, under the finger, which goes on.
  Touch(mate, TouchPhase::Began, {{0, 0}});
  // The calls are separate so that the figure is measured anew for each of them, as its place
  // changes once it is touched.
  Touch(mate, TouchPhase::Moved, {back * 1.5f});
  Touch(mate, TouchPhase::Moved, {back * 5});
  EXPECT_EQ(player().GetSelectedCharacter(), &mate);
  EXPECT_TRUE(Playing().arrowShot->IsShown());
}

TEST_F(SideControlTest, ThePassFromCornerToCornerArrives) {
  WaitForTurn();
  Character& passer = *player().GetSelectedCharacter();
  Character* receiver = nullptr;
  for (Character* character : Playing().characters[0]) {
    if (passer.CanPass(*character)) receiver = character;
  }
  ASSERT_TRUE(receiver);
  // So far apart that the ball comes fast, and bounces off at once.
  passer.SetPosition(22, passer.GetPosition().y, -30);
  Playing().ball->SetPosition(19, Playing().ball->GetRadius(), -26.5f);
  receiver->SetPosition(-22, receiver->GetPosition().y, 24);
  player().ChangeScene(Scene::Offense, true);
  Wait(5);
  // The range is checked first, so that a failure below cannot come from a pass that was out of
  // reach.
  ASSERT_TRUE(passer.IsInRangeOfPassSucceeded(*receiver));
  Drag({receiver->GetPosition()});
  ASSERT_EQ(player().GetPassReceivedCharacter(), receiver);
  Wait(40);
  // The receiver's number is the selected one once the ball has reached him, even if it has
  // bounced away since.
  EXPECT_EQ(Match().turn.selected, receiver->no());
}

TEST_F(SideControlTest, ATouchAtAPlaysFirstMomentMeansWhomItMeets) {
  using engine::TouchPhase;
  WaitForTurn();
  const Vector3 ball = Playing().ball->GetPosition();
  PlayFrom(ball.x, ball.z);
  const Character* passer = player().GetSelectedCharacter();
  ASSERT_TRUE(player().IsPassModeEnabled());
  const auto mate = std::ranges::find_if(Playing().characters[0], [&](const auto& each) { return passer->CanPass(*each); });
  ASSERT_NE(mate, Playing().characters[0].end());
  // The view still comes down when a finger does, and rests.
  Hud().MoveToBirdsEye(true);
  Wait(2);
  const Vector3 seen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition((*mate)->GetPosition());
  Hud().MoveToTop();
  world.touches().Post({.phase = TouchPhase::Began, .position = {seen.x, seen.y}});
  Wait(20);
  world.touches().Post({.phase = TouchPhase::Ended, .position = {seen.x, seen.y}});
  Wait(2);
  EXPECT_EQ(player().GetPassReceivedCharacter(), *mate);
}

TEST_F(SideControlTest, AFarPullCanComeBackOverWhereItBegan) {
  using engine::TouchPhase;
  WaitForTurn();
  PlayFrom(0, 25);
  const Vector3 seen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(FindFreeCharacter().GetPosition());
  // The screen position is kept, not the place on the pitch, because the widening view moves the
  // figure away from it.
  const engine::Vector2 began{seen.x, seen.y};
  world.touches().Post({.phase = TouchPhase::Began, .position = began});
  Wait(2);
  // Beyond the pitch the view widens, and he is no longer there.
  world.touches().Post({.phase = TouchPhase::Moved, .position = {began.x, 0}});
  Wait(20);
  // The finger is back at its first point, but the figure is now drawn elsewhere. Giving up is
  // judged by the figure, so the arrow has to stay.
  world.touches().Post({.phase = TouchPhase::Moved, .position = began});
  Wait(2);
  EXPECT_TRUE(Playing().arrowShot->IsShown());
  world.touches().CancelAll();
}

TEST_F(SideControlTest, AFingerOnAQuestionThatGoesPassesToNobody) {
  using engine::TouchPhase;
  WaitForTurn();
  const Vector3 ball = Playing().ball->GetPosition();
  PlayFrom(ball.x, ball.z);
  const Character* passer = player().GetSelectedCharacter();
  const auto mate = std::ranges::find_if(Playing().characters[0], [&](const auto& each) { return passer->CanPass(*each); });
  ASSERT_NE(mate, Playing().characters[0].end());
  const Vector3 seen = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition((*mate)->GetPosition());
  const GameControl& control = *Playing().game->control;
  // The first press of the back key brings up the question, and 30 ticks let it open fully.
  world.touches().PostBackKey();
  Wait(30);
  ASSERT_TRUE(control.IsShowEndConfirm());
  // The key says "no", and a hasty finger comes down before the question has gone.
  world.touches().PostBackKey();
  Wait(3);
  ASSERT_TRUE(control.IsShowEndConfirm());
  // The finger comes down while the question is closing and is lifted after it has gone. The lift
  // alone must not count as a tap on the mate who stands at that point.
  world.touches().Post({.phase = TouchPhase::Began, .position = {seen.x, seen.y}});
  Wait(30);
  world.touches().Post({.phase = TouchPhase::Ended, .position = {seen.x, seen.y}});
  Wait(3);
  EXPECT_FALSE(control.IsShowEndConfirm());
  EXPECT_EQ(player().GetPassReceivedCharacter(), nullptr);
}

TEST_F(SideControlTest, TheEndOfAHalfDoesNotHurryTheNextOne) {
  WaitForTurn();
  PlayClock& clock = player().side().playClock;
  // Limit and offset add up to 1,000,000 microseconds, so one second is left of the play time.
  // Preparing a turn with so little time must not show the countdown.
  clock.offsetMicroseconds[PlayTimerMode::PlayTime] = 1'000'000 - clock.timeLimitMicroseconds[PlayTimerMode::PlayTime];
  player().PrepareTurnStart();
  Wait(2);
  EXPECT_FALSE(Playing().countDownEffect->IsShown());
}

TEST_F(SideControlTest, ATacticIsOfferedToWhoPlaysByHand) {
  constexpr int32_t EVERYBODY_UP = 192010000;
  WaitForTurn();
  player().GetParam()->teamParam->teamEntity->tacticsID = EVERYBODY_UP;
  TeamPoints& points = player().side().points;
  points.SetTTP(points.maxTTP);
  // The wait gives the score board time to follow the change before its sign is read.
  const auto offered = [&] {
    Wait(20);
    return Playing().scoreBoard->GetMenuSprites(ScoreBoard::MENU_GROUP_LEFT_TACTICS).front()->IsShown("max");
  };
  // The points are full in both checks, so the automatic mode alone makes the difference.
  Playing().autoModeEnabled = true;
  EXPECT_FALSE(offered());
  Playing().autoModeEnabled = false;
  EXPECT_TRUE(offered());
}

TEST_F(SideControlTest, APauseOpensAlsoWhereAClipBegins) {
  WaitForTurn();
  const auto* pause = Playing().game->AddTask(MakeTask<StageDetailDialog>(Work().gameInfo->stageInfo()->ID));
  // The screen is blanked after the dialog was added, and fades in slowly while it opens. The
  // dialog must not be held up by that.
  Work().wipe->Blank();
  Work().wipe->FadeIn(Wipe::PlayTime::Slow);
  Wait(60);
  EXPECT_TRUE(pause->IsOpened());
}

TEST_F(SideControlTest, WhoeverPlaysHimselfGoesOnAfterAPause) {
  WaitForTurn();
  LocalSaveData& settings = *Work().localSaveData;
  // The stored wish for automatic play contradicts the current mode on purpose: opening the dialog
  // must not carry it over into the mode.
  settings.config.gameAutoPlayEnabled = true;
  settings.systemSetting.playMode = GamePlayMode::AutoPlayOff;
  Playing().game->AddTask(MakeTask<StageDetailDialog>(Work().gameInfo->stageInfo()->ID));
  EXPECT_EQ(settings.systemSetting.playMode, GamePlayMode::AutoPlayOff);
}

TEST_F(SideControlTest, WhoeverTakesOverDoesNotChooseAgain) {
  WaitForTurn();
  // A second player for the same side, which takes over from the first one below.
  HumanPlayer& other = *Playing().game->AddTask(MakeTask<HumanPlayer>(GameTeam::Left, GamePlayTurn::First));
  for (const bool chosen : {true, false}) {
    player().ChangeScene(Scene::Catch, true);
    // In the first round the choice is already made when the other takes over, so he must not be
    // in play. In the second it is still open, and he has to go on with it.
    if (chosen) player().EndTurn();
    other.SwitchPlayer(&player());
    EXPECT_EQ(other.IsPlaying(), !chosen);
  }
}

TEST_F(SideControlTest, AFingerThatWasDownBeforeThePlayGivesNoBallAway) {
  using engine::TouchPhase;
  WaitForTurn();
  const Vector3 ball = Playing().ball->GetPosition();
  // Both flags are set, so that the computer plays this side until a finger steps in.
  Work().localSaveData->config.gameSemiAutoEnabled = Playing().autoModeEnabled = true;
  Wait(2);
  const Vector3 grass = Work().cameras[Define::CAMERA_OBJECT]->WorldToScreenPosition(ball + Vector3(12, 0, 3));
  world.touches().Post({.phase = TouchPhase::Began, .position = {grass.x, grass.y}});
  Wait(2);
  // The play begins while the finger is already on the grass. It hands the control to the human,
  // but its lift must not count as a shot or pass of the new play.
  PlayFrom(ball.x, ball.z);
  Wait(10);
  ASSERT_EQ(Playing().game->control->GetPlayerControlType(GameTeam::Left), PlayerControlType::Human) << "he has stepped in";
  world.touches().Post({.phase = TouchPhase::Ended, .position = {grass.x, grass.y}});
  Wait(5);
  EXPECT_EQ(Playing().game->GetPhase(), Game::PHASE_PLAY);
}

TEST_F(SideControlTest, AFingerThatWasOnTheBarBeforeThePlayLeavesTheNextOneItsTouch) {
  using engine::TouchPhase;
  WaitForTurn();
  const Vector3 ball = Playing().ball->GetPosition();
  Work().localSaveData->config.gameSemiAutoEnabled = Playing().autoModeEnabled = true;
  Wait(2);
  world.touches().Post({.phase = TouchPhase::Began, .position = {320, 36}});
  Wait(2);
  PlayFrom(ball.x, ball.z);
  // This finger came down on the bar before the play and is lifted after it began. The computer
  // keeps the control, and the next finger, on a figure, has to be taken as a new touch.
  world.touches().Post({.phase = TouchPhase::Ended, .position = {320, 36}});
  Wait(2);
  ASSERT_EQ(Playing().game->control->GetPlayerControlType(GameTeam::Left), PlayerControlType::COM);
  Touch(FindFreeCharacter(), TouchPhase::Began, {{0, 0}});
  Wait(2);
  EXPECT_TRUE(player().IsTouching());
}

TEST_F(SideControlTest, APauseThatComesTooLateLeavesTheBreakAlone) {
  WaitForTurn();
  EXPECT_TRUE(Playing().ballAlpha->IsShown());
  Playing().gameFooter->OnButtonDecided("button_1", 0, GameFooter::MENU_GROUP_BASE);
  // No tick passes between the button and the end of the game, so the pause asked for meets a
  // match that is already over.
  Playing().game->goals->FinishGame();
  for (int tick = 0; tick < 600 && !Hud().IsHalfTimeShown(); ++tick) Wait(1);
  EXPECT_TRUE(Hud().IsHalfTimeShown());
  EXPECT_FALSE(Playing().ballAlpha->IsShown()) << "the mark where the ball was";
}

}  // namespace Orvane
