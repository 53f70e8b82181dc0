/*
 * Plays the finger of a script by feeding touch positions to the player who steers one side. Take
 * chooses the side and sets its player to automatic control; Drag, or a mode and character set
 * from outside, says what to touch, and Update passes on one position a tick. Release only notes
 * that the finger is up, and Settle later clears the mode and lets the special move menu open
 * again.
 */
#include "script/ScriptedTouch.h"

#include "framework/Interpolation.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Arrow.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"

#include <cmath>
#include <utility>

namespace Orvane {

namespace {
constexpr float MEDAL_HEIGHT = 5;
}

engine::Vector3 GetMedalPosition(const FieldObject& object) {
  // Where the projection gives nothing, the position is the origin.
  const engine::Vector3 seen =
      ToMenuPosition(object.GetPosition() + engine::Vector3(0, MEDAL_HEIGHT, 0)).value_or(engine::Vector3());
  return {seen.x, seen.y, 0};
}

// Tries pulls from 0 to 20 in steps of 0.01 and takes the shortest whose force is within 3 of the
// wanted one on both x and z. The angle counts from the z axis: a force along +z gives 0, so the
// pull goes to 180, towards -z.
std::optional<engine::Vector3> FindPullEnd(const Character& character, const engine::Vector3& force) {
  constexpr float LONGEST = 20, STEP = 0.01f, ERROR = 3;
  const float angle = Mathf::AdjustAngle(90 - Mathf::Atan2(force.z, force.x) * Mathf::Rad2Deg);
  for (float distance = 0; distance <= LONGEST; distance += STEP) {
    const engine::Vector3 given = Playing().arrowShot->CalcForce(distance, angle);
    if (std::abs(given.x - force.x) > ERROR || std::abs(given.z - force.z) > ERROR) continue;
    const float back = Mathf::AdjustAngle(angle + 180);
    return ToMenuPosition(character.GetPosition() + engine::Vector3(distance * Mathf::Sin(back), 0, distance * Mathf::Cos(back)));
  }
  return std::nullopt;
}

Player* ScriptedTouch::GetPlayer() const {
  const Game* game = Playing().game;
  return team && game != nullptr ? game->GetPlayer(*team) : nullptr;
}

void ScriptedTouch::Take(GameTeam side) {
  // Must come first, as GetPlayer looks the player up by it.
  team = side;
  // Its touches are no wish to see anybody's special moves.
  Playing().gameFooter->EnableSpecialMoveMenuOpen(false);
  if (Player* player = GetPlayer()) player->SetTouchMode(Player::ControlMode::Auto);
}

void ScriptedTouch::Release(bool manual) {
  if (Player* player = GetPlayer()) {
    player->ResetTouchPositionOfAutoControl();
    if (manual) player->SetTouchMode(Player::ControlMode::Manual);
  }
  f_controlModeReset = true;
}

void ScriptedTouch::Settle() {
  // Acts once for each release; further calls do nothing until the next one.
  if (!std::exchange(f_controlModeReset, false)) return;
  mode = Mode::None;
  Playing().gameFooter->EnableSpecialMoveMenuOpen(true);
}

void ScriptedTouch::Drag(Mode dragMode, Character& character, const engine::Vector3& end, float time) {
  mode = dragMode;
  pullCharacter = &character;
  startPullPosition = GetMedalPosition(character);
  endPullPosition = end;
  pullTime = time;
  f_time = 0;
}

void ScriptedTouch::Update() {
  if (mode == Mode::None) return;
  Player* player = GetPlayer();
  const Character* character = mode == Mode::Touch ? touchCharacter.get() : pullCharacter.get();
  if (player == nullptr || character == nullptr) {
    mode = Mode::None;
    return;
  }
  engine::Vector3 position = GetMedalPosition(*character);
  if (mode == Mode::Touch) {
    mode = Mode::None;
  } else {
    // A character that is pushed meanwhile takes the drag along.
    const float share = pullTime > 0 ? f_time / pullTime : 1;
    // Only the way covered since the start is added, to where the medal is now.
    position += Interpolation::Calc(startPullPosition, endPullPosition, share, Interpolation::Mode::Sub) - startPullPosition;
    if (++f_time >= pullTime) mode = Mode::None;
  }
  player->SetTouchPositionOfAutoControl({position.x, position.y});
}

}  // namespace Orvane
