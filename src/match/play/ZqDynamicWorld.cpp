/*
 * Steps the physics of the running match and passes on what comes of it. Each late pass runs
 * several short steps, then moves the scene objects once, then plays the events gathered on the
 * way. Contacts are reported during the steps themselves, first to the world's own callback and
 * then to the two bodies.
 */
#include "match/play/ZqDynamicWorld.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/SystemConfig.h"
#include "match/play/Match.h"
#include "match/play/ZqRigidBody.h"

namespace Orvane {

namespace {

/// Tells a body of its contact. Hooks may end those that are still to hear of theirs.
void Tell(const Contact& collision) {
  // The slot is looked up anew for each body, because the hook of the first may have emptied that
  // of the second.
  if (ZqRigidBody* body = RunningMatch::GetInstance().rigidBodies[static_cast<size_t>(collision.myself)]) {
    body->OnZqCollisionStay(collision);
  }
}

}  // namespace

void ZqDynamicWorld::OnAwake() {
  SetName("ZqDynamicWorld");
  SetPriority(Define::PRIORITY_DYNAMIC_WORLD);
  RunningMatch& match = RunningMatch::GetInstance();
  // Menus stage clips without a match.
  if (match.state.defines == nullptr) match.Begin();
  PhysicsState& physics = match.state.physics;
  // Only its bodies may be older than a world.
  PhysicsState fresh;
  fresh.bodies = physics.bodies;
  fresh.order = physics.order;
  fresh.count = physics.count;
  physics = fresh;
  const SystemConfig* config = systemConfig();
  const float fps = static_cast<float>(config != nullptr ? config->fps : 30);
  // At 30 frames a second and four steps a frame, each step covers 1/120 of a second.
  physics.deltaTime = 1 / fps / static_cast<float>(physics.numUpdatePerFrame);
}

void ZqDynamicWorld::OnLateUpdate() {
  if (!f_enabled) return;
  MatchState& state = Match();
  StepEvents events;
  for (int32_t i = 0; i < state.physics.numUpdatePerFrame; ++i) Physics::Step(state, i, this, &events);
  // Done after all steps, so the scene shows the end of the tick and no state in between. Empty
  // slots are null.
  for (ZqRigidBody* rigidBody : RunningMatch::GetInstance().rigidBodies) {
    if (rigidBody != nullptr) rigidBody->UpdateTransform();
  }
  for (int32_t i = 0; i < events.count; ++i) {
    if (events.list[i] == StepEvents::Type::Landing) SOUND::SE().PLAY(Define::SE::BallIsKicked01);
    else if (onFlyPassUsed) onFlyPassUsed();
  }
}

void ZqDynamicWorld::OnContact(const Contact& first, const Contact& second) {
  // The callback gets the contact as the first body sees it, while the bodies each get their own
  // view.
  if (f_onCollisionStay) f_onCollisionStay(first);
  Tell(first);
  Tell(second);
}

void ZqDynamicWorld::AddRigidBody(ZqRigidBody* rigidBody) { rigidBody->JoinWorld(); }
void ZqDynamicWorld::RemoveRigidBody(ZqRigidBody* rigidBody) { rigidBody->LeaveWorld(); }

void ZqDynamicWorld::SetFloorFriction(float friction) { Match().physics.floorFriction = friction / 5; }
void ZqDynamicWorld::ResetReduceCountAll() { Physics::ResetReduceCountAll(Match()); }
void ZqDynamicWorld::ResetCurveCorrection() {
  for (RigidBody& body : Match().physics.bodies) body.curveCorrectionQuaternion = {};
}

}  // namespace Orvane
