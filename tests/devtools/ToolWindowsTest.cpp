/*
 * Works the tool windows as a finger would, with touches sent to where a label stands on the
 * screen. FindButton looks a label up by its text, PlaceOf turns its position into an offset from
 * the camera, and Touch turns that into pixels and steps one tick. Since labels change with the
 * state of a tool, finding or missing one is also how the tests read that state. The last test
 * runs an HTTP server in place of the issue tracker.
 */
#include "../HttpServer.h"
#include "../ui/MenuFixture.h"
#include "devtools/DebugTapper.h"
#include "devtools/DebugTextViewer.h"
#include "devtools/LogViewer.h"
#include "devtools/PerformanceViewer.h"
#include "devtools/Redmine.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Overlay.h"

#include <gmock/gmock.h>

using engine::Overlay;
using engine::TouchPhase;
using engine::Vector2;
using testing::HasSubstr;
using testing::Not;

namespace {

struct ToolWindowsTest : MenuTest {
  /// From the middle of the screen, on the scale of the overlays.
  void Touch(TouchPhase phase, Vector2 point) {
    const engine::Rect pixels = world.scene().FindComponent<engine::Camera>()->pixelRect();
    // Both axes are scaled by the height alone. On a screen twice as high as the overlay scale, an
    // offset of 40 becomes 80 pixels from the middle.
    world.touches().Post({0, phase, Vector2{pixels.width, pixels.height} * 0.5f + point * (pixels.height / Overlay::HEIGHT)});
    world.Step(1, 1);
  }
  void Click(Vector2 point) { Touch(TouchPhase::Began, point), Touch(TouchPhase::Ended, point); }
  static Vector2 PlaceOf(const engine::SceneObject* part) {
    const engine::Vector3 place = part->position() - part->GetComponentInParent<engine::Camera>()->sceneObject()->position();
    return {place.x, place.y};
  }
  // Matches the whole text and gives null if no graphic shows it, so a label must be on screen
  // before it is clicked.
  engine::SceneObject* FindButton(std::string_view label) {
    std::vector<engine::TextGraphic*> texts;
    world.scene().CollectAll(texts);
    const auto found = std::ranges::find(texts, label, &engine::TextGraphic::text);
    return found != texts.end() ? (*found)->sceneObject() : nullptr;
  }
  void Click(std::string_view label) { Click(PlaceOf(FindButton(label))); }
};

TEST_F(ToolWindowsTest, AWindowFollowsTheFingerThatRestsOnIt) {
  const auto* viewer = PerformanceViewer::Show(world.scene());
  world.Step(1, 1);
  const engine::SceneObject* window = viewer->sceneObject()->children()[0];
  const Vector2 before = PlaceOf(window);
  // Puts the finger down, rests it for the given number of ticks and only then moves it. Two ticks
  // of rest are too few to take hold of the window, twelve are enough.
  const auto drag = [&](int32_t frames) {
    Touch(TouchPhase::Began, PlaceOf(window));
    world.Step(frames, frames);
    const Vector2 to = PlaceOf(window) + Vector2{40, -100};
    Touch(TouchPhase::Moved, to), Touch(TouchPhase::Ended, to);
  };
  drag(2);
  EXPECT_EQ(PlaceOf(window), before) << "a short touch moves nothing";
  drag(12);
  EXPECT_LT((PlaceOf(window) - before - Vector2{40, -100}).Length(), 2);

  EXPECT_NE(FindButton("00'00''000"), nullptr);
  // After the stop the time reached stays on show, so the zero label is gone. The reset brings it
  // back, and thirty more ticks must not set it running.
  Click("start");
  world.Step(30, 30);
  Click("stop");
  EXPECT_EQ(FindButton("00'00''000"), nullptr);
  Click("reset");
  world.Step(30, 30);
  EXPECT_NE(FindButton("00'00''000"), nullptr);
}

TEST_F(ToolWindowsTest, TheTapperKnowsWhatControlsHaveTaken) {
  auto* tapper = world.scene().Create("taps")->AddComponent<DebugTapper>();
  tapper->tapCount = 0;
  // A click leaves three entries: Down, Up and Click. With room for two, Down is dropped and Up
  // becomes the first.
  tapper->logSize = 2;
  tapper->autoStartEnabled = true;
  engine::SceneObject* window = Overlay::Add(world.scene(), "tool", 1);
  window->SetActive(true);
  DebugButton::Add(window, {}, {100, 50}, "Kick", [] {});
  world.Step(1, 1);
  Click("Kick");
  EXPECT_THAT(tapper->LogText(), HasSubstr("\tClick\t"));
  EXPECT_THAT(tapper->LogText(), Not(HasSubstr("\tDown\t"))) << "the oldest goes";
  ASSERT_EQ(tapper->LogItems().size(), 2u);
  EXPECT_EQ(tapper->LogItems()[0].type, DebugTapper::EventType::Up);

  // A tool over the whole screen is in the way of every random touch.
  DebugButton::Add(window, {}, {4000, 4000}, "Wall", [] { ADD_FAILURE(); });
  std::ostringstream log;
  DebugTapper::Show(world.scene(), 7, log);
  world.Step(60, 60);
  EXPECT_EQ(log.str(), "");
}

TEST_F(ToolWindowsTest, AReportIsFiledByWhoHasSignedInOnce) {
  // The server reads this by reference, so a change further down makes it refuse the key it gave
  // out earlier.
  std::string key = "secret key";
  // Signing in hands out the key. Any other request is accepted only if its headers carry the key
  // that holds at that moment.
  HttpServer tracker([&](const HttpServer::Request& request) -> HttpServer::Reply {
    if (request.path == "/users/current.json") return {.body = R"({"user": {"id": 3, "api_key": ")" + key + R"("}})"};
    return {.status = request.headers.find(key) != std::string::npos ? 201 : 401};
  });
  RedmineSetting::Instance() = {{}, tracker.Url(""), 12};
  engine::Device::Current().hasKeys = true;
  world.reportError = [](std::string_view) {};
  LogViewer::Show(world.scene());
  // Reports a text, presses send and steps until the sending label is gone, answering each
  // keyboard that opens with "varo". True means that the send button is back; an error leaves
  // another label there and gives false.
  const auto report = [&](std::string_view text) {
    world.reportError(text);
    world.Step(1, 1);
    Click("送信");
    while (FindButton("送信中・・・") != nullptr) {
      if (const auto& keyboard = engine::Device::Current().keyboard(); keyboard && keyboard->visible) {
        // Keys write behind what stands there.
        keyboard->text += "varo";
        keyboard->visible = false;
      }
      world.Step(1, 1);
    }
    return FindButton("送信") != nullptr;
  };
  EXPECT_TRUE(report("the ball is flat"));
  EXPECT_TRUE(report("the goal is open"));
  // One request to sign in and one for each report.
  ASSERT_EQ(tracker.requests().size(), 3u) << "the key is asked for once";
  // The Base64 part is "varo:varo", the two answers typed on the keyboard.
  EXPECT_THAT(tracker.requests()[0].headers, HasSubstr("Authorization: Basic dmFybzp2YXJv\r\n"));
  EXPECT_THAT(tracker.requests()[1].body,
              testing::AllOf(HasSubstr(R"("project_id":12)"), HasSubstr(R"("subject":"the ball is flat")")));

  key = "another key";
  world.reportError("the lights are out");
  Click("送信");
  // The key kept from before is now answered with 401, which must end in the error label.
  EXPECT_TRUE(StepUntil([&] { return FindButton("通信エラー") != nullptr; }));
}

}  // namespace
