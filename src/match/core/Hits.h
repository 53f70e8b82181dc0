#pragma once

#include "match/core/Physics.h"

namespace Orvane {

/// What contacts change for the rules, in the real match and in look-aheads alike. Effects and pools belong to the tasks.
namespace Hits {

/// For both owners: how often they were reflected, and by whom. The ground and items do not count: false.
bool Count(MatchState& state, const Contact& collision);
/// Enters what the contact's own body has run into, unless it already has.
void EnterFirstHit(MatchState& state, const Contact& collision);

/// The ball remembers who has touched it.
void UpdateHitBall(MatchState& state, CharacterNo no);
void UpdateHitGimmick(MatchState& state, ObjectNo gimmick);
/// A strong character stops the one that was flicked at it.
void StandFirm(MatchState& state, CharacterNo no, CharacterNo other);
/// A dribbler at the border of the penalty area has a goal line ahead: there it shoots.
bool IsRunningAtGoal(const MatchState& state, CharacterNo no);
/// With the speed of its run. The dribble has ended.
void ShootFromDribble(MatchState& state, CharacterNo no);
/// Whether the hole in the corner swallows the ball now. It comes out flying.
bool EnterCornerHole(MatchState& state, ObjectNo hole);

/// All that a look-ahead notices of a contact.
void LookAhead(MatchState& state, const Contact& collision);

}  // namespace Hits

namespace Rules {
/// Worked out from what the character has at the moment.
int32_t CalcCharacterPower(const CharacterState& character);
}  // namespace Rules

}  // namespace Orvane
