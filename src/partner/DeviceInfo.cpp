/*
 * Rates the device by system version, model name and memory, and takes the weakest of the three
 * ratings. Values works this out from the current Device and the DeviceSetting thresholds, then
 * publishes itself in f_values, where Get() looks first.
 */
#include "partner/DeviceInfo.h"

#include "engine/Device.h"
#include "engine/Text.h"

namespace KvSystem {

using enum DeviceSpecType;

std::span<const engine::EnumName> NamesOf(DeviceSpecType) {
  static constexpr engine::EnumName names[] = {
      {"NotSupported", 1}, {"VeryLowSpec", 2}, {"LowSpec", 3}, {"NormalSpec", 4}};
  return names;
}

std::span<const engine::Field> DeviceSetting::Fields() {
  static const engine::Field fields[] = {
      FIELD(DeviceSetting, notSupportedAndroidDevices), FIELD(DeviceSetting, veryLowSpecAndroidDevices),
      FIELD(DeviceSetting, lowSpecAndroidDevices),      FIELD(DeviceSetting, notSupportedMemorySize),
      FIELD(DeviceSetting, veryLowSpecMemorySize),      FIELD(DeviceSetting, lowSpecMemorySize),
      FIELD(DeviceSetting, androidMinimumVersion),      FIELD(DeviceSetting, androidVeryLowSpecVersion),
      FIELD(DeviceSetting, androidLowSpecVersion),      FIELD(DeviceSetting, editorDeviceSpecType),
      FIELD(DeviceSetting, editorOSVersion)};
  return fields;
}

std::string DeviceSetting::GetOSVersion() {
  static constexpr std::string_view VERSION_CHARACTERS = "0123456789.";
  const std::string& system = engine::Device::Current().operatingSystem;
  // With no digit or dot, start becomes the length, and substr() answers an empty string instead
  // of throwing. "Android OS 13 / API-33" gives "13".
  const size_t start = std::min(system.find_first_of(VERSION_CHARACTERS), system.size());
  return system.substr(start, system.find_first_not_of(VERSION_CHARACTERS, start) - start);
}

DeviceSpecType DeviceSetting::GetOSSpecType(const std::string& deviceVersionString) {
  std::array<int32_t, 3> version;
  // Only the device's own version is forgiven; an unreadable threshold below throws on to the
  // caller.
  try {
    version = versionSpliter(deviceVersionString);
  } catch (const std::invalid_argument&) {
    return NormalSpec;
  }
  const auto& setting = Instance();
  // Goes from the weakest class up. With the default thresholds, 3.0 passes 2.3.0 but not
  // 3.100.100 and is VeryLowSpec.
  if (!checkVersion(version, versionSpliter(setting.androidMinimumVersion))) return NotSupported;
  if (!checkVersion(version, versionSpliter(setting.androidVeryLowSpecVersion))) return VeryLowSpec;
  return checkVersion(version, versionSpliter(setting.androidLowSpecVersion)) ? NormalSpec : LowSpec;
}

DeviceSpecType DeviceSetting::GetDeviceNameSpecType() {
  const std::string& model = engine::Device::Current().model;
  // A part may stand anywhere in the model name, and case counts. An empty part would match every
  // model.
  const auto listed = [&](const std::vector<std::string>& devices) {
    return std::ranges::any_of(devices, [&](const auto& part) { return model.find(part) != model.npos; });
  };
  const auto& setting = Instance();
  if (listed(setting.notSupportedAndroidDevices)) return NotSupported;
  if (listed(setting.veryLowSpecAndroidDevices)) return VeryLowSpec;
  return listed(setting.lowSpecAndroidDevices) ? LowSpec : NormalSpec;
}

DeviceSpecType DeviceSetting::GetMemorySpecType() {
  const int32_t memory = engine::Device::Current().memorySize;
  const auto& setting = Instance();
  // The limits themselves belong to the stronger class: by default 699 is VeryLowSpec and 700 is
  // LowSpec.
  if (memory < setting.notSupportedMemorySize) return NotSupported;
  if (memory < setting.veryLowSpecMemorySize) return VeryLowSpec;
  return memory < setting.lowSpecMemorySize ? LowSpec : NormalSpec;
}

std::array<int32_t, 3> DeviceSetting::versionSpliter(std::string_view versionNumber) {
  // Numbers left out stay 0, so "6" equals 6.0.0.
  std::array<int32_t, 3> version{};
  const auto parts = engine::Split(versionNumber, ".");
  bool valid = parts.size() <= version.size();
  for (size_t i = 0; valid && i < parts.size(); ++i) {
    const char* end = parts[i].data() + parts[i].size();
    const auto [stop, error] = std::from_chars(parts[i].data(), end, version[i]);
    // The whole part must be used up: "4a" is refused although from_chars reads the 4.
    valid = error == std::errc() && stop == end;
  }
  if (!valid) throw std::invalid_argument("No version number: " + std::string(versionNumber));
  return version;
}

std::atomic<const DeviceInfo::Values*> DeviceInfo::f_values = nullptr;

// Members are set in the order of their declaration: the version before its rating, the minimum
// after the three it compares. Weaker classes have smaller numbers, so std::min finds the weakest.
// The pointer is published last, when all of them are filled.
DeviceInfo::Values::Values()
    : deviceOSVersion(DeviceSetting::GetOSVersion()),
      osSpecType(DeviceSetting::GetOSSpecType(deviceOSVersion)),
      deviceNameSpecType(DeviceSetting::GetDeviceNameSpecType()),
      memorySpecType(DeviceSetting::GetMemorySpecType()),
      deviceSpecType(std::min({osSpecType, deviceNameSpecType, memorySpecType})) {
  f_values = this;
}

// Keeps Get() from handing out values that no longer exist.
DeviceInfo::Values::~Values() { f_values = nullptr; }

const DeviceInfo::Values& DeviceInfo::Get() {
  const Values* values = f_values;
  return values ? *values : engine::World::Current().State<Values>();
}

float DeviceInfoChecker::GetDeviceUptime() { return std::max(engine::World::Current().clock().uptimeSeconds(), -1.0f); }

}  // namespace KvSystem
