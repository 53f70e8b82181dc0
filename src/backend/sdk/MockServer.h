#pragma once

#include "backend/data/Operations.h"
#include "backend/sdk/TalliskLibrary.h"
#include "partner/Setting.h"

namespace KvSystem {

struct TalliskMockSetting : Setting<TalliskMockSetting> {
  static constexpr const char* NAME = "TalliskMockSetting";
  static std::span<const engine::Field> Fields();

  int32_t latency = 0;  ///< seconds before each answer
  float failRate = 0;   ///< of calls, 0 to 1
  /// What the files tell as the newest data; empty, nothing. All other answers come from the backend and tell its own, and
  /// whatever differs starts the game anew, again and again. For the same reason the files do not tell the time.
  std::string debugMasterVersion, debugAssetVersion;
};

/// Stands before the backend while `TransactionSetting::useTallisk` is off: it keeps whole tables in plain files, which are
/// easy to read and to change. All else goes through, also what is done in one step with a save.
class MockServer final : public TalliskLibrary {
 public:
  explicit MockServer(std::unique_ptr<TalliskLibrary> backend) : f_backend(std::move(backend)) {}

  bool Initialize(const TalliskLogin& login) override { return f_backend->Initialize(login); }
  void SetCallbackReceiverName(std::string name) override;
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override;
  void CancelAPICall(int32_t callId) override { f_backend->CancelAPICall(callId); }
  std::string GetConnectingGameId() const override { return f_backend->GetConnectingGameId(); }
  void SetActiveGameId(std::string gameId) override { f_backend->SetActiveGameId(std::move(gameId)); }
  void Begin() override { f_backend->Begin(); }
  void Advance() override { f_backend->Advance(); }
  std::string GetRelayUrl() const override { return f_backend->GetRelayUrl(); }
  void Pause() override { f_backend->Pause(); }
  void Resume() override { f_backend->Resume(); }
  void Finish() override { f_backend->Finish(); }

  // What only these files answer
  /// The revision of the assets that the settings name.
  static TalliskCall GetVersion();
  /// Whatever lies at an address, in place of an answer of the backend.
  static TalliskCall ServerApi(const std::string& url);

  /// Back to the tables that came with the game.
  static void ClearSavedPlayerData();

 private:
  /// The tables are saved once the backend has done the rest.
  void CallAndSave(std::string_view entry, int32_t callbackId, const std::string& json);

  const std::unique_ptr<TalliskLibrary> f_backend;
  std::string f_receiver;
  bool f_passing = false;
};

// Lists of assets that no backend has published yet: both read the file at a local address.
using MockTalliskGetAssetList = Domain::TalliskOperation<Response::AssetList, &MockServer::ServerApi>;
using MockTalliskGetAssetBaseUrl = MockTalliskGetAssetList;

}  // namespace KvSystem
