#pragma once

#include "backend/sdk/TalliskLibrary.h"

#include <memory>

namespace KvSystem {

/// The backend inside this program. Calls are answered one after the other, beside the game.
class LocalService final : public TalliskLibrary {
 public:
  /// Where players' things are kept: by default with the saves, in "backend.db". Several games may share a file, each with
  /// a save folder of its own. Before the first call.
  static void SetFile(std::string path);

  LocalService();
  ~LocalService() override;

  bool Initialize(const TalliskLogin& login) override {
    f_gameId = login.talliskGameId;
    return Prepare();
  }
  void SetCallbackReceiverName(std::string name) override;
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override;
  void CancelAPICall(int32_t callId) override;
  /// After the first call it names the file, too: players of another one are strangers, though they may have the same numbers.
  std::string GetConnectingGameId() const override;
  void SetActiveGameId(std::string gameId) override { f_gameId = std::move(gameId); }

 private:
  struct Desk;
  /// False while the save folder cannot be written.
  bool Prepare();

  const std::shared_ptr<Desk> f_desk;
  std::string f_gameId;
  int32_t f_lastCallId = 0;
};

}  // namespace KvSystem
