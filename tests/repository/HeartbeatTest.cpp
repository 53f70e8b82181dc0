/*
 * Runs a session against a backend in a temporary folder and checks what the regular update of the
 * player brings about. The test reads the saved date back through ordinary calls, so it sees what
 * the backend holds and not what the game believes. It also repeats a claim of prizes and watches
 * how the game learns of a new day.
 */
#include "../TemporaryFolder.h"
#include "Session.h"
#include "backend/service/Backend.h"
#include "player/ProfileEntities.h"
#include "repository/PlayerDataRegularlyUpdate.h"
#include "repository/PlayerTables.h"

using namespace KvSystem;
using namespace Orvane::Network;

namespace {

TEST(HeartbeatTest, TheBackendHearsOfThePlayerAndTellsOfANewDay) {
  const TemporaryFolder folder;
  Session session(folder.path + "backend.db");
  // Turns a call into a plain function by stepping the session until the answer is there. Without
  // one the test fails and goes on with a null value.
  const auto ask = [&](const TalliskCall& call) {
    std::optional<engine::Json> answer;
    call.Send([&](const std::string& data) { answer = engine::Json::Parse(data); }, {});
    EXPECT_TRUE(session.StepUntil([&] { return answer.has_value(); }));
    return answer.value_or(nullptr);
  };
  const auto lastTime = [&] {
    return ask(TalliskPlayerData::LoadPlayerData(
        std::vector<std::string>{"RegularlyUpdate"}))["player"]["RegularlyUpdate"]["0"]["updateDate"]
        .AsInteger();
  };
  const auto heartbeat = PlayerDataRegularlyUpdate::Current();
  // Before Run the update sends nothing, however much time goes by, so the saved date stays 0.
  heartbeat->Update();
  session.world.Step(30, 30);
  EXPECT_EQ(lastTime(), 0);

  // Compares with the clock of the backend anew at each turn, because asking takes steps, too.
  const auto arrives = [&] {
    for (int i = 0; i < 100 && lastTime() != Work().GetUnixTime(); ++i) session.world.Step(1, 1);
    return lastTime() == Work().GetUnixTime();
  };
  heartbeat->Run();
  EXPECT_TRUE(arrives());

  // One that is told twice because its answer got lost gives once, whatever was saved in between.
  const TalliskCall claim = TalliskRepeatedAchievement::ClaimAchievementPrizesAndSave(
      std::vector<std::string>{"first_clear_290070101"}, std::vector<std::string>{}, "{}");
  const engine::Json first = ask(claim);
  EXPECT_EQ(first["achievement_prizes"].Size(), 1u);
  // Moving the clock makes the next update differ from the last, so arrives cannot be content with
  // the old date.
  Work().SetUnixTime(Work().GetUnixTime() + 5);
  heartbeat->Update();
  EXPECT_TRUE(arrives());
  EXPECT_EQ(ask(claim), first);

  session.network->UpdateNetxtDayDateTime(Backend::FIRST_DAY + 30);
  EXPECT_FALSE(session.network->IsDateChanged());
  for (int i = 0; i < 3 * PlayerDataRegularlyUpdate::UPDATE_INTERVAL && !session.network->IsDateChanged(); ++i)
    session.world.Step(1, 1);
  EXPECT_TRUE(session.network->IsDateChanged());

  session.network->UpdateNetxtDayDateTime(Backend::FIRST_DAY);
  session.player.profile->name = "Pia";
  session.Save();
  EXPECT_TRUE(session.network->IsDateChanged()) << "the answer to a save tells it, too";
}

}  // namespace
