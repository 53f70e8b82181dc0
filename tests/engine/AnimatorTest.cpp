/*
 * Tests how an Animator enters states, moves a pose along curves and sends events. SetUp builds a
 * controller with three states on a root object, whose child panel is moved by the curves and
 * whose Listener notes the events. A trigger takes effect with the next Advance, and stepping the
 * world then moves time on, writes the pose and fires the events that were passed. The numbers
 * rest on 30 ticks a second.
 */
#include "engine/Animator.h"
#include "engine/RectTransform.h"
#include "engine/World.h"

using namespace engine;

namespace {

// A target for curves that write to fields. It counts how often it is told of a change, which
// shows whether a resting pose still writes.
struct Painted : Component {
  DECLARE_CLASS()
  void HandleFieldsChanged() override { ++changes; }
  Color color;
  float fade = 0;
  int32_t number = 0;
  int changes = 0;
};
// Tracks look a field up by these names, so a name that is not listed here leads nowhere.
DEFINE_CLASS(Painted, Component, "Painted", FIELD(Painted, color), FIELD(Painted, fade), FIELD(Painted, number))

struct Listener final : Component, AnimationEventReceiver {
  DECLARE_CLASS()
  void OnAnimationEvent(const AnimationEvent& event) override {
    // The number is always appended, so an event without one, such as Finish, is heard as
    // "Finish0".
    heard.push_back(event.method + std::to_string(event.number));
    if (react) react(event);
  }
  // Empties the list as well, so each check sees only what came since the last one.
  std::vector<std::string> Take() { return std::exchange(heard, {}); }
  std::vector<std::string> heard;
  std::function<void(const AnimationEvent&)> react;
};
DEFINE_CLASS(Listener, Component, "Listener")

using Names = std::vector<std::string>;
using Target = AnimationTrack::Target;

class AnimatorTest : public testing::Test {
 protected:
  static constexpr float FRAME = Clock::TICK_SECONDS;

  void SetUp() override {
    // Makes the class known by its name, which is all that a field track holds.
    const ClassInfo* list[] = {&Painted::Class()};
    classes::Add(list);
    // Lasts one second without looping. Its x runs from 0 to 30, one unit a tick, so x tells how
    // many ticks have been played; y and z have no curve.
    controller->states.push_back({"open", 1, false, 1,
                                  {{"panel", Target::Position, "", "", {Curve::Linear(0, 0, 1, 30)}}},
                                  {{0, "Receive", 1}, {0.5f, "Receive", 2}, {1, "Finish"}}});
    // Loops every half second, that is every 15 ticks, with one event at the start of each pass.
    controller->states.push_back({"wait", 0.5f, true, 1, {}, {{0, "Again"}}});
    controller->states.push_back(
        {"close", 0.2f, false, 1, {{"panel", Target::Position, "", "", {Curve::Linear(0, 5, 0.2f, 5)}}}, {}});
    controller->otherParameters = {"count"};
    panel->SetLocalPosition({7, 8, 9});
    listener = root->AddComponent<Listener>();
    animator = root->AddComponent<Animator>();
    animator->SetController(controller);
  }
  /// As the game plays an animation: by its trigger, then from a given second on.
  void Play(const char* name, float seconds = -std::numeric_limits<float>::infinity()) {
    // Advance(0) lets no time pass but makes the trigger take effect; only then is the state moved
    // to the wanted second. The last Advance(0) puts the pose of that second in place. Minus
    // infinity stands for no given second, and the state begins at its start.
    animator->SetTrigger(name);
    animator->Advance(0);
    animator->PlayInFixedTime(AnimationHash(name), -1, seconds);
    animator->Advance(0);
  }
  void Run(int frames) {
    while (frames-- > 0) world.Step(1, 1);
  }
  bool Current(const char* name) const { return animator->currentState().shortNameHash == AnimationHash(name); }

  // The order of these members matters: scene, root and panel are each made from one declared
  // above them.
  World world;
  Scene& scene = world.scene();
  std::shared_ptr<AnimationController> controller = std::make_shared<AnimationController>();
  SceneObject* root = scene.Create("root");
  SceneObject* panel = scene.Create("panel", root);
  Listener* listener = nullptr;
  Animator* animator = nullptr;
};

TEST_F(AnimatorTest, AnimationsAreTriggersAndStates) {
  // Each of the three states brings a trigger of its own name, and "count" follows behind them. It
  // is a parameter only, so there is no state for it.
  ASSERT_EQ(animator->parameterCount(), 4);
  EXPECT_EQ(animator->parameterName(0), "open");
  EXPECT_EQ(animator->parameterName(3), "count");
  EXPECT_FALSE(animator->HasState(AnimationHash("count")));
  EXPECT_EQ(animator->currentState().length, 0) << "nothing plays by itself";

  animator->SetTrigger("open");
  animator->Advance(0);
  EXPECT_TRUE(Current("open"));
  Run(30);
  EXPECT_GE(animator->currentState().normalizedTime, 1);
  animator->SetTrigger("close");
  animator->Advance(0);
  EXPECT_TRUE(Current("close")) << "also when the state before it had finished";
  animator->SetTrigger("nothing");
  animator->Advance(0);
  EXPECT_TRUE(Current("close"));
}

TEST_F(AnimatorTest, AStateEndsOnTheFrameAndHoldsItsLastPose) {
  // At 60 frames a second the state must still be running after 59 frames and be finished after
  // 60, although 1/60 is not exact and the sum could fall just short of 1.
  for (int fps : {30, 60, 20}) {
    Play("open");
    EXPECT_EQ(panel->localPosition(), Vector3(0, 8, 9)) << "at once, and only what has a curve";
    for (int frame = 0; frame < fps; ++frame) {
      EXPECT_LT(animator->currentState().normalizedTime, 1) << fps << " " << frame;
      world.RunFrame(1.0f / static_cast<float>(fps));
    }
    EXPECT_GE(animator->currentState().normalizedTime, 1) << fps;
    EXPECT_FLOAT_EQ(panel->localPosition().x, 30);
  }
  Run(30);
  // The time is not held at the end like the pose: 30 more ticks take it from 1 to 2.
  EXPECT_FLOAT_EQ(animator->currentState().normalizedTime, 2) << "goes on";
  panel->SetLocalPosition({1, 2, 3});
  Run(1);
  EXPECT_EQ(panel->localPosition(), Vector3(30, 2, 3)) << "written over what code has put there";
}

TEST_F(AnimatorTest, StartsFromAnyFrame) {
  for (int frame = 1; frame < 30; ++frame) {
    Play("open", static_cast<float>(frame) / 30);
    const AnimationStateInfo state = animator->currentState();
    // The cast cuts off, so a time even slightly too short would show the frame before. Frame 7
    // must come back as 7, not as 6.99 cut to 6.
    EXPECT_EQ(static_cast<int>(state.normalizedTime * state.length * 30), frame);
    EXPECT_NEAR(panel->localPosition().x, frame, 1e-4f);
    // Play wants a share of the length where PlayInFixedTime wants seconds, hence the division by
    // the length.
    animator->Play(state.fullPathHash, 0, static_cast<float>(frame) / (state.length * 30));
    EXPECT_EQ(static_cast<int>(animator->currentState().normalizedTime * state.length * 30), frame);
  }
}

TEST_F(AnimatorTest, EventsFireOnceInOrderAndNeverInsideThePlayCall) {
  Play("open");
  EXPECT_EQ(listener->Take(), Names());
  // The event at second 0 waits for the first tick after the call.
  Run(1);
  EXPECT_EQ(listener->Take(), Names{"Receive1"});
  Run(29);
  EXPECT_EQ(listener->Take(), (Names{"Receive2", "Finish0"}));
  Run(60);
  EXPECT_EQ(listener->Take(), Names());

  // The event that lies exactly on the starting second still belongs to the part that is played.
  Play("open", 0.5f);
  Run(30);
  EXPECT_EQ(listener->Take(), (Names{"Receive2", "Finish0"})) << "those before the start do not fire";

  Play("wait");
  // Passes begin at ticks 0, 15 and 30, so 31 ticks reach the start of the third.
  Run(31);
  EXPECT_EQ(listener->Take(), (Names{"Again0", "Again0", "Again0"})) << "once in each pass";
}

TEST_F(AnimatorTest, ALongFrameSwallowsNoNumberThatSomebodyPolls) {
  Play("open");
  // Five seconds pass all three events at once, but only the first Receive goes out. The second
  // would overwrite its number before a tick could read it, so it waits, and Finish waits behind
  // it to keep the order.
  animator->Advance(5);
  EXPECT_EQ(listener->Take(), Names{"Receive1"});
  world.Step(0, 1);
  EXPECT_EQ(listener->Take(), Names()) << "a frame without a tick in which to poll";
  Run(1);
  EXPECT_EQ(listener->Take(), (Names{"Receive2", "Finish0"}));
}

TEST_F(AnimatorTest, AnEventMayPlayHideOrDestroy) {
  listener->react = [&](const AnimationEvent& event) {
    // Leaving "open" from inside its own event must drop the events it still had to send.
    if (event.number == 1) Play("close");
  };
  Play("open");
  Run(30);
  EXPECT_TRUE(Current("close"));
  EXPECT_EQ(listener->Take(), Names{"Receive1"});

  listener->react = [&](const AnimationEvent&) { animator->SetController(nullptr); };
  Play("open");
  Run(30);
  EXPECT_EQ(animator->currentState().length, 0);

  animator->SetController(controller);
  // Destroys the animator while it is sending an event. The second tick of the run shows that the
  // world goes on without it.
  listener->react = [&](const AnimationEvent&) { scene.DestroyNow(root); };
  Play("open");
  Ref<Animator> gone = animator;
  Run(2);
  EXPECT_EQ(gone, nullptr);
}

TEST_F(AnimatorTest, SpeedAndTimeScale) {
  Play("open");
  animator->speed = 0;
  Run(30);
  EXPECT_EQ(animator->currentState().normalizedTime, 0);
  // Six ticks at double speed give 12. Six more at double speed and half the time scale give 6,
  // which makes 18.
  animator->speed = 2;
  Run(6);
  world.clock().timeScale = 0.5f;
  Run(6);
  EXPECT_NEAR(panel->localPosition().x, 18, 1e-4f);
  world.clock().timeScale = 0;
  Run(6);
  EXPECT_NEAR(panel->localPosition().x, 18, 1e-4f);
}

TEST_F(AnimatorTest, HiddenAnimatorsStandStillAndLoseTheirState) {
  Play("open");
  Run(6);
  animator->SetEnabled(false);
  Run(6);
  // A disabled animator ignores a direct Advance just as it ignores the ticks, so x stays at 6.
  animator->Advance(1);
  EXPECT_NEAR(panel->localPosition().x, 6, 1e-4f);
  animator->SetEnabled(true);
  EXPECT_TRUE(Current("open")) << "a switched-off component keeps it";

  // With this set, hiding the object only pauses the state: x goes on from 6 and reaches 12 six
  // ticks later.
  animator->keepStateOnDisable = true;
  root->SetActive(false);
  animator->Advance(1);
  root->SetActive(true);
  Run(6);
  EXPECT_NEAR(panel->localPosition().x, 12, 1e-4f);

  animator->keepStateOnDisable = false;
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_EQ(animator->currentState().length, 0);
  // The default is an index into the states, here "close", and it is entered on the next tick once
  // nothing else plays.
  controller->defaultState = 2;
  Run(1);
  EXPECT_TRUE(Current("close"));
}

TEST_F(AnimatorTest, CurvesReachFieldsRectanglesAndParts) {
  auto ramp = [](float to) { return Curve::Linear(0, 0, 1, to); };
  SceneObject* icon = scene.Create("icon", panel);
  auto* painted = icon->AddComponent<Painted>();
  auto* rect = icon->AddComponent<RectTransform>();
  AnimationState state{"all"};
  // An empty curve leaves its axis alone. Steps are made with infinite tangents: "late" stays
  // active until 0.5 and is switched off there. The track for a missing field must be skipped
  // without disturbing the others.
  state.tracks = {
      {"panel", Target::EulerAngles, "", "", {{}, ramp(90)}},
      {"panel", Target::Scale, "", "", {ramp(2), ramp(2), ramp(2)}},
      {"panel/icon", Target::Color, "", "", {ramp(0.2f), ramp(0.4f), ramp(0.6f)}},
      {"panel/icon", Target::Alpha, "", "", {ramp(1)}},
      {"panel/icon", Target::Field, "Painted", "fade", {ramp(4)}},
      {"panel/icon", Target::Field, "Painted", "number", {ramp(9)}},
      {"panel/icon", Target::Field, "Painted", "missing", {ramp(9)}},
      {"panel/icon", Target::AnchoredPosition, "", "", {{}, ramp(50)}},
      {"panel/icon", Target::Size, "", "", {ramp(20), ramp(10)}},
      {"late", Target::Active, "", "", {{{{0, 1, 0, INFINITY}, {0.5f, 0, INFINITY, 0}}}}},
  };
  controller->states.push_back(state);
  // Played once while "late" does not exist yet, so the next Play has to find the new object.
  Play("all");
  SceneObject* late = scene.Create("late", root);
  Play("all", 0.49f);
  EXPECT_TRUE(late->activeSelf()) << "steps hold their value";
  Play("all", 1);
  EXPECT_EQ(panel->localEulerAngles(), Vector3(0, 90, 0));
  EXPECT_EQ(panel->localScale(), Vector3(2, 2, 2));
  EXPECT_EQ(painted->color, (Color{0.2f, 0.4f, 0.6f, 1}));
  EXPECT_EQ(painted->fade, 4);
  EXPECT_EQ(painted->number, 9);
  EXPECT_EQ(rect->anchoredPosition(), Vector2(0, 50));
  EXPECT_EQ(rect->sizeDelta(), Vector2(20, 10));
  EXPECT_FALSE(late->activeSelf());
  // From here on the curves give the same values each tick, so the count must stand still.
  const int changes = painted->changes;
  Run(10);
  EXPECT_EQ(painted->changes, changes) << "a pose at rest tells nobody";
}

}  // namespace
