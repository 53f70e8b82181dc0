#pragma once

#include "online/Pair.h"

/// A whole match between two computers that meet over the relay, each in a game and a process of its own. Its number decides
/// pitch, teams and managers, and what somebody at each screen does meanwhile.
struct Duel : Pair {
  /// Most matches are whole.
  static Trouble DrawTrouble(int32_t number);

  Duel(int32_t number, Trouble trouble);
};
