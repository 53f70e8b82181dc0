#pragma once

#include "engine/EnumArray.h"
#include "engine/OrderedMap.h"
#include "framework/Object.h"

#include <array>
#include <unordered_map>

namespace engine {
class Camera;
class CueSource;
}

namespace Orvane {

class RsSound;
class Task;

enum class SoundType : int32_t { Stream, Effect, Voice, Num };

/// One channel: it plays a cue of a loaded sheet, repeats and fades it. Its loudness is the product of six layers. It
/// follows the rendered frames.
class SoundObject final : public Object {
 public:
  DECLARE_CLASS()

  enum class VolumeType : int32_t { Normal, Offset, Mute, System, Master, Fade, Num };
  /// `OutStop` ends the sound with the fade, `Out` goes on unheard.
  enum class FadeMode : int32_t { None, In, Out, OutStop };

  void Init(SoundType type);
  /// Chooses a sound by the number of its cue; the sheet that holds it must be loaded, or the sound before stays.
  void SetSoundNo(int32_t soundNo);
  int32_t GetSoundNo() const { return f_soundNo; }
  /// The name of the sheet.
  void SetSoundName(std::string_view soundName);
  const std::string& GetSoundName() const { return f_soundName; }

  /// Fades in over seconds, plays so many times, or for ever with -1, from an offset in milliseconds.
  void Play(float fadeTime, int32_t playCount, int64_t startOffset);
  /// Beside the rules for channels: no repeats, no fade.
  void PlayOneShot(std::string_view soundName, int64_t startOffset);
  bool IsPlaying() const { return f_playing; }
  void Stop(float fadeTime, FadeMode fadeMode);
  bool IsFadingOut() const { return f_playing && f_volumes[VolumeType::Fade].fadeMode == FadeMode::OutStop; }
  /// The end of a pause starts the cue anew.
  void Pause(bool paused);
  bool IsPausing() const { return f_paused; }

  void SetVolume(float volume, float fadeTime = 0) { SetVolume(VolumeType::Normal, volume, fadeTime); }
  void SetVolume(VolumeType type, float volume, float fadeTime);
  float GetVolume(VolumeType type = VolumeType::Normal) const { return f_volumes[type].value; }
  void SetSpeed(float speed);
  /// Milliseconds.
  int64_t GetTime() const;
  /// A more important sound may take the channel.
  void SetPriority(int32_t priority) { f_priority = priority; }
  int32_t GetPriority() const { return f_priority; }
  /// The sound ends with the task.
  void SetOwner(Task* owner);
  Task* GetOwner() const;

  void OnLateUpdate() override;
  void OnSuspend() override;
  void OnResume() override;

 private:
  struct Volume {
    float value = 1;
    FadeMode fadeMode = FadeMode::None;
    float fadeStartValue = 0, fadeEndValue = 0;
    // Seconds.
    float fadeTime = 0, lapsedTime = 0;
  };

  void Start(int64_t startOffset);
  /// Starting, playing or paused.
  bool IsSounding() const;
  void StartFade(VolumeType type, FadeMode mode, float end, float time);
  void AdvanceFades(float seconds);
  void UpdateVolume();
  std::shared_ptr<RsSound> FindSheet(std::string_view soundName) const;

  engine::Ref<engine::CueSource> f_audio;
  std::shared_ptr<RsSound> f_rsSound;
  engine::EnumArray<VolumeType, Volume> f_volumes;
  bool f_volumeUpdated = false;
  int32_t f_priority = 0;
  bool f_paused = false, f_suspend = false, f_playing = false;
  int32_t f_soundNo = -1;
  std::string f_soundName;
  SoundType f_soundType = SoundType::Effect;
  /// After the present one; -1 for ever.
  int32_t f_repeatCount = 0;
  engine::Ref<engine::RefTarget> f_owner;
};

/// The channels of one kind, made once. A new sound takes an idle one, or else that of a less important sound.
class SoundChannels {
 public:
  using FadeMode = SoundObject::FadeMode;
  using VolumeType = SoundObject::VolumeType;

  SoundChannels(Object* parent, SoundType type, int32_t count);

  struct Options {
    int32_t priority = 128;
    /// Seconds.
    float fadeTime = 0;
    /// -1 for ever.
    int32_t playCount = 1;
    /// Milliseconds.
    int64_t startOffset = 0;
    /// The sound ends with the task that is called now.
    bool stopWhenExitedOwner = true;
    float speed = 1;
  };
  /// Answers the channel; -1 when none is free, or the cue is in no loaded sheet.
  int32_t Play(std::string_view soundName, const Options& options);
  int32_t Play(int32_t soundNo, const Options& options);
  /// On a channel of its own: it never fails for want of one, and cuts the one before.
  void PlayOneShot(std::string_view soundName, int64_t startOffset = 0, float speed = 1);
  void PlayOneShot(int32_t soundNo, int64_t startOffset = 0, float speed = 1);
  /// Channel -1 means all, at once.
  void Stop(int32_t channel, float fadeTime, FadeMode fadeMode = FadeMode::OutStop);
  void StopAll() { Stop(-1, 0); }
  void Pause(int32_t channel, bool paused);
  void StopOwned(const Task* owner);

  /// A layer of all channels.
  void SetVolume(VolumeType type, float volume, float fadeTime);
  float GetVolume(VolumeType type) const { return f_volumes[type]; }
  const std::vector<engine::Ref<SoundObject>>& channels() const { return f_channels; }
  /// Null outside.
  SoundObject* At(int32_t channel) const;
  bool IsPlaying() const;

 private:
  int32_t FindChannel(int32_t priority) const;

  const SoundType f_type;
  std::vector<engine::Ref<SoundObject>> f_channels;
  engine::Ref<SoundObject> f_oneShot;
  engine::EnumArray<VolumeType, float> f_volumes;
  /// The last one that was asked for by number.
  int32_t f_soundNo = -1;
};

/// All that is heard: music, effects and voices, and which loaded sheet holds which cue. Game code plays through `SOUND`.
class Sound final : public Object {
 public:
  DECLARE_CLASS()
  using Type = SoundType;

  static Sound* GetInstance() { return &Single<Sound>("Sound"); }

  SoundChannels& stream() { return *f_sets[Type::Stream]; }
  SoundChannels& effect() { return *f_sets[Type::Effect]; }
  SoundChannels& voice() { return *f_sets[Type::Voice]; }
  const std::vector<engine::Ref<SoundObject>>& streams() { return stream().channels(); }
  const std::vector<engine::Ref<SoundObject>>& effects() { return effect().channels(); }
  const std::vector<engine::Ref<SoundObject>>& voices() { return voice().channels(); }

  /// Where the player hears from.
  void SetTargetCamera(engine::Camera* targetCamera);
  engine::Camera* GetTargetCamera() const { return f_targetCamera; }

  /// The first sheet that brings a number keeps it.
  void AddSoundData(Type type, std::string_view soundName, int32_t soundID);
  /// Empty for an unknown number.
  const std::string& GetSoundName(Type type, int32_t soundID) const;
  const std::unordered_map<int32_t, std::string>& SoundDataList(Type type) const { return f_soundDataList[type]; }
  void ClearSoundDataList(Type type) { f_soundDataList[type].clear(); }
  void StopSoundTaskOwned(const Task* owner);

  void OnAwake() override;

 private:
  engine::EnumArray<Type, std::unique_ptr<SoundChannels>> f_sets;
  engine::EnumArray<Type, std::unordered_map<int32_t, std::string>> f_soundDataList;
  engine::Ref<engine::Camera> f_targetCamera;
};

}  // namespace Orvane
