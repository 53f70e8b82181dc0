/*
 * Counts a character's detail voices and plays them in turn. Until SetCharacter has found at least
 * one, PlayNext does nothing.
 */
#include "screens/character/DetailVoices.h"

#include "assets/SoundPlayers.h"
#include "masterdata/Characters.h"
#include "masterdata/Sounds.h"

#include <algorithm>

namespace Orvane {

void DetailVoices::SetCharacter(const CharacterInfo& info, Task* owner) {
  f_index = 0;
  f_max = info.voiceInfo == nullptr
              ? 0
              : static_cast<int32_t>(std::ranges::count_if(info.voiceInfo->detailVoiceIDs, [](int32_t ID) { return ID > 0; }));
  if (f_max == 0) return;
  SOUND::LoadVoice(&info, owner);
  SOUND::VOICE_CHARACTER_GROUP_SET(0, info.voiceInfo);
}

void DetailVoices::PlayNext() {
  if (f_max == 0) return;
  SOUND::VOICE().PLAY(0, static_cast<Define::CharacterVoice>(+Define::CharacterVoice::Detail01 + f_index));
  // With three voices the index runs 0, 1, 2 and then 0 again. The return above keeps the modulo
  // from dividing by zero.
  f_index = (f_index + 1) % f_max;
}

}  // namespace Orvane
