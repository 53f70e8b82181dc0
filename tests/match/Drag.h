#pragma once

#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"

#include <gtest/gtest.h>

#include <sstream>
#include <vector>

/// Down at the first place on the pitch, over the others, and up at the last, a tick for each.
inline void Drag(engine::World& world, const std::vector<engine::Vector3>& places) {
  std::ostringstream lines;
  int frame = 0;
  const auto add = [&](const char* phase, const engine::Vector3& place) {
    const engine::Vector3 screen = Orvane::Work().cameras[Orvane::Define::CAMERA_OBJECT]->WorldToScreenPosition(place);
    lines << frame++ << " 0 " << phase << ' ' << screen.x << ' ' << screen.y << '\n';
  };
  add("began", places.front());
  for (const engine::Vector3& place : places) add("moved", place);
  add("ended", places.back());
  auto replay = engine::TouchReplay::Parse(lines.str());
  ASSERT_TRUE(replay);
  // The last one is read in the tick after its frame.
  for (int i = 0; i <= frame; ++i) {
    replay->Post(i, world.touches());
    world.Step(1, 1);
  }
}
