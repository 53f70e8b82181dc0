// Buttons, toggles, sliders and input fields as fingers and screens use them.
#include "MenuFixture.h"
#include "engine/Device.h"
#include "engine/Json.h"
#include "engine/Template.h"
#include "graphics/Graphic.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"
#include "ui/UIInputField.h"
#include "ui/UISlider.h"
#include "ui/UIToggle.h"

namespace {

// Hands pointer events straight to the widgets of one small layout, without a camera or a search
// for what lies under the finger. Timing therefore depends on world.Step and the virtual clock
// alone.
class TouchWidgetsTest : public MenuTest {
 protected:
  TouchWidgetsTest() {
    // A release whose event is not eligible for a click decides nothing, so the shared finger has
    // to carry this flag.
    finger.eligibleForClick = true;
    const auto json = engine::Json::Parse(R"({"size": [640, 1136], "MenuSpriteInfo": {}, "parts": {
      "button_a": {"UIButton": {"maxOfSwitches": 3, "enabledSprite": true}}, "button_b": {"UIButton": {}},
      "toggle": {"UIToggle": {}}, "slider": {"UISlider": {"maxValue": 10}},
      "field": {"UIInputField": {"textComponent": "text", "text": "Anna"}, "parts": {"text": {"UIText": {}}}}}})");
    engine::SceneObject* layout = engine::Template::Read(*json, "test", "layout")->Instantiate();
    sprite = Graphic::GetInstance()->AddMenuSprite(main);
    sprite->SetDataByMenuSpriteInfo(layout->GetComponent<MenuSpriteInfo>());
    world.Step(2, 2);
  }

  // The first widget of that type and name. The name must exist in the layout, as neither the list
  // nor its first entry is checked.
  template <class T>
  T& Get(std::string_view name) {
    return *(*sprite->GetMenuSpriteInfo()->GetList(T::TYPE, name))[0]->template As<T>();
  }
  engine::PointerEvent finger;
  MenuSprite* sprite;
};

}  // namespace

TEST_F(TouchWidgetsTest, APressThatWasTakenIsFinishedWhateverIsSwitchedMeanwhile) {
  int32_t ended = 0;
  sprite->SetButtonCallback([&](UIButton*) { ++ended; }, ButtonStatus::DecidedEnd);
  // Four rounds: the button starts white or grey, and after the release it is either left disabled
  // or enabled again. The end of the press has to arrive once in each of them.
  for (const bool grey : {false, true}) {
    for (const bool answers : {false, true}) {
      SCOPED_TRACE(std::string(grey ? "grey" : "white") + (answers ? ", woken again" : ", put to sleep"));
      sprite->InvalidateButton(grey, "button_a");
      // Undoes the DisableButton of the round before. The ten ticks that follow also outlast the
      // rest after its decision, which would refuse the new press.
      sprite->EnableButton("button_a");
      world.Step(10, 10);
      const int32_t before = ended;
      Get<UIButton>("button_a").OnPointerDown(finger);
      Get<UIButton>("button_a").OnPointerUp(finger);
      // No tick has passed since the release, so the end of the press is still to come when the
      // button is switched off and its colour flipped.
      sprite->DisableButton("button_a");
      sprite->InvalidateButton(!grey, "button_a");
      if (answers) sprite->EnableButton("button_a");
      world.Step(1, 1);
      EXPECT_EQ(before + 1, ended);
      // The flip made after the release holds; finishing the press does not bring the earlier
      // state back.
      EXPECT_EQ(!grey, sprite->IsButtonInvalidated("button_a"));
    }
  }
}

TEST_F(TouchWidgetsTest, AHeldButtonRepeatsAndATapDecidesOnce) {
  std::vector<int32_t> repeats;
  int32_t held = 0, decided = 0, ended = 0;
  UIButton& button = Get<UIButton>("button_a");
  button.SetRepeatDelayTime(15);
  button.SetRepeatIntervalTime(3);
  // Notes how many Touched calls came before each repeat. With a delay of 15 and an interval of 3
  // that is 0 at the press, then 15, 15 + 3 = 18 and 18 + 3 = 21.
  sprite->SetButtonCallback([&](UIButton*) { repeats.push_back(held); }, ButtonStatus::RepeatTouched, "button_a");
  sprite->SetButtonCallback([&](UIButton*) { ++held; }, ButtonStatus::Touched, "button_a");
  sprite->SetButtonCallback([&](UIButton*) { ++decided; }, ButtonStatus::Decided);
  sprite->SetButtonCallback([&](UIButton*) { ++ended; }, ButtonStatus::DecidedEnd);

  button.OnPointerDown(finger);
  EXPECT_TRUE(sprite->IsButtonDowned("button_a"));
  Get<UIButton>("button_b").OnPointerDown(finger);
  EXPECT_FALSE(sprite->IsButtonDowned("button_b")) << "one at a time";
  world.Step(21, 21);
  EXPECT_EQ(repeats, (std::vector{0, 15, 18, 21}));
  EXPECT_EQ(sprite->GetButtonTouchingTime("button_a"), 21);
  button.OnPointerUp(finger);
  // The release has decided already, and the click that follows it must not count again, so
  // decided stays 1.
  button.OnPointerClick(finger);
  EXPECT_TRUE(sprite->IsButtonDecided("button_a"));
  EXPECT_EQ(decided, 1);
  world.Step(1, 1);
  EXPECT_TRUE(sprite->IsButtonDecidedEnd("button_a"));
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(sprite->GetSwitchImageNo("button_a"), 1);

  // For a moment no button can be pressed, and this one a little longer.
  Get<UIButton>("button_b").OnPointerDown(finger);
  EXPECT_FALSE(sprite->IsButtonDowned("button_b"));
  // Counted from the decision, button_b is refused after 1 tick and taken after 5, while button_a
  // is still refused after 6 and taken after 9.
  world.Step(4, 4);
  Get<UIButton>("button_b").OnPointerDown(finger);
  EXPECT_TRUE(sprite->IsButtonDowned("button_b"));
  // Lets go of button_b without a decision. Left held, it would itself keep button_a from being
  // pressed.
  sprite->SetButtonStatus(ButtonStatus::Normal, "button_b");
  world.Step(1, 1);
  button.OnPointerDown(finger);
  EXPECT_FALSE(button.IsDowned());
  world.Step(3, 3);
  button.OnPointerDown(finger);
  EXPECT_TRUE(button.IsDowned());

  // The finger leaves it, and is lost outside.
  int32_t canceled = 0;
  sprite->SetButtonCallback([&](UIButton*) { ++canceled; }, ButtonStatus::Canceled, "button_a");
  button.OnPointerExit(finger);
  world.Step(20, 20);
  button.OnPointerUp(finger);
  // The second press adds one repeat at once, the fifth. The 20 ticks outside are longer than the
  // delay of 15 and add none.
  EXPECT_EQ(repeats.size(), 5u);
  EXPECT_EQ(canceled, 1);
  EXPECT_EQ(decided, 1);
  EXPECT_EQ(sprite->GetButtonStatus(), ButtonStatus::Normal);

  // At its edge it shrinks away from a finger that stays. Whoever loses the game meanwhile has not pressed it.
  const auto release = [&](float moved, bool lost = false) {
    // Long enough for the rest after an earlier decision, so a missing decision below comes from
    // the release itself.
    world.Step(20, 20);
    engine::PointerEvent event = finger;
    button.OnPointerDown(event);
    // Changed between press and release, as if the click had been lost while the finger was down.
    event.eligibleForClick = !lost;
    button.OnPointerExit(event);
    event.position.x += moved;
    button.OnPointerUp(event);
  };
  // A release 100 away from the press cancels and one 2 away still decides, even though the finger
  // has left the button both times. A lost click decides nothing even at distance 0.
  release(100);
  release(0, true);
  EXPECT_EQ(decided, 1);
  release(2);
  EXPECT_EQ(decided, 2);
}

TEST_F(TouchWidgetsTest, GreyedButtonsStillDecideAndSwitchedOffOnesDoNot) {
  Graphic* graphic = Graphic::GetInstance();
  UIButton &a = Get<UIButton>("button_a"), &b = Get<UIButton>("button_b");
  const auto tap = [this](UIButton& button) {
    // Moves the clock by one second, in microseconds, so that the rest after the previous tap is
    // over without a tick.
    world.virtualClock()->Advance(1'000'000);
    button.OnPointerDown(finger);
    button.OnPointerUp(finger);
    // Read before the ticks below, which carry the button on from this state.
    const bool decided = button.IsDecided();
    world.Step(10, 10);
    return decided;
  };
  sprite->InvalidateButton(true, "button_a");
  EXPECT_TRUE(sprite->IsButtonInvalidated("button_a"));
  EXPECT_TRUE(tap(a));
  sprite->DisableButton("button_a");
  EXPECT_FALSE(tap(a));
  sprite->EnableButton("button_a");
  sprite->InvalidateButton(false, "button_a");

  // Names the exception, so of the two buttons DisableWidget stops button_a alone.
  graphic->AddButtonNotToDisable(sprite, "button_b");
  graphic->DisableWidget(true);
  world.Step(1, 1);
  EXPECT_FALSE(a.IsEnabled());
  EXPECT_FALSE(tap(a));
  EXPECT_TRUE(tap(b));
  graphic->EnableWidget();
  world.Step(1, 1);
  EXPECT_TRUE(a.IsEnabled());

  // Groups: only a lock that shares a bit counts, until that bit is freed.
  sprite->SetControlMask(2, "button_b");
  // button_a has no mask set here, and its default shares bit 1 but not bit 2. Locking 3 and
  // freeing 1 leaves 2, which turns the results round. Bits are not counted: bit 1 is locked twice
  // and freed by one call.
  graphic->DisableControl(1, false);
  EXPECT_FALSE(tap(a));
  EXPECT_TRUE(tap(b));
  graphic->DisableControl(3, false);
  graphic->EnableControl(1);
  EXPECT_TRUE(tap(a));
  EXPECT_FALSE(tap(b));
  graphic->EnableControl(2);

  // The group reaches beyond buttons: one decision of button_a makes button_b refuse and switches
  // the slider off too.
  sprite->SetButtonOperationMode(OperationMode::OnlyOnceInGroup, "button_a");
  EXPECT_TRUE(tap(a));
  EXPECT_FALSE(tap(b));
  EXPECT_FALSE(Get<UISlider>("slider").IsEnabled());
}

TEST_F(TouchWidgetsTest, AButtonRestsAfterAnyDecision) {
  Graphic* graphic = Graphic::GetInstance();
  // A clock that was set back does not lock the buttons.
  for (const auto& [milliseconds, ready] : {std::pair{100, false}, {152, false}, {153, true}, {-5000, true}}) {
    // Every round starts the rest anew, so the clock steps do not add up. The limit lies between
    // 152 and 153 milliseconds.
    graphic->ReloadButton();
    world.virtualClock()->Advance(milliseconds * 1000);
    EXPECT_EQ(graphic->IsButtonReloaded(), ready) << milliseconds;
  }
}

TEST_F(TouchWidgetsTest, ObserversKnowAButtonByTheirNumber) {
  std::vector<std::string> told;
  const auto observe = [&](std::string name) {
    // The name is copied into the observer, since the parameter is gone when the button calls it;
    // told outlives both.
    return [&told, name](const ButtonEventInfo& info, ButtonStatus status) {
      if (status == ButtonStatus::Decided) told.push_back(name + std::to_string(info.ID) + info.partsName);
    };
  };
  sprite->SetButtonEventID(5, observe("first "), "button_a");
  // The same number on the same button replaces the first observer, while number 6 is added beside
  // it. The pattern matches both buttons, so 6 is found twice later on.
  sprite->SetButtonEventID(5, observe("second "), "button_a");
  sprite->SetButtonEventID(6, observe("third "), "button_*");
  sprite->SetButtonStatus(ButtonStatus::Decided, "button_a");
  EXPECT_EQ(told, (std::vector<std::string>{"second 5button_a", "third 6button_a"}));
  EXPECT_EQ(Graphic::GetInstance()->FindMenuSpriteButtonEventInfos(6).size(), 2u);

  std::vector<ButtonStatus> states;
  sprite->SetButtonEventID(7, [&states](const ButtonEventInfo&, ButtonStatus status) { states.push_back(status); }, "button_b");
  // Setting Touched on a button at rest reports Downed, and nothing else within this call.
  sprite->SetButtonStatus(ButtonStatus::Touched, "button_b");
  EXPECT_EQ(states, std::vector{ButtonStatus::Downed});
  // Its part goes by a new name as well.
  sprite->SetButtonName("button_c", "button_b");
  sprite->Hide("button_c");
  EXPECT_FALSE(Get<UIButton>("button_c").sceneObject()->activeSelf());
}

TEST_F(TouchWidgetsTest, ATapOnAToggleIsCanceledAndThenDecided) {
  std::vector<ToggleStatus> told;
  for (const ToggleStatus status : {ToggleStatus::Canceled, ToggleStatus::Decided})
    sprite->SetToggleCallback([&told, status](UIToggle*) { told.push_back(status); }, status);
  UIToggle& toggle = Get<UIToggle>("toggle");
  const auto tap = [&] {
    toggle.OnPointerDown(finger);
    toggle.OnPointerUp(finger);
    toggle.OnPointerClick(finger);
  };
  tap();
  // Canceled comes first even for a tap that counts, so a callback for it cannot take the toggle
  // as left alone.
  EXPECT_EQ(told, (std::vector{ToggleStatus::Canceled, ToggleStatus::Decided}));
  EXPECT_TRUE(sprite->IsToggleOn());
  world.Step(1, 1);
  tap();
  EXPECT_TRUE(sprite->IsToggleOn()) << "not in the frame after a decision";
  world.Step(2, 2);
  // The toggle is on here. The next tap turns it off and uses up the one operation; if the last
  // tap counted too, it would be on again.
  sprite->SetToggleOperationMode(OperationMode::OnlyOnce);
  tap();
  world.Step(3, 3);
  tap();
  EXPECT_FALSE(sprite->IsToggleOn());
}

TEST_F(TouchWidgetsTest, ASwitchMovesOnFromTheImageThatCodeHasChosen) {
  UIToggle& toggle = Get<UIToggle>("toggle");
  const auto press = [&](std::string_view name) {
    name == "toggle" ? toggle.SetStatus(ToggleStatus::Decided) : sprite->SetButtonStatus(ButtonStatus::Decided, name);
  };
  // Gives the toggle in code what the layout gives button_a, three images, so both can go through
  // the same steps.
  toggle.enabledSprite = true;
  toggle.maxOfSwitches = 3;
  const auto image = [&](std::string_view name) {
    return name == "toggle" ? toggle.GetSwitchImageNo() : sprite->GetSwitchImageNo(name);
  };
  const auto choose = [&](std::string_view name, int32_t number) {
    name == "toggle" ? toggle.SetSwitchImageNo(number) : sprite->SetSwitchImageNo(number, name);
  };
  for (const std::string_view name : {"button_a", "toggle"}) {
    SCOPED_TRACE(name);
    // The press has to count on from this number, 1 to 2, and not from a count of its own.
    choose(name, 1);
    world.Step(2, 2);
    press(name);
    world.Step(1, 1);
    EXPECT_EQ(image(name), 2);
    world.Step(20, 20);
    press(name);
    // The press by itself would move on from 2. The number set after it, before the tick, stays.
    choose(name, 1);
    world.Step(1, 1);
    EXPECT_EQ(image(name), 1) << "code has the last word in the tick of the press";
  }
  world.Step(20, 20);
  // With no images to go through, a press leaves the chosen number alone.
  toggle.maxOfSwitches = 0;
  press("toggle");
  world.Step(1, 1);
  EXPECT_EQ(image("toggle"), 1) << "a tab stays open";
}

TEST_F(TouchWidgetsTest, SlidersMoveOverTime) {
  int changes = 0;
  sprite->SetSliderCallback([&changes](UISlider*) { ++changes; });
  // The layout sets maxValue to 10, so 3 steps are 3 / 10 = 0.3.
  sprite->SetSliderSteps(3);
  EXPECT_FLOAT_EQ(sprite->GetSliderValue(), 0.3f);
  // From 0.3 to 1 in 30 ticks. After 15 that is 0.3 + 0.7 / 2 = 0.65, and the tolerance of 0.03 is
  // a little more than the 0.023 of one tick.
  sprite->MoveSliderValue(1, {30});
  world.Step(15, 15);
  EXPECT_NEAR(sprite->GetSliderValue(), 0.65f, 0.03f);
  sprite->PauseSlider(true);
  // Longer than the rest of the movement, so a slider that ignored the pause would have arrived.
  world.Step(30, 30);
  EXPECT_LT(sprite->GetSliderValue(), 0.7f);
  sprite->PauseSlider(false);
  // The 15 ticks that were left and one more.
  world.Step(16, 16);
  EXPECT_EQ(sprite->GetSliderSteps(), 10);
  EXPECT_FALSE(sprite->IsSliderValueMoving());
  EXPECT_GT(changes, 25);
}

TEST_F(TouchWidgetsTest, EnterEndsASingleLine) {
  UIInputField& field = Get<UIInputField>("field");
  EXPECT_EQ(field.textComponent->text(), "Anna") << "from its layout";
  field.SetText("");
  int ended = 0;
  sprite->SetInputFieldEditEndCallback([&ended](UIInputField*) { ++ended; });
  // Returning zero drops the character, here every digit. The callback stays set for all cases
  // further down.
  sprite->SetInputFieldValidateCallBack([](UIInputField*, char16_t unit) { return unit >= '0' && unit <= '9' ? u'\0' : unit; });
  field.ActivateInputField();
  // The 1 is dropped by the callback. The line break is dropped as well, but does not end the
  // input; a break appended alone does.
  field.Append("ab1\ncd");
  EXPECT_EQ(sprite->GetInputFieldText(), "abcd") << "pasted lines become one";
  EXPECT_EQ(ended, 0);
  field.Append("\n");
  EXPECT_EQ(sprite->GetInputFieldText(), "abcd");
  EXPECT_EQ(ended, 1);

  // A limit of 0 means none. "12" leaves nothing because the callback above still removes digits,
  // although the type would take them; "a" is no digit, so the Pin field refuses it.
  const struct {
    engine::InputContentType type;
    int32_t limit;
    const char *typed, *kept;
  } cases[] = {{engine::InputContentType::Standard, 4, "Kaito", "Kait"},
               {engine::InputContentType::IntegerNumber, 0, "12", ""},
               {engine::InputContentType::EmailAddress, 0, "k@x", "k@x"},
               {engine::InputContentType::Pin, 3, "a", ""}};
  for (const auto& c : cases) {
    field.SetText("");
    field.contentType = c.type, field.characterLimit = c.limit;
    field.ActivateInputField();
    field.Append(c.typed);
    // Reaching the limit does not end the input, and the line break still ends it when the field
    // is full.
    EXPECT_TRUE(field.isFocused());
    field.Append("\n");
    EXPECT_FALSE(field.isFocused()) << c.typed;
    EXPECT_EQ(field.text(), c.kept);
  }
  field.contentType = engine::InputContentType::Standard, field.characterLimit = 0;
  sprite->SetInputFieldLineType(InputFieldLineType::Multi);
  sprite->SetInputFieldText("a\nb");
  EXPECT_EQ(sprite->GetInputFieldText(), "a\nb");
  // The mask covers each of the three characters of "a\nb", the line break included.
  sprite->SetInputFieldContentType(InputFieldContentType::Password);
  EXPECT_EQ(field.textComponent->text(), "***") << "what stood there already";
}

TEST_F(TouchWidgetsTest, WhatACallbackMakesBelongsToTheScreen) {
  // Between ticks it is the one that ran last.
  Task* other = Add<Task>();
  // A sprite added without an owner goes to the current task. With another task set here, a
  // callback has to run under the owner of its widget for the check to hold.
  TaskManager::GetInstance()->SetCurrentTask(other);
  std::vector<MenuSprite*> made;
  // Takes any widget pointer, so the same function serves all four kinds of callback.
  const auto make = [&made](auto*) { made.push_back(Graphic::GetInstance()->AddMenuSprite()); };
  sprite->SetButtonCallback(make, ButtonStatus::Decided, "button_a");
  sprite->SetToggleCallback(make, ToggleStatus::Decided);
  sprite->SetSliderCallback(make);
  sprite->SetInputFieldChangedValueCallback(make);
  sprite->SetButtonStatus(ButtonStatus::Decided, "button_a");
  Get<UIToggle>("toggle").SetStatus(ToggleStatus::Decided);
  sprite->SetSliderValue(1);
  sprite->SetInputFieldText("a");
  // One sprite from each of the four calls above; a callback that ran twice or not at all would
  // show here.
  ASSERT_EQ(made.size(), 4u);
  for (const MenuSprite* menuSprite : made) EXPECT_EQ(menuSprite->GetOwner(), main);
  // The task that was current before the callbacks is put back afterwards.
  EXPECT_EQ(TaskManager::GetInstance()->GetCurrentTask(), other);
}
