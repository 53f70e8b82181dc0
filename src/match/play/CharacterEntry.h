#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

class Character;
class CharacterEntity;

/// What rules know of a character from the moment when it enters the pitch: its growth and its body. `UpdateContests` adds
/// its moves and all that depends on its team, once everybody has come.
void EnterPitch(MatchState& state, CharacterNo no, const CharacterEntity& characterEntity, bool captain);
/// What follows from a character's totals. The pools hold no more than these; how far it reaches stays as it was on entering.
void TakeStatus(CharacterState& character, const CharacterEntity& characterEntity);

/// `UpdateContests` for both sides of the match that runs, if one does.
void UpdateContestsOfMatch();

/// Who plays with that growth in the match that runs; null for a substitute.
Character* SearchCharacter(const CharacterEntity* characterEntity);

}  // namespace Orvane
