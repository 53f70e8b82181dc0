/*
 * Loads the sounds of one clip, remembers the channels they play on, and stays alive after the
 * clip until its noises have ended.
 */
#include "match/clips/BaseClipSound.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"

namespace Orvane {

void BaseClipSound::Load(std::string_view soundNameSE, std::string_view soundNameVoice) {
  for (const std::string_view name : {soundNameSE, soundNameVoice})
    if (!name.empty()) resourceLoader()->LoadRsSound(name, this);
  SetPhase(PHASE_LOAD);
}

void BaseClipSound::PlaySE(int32_t seID, float speed) {
  // -1 is the ID that a SoundSource starts with, so a clip without a sound plays nothing.
  if (seID == -1 || !SOUND::SE().ID_EXISTS(seID)) return;
  f_seChannels.push_back(SOUND::SE().PLAY(seID, 1, speed));
  SetPhase(PHASE_PLAY);
}

void BaseClipSound::PlayVoice(int32_t voiceID) {
  if (voiceID == -1 || !SOUND::VOICE().ID_EXISTS(voiceID)) return;
  f_voiceChannels.push_back(SOUND::VOICE().PLAY(voiceID, 0, true));
  SetPhase(PHASE_PLAY);
}

void BaseClipSound::Stop(float fadeTime) {
  for (const int32_t channel : f_seChannels) SOUND::SE().STOP(channel, fadeTime);
  for (const int32_t channel : f_voiceChannels) SOUND::VOICE().STOP(channel, fadeTime);
}

void BaseClipSound::OnUpdate() {
  if (GetPhase() == PHASE_LOAD && !resourceLoader()->IsLoading()) SetPhase(PHASE_IDLE);
  if (GetPhase() != PHASE_PLAY && GetPhase() != PHASE_EXIT) return;
  // Only the channels of noises are cleared and waited for; a voice that is still playing does not
  // delay the exit.
  std::erase_if(f_seChannels, [](int32_t channel) { return !SOUND::SE().IS_PLAYING(channel); });
  if (GetPhase() == PHASE_EXIT && f_seChannels.empty()) Exit();
}

}  // namespace Orvane
