#pragma once

#include "ui/Tips.h"

namespace Orvane {

struct AreaInfo;

/// On the way to a place of the map: the box in which its board lies. The lid is off where the player has been.
class StoryTips final : public Tips {
 public:
  explicit StoryTips(int32_t areaNo);

  void OnLoad() override;
  void OnLoaded() override;

 private:
  const AreaInfo* f_areaInfo;
};

}  // namespace Orvane
