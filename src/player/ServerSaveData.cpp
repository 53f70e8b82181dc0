/*
 * Builds the player's data as it stands before a load and answers lookups over it: the chosen
 * teams, a character or a piece of equipment by ID, and the server's money under the game's item
 * IDs. The f_loaded flag decides how characters come in: before EndLoad they are only stored,
 * afterwards each is linked to its partner and the boards as it is added. The item numbers have to
 * be set before any money, because an amount under an unknown number is dropped.
 */
#include "player/ServerSaveData.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/BoardEntity.h"
#include "player/ItemEntities.h"
#include "player/ProfileEntities.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"

#include <algorithm>

namespace Orvane {

ServerSaveData::ServerSaveData()
    : title(std::make_shared<TitleEntity>()), server(std::make_shared<ServerEntity>()), battle(std::make_shared<BattleEntity>()),
      shopLog(std::make_shared<ShopLogEntity>()) {
  battle->Store();  // nothing of it is news
}

ServerSaveData::~ServerSaveData() = default;

namespace {
/// The team with the latest date; the first of equals, and team 0 when none was ever chosen.
int32_t FindLatestTeam(const ServerSaveData::Dictionary<TeamEntity>& teams, TrackedLong TeamEntity::* date) {
  int32_t latest = 0;
  int64_t latestDate = 0;
  for (const auto& [teamNo, team] : teams) {
    if ((*team).*date <= latestDate) continue;
    latest = teamNo;
    latestDate = (*team).*date;
  }
  return latest;
}
}  // namespace

int32_t ServerSaveData::GetSelectedTeamNo() const { return FindLatestTeam(teamDictionary, &TeamEntity::selectedDate); }

int32_t ServerSaveData::GetSelectedHomeTeamNo() const { return FindLatestTeam(teamDictionary, &TeamEntity::selectedHomeDate); }

void ServerSaveData::AddCharacter(const std::shared_ptr<CharacterEntity>& character) {
  characterDictionary.Add(character->ID(), character);
  // A character added during a load gets no board dictionary here either, so whoever ends the load
  // has to see to that link.
  if (!f_loaded) return;
  character->UpdateKizunaCorrectionOfKizunaPartner();
  character->SetPowerUpBoardDictionary(boardDictionary);
  character->UpdatePowerUpBoardCorrection();
}

void ServerSaveData::UpdatePowerUpBoardCorrection() {
  if (!f_loaded) return;
  // Boards go first, so that the characters work out their corrections after the board effects
  // have been renewed.
  for (const auto& [ID, board] : *boardDictionary) board->UpdateEffectAllByCharacterEntity();
  for (const auto& [ID, character] : characterDictionary) character->UpdatePowerUpBoardCorrection();
}

// The ID is compared as it stands, without the step to the base character that GetCharacterEntity
// takes.
bool ServerSaveData::IsPlacedCharacterOnPowerUpBoard(int32_t characterID) const {
  for (const auto& [ID, board] : *boardDictionary)
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole)
      if (board->GetCharacterID(hole) == characterID) return true;
  return false;
}

std::shared_ptr<CharacterEntity> ServerSaveData::GetCharacterEntity(int32_t characterID) const {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  if (info == nullptr || info->type == CharacterInfo::Type::Fixation) return nullptr;
  // The dictionary is keyed by base character, so a Definition is looked up under its baseID.
  const auto* character = characterDictionary.Find(info->type == CharacterInfo::Type::Definition ? info->baseID : info->ID);
  return character == nullptr ? nullptr : *character;
}

std::shared_ptr<EquipmentEntity> ServerSaveData::GetEquipmentEntity(int64_t uniqueID) const {
  const auto found = std::ranges::find_if(equipmentList, [uniqueID](const auto& piece) { return piece->uniqueID == uniqueID; });
  // -1 stands for no equipment and gives null even if a piece in the list carries that number.
  return uniqueID == -1 || found == equipmentList.end() ? nullptr : *found;
}

// ---- The server's items ----

void ServerSaveData::SetItemInfoList(std::span<ItemInfo* const> itemInfoList) {
  f_itemInfoDictionary.clear();
  // Only the pointers are kept, so the records must outlive this dictionary.
  for (ItemInfo* info : itemInfoList)
    if (info->serverUniqueID != -1) f_itemInfoDictionary.Add(info->serverUniqueID, info);
}

void ServerSaveData::SetServerGameMoney(int32_t serverUniqueID, int32_t num) {
  constexpr int32_t FREE_GAME_MONEY = 360300031, CHARGED_GAME_MONEY = 360300041;
  const int32_t ID = ConvertServerItemIDToGameItemID(serverUniqueID);
  if (ID == -1) return;
  // Amounts replace the old ones and are not added to them. Any known item that is neither kind of
  // coin is stored as a ticket.
  if (ID == CHARGED_GAME_MONEY) chargedGameMoney = num;
  else if (ID == FREE_GAME_MONEY) freeGameMoney = num;
  else gachaTicketDictionary[ID] = {ID, serverUniqueID, num};
}

int32_t ServerSaveData::ConvertServerItemIDToGameItemID(int32_t serverUniqueID) const {
  ItemInfo* const* info = f_itemInfoDictionary.Find(serverUniqueID);
  return info == nullptr ? -1 : (*info)->ID;
}

ServerSaveData& PlayerSave() { return *Work().serverSaveData; }

}  // namespace Orvane
