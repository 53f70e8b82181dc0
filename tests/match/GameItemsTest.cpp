#include "engine/World.h"
#include "framework/WorkArea.h"
#include "masterdata/Fields.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Ball.h"
#include "match/play/Game.h"
#include "player/GameSaveData.h"
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Orvane;

namespace {

class GameItemsTest : public testing::Test {
 protected:
  GameItemsTest() {
    FindTrialScene("match")->build(world.scene());
    for (int32_t frame = 0; frame < 600 && !Work().game; ++frame) world.Step(1, 1);
  }

  GimmickObject* AwaitItem() {
    for (int32_t tick = 0; tick < 6000 && (Work().game->GetPhase() != Game::PHASE_PLAY || FindItem() == nullptr); ++tick) world.Step(1, 1);
    return FindItem();
  }
  static GimmickObject* FindItem() {
    for (const auto& object : Work().gimmick->GetGimmickObjects())
      if (object != nullptr && object->info().type == Define::GimmickType::Item && object->IsReady()) return object.get();
    return nullptr;
  }
  /// -1 when it is not saved.
  static int32_t SavedCellOf(int32_t gimmickID) {
    GameSnapshot snapshot;
    Work().game->GetItemGimmick()->Store(snapshot);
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
  item->OnHitBall(*Work().ball, {});
  EXPECT_NE(Grid::ToCell(item->GetPosition()), before);
  EXPECT_EQ(SavedCellOf(ID), Grid::ToCell(item->GetPosition()));

  Match().turn.itemGet = 0;
  item->OnHitBall(*Work().ball, {});
  EXPECT_EQ(SavedCellOf(ID), -1);
}

TEST_F(GameItemsTest, GuardsDoNotPushAKeeperOutOfHisPlaceAtTheKickOff) {
  AwaitItem();
  Work().gameTimerStopped = Work().playTimerStopped = true;
  Work().autoModeEnabled = Work().enemyCOMEnabled = false;
  const engine::Vector3 place = Match().character(0).positionFirst;
  Match().BodyOf(0)->position = {};
  constexpr int32_t PENGUIN_GUARD_ID = 240010701;
  GimmickObject* guard = Work().gimmick->Entry(PENGUIN_GUARD_ID, Grid::ToCell(place));
  for (int32_t tick = 0; tick < 300 && (!guard->IsReady() || guard->GetPosition().y > 0 || guard->GetPhase() != GimmickObject::PHASE_WAIT); ++tick) world.Step(1, 1);
  ASSERT_EQ(guard->GetPosition().y, 0);

  Work().game->ResetField(FieldResetType::PassStart);
  Work().game->EnableWorld(true);
  world.Step(5, 5);
  EXPECT_EQ(Match().BodyOf(0)->position.z, place.z);
}
