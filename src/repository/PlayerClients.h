#pragma once

#include "repository/PlayerData.h"

#include <memory>
#include <vector>

namespace Orvane::Network {

using PlayerDataClients = std::vector<std::unique_ptr<PlayerDataClient>>;

/// The topics of one part of the player's data, in the order in which they are read.
PlayerDataClients MakeImportantClients();
PlayerDataClients MakeCommonClients();

// Parts of the latter.
/// What comes to the player: equipment, mails, purchases, gifts, bonuses, and news of friends.
PlayerDataClients MakeBoxClients();
/// Missions, records of play, and ranking events.
PlayerDataClients MakeRecordClients();

// Topics whose rows lie in many tables of one shape.
std::unique_ptr<PlayerDataClient> MakeStageClient();
std::unique_ptr<PlayerDataClient> MakeCharacterClient();

}  // namespace Orvane::Network
