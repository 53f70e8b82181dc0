#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/SoundDevice.h"
#include "engine/SoundSheet.h"

namespace engine {

class SoundPlayer;

/// The loaded cue sheets, the device and everybody who plays.
class SoundStage {
 public:
  SoundStage() : f_device(std::make_unique<SoundDevice>()) {}
  ~SoundStage();
  SoundStage(const SoundStage&) = delete;
  SoundStage& operator=(const SoundStage&) = delete;

  /// Null brings back silence. What plays now goes on there.
  void SetDevice(std::unique_ptr<SoundDevice> device);
  SoundDevice& device() { return *f_device; }

  /// A sheet of the same name is replaced. False when the file holds no sheet; `errors` also names cues left out.
  bool AddSheet(std::string_view name, const std::string& path, std::vector<std::string>& errors);
  void AddSheet(std::string_view name, std::shared_ptr<const SoundSheet> sheet);
  /// What plays from it plays on to its end.
  void RemoveSheet(std::string_view name);
  /// Null when there is none of that name.
  const SoundSheet* FindSheet(std::string_view name) const;

  /// Moves every player on by the real seconds of a frame: sounds neither slow down nor stop with the game's time.
  void Advance(float seconds);

 private:
  friend class SoundPlayer;
  struct Entry {
    std::string name;
    std::shared_ptr<const SoundSheet> sheet;
  };

  std::unique_ptr<SoundDevice> f_device;
  std::vector<Entry> f_sheets;
  std::vector<SoundPlayer*> f_players;
};

/// Plays one cue at a time. The clock carries the sound, with or without a device, so its end always comes.
class SoundPlayer {
 public:
  enum class Status : int32_t { Stopped = 0, Preparing = 1, Playing = 2, PlayEnded = 3 };

  explicit SoundPlayer(SoundStage& stage);
  ~SoundPlayer();
  SoundPlayer(const SoundPlayer&) = delete;
  SoundPlayer& operator=(const SoundPlayer&) = delete;

  /// What the next `Play` starts; the sound that plays now is not touched.
  void SetCue(std::shared_ptr<const SoundCue> cue) { f_next = std::move(cue); }
  const SoundCue* cue() const { return f_next.get(); }

  /// Starts the cue anew, also while paused. A sound that was still playing rings out beside it, unless it loops.
  /// Without a cue nothing happens.
  void Play();
  void Stop();
  void Pause(bool paused);
  bool paused() const { return f_voice.paused; }

  /// `PlayEnded` stays until the next `Play` or `Stop`. A paused sound counts as playing.
  Status status() const { return f_status; }
  bool IsPlaying() const { return f_status == Status::Preparing || f_status == Status::Playing; }
  /// How far the sound has come, in milliseconds; it starts again with every loop and is 0 while stopped.
  int64_t time() const { return static_cast<int64_t>(f_time * 1000); }

  void SetLoop(bool loop);
  bool loop() const { return f_voice.loop; }
  void SetVolume(float volume);
  float volume() const { return f_voice.volume; }
  /// 1 is the sound's own; 2 is an octave higher and takes half the time.
  void SetPitch(float pitch);
  float pitch() const { return f_voice.pitch; }
  /// Where every following `Play` starts, in milliseconds.
  void SetStartTime(int64_t milliseconds) { f_startTime = std::max<int64_t>(milliseconds, 0); }
  int64_t startTime() const { return f_startTime; }

 private:
  friend class SoundStage;
  void Advance(double seconds);
  /// From where the clock stands.
  void Sound();
  void Silence(bool ringOut);
  void Changed();

  SoundStage* f_stage;
  std::shared_ptr<const SoundCue> f_next, f_playing;
  SoundDevice::Voice f_voice;
  int32_t f_number = 0;
  Status f_status = Status::Stopped;
  double f_time = 0;
  int64_t f_startTime = 0;
};

}  // namespace engine
