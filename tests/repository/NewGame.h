#pragma once

#include "../TemporaryFolder.h"
#include "Session.h"

namespace Orvane {

/// A player who begins to play, on a backend that keeps what he owns.
struct NewGame : testing::Test {
  NewGame() { session.Begin(); }
  explicit NewGame(int64_t unixTime) { session.Begin(unixTime); }

  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
};

}  // namespace Orvane
