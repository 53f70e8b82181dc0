/*
 * Drops a group of guards onto one half of the pitch, lets them bounce to rest and shrinks them
 * away again. GameGuardGimmick picks the cells and the number, and enters each guard through the
 * gimmick task. From there a guard runs by its phase: it falls without a simulated body, waits as
 * an obstacle, and is killed when the turn changes or RemovePenguinGuard is called.
 */
#include "match/gimmicks/PenguinGuards.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Ball.h"
#include "match/play/Game.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/show/CollisionEffects.h"

#include <cmath>
#include <utility>

namespace Orvane {

namespace {

constexpr int32_t PENGUIN_GUARD_ID = 240010701;
constexpr float BALL_MARGIN_RANGE = 4, MARGIN_RANGE = 1;

constexpr int32_t FALL_HEIGHT = 70, FALL_HEIGHT_SPREAD = 30, REMOVE_TIME = 6;
constexpr float GRAVITY = 0.5f, REBOUND = -0.2f, RESTING_SPEED = 0.3f, SHADOW_SIZE = 20;

}  // namespace

// One of them

float GuardGimmick::GetSize() const { return static_cast<float>(f_info.collisionShapeParams[1]) / Define::MEDAL_WIDTH_DEFAULT; }

void GuardGimmick::OnReady() {
  const float scale = GetSize();
  f_model->SetScale({scale, scale, scale});
  if (f_rigidBody != nullptr) {
    RigidBody& body = f_rigidBody->body();
    // The radius is multiplied in place, so that outline and model keep the same proportion;
    // running this twice on one body would scale it twice.
    body.shape.radius *= scale;
    // The body stays out of the simulation during the fall; Fall switches it on when the guard
    // rests.
    body.simulated = false;
  }
  AddShadow(FieldShadow::Type::Medal, SHADOW_SIZE);
  SetPosition(GetPosition() + Vector3(0, static_cast<float>(FALL_HEIGHT + Random::NextInt(FALL_HEIGHT_SPREAD, 0)), 0));
  SetRotation({0, Playing().viewAngle(), 0});
  SetPhase(PHASE_FALL);
}

void GuardGimmick::OnUpdate() {
  if (GetPhase() == PHASE_FALL) Fall();
  GimmickObject::OnUpdate();
}

void GuardGimmick::Fall() {
  Vector3 position = GetPosition();
  // The position moves by the old speed before gravity is added, so the first tick does not move
  // it.
  position.y -= f_gravity;
  f_gravity += GRAVITY;
  if (position.y <= 0) {
    position.y = 0;
    if (f_playSE) SOUND::SE().PLAY(Define::SE::Falls);
    if (!f_bounced) Work().effect->Entry(MakeTask<SmokeCollisionEffect>(CollisionEffectSize::Small, position));
    f_bounced = true;
    // A negative speed means upwards. Landing at 9 gives -1.8, so the next tick lifts the guard by
    // 1.8. An impact below 1.5 leaves less than 0.3, which ends the fall.
    f_gravity *= REBOUND;
    if (std::abs(f_gravity) < RESTING_SPEED) {
      if (f_rigidBody != nullptr) f_rigidBody->body().simulated = true;
      SetPhase(PHASE_WAIT);
    }
  }
  SetPosition(position);
}

void GuardGimmick::Bounce(const Contact& collision) {
  if (!IsNewHit(collision)) return;
  SOUND::SE().PLAY(Define::SE::GimmickBumperHit);
  Playing().ball->SetGuideEffectType(Ball::GuideEffectType::Default);
  Work().effect->Entry(MakeTask<ShockCollisionEffect>(CollisionEffectSize::Large, collision.position));
}

void GuardGimmick::Remove() {
  if (f_rigidBody != nullptr) f_rigidBody->body().simulated = false;
  // A guard that is already being killed does not enter the phase again, so both ways of removal
  // may reach the same guard.
  if (GetPhase() != PHASE_KILL) SetPhase(PHASE_KILL);
}

void GuardGimmick::OnKill() {
  GimmickObject::OnKill();
  Work().effect->Entry(MakeTask<SmokeCollisionEffect>(CollisionEffectSize::Medium, GetPosition()));
}

void GuardGimmick::OnKilling() {
  const int32_t left = REMOVE_TIME - GetPhaseTime();
  if (left <= 0 || f_model == nullptr) return Exit();
  // Shrinks in even steps from full size: at phase time 3 half of it is left, and at 6 the guard
  // exits.
  const float scale = GetSize() * static_cast<float>(left) / REMOVE_TIME;
  f_model->SetScale({scale, scale, scale});
}

// All of them

GameGuardGimmick::GameGuardGimmick() : f_lottery(GridLottery::Area::Goals, {BALL_MARGIN_RANGE, MARGIN_RANGE}) {}

void GameGuardGimmick::OnStart() {
  SetName("GameGuardGimmick");
  const GimmickInfo* info = Data::GetGimmickInfo(PENGUIN_GUARD_ID);
  if (info == nullptr) return;
  f_lottery.radii[PENGUIN_GUARD_ID] = static_cast<float>(info->collisionShapeParams[1]) / 100;
  resourceLoader()->LoadRsPrefab(GimmickObject::GetModelFileName(PENGUIN_GUARD_ID), this);
}

void GameGuardGimmick::AddPenguinGuard() {
  const GimmickInfo* info = Data::GetGimmickInfo(PENGUIN_GUARD_ID);
  if (info == nullptr) return;
  MatchState& match = Match();
  // The update has to come before the closing, since it opens free cells again. Playing upwards
  // closes the half with the higher cell numbers, otherwise the lower half is closed.
  f_lottery.Update(match);
  const bool up = Playing().game->GetDirectionOfPlayingTeam() == Define::Direction::BottomToTop;
  constexpr int32_t MIDDLE = Grid::CELL_NUM / 2;
  for (int32_t cell = up ? MIDDLE : 0; cell < (up ? Grid::CELL_NUM : MIDDLE); ++cell) f_lottery.Close(cell);

  const int32_t min = info->parameters[0], max = info->parameters[1];
  // A maximum of -1 means a fixed number, the minimum. In that case nothing is drawn from the
  // random numbers of the match.
  const int32_t count = max == -1 || max == min ? min : match.gimmickRandom.NextInt(max, min);
  bool heard = false;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t cell = f_lottery.Draw(match, PENGUIN_GUARD_ID);
    auto* guard = cell == -1 ? nullptr : static_cast<GuardGimmick*>(Playing().gimmick->Entry(PENGUIN_GUARD_ID, cell));
    // The sound goes to the first guard that really entered; a failed entry does not use it up,
    // because the exchange runs only for a guard that exists.
    if (guard != nullptr && !std::exchange(heard, true)) guard->EnableFallSE();
  }
}

void GameGuardGimmick::RemovePenguinGuard() {
  for (const auto& object : Playing().gimmick->GetGimmickObjects()) {
    if (object != nullptr && object->GetID() == PENGUIN_GUARD_ID) static_cast<GuardGimmick&>(*object).Remove();
  }
}

}  // namespace Orvane
