#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {
class Scene;
}

/// Small scenes that show one thing each: `./run --scene NAME` opens them, tests take pictures of them.
struct TrialScene {
  std::string_view name;
  std::string_view shows;
  void (*build)(engine::Scene& scene);
  int frames = 2;  // until all of it is there
};

std::span<const TrialScene> TrialScenes();
/// Null when there is none of that name.
const TrialScene* FindTrialScene(std::string_view name);
/// The match that the scene "lesson" shows.
extern int32_t lessonStage;
/// A layout by itself, as content has it. False when there is none of that name.
bool BuildLayout(engine::Scene& scene, const std::string& name);
