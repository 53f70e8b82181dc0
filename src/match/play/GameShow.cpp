#include "match/play/Game.h"

namespace Orvane {

/// Phases that only show something, and what follows them: nothing is shown yet, so none of them waits.
void Game::PassShow() {
  switch (GetPhase()) {
    case PHASE_TIPS_CLOSE: return SetPhase(PHASE_FADE_IN);
    case PHASE_FADE_IN: return SetPhase(PHASE_VS);
    case PHASE_VS: return SetPhase(GetHalf() == Half::First ? PHASE_MEDAL_IN : PHASE_MANAGER_EFFECT);
    case PHASE_MEDAL_IN: return SetPhase(PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE);
    case PHASE_MANAGER_EFFECT: return SetPhase(PHASE_KICKOFF);
    case PHASE_KICKOFF: return SetPhase(PHASE_TURN_CHANGE);
    case PHASE_TURN_CHANGE_CLOSE: return SetPhase(PHASE_TELOP_BEFORE_PLAY);
    case PHASE_TELOP_BEFORE_PLAY: return SetPhase(PHASE_PLAY);
    case PHASE_HALF_TIME: return SetPhase(PHASE_HALFTIME_RESULT_OPEN);
    case PHASE_HALFTIME_RESULT_OPEN: return SetPhase(PHASE_HALFTIME_RESULT_CLOSE);
    case PHASE_GAME_SET: return SetPhase(PHASE_RESULT);
    default: return;
  }
}

}  // namespace Orvane
