#pragma once

#include "backend/sdk/TalliskLibrary.h"
#include "partner/Setting.h"

namespace KvSystem {

struct TalliskMockSetting : Setting<TalliskMockSetting> {
  static constexpr const char* NAME = "TalliskMockSetting";
  static std::span<const engine::Field> Fields();

  int32_t latency = 0;  ///< seconds before each answer
  float failRate = 0;   ///< of calls, 0 to 1
  std::string debugMasterVersion = "100", debugAssetVersion = "000101010000";
};

/// Takes the backend's place while `TransactionSetting::useTallisk` is off: it keeps whole tables in plain files, which are
/// easy to read and to change. Everything but loads and plain saves is refused.
class MockServer final : public TalliskLibrary {
 public:
  bool Initialize(const std::string& gameId) override;
  void SetCallbackReceiverName(std::string name) override { f_receiver = std::move(name); }
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override;
  std::string GetConnectingGameId() const override { return f_gameId; }

  /// Back to the tables that came with the game.
  static void ClearSavedPlayerData();

 private:
  std::string f_receiver, f_gameId;
};

}  // namespace KvSystem
