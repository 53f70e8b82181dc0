/*
 * Finds the action that belongs to a script's command and lets actions read and write the words
 * they are told. The table is gathered from all the groups once, at the first search.
 */
#include "script/ScriptCommands.h"

#include "script/ScriptPlayer.h"

#include <algorithm>
#include <vector>

namespace Orvane {

int32_t ScriptArguments::operator[](int32_t index) const { return f_player.ReplaceVariable(word(index)); }
void ScriptArguments::Set(int32_t index, int32_t value) const { f_player.SetVariableValue(word(index), value); }

const ScriptAction* FindScriptAction(ScriptCommand command) {
  static const std::vector<ScriptAction> ACTIONS = [] {
    std::vector<ScriptAction> actions;
    const auto add = [&actions](std::span<const ScriptAction> group) {
      actions.insert(actions.end(), group.begin(), group.end());
    };
#define GROUP(NAME) add(ScriptGroups::NAME());
#include "ScriptGroups.inc"
#undef GROUP
    // The binary search below needs this order, as the groups come in one after the other.
    std::ranges::sort(actions, {}, &ScriptAction::command);
    return actions;
  }();
  const auto found = std::ranges::lower_bound(ACTIONS, command, {}, &ScriptAction::command);
  return found != ACTIONS.end() && found->command == command ? &*found : nullptr;
}

}  // namespace Orvane
