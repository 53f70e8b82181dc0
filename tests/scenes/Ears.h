#pragma once

#include "engine/SoundComponents.h"
#include "engine/World.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

/// Hears what begins to sound in a game that runs, whether there is a device or not.
class Ears {
 public:
  struct Begun {
    int64_t frame;
    /// The sheet and the cue.
    std::string cue;
  };

  /// After each frame.
  void Listen(engine::World& world);
  /// Since the last time.
  std::vector<Begun> Take() { return std::exchange(f_begun, {}); }
  /// What sounds now.
  std::vector<const engine::CueSource*> Hear(engine::World& world);
  int64_t frame() const { return f_frame; }

 private:
  int64_t f_frame = 0;
  engine::Ref<engine::Component> f_sound;
  /// How far each sound had come a frame ago.
  std::map<const engine::CueSource*, int64_t> f_times;
  std::vector<Begun> f_begun;
};
