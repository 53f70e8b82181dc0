#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

class Character;
class CharacterEntity;

/// What rules know of a character from the moment when it enters the pitch: its growth and its body. `UpdateContests` adds
/// its moves and all that depends on its team, once everybody has come.
void EnterPitch(MatchState& state, CharacterNo no, const CharacterEntity& characterEntity, bool captain);

/// Who plays with that growth in the match that runs; null for a substitute.
Character* SearchCharacter(const CharacterEntity* characterEntity);
/// After a change of the character's totals: what the pools can hold, and no more in them.
void UpdatePools(Character& character);
/// Some skills act only while their owner, or somebody of the side, is in the avatar state.
void UpdateCorrectionSkills(GameTeam team);

}  // namespace Orvane
