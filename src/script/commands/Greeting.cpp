// What characters of home say.
#include "framework/WorkArea.h"
#include "screens/homecharacter/HomeCharacterPlayer.h"
#include "script/ScriptPlayer.h"
#include "script/story/Puppet.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

/// The script goes on once the balloon stands still.
template <class F>
void Speak(ScriptPlayer& player, F act) {
  // Without a speaker neither the act nor the hold takes place, and the script goes straight on.
  // The hold keeps a Ref and not the bare pointer, so a speaker that is gone by then reads as null
  // and ends the wait.
  HomeCharacterPlayer* speaker = Screens().homeCharacterPlayer;
  if (speaker == nullptr) return;
  act(*speaker);
  player.HoldUntil([talk = engine::Ref<HomeCharacterPlayer>(speaker)] { return talk == nullptr || !talk->IsAnimatingBalloon(); });
}

void PlayPage(ScriptPlayer& player, Arguments arguments) {
  // Page 1 of the text is the one that is spoken.
  const ScriptTexts::Page* page = player.FindPage(arguments[0], 1);
  Speak(player, [page](HomeCharacterPlayer& speaker) {
    // A missing page still plays the balloon, with empty text, so the hold in Speak works as
    // usual.
    speaker.PlayBalloonWindow(page != nullptr ? std::string_view(page->text) : std::string_view());
  });
  // The motion belongs to the page as the text does, so both have to be there. It does not depend
  // on the speaker: puppet 0 moves even if Speak found nobody.
  if (Puppet* puppet = player.puppets.Find(0); puppet != nullptr && page != nullptr) puppet->PlayMotion(page->motion);
}

constexpr ScriptAction ACTIONS[] = {
    {HOME_CHARACTER_VOICE_ID_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Without a speaker the variable keeps its old value, so a script that needs a default has
       // to set it beforehand.
       if (const HomeCharacterPlayer* speaker = Screens().homeCharacterPlayer) arguments.Set(0, speaker->GetVoiceID());
     }},
    {HOME_CHARACTER_BALLOON_OPEN, [](ScriptPlayer& player, Arguments) { Speak(player, [](HomeCharacterPlayer& speaker) { speaker.OpenBalloonWindow(); }); }},
    {HOME_CHARACTER_BALLOON_CLOSE, [](ScriptPlayer& player, Arguments) { Speak(player, [](HomeCharacterPlayer& speaker) { speaker.CloseBalloonWindow(); }); }},
    {HOME_CHARACTER_BALLOON_PLAY, PlayPage},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Greeting() { return ACTIONS; }

}  // namespace Orvane
