#pragma once

#include <vector>

namespace Orvane {

class CharacterEntity;
class TeamEntity;

/// Each place of the formation goes to the strongest of its position, and what is left to the strongest of all. The
/// strongest on the pitch becomes captain.
void FormStrongestTeam(TeamEntity& team, const std::vector<CharacterEntity*>& candidates);

}  // namespace Orvane
