#pragma once

namespace Orvane {

class Menu;

/// Who greets the player at home, and with which of the character's lines: another one each day.
namespace HomeGreeting {

/// On the first day a choice of another character counts at once. Later it takes over on the next day.
bool IsFirstDay();
/// The player stands at home. A new day, a new character and the start of the game bring a line; home's bar has it said.
void Prepare(Menu& home);

}  // namespace HomeGreeting

}  // namespace Orvane
