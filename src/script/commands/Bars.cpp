// Lessons on the real screens: their bars, the map, and what a script opens before them.
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/hud/GameGuide.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "screens/character/CharacterGet.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/map/Map.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapSelect.h"
#include "screens/news/WebGuides.h"
#include "script/ScriptPlayer.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;
using Define::URLType;

/// All buttons of the common bar.
void SetFooterEnabled(bool enabled, bool grey) {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  // InvalidateAllButton is called in both cases, with false as well, whereas
  // HOME_FOOTER_CONTROL_DISABLE calls its counterpart only when the script asks for it.
  enabled ? footer->EnableAllButton() : footer->DisableAllButton();
  footer->InvalidateAllButton(grey);
}

// Serves both FOOTER_OPEN and HOME_FOOTER_OPEN. Without a home footer the command does nothing, so
// a script may use it on any screen.
void OpenHomeFooter(ScriptPlayer&, Arguments) {
  if (HomeFooter* footer = Work().homeFooter) footer->Open();
}
void CloseHomeFooter(ScriptPlayer&, Arguments) {
  if (HomeFooter* footer = Work().homeFooter) footer->Close();
}

void PlaceInformationBar(ScriptPlayer& player, Arguments arguments) {
  struct Place {
    float ratio;
    AttachMode attachMode;
  };
  // The third stands clear of a match's bar, its cards and the flag on it.
  constexpr Place PLACES[] = {{0, AttachMode::None},  {-30, AttachMode::Top}, {46, AttachMode::Bottom},
                              {-35, AttachMode::Top}, {-5, AttachMode::Top},  {10, AttachMode::Bottom}};
  // Scripts count from -1: -1 takes the first place, without an attachment, and 1 the third, {46,
  // Bottom}. Numbers outside -1 to 4 leave the bar where it is.
  const int32_t place = arguments[0] + 1;
  if (place >= 0 && place < std::ssize(PLACES))
    player.informationBar->SetPositionByRatio(PLACES[place].ratio, PLACES[place].attachMode);
}

void OpenPlayGuide(ScriptPlayer& player, Arguments arguments) {
  constexpr URLType PAGES[] = {URLType::PlayGuide,         URLType::TermOfService,
                               URLType::MoneySettlement,   URLType::SpecifiedCommercialTransaction,
                               URLType::PlayGuide_Ranking, URLType::PlayGuide_TeamStory};
  // 2 gives the play guide and 7 the last entry, PlayGuide_TeamStory. Everything else, 0 and 1
  // included, opens the help page.
  const int32_t page = arguments[0] - 2;
  player.AddTask(MakeTask<PlayGuide>(page >= 0 && page < std::ssize(PAGES) ? PAGES[page] : URLType::Help));
}

/// Somebody joins the team.
void ShowCharacter(ScriptPlayer& player, Arguments arguments) {
  // An unknown character is passed over before anything is shown, so the script goes on without a
  // hold.
  if (Data::GetCharacterInfo(arguments[0]) == nullptr) return;
  AfterAcquisitionInfo::Character character;
  character.ID = arguments[0];
  character.firstGet = true;
  const engine::Ref<CharacterGet> show(
      player.AddTask(MakeTask<CharacterGet>(character, CharacterGet::EndedCallbackMethod(), false)));
  // The condition is asked long after this function has returned, so it keeps a Ref of its own. A
  // screen that is gone counts as finished; otherwise the script would hang.
  player.HoldUntil([show] { return show == nullptr || show->IsExited(); });
}

/// The computer waits for an answer as well, where it plays for the player.
void PausePlayers(bool paused) {
  if (Playing().game == nullptr) return;
  for (const engine::Ref<Player>& player : Playing().game->players)
    if (player != nullptr && paused != (player->GetPhase() == Player::PHASE_PAUSE)) player->Pause(paused);
}

/// One tap or two. The dialog stays until the script closes it.
void OpenDialog(ScriptPlayer& player, Arguments arguments) {
  // The only kind known here is 0. While a dialog is kept in the player, a second one is not
  // opened.
  if (arguments[0] != 0 || player.touchModeSelectDialog != nullptr) return;
  const engine::Ref<TouchModeSelectDialog> dialog(player.AddTask(MakeTask<TouchModeSelectDialog>()));
  dialog->DisableAutoClose();
  // CloseDialog and GetDialogButton find the dialog through this, so it has to be stored before
  // the script goes on.
  player.touchModeSelectDialog = dialog;
  PausePlayers(true);
  // Holds the script until the dialog is fully open, so that the next command does not meet it
  // halfway; a dialog that has vanished ends the hold as well.
  player.HoldUntil([dialog] { return dialog == nullptr || dialog->IsOpened(); });
}

void CloseDialog(ScriptPlayer& player, Arguments arguments) {
  const engine::Ref<TouchModeSelectDialog> dialog = player.touchModeSelectDialog;
  if (arguments[0] != 0 || dialog == nullptr) return;
  dialog->Close(true);
  // The players go on at once, while the script still waits until the dialog has left.
  PausePlayers(false);
  player.HoldUntil([dialog] { return dialog == nullptr || dialog->IsExited(); });
}

/// None of a dialog that is not there.
void GetDialogButton(ScriptPlayer& player, Arguments arguments) {
  // The kind stands in the second argument here, unlike in the two commands above, because the
  // first is the variable that receives the button.
  const TouchModeSelectDialog* dialog = arguments[1] == 0 ? player.touchModeSelectDialog.get() : nullptr;
  arguments.Set(0, +(dialog != nullptr ? dialog->GetSelectedButton() : Dialog::Button::None));
}

// Null unless the map screen is there, so callers have to check before they use it.
MapSelect* FindMap() { return Screens().map != nullptr ? Screens().map->GetMapSelect() : nullptr; }

// The method of the board is a template argument, so both scroll commands share one body and its
// checks for a missing map or board.
template <void (Board::*F)()>
void SetScroll(ScriptPlayer&, Arguments) {
  if (const MapSelect* map = FindMap(); map != nullptr && map->board() != nullptr) (map->board()->*F)();
}

/// To a stage by its number.
void MoveMap(ScriptPlayer&, Arguments arguments) {
  MapSelect* map = FindMap();
  // A missing map and an unknown stage both end as -1, so the map is not null where the camera is
  // moved.
  if (const int32_t stageID = map != nullptr ? map->GetStageID(arguments[0]) : -1; stageID != -1) map->MoveCamera(stageID);
}

// Pairs each command with what it does. Entries hold no state: what has to last goes into the
// player or the work areas. The FORMATION_EDIT commands act on the same common bar as the FOOTER
// ones and differ in that disabling always greys the buttons.
constexpr ScriptAction ACTIONS[] = {
    {HEADER_OPEN,
     [](ScriptPlayer&, Arguments) {
       if (Header* header = Work().header) header->Open();
     }},
    {HEADER_CLOSE,
     [](ScriptPlayer&, Arguments) {
       if (Header* header = Work().header) header->Close();
     }},
    {FOOTER_OPEN, OpenHomeFooter},
    {FOOTER_CLOSE, CloseHomeFooter},
    {FOOTER_CONTROL_ENABLE, [](ScriptPlayer&, Arguments) { SetFooterEnabled(true, false); }},
    {FOOTER_CONTROL_DISABLE, [](ScriptPlayer&, Arguments arguments) { SetFooterEnabled(false, arguments.IsTrue(0)); }},
    {FORMATION_EDIT_CONTROL_ENABLE, [](ScriptPlayer&, Arguments) { SetFooterEnabled(true, false); }},
    {FORMATION_EDIT_CONTROL_DISABLE, [](ScriptPlayer&, Arguments) { SetFooterEnabled(false, true); }},
    {HOME_FOOTER_OPEN, OpenHomeFooter},
    {HOME_FOOTER_CLOSE, CloseHomeFooter},
    {HOME_FOOTER_CONTROL_ENABLE,
     [](ScriptPlayer&, Arguments) {
       HomeFooter* footer = Work().homeFooter;
       if (footer == nullptr) return;
       footer->EnableButton();
       footer->InvalidateButton(false);
     }},
    {HOME_FOOTER_CONTROL_DISABLE,
     [](ScriptPlayer&, Arguments arguments) {
       HomeFooter* footer = Work().homeFooter;
       if (footer == nullptr) return;
       footer->DisableButton();
       // Without the argument the buttons are disabled but their look is not touched;
       // HOME_FOOTER_CONTROL_ENABLE takes back both.
       if (arguments.IsTrue(0)) footer->InvalidateButton(true);
     }},

    {INFORMATION_BAR_OPEN,
     [](ScriptPlayer& player, Arguments arguments) {
       player.informationBar->SetType(arguments.IsTrue(0) ? InformationBar::Type::WideBright : InformationBar::Type::Bright);
       player.informationBar->Open();
       player.informationBar->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
     }},
    {INFORMATION_BAR_CLOSE, [](ScriptPlayer& player, Arguments) { player.informationBar->Close(); }},
    {INFORMATION_BAR_MESSAGE_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       // The bar takes the first page of a text only. If the text is not found, the former message
       // stays.
       if (const ScriptTexts::Page* page = player.FindPage(arguments[0], 1)) player.informationBar->SetMessage(page->text);
     }},
    {INFORMATION_BAR_POSITION_TYPE_SET, PlaceInformationBar},

    {MAP_SCROLL_ENABLE, SetScroll<&Board::EnableControl>},
    {MAP_SCROLL_DISABLE, SetScroll<&Board::DisableControl>},
    {MAP_POSITION_MOVE, MoveMap},

    {MENU_DIALOG_OPEN, OpenDialog},
    {MENU_DIALOG_CLOSE, CloseDialog},
    {MENU_DIALOG_DECIDED_BUTTON_GET, GetDialogButton},
    {CHARACTER_GET_EFFECT_PLAY, ShowCharacter},
    {PLAY_GUIDE_CREATE, OpenPlayGuide},
};

}  // namespace

// The table lives as long as the program, so the span stays valid.
std::span<const ScriptAction> ScriptGroups::Bars() { return ACTIONS; }

}  // namespace Orvane
