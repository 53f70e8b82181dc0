// The puppets on the stage: they come and go, move, and show what they feel.
#include "engine/Wrap.h"
#include "framework/Define.h"
#include "graphics/Display.h"
#include "script/ScriptPlayer.h"
#include "script/story/Puppet.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

Interpolation::Mode ModeOf(int32_t curve) {
  using enum Interpolation::Mode;
  // The order is the numbering that scripts use: 0 is Sub, 2 Linear, 4 Spring. Moving an entry
  // would change existing scripts. Unknown numbers give Sub.
  constexpr Interpolation::Mode MODES[] = {Sub, Add, Linear, OutSine, Spring};
  return curve >= 0 && curve < std::ssize(MODES) ? MODES[curve] : Sub;
}

PuppetEffect::Type EmotionOf(int32_t kind) {
  using enum PuppetEffect::Type;
  // Numbered by scripts as well, from 0 for Exclamation to 14 for Sleepy, so new entries belong at
  // the end. Anything else gives None.
  constexpr PuppetEffect::Type TYPES[] = {Exclamation, Question, Sweat,       Upset, Dissapointed, Surprise, Happy, Note,
                                          Worry,       Inspiration, Shock, Angry, Angrier,      Angriest, Sleepy};
  return kind >= 0 && kind < std::ssize(TYPES) ? TYPES[kind] : None;
}

/// The puppet with the number that stands first, if there is one.
template <class F>
void WithPuppet(ScriptPlayer& player, int32_t index, F act) {
  // A number without a puppet is passed over silently, so the commands built on this need no check
  // of their own.
  if (Puppet* puppet = player.puppets.Find(index)) act(*puppet);
}

/// For commands that are told how many puppets they mean, and then each of them with `width` words.
template <class F>
void ForSelected(ScriptPlayer& player, Arguments arguments, int32_t width, F act) {
  const int32_t count = arguments[0];
  // With a width of 2 and a count of 2, the puppets' numbers are arguments 1 and 3 and their
  // values 2 and 4. The second condition stops a count that is too large before it reads behind
  // the last argument. `act` gets the index of the word after the puppet's number.
  for (int32_t i = 0, at = 1; i < count && at + width <= Script::ARGUMENT_MAX; ++i, at += width)
    WithPuppet(player, arguments[at], [&](Puppet& puppet) { act(puppet, at + 1); });
}

void Create(ScriptPlayer& player, Arguments arguments) {
  const int32_t index = arguments[0];
  // A number that is taken keeps its puppet; creating it again changes nothing, not even the
  // character shown.
  if (player.puppets.Find(index) != nullptr) return;
  // Puppets lie 10 apart, so number 3 gets the base plus 30. The number comes from the script and
  // may be huge, hence the wrapping arithmetic in place of a signed overflow.
  const int32_t drawPriority = engine::Wrap::Add(Define::DRAW_PRIORITY_SCRIPT_PUPPET, engine::Wrap::Mul(10, index));
  Puppet* puppet = player.AddTask(MakeTask<Puppet>(arguments[1], Define::RENDER_LAYER_SCRIPT, drawPriority, true));
  // A new puppet takes over the pause mask that the script has at this moment.
  puppet->SetPauseMask(player.GetPauseMask());
  // Starts a full screen height down from the origin: on a screen 960 high, y is -960.
  puppet->SetPosition({0, -Display::GetInstance()->GetScreenSize().y, 0});
  player.puppets.Add(puppet, index);
}

constexpr ScriptAction ACTIONS[] = {
    {CHARACTER_CREATE, Create},
    {CHARACTER_IN, [](ScriptPlayer& player, Arguments arguments) { WithPuppet(player, arguments[0], [](Puppet& puppet) { puppet.In(); }); }},
    {CHARACTER_OUT, [](ScriptPlayer& player, Arguments arguments) { WithPuppet(player, arguments[0], [](Puppet& puppet) { puppet.Out(); }); }},
    {CHARACTER_ALL_IN,
     [](ScriptPlayer& player, Arguments) {
       // Puppets that are in already are left out here, while CHARACTER_IN and CHARACTER_SELECT_IN
       // call In without asking.
       for (Puppet* puppet : player.puppets.GetPuppets())
         if (!puppet->IsIn()) puppet->In();
     }},
    {CHARACTER_ALL_OUT,
     [](ScriptPlayer& player, Arguments) {
       for (Puppet* puppet : player.puppets.GetPuppets())
         if (puppet->IsIn()) puppet->Out();
     }},
    {CHARACTER_SELECT_IN,
     [](ScriptPlayer& player, Arguments arguments) { ForSelected(player, arguments, 1, [](Puppet& puppet, int32_t) { puppet.In(); }); }},
    {CHARACTER_SELECT_OUT,
     [](ScriptPlayer& player, Arguments arguments) { ForSelected(player, arguments, 1, [](Puppet& puppet, int32_t) { puppet.Out(); }); }},

    {CHARACTER_POSITION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       WithPuppet(player, arguments[0], [&](Puppet& puppet) { puppet.SetPosition(arguments[1]); });
     }},
    {CHARACTER_MOVE,
     [](ScriptPlayer& player, Arguments arguments) {
       // The curve goes through ModeOf, so a number it does not know still moves the puppet, with
       // Sub.
       WithPuppet(player, arguments[0], [&](Puppet& puppet) { puppet.MovePosition(arguments[1], arguments[2], ModeOf(arguments[3])); });
     }},
    {CHARACTER_MOVED_WAIT,
     [](ScriptPlayer& player, Arguments arguments) {
       WithPuppet(player, arguments[0], [&](Puppet& puppet) {
         // Keeps a Ref and not the reference, because the condition is asked in later ticks, when
         // the puppet may be gone; that ends the wait too.
         player.HoldUntil([moving = engine::Ref<Puppet>(&puppet)] { return moving == nullptr || !moving->IsPositionMoving(); });
       });
       // Stands outside WithPuppet, so the tick ends even when there is no such puppet.
       player.EndTick();
     }},
    {CHARACTER_DRAW_PRIORITY_SET,
     [](ScriptPlayer& player, Arguments arguments) { player.puppets.SetOrder(player.puppets.Find(arguments[0]), arguments[1]); }},

    {CHARACTER_FACE_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       WithPuppet(player, arguments[0], [&](Puppet& puppet) { puppet.SetFace(arguments[1], true); });
     }},
    {CHARACTER_SELECT_FACE_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       // `at` points behind the puppet's number already: the arguments 1, 7, 4 give face 4 to
       // puppet 7.
       ForSelected(player, arguments, 2, [&](Puppet& puppet, int32_t at) { puppet.SetFace(arguments[at], true); });
     }},
    {CHARACTER_MOTION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       WithPuppet(player, arguments[0], [&](Puppet& puppet) { puppet.PlayMotion(Define::PuppetMotions(arguments[1])); });
     }},
    {CHARACTER_SELECT_MOTION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       ForSelected(player, arguments, 2, [&](Puppet& puppet, int32_t at) { puppet.PlayMotion(Define::PuppetMotions(arguments[at])); });
     }},
    {CHARACTER_ALL_MOTION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       for (Puppet* puppet : player.puppets.GetPuppets()) puppet->PlayMotion(Define::PuppetMotions(arguments[0]));
     }},
    {CHARACTER_EMOTION_EFFECT_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       // A number outside the table is not ignored: it sets the emotion None.
       WithPuppet(player, arguments[0], [&](Puppet& puppet) { puppet.SetEmotion(EmotionOf(arguments[1])); });
     }},
    {CHARACTER_EMOTION_EFFECT_DELETE,
     [](ScriptPlayer& player, Arguments arguments) {
       WithPuppet(player, arguments[0], [](Puppet& puppet) { puppet.DeleteEffectEmotion(); });
     }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Characters() { return ACTIONS; }

}  // namespace Orvane
