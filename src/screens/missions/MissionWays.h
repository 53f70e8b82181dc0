#pragma once

namespace Orvane {

struct MissionInfo;

/// From a mission to where it is done.
namespace MissionWays {

bool IsOpen(const MissionInfo& mission);
/// It leads to the stadium, which has still to be opened.
bool IsLocked(const MissionInfo& mission);
/// Home closes whatever lies over the way.
void Go(const MissionInfo& mission);

}  // namespace MissionWays
}  // namespace Orvane
