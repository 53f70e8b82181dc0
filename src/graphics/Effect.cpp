/*
 * Keeps the running effects in a fixed number of slots and starts each one as a task. Enter takes
 * the first empty slot or refuses. An effect that has ended still holds its slot, and counts as
 * playing, until OnLateUpdate empties it.
 */
#include "graphics/Effect.h"

namespace Orvane {

void Effect::OnAwake() {
  SetName("Effect");
  SetEffectObjectMax(DEFAULT_EFFECT_OBJECT_MAX);
}

bool Effect::Enter(EffectObject* effectObject) {
  const auto slot = std::ranges::find_if(f_effectObjects, [](const auto& effect) { return effect.get() == nullptr; });
  if (effectObject == nullptr || slot == f_effectObjects.end()) return false;
  // Its first hooks may enter others.
  *slot = engine::Own<EffectObject>(effectObject);
  ++f_numOfPlayingEffects;
  AddTask(engine::Own<EffectObject>(effectObject));
  return true;
}

void Effect::SetEffectObjectMax(int32_t max) {
  CancelAll();
  // Drops the ended effects at once instead of waiting for OnLateUpdate, hence the count of 0
  // below. A negative maximum gives no slots, and then Enter always refuses.
  f_effectObjects.assign(static_cast<size_t>(std::max(max, 0)), {});
  f_numOfPlayingEffects = 0;
}

void Effect::CancelAll() {
  // The copy keeps the loop valid if an ending effect changes the slots. Effects entered meanwhile
  // are not cancelled.
  const auto running = f_effectObjects;
  for (const auto& effect : running) Cancel(effect.get());
}
void Effect::OnClipBegan() {
  const auto running = f_effectObjects;
  for (const auto& effect : running)
    if (effect.get() != nullptr && !effect->IsExited()) effect->OnClipBegan();
}
void Effect::Cancel(EffectObject* effectObject) {
  if (effectObject != nullptr && !effectObject->IsExited()) effectObject->Exit();
}

void Effect::OnLateUpdate() {
  for (auto& effect : f_effectObjects) {
    if (effect.get() == nullptr || !effect->IsExited()) continue;
    effect = nullptr;
    --f_numOfPlayingEffects;
  }
}

}  // namespace Orvane
