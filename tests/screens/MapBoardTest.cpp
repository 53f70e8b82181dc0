// The board of the map: its file, and the camera over it.
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "screens/map/Board.h"
#include "screens/map/MapLayout.h"

#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/Scramble.h"

#include <gtest/gtest.h>

namespace Orvane {

using engine::Vector3;
using Mode = Interpolation::Mode;

// The text is parsed, written as a file and read back, and the checks are made on what was read.
// That way one test covers all three steps. Blank lines and remarks after # are no errors.
TEST(MapLayoutTest, WhatPeopleWriteIsWhatTheBoardReads) {
  std::vector<std::string> wrong;
  const MapLayout written = MapLayout::Parse(
      "stage 1 -8 20\nstage 12 8 -10  # the boss\n\nroute 1 12  4 6\ncut 12 boat 3.25 -4\ncut 12 gull 1 2\n", wrong);
  EXPECT_TRUE(wrong.empty());
  const engine::Bytes file = written.Write();
  const MapLayout read = MapLayout::Read(file);
  ASSERT_EQ(read.stages.size(), 2u);
  EXPECT_EQ(read.stages[1].name, "12");
  EXPECT_EQ(read.stages[1].position, Vector3(8, 0, -10));
  ASSERT_EQ(read.points.size(), 1u);
  // A route is named after its two ends, here stages 1 and 12.
  EXPECT_EQ(read.points[0].name, "1_12");
  EXPECT_GT(read.points[0].places.size(), 5u);
  // Dots keep clear of the squares, and stand apart from each other.
  const auto& dots = read.points[0].places;
  EXPECT_GT(Vector3::Distance(dots.front().position, {-8, 0, 20}), 4);
  EXPECT_GT(Vector3::Distance(dots.back().position, {8, 0, -10}), 4);
  // The dots lie about 2.5 apart, give or take half a unit, also around the bend at (4, 6).
  for (size_t i = 1; i < dots.size(); ++i) EXPECT_NEAR(Vector3::Distance(dots[i - 1].position, dots[i].position), 2.5f, 0.5f);
  ASSERT_EQ(read.cuts.size(), 1u);
  EXPECT_EQ(read.cuts[0].places[0].position, Vector3(3.25f, 0, -4));
  EXPECT_EQ(read.cuts[0].places[1].name, "gull");

  // Whatever was cut off, the rest is read.
  for (size_t length = 0; length < file.size(); ++length) {
    const MapLayout part = MapLayout::Read(std::span(file).first(length));
    EXPECT_LE(part.stages.size(), 2u);
  }
  MapLayout::Parse("stage 1 2\nroute 1 3\nroad 1 2\nstage 4 1 x\n", wrong);
  // The list was empty before, so each of the four lines gives one message: a missing number, a
  // route to an unknown stage, an unknown word, and a text where a number belongs.
  EXPECT_EQ(wrong.size(), 4u);
}

// Builds a file by hand, with counts that do not fit its content. Read must neither reserve room
// for two billion children nor stumble over negative counts.
TEST(MapLayoutTest, CountsThatCannotBeAreNotBelieved) {
  engine::ByteWriter writer(std::endian::big);
  // Each value has a byte for its kind in front: 3 for text, 2 for a whole number, and 1 for a
  // position.
  const auto word = [&](std::string_view text) { writer.Write<uint8_t>(3), writer.WriteText(text); };
  const auto number = [&](int32_t value) { writer.Write<uint8_t>(2), writer.Write(value); };
  word("Map"), word("Stage"), word("ChildCount"), number(2'000'000'000), word("ElementCount"), number(5);
  // A position is a signed 16-bit number and two bytes. The last byte is read without a sign, so
  // 0xFF becomes 255 and not -1.
  word("Name"), word("7"), word("Position"), writer.Write<uint8_t>(1), writer.Write<int16_t>(-2), writer.Write<uint8_t>(0),
      writer.Write<uint8_t>(0xFF);
  word("Cut"), word("ChildCount"), number(-3), word("ElementCount"), number(-1);
  engine::Bytes file = writer.Take();
  // Files are stored scrambled, so the plain bytes have to be encoded before Read can make sense
  // of them.
  for (uint8_t& b : file) b = Scramble::Encode(b, Scramble::KEY);
  const MapLayout layout = MapLayout::Read(file);
  ASSERT_GE(layout.stages.size(), 1u);
  EXPECT_EQ(layout.stages[0].name, "7");
  EXPECT_EQ(layout.stages[0].position, Vector3(-2, 0, 255));
}

// Sets up just enough of the game for a board: a world, a camera for objects and one for screens.
// The board is added last, when the cameras and touch panels are ready, and the tests then post
// fingers and step the world.
struct BoardTest : testing::Test {
  BoardTest() {
    engine::SceneObject* start = world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    Work().cameras[Define::CAMERA_OBJECT] = Graphic::GetInstance()->Add3DCamera();
    engine::Camera* screens = Graphic::GetInstance()->AddUICamera()->GetEngineCamera();
    // Touch panels get the camera of the screens, so that posted positions are measured by it.
    for (const auto& panel : Input::GetInstance()->touchPanels) panel->SetTargetCamera(screens);
    board = TaskManager::GetInstance()->Add(MakeTask<Board>());
    world.Step(2, 2);
  }
  void Post(engine::TouchPhase phase, engine::Vector2 position, int32_t finger = 0) {
    world.touches().Post({finger, phase, position});
  }

  engine::World world;
  // The TaskManager gets the board on Add; this is a plain pointer for the tests to reach it by.
  Board* board;
};

TEST_F(BoardTest, TheCameraLooksAtItsPointAndMovesInTicks) {
  board->SetRotationCamera({90, 0, 0});
  board->SetDistanceCamera(10);
  // Turned by 90 degrees the camera looks straight down, so at distance 10 from the origin it
  // stands at (0, 10, 0).
  EXPECT_NEAR(Vector3::Distance(board->GetCamera()->GetPosition(), {0, 10, 0}), 0, 0.001f);
  // Four ticks give five values, and the one after ends the move.
  board->MovePositionCamera({8, 0, 4}, 4, Mode::Linear, false);
  // From 0 to 8 in four ticks is a step of 2. The start counts as a value of its own, and the move
  // still runs when 8 is reached.
  for (const float x : {0, 2, 4, 6, 8}) {
    world.Step(1, 1);
    EXPECT_FLOAT_EQ(board->GetPositionCamera().x, x);
    EXPECT_TRUE(board->IsPositionMovingCamera());
  }
  world.Step(1, 1);
  EXPECT_FALSE(board->IsPositionMovingCamera());
  board->MoveDistanceCamera(20, 0, Mode::Linear);
  world.Step(2, 2);
  EXPECT_FLOAT_EQ(board->GetDistanceCamera(), 10) << "a move without time never runs";
}

TEST_F(BoardTest, OneFingerPullsAndTwoZoom) {
  using enum engine::TouchPhase;
  // A tick sees what the frame before it has noted.
  const auto rest = [&](std::initializer_list<engine::Vector2> fingers) {
    // Two rounds, because the first notes the fingers and the tick of the second sees them. The
    // fingers stay where they are meanwhile.
    for (int i = 0; i < 2; ++i) {
      int32_t finger = 0;
      for (const engine::Vector2& position : fingers) Post(Stationary, position, finger++);
      world.Step(1, 1);
    }
  };
  Post(Began, {300, 500});
  world.Step(1, 1);
  Post(Moved, {340, 500});
  world.Step(1, 1);
  rest({{340, 500}});
  const float pulled = board->GetPositionCamera().x;
  // The finger went 40 to the right. The camera goes left, so the board seems to move right with
  // it.
  EXPECT_LT(pulled, 0) << "the board follows the finger";

  // The second finger comes down, and both go apart: nearer, but not past the limit.
  Post(Stationary, {340, 500});
  Post(Began, {400, 500}, 1);
  world.Step(1, 1);
  const float before = board->GetDistanceCamera();
  // The gap grows from 60 to 140 and then to 660. The first spread brings the camera nearer, the
  // second would go past the limit.
  for (const float apart : {40.0f, 300.0f}) {
    Post(Moved, {340 - apart, 500});
    Post(Moved, {400 + apart, 500}, 1);
    world.Step(1, 1);
    rest({{340 - apart, 500}, {400 + apart, 500}});
    EXPECT_LT(board->GetDistanceCamera(), before);
  }
  // DISTANCE_CAMERA_MAX is the nearest the camera may come, so it is smaller than the distance at
  // the start.
  EXPECT_FLOAT_EQ(board->GetDistanceCamera(), Board::DISTANCE_CAMERA_MAX);
  // The finger that stays down does not throw the board to where it was before.
  Post(Stationary, {40, 500});
  Post(Ended, {700, 500}, 1);
  world.Step(1, 1);
  rest({{40, 500}});
  // A move of 2 should shift the board by very little. A jump back to a position from before the
  // pinch would go beyond the 0.3 allowed.
  Post(Moved, {42, 500});
  world.Step(1, 1);
  rest({{42, 500}});
  EXPECT_NEAR(board->GetPositionCamera().x, pulled, 0.3f);
}

TEST_F(BoardTest, AFlickWithinOnePictureThrowsIt) {
  using enum engine::TouchPhase;
  Post(Began, {300, 500});
  world.Step(1, 1);
  // Moved and Ended arrive in the same frame, so the speed of the flick must be found without a
  // frame in between.
  for (const engine::TouchPhase phase : {Moved, Ended}) Post(phase, {400, 500});
  for (int i = 0; i < 2; ++i) world.Step(1, 1);
  const float pulled = board->GetPositionCamera().x;
  EXPECT_LT(pulled, 0);
  for (int i = 0; i < 3; ++i) world.Step(1, 1);
  // Both values are negative: the board must have gone on to more than twice the way it was
  // pulled, with no finger on it.
  EXPECT_LT(board->GetPositionCamera().x, pulled * 2);
}

TEST_F(BoardTest, AFlickThrowsItOnASlowPhone) {
  using enum engine::TouchPhase;
  Post(Began, {300, 500});
  // Three to one here, where the other tests step with equal numbers: this is the slow phone.
  world.Step(3, 1);
  for (const engine::TouchPhase phase : {Moved, Ended}) Post(phase, {400, 500});
  for (int i = 0; i < 2; ++i) world.Step(3, 1);
  const float pulled = board->GetPositionCamera().x;
  EXPECT_LT(pulled, 0);
  for (int i = 0; i < 2; ++i) world.Step(3, 1);
  EXPECT_LT(board->GetPositionCamera().x, pulled * 2);
}

TEST_F(BoardTest, AFingerThatPressesHarderDoesNotThrowIt) {
  using enum engine::TouchPhase;
  Post(Began, {300, 500});
  world.Step(1, 1);
  // The second Moved has the same position as the first. The finger has come to rest before it
  // lifts, so no speed may be left over.
  for (const engine::TouchPhase phase : {Moved, Moved, Ended}) {
    Post(phase, {400, 500});
    world.Step(1, 1);
  }
  const float pulled = board->GetPositionCamera().x;
  EXPECT_LT(pulled, 0);
  world.Step(10, 10);
  EXPECT_EQ(board->GetPositionCamera().x, pulled);
}

TEST_F(BoardTest, FingersThatEndAPinchDoNotThrowIt) {
  using enum engine::TouchPhase;
  // Posts one frame. The place in the list is the number of the finger, so the first finger has to
  // be listed first each time.
  const auto step = [&](std::initializer_list<std::pair<engine::TouchPhase, float>> fingers) {
    int32_t finger = 0;
    for (const auto& [phase, x] : fingers) Post(phase, {x, 500}, finger++);
    world.Step(1, 1);
  };
  step({{Began, 300}});
  step({{Moved, 340}});
  step({{Moved, 380}, {Began, 400}});
  // The gap grows from 20 to 40, 60 and 80.
  for (const float apart : {10.0f, 20.0f, 30.0f}) step({{Moved, 380 - apart}, {Moved, 400 + apart}});
  const float pulled = board->GetPositionCamera().x;
  // The fingers lift one after the other, as they do in a real hand. Neither the end of the pinch
  // nor the last finger may set the board moving.
  step({{Stationary, 350}, {Ended, 430}});
  step({{Ended, 350}});
  world.Step(10, 10);
  EXPECT_EQ(board->GetPositionCamera().x, pulled);
}

TEST_F(BoardTest, AFingerFromBeforeItAnswersDoesNotThrowIt) {
  using enum engine::TouchPhase;
  const auto step = [&](engine::TouchPhase phase, float x) {
    Post(phase, {x, 500});
    world.Step(1, 1);
  };
  // The finger comes down while the board does not listen. When control returns, its 20 to the
  // right may neither pull nor throw the board, which has to stay exactly at the origin.
  board->DisableControl();
  step(Began, 300);
  step(Stationary, 300);
  step(Stationary, 300);
  board->EnableControl();
  step(Moved, 320);
  step(Ended, 320);
  world.Step(10, 10);
  EXPECT_EQ(board->GetPositionCamera(), Vector3());
}

}  // namespace Orvane
