// The pitch of the game's own content, with the ball on it.
#include "framework/WorkArea.h"
#include "masterdata/Store.h"
#include "match/play/Ball.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"

#include <utility>

namespace Orvane {

using engine::Vector3;

// Loads the real field and ball, and steps until both are ready, 300 ticks at most, before the
// ball joins the field and physics starts. The store is declared first, so it outlives the two
// references to its tasks.
struct FieldTest : testing::Test {
  FieldTest() {
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    store.Wait();
    Playing().field = field = store.owner->AddTask(MakeTask<Field>());
    ball = store.owner->AddTask(MakeTask<Ball>(Ball::Type::Normal));
    field->SetData(230000001);
    ball->SetData(1);
    for (int i = 0; i < 300 && (field->IsLoading() || ball->IsLoading()); ++i) store.Step();
    EXPECT_TRUE(field->IsReady() && !ball->IsLoading()) << store.errors;
    field->AddFieldObject(ball);
    field->GetDynamicWorld()->Enable();
  }
  /// Until it lies still. Answers where.
  Vector3 Shoot(const Vector3& from, const Vector3& force) {
    ball->SetPosition(from);
    ball->ResetReflectCount();
    ball->ResetHitInfo();
    ball->GetRigidBody()->SetForce(force);
    // The first two ticks run in any case, as a ball that has not yet got going would look like
    // one at rest.
    for (int i = 0; i < 300 && (i < 2 || ball->IsVelocityUpdating()); ++i) store.Step();
    EXPECT_FALSE(ball->IsVelocityUpdating());
    return ball->GetPosition();
  }

  Store store;
  engine::Ref<Field> field;
  engine::Ref<Ball> ball;
};

TEST_F(FieldTest, LinesRunWhereTheWallsStand) {
  const Pitch& pitch = Match().pitch;
  EXPECT_EQ(pitch.goalWidth, 12);
  for (const float side : {-1.0f, 1.0f}) {
    EXPECT_TRUE(field->IsInRange({side * 29, 0, side * 42}));
    EXPECT_FALSE(field->IsInRange({side * 30, 0, 0}));
    // The touch limit is narrower than the pitch: x = 24 is beyond it, while x = 29 is still in
    // range.
    EXPECT_FALSE(field->IsInTouchLimitRange({side * 24, 0, 0}));
  }
  EXPECT_TRUE(field->IsInPenaltyArea({14, 0, 29}, Field::PenaltyArea::Top));
  EXPECT_FALSE(field->IsInPenaltyArea({14, 0, 29}, Field::PenaltyArea::Bottom));
  EXPECT_TRUE(field->IsHitGoalLine({0, 0, 40}, {1, 0, 44}, Field::GoalArea::All));
  EXPECT_FALSE(field->IsHitGoalLine({13, 0, 40}, {13, 0, 44}, Field::GoalArea::All));
  // Top is the end at positive z, so the left side defends the negative end and attacks Top.
  EXPECT_EQ(field->GetGoal(GameTeam::Left), Field::Goal::Bottom);
  EXPECT_LT(field->GetCoatCenterPosition(GameTeam::Left).z, 0);
}

TEST_F(FieldTest, TheBallComesBackFromWallsAndCorners) {
  const Vector3 straight = Shoot({0, 1.65f, 0}, {0, 0, 10});
  EXPECT_GT(straight.z, 1);
  EXPECT_EQ(ball->GetReflectCount(), 0) << "the ground is no obstacle";

  const Vector3 back = Shoot({20, 1.65f, 0}, {70, 0, 0});
  EXPECT_LT(back.x, 26);
  EXPECT_GE(ball->GetReflectCount(), 1);
  EXPECT_GE(ball->state().numHitLines, 1);
  EXPECT_EQ(ball->GetHitFieldObject(), nullptr);

  // Matches are played with smaller balls than that of the table.
  RigidBody& body = ball->body();
  // Changes the live body, so the next two shots use the smaller radius. The old one is kept and
  // put back for the corner shot.
  const float radius = std::exchange(body.shape.radius, 1.32f);
  EXPECT_LT(Shoot({20, 1.65f, 0}, {70, 0, 0}).x, 26);
  EXPECT_LT(Shoot({20, 1.65f, 30}, {0, 0, 70}).z, 39);
  body.shape.radius = radius;

  const Vector3 corner = Shoot({20, 1.65f, 33}, {50, 0, 50});
  EXPECT_TRUE(field->IsInRange(corner));
  // The far corner at (29, 42) is in range too but adds up to 71, so this shows that the ball came
  // back out of the corner.
  EXPECT_LT(corner.x + corner.z, 68);
}

TEST_F(FieldTest, OnlyAnOpenGoalTakesTheBall) {
  Shoot({0, 1.65f, 36}, {0, 0, 60});
  EXPECT_FALSE(field->IsGoal(ball->GetPosition(), GameTeam::None));
  EXPECT_LT(ball->GetPosition().z, 42.5f);
  // The same shot now goes in. The team asked about is the one that scores, not the one whose goal
  // it is: Left attacks Top.
  field->EnableBallInGoal(Field::Goal::Top);
  Shoot({0, 1.65f, 36}, {0, 0, 60});
  EXPECT_TRUE(field->IsGoal(ball->GetPosition(), GameTeam::Left));
  EXPECT_FALSE(field->IsGoal(ball->GetPosition(), GameTeam::Right));
}

TEST_F(FieldTest, EverybodyReturnsToTheStoredPlaces) {
  ball->SetPosition(3, 1.65f, 4);
  field->StoreCharacterAndBallPosition();
  ball->SetPosition(-9, 1.65f, 0);
  field->RestoreCharacterAndBallPosition(true);
  EXPECT_TRUE(field->IsFieldObjectMoving());
  // The way back takes several ticks; after 15 the ball has to be exactly on the stored place, and
  // its body with it.
  for (int i = 0; i < 15; ++i) store.Step();
  EXPECT_FALSE(field->IsFieldObjectMoving());
  EXPECT_EQ(ball->GetPosition(), Vector3(3, 1.65f, 4));
  EXPECT_EQ(Match().BodyOf(BALL_NO)->position, ball->GetPosition());

  const int32_t bodies = Match().physics.count;
  // The fixture has already added the ball, so adding it again must not create a second body.
  // Likewise the second removal below takes nothing more away.
  field->AddFieldObject(ball);
  EXPECT_EQ(Match().physics.count, bodies);
  field->RemoveFieldObject(ball);
  field->RemoveFieldObject(ball);
  EXPECT_EQ(Match().physics.count, bodies - 1);
}

}  // namespace Orvane
