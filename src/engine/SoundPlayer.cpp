/*
 * Keeps the clock of each playing sound and lets the device follow it. The stage lists its
 * players, which enter and leave in their constructor and destructor, and moves them on once a
 * frame. Play sets status and time, Sound asks the device for a voice, and Advance leads from
 * Preparing through Playing to PlayEnded, or round the loop. With voice number 0 nothing is
 * audible, yet the clock runs.
 */
#include "engine/SoundPlayer.h"

namespace engine {

SoundStage::~SoundStage() {
  for (SoundPlayer* player : f_players) player->f_stage = nullptr;
}

void SoundStage::SetDevice(std::unique_ptr<SoundDevice> device) {
  // Voice numbers belong to the device that gave them, so they are given up before it goes. Each
  // sound then starts on the new one from where its clock stands.
  for (SoundPlayer* player : f_players) player->Silence(false);
  f_device = device != nullptr ? std::move(device) : std::make_unique<SoundDevice>();
  for (SoundPlayer* player : f_players)
    if (player->IsPlaying()) player->Sound();
}

bool SoundStage::AddSheet(std::string_view name, const std::string& path, std::vector<std::string>& errors) {
  std::shared_ptr<const SoundSheet> sheet = SoundSheet::Read(path, errors);
  if (sheet == nullptr) return false;
  AddSheet(name, std::move(sheet));
  return true;
}

void SoundStage::AddSheet(std::string_view name, std::shared_ptr<const SoundSheet> sheet) {
  constexpr float SHORT = 5;  // seconds: effects must answer a touch, music may take a moment
  RemoveSheet(name);
  for (const SoundCue& cue : sheet->cues()) {
    if (cue.length <= SHORT) f_device->Prepare({sheet, &cue});
  }
  f_sheets.push_back({std::string(name), std::move(sheet)});
}

void SoundStage::RemoveSheet(std::string_view name) {
  std::erase_if(f_sheets, [&](const Entry& entry) { return entry.name == name; });
}

const SoundSheet* SoundStage::FindSheet(std::string_view name) const {
  for (const Entry& entry : f_sheets) {
    if (entry.name == name) return entry.sheet.get();
  }
  return nullptr;
}

void SoundStage::Advance(float seconds) {
  for (SoundPlayer* player : f_players) player->Advance(seconds);
  f_device->Advance(seconds);
}

SoundPlayer::SoundPlayer(SoundStage& stage) : f_stage(&stage) { stage.f_players.push_back(this); }

SoundPlayer::~SoundPlayer() {
  if (f_stage == nullptr) return;
  Silence(false);
  std::erase(f_stage->f_players, this);
}

void SoundPlayer::Silence(bool ringOut) {
  if (f_number == 0) return;
  if (ringOut) f_stage->device().Release(f_number);
  else f_stage->device().Stop(f_number);
  f_number = 0;
}

void SoundPlayer::Play() {
  if (f_next == nullptr || f_stage == nullptr) return;
  // A loop would never ring out and a paused voice would never finish, so both are cut off.
  Silence(!f_voice.loop && !f_voice.paused);
  f_playing = f_next;
  f_voice.paused = false;
  f_status = Status::Preparing;
  f_time = static_cast<double>(f_startTime) / 1000;
  // A start 5 seconds into a loop of 2 begins at 1.
  if (f_voice.loop) f_time = std::fmod(f_time, f_playing->length);
  Sound();
}

void SoundPlayer::Sound() {
  // At or past the end no voice is asked for; Advance still brings the sound to PlayEnded.
  if (f_time < f_playing->length) f_number = f_stage->device().Start(f_playing, f_voice, static_cast<float>(f_time));
}

void SoundPlayer::Stop() {
  Silence(false);
  f_playing = nullptr;
  f_status = Status::Stopped;
  f_time = 0;
}

void SoundPlayer::Pause(bool paused) {
  f_voice.paused = paused;
  Changed();
}

void SoundPlayer::SetLoop(bool loop) {
  f_voice.loop = loop;
  Changed();
}

void SoundPlayer::SetVolume(float volume) {
  f_voice.volume = std::max(volume, 0.0f);
  Changed();
}

void SoundPlayer::SetPitch(float pitch) {
  f_voice.pitch = std::clamp(pitch, 0.125f, 8.0f);
  Changed();
}

void SoundPlayer::Changed() {
  if (f_number != 0) f_stage->device().Change(f_number, f_voice);
}

void SoundPlayer::Advance(double seconds) {
  if (!IsPlaying() || f_voice.paused) return;
  // The clock waits for the device, so that it does not run ahead of what is heard. Without a
  // voice there is nothing to wait for.
  if (f_status == Status::Preparing) {
    // The frame's seconds passed before the sound was asked for: it starts with the next frame.
    if (f_number == 0 || f_stage->device().IsReady(f_number)) f_status = Status::Playing;
    return;
  }
  f_time += seconds * f_voice.pitch;
  if (f_time < f_playing->length) return;
  if (f_voice.loop) {
    // What runs over carries into the next round: 2.03 in a loop of 2 seconds goes on at 0.03.
    f_time = std::fmod(f_time, f_playing->length);
  } else {
    f_time = f_playing->length;
    f_status = Status::PlayEnded;
    Silence(true);
  }
}

}  // namespace engine
