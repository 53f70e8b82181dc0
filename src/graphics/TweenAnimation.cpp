/*
 * Plays up to five simple moves on the component's own object while `test` is set. HandleAwake
 * starts them on the component's tweens, and HandleFrame advances these and passes new progress to
 * Apply. With `test` off both do nothing, and Start serves a caller that brings its own tweens.
 */
#include "graphics/TweenAnimation.h"

#include "engine/Canvas.h"
#include "engine/Renderers.h"

namespace Orvane {

using engine::Vector3;

namespace {
// Both info types use the same member names, so one template serves them; each instance has its
// own static table.
template <class Info>
std::span<const engine::Field> InfoFields() {
  static const engine::Field fields[] = {FIELD(Info, play), FIELD(Info, start), FIELD(Info, end), FIELD(Info, time),
                                         FIELD(Info, delayTime), FIELD(Info, mode), FIELD(Info, loopType)};
  return fields;
}
}  // namespace

std::span<const engine::Field> TweenAnimation::TransformAnimationInfo::Fields() { return InfoFields<TransformAnimationInfo>(); }
std::span<const engine::Field> TweenAnimation::ColorAnimationInfo::Fields() { return InfoFields<ColorAnimationInfo>(); }

DEFINE_CLASS(TweenAnimation, Component, "TweenAnimation", FIELD(TweenAnimation, position), FIELD(TweenAnimation, rotation),
             FIELD(TweenAnimation, scale), FIELD(TweenAnimation, color), FIELD(TweenAnimation, alpha),
             FIELD(TweenAnimation, test))

void TweenAnimation::HandleAwake() {
  // The lambda must answer a reference: a copy would be started and lost, and HandleFrame would
  // see no move.
  if (test) Start(1, [this](int32_t slot) -> Tween& { return f_tweens[static_cast<size_t>(slot)]; });
}

void TweenAnimation::HandleFrame() {
  if (!test) return;
  for (int32_t slot = 0; slot < MOVE_MAX; slot++)
    if (Tween& tween = f_tweens[static_cast<size_t>(slot)]; tween.Update()) Apply(slot, tween.GetProgress());
}

void TweenAnimation::Apply(int32_t slot, const Vector3& p) {
  engine::SceneObject* object = sceneObject();
  if (slot == MOVE_POSITION) return object->SetLocalPosition(p);
  if (slot == MOVE_ROTATION) return object->SetLocalEulerAngles(p);
  if (slot == MOVE_SCALE) return object->SetLocalScale(p);
  const auto tint = [&](const engine::Color& c) {
    // The colour move keeps the present alpha and the alpha move the present colour, so both can
    // run at once. Start puts alpha into x: 0.5 turns {1, 0, 0, 1} into {1, 0, 0, 0.5}.
    return slot == MOVE_COLOR ? engine::Color{p.x, p.y, p.z, c.a} : engine::Color{c.r, c.g, c.b, p.x};
  };
  if (auto* image = object->GetComponent<engine::ImageRenderer>()) image->color = tint(image->color);
  if (auto* graphic = object->GetComponent<engine::Graphic>()) graphic->SetColor(tint(graphic->color()));
}

}  // namespace Orvane
