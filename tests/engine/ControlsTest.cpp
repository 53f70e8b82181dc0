/*
 * Drives canvas controls with simulated touches, wheel turns and keys, and checks what they report
 * and where they move. A touch posted through the fixture is handled in the next world.Step, which
 * finds the graphic under the finger and passes the event to a control on it or above it in the
 * hierarchy. Test buttons write what they hear into one global list, which the tests take out and
 * compare in order. Notes left over from an earlier action therefore have to be taken before the
 * next expectation.
 */
#include "engine/CanvasFixture.h"
#include "engine/Device.h"
#include "engine/Keys.h"
#include "engine/Text.h"

using namespace engine;

namespace {

// Lives outside the buttons, so the notes outlast a button that is destroyed in the middle of an
// event.
std::vector<std::string> heard;

/// Notes what touches tell it and leaves the rest to the base.
class Button final : public Selectable {
 public:
  DECLARE_CLASS()
  uint32_t pointerWants() const override { return Selectable::pointerWants() | Click; }
  void OnPointerDown(const PointerEvent& event) override {
    Note("down");
    Selectable::OnPointerDown(event);
    // Has to come last: the hook may destroy this button, after which no member may be touched.
    if (onDown) onDown();
  }
  void OnPointerUp(const PointerEvent& event) override {
    Note(event.dragging ? "up dragging" : "up");
    Selectable::OnPointerUp(event);
  }
  void OnPointerClick(const PointerEvent&) override { Note("click"); }
  void OnPointerEnter(const PointerEvent& event) override {
    Note("enter");
    Selectable::OnPointerEnter(event);
  }
  void OnPointerExit(const PointerEvent& event) override {
    Note("exit");
    Selectable::OnPointerExit(event);
  }

  std::function<void()> onDown;

 private:
  void Note(std::string_view what) { heard.push_back(name() + " " + std::string(what)); }
};
DEFINE_CLASS(Button, Selectable, "TestButton")

using Calls = std::vector<std::string>;

class ControlsTest : public CanvasTest {
 protected:
  void SetUp() override { heard.clear(); }
  Calls Take() { return std::exchange(heard, {}); }

  // A null parent stands for the canvas. The image gives the button its area, 50 to either side
  // and 25 up and down from `position`.
  Button* AddButton(std::string_view name, Vector2 position, SceneObject* parent = nullptr) {
    auto* image = Add<ImageGraphic>(name, parent != nullptr ? parent : canvas, position, {100, 50});
    image->SetColor(Color::Clear());
    return image->sceneObject()->AddComponent<Button>();
  }

  /// Writes a field as an animation does.
  template <class C, class T>
  static void Animate(C& control, std::string_view name, T value) {
    // Writes straight into the member, past the setters, so HandleFieldsChanged is what lets the
    // control react. The cast is unchecked, so T must be the exact type of the field (7.0f for a
    // float, not 7). A name that matches no field changes nothing.
    for (const Field& field : C::Class().fields())
      if (field.name == name) *static_cast<T*>(field.In(&control)) = value;
    control.HandleFieldsChanged();
  }
};

}  // namespace

TEST_F(ControlsTest, AFingerPressesAndClicks) {
  Button* button = AddButton("a", {});
  Add<ImageGraphic>("label", button->sceneObject(), {}, {50, 20});
  // Lands on the label, which handles no touches itself, so the button above it in the hierarchy
  // hears them.
  Tap({10, 0});
  EXPECT_EQ(Take(), (Calls{"a enter", "a down", "a up", "a click", "a exit"})) << "clear graphics catch touches";

  // It lets go elsewhere, and may come back before that.
  Touch(TouchPhase::Began, {});
  Touch(TouchPhase::Moved, {0, 200});
  Touch(TouchPhase::Moved, {});
  Touch(TouchPhase::Moved, {0, 200});
  Take();
  // Lifted outside, the finger ends the press without a click, and the exit was already told when
  // it left.
  Touch(TouchPhase::Ended, {0, 200});
  EXPECT_EQ(Take(), Calls{"a up"});

  button->SetInteractable(false);
  Tap({});
  EXPECT_EQ(Take().size(), 5u) << "greyed buttons hear everything";
  button->SetEnabled(false);
  Tap({});
  EXPECT_EQ(Take(), Calls{});
}

TEST_F(ControlsTest, APressAlwaysEnds) {
  Button* button = AddButton("a", {});
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"cancelled", [&] { Touch(TouchPhase::Cancelled, {}); }},
      {"the game was away", [&] { world.SetPaused(true), world.SetPaused(false), world.Step(0, 1); }},
      {"events off", [&] { events->SetEnabled(false), events->SetEnabled(true); }},
      {"button off", [&] { button->SetEnabled(false), Touch(TouchPhase::Ended, {}), button->SetEnabled(true); }}};
  // However the press is cut short, the button must hear one up, one exit and no click. The
  // closing touch and the Take after it leave neither a finger nor notes for the next round.
  for (const auto& [name, end] : ends) {
    Touch(TouchPhase::Began, {});
    Take();
    end();
    const Calls calls = Take();
    EXPECT_EQ(std::ranges::count(calls, "a up"), 1) << name;
    EXPECT_EQ(std::ranges::count(calls, "a exit"), 1) << name;
    EXPECT_EQ(std::ranges::count(calls, "a click"), 0) << name;
    EXPECT_FALSE(button->IsPressed()) << name;
    Touch(TouchPhase::Ended, {});
    Take();
  }
  // In the middle of being told of it.
  button->onDown = [&] { events->SetEnabled(false); };
  // Switching the events off inside the handler ends the press within the same step, with the exit
  // before the up.
  Touch(TouchPhase::Began, {});
  EXPECT_EQ(Take(), (Calls{"a enter", "a down", "a exit", "a up"}));
  events->SetEnabled(true);
  // The first tap destroys the button from within its own down call. Neither the release nor the
  // second tap may reach it, so two notes are all that is heard.
  button->onDown = [&] { scene.DestroyNow(button->sceneObject()); };
  Touch(TouchPhase::Ended, {});
  Tap({});
  Tap({});
  EXPECT_EQ(Take(), (Calls{"a enter", "a down"}));
}

TEST_F(ControlsTest, FingersAreToldApart) {
  AddButton("a", {-100, 0});
  AddButton("b", {100, 0});
  Touch(TouchPhase::Began, {-100, 0}, 0);
  Touch(TouchPhase::Began, {100, 0}, 1);
  ASSERT_NE(events->pointer(1), nullptr);
  Take();
  // Finger 1 stays down on "b", which must hear nothing of this.
  Touch(TouchPhase::Ended, {-100, 0}, 0);
  EXPECT_EQ(Take(), (Calls{"a up", "a click", "a exit"}));
  EXPECT_EQ(events->pointer(0), nullptr);
  // A finger that comes and goes within one frame is seen all the same.
  Post(TouchPhase::Began, {-100, 0}, 0);
  Post(TouchPhase::Moved, {-100, 300}, 0);
  Post(TouchPhase::Ended, {-100, 300}, 0);
  // One step handles the three queued touches in order. The finger was off the button when it
  // lifted, so there is an up but no click.
  world.Step(0, 4);
  EXPECT_EQ(Take(), (Calls{"a enter", "a down", "a exit", "a up"}));
}

TEST_F(ControlsTest, TheFrontCatchesTheTouch) {
  AddButton("behind", {});
  SceneObject* front = MakeCanvas("front", 1);
  Button* button = AddButton("before", {}, front);
  // Gives the name of the button that caught a tap, read from the first note up to its space, or
  // an empty text if no button heard it. Older notes are dropped first.
  const auto tapped = [&] {
    Take();
    Tap({});
    const Calls calls = Take();
    return calls.empty() ? std::string() : calls[0].substr(0, calls[0].find(' '));
  };
  EXPECT_EQ(tapped(), "before");
  front->GetComponent<Canvas>()->sortingOrder = -1;
  EXPECT_EQ(tapped(), "behind");
  // Equal orders go by their distance, then by the hierarchy.
  front->GetComponent<Canvas>()->sortingOrder = 0;
  EXPECT_EQ(tapped(), "before");
  // Index 0 puts this canvas before the other one in the hierarchy; between equals, the later one
  // is in front.
  front->SetSiblingIndex(0);
  EXPECT_EQ(tapped(), "behind");
  // The camera stands at z = -100, so -1 is nearer than 0, and distance counts before the
  // hierarchy.
  front->SetPosition({0, 0, -1});
  EXPECT_EQ(tapped(), "before");
  // A camera in front of the others wins over all orders.
  Camera* top = scene.Create("top")->AddComponent<Camera>();
  top->orthographic = true;
  top->orthographicSize = camera->orthographicSize;
  // Place and size of view match the first camera, so a tap falls on the same canvas point through
  // either of them.
  top->sceneObject()->SetPosition({0, 0, -100});
  top->depth = 1;
  canvas->GetComponent<Canvas>()->worldCamera = top;
  EXPECT_EQ(tapped(), "behind");
  canvas->GetComponent<Canvas>()->SetEnabled(false);
  EXPECT_EQ(tapped(), "before");

  button->GetComponent<ImageGraphic>()->raycastTarget = false;
  EXPECT_EQ(tapped(), "");
  std::vector<RaycastHit2> hits;
  canvas->GetComponent<Canvas>()->SetEnabled(true);
  // The third argument confines the search to that object, whose one graphic no longer takes
  // touches. Without it, the button on the other canvas is found.
  events->RaycastAll({320, 568}, hits, front);
  EXPECT_TRUE(hits.empty());
  events->RaycastAll({320, 568}, hits);
  EXPECT_EQ(hits.size(), 1u);
}

TEST_F(ControlsTest, MasksHideTheirPartsFromTouches) {
  auto* window = Add<ImageGraphic>("window", canvas, {}, {100, 100});
  window->raycastTarget = false;
  window->sceneObject()->AddComponent<Mask>();
  // An item of a list with a canvas of its own.
  SceneObject* item = Add<Canvas>("item", window->sceneObject(), {0, 60}, {100, 50})->sceneObject();
  item->AddComponent<GraphicRaycaster>();
  AddButton("a", {}, item);
  // The window reaches up to y = 50 and the item from 35 to 85, so 45 lies in the visible part and
  // 65 in the part that is cut off.
  Tap({0, 45});
  EXPECT_EQ(Take().size(), 5u);
  Tap({0, 65});
  EXPECT_EQ(Take(), Calls{});
  item->GetComponent<Canvas>()->overrideSorting = true;
  Tap({0, 65});
  EXPECT_EQ(Take().size(), 5u) << "what sorts for itself is not cut";
}

TEST_F(ControlsTest, ControlsTurnTheirColour) {
  Button* button = AddButton("a", {});
  auto* image = button->GetComponent<ImageGraphic>();
  button->targetGraphic = image;
  Touch(TouchPhase::Began, {});
  // This short advance stops partway to the pressed colour; the advance of 1 below is long enough
  // to finish the fade.
  image->AdvanceFade(0.05f);
  EXPECT_GT(image->tint().r, button->colors.pressedColor.r);
  EXPECT_LT(image->tint().r, 1);
  image->AdvanceFade(1);
  EXPECT_EQ(image->tint(), button->colors.pressedColor);
  Touch(TouchPhase::Ended, {});
  button->SetInteractable(false);
  image->AdvanceFade(1);
  EXPECT_EQ(image->tint(), button->colors.disabledColor);
  EXPECT_EQ(image->color(), Color::Clear()) << "the colour itself stays what it was";
}

TEST_F(ControlsTest, TogglesOfAGroupSwitchEachOtherOff) {
  auto* group = canvas->AddComponent<ToggleGroup>();
  Toggle* toggles[3];
  std::string log;
  for (int i = 0; i < 3; i++) {
    toggles[i] = Add<ImageGraphic>("toggle", canvas, {0, 100.0f * i}, {80, 80})->sceneObject()->AddComponent<Toggle>();
    toggles[i]->SetGroup(group);
    toggles[i]->onValueChanged = [&log, i](bool on) { log += std::to_string(i) + (on ? "+" : "-"); };
  }
  Tap({0, 0});
  Tap({0, 100});
  // The toggle that goes off reports before the one that comes on.
  EXPECT_EQ(std::exchange(log, ""), "0+0-1+");
  Tap({0, 100});
  EXPECT_TRUE(toggles[1]->isOn()) << "one stays on";
  group->allowSwitchOff = true;
  Tap({0, 100});
  EXPECT_FALSE(group->AnyTogglesOn());
  toggles[2]->SetInteractable(false);
  Tap({0, 200});
  EXPECT_EQ(log, "1-");
  // The false keeps the callback quiet, but the group still counts this toggle as on: when toggle
  // 0 is switched on below, "2-" is reported first.
  toggles[2]->SetIsOn(true, false);
  EXPECT_EQ(log, "1-");
  Animate(*toggles[0], "isOn", true);
  EXPECT_EQ(log, "1-2-0+");
}

TEST_F(ControlsTest, SlidersAndBarsFollowTheFinger) {
  struct Case { SlideDirection direction; Vector2 at; float value; };
  // The slider spans -100 to 100, so 50 is three quarters of the way, or one quarter when the
  // direction runs backwards.
  const Case cases[] = {{SlideDirection::LeftToRight, {50, 0}, 0.75f}, {SlideDirection::RightToLeft, {50, 0}, 0.25f},
                        {SlideDirection::BottomToTop, {0, 50}, 0.75f}, {SlideDirection::TopToBottom, {0, 50}, 0.25f}};
  for (const Case& c : cases) {
    auto* slider = Add<ImageGraphic>("slider", canvas, {}, {200, 200})->sceneObject()->AddComponent<Slider>();
    slider->handleRect = Add<RectTransform>("handle", slider->sceneObject(), {}, {20, 20});
    slider->fillRect = Add<RectTransform>("fill", slider->sceneObject(), {}, {0, 0});
    slider->direction = c.direction;
    slider->SetMaxValue(10);
    int changes = 0;
    slider->onValueChanged = [&](float) { changes++; };
    Touch(TouchPhase::Began, c.at);
    EXPECT_FLOAT_EQ(slider->normalizedValue(), c.value) << "a press moves the handle to the finger";
    const bool vertical = c.at.x == 0;
    EXPECT_LT(Vector3::Distance(slider->handleRect->sceneObject()->localPosition(), c.at), 1e-3f);
    EXPECT_FLOAT_EQ(vertical ? slider->fillRect->size().y : slider->fillRect->size().x, 200 * c.value);
    Touch(TouchPhase::Moved, c.at * 0.5f);
    // A finger at 25 is at 0.625 of the way, which is 6.25 of 10; backwards it is 0.375 and 3.75.
    EXPECT_FLOAT_EQ(slider->value(), 10 * (0.5f + (c.value - 0.5f) * 0.5f)) << "without any threshold";
    Touch(TouchPhase::Moved, c.at * 9);
    // Far past the end the value stops at 1 or 0, and the bool compares as that number.
    EXPECT_EQ(slider->normalizedValue(), c.value > 0.5f);
    Touch(TouchPhase::Ended, c.at * 9);
    EXPECT_EQ(changes, 3);
    slider->SetWholeNumbers(true);
    slider->SetRawValue(3.4f);
    EXPECT_EQ(slider->value(), 3);
    slider->SetInteractable(false);
    Tap(c.at);
    EXPECT_EQ(slider->value(), 3);
    Animate(*slider, "value", 7.0f);
    // Three changes came from the touches, one from setting 3.4, which became 3, and one from the
    // animated 7. The tap on the greyed slider added none.
    EXPECT_EQ(changes, 5);
    EXPECT_FLOAT_EQ(vertical ? slider->fillRect->size().y : slider->fillRect->size().x, 140);
    // Makes room for the bar, which takes the same place on the canvas.
    slider->sceneObject()->SetActive(false);

    auto* bar = Add<ImageGraphic>("bar", canvas, {}, {200, 200})->sceneObject()->AddComponent<Scrollbar>();
    bar->handleRect = Add<RectTransform>("handle", bar->sceneObject(), {}, vertical ? Vector2(20, 0) : Vector2(0, 20));
    bar->direction = c.direction;
    bar->SetSize(0.5f);
    bar->SetValue(0.5f);
    // Held beside its middle, the handle does not jump.
    Touch(TouchPhase::Began, c.at * 0.5f);
    EXPECT_EQ(bar->value(), 0.5f);
    // The handle covers half of 200 and can travel the other 100. Moving the finger from 25 to 50
    // is a quarter of that, so 0.5 becomes 0.75, or 0.25 when the direction runs backwards.
    Touch(TouchPhase::Moved, c.at);
    EXPECT_FLOAT_EQ(bar->value(), c.value);
    Touch(TouchPhase::Ended, c.at);
    Animate(*bar, "value", 0.5f);
    EXPECT_LT(Vector3::Distance(bar->handleRect->sceneObject()->localPosition(), {}), 1e-3f);
    bar->sceneObject()->SetActive(false);
  }
}

TEST_F(ControlsTest, ArrowKeysMoveTheValueOfTheSelectedControl) {
  auto* slider = Add<ImageGraphic>("slider", canvas, {}, {200, 20})->sceneObject()->AddComponent<Slider>();
  auto* bar = Add<ImageGraphic>("bar", canvas, {0, 100}, {20, 100})->sceneObject()->AddComponent<Scrollbar>();
  bar->direction = SlideDirection::TopToBottom;
  bar->numberOfSteps = 5;
  // Holds the key for one Step call and lets go in a second one. However long it is held here, a
  // press counts as one move.
  const auto press = [&](Key key) {
    bool& held = world.State<Keys>().held[static_cast<size_t>(key)];
    held = true;
    world.Step(0, 3);
    held = false;
    world.Step(0, 1);
  };
  press(Key::Right);
  EXPECT_EQ(slider->value(), 0);
  Tap({});
  press(Key::Right);
  press(Key::Up);
  // Right adds a tenth, and Up does nothing to a slider that lies flat. No handle or fill is
  // assigned, so the tap selected the slider without moving its value.
  EXPECT_FLOAT_EQ(slider->value(), 0.1f);
  Tap({0, 100});
  press(Key::Down);
  // Five steps have four gaps of 0.25 between them, and down is forward in this direction.
  EXPECT_FLOAT_EQ(bar->value(), 0.25f);
  EXPECT_FLOAT_EQ(slider->value(), 0.1f);
}

namespace {

/// A window of 200 x 200 over a vertical list of 200 x 1000.
class ScrollRectTest : public ControlsTest {
 protected:
  // The content hangs by its top edge, so y is 0 at the top of the list, grows as the list moves
  // up and ends at 1000 - 200 = 800.
  ScrollRectTest() {
    auto* image = Add<ImageGraphic>("list", canvas, {}, {200, 200});
    scroll = image->sceneObject()->AddComponent<ScrollRect>();
    scroll->content = Add<RectTransform>("content", scroll->sceneObject(), {}, {200, 1000});
    scroll->content->SetPivot({0.5f, 1});
    scroll->content->SetAnchors({0.5f, 1}, {0.5f, 1});
    scroll->content->SetAnchoredPosition({});
    scroll->horizontal = false;
    // The top of the content is at 100 and its middle 500 below that, so 480 above the middle is y
    // = 80 on the canvas, where the drag test puts its finger down.
    button = AddButton("item", {0, 480}, scroll->content->sceneObject());
  }
  float y() const { return scroll->content->anchoredPosition().y; }

  ScrollRect* scroll;
  Button* button;
};

}  // namespace

TEST_F(ScrollRectTest, ADragTakesTheTouchFromTheButton) {
  Touch(TouchPhase::Began, {0, 80});
  Take();
  Touch(TouchPhase::Moved, {0, 83});
  EXPECT_EQ(y(), 0) << "below the threshold";
  // The drag begins here, and the list moves by what follows: 96 - 86 = 10, not the 16 since the
  // finger came down.
  Touch(TouchPhase::Moved, {0, 86});
  EXPECT_EQ(Take(), Calls{"item up dragging"});
  Touch(TouchPhase::Moved, {50, 96});
  EXPECT_NEAR(y(), 10, 1e-3f);
  EXPECT_EQ(scroll->content->anchoredPosition().x, 0);
  Touch(TouchPhase::Ended, {50, 96});
  EXPECT_EQ(Take(), Calls{"item exit"}) << "no click after a drag";
}

TEST_F(ScrollRectTest, ItGlidesToAStand) {
  Vector2 at = Drag({0, -50}, {0, 10}, 10);
  const float dragged = y();
  EXPECT_GT(scroll->velocity.y, 250) << "10 units a frame are 300 a second";
  Touch(TouchPhase::Ended, at);
  world.Step(1, 1);
  EXPECT_GT(y(), dragged);
  // The limit of 300 turns a list that does not come to rest into a failed check instead of an
  // endless loop.
  for (int i = 0; i < 300 && scroll->velocity != Vector2(); i++) world.Step(1, 1);
  EXPECT_EQ(scroll->velocity, Vector2());
  const float rest = y();
  world.Step(1, 5);
  EXPECT_EQ(y(), rest);

  // Positions that code sets give no speed, not even under a finger; a touch stops the list.
  scroll->content->SetAnchoredPosition({0, 300});
  world.Step(1, 1);
  EXPECT_EQ(scroll->velocity, Vector2());
  at = Drag({0, 0}, {0, 10}, 1);
  // This jump of about 200 units within one frame would be some 6000 a second if it counted as
  // dragging.
  scroll->content->SetAnchoredPosition({0, 100});
  world.Step(1, 1);
  EXPECT_LT(std::abs(scroll->velocity.y), 300);
  Touch(TouchPhase::Ended, at);
  scroll->velocity = {0, 500};
  Touch(TouchPhase::Began, {});
  EXPECT_EQ(scroll->velocity, Vector2());
  Touch(TouchPhase::Ended, {});

  scroll->velocity = {0, 500};
  scroll->SetEnabled(false);
  const float still = y();
  world.Step(1, 3);
  EXPECT_EQ(y(), still) << "switched off it stands still";
}

TEST_F(ScrollRectTest, ItsEndsHold) {
  // Pulled by 100 beyond its upper end.
  for (const ScrollMovement type : {ScrollMovement::Unrestricted, ScrollMovement::Elastic, ScrollMovement::Clamped}) {
    scroll->movementType = type;
    scroll->content->SetAnchoredPosition({});
    scroll->StopMovement();
    // The first move of 20 only gets the drag past its threshold; the other five pull by 100.
    const Vector2 at = Drag({0, 90}, {0, -20}, 6);
    // Unrestricted content follows the finger in full, elastic content gives way by a part, and
    // clamped content stays where it is.
    const Vector2 range = type == ScrollMovement::Unrestricted ? Vector2(-100.1f, -99.9f)
                          : type == ScrollMovement::Elastic    ? Vector2(-60, -20)
                                                               : Vector2(-0.01f, 0.01f);
    EXPECT_GE(y(), range.x);
    EXPECT_LE(y(), range.y);
    Touch(TouchPhase::Ended, at);
    // Keeps the largest y on the way back, since the final position alone would not show that the
    // list had shot past its end.
    float highest = -1000;
    for (int i = 0; i < 200; i++) {
      world.Step(1, 1);
      highest = std::max(highest, y());
    }
    EXPECT_EQ(scroll->velocity, Vector2());
    // Without limits there is no end to come back to.
    if (type == ScrollMovement::Unrestricted) continue;
    EXPECT_NEAR(y(), 0, 0.01f) << "it comes back to its end";
    EXPECT_LE(highest, 0.01f) << "and not past it";
  }
  // A throw against the lower end.
  scroll->movementType = ScrollMovement::Clamped;
  // At 30 frames a second this is more than 3000 units in one frame, so the list must be caught at
  // 800 and lose its speed.
  scroll->velocity = {0, 100'000};
  world.Step(1, 1);
  EXPECT_FLOAT_EQ(y(), 800);
  EXPECT_EQ(scroll->velocity, Vector2());
  // A list that is shorter than its window stays at the top.
  scroll->content->SetSizeDelta({200, 50});
  world.Step(1, 1);
  scroll->velocity = {0, 10};
  world.Step(1, 1);
  EXPECT_NEAR(y(), 0, 0.01f);
}

TEST_F(ScrollRectTest, AListThatOpensFromNothingBeginsAtItsTop) {
  // At scale zero the window and its content have no extent in the world. The steps spent like
  // that, and those after the scale returns, must not shift the content.
  scroll->sceneObject()->SetLocalScale({});
  world.Step(1, 10);
  scroll->sceneObject()->SetLocalScale({1, 1, 1});
  world.Step(1, 10);
  EXPECT_EQ(y(), 0);
}

TEST_F(ScrollRectTest, BarsAndContentMoveEachOther) {
  Scrollbar* bar = Add<ImageGraphic>("bar", canvas, {150, 0}, {20, 200})->sceneObject()->AddComponent<Scrollbar>();
  bar->handleRect = Add<RectTransform>("handle", bar->sceneObject(), {}, {20, 0});
  bar->direction = SlideDirection::BottomToTop;
  std::vector<float> values;
  bar->onValueChanged = [&](float value) { values.push_back(value); };
  scroll->verticalScrollbar = bar;
  world.Step(1, 1);
  EXPECT_FLOAT_EQ(bar->size(), 0.2f);
  EXPECT_EQ(bar->value(), 1) << "1 is the top";
  scroll->content->SetAnchoredPosition({0, 800});
  world.Step(1, 1);
  EXPECT_EQ(bar->value(), 0);
  // At value 0 the handle, a fifth of 200, covers -100 to -60, so the finger takes hold of it at
  // -90. Moving 80 of the 160 it can travel gives 0.5, and half of 800 is 400.
  Drag({150, -90}, {0, 80}, 1);
  EXPECT_FLOAT_EQ(bar->value(), 0.5f);
  EXPECT_NEAR(y(), 400, 0.1f);
  // The three values are 1 and 0, which came from the content, and 0.5 from the finger.
  EXPECT_EQ(values.size(), 3u) << "the bar's own callback stays free";
  int moves = 0;
  scroll->onValueChanged = [&](Vector2) { moves++; };
  bar->SetValue(0);
  world.Step(1, 1);
  // The bar moves the content and the content sets the bar, and this circle must settle with a
  // single report.
  EXPECT_EQ(moves, 1);

  scroll->verticalScrollbarVisibility = ScrollbarVisibility::AutoHide;
  scroll->content->SetSizeDelta({200, 100});
  world.Step(1, 1);
  EXPECT_FALSE(bar->sceneObject()->activeSelf());
  scroll->content->SetSizeDelta({200, 1000});
  world.Step(1, 1);
  EXPECT_TRUE(bar->sceneObject()->activeSelf());
}

TEST_F(ScrollRectTest, TheViewportTakesTheRoomOfAHiddenBar) {
  auto* viewport = Add<RectTransform>("viewport", scroll->sceneObject(), {}, {10, 10});
  viewport->SetPivot({0, 1});
  scroll->content->sceneObject()->SetParent(viewport->sceneObject(), false);
  scroll->viewport = viewport;
  scroll->verticalScrollbar = Add<Scrollbar>("bar", scroll->sceneObject(), {}, {20, 200});
  scroll->verticalScrollbarVisibility = ScrollbarVisibility::AutoHideAndExpandViewport;
  viewport->SetAnchors({0, 0}, {1, 1});
  viewport->SetSizeDelta({});
  viewport->SetAnchoredPosition({});
  world.Step(1, 1);
  // The bar takes 20 of the 200. With the pivot at the upper left, the width is lost on the right
  // and that corner stays in place.
  EXPECT_EQ(viewport->size(), Vector2(180, 200));
  EXPECT_EQ(viewport->worldCorners()[1], Vector3(-100, 100));
  scroll->content->SetSizeDelta({200, 100});
  world.Step(1, 1);
  EXPECT_EQ(viewport->size(), Vector2(200, 200));
}

TEST_F(ScrollRectTest, TheWheelTurnsTheListBelowIt) {
  const Vector3 screen = camera->WorldToScreenPoint({0, 80});
  // A turn of -2 carries the list 80 units toward its end. The second turn happens near a corner
  // of the screen, off the list, and moves nothing.
  world.touches().PostWheel(-2, {screen.x, screen.y});
  world.Step(1, 1);
  EXPECT_FLOAT_EQ(y(), 80);
  world.touches().PostWheel(-2, {5, 5});
  world.Step(1, 1);
  EXPECT_FLOAT_EQ(y(), 80);
}

TEST_F(ControlsTest, InputFieldsTakeWhatTheirRulesAllow) {
  auto* field = Add<ImageGraphic>("field", canvas, {}, {200, 40})->sceneObject()->AddComponent<InputField>();
  field->textComponent = Add<TextGraphic>("text", field->sceneObject(), {}, {200, 40});
  field->placeholder = Add<TextGraphic>("placeholder", field->sceneObject(), {}, {200, 40});
  Device::Current().hasKeys = true;
  std::string ended;
  int changes = 0;
  field->onEndEdit = [&](const std::string& text) { ended += text + ";"; };
  field->onValueChanged = [&](const std::string&) { changes++; };

  Tap({});
  ASSERT_TRUE(field->isFocused());
  // Types as a system keyboard would: the text goes into the keyboard's own line, and the field
  // takes it over in the next step.
  const auto type = [&](std::string_view text) {
    Device::Current().keyboard()->text += text;
    world.Step(1, 1);
  };
  type("ab");
  EXPECT_EQ(field->text(), "ab");
  EXPECT_EQ(field->textComponent->text(), "ab");
  EXPECT_FALSE(field->placeholder->enabled());

  // Each unit is asked for once, when it is typed.
  std::u16string asked;
  // Returning 0 drops the unit, and returning another one replaces it. `asked` notes the calls:
  // neither units accepted earlier nor the y put in for an x may be offered again.
  field->onValidateInput = [&](const std::string&, int32_t place, char16_t unit) -> char16_t {
    asked += unit;
    return unit >= '0' && unit <= '9' ? 0 : unit == 'x' ? 'y' : unit;
  };
  type("1x");
  type("x2あ");
  EXPECT_EQ(field->text(), "abyyあ");
  EXPECT_EQ(Device::Current().keyboard()->text, "abyyあ") << "the keyboard's line follows";
  EXPECT_EQ(ToUtf8(asked), "1xx2あ");
  field->characterLimit = 6;
  // The text has five units, so c still fits the limit of 6 and d does not.
  type("cd");
  EXPECT_EQ(field->text(), "abyyあc");
  Device::Current().keyboard()->text = "ab";
  world.Step(1, 1);
  EXPECT_EQ(field->text(), "ab");
  // One change for each step that altered the text: the first "ab", then y, then yあ, then c, and
  // the cut back to "ab".
  EXPECT_EQ(changes, 5);
  EXPECT_EQ(ended, "");
  Device::Current().keyboard()->done = true;
  Device::Current().keyboard()->visible = false;
  world.Step(1, 1);
  EXPECT_EQ(std::exchange(ended, ""), "ab;");

  // Given up, it is what it was.
  Tap({});
  type("cd");
  // Cancelling throws away what was typed since the tap, but onEndEdit is still called, with the
  // restored text.
  Device::Current().keyboard()->cancelled = true;
  Device::Current().keyboard()->visible = false;
  world.Step(1, 1);
  EXPECT_EQ(field->text(), "ab");
  EXPECT_EQ(std::exchange(ended, ""), "ab;");

  // A letter of two units goes whole, and the keyboard follows what the game writes.
  field->keyboardType = 4;
  Tap({});
  EXPECT_TRUE(Device::Current().keyboard()->numberPad);
  // Text set by the game does not go through the validator, which would have dropped these digits.
  // It leaves one unit below the limit, too little for the emoji's two.
  field->SetText("12345");
  type("😀");
  EXPECT_EQ(field->text(), "12345");

  // A touch elsewhere ends the edit.
  Tap({0, 300});
  EXPECT_FALSE(field->isFocused());
  EXPECT_FALSE(Device::Current().keyboard()->visible);
  field->readOnly = true;
  Tap({});
  EXPECT_FALSE(field->isFocused());
}
