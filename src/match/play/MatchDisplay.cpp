#include "match/play/MatchDisplay.h"

#include "match/play/Game.h"
#include "match/play/Playing.h"

namespace Orvane {

MatchDisplay& Hud() {
  static MatchDisplay nobody;
  const Game* game = Playing().game;
  return game == nullptr ? nobody : game->GetDisplay();
}

}  // namespace Orvane
