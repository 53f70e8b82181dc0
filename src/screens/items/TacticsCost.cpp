/*
 * Writes a cost and, where the reduced one differs, swaps the two numbers and their colours every
 * half period.
 */
#include "screens/items/TacticsCost.h"

#include "engine/Numbers.h"
#include "engine/World.h"
#include "masterdata/Data.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
/// Ticks in which both have been seen, however fast the match runs.
constexpr float TTP_ANIM_TIME = 60;
}  // namespace

// The part name is kept as a view, so its text has to outlive this object; a string literal does.
void TacticsCost::Show(MenuSprite& sprite, std::string_view part, int32_t full, int32_t reduced) {
  f_sprite = &sprite;
  f_part = part;
  f_full = full;
  f_reduced = reduced;
  f_time = 0;
  Write(reduced != full);
}

void TacticsCost::Write(bool reduced) const {
  f_sprite->SetText(engine::ToText(reduced ? f_reduced : f_full), f_part);
  f_sprite->SetColor(reduced ? Data::TTP_REDUCED_COLOR() : Color::white(), f_part);
}

void TacticsCost::Update() {
  if (f_sprite == nullptr || f_full == f_reduced) return;
  Write(f_time > TTP_ANIM_TIME / 2);
  const float timeScale = engine::World::Current().clock().timeScale;
  // At double speed a tick adds only 0.5. A stopped clock adds nothing, which also avoids dividing
  // by zero.
  f_time += timeScale > 0 ? 1 / timeScale : 0;
  if (f_time > TTP_ANIM_TIME) f_time = 0;
}

}  // namespace Orvane
