/*
 * Plays a short sprite animation where a touch begins, using a fixed pool of sprites. OnAwake
 * takes the panel and loads the prefab, OnStart makes the hidden sprites from it, and OnUpdate
 * starts a free one at a new touch, then hides those whose animation has ended.
 */
#include "ui/TapEffect.h"

#include "assets/Resource.h"
#include "engine/World.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"

#include <algorithm>

namespace Orvane {

namespace {
/// Drawn by the camera in front of everything.
constexpr int32_t RIPPLE_LAYER = 5;
}  // namespace

void TapEffect::SetTouchPanel(TouchPanel* touchPanel) { f_touchPanel = touchPanel; }

void TapEffect::OnAwake() {
  SetName("TapEffect");
  SetPauseMask(PAUSE_MASK_SYSTEM, true);
  f_touchPanel = input()->touchPanel();
  resource()->LoadRsPrefab(FILE_NAME, this);
}

void TapEffect::OnStart() {
  for (Ripple& ripple : f_ripples) {
    ripple.sprite = graphic()->AddSprite(this);
    ripple.sprite->SetRenderLayer(RIPPLE_LAYER);
    ripple.sprite->SetData(FILE_NAME);
    ripple.sprite->Hide();
  }
}

void TapEffect::OnUpdate() {
  // A match at double speed ripples no faster.
  const float timeScale = engine::World::Current().clock().timeScale;
  const auto keepPace = [timeScale](Sprite& sprite) {
    // At a time scale of 2 the sprite runs at 0.5, so the two cancel out. At 0 there is nothing to
    // divide by, and the speed stays as it was.
    if (timeScale > 0) sprite.SetAnimationSpeed(1 / timeScale);
  };
  if (f_showed && f_touchPanel != nullptr && f_touchPanel->GetTouchStatus() == TouchPanel::TouchStatus::Began) {
    // While all five are playing a new touch shows nothing; no running ripple is cut short.
    const auto free = std::ranges::find(f_ripples, false, &Ripple::playing);
    if (free != f_ripples.end()) {
      free->sprite->Show();
      free->sprite->SetPosition(f_touchPanel->GetTouchPosition(TouchPanel::PositionType::View));
      free->sprite->PlayAnimation("open");
      keepPace(*free->sprite);
      free->playing = true;
    }
  }
  for (Ripple& ripple : f_ripples) {
    if (!ripple.playing) continue;
    if (!ripple.sprite->IsAnimating()) {
      ripple.playing = false;
      ripple.sprite->Hide();
    } else if (timeScale != f_prevTimeScale) {
      keepPace(*ripple.sprite);
    }
  }
  f_prevTimeScale = timeScale;
}

}  // namespace Orvane
