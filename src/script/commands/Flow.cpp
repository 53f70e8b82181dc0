// The way through a script: labels, branches, variables, and other scripts.
#include "engine/Wrap.h"
#include "script/ScriptPlayer.h"

#include <iostream>

namespace Orvane {

namespace Wrap = engine::Wrap;

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

/// The branch of an if, or the next choice of its chain.
void Branch(ScriptPlayer& player, bool taken) {
  // When the condition holds, the script simply runs on into the branch and one more if counts as
  // open. Otherwise it jumps to the next choice of the chain, where ElseBranch decides again.
  ScriptPlayer::Slot& slot = player.slot();
  slot.ifCommandThrough = taken;
  if (taken) ++slot.openIfs;
  else player.Jump(slot.script.GetNextIfCommand());
}

void ElseBranch(ScriptPlayer& player, bool taken) {
  // A set flag here means that an earlier choice of this chain was taken, so the rest is jumped
  // over. ELSE passes true and is therefore taken whenever it is reached with the flag clear.
  if (player.slot().ifCommandThrough) player.Jump(player.slot().script.GetEndIfCommand());
  else Branch(player, taken);
}

bool Compare(Arguments arguments) { return ScriptPlayer::SuitableCondition(arguments[0], arguments[1], arguments[2]); }

int32_t Divide(int32_t a, int32_t b) {
  // Division by zero yields 0 instead of stopping the program. Division by -1 goes through
  // Wrap::Sub, because -2147483648 / -1 does not fit into 32 bits and is undefined in C++.
  if (b == 0) return 0;
  return b == -1 ? Wrap::Sub(0, a) : a / b;
}

// Argument 0 is the number of the script to run, so the values for it are 1 to 3. All three are
// overwritten at each handover, and RECIEVE_ARGUMENT_GET reads them.
void HandOver(ScriptPlayer& player, Arguments arguments) { player.recieveArguments = {arguments[1], arguments[2], arguments[3]}; }

constexpr ScriptAction ACTIONS[] = {
    {GOTO,
     [](ScriptPlayer& player, Arguments arguments) {
       // A jump may lead out of the middle of an if, whose END_IF is then not reached. Without
       // this reset, a later END_IF would count ifs that were left behind.
       player.slot().openIfs = 0;
       player.slot().ifCommandThrough = false;
       player.Jump(player.slot().script.GetLabelAddress(arguments.word(0)));
     }},
    {GOSUB,
     [](ScriptPlayer& player, Arguments arguments) {
       // The cursor is kept before the jump moves it, so that RETURN can come back here. Calls may
       // nest, as the stack grows with each one.
       player.slot().labelStack.push_back(player.slot().addressCursor);
       player.Jump(player.slot().script.GetLabelAddress(arguments.word(0)));
     }},
    {RETURN,
     [](ScriptPlayer& player, Arguments) {
       auto& stack = player.slot().labelStack;
       // A RETURN without a GOSUB before it finishes the script.
       if (stack.empty()) return player.Finish();
       // The address is used before it is popped, since back() refers to the element itself.
       player.Jump(stack.back());
       stack.pop_back();
     }},

    {SET, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, arguments[1]); }},
    {EQUAL, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, arguments[1]); }},
    {ADD, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Wrap::Add(arguments[0], arguments[1])); }},
    {SUB, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Wrap::Sub(arguments[0], arguments[1])); }},
    {MUL, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Wrap::Mul(arguments[0], arguments[1])); }},
    {DIV, [](ScriptPlayer&, Arguments arguments) { arguments.Set(0, Divide(arguments[0], arguments[1])); }},

    {JUMP,
     [](ScriptPlayer& player, Arguments arguments) {
       // The values are read before the other script starts, so that it finds them waiting.
       HandOver(player, arguments);
       player.EndTick();
       player.Play(arguments[0]);
     }},
    {CALL,
     [](ScriptPlayer& player, Arguments arguments) {
       HandOver(player, arguments);
       player.EndTick();
       player.Call(arguments[0]);
     }},
    {BACK, [](ScriptPlayer& player, Arguments) { player.Back(); }},
    {RECIEVE_ARGUMENT_GET,
     [](ScriptPlayer& player, Arguments arguments) {
       const int32_t index = arguments[1];
       // An index outside the range gives 0, so the variable is written in either case.
       arguments.Set(
           0, index >= 0 && index < ScriptPlayer::RECIEVE_ARGUMENT_MAX ? player.recieveArguments[static_cast<size_t>(index)] : 0);
     }},

    {IF, [](ScriptPlayer& player, Arguments arguments) { Branch(player, Compare(arguments)); }},
    {ELSE_IF, [](ScriptPlayer& player, Arguments arguments) { ElseBranch(player, Compare(arguments)); }},
    {ELSE, [](ScriptPlayer& player, Arguments) { ElseBranch(player, true); }},
    {END_IF,
     [](ScriptPlayer& player, Arguments) {
       ScriptPlayer::Slot& slot = player.slot();
       // Only a taken if was counted, so only that one is taken off. Example: inside a taken outer
       // if (openIfs 1), an inner if that took no branch arrives with the flag clear. The count
       // stays 1 and the flag is set again for the outer if. The outer END_IF then brings the
       // count to 0 and clears the flag.
       if (slot.ifCommandThrough && slot.openIfs > 0) --slot.openIfs;
       slot.ifCommandThrough = slot.openIfs > 0;
     }},

    {DEBUG_PRINT,
     [](ScriptPlayer& player, Arguments arguments) {
       if (const std::string text = player.ReplaceDebugText(arguments.word(0)); !text.empty()) std::clog << text << std::endl;
     }},
    {TIME_WAIT, [](ScriptPlayer& player, Arguments arguments) { player.WaitTicks(arguments[0]); }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Flow() { return ACTIONS; }

}  // namespace Orvane
