#pragma once

#include "backend/sdk/TalliskError.h"
#include "backend/sdk/TalliskManager.h"
#include "engine/Scene.h"
#include "engine/World.h"

#include <optional>
#include <string>
#include <vector>

/// The way to the backend. Calls, or only the answers, can be lost on it: both fail as on a phone without a connection.
class PhoneLine final : public KvSystem::TalliskLibrary {
 public:
  bool Initialize(const KvSystem::TalliskLogin& login) override { return f_backend->Initialize(login); }
  void SetCallbackReceiverName(std::string name) override {
    f_receiver = name;
    f_backend->SetCallbackReceiverName(std::move(name));
  }
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override {
    KvSystem::TalliskManager* manager = KvSystem::TalliskManager::Instance();
    if (delay == 0 || manager == nullptr) return Carry(entry, callbackId, json);
    // It goes on when the game begins anew: what was sent is sent.
    manager->StartRoutine([](PhoneLine* line, std::string entry, int32_t callbackId, std::string json) -> engine::Routine {
      for (int32_t frame = 0; frame < line->delay; ++frame) co_yield engine::Wait::Frame();
      line->Carry(entry, callbackId, json);
    }(this, std::string(entry), callbackId, json));
    return 0;
  }
  void CancelAPICall(int32_t callId) override { f_backend->CancelAPICall(callId); }
  std::string GetConnectingGameId() const override { return f_backend->GetConnectingGameId(); }
  void SetActiveGameId(std::string gameId) override { f_backend->SetActiveGameId(std::move(gameId)); }
  void Begin() override { f_backend->Begin(); }
  void Advance() override { f_backend->Advance(); }
  std::string GetRelayUrl() const override { return f_backend->GetRelayUrl(); }
  void Pause() override { f_backend->Pause(); }
  void Resume() override { f_backend->Resume(); }
  void Finish() override { f_backend->Finish(); }

  /// What the names of those hold that fail; empty for all calls.
  std::optional<std::string> lost;
  /// The backend does what they say, and only its answers are lost.
  bool arrives = false;
  /// Nobody is served, whatever he asks for: what is said to everybody meanwhile. Accounts are another house's.
  std::optional<std::string> maintenance;
  /// Frames that each call is on its way, as on a phone far from the backend.
  int32_t delay = 0;
  /// Names of all that were sent.
  std::vector<std::string> calls;

 private:
  int32_t Carry(std::string_view entry, int32_t callbackId, const std::string& json) {
    calls.push_back(std::string(entry));
    if (lost && entry.find(*lost) != entry.npos) {
      if (arrives) f_backend->Call(entry, 0, json);
      return Fail(callbackId, ErrorReply(KvSystem::TalliskError::UNREADABLE_REPLY, KvSystem::TalliskErrorId::NETWORK_ERROR));
    }
    if (!maintenance || entry.starts_with("Q7iD")) return f_backend->Call(entry, callbackId, json);
    engine::Json detail;
    detail.Set("description", *maintenance);
    return Fail(callbackId, ErrorReply(503, KvSystem::TalliskErrorId::APPLICATION_UNDER_MAINTENANCE, detail));
  }
  int32_t Fail(int32_t callbackId, const std::string& failure) {
    if (callbackId != 0)
      engine::World::Current().scene().SendText(f_receiver, "NotifyOnError", std::to_string(callbackId) + ":" + failure);
    return 0;
  }

  const std::unique_ptr<KvSystem::TalliskLibrary> f_backend = KvSystem::TalliskLibrary::Make();
  std::string f_receiver;
};
