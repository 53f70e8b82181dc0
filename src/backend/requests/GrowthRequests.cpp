#include "backend/requests/GrowthRequests.h"

#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "repository/PlayerData.h"

#include <map>

namespace Orvane::Network::Connector {

std::optional<StrengtheningAmounts> CharacterStrengthen::Check(const CharacterEntity* character) {
  const auto refuse = [this](ErrorCode code) { return SetError(code), std::nullopt; };
  if (character == nullptr || f_materials.empty()) return refuse(TalliskErrorId::ILLEGAL_ARGUMENT);
  const StrengtheningAmounts reached = GetStrengthening(*character), limits = GetStrengtheningLimits(*character);
  StrengtheningAmounts gains{};
  std::map<int32_t, int64_t> taken;
  for (const auto& [itemID, num] : f_materials) {
    const ItemInfo* item = Data::GetItemInfo(itemID);
    if (item == nullptr || num < 1 || !CanStrengthen(*character, *item)) return refuse(TalliskErrorId::ILLEGAL_ARGUMENT);
    const auto type = static_cast<size_t>(GetStrengthenType(item->itemEffectType));
    // It would be thrown away.
    if (reached[type] >= limits[type]) return refuse(TalliskErrorId::ILLEGAL_ARGUMENT);
    if (!item->CanUse(startConnectTime) || num > Reward::GetNumPossessions(itemID) - taken[itemID])
      return refuse(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
    taken[itemID] += num;
    gains[type] += num * item->itemEffectTypeParam[0];
  }
  return gains;
}

void CharacterStrengthen::OnStartConnect() {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(f_characterID);
  const std::optional<StrengtheningAmounts> gains = Check(character.get());
  if (!gains) return;
  for (const auto& [itemID, num] : f_materials) {
    const auto count = static_cast<int32_t>(num);
    Reward::Consume(Reward::Route::CharacterStrengthening, itemID, count);
    const auto type = static_cast<int32_t>(GetStrengthenType(Data::GetItemInfo(itemID)->itemEffectType));
    // The same order, but for experience, which comes last.
    RecordManager::RecordStrengthen(f_characterID, type == 0 ? Define::CharacterParameterType::Exp : static_cast<Define::CharacterParameterType>(type - 1), count);
  }
  AddStrengthening(*character, *gains);
  RecordManager::RecordLevelUPCharacter(character->level());
  RecordManager::UpdatePlayerData();
  Reward::UpdatePlayerData();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

void LevelCapRelease::OnStartConnect() {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(f_characterID);
  const LevelCapInfo* step = character != nullptr ? GetLevelCapRelease(*character) : nullptr;
  if (step == nullptr) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  // The item has to be there, and stays.
  if (step->itemID != -1 && Reward::GetNumPossessions(step->itemID) < step->itemNum) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
  if (Reward::GetNumPossessions(Define::ITEM_ID_POINT) < step->money) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_POINT));
  Reward::Consume(Reward::Route::GameResult, Define::ITEM_ID_POINT, step->money);
  character->IncreaseLevelCap(character->levelCap() + 1, Reward::Route::GameResult, true);
  RecordManager::RecordCharacterLevelCapBreak();
  RecordManager::UpdatePlayerData();
  Reward::UpdatePlayerData();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

}  // namespace Orvane::Network::Connector
