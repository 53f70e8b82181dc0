/*
 * Loads the player's data through its clients and gathers what has changed into transactions.
 * `SyncData` lets the clients of one part read their rows. For a save, `UpdateRegistar` finds the
 * clients with changes and has them write their rows, which stay in `f_unsent` until `OnSaved`
 * names their transaction. Rows that were not confirmed go along with the next save.
 */
#include "repository/PlayerData.h"

#include "framework/WorkArea.h"
#include "match/play/Playing.h"
#include "player/ServerSaveData.h"
#include "repository/PublishedTeams.h"

#include <algorithm>

namespace Orvane::Network {

using KvSystem::StorableDaoTransaction;

bool PlayerDataClient::HasChanged() const {
  return std::ranges::any_of(entityList, [](const auto& entity) { return entity != nullptr && entity->GetNumDiffrences() > 0; });
}

bool PlayerDataClient::Update(PlayerData& driver, StorableDaoTransaction& transaction) {
  OnUpdateBegan(transaction);
  // Writing one may hand over others, which wait for the next save.
  const size_t num = entityList.size();
  // The smaller of both sizes counts, since the list may also be rebuilt meanwhile: from 5 to 7 it
  // still ends at 5, from 5 to 3 it ends at 3.
  for (size_t i = 0; i < std::min(num, entityList.size()); i++) {
    // A pointer of its own keeps the entity alive should `OnUpdate` rebuild the list.
    const std::shared_ptr<Entity> entity = entityList[i];
    if (entity == nullptr || entity->GetNumDiffrences() <= 0) continue;
    if (entity->GetNumDiffrences(Entity::SavePriority::High) > 0) driver.highSavePriorityUpdated = true;
    if (!OnUpdate(transaction, *entity)) return false;
  }
  OnAllUpdated(transaction);
  return true;
}

// The order must match the values of `SyncDataType`, which serve as the index.
PlayerData::PlayerData() : f_clients{MakeImportantClients(), MakeCommonClients()} {}
PlayerData::~PlayerData() = default;

void PlayerData::SyncData(SyncDataType syncDataType) {
  ServerSaveData& player = *Work().serverSaveData;
  player.BeginLoad();
  for (const auto& client : f_clients[static_cast<size_t>(syncDataType)]) client->OnSync(*context);
  player.EndLoad();
  // The common part follows the important one.
  f_loaded = {context, syncDataType == SyncDataType::Common ? context : nullptr};
  if (syncDataType != SyncDataType::Common) return;
  // What characters give each other, once all are there.
  for (const auto& [ID, character] : player.characterDictionary) {
    character->UpdateKizunaCorrectionOfKizunaPartner();
    character->SetPowerUpBoardDictionary(player.boardDictionary);
  }
  player.UpdatePowerUpBoardCorrection();
  Playing().opponent = CreateNetworkPlayer();
}

PlayerDataClient& PlayerData::FindClient(const void* topic) const {
  for (const auto& part : f_clients) {
    const auto found = std::ranges::find_if(part, [topic](const auto& client) { return client->Topic() == topic; });
    if (found != part.end()) return **found;
  }
  throw std::logic_error("nobody saves this part of the player's data");
}

void PlayerData::UpdateTopic(const void* topic, bool forced, bool updating) {
  PlayerDataClient& client = FindClient(topic);
  client.EnterData();
  AddRegister(&client, forced, updating);
}

void PlayerData::AddRegister(PlayerDataClient* playerDataClient, bool forced, bool updating) {
  if (!forced && std::ranges::find(f_registerList, playerDataClient) != f_registerList.end()) return;
  (updating ? f_updatedRegister : f_registerList).push_back(playerDataClient);
}

void PlayerData::FindChanges() {
  for (size_t part = 0; part < f_clients.size(); ++part) {
    // After an important load the mark of the common part is null, so leftovers of the former data
    // are not saved into the new context.
    if (context == nullptr || f_loaded[part] != context) continue;
    for (const auto& client : f_clients[part]) {
      client->EnterData();
      if (client->HasChanged()) AddRegister(client.get(), false);
    }
  }
}

bool PlayerData::UpdateRegistar(StorableDaoTransaction& transaction) {
  FindChanges();
  for (const Unsent& unsent : f_unsent)
    if (unsent.row->Parent() != nullptr) transaction.Register(unsent.row);
  f_updatedRegister.insert(f_updatedRegister.end(), f_registerList.begin(), f_registerList.end());
  f_registerList.clear();
  bool sound = true;
  // A client may add another to the pass.
  for (size_t i = 0; sound && i < f_updatedRegister.size(); i++) sound = f_updatedRegister[i]->Update(*this, transaction);
  // The transaction now holds the old rows and the new ones. A row that save B has taken over from
  // save A is marked with B, so a late success of A does not drop it.
  f_unsent.clear();
  for (const auto& row : transaction.Entries()) f_unsent.push_back({row, &transaction});
  return sound;
}

void PlayerData::SendAtOnce() {
  StorableDaoTransaction transaction;
  if (UpdateRegistar(transaction) && highSavePriorityUpdated) transaction.Send();
  // The transaction ends with this function, and a later one could lie at the same address and be
  // taken for it in `OnSaved`.
  for (Unsent& unsent : f_unsent) unsent.transaction = nullptr;
}

void PlayerData::SendAtOnce(std::initializer_list<const void*> topics) {
  StorableDaoTransaction transaction;
  for (const void* topic : topics) {
    PlayerDataClient& client = FindClient(topic);
    client.EnterData();
    if (!client.Update(*this, transaction)) return;
  }
  // Without a transaction no `OnSaved` can drop these rows, so the next ordinary save repeats
  // them.
  for (const auto& row : transaction.Entries()) f_unsent.push_back({row, nullptr});
  transaction.Send();
}

void PlayerData::OnSaved(const StorableDaoTransaction& transaction) {
  // Rows that another save has taken up since may have changed again.
  std::erase_if(f_unsent, [&](const Unsent& unsent) { return unsent.transaction == &transaction; });
  // While rows are still waiting, the urgency stays, so that `SendAtOnce` sends them.
  if (f_unsent.empty()) highSavePriorityUpdated = false;
  f_updatedRegister.clear();
}

}  // namespace Orvane::Network
