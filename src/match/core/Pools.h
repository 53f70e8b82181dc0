#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// What characters lose and regain of GP and TP.
namespace Pools {

/// What a contact at that speed takes from the target. `skillRate` is what the attacker's skills add, in percent.
int32_t CalcDamage(const MatchState& state, CharacterNo attacker, CharacterNo target, float speed, int32_t skillRate);
/// What the target loses when the attacker's special move beats it; null for a contest without one.
int32_t CalcDamageOfSpecialMove(const MatchState& state, CharacterNo attacker, CharacterNo target, const UsableMove* move,
                                int32_t skillRate);

/// Percent of the whole pool; a negative rate takes it away. True when something was gained.
bool RecoverGP(CharacterState& character, int32_t rate);
bool RecoverTP(CharacterState& character, int32_t rate);
/// An item that fills a pool. False for any other, and for a full one.
bool GiveItem(CharacterState& character, const GimmickInfo& item, float itemRate);
/// Whoever is flicked or passes gains TP, and its side with it.
void AddTPAtShot(MatchState& state, GameTeam team, CharacterNo shot);
/// What one of them gains: `shot` is the one who was flicked or passes.
int32_t CalcTPAtShot(const MatchState& state, const CharacterState& character, bool shot);
/// Negative amounts take it away. Nothing while the pools may not change.
void AddTP(const MatchState& state, CharacterState& character, int32_t TP);
/// The share of all TP that such a moment gives back.
float GetTPRecoveryRate(const MatchState& state, const CharacterState& character, TPRecoveryType type);

/// Percent; more than 100 for a shooter who is far better than the keeper.
int32_t CalcBallInGoalProbability(const CharacterState& shooter, const CharacterState* keeper);

}  // namespace Pools

}  // namespace Orvane
