#pragma once

#include "engine/Ref.h"

#include <cstdint>

namespace Orvane {

class Character;
class SpecialMoveRoulette;

/// What a match tells the script that leads it. An event stays noted until the script has asked for it, or the next play
/// begins.
class MatchNotes {
 public:
  enum class VariableType : int32_t {
    GameLoaded, GameEnded, TurnStarted, TurnEnded, TurnContinued, ArrowPulling, MedalPlayed, ScoreUpdated, SpecialMoveOpen,
    SpecialMoveOpened, SpecialMoveUsed, DribbleUsed, CharacterReset, PassSuccessed, TacticsUsed, TacticsGaugeFull,
    ChangedMenuOpen, ChangedMenuOpened, ChangedCharaTouched, CharacterChanged, TurnChangeTelopOpen, TurnChanged,
    CharacterChangeMenuClosed, CharacterTouching, PassModeEnabled, PassCharacterDecided, SpecialMoveRouletteOpened
  };

  bool Has(VariableType type) const { return (f_events & Bit(type)) != 0; }
  /// Whether it has happened. It counts once.
  bool Take(VariableType type);
  void Set(VariableType type) { f_events |= Bit(type); }
  void ResetVariable(VariableType type) { f_events &= ~Bit(type); }
  void ResetAllVariable();
  /// A script that ends or begins a play does not want to hear of it.
  void DisableVariable() { f_disable = true; }

  void OnGameTurnEnd();
  void OnGamePlayStart(bool myTurn);
  void OnGameOneMoreTelopClosed();
  void OnGameArrowPullStart(Character* character);
  /// An arrow is held without a finger, or its pull is given up.
  void OnGameArrowPullEnd();
  void OnGameArrowPullDecided(bool freeTouch);
  void OnGameSpecialMoveMenuOpen();
  void OnGameSpecialMoveUse(Character* character, int32_t specialMoveID);
  void OnGamePassSuccess(Character* passer, Character* receiver);
  void OnGameTacticsUsed();
  void OnSpecialMoveRouletteOpened(SpecialMoveRoulette* roulette);
  void OnCharacterChangeTouched(int32_t characterID);
  void OnCharacterChanged(int32_t characterID, int32_t otherID);

  bool inMyTurn = false, tacticsUse = false;
  /// The last arrow was pulled from somewhere on the pitch.
  bool freeTouch = false;
  engine::Ref<Character> pullingCharacter, pullingMedalCharacter, passedCharacter, passReceivedCharacter, useSpecialMoveCharacter;
  int32_t useSpecialMoveID = -1;
  /// IDs of characters that were touched or changed in menus.
  int32_t touchedCharacter = -1, changeCharacter = -1, changedCharacter = -1;
  engine::Ref<SpecialMoveRoulette> specialMoveRoulette;

 private:
  static constexpr uint32_t Bit(VariableType type) { return 1u << static_cast<int32_t>(type); }
  template <class... T>
  static constexpr uint32_t Bits(T... types) {
    return (Bit(types) | ...);
  }

  uint32_t f_events = 0;
  bool f_disable = false;
};

}  // namespace Orvane
