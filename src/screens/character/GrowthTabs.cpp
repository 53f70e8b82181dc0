/*
 * Shows the tabs between the growth screens and answers presses on them, both by going through
 * GROWTH_TABS.
 */
#include "screens/character/GrowthTabs.h"

#include "framework/WorkArea.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

void ShowGrowthTabs(MenuSprite& board, Home::Function own) {
  for (const auto& [button, function] : GROWTH_TABS) {
    // The player's own tab is shown in any case; the others need a home that can call them.
    board.SetShown(function == own || (Screens().home != nullptr && Home::HasScreen(function)), button);
    board.SetSwitchImageNo(function == own, button);
  }
}

bool OnGrowthTab(std::string_view buttonName, Home::Function own, int32_t characterID) {
  const auto* tab = std::ranges::find(GROWTH_TABS, buttonName, &GrowthTab::button);
  if (tab == std::end(GROWTH_TABS)) return false;
  // A press on the own tab leads nowhere, but still counts as handled.
  if (tab->function != own && Screens().home != nullptr) Screens().home->CallGrowth(tab->function, characterID);
  return true;
}

}  // namespace Orvane
