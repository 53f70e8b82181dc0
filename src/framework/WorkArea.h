#pragma once

#include "engine/Ref.h"

#include <memory>
#include <string>
#include <vector>

namespace Orvane {

class AssetBundleDownloader;
class AssetBundleManager;
class AssetListSaveData;
class MenuSprite;

/// Where the parts of the game find one another, and what they share while it runs. A soft restart begins with a new one.
class WorkArea {
 public:
  WorkArea();

  // Every menu sprite in order of creation, those that have stood on a front layer, and those that are hidden for a while.
  // Ended ones leave a gap.
  std::vector<engine::Ref<MenuSprite>> menuSpriteList, frontMenuSpriteList, tempHideMenuSpriteList;

  /// Of the downloaded content that this build wants.
  std::string assetVersion;
  engine::Ref<AssetBundleManager> assetBundle;
  engine::Ref<AssetBundleDownloader> assetDownloader;
  const std::shared_ptr<AssetListSaveData> assetListSaveData;

  /// The game clock in Unix seconds.
  int64_t GetUnixTime() const;
  /// Megabytes.
  float GetFreeSpaceOfStorage() const;
  // The screen stays on while any reason holds. Each has a number; the game uses 1, 2 and 4.
  void DisableDeviceScreenAutoSleep(int32_t flag);
  void EnableDeviceScreenAutoSleep(int32_t flag);

 private:
  uint32_t f_deviceScreenAutoSleepFlags = 0;
};

/// The work area of the running world.
WorkArea& Work();
/// Forgets everything that the old one held.
void RenewWork();

}  // namespace Orvane
