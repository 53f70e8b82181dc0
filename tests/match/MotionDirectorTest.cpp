/*
 * Lets a MotionDirector move a character and the ball while the store is stepped, and checks where
 * they end up. The fixture adds field, ball and character as tasks, waits for them to load,
 * registers the two objects with the field and starts the director. A motion that has run out is
 * marked as exited but stays in the director's count until it is removed, and removal gives the
 * character back its normal state.
 */
#include "match/play/MotionDirector.h"
#include "match/play/Playing.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/StarterPlayer.h"

namespace Orvane {

using engine::Vector3;
using Define::BallMotionType;
using Define::CharacterMotionType;
using Define::Direction;

struct MotionDirectorTest : StarterPlayer {
  static constexpr int32_t STRIKER = 100000100;

  MotionDirectorTest() {
    RunningMatch::GetInstance().Begin();
    Playing().field = store.owner->AddTask(MakeTask<Field>());
    Playing().ball = ball = store.owner->AddTask(MakeTask<Ball>(Ball::Type::Normal));
    Playing().field->SetData(230000001);
    ball->SetData(1);
    character = store.owner->AddTask(MakeTask<Character>());
    character->SetData(STRIKER);
    character->SetCharacterEntity(Own(STRIKER));
    character->JoinMatch(0);
    // Loading takes place while the store is stepped, so the fixture waits for all three, but for
    // 300 steps at most.
    for (int i = 0; i < 300 && (Playing().field->IsLoading() || ball->IsLoading() || character->IsLoading()); ++i) store.Step();
    EXPECT_FALSE(character->IsLoading()) << store.errors;
    for (FieldObject* object : {static_cast<FieldObject*>(ball), static_cast<FieldObject*>(character)})
      Playing().field->AddFieldObject(object);
    character->SyncToRigidBody(true);
    character->SetPosition({0, 0, -20});
    director->Play();
  }
  void Run(int ticks) {
    while (ticks-- > 0) store.Step();
  }

  Ball* ball = nullptr;
  Character* character = nullptr;
  // Member initializers run before the constructor's body, so the director is added to the owner
  // ahead of the field, the ball and the character.
  MotionDirector* director = store.owner->AddTask(MakeTask<MotionDirector>());
};

// A character takes one motion at a time: the second request gets nullptr while the first is under
// way. The body is kinematic while it is led and becomes dynamic again on removal, not on arrival.
TEST_F(MotionDirectorTest, ACharacterIsLedToAPoint) {
  const CharacterMotion* motion = director->AddCharacterMotion(CharacterMotionType::MoveStraight, character, 0, {0, 0, -8});
  ASSERT_NE(motion, nullptr);
  EXPECT_EQ(director->AddCharacterMotion(CharacterMotionType::MoveStraight, character, 0, {}), nullptr);
  Run(6);
  EXPECT_EQ(character->body().type, RigidBodyType::Kinematic);
  EXPECT_GT(character->GetPosition().z, -18);
  Run(12);
  EXPECT_TRUE(motion->exited);
  EXPECT_NEAR(character->GetPosition().z, -8, 1e-3f);
  EXPECT_EQ(director->GetNumOfMotions(), 1) << "it waits to be removed";
  director->RemoveCharacterMotion(motion);
  EXPECT_EQ(director->GetNumOfMotions(), 0);
  EXPECT_EQ(character->body().type, RigidBodyType::Dynamic);
}

TEST_F(MotionDirectorTest, WhoIsBlownOffFliesLandsAndStandsAgain) {
  Playing().field->GetDynamicWorld()->Enable();
  const CharacterFigure& figure = *character->GetFigure();
  const CharacterMotion* motion = director->AddCharacterMotion(CharacterMotionType::BlowOff, character, 0, {0, 0, 20});
  Run(8);
  EXPECT_GT(figure.GetPositionOffset().y, 12);
  // These values are read in mid-flight, because RemoveMotions ends this motion further down and
  // the resumed one needs them to carry on from the same moment.
  const Vector3 spin = motion->blowRotationParam;
  const float angle = motion->launchAngle, time = motion->GetMotionTime();
  for (int i = 0; i < 300 && !motion->exited; ++i) Run(1);
  EXPECT_TRUE(motion->exited);
  EXPECT_EQ(figure.GetPositionOffset().y, 3);
  const Vector3 lying = figure.GetRotationOffset();
  director->RemoveMotions();
  EXPECT_EQ(figure.GetPositionOffset(), Vector3());
  EXPECT_EQ(figure.GetRotationOffset(), Vector3());

  // A match that was left goes on where it was: the same fall, and no second push.
  CharacterMotion* again = director->AddCharacterMotion(CharacterMotionType::BlowOff, character, 0, {1, 1, 1});
  // Overrides the fresh start with the saved spin, angle and time. The height is back at once,
  // before a step has run, and the figure ends up lying as it did the first time.
  again->SetBlowMotion(spin, angle, time);
  EXPECT_GT(figure.GetPositionOffset().y, 12);
  const Vector3 place = character->GetPosition();
  for (int i = 0; i < 300 && !again->exited; ++i) Run(1);
  EXPECT_LT((figure.GetRotationOffset() - lying).Length(), 1e-2f);
  EXPECT_EQ(character->GetPosition(), place);
}

TEST_F(MotionDirectorTest, ASpecialShotTakesTheBallStraightToTheGoal) {
  ball->SetPosition(6, ball->GetRadius(), 0);
  director->AddBallMotion(BallMotionType::StraightToGoal, Direction::BottomToTop, 2, {}, -1);
  Run(4);
  EXPECT_GT(ball->GetPosition().z, 5);
  Run(60);
  const Vector3 goal = Playing().field->GetGoalPositionOfTop();
  EXPECT_NEAR(ball->GetPosition().x, goal.x, 1e-3f);
  EXPECT_NEAR(ball->GetPosition().z, goal.z, 1e-3f);
  // Thirty requests fill the director up to MOTION_NUM and no further. Ball and character motions
  // share that limit, so the character's request below finds no room.
  for (int i = 0; i < 30; ++i) director->AddBallMotion(BallMotionType::CurveToGoal, Direction::BottomToTop, 2, {}, -1);
  EXPECT_EQ(director->GetNumOfMotions(), MotionDirector::MOTION_NUM);
  EXPECT_EQ(director->AddCharacterMotion(CharacterMotionType::HookBall, character, 0, {}), nullptr);
  director->RemoveMotions();
  EXPECT_EQ(director->GetNumOfMotions(), 0);
}

// The flight lasts 2 * velocity.y / GRAVITY. At 45 degrees over 10 units the speed is the root of
// 10 * 39.24, about 19.8, so both parts are about 14; that makes 0.71 seconds in the air and 10
// units of ground. A target 20 up and 10 away lies at 63 degrees, out of reach at 45, and gives a
// speed of 0.
TEST(CharacterMotionTest, WhoeverIsThrownComesDownAtTheTarget) {
  const Vector3 start{0, 0, 0}, target{0, 0, 10};
  const float speed = CharacterMotion::ComputeVectorFromAngle(start, target, 45);
  const Vector3 velocity = CharacterMotion::ConvertFloatToVector3(speed, 45, start, target);
  constexpr float GRAVITY = 4 * 9.81f;
  EXPECT_NEAR(velocity.z * 2 * velocity.y / GRAVITY, 10, 0.01f);
  EXPECT_EQ(CharacterMotion::ComputeVectorFromAngle(start, {0, 20, 10}, 45), 0) << "too steep for the angle";
}

}  // namespace Orvane
