#pragma once

#include "screens/home/Home.h"

namespace Orvane {

class MenuSprite;

/// The screens in which a character grows lead to each other by the same tabs.
struct GrowthTab {
  std::string_view button;
  Home::Function function;
};
inline constexpr GrowthTab GROWTH_TABS[] = {
    {"button_tab_0", Home::Function::Strengthen},  {"button_tab_1", Home::Function::Skill},
    {"button_tab_2", Home::Function::SpecialMove}, {"button_tab_3", Home::Function::LimitBreak},
    {"button_tab_4", Home::Function::Rankup},      {"button_tab_5", Home::Function::Kizuna}};

/// `own` is where the player is.
void ShowGrowthTabs(MenuSprite& board, Home::Function own);
/// False for any other button.
bool OnGrowthTab(std::string_view buttonName, Home::Function own, int32_t characterID);

}  // namespace Orvane
