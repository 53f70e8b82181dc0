/*
 * Runs small objects through the real physics and task loop to check how an object and its body
 * keep in step. A test object joins the match under a number, its body is added to the physics
 * world, and from then on either side can move the other until syncing is switched off. Contacts
 * come back through a callback and end in counters that the tests read after some ticks.
 */
#include <gtest/gtest.h>

#include "engine/Scene.h"
#include "framework/TaskManager.h"
#include "match/play/FieldObject.h"
#include "match/play/Match.h"
#include "match/play/ZqDynamicWorld.h"

namespace Orvane {

using engine::Own;
using engine::Vector3;

namespace {

class Medal : public FieldObject {
 public:
  void Load(engine::SceneObject* object, ObjectNo no) {
    f_parentObject = object;
    f_rigidBody = object->AddComponent<ZqRigidBody>();
    RigidBody& body = f_rigidBody->body();
    body.shape.kind = CollisionShapeKind::Capsule;
    // The callback holds a bare pointer to this object, so the object has to outlive any contact
    // reported to it.
    f_rigidBody->SetCollisionStayCallBack([this](const Contact& collision) { OnCollisionStay(collision); });
    JoinMatch(no);
  }
  void OnHitGimmick(GimmickObject&, const Contact&) override { ++hits; }
  void OnHitGimmickAsync(GimmickObject&, const Contact&) override { ++asyncHits; }
  void OnUpdatePositionPhysics() override { SetPosition(body().position); }

  int32_t hits = 0, asyncHits = 0;
};

}  // namespace

struct FieldObjectTest : testing::Test {
  template <class T>
  Own<T> Add() {
    return Own<T>(TaskManager::GetInstance()->Add(MakeTask<T>()));
  }
  Own<Medal> AddMedal(ObjectNo no, const Vector3& position) {
    Own<Medal> medal = Add<Medal>();
    medal->Load(engine->scene().Create("Medal"), no);
    physics->AddRigidBody(medal->GetRigidBody());
    medal->SetPosition(position);
    return medal;
  }

  // Members go in reverse order, so the physics task is released before the world.
  std::unique_ptr<engine::World> engine = std::make_unique<engine::World>();
  Own<ZqDynamicWorld> physics = Add<ZqDynamicWorld>();
};

TEST_F(FieldObjectTest, ObjectsFollowTheirBodiesWhileSynced) {
  const Own<Medal> medal = AddMedal(0, {1, 0, 2});
  EXPECT_EQ(Match().BodyOf(0)->position, Vector3(1, 0, 2));
  engine->Step(3, 0);
  physics->Enable();
  medal->body().velocity = {0, 0, 30};
  engine->Step(1, 0);
  EXPECT_GT(medal->GetPosition().z, 2.5f);
  EXPECT_EQ(medal->GetPosition(), Match().BodyOf(0)->position);
  EXPECT_EQ(medal->GetRigidBody()->sceneObject()->localPosition(), medal->GetPosition());

  // From here the body may run on without the object, and placing the object no longer moves the
  // body.
  medal->SyncToRigidBody(false);
  const Vector3 shown = medal->GetPosition();
  engine->Step(1, 0);
  EXPECT_EQ(medal->GetPosition(), shown);
  medal->SetPosition({});
  EXPECT_NE(Match().BodyOf(0)->position, Vector3());
}

TEST_F(FieldObjectTest, AHitCallsOneHook) {
  const Own<Medal> a = AddMedal(FIRST_GIMMICK_NO, {0, 0, 0}), b = AddMedal(FIRST_GIMMICK_NO + 1, {1.5f, 0, 0});
  // Only b is unsynced, and it is b that gets the async hook while a gets the plain one.
  b->SyncToRigidBody(false);
  physics->Enable();
  engine->Step(3, 0);
  EXPECT_EQ(a->hits, 1);
  EXPECT_EQ(a->asyncHits, 0);
  EXPECT_EQ(b->hits, 0);
  EXPECT_EQ(b->asyncHits, 1);
}

TEST_F(FieldObjectTest, WhoeverIsCaughtBetweenTwoIsHeardOnceAtEach) {
  const Own<Medal> medal = AddMedal(0, {});
  const Contact wall{.opponent = 7}, runner{.opponent = 8};
  int32_t heard = 0;
  // Each contact comes back every second tick, and such a gap does not make it new. The wall is
  // last heard in tick 28, so after the ten extra ticks it has been gone for twelve and counts
  // again.
  for (int32_t tick = 0; tick < 30; ++tick, engine->Step(1, 0)) heard += medal->IsNewHit(tick % 2 == 0 ? wall : runner);
  EXPECT_EQ(heard, 2);
  engine->Step(10, 0);
  EXPECT_TRUE(medal->IsNewHit(wall)) << "it has been free in between";
}

TEST_F(FieldObjectTest, AHopLastsNineTicks) {
  const Own<Medal> medal = AddMedal(0, {});
  engine->Step(3, 0);
  medal->Jump(1);
  engine->Step(4, 0);
  // The height fits half a sine wave over nine ticks: sin(180° * 4 / 9) = sin(80°), about 0.985.
  EXPECT_NEAR(medal->GetPositionOffset().y, 0.985f, 0.001f);
  EXPECT_FALSE(medal->object().synced);
  engine->Step(5, 0);
  EXPECT_EQ(medal->GetPositionOffset().y, 0);
  EXPECT_TRUE(medal->object().synced);
}

TEST_F(FieldObjectTest, WhoLeavesTakesItsNumbersAlong) {
  Own<Medal> medal = AddMedal(2, {4, 0, 0});
  medal->FitPositionAndRotation();
  // Fitting cuts to two decimals towards zero; rounding would give -1.24.
  medal->SetPosition({-1.239f, 0, 0});
  medal->FitPositionAndRotation();
  EXPECT_FLOAT_EQ(medal->GetPosition().x, -1.23f);
  physics->RemoveRigidBody(medal->GetRigidBody());
  EXPECT_EQ(Match().BodyOf(2), nullptr);
  // The body's state stays readable after it has left the physics world, as does the object's
  // position after LeaveMatch().
  EXPECT_FLOAT_EQ(medal->body().position.x, -1.23f);
  medal->LeaveMatch();
  EXPECT_EQ(ToFieldObject(2), nullptr);
  EXPECT_FLOAT_EQ(medal->GetPosition().x, -1.23f);
}

}  // namespace Orvane
