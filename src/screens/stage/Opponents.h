#pragma once

#include <cstdint>
#include <string_view>

namespace Orvane {

class Menu;
class MenuSprite;
class TeamParam;
struct CharacterInfo;
struct TeamInfo;

/// The other team on the panel of a match. `menu` loads the pictures.
namespace Opponents {

/// On the buttons `StageDetailDialog::PartsNameMembers`. `hidden`: they keep to themselves how strong they are.
void ShowMembers(Menu& menu, MenuSprite& panel, const TeamInfo& team, const TeamParam& members, bool hidden = false);
/// Its name and power, how it stands, and who leads it.
void ShowTeam(Menu& menu, MenuSprite& panel, const TeamInfo& team, const TeamParam& members);
/// The coach, the manager or the tactics behind a button of `ShowTeam`; -1 for any other.
int32_t FindLeader(const TeamInfo& team, std::string_view buttonName);
/// Somebody who is worth taking along: grey while not in the player's team, and marked when the player does not have them.
void ShowWanted(Menu& menu, MenuSprite& panel, std::string_view button, const CharacterInfo* character, bool inTeam);

}  // namespace Opponents
}  // namespace Orvane
