#pragma once

#include <string_view>

namespace Orvane {

class MenuSprite;
class Task;

/// The panel "sub_result_1": the score, and who has scored when. Half-time and the result show it.
namespace ScorePanel {

inline constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_result_1",
                                  ROW = "MenuPrefabs/Systems/child_scroll_result_score_player";

/// Tells of the running match. Emblems and rows belong to the owner, who has loaded both layouts.
void Fill(MenuSprite& panel, Task& owner);
/// Says who has won, once that is known.
void ShowVerdict(MenuSprite& panel);

}  // namespace ScorePanel
}  // namespace Orvane
