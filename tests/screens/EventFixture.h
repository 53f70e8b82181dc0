#pragma once

#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/service/Backend.h"
#include "player/NewPlayer.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

/// A new player with a first team, on the eleventh day of the events.
struct EventTest : testing::Test {
  static constexpr int64_t DAY = 86400, NOW = KvSystem::Backend::FIRST_DAY + 10 * DAY;

  EventTest() {
    session.player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().SetUnixTime(NOW);
    CreateNewPlayer(NOW);
    GiveFirstTeam();
    session.player.playerID = 1;
  }
  ~EventTest() override { CharacterStatus::totalParamAutoCalculated = false; }

  void StepUntilLoaded() {
    for (int i = 0; i < 900 && Data::IsLoading(); ++i) session.world.Step(1, 1);
  }

  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
};

}  // namespace Orvane
