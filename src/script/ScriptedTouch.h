#pragma once

#include "engine/Ref.h"
#include "engine/Vector.h"
#include "match/core/MatchState.h"

#include <cstdint>
#include <optional>

namespace Orvane {

class Character;
class FieldObject;
class Player;

/// Where a medal, or what else lies on the pitch, is seen by what lies in front of it.
engine::Vector3 GetMedalPosition(const FieldObject& object);
/// Where a pull of the character has to end for a shot of that force. Nothing when no pull gives it.
std::optional<engine::Vector3> FindPullEnd(const Character& character, const engine::Vector3& force);

/// The finger of a script in a match: it touches the medals of one side, or drags them, as a player would.
class ScriptedTouch {
 public:
  enum class Mode : int32_t { None, Pull, Touch, Throw };

  /// Once a tick. A touch is held until the side's player lets go of it.
  void Update();
  /// The one who steers the side; null when none is steered, or without a match.
  Player* GetPlayer() const;
  /// From now on a script steers the side.
  void Take(GameTeam side);
  /// The finger is lifted.
  void Release(bool manual);
  /// A turn begins after a release: the player's own touches open menus again.
  void Settle();
  /// The drag begins where the character stands now.
  void Drag(Mode mode, Character& character, const engine::Vector3& end, float time);

  Mode mode = Mode::None;
  std::optional<GameTeam> team;
  engine::Ref<Character> pullCharacter;
  engine::Ref<const Character> touchCharacter;
  /// A drag, and how many ticks it takes.
  engine::Vector3 startPullPosition, endPullPosition;
  float pullTime = 0;
  /// With what the pulled one will shoot.
  engine::Vector3 force;

 private:
  bool f_controlModeReset = false;
  float f_time = 0;
};

}  // namespace Orvane
