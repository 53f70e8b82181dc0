#pragma once
#include <array>

#include "partner/Setting.h"

namespace KvSystem {

/// Lower is weaker.
enum class DeviceSpecType : int32_t { NotSupported = 1, VeryLowSpec, LowSpec, NormalSpec };
std::span<const engine::EnumName> NamesOf(DeviceSpecType);

/// What makes a device weak.
class DeviceSetting : public Setting<DeviceSetting> {
 public:
  static constexpr const char* NAME = "DeviceSetting";
  static std::span<const engine::Field> Fields();

  /// Parts of model names.
  std::vector<std::string> notSupportedAndroidDevices, veryLowSpecAndroidDevices, lowSpecAndroidDevices;
  /// Below so many megabytes.
  int32_t notSupportedMemorySize = 400, veryLowSpecMemorySize = 700, lowSpecMemorySize = 1000;
  /// Below these versions of the operating system.
  std::string androidMinimumVersion = "2.3.0", androidVeryLowSpecVersion = "3.100.100", androidLowSpecVersion = "3.100.100";
  DeviceSpecType editorDeviceSpecType = DeviceSpecType::NormalSpec;
  std::string editorOSVersion = "6.0.1";

  /// The first version number in the system's description.
  static std::string GetOSVersion();
  /// A version that cannot be read counts as normal.
  static DeviceSpecType GetOSSpecType(const std::string& deviceVersionString);
  static DeviceSpecType GetDeviceNameSpecType();
  static DeviceSpecType GetMemorySpecType();

  /// Throws std::invalid_argument for anything but one to three numbers.
  static std::array<int32_t, 3> versionSpliter(std::string_view versionNumber);
  static bool checkVersion(const std::array<int32_t, 3>& deviceVer, const std::array<int32_t, 3>& thresholdVer) {
    return deviceVer >= thresholdVer;
  }
};

/// How strong this device is. Found out at the first use, which must be on the main thread; any thread may ask later.
class DeviceInfo {
 public:
  static constexpr bool Is64BitProcess = sizeof(void*) == 8;

  static KvSystem::DeviceSpecType DeviceSpecType() { return Get().deviceSpecType; }
  static const std::string& DeviceOSVersion() { return Get().deviceOSVersion; }
  static KvSystem::DeviceSpecType OSSpecType() { return Get().osSpecType; }
  static KvSystem::DeviceSpecType DeviceNameSpecType() { return Get().deviceNameSpecType; }
  static KvSystem::DeviceSpecType MemorySpecType() { return Get().memorySpecType; }

  static bool IsSupportedDevice() { return DeviceSpecType() > KvSystem::DeviceSpecType::NotSupported; }
  static bool IsVeryLowSpecDevice() { return DeviceSpecType() <= KvSystem::DeviceSpecType::VeryLowSpec; }
  static bool IsLowSpecDevice() { return DeviceSpecType() < KvSystem::DeviceSpecType::NormalSpec; }

 private:
  struct Values {
    Values();
    ~Values();
    std::string deviceOSVersion;
    KvSystem::DeviceSpecType osSpecType, deviceNameSpecType, memorySpecType, deviceSpecType;
  };
  static const Values& Get();
  static std::atomic<const Values*> f_values;
};

class DeviceInfoChecker {
 public:
  /// Seconds since the device started; -1 when it does not tell.
  static float GetDeviceUptime();
};

}  // namespace KvSystem
