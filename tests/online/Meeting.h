#pragma once

#include "online/Pair.h"

/// Two whole games, from home to home. Their players have grown by chance, look for each other where people meet, play, and
/// take what it gives; then both games are killed and started again. Nobody may have more or less than before.
struct Meeting : Pair {
  enum class Place { Friends, FriendsOfOneLevel, Stadium, League, Rivalcrest, Num };
  static Place DrawPlace(int32_t number) { return static_cast<Place>(number % static_cast<int32_t>(Place::Num)); }

  /// At a server for many nothing can be made to happen to its relay, nor to the lines: there all goes well.
  Meeting(int32_t number, Trouble trouble, const std::string& server = {});
};
