// While a lesson explains one thing, everything else stands still: what the player can touch in a match, and what it shows.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/GameFooter.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Arrow.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "player/LocalSaveData.h"
#include "screens/team/FormationEdit.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"
#include "ui/Footer.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using namespace MatchTerms;
using Arguments = const ScriptArguments&;
using LineEffect = Field::LineEffect;

// Who may play

template <class F>
void ForPlayers(F act) {
  // Left is handled before Right. Both results are dereferenced as they come, so the commands
  // built on this need a player on each side.
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) act(*FindPlayer(team));
}

// The first argument names the side. If that side has no player, act is never called and the
// command does nothing, so the callers need no check of their own. act runs before this returns,
// which is why the lambdas may capture by reference.
template <class F>
void WithPlayer(Arguments arguments, F act) {
  if (Player* player = FindPlayer(ToTeam(arguments[0]))) act(*player);
}

/// The one of the side that plays, and the opposite for all others if the script says so.
void SetMedalControl(Arguments arguments, bool enabled) {
  // The side comes from the game, not from the script: the arguments hold only the character's
  // number and the flag for the others.
  const GameTeam team = Playing().game->GetPlayingTeam();
  // Characters are numbered from 0 without gaps as far as this loop goes: it ends at the first
  // number for which none is found.
  for (int32_t i = 0; Character* character = FindCharacter(team, i); ++i) {
    // With arguments 2 and 1 and enabled true, character 2 gets control and all others lose it. If
    // the second argument is not true, the others keep the state they had. A number that fits
    // nobody, such as -1, with the flag set gives every character of the side the opposite of
    // enabled.
    if (i == arguments[0]) character->state().controlEnabled = enabled;
    else if (arguments.IsTrue(1)) character->state().controlEnabled = !enabled;
  }
}

// Both the receiver and the flags belong to the side named by the first argument, and the
// receiver's number is looked up within that same side. The matching disable command takes back
// firstPassEnabled alone; the receiver and offenceBegan stay as they were set here.
void EnableFirstPass(ScriptPlayer&, Arguments arguments) {
  WithPlayer(arguments, [&](Player& player) {
    player.SetPassReceivedCharacter(FindCharacter(player.GetTeam(), arguments[1]));
    player.GetParam()->firstPassEnabled = true;
    player.GetParam()->offenceBegan = false;
  });
}

// Starts the search and makes the script wait for its result, so that the commands after this one
// find the search finished.
void SearchPasses(ScriptPlayer& player, Arguments arguments) {
  WithPlayer(arguments, [&](Player& side) {
    side.SearchPassRange(false);
    // The condition is asked again after this function has returned, so it holds a Ref of its own.
    // The test for null comes first: a player that is gone ends the wait instead of being asked.
    player.HoldUntil([side = engine::Ref<Player>(&side)] { return side == nullptr || !side->IsPassCharacterSearching(); });
    player.EndTick();
  });
}

// The bar below the pitch, and the screen on which the team changes

void SetChangeButtons(bool enabled) {
  // Without that screen the footer is left alone as well, because its buttons are switched here
  // only on behalf of the team change.
  if (Playing().characterChange == nullptr) return;
  FormationEdit* edit = Playing().characterChange->GetFormationEdit();
  // The screen can be there without its formation part. The footer's buttons are still switched in
  // that case.
  if (edit != nullptr) enabled ? edit->EnableMenu() : edit->DisableMenu();
  // This call takes the opposite sense, true for invalid, hence the negation. Validity and control
  // are two separate states of the buttons, and both are set so that they agree.
  Work().footer->InvalidateAllButton(!enabled);
  enabled ? Work().footer->EnableAllButton() : Work().footer->DisableAllButton();
}

// One number from the script covers three ranges: 0 to 12 and 16 to 20 choose a mode of the
// match's own footer, while 13 to 15 switch the buttons of the team change. Any other number
// changes nothing.
void SetButtonControl(ScriptPlayer&, Arguments arguments) {
  using enum GameFooter::ControlMode;
  // The position in this table is the number that scripts use, so entries must not be moved or
  // inserted: 0 is Normal, 4 is Tutorial3 and 12 is Tutorial11. A new entry at the end would
  // collide with CHANGE_ENABLED.
  constexpr GameFooter::ControlMode MODES[] = {Normal,    DisableAll, Tutorial1, Tutorial2, Tutorial3,  Tutorial4,
                                               Tutorial5, Tutorial6,  Tutorial7, Tutorial8, Tutorial9,  Tutorial10, Tutorial11};
  // These continue the numbering after the gap, counted from FURTHER: 16 gives Tutorial12_1, 17
  // gives Tutorial12_2 and 20 gives Playable. New modes can be added at the end without shifting
  // the others.
  constexpr GameFooter::ControlMode FURTHER_MODES[] = {Tutorial12_1, Tutorial12_2, Tutorial12_3, Tutorial13, Playable};
  constexpr int32_t CHANGE_ENABLED = 13, CHANGE_BACK = 15, FURTHER = 16;
  const int32_t type = arguments[0];
  // The lower bound matters because a negative number would otherwise index in front of the table.
  if (type >= 0 && type < CHANGE_ENABLED) return Playing().gameFooter->SetControlMode(MODES[type]);
  // std::ssize is signed like type, so the comparison has no mix of signs. 21 gives 5, which is no
  // longer below the five entries, and falls through to the return below.
  if (type >= FURTHER && type - FURTHER < std::ssize(FURTHER_MODES))
    return Playing().gameFooter->SetControlMode(FURTHER_MODES[type - FURTHER]);
  if (type < CHANGE_ENABLED || type > CHANGE_BACK) return;
  // 13 enables the buttons; 14 and 15 both disable them.
  SetChangeButtons(type == CHANGE_ENABLED);
  // 15 goes on to open the way back after everything has been disabled. The order is needed, since
  // SetChangeButtons would otherwise switch the back button off again. Without the screen
  // SetChangeButtons did nothing, so the back button is not touched either.
  if (type != CHANGE_BACK || Playing().characterChange == nullptr) return;
  Work().footer->InvalidateButton(false, Footer::Button::Back);
  Work().footer->EnableButton(Footer::Button::Back);
}

/// Own colours for 0, grey for 1.
template <class F>
void WithColorMode(int32_t mode, F act) {
  // Other numbers leave the colours as they are, because act is not called for them.
  if (mode == 0 || mode == 1) act(mode == 0 ? Menu::ColorMode::Default : Menu::ColorMode::Invalid);
}

// The choice of a special move. Small numbers are places of cards, all others IDs of moves.

int32_t FindCard(int32_t number) {
  // Everything up to this number is returned unchanged, negative numbers included, so callers must
  // check the range themselves where they need a real place.
  constexpr int32_t LAST_PLACE = 10;
  if (number <= LAST_PLACE) return number;
  const SpecialMoveMenu& menu = *Playing().specialMoveMenu;
  // Only the first GetNumUsableSpecialMoves entries of the list count, so the search is cut down
  // to them and never looks at what lies behind.
  const auto moves = std::span(menu.GetUsableSpecialMoveList()).first(static_cast<size_t>(menu.GetNumUsableSpecialMoves()));
  // The place in the usable list is taken as the place of the card. If the move with ID 250 is the
  // third usable one, 250 gives 2; if it is not among them, the result is -1.
  const auto found = std::ranges::find(moves, number, [](const auto& move) { return move.specialMove->info->ID; });
  return found != moves.end() ? static_cast<int32_t>(found - moves.begin()) : -1;
}

// The second argument chooses the extent: 1 switches the button control of the whole menu and
// ignores the first argument, 0 switches the one card that the first argument names by place or by
// ID. Other values do nothing.
void SetCardEnabled(Arguments arguments, bool enabled) {
  SpecialMoveMenu& menu = *Playing().specialMoveMenu;
  if (arguments[1] == 1) enabled ? menu.EnableButtonControl() : menu.DisableButtonControl();
  else if (arguments[1] == 0) menu.SetButtonEnabledBySpecialMoveIndex(FindCard(arguments[0]), enabled);
}

// The menu has one call for IDs and another for places, so the number must first be sorted into
// one of the two kinds.
void UseSpecialMove(ScriptPlayer&, Arguments arguments) {
  SpecialMoveMenu& menu = *Playing().specialMoveMenu;
  const int32_t number = arguments[0];
  // FindCard hands a place back unchanged, so a different result means that the number is an ID.
  // 250 becomes 2 or -1, and either way 250 itself is passed on as the ID. -1 would come back
  // unchanged and is therefore asked for by name.
  if (number == -1 || FindCard(number) != number) menu.SelectSpecialMoveBySpecialMoveID(number);
  else if (number >= 0 && number < SpecialMoveMenu::CARD_NUM) menu.SelectSpecialMoveBySpecialMoveIndex(number);
}

// Lines on the pitch

void SetLineShown(LineEffect line, bool shown) {
  shown ? Playing().field->ShowLineEffect(line) : Playing().field->HideLineEffect(line);
}
void SetCoatLine(Arguments arguments, bool shown) {
  // 0 is the bottom line and every other number the top one, so no argument is refused here,
  // unlike in SetLine.
  SetLineShown(arguments[0] == 0 ? LineEffect::CoatBottom : LineEffect::CoatTop, shown);
}
void SetPenaltyAreaLine(Arguments arguments, bool shown) {
  SetLineShown(arguments[0] == 0 ? LineEffect::PenaltyAreaBottom : LineEffect::PenaltyAreaTop, shown);
}
void SetLine(Arguments arguments, bool shown) {
  // The number is checked against Num before the cast, so only values of the enum reach the field.
  if (arguments[0] >= 0 && arguments[0] < +LineEffect::Num) SetLineShown(LineEffect(arguments[0]), shown);
}

// 1 moves the camera to the higher offset and 0 to the lower one. Both directions take the same
// time, and other numbers leave the camera where it is.
void MoveCamera(ScriptPlayer&, Arguments arguments) {
  if (arguments[0] != 0 && arguments[0] != 1) return;
  const float height = arguments[0] == 1 ? GameCamera::HEIGHT_OFFSET_MORE_TOP : GameCamera::HEIGHT_OFFSET_TOP;
  Playing().gameCamera->MoveHeightOffset(height, {.time = GameCamera::MOVE_TIME_TOP_TO_MORE_TOP});
}

// The lambdas in this table capture nothing: what a command needs comes in through its two
// parameters or is looked up when it runs. A handler therefore keeps no state between calls.
constexpr auto ACTIONS = InMatch({
    {GAME_PLAYER_CONTROL_ENABLE,
     [](ScriptPlayer&, Arguments) {
       // Manual mode is set each time, because the disable command below may have left the players
       // in Auto mode.
       ForPlayers([](Player& player) {
         player.EnableControl();
         player.SetTouchMode(Player::ControlMode::Manual);
       });
     }},
    {GAME_PLAYER_CONTROL_DISABLE,
     [](ScriptPlayer&, Arguments arguments) {
       // A true first argument leaves control itself as it is and only changes the touch mode to
       // Auto, so that scripted touches can steer the player. Otherwise control is taken away and
       // the touch mode stays.
       ForPlayers([&](Player& player) { arguments.IsTrue(0) ? player.SetTouchMode(Player::ControlMode::Auto) : player.DisableControl(); });
     }},
    {GAME_PASS_MODE_ENABLE,
     [](ScriptPlayer&, Arguments arguments) { WithPlayer(arguments, [](Player& player) { player.GetParam()->onlyPassControlled = true; }); }},
    {GAME_PASS_MODE_DISABLE,
     [](ScriptPlayer&, Arguments arguments) { WithPlayer(arguments, [](Player& player) { player.GetParam()->onlyPassControlled = false; }); }},
    {GAME_PASS_ENABLE, [](ScriptPlayer&, Arguments) { Playing().arrowPass->EnableControl(); }},
    {GAME_PASS_DISABLE, [](ScriptPlayer&, Arguments) { Playing().arrowPass->DisableControl(); }},
    {GAME_SHOT_ENABLE, [](ScriptPlayer&, Arguments) { Playing().arrowShot->EnableControl(); }},
    {GAME_SHOT_DISABLE, [](ScriptPlayer&, Arguments) { Playing().arrowShot->DisableControl(); }},
    {GAME_PASS_FIRST_TURN_ENABLE, EnableFirstPass},
    {GAME_PASS_FIRST_TURN_DISABLE,
     [](ScriptPlayer&, Arguments arguments) { WithPlayer(arguments, [](Player& player) { player.GetParam()->firstPassEnabled = false; }); }},
    {GAME_MEDAL_CONTROL_ENABLE, [](ScriptPlayer&, Arguments arguments) { SetMedalControl(arguments, true); }},
    {GAME_MEDAL_CONTROL_DISABLE, [](ScriptPlayer&, Arguments arguments) { SetMedalControl(arguments, false); }},
    {GAME_MEDAL_BLOW_ENABLE, [](ScriptPlayer&, Arguments) { Playing().characterBlowoffEnabled = true; }},
    {GAME_MEDAL_BLOW_DISABLE, [](ScriptPlayer&, Arguments) { Playing().characterBlowoffEnabled = false; }},
    {GAME_FOOTER_CHANGE_MENU_ENABLE, [](ScriptPlayer&, Arguments) { Playing().gameFooter->EnableSpecialMoveMenuOpen(true); }},
    {GAME_FOOTER_CHANGE_MENU_DISABLE, [](ScriptPlayer&, Arguments) { Playing().gameFooter->EnableSpecialMoveMenuOpen(false); }},
    {GAME_PASS_CHARACTER_SEARCH, SearchPasses},
    // The player's own settings, which come back at the end of the script
    {GAME_TWO_TOUCH_MODE_ENABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.doubleTouchShotEnabled, true); }},
    {GAME_TWO_TOUCH_MODE_DISABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.doubleTouchShotEnabled, false); }},
    {GAME_GUIDE_ENABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.gameGuideEnabled, true); }},
    {GAME_GUIDE_DISABLE, [](ScriptPlayer& player, Arguments) { player.Borrow(Work().localSaveData->config.gameGuideEnabled, false); }},

    // The bar below the pitch
    {MENU_COLOR_SET,
     [](ScriptPlayer&, Arguments arguments) {
       WithColorMode(arguments[0], [](Menu::ColorMode mode) { Playing().gameFooter->SetColorMode(mode); });
     }},
    {MENU_CHARCTER_COLOR_SET,
     [](ScriptPlayer&, Arguments arguments) {
       const int32_t card = arguments[0];
       // A card outside the footer is ignored before its colour is even looked at.
       if (card < 0 || card >= GameFooter::CARD_NUM) return;
       WithColorMode(arguments[1], [card](Menu::ColorMode mode) { Playing().gameFooter->SetColorModeOfCharacter(mode, card); });
     }},
    {MENU_SPECIAL_MOVE_ICON_COLOR_SET,
     [](ScriptPlayer&, Arguments arguments) {
       const int32_t card = arguments[0];
       // Special moves have a card count of their own here, which need not be that of the
       // characters.
       if (card < 0 || card >= GameFooter::SPECIAL_MOVE_CARD_NUM) return;
       WithColorMode(arguments[1], [card](Menu::ColorMode mode) { Playing().gameFooter->SetColorModeOfSpecialMove(mode, card); });
     }},
    {MENU_PAUSE_DISABLE, [](ScriptPlayer&, Arguments) { Playing().gameFooter->SetPauseMask(Define::PAUSE_MASK_TUTORIAL); }},
    {MENU_ALL_BUTTON_CONTROL_ENABLE, [](ScriptPlayer&, Arguments) { Playing().gameFooter->EnableButton(); }},
    {MENU_ALL_BUTTON_CONTROL_DISABLE, [](ScriptPlayer&, Arguments) { Playing().gameFooter->DisableButton(); }},
    {MENU_BUTTON_CONTROL_TYPE_SET, SetButtonControl},
    {MENU_SWITCH,
     [](ScriptPlayer& player, Arguments) {
       Playing().gameFooter->SwitchMenu();
       player.EndTick();
     }},
    {MENU_SPECIAL_MOVE_SWITCH,
     [](ScriptPlayer& player, Arguments arguments) {
       // The character is always looked up in the user's own team. If the number fits nobody, no
       // menu opens, but the tick still ends, so the script's timing does not depend on it.
       if (Character* character = FindCharacter(WorkArea::GetMyTeam(), arguments[0])) Playing().gameFooter->OpenSpecialMoveMenu(character);
       player.EndTick();
     }},
    {MENU_CHARACTER_ICON_SWITCH,
     [](ScriptPlayer& player, Arguments) {
       Playing().gameFooter->OpenCharacterMenu();
       player.EndTick();
     }},

    // The bar above it, and time
    {GAME_SCOREBOARD_SHOW,
     [](ScriptPlayer&, Arguments) {
       Playing().scoreBoard->EnableOpen();
       // The side gauges belong to the players and not to the score board, so they have to be
       // opened one by one.
       ForPlayers([](Player& player) { player.GetSideGauge()->EnableOpen(); });
     }},
    {GAME_SCOREBOARD_HIDE, [](ScriptPlayer&, Arguments) { Playing().scoreBoard->DisableOpen(); }},
    {GAME_SCORE_BOARD_TIME_HIDE, [](ScriptPlayer&, Arguments) { Playing().scoreBoard->SetMode(ScoreBoardMode::TimerHidden); }},
    {GAME_TIMER_SHOW, [](ScriptPlayer&, Arguments) { Playing().game->GetPlayer(GamePlayTurn::First)->GetParam()->playTimerOpenEnabled = true; }},
    {GAME_TIMER_HIDE, [](ScriptPlayer&, Arguments) { Playing().game->GetPlayer(GamePlayTurn::First)->GetParam()->playTimerOpenEnabled = false; }},

    // Special moves
    {GAME_SPECIAL_MOVE_SET, [](ScriptPlayer&, Arguments arguments) { Playing().gameFooter->SetUseSpecialMoveID(arguments[2]); }},
    {GAME_SPECIAL_MOVE_RESET,
     [](ScriptPlayer&, Arguments arguments) {
       // The two ranges are independent: a missing active player does not keep the character's
       // range from being hidden, nor the other way round.
       if (Player* active = FindActivePlayer()) active->HideEffectRange();
       if (Character* character = FindCharacter(SelectTeam(arguments[1]), arguments[0])) character->HideEffectRangeOfBallKeep();
     }},
    {GAME_SPECIAL_MOVE_TIME_STOP, [](ScriptPlayer&, Arguments) { Playing().specialMoveMenu->StopTime(); }},
    {GAME_SPECIAL_MOVE_TIME_HIDE, [](ScriptPlayer&, Arguments) { Playing().specialMoveMenu->HideTime(); }},
    {GAME_SPECIAL_MOVE_BUTTON_CONTROL_ENABLE_ALL,
     [](ScriptPlayer&, Arguments arguments) {
       // 1 gives back the button control as a whole, 0 enables the buttons themselves. Other
       // numbers do nothing.
       if (arguments[0] == 1) Playing().specialMoveMenu->EnableButtonControl();
       else if (arguments[0] == 0) Playing().specialMoveMenu->EnableButtonAll();
     }},
    {GAME_SPECIAL_MOVE_BUTTON_CONTROL_DISABLE_ALL, [](ScriptPlayer&, Arguments) { Playing().specialMoveMenu->DisableButtonAll(false); }},
    {GAME_SPECIAL_MOVE_BUTTON_CONTROL_ENABLE, [](ScriptPlayer&, Arguments arguments) { SetCardEnabled(arguments, true); }},
    {GAME_SPECIAL_MOVE_BUTTON_CONTROL_DISABLE, [](ScriptPlayer&, Arguments arguments) { SetCardEnabled(arguments, false); }},
    {GAME_SPECIAL_MOVE_BUTTON_INVALIDATE_ALL,
     [](ScriptPlayer&, Arguments arguments) { Playing().specialMoveMenu->InvalidateButtonAll(arguments.IsTrue(0)); }},
    {GAME_SPECIAL_MOVE_BUTTON_INVALIDATE,
     [](ScriptPlayer&, Arguments arguments) {
       // The flag comes first and the card second, the reverse of the enable and disable commands
       // above. The card may again be given by place or by ID.
       Playing().specialMoveMenu->InvalidateButtonBySpecialMoveIndex(FindCard(arguments[1]), arguments.IsTrue(0));
     }},
    {GAME_SPECIAL_MOVE_USE, UseSpecialMove},

    // The pitch
    {GAME_RANGE_OF_KEEPER_THROW_SHOW,
     [](ScriptPlayer&, Arguments arguments) {
       Character* character = FindCharacter(SelectTeam(arguments[1]), arguments[0]);
       // The range is shown through the player of the first turn, whichever side the character is
       // on. The hide command uses the same player, so the two must stay in step.
       if (character != nullptr) Playing().game->GetPlayer(GamePlayTurn::First)->ShowRangeOfKeeperThrow(character);
     }},
    {GAME_RANGE_OF_KEEPER_THROW_HIDE, [](ScriptPlayer&, Arguments) { Playing().game->GetPlayer(GamePlayTurn::First)->HideRangeOfKeeperThrow(); }},
    {GAME_COAT_LINE_SHOW, [](ScriptPlayer&, Arguments arguments) { SetCoatLine(arguments, true); }},
    {GAME_COAT_LINE_HIDE, [](ScriptPlayer&, Arguments arguments) { SetCoatLine(arguments, false); }},
    {GAME_PENALTY_AREA_LINE_SHOW, [](ScriptPlayer&, Arguments arguments) { SetPenaltyAreaLine(arguments, true); }},
    {GAME_PENALTY_AREA_LINE_HIDE, [](ScriptPlayer&, Arguments arguments) { SetPenaltyAreaLine(arguments, false); }},
    {GAME_LINE_EFFECT_SHOW,
     [](ScriptPlayer&, Arguments arguments) {
       // SetLine drops numbers outside the enum. The two numbers below draw their line like any
       // other and show the name of a coat in addition.
       SetLine(arguments, true);
       if (arguments[0] == 5) Playing().field->ShowCoatNameEffect(FieldCoat::Bottom);
       if (arguments[0] == 6) Playing().field->ShowCoatNameEffect(FieldCoat::Top);
     }},
    {GAME_LINE_EFFECT_HIDE, [](ScriptPlayer&, Arguments arguments) { SetLine(arguments, false); }},
    {GAME_CAMERA_MOVE, MoveCamera},
});

}  // namespace

// The table is constexpr at namespace scope and so lasts as long as the program, which keeps the
// returned span valid.
std::span<const ScriptAction> ScriptGroups::MatchDisplays() { return ACTIONS; }

}  // namespace Orvane
