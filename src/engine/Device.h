#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Vector.h"

namespace engine {

/// How the device is held and moved. A desktop lies still and has no gyroscope.
struct MotionSensors {
  bool supported = false, enabled = false;
  Vector3 acceleration, userAcceleration, rotationRate, gravity;
  Quaternion attitude;
};

/// What the device shows by itself at its time, whether the game runs or not.
struct LocalNotification {
  std::string message, sound;
  int32_t interval = -1;   ///< -1 once; 0 year, 1 month, 2 day, 3 hour, 4 minute
  int64_t dueUtcTicks = 0;
};

struct NotificationChannel {
  std::string ID, name, description;
  bool important = false;
};

/// The typing of a player into a text that the game lends out. In a window the keys write; without one the player
/// agrees to what is there, or to what `Device::typed` holds.
struct ScreenKeyboard {
  std::string text;
  bool numberPad = false, multiline = false;
  bool visible = true, done = false, cancelled = false;
  bool hidesLine = false;  ///< the game shows the text itself
  std::string asked;       ///< stands before the text, and is no part of it
  bool masked = false;     ///< the text is secret

  void Deactivate() { visible = false; }
};

/// The phone that the game believes to run on: what it is, and what it can be asked to do. Each fact is a switch for
/// tests. One for each world; main thread only.
class Device {
 public:
  enum class Network : int32_t { None = -1, Carrier = 0, Local = 1 };
  enum class Action : int32_t { CopyText, KeepAwake, AllowSleep, OpenAddress, OpenSettings, Share, ScanFile };

  struct Address {
    bool isV6 = false;
    std::string text, interface, type;
  };

  Device();
  static Device& Current();

  /// The back key and the relay exist on phones only, so a desktop passes for one.
  std::string platform = "Android";
  std::string operatingSystem = "Android OS 12 / API-31 (desktop)";
  int32_t systemLevel = 31;
  std::string model = "Desktop";
  std::string language = "Japanese";
  int32_t memorySize = 0;  ///< MB
  float dpi = 160;
  int32_t batteryLevel = 100;
  int32_t batteryStatus = 2;  ///< 0 charging, 1 not charging, 2 full
  Network network = Network::Local;
  std::vector<std::string> installedPackages;
  std::string picturesFolder;
  /// The name by which notifications from outside find this device.
  std::string pushToken = "desktop";

  /// What `FreeStorage` answers instead of the truth. At 50 or less the game saves nothing.
  std::optional<float> freeStorage;
  /// What is free on the disk that holds the path, in MB (2^20 bytes); 0 when there is none.
  float FreeStorage(const std::string& path) const;
  int64_t usedMemory() const;  ///< bytes
  std::vector<Address> addresses() const;

  /// Permissions are asked for in front of the game, which pauses and resumes around the question.
  bool HasPermission(std::string_view name) const;
  void AskPermissions(std::vector<std::string> names);
  bool grantsPermissions = true;  ///< the player's answer
  /// It can be asked for as often as it was refused: say what it is for.
  bool ShouldExplainPermission(std::string_view name) const { return !HasPermission(name); }

  MotionSensors sensors;

  /// The last of its kind is kept; `onAction` really does it where there is a window.
  void Do(Action action, std::string text = {});
  const std::string* Done(Action action) const;  ///< the text it was last done with, null if never
  std::function<void(Action action, const std::string& text)> onAction;

  std::shared_ptr<ScreenKeyboard> OpenKeyboard(std::string text, bool numberPad = false, bool multiline = false);
  const std::shared_ptr<ScreenKeyboard>& keyboard() const { return f_keyboard; }  ///< the last one opened, or null
  bool hasKeys = false;  ///< a window writes into the keyboard
  std::optional<std::string> typed;

  /// The notifications that wait, by their number.
  std::map<int32_t, LocalNotification> notifications;
  /// The player can mute each kind.
  std::vector<NotificationChannel> notificationChannels;

 private:
  std::vector<std::pair<Action, std::string>> f_done;
  std::shared_ptr<ScreenKeyboard> f_keyboard;
};

}  // namespace engine
