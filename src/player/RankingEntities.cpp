/*
 * Holds what the player has in an event and leads each access to shared goods to the entity that
 * keeps them. The getters and setters for money, stamina and collected items hand the item's ID to
 * Owner, which finds the entity through the item's first event. Owners are found on first use and
 * live in the ranking dictionary of the save data, so an access can add an entity there.
 */
#include "player/RankingEntities.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ServerSaveData.h"

namespace Orvane {

RankingEntity::RankingEntity(int32_t ID) : StaminaRecovery(this, 104, STAMINA_RECOVERY_MAX) {
  SetID(ID);
  // The factor is widened first, so the product is reckoned in 64 bits: 5 in the master data
  // becomes 300. Without master data the time stays as the base class has set it.
  if (f_info != nullptr) staminaRecoveryTime = int64_t{60} * f_info->staminaRecoveryTime;
}

void RankingEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetRankingInfo(ID);
}

/// An item belongs to the first of its events; one without events, to whoever asks.
std::shared_ptr<RankingEntity> RankingEntity::Owner(Shared shared, int32_t itemID, bool parentRefer) {
  // Works only on an entity that a shared pointer already holds, because it may answer with
  // itself.
  if (!parentRefer) return shared_from_this();
  // A weak pointer does not keep an entity alive that the save data has dropped. Once it has
  // expired, the search below runs again.
  std::weak_ptr<RankingEntity>& known = f_owners[shared];
  if (auto owner = known.lock()) return owner;
  const ItemInfo* item = Data::GetItemInfo(itemID);
  // Without master data of its own the event asks for item -1. An item that is unknown, its own,
  // or tied to something that is no ranking stays here, and this answer is not remembered.
  if (item == nullptr || item->eventIDs[0] == f_ID || Data::GetRankingInfo(item->eventIDs[0]) == nullptr)
    return shared_from_this();
  auto& entry = Work().serverSaveData->rankingDictionary[item->eventIDs[0]];
  if (entry == nullptr) entry = std::make_shared<RankingEntity>(item->eventIDs[0]);
  known = entry;
  return entry;
}

std::shared_ptr<RankingEntity> RankingEntity::StaminaOwner(bool parentRefer) {
  return Owner(Shared::Stamina, f_info == nullptr ? -1 : f_info->staminaID, parentRefer);
}

int32_t RankingEntity::GetMoney(MoneyType moneyType, bool parentRefer) {
  return Owner(Shared::Money, f_info == nullptr ? -1 : f_info->moneyIDs[moneyType], parentRefer)->monies[+moneyType];
}

void RankingEntity::SetMoney(MoneyType moneyType, int32_t money, bool parentRefer) {
  Owner(Shared::Money, f_info == nullptr ? -1 : f_info->moneyIDs[moneyType], parentRefer)->monies[+moneyType] = money;
}

// Reading and writing take the same parentRefer, so the sum goes back to the entity it came from.
void RankingEntity::AddMoney(MoneyType moneyType, int32_t money, bool parentRefer) {
  SetMoney(moneyType, engine::Wrap::Saturated(GetMoney(moneyType, parentRefer), money), parentRefer);
}

void RankingEntity::SetStamina(int32_t stamina, bool parentRefer) {
  StaminaOwner(parentRefer)->Set(stamina, Work().GetUnixTime());
}

int32_t RankingEntity::GetCollection(int32_t index, bool parentRefer) {
  return Owner(Shared::Collection, f_info == nullptr ? -1 : f_info->collectionIDs.at(index), parentRefer)->collections[index];
}

void RankingEntity::SetCollection(int32_t index, int32_t value, bool parentRefer) {
  Owner(Shared::Collection, f_info == nullptr ? -1 : f_info->collectionIDs.at(index), parentRefer)->collections[index] = value;
}

// Money, stamina, collected items and the number of bosses won stay as they are.
void RankingEntity::Reset() {
  for (TrackedInt& GP : bossCharacterGPs) GP = 0;
  bossBattleOccurredDate = freeBossBattleOccurredDate = 0;
  lastUpdatedScore = 0;
  for (TrackedInt& word : flags) word = 0;
}

ScoreAttackEntity::ScoreAttackEntity(int32_t ID) { SetID(ID); }

void ScoreAttackEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetScoreAttackInfo(ID);
}

}  // namespace Orvane
