#pragma once

#include "engine/World.h"

#include <functional>
#include <optional>

namespace Orvane {

// What would be a static of a class. A game can start anew in the same program, after midnight, an error or a change of account,
// so whoever keeps something says how long it lives.

/// The one `T` of the running game, made when first asked for. The next game, perhaps with another player and other master data,
/// begins with a new one. Main thread only.
template <class T>
T& GameState();
/// Called by `RenewWork`, at the beginning of each game.
void ForgetGameStates();

/// The one `T` of the program, for what tells of the device, of content and of connections. Nothing in it may speak of a player, or
/// point to master data.
template <class T>
T& ProgramState() {
  return engine::World::Current().State<T>();
}

namespace Details {
void AddGameState(std::function<void()> forget);
}

template <class T>
T& GameState() {
  // On its own, so that whoever else keeps a T in the world does not share it.
  struct Slot {
    std::optional<T> value;
  };
  std::optional<T>& value = engine::World::Current().State<Slot>().value;
  if (!value) {
    value.emplace();
    Details::AddGameState([&value] { value.reset(); });
  }
  return *value;
}

}  // namespace Orvane
