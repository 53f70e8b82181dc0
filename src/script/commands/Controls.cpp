// What the player may press, what the script waits for, and what it writes into the player's data.
#include "analytics/HadoopLog.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "rules/Flags.h"
#include "script/ScriptPlayer.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;
using TUTORIAL::BUTTON;
using TUTORIAL::EVENT;

// Shared by BUTTON_INVALIDATE and MENU_CONTROL_DISABLE, which therefore mean the same to a script.
void DisableWidgets(ScriptPlayer& player, Arguments arguments) { player.graphic()->DisableWidget(arguments.IsTrue(0)); }

/// The middle of the first button with the number that can be seen.
void GetButtonPosition(ScriptPlayer& player, Arguments arguments) {
  const auto buttons = player.graphic()->FindMenuSpriteButtonEventInfos(arguments[0]);
  const auto addressOf = [](const ButtonEventInfo& button) { return PartAddress(button.partsName, button.parentName); };
  // Several buttons may carry the same number, for instance on screens that lie over each other,
  // so the first one shown is taken, not simply the first.
  const auto button =
      std::ranges::find_if(buttons, [&](const ButtonEventInfo* each) { return each->menuSprite->IsShown(addressOf(*each)); });
  // The script's two variables keep their old values then. A script can notice this if it sets
  // them beforehand to something no button can have.
  if (button == buttons.end()) return;
  const engine::Rect range = (*button)->menuSprite->GetButtonRange(addressOf(**button));
  // Fractions are cut off towards zero: 120.7 becomes 120.
  arguments.Set(1, static_cast<int32_t>(range.center().x));
  arguments.Set(2, static_cast<int32_t>(range.center().y));
}

// FIELD is a pointer to a member of the team, so the four DATA commands for formation, tactics,
// coach and manager share one body.
template <auto FIELD>
void SetTeam(ScriptPlayer&, Arguments arguments) {
  ServerSaveData& player = *Work().serverSaveData;
  // The change goes to the team that is selected at this moment; if it is not found, nothing is
  // written.
  const auto* team = player.teamDictionary.Find(player.GetSelectedTeamNo());
  if (team == nullptr) return;
  (**team).*FIELD = arguments[0];
}

// Events and buttons are both plain numbers in a script. The conversion to EVENT or BUTTON decides
// which of the two WaitFor or Take looks for, so it must fit the command. The CHECK commands do
// not wait: they write the answer into their second argument. BUTTON_CONTROL_ENABLE puts a button
// on the list of those that disabling spares, and the NETWORK commands work through a switch for
// skipping connections, so enabling the one disables the other.
constexpr ScriptAction ACTIONS[] = {
    {EVENT_RECIEVED_UNTIL_WAIT, [](ScriptPlayer& player, Arguments arguments) { player.WaitFor(EVENT(arguments[0])); }},
    {EVENT_RECIEVED_CHECK, [](ScriptPlayer& player, Arguments arguments) { arguments.Set(1, player.Take(EVENT(arguments[0]))); }},
    {BUTTON_DECIDED_UNTIL_WAIT, [](ScriptPlayer& player, Arguments arguments) { player.WaitFor(BUTTON(arguments[0])); }},
    {BUTTON_DECIDED_CHECK, [](ScriptPlayer& player, Arguments arguments) { arguments.Set(1, player.Take(BUTTON(arguments[0]))); }},

    {BUTTON_CONTROL_ENABLE, [](ScriptPlayer& player, Arguments arguments) { player.graphic()->AddButtonNotToDisable(arguments[0]); }},
    {BUTTON_CONTROL_DISABLE, [](ScriptPlayer& player, Arguments arguments) { player.graphic()->RemoveButtonNotToDisable(arguments[0]); }},
    {BUTTON_POSITION_GET, GetButtonPosition},
    {BUTTON_INVALIDATE, DisableWidgets},
    {MENU_CONTROL_ENABLE, [](ScriptPlayer& player, Arguments) { player.graphic()->EnableWidget(); }},
    {MENU_CONTROL_DISABLE, DisableWidgets},
    {SCROLL_ENABLE, [](ScriptPlayer& player, Arguments) { player.graphic()->EnableScroll(); }},
    {SCROLL_DISABLE, [](ScriptPlayer& player, Arguments) { player.graphic()->DisableScroll(); }},
    {TAP_CONTROL_ENABLE, [](ScriptPlayer& player, Arguments) { player.input()->touchPanel()->Enable(); }},
    {TAP_CONTROL_DISABLE, [](ScriptPlayer& player, Arguments) { player.input()->touchPanel()->Disable(); }},
    {BACKKEY_ENABLE, [](ScriptPlayer& player, Arguments) { player.taskManager()->EnableBackKey(); }},
    {BACKKEY_DISABLE, [](ScriptPlayer& player, Arguments) { player.taskManager()->DisableBackKey(); }},
    {SKIP_ENABLE, [](ScriptPlayer& player, Arguments) { player.enabledSkip = true; }},
    {SKIP_DISABLE, [](ScriptPlayer& player, Arguments) { player.enabledSkip = false; }},

    {NETWORK_ENABLE, [](ScriptPlayer&, Arguments) { Work().network->DisableConnectSkip(); }},
    {NETWORK_DISABLE, [](ScriptPlayer&, Arguments) { Work().network->EnableConnectSkip(); }},
    {NETWORK_LOG_SEND,
     [](ScriptPlayer&, Arguments arguments) {
       // Steps are logged only until the tutorial has been finished, so playing it again adds
       // nothing.
       if (!Flags().tutorialFinished) HadoopLog::Add(HadoopLog::LogType::TutorialClear, {static_cast<int32_t>(arguments[0])});
     }},

    {TOUCH_MODE_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       // This setting is handed to Keep, while the ALL_TOUCH_MODE commands hand theirs to Borrow;
       // neither is assigned directly, so that the player object knows of the change.
       player.Keep(Work().localSaveData->config.doubleTouchShotEnabled, arguments.IsTrue(0));
     }},
    {TOUCH_MODE_GET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Work().localSaveData->config.doubleTouchShotEnabled); }},
    {ALL_TOUCH_MODE_ENABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.pullAnywhereEnabled, true); }},
    {ALL_TOUCH_MODE_DISABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.pullAnywhereEnabled, false); }},

    {DATA_FORMATION_SET, SetTeam<&TeamEntity::formationID>},
    {DATA_TACTICS_SET, SetTeam<&TeamEntity::tacticsID>},
    {DATA_COACH_SET, SetTeam<&TeamEntity::coachID>},
    {DATA_MANAGER_SET, SetTeam<&TeamEntity::managerID>},
    {DATA_SCRIPT_ID_SAVE,
     [](ScriptPlayer&, Arguments) {
       // The script gives no number: the type is taken from the tutorial that is playing. Outside
       // of one the command does nothing, so the same script can also run on its own.
       TutorialPlayer* tutorial = Screens().tutorialPlayer;
       if (tutorial != nullptr && tutorial->IsPlaying()) tutorial->ClearTutorial(tutorial->GetInfo()->TYPE, true);
     }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Controls() { return ACTIONS; }

}  // namespace Orvane
