// Lessons on the real screens: who plays where, at home and while a match goes on.
#include "framework/WorkArea.h"
#include "match/hud/CharacterChange.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/FormationEdit.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "script/ScriptPlayer.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;
using Note = MatchNotes::VariableType;

// A template over the note, so that a table entry needs no lambda of its own. The answer goes to
// argument 0.
template <Note note>
void Take(ScriptPlayer&, Arguments arguments) {
  arguments.Set(0, Notes().Take(note));
}

/// Without a fraction, from that argument on.
void SetPosition(Arguments arguments, int32_t index, const engine::Vector3& position, int32_t count = 2) {
  // The array lets the loop pick x, y and z by index, so count may be at most 3.
  const float values[] = {position.x, position.y, position.z};
  // The cast drops the fraction towards zero: 12.9 becomes 12 and -12.9 becomes -12. With index 1
  // and the default count, x goes to argument 1, y to argument 2, and z is left out.
  for (int32_t i = 0; i < count; ++i) arguments.Set(index + i, static_cast<int32_t>(values[i]));
}

/// The one on the substitution screen of a match, or else home's.
FormationEdit* GetFormationEdit() {
  // The match wins as soon as its screen exists; there is no second try at home if that screen has
  // no formation. The result can be null, so callers test it before use.
  return Playing().characterChange != nullptr ? Playing().characterChange->GetFormationEdit() : Screens().formationEdit.get();
}

// Argument 0 is the character ID and stays as it is; x, y and z go to arguments 1 to 3. With no
// formation screen nothing is written, and the script keeps whatever the arguments held before.
void GetMedalPosition(ScriptPlayer&, Arguments arguments) {
  if (const FormationEdit* edit = GetFormationEdit()) SetPosition(arguments, 1, edit->GetPositionOfMedal(arguments[0]), 3);
}

// The method is a template argument, so one body serves the commands that differ only in what they
// do to the medal. Argument 0 names the character; with no formation screen the command does
// nothing.
template <void (FormationEdit::*F)(int32_t characterID)>
void WithMedal(ScriptPlayer&, Arguments arguments) {
  if (FormationEdit* edit = GetFormationEdit()) (edit->*F)(arguments[0]);
}
// Same idea for methods without a character ID. It has to be a template of its own, because the
// type of the method pointer differs.
template <void (FormationEdit::*F)()>
void WithMedals(ScriptPlayer&, Arguments) {
  if (FormationEdit* edit = GetFormationEdit()) (edit->*F)();
}

// Works on the card's button as a whole; touches on single members go through SetMemberEnabled
// instead.
void SetCardEnabled(bool enabled) {
  if (PlayerTeamCard* card = Screens().playerTeamCard) enabled ? card->EnableButton() : card->DisableButton();
}

/// One member, or all of them.
template <bool enabled>
void SetMemberEnabled(ScriptPlayer&, Arguments arguments) {
  // Fetched again on each call, as the card is there only while its screen is.
  PlayerTeamCard* card = Screens().playerTeamCard;
  if (card == nullptr) return;
  // ID 0 stands for the whole team and picks the overload without an ID, so 0 can't be used to
  // address one member.
  if (const int32_t characterID = arguments[0]; characterID != 0)
    enabled ? card->EnableTouch(characterID) : card->DisableTouch(characterID);
  else enabled ? card->EnableTouch() : card->DisableTouch();
}

// Pairs script commands with the functions that carry them out. The handlers keep no state between
// calls: they look up notes and screens anew each time, so a screen may go away between two
// commands. Inputs and answers share the same argument list, so the index at which answers begin
// depends on how many inputs come first.
constexpr ScriptAction ACTIONS[] = {
    {FORMATION_EDIT_OPEN, Take<Note::ChangedMenuOpen>},
    {FORMATION_EDIT_OPENED, Take<Note::ChangedMenuOpened>},
    {FORMATION_EDIT_CHARACTER_TOUCHED, Take<Note::ChangedCharaTouched>},
    {FORMATION_EDIT_CHARACTER_CHANGED, Take<Note::CharacterChanged>},
    {FORMATION_EDIT_CLOSED_CHECK, Take<Note::CharacterChangeMenuClosed>},
    {FORMATION_EDIT_MEDAL_TOUCHING_CHECK, Take<Note::CharacterTouching>},
    {FORMATION_EDIT_TOUCHED_CHARACTER_GET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().touchedCharacter); }},
    {FORMATION_EDIT_TOUCHING_CHARACTER_GET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().touchedCharacter); }},
    {FORMATION_EDIT_CHANGED_CHARACTER_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Two answers from one command: changeCharacter in argument 0 and changedCharacter in
       // argument 1. The names are close, so keep the order when editing.
       arguments.Set(0, Notes().changeCharacter);
       arguments.Set(1, Notes().changedCharacter);
     }},
    {FORMATION_EDIT_MEDAL_POSITION_GET, GetMedalPosition},
    {STRATEGY_MEDAL_POSITION_GET, GetMedalPosition},
    {FORMATION_EDIT_MEDAL_CHANGE,
     [](ScriptPlayer&, Arguments arguments) {
       // Both arguments are character IDs to read; nothing is written back.
       if (FormationEdit* edit = GetFormationEdit()) edit->ExchangeMedal(arguments[0], arguments[1]);
     }},
    {FORMATION_EDIT_MEDAL_MOVE,
     [](ScriptPlayer&, Arguments arguments) {
       // The way back from SetPosition: whole numbers from the script become floats, and z is
       // fixed at 0.
       const engine::Vector3 position(static_cast<float>(arguments[1]), static_cast<float>(arguments[2]), 0);
       if (FormationEdit* edit = GetFormationEdit()) edit->MovePositionOfMedal(arguments[0], position, arguments[3]);
     }},
    {FORMATION_EDIT_MEDAL_MOVE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       const FormationEdit* edit = GetFormationEdit();
       // The answer takes argument 0, so the character ID sits in argument 1, unlike in the move
       // command above. It is true when the medal stands still, and false without a formation
       // screen, so a script that waits for true needs that screen to be open.
       arguments.Set(0, edit != nullptr && !edit->IsMedalMoving(arguments[1]));
     }},
    {FORMATION_EDIT_MEDAL_POSITION_RESET,
     [](ScriptPlayer&, Arguments arguments) {
       // Argument 0 names the medal; argument 1 is handed on unchanged.
       if (FormationEdit* edit = GetFormationEdit()) edit->ResetPositionOfMedal(arguments[0], arguments[1]);
     }},
    {FORMATION_EDIT_MEDAL_CONTROL_DISABLE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       const FormationEdit* edit = GetFormationEdit();
       // Answers with the readiness of the formation screen; no screen counts as not ready.
       arguments.Set(0, edit != nullptr && edit->IsReady());
     }},
    {FORMATION_EDIT_MEDAL_CONTROL_DISABLE, WithMedal<&FormationEdit::DisableTouchOfMedal>},
    {STRATEGY_MEDAL_ENABLE, WithMedal<&FormationEdit::EnableMedal>},
    {STRATEGY_MEDAL_DISABLE, WithMedal<&FormationEdit::DisableMedal>},
    {STRATEGY_MEDAL_ENABLE_ALL, WithMedals<&FormationEdit::EnableMedalAll>},
    {STRATEGY_MEDAL_DISABLE_ALL, WithMedals<&FormationEdit::DisableMedalAll>},
    {FORMATION_EDIT_TEAM_CARD_CONTROL_ENABLE, [](ScriptPlayer&, Arguments) { SetCardEnabled(true); }},
    {FORMATION_EDIT_TEAM_CARD_CONTROL_DISABLE, [](ScriptPlayer&, Arguments) { SetCardEnabled(false); }},

    {TEAM_CARD_CHARACTER_CONTROL_ENABLE, SetMemberEnabled<true>},
    {TEAM_CARD_CHARACTER_CONTROL_DISABLE, SetMemberEnabled<false>},
    {TEAM_CARD_CONTROL_ENABLE,
     [](ScriptPlayer&, Arguments) {
       PlayerTeamCard* card = Screens().playerTeamCard;
       if (card == nullptr) return;
       // Team change and character detail are switched as a pair. Touches on members have their
       // own commands above and are not changed here.
       card->EnableTeamChange();
       card->EnableCharacterDetail();
     }},
    {TEAM_CARD_CONTROL_DISABLE,
     [](ScriptPlayer&, Arguments) {
       PlayerTeamCard* card = Screens().playerTeamCard;
       if (card == nullptr) return;
       // Mirrors the enabling command; a feature added to one of the two belongs in the other as
       // well.
       card->DisableTeamChange();
       card->DisableCharacterDetail();
     }},
    {TEAM_CARD_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // There is no input, so x and y start at argument 0.
       if (const PlayerTeamCard* card = Screens().playerTeamCard) SetPosition(arguments, 0, card->GetPosition());
     }},
    {TEAM_CARD_CHARACTER_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // The character ID takes argument 0, which moves x and y to arguments 1 and 2.
       if (const PlayerTeamCard* card = Screens().playerTeamCard) SetPosition(arguments, 1, card->GetCharacterPosition(arguments[0], "texture"));
     }},
    {TEAM_FIGURE_POSITION_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Same layout as for the card: ID in 0, x and y in 1 and 2. The shelf is used without a
       // test, so a TeamEdit must have its shelf by the time it can be found in Screens().
       if (const TeamEdit* edit = Screens().teamEdit) SetPosition(arguments, 1, edit->GetShelf()->GetPositionOfCharacter(arguments[0]));
     }},
    {TEAM_FIGURE_ENABLE,
     [](ScriptPlayer&, Arguments) {
       if (const TeamEdit* edit = Screens().teamEdit) edit->GetShelf()->DisableButton();
     }},
    {TEAM_FIGURE_GRAB_ENABLE,
     [](ScriptPlayer&, Arguments) {
       // Grabbing is switched on the edit itself, not on its shelf, hence the pointer to a
       // non-const TeamEdit.
       if (TeamEdit* edit = Screens().teamEdit) edit->EnableGrabTeamCard();
     }},
    {TEAM_FIGURE_GRAB_DISABLE,
     [](ScriptPlayer&, Arguments) {
       if (TeamEdit* edit = Screens().teamEdit) edit->DisableGrabTeamCard();
     }},
    {TEAM_SHELF_SCROLL_ENABLE,
     [](ScriptPlayer&, Arguments) {
       // Scrolling belongs to the shelf, so a const edit is enough to reach it.
       if (const TeamEdit* edit = Screens().teamEdit) edit->GetShelf()->EnableScroll();
     }},
    {TEAM_SHELF_SCROLL_DISABLE,
     [](ScriptPlayer&, Arguments) {
       if (const TeamEdit* edit = Screens().teamEdit) edit->GetShelf()->DisableScroll();
     }},
};

}  // namespace

// The table has static storage, so the span stays valid for as long as the program runs.
std::span<const ScriptAction> ScriptGroups::Members() { return ACTIONS; }

}  // namespace Orvane
