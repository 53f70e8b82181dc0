#include "backend/service/Backend.h"
#include "repository/PlayerTables.h"

#include <algorithm>
#include <functional>

namespace KvSystem {

using engine::Json;

namespace {

constexpr int64_t PUBLISHED_TEAM = 9000;
constexpr size_t MEMBERS = 6;

/// What the game itself publishes of its player, so that all lists of players show neighbours alike.
Json Team(const Json& neighbour, const Json& file) {
  T3K::PlayerData::MultiBattleEntry row;
  row.SetID(PUBLISHED_TEAM);
  row.playerName = neighbour["name"].AsText();
  row.groupValue = "";
  row.friendSearchName = file["searchName"].AsText() + *row.playerName;
  row.friendSearchRecommendation = file["searchRecommendation"].AsText();
  row.teamName = neighbour["team"].AsText();
  row.stickerID = int32_t(neighbour["sticker"].AsInteger());
  row.totalFans = int32_t(neighbour["fans"].AsInteger());
  row.numTrophies = int32_t(neighbour["trophies"].AsInteger());
  row.formationID = int32_t(neighbour["formation"].AsInteger(200004000));
  row.tacticsID = int32_t(neighbour["tactics"].AsInteger(192010000));
  row.coachID = int32_t(neighbour["coach"].AsInteger(110010000));
  row.managerID = int32_t(neighbour["manager"].AsInteger(120010000));
  row.captainID = int32_t(neighbour["members"][MEMBERS - 2]["id"].AsInteger());
  row.fieldPositionIndexs = {0, 1, 2, 3, 4};
  return row.ToDict();
}

Json Members(const Json& neighbour) {
  constexpr int32_t LEVEL_CAP = 30;
  T3K::PlayerData::MultiBattleCharacterEntry row;
  row.SetID(PUBLISHED_TEAM);
  for (auto* column : {&row.characterID, &row.exp, &row.rarity, &row.levelCap, &row.limitBreakExp, &row.numFans}) column->emplace(MEMBERS);
  row.specialMoveIDs.emplace(MEMBERS);
  for (size_t i = 0; i < MEMBERS; i++) {
    const Json& member = neighbour["members"][i];
    (*row.characterID)[i] = int32_t(member["id"].AsInteger(-1));
    (*row.exp)[i] = int32_t(member["exp"].AsInteger());
    (*row.rarity)[i] = int32_t(member["rank"].AsInteger());
    (*row.levelCap)[i] = LEVEL_CAP;
    for (const Json& move : member["moves"].Items()) {
      if (!(*row.specialMoveIDs)[i]) (*row.specialMoveIDs)[i].emplace();
      (*row.specialMoveIDs)[i]->push_back(int32_t(move.AsInteger()));
    }
  }
  return row.ToDict();
}

}  // namespace

void SettleNeighbours(Backend& backend) {
  const Json& file = backend.catalogue.json["neighbours"];
  // Written anew when the file has changed, not at each start.
  const auto edition = int64_t(std::hash<std::string>()(file.Write()));
  if (file.IsNull() || backend.database.Number("SELECT value FROM meta WHERE name = 'neighbours'") == edition) return;
  const auto write = [&](int64_t player, std::string_view table, const Json& row) {
    backend.database.Run("INSERT OR REPLACE INTO player_row VALUES(?, ?, ?, ?)", player, table, PUBLISHED_TEAM, row.Write());
  };
  for (const Json& neighbour : file["neighbours"].Items()) {
    const int64_t player = neighbour["id"].AsInteger();
    if (player <= FIRST_NEIGHBOUR) continue;
    backend.database.Run("INSERT OR IGNORE INTO player(id, created_at, updated_at) VALUES(?1, ?2, ?2)", player, Backend::FIRST_DAY);
    write(player, T3K::PlayerData::MultiBattle::NAME, Team(neighbour, file));
    write(player, T3K::PlayerData::MultiBattleCharacter::NAME, Members(neighbour));
  }
  backend.database.Run("INSERT OR REPLACE INTO meta VALUES('neighbours', ?)", edition);
}

}  // namespace KvSystem
