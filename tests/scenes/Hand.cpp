/*
 * Works out where a finger comes down, how far it slips and for how long, from numbers seeded by
 * the hand and the thing touched. PressOn() draws up to 60 times until both ends hit the target,
 * for figures by asking FindFigure(), which considers menu, bars, colliders and signs. Press::At()
 * then plays the press back frame by frame.
 */
#include "scenes/Hand.h"

#include "engine/Colliders.h"
#include "engine/Drawing.h"
#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/HashCode.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <string>

using namespace Orvane;
using engine::Rect;
using engine::Vector2;
using engine::Vector3;

namespace {

/// 60 to 200 ms.
constexpr int32_t FRAMES_MIN = 2, FRAMES_MAX = 6;
constexpr int32_t TRIES = 60;

class Draw {
 public:
  // Thing and hand make the seed, so equal pairs draw the same row of numbers. Adding, dropping or
  // reordering a draw below changes what later draws give.
  Draw(std::string_view what, int32_t number) : f_generator(HashCode::Make(what, std::to_string(number))) {}
  float Share() { return static_cast<float>(f_generator() % 1000) / 1000; }
  Vector2 In(const Rect& range) {
    const float x = Share();
    return {range.x + range.width * x, range.y + range.height * Share()};
  }
  /// Shorter than what begins to pull at something.
  Vector2 Slip() {
    // At a threshold of 10 the length stays below 9; at 0 or 1 it is 0 and the finger does not
    // move.
    const float length = static_cast<float>(std::max(Graphic::GetInstance()->GetDragThreshold() - 1, 0)) * Share();
    const float angle = 2 * std::numbers::pi_v<float> * Share();
    return {length * std::cos(angle), length * std::sin(angle)};
  }
  Hand::Press From(const Vector2& down) {
    return {down, down + Slip(), FRAMES_MIN + static_cast<int32_t>(f_generator() % (FRAMES_MAX - FRAMES_MIN + 1))};
  }

 private:
  std::minstd_rand f_generator;
};

Rect Picture() {
  const auto& screen = *engine::Drawing::Current().screen();
  return {0, 0, static_cast<float>(screen.width()), static_cast<float>(screen.height())};
}

}  // namespace

std::optional<engine::Touch> Hand::Press::At(int32_t frame, int32_t finger) const {
  // For 4 frames, frame 0 begins, 1 to 3 move on by a quarter each, and 4 ends at up. The division
  // below needs frames above zero; the presses made here have 2 to 6.
  if (frame < 0 || frame > frames) return std::nullopt;
  const auto phase = frame == 0 ? engine::TouchPhase::Began : frame == frames ? engine::TouchPhase::Ended : engine::TouchPhase::Moved;
  return engine::Touch{finger, phase, down + (up - down) * (static_cast<float>(frame) / static_cast<float>(frames))};
}

Hand::Press Hand::PressAt(const Vector2& point) const {
  // Rounded to whole pixels for the seed only: points at 12.3 and 12.4 slip alike but start where
  // they are.
  return Draw(std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y)), f_number).From(point);
}

Hand::Press Hand::PressOn(std::string_view thing, const Rect& range, const Vector2& known, const IsThere& isThere) const {
  Draw draw(thing, f_number);
  const Rect picture = Picture();
  const auto reaches = [&](const Vector2& point) { return picture.Contains(point) && isThere(point); };
  for (int32_t i = 0; i < TRIES; ++i)
    if (const Press press = draw.From(draw.In(range)); reaches(press.down) && reaches(press.up)) return press;
  // After 60 misses the finger stays on the known place for 2 frames, without a test whether the
  // thing is there.
  return {known, known, FRAMES_MIN};
}

std::optional<Hand::Press> Hand::PressOn(const Character& figure) const {
  const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
  if (camera == nullptr) return std::nullopt;
  // What a finger reaches is wider than the figure.
  const float reach = 2 * figure.GetRadius();
  const Vector3 middle = camera->WorldToScreenPosition(figure.GetPosition()),
                edge = camera->WorldToScreenPosition(figure.GetPosition() + Vector3(reach, 0, 0));
  const float size = std::abs(edge.x - middle.x);
  // The known place (-1, -1) lies outside the picture, so a negative x below means that no try
  // found the figure.
  const Press press = PressOn("figure " + std::to_string(figure.no()), {middle.x - size, middle.y - size, 2 * size, 2 * size}, {-1, -1},
                              [&figure](const Vector2& point) { return FindFigure(point) == &figure; });
  return press.down.x < 0 ? std::nullopt : std::optional(press);
}

const Character* Hand::FindFigure(const Vector2& point) {
  constexpr uint32_t LAYERS = 1u << Define::RENDER_LAYER_OBJECT | 1u << Define::RENDER_LAYER_CHARACTER;
  const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
  if (camera == nullptr || Graphic::GetInstance()->IsHitMenuSprite(point)) return nullptr;
  for (const MatchBar bar : {MatchBar::Cards, MatchBar::Score})
    if (Hud().IsTouched(bar, point)) return nullptr;
  const engine::Component* reached = engine::physics::Raycast(camera->ScreenPositionToRay({point.x, point.y, 0}), LAYERS).collider;
  const Player& player = *Playing().game->GetPlayer(WorkArea::GetMyTeam());
  const Character* figure = nullptr;
  for (const auto& side : Playing().characters)
    for (const Character* character : side)
      if (character != nullptr && character->HaveCollider(reached)) figure = character;
  // The selected figure wins over a sign; otherwise a sign on the ground there wins over the
  // figure that the ray hit.
  if (figure != nullptr && figure == player.GetSelectedCharacter()) return figure;
  const Character* owner = player.FindOwnerOfSign(GroundAt(point));
  return owner != nullptr ? owner : figure;
}

Vector3 Hand::GroundAt(const Vector2& point) {
  const engine::Ray ray = Work().cameras[Define::CAMERA_OBJECT]->ScreenPositionToRay({point.x, point.y, 0});
  // Solves for height 0: from 30 high with a direction of -0.6 in y, the distance is 50. The
  // camera must exist, and the ray must not run level.
  return ray.GetPoint(-ray.origin.y / ray.direction.y);
}
