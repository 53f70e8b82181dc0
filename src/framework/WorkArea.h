#pragma once

#include "engine/Ref.h"

#include <memory>
#include <vector>

namespace Orvane {

class MenuSprite;

/// Where the parts of the game find one another, and what they share while it runs. A soft restart begins with a new one.
class WorkArea {
 public:
  // Every menu sprite in order of creation, those that have stood on a front layer, and those that are hidden for a while.
  // Ended ones leave a gap.
  std::vector<engine::Ref<MenuSprite>> menuSpriteList, frontMenuSpriteList, tempHideMenuSpriteList;
};

/// The work area of the running world.
WorkArea& Work();
/// Forgets everything that the old one held.
void RenewWork();

}  // namespace Orvane
