// What puppets say to one another.
#include "script/ScriptPlayer.h"
#include "script/story/BalloonWindow.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

// The handlers use the player's message window without testing it, so it must exist before any of
// these commands runs. The type number is cast unchecked; SetType ignores values out of range.
constexpr ScriptAction ACTIONS[] = {
    {MESSAGE_WINDOW_OPEN, [](ScriptPlayer& player, Arguments) { player.messageWindow->Open(); }},
    {MESSAGE_WINDOW_CLOSE,
     [](ScriptPlayer& player, Arguments) {
       // The talk is stopped first, while its window is still open.
       player.StopTalk();
       player.messageWindow->Close();
     }},
    {MESSAGE_WINDOW_PLAY, [](ScriptPlayer& player, Arguments arguments) { player.PlayText(player.messageWindow, arguments[0]); }},
    {MESSAGE_WINDOW_TYPE_SET, [](ScriptPlayer& player, Arguments arguments) { player.messageWindow->SetType(BalloonWindow::Type(arguments[0])); }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Talk() { return ACTIONS; }

}  // namespace Orvane
