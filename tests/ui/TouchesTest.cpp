// Widgets of real layouts under real fingers.
#include "Allocations.h"
#include "MenuFixture.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/Touch.h"
#include "graphics/Graphic.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"
#include "ui/UIInputField.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"
#include "ui/UIToggle.h"

using engine::TouchPhase;

namespace {

// Sends touches through the camera, so what lies under the finger decides which widget hears of
// it. Each touch is posted as a screen point and followed by one tick.
class TouchesTest : public MenuTest {
 protected:
  TouchesTest() {
    camera->orthographic = true;
    // Half of 1136, the height of the full-screen part used below, so that positions in the tests
    // can be given in layout units.
    camera->orthographicSize = 568;
    camera->sceneObject()->SetPosition({0, 0, -100});
  }

  // Replaces the sprite member but does not end the sprite shown before. Call Exit first where the
  // old layout must not stay on the screen.
  void Show(engine::SceneObject* layout) {
    sprite = Graphic::GetInstance()->AddMenuSprite(main);
    sprite->SetDataByMenuSpriteInfo(layout->GetComponent<MenuSpriteInfo>());
    // Points become screen positions through this camera, so each canvas has to use the same one.
    for (const auto& info : *sprite->GetCanvasList()) info->canvas->worldCamera = camera;
    world.Step(2, 2);
  }
  /// `parts` of a layout.
  void Show(const std::string& parts) {
    const auto json = engine::Json::Parse(R"({"use": "layout", "parts": )" + parts + "}");
    Show(engine::Template::Read(*json, "test", "layout")->Instantiate());
  }

  // The reference is good as long as the layout exists; get it again after another Show.
  template <class T>
  T& Get(std::string_view name) {
    return *(*sprite->GetMenuSpriteInfo()->GetList(T::TYPE, name))[0]->template As<T>();
  }
  // Costs one tick, which counts wherever a test measures time. Fingers with different numbers are
  // held independently.
  void Touch(TouchPhase phase, const engine::Vector3& at, int32_t finger = 0) {
    const engine::Vector3 screen = camera->WorldToScreenPoint(at);
    world.touches().Post({finger, phase, {screen.x, screen.y}});
    world.Step(1, 1);
  }
  // Uses where the widget is now, so a finger follows one that has been scrolled.
  void Touch(TouchPhase phase, const engine::Component& on, int32_t finger = 0) {
    Touch(phase, on.sceneObject()->position(), finger);
  }
  /// Frames of one tick each.
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) world.Step(1, 1);
  }
  void Tap(const engine::Component& on) {
    Touch(TouchPhase::Began, on);
    Touch(TouchPhase::Ended, on);
  }

  engine::Camera* camera = world.scene().Create("eye")->AddComponent<engine::Camera>();
  MenuSprite* sprite = nullptr;
};

constexpr char BUTTONS[] = R"({
  "button_a": {"use": "button", "at": [0, 200]}, "button_b": {"use": "button", "at": [0, -200]}})";

}  // namespace

TEST_F(TouchesTest, AButtonPlaysItsDecisionToTheEnd) {
  Show(BUTTONS);
  UIButton &a = Get<UIButton>("button_a"), &b = Get<UIButton>("button_b");
  // The child that shrinks under the finger; the button object itself is the place to touch.
  const engine::SceneObject& face = *a.sceneObject()->FindPath("transform");
  Touch(TouchPhase::Began, a);
  EXPECT_TRUE(a.IsDowned());
  Wait(5);
  EXPECT_NEAR(face.localScale().x, 0.93f, 1e-3f);
  Touch(TouchPhase::Ended, a);
  EXPECT_TRUE(a.IsDecided());
  int ticks = 0;
  // Each round is one tick in which a second finger goes down or up on the other button. The bound
  // of 30 ends the loop if the end never comes.
  for (; !a.IsDecidedEnd() && ticks < 30; ++ticks) {
    Touch(ticks % 2 == 0 ? TouchPhase::Began : TouchPhase::Ended, b, 1);
    EXPECT_FALSE(b.IsTouched()) << "another one before the end";
  }
  EXPECT_EQ(ticks, 5) << "0.16 s";
  world.SetPaused(true), world.SetPaused(false);
  EXPECT_TRUE(a.IsDecidedEnd()) << "screens read it in the next tick";
  // The fifth and last round, number 4, put the second finger down, so it has to be lifted before
  // button_b can be tapped.
  Touch(TouchPhase::Ended, b, 1);
  Wait(8);
  EXPECT_FLOAT_EQ(face.localScale().x, 1);
  Tap(b);
  EXPECT_TRUE(b.IsDecided());
}

TEST_F(TouchesTest, AFingerThatGoesUpOnAnotherThingPressesNeither) {
  Show(BUTTONS);
  UIButton &a = Get<UIButton>("button_a"), &b = Get<UIButton>("button_b");
  int32_t decided = 0;
  sprite->SetButtonCallback([&](UIButton*) { ++decided; }, ButtonStatus::Decided);
  Touch(TouchPhase::Began, a);
  // The press belongs to button_a, so lifting over button_b decides neither of them.
  Touch(TouchPhase::Moved, b);
  Touch(TouchPhase::Ended, b);
  EXPECT_EQ(decided, 0);
  Wait(20);
  Touch(TouchPhase::Began, a);
  // The first finger stays down, so button_b may not answer, and its release must not finish the
  // press of button_a.
  Touch(TouchPhase::Began, b, 1);
  Touch(TouchPhase::Ended, b, 1);
  EXPECT_EQ(decided, 0) << "a second finger that comes and goes";
  Touch(TouchPhase::Ended, a);
  EXPECT_TRUE(a.IsDecided());
  Wait(20);
  Touch(TouchPhase::Began, a);
  // The cover fills the screen above the buttons, which are still there. The callback hangs on
  // their sprite and would count a decision.
  Show(R"({"cover": {"size": [640, 1136], "UIImage": {}}})");
  Touch(TouchPhase::Ended, a);
  EXPECT_EQ(decided, 1) << "something has opened over it meanwhile";
}

TEST_F(TouchesTest, EveryButtonOfEveryDialogAnswers) {
  for (const char* name : {"dialog_0_ok", "dialog_0_yesno", "dialog_1_ok", "dialog_1_yesno", "dialog_download_confirm",
                           "dialog_farming_detail", "dialog_money_shop_3", "dialog_select_money"}) {
    SCOPED_TRACE(name);
    Show(engine::Resources::Get().Load<engine::Template>(std::string("MenuPrefabs/Dialogs/") + name)->Instantiate());
    sprite->PlayAnimation("open");
    // Gives the opening animation time before buttons are looked for at their positions.
    Wait(10);
    EXPECT_EQ(sprite->GetMenuSpriteInfo()->FindError(sprite->GetMenuSpriteInfo()->sceneObject()), "");
    EXPECT_GT(sprite->GetNumOfButtons(), 0);
    ForWidgets<UIButton>(sprite->GetMenuSpriteInfo()->GetButtonList(), [this](UIButton& button) {
      // A dialog may keep buttons hidden, and no finger can reach those.
      if (!button.sceneObject()->activeInHierarchy()) return;
      Tap(button);
      EXPECT_TRUE(button.IsDecided()) << button.name();
      // Lets the decision end and the rest after it pass; otherwise the next button would refuse
      // its tap.
      Wait(12);
    });
    // An open dialog would stay below the next one.
    sprite->Exit();
    Wait(1);
  }
}

TEST_F(TouchesTest, AFingerThatDragsAListLetsGoOfTheButtonUnderIt) {
  // The content is 1000 high in a window of 400, so there is something to scroll.
  Show(R"({"list": {"size": [500, 400], "UIImage": {}, "UIScrollView": {"content": "content", "horizontal": false},
    "parts": {"content": {"size": [500, 1000], "parts": {"button": {"use": "button"}}}}}})");
  UIButton& button = Get<UIButton>("button");
  std::vector<ButtonStatus> told;
  for (const ButtonStatus status : {ButtonStatus::Downed, ButtonStatus::Decided, ButtonStatus::Canceled})
    sprite->SetButtonCallback([&told, status](UIButton*) { told.push_back(status); }, status);
  Touch(TouchPhase::Began, button);
  // Ten steps of 10, up to 100. The button has to come along, with up to 20 of lag allowed.
  for (float y = 10; y <= 100; y += 10) Touch(TouchPhase::Moved, {0, y, 0});
  EXPECT_NEAR(button.sceneObject()->position().y, 100, 20);
  // The finger goes up right on the button, which has moved with the list. The press is canceled
  // all the same, because the list has taken the finger.
  Touch(TouchPhase::Ended, button);
  EXPECT_EQ(told, (std::vector{ButtonStatus::Downed, ButtonStatus::Canceled}));
}

TEST_F(TouchesTest, ATapElsewhereEndsTyping) {
  // The text does not catch touches, so a tap on it reaches the field behind.
  Show(R"({"button": {"use": "button", "at": [0, 200]},
    "name": {"size": [300, 60], "UIImage": {}, "UIInputField": {"textComponent": "text"}, "parts": {"text": {"UIText": {"raycastTarget": false}}}}})");
  UIInputField& field = Get<UIInputField>("name");
  engine::Device::Current().hasKeys = true;
  Tap(field);
  EXPECT_TRUE(field.isFocused());
  field.Append("Kai");
  Tap(Get<UIButton>("button"));
  EXPECT_FALSE(field.isFocused());
  EXPECT_EQ(sprite->GetInputFieldText(), "Kai");
  Graphic::GetInstance()->DisableInputField();
  Wait(1);
  Tap(field);
  EXPECT_FALSE(field.isFocused());
}

TEST_F(TouchesTest, WhatEndsUnderAFingerLetsGoOfIt) {
  Show(R"({"button": {"use": "button", "at": [0, 200]}, "toggle": {"size": [200, 80], "UIImage": {}, "UIToggle": {}}})");
  UIButton& button = Get<UIButton>("button");
  UIToggle& toggle = Get<UIToggle>("toggle");
  // The list holds the widgets that a finger has hold of. An entry left behind by a widget that is
  // gone would keep it from ever being empty.
  const auto free = [] { return Graphic::GetInstance()->GetSelectingInstanceIDList().empty(); };
  Touch(TouchPhase::Began, toggle);
  EXPECT_TRUE(toggle.IsTouched());
  toggle.sceneObject()->SetActive(false);
  // Checked without a tick in between: switching the object off lets go at once.
  EXPECT_TRUE(free());
  Touch(TouchPhase::Ended, toggle);
  // All are put to sleep while it is held.
  Touch(TouchPhase::Began, button);
  // The release still has to clear the list, although the button is asleep by then.
  Graphic::GetInstance()->DisableButton(false);
  Touch(TouchPhase::Ended, button);
  EXPECT_TRUE(free());
  Graphic::GetInstance()->EnableButton();
  Touch(TouchPhase::Began, button);
  EXPECT_TRUE(button.IsDowned());
  sprite->Exit();
  Wait(1);
  EXPECT_TRUE(free());
  // The button is gone, so the position of the camera serves as a place to lift the finger.
  Touch(TouchPhase::Ended, *camera);
  // The game is closed with a finger on a button.
  Show(BUTTONS);
  Touch(TouchPhase::Began, Get<UIButton>("button_a"));
  EXPECT_FALSE(free());
}

TEST_F(TouchesTest, AButtonWearsTheLookOfItsState) {
  // Every state has its own colour and picture, and the fade takes no time, so one look tells
  // which entry was chosen.
  Show(R"({"button": {"size": [200, 80], "parts": {"face": {"UIImage": {"image": "star"}}}, "UIButton": {
    "enabledColor": true, "colorMode": "multiSet", "colorInfos": [{"graphicObject": "face", "touchedInvalidColor": "#FFFF00", "colorSets": [
      {"normalColor": "#FF0000", "pressedColor": "#00FF00", "disabledColor": "#0000FF", "fadeDuration": 0}]}],
    "enabledSprite": true, "maxOfSwitches": 2, "spriteInfos": [{"targetSprite": "face", "statusInfos": [
      {"normalSprite": "star", "touchedSprite": "cross"}, {"normalSprite": "plus", "touchedSprite": "minus"}]}]}}})");
  UIButton& button = Get<UIButton>("button");
  const auto& face = *button.sceneObject()->FindPath("face")->GetComponent<engine::ImageGraphic>();
  // One letter for each colour channel above zero, then the name of the picture. #FFFF00 on
  // "minus" reads "rg minus".
  const auto look = [&face] {
    const engine::Color& tint = face.tint();
    return std::string(tint.r > 0 ? "r" : "") + (tint.g > 0 ? "g" : "") + (tint.b > 0 ? "b" : "") + " " + face.image->name;
  };
  EXPECT_EQ(look(), "r star");
  Touch(TouchPhase::Began, button);
  Wait(1);
  EXPECT_EQ(look(), "g cross");
  Touch(TouchPhase::Ended, button);
  Wait(8);
  EXPECT_EQ(look(), "r plus") << "a click moves a switch on";
  // The grey look is there without a tick, and the switch stays on its second picture.
  sprite->InvalidateButton(true);
  EXPECT_EQ(look(), "b plus");
  Touch(TouchPhase::Began, button);
  Wait(1);
  // A touched grey button takes the colour meant for that case, not the pressed green, and the
  // touched picture of the second entry.
  EXPECT_EQ(look(), "rg minus");
}

TEST_F(TouchesTest, AHeldButtonAllocatesNothing) {
  Show(BUTTONS);
  // The button still tells of its end, after this test.
  const auto told = std::make_shared<int32_t>();
  int32_t seen = 0;
  sprite->SetButtonCallback([told](UIButton*) { ++*told; }, ButtonStatus::Touched);
  sprite->SetButtonEventID(1, [told](const ButtonEventInfo&, ButtonStatus) { ++*told; });
  Touch(TouchPhase::Began, Get<UIButton>("button_a"));
  int64_t before = 0;
  for (int i = 0; i < 120; ++i) {
    // The first 20 frames may still allocate, for example when lists grow. The other 100 may not.
    if (i == 20) before = Allocations();
    world.Step(1, 1);
    seen += sprite->IsButtonTouched("button_a") && !sprite->IsButtonTouched("button_b");
    // Looks buttons up by pattern within the measured frames, so the search is held to the same
    // rule.
    sprite->SetButtonColor(0, "button_*");
  }
  EXPECT_EQ(Allocations() - before, 0);
  EXPECT_EQ(seen, 120);
  // Callback and observer each count once a tick, 2 * 120 = 240, and the touch before the loop
  // brings the sum above that.
  EXPECT_GT(*told, 240);
}

TEST_F(TouchesTest, ACallbackMayTakeItsOwnLayoutAway) {
  const auto layout = R"({"button": {"use": "button", "at": [0, 200]}, "toggle": {"use": "toggle"}, "slider": {"use": "slider", "at": [0, -200]}})";
  // Goes through all states by number. In each round the callback for one state removes the layout
  // while the button is still at work on it.
  for (int32_t status = 0; status < +ButtonStatus::Num; ++status) {
    Show(layout);
    int32_t calls = 0;
    const auto end = [&](auto*) {
      ++calls;
      // Empty data takes the widgets away, the calling one included, so nothing may use the button
      // after its callback returns.
      sprite->SetData("");
    };
    sprite->SetButtonCallback(end, ButtonStatus(status));
    Touch(TouchPhase::Began, Get<UIButton>("button"));
    Wait(1);
    // Given as a point, since the button may be gone. For Canceled the finger goes up at 0, away
    // from the button at 200.
    Touch(TouchPhase::Ended, {0, status == +ButtonStatus::Canceled ? 0.0f : 200.0f, 0});
    Wait(10);
    const bool never = ButtonStatus(status) == ButtonStatus::Normal || ButtonStatus(status) == ButtonStatus::Outed;
    // Normal and Outed are not told in this course. Any other state is told once, as later ones
    // find no callback left.
    EXPECT_EQ(calls, never ? 0 : 1) << status;
    EXPECT_TRUE(Graphic::GetInstance()->GetSelectingInstanceIDList().empty());
    sprite->Exit();
  }
  for (const ToggleStatus status : {ToggleStatus::Downed, ToggleStatus::Touched, ToggleStatus::Canceled, ToggleStatus::Decided}) {
    Show(layout);
    sprite->SetToggleCallback([this](UIToggle*) { sprite->SetData(""); }, status);
    // The toggle has no position of its own and so lies at the origin. The release uses the same
    // point because the toggle may have gone with the first touch.
    Touch(TouchPhase::Began, engine::Vector3());
    Touch(TouchPhase::Ended, engine::Vector3());
    EXPECT_EQ(sprite->GetNumOfToggles(), 0);
    EXPECT_TRUE(Graphic::GetInstance()->GetSelectingInstanceIDList().empty());
    sprite->Exit();
  }
  Show(layout);
  sprite->SetSliderCallback([this](UISlider*) { sprite->SetData(""); });
  // The press or the move changes the value, and the first change removes the slider. What follows
  // then touches nothing.
  Touch(TouchPhase::Began, {150, -200, 0});
  Touch(TouchPhase::Moved, {100, -200, 0});
  EXPECT_EQ(sprite->GetNumOfSliders(), 0);
}
