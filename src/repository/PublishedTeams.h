#pragma once

#include "player/NetworkPlayer.h"
#include "repository/PlayerClients.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace T3K::PlayerData {
struct MultiBattleBoardEntry;
struct MultiBattleCharacterEntry;
struct MultiBattleEntry;
}

/// Players publish copies of a team, for others to look at and to play against. A copy is a row in each of three tables,
/// under one key: `Define::PRIMARY_KEY_LATEST` is the team of the last match, others are for one stage or ranking.
namespace Orvane::Network {

/// Makes the copies under these keys anew. With `powerSyncEnabled` nobody in them is much stronger than the weakest.
void UpdateMultiBattleDataAll(const TeamEntity& teamEntity, std::span<const int32_t> primaryKeys, bool powerSyncEnabled);
/// Sets the words by which other games find them. A copy that is made anew has none.
void UpdateMultiDataOfSearchText(std::span<const int32_t> primaryKeys, std::span<const std::string> searchTexts);

/// Keeps an opponent, so that the match can go on after a restart.
void UpdateEnemySaveData(const Player& player);
/// Reads his members again: who is of a stage's own teams is not known before these are loaded.
void ApplyCharacters();
/// The opponent that was kept, or one of the player's own copies; null when there is none.
std::shared_ptr<Player> CreateNetworkPlayer(int32_t primaryKey = Define::PRIMARY_KEY_ENEMY);

// From the rows of others. No row, and nothing in one, makes these fail: what cannot be used is replaced, left free, or
// left out. The first two answer whether that was so.
bool CreateMultiBattleEntity(const T3K::PlayerData::MultiBattleEntry* entry,
                             std::shared_ptr<MultiBattleEntity>& multiBattleEntity);
bool CreateCharacterEntities(const T3K::PlayerData::MultiBattleCharacterEntry* entry, Player::Characters& characterEntities);
std::vector<std::shared_ptr<BoardEntity>> CreateBoardEntityList(const T3K::PlayerData::MultiBattleBoardEntry* entry);

/// Members and boards; the teams themselves are a topic of `MakeImportantClients`.
PlayerDataClients MakePublishedTeamClients();

}  // namespace Orvane::Network
