#include "match/play/HumanPlayer.h"

#include "match/play/Match.h"

namespace Orvane {

void HumanPlayer::OnAwake() {
  Player::OnAwake();
  SetName("HumanPlayer");
}

void HumanPlayer::OnDefenseControl(int32_t) { f_playing = false; }

/// Nobody is asked yet: the contest is played with plain strength.
void HumanPlayer::OnSpecialMoveSelect(int32_t) {
  f_param->useSpecialMove = nullptr;
  f_param->specialMoveSelected = true;
  f_playing = false;
}

}  // namespace Orvane
