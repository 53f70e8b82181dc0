#include "match/core/Clocks.h"
#include "match/play/HumanPlayer.h"
#include "match/play/Match.h"
#include "player/StarterPlayer.h"

namespace Orvane {

using Scene = Player::Scene;

struct SideControlTest : StarterPlayer {
  /// Notes what its offence asks of it.
  struct Probe final : Player {
    using Player::Player;
    void OnOffenceControlBegan() override { ++begun; }
    void OnOffenceControl(int32_t updateTime) override { times.push_back(updateTime); }
    void OnOffenceAction(int32_t) override { f_playing = false; }
    int32_t begun = 0;
    std::vector<int32_t> times;
  };

  SideControlTest() {
    RunningMatch::GetInstance().Begin();
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
      Match().side(team).playClock.timeLimitMicroseconds.values.fill(1'000'000);
    }
    Match().clock.timeLimitMicroseconds = 100'000'000;
  }
};

TEST_F(SideControlTest, AnOffenceIsSetUpOnceATurnAndEndsByAMoveOrByTime) {
  Probe* probe = store.owner->AddTask(MakeTask<Probe>(GameTeam::Left, GamePlayTurn::First));
  EXPECT_FALSE(probe->IsPlaying());
  for (int entry = 0; entry < 2; ++entry) {
    probe->ChangeScene(Scene::Offense, true);
    store.Step();
    store.Step();
  }
  EXPECT_EQ(probe->begun, 1);
  EXPECT_EQ(probe->times, (std::vector{0, 1, 0, 1}));
  EXPECT_TRUE(probe->side().playClock.started);

  probe->GetParam()->moved = true;
  store.Step();
  EXPECT_EQ(probe->GetScene(), Scene::OffenseAction);
  EXPECT_FALSE(probe->side().playClock.started);
  store.Step();
  EXPECT_FALSE(probe->IsPlaying());

  probe->GetParam()->offenceBegan = false;
  probe->ChangeScene(Scene::Offense, true);
  store.Step();
  EXPECT_TRUE(probe->IsPlaying());
  Clocks::SetTime(probe->side().playClock, 1'000'000);
  store.Step();
  EXPECT_FALSE(probe->IsPlaying());
  EXPECT_TRUE(probe->IsTimeLimit());
}

TEST_F(SideControlTest, ControllersOfASideTakeOverFromOneAnother) {
  HumanPlayer* human = store.owner->AddTask(MakeTask<HumanPlayer>(GameTeam::Left, GamePlayTurn::First));
  Probe* other = store.owner->AddTask(MakeTask<Probe>(GameTeam::Left, GamePlayTurn::First, human->GetParam()));
  human->ChangeScene(Scene::Offense, true);
  store.Step();
  other->SwitchPlayer(human);
  EXPECT_EQ(human->GetScene(), Scene::Wait);
  EXPECT_FALSE(human->IsPlaying());
  store.Step();
  EXPECT_EQ(other->times, std::vector{0});
  EXPECT_EQ(other->begun, 0);
}

}  // namespace Orvane
