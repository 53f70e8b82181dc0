/*
 * Answers how much of a reward the player has, how much more fits and whether a cost can be paid.
 * FindHolding turns plainly counted things into a Holding with amount, maximum and setter; the
 * queries try that first and otherwise switch on the item type. Amounts are snapshots of
 * PlayerSave(), while the setters for items and events look their entity up again and create it if
 * needed. RewardRoom adds up several rewards and tests the running sum.
 */
#include "player/RewardHoldings.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/K4LocalNotification.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"

namespace Orvane {

namespace {

constexpr int32_t GACHA_TICKET_MAX = 999;
constexpr int32_t POINT_MAX = 99'999'999;

// Unknown items get None, so callers can compare the effect without a null check.
Define::ItemEffectType EffectOf(int32_t ID) {
  const ItemInfo* info = Data::GetItemInfo(ID);
  return info != nullptr ? info->itemEffectType : Define::ItemEffectType::None;
}

Holding HoldingOfItem(int32_t ID, int32_t max) {
  // Find leaves the dictionary alone, so asking about an item the player lacks does not create an
  // entry.
  const auto* item = PlayerSave().itemDictionary.Find(ID);
  return {.num = item != nullptr ? (*item)->num.value() : 0, .max = max, .set = [ID](int32_t num) {
            auto& entity = PlayerSave().itemDictionary[ID];
            if (entity == nullptr) entity = std::make_shared<ItemEntity>(ID);
            entity->num = num;
          }};
}

Holding HoldingOfRanking(int32_t ID) {
  const auto ranking = FindRanking(ID, false);
  if (EffectOf(ID) == Define::ItemEffectType::RankingStamina) {
    return {.num = ranking != nullptr ? ranking->GetStamina(true) : 0, .max = Define::RANKING_STAMINA_MAX,
            .set = [ID](int32_t num) {
              FindRanking(ID, true)->SetStamina(num, true);
              // Below the recovery limit there is still a refill to announce; at the limit or
              // above, the announcement is withdrawn.
              num < Define::HOME_STAMINA_AUTO_RECOVERY_MAX ? K4LocalNotification::EventTicketFilledNotification()
                                                           : K4LocalNotification::RemoveEventTicketFilledNotification();
            }};
  }
  // FindHolding lets only stamina and money items in, so this is a money item with known master
  // data, and its first parameter tells which money.
  const auto money = static_cast<RankingEntity::MoneyType>(Data::GetItemInfo(ID)->itemEffectTypeParam[0]);
  return {.num = ranking != nullptr ? ranking->GetMoney(money, true) : 0, .max = Define::RANKING_MONEY_MAX,
          .set = [ID, money](int32_t num) { FindRanking(ID, true)->SetMoney(money, num, true); }};
}

/// One entry a thing, whatever is said of numbers.
bool IsOwned(Reward::Type type, int32_t ID) {
  const ServerSaveData& player = PlayerSave();
  switch (type) {
    case Reward::Type::Character: return player.characterDictionary.Contains(ID);
    case Reward::Type::Coach: return player.coachDictionaey.Contains(ID);
    case Reward::Type::Manager: return player.managerDictionaey.Contains(ID);
    case Reward::Type::Formation: return player.formationDictionary.Contains(ID);
    case Reward::Type::HomeBackGround: return player.homeBackGroundDictionary.Contains(ID);
    case Reward::Type::Sticker: return player.stickerDictionary.Contains(ID);
    case Reward::Type::Tactics: return player.tacticsDictionary.Contains(ID);
    case Reward::Type::Stamp: return player.stampDictionary.Contains(ID);
    case Reward::Type::Diorama: return player.dioramaDictionary.Contains(ID);
    default: return false;
  }
}

// Callers check for the RankingCollection effect first, which also ensures that the item's master
// data exists. An event not yet met counts as not collected.
bool IsCollected(int32_t ID) {
  const auto ranking = FindRanking(ID, false);
  return ranking != nullptr && ranking->GetCollection(Data::GetItemInfo(ID)->itemEffectTypeParam[0], true) != 0;
}

int32_t NumEquipments(int32_t ID) {
  return static_cast<int32_t>(
      std::ranges::count_if(PlayerSave().equipmentList, [ID](const auto& piece) { return piece->ID() == ID; }));
}

}  // namespace

std::shared_ptr<RankingEntity> FindRanking(int32_t itemID, bool made) {
  const ItemInfo* info = Data::GetItemInfo(itemID);
  const int32_t rankingID = info != nullptr ? info->eventIDs[0] : -1;
  if (const auto* ranking = PlayerSave().rankingDictionary.Find(rankingID)) return *ranking;
  if (!made) return nullptr;
  // The new entity goes into the dictionary and to the caller as the same object, so changes to it
  // are kept.
  return PlayerSave().rankingDictionary[rankingID] = std::make_shared<RankingEntity>(rankingID);
}

TrainingGroundEntity& GetTrainingGround(int32_t itemID) {
  // A reference into the dictionary, so the new entity is stored there too. Asking for the
  // remaining challenges is enough to create one.
  auto& ground = PlayerSave().trainingGroundDictionary[itemID];
  if (ground == nullptr) ground = std::make_shared<TrainingGroundEntity>(itemID);
  return *ground;
}

std::optional<Holding> FindHolding(int32_t ID) {
  using ItemType = Reward::ItemType;
  switch (Reward::GetItemType(ID)) {
    case ItemType::Point:
      return Holding{PlayerSave().home->point, POINT_MAX, [](int32_t num) { PlayerSave().home->point = num; }};
    case ItemType::Stamina:
      return Holding{PlayerSave().home->stamina(), Define::HOME_STAMINA_MAX, [](int32_t num) {
        PlayerSave().home->SetStamina(num);
        num < Define::HOME_STAMINA_AUTO_RECOVERY_MAX ? K4LocalNotification::BallFilledNotification()
                                                     : K4LocalNotification::CancelBallNotification();
      }};
    // The null setter makes AddItem skip the amount, Take refuse it and IsHeldByBackend answer
    // true.
    case ItemType::FreeGameMoney: return Holding{PlayerSave().freeGameMoney, POINT_MAX, nullptr};
    case ItemType::ChargedGameMoney: return Holding{PlayerSave().chargedGameMoney, POINT_MAX, nullptr};
    case ItemType::GachaTicket: {
      const auto* ticket = PlayerSave().gachaTicketDictionary.Find(ID);
      // An absent ticket is still a holding, with 0 held, no room and no setter, so it too counts
      // as held by the backend.
      return ticket != nullptr ? Holding{ticket->num, GACHA_TICKET_MAX, nullptr} : Holding{};
    }
    case ItemType::Other: return HoldingOfItem(ID, Define::ITEM_MAX);
    case ItemType::StrongEnemy: return HoldingOfItem(ID, Define::ITEM_STRONG_ENEMY_COIN_MAX);
    case ItemType::Recycle: return HoldingOfItem(ID, Define::ITEM_RECYCLE_COIN_MAX);
    case ItemType::TrainingGround:
      // Coins are counted like items. Challenges have a free and a paid part, so they get no
      // holding and callers handle them in their own switch.
      if (EffectOf(ID) != Define::ItemEffectType::TrainingGroundCoin) return std::nullopt;
      return HoldingOfItem(ID, Define::ITEM_TRAINING_GROUND_COIN_MAX);
    case ItemType::Ranking:
      if (EffectOf(ID) != Define::ItemEffectType::RankingStamina && EffectOf(ID) != Define::ItemEffectType::RankingMoney)
        return std::nullopt;
      return HoldingOfRanking(ID);
    default: return std::nullopt;
  }
}

int32_t Reward::TrophyIDToRankingID(int32_t trophyID) {
  const auto& rankings = Data::GetRankingInfoList();
  const auto found = std::ranges::find(rankings, trophyID, [](const RankingInfo* ranking) { return ranking->trophyID; });
  return found != rankings.end() ? (*found)->ID : -1;
}

std::shared_ptr<TrophyEntity> Reward::GetTrophyEntity(int32_t trophyID) {
  // The stadium trophy has a fixed key; others are stored under the ID of the ranking whose
  // trophyID matches. No match gives -1, which skips the lookup and answers null.
  const int32_t key =
      trophyID == Define::ITEM_ID_STADIUM_TROPHY ? TrophyEntity::STADIUM_COMMON_ID : TrophyIDToRankingID(trophyID);
  const auto* trophy = key != -1 ? PlayerSave().trophyDictionary.Find(key) : nullptr;
  return trophy != nullptr ? *trophy : nullptr;
}

int32_t Reward::GetNumPossessions(int32_t ID) {
  if (const auto holding = FindHolding(ID)) return holding->num;
  switch (GetItemType(ID)) {
    // Not an item: one entry stands for the thing, however many copies were granted.
    case ItemType::None: return IsOwned(GetType(ID), ID) ? 1 : 0;
    case ItemType::Equipment: return NumEquipments(ID);
    case ItemType::Trophy: {
      const auto trophy = GetTrophyEntity(ID);
      return trophy != nullptr ? trophy->num.value() : 0;
    }
    case ItemType::TrainingGround:
      return EffectOf(ID) == Define::ItemEffectType::TrainingGroundStamina ? GetTrainingGround(ID).remainingChallenges() : 0;
    case ItemType::Ranking: return EffectOf(ID) == Define::ItemEffectType::RankingCollection && IsCollected(ID) ? 1 : 0;
    default: return 0;
  }
}

bool Reward::IsHeldByBackend(int32_t ID) {
  const auto holding = FindHolding(ID);
  return holding && holding->set == nullptr;
}

int32_t Reward::GetCanAddCount(int32_t ID, int32_t num) {
  if (const auto holding = FindHolding(ID)) return std::min(num, holding->room());
  // Held amounts above the maximum give 0, not a negative room. For num 5, 497 of 500 gives 3 and
  // 510 of 500 gives 0.
  const auto room = [num](int32_t held, int32_t max) { return std::min(num, std::max(max - held, 0)); };
  switch (GetItemType(ID)) {
    case ItemType::None: {
      const Type type = GetType(ID);
      // Further copies become experience or other items or change nothing, so no limit applies.
      // The two types that Add does not grant get 0.
      return type == Type::CharacterBase || type == Type::None ? 0 : num;
    }
    case ItemType::BoostItem: return num;
    // All pieces together.
    case ItemType::Equipment: return room(static_cast<int32_t>(PlayerSave().equipmentList.size()), Define::EQUIPMENT_MAX);
    case ItemType::Trophy: {
      const auto trophy = GetTrophyEntity(ID);
      return trophy != nullptr ? std::max(Define::TROPHY_MAX - trophy->num, 0) : 0;
    }
    case ItemType::TrainingGround:
      if (EffectOf(ID) != Define::ItemEffectType::TrainingGroundStamina) return 0;
      // Free challenges take no room: the limit is on the paid ones.
      return room(GetTrainingGround(ID).paidChallenges,
                  Data::GetDefineParam(Define::ParamType::TrainingGroundChallengeMaxPurchases));
    case ItemType::Ranking: return EffectOf(ID) == Define::ItemEffectType::RankingCollection && !IsCollected(ID) ? 1 : 0;
    default: return 0;
  }
}

bool RewardRoom::Take(int32_t ID, int64_t num) {
  // All pieces of equipment share one room.
  int64_t& taken = f_taken[Reward::GetItemType(ID) == Reward::ItemType::Equipment ? 0 : ID];
  // Asks for everything let in so far plus the new amount. With room for 5, taking 3 passes,
  // another 3 makes 6 and is refused, and 2 then still fits, since a refusal leaves the sum at 3.
  const int64_t total = taken + num;
  // The sum is compared in 64 bits before it is narrowed, or a large one could turn into a small
  // or negative number.
  if (total > INT32_MAX || !Reward::CanAdd(ID, static_cast<int32_t>(total))) return false;
  taken = total;
  return true;
}

bool Reward::CanConsume(int32_t ID, int32_t num) {
  if (const auto holding = FindHolding(ID)) return holding->num >= num;
  switch (GetItemType(ID)) {
    case ItemType::Equipment: return std::ssize(PlayerSave().equipmentList) >= num;
    case ItemType::Ranking: return GetNumPossessions(ID) > 0;
    // The entity is checked as well, since a missing one counts as 0 and would pass for num 0.
    case ItemType::Trophy: return GetTrophyEntity(ID) != nullptr && GetNumPossessions(ID) >= num;
    case ItemType::TrainingGround:
      return EffectOf(ID) == Define::ItemEffectType::TrainingGroundStamina && GetNumPossessions(ID) >= num;
    default: return false;
  }
}

}  // namespace Orvane
