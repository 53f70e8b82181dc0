#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerData.h"

namespace Orvane {

namespace {

/// Owned or not: a second one changes nothing.
template <class E>
void Own(ServerSaveData::Dictionary<E>& owned, int32_t ID) {
  if (owned.Contains(ID)) return;
  const auto entity = std::make_shared<E>(ID);
  if constexpr (requires { entity->brandNew; }) entity->brandNew = true;
  owned.Add(ID, entity);
}

/// Every further copy is experience.
template <class E>
void AddStaff(ServerSaveData::Dictionary<E>& staff, int32_t ID, int32_t num, Define::ParamType expType) {
  const int32_t exp = Data::GetDefineParam(expType);
  if (const auto* owned = staff.Find(ID)) (*owned)->SetLimitBreakExp(engine::Wrap::Saturated((*owned)->limitBreakExp(), num * exp));
  else staff.Add(ID, std::make_shared<E>(ID, (num - 1) * exp));
}

int32_t MostOf(Define::ItemType type) {
  if (type == Define::ItemType::StrongEnemy) return Define::ITEM_STRONG_ENEMY_COIN_MAX;
  return type == Define::ItemType::Recycle ? Define::ITEM_RECYCLE_COIN_MAX : Define::ITEM_MAX;
}

void AddItem(ServerSaveData& player, int32_t ID, int32_t num) {
  const ItemInfo* info = Data::GetItemInfo(ID);
  const Define::ItemType type = info == nullptr ? Define::ItemType::Other : info->type;
  using enum Define::ItemType;
  if (type == Equipment || type == Boost || type == Ranking || type == Trophy || type == TrainingGround)
    throw std::logic_error("nothing keeps items of that kind yet");
  if (type == GachaTicket) return;  // the backend counts them
  auto& item = player.itemDictionary[ID];
  if (item == nullptr) item = std::make_shared<ItemEntity>(ID);
  item->num += std::min(num, std::max(MostOf(type) - item->num, 0));
}

}  // namespace

void Reward::Add(Route route, int32_t ID, int32_t num) {
  if (num < 1) return;
  ServerSaveData& player = *Work().serverSaveData;
  switch (GetType(ID)) {
    case Type::Coach: return AddStaff(player.coachDictionaey, ID, num, Define::ParamType::LimitBreakEXPOfCoach);
    case Type::Manager: return AddStaff(player.managerDictionaey, ID, num, Define::ParamType::LimitBreakEXPOfManager);
    case Type::Formation: return Own(player.formationDictionary, ID);
    case Type::HomeBackGround: return Own(player.homeBackGroundDictionary, ID);
    case Type::Diorama: return Own(player.dioramaDictionary, ID);
    case Type::Sticker: return Own(player.stickerDictionary, ID);
    case Type::Tactics: return Own(player.tacticsDictionary, ID);
    case Type::Stamp: return Own(player.stampDictionary, ID);
    case Type::Item: break;
    case Type::Character: throw std::logic_error("characters cannot be given yet");
    default: return;
  }
  switch (ID) {
    case Define::ITEM_ID_POINT: player.home->point += num; break;
    case Define::ITEM_ID_STAMINA: player.home->SetStamina(engine::Wrap::Saturated(player.home->stamina(), num)); break;
    case Define::ITEM_ID_FREE_GAME_MONEY:
    case Define::ITEM_ID_CHAGED_GAME_MONEY: break;  // the backend counts them
    default: AddItem(player, ID, num);
  }
}

void Reward::UpdatePlayerData() {
  const ServerSaveData& player = *Work().serverSaveData;
  Network::PlayerData& saved = Work().network->playerData();
  saved.Update(player.characterDictionary);
  saved.Update(player.coachDictionaey);
  saved.Update(player.formationDictionary);
  saved.Update(player.home);
  saved.Update(player.homeBackGroundDictionary);
  saved.Update(player.dioramaDictionary);
  saved.Update(player.itemDictionary);
  saved.Update(player.managerDictionaey);
  saved.Update(player.stickerDictionary);
  saved.Update(player.tacticsDictionary);
  saved.Update(player.stampDictionary);
  saved.Update(player.trophyDictionary);
  saved.Update(player.trainingGroundDictionary);
}

}  // namespace Orvane
