/*
 * Puts the match camera into its views, moves and turns it, and compares where it stands and what
 * it looks at. The fixture owns a world with one object camera and one GameCamera task, and
 * gathers the reported view changes in a list. Each test gives the camera an order, steps the
 * world so that the order takes effect, and then reads the result.
 */
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"

#include "framework/Define.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "match/play/FieldObject.h"
#include "match/play/Match.h"
#include "match/play/ZqRigidBody.h"

#include <gtest/gtest.h>

namespace Orvane {

using engine::Vector3;
using Mode = Interpolation::Mode;
using View = GameCamera::ViewPointType;

struct GameCameraTest : testing::Test {
  GameCameraTest() {
    Object::SetSystemConfig(world.scene().Create("K4")->AddComponent<SystemConfig>());
    RenewWork();
    // The slot is filled after Work() is renewed and before the GameCamera task is added, so the
    // camera is there when the task first runs.
    Work().cameras[Define::CAMERA_OBJECT] = Graphic::GetInstance()->Add3DCamera();
    camera = TaskManager::GetInstance()->Add(MakeTask<GameCamera>());
    camera->SetChangeViewPointCallback([this](View view) { changes.push_back(view); });
    world.Step(3, 3);
  }
  void Turn() { Playing().cameraDirection = Define::Direction::TopToBottom; }
  // Steps the world once before comparing, so a camera in motion is read one step later than the
  // call. Both points may be off by a distance of 0.05.
  void ExpectAt(const Vector3& position, const Vector3& focus) {
    world.Step(1, 1);
    EXPECT_LT((camera->GetPosition() - position).Length(), 0.05f)
        << camera->GetPosition().x << ", " << camera->GetPosition().y << ", " << camera->GetPosition().z;
    EXPECT_LT((camera->GetFocusCamera()->GetFocusPosition() - focus).Length(), 0.05f);
  }

  engine::World world;
  engine::Ref<GameCamera> camera;
  std::vector<View> changes;
};

TEST_F(GameCameraTest, StandsWhereEachViewHasIt) {
  camera->Top();
  ExpectAt({0, 148, -2.81f}, {0, 0, -2.8f});
  camera->BirdsEye();
  ExpectAt({0, 129, -80}, {0, 0, -10});
  camera->Place();
  ExpectAt({0, 218, -522}, {});
  Turn();
  camera->Top();
  // With the direction turned, z changes its sign for position and focus alike, and the height
  // stays.
  ExpectAt({0, 148, 2.81f}, {0, 0, 2.8f});
  // The offset raises the top view from 148 to 193. The bird's-eye view that follows keeps its
  // 129.
  camera->SetHeightOffset(GameCamera::HEIGHT_OFFSET_MORE_TOP);
  ExpectAt({0, 193, 2.81f}, {0, 0, 2.8f});
  camera->BirdsEye();
  ExpectAt({0, 129, 80}, {0, 0, 10});
}

TEST_F(GameCameraTest, MovesIntoAViewAndTellsIt) {
  camera->BirdsEye();
  // Drops what BirdsEye reported, so that the list holds only the reports of ToTop.
  changes.clear();
  camera->ToTop({10, Mode::OutQuad});
  world.Step(5, 5);
  EXPECT_TRUE(camera->IsMovingTop() && camera->IsMoving());
  world.Step(10, 10);
  EXPECT_TRUE(camera->IsTop());
  EXPECT_EQ(changes, (std::vector{View::Top, View::Top}));
  ExpectAt({0, 148, -2.81f}, {0, 0, -2.8f});

  // A move begins where the last one was cut.
  FocusCamera& focus = *camera->GetFocusCamera();
  camera->Stop();
  focus.MoveAngle(90, {30, Mode::Linear});
  world.Step(15, 15);
  const float half = focus.GetAngle();
  EXPECT_NEAR(half, 45, 5);
  focus.MoveAngle(0, {30, Mode::Linear});
  // The new move must start from the angle at which the last one was cut, about 45, and not from
  // the 200 set here. Two of 30 linear steps towards 0 take off about 3 degrees, which is within
  // the 6 allowed.
  focus.SetAngle(200);
  world.Step(2, 2);
  EXPECT_NEAR(focus.GetAngle(), half, 6);
}

TEST_F(GameCameraTest, TurnsRoundThePitchWithItsHeight) {
  camera->Top();
  camera->SetHeightOffset(20);
  Turn();
  int turned = 0;
  camera->Rotate([&] { ++turned; });
  // A second call during a turn is ignored together with its callback. Otherwise turned would end
  // at 10 or 11 instead of 1.
  camera->Rotate([&] { turned += 10; });
  world.Step(4, 4);
  EXPECT_EQ(turned, 0);
  world.Step(10, 10);
  EXPECT_EQ(turned, 1);
  EXPECT_TRUE(camera->IsTop());
  ExpectAt({0, 168, 2.81f}, {0, 0, 2.8f});
}

TEST_F(GameCameraTest, FollowsWhatItLooksAfter) {
  auto* object = TaskManager::GetInstance()->Add(MakeTask<FieldObject>());
  object->SetPosition({4, 0, 10});
  camera->FocusVertical(object, false, 0, {});
  // The camera keeps 64.5 behind the object in z: 10 - 64.5 = -54.5, and after the move 12 - 64.5
  // = -52.5.
  ExpectAt({4, 54, -54.5f}, {4, -6, 10});
  object->SetPosition({-4, 0, 12});
  world.Step(1, 1);
  ExpectAt({-4, 54, -52.5f}, {-4, -6, 12});
  // Nothing is compared after this. The steps let the camera run on when the object it follows has
  // left.
  object->Exit();
  world.Step(3, 3);
}

TEST_F(GameCameraTest, ShowsThePitchFromAllSidesInTheBreak) {
  const XorShift before = Match().random;
  // A copy of the generator that has drawn once must agree with the match's own after the demo,
  // which shows that a random demo takes one number from it. Any other amount would shift the
  // later draws of the match.
  XorShift once = before;
  once.NextInt(2147483647, 0);
  camera->Demo(GameCamera::DemoType::Random);
  EXPECT_EQ(Match().random.NextInt(1000000, 0), once.NextInt(1000000, 0));
  camera->Demo(GameCamera::DemoType::Angle4);
  EXPECT_FLOAT_EQ(camera->GetFocusCamera()->GetHeight(), 7.3f);
  world.Step(183, 183);
  EXPECT_FLOAT_EQ(camera->GetFocusCamera()->GetHeight(), 52);
}

}  // namespace Orvane
