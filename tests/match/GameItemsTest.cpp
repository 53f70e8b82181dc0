/*
 * Plays the trial match scene and checks how items, guards and paddles enter the pitch, react to
 * the ball and are saved. The fixture builds the scene and steps until the game exists; most tests
 * then wait with AwaitItem for an item in the play phase and call StopComputers so that nobody
 * kicks in between. Hits are made by calling OnHitBall directly, and turn.itemGet, set just
 * before, says which character gets the item. Results are read from the shared match state, the
 * list of gimmick objects or a snapshot.
 */
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "masterdata/Fields.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Ball.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GamePlaces.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "rules/GameInfo.h"
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace Orvane;

namespace {

class GameItemsTest : public testing::Test {
 protected:
  GameItemsTest() {
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Playing().game; ++frame) world.Step(1, 1);
  }

  // Waits at most 300 ticks for the gimmick to be ready and returns it either way, so a caller
  // that depends on readiness has to check it.
  GimmickObject* Enter(int32_t gimmickID, const engine::Vector3& position) {
    GimmickObject* gimmick = Playing().gimmick->Entry(gimmickID, position);
    for (int32_t tick = 0; tick < 300 && !gimmick->IsReady(); ++tick) world.Step(1, 1);
    return gimmick;
  }
  // Stops both timers as well as the computer players, so a test can step the world for long
  // without a turn running out.
  void StopComputers() {
    Playing().gameTimerStopped = Playing().playTimerStopped = true;
    Playing().autoModeEnabled = Playing().enemyCOMEnabled = false;
  }

  // Null when no ready item is found within 6000 ticks. The phase counts too: an item that is
  // ready before play begins is waited past.
  GimmickObject* AwaitItem() {
    for (int32_t tick = 0; tick < 6000 && (Playing().game->GetPhase() != Game::PHASE_PLAY || FindItem() == nullptr); ++tick)
      world.Step(1, 1);
    return FindItem();
  }
  static GimmickObject* FindItem() {
    // The list can hold empty entries, hence the null check before the type is read.
    for (const auto& object : Playing().gimmick->GetGimmickObjects())
      if (object != nullptr && object->info().type == Define::GimmickType::Item && object->IsReady()) return object.get();
    return nullptr;
  }
  /// -1 when it is not saved.
  static int32_t SavedCellOf(int32_t gimmickID) {
    GameSnapshot snapshot;
    // Stores into a fresh snapshot on each call, so the answer reflects the items at this moment
    // and not those of an earlier save.
    Playing().game->GetItemGimmick()->Store(snapshot);
    const auto saved = std::ranges::find(snapshot.recoveryItemInfos, gimmickID, &GameSnapshot::ItemInfo::gimmickID);
    return saved == snapshot.recoveryItemInfos.end() ? -1 : saved->gridNo;
  }

  engine::World world;
};

}  // namespace

TEST_F(GameItemsTest, AnItemIsSavedWhereItLiesAndNoLongerOnceSomebodyHasIt) {
  GimmickObject* item = AwaitItem();
  ASSERT_NE(item, nullptr);
  EXPECT_TRUE(item->state().shown) << "lines of aim go through it";
  const int32_t ID = item->GetID(), before = SavedCellOf(ID);
  EXPECT_EQ(before, Grid::ToCell(item->GetPosition()));

  // Pushed away by a ball that nobody plays
  Match().turn.itemGet = NO_OBJECT;
  item->OnHitBall(*Playing().ball, {});
  EXPECT_NE(Grid::ToCell(item->GetPosition()), before);
  EXPECT_EQ(SavedCellOf(ID), Grid::ToCell(item->GetPosition()));

  Match().turn.itemGet = 0;
  // With character 0 as the taker, the item drops out of the save at once, before the world steps
  // again. The object itself lives on for a while, but its state has left the match's gimmicks
  // after one step.
  item->OnHitBall(*Playing().ball, {});
  EXPECT_EQ(SavedCellOf(ID), -1);
  world.Step(1, 0);
  EXPECT_FALSE(item->IsExited());
  EXPECT_EQ(std::ranges::count(Match().gimmicks, ID, &GimmickState::ID), 0)
      << "its end is still seen, but nothing waits for that";

  constexpr int32_t TTP_ITEM = 240010301;
  const engine::Vector3 place(-17, 0, 9);
  ASSERT_EQ(SavedCellOf(TTP_ITEM), -1);
  // This item is entered directly and not by the item rule, and the save must still contain it.
  Enter(TTP_ITEM, place);
  EXPECT_EQ(SavedCellOf(TTP_ITEM), Grid::ToCell(place)) << "laid there by a lesson";
}

TEST_F(GameItemsTest, OnlyTheGuardMayComeAgainBeforeAllOthersHaveCome) {
  AwaitItem();
  StopComputers();
  constexpr int32_t LIST_WITH_GUARDS = 2, GUARD = 240010601, KINDS = 4, LAST_KIND = 3;
  Playing().guardItemEveryTurnEntry = false;
  // A second rule beside the game's own, set up with another list. It has to finish loading before
  // Setup and the draws.
  GameItemGimmick& rule = *Playing().game->AddTask(MakeTask<GameItemGimmick>());
  rule.Initialize(LIST_WITH_GUARDS);
  for (int32_t tick = 0; tick < 300 && rule.IsLoading(); ++tick) world.Step(1, 1);
  rule.Setup();
  std::set<int32_t> cameAgain;
  // Each half draws as often as there are kinds. An ID that turns up twice within one half is
  // noted, and over 40 halves the guard must be the only one. When it comes twice, some other kind
  // is missing from that half.
  for (int32_t half = 0; half < 40; ++half) {
    rule.Reset();
    std::set<int32_t> came;
    for (int32_t turn = 0; turn < KINDS; ++turn) {
      // The pitch is cleared before each draw, and two steps let the objects go, so items of
      // earlier turns do not take up room.
      for (const auto& object : Playing().gimmick->GetGimmickObjects())
        if (object != nullptr) object->Exit();
      world.Step(2, 2);
      rule.AddItem(GameHalf::First, 0);
      const int32_t ID = rule.GetEntryNumbers()[LAST_KIND];
      if (!came.insert(ID).second) cameAgain.insert(ID);
    }
  }
  EXPECT_EQ(cameAgain, std::set{GUARD});
}

TEST_F(GameItemsTest, GuardsDoNotPushAKeeperOutOfHisPlaceAtTheKickOff) {
  AwaitItem();
  StopComputers();
  const engine::Vector3 place = Match().character(0).positionFirst;
  // The keeper is moved to the centre first, so that finding him at his own z afterwards shows
  // that the reset put him there, although the guard stands on that cell.
  Match().BodyOf(0)->position = {};
  constexpr int32_t PENGUIN_GUARD_ID = 240010701;
  GimmickObject* guard = Playing().gimmick->Entry(PENGUIN_GUARD_ID, Grid::ToCell(place));
  // The guard has to be ready, down on the ground and in its waiting phase, since one still in the
  // air would not be in his way.
  for (int32_t tick = 0;
       tick < 300 && (!guard->IsReady() || guard->GetPosition().y > 0 || guard->GetPhase() != GimmickObject::PHASE_WAIT); ++tick)
    world.Step(1, 1);
  ASSERT_EQ(guard->GetPosition().y, 0);

  Playing().game->places->ResetField(FieldResetType::PassStart);
  Playing().game->ballPlay->EnableWorld(true);
  world.Step(5, 5);
  EXPECT_EQ(Match().BodyOf(0)->position.z, place.z);
}

TEST_F(GameItemsTest, APaddleStrikesAtTheBallBeforeIt) {
  AwaitItem();
  StopComputers();
  constexpr int32_t RIGHT = 240030101, LEFT = 240030201;
  const struct {
    int32_t ID;
    float x, z, turned;
    bool kicked;
  } cases[] = {{RIGHT, 8, -2, 60, true}, {RIGHT, 8, 2, 60, false}, {LEFT, -8, -2, -60, true}, {LEFT, -8, 2, -60, false}};
  for (const auto& c : cases) {
    GimmickObject* paddle = Enter(c.ID, {0, 0, 0});
    ASSERT_TRUE(paddle->IsReady());
    Ball& ball = *Playing().ball;
    // The ball is set up by hand: at rest, dynamic and simulated. Having no speed before the hit,
    // it can only get a negative z velocity from the paddle.
    Playing().game->ballPlay->EnableWorld(false);
    ball.ResetVelocity();
    ball.body().type = RigidBodyType::Dynamic;
    ball.body().simulated = true;
    ball.SetPosition(c.x, ball.GetRadius(), c.z);
    // The contact lies at z 0 in all cases, and the ball's own z decides: at -2 it is struck away
    // towards negative z, at 2 it is not. The paddle swings in both cases, to 60 or -60 degrees
    // within 12 ticks and back to 0 within 60 more.
    paddle->OnHitBall(ball, {.position = {c.x, 0, 0}});
    EXPECT_EQ(ball.body().velocity.z < 0, c.kicked) << c.ID << ' ' << c.z;
    for (int32_t tick = 0; tick < 12; ++tick) world.Step(1, 1);
    EXPECT_NEAR(paddle->GetRotation().y, c.turned, 0.01f);
    for (int32_t tick = 0; tick < 60; ++tick) world.Step(1, 1);
    EXPECT_NEAR(paddle->GetRotation().y, 0, 0.01f);
    EXPECT_EQ(paddle->GetPhase(), GimmickObject::PHASE_WAIT);
    // The paddles are all entered at the centre, so each one leaves before the next comes.
    paddle->Exit();
    world.Step(2, 2);
  }
}

TEST_F(GameItemsTest, PointsAreGoalsOnlyWhereAMatchIsAboutThem) {
  AwaitItem();
  StopComputers();
  constexpr int32_t POINTS = 240010401;
  const auto score = [] { return Match().side(GameTeam::Left).points.score(); };
  for (const Define::FormMatchType format : {Define::FormMatchType::Match, Define::FormMatchType::ItemCollect}) {
    Work().gameInfo->formMatchInfo.type = format;
    GimmickObject* item = Enter(POINTS, {4, 0, 4});
    const int32_t before = score();
    // A hit without a taker leaves this item exactly where it is, unlike the item in the first
    // test, which is pushed into another cell.
    Match().turn.itemGet = NO_OBJECT;
    item->OnHitBall(*Playing().ball, {});
    EXPECT_EQ(item->GetPosition(), engine::Vector3(4, 0, 4)) << "nobody has it, and it stays";
    Match().turn.itemGet = 0;
    item->OnHitBall(*Playing().ball, {});
    // The taken item goes into its kill phase in both formats, but the score rises only when the
    // format is ItemCollect.
    EXPECT_EQ(score() > before, format == Define::FormMatchType::ItemCollect);
    EXPECT_EQ(item->GetPhase(), GimmickObject::PHASE_KILL);
  }
}

/// Things that a stage gives away.
struct FixedItemsTest : GameItemsTest {
  // The base constructor has run by now, so gameInfo exists. The list is chosen before the test
  // steps the match any further.
  FixedItemsTest() { Work().gameInfo->stageInfo()->fixedItemListID = 1; }
};

TEST_F(FixedItemsTest, TheyComeWithinTheirLimitsAndAreKeptThroughAnInterruption) {
  AwaitItem();
  static constexpr int32_t PARCEL = 240060101, LIMIT = 3, LIMIT_OF_MATCH = 5;
  GameFixedItemGimmick& rule = *Playing().game->GetFixedItemGimmick();
  const auto onPitch = [] { return std::ranges::count(Match().gimmicks, PARCEL, &GimmickState::ID); };
  EXPECT_GE(onPitch(), 1);
  // At least one parcel is there already, and five more calls stop at three on the pitch. The
  // count is right without a step because entering changes the match state immediately.
  for (int32_t turn = 0; turn < 5; ++turn) rule.AddItem();
  EXPECT_EQ(onPitch(), LIMIT);
  const auto pickUpAll = [&] {
    for (int32_t tick = 0; tick < 600 && onPitch() > 0; ++tick) {
      for (const auto& object : Playing().gimmick->GetGimmickObjects()) {
        if (object == nullptr || object->GetID() != PARCEL || object->GetPhase() != GimmickObject::PHASE_WAIT) continue;
        // The taker is set again before every hit, because the world steps between the rounds.
        Match().turn.itemGet = 0;
        object->OnHitBall(*Playing().ball, {});
      }
      world.Step(1, 1);
    }
  };
  StopComputers();
  pickUpAll();
  // Three parcels have been taken, so nine calls can bring only two more before the match limit of
  // five. The call after the second round adds none, though the pitch is empty.
  for (int32_t turn = 0; turn < 9; ++turn) rule.AddItem();
  pickUpAll();
  rule.AddItem();
  EXPECT_EQ(onPitch(), 0);
  EXPECT_EQ(rule.items()[0].entryCount, LIMIT_OF_MATCH);
  EXPECT_EQ(rule.items()[0].gainCount, LIMIT_OF_MATCH);

  GameSnapshot snapshot;
  rule.Store(snapshot);
  GameFixedItemGimmick* resumed = Playing().game->AddTask(MakeTask<GameFixedItemGimmick>());
  // The new rule loads the same list first, and Restore then fills in its counts. They can come
  // only from the snapshot, as this rule has entered nothing itself.
  resumed->Initialize(1);
  resumed->Restore(snapshot);
  EXPECT_EQ(resumed->items()[0].entryCount, LIMIT_OF_MATCH);
  EXPECT_EQ(resumed->items()[0].gainCount, LIMIT_OF_MATCH);
}
