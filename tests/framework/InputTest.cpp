/*
 * Feeds touches, keys, typed text, permissions and notifications to the world and checks what the
 * game reads. Touches arrive with frames but are read in ticks, and the two need not alternate:
 * several frames may pass before a tick, or none. The fixture therefore drives them apart, Touch
 * posting an event, Frame letting it arrive and Tick reading it as the game would. Most touch
 * tests check that no beginning or end is lost or merged between two ticks.
 */
#include <gtest/gtest.h>

#include "engine/Camera.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "engine/Touch.h"
#include "framework/HwKeyboard.h"
#include "framework/Input.h"
#include "framework/Notification.h"
#include "framework/Permission.h"
#include "framework/SwKeyboard.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "ui/Swipe.h"

using namespace Orvane;
using engine::TouchPhase;
using Status = TouchPanel::TouchStatus;

namespace {

class InputTest : public testing::Test {
 protected:
  void SetUp() override {
    Object::SetSystemConfig(world.scene().Create("K4")->AddComponent<SystemConfig>());
    camera = world.scene().Create("camera(menu)")->AddComponent<engine::Camera>();
    camera->orthographic = true;
    // Half the drawing's height of 1136, so one unit in the view is one pixel, with the origin at
    // (320, 568) on the screen.
    camera->orthographicSize = 568;
    input = Input::GetInstance();
    for (auto& panel : input->touchPanels) panel->SetTargetCamera(camera);
  }

  void Touch(TouchPhase phase, float x = 320, float y = 500, int32_t finger = 0) {
    // Waits in the world's queue; panels notice it only after the next Frame.
    world.touches().Post({finger, phase, {x, y}});
  }
  void Frame() { world.Step(0, 1); }
  /// What the game sees in the next tick.
  Status Tick() {
    // The order matters: each panel works out its status, pinching is judged from all of them, and
    // only then are the used entries cleared. The first panel's status is the result.
    for (auto& panel : input->touchPanels) panel->AnalysisTouchStatus();
    input->UpdatePinching();
    for (auto& panel : input->touchPanels) panel->CleanupTouchStatusPool();
    return input->touchPanel()->GetTouchStatus();
  }

  // Declared before the world, so it exists when the world is built and outlives it.
  engine::NullDrawing drawing{640, 1136};
  engine::World world;
  engine::Camera* camera = nullptr;
  Input* input = nullptr;
};

}  // namespace

TEST_F(InputTest, ATickSeesWhatMatteredSinceTheLast) {
  Touch(TouchPhase::Began);
  Frame();
  // Posted but not followed by a frame, so the next tick still sees the beginning alone.
  Touch(TouchPhase::Moved, 330);
  EXPECT_EQ(Tick(), Status::Began);
  Frame();
  Frame();
  EXPECT_EQ(Tick(), Status::Moved) << "a moved and a resting frame";
  EXPECT_EQ(input->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen).x, 330);
  // The middle of the screen is the view's origin: 330 - 320 is 10 and 500 - 568 is -68.
  EXPECT_EQ(input->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View), (engine::Vector3{10, -68, 0}));
  // Pausing takes the touch away even if play goes on at once, and the game sees it canceled
  // rather than ended.
  world.SetPaused(true);
  world.SetPaused(false);
  EXPECT_EQ(Tick(), Status::Canceled);
}

TEST_F(InputTest, WhateverBeginsBetweenTwoTicksEndsToo) {
  using enum TouchPhase;
  struct Event {
    TouchPhase phase;
    float x;
  };
  const auto happen = [this](std::initializer_list<Event> events) {
    // The comma puts both calls into the loop, so each event gets a frame of its own.
    for (const Event& event : events) Touch(event.phase, event.x), Frame();
  };
  const auto sees = [this](Status status, float x, float began) {
    const TouchPanel& panel = *input->touchPanel();
    EXPECT_EQ(Tick(), status) << x;
    EXPECT_EQ(panel.GetTouchPosition(TouchPanel::PositionType::Screen).x, x);
    EXPECT_EQ(panel.GetBeganTouchPosition(TouchPanel::PositionType::Screen).x, began);
  };
  // Six events wait for one tick. Each tick then takes one beginning or end in order, while the
  // short move to 240 goes under in the end at 250.
  happen({{Began, 200}, {Moved, 240}, {Ended, 250}, {Began, 400}, {Ended, 400}, {Began, 300}});
  sees(Status::Began, 200, 200);
  sees(Status::Ended, 250, 200);
  sees(Status::Began, 400, 400);
  // A frame without news must not push anything between the waiting events.
  Frame();
  sees(Status::Ended, 400, 400);
  sees(Status::Began, 300, 300);
  // One thumb goes as the other comes.
  happen({{Ended, 300}, {Began, 500}});
  sees(Status::Ended, 300, 300);
  sees(Status::Began, 500, 500);
  // Nothing is left waiting, so the finger now rests.
  sees(Status::Stationary, 500, 500);
  happen({{Ended, 500}});
  Tick();

  // A lesson that takes the screen away in the midst of it lets nothing begin any more.
  happen({{Began, 200}, {Ended, 200}, {Began, 400}});
  // The steps of Tick are written out here so that the panel can be disabled in the middle of one.
  // The touch already begun still gets its end, but the one waiting at 400 is dropped.
  input->touchPanel()->AnalysisTouchStatus();
  input->touchPanel()->Disable();
  input->touchPanel()->CleanupTouchStatusPool();
  Frame();
  EXPECT_EQ(Tick(), Status::Ended);
  EXPECT_EQ(Tick(), Status::None);
}

TEST_F(InputTest, AFlickBetweenTwoTicksIsSeenToMove) {
  // The shorter way ends without a move being shown. The longer one gets a tick of Moved before
  // its end, so that a quick flick is not taken for a tap.
  for (const float way : {24.0f, 100.0f}) {
    Touch(TouchPhase::Began, 200);
    Frame();
    Tick();
    for (const TouchPhase phase : {TouchPhase::Moved, TouchPhase::Ended}) Touch(phase, 200 + way), Frame();
    if (way > 60) {
      EXPECT_EQ(Tick(), Status::Moved);
    }
    EXPECT_EQ(Tick(), Status::Ended) << way;
    Frame();
    Tick();
  }
  // Or it has gone all the way in the tick in which it came.
  for (const auto& [phase, x] : {std::pair{TouchPhase::Began, 200.0f}, {TouchPhase::Moved, 300.0f}}) Touch(phase, x), Frame();
  // The tick tells only of the beginning, so the way of 100 is still owed to the game and comes as
  // Moved before the end.
  EXPECT_EQ(Tick(), Status::Began);
  Touch(TouchPhase::Ended, 300);
  Frame();
  EXPECT_EQ(Tick(), Status::Moved);
  EXPECT_EQ(Tick(), Status::Ended);
  Frame();
  Tick();
  // One that takes its place at once does not pull.
  Touch(TouchPhase::Began, 200), Touch(TouchPhase::Began, 500, 500, 1);
  Frame();
  Tick();
  for (const TouchPhase phase : {TouchPhase::Moved, TouchPhase::Ended}) Touch(phase, 300), Frame();
  Frame();
  // The second finger is already down, so the first ends without a Moved although it went 100
  // pixels, and the position is its own, not the other's.
  EXPECT_EQ(Tick(), Status::Ended);
  EXPECT_EQ(input->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen).x, 300);
}

TEST_F(InputTest, TouchesNeitherBeginNorEndAtTheEdge) {
  const struct {
    float x, y;
    // A touch that starts too near the edge is never seen to begin: it shows as Moved, and lifting
    // it there shows as Canceled. At the bottom, 19 is too near and 21 is not.
    Status began, ended;
  } cases[] = {{320, 19, Status::Moved, Status::Canceled},
               {320, 21, Status::Began, Status::Ended},
               {4, 500, Status::Moved, Status::Canceled},
               {634, 1130, Status::Began, Status::Ended}};
  for (const auto& c : cases) {
    Touch(TouchPhase::Began, c.x, c.y);
    Frame();
    EXPECT_EQ(Tick(), c.began) << c.x << ", " << c.y;
    Touch(TouchPhase::Ended, c.x, c.y);
    Frame();
    EXPECT_EQ(Tick(), c.ended) << c.x << ", " << c.y;
    Frame();
    Tick();
  }
}

TEST_F(InputTest, TwoQuickTapsAreADoubleTouch) {
  // The number counts frames from one beginning to the next. From 2 to 9 make a double touch and
  // 10 is too late; with 1 there is no room for a release, so only one touch is made.
  for (const auto& [framesBetween, isDouble] : {std::pair(1, false), {2, true}, {9, true}, {10, false}}) {
    TouchPanel& panel = *input->touchPanel();
    // Idle frames and a fresh panel keep the taps of the previous round from pairing with this
    // one.
    for (int i = 0; i < 20; i++) Frame();
    panel.InitParam(0);
    Touch(TouchPhase::Began);
    Frame();
    Tick();
    if (framesBetween > 1) {
      Touch(TouchPhase::Ended);
      // Together with the frame of the second beginning this makes exactly framesBetween frames.
      for (int i = 1; i < framesBetween; i++) Frame(), Tick();
      Touch(TouchPhase::Began);
      Frame();
      Tick();
      EXPECT_EQ(panel.IsDoubleTouched(), isDouble) << framesBetween;
      // The double touch may be reported in one tick only, or the game would act on it twice.
      Tick();
      EXPECT_FALSE(panel.IsDoubleTouched()) << "a tick without a frame";
    }
    Touch(TouchPhase::Ended);
    Frame();
    Tick();
    EXPECT_FALSE(panel.IsDoubleTouched());
  }
}

TEST_F(InputTest, ADoubleTouchIsSeenAtEveryFrameRateAndSpeed) {
  const auto wait = [this](float seconds, int framesPerSecond) {
    // Adding a half rounds to the nearest frame: 0.1 seconds are 2 frames at 20 a second and 14 at
    // 144.
    for (int i = 0, frames = static_cast<int>(seconds * static_cast<float>(framesPerSecond) + 0.5f); i < frames; ++i)
      world.RunFrame(1.0f / static_cast<float>(framesPerSecond));
  };
  struct Counter final : Task {
    // Adds one for each update that sees a double touch, so a miss and a repeat both spoil the
    // count.
    void OnUpdate() override { touches += input()->touchPanel()->IsDoubleTouched(); }
    int touches = 0;
  };
  const auto* counter = TaskManager::GetInstance()->Add(MakeTask<Counter>());
  int expected = 0;
  for (const int framesPerSecond : {20, 30, 60, 144})
    for (const float timeScale : {1.0f, 3.0f}) {
      world.clock().timeScale = timeScale;
      // A second of rest parts this pair from the one before. The two taps begin 0.2 seconds
      // apart, whatever the rate or the speed of the game.
      wait(1, framesPerSecond);
      for (int tap = 0; tap < 2; ++tap) {
        Touch(TouchPhase::Began);
        wait(0.1f, framesPerSecond);
        Touch(TouchPhase::Ended);
        wait(0.1f, framesPerSecond);
      }
      EXPECT_EQ(counter->touches, ++expected) << framesPerSecond << " frames, speed " << timeScale;
    }
}

TEST_F(InputTest, TwoFingersPinch) {
  Touch(TouchPhase::Began, 200, 500, 0);
  Touch(TouchPhase::Began, 300, 500, 1);
  Frame();
  Tick();
  EXPECT_FALSE(input->IsPinching());
  Touch(TouchPhase::Moved, 400, 500, 1);
  Frame();
  Tick();
  EXPECT_TRUE(input->IsPinching());
  // The fingers were 100 apart and are now 200, so this is the growth, not the distance itself.
  EXPECT_EQ(input->GetPinchDistance(), 100);
  Touch(TouchPhase::Ended, 400, 500, 1);
  Frame();
  Tick();
  Frame();
  Tick();
  EXPECT_FALSE(input->IsPinching());
}

TEST_F(InputTest, TheOtherThumbTurnsNoPage) {
  Swipe swipe;
  const auto position = [this] { return input->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View); };
  Touch(TouchPhase::Began, 400, 500, 0);
  Frame();
  Tick();
  swipe.Begin(position(), true);
  // The second finger comes in the same frame in which the first goes, 300 pixels away. Taken as
  // one movement, that would turn the page, so the drag has to stay at 0 in each tick.
  Touch(TouchPhase::Began, 100, 500, 1);
  Touch(TouchPhase::Ended, 400, 500, 0);
  for (int32_t i = 0; i < 3; ++i) {
    Frame();
    Tick();
    EXPECT_EQ(swipe.Drag(position(), 200), 0);
  }
}

TEST_F(InputTest, TheProgramMovesAFingerOfItsOwn) {
  TouchPanel& panel = *input->touchPanel();
  Frame();
  panel.SetControlMode(TouchPanel::ControlMode::Auto);
  // Auto positions count from the middle of the screen, so the (200, 50) reached below is (520,
  // 618) in pixels.
  panel.SetTouchPositionOfAutoControl(100, 0);
  EXPECT_EQ(Tick(), Status::Began) << "without a frame in between";
  panel.MoveTouchPositionOfAutoControl(200, 50, 2, Interpolation::Mode::Linear, Interpolation::LoopType::None, 0);
  // No frame has passed since the move was ordered, so the finger still rests. After two frames
  // the move shows in two ticks and is then over.
  EXPECT_EQ(Tick(), Status::Stationary);
  Frame();
  Frame();
  EXPECT_EQ(Tick(), Status::Moved);
  EXPECT_EQ(Tick(), Status::Moved);
  EXPECT_FALSE(panel.IsTouchPositionMovingOfAutoControl());
  EXPECT_EQ(Tick(), Status::Stationary);
  EXPECT_EQ(panel.GetTouchPosition(TouchPanel::PositionType::Screen), (engine::Vector3{520, 618, 0}));
  // Lifting gives a proper end at the last position, and not at the origin, before the panel falls
  // silent.
  panel.ResetTouchPositionOfAutoControl();
  EXPECT_EQ(Tick(), Status::Ended);
  EXPECT_EQ(panel.GetTouchPosition(TouchPanel::PositionType::Screen), (engine::Vector3{520, 618, 0})) << "lifted where it was";
  EXPECT_EQ(Tick(), Status::None);
}

TEST_F(InputTest, TheKeyboardsTextIsCutToItsLimit) {
  SwKeyboard& keyboard = *input->swKeyboard;
  engine::Device::Current().typed = "シュート\r\n王子";
  std::string told;
  keyboard.AddEventCallback(nullptr, [&](const std::string& text) { told = text; });
  keyboard.Open("", 5);
  EXPECT_TRUE(keyboard.IsOpen());
  for (int i = 0; i < 3; i++) Frame();
  EXPECT_FALSE(keyboard.IsOpen());
  // Line breaks are taken out before cutting, and the limit counts characters, not bytes: four
  // kana and one more make 5. The callback gets the same text.
  EXPECT_EQ(keyboard.GetText(), "シュート王");
  EXPECT_EQ(told, keyboard.GetText());
}

TEST_F(InputTest, ScreensShowANameWhileItGrows) {
  SwKeyboard& keyboard = *input->swKeyboard;
  // With this set, the keyboard stays open and its text can be followed frame by frame. It is cut
  // to 4 on the way, so "Kaito" reads "Kait".
  engine::Device::Current().hasKeys = true;
  keyboard.Open("", 4);
  for (const char* text : {"K", "Ka", "Kaito"}) {
    engine::Device::Current().keyboard()->text = text;
    Frame();
    EXPECT_EQ(keyboard.GetText(), std::string(text).substr(0, 4));
    EXPECT_TRUE(keyboard.IsOpen());
  }
}

TEST_F(InputTest, TheKeypadCountsAsTheMainRow) {
  HwKeyboard& keys = *input->hwKeyboard;
  // A reference into the world's state, so setting it presses or lifts the key for the next frame.
  bool& held = world.State<engine::Keys>().held[static_cast<size_t>(engine::Key::Keypad5)];
  held = true;
  Frame();
  // Down and up each belong to the frame of the change; in between, the key counts only as
  // pressed.
  EXPECT_TRUE(keys.IsKeyDown(HwKeyboard::KEY_5));
  Frame();
  EXPECT_TRUE(keys.IsKeyPress(HwKeyboard::KEY_5) && !keys.IsKeyDown(HwKeyboard::KEY_5));
  held = false;
  Frame();
  EXPECT_TRUE(keys.IsKeyUp(HwKeyboard::KEY_5));
}

TEST_F(InputTest, ThePlayersLeaveComesAfterThePause) {
  // A permission granted in an earlier run is kept as a file, which would spoil the refusal
  // expected first.
  engine::Files::Delete(engine::Files::PersistentFolder() + "/allowed." + Permission::PERMISSION_WRITE_EXTERNAL_STORAGE);
  Permission& permission = *Permission::GetInstance();
  std::vector<Permission::RequestState> answers;
  const auto ask = [&] {
    permission.RequestCameraRollPermission([&](Permission::RequestState state) { answers.push_back(state); });
    // The answer comes some frames after the request, not from within the call.
    for (int i = 0; i < 3; i++) Frame();
  };
  engine::Device::Current().grantsPermissions = false;
  ask();
  EXPECT_TRUE(permission.ShouldShowRequestCameraRollPermission());
  engine::Device::Current().grantsPermissions = true;
  ask();
  // Asking for what is already granted must still call back with success.
  ask();
  using enum Permission::RequestState;
  EXPECT_EQ(answers, (std::vector{Failed, Success, Success}));
}

TEST_F(InputTest, NotificationsKeepTheirSlotUntilTheyCome) {
  Notification& notification = *Notification::GetInstance();
  // Before Setup nothing is posted, although the answer 0 looks like a slot.
  EXPECT_EQ(notification.Post("unseen", 10), 0);
  EXPECT_EQ(notification.Count(), 0) << "switched off";
  notification.Setup();
  EXPECT_EQ(notification.Post("late", -1), -1);
  // Slots fill from 0 upwards. Only the one at 5 is due soon, and when all are taken the next Post
  // gives -1.
  for (int i = 0; i < Notification::POST_MAX; i++) EXPECT_EQ(notification.Post("note", i == 5 ? 10 : 20'000'000), i);
  EXPECT_EQ(notification.Post("one too many", 10), -1);
  // Beyond the due time of slot 5 but short of the others, so that slot alone becomes free again.
  world.virtualClock()->Advance(11'000'000);
  EXPECT_EQ(notification.GetEmptyIndex(), 5);
  notification.CancelAll();
  // The date given to Post is measured from this moment, not from the world's clock.
  notification.SetNowTime(2021, 3, 1, 12, 0, 0);
  EXPECT_EQ(notification.Post("in a minute", 2021, 3, 1, 12, 1, 0, Notification::IntervalType::None, "Bell"), 0);
  const auto& note = engine::Device::Current().notifications[0];
  // The sound's name is put into small letters.
  EXPECT_EQ(note.sound, "bell");
  // One minute in ticks of 100 nanoseconds.
  EXPECT_EQ(note.dueUtcTicks - world.clock().utcTicks(), 600'000'000);
}
