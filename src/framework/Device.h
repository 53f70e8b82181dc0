#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// What the game asks of the phone. Main thread only.
struct Device {
  enum class OperationSystem : int32_t { Unknown, Windows, Mac, Android, iOS };
  enum class BatteryStatus : int32_t { Unknown = -1, Charging, NotCharging, Full };
  enum class NetworkConnectMode : int32_t { Offline = -1, Carrier, Wifi };
  enum class AddressFamily : int32_t { IPv4, IPv6 };

  static OperationSystem GetOperationSystem();
  static std::string GetModelName();
  static std::string GetGraphicsDeviceName();
  static std::string GetSystemLanguage();
  static bool GetSupportsComputeShaders() { return false; }

  // Memory: megabytes where the name says size, else bytes.
  static int32_t GetSystemMemorySize();
  static float GetUsedMemorySize();
  static int64_t GetMonoUsedSize();
  static int64_t GetMonoHeapSize();
  static int64_t GetTotalAllocatedMemory() { return GetMonoUsedSize(); }
  static int64_t GetTotalReservedMemory() { return GetMonoHeapSize(); }
  /// Gives free memory back to the system: after a match, a map or a film.
  static void StartGarbageCollection();

  static int32_t GetBatteryLevel();
  static BatteryStatus GetBatteryStatus();

  static bool IsNetworkConnecting() { return GetNetworkConnectMode() != NetworkConnectMode::Offline; }
  static NetworkConnectMode GetNetworkConnectMode();
  /// Nothing when the system has no such addresses. Details follow in angle brackets, for IPv4 only.
  static std::optional<std::vector<std::string>> GetIPAddressList(AddressFamily addressFamily, bool includedDetails = false);
  /// The last one, or an empty text.
  static std::string GetIPAddress(AddressFamily addressFamily);

  /// Megabytes free where the path lies. At 50 or less nothing is saved.
  static float GetFreeSpaceOfStorage(const std::string& storagePath);

  static void CopyClipboard(const std::string& copyText);
  static void EnableScreenAutoSleep();
  static void DisableScreenAutoSleep();
  static void GoToSettings();
  static bool CheckInstalledPackage(std::string_view packageName);
  static bool IsMusicPlaying() { return false; }
  static void SetTimeScale(float time);
  static float GetTimeScale();
  static void QuitApplication();
};

}  // namespace Orvane
