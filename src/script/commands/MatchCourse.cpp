// How a script leads a match: whose turn it is, by which rules, and what the sides have.
#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/GameFooter.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/hud/SpecialMoveRoulette.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GamePlaces.h"
#include "match/play/GameGoals.h"
#include "match/play/GamePools.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "rules/GameInfo.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using namespace MatchTerms;
using Arguments = const ScriptArguments&;

// Not a place in the team but the index by which a script means the whole side. ForCharacters
// tests for it before it looks anybody up.
constexpr int32_t EVERYBODY = 7;

// Turns

/// An exchange of special moves is played to its end first: what is shown of it has to find what it is about.
bool WaitsForExchange(ScriptPlayer& player) {
  // The phase is read once, so that the whole condition judges the same moment.
  const int32_t phase = Playing().game->GetPhase();
  const bool exchanging = Game::IsSpecialMoveRestorePhase(phase) || phase == Game::PHASE_SPECIAL_MOVE_SELECT ||
                          phase == Game::PHASE_SPECIAL_MOVE_PLAY || phase == Game::PHASE_COUNTER_SHOOT;
  // Asks for the same command to run again. The caller has to return at once when the answer is
  // true, or its work would be done now and a second time on the rerun.
  if (exchanging) player.RunAgain();
  return exchanging;
}

void SetPhase(ScriptPlayer& player, Arguments arguments) {
  // Stands before anything else, so that a postponed command has changed nothing yet.
  if (WaitsForExchange(player)) return;
  // 1 ends the turn and 0 goes to play. Other numbers change no phase, but the notes are still
  // disabled below.
  if (arguments[0] == 1) Playing().game->ToTurnEnd();
  else if (arguments[0] == 0) Playing().game->ToPlay();
  Notes().DisableVariable();
}

void ChangeTurn(ScriptPlayer& player, Arguments arguments) {
  if (WaitsForExchange(player)) return;
  Player* active = FindActivePlayer();
  // The control is cancelled only if the script asks for it and somebody is active. It comes
  // before the change, while the player found above is still the one whose turn is ending.
  if (arguments.IsTrue(0) && active != nullptr) active->CancelControl({});
  Playing().game->ToTurnChange();
  player.touch.Settle();
  // Drops a start that was noted earlier. Otherwise the next GAME_TURN_START_CHECK could answer
  // with the turn that has just been left.
  Notes().ResetVariable(MatchNotes::VariableType::TurnStarted);
}

/// Everybody goes back to where a script has last stored them.
void ResetPositions(ScriptPlayer&, Arguments) {
  // The turn of the active player is closed first: the offence counts as begun and nobody keeps
  // the ball. Without an active player these steps are left out and the positions alone are
  // restored.
  if (Player* active = FindActivePlayer()) {
    active->GetParam()->offenceBegan = true;
    active->side().ballKeptCharacter = NO_OBJECT;
    active->EndTurn();
  }
  // Comes last, so that the objects are put back after the turn has been ended. The places are
  // those of the latest store, made by GAME_FIELD_POSITION_STORE or by a GAME_TURN_START_CHECK.
  Playing().field->RestoreCharacterAndBallPosition(true);
}

// Places. Those of a lesson have its number, and a digit more.

void SetFormation(ScriptPlayer& player, Arguments arguments) {
  // The number is ten times the ID of the running script plus the argument: script 12 with
  // argument 3 gives 123. The argument should stay between 0 and 9, since 10 would give 130, which
  // is also argument 0 of script 13.
  Playing().game->places->SetTutorialPositionInfo(
      engine::Wrap::Add(arguments[0], engine::Wrap::Mul(10, player.slot().script.GetID())));
  // Follows the choice of the positions, because the characters are to be reset by the new ones.
  Playing().game->ResetTutorialCharacter();
}

void ChangeFormation(ScriptPlayer&, Arguments arguments) {
  const auto& layoutIDs = Work().gameInfo->stageInfo()->layoutIDs;
  const int32_t index = arguments[0];
  // The index comes from the script, so one outside the layouts of the stage is ignored and the
  // present formation stays.
  if (index < 0 || index >= std::ssize(layoutIDs)) return;
  Game& game = *Playing().game;
  game.places->SetTutorialPositionInfo(layoutIDs[static_cast<size_t>(index)]);
  // Without the second argument the layout is only chosen, and nobody is placed by this command.
  if (!arguments.IsTrue(1)) return;
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) game.places->SetFormation(team, GameHalf::First, false, -1);
}

// Strength

void SetGP(Character& character, int32_t GP) {
  // The value is stored first and the footer is told afterwards, so that the display does not lag
  // behind. Use this and not the bare setter, or the footer would keep showing the old number.
  // SetTP follows the same order.
  character.state().param.SetGP(GP);
  Playing().gameFooter->UpdateCharacterGP(&character, false);
}
void SetTP(Character& character, int32_t TP) {
  character.state().param.SetTP(TP);
  Playing().gameFooter->UpdateCharacterTP(&character, false);
}

/// Does it to one character of a side, or to all.
template <class F>
void ForCharacters(Arguments arguments, F act) {
  const GameTeam team = ToTeam(arguments[0]);
  const int32_t index = arguments[1];
  // One index means one character: 2 reaches the member at place 2, and does nothing if there is
  // none.
  if (index != EVERYBODY) {
    if (Character* character = FindCharacter(team, index)) act(*character);
    return;
  }
  // Goes up from 0 until FindCharacter returns null, so the size of the side need not be known
  // here. It relies on the places being filled without a gap, as an empty one would end the loop
  // early.
  for (int32_t i = 0; Character* character = FindCharacter(team, i); ++i) act(*character);
}

void SetSideGauge(ScriptPlayer&, Arguments arguments) {
  const Player* player = FindPlayer(ToTeam(arguments[0]));
  if (player == nullptr) return;
  TeamPoints& points = player->side().points;
  points.SetOhajikiPoint(arguments[1]);
  // The gauge gets the value read back from the points and not the argument, so that it shows what
  // was really stored.
  player->GetSideGauge()->SetGaugeValue(points.ohajikiPoint());
}

/// Finds the character by its ID. Who stands fast is not pushed away.
void SetFixed(Arguments arguments, bool fixed) {
  // The order differs from that of the other commands: the ID comes first and the side second.
  // ToTeam is not used either: 0 is the left side and any other number the right.
  Character* character = Playing().game->SearchCharacter(arguments[1] == 0 ? GameTeam::Left : GameTeam::Right, arguments[0]);
  if (character != nullptr) character->SetRigidBodyType(fixed ? RigidBodyType::Static : RigidBodyType::Dynamic);
}

void StopTimers(ScriptPlayer& player, bool stopped) {
  // Three flags are kept equal here: that of the script player and the two of the match. If one
  // were set alone, a timer would run on while the others stand.
  player.timerStoped = Playing().playTimerStopped = Playing().gameTimerStopped = stopped;
}

constexpr auto ACTIONS = InMatch({
    {GAME_PHASE_SET, SetPhase},
    {GAME_NEXT_TURN,
     [](ScriptPlayer& player, Arguments arguments) {
       const GameTeam team = ToTeam(arguments[0]);
       // A value that names no side changes no turn, but the touch is settled all the same. Unlike
       // GAME_TURN_CHANGE, this does not wait for an exchange of special moves.
       if (team != GameTeam::None) Playing().game->ChangeTurn(team);
       player.touch.Settle();
     }},
    {GAME_TURN_CHANGE, ChangeTurn},
    {GAME_TURN_CHANGE_ENABLE, [](ScriptPlayer&, Arguments) { Match().rules.turnChangeEnabled = true; }},
    {GAME_TURN_CHANGE_DISABLE, [](ScriptPlayer&, Arguments) { Match().rules.turnChangeEnabled = false; }},
    {GAME_CLEAR, [](ScriptPlayer&, Arguments) { Playing().game->TransitionToGameClear(); }},
    {GAME_FIELD_POSITION_STORE, [](ScriptPlayer&, Arguments) { Playing().field->StoreCharacterAndBallPosition(); }},
    {GAME_RESET_OBJECT_POSITION, ResetPositions},
    {GAME_FORMATION_SET, SetFormation},
    {GAME_FORMATION_CHANGE, ChangeFormation},

    // Rules, and what is shown
    {GAME_PROHIBITION_SET,
     [](ScriptPlayer&, Arguments arguments) {
       const int32_t prohibition = arguments.word(0);
       // Checked before the cast, so that no number outside the enumeration is used as a key.
       if (prohibition < 0 || prohibition >= +Define::Prohibition::Num) return;
       // Only a 1 forbids. Any other value lifts the prohibition.
       Match().rules.prohibitions[Define::Prohibition(prohibition)] = arguments.word(1) == 1;
     }},
    {GAME_PENGUIN_ENABLE, [](ScriptPlayer&, Arguments) { Playing().game->DisableProhibition(Define::Prohibition::Penguin); }},
    {GAME_PENGUIN_DISABLE, [](ScriptPlayer&, Arguments) { Playing().game->EnableProhibition(Define::Prohibition::Penguin); }},
    {GAME_FIRST_TURN_FOULE_SET,
     [](ScriptPlayer&, Arguments arguments) {
       // 0 and 1 are the accepted values, and anything else leaves the rule as it is. With 0 fouls
       // are off, with 1 they are on.
       if (arguments.word(0) == 0 || arguments.word(0) == 1) Match().rules.foulEnabled = arguments.word(0) == 1;
     }},
    // What a first turn forbids is allowed as if there had been some before.
    {GAME_FIRST_TURN_SPECIAL_MOVE_USE,
     [](ScriptPlayer&, Arguments arguments) {
       // The count is raised and not set: in a first turn it goes from 0 to 2, and a second use
       // would make it 4. A false argument does not take the permission back.
       if (arguments.IsTrue(0)) Match().turn.playCount += 2;
     }},
    {GAME_FIRST_TURN_OHAJIKI_MODE_USE,
     [](ScriptPlayer&, Arguments arguments) {
       // A different counter from the one above, so the two permissions are given independently of
       // each other.
       if (arguments.IsTrue(0)) Match().turn.turnChangeCount += 2;
     }},
    {GAME_GOAL_PERFORMANCE_ENABLE, [](ScriptPlayer&, Arguments arguments) { Playing().game->goals->SetGoalClipPlay(true, arguments.IsTrue(0)); }},
    {GAME_GOAL_PERFORMANCE_DISABLE, [](ScriptPlayer&, Arguments arguments) { Playing().game->goals->SetGoalClipPlay(false, arguments.IsTrue(0)); }},
    {GAME_TURN_START_TELOP_ENABLE, [](ScriptPlayer&, Arguments) { Playing().game->turnStartTelopPlayEnalbed = true; }},
    {GAME_TURN_START_TELOP_DISABLE, [](ScriptPlayer&, Arguments) { Playing().game->turnStartTelopPlayEnalbed = false; }},
    {GAME_TURN_GUIDE_ENABLE, [](ScriptPlayer&, Arguments) { Playing().game->turnGuideEnabled = true; }},
    {GAME_TURN_GUIDE_DISABLE, [](ScriptPlayer&, Arguments) { Playing().game->turnGuideEnabled = false; }},
    {GAME_FLY_PASS_SUCCESS, [](ScriptPlayer&, Arguments) { Match().physics.successOfFlyPass = true; }},
    {GAME_TIMER_START, [](ScriptPlayer& player, Arguments) { StopTimers(player, false); }},
    {GAME_TIMER_STOP, [](ScriptPlayer& player, Arguments) { StopTimers(player, true); }},
    {GAME_CHANCE_ROULETTE_WIN_TEAM_SET,
     [](ScriptPlayer&, Arguments arguments) { Playing().game->contests->SetSpecialMoveRouletteForcedWinTeam(ToTeam(arguments[0])); }},
    {GAME_ROULETTE_START,
     [](ScriptPlayer&, Arguments) {
       // The roulette is known only through the notes, and if none is there the command has no
       // effect. It is not remembered for one that opens later.
       if (SpecialMoveRoulette* roulette = Notes().specialMoveRoulette) roulette->EnableUpdate();
     }},
    {GAME_ROULETTE_STOP,
     [](ScriptPlayer&, Arguments) {
       if (SpecialMoveRoulette* roulette = Notes().specialMoveRoulette) roulette->DisableUpdate();
     }},

    // What the sides have
    {GAME_TTP_SET,
     [](ScriptPlayer&, Arguments arguments) {
       const GameTeam team = ToTeam(arguments[0]);
       // The value is argument 1. A side that cannot be told from argument 0 is passed over.
       if (team != GameTeam::None) Playing().game->pools->SetTTP(team, arguments[1], false);
     }},
    {GAME_SCORE_SET, [](ScriptPlayer&, Arguments arguments) { Playing().scoreBoard->SetScore(GameTeam::Left, arguments[0]); }},
    {GAME_SIDE_GAUGE_PARAM_SET, SetSideGauge},
    {GAME_RECOVERY_GP_AND_TP,
     [](ScriptPlayer&, Arguments arguments) {
       const GameTeam team = ToTeam(arguments[0]);
       if (team != GameTeam::None) Playing().game->pools->RecoveryGPAndTP(team);
     }},
    {GAME_RECOVERY_GP,
     [](ScriptPlayer&, Arguments arguments) {
       // With argument 2 set, the command empties instead of refilling: GP becomes 0 and not the
       // maximum. The maximum is read inside the loop, as each character has its own.
       ForCharacters(arguments, [&](Character& character) { SetGP(character, arguments.IsTrue(2) ? 0 : character.state().maxGP); });
     }},
    {GAME_RECOVERY_TP,
     [](ScriptPlayer&, Arguments arguments) {
       // The starting TP is the same for everybody, so it is looked up once. With argument 2 set,
       // TP goes back to this value, where the GP command would go down to 0.
       const int32_t first = Data::GetDefineParam(Define::ParamType::FirstTP);
       ForCharacters(arguments, [&](Character& character) { SetTP(character, arguments.IsTrue(2) ? first : character.state().maxTP); });
     }},
    {GAME_CHARACTER_FIXED_ENABLE, [](ScriptPlayer&, Arguments arguments) { SetFixed(arguments, true); }},
    {GAME_CHARACTER_FIXED_DISABLE, [](ScriptPlayer&, Arguments arguments) { SetFixed(arguments, false); }},
    // Tenths of a unit, of which only whole ones count.
    {GAME_ITEM_SET,
     [](ScriptPlayer&, Arguments arguments) {
       // The division is done on whole numbers before the cast, so the rest is cut off towards
       // zero: 27 becomes 2 and -27 becomes -2. Argument 1 is x and argument 2 is z, and the
       // height is 0.
       Playing().gimmick->Entry(arguments[0], {static_cast<float>(arguments[1] / 10), 0, static_cast<float>(arguments[2] / 10)});
     }},
});

}  // namespace

std::span<const ScriptAction> ScriptGroups::MatchCourse() { return ACTIONS; }

}  // namespace Orvane
