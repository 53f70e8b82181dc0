#pragma once

#include "backend/data/Transaction.h"
#include "player/Entity.h"
#include "repository/RepositoryContext.h"

#include <array>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {
enum class SyncDataType : int32_t;
}

namespace Orvane::Network {

class PlayerData;

/// Carries one topic of what the player owns between the rows of its tables and the game's entities.
class PlayerDataClient {
 public:
  using Context = T3K::Repository::RepositoryContext;

  explicit PlayerDataClient(std::string name) : name(std::move(name)) {}
  virtual ~PlayerDataClient() = default;

  /// The member of `ServerSaveData` that it fills.
  virtual const void* Topic() const { return nullptr; }
  /// After a load: makes the entities anew.
  virtual void OnSync(Context& context) {}
  /// Takes the entities as they are now.
  virtual void EnterData() {}
  /// Since the last save, by what was entered.
  virtual bool HasChanged() const;
  /// Writes every entity that has changed into its row. False when one of them is not sound: nothing may be saved then.
  bool Update(PlayerData& driver, KvSystem::StorableDaoTransaction& transaction);

  const std::string name;
  /// What was in the last collection that was handed over.
  std::vector<std::shared_ptr<Entity>> entityList;

 protected:
  virtual void OnUpdateBegan(KvSystem::StorableDaoTransaction& transaction) {}
  virtual bool OnUpdate(KvSystem::StorableDaoTransaction& transaction, Entity& entity) { return false; }
  virtual void OnAllUpdated(KvSystem::StorableDaoTransaction& transaction) {}
};

/// Finds out which topics have changed, and sees to it that their rows arrive: what was registered with a save that was not
/// sent, or failed, goes along with the next. Whoever changes an entity need not tell anybody.
class PlayerData {
 public:
  PlayerData();
  ~PlayerData();

  /// Makes the entities of one part anew from the loaded tables.
  void SyncData(SyncDataType syncDataType);
  /// Saves look through all topics by themselves. This is for one that changes while others are written: with `updating` it
  /// joins the pass that runs already.
  template <class Topic>
  void Update(const Topic& topic, bool forced = false, bool updating = false) {
    UpdateTopic(&topic, forced, updating);
  }

  /// The tables that clients read and write, filled by the load of the player.
  std::shared_ptr<PlayerDataClient::Context> context;

  /// Once between two saves, unless `forced`.
  void AddRegister(PlayerDataClient* playerDataClient, bool forced, bool updating = false);
  /// Lets every client that has something new write into the transaction, after the rows that have yet to arrive.
  bool UpdateRegistar(KvSystem::StorableDaoTransaction& transaction);
  /// What would go out with the next save. That one will send it once more, since nobody hears whether it has arrived.
  void SendAtOnce();
  /// The same for some topics alone, such as `&ServerSaveData::teamDictionary` of the player, whatever else is half done.
  void SendAtOnce(std::initializer_list<const void*> topics);
  /// The backend has confirmed that save.
  void OnSaved(const KvSystem::StorableDaoTransaction& transaction);

  std::vector<PlayerDataClient*>& GetUpdatedRegisterList() { return f_updatedRegister; }
  /// Something has changed that must not be lost: until it has arrived, each save is sent.
  bool highSavePriorityUpdated = false;

 private:
  void UpdateTopic(const void* topic, bool forced, bool updating);
  PlayerDataClient& FindClient(const void* topic) const;
  void FindChanges();

  struct Unsent {
    std::shared_ptr<KvSystem::DaoEntry> row;
    const KvSystem::StorableDaoTransaction* transaction;
  };

  /// One list for each `SyncDataType`.
  const std::array<std::vector<std::unique_ptr<PlayerDataClient>>, 2> f_clients;
  /// The tables from which each part was made. While others are loaded, the player's things are not theirs: a save would take
  /// the difference for changes.
  std::array<std::shared_ptr<PlayerDataClient::Context>, 2> f_loaded;
  std::vector<PlayerDataClient*> f_registerList, f_updatedRegister;
  std::vector<Unsent> f_unsent;
};

}  // namespace Orvane::Network
