// A finger that a script moves over the pitch, to show what the player is to do next.
#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Arrow.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameControl.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"

#include <utility>

namespace Orvane {

namespace {

using enum ScriptCommand;
using engine::Vector3;
using namespace MatchTerms;
using Arguments = const ScriptArguments&;

// Counted in updates for the task below, and also handed to Drag as the duration when a script
// pulls for a throw.
constexpr int32_t THROW_TIME = 15;

/// Taps who throws, then touches who is to get the ball, and throws.
class GameCharacterAutoControl final : public Task {
 public:
  GameCharacterAutoControl(Character* character, Character* recievedCharacter)
      : f_character(character), f_recievedCharacter(recievedCharacter) {}

  // Without an active player nothing is set up here, and the first update ends the task.
  void OnAwake() override {
    SetName("GameThrowing");
    f_player = FindActivePlayer();
    if (f_player == nullptr) return;
    f_player->EnableControl();
    f_player->SetTouchMode(Player::ControlMode::Auto);
  }

  void OnUpdate() override {
    Task::OnUpdate();
    // Tested before every step, because the steps are spread over many updates and the player or a
    // character may be gone by then.
    if (f_player == nullptr || f_character == nullptr || f_recievedCharacter == nullptr) return Exit();
    // With THROW_TIME 15, update 0 touches the thrower, 1 lifts the finger, 16 touches the
    // receiver and 31 throws. The updates in between do nothing but count.
    const int32_t time = f_time++;
    if (time == 0) Touch(*f_character);
    else if (time == 1) f_player->ResetTouchPositionOfAutoControl();
    else if (time == THROW_TIME + 1) Touch(*f_recievedCharacter);
    else if (time == 2 * THROW_TIME + 1) Throw();
  }

 private:
  void Touch(const Character& character) {
    const Vector3 position = GetMedalPosition(character);
    f_player->SetTouchPositionOfAutoControl({position.x, position.y});
  }

  void Throw() {
    // The active player is looked up afresh for the pass, as the turn may have changed since
    // OnAwake. The calls after it go to f_player, since that is the one whose control and touch
    // mode were changed there.
    if (Player* active = FindActivePlayer()) active->Pass(f_character, f_recievedCharacter);
    f_player->DisableControl();
    f_player->ResetTouchPositionOfAutoControl();
    f_player->SetTouchMode(Player::ControlMode::Manual);
    // Ends the task and with it the wait that the Throw command has put on the script.
    Exit();
  }

  engine::Ref<Player> f_player;
  const engine::Ref<Character> f_character, f_recievedCharacter;
  int32_t f_time = 0;
};

/// The two numbers there, in tenths.
Vector3 ForceAt(Arguments arguments, int32_t index) {
  // The numbers are x and z, with y left at 0 because the force lies in the plane of the pitch. 25
  // and -40 become 2.5 and -4. The cast comes before the division, so the tenths are kept.
  return {static_cast<float>(arguments[index]) / 10, 0, static_cast<float>(arguments[index + 1]) / 10};
}

/// Who was pulled shoots, and nobody else interferes.
void Shoot(ScriptPlayer& player) {
  ScriptedTouch& touch = player.touch;
  // Taking the character out of the touch means that one pull gives one shot: a second call finds
  // nothing and only forgets the touched character.
  Character* pulled = std::exchange(touch.pullCharacter, nullptr);
  if (pulled == nullptr) {
    touch.touchCharacter = nullptr;
    return;
  }
  if (Player* active = FindActivePlayer()) active->Shot(pulled, false);
  // Control is taken away once something was pulled, even if no active player was there to shoot.
  Playing().game->control->DisablePlayerControl();
}

void Release(ScriptPlayer& player, Arguments arguments) {
  // The arrow must have the force before Shoot runs. The exchange also empties the stored force,
  // so that it is not used for a later release.
  Playing().arrowShot->SetForce(std::exchange(player.touch.force, {}));
  Shoot(player);
  player.touch.Release(arguments.IsTrue(0));
  player.WaitTicks(1);
}

void TouchMedal(ScriptPlayer& player, Arguments arguments) {
  const GameTeam team = ToTeam(arguments[1]);
  const Character* character = FindCharacter(team, arguments[0]);
  // Checked before Take, so an unknown character leaves a touch that is already under way as it
  // is.
  if (character == nullptr) return;
  player.touch.Take(team);
  player.touch.touchCharacter = character;
  player.touch.mode = ScriptedTouch::Mode::Touch;
}

// Arguments 2 and 3 are the point where the finger ends and 4 is how long it takes. FindPull
// supplies such a point for a wanted force.
void PullMedal(ScriptPlayer& player, Arguments arguments) {
  const GameTeam team = SelectTeam(arguments[1]);
  Character* character = FindCharacter(team, arguments[0]);
  if (character == nullptr) return;
  player.touch.Take(team);
  const Vector3 end(static_cast<float>(arguments[2]), static_cast<float>(arguments[3]), 0);
  player.touch.Drag(ScriptedTouch::Mode::Pull, *character, end, static_cast<float>(arguments[4]));
}

/// The force is kept for the release, whether a pull gives it or not.
void FindPull(ScriptPlayer& player, Arguments arguments) {
  // Stored before the character is looked up, so the force is kept even when no end of the pull
  // can be found. In that case variables 4 and 5 keep their old values.
  player.touch.force = ForceAt(arguments, 2);
  const Character* character = FindCharacter(ToTeam(arguments[1]), arguments[0]);
  if (character == nullptr) return;
  const auto end = FindPullEnd(*character, player.touch.force);
  if (!end) return;
  arguments.Set(4, engine::Wrap::To(end->x));
  arguments.Set(5, engine::Wrap::To(end->y));
}

void PullThrow(ScriptPlayer& player, Arguments arguments) {
  const GameTeam team = ToTeam(arguments[0]);
  Character *thrower = FindCharacter(team, arguments[1]), *receiver = FindCharacter(team, arguments[2]);
  if (thrower == nullptr || receiver == nullptr) return;
  const auto angle = static_cast<float>(arguments[3] / 10), distance = static_cast<float>(arguments[4] / 10);
  // Angle 0 points along z, since the sine is 0 and the cosine 1. The projected way is subtracted
  // from the thrower's place below, so the finger moves against the direction of the throw, as
  // when a sling is drawn.
  const auto way = ToMenuPosition({Mathf::Sin(angle) * distance, 0, Mathf::Cos(angle) * distance});
  player.touch.Take(team);
  // ReleaseThrow is a separate command and gets no receiver from the script, so the receiver is
  // noted here. GAME_BALL_THROW therefore has to come first.
  Notes().passedCharacter = receiver;
  player.touch.Drag(ScriptedTouch::Mode::Throw, *thrower, GetMedalPosition(*thrower) - way.value_or(Vector3()), THROW_TIME);
}

void ReleaseThrow(ScriptPlayer& player, Arguments) {
  ScriptedTouch& touch = player.touch;
  // Read before the touch is released, so that the pass does not depend on what Release leaves in
  // the touch.
  Character* thrower = touch.pullCharacter;
  touch.Release(true);
  if (Player* side = touch.GetPlayer(); side != nullptr && thrower != nullptr) side->Pass(thrower, Notes().passedCharacter);
  Shoot(player);
  player.WaitTicks(1);
}

void Throw(ScriptPlayer& player, Arguments arguments) {
  const Player* active = FindActivePlayer();
  if (active == nullptr) return;
  const GameTeam team = active->GetTeam();
  // The characters may be null here, in which case the task ends itself at its first update and
  // the script goes on.
  const engine::Ref<Task> control =
      player.AddTask(MakeTask<GameCharacterAutoControl>(FindCharacter(team, arguments[0]), FindCharacter(team, arguments[1])));
  // The script waits until the task has exited. A task that no longer exists counts as finished
  // too, so the wait cannot outlast it.
  player.HoldUntil([control] { return control == nullptr || control->IsExited(); });
  player.EndTick();
}

// What the player has to do himself

void ShowShotGuide(ScriptPlayer&, Arguments arguments) {
  ArrowShotGuide& guide = *Playing().arrowShot->GetArrowShotGuide();
  const Vector3 force = ForceAt(arguments, 2);
  // The force is only replaced if x or z is above 0. With 0 and 0 the guide keeps the one it has.
  if (force.x > 0 || force.z > 0) guide.SetForce(force);
  guide.ShowDecision();
  guide.Pull(static_cast<float>(arguments[0]), static_cast<float>(arguments[1]));
}

void ShowPassGuide(ScriptPlayer&, Arguments arguments) {
  const GameTeam team = Playing().game->GetPlayingTeam();
  const Character* passer = FindCharacter(team, arguments[0]);
  if (passer == nullptr) return;
  ArrowPass& arrow = *Playing().arrowPass;
  // The arrow needs its centre and its receiver before it is asked for angle and distance, so
  // these calls must stay in this order.
  arrow.SetPositionCenter({passer->GetPosition().x, Player::POSITION_OFFSET_Y_SELECTED_GUIDE, passer->GetPosition().z});
  arrow.SetPassReceivedCharacter(FindCharacter(team, arguments[1]));
  float angle = 0, distance = 0;
  arrow.GetAngleAndDistance(angle, distance, 0.5f);
  ArrowPassGuide& guide = *arrow.GetArrowPassGuide();
  guide.Use(true);
  // The third argument is optional and given in hundredths: 50 passes 0.5, while anything below 1
  // leaves the value to the guide's own default.
  if (arguments[2] < 1) guide.Pull(angle, distance);
  else guide.Pull(angle, distance, static_cast<float>(arguments[2]) / 100);
}

constexpr auto ACTIONS = InMatch({
    {GAME_MEDAL_POSITION_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       player.touch.Take(SelectTeam(arguments[2]));
       // Take has just chosen the side, and GetPlayer follows that choice. If the side has no
       // player, the position is dropped.
       if (Player* side = player.touch.GetPlayer())
         side->SetTouchPositionOfAutoControl({static_cast<float>(arguments[0]), static_cast<float>(arguments[1])});
     }},
    {GAME_MEDAL_TOUCH, TouchMedal},
    {GAME_MEDAL_PULL_POSITION_GET, FindPull},
    {GAME_MEDAL_PULL, PullMedal},
    {GAME_MEDAL_PULL_POSITION_RESET, Release},
    {GAME_BALL_THROW, PullThrow},
    {GAME_BALL_THROW_POSITION_RESET, ReleaseThrow},
    {GAME_CHARACTER_THROWING, Throw},
    {GAME_MEDAL_SHOT_GUIDE_CREATE, ShowShotGuide},
    {GAME_MEDAL_SHOT_GUIDE_DELETE,
     [](ScriptPlayer&, Arguments) {
       // ShowShotGuide turns on the decision mark separately from the pull, so it is hidden
       // separately too.
       Playing().arrowShot->GetArrowShotGuide()->HideDecision();
       Playing().arrowShot->GetArrowShotGuide()->Hide();
     }},
    {GAME_MEDAL_PASS_GUIDE_CREATE, ShowPassGuide},
    {GAME_MEDAL_PASS_GUIDE_DELETE,
     [](ScriptPlayer&, Arguments) {
       // Takes back the Use(true) of ShowPassGuide before the guide is hidden.
       Playing().arrowPass->GetArrowPassGuide()->Use(false);
       Playing().arrowPass->GetArrowPassGuide()->Hide();
     }},
});

}  // namespace

std::span<const ScriptAction> ScriptGroups::MatchTouches() { return ACTIONS; }

}  // namespace Orvane
