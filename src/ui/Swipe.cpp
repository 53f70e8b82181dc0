#include "ui/Swipe.h"

#include "framework/Input.h"
#include "framework/Services.h"
#include "framework/TouchPanel.h"
#include "ui/UIButton.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Orvane {

void Swipe::Begin(const engine::Vector3& position, bool meant, std::span<const std::string_view> buttonsOfPage) {
  f_began = position;
  f_last = position.x;
  const UIButton* button = meant ? UIButton::Find(Services::input()->touchPanel()->GetTouchPointOnScreen()) : nullptr;
  f_meant = meant && (button == nullptr || std::ranges::find(buttonsOfPage, button->name()) != buttonsOfPage.end());
  f_turned = false;
}

int32_t Swipe::Drag(const engine::Vector3& position, float distance) { return Turn(position.x - f_began.x, distance); }

int32_t Swipe::Flick(const engine::Vector3& position, float distance) {
  return Turn(position.x - std::exchange(f_last, position.x), distance);
}

int32_t Swipe::Turn(float way, float distance) {
  // No menu is told when a finger begins at the edge of the screen: it must not go on where the last one was.
  const bool same = Services::input()->touchPanel()->GetBeganTouchPosition(TouchPanel::PositionType::View) == f_began;
  if (!f_meant || f_turned || !same || std::abs(way) < distance) return 0;
  f_turned = true;
  return way > 0 ? -1 : 1;
}

}  // namespace Orvane
