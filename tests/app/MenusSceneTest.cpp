// Screens and dialogs by finger and back key, as a player uses them.
#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "framework/GameObjectManager.h"
#include "framework/StartingObject.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "scenes/Menus.h"
#include "scenes/Scenes.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

constexpr int NOTICE = 752, QUESTION = 650, NUMBER = 548, TROUBLE = 446, SCREEN = 344, TRAINING = 238;

class MenusSceneTest : public testing::Test {
 protected:
  MenusSceneTest() {
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
    FindTrialScene("menus")->build(world.scene());
    main = static_cast<TrialMain*>(Work().main.get());
    WaitFor([this] { return main->hall->CanMenuTouch(); });
  }

  template <class F>
  void WaitFor(F done) {
    for (int i = 0; i < 200 && !done(); ++i) world.Step(1, 1);
    EXPECT_TRUE(done());
  }
  /// In frames of the replay's own.
  void Play(const std::string& lines) {
    auto replay = engine::TouchReplay::Parse(lines);
    ASSERT_TRUE(replay.has_value());
    for (int64_t frame = 0; frame <= replay->lastFrame(); ++frame) {
      replay->Post(frame, world.touches());
      world.Step(1, 1);
    }
  }
  void Tap(int x, int y) {
    const std::string place = " " + std::to_string(x) + " " + std::to_string(y) + "\n";
    Play("6 0 began" + place + "7 0 stationary" + place + "9 0 ended" + place);
  }
  void Back() { Play("25 back\n"); }
  /// The dialog that is open, once it can be touched.
  Menu* Open(int y) {
    Tap(320, y);
    WaitFor([this] { return main->hall->GetNumChildMenus() == 1; });
    Menu* dialog = main->hall->child();
    WaitFor([dialog] { return dialog->CanMenuTouch(); });
    return dialog;
  }
  std::string Answer() {
    WaitFor([this] { return main->hall->GetNumChildMenus() == 0 && main->hall->CanMenuTouch(); });
    return main->hall->answer();
  }

  engine::World world;
  TrialMain* main;
};

}  // namespace

TEST_F(MenusSceneTest, DialogsAskAndAreAnswered) {
  Open(QUESTION);
  Tap(450, 427);
  EXPECT_EQ(Answer(), "We attack!");
  Open(QUESTION);
  Tap(320, QUESTION);
  EXPECT_EQ(main->hall->GetNumChildMenus(), 1) << "what lies behind cannot be touched";
  Back();
  EXPECT_EQ(Answer(), "We wait.");
  for (const int notice : {NOTICE, TROUBLE}) {
    Open(notice);
    Back();
    EXPECT_EQ(Answer(), "Thank you.");
  }
  Open(NUMBER);
  Back();
  EXPECT_EQ(Answer(), "So many: 7");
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
    Tap(x, y);
    for (int i = 0; i < 10; ++i) world.Step(1, 1);
  };
  press(195, 326);
  EXPECT_EQ(say(), "Only once.");
  press(445, 326);
  EXPECT_EQ(say(), "Greyed buttons answer, too.");
  press(195, 326);
  EXPECT_EQ(say(), "Greyed buttons answer, too.");
  press(450, 436);
  press(320, 216);
  press(450, 436);
  EXPECT_EQ(training->text("text_goals"), "1") << "locked";
  Back();
  EXPECT_EQ(Answer(), "Back again.");
}

TEST_F(MenusSceneTest, ASoftRestartLeavesNothingBehind) {
  Open(QUESTION);
  world.Step(1, 1);
  TaskManager::GetInstance()->ForceExitAll();
  world.Step(1, 1);
  EXPECT_EQ(TaskManager::GetInstance()->GetNumTasks(), 0);
  Graphic::GetInstance()->Reflesh(true);
  EXPECT_EQ(Graphic::GetInstance()->GetNumOfMenuSprites(), 0);
  EXPECT_EQ(Graphic::GetInstance()->GetNumOfCameras(), 0);

  RenewWork();
  world.scene().Find("StartingObjrect")->GetComponent<StartingObject>()->InitSystem();
  main = TaskManager::GetInstance()->Add(MakeTask<TrialMain>());
  WaitFor([this] { return main->hall->CanMenuTouch(); });
  Open(QUESTION);
  Tap(450, 427);
  EXPECT_EQ(Answer(), "We attack!");
}
