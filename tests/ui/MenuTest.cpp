/*
 * Checks the life of a menu: loading, opening and closing by groups, its children, timers, locks,
 * and the base sprite it shares with other menus. Most tests take an open TestMenu, act on it,
 * step the world and compare the notes, whose order is part of what is checked. Others let `react`
 * call back into the menu from inside a hook, or end menus while others still depend on them. The
 * base is shared through Work(), so those tests read its flags and layer there.
 */
#include "MenuFixture.h"
#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "ui/Dialog.h"
#include "ui/FadeBase.h"
#include "ui/SubScreen.h"

using Notes = std::vector<std::string>;

void TestMenu::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

TEST_F(MenuTest, GroupsOpenAndCloseWithTheirAnimations) {
  TestMenu* menu = Add<TestMenu>();
  EXPECT_TRUE(menu->IsLoading());
  ASSERT_TRUE(StepUntil([menu] { return menu->sprite != nullptr; }));
  EXPECT_EQ(menu->Take(), Notes{"set"});
  EXPECT_TRUE(menu->IsClosed());

  int called = 0;
  menu->Open([&called] { ++called; });
  EXPECT_EQ(menu->Take(), Notes{"open"}) << "at once";
  EXPECT_FALSE(menu->IsOpened());
  ASSERT_TRUE(StepUntil([menu] { return menu->IsOpened(); }));
  // Both notes come in the same step, the group's own before the one for all groups, and the
  // callback has run by then.
  EXPECT_EQ(menu->Take(), (Notes{"opened", "allOpened"}));
  EXPECT_EQ(called, 1);

  // A close that waits for its turn, one that is cut short by an opening, and the last.
  menu->Close(0, 3);
  world.Step(3, 3);
  EXPECT_EQ(menu->Take(), Notes());
  world.Step(1, 1);
  EXPECT_EQ(menu->Take(), Notes{"close"});
  menu->Open();
  // The opening first ends the close that is under way, so each "close" has its "closed". No
  // "allClosed" follows, as the group opens again at once.
  EXPECT_EQ(menu->Take(), (Notes{"closed", "open"}));
  ASSERT_TRUE(StepUntil([menu] { return menu->IsOpened(); }));
  menu->Take();
  menu->Close();
  ASSERT_TRUE(StepUntil([menu] { return menu->IsClosed(); }));
  EXPECT_EQ(menu->Take(), (Notes{"close", "closed", "allClosed"}));
  EXPECT_FALSE(menu->IsAnimated());
}

TEST_F(MenuTest, ScreensWaitForTheTablesTheyShow) {
  Data::CreateInstance();
  Data::SetOwner(main);
  Data::LoadGroupOfImportant();
  TestMenu* menu = Add<TestMenu>();
  // This lifts the wait for resources only. The sprite must still not be set before the tables
  // have been loaded.
  menu->DisableWaitUntilAllResourcesLoaded();
  ASSERT_TRUE(StepUntil([menu] { return menu->sprite != nullptr; }));
  EXPECT_FALSE(Data::IsLoading());
}

TEST_F(MenuTest, HooksMayCloseAndReplaceTheirOwnGroup) {
  TestMenu* menu = AddOpenMenu();
  // The menu closes again from inside its own opened hook, while the opening is just being
  // reported.
  menu->react = [menu](std::string_view note) {
    if (note == "opened") menu->Close();
  };
  menu->Close();
  ASSERT_TRUE(StepUntil([menu] { return menu->IsClosed(); }));
  menu->Open();
  ASSERT_TRUE(StepUntil([menu] { return menu->IsClosed() && !menu->IsAnimated(); }));
  menu->react = [menu](std::string_view note) {
    // Sets up the group anew while its own close is still being reported. Nothing of the old close
    // or opening may pass to the new group.
    if (note == "closed") menu->OnMenuSpriteSet();
  };
  menu->Open();
  menu->Close();
  ASSERT_TRUE(StepUntil([menu] { return menu->IsClosed(); }));
  menu->Take();
  // Long enough for a leftover animation or event to show itself in the notes.
  world.Step(60, 60);
  EXPECT_EQ(menu->Take(), Notes()) << "the new group waits to be asked";
  EXPECT_FALSE(menu->IsOpened(0));
  menu->react = nullptr;
  menu->Open();
  EXPECT_TRUE(StepUntil([menu] { return menu->IsOpened(); }));
}

TEST_F(MenuTest, ChildrenReportToTheirParent) {
  TestMenu* menu = AddOpenMenu();
  TestMenu* child = menu->CreateChildMenu(menu->AddTask(MakeTask<TestMenu>()), 7);
  // The number 7 is taken, so the second menu runs as a task but is not counted as a child, and
  // its end below is not reported.
  TestMenu* stranger = menu->CreateChildMenu(menu->AddTask(MakeTask<TestMenu>()), 7);
  EXPECT_EQ(menu->GetNumChildMenus(), 1);
  ASSERT_TRUE(StepUntil([child] { return child->sprite != nullptr; }));
  child->sprite->SetButtonStatus(ButtonStatus::Decided, "button_yes");
  // The press happens on the child's sprite and reaches the parent together with the child's
  // number.
  EXPECT_EQ(menu->Take(), Notes{"child 7 decided button_yes"});
  EXPECT_EQ(Menu::GetActionLogs().front().buttonName, "button_yes");
  stranger->Exit();
  world.Step(2, 2);
  EXPECT_EQ(menu->Take(), Notes());
  child->Exit();
  world.Step(2, 2);
  EXPECT_EQ(menu->Take(), Notes{"exited 7"});
  EXPECT_EQ(menu->GetNumChildMenus(), 0);
}

TEST_F(MenuTest, TheLastHooksOfAFamilyFindOneAnother) {
  struct Child : YesNoDialog {
    Child() : YesNoDialog("Again?") {}
    // Counts only if the parent is still set and is also the parent task, so Seen tells how many
    // children could still reach it at their end.
    void OnDestroy() override { parentsSeen += f_parent != nullptr && GetParentTask() == f_parent; }
    int32_t& parentsSeen = Seen();
    // A local class cannot have static data members, so the counter lives in a function.
    static int32_t& Seen() {
      static int32_t seen = 0;
      return seen;
    }
  };
  struct Screen : Menu {
    void Ask() { dialog = CreateChildMenu(AddTask(MakeTask<Child>()), 3); }
    // At this point the dialog has ended but can still be read. The first answer asks the next
    // question from inside the hook, which puts a new dialog into the same member.
    void OnChildMenuExited(int32_t childMenuNo) override {
      ASSERT_TRUE(dialog != nullptr && dialog->IsExited());
      answers.push_back(dialog->GetSelectedButton());
      if (answers.size() == 1) Ask();
    }
    engine::Ref<Dialog> dialog;
    std::vector<Dialog::Button> answers;
  };
  // The counter outlives a single test, so it starts from 0 here.
  Child::Seen() = 0;
  auto* screen = Add<Screen>();
  screen->Ask();
  for (const std::string_view button : {"button_no", "button_yes"}) {
    ASSERT_TRUE(StepUntil([screen] { return screen->dialog != nullptr && screen->dialog->IsOpened(); }));
    // A reference of its own, because the exit hook replaces screen->dialog. It becomes null when
    // this dialog is gone.
    const engine::Ref<Dialog> asked = screen->dialog;
    asked->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, button);
    ASSERT_TRUE(StepUntil([&asked] { return asked == nullptr; }));
  }
  EXPECT_EQ(screen->answers, (std::vector{Dialog::Button::No, Dialog::Button::Yes}));
  EXPECT_EQ(Child::Seen(), 2);

  screen->Ask();
  const engine::Ref<Dialog> last = screen->dialog;
  screen->Exit();
  world.Step(1, 1);
  // Here the parent ends first, and the child must still find it in its last hook.
  EXPECT_EQ(Child::Seen(), 3) << "it ends with its parent, after it";
  EXPECT_EQ(last, nullptr);
}

TEST_F(MenuTest, TimersCountTheMenusOwnUpdates) {
  TestMenu* menu = AddOpenMenu();
  std::vector<int> fired;
  // Each timer notes its own delay. The delay is copied, since the parameter is gone by the time
  // the callback runs.
  const auto at = [&](int32_t delay) { return menu->EntryTimerEvent([&fired, delay] { fired.push_back(delay); }, delay); };
  at(3);
  at(0);
  at(1);
  const int32_t canceled = at(2);
  menu->CancelTimerEvent(canceled);
  world.Step(1, 1);
  // One update is enough for delays 0 and 1 alike.
  EXPECT_EQ(fired, (std::vector{0, 1}));
  menu->Pause(Task::PAUSE_MASK_DEFAULT, true);
  world.Step(5, 5);
  menu->Pause(Task::PAUSE_MASK_DEFAULT, false);
  world.Step(1, 1);
  // The five paused steps do not count. This is only the second update, so the timer of 3 is still
  // waiting.
  EXPECT_EQ(fired.size(), 2u);
  world.Step(1, 1);
  EXPECT_EQ(fired, (std::vector{0, 1, 3}));
  menu->EntryTimerEvent([&at] { at(0); }, 1);
  world.Step(2, 2);
  EXPECT_EQ(fired, (std::vector{0, 1, 3, 0})) << "entered by a callback, it runs in the next step";
}

TEST_F(MenuTest, AHookThatThrowsIsToldOnceAndPassedOver) {
  int32_t told = 0, later = 0;
  world.reportError = [&told](std::string_view) { ++told; };
  TestMenu* menu = AddOpenMenu();
  menu->EntryTimerEvent([] { throw std::runtime_error("timer"); }, 1);
  // Due in the same update as the one that throws, and it must run all the same.
  menu->EntryTimerEvent([&later] { ++later; }, 1);
  world.Step(5, 5);
  EXPECT_EQ(std::pair(told, later), std::pair(1, 1));
  menu->react = [](std::string_view note) {
    // Thrown before Menu::OnOpened is reached, yet the group has to count as opened.
    if (note == "opened") throw std::runtime_error("opened");
  };
  menu->Close();
  ASSERT_TRUE(StepUntil([menu] { return menu->IsClosed(); }));
  menu->Open();
  EXPECT_TRUE(StepUntil([menu] { return menu->IsOpened(); }));
  world.Step(5, 5);
  // One report for the timer and one for the hook: what has thrown is not tried again in the steps
  // that follow.
  EXPECT_EQ(told, 2);
}

TEST_F(MenuTest, LocksGiveEachWidgetBackWhatItWas) {
  TestMenu* menu = AddOpenMenu();
  // Disabled before any lock, so it has to stay so after the last one is gone.
  menu->sprite->DisableButton("button_no");
  Task *a = Add<Task>(), *b = Add<Task>();
  menu->Lock(a);
  menu->Lock(b);
  menu->Unlock(a);
  // Two tasks hold the lock; the buttons come back only when the second lets go too.
  EXPECT_FALSE(menu->sprite->IsButtonEnabled());
  menu->Unlock(b);
  EXPECT_TRUE(menu->sprite->IsButtonEnabled("button_yes"));
  EXPECT_FALSE(menu->sprite->IsButtonEnabled("button_no"));
  menu->Lock(a);
  a->Exit();
  world.Step(2, 2);
  EXPECT_TRUE(menu->sprite->IsButtonEnabled("button_yes")) << "whoever ends lets go";
}

TEST_F(MenuTest, TheHighestMenuHasTheBase) {
  TestMenu* menu = AddOpenMenu();
  Work().baseMenuSprite = menu->sprite;
  Work().fadeBase = Add<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 0, false);
  // Puts layer and visibility into one number, with -1 for a hidden base.
  const auto layer = [menu] { return menu->sprite->IsShown() ? menu->sprite->GetRenderLayer() : -1; };
  using Type = Menu::MenuType;
  Menu::ShowBase(Type::Dialog);
  EXPECT_EQ(layer(), Define::RENDER_LAYER_FRONT_SUBSCREEN);
  Menu::ShowBase(Type::SubScreen);
  EXPECT_EQ(layer(), Define::RENDER_LAYER_FRONT_SUBSCREEN) << "the dialog stays in front";
  EXPECT_TRUE(Menu::ExistsMenuOnTop(Type::SubScreen));
  world.Step(2, 2);
  Menu::HideBaseAll();
  Menu::ShowBase(Type::Dialog);
  Menu::ShowBase(Type::SubScreen);
  world.Step(2, 2);
  // The hide must not take effect afterwards on a base that was asked for again in the same tick.
  EXPECT_TRUE(Work().fadeBase->IsShown()) << "hidden and back in one tick";
  Menu::HideBase(Type::Dialog);
  // With the dialog gone, the base goes back behind the screen that still wants it, and is hidden
  // only when that one lets go as well.
  EXPECT_EQ(layer(), Define::RENDER_LAYER_UI);
  EXPECT_FALSE(Menu::ExistsMenuOnTop(Type::SubScreen));
  Menu::HideBase(Type::SubScreen);
  EXPECT_EQ(layer(), -1);
  EXPECT_EQ(Work().baseShownFlags, 0);
}

TEST_F(MenuTest, AMenuTakesOnlyItsOwnBaseAlong) {
  // Each menu type has one bit. For a type of value 2, flags of 4 shifted by 2 leave 1, so the
  // base is wanted.
  const auto wanted = [](Menu::MenuType type) { return (Work().baseShownFlags >> +type & 1) != 0; };
  const auto openDialog = [this] {
    auto* dialog = Add<YesNoDialog>("Go on?");
    EXPECT_TRUE(StepUntil([dialog] { return dialog->IsOpened(); }));
    return dialog;
  };
  // In its own button hook.
  TestMenu* menu = AddOpenMenu();
  menu->EnableBase();
  menu->ShowBase();
  menu->react = [menu](std::string_view note) {
    if (note == "decided button_yes") menu->Exit();
  };
  menu->sprite->SetButtonStatus(ButtonStatus::Decided, "button_yes");
  // No step lies between the press and this check, so the exit itself must let go of the base.
  EXPECT_FALSE(wanted(Menu::MenuType::SubScreen));

  // A second end, when the next dialog has opened.
  YesNoDialog* first = openDialog();
  // Keeps the first dialog alive past its end, so that it can be ended a second time below.
  const engine::Own<Task> kept(first);
  first->DisableAutoClose();
  first->Exit();
  EXPECT_FALSE(wanted(Menu::MenuType::Dialog));
  YesNoDialog* second = openDialog();
  first->Exit();
  // The bit now belongs to the second dialog, and the repeated end of the first must not clear it.
  EXPECT_TRUE(wanted(Menu::MenuType::Dialog));

  // A question over a dialog.
  openDialog()->Exit();
  // The bit is shared by open dialogs and stays as long as one of them remains.
  EXPECT_TRUE(wanted(Menu::MenuType::Dialog));
  second->Exit();
  EXPECT_FALSE(wanted(Menu::MenuType::Dialog));

  // A screen that was told to leave the base alone.
  struct Screen : SubScreen {
    void OnLoad() override { resourceLoader()->LoadRsPrefab(TestMenu::LAYOUT, this); }
    void OnMenuSpriteSet() override { SetData(TestMenu::LAYOUT), Open(); }
  };
  auto* screen = Add<Screen>();
  screen->DisableBase();
  ASSERT_TRUE(StepUntil([screen] { return screen->IsOpened(); }));
  // Set by hand, not by the screen, so closing the screen has to leave the bit alone.
  Menu::ShowBase(Menu::MenuType::SubScreen);
  bool closed = false;
  screen->Close([&closed] { closed = true; });
  EXPECT_TRUE(StepUntil([&closed] { return closed; }));
  EXPECT_TRUE(wanted(Menu::MenuType::SubScreen));
}

TEST_F(MenuTest, AnOverlayParksTheSpritesOfOthers) {
  TestMenu *screen = AddOpenMenu(), *overlay = AddOpenMenu();
  overlay->ChangeMenuType(Menu::MenuType::FrontSubScreen);
  overlay->EvacuateOtherMenuSprite();
  // Only the sprites of other menus are moved to the saved layer; the overlay's own stays in
  // front, and the revert brings the others back.
  EXPECT_EQ(screen->sprite->GetRenderLayer(), Define::RENDER_LAYER_SUBSCREEN_SAVED);
  EXPECT_EQ(overlay->sprite->GetRenderLayer(), Define::RENDER_LAYER_SUBSCREEN);
  overlay->RevertOtherMenuSprite();
  EXPECT_EQ(screen->sprite->GetRenderLayer(), Define::RENDER_LAYER_SUBSCREEN);
}
