#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace engine {

struct SoundCue;

/// Makes audible what the players do; it decides nothing. This one is silent, for tests and machines without a sound
/// card: as the clock plays the sounds, they last as long as ever.
class SoundDevice {
 public:
  struct Voice {
    float volume = 1, pitch = 1;
    bool loop = false, paused = false;
  };

  virtual ~SoundDevice() = default;

  /// Ahead of time, so that the cue starts at once when it is asked for.
  virtual void Prepare(const std::shared_ptr<const SoundCue>& cue) {}
  /// Starts the cue `start` seconds in; answers the voice's number, 0 when none is free.
  virtual int32_t Start(const std::shared_ptr<const SoundCue>& cue, const Voice& voice, float start) { return 0; }
  /// False while the cue is still being rendered or decoded.
  virtual bool IsReady(int32_t voice) { return true; }
  virtual void Change(int32_t voice, const Voice& settings) {}
  virtual void Stop(int32_t voice) {}
  /// Nobody will change this voice any more: it rings out and is free again.
  virtual void Release(int32_t voice) {}
  /// A frame is over. What begins between two of these begins at once.
  virtual void Advance(float seconds) {}
};

/// OpenAL, or null when there is no device to open.
std::unique_ptr<SoundDevice> OpenSoundDevice();
/// The same with a WAV file in place of the loudspeaker, which grows with the frames, however fast they come. Null when it
/// cannot be written.
std::unique_ptr<SoundDevice> RecordSound(const std::string& path);

}  // namespace engine
