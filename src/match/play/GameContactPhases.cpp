#include "match/play/Game.h"

namespace Orvane {

void Game::RunContactPhase() {
  switch (GetPhase()) {
    case PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE: return SetPhase(PHASE_KICKOFF);
    case PHASE_POSITION_CORRECT: return SetPhase(PHASE_EFFECT_END_WAIT);
    case PHASE_EFFECT_END_WAIT: return SetPhase(PHASE_GIMMICK_MOVE);
    case PHASE_GIMMICK_MOVE: return SetPhase(PHASE_TURN_END_WAIT);
    default: return;
  }
}

}  // namespace Orvane
