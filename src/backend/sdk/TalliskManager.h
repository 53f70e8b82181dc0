#pragma once

#include "backend/sdk/TalliskCall.h"
#include "backend/sdk/TalliskLibrary.h"
#include "engine/Scene.h"
#include "partner/Setting.h"

#include <deque>

namespace KvSystem {

/// A player for tests, and the device that logs him in.
struct DeviceTokenPair {
  static std::span<const engine::Field> Fields();

  std::string device, token;
  int32_t playerId = 0;
};

struct TalliskLoginSetting : Setting<TalliskLoginSetting>, TalliskLogin {
  static constexpr const char* NAME = "TalliskLoginSetting";
  static std::span<const engine::Field> Fields();

  /// One of the games that players have. All others are for those who make it.
  bool IsProductGameID() const;

  void AddDeviceTokenPair(DeviceTokenPair pair) { deviceTokenPairList.push_back(std::move(pair)); }
  /// Every one of that device and token, whoever plays there.
  void RemoveDeviceTokenPair(const DeviceTokenPair& pair);

  /// Who has logged in last, by a `TalliskLoginJob`.
  int32_t playerId = 0;
  // For tools that play as somebody else. The tokens themselves lie in the file.
  std::string tokenFilePath = "Assets/Tallisk/Tokens.json", token, device;
  std::vector<DeviceTokenPair> deviceTokenPairList;
};

namespace TalliskSystem {
inline constexpr const char* sdkVersionNumber = "1.84.0";

/// What the backend says of the game that it serves.
std::string GetConnectingGameId();
void SetActiveGameId(std::string gameId);
}  // namespace TalliskSystem

/// Takes the backend's answers on a scene object of its own and hands them to whoever called, one in each frame, so that a
/// burst of them never costs a frame. It also tells the backend of pauses and of the end.
class TalliskManager : public engine::Component {
 public:
  DECLARE_CLASS()

  /// Before the first call. Does nothing when the connection stands already.
  static void CreateInstance();
  /// Null before that.
  static TalliskManager* Instance();

  void HandleText(std::string_view method, std::string_view text) override;
  void HandleFrame() override;
  void HandlePause(bool paused) override;
  void HandleQuit() override;

 private:
  std::deque<std::function<void()>> f_replies;
};

}  // namespace KvSystem
