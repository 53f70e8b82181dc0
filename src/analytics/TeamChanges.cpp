/*
 * Compares each team as it stands in the save data with its row in the player data, and logs every
 * kind of difference as an entry of its own. AddTeamChanges does the comparing and hands worn
 * equipment to AddEquipmentChange, which finds out for itself whether anything differs. Both sides
 * are read through Work(), so the call finds changes only while the rows still hold the earlier
 * state.
 */
#include "analytics/TeamChanges.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerData.h"
#include "repository/PlayerTables.h"
#include "rules/Flags.h"

#include <algorithm>

namespace Orvane {

using engine::Json;
using LogType = HadoopLogType;
using T3K::PlayerData::TeamEntry;

namespace {

/// Pairs of a member and where he plays.
template <class MemberIDs>
Json MembersJson(const MemberIDs& memberIDs, int32_t formationID) {
  // Without a formation the members on the field get FieldPosition::None, so each ID still has its
  // partner in the flat list: ID, position, ID, position.
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(formationID);
  Json list = Json::List();
  int32_t place = 0;
  for (const int32_t ID : memberIDs) {
    // The order of the IDs decides: the first TEAM_MEMBER_NUM_MAIN take the places of the
    // formation, later ones sit on the bench and get 0.
    const bool bench = place >= Define::TEAM_MEMBER_NUM_MAIN;
    list.Append(ID);
    list.Append(
        bench ? 0
              : static_cast<int32_t>(formation == nullptr ? Define::FieldPosition::None : formation->GetFieldPosition(place)));
    ++place;
  }
  return list;
}

/// What a member wears, as the piece's own number and its kind; -1 for nothing.
Json WornJson(const std::array<int64_t, TeamEntity::EQUIPMENT_NUM>& pieces) {
  const auto& owned = Work().serverSaveData->equipmentList;
  Json list = Json::List();
  for (const int64_t uniqueID : pieces) {
    const auto piece = std::ranges::find_if(owned, [uniqueID](const auto& each) { return each->uniqueID == uniqueID; });
    list.Append(uniqueID);
    // A piece that is not in the equipment list keeps its own number but gets kind -1. Pieces -1
    // and 7, with 7 not in the list, give -1, -1, 7, -1.
    list.Append(uniqueID == -1 || piece == owned.end() ? -1 : (*piece)->ID());
  }
  return list;
}

// The values are gathered before it is known whether they are needed, and dropped when nothing
// differs. Their order is the team number, a before and an after list for each member, then the
// member IDs.
void AddEquipmentChange(const TeamEntity& team, const TeamEntry& saved) {
  std::vector<Json> values{team.teamNo.value()};
  bool changed = false;
  for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member) {
    std::array<int64_t, TeamEntity::EQUIPMENT_NUM> before, after;
    for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; ++part) {
      const auto slot = static_cast<size_t>(member), at = static_cast<size_t>(part);
      // The saved equipment can be absent as a whole, for one member or for one part. Each case
      // counts as -1, so a bare member does not differ from one without saved equipment.
      const bool known = saved.equipmentUniqueIDs && slot < saved.equipmentUniqueIDs->size() &&
                         (*saved.equipmentUniqueIDs)[slot] && at < (*saved.equipmentUniqueIDs)[slot]->size();
      before[at] = known ? (*(*saved.equipmentUniqueIDs)[slot])[at] : -1;
      after[at] = team.GetEquipmentUniqueID(member, part);
    }
    changed |= before != after;
    values.push_back(WornJson(before));
    values.push_back(WornJson(after));
  }
  if (!changed) return;
  values.push_back(HadoopLog::List(team.memberIDs));
  HadoopLog::Add(LogType::EquipmentChange, std::move(values));
}

}  // namespace

void AddTeamChanges() {
  const auto& context = Work().network->playerData().context;
  const auto* rows = context == nullptr ? nullptr : context->Find<T3K::PlayerData::Team>();
  if (rows == nullptr || !Flags().tutorialFinished) return;
  for (const auto& [teamNo, team] : Work().serverSaveData->teamDictionary) {
    // A team without differences is spared the search. One without a saved row has nothing to be
    // compared with, and is passed over too.
    const auto saved = team->GetNumDiffrences() == 0 ? nullptr : rows->GetEntry(static_cast<uint32_t>(teamNo));
    if (saved == nullptr) continue;
    const std::tuple<LogType, int32_t, int32_t> CHOICES[] = {{LogType::CoachChange, saved->coachID, team->coachID},
                                                             {LogType::ManagerChange, saved->managerID, team->managerID},
                                                             {LogType::CaptainChange, saved->captainID, team->captainID},
                                                             {LogType::FormationChange, saved->formationID, team->formationID},
                                                             {LogType::TacticsChange, saved->tacticsID, team->tacticsID}};
    for (const auto& [type, before, after] : CHOICES)
      if (before != after) HadoopLog::Add(type, {teamNo, before, after});
    // The order counts as well: two members who swap places make a change, though the set of IDs
    // is the same.
    if (saved->memberIDs && !std::ranges::equal(*saved->memberIDs, team->memberIDs))
      HadoopLog::Add(LogType::TeamMemberChange, {teamNo, MembersJson(*saved->memberIDs, team->formationID),
                                                 MembersJson(team->memberIDs, team->formationID)});
    AddEquipmentChange(*team, *saved);
  }
}

}  // namespace Orvane
