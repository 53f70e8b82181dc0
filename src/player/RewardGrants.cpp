/*
 * Puts rewards into the player's save data and takes costs out of it. Reward::Add picks a helper
 * by type, the helper changes entities reached through PlayerSave(), and TellOfGrant then reports
 * the grant; Reward::Consume works the same way through Take. For items both ask FindHolding first
 * and switch on the item type when it answers nothing. Character copies without a use become other
 * items, which go out by Mail and are returned to the caller.
 */
#include "analytics/HadoopLog.h"
#include "engine/Wrap.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/Item.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"

namespace Orvane {

namespace {

/// Copies of a higher rarity that a character can keep.
constexpr int32_t STOCK_MAX = 10;

/// Owned or not: a second one changes nothing.
template <class E>
void Own(ServerSaveData::Dictionary<E>& owned, int32_t ID) {
  // An entry that exists is left as it is, so a repeated reward does not raise brandNew again.
  if (owned.Contains(ID)) return;
  const auto entity = std::make_shared<E>(ID);
  if constexpr (requires { entity->brandNew; }) entity->brandNew = true;
  owned.Add(ID, entity);
}

/// Every further copy is experience.
template <class E>
void AddStaff(ServerSaveData::Dictionary<E>& staff, int32_t ID, int32_t num, Define::ParamType expType) {
  const int32_t exp = Data::GetDefineParam(expType);
  // The first copy creates the entry and is not counted as experience. With 100 experience a copy,
  // three copies give a new entry 200 and an existing one 300 more.
  if (const auto* owned = staff.Find(ID))
    (*owned)->SetLimitBreakExp(engine::Wrap::Saturated((*owned)->limitBreakExp(), num * exp));
  else staff.Add(ID, std::make_shared<E>(ID, (num - 1) * exp));
}

Define::Rarity RarityOf(const CharacterInfo& copy) { return static_cast<Define::Rarity>(copy.rarity); }

/// What a copy is worth that its character has no use for.
void Convert(const CharacterInfo& copy, Reward::Route route, Reward::ConvertedItems& converted) {
  const RarityInfo* rarity = Data::GetRarityInfo(RarityOf(copy));
  if (rarity == nullptr) return;
  for (const auto& item : rarity->limitBreakMaxConvertItems) {
    if (item.ID == -1) continue;
    // The items are not added to the holdings here: the mail carries them, and the list tells the
    // caller of Add what was sent.
    converted.push_back({item.ID, item.num});
    Mail::CreateCharacterLimitBreakMaxConvertedItem(item.ID, item.num, route);
  }
}

// The player has each character once. A better copy waits for the next rank, any other makes the character stronger.
void AddCopy(const CharacterInfo& copy, Reward::Route route, int32_t eventID, Reward::ConvertedItems& converted) {
  const auto* found = PlayerSave().characterDictionary.Find(copy.baseID);
  if (found == nullptr) {
    const auto character = std::make_shared<CharacterEntity>(
        copy.baseID, CharacterGrowth{.rarity = copy.rarity, .specialMoveIDs = copy.specialMoveIDs},
        CharacterEntity::PlayerDataType::Mine);
    character->latestAcquisitionDate = Work().GetUnixTime();
    character->provisionalContractEventID = eventID;
    if (eventID != -1) HadoopLog::Add(HadoopLogType::ProvisionalContract, {copy.baseID});
    return PlayerSave().AddCharacter(character);
  }
  CharacterEntity& character = **found;
  // Who was on trial until now is the player's own.
  if (eventID == -1) character.provisionalContractEventID = -1;
  if (RarityOf(copy) > character.rarity()) {
    character.latestAcquisitionDate = Work().GetUnixTime();
    const auto stock = character.GetStock(RarityOf(copy));
    // With 9 in stock the copy becomes the tenth; with 10 it falls through to Convert. It does not
    // turn into experience, as that branch is for copies of the same or a lower rarity.
    if (stock == nullptr || stock->num < STOCK_MAX) return character.AddStock(copy.ID, 1);
  } else if (character.limitBreakExp() != character.maxLimitBreakExp()) {
    // The amount depends on the rarity of the copy, not on that of the character. At the maximum
    // this branch is skipped and the copy is converted.
    return character.AddLimitBreakExp(Data::GetLimitBreakExpTableInfo(0)->requiredExp[RarityOf(copy)], route, true);
  }
  Convert(copy, route, converted);
}

void AddEquipment(int32_t ID, int32_t num) {
  const EquipmentInfo* info = Data::GetEquipmentInfo(ID);
  if (info == nullptr) return;
  // The count is fixed before the loop, since GetCanAddCount looks at the list that is growing.
  // With room for 3 and num 5, three pieces are added and two are dropped.
  for (int32_t i = Reward::GetCanAddCount(ID, num); i > 0; --i)
    PlayerSave().equipmentList.push_back(std::make_shared<EquipmentEntity>(ID, 0, -1));
  if (PlayerSave().equipmentRecord == nullptr) return;
  auto& kinds = PlayerSave().equipmentRecord->maxHaveKinds[info->equipmentType];
  if (!kinds.Contains(ID))
    kinds.Add(ID, std::make_shared<EquipmentRecordEntity::Equipment>(PlayerSave().equipmentRecord.get(), ID));
}

void AddTrophies(int32_t ID, int32_t num) {
  const auto trophy = Reward::GetTrophyEntity(ID);
  if (trophy == nullptr) return;
  trophy->num = engine::Wrap::Saturated(trophy->num.value(), num);
  if (ID != Define::ITEM_ID_STADIUM_TROPHY || PlayerSave().teamRecord == nullptr) return;
  TrackedInt& most = PlayerSave().teamRecord->maxTrophies;
  // Keeps the highest count reached. With a record of 120, going from 110 to 115 leaves it and
  // going on to 125 raises it; ConsumeTrophies does not lower it.
  if (trophy->num > most) most = trophy->num.value();
}

void AddChallenges(int32_t ID, int32_t num, Reward::Route route) {
  if (Data::GetItemInfo(ID)->itemEffectType != Define::ItemEffectType::TrainingGroundStamina) return;
  const int32_t room = Reward::GetCanAddCount(ID, num);
  TrainingGroundEntity& ground = GetTrainingGround(ID);
  // The initial grant replaces the free challenges, so repeating it does not pile them up, whereas
  // other routes add to the paid ones.
  if (route == Reward::Route::TrainingGroundChallengeInit) ground.freeChallenges = room;
  else ground.paidChallenges += room;
}

void AddItem(int32_t ID, int32_t num, Reward::Route route) {
  // An event begins with tickets of its own.
  if (Reward::GetItemType(ID) == Reward::ItemType::Ranking) FindRanking(ID, true);
  // Has to come after the event's entity exists. Without one the holding would read 0 and set
  // would overwrite the starting tickets: with 5 of them and 3 granted, the result is 8 instead of
  // 3.
  if (const auto holding = FindHolding(ID)) {
    // Room is 0 at or above the maximum, so a grant does not lower what is held: 990 of 999 plus
    // 20 gives 999. With a null setter nothing changes here.
    if (holding->set != nullptr) holding->set(holding->num + std::min(num, holding->room()));
    return;
  }
  switch (Reward::GetItemType(ID)) {
    case Reward::ItemType::Equipment: return AddEquipment(ID, num);
    case Reward::ItemType::Trophy: return AddTrophies(ID, num);
    case Reward::ItemType::TrainingGround: return AddChallenges(ID, num, route);
    case Reward::ItemType::Ranking:
      if (const ItemInfo* info = Data::GetItemInfo(ID); info->itemEffectType == Define::ItemEffectType::RankingCollection)
        FindRanking(ID, true)->SetCollection(info->itemEffectTypeParam[0], 1, true);
      return;
    case Reward::ItemType::BoostItem: return Item::Use(ID);
    default: return;
  }
}

void TellOfGrant(Reward::Route route, int32_t ID, int32_t num) {
  if (HadoopLog::Current() == nullptr || Reward::IsHeldByBackend(ID)) return;
  // It is used at once, and once alone.
  const bool boost = Reward::GetItemType(ID) == Reward::ItemType::BoostItem;
  // Read after the grant, so it is the new total. Boosts and rewards that are not items count as
  // 1.
  const int32_t total = Reward::GetType(ID) == Reward::Type::Item && !boost ? Reward::GetNumPossessions(ID) : 1;
  HadoopLog::Add(HadoopLog::LogType::ItemGet, {ID, boost ? 1 : num, total, static_cast<int32_t>(route)});
  if (boost) HadoopLog::Add(HadoopLog::LogType::ItemConsume, {ID, 1, 0, static_cast<int32_t>(route)});
}

}  // namespace

// Amounts below 1 and types without a case return an empty list and are not logged. Only the
// character branch can fill the list.
Reward::ConvertedItems Reward::Add(Route route, int32_t ID, int32_t num, int32_t eventID) {
  ConvertedItems converted;
  if (num < 1) return converted;
  ServerSaveData& player = PlayerSave();
  switch (GetType(ID)) {
    case Type::Character:
      // One copy at a time, because each changes what the next one meets: the first may create the
      // character, later ones add experience up to the maximum and are then converted.
      if (const CharacterInfo* copy = Data::GetCharacterInfo(ID, CharacterInfoType::Definition))
        for (int32_t i = 0; i < num; ++i) AddCopy(*copy, route, eventID, converted);
      break;
    case Type::Coach: AddStaff(player.coachDictionaey, ID, num, Define::ParamType::LimitBreakEXPOfCoach); break;
    case Type::Manager: AddStaff(player.managerDictionaey, ID, num, Define::ParamType::LimitBreakEXPOfManager); break;
    case Type::Formation: Own(player.formationDictionary, ID); break;
    case Type::HomeBackGround: Own(player.homeBackGroundDictionary, ID); break;
    case Type::Diorama: Own(player.dioramaDictionary, ID); break;
    case Type::Sticker: Own(player.stickerDictionary, ID); break;
    case Type::Tactics: Own(player.tacticsDictionary, ID); break;
    case Type::Stamp: Own(player.stampDictionary, ID); break;
    case Type::Item: AddItem(ID, num, route); break;
    default: return converted;
  }
  TellOfGrant(route, ID, num);
  return converted;
}

// Costs

namespace {

bool ConsumeEquipment(int64_t uniqueID) {
  auto& pieces = PlayerSave().equipmentList;
  const auto found = std::ranges::find_if(pieces, [uniqueID](const auto& piece) { return piece->uniqueID == uniqueID; });
  if (found == pieces.end()) return false;
  pieces.erase(found);
  return true;
}

// Nobody falls out of some classes.
bool ConsumeTrophies(int32_t ID, int32_t num) {
  const auto trophy = Reward::GetTrophyEntity(ID);
  if (trophy == nullptr) return false;
  int32_t left = trophy->num - num;
  const ClassInfo* present = Data::GetClassInfoByNumTrophy(trophy->num);
  // The floor comes from the class held before the loss. With trophyNumMin 400, losing 50 from 430
  // leaves 400, and the call still succeeds.
  if (present != nullptr && present->downStopped) left = std::max(left, present->trophyNumMin);
  trophy->num = left;
  return true;
}

// Those that were paid for go first.
bool ConsumeChallenges(int32_t ID, int32_t num) {
  if (!Reward::CanConsume(ID, num)) return false;
  TrainingGroundEntity& ground = GetTrainingGround(ID);
  const int32_t paid = std::min(ground.paidChallenges.value(), num);
  ground.paidChallenges += -paid;
  // The added value is zero or negative. With 2 paid and 3 free, taking 4 uses both paid ones and
  // adds 2 - 4 = -2 to the free ones, leaving 1.
  ground.freeChallenges += paid - num;
  return true;
}

bool Take(int32_t ID, int32_t num, int64_t uniqueID) {
  if (const auto holding = FindHolding(ID)) {
    // Refuses a count that has no setter and an amount larger than what is held, before anything
    // is touched.
    if (holding->set == nullptr || holding->num < num) return false;
    holding->set(holding->num - num);
    return true;
  }
  using ItemType = Reward::ItemType;
  switch (Reward::GetItemType(ID)) {
    case ItemType::Equipment: return ConsumeEquipment(uniqueID);
    case ItemType::Trophy: return ConsumeTrophies(ID, num);
    case ItemType::TrainingGround: return ConsumeChallenges(ID, num);
    case ItemType::Ranking:
      // A collection is owned or not, so it is taken whole whatever num is.
      if (!Reward::CanConsume(ID, num)) return false;
      FindRanking(ID, true)->SetCollection(Data::GetItemInfo(ID)->itemEffectTypeParam[0], 0, true);
      return true;
    default: return false;
  }
}

}  // namespace

bool Reward::Consume(Route route, int32_t ID, int32_t num, int64_t uniqueID) {
  // Take comes before the log entry, so a failed attempt leaves no entry and the logged
  // possessions are what remains.
  if (num <= 0 || !Take(ID, num, uniqueID)) return false;
  HadoopLog::Add(HadoopLog::LogType::ItemConsume, {ID, num, GetNumPossessions(ID), static_cast<int32_t>(route)});
  return true;
}

}  // namespace Orvane
