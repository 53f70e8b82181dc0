#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Orvane {

class MenuSprite;

/// The pages of a card about something that the player has or could have. Only books have more than the first.
enum class DetailMode : int32_t {
  Detail,
  Acquisition,  ///< who can learn the move
  Trigger,      ///< who must be near to use it
};

/// The card has a button for each page, "button_detail_0" and on, below its part "buttons".
void ShowDetailPage(MenuSprite& card, int32_t itemID, DetailMode detailMode, std::string_view textPart);
/// The page that the button opens; nothing for another button.
std::optional<DetailMode> FindDetailMode(std::string_view buttonName);

}  // namespace Orvane
