/*
 * Takes a point through the viewport of the pitch camera into the world of the menu camera, so the
 * result holds only until one of the two moves.
 */
#include "match/hud/PitchProjection.h"

#include "framework/WorkArea.h"
#include "graphics/Camera.h"

namespace Orvane {

namespace {
constexpr size_t PITCH_CAMERA = 0, MENU_CAMERA = 4;
}  // namespace

std::optional<engine::Vector3> ToMenuPosition(const engine::Vector3& position) {
  const Camera* pitch = Work().cameras[PITCH_CAMERA];
  const Camera* menu = Work().cameras[MENU_CAMERA];
  if (pitch == nullptr || menu == nullptr) return std::nullopt;
  return menu->ViewportToWorldPosition(pitch->WorldToViewportPosition(position));
}

}  // namespace Orvane
