/*
 * Keeps a team's places, worn equipment and orders, and turns them into corrections on the
 * characters that the player owns. CalcTeamCorrection looks the members up, clears them and gives
 * them place and captaincy; UpdateTeamCorrection then adds equipment, coach and the effects of the
 * whole group. The index into memberIDs ties it together: the same index picks a member's
 * equipment row and his place in the formation, so the two must be moved together.
 */
#include "player/TeamEntity.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>

namespace Orvane {

// One row of equipment for each place in memberIDs. The rows are written out because each needs
// this team as its parent, so their number has to follow TEAM_MEMBER_NUM.
TeamEntity::TeamEntity(int32_t teamNo)
    : teamNo(this, {.start = teamNo}), f_equipmentUniqueIDs{
                                           EquipmentUniqueIDs(this, {.start = -1}), EquipmentUniqueIDs(this, {.start = -1}),
                                           EquipmentUniqueIDs(this, {.start = -1}), EquipmentUniqueIDs(this, {.start = -1}),
                                           EquipmentUniqueIDs(this, {.start = -1}), EquipmentUniqueIDs(this, {.start = -1})} {
  teamName = "";
  // Both orders start as 0, 1, 2 and so on: each place shows the member of the same index.
  for (size_t i = 0; i < fieldPositionIndexs.size(); ++i) fieldPositionIndexs[i] = static_cast<int32_t>(i);
  for (size_t i = 0; i < homePositionIndexs.size(); ++i) homePositionIndexs[i] = static_cast<int32_t>(i);
}

// Looks through the rows of free places too, and does not stop at the first find.
void TeamEntity::RemoveEquipment(int64_t uniqueID) {
  for (EquipmentUniqueIDs& worn : f_equipmentUniqueIDs)
    for (TrackedLong& part : worn)
      if (part == uniqueID) part = -1;
}

int32_t TeamEntity::GetFieldPositionIndex(int32_t characterID) const {
  for (size_t place = 0; place < fieldPositionIndexs.size(); ++place) {
    // A negative entry becomes a huge number here, so the one comparison below rejects it as well.
    // With the order 2, 0, 1, 3, 4 the character in memberIDs[2] is found at place 0.
    const auto member = static_cast<size_t>(fieldPositionIndexs[place].value());
    if (member < memberIDs.size() && memberIDs[member] == characterID) return static_cast<int32_t>(place);
  }
  return -1;
}

int32_t TeamEntity::GetFans() const {
  int32_t fans = 0;
  // The bench counts too. An ID that the player has no character for adds nothing.
  for (const int32_t ID : memberIDs)
    if (const auto* member = Work().serverSaveData->characterDictionary.Find(ID)) fans += (*member)->numFans;
  return fans;
}

int32_t TeamEntity::GetNumMainMember() const {
  return static_cast<int32_t>(std::count_if(memberIDs.begin(), memberIDs.begin() + Define::TEAM_MEMBER_NUM_MAIN,
                                            [](int32_t ID) { return ID != -1; }));
}

void TeamEntity::CalcTeamCorrection() {
  const ServerSaveData& player = *Work().serverSaveData;
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(formationID);
  // Stays null for free places and for characters that are not found; UpdateTeamCorrection skips
  // those.
  std::array<std::shared_ptr<CharacterEntity>, Define::TEAM_MEMBER_NUM> members;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    if (memberIDs[i] == -1) continue;
    members[i] = player.GetCharacterEntity(memberIDs[i]);
    if (members[i] == nullptr) continue;
    members[i]->ResetTeamCorrection();
    const bool plays = i < Define::TEAM_MEMBER_NUM_MAIN && formation != nullptr;
    // The bench, or a formation without data, gives no place on the pitch.
    members[i]->SetPlacementFieldPosition(plays ? formation->GetFieldPosition(i) : Define::FieldPosition::None);
    members[i]->status().SetBecameCaptain(memberIDs[i] == captainID);
  }
  const auto* coach = player.coachDictionaey.Find(coachID);
  // Comes after the loop because each member is corrected against the whole group, whose places
  // and captain must be set by then.
  UpdateTeamCorrection(members, coach == nullptr ? nullptr : coach->get(), true);
}

void TeamEntity::UpdateTeamCorrection(TeamMembers characterEntities, const CoachEntity* coachEntity, bool equipmentReflected) {
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    // Searched by ID, since the entities may come in another order or be incomplete, while
    // equipment goes by the index in memberIDs.
    const auto found = std::ranges::find_if(characterEntities, [&](const std::shared_ptr<CharacterEntity>& character) {
      return character != nullptr && character->ID() == memberIDs[i];
    });
    if (found == characterEntities.end()) continue;
    CharacterEntity& member = **found;
    // Without equipmentReflected the members keep whatever equipment they have been given before.
    for (int32_t part = 0; equipmentReflected && part < EQUIPMENT_NUM; ++part)
      member.SetEquipmentEntity(part, Work().serverSaveData->GetEquipmentEntity(GetEquipmentUniqueID(i, part)));
    member.status().CalcCorrectionCoach(coachEntity, *this);
    member.SetPlacementFieldPosition(member.placementFieldPosition());
    member.UpdateTeamCorrection(characterEntities);
  }
}

void TeamEntity::ResetTeamCorrection() {
  for (const int32_t ID : memberIDs) {
    const auto member = ID == -1 ? nullptr : Work().serverSaveData->GetCharacterEntity(ID);
    if (member == nullptr) continue;
    member->SetPlacementFieldPosition(Define::FieldPosition::None);
    member->ResetTeamCorrection();
  }
}

// Unlike the overload without arguments, this leaves the places on the pitch as they are.
void TeamEntity::ResetTeamCorrection(TeamMembers characterEntities) {
  for (const auto& member : characterEntities)
    if (member != nullptr) member->ResetTeamCorrection();
}

}  // namespace Orvane
