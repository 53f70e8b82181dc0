// What a character's contacts do in the match that runs. Look-aheads know the part of it that later rules ask for.
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "match/core/Hits.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Match.h"

namespace Orvane {

using engine::Vector3;

namespace {

float SpeedOnGround(const Contact& collision) {
  return Vector3(collision.relativeVelocity.x, 0, collision.relativeVelocity.z).Length();
}

void PlayBallSe(float speed, bool ohajikiMode) {
  if (speed < 1) return;
  if (speed >= 25) SOUND::SE().PLAY(ohajikiMode ? Define::SE::BallIsKickedOhajiki02 : Define::SE::BallIsKicked02);
  else if (ohajikiMode) SOUND::SE().PLAY(Define::SE::BallIsKickedOhajiki01);
  else SOUND::SE().PLAY(speed >= 10 ? Define::SE::BallIsKicked01 : Define::SE::BallRolling);
}

}  // namespace

void Character::OnHitBall(Ball& ball, const Contact& collision) {
  OnHitBallAsync(ball, collision);
  if (state().hitEffectEnabled) PlayBallSe(SpeedOnGround(collision), Match().rules.ohajikiMode);
}
void Character::OnHitBallAsync(Ball&, const Contact&) { Hits::UpdateHitBall(Match(), no()); }

void Character::OnHitCharacter(Character& character, const Contact& collision) {
  if (!state().hitEffectEnabled) return;
  OnHitCharacterAsync(character, collision);
  // Each of a pair hears of the contact: the first one makes the noise.
  if (character.GetHitCharacter() != nullptr) return;
  character.state().hitCharacter = no();
  state().hitCharacter = character.no();
  if (!character.state().hitEffectEnabled) return;
  const float speed = SpeedOnGround(collision);
  if (speed >= 1) PlayHitSe(speed >= 15 ? Define::SE::CharacterHit02 : Define::SE::CharacterHit01);
}

void Character::OnHitCharacterAsync(Character& character, const Contact&) {
  if (character.no() == Match().turn.played && character.GetTeam() != GetTeam()) Hits::StandFirm(Match(), no(), character.no());
}

void Character::OnHitLine(ZqRigidBody&, const Contact&) {
  if (f_rigidBody->body().type == RigidBodyType::Dynamic) PlayHitSe(Define::SE::FiguresHitWall);
}

void Character::OnEnterPenaltyArea(const Contact&) {}
void Character::OnEnterPenaltyAreaAsync(const Contact&) {}

}  // namespace Orvane
