/*
 * Turns a published team into one shape that can be shown or played against, whether it comes from
 * saved tables, from records already in memory or from a computer's team. Each constructor first
 * fills the multi-battle record, the characters and the boards, then calls InitEntity, which
 * derives the team, the coach, the manager and the copied header values from them. Messages
 * between players are written and read here as JSON objects.
 */
#include "player/NetworkPlayer.h"

#include "engine/Json.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Teams.h"
#include "player/BoardEntity.h"
#include "player/MultiBattleEntities.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"
#include "player/TeamSetup.h"
#include "player/strength/CharacterStatus.h"
#include "repository/PlayerTables.h"
#include "repository/PublishedTeams.h"

#include <iterator>

namespace Orvane::Network {

using engine::Json;

namespace {

constexpr int64_t CLOCK_TOLERANCE = 600, LONG_AGO = 30 * 86400;

/// Null when the data lacks the table or that row, or nobody can read it.
template <class Table>
std::shared_ptr<typename Table::Entry> FindRow(const Json& playerData, int32_t primaryKey, bool* tableRead = nullptr) {
  // Data that is not an object counts as lacking the table.
  const Json* rows = playerData.IsObject() ? playerData.Find(Table::NAME) : nullptr;
  if (rows == nullptr) return nullptr;
  try {
    const auto table = std::make_shared<Table>();
    table->Read(*rows, KvSystem::TableSchema::Current());
    // Set once reading has succeeded and before the row is looked up, so a readable table without
    // this row still counts as read.
    if (tableRead != nullptr) *tableRead = true;
    return table->GetEntry(static_cast<uint32_t>(primaryKey));
  } catch (const std::exception&) {
    return nullptr;
  }
}

}  // namespace

Player::Player(int32_t playerID, int32_t primaryKey, int64_t loginDate, const Json& playerData)
    : playerID(playerID), loginDate(loginDate), realData(true), boardDictionary(std::make_shared<BoardDictionary>()) {
  const int64_t now = Work().GetUnixTime();
  // Up to ten minutes ahead is accepted as clock difference. With now at 5,000,000, a login at
  // 5,000,600 is kept, while 5,000,601 becomes 2,408,000, thirty days back.
  if (loginDate > now + CLOCK_TOLERANCE) {
    this->loginDate = now - LONG_AGO;
    falsified = true;
  }
  namespace Tables = T3K::PlayerData;
  bool boardsRead = false;
  // The pointer behind get() is held by a temporary that ends with the statement, so the row must
  // not be kept beyond the call.
  falsified |= CreateMultiBattleEntity(FindRow<Tables::MultiBattle>(playerData, primaryKey).get(), multiBattle);
  falsified |= CreateCharacterEntities(FindRow<Tables::MultiBattleCharacter>(playerData, primaryKey).get(), characters);
  for (auto& board : CreateBoardEntityList(FindRow<Tables::MultiBattleBoard>(playerData, primaryKey, &boardsRead).get()))
    boardDictionary->Add(board->ID, board);
  // Having no boards is legitimate, so only a table that could not be read marks the player, not a
  // missing row.
  falsified |= !boardsRead;
  InitEntity();
}

Player::Player(std::shared_ptr<MultiBattleEntity> multiBattleEntity, const Characters& characterEntities,
               std::shared_ptr<BoardDictionary> boardEntityDictionary)
    : characters(characterEntities),
      boardDictionary(boardEntityDictionary != nullptr ? std::move(boardEntityDictionary) : std::make_shared<BoardDictionary>()),
      multiBattle(std::move(multiBattleEntity)) {
  InitEntity();
}

Player::Player(const TeamInfo& teamInfo)
    : boardDictionary(std::make_shared<BoardDictionary>()),
      multiBattle(std::make_shared<MultiBattleEntity>(Define::PRIMARY_KEY_ENEMY)) {
  // An ID below 1 or one without master data leaves its place null, which InitEntity skips.
  for (size_t i = 0; i < characters.size(); ++i) {
    const CharacterInfo* info = teamInfo.memberIDs[i] < 1 ? nullptr : Data::GetCharacterInfo(teamInfo.memberIDs[i]);
    if (info != nullptr)
      characters[i] = std::make_shared<CharacterEntity>(info->ID, CharacterGrowth(), CharacterEntity::PlayerDataType::Enemy);
  }
  MultiBattleEntity& header = *multiBattle;
  header.playerName = GetLeaderName(teamInfo);
  header.stickerID = teamInfo.stickerID;
  header.teamName = teamInfo.name;
  CopyTeamSetup(teamInfo, header);
  header.coachLimitBreakExp = CoachEntity::CalcLimitBreakFromLimitBreakExp(teamInfo.numCoachLimitBreaks);
  header.managerLimitBreakExp = ManagerEntity::CalcLimitBreakFromLimitBreakExp(teamInfo.numManagerLimitBreaks);
  InitEntity();
}

const std::string& Player::GetLeaderName(const TeamInfo& teamInfo) {
  return teamInfo.playerName.empty() ? teamInfo.name : teamInfo.playerName;
}

// Needs multiBattle to be set, so it comes last in every constructor. It copies values once: later
// changes to the record do not reach the name, the trophies or the team.
void Player::InitEntity() {
  const MultiBattleEntity& header = *multiBattle;
  playerName = header.playerName;
  stickerID = header.stickerID;
  totalFans = header.totalFans;
  numTrophies = header.numTrophies;

  team = std::make_shared<TeamEntity>(0);
  team->teamName = header.teamName.value();
  CopyTeamSetup(header, *team);
  for (size_t i = 0; i < header.fieldPositionIndexs.size(); ++i)
    team->fieldPositionIndexs[i] = header.fieldPositionIndexs[i].value();
  for (size_t i = 0; i < characters.size(); ++i) {
    if (characters[i] == nullptr) continue;
    // Characters are shared pointers, so this also changes the status that the giver of the
    // records sees.
    characters[i]->status().CopyTotalParamToParam();
    team->memberIDs[i] = characters[i]->ID();
  }
  // An ID of -1 means nobody, and then the pointer stays null.
  if (header.coachID != -1) coachEntity = std::make_shared<CoachEntity>(header.coachID, header.coachLimitBreakExp);
  if (header.managerID != -1) managerEntity = std::make_shared<ManagerEntity>(header.managerID, header.managerLimitBreakExp);
}

std::string MessageQueue::CreateMessage(int32_t playerID, const Json& additionalInfo) {
  Json message;
  message.Set("playerID", playerID);
  for (const engine::JsonMember& member : additionalInfo.Members()) message.Set(member.name, member.value);
  return message.Write();
}

Json MessageQueue::ReadMessage(const std::string& message) {
  const auto read = Json::Parse(message);
  // Text that fails to parse and valid JSON that is no object, such as [1], both give a null
  // value.
  return read && read->IsObject() ? *read : Json();
}

}  // namespace Orvane::Network
