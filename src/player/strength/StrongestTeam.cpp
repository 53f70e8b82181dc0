/*
 * Rates each candidate once without team corrections, then hands out the places greedily in two
 * passes. Both passes share one lambda, which skips IDs already in the team and keeps track of the
 * captain. The old members must be cleared first, because the search reads them to see who is
 * taken.
 */
#include "player/strength/StrongestTeam.h"

#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "player/CharacterEntity.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"

#include <algorithm>
#include <optional>

namespace Orvane {

void FormStrongestTeam(TeamEntity& team, const std::vector<CharacterEntity*>& candidates) {
  team.ResetTeamCorrection();
  for (TrackedInt& member : team.memberIDs) member = -1;
  std::vector<int32_t> powers;
  for (CharacterEntity* candidate : candidates) {
    candidate->ResetTeamCorrection();
    powers.push_back(TeamParam::CalcCharacterPower(candidate, true, TeamParam::CharacterPowerCalcType::ExcludeTeamCorrection));
  }
  int32_t strongest = 0;
  // For a position, or for any.
  const auto fill = [&](int32_t memberNo, std::optional<Define::FieldPosition> position) {
    // The power to beat starts at 0, so a candidate rated 0 is never picked, and of two equals the
    // earlier one wins.
    int32_t power = 0, ID = -1;
    for (size_t i = 0; i < candidates.size(); ++i) {
      const CharacterInfo& info = *candidates[i]->info();
      if (powers[i] <= power || (position && info.fieldPosition != *position) ||
          std::ranges::find(team.memberIDs, info.ID) != team.memberIDs.end())
        continue;
      power = powers[i];
      ID = info.ID;
    }
    if (ID == -1) return;
    team.memberIDs[memberNo] = ID;
    // The bench cannot supply the captain. Main places filled with 300, 450 and 400 leave the
    // second as captain.
    if (memberNo == Define::TEAM_MEMBER_NUM_MAIN || power <= strongest) return;
    strongest = power;
    team.captainID = ID;
  };
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team.formationID);
  for (int32_t no = 0; formation != nullptr && no < Define::TEAM_MEMBER_NUM_MAIN; ++no) fill(no, formation->GetFieldPosition(no));
  for (int32_t no = 0; no < Define::TEAM_MEMBER_NUM; ++no)
    if (team.memberIDs[no] == -1) fill(no, std::nullopt);
}

}  // namespace Orvane
