/*
 * Connects the scene's sound components with the one SoundStage that the current world keeps in
 * its state. A source turns its clip, or the names of a sheet and a cue, into a SoundCue and hands
 * it to its SoundPlayer, first with SetCue, then Play. The timing is left to the players.
 */
#include "engine/SoundComponents.h"

#include "engine/World.h"

namespace engine {

namespace {

struct WorldSounds {
  SoundStage stage;
  bool initialized = false;
};

}  // namespace

SoundStage& Sounds() { return World::Current().State<WorldSounds>().stage; }

AudioClip::AudioClip(SoundCue cue) : Asset(cue.name) {
  std::shared_ptr<const SoundSheet> sheet = SoundSheet::Make({std::move(cue)});
  // Shares ownership of the one-cue sheet but points at the cue in it, so the sheet lives as long
  // as anybody holds the cue.
  f_cue = {sheet, sheet->cues().data()};
}

DEFINE_CLASS(AudioSource, Component, "engine.AudioSource", FIELD(AudioSource, clip), FIELD(AudioSource, priority),
             FIELD(AudioSource, spatialBlend), FIELD(AudioSource, panStereo), FIELD(AudioSource, minDistance),
             FIELD(AudioSource, maxDistance))
DEFINE_CLASS(AudioListener, Component, "engine.AudioListener")
DEFINE_CLASS(CueInitializer, Component, "engine.CueInitializer", FIELD(CueInitializer, useFileSystem),
             FIELD(CueInitializer, useSound), FIELD(CueInitializer, useDecrypter), FIELD(CueInitializer, decrypterKey),
             FIELD(CueInitializer, decrypterAuthenticationFile))
DEFINE_CLASS(CueErrorHandler, Component, "engine.CueErrorHandler")
DEFINE_CLASS(CueServer, Component, "engine.CueServer")
DEFINE_CLASS(CueListener, Component, "engine.CueListener")
DEFINE_CLASS(CueSource, Component, "engine.CueSource", FIELD(CueSource, cueSheet), FIELD(CueSource, cueName))

void AudioSource::Play() {
  // The player's own Play would start anew, so a paused sound only has its pause lifted.
  if (f_player.paused() && f_player.IsPlaying()) {
    f_player.Pause(false);
    return;
  }
  f_player.SetCue(clip != nullptr ? clip->cue() : nullptr);
  f_player.Play();
}

void AudioSource::PlayOneShot(const std::shared_ptr<AudioClip>& other) {
  if (other == nullptr) return;
  f_oneShot.SetVolume(f_player.volume());
  f_oneShot.SetPitch(f_player.pitch());
  f_oneShot.SetCue(other->cue());
  f_oneShot.Play();
}

void AudioSource::SetTime(float seconds) { f_player.SetStartTime(static_cast<int64_t>(seconds * 1000)); }

void CueInitializer::Initialize() { World::Current().State<WorldSounds>().initialized = useSound; }
bool CueInitializer::IsInitialized() { return World::Current().State<WorldSounds>().initialized; }

void CueSource::Play() {
  const SoundSheet* sheet = Sounds().FindSheet(cueSheet);
  f_player.SetCue(sheet != nullptr ? sheet->Find(cueName) : nullptr);
  // Without a cue the player's Play would leave the old sound running, hence the Stop.
  if (f_player.cue() != nullptr) f_player.Play();
  else f_player.Stop();
}

void CueSource::SetPitch(float pitch) {
  f_pitch = pitch;
  // The player has one rate for both: pitch 1 at stretch 2 gives 0.5, half speed and an octave
  // lower.
  f_player.SetPitch(f_pitch / f_timeStretch);
}

void CueSource::SetTimeStretch(float ratio) {
  f_timeStretch = std::clamp(ratio, 0.125f, 8.0f);
  f_player.SetPitch(f_pitch / f_timeStretch);
}

}  // namespace engine
