// What a script asks of the match: what has happened, how it stands, and who did it.
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/BallSearches.h"
#include "match/hud/GameFooter.h"
#include "match/hud/SideGauge.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "player/strength/TeamParam.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using enum MatchNotes::VariableType;
using namespace MatchTerms;
using Arguments = const ScriptArguments&;
using Note = MatchNotes::VariableType;

// Asking uses the note up: after one true answer the next is false until the event is noted again.
// Two places of a script that wait for the same event would therefore take it from each other. The
// note is a template parameter so that each instance is a plain function that fits into the table.
template <Note note>
void Take(ScriptPlayer&, Arguments arguments) {
  arguments.Set(0, Notes().Take(note));
}
// Reads the note and leaves it as it is, so a script may ask again and get the same answer. Use
// this for a state and Take for an event. PassCharacterDecided is asked both ways: ARROW_MODE_GET
// sees it only until GAME_PASS_CHARACTER_SELECTED_CHECK has taken it.
template <Note note>
void Tell(ScriptPlayer&, Arguments arguments) {
  arguments.Set(0, Notes().Has(note));
}

/// Nobody has no ID: the variable stays as it was.
void SetID(Arguments arguments, const Character* character) {
  if (character != nullptr) arguments.Set(0, character->GetID());
}

// Accepts a missing character and any index, and answers null for both, so callers can pass on
// what FindCharacter returned without testing it. The negative index is ruled out before the cast
// to size_t, which would turn it into a huge number.
const CharacterEntity::SpecialMove* FindSpecialMove(const Character* character, int32_t index) {
  if (character == nullptr || index < 0 || index >= std::ssize(character->GetCharacterEntity()->specialMoves())) return nullptr;
  return character->GetCharacterEntity()->specialMoves()[static_cast<size_t>(index)].get();
}

/// The player's own five, and behind them the one on the bench.
void GetCharacterID(ScriptPlayer&, Arguments arguments) {
  const int32_t index = arguments[1];
  // Indexes other than that of the bench go to FindCharacter, and if nobody is found SetID leaves
  // the variable alone.
  if (index != Define::TEAM_MEMBER_NUM_MAIN) return SetID(arguments, FindCharacter(WorkArea::GetMyTeam(), index));
  // The one on the bench is the last entry of the team's list. It is read from the team's data and
  // not from the pitch, which is why its ID is set directly and not through SetID. The entry may
  // be null, and then the variable stays.
  const auto& substitute = Playing().game->GetTeamParam(WorkArea::GetMyTeam())->characterEntities.back();
  if (substitute != nullptr) arguments.Set(0, substitute->ID());
}

/// Whether the player is to use a move of that type.
void CheckChosenMove(ScriptPlayer&, Arguments arguments) {
  // The question is about the move chosen in the footer at this moment, not about one already
  // played.
  const SpecialMoveInfo* info = Data::GetSpecialMoveInfo(Playing().gameFooter->GetUseSpecialMoveID());
  const int32_t type = arguments.word(2);
  // There are three outcomes. Without a chosen move the answer is false. With one, a type from 0
  // up to Keeper is compared. A type outside that range leaves the variable untouched, so a script
  // sees its old value.
  if (info == nullptr) arguments.Set(0, false);
  else if (type >= 0 && type <= +Define::SpecialMoveType::Keeper) arguments.Set(0, +info->type == type);
}

// Two commands share this answer. The one that asks about the camera also gets whether anything on
// the field is moving.
void CheckMoving(ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().field->IsFieldObjectMoving()); }

// Many entries follow the pointers of Playing() without a null test, so the match has to be set up
// before they run. The result goes into argument 0, except where that argument names the side.
constexpr auto ACTIONS = InMatch({
    // What has happened counts once.
    {GAME_LOADED_CHECK, Take<GameLoaded>},
    {GAME_END_CHECK, Take<GameEnded>},
    {GAME_TURN_START_CHECK,
     [](ScriptPlayer& player, Arguments arguments) {
       // The positions are stored each time the script asks, whatever the answer is. A script that
       // polls this in a loop keeps moving the point to which GAME_RESET_OBJECT_POSITION returns,
       // up to its last question.
       Playing().field->StoreCharacterAndBallPosition();
       Take<TurnStarted>(player, arguments);
     }},
    {GAME_TURN_END_CHECK, Take<TurnEnded>},
    {GAME_TURN_COTINUED_CHECK, Take<TurnContinued>},
    {GAME_TURN_START_TELOP_OPEN_CHECK, Take<TurnChangeTelopOpen>},
    {GAME_MEDAL_PLAYED_CHECK, Take<MedalPlayed>},
    {GAME_SCORE_UPDATE_CHECK, Take<ScoreUpdated>},
    {GAME_SPECIAL_MOVE_OPEN_CHECK, Take<SpecialMoveOpen>},
    {GAME_SPECIAL_MOVE_OPENED_CHECK, Take<SpecialMoveOpened>},
    {GAME_SPECIAL_MOVE_USE_CHECK, Take<SpecialMoveUsed>},
    {GAME_DRIBBLE_USE_CHECK, Take<DribbleUsed>},
    {GAME_CHARACTER_RESET_CHECK, Take<CharacterReset>},
    {GAME_PASS_SUCCESSED_CHECK, Take<PassSuccessed>},
    {GAME_TACTICS_USED_CHECK, Take<TacticsUsed>},
    {GAME_PASS_MODE_ENABLED_CHECK, Take<PassModeEnabled>},
    {GAME_PASS_CHARACTER_SELECTED_CHECK, Take<PassCharacterDecided>},
    {GAME_TURN_CHANGE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       // The answer is kept in a local first, because the reset that follows clears the notes.
       // They are cleared only when the turn has really changed, so asking in vain does not lose
       // other events that a script has yet to take.
       const bool changed = Notes().Take(TurnChanged);
       if (changed) Notes().ResetAllVariable();
       arguments.Set(0, changed);
     }},

    // How it stands
    {GAME_TTP_FULL_CHECK, Tell<TacticsGaugeFull>},
    {GAME_ROULETTE_OPENED_CHECK, Tell<SpecialMoveRouletteOpened>},
    {GAME_MY_TURN_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().inMyTurn); }},
    {GAME_TACTICS_USE_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().tacticsUse); }},
    {GAME_MEDAL_PULL_TYPE_GET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().freeTouch); }},
    // Whether the last arrow was that of a pass.
    {ARROW_MODE_GET, Tell<PassCharacterDecided>},
    {GAME_EMPTY_GP_OR_TP_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       // The side is in argument 1, since argument 0 receives the answer. A value that names no
       // side leaves the variable as it was.
       const GameTeam team = ToTeam(arguments[1]);
       if (team != GameTeam::None) arguments.Set(0, Playing().game->pools->IsEmptyGPOrTP(team));
     }},
    {GAME_OBJECT_MOVING_CHECK, CheckMoving},
    {GAME_CAMERA_ROTATING_CHECK, CheckMoving},
    {GAME_BALL_IN_MY_TEAM_COAT_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().ball->GetPosition().z < 0); }},
    {GAME_BALL_FLY_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Rules::IsBallJumping(Match())); }},
    {GAME_CAMERA_MOVE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       // The height of the camera is moved apart from the rest, so both have to stand still before
       // the answer is false.
       arguments.Set(0, Playing().gameCamera->IsMoving() || Playing().gameCamera->IsHeightOffsetMoving());
     }},
    {GAME_CAMERA_MODE_FIGURE_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().gameCamera->IsTop()); }},
    {GAME_SIDE_GAUGE_PARAM_MAX_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Here the result goes into argument 1, because argument 0 names the side. Without a player
       // for that side nothing is written.
       if (const Player* player = FindPlayer(ToTeam(arguments[0]))) arguments.Set(1, player->GetSideGauge()->GetGaugeValueMax());
     }},

    // What the player does
    {MENU_CHANGE_BUTTON_TOUCH_CHECK,
     [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().gameFooter->IsButtonDecided(GameFooter::ButtonType::SubMenu)); }},
    {MENU_TEAM_BUTTON_TOUCH_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().gameFooter->IsButtonDecidedOfTeam()); }},
    {TOUCH_CHARACTER_FACE_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       const GameFooter& footer = *Playing().gameFooter;
       const Character* character = footer.GetSelectedCharacter();
       // A character may be selected in other menus too, so the menu has to be the one for special
       // moves. The null test stands before the ID is read. Argument 1 is the ID of the character
       // and not its place in the team.
       arguments.Set(0, footer.GetMenuType() == GameFooter::MenuType::SpecialMove && character != nullptr && character->GetID() == arguments[1]);
     }},
    {GAME_ARROW_PULLING_CHECK,
     [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().arrowShot->IsShown() || Playing().arrowThrow->IsShown()); }},
    {GAME_MEDAL_ARROW_SHOT_BUTTON_SHOW_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().arrowShot->IsDecisionShown()); }},
    {GAME_MEDAL_ARROW_FINGER_BUTTON_SHOW_CHECK,
     [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().arrowFinger->IsDecisionShown()); }},
    {GAME_MEDAL_PULL_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().pullingMedalCharacter != nullptr); }},
    {GAME_MEDAL_TOUCHED_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       // Asks about a named side and is true as long as a character is selected there, whether or
       // not a finger is down.
       const Player* player = FindPlayer(ToTeam(arguments[1]));
       arguments.Set(0, player != nullptr && player->GetSelectedCharacter() != nullptr);
     }},
    {GAME_MEDAL_TOUCHING_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       // Unlike the check above, this asks about the side whose turn it is and about the touch
       // itself. With no active player the answer is false.
       const Player* player = FindActivePlayer();
       arguments.Set(0, player != nullptr && player->IsTouching());
     }},
    {GAME_CONTROL_MODE_GET,
     [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Playing().arrowShot->GetMode() == ArrowShot::Mode::Dribble ? 2 : 0); }},
    // A throw is over before a script can ask.
    {GAME_CHARACTER_THROWED_CHECK, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, false); }},

    // Special moves
    {GAME_SPECIAL_MOVE_SELECT_CHECK, CheckChosenMove},
    {GAME_SPECIAL_MOVE_COST_CHECK,
     [](ScriptPlayer&, Arguments arguments) {
       const Character* character = FindCharacter(WorkArea::GetMyTeam(), arguments[1]);
       const auto* specialMove = FindSpecialMove(character, arguments[1]);
       // The test of the move covers the character as well: FindSpecialMove gives null for a
       // missing character, so the call behind it is not reached with one.
       arguments.Set(0, specialMove != nullptr && character->HasCostOfSpecialMove(specialMove));
     }},
    {GAME_CHARACTER_SPECIAL_MOVE_ID_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Argument 1 is the member and argument 2 the move within that member's list.
       const auto* specialMove = FindSpecialMove(FindCharacter(WorkArea::GetMyTeam(), arguments[1]), arguments[2]);
       // Both the move and its master data may be missing. In either case the variable keeps its
       // value, so a script should set it to something known before it asks.
       if (specialMove != nullptr && specialMove->info != nullptr) arguments.Set(0, specialMove->info->ID);
     }},
    {GAME_SPECIAL_MOVE_USE_ID_GET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Notes().useSpecialMoveID); }},

    // Who it was
    {GAME_CHARACTER_ID_GET, GetCharacterID},
    {GAME_PASSED_CHARACTER_GET, [](ScriptPlayer&, Arguments arguments) { SetID(arguments, Notes().passedCharacter); }},
    {GAME_PASS_RECEIVED_CHARACTER_GET, [](ScriptPlayer&, Arguments arguments) { SetID(arguments, Notes().passReceivedCharacter); }},
    {GAME_SHOOT_CHARACTER_GET, [](ScriptPlayer&, Arguments arguments) { SetID(arguments, Playing().game->GetLastShootedCharacter()); }},
    {GAME_PULL_CHARACTER_ID_GET, [](ScriptPlayer&, Arguments arguments) { SetID(arguments, Notes().pullingCharacter); }},
    {GAME_SPECIAL_MOVE_USE_CHARACTER_ID_GET, [](ScriptPlayer&, Arguments arguments) { SetID(arguments, Notes().useSpecialMoveCharacter); }},
    {GAME_MEDAL_TOUCHED_CHARACTER_ID_GET,
     [](ScriptPlayer&, Arguments arguments) {
       // Two things can be absent, the player of that side and a selected character, and both
       // leave the variable unchanged.
       if (const Player* player = FindPlayer(ToTeam(arguments[1]))) SetID(arguments, player->GetSelectedCharacter());
     }},
});

}  // namespace

std::span<const ScriptAction> ScriptGroups::MatchChecks() { return ACTIONS; }

}  // namespace Orvane
