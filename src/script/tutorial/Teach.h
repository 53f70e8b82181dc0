#pragma once

#include "script/tutorial/Tutorials.h"

#include <functional>

namespace Orvane {

class Menu;

namespace TUTORIAL {

/// Gives a lesson that the player has not had yet. `ended` follows in any case, for as long as the screen is there.
void TEACH(Menu& screen, TYPE type, std::function<void()> ended);

}  // namespace TUTORIAL
}  // namespace Orvane
