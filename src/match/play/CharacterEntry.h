#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

class CharacterEntity;

/// What rules know of a character from the moment when it enters the pitch: its growth and its body. `UpdateContests` adds
/// its moves and all that depends on its team, once everybody has come.
void EnterPitch(MatchState& state, CharacterNo no, const CharacterEntity& characterEntity, bool captain);

}  // namespace Orvane
