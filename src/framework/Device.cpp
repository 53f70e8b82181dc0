#include "framework/Device.h"

#include <malloc.h>

#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/World.h"
#include "framework/Mathf.h"

namespace Orvane {

namespace {
engine::Device& Phone() { return engine::Device::Current(); }
}  // namespace

Device::OperationSystem Device::GetOperationSystem() {
  constexpr std::pair<std::string_view, OperationSystem> SYSTEMS[] = {{"Windows", OperationSystem::Windows},
                                                                      {"Mac", OperationSystem::Mac},
                                                                      {"Android", OperationSystem::Android},
                                                                      {"iPhone", OperationSystem::iOS}};
  for (const auto& [name, system] : SYSTEMS)
    if (Phone().operatingSystem.find(name) != std::string::npos) return system;
  return OperationSystem::Unknown;
}

std::string Device::GetModelName() { return Phone().model; }
std::string Device::GetGraphicsDeviceName() { return std::string(engine::Drawing::Current().deviceName()); }
std::string Device::GetSystemLanguage() { return Phone().language; }

int32_t Device::GetSystemMemorySize() { return Phone().memorySize; }
float Device::GetUsedMemorySize() { return Mathf::ByteToMByte(Phone().usedMemory()); }
int64_t Device::GetMonoUsedSize() { return static_cast<int64_t>(mallinfo2().uordblks); }
int64_t Device::GetMonoHeapSize() { return static_cast<int64_t>(mallinfo2().arena); }
void Device::StartGarbageCollection() { malloc_trim(0); }

int32_t Device::GetBatteryLevel() { return Phone().batteryLevel; }
Device::BatteryStatus Device::GetBatteryStatus() {
  const int32_t status = Phone().batteryStatus;
  return status >= 0 && status <= 2 ? BatteryStatus(status) : BatteryStatus::Unknown;
}

Device::NetworkConnectMode Device::GetNetworkConnectMode() { return NetworkConnectMode(static_cast<int32_t>(Phone().network)); }

std::optional<std::vector<std::string>> Device::GetIPAddressList(AddressFamily addressFamily, bool includedDetails) {
  const bool wantsV6 = addressFamily == AddressFamily::IPv6;
  std::vector<std::string> list;
  for (const auto& address : Phone().addresses()) {
    if (address.isV6 != wantsV6) continue;
    list.push_back(address.text);
    if (includedDetails && !wantsV6) list.back() += "<" + address.interface + " " + address.type + ">";
  }
  if (wantsV6 && list.empty()) return std::nullopt;
  return list;
}

std::string Device::GetIPAddress(AddressFamily addressFamily) {
  const auto list = GetIPAddressList(addressFamily);
  return list && !list->empty() ? list->back() : std::string();
}

float Device::GetFreeSpaceOfStorage(const std::string& storagePath) { return Phone().FreeStorage(storagePath); }

void Device::CopyClipboard(const std::string& copyText) { Phone().Do(engine::Device::Action::CopyText, copyText); }
void Device::EnableScreenAutoSleep() { Phone().Do(engine::Device::Action::AllowSleep); }
void Device::DisableScreenAutoSleep() { Phone().Do(engine::Device::Action::KeepAwake); }
void Device::GoToSettings() { Phone().Do(engine::Device::Action::OpenSettings); }

bool Device::CheckInstalledPackage(std::string_view packageName) {
  const auto& packages = Phone().installedPackages;
  return std::ranges::find(packages, packageName) != packages.end();
}

void Device::SetTimeScale(float time) { engine::World::Current().clock().timeScale = time; }
float Device::GetTimeScale() { return engine::World::Current().clock().timeScale; }
void Device::QuitApplication() { engine::World::Current().Quit(); }

}  // namespace Orvane
