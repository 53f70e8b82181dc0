// Screens and dialogs by finger and back key, as a player uses them.
#include "engine/Scene.h"
#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "scenes/Menus.h"
#include "scenes/Scenes.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

/// In pixels of the screen.
struct Spot {
  int x, y;
};
// The buttons stand in two columns, so the spots of one row share their y: NOTICE and QUESTION are
// both at 738. A change to the layout of the scene means changing these numbers too.
constexpr int LEFT = 185, RIGHT = 455;
constexpr Spot NOTICE{LEFT, 738}, QUESTION{RIGHT, 738}, TOP_NOTICE{LEFT, 630}, TOP_QUESTION{RIGHT, 630}, TROUBLE{LEFT, 522},
    NETWORK{RIGHT, 522}, NUMBER{LEFT, 414}, PART{RIGHT, 414}, SCREEN{LEFT, 278}, TRAINING{RIGHT, 278};
/// On a dialog that asks.
constexpr Spot YES{450, 427};

/// Without the layouts that are kept to be copied.
size_t CountObjects(std::span<engine::SceneObject* const> objects) {
  // Counts the objects given and then, by recursion, all that hang below them. One root with two
  // childless children gives 1 + 2 = 3. An empty span gives 0, which ends the recursion.
  size_t count = objects.size();
  for (const engine::SceneObject* object : objects) count += CountObjects(object->children());
  return count;
}

class MenusSceneTest : public testing::Test {
 protected:
  MenusSceneTest() {
    // Set before the scene is built, so that an error while building fails the test as well.
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
    FindTrialScene("menus")->build(world.scene());
    WaitForHall();
  }

  // Fetches main anew each time, because after ForceExitAll() the old pointer must not be used.
  // The hall is ready only once it takes touches, which comes after main exists.
  void WaitForHall() {
    WaitFor([] { return Work().main != nullptr; });
    main = static_cast<TrialMain*>(Work().main.get());
    WaitFor([this] { return main->hall->CanMenuTouch(); });
  }

  template <class F>
  void WaitFor(F done) {
    // The condition is checked before each step, so one that already holds costs no frame. After
    // 200 steps the wait gives up and the test fails but goes on. As done() is asked once more at
    // the end, it must be repeatable.
    for (int i = 0; i < 200 && !done(); ++i) world.Step(1, 1);
    EXPECT_TRUE(done());
  }
  /// In frames of the replay's own.
  void Play(const std::string& lines) {
    auto replay = engine::TouchReplay::Parse(lines);
    ASSERT_TRUE(replay.has_value());
    // Frames count from 0 in each call, and the last one is included because it has an event of
    // its own. Touches are posted before the step that is to see them. A Tap(), whose last line is
    // for frame 9, thus takes ten steps.
    for (int64_t frame = 0; frame <= replay->lastFrame(); ++frame) {
      replay->Post(frame, world.touches());
      world.Step(1, 1);
    }
  }
  void Tap(Spot spot) {
    const std::string place = " " + std::to_string(spot.x) + " " + std::to_string(spot.y) + "\n";
    Play("6 0 began" + place + "7 0 stationary" + place + "9 0 ended" + place);
  }
  void Back() { Play("25 back\n"); }
  /// The dialog that is open, once it can be touched.
  Menu* Open(Spot spot) {
    // Expects that nothing is open over the hall yet, since it waits for exactly one child. This
    // serves for whole screens too, as they are also children of the hall.
    Tap(spot);
    WaitFor([this] { return main->hall->GetNumChildMenus() == 1; });
    Menu* dialog = main->hall->child();
    WaitFor([dialog] { return dialog->CanMenuTouch(); });
    return dialog;
  }
  std::string Answer() {
    // To be called after something that closes the dialog. The answer is read only when the child
    // is gone and the hall can be touched again.
    WaitFor([this] { return main->hall->GetNumChildMenus() == 0 && main->hall->CanMenuTouch(); });
    return main->hall->answer();
  }

  engine::World world;
  // Borrowed from Work(), and valid until the tasks are forced to exit. WaitForHall() sets it.
  TrialMain* main;
};

}  // namespace

TEST_F(MenusSceneTest, DialogsAskAndAreAnswered) {
  for (const Spot question : {QUESTION, TOP_QUESTION, NETWORK}) {
    Open(question);
    // The same spot again, now covered by the dialog: a tap that got through would change the
    // count of children.
    Tap(question);
    EXPECT_EQ(main->hall->GetNumChildMenus(), 1) << "what lies behind cannot be touched";
    Tap(YES);
    EXPECT_EQ(Answer(), "Yes!");
    // The back key has to count as a refusal, so each question is asked a second time.
    Open(question);
    Back();
    EXPECT_EQ(Answer(), "No!");
  }
  for (const Spot notice : {NOTICE, TOP_NOTICE, TROUBLE}) {
    Open(notice);
    Back();
    EXPECT_EQ(Answer(), "Thank you.");
  }
  // Nothing is changed in these two dialogs, so the back key hands over the numbers they opened
  // with.
  Open(NUMBER);
  Back();
  EXPECT_EQ(Answer(), "So many: 7");
  Open(PART);
  Back();
  EXPECT_EQ(Answer(), "So many: 1");
}

TEST_F(MenusSceneTest, ScreensOpenOverScreens) {
  Menu* showers = Open(SCREEN);
  WaitFor([] { return Work().footer->IsOpened(Footer::Button::Back); });
  EXPECT_TRUE(showers->IsOpened());
  Back();
  EXPECT_EQ(Answer(), "Back again.");
  WaitFor([] { return Work().footer->IsClosed(); });
}

TEST_F(MenusSceneTest, AButtonOfOneUseAndALockForTheRest) {
  const auto* training = static_cast<TrialScreen*>(Open(TRAINING));
  const auto say = [training] { return training->text("text_answer"); };
  const auto press = [this](int x, int y) {
    Tap({x, y});
    for (int i = 0; i < 10; ++i) world.Step(1, 1);
  };
  // The first button answers once. The other one then overwrites the text, so if the first still
  // answered to its second press, "Only once." would stand there again.
  press(195, 326);
  EXPECT_EQ(say(), "Only once.");
  press(445, 326);
  EXPECT_EQ(say(), "Greyed buttons answer, too.");
  press(195, 326);
  EXPECT_EQ(say(), "Greyed buttons answer, too.");
  // The first press here counts one goal, the button at 320, 216 locks, and the last press must
  // add nothing: 1, not 2.
  press(450, 436);
  press(320, 216);
  press(450, 436);
  EXPECT_EQ(training->text("text_goals"), "1") << "locked";
  Back();
  EXPECT_EQ(Answer(), "Back again.");
}

TEST_F(MenusSceneTest, TheGameWaitsForThePictureThatThePlatformShowsFirst) {
  // Has to be false before the tasks exit, or the new start would not find anything to wait for.
  world.splashFinished = false;
  TaskManager::GetInstance()->ForceExitAll();
  world.Step(10, 10);
  EXPECT_EQ(Work().main, nullptr);
  world.splashFinished = true;
  WaitForHall();
}

TEST_F(MenusSceneTest, ASoftRestartLeavesNothingBehind) {
  Graphic* graphic = Graphic::GetInstance();
  // Measured while only the hall is open. Each round below comes back to this state before it
  // counts again.
  const size_t objects = CountObjects(world.scene().roots());
  const int32_t sprites = graphic->GetNumOfMenuSprites(), cameras = graphic->GetNumOfCameras();
  // Moments at which the restart strikes: a dialog ready for touches, one just tapped for and not
  // waited for, an open screen, a locked screen just told to go back, and a finger that is still
  // down.
  const std::function<void()> middles[]{
      [this] { Open(QUESTION); },
      [this] { Tap(TOP_QUESTION); },
      [this] { Open(SCREEN); },
      [this] { Open(TRAINING), Tap({320, 216}), Back(); },
      [this] { Open(TRAINING), Play("0 0 began 450 436\n"); }};
  for (const auto& middle : middles) {
    middle();
    TaskManager::GetInstance()->ForceExitAll();
    // The tasks must be gone after this one step, before WaitForHall() lets the game build itself
    // up again.
    world.Step(1, 0);
    EXPECT_EQ(TaskManager::GetInstance()->GetNumTasks(), 0);
    WaitForHall();
    world.Step(2, 2);
    EXPECT_EQ(CountObjects(world.scene().roots()), objects);
    EXPECT_EQ(graphic->GetNumOfMenuSprites(), sprites);
    EXPECT_EQ(graphic->GetNumOfCameras(), cameras);
    // Lifts the finger that the last of the middles leaves down, so that the taps that follow
    // start with none on the screen.
    Play("0 0 ended 450 436\n");
    // Equal counts do not show that the game still works, so a question is asked and answered
    // after each restart.
    Open(QUESTION);
    Tap(YES);
    EXPECT_EQ(Answer(), "Yes!");
  }
}
