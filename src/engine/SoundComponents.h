#pragma once

#include <memory>
#include <string>

#include "engine/Asset.h"
#include "engine/Scene.h"
#include "engine/SoundPlayer.h"

namespace engine {

/// The sound of the running world. It moves on with every rendered frame, by real time.
SoundStage& Sounds();

/// A single sound as an asset of its own.
class AudioClip final : public Asset {
 public:
  explicit AudioClip(SoundCue cue);
  std::string_view kind() const override { return "AudioClip"; }
  const std::shared_ptr<const SoundCue>& cue() const { return f_cue; }
  float length() const { return f_cue->length; }

 private:
  std::shared_ptr<const SoundCue> f_cue;
};

/// Plays a clip. Times are seconds.
class AudioSource final : public Component {
 public:
  DECLARE_CLASS()

  std::shared_ptr<AudioClip> clip;
  int32_t priority = 128;
  float spatialBlend = 0, panStereo = 0, minDistance = 1, maxDistance = 500;

  /// Goes on after a pause, else starts the clip.
  void Play();
  void Stop() { f_player.Stop(); }
  void Pause() { f_player.Pause(true); }
  /// Another clip, once, beside what plays already.
  void PlayOneShot(const std::shared_ptr<AudioClip>& other);
  bool IsPlaying() const { return f_player.IsPlaying() && !f_player.paused(); }
  float time() const { return static_cast<float>(f_player.time()) / 1000; }
  void SetTime(float seconds);
  float volume() const { return f_player.volume(); }
  void SetVolume(float volume) { f_player.SetVolume(volume); }
  float pitch() const { return f_player.pitch(); }
  void SetPitch(float pitch) { f_player.SetPitch(pitch); }
  bool loop() const { return f_player.loop(); }
  void SetLoop(bool loop) { f_player.SetLoop(loop); }

 private:
  SoundPlayer f_player{Sounds()};
  SoundPlayer f_oneShot{Sounds()};
};

/// Where a camera hears from.
class AudioListener final : public Component {
 public:
  DECLARE_CLASS()
};

// Cue sheets. The scene may lack all of these but the sources; then no sheet loads and all is silent.

/// Makes the cue sheets usable. Sheets are only read once it has been initialised.
class CueInitializer final : public Component {
 public:
  DECLARE_CLASS()

  bool useFileSystem = true, useSound = true, useDecrypter = false;
  std::string decrypterKey, decrypterAuthenticationFile;

  void Initialize();
  static bool IsInitialized();
};

class CueErrorHandler final : public Component {
 public:
  DECLARE_CLASS()
};

/// The one component through which sounds move on in the scene.
class CueServer final : public Component {
 public:
  DECLARE_CLASS()
};

class CueListener final : public Component {
 public:
  DECLARE_CLASS()
};

/// Plays cues of a sheet by name. Times are milliseconds.
class CueSource final : public Component {
 public:
  DECLARE_CLASS()

  std::string cueSheet, cueName;
  /// Kept for the device; none of ours needs it.
  uint32_t voicePoolIdentifier = 0;

  /// Starts the cue anew, also while paused. Silent when the sheet or the cue is missing.
  void Play();
  void Stop() { f_player.Stop(); }
  void Pause(bool paused) { f_player.Pause(paused); }
  bool IsPaused() const { return f_player.paused(); }
  /// `PlayEnded` stays until the next `Play` or `Stop`.
  SoundPlayer::Status status() const { return f_player.status(); }
  int64_t time() const { return f_player.time(); }
  int64_t startTime() const { return f_player.startTime(); }
  void SetStartTime(int64_t milliseconds) { f_player.SetStartTime(milliseconds); }
  bool loop() const { return f_player.loop(); }
  void SetLoop(bool loop) { f_player.SetLoop(loop); }
  float volume() const { return f_player.volume(); }
  void SetVolume(float volume) { f_player.SetVolume(volume); }
  float pitch() const { return f_pitch; }
  void SetPitch(float pitch);
  /// How much longer the sound takes than its own length: 2 is half speed. The pitch goes along.
  float timeStretch() const { return f_timeStretch; }
  void SetTimeStretch(float ratio);

 private:
  SoundPlayer f_player{Sounds()};
  float f_pitch = 1, f_timeStretch = 1;
};

}  // namespace engine
