#pragma once

#include <cstdint>
#include <vector>

namespace Orvane {

class TeamEntity;
struct MiniConventionEntryInfo;
struct RankingInfo;

/// What a mini convention asks of a team: of the looks and data of its members, of its power and its coach. The bench counts
/// as well.
namespace EntryConditions {

/// In the order in which they are tested.
std::vector<const MiniConventionEntryInfo*> Find(const RankingInfo& event);
/// `mainPower` is that of the members on the pitch, `teamPower` that of all.
bool IsMet(const MiniConventionEntryInfo& condition, const TeamEntity& team, int32_t mainPower, int32_t teamPower);

}  // namespace EntryConditions
}  // namespace Orvane
