#include "framework/BuildTime.h"

#include "engine/World.h"

#include <algorithm>

namespace Orvane {

namespace {

/// In seconds. A quarter of what a frame takes beyond it may go into building.
constexpr float SLOW_FRAME = 0.05f;

struct Spent {
  int64_t share = 2'000;
  int64_t frame = 0, time = 0;
  int32_t depth = 0;
};

Spent& OfThisFrame() {
  engine::World& world = engine::World::Current();
  Spent& spent = world.State<Spent>();
  if (const int64_t frame = world.clock().frameCount(); spent.frame != frame) spent.frame = frame, spent.time = 0;
  return spent;
}

int64_t Now() { return engine::World::Current().clock().source().UptimeMicroseconds(); }

}  // namespace

BuildTime::BuildTime() : f_began(Now()) { ++OfThisFrame().depth; }

BuildTime::~BuildTime() {
  Spent& spent = OfThisFrame();
  // Something was built, also when the clock stands still.
  if (--spent.depth == 0) spent.time += Now() - f_began + 1;
}

bool BuildTime::IsLeft() {
  const Spent& spent = OfThisFrame();
  // Where frames are slow anyway, waiting for the next one takes longer than building.
  const float late = engine::World::Current().clock().unscaledDeltaTime() - SLOW_FRAME;
  return spent.depth > 0 || spent.time <= spent.share + static_cast<int64_t>(std::max(late, 0.0f) * 250'000);
}

void BuildTime::SetShare(int64_t share) { OfThisFrame().share = share; }

}  // namespace Orvane
