#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"
#include "match/core/MatchState.h"

#include <cstdint>
#include <optional>

namespace Orvane {

class Character;
class Player;

/// Where a character's medal is seen, for what lies in front of the pitch.
engine::Vector3 GetMedalPosition(const Character& character);

/// The finger of a script in a match: it touches the medals of one side, or drags them, as a player would.
class ScriptedTouch {
 public:
  enum class Mode : int32_t { None, Pull, Touch, Throw };

  /// Once a tick. A touch is held until the side's player lets go of it.
  void Update();
  /// The one who steers the side; null when none is steered, or without a match.
  Player* GetPlayer() const;
  /// The drag begins where the character stands now.
  void Drag(Mode mode, const Character& character, const engine::Vector3& end, float time);

  Mode mode = Mode::None;
  std::optional<GameTeam> team;
  engine::Ref<const Character> pullCharacter, touchCharacter;
  /// A drag, and how many ticks it takes.
  engine::Vector3 startPullPosition, endPullPosition;
  float pullTime = 0;

 private:
  float f_time = 0;
};

}  // namespace Orvane
