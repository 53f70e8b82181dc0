#pragma once

#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"

namespace Orvane {

/// Gives the player as many characters as a team takes, and the team has them all.
inline void FillTeam(TeamEntity& team) {
  const ServerSaveData& player = *Work().serverSaveData;
  int32_t slot = 0;
  for (const CharacterInfo* character : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None)) {
    if (slot == Define::TEAM_MEMBER_NUM) break;
    if (player.GetCharacterEntity(character->ID) != nullptr) continue;
    Reward::Add(RewardRoute::Init, character->ID, 1);
    team.memberIDs[slot++] = player.GetCharacterEntity(character->ID)->ID();
  }
  team.captainID = int32_t{team.memberIDs[0]};
  Reward::UpdatePlayerData();
}

}  // namespace Orvane
