/*
 * Plays cues on a fixed stock of channels for music, effects and voices. Sound builds one
 * SoundChannels for each kind on waking, and each of these picks a SoundObject for a new sound,
 * which finds its sheet through Resource and drives one CueSource. A sound is chosen by number:
 * the list in Sound turns the number into a sheet name, and the sheet turns it into a cue name.
 * Fades, repeats and the natural end of a sound are handled in OnLateUpdate, so Play and Stop with
 * a fade only set up what later frames carry out.
 */
#include "assets/Sound.h"

#include "assets/Resource.h"
#include "engine/Camera.h"
#include "engine/SoundComponents.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"

#include <algorithm>

namespace Orvane {

DEFINE_CLASS(Sound, Object, "Sound")
DEFINE_CLASS(SoundObject, Object, "SoundObject")

namespace {
/// The common voice, the announcer and one for each character of a match.
constexpr int32_t VOICES_MIN = 16;
/// The effects' own voices, which can be played faster and slower.
constexpr uint32_t VOICE_POOL_ID_EFFECT = 1;
constexpr float OWNER_FADE_TIME = 0.5f;
}  // namespace

// One channel

void SoundObject::Init(SoundType type) {
  f_soundType = type;
  f_audio = sceneObject()->AddComponent<engine::CueSource>();
  if (type == SoundType::Effect) f_audio->voicePoolIdentifier = VOICE_POOL_ID_EFFECT;
}

void SoundObject::SetOwner(Task* owner) { f_owner = owner; }
Task* SoundObject::GetOwner() const { return static_cast<Task*>(f_owner.get()); }

std::shared_ptr<RsSound> SoundObject::FindSheet(std::string_view soundName) const {
  return Resource::GetInstance()->GetRsSound(soundName);
}

// The number is stored even when the list does not know it; sheet and sheet name then stay as they
// were. Start looks up the cue by this number, so it has to be set before.
void SoundObject::SetSoundNo(int32_t soundNo) {
  f_soundNo = soundNo;
  const std::string& name = Sound::GetInstance()->GetSoundName(f_soundType, soundNo);
  if (!name.empty()) SetSoundName(name);
}

void SoundObject::SetSoundName(std::string_view soundName) {
  auto sheet = FindSheet(soundName);
  if (sheet == nullptr) return;
  f_rsSound = std::move(sheet);
  f_soundName = soundName;
}

void SoundObject::Start(int64_t startOffset) {
  const std::string* cue = f_rsSound->GetCueName(f_soundNo);
  f_audio->cueSheet = f_rsSound->GetCueSheetName();
  f_audio->cueName = cue != nullptr ? *cue : std::string();
  f_audio->SetStartTime(startOffset);
  f_audio->Pause(false);
  f_audio->Play();
}

// A count of 3 leaves 2 repeats after this round, -1 stays -1, and anything below that plays once.
// A count of 0, or a channel that has not had a sheet yet, changes nothing.
void SoundObject::Play(float fadeTime, int32_t playCount, int64_t startOffset) {
  if (playCount == 0 || f_rsSound == nullptr) return;
  // Whatever the sound before was turned down to.
  f_volumes[VolumeType::Normal] = {};
  Volume& fade = f_volumes[VolumeType::Fade];
  fade = {};
  if (fadeTime > 0) {
    // StartFade takes the present value as its starting point, so the layer must be at 0 first.
    fade.value = 0;
    StartFade(VolumeType::Fade, FadeMode::In, 1, fadeTime);
  }
  f_repeatCount = playCount == -1 ? -1 : std::max(playCount - 1, 0);
  f_playing = true;
  f_paused = false;
  UpdateVolume();
  f_audio->SetLoop(f_repeatCount == -1 && f_soundType == SoundType::Stream);
  Start(startOffset);
}

// It does not set f_playing, so Stop and Pause pass it by. SetSoundName keeps the old name when
// the sheet is not loaded, and the comparison then prevents the old sheet from being played.
void SoundObject::PlayOneShot(std::string_view soundName, int64_t startOffset) {
  SetSoundName(soundName);
  if (f_rsSound == nullptr || f_soundName != soundName) return;
  UpdateVolume();
  f_audio->SetLoop(false);
  Start(startOffset);
}

// With a fade the channel goes on counting as playing until AdvanceFades reaches the end and, for
// OutStop, calls this again with 0. Only then are the owner, number and name cleared.
void SoundObject::Stop(float fadeTime, FadeMode fadeMode) {
  if (!f_playing) return;
  if (fadeTime > 0) {
    StartFade(VolumeType::Fade, fadeMode, 0, fadeTime);
    return;
  }
  f_audio->Stop();
  f_audio->SetLoop(false);
  f_playing = f_paused = false;
  f_repeatCount = 0;
  f_owner = nullptr;
  f_soundNo = -1;
  f_soundName.clear();
}

void SoundObject::Pause(bool paused) {
  // One that has ended would be heard once more after the pause.
  if (!f_playing || (!paused && !f_paused)) return;
  f_paused = paused;
  if (paused) f_audio->Pause(true);
  else f_audio->Play();
}

bool SoundObject::IsSounding() const {
  return f_audio->status() == engine::SoundPlayer::Status::Preparing || f_audio->status() == engine::SoundPlayer::Status::Playing;
}

void SoundObject::SetSpeed(float speed) {
  // The player wants a factor for the length, the inverse of speed: 2 gives 0.5, half as long.
  // Zero and negative speeds leave the last setting.
  if (speed > 0) f_audio->SetTimeStretch(1 / speed);
}

int64_t SoundObject::GetTime() const { return f_audio->time(); }

void SoundObject::StartFade(VolumeType type, FadeMode mode, float end, float time) {
  Volume& volume = f_volumes[type];
  volume = {volume.value, mode, volume.value, end, time, 0};
}

// Without a fade it also ends one that is running on this layer, which would otherwise overwrite
// the value in the next frame. The new product reaches the player in OnLateUpdate.
void SoundObject::SetVolume(VolumeType type, float volume, float fadeTime) {
  if (fadeTime > 0) {
    StartFade(type, volume < GetVolume(type) ? FadeMode::Out : FadeMode::In, volume, fadeTime);
    return;
  }
  f_volumes[type].value = volume;
  f_volumes[type].fadeMode = FadeMode::None;
  f_volumeUpdated = true;
}

void SoundObject::UpdateVolume() {
  f_volumeUpdated = false;
  float product = 1;
  for (const Volume& volume : f_volumes) product *= volume.value;
  f_audio->SetVolume(product);
}

void SoundObject::AdvanceFades(float seconds) {
  for (Volume& volume : f_volumes) {
    if (volume.fadeMode == FadeMode::None) continue;
    f_volumeUpdated = true;
    volume.lapsedTime += seconds;
    if (volume.lapsedTime < volume.fadeTime) {
      // From 1 to 0 in 0.5 seconds, after 0.125 seconds: 1 + (0 - 1) / 0.5 * 0.125 = 0.75.
      volume.value = volume.fadeStartValue + (volume.fadeEndValue - volume.fadeStartValue) / volume.fadeTime * volume.lapsedTime;
      continue;
    }
    if (std::exchange(volume.fadeMode, FadeMode::None) == FadeMode::OutStop) Stop(0, FadeMode::OutStop);
    volume.value = volume.fadeEndValue;
  }
}

void SoundObject::OnLateUpdate() {
  if (f_audio == nullptr) return;
  // Music repeats in its player, and nobody says a line over and over.
  const bool repeats = f_repeatCount > 0 || (f_repeatCount == -1 && f_soundType == SoundType::Effect);
  // This comes before the check for the end below, which would stop a sound that still has rounds
  // to play.
  if (f_playing && repeats && !IsSounding()) {
    if (f_repeatCount > 0) --f_repeatCount;
    f_audio->Play();
  }
  AdvanceFades(engine::World::Current().clock().deltaTime());
  if (f_volumeUpdated) UpdateVolume();
  // It has ended, or no sheet has its cue.
  if (!f_suspend && !IsSounding()) Stop(0, FadeMode::OutStop);
}

void SoundObject::OnSuspend() {
  // One-shots too, which no channel counts as playing.
  if (f_audio == nullptr || !IsSounding()) return;
  // While this is set, OnLateUpdate does not take a silent player for a sound that has ended.
  f_suspend = true;
  f_audio->Pause(true);
}

void SoundObject::OnResume() {
  f_suspend = false;
  if (f_audio != nullptr) f_audio->Pause(false);
}

// The channels of a kind

SoundChannels::SoundChannels(Object* parent, SoundType type, int32_t count) : f_type(type) {
  f_volumes.values.fill(1);
  const auto make = [&] {
    auto* channel = parent->scene().Create("SoundObject", parent->sceneObject())->AddComponent<SoundObject>();
    channel->Init(type);
    return channel;
  };
  for (int32_t i = 0; i < count; ++i) f_channels.emplace_back(make());
  if (type != SoundType::Stream) f_oneShot = make();
}

SoundObject* SoundChannels::At(int32_t channel) const {
  return channel >= 0 && static_cast<size_t>(channel) < f_channels.size() ? f_channels[static_cast<size_t>(channel)].get()
                                                                          : nullptr;
}

bool SoundChannels::IsPlaying() const {
  return std::ranges::any_of(f_channels, [](const auto& channel) { return channel->IsPlaying(); });
}

// The first idle channel wins. Otherwise the least important one is taken, but only if it ranks
// strictly below the new sound: with 128, 100 and 128 busy, a sound of 128 gets channel 1, while
// against three of 128 it gets -1.
int32_t SoundChannels::FindChannel(int32_t priority) const {
  const auto idle = std::ranges::find_if(f_channels, [](const auto& channel) { return !channel->IsPlaying(); });
  if (idle != f_channels.end()) return static_cast<int32_t>(idle - f_channels.begin());
  const auto least = std::ranges::min_element(f_channels, {}, [](const auto& channel) { return channel->GetPriority(); });
  return least != f_channels.end() && (*least)->GetPriority() < priority ? static_cast<int32_t>(least - f_channels.begin()) : -1;
}

int32_t SoundChannels::Play(std::string_view soundName, const Options& options) {
  const int32_t number = FindChannel(options.priority);
  if (number == -1) return -1;
  SoundObject& channel = *At(number);
  channel.SetSoundNo(f_soundNo);
  channel.SetSoundName(soundName);
  channel.SetPriority(options.priority);
  // Replaces the owner of the sound that had the channel, so the end of that task cannot cut the
  // new one.
  channel.SetOwner(options.stopWhenExitedOwner ? TaskManager::GetInstance()->GetCurrentTask() : nullptr);
  channel.SetSpeed(options.speed);
  channel.Play(options.fadeTime, options.playCount, options.startOffset);
  return number;
}

int32_t SoundChannels::Play(int32_t soundNo, const Options& options) {
  const std::string& name = Sound::GetInstance()->GetSoundName(f_type, soundNo);
  if (name.empty()) return -1;
  // The overload by name reads the cue number from here, so it has to be stored first.
  f_soundNo = soundNo;
  return Play(name, options);
}

void SoundChannels::PlayOneShot(std::string_view soundName, int64_t startOffset, float speed) {
  if (f_oneShot == nullptr) return;
  f_oneShot->SetSoundNo(f_soundNo);
  f_oneShot->SetSpeed(speed);
  f_oneShot->PlayOneShot(soundName, startOffset);
}

void SoundChannels::PlayOneShot(int32_t soundNo, int64_t startOffset, float speed) {
  const std::string& name = Sound::GetInstance()->GetSoundName(f_type, soundNo);
  if (name.empty()) return;
  f_soundNo = soundNo;
  PlayOneShot(name, startOffset, speed);
}

// At gives null for -1, so the first line does nothing then and the loop ends the channels without
// a fade. Other numbers outside the set do nothing, and the one-shot channel is not reached.
void SoundChannels::Stop(int32_t channel, float fadeTime, FadeMode fadeMode) {
  if (SoundObject* one = At(channel)) one->Stop(fadeTime, fadeMode);
  if (channel != -1) return;
  for (const auto& each : f_channels) each->Stop(0, FadeMode::OutStop);
}

void SoundChannels::Pause(int32_t channel, bool paused) {
  if (SoundObject* one = At(channel)) one->Pause(paused);
  if (channel != -1) return;
  for (const auto& each : f_channels) each->Pause(paused);
}

// The owner must not be null, as null equals that of each channel without one. Letting go of the
// owner keeps a channel in its fade from being stopped again for the same task.
void SoundChannels::StopOwned(const Task* owner) {
  for (const auto& channel : f_channels) {
    if (channel->GetOwner() != owner) continue;
    channel->Stop(OWNER_FADE_TIME, FadeMode::OutStop);
    channel->SetOwner(nullptr);
  }
}

void SoundChannels::SetVolume(VolumeType type, float volume, float fadeTime) {
  // Holds the target, so GetVolume answers the final value while the channels are still fading.
  f_volumes[type] = volume;
  for (const auto& channel : f_channels) channel->SetVolume(type, volume, fadeTime);
  if (f_oneShot != nullptr) f_oneShot->SetVolume(type, volume, fadeTime);
}

// All of them

void Sound::OnAwake() {
  auto* initializer = scene().FindComponent<engine::CueInitializer>();
  if (initializer == nullptr) initializer = sceneObject()->AddComponent<engine::CueInitializer>();
  initializer->Initialize();
  const SystemConfig::Sound config = systemConfig() != nullptr ? systemConfig()->sound : SystemConfig::Sound();
  f_sets[Type::Stream] = std::make_unique<SoundChannels>(this, Type::Stream, config.streamMax);
  f_sets[Type::Effect] = std::make_unique<SoundChannels>(this, Type::Effect, config.effectMax);
  // A setting of 8 still gives 16 channels, since the voice player uses fixed numbers up to 15.
  f_sets[Type::Voice] = std::make_unique<SoundChannels>(this, Type::Voice, std::max(config.voiceMax, VOICES_MIN));
  TaskManager::GetInstance()->SetReleaser(TaskManager::Owned::Sounds,
                                          [](Task* owner) { GetInstance()->StopSoundTaskOwned(owner); });
}

void Sound::SetTargetCamera(engine::Camera* targetCamera) {
  f_targetCamera = targetCamera;
  if (targetCamera == nullptr) return;
  auto* listener = targetCamera->GetComponent<engine::CueListener>();
  if (listener == nullptr) listener = targetCamera->sceneObject()->AddComponent<engine::CueListener>();
  listener->SetEnabled(true);
}

void Sound::AddSoundData(Type type, std::string_view soundName, int32_t soundID) {
  if (!soundName.empty()) f_soundDataList[type].try_emplace(soundID, soundName);
}

const std::string& Sound::GetSoundName(Type type, int32_t soundID) const {
  static const std::string none;
  const auto found = f_soundDataList[type].find(soundID);
  return found != f_soundDataList[type].end() ? found->second : none;
}

void Sound::StopSoundTaskOwned(const Task* owner) {
  for (const auto& set : f_sets) set->StopOwned(owner);
}

}  // namespace Orvane
