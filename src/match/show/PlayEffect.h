#pragma once

#include "framework/WorkArea.h"
#include "graphics/Effect.h"

#include <utility>

namespace Orvane {

/// `PlayEffect<WallCollisionEffect>(size, position)`: nothing where no effects are shown.
template <class T, class... Args>
void PlayEffect(Args&&... args) {
  if (Work().effect) Work().effect->Entry(MakeTask<T>(std::forward<Args>(args)...));
}

template <class T>
bool IsEffectPlaying() {
  return Work().effect && Work().effect->IsPlaying<T>();
}

}  // namespace Orvane
