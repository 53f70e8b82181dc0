#include "script/ScriptedTouch.h"

#include "framework/Interpolation.h"
#include "framework/WorkArea.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Player.h"

namespace Orvane {

namespace {
constexpr float MEDAL_HEIGHT = 5;
}

engine::Vector3 GetMedalPosition(const Character& character) {
  const engine::Vector3 seen = ToMenuPosition(character.GetPosition() + engine::Vector3(0, MEDAL_HEIGHT, 0)).value_or(engine::Vector3());
  return {seen.x, seen.y, 0};
}

Player* ScriptedTouch::GetPlayer() const {
  const Game* game = Work().game;
  return team && game != nullptr ? game->GetPlayer(*team) : nullptr;
}

void ScriptedTouch::Drag(Mode dragMode, const Character& character, const engine::Vector3& end, float time) {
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
    position += Interpolation::Calc(startPullPosition, endPullPosition, share, Interpolation::Mode::Sub) - startPullPosition;
    if (++f_time >= pullTime) mode = Mode::None;
  }
  player->SetTouchPositionOfAutoControl({position.x, position.y});
}

}  // namespace Orvane
