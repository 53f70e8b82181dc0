#pragma once

#include <array>
#include <string>
#include <vector>

/// A whole match between two computers that meet over the relay, each in a game and a process of its own. Its number decides
/// pitch, teams and managers, and what somebody at each screen does meanwhile: rearranges the own team, takes that back, lets
/// the time of a play pass. Both games go in step, so that a match repeats exactly, however busy the machine is.
struct Duel {
  /// How one of the two goes before the end.
  enum class Parting { None, LineBreaks, GivesUp, Vanishes };
  /// Most matches are whole.
  static Parting DrawParting(int32_t number);

  Duel(int32_t number, Parting parting);

  /// What each has seen: a line for each play, and one for the end.
  std::array<std::vector<std::string>, 2> seen;
  /// Where both have not seen the same, or not what they should.
  std::vector<std::string> faults;
};
