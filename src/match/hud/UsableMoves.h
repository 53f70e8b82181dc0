#pragma once

#include "match/hud/SpecialMoveCard.h"
#include "match/play/Character.h"

namespace Orvane {

/// Greys the card of a move that cannot be used now, and tells why.
void ShowUsability(SpecialMoveCardBase& card, const Character::UsableSpecialMove& entry);

}  // namespace Orvane
