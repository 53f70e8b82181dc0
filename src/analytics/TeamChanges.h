#pragma once

namespace Orvane {

/// Tells of what has changed in the player's teams since they were saved last.
void AddTeamChanges();

}  // namespace Orvane
