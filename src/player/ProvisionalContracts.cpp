/*
 * Decides what becomes of characters who are with the player on trial. CheckProvisionalContracts
 * finds trials that have ended, keeps or dismisses the character by its missions, and leaves the
 * scene to show in Choices. RecallFarewell fills the same two choices with an ending that has not
 * been told yet, unless one is already due.
 */
#include "player/ProvisionalContracts.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "repository/Departures.h"
#include "rules/Choices.h"

#include <algorithm>

namespace Orvane {

namespace {

// Empties the character's places in all teams, the captaincy included; -1 is an empty place.
void RemoveFromTeams(int32_t characterID) {
  for (const auto& [teamNo, team] : Work().serverSaveData->teamDictionary) {
    for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member)
      if (team->memberIDs[member] == characterID) team->memberIDs[member] = -1;
    if (team->captainID == characterID) team->captainID = -1;
  }
}

}  // namespace

int64_t GetEndOfTrial(const ProvisionalContractInfo& contract, const CharacterEntity& character) {
  const int64_t end = contract.closeUnixTime(), came = character.latestAcquisitionDate;
  // Who came after the end gets the full length of the trial from arrival: open 100, end 200, came
  // 250 gives 350. An end of 0 means no end and is passed on.
  return end == 0 || came <= end ? end : came + end - contract.openUnixTime();
}

std::vector<int32_t> CheckProvisionalContracts() {
  using Effect = ProvisionalContractEffect;
  ServerSaveData& player = *Work().serverSaveData;
  const int64_t now = Work().GetUnixTime();
  std::vector<int32_t> leaving;
  bool ended = false;
  for (const ProvisionalContractInfo* contract : Data::GetProvisionalContractInfoList()) {
    const auto character = player.GetCharacterEntity(contract->characterID);
    // Below 1 the character is not on trial; staying for good sets -1, so that contract is passed
    // over from then on.
    if (character == nullptr || character->provisionalContractEventID < 1) continue;
    const int64_t end = GetEndOfTrial(*contract, *character);
    const bool over = end != 0 && end < now;
    if (!over && now < contract->openUnixTime()) continue;
    // One unachieved mission is enough to fail, but a mission the player has no record of does not
    // count against the character.
    const bool failed = std::ranges::any_of(contract->missionIDs, [&](int32_t missionID) {
      const auto* mission = player.eventMissionDictionaey.Find(missionID);
      return mission != nullptr && !(*mission)->achieved;
    });
    // Who leaves or stays for good is told of before any tip about another one.
    if (over || !ended) {
      // A later ending replaces an earlier one, so one scene remains even when several trials end
      // together; the returned list still names everyone who leaves.
      Choices().provisionalContractInfo = contract;
      Choices().provisionalContractEffectType = +(!over ? Effect::Tips : failed ? Effect::Forfeit : Effect::Get);
    }
    if (!over) continue;
    ended = true;
    character->EnableFlag(CharacterEntity::FlagType::ProvisionalContract);
    if (!failed) {
      character->provisionalContractEventID = -1;
      continue;
    }
    // The character itself is not removed here, only its team places; the caller gets the IDs.
    RemoveFromTeams(character->ID());
    leaving.push_back(character->ID());
  }
  return leaving;
}

void RecallFarewell() {
  using Effect = ProvisionalContractEffect;
  const auto due = static_cast<Effect>(Choices().provisionalContractEffectType);
  // An ending that is already due must not be overwritten.
  if (due == Effect::Forfeit || due == Effect::Get) return;
  const ServerSaveData& player = *Work().serverSaveData;
  for (const ProvisionalContractInfo* contract : Data::GetProvisionalContractInfoList()) {
    using ScriptType = ProvisionalContractInfo::ScriptType;
    const CharacterInfo* guest = Data::GetCharacterInfo(contract->characterID);
    const int32_t welcome = contract->scriptIDs[ScriptType::Contract], farewell = contract->scriptIDs[ScriptType::Forfeit];
    const auto& told = player.notificationScriptDictionary;
    // Either script having been told settles the contract.
    if (guest == nullptr || told.Contains(welcome) || told.Contains(farewell)) continue;
    const auto owned = player.GetCharacterEntity(contract->characterID);
    // The flag tells a finished trial from a character that never had one, as -1 alone does not.
    const bool stays = owned != nullptr && owned->provisionalContractEventID == -1 && owned->IsFlagEnabled(CharacterEntity::FlagType::ProvisionalContract);
    // Without a script there is nothing to show, and a character who is merely absent gets a
    // farewell only if its departure is on record.
    if ((stays ? welcome : farewell) <= 0 || (!stays && !Network::HasCharacterLeft(guest->baseID))) continue;
    Choices().provisionalContractInfo = contract;
    Choices().provisionalContractEffectType = +(stays ? Effect::Get : Effect::Forfeit);
    return;
  }
}

}  // namespace Orvane
