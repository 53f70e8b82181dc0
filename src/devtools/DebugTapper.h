#pragma once

#include "engine/Random.h"
#include "engine/Scene.h"
#include "engine/Touch.h"

#include <ostream>
#include <vector>

namespace Orvane {

/// Touches the screen at random with several fingers at once, as a child would: mostly short taps, now and then a long
/// pull. Each stroke is told as it happens, in lines that a file of recorded touches may hold.
class DebugTapper final : public engine::Component {
 public:
  DECLARE_CLASS()
  static constexpr int32_t TAP_COUNT = 8;

  static DebugTapper* Show(engine::Scene& scene, uint32_t seed, std::ostream& log);
  void HandleFrame() override;

 private:
  struct Tap {
    engine::Ref<engine::SceneObject> mark;
    engine::Vector2 from, to, position;
    float time = 0, duration = 0;
    bool down = false;
    /// Its press has reached the controls, which can be asked who took it.
    bool told = false;
  };

  void Fire(Tap& tap, engine::Vector2 screen);
  void Post(int32_t finger, engine::TouchPhase phase, engine::Vector2 position);
  void TellTarget(int32_t finger);
  float NormalNumber();

  engine::Random f_random;
  std::ostream* f_log = nullptr;
  std::vector<Tap> f_taps;
};

}  // namespace Orvane
