/*
 * Keeps events of a match as bits that a script can ask for, along with who or what took part. The
 * match calls the `On` methods; `Take` answers and clears in one go. The start of a play and one
 * more play each drop older events, save for a few that they list.
 */
#include "match/play/MatchNotes.h"

#include "match/hud/SpecialMoveRoulette.h"
#include "match/play/Character.h"

#include <utility>

namespace Orvane {

using enum MatchNotes::VariableType;

bool MatchNotes::Take(VariableType type) {
  const bool happened = Has(type);
  ResetVariable(type);
  return happened;
}

// Characters and IDs from earlier events stay; only the bits say whether they are news.
void MatchNotes::ResetAllVariable() {
  f_events = 0;
  f_disable = inMyTurn = tacticsUse = false;
}

void MatchNotes::OnGameTurnEnd() {
  // A request to stay silent covers one turn end or play start and is used up by it.
  if (!std::exchange(f_disable, false)) Set(TurnEnded);
}

void MatchNotes::OnGamePlayStart(bool myTurn) {
  // A silenced start also leaves older events, `inMyTurn` and `tacticsUse` as they were.
  if (std::exchange(f_disable, false)) return;
  f_events &= Bits(GameLoaded, GameEnded, CharacterChangeMenuClosed, CharacterTouching);
  Set(TurnStarted);
  inMyTurn = myTurn;
  tacticsUse = false;
}

void MatchNotes::OnGameOneMoreTelopClosed() {
  // More survives than at the start of a play, since the turn goes on: what was noted of its
  // start, end or change can still be asked for.
  f_events &= Bits(GameLoaded, GameEnded, TurnStarted, TurnEnded, TurnChanged, CharacterChangeMenuClosed, CharacterTouching,
                   SpecialMoveRouletteOpened);
  Set(TurnContinued);
  tacticsUse = false;
}

void MatchNotes::OnGameArrowPullStart(Character* character) {
  Set(ArrowPulling);
  ResetVariable(TurnStarted);
  // `pullingCharacter` still names him after the pull, while `pullingMedalCharacter` is cleared
  // when it ends or is decided.
  pullingCharacter = pullingMedalCharacter = character;
}

void MatchNotes::OnGameArrowPullEnd() {
  ResetVariable(ArrowPulling);
  pullingMedalCharacter = nullptr;
}

// `ArrowPulling` is not cleared here; `OnGameArrowPullEnd` does that.
void MatchNotes::OnGameArrowPullDecided(bool free) {
  Set(MedalPlayed);
  freeTouch = free;
  pullingMedalCharacter = nullptr;
}

void MatchNotes::OnGameSpecialMoveMenuOpen() {
  // A use noted before must not pass for an answer to the menu that opens now.
  ResetVariable(SpecialMoveUsed);
  Set(SpecialMoveOpen);
}

void MatchNotes::OnGameSpecialMoveUse(Character* character, int32_t specialMoveID) {
  Set(SpecialMoveUsed);
  useSpecialMoveCharacter = character;
  useSpecialMoveID = specialMoveID;
}

void MatchNotes::OnGamePassSuccess(Character* passer, Character* receiver) {
  Set(PassSuccessed);
  passedCharacter = passer;
  passReceivedCharacter = receiver;
}

void MatchNotes::OnGameTacticsUsed() {
  tacticsUse = false;
  Set(TacticsUsed);
}

void MatchNotes::OnSpecialMoveRouletteOpened(SpecialMoveRoulette* roulette) {
  Set(SpecialMoveRouletteOpened);
  specialMoveRoulette = roulette;
}

void MatchNotes::OnCharacterChangeTouched(int32_t characterID) {
  Set(ChangedCharaTouched);
  touchedCharacter = characterID;
}

void MatchNotes::OnCharacterChanged(int32_t characterID, int32_t otherID) {
  Set(CharacterChanged);
  // Mind the two names: the first ID goes to `changedCharacter`, the second to `changeCharacter`.
  changedCharacter = characterID;
  changeCharacter = otherID;
}

}  // namespace Orvane
