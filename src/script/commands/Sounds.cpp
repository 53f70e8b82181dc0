// Music, sounds and voices.
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "masterdata/Data.h"
#include "masterdata/Sounds.h"
#include "script/ScriptPlayer.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

constexpr float FADE_TIME = 2;
// The voice commands here watch this one channel. TO_THE_END is a marker, not a time, which is why
// it lies below 0.
constexpr int32_t VOICE_CHANNEL = 15, TO_THE_END = -100;

void PlayMusic(ScriptPlayer& player, Arguments arguments) {
  const int32_t cueID = arguments[0];
  const SoundCueInfo* cue = Data::GetSoundCueInfo(SoundCueType::BGM, cueID);
  // An unknown cue leaves the music as it is and does not hold the script.
  if (cue == nullptr) return;
  // -1 means that nothing is saved. Only the first change of music saves, so after tracks A, B and
  // C a reset goes back to A, not to B.
  if (player.restoreSoundID == -1) player.restoreSoundID = SOUND::BGM().PLAYING_SOUND_NO_GET();
  // The sheet goes with the script.
  player.resourceLoader()->LoadRsSound("Sounds/" + cue->sheetName, &player);
  // The cue can't be played before its sheet is loaded, so the script is held until then. The ID
  // is captured by value, because the function runs after this one has returned.
  player.HoldUntil([&player, cueID] {
    if (player.resourceLoader()->IsLoading(&player)) return false;
    SOUND::BGM().PLAY(cueID, FADE_TIME, true);
    return true;
  });
}

void WaitForVoice(ScriptPlayer& player, Arguments arguments) {
  player.WaitForPlayer([threshold = arguments[0]] {
    // Other negative thresholds never end the wait from here, even when the voice is silent.
    if (threshold < 0 && threshold != TO_THE_END) return false;
    // A voice that has stopped ends the wait whatever the threshold, so asking for 5000 of a voice
    // that stops at 3000 does not hang.
    if (!SOUND::VOICE().IS_PLAYING(VOICE_CHANNEL)) return true;
    const int64_t time = SOUND::VOICE().TIME_GET(VOICE_CHANNEL);
    return threshold == TO_THE_END ? time == 0 : time >= threshold;
  });
}

constexpr ScriptAction ACTIONS[] = {
    {SOUND_BGM_PLAY, PlayMusic},
    {SOUND_BGM_RESET,
     [](ScriptPlayer& player, Arguments) {
       // The exchange empties the slot, so a second reset does nothing and the next PlayMusic
       // saves afresh.
       if (const int32_t cueID = std::exchange(player.restoreSoundID, -1); cueID != -1) SOUND::BGM().PLAY(cueID, FADE_TIME, true);
     }},
    {SOUND_SE_PLAY, [](ScriptPlayer&, Arguments arguments) { SOUND::SE().PLAY(arguments[0]); }},
    {SOUND_JINGLE_PLAY, [](ScriptPlayer&, Arguments arguments) { SOUND::JINGLE().PLAY(arguments[0]); }},
    {SOUND_VOICE_PLAY, [](ScriptPlayer&, Arguments arguments) { SOUND::VOICE().PLAY(arguments[0], 0, true); }},
    {SOUND_VOICE_WAIT, WaitForVoice},
    {SOUND_VOICE_PLAY_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, SOUND::VOICE().IS_PLAYING(VOICE_CHANNEL)); }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Sounds() { return ACTIONS; }

}  // namespace Orvane
