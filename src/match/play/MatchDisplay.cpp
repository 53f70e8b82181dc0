#include "match/play/MatchDisplay.h"

#include "match/play/Game.h"
#include "match/play/Playing.h"

namespace Orvane {

MatchDisplay& Hud() {
  static MatchDisplay nobody;
  const Game* game = Playing().game;
  // Before the match is built, and while it is taken down, nobody is there to show it.
  return game == nullptr || game->GetPhase() == Game::PHASE_TIPS_OPEN ? nobody : game->GetDisplay();
}

}  // namespace Orvane
