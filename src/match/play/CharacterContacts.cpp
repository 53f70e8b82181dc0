// What a character's contacts do in the match that runs. Look-aheads know the part of it that later rules ask for.
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/core/PitchAreas.h"
#include "match/core/Verdicts.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameContests.h"
#include "match/play/GamePools.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CollisionEffects.h"
#include "match/show/PlayEffect.h"

#include <limits>

namespace Orvane {

using Define::ParamType;
using engine::Vector3;

namespace {

/// Slower balls bring nothing.
constexpr float TP_RECOVERY_SPEED_MIN = 20;
// Compared with the ball's reflect count: below 2 a team mate's touch brings 0 TP, at exactly 2
// the BallHitFirst rate applies, above it BallHitSecond.
constexpr int32_t FIRST_REFLECTION = 2;

// Height is dropped, so a relative velocity of (3, 9, 4) counts as 5.
float SpeedOnGround(const Contact& collision) {
  return Vector3(collision.relativeVelocity.x, 0, collision.relativeVelocity.z).Length();
}

/// The attackers come nearer to their tactics, the others to their flick points.
void AddPointsOfHit(GameTeam attackTeam, ParamType TTP, GameTeam hitTeam, ParamType ohajikiPoint) {
  // Both sums go on top of what the sides have already gathered; the amounts are looked up in the
  // match's defines.
  MatchState& match = Match();
  TeamPoints &attack = match.side(attackTeam).points, &hit = match.side(hitTeam).points;
  attack.SetAddTTP(attack.addTTP() + (*match.defines)[TTP]);
  hit.SetAddOhajikiPoint(hit.addOhajikiPoint() + (*match.defines)[ohajikiPoint]);
}

// A turn about the vertical axis. With an empty start point it is the direction of the vector
// itself, as OnHitBall uses it.
Vector3 Facing(const Vector3& from, const Vector3& to) { return {0, Ground::Angle(from, to), 0}; }

// Ohajiki mode knows two loudness steps, split at 25. Otherwise there are three: a speed of 12
// gives BallIsKicked01, and 9 gives BallRolling.
void PlayBallSe(float speed, bool ohajikiMode) {
  if (speed >= 25) SOUND::SE().PLAY(ohajikiMode ? Define::SE::BallIsKickedOhajiki02 : Define::SE::BallIsKicked02);
  else if (ohajikiMode) SOUND::SE().PLAY(Define::SE::BallIsKickedOhajiki01);
  else SOUND::SE().PLAY(speed >= 10 ? Define::SE::BallIsKicked01 : Define::SE::BallRolling);
}

}  // namespace

// The ball

void Character::OnHitBall(Ball& ball, const Contact& collision) {
  MatchState& match = Match();
  // Taken before OnHitBallAsync updates the hit state, because the damage rule below asks who
  // touched the ball before this contact.
  const CharacterNo before = match.ball.lastHitCharacter;
  OnHitBallAsync(ball, collision);
  // The hit state above is updated even for a character whose hit effects are off; points, damage,
  // camera and sounds are not.
  if (!state().hitEffectEnabled) return;
  Hud().AddCameraLookTarget(ball);
  Character* played = ToCharacter(match.turn.played);
  if (Game* game = Playing().game; played != nullptr && game != nullptr) {
    const bool mate = played->GetTeam() == GetTeam();
    const int32_t reflected = ball.GetReflectCount();
    // The played character counts as a mate of himself here, so his own touch can bring TP too.
    if (mate && match.turn.dribbled == NO_OBJECT && match.ball.frictionMode != BallFrictionMode::Pass &&
        ball.GetSpeed() >= TP_RECOVERY_SPEED_MIN) {
      const TPRecoveryType type = reflected == FIRST_REFLECTION ? TPRecoveryType::BallHitFirst : TPRecoveryType::BallHitSecond;
      // Below the first reflection the call is still made, with 0 points.
      game->pools->AddTPOfCharacter(this, reflected < FIRST_REFLECTION ? 0 : CalcTPRecovery(type), true, true);
    }
    // Damage needs the ball to come straight from the played opponent. If somebody else touched it
    // in between, this character loses nothing.
    if (!mate && before == played->no()) {
      game->pools->AddDamageOfCharacter(played, this, collision.relativeVelocity, DamageType::HitBall,
                                        Define::StatusCondition::None);
      // Later reflections still do damage but bring neither side any points.
      if (reflected <= FIRST_REFLECTION) {
        AddPointsOfHit(played->GetTeam(), ParamType::TTPRecoveryValueOfBallHitEnemy, GetTeam(),
                       ParamType::OKPRecoveryValueOfHitEnemyBall);
      }
    }
    // Touches by mates other than the played one stay without effect and sound while the hit count
    // is 3 or less. The TP above has been given by then.
    if (mate && played != this && match.ball.GetHitCount() < 4) return;
  }
  const float speed = SpeedOnGround(collision);
  if (speed < 1 || !IsNewHit(collision)) return;
  Orvane::PlayEffect<BallCollisionEffect>(speed >= 15 ? CollisionEffectSize::Medium : CollisionEffectSize::Small,
                                          collision.position, Facing({}, collision.relativeVelocity));
  PlayBallSe(speed, match.rules.ohajikiMode);
}
// The part of a ball contact that look-aheads need. OnHitBall runs it as well, so both keep the
// same hit state.
void Character::OnHitBallAsync(Ball&, const Contact&) { Hits::UpdateHitBall(Match(), no()); }

// The rate is a share of the maximum, not of what is left: 0.1 of a maximum of 154 is 15.4, which
// gives 15.
int32_t Character::CalcTPRecovery(TPRecoveryType type) const {
  return Mathf::RoundToInt(GetTPRecoveryRate(type) * static_cast<float>(state().maxTP));
}

// Others

void Character::OnHitCharacter(Character& character, const Contact& collision) {
  if (!state().hitEffectEnabled) return;
  const bool mate = character.GetTeam() == GetTeam();
  // Of the two calls for a contact, the one on the character that was run into passes this test.
  // It stands before the pair check below, so damage and TP do not depend on which of the two is
  // called first.
  if (character.no() == Match().turn.played && Playing().game != nullptr) {
    if (!mate) OnHitByPlayed(character, collision);
    else if (character.IsDribble())
      Playing().game->pools->AddTPOfCharacter(this, CalcTPRecovery(TPRecoveryType::DribbleHit), true, true);
  }
  // Each of a pair hears of the contact: the first one makes the noise.
  if (character.GetHitCharacter() != nullptr) return;
  // Both are marked before the remaining checks, so the partner's call stops at the test above
  // even when this one ends without a sound.
  character.state().hitCharacter = no();
  state().hitCharacter = character.no();
  if (!character.state().hitEffectEnabled || !IsNewHit(collision)) return;
  const float speed = SpeedOnGround(collision);
  if (speed >= 1) PlayHitSe(speed >= 15 ? Define::SE::CharacterHit02 : Define::SE::CharacterHit01);
  // The damage is worked out here just to choose the size of the effect; nobody loses points by
  // it.
  if (mate)
    Orvane::PlayEffect<TeamCollisionEffect>(
        Verdicts::GetCollisionEffectSize(character.CalcDamage(*this, speed, DamageType::HitCharacter)), collision.position);
}

// Needs a running game: OnHitCharacter tests for it before it calls, and the pointer is used here
// without another test.
void Character::OnHitByPlayed(Character& played, const Contact& collision) {
  Define::StatusCondition icon = Define::StatusCondition::None;
  if (played.GetDribbleType() == DribbleType::Normal && !played.IsSpecialMoveSelected(SpecialMoveType::Dribble))
    icon = GiveStatusCondition(played);
  Game* game = Playing().game;
  game->pools->AddDamageOfCharacter(&played, this, collision.relativeVelocity, DamageType::HitCharacter, icon);
  // Points are given at a reflect count of exactly 1, while the damage above is dealt at any
  // count.
  if (played.GetReflectCount() == 1) {
    AddPointsOfHit(played.GetTeam(), ParamType::TTPRecoveryValueOfShotCharacterHitEnemy, GetTeam(),
                   ParamType::OKPRecoveryValueOfHitEnemy);
  }
  // A strong one takes the ball from a dribbler, and stops where it stands whoever runs into it.
  const auto power = [](const Character& character) { return static_cast<float>(Rules::CalcCharacterPower(character.state())); };
  // With a rate of 1.5 and an own power of 100, a dribbler of up to 150 loses the ball. A dribble
  // special move in the contest prevents this.
  if (played.IsDribble() && game->contests->GetSpecialMove(SpecialMoveType::Dribble) == nullptr &&
      power(played) <= state().dribbleCancelPowerRate * power(*this)) {
    played.CancelDribble();
    if (Ball* ball = Playing().ball) ball->SetGuideEffectType(Ball::GuideEffectType::Default);
  }
  Hits::StandFirm(Match(), no(), played.no());
}

// Look-aheads take over just the standing firm, without damage, points or ailments.
void Character::OnHitCharacterAsync(Character& character, const Contact&) {
  if (character.no() == Match().turn.played && character.GetTeam() != GetTeam()) Hits::StandFirm(Match(), no(), character.no());
}

// Lines

void Character::OnHitLine(ZqRigidBody&, const Contact& collision) {
  // Bodies that are not dynamic are sorted out first, so IsNewHit is not asked about them.
  if (f_rigidBody->body().type != RigidBodyType::Dynamic || !IsNewHit(collision)) return;
  // The size follows the character's own move speed, not the relative velocity of the contact.
  Orvane::PlayEffect<WallCollisionEffect>(ToSizeOfWallHit(GetMoveSpeed()), collision.position,
                                          Facing(GetPosition(), collision.position));
  PlayHitSe(Define::SE::FiguresHitWall);
}

/// A dribbler who runs straight at the goal shoots.
void Character::OnEnterPenaltyArea(const Contact&) {
  RigidBody& body = f_rigidBody->body();
  Game* game = Playing().game;
  // Both dribbler groups count, with or without a special move; other bodies may enter without any
  // consequence.
  if (game == nullptr || (body.groupNo != BodyGroups::DRIBBLER && body.groupNo != BodyGroups::SPECIAL_DRIBBLER) ||
      !Areas::IsRunningAtGoal(Match().pitch, body)) {
    return;
  }
  // Ball and force are fetched before the dribble is cancelled and the velocity reset: the force
  // is made from the body's present velocity and would be zero afterwards.
  Ball* ball = GetHoldBall();
  const Vector3 force = CalcDribbleShootPower();
  game->ballPlay->CancelDribble(this, true, RigidBodyType::Dynamic);
  // Without a held ball the dribble has still ended, but there is no shot.
  if (ball == nullptr) return;
  // Both are brought to rest first, so the shot's force is not added to the speed of the run.
  ResetVelocity();
  ball->ResetVelocity();
  ball->GetRigidBody()->AddForce(force);
  // Drawn whether it is shown or not: the match goes on with the same luck everywhere.
  Orvane::PlayEffect<KickBalloonEffect>(this, Match().random.NextInt(std::numeric_limits<int32_t>::max(), 0) % KickBalloonEffect::SHOUT_NUM);
  if (GameScoreAttack* scorer = game->GetScoreAttack()) scorer->EventPenaltyAreaShoot(this);
}
// Look-aheads run the whole of it, including the random draw, which keeps the sequence of random
// numbers in step.
void Character::OnEnterPenaltyAreaAsync(const Contact& collision) { OnEnterPenaltyArea(collision); }

}  // namespace Orvane
