/*
 * Carries out what a special move has decided: who gets the ball, who is struck and how play goes
 * on. For each kind of move a Cleanup method arranges ball and characters, and a Reflect method
 * leads back into play. Several Reflect methods are called repeatedly: phase time 0 does the
 * one-time work, later calls wait or end the move through Finish. They share the ball, the turn's
 * shooter, dribbler and blocker, and f_result, which has to be settled before them.
 */
#include "assets/SoundPlayers.h"
#include "figures/CharacterFigure.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/clips/KeeperEffects.h"
#include "match/core/Encounters.h"
#include "match/core/Ground.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameContests.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "match/show/PlayEffect.h"

#include <cmath>
#include <limits>

namespace Orvane {

using Define::SpecialMoveBlockEffect;
using Define::SpecialMoveKeeperEffect;
using Define::SpecialMoveType;
using engine::Vector3;
using Pose = CharacterFigure::PoseTypeInGame;

namespace {

// The time limits are compared with GetPhaseTime and end waits that might otherwise go on.
constexpr int32_t BOUNCE_OFF_TRIES = 30, BOUNCE_OFF_LIMIT_TIME = 600, TAKE_LIMIT_TIME = 60,
                  RANDOM_MAX = std::numeric_limits<int32_t>::max();
constexpr float SHOT_HEIGHT = 2.5f, SHOT_VOLUME = 2, SHAKE = 0.5f;
constexpr int32_t SHAKE_TIME = 10;

Game& TheGame() { return *Playing().game; }
Character* Dribbler() { return ToCharacter(Match().turn.dribbled); }
Character* Blocker() { return ToCharacter(Match().turn.blocked); }
Character* Shooter() { return ToCharacter(Match().turn.shooted); }

void JumpBall(const Vector3& position, bool high, bool bounds, bool real) {
  const BodyNo ball = Playing().ball->GetRigidBody()->no();
  if (high) Physics::JumpToPositionWithHeight(Match(), ball, position, bounds, real);
  else Physics::JumpToPosition(Match(), ball, position, bounds, real);
}

/// Plain actions are no success to speak of.
void Succeed(Character* character, const SpecialMove::Move* specialMove) {
  // A null move or the ID -1 stands for a plain action and is not reported.
  if (specialMove != nullptr && specialMove->ID() != -1) TheGame().OnSpecialMoveSucceeded(character, specialMove->info);
}

}  // namespace

// Clears the recorded results, so whoever still needs them has to read them before this call.
void SpecialMove::Finish() {
  TheGame().contests->ResetSpecialMoveResults();
  Playing().motionDirector->Stop();
  SetPhase(PHASE_IDLE);
}

// The ball

void SpecialMove::PlayShootEffect(Ball& ball, const Move& specialMove) {
  using Type = Ball::SpecialShootEffectType;
  const Define::Attribute attribute = specialMove.info->attribute;
  // The attribute's number is used directly as effect type, so both enums must agree from Wind to
  // Mountain. Attributes outside that range get the normal effect.
  const bool known = attribute >= Define::Attribute::Wind && attribute <= Define::Attribute::Mountain;
  ball.SetRotationOfSpecialShootEffect(Ground::Angle(ball.GetPosition(), TheGame().GetAttackedGoalPosition()));
  ball.SetSpecialShootEffectType(known ? static_cast<Type>(+attribute) : Type::Normal);
  ball.SetMode(BallMode::SpecialShoot);
}

// The guide's colour group follows the holder's team as seen by the own team. Null means that
// nobody holds the ball.
void SpecialMove::SetBallKeepCharacter(const Character* wonCharacter) {
  using Type = Ball::GuideEffectType;
  Playing().ball->SetGuideEffectType(wonCharacter == nullptr                                    ? Type::Default
                                  : wonCharacter->GetTeam() == WorkRules::GetMyTeam() ? Type::Player
                                                                                             : Type::Enemy);
}

// Brings the ball from any special state back to a plain one: normal mode, no offset, simulated,
// without velocity. The caller picks the body type, which decides how it moves next. A null keeper
// marks the ball as free.
void SpecialMove::PutBallDown(const Character* keeper, RigidBodyType type) {
  Ball& ball = *Playing().ball;
  RigidBody& body = ball.body();
  ball.SetMode(BallMode::Normal);
  ball.SetPositionOffset({});
  body.simulated = true;
  body.type = type;
  body.ResetVelocity();
  SetBallKeepCharacter(keeper);
  // The centre lies one radius above the ground, so the ball touches it; x and z stay as they are.
  ball.SetPosition({ball.GetPosition().x, ball.GetRadius(), ball.GetPosition().z});
}

// The angle runs from the character to the ball, so the ball lands on the side it comes from and
// does not cross the character.
void SpecialMove::BringBallTo(const Character& character, RigidBodyType type, bool bounds) {
  PutBallDown(&character, type);
  const Ball& ball = *Playing().ball;
  JumpBall(ball.GetPositionToAroundCharacter(character, Ground::Angle(character.GetPosition(), ball.GetPosition())), true, bounds,
           true);
}

/// The ball flies to the feet of whoever has won it, and rests there while others fall.
void SpecialMove::TakeBall(const Character& winner) {
  // The first call only starts the flight. All later calls take the path below, so callers must
  // come back here until the move is finished.
  if (GetPhaseTime() == 0) {
    TheGame().view->DisableHitEffectOfCharacters();
    return BringBallTo(winner, RigidBodyType::Static, false);
  }
  Ball& ball = *Playing().ball;
  RigidBody& body = ball.body();
  // Waits for the landing, the first bounce or the time limit, whichever comes first. At phase
  // time 59 a flying ball still waits, at 60 it is placed regardless.
  if (body.isJumping && body.boundCount == 0 && GetPhaseTime() < TAKE_LIMIT_TIME) return;
  // The limit can strike in mid-flight, so the flight state is cleared by hand before the ball is
  // set down.
  body.isJumping = body.nothit = false;
  body.throwInCount = 0;
  PutBallDown(&winner, RigidBodyType::Static);
  // Has to follow PutBallDown, which leaves the ball wherever the flight had brought it.
  ball.SetPositionToAroundCharacter(winner, Ground::Angle(winner.GetPosition(), ball.GetPosition()), false, 0);
  Encounters::SetBallKeptTeamToggle(Match(), winner.GetTeam(), true);
  ball.ShowGuideEffect();
  Finish();
}

/// The ball flies off to any free spot ahead, then it rolls until it rests.
void SpecialMove::BounceOff() {
  Ball& ball = *Playing().ball;
  if (GetPhaseTime() == 0) {
    PutBallDown(nullptr, RigidBodyType::Kinematic);
    const bool up = TheGame().GetDirectionOfPlayingTeam() == Define::Direction::BottomToTop;
    Vector3 target;
    for (int32_t i = 0; i < BOUNCE_OFF_TRIES; ++i) {
      // Gives a distance of 10 to 19.
      const auto distance = static_cast<float>(Match().random.NextInt(RANDOM_MAX, 0) % 10 + 10);
      // The first 15 tries go one way along the pitch, the other 15 the opposite way, for when the
      // first side has no room.
      const int32_t turn = (up ? 180 : 0) + (i < BOUNCE_OFF_TRIES / 2 ? 0 : 180);
      // The steps are 30, 50 and so on up to 150 degrees, which leads towards positive z; a turn
      // of 180 makes them 210 to 330, towards negative z. Flat angles along the x axis are left
      // out.
      const auto angle = static_cast<float>(Match().random.NextInt(RANDOM_MAX, 0) % 7 * 20 + 30 + turn);
      target = ball.GetPosition() + Vector3(Mathf::Cos(angle), 0, Mathf::Sin(angle)) * distance;
      // If no try finds a free spot, the target of the last one is used.
      if (Playing().field->IsPutBall(target)) break;
    }
    return JumpBall(target, false, true, true);
  }
  RigidBody& body = ball.body();
  // The ball flies as a kinematic body and becomes dynamic on landing or at the first bounce, so
  // that it can roll and collide.
  if (!body.isJumping || body.boundCount == 1) body.type = RigidBodyType::Dynamic;
  if (TheGame().IsVelocityUpdating()) {
    // Between a wall and somebody who stands firm it may roll for ever.
    if (GetPhaseTime() < BOUNCE_OFF_LIMIT_TIME) return;
    ball.ResetVelocity();
  }
  ball.ShowGuideEffect();
  Finish();
}

// Shots

void SpecialMove::CleanupShoot() {
  Game& game = TheGame();
  Ball& ball = *Playing().ball;
  Character& shooter = *f_activePlayer->GetSelectedCharacter();
  // A running dribble is ended and removed from the turn first, since the ball is about to be
  // placed for the shot.
  if (Character* dribbler = Dribbler()) {
    game.ballPlay->CancelDribble(dribbler, false, RigidBodyType::Dynamic);
    Match().turn.dribbled = NO_OBJECT;
  }
  // Simulation is off while the ball hangs in front of the shooter, so that physics does not move
  // it.
  ball.body().simulated = false;
  game.ballPlay->SetLastPowerDownDistance(0);
  shooter.LookAtPosition(game.GetAttackedGoalPosition());
  ball.SetPositionToAroundCharacter(shooter, shooter.GetRotation().y, false, 0);
  // The height is an offset on top of the position. PutBallDown takes it away again when the shot
  // has ended.
  ball.SetPositionOffset({0, SHOT_HEIGHT, 0});
  PlayShootEffect(ball, *f_specialMove);
  Hud().FocusShoot();
}

// Releases the shot in a single call, without waiting for later phases. The shooter is entered in
// the turn and the move in the contests, because block and keeper read both from there.
void SpecialMove::ReflectShoot() {
  Game& game = TheGame();
  Character& shooter = *f_activePlayer->GetSelectedCharacter();
  game.ballPlay->EnableWorld(true);
  Match().turn.shooted = shooter.no();
  SetBallKeepCharacter(&shooter);
  game.contests->SetSpecialMove(SpecialMoveType::Shoot, f_specialMove);
  game.ClearBallKeptTeam();
  Playing().motionDirector->AddBallMotion(Define::BallMotionType::StraightToGoal, game.GetDirectionOfPlayingTeam(), SHOT_VOLUME,
                                          {}, -1);
  SOUND::SE().PLAY(Define::SE::BallIsKicked03);
  game.view->ResetCharacterPose(GameTeam::None);
  shooter.SetPose(+Pose::AfterShoot, true);
  Hud().PlayShake(SHAKE, SHAKE_TIME);
  Playing().field->SetAudienceStatus(Field::AudienceStatus::Excitement);
  game.GetPlayer(f_playTurn)->EndTurn();
  Finish();
}

// Dribbles

void SpecialMove::CleanupDribble() {
  // Strikes the opponents around the ball before play resumes. The dribbler must be set in the
  // turn.
  Game& game = TheGame();
  Character& dribbler = *Dribbler();
  const Vector3& ball = Playing().ball->GetPosition();
  const float reach = dribbler.GetSpecialMoveRange(SpecialMoveType::Dribble);
  for (const engine::Ref<Character>& opponent : game.GetCharacters(Turns::Opponent(dribbler.GetTeam()))) {
    if (!opponent) continue;
    // An opponent who runs with the ball loses it whatever the distance, and this holds for the
    // keeper too.
    if (opponent->IsDribble()) {
      game.ballPlay->CancelDribble(opponent, false, RigidBodyType::Dynamic);
      opponent->ResetVelocity();
    }
    // The keeper is spared from the strike. The range is measured from the ball, not from the
    // dribbler, and the opponent's radius counts as well.
    if (!IsKeeper(*opponent) &&
        Mathf::IsInRangeByCircle(ball, reach, opponent->GetPosition(), opponent->GetRadius())) {
      game.pools->StrikeBySpecialMove(dribbler, *opponent, *f_specialMove, {.position = &ball, .motionPlayed = false}, true);
    }
  }
  if (f_result == Result::Success) Succeed(&dribbler, f_specialMove.get());
  Hud().Track({&dribbler});
}

// A dribbler of the team in play runs on at once and the move ends in the first call. Otherwise
// the ball has changed sides and TakeBall brings it over several calls.
void SpecialMove::ReflectDribble() {
  Game& game = TheGame();
  Character& dribbler = *Dribbler();
  // Later calls go straight to TakeBall, so the setup below is done once.
  if (GetPhaseTime() > 0) return TakeBall(dribbler);
  game.ballPlay->EnableWorld(true);
  game.contests->SetSpecialMove(SpecialMoveType::Dribble, f_specialMove);
  if (dribbler.GetTeam() == game.GetPlayingTeam()) {
    dribbler.SetPose(+Pose::Run, true);
    game.ballPlay->StartDribble(&dribbler, DribbleType::SpecialMove);
    SetBallKeepCharacter(&dribbler);
    return Finish();
  }
  TakeBall(dribbler);
}

// Blocks

void SpecialMove::CleanupShootBlock() {
  Game& game = TheGame();
  const auto shoot = game.contests->GetSpecialMove(SpecialMoveType::Shoot);
  Character& blocker = *Blocker();
  // Comes before the outcome is handled, since the strike below asks for an angle that depends on
  // the shot.
  game.ballPlay->ResetCorrectShootBallPosition(true);
  if (IsWinResult()) {
    Playing().motionDirector->Stop();
    // Even a successful blocker gets the status condition of the shot.
    GiveStatusCondition(blocker, *shoot);
    Succeed(&blocker, f_specialMove.get());
  } else {
    // The shot goes on, so its effect returns to full size and runs again, while the blocker is
    // thrown aside.
    Playing().ball->SetScaleOfSpecialShootEffect(1);
    Playing().ball->PauseSpecialShootEffect(false);
    game.pools->StrikeBySpecialMove(*Shooter(), blocker, *shoot,
                                    {.angle = game.ballPlay->CalcShotBlowOffAngle(blocker), .motionPlayed = false});
  }
  game.ballPlay->EnableWorld(true);
}

// A lost block ends at once and leaves the ball to its shot. A won block stops the shot and then
// follows the block effect: bounce off, bring to the blocker, or leave in place for a counter
// shot.
void SpecialMove::ReflectShootBlock() {
  Ball& ball = *Playing().ball;
  const Character& blocker = *Blocker();
  if (!IsWinResult()) {
    TheGame().SetBallKeptTeam(blocker.GetTeam(), false);
    return Finish();
  }
  if (GetPhaseTime() == 0) {
    // Without this the motion towards the goal would compete with the new movement of the ball.
    Playing().motionDirector->RemoveBallMotion(Define::BallMotionType::StraightToGoal);
    ball.SetScaleOfSpecialShootEffect(1);
    ball.PauseSpecialShootEffect(false);
    SOUND::SE().PLAY(Define::SE::TireCatch);
    TheGame().pools->PlayAttributeEffect(*f_specialMove, blocker, ball.GetPosition(), CollisionEffectSize::Small);
    Hud().FocusShoot();
  }
  // A counter shot takes the ball from where it is.
  const bool counter = f_result == Result::CounterShoot;
  // BounceOff keeps its own phases and calls Finish itself, so nothing below may run for it.
  if (!counter && f_specialMove->info->blockEffect() == SpecialMoveBlockEffect::BounceOff) return BounceOff();
  if (GetPhaseTime() == 0)
    return counter ? PutBallDown(&blocker, RigidBodyType::Kinematic) : BringBallTo(blocker, RigidBodyType::Kinematic, false);
  // Reached from the second call on. Unlike TakeBall, this does not wait for the landing.
  ball.body().type = RigidBodyType::Dynamic;
  if (!counter) ball.ShowGuideEffect();
  Finish();
}

// The blocker is required in both cases. The dribbler may be missing when the block is won, but a
// lost block needs one.
void SpecialMove::CleanupDribbleBlock() {
  Game& game = TheGame();
  // A ball that nobody runs with can be won as well.
  Character *dribbler = Dribbler(), &blocker = *Blocker();
  if (IsWinResult()) {
    if (dribbler != nullptr) {
      game.ballPlay->CancelDribble(dribbler, false, RigidBodyType::Dynamic);
      dribbler->ResetVelocity();
      // The former dribbler can be pushed by physics again, which the strike relies on to move
      // him.
      dribbler->body().type = RigidBodyType::Dynamic;
      // A counter shot strikes later.
      if (f_specialMove->info->blockEffect() == SpecialMoveBlockEffect::CounterShoot)
        game.contests->SetCounterDamagedCharacter(dribbler);
      else
        game.pools->StrikeBySpecialMove(blocker, *dribbler, *f_specialMove,
                                        {.position = &blocker.GetPosition(), .motionPlayed = false});
    }
    Succeed(&blocker, f_specialMove.get());
    Hud().Track({Playing().ball});
  } else {
    // A losing blocker who had the ball gives it up before the paused dribbler goes on.
    if (blocker.IsDribble()) {
      game.ballPlay->CancelDribble(&blocker, false, RigidBodyType::Dynamic);
      blocker.ResetVelocity();
    }
    dribbler->PauseDribble(false);
    Succeed(dribbler, f_specialMove.get());
    Hud().Track({dribbler});
  }
  game.ballPlay->EnableWorld(true);
}

// Ends in one call if the dribbler runs on or the ball is otherwise settled; TakeBall and
// BounceOff need several calls and finish by themselves.
void SpecialMove::ReflectDribbleBlock() {
  Game& game = TheGame();
  Character& blocker = *Blocker();
  if (!IsWinResult()) {
    Character& dribbler = *Dribbler();
    // If the dribbler's team is not in play, the ball is brought to the dribbler's feet instead of
    // continuing the run.
    const bool runsOn = dribbler.GetTeam() == game.GetPlayingTeam();
    // While TakeBall is waiting, this method runs again and again. The check keeps the blocker
    // from being struck each time.
    if (GetPhaseTime() == 0) {
      game.SetBallKeptTeam(blocker.GetTeam(), false);
      game.pools->StrikeBySpecialMove(dribbler, blocker, *f_specialMove,
                                      {.position = &dribbler.GetPosition(), .motionPlayed = false}, true);
      if (runsOn && dribbler.IsDribble()) game.ballPlay->StartDribble(&dribbler, DribbleType::SpecialMove);
    }
    return runsOn ? Finish() : TakeBall(dribbler);
  }
  if (GetPhaseTime() == 0) Hud().FocusVertical(*Playing().ball, 0, true);
  if (f_result != Result::CounterShoot) {
    if (f_specialMove->info->blockEffect() != SpecialMoveBlockEffect::BounceOff) return TakeBall(blocker);
    // A ball that bounces off belongs to nobody, so the team that kept it is cleared before it
    // flies.
    if (GetPhaseTime() == 0) game.ClearBallKeptTeam();
    return BounceOff();
  }
  // A counter shot takes the ball from where it is.
  if (GetPhaseTime() > 0) {
    Playing().ball->ShowGuideEffect();
    return Finish();
  }
  game.view->DisableHitEffectOfCharacters();
  Encounters::SetBallKeptTeamToggle(Match(), blocker.GetTeam(), true);
  // A static body holds the ball in place until the next call ends the move.
  PutBallDown(&blocker, RigidBodyType::Static);
}

// The keeper

void SpecialMove::CleanupKeeper() {
  // On failure the keeper is struck and the shot may go on; on success the ball is placed, the
  // shot is ended and the keeper's pose is set. The move of the shooter is fetched first, because
  // the success path removes it from the contests and still needs it afterwards.
  Game& game = TheGame();
  Ball& ball = *Playing().ball;
  Field& field = *Playing().field;
  Character &keeper = *f_activePlayer->GetSelectedCharacter(), &shooter = *Shooter();
  const auto shoot = game.contests->GetSpecialMove(SpecialMoveType::Shoot);
  ball.PauseSpecialShootEffect(false);
  Hud().FocusShoot();
  game.ballPlay->ResetCorrectShootBallPosition(f_result != Result::Success);
  GiveStatusCondition(shooter, *f_specialMove);
  if (f_result != Result::Success) {
    game.pools->StrikeBySpecialMove(shooter, keeper, *shoot,
                                    {.angle = game.ballPlay->CalcShotBlowOffAngle(keeper), .motionPlayed = false});
    // A ball not yet in the goal keeps its motion and flies on.
    if (!field.IsInGoal(ball.GetPosition(), false)) return;
    const Vector3 goal = game.GetAttackedGoalPosition();
    // Puts the ball just behind the goal position on either side of the pitch: z 50 becomes 50.3,
    // and -50 becomes -50.3. Its height is kept.
    ball.SetPosition({goal.x, ball.GetPosition().y, goal.z + (goal.z > 0 ? 0.3f : -0.3f)});
    return Playing().motionDirector->RemoveBallMotion(Define::BallMotionType::StraightToGoal);
  }

  // A ball in the hands stays within the area: the sides of the keeper are tried in turn.
  const bool caught = f_specialMove->info->keeperEffect() == SpecialMoveKeeperEffect::Catch;
  const float heading = Ground::Angle(keeper.GetPosition(), ball.GetPosition());
  Vector3 place = ball.GetPositionToAroundCharacter(keeper, heading);
  // Tries alternate around the heading: 0, +10, -10, +20, -20 and so on up to -170 degrees. The
  // first place inside the area is taken, or the last one tried if none is. A punched ball stays
  // at the heading.
  for (int32_t i = 1; caught && i < 36 && !field.IsInPenaltyArea(place, FieldPenaltyArea::All); ++i)
    place = ball.GetPositionToAroundCharacter(keeper, heading + static_cast<float>(i % 2 == 0 ? i / 2 * 10 : i / 2 * -10));
  ball.SetPosition(place);
  ball.body().type = RigidBodyType::Dynamic;
  // Without simulation the ball stays put until ReflectKeeper calls PutBallDown.
  ball.body().simulated = false;
  game.view->DisableHitEffectOfCharacters();
  Playing().motionDirector->RemoveBallMotion(Define::BallMotionType::StraightToGoal);
  game.ballPlay->EnableWorld(true);
  game.contests->SetSpecialMove(SpecialMoveType::Keeper, f_specialMove);
  game.contests->SetSpecialMove(SpecialMoveType::Shoot, nullptr);
  keeper.EndPlay(true);
  Succeed(&keeper, f_specialMove.get());
  GiveStatusCondition(keeper, *shoot);
  keeper.SetPose(+(caught ? Pose::Catch : Pose::Punching), true);
  if (caught) PlayEffect<KeeperCatchEffect>(keeper.GetPosition(), keeper.GetRotation());
  else PlayEffect<KeeperPunchingEffect>(keeper.GetPosition(), keeper.GetRotation());
}

// A failed save is only recorded and finished. A successful one sets the ball down or sends it off
// in the first call and ends in the second.
void SpecialMove::ReflectKeeper() {
  Game& game = TheGame();
  Ball& ball = *Playing().ball;
  Character& keeper = *f_activePlayer->GetSelectedCharacter();
  if (f_result != Result::Success) {
    game.ballPlay->EnableWorld(true);
    game.contests->SetSpecialMove(SpecialMoveType::Keeper, f_specialMove);
    keeper.EndPlay(true);
    return Finish();
  }
  if (GetPhaseTime() > 0) {
    ball.ShowGuideEffect();
    return Finish();
  }
  SOUND::SE().PLAY(Define::SE::TireCatch);
  // Every effect but Repel leaves the ball with the keeper.
  if (f_specialMove->info->keeperEffect() != SpecialMoveKeeperEffect::Repel) {
    game.pools->PlayAttributeEffect(*f_specialMove, keeper, ball.GetPosition(), CollisionEffectSize::Small);
    return PutBallDown(&keeper, RigidBodyType::Dynamic);
  }
  PutBallDown(nullptr, RigidBodyType::Kinematic);
  // Anywhere across the pitch, and not behind the keeper.
  XorShift& random = Match().random;
  // Leaves three ball radii free at each side line. For a width of 60 and a radius of 0.5 that is
  // 57, so x lies roughly between -28 and 28.
  const float width = Match().pitch.rect.width - 6 * ball.GetRadius(), z = keeper.GetPosition().z;
  const auto x = static_cast<float>(random.NextInt(Mathf::FloorToInt(width), 0) - Mathf::FloorToInt(width * 0.5f));
  // The ball lands on the keeper's half, clear of the keeper. With z -40, keeper radius 1 and ball
  // radius 0.5 the room is 40 - 4 = 36, so the distance from the centre is drawn between 5 and 36
  // and gets the sign of z.
  const float room = std::fabs(z) - (3 * keeper.GetRadius() + 2 * ball.GetRadius());
  const auto distance = static_cast<float>(random.NextInt(Mathf::FloorToInt(room), 5));
  JumpBall({x, ball.GetPosition().y, z >= 0 ? distance : -distance}, false, true, true);
  // Set after the jump has begun, so the ball can roll on once it lands.
  ball.body().type = RigidBodyType::Dynamic;
}

}  // namespace Orvane
