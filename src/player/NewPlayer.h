#pragma once

#include <cstdint>
#include <vector>

namespace Orvane {

/// What every player begins with: the first area, ten empty teams, some points, things to look at and to use. Needs the
/// common master data.
void CreateNewPlayer(int64_t unixTime);
/// Four who have seen the first match of a new player.
void GiveFirstFriends();
/// All friends of a new player train together, six of them take their places, and they learn what to play by.
void FormFirstTeam();
/// Things, strategies and characters that nobody has to win.
std::vector<int32_t> ListFirstBelongings();
/// Eight friends at once, for whoever has not won any.
void GiveFirstTeam();

}  // namespace Orvane
