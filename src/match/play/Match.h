#pragma once

#include "engine/World.h"
#include "match/core/MatchState.h"
#include "match/play/MatchNotes.h"

#include <array>

namespace Orvane {

class Character;
class FieldObject;
class ZqRigidBody;

/// The state of the match that runs, or of the clip that a menu stages, and who stands behind its numbers. It is there as
/// long as the program; a match begins by emptying it. Main thread only: whoever thinks elsewhere takes a copy along.
struct RunningMatch {
  static RunningMatch& GetInstance() { return engine::World::Current().State<RunningMatch>(); }

  /// What rules and server have switched stays; all else starts anew, with the present numbers of master data.
  void Begin();

  MatchState state;
  DefineParams defines;
  MatchNotes notes;
  /// One for each place. They let go when they end.
  std::array<ZqRigidBody*, PhysicsState::RIGID_BODY_NUM> rigidBodies{};
  std::array<FieldObject*, OBJECT_NUM> objects{};
};

inline MatchState& Match() { return RunningMatch::GetInstance().state; }
inline MatchNotes& Notes() { return RunningMatch::GetInstance().notes; }

/// Null for nobody.
FieldObject* ToFieldObject(ObjectNo no);
Character* ToCharacter(CharacterNo no);
/// `NO_OBJECT` for null.
ObjectNo ToNo(const FieldObject* fieldObject);

}  // namespace Orvane
