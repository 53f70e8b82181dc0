#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Orvane {

class Menu;
class MenuSprite;

/// Signs for the items that work for a while in an event: one that brings more points, and one that brings more of what is collected
/// there.
namespace BoostGuides {

/// With the time that is left. `menu` loads the pictures.
void Show(Menu& menu, MenuSprite& panel, int32_t eventID);
/// With hours while there are any.
std::string ToTimeText(int64_t seconds);
/// The item behind a sign, or -1.
int32_t GetItemID(std::string_view buttonName, int32_t eventID);

}  // namespace BoostGuides
}  // namespace Orvane
