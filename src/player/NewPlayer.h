#pragma once

#include <cstdint>

namespace Orvane {

/// What every player begins with: the first area, ten empty teams, some points, things to look at and to use. Needs the
/// common master data.
void CreateNewPlayer(int64_t unixTime);
/// Eight friends to begin with: six of them are the player's first team.
void GiveFirstTeam();

}  // namespace Orvane
