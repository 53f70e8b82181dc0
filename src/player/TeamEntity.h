#pragma once

#include "framework/Define.h"
#include "player/CharacterEntity.h"

#include <array>
#include <cstdint>
#include <memory>

namespace Orvane {

class CoachEntity;

/// One of the player's ten teams: five members on the pitch, one on the bench, and how the home screen shows them.
class TeamEntity final : public TrackedEntity<TeamEntity> {
 public:
  static constexpr int32_t EQUIPMENT_NUM = 2;

  explicit TeamEntity(int32_t teamNo);

  TrackedString teamName{this, {.min = Define::TEAM_NAME_MIN, .max = Define::TEAM_NAME_MAX, .lessThanString = "チーム名"}};
  TrackedInt formationID{this, {.start = 200004000}};
  TrackedInt tacticsID{this, {.start = Define::NO_TACTICS_ID}};
  TrackedInt captainID{this, {.start = -1}};
  TrackedInt coachID{this, {.start = Define::NO_COACH_ID}};
  TrackedInt managerID{this, {.start = Define::NO_MANAGER_ID}};
  /// An order of the five members on the pitch: entry i names the member at place i.
  TrackedIntArray<Define::TEAM_MEMBER_NUM_MAIN> fieldPositionIndexs{this};
  TrackedInt teamNo{this};
  /// Unix times: the team that was chosen last is the one that plays, or stands on the home screen.
  TrackedLong selectedDate{this}, selectedHomeDate{this};
  /// -1 is a free place.
  TrackedIntArray<Define::TEAM_MEMBER_NUM> memberIDs{this, {.start = -1}};
  TrackedIntArray<Define::TEAM_MEMBER_NUM> homePositionIndexs{this};
  TrackedInt dioramaID{this, {.start = 324200010}};
  TrackedInt bgID{this, {.start = 340700100}};

  void SetEquipmentUniqueID(int64_t uniqueID, int32_t member, int32_t part) { f_equipmentUniqueIDs.at(member)[part] = uniqueID; }
  /// -1 when nothing is worn.
  int64_t GetEquipmentUniqueID(int32_t member, int32_t part) const { return f_equipmentUniqueIDs.at(member)[part]; }
  void RemoveEquipment(int64_t uniqueID);

  /// The place in the order of the pitch, or -1.
  int32_t GetFieldPositionIndex(int32_t characterID) const;
  int32_t GetFans() const;
  int32_t GetNumMainMember() const;
  int32_t GetNumBenchMember() const { return memberIDs[Define::TEAM_MEMBER_NUM_MAIN] != -1 ? 1 : 0; }

  /// Lets places, captain, coach, equipment and combined moves act on the members that the player has.
  void CalcTeamCorrection();
  void UpdateTeamCorrection(TeamMembers characterEntities, const CoachEntity* coachEntity, bool equipmentReflected);
  void ResetTeamCorrection();
  static void ResetTeamCorrection(TeamMembers characterEntities);

 private:
  using EquipmentUniqueIDs = TrackedLongArray<EQUIPMENT_NUM>;
  std::array<EquipmentUniqueIDs, Define::TEAM_MEMBER_NUM> f_equipmentUniqueIDs;

 public:
  TRACKED_FIELDS(teamName, formationID, tacticsID, captainID, coachID, managerID, fieldPositionIndexs, teamNo,
                 selectedDate, selectedHomeDate, memberIDs, homePositionIndexs, dioramaID, bgID, f_equipmentUniqueIDs)
};

}  // namespace Orvane
