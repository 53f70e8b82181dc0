#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Characters that carry the ball. It is shown on its way around the carrier; its body stays in front of the carrier's.
namespace Dribbles {

/// `timeMax` is the length of a loop around the carrier, in ticks. Who dribbles already only changes the kind, and goes on.
void Start(MatchState& state, CharacterNo no, DribbleType type, int32_t timeMax);
/// A dribble that was stopped ends with its loop.
void StepTick(MatchState& state, CharacterNo no);
void Cancel(MatchState& state, CharacterNo no);

void HookBall(MatchState& state, CharacterNo no);
/// Lays it down in front of who holds it.
void ReleaseBall(MatchState& state);
/// After each move of its carrier.
void CarryBall(MatchState& state);

/// Whom the body of a character meets: keepers stay within their area, field players pass its border.
void UpdateBodyGroup(RigidBody& body, bool keeper);

struct BodyRecords {
  /// Hundredths.
  int32_t baseFriction = 0, restitution = 0;
  /// About to be moved by the arrow: slides as its skills say.
  bool controlled = false;
  bool ohajikiMode = false;
};
void UpdateFrictionAndRestitution(RigidBody& body, const CharacterState& character, const DefineParams& defines,
                                  const BodyRecords& records);

}  // namespace Dribbles

}  // namespace Orvane
