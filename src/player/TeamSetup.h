#pragma once

namespace Orvane {

/// How a team plays stands in the player's teams, in published ones, and in the master data, under the same names.
template <class From, class To>
void CopyTeamSetup(const From& from, To& to) {
  to.formationID = from.formationID;
  to.tacticsID = from.tacticsID;
  to.captainID = from.captainID;
  to.coachID = from.coachID;
  to.managerID = from.managerID;
}

}  // namespace Orvane
