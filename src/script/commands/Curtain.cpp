// The plane before the stage of a story, and the curtain between screens.
#include "framework/WorkArea.h"
#include "script/ScriptPlayer.h"
#include "script/story/StoryPlayer.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

void HoldWhileFading(ScriptPlayer& player) {
  // The story player is fetched anew at each check instead of being captured, so a story that goes
  // away in mid-fade ends the hold and the script is not left waiting.
  player.HoldUntil([] { return Screens().storyPlayer == nullptr || !Screens().storyPlayer->IsMovingPlaneSprite(); });
}

constexpr ScriptAction ACTIONS[] = {
    {FADE_IN,
     [](ScriptPlayer& player, Arguments arguments) {
       // The same number serves as the wait and as the length given to the fade. Without a story
       // the wait still takes place, while FADE_OUT then has nothing to wait for.
       player.WaitTicks(arguments[0]);
       if (StoryPlayer* story = Screens().storyPlayer) story->FadeIn(arguments[0]);
       HoldWhileFading(player);
     }},
    {FADE_OUT,
     [](ScriptPlayer& player, Arguments arguments) {
       if (StoryPlayer* story = Screens().storyPlayer) story->FadeOut(arguments[0]);
       HoldWhileFading(player);
     }},
    {BLANK_SET,
     [](ScriptPlayer&, Arguments arguments) {
       if (StoryPlayer* story = Screens().storyPlayer) story->Blank(ScriptPlayer::GetColor(arguments[0]));
     }},
    {BLANK_DELETE,
     [](ScriptPlayer&, Arguments) {
       if (StoryPlayer* story = Screens().storyPlayer) story->BlankDelete();
     }},
    {WIPE_MOVE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       const auto isPlaying = [](const Wipe* wipe) { return wipe != nullptr && wipe->IsPlaying(); };
       // Either wipe is enough for a true answer. The null test comes first because both pointers
       // may be empty.
       arguments.Set(0, isPlaying(Work().wipe) || isPlaying(Work().homeWipe));
     }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Curtain() { return ACTIONS; }

}  // namespace Orvane
