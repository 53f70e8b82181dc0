#pragma once

#include "engine/Ref.h"

#include <string_view>

namespace Orvane {

class MenuSprite;
class YesNoDialog;

/// A ticket wins a match without playing it. The detail of a stage has a button for that, asks when it is pressed, and opens
/// `EnearnedWinEffect`.
namespace SkipTicket {

inline constexpr std::string_view BUTTON = "button_skip";

/// For whoever has a ticket.
void UpdateButton(MenuSprite& panel, bool offered);
engine::Own<YesNoDialog> Ask();

}  // namespace SkipTicket
}  // namespace Orvane
