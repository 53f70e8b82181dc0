#pragma once

#include "script/Script.h"

#include <array>
#include <cstdint>
#include <span>

namespace Orvane {

class ScriptPlayer;

/// What a command is told. Whatever was left out is 0.
class ScriptArguments {
 public:
  using Words = std::array<int32_t, Script::ARGUMENT_MAX>;

  ScriptArguments(ScriptPlayer& player, const Words& words) : f_player(player), f_words(words) {}
  /// The number, or the value of the variable that stands in its place.
  int32_t operator[](int32_t index) const;
  bool IsTrue(int32_t index) const { return (*this)[index] == 1; }
  /// As it is written: a label, a text, or a variable itself.
  int32_t word(int32_t index) const { return f_words.at(static_cast<size_t>(index)); }
  /// Gives a value to the variable that stands there.
  void Set(int32_t index, int32_t value) const;

 private:
  ScriptPlayer& f_player;
  const Words& f_words;
};

struct ScriptAction {
  ScriptCommand command;
  void (*run)(ScriptPlayer& player, const ScriptArguments& arguments);
  /// Waits until everybody stands on the pitch. Without a match it is passed over.
  bool inMatch = false;
};

/// Actions of a match.
template <size_t N>
constexpr std::array<ScriptAction, N> InMatch(const ScriptAction (&actions)[N]) {
  std::array<ScriptAction, N> marked{};
  for (size_t i = 0; i < N; ++i) marked[i] = {actions[i].command, actions[i].run, true};
  return marked;
}

/// What each file of script/commands/ can do: a function of its name.
namespace ScriptGroups {
#define GROUP(NAME) std::span<const ScriptAction> NAME();
#include "ScriptGroups.inc"
#undef GROUP
}  // namespace ScriptGroups

/// Null for a command that nobody has written yet.
const ScriptAction* FindScriptAction(ScriptCommand command);

}  // namespace Orvane
