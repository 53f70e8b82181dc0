#include "framework/WorkArea.h"

#include "assets/AssetListSaveData.h"
#include "engine/World.h"
#include "framework/Device.h"
#include "framework/GameTime.h"
#include "player/File.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
struct Holder {
  std::unique_ptr<WorkArea> work = std::make_unique<WorkArea>();
};
}  // namespace

WorkArea::WorkArea() : assetListSaveData(std::make_shared<AssetListSaveData>()) {}

int64_t WorkArea::GetUnixTime() const { return gameUnixTime; }
float WorkArea::GetFreeSpaceOfStorage() const { return Device::GetFreeSpaceOfStorage(File::GetCurrentDirectory()); }

void WorkArea::DisableDeviceScreenAutoSleep(int32_t flag) {
  f_deviceScreenAutoSleepFlags |= 1u << (flag & 31);
  Device::DisableScreenAutoSleep();
}

void WorkArea::EnableDeviceScreenAutoSleep(int32_t flag) {
  f_deviceScreenAutoSleepFlags &= ~(1u << (flag & 31));
  if (f_deviceScreenAutoSleepFlags == 0) Device::EnableScreenAutoSleep();
}

WorkArea& Work() { return *engine::World::Current().State<Holder>().work; }
void RenewWork() { engine::World::Current().State<Holder>().work = std::make_unique<WorkArea>(); }

}  // namespace Orvane
