/*
 * A small state machine, stepped by OnUpdate, loads the table until that succeeds, then stamps row
 * 0 with the current time and saves it at intervals. A working phase starts its future in its
 * first tick, polls it in later ones and ends in OnSuccess or in the waiting phase. The load leads
 * into a save, the save into waiting, and after the interval f_row decides whether to save or to
 * load again.
 */
#include "repository/PlayerDataRegularlyUpdate.h"

#include "backend/requests/NetworkManager.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "repository/PlayerTables.h"

namespace Orvane::Network {

using namespace KvSystem;
using T3K::PlayerData::RegularlyUpdateEntry;
using T3K::Repository::RepositoryContext;

namespace {

// Counts repeats, not tries: with 2, a request goes out at most three times before the phase falls
// back to waiting.
constexpr int32_t RETRY_MAX = 2;

struct Running {
  engine::Ref<PlayerDataRegularlyUpdate> heartbeat;
};

/// It failed on the way: the same may succeed at once.
bool IsWorthATry(const std::exception_ptr& error) {
  // A future that ended badly without an exception gives no ground for a repeat.
  if (!error) return false;
  bool lost = HandleError<OperationTimeoutException>(error, [](const auto&) {});
  HandleError<TalliskException>(error, [&](const TalliskException& refusal) {
    using enum TalliskErrorId;
    lost = refusal.ErrorId == INTERNAL_SERVER_ERROR || refusal.ErrorId == NETWORK_ERROR ||
           refusal.ErrorId == INTERNAL_CLIENT_ERROR || refusal.ErrorId == SESSION_NOT_FOUND;
  });
  return lost;
}

}  // namespace

engine::Ref<PlayerDataRegularlyUpdate> PlayerDataRegularlyUpdate::Current() {
  return GameState<Running>().heartbeat;
}

void PlayerDataRegularlyUpdate::OnAwake() {
  GameState<Running>().heartbeat = this;
  SetName("PlayerDataRegularlyUpdate");
  SetPauseMask(Define::PAUSE_MASK_NETWORK);
}

void PlayerDataRegularlyUpdate::Run() {
  if (GetPhase() == PHASE_NONE) SetPhase(f_row == nullptr ? PHASE_SYNC : PHASE_UPDATE);
}

void PlayerDataRegularlyUpdate::Update() {
  // Ignored until the row is there, since Begin writes through f_row and a finished load leads to
  // a save anyway.
  if (f_row != nullptr && GetPhase() != PHASE_NONE) SetPhase(PHASE_UPDATE, true);
}

void PlayerDataRegularlyUpdate::OnUpdate() {
  const int32_t phase = GetPhase();
  if (phase == PHASE_NONE) return;
  if (phase == PHASE_WAIT) {
    if (GetPhaseTime() > UPDATE_INTERVAL) SetPhase(f_row != nullptr ? PHASE_UPDATE : PHASE_SYNC);
    return;
  }
  if (GetPhaseTime() == 0) return Begin();
  if (!f_running->IsCompleted()) return;
  if (f_running->IsRanToCompletion()) return OnSuccess();
  if (f_numRetries >= RETRY_MAX || !IsWorthATry(f_running->Exception())) return SetPhase(PHASE_WAIT);
  f_numRetries++;
  Connect();
}

void PlayerDataRegularlyUpdate::Begin() {
  f_numRetries = 0;
  if (GetPhase() == PHASE_UPDATE) {
    f_row->updateDate = Work().GetUnixTime();
    f_row->updateDateText = Date::UnixTimeToString(f_row->updateDate, Date::DEFAULT_TIME_TEXT);
    f_transaction.emplace();
    f_transaction->Register(f_row);
  }
  Connect();
}

void PlayerDataRegularlyUpdate::Connect() {
  if (GetPhase() == PHASE_UPDATE) {
    // A repeat commits the same transaction, so the row keeps the time that Begin stamped.
    f_running = f_saved = f_transaction->Commit();
  } else {
    f_context = std::make_shared<RepositoryContext>(RepositoryContext::Group::Heartbeat);
    f_running = f_context->LoadAll();
  }
}

void PlayerDataRegularlyUpdate::OnSuccess() {
  if (GetPhase() == PHASE_UPDATE) {
    if (Work().network) Work().network->AnalyzeRevision(f_saved->Result());
    return SetPhase(PHASE_WAIT);
  }
  auto& table = f_context->Table<T3K::PlayerData::RegularlyUpdate>();
  f_row = table.GetEntry(0);
  if (f_row == nullptr) {
    // Gives a player without row 0 a new one, so that f_row is set from here on and later rounds
    // skip the load.
    f_row = std::make_shared<RegularlyUpdateEntry>();
    table.InsertEntry(f_row, false);
  }
  SetPhase(PHASE_UPDATE);
}

}  // namespace Orvane::Network
