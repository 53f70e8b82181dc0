/*
 * Tests the developer tools one by one, stepping a world by hand where a tool needs one. Drawn
 * shapes are judged by their number of edges and how far these reach, random touches by playing
 * their log back into a second world, and the log, the readouts and the save data by exact values.
 * The save data test writes a real file under a fixed name, so it deletes what is there before it
 * begins.
 */
#include "devtools/CollisionView.h"
#include "devtools/DebugTapper.h"
#include "devtools/DevTools.h"
#include "devtools/LogViewer.h"
#include "devtools/MockSaveData.h"
#include "devtools/NormalVectorViewer.h"
#include "devtools/PerformanceViewer.h"
#include "engine/Executor.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "match/core/RigidBody.h"
#include "player/File.h"
#include "player/ItemEntities.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"

#include <gmock/gmock.h>

#include <sstream>

using namespace Orvane;
using engine::Vector3;
using testing::HasSubstr;

namespace {

// Takes the largest absolute coordinate on each axis over both ends of every edge. For a shape
// around the origin that is half its size: a box of {2, 4, 6} gives {1, 2, 3}.
engine::Vector3 Extent(const DebugDrawer& drawer) {
  Vector3 extent;
  for (const DebugDrawer::Edge& edge : drawer.edges())
    for (const Vector3& end : {edge.start, edge.end})
      extent = {std::max(extent.x, std::abs(end.x)), std::max(extent.y, std::abs(end.y)), std::max(extent.z, std::abs(end.z))};
  return extent;
}

// Compares by the length of the difference, as turned shapes carry rounding errors that an exact
// comparison would trip over.
void ExpectNear(const Vector3& value, const Vector3& expected) {
  EXPECT_LT((value - expected).Length(), 0.01f) << value.x << " " << value.y << " " << value.z;
}

TEST(DevToolsTest, EachVertexShowsWhereItFaces) {
  engine::World world;
  engine::SceneObject* object = world.scene().Create("object");
  const auto mesh = std::make_shared<engine::Mesh>();
  mesh->vertices = {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}};
  mesh->normals = {{0, 1, 0}, {0, 1, 0}, {0, 1, 0}};
  object->AddComponent<engine::MeshRenderer>()->mesh = mesh;
  auto* viewer = object->AddComponent<NormalVectorViewer>();
  viewer->length = 2;
  // No tick runs here, only one frame, and that must be enough to build the lines and, further
  // down, to remove them.
  world.Step(0, 1);
  const engine::SceneObject* lines = world.scene().Find("normals");
  ASSERT_NE(lines, nullptr);
  float top = 0;
  for (const Vector3& vertex : lines->GetComponent<engine::MeshRenderer>()->mesh->vertices) top = std::max(top, vertex.y);
  // The vertices lie at height 0 and their normals have length 1, so a length of 2 puts the tips
  // near height 2.
  EXPECT_NEAR(top, 2, 0.2f);
  viewer->SetEnabled(false);
  world.Step(0, 1);
  EXPECT_EQ(world.scene().Find("normals"), nullptr);
}

TEST(DevToolsTest, OutlinesReachAsFarAsTheirSolids) {
  const std::vector<Vector3> square{{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}};
  // The corners of the square lie this far from its middle. Turned by 45 degrees about y they land
  // on the x and z axes, which gives the expected reach. The 30 and 60 degrees about the other
  // axes must leave no trace, so the height of 2 still reaches just 1.
  const float diagonal = std::sqrt(2.0f);
  // Heights count from end to end, so a capsule of height 6 reaches 3 with its caps included. One
  // of height 1 and radius 1 is shorter than its two caps and must reach as far as a sphere, with
  // the same number of edges as a long one. The turns by 90 degrees swap two axes of the extent.
  const struct {
    std::function<void(DebugDrawer&)> draw;
    size_t edges;
    Vector3 extent;
  } cases[] = {
      {[](DebugDrawer& d) { d.Circle({}, 2); }, 90, {2, 0, 2}},
      {[](DebugDrawer& d) { d.Box({}, {2, 4, 6}); }, 12, {1, 2, 3}},
      {[](DebugDrawer& d) { d.Box({}, {2, 4, 6}, {0, 90, 0}); }, 12, {3, 2, 1}},
      {[](DebugDrawer& d) { d.Sphere({}, 3); }, 270, {3, 3, 3}},
      {[](DebugDrawer& d) { d.Cylinder({}, 4, 1); }, 278, {1, 2, 1}},
      {[](DebugDrawer& d) { d.Capsule({}, 6, 1); }, 384, {1, 3, 1}},
      {[](DebugDrawer& d) { d.Capsule({}, 1, 1); }, 384, {1, 1, 1}},
      {[](DebugDrawer& d) { d.Capsule({}, 6, 1, {0, 0, 90}); }, 384, {3, 1, 1}},
      {[&](DebugDrawer& d) { d.Polygon({}, 2, square, {30, 45, 60}); }, 12, {diagonal, 1, diagonal}},
  };
  for (const auto& c : cases) {
    // A fresh drawer for each case, since edges left from the one before would spoil both the
    // count and the extent.
    DebugDrawer drawer;
    c.draw(drawer);
    EXPECT_EQ(drawer.edges().size(), c.edges);
    ExpectNear(Extent(drawer), c.extent);
  }
}

TEST(DevToolsTest, AShapeIsDrawnWhereItsBodyCollides) {
  RigidBody body;
  body.position = {10, 0, 0};
  body.positionOffset = {0, 1, 0};
  body.shape.kind = CollisionShapeKind::Box;
  body.shape.center = {0, 0, 5};
  body.simulated = false;
  DebugDrawer drawer;
  CollisionView::Draw(drawer, body);
  ASSERT_EQ(drawer.edges().size(), 12u);
  // Position, offset and shape centre add up to {10, 1, 5}. The first edge starts half a unit
  // below that on each axis, which is the corner of a box with sides of 1.
  ExpectNear(drawer.edges()[0].start, {9.5f, 0.5f, 4.5f});
  // A body that is not simulated has to stand out by its colour.
  EXPECT_NE(drawer.edges()[0].color, DebugDrawer::GREEN);
}

TEST(DevToolsTest, RandomTouchesRepeatAndCanBeReplayed) {
  // Every run gets its own world and log, so the seed is all that differs between runs. The
  // touches are collected after each tick, because the list holds those of the current one.
  const auto play = [](uint32_t seed, std::vector<engine::Touch>& seen) {
    engine::World world;
    std::ostringstream log;
    DebugTapper::Show(world.scene(), seed, log);
    for (int i = 0; i < 60; ++i) {
      world.Step(1, 1);
      const auto touches = world.touches().touches();
      seen.insert(seen.end(), touches.begin(), touches.end());
    }
    return log.str();
  };
  std::vector<engine::Touch> touches, again, others;
  const std::string log = play(7, touches);
  EXPECT_EQ(log, play(7, again));
  EXPECT_NE(log, play(8, others));

  auto replay = engine::TouchReplay::Parse(log);
  ASSERT_TRUE(replay);
  engine::World world;
  std::vector<engine::Touch> replayed;
  for (int i = 0; i < 60; ++i) {
    // Posted before the step, so that the touches belong to the same tick as in the recorded run.
    replay->Post(i, world.touches());
    world.Step(1, 1);
    replayed.insert(replayed.end(), world.touches().touches().begin(), world.touches().touches().end());
  }
  // Makes sure there is something to compare. The equal sizes below must also hold before the loop
  // may index both lists.
  ASSERT_GT(touches.size(), 50u);
  ASSERT_EQ(replayed.size(), touches.size());
  for (size_t i = 0; i < touches.size(); ++i) {
    EXPECT_EQ(replayed[i].fingerId, touches[i].fingerId);
    EXPECT_EQ(replayed[i].phase, touches[i].phase);
    EXPECT_EQ(replayed[i].position, touches[i].position);
  }
}

TEST(DevToolsTest, TheGaugeShowsSharesOfAFrameAndHasAnEnd) {
  using Gauge = PerformanceViewer::Gauge;
  EXPECT_EQ(Gauge({0.04f}, 1).count, 1);
  EXPECT_EQ(Gauge({0.065f, 0.02f}, 1).count, 2);
  // Three shares of 0.9 make 2.7 frames, far more than the gauge has room for, so the count stops
  // at MAX.
  EXPECT_EQ(Gauge({0.9f, 0.9f, 0.9f}, 1).count, Gauge::MAX);
}

TEST(DevToolsTest, ReadoutsAreCutAfterTwoDecimals) {
  std::string text;
  // 0.0123456 seconds are 12.3456 milliseconds; rounding would give 12.35, cutting gives 12.34.
  // Each call appends to the text and hands it back, so the blank can be added at once.
  StringBuilderExtention::AddMsecFromSecond(text, 0.0123456f) += " ";
  StringBuilderExtention::AddMsecFromSecond(text, 2) += " ";
  StringBuilderExtention::AddMsecFromNanosec(text, 12'345'600) += " ";
  StringBuilderExtention::AddMByte(text, 1.5f);
  EXPECT_EQ(text, "12.34 2000.00 12.34 1.50");
}

TEST(DevToolsTest, TheLogCountsWhatIsSaidAgainAndForgetsTheOldest) {
  std::string told;
  engine::World world;
  // Set before the viewer is shown: the viewer listens in as well, but this handler must still get
  // every report.
  world.reportError = [&](std::string_view text) { told += text; };
  const LogViewer* viewer = LogViewer::Show(world.scene());
  // The second "a" raises its count and moves it behind "b". With "g" there would be seven
  // entries, so "b" is dropped as the oldest and "a" comes to stand in front.
  for (const char* text : {"a", "b", "a", "c", "d", "e", "f", "g"}) world.reportError(text);
  EXPECT_EQ(told, "abacdefg");
  ASSERT_EQ(viewer->logs().size(), 6u);
  EXPECT_EQ(viewer->logs().front().text, "a");
  EXPECT_EQ(viewer->logs().front().count, 2);
  EXPECT_EQ(viewer->logs().back().text, "g");

  world.executor().Run([&] {
    world.reportError("h");
    EXPECT_EQ(viewer->logs().back().text, "g") << "a job touches nothing of the scene";
  });
  // What a job reports is held back until the next step brings it into the list.
  world.Step(1, 1);
  EXPECT_EQ(viewer->logs().back().text, "h");
}

TEST(DevToolsTest, APlayerIsWrittenDownAndReadAgain) {
  engine::World world;
  ServerSaveData player;
  player.profile = std::make_shared<ProfileEntity>();
  player.profile->name = "Varo";
  // 5 is put in before 3 and must come out first, so the order of entry has to survive both the
  // dictionary and the file.
  for (const int32_t ID : {5, 3}) {
    auto item = std::make_shared<ItemEntity>(ID);
    item->num = ID * 2;
    player.itemDictionary[ID] = item;
  }
  player.teamDictionary[1] = std::make_shared<TeamEntity>(1);

  // A file from an earlier run would make the next check fail.
  MockSaveData::Delete();
  EXPECT_FALSE(MockSaveData::IsSaveData());
  MockSaveData written;
  // Twice, and each item stands there once.
  written.Set(player), written.Set(player);
  ASSERT_TRUE(written.Save());
  // A team without members is written with -1 in each of its six places.
  EXPECT_THAT(File::ReadText(MockSaveData::JSON_FILE_NAME, "files/"), HasSubstr(R"("memberIDs":[-1,-1,-1,-1,-1,-1])"));

  MockSaveData read;
  read.Load();
  EXPECT_EQ(read.gameParam.profile.name, "Varo");
  ASSERT_EQ(read.gameParam.itemList.size(), 2u);
  EXPECT_EQ(read.gameParam.itemList[0].ID, 5);
  EXPECT_EQ(read.gameParam.itemList[0].num, 10);

  // An older text may lack anything; one that is cut off changes nothing.
  File::WriteText(MockSaveData::JSON_FILE_NAME, "files/", R"({"profile":{"name":"Mi)");
  // The text breaks off inside a string, so reading fails as a whole and the name loaded before
  // stays.
  read.Load();
  EXPECT_EQ(read.gameParam.profile.name, "Varo");
  File::WriteText(MockSaveData::JSON_FILE_NAME, "files/", R"({"home":null})");
  // This text is complete, so it does replace the old values: what it lacks goes back to its
  // default, an empty list or -1.
  read.Load();
  EXPECT_TRUE(read.gameParam.itemList.empty());
  EXPECT_EQ(read.gameParam.profile.selectedEmblemID, -1);
}

TEST(DevToolsTest, AnUnknownToolIsAnsweredWithAllThereAre) {
  engine::World world;
  // An empty answer means that every tool in the list was started.
  EXPECT_EQ(DevTools().Start(world, "performance,shapes,log"), "");
  world.Step(2, 2);
  // A misspelt name and two values that do not fit are all answered with the list of tools.
  for (const char* wrong : {"shape", "taps=x", "log=2"}) EXPECT_THAT(DevTools().Start(world, wrong), HasSubstr("performance"));
}

}  // namespace
