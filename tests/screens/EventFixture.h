#pragma once

#include "../repository/NewGame.h"
#include "backend/service/Backend.h"
#include "player/NewPlayer.h"

namespace Orvane {

/// A new player with a first team, on the eleventh day of the events.
struct EventTest : NewGame {
  static constexpr int64_t DAY = 86400, NOW = KvSystem::Backend::FIRST_DAY + 10 * DAY;

  EventTest() : NewGame(NOW) {
    GiveFirstTeam();
    session.player.playerID = 1;
  }

  void StepUntilLoaded() {
    for (int i = 0; i < 900 && Data::IsLoading(); ++i) session.world.Step(1, 1);
  }
};

}  // namespace Orvane
