/*
 * Gives the menu tests a running system and a menu that records its hooks. The fixture starts the
 * system objects and one main task, and Add hangs further tasks under it. TestMenu writes hook
 * calls into notes, and Take hands them over and empties the list, so each question covers only
 * what came since the last. Loading and animations need time, so tests step the world with
 * StepUntil before they look. FindDialog and Press do the same for the dialogs of failed requests.
 */
#pragma once

#include "engine/World.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

/// A screen of one layout that notes what happens to it.
class TestMenu : public Menu {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Dialogs/dialog_1_yesno";

  // Defined in MenuTest.cpp, so a program that uses TestMenu has to link that file as well.
  void OnLoad() override;
  void OnMenuSpriteSet() override {
    Note("set");
    // Tests take a sprite that is not null as the sign that loading is over.
    sprite = SetData(LAYOUT, 0, 1);
  }
  // The note comes before the base class, so `react` acts while Menu::OnOpen has yet to run.
  void OnOpen(int32_t groupNo) override { Note("open"), Menu::OnOpen(groupNo); }
  void OnOpened(int32_t groupNo) override { Note("opened"), Menu::OnOpened(groupNo); }
  void OnAllOpend() override { Note("allOpened"); }
  void OnClose(int32_t groupNo) override { Note("close"), Menu::OnClose(groupNo); }
  void OnClosed(int32_t groupNo) override { Note("closed"), Menu::OnClosed(groupNo); }
  void OnAllClosed() override { Note("allClosed"); }
  void OnButtonDecided(std::string_view name, int32_t, int32_t) override { Note("decided " + std::string(name)); }
  void OnButtonDecidedOfChildMenu(std::string_view name, int32_t, int32_t, int32_t childMenuNo) override {
    Note("child " + std::to_string(childMenuNo) + " decided " + std::string(name));
  }
  void OnButtonDecidedEnd(std::string_view name, int32_t, int32_t) override { Note("ended " + std::string(name)); }
  void OnChildMenuExited(int32_t childMenuNo) override { Note("exited " + std::to_string(childMenuNo)); }
  void OnBackKey() override { Note("back"); }

  /// What has happened since the last question.
  std::vector<std::string> Take() { return std::exchange(notes, {}); }

  MenuSprite* sprite = nullptr;
  std::vector<std::string> notes;
  std::function<void(std::string_view)> react;

 private:
  void Note(std::string note) {
    // Stored before `react` is called, so the note remains even if `react` throws.
    notes.push_back(std::move(note));
    if (react) react(notes.back());
  }
};

/// The system as a game starts it, without a picture.
class MenuTest : public testing::Test {
 protected:
  MenuTest() {
    engine::SceneObject* start = world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    main = TaskManager::GetInstance()->Add(MakeTask<Task>());
    Work().main = main;
  }

  template <class T, class... Args>
  T* Add(Args&&... args) {
    return main->AddTask(MakeTask<T>(std::forward<Args>(args)...));
  }
  /// Frames of one tick each, until `done` or long enough for any animation.
  template <class F>
  bool StepUntil(F done) {
    // `done` is asked before each step and once more at the end, so it must bear being repeated.
    // False means that 200 steps were not enough.
    for (int i = 0; i < 200 && !done(); ++i) world.Step(1, 1);
    return done();
  }
  TestMenu* AddOpenMenu() {
    TestMenu* menu = Add<TestMenu>();
    EXPECT_TRUE(StepUntil([menu] { return menu->sprite != nullptr; }));
    menu->Open();
    EXPECT_TRUE(StepUntil([menu] { return menu->IsOpened(); }));
    // Drops the notes of loading and opening, so a test starts with an empty list.
    menu->Take();
    return menu;
  }

  /// The dialog in which a request tells of its failure.
  void FindDialog() {
    StepUntil([&] {
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && (sprite->GetName() == "NetworkOKDialog" || sprite->GetName() == "NetworkYesNoDialog") && sprite->IsShown())
          dialogSprite = sprite;
      return bool(dialogSprite);
    });
  }
  // Returns false if no such dialog shows up in time. The steps before and after the press leave
  // room for the animations.
  bool Press(std::string_view button) {
    FindDialog();
    if (!dialogSprite) return false;
    for (int i = 0; i < 40; ++i) world.Step(1, 1);
    dialogSprite->SetButtonStatus(ButtonStatus::Decided, button);
    // Forgotten at once, or the next FindDialog would be content with this old sprite.
    dialogSprite = nullptr;
    for (int i = 0; i < 40; ++i) world.Step(1, 1);
    return true;
  }

  engine::World world;
  Task* main;
  engine::Ref<MenuSprite> dialogSprite;
};
