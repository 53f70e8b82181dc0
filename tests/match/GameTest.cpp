#include "match/play/Game.h"

#include "framework/Random.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/GameInfo.h"
#include "player/StarterPlayer.h"

using namespace Orvane;

namespace {

struct GameTest : StarterPlayer {
  GameTest() {
    Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
    store.Wait();
    Work().gameInfo = std::make_shared<GameInfo>(290000101, Define::DifficultyLevel::Lv1);
    // A story would wait for the player for ever.
    Work().gameInfo->stageInfo()->category = StageCategory::DayOfWeek;
  }

  struct Course {
    int32_t ticks = 0, turns = 0;
    /// Over turns, phases and the generator, tick by tick.
    uint64_t checksum = 0;
    bool operator==(const Course&) const = default;
  };

  /// From the first tips to the end of the task.
  Course PlayIdly() {
    Random::SetSeed(7);
    Work().game = store.owner->AddTask(MakeTask<Game>());
    Course course;
    GamePlayTurn turn = GamePlayTurn::First;
    for (; Work().game && !Work().game->IsExited() && course.ticks < 30'000; ++course.ticks) {
      store.Step();
      const TurnState& state = Match().turn;
      course.turns += state.playTurn != turn ? 1 : 0;
      turn = state.playTurn;
      for (const uint64_t part : {static_cast<uint64_t>(state.playCount), static_cast<uint64_t>(+turn),
                                  static_cast<uint64_t>(Work().game ? Work().game->GetPhase() : 0),
                                  static_cast<uint64_t>(Match().random.GetSeed()[0])}) {
        course.checksum = (course.checksum ^ part) * 1099511628211u;
      }
    }
    return course;
  }
};

}  // namespace

TEST_F(GameTest, AMatchPlaysFromKickOffToFinalWhistleThoughNobodyMoves) {
  const Course first = PlayIdly();
  EXPECT_LT(first.ticks, 30'000);
  EXPECT_GT(first.turns, 4);
  EXPECT_EQ(Match().turn.half, GameHalf::Second);
  EXPECT_EQ(Match().side(GameTeam::Left).points.score() + Match().side(GameTeam::Right).points.score(), 0);
  EXPECT_EQ(PlayIdly(), first);
}
