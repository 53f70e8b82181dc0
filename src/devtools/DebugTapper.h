#pragma once

#include "engine/PointerObserver.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "engine/Touch.h"

#include <ostream>
#include <string>
#include <vector>

namespace Orvane {

/// Touches the screen at random with several fingers at once, as a child would: mostly short taps, now and then a long
/// pull. It knows what controls have made of the last touches, and leaves those of the tools alone. Content may carry it.
class DebugTapper final : public engine::Component {
 public:
  DECLARE_CLASS()
  using EventType = engine::PointerObserver::EventType;

  /// What one control has taken.
  struct LogItem {
    std::string ToString() const;

    int64_t ticks = 0;
    int32_t pointerId = 0;
    EventType type = EventType::Down;
    engine::Vector2 position;
    engine::Ref<engine::SceneObject> object;
  };

  /// Each touch is told as it happens, in lines that a file of recorded touches may hold.
  static DebugTapper* Show(engine::Scene& scene, uint32_t seed, std::ostream& log);

  bool autoStartEnabled = false;
  int32_t tapCount = 8, logSize = 8192;

  void ManualStart();
  /// From the oldest to the newest. Who no longer exists is left out.
  std::vector<LogItem> LogItems() const;
  std::string LogText() const;

  void HandleStart() override;
  void HandleFrame() override;

 private:
  struct Tap {
    engine::Ref<engine::SceneObject> mark;
    engine::Vector2 from, to, position;
    float time = 0, duration = 0;
    bool down = false;
  };

  /// False when a tool lies there.
  bool Fire(Tap& tap, engine::Vector2 screen);
  void Post(int32_t finger, engine::TouchPhase phase, engine::Vector2 position);
  void OnEvent(const LogItem& item);
  float NormalNumber();

  engine::Random f_random;
  std::ostream* f_log = nullptr;
  std::vector<Tap> f_taps;
  /// A ring, written at the next position.
  std::vector<LogItem> f_logItems;
  size_t f_nextLogPosition = 0;
};

}  // namespace Orvane
