#pragma once

#include "backend/data/Transaction.h"
#include "framework/Task.h"
#include "repository/RepositoryContext.h"

#include <optional>

namespace T3K::PlayerData {
struct RegularlyUpdateEntry;
}

namespace Orvane::Network {

/// The heartbeat: every minute the backend is told that the player is there. Others read the time as the last login, and the
/// answers tell of newer data and of a new day while nothing else is saved. It runs beside the queue of requests, without
/// an icon or a dialog: what fails waits for the next time.
class PlayerDataRegularlyUpdate final : public Task {
 public:
  /// Ticks from one save to the next.
  static constexpr int32_t UPDATE_INTERVAL = 1800;

  /// That of the running `NetworkManager`, or null.
  static engine::Ref<PlayerDataRegularlyUpdate> Current();

  /// From now on, with a save at once. Does nothing when it runs already.
  void Run();
  /// Rests until the next `Run`.
  void Stop() { SetPhase(PHASE_NONE); }
  /// Saves at once, if it runs.
  void Update();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_NONE, PHASE_SYNC, PHASE_WAIT, PHASE_UPDATE };

  void Begin();
  void Connect();
  void OnSuccess();

  std::shared_ptr<T3K::Repository::RepositoryContext> f_context;
  /// Null until the table was loaded.
  std::shared_ptr<T3K::PlayerData::RegularlyUpdateEntry> f_row;
  std::optional<KvSystem::StorableDaoTransaction> f_transaction;
  /// The load or save under way.
  KvSystem::IFuture<> f_running;
  KvSystem::IFuture<KvSystem::SaveResult> f_saved;
  int32_t f_numRetries = 0;
};

}  // namespace Orvane::Network
