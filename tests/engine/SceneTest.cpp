/*
 * Runs a World step by step and checks which hooks its components get, in what order, and what
 * becomes of objects, poses, rectangles, routines and time. Each Probe writes its hooks to the
 * shared list calls, which a test empties with Take before it looks at the next stretch. Through
 * react a test can change the scene in the middle of a hook. Step takes the number of ticks first
 * and of frames second, so either can be run without the other; both last a thirtieth of a second.
 */
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include "engine/World.h"

#include <thread>

using namespace engine;

namespace {

std::vector<std::string> calls;

/// Notes its hooks, and does what a test tells it to in the middle of them.
class Probe : public Component {
 public:
  DECLARE_CLASS()
  void HandleAwake() override { Note("awake"); }
  void HandleEnable() override { Note("enable"); }
  void HandleStart() override { Note("start"); }
  void HandleTick() override { Note("tick"); }
  void HandleFrame() override { Note("frame"); }
  void HandleDisable() override { Note("disable"); }
  void HandleDestroy() override { Note("destroy"); }
  // Leaves out the object's name and does not call react, so an entry reads as method:text.
  void HandleText(std::string_view method, std::string_view text) override {
    calls.push_back(std::string(method) + ":" + std::string(text));
  }

  Ref<Probe> friend_;
  std::vector<Ref<SceneObject>> objects;
  int32_t number = 0;
  std::function<void(std::string_view)> react;

 private:
  void Note(std::string_view hook) {
    calls.push_back(name() + " " + std::string(hook));
    // Comes last because react may end this very component, after which no member may be touched.
    if (react) react(hook);
  }
};
DEFINE_CLASS(Probe, Component, "Probe", FIELD(Probe, friend_), FIELD(Probe, objects), FIELD(Probe, number))

class EarlyProbe final : public Probe {
 public:
  DECLARE_CLASS()
};
// The order of -10 puts its ticks and frames ahead of Probe's; starts still come in the order of
// creation.
DEFINE_CLASS_ORDERED(EarlyProbe, Probe, "EarlyProbe", -10)

class SceneTest : public testing::Test {
 protected:
  void SetUp() override { calls.clear(); }
  std::vector<std::string> Take() { return std::exchange(calls, {}); }
  using Calls = std::vector<std::string>;

  World world;
  Scene& scene = world.scene();
};

}  // namespace

TEST_F(SceneTest, HooksComeInOrderAndStopWithTheObject) {
  SceneObject* a = scene.Create("a");
  Probe* probe = a->AddComponent<Probe>();
  EXPECT_EQ(Take(), (Calls{"a awake", "a enable"}));
  scene.Create("b")->AddComponent<EarlyProbe>();
  Take();
  world.Step(1, 1);
  EXPECT_EQ(Take(), (Calls{"a start", "b start", "b tick", "a tick", "b frame", "a frame"}));

  // A Ref turns false when its target ends, while the plain pointers probe and a would then
  // dangle.
  const Ref<Probe> handle = probe;
  const Ref<SceneObject> object = a;
  probe->react = [&](std::string_view hook) {
    if (hook == "tick") scene.Destroy(a);
  };
  world.Step(1, 0);
  EXPECT_TRUE(handle) << "a queued object lives until the frame ends";
  world.Step(0, 1);
  EXPECT_FALSE(handle);
  EXPECT_FALSE(object);
  Take();
  world.Step(1, 1);
  EXPECT_EQ(Take(), (Calls{"b tick", "b frame"}));
}

TEST_F(SceneTest, HooksMayChangeTheListsTheyAreCalledFrom) {
  Probe* first = scene.Create("first")->AddComponent<Probe>();
  Probe* second = scene.Create("second")->AddComponent<Probe>();
  const Ref<Probe> victim = second;
  first->react = [&](std::string_view hook) {
    if (hook != "tick" || !victim) return;
    scene.DestroyNow(victim->sceneObject());
    scene.Create("new")->AddComponent<Probe>();
    scene.DestroyNow(first->sceneObject());  // itself, in the middle of its own hook
  };
  world.Step(1, 0);
  EXPECT_FALSE(victim);
  Take();
  world.Step(1, 0);
  // The new object gets its start here, so it did not begin in the step whose tick hook made it.
  EXPECT_EQ(Take(), (Calls{"new start", "new tick"}));
}

TEST_F(SceneTest, ShowingReachesAllThoughHooksMoveOrEndTheirObjects) {
  for (const bool ends : {false, true}) {
    SceneObject* parent = scene.Create("parent");
    parent->SetActive(false);
    Probe* first = scene.Create("a", parent)->AddComponent<Probe>();
    for (const char* name : {"b", "c"}) scene.Create(name, parent)->AddComponent<Probe>();
    // This runs while the parent is still showing its children. When a moves to the end, b slides
    // into its place, and a walk by plain index would skip b; hence the count of exactly one for b
    // and c.
    first->react = [&](std::string_view hook) {
      if (hook != "enable") return;
      if (ends) scene.DestroyNow(first->sceneObject());
      else first->sceneObject()->SetSiblingIndex(1000);
    };
    Take();
    parent->SetActive(true);
    const Calls calls = Take();
    for (const char* call : {"b enable", "c enable"}) EXPECT_EQ(std::ranges::count(calls, call), 1) << call;
  }
}

TEST_F(SceneTest, AnObjectOutlivesItsRectangle) {
  SceneObject* object = scene.Create("object");
  scene.DestroyNow(object->AddComponent<RectTransform>());
  object->SetLocalPosition({1, 2, 3});
  EXPECT_EQ(object->rectTransform(), nullptr);
}

TEST_F(SceneTest, InactiveObjectsRestButAwake) {
  SceneObject* parent = scene.Create("parent");
  parent->SetActive(false);
  Probe* probe = scene.Create("child", parent)->AddComponent<Probe>();
  EXPECT_EQ(Take(), Calls{"child awake"});
  world.Step(1, 1);
  EXPECT_EQ(Take(), Calls{});
  parent->SetActive(true);
  world.Step(1, 0);
  EXPECT_EQ(Take(), (Calls{"child enable", "child start", "child tick"}));
  probe->SetEnabled(false);
  world.Step(1, 1);
  EXPECT_EQ(Take(), Calls{"child disable"});
}

TEST_F(SceneTest, ComponentsAreFoundByTheirClassInOrderOfCreation) {
  Probe* a = scene.Create("a")->AddComponent<Probe>();
  Probe* b = scene.Create("b")->AddComponent<EarlyProbe>();
  Probe* c = scene.Create("c")->AddComponent<Probe>();
  scene.CreateTemplate("template")->AddComponent<Probe>();
  std::vector<Probe*> found;
  scene.CollectAll(found);
  // The early order of b does not count here, and the probe in the template is left out.
  EXPECT_EQ(found, (std::vector<Probe*>{a, b, c}));
  EXPECT_EQ(scene.FindComponent<EarlyProbe>(), b);
  a->SetEnabled(false);
  // A disabled component is passed over, and b is found because its class derives from Probe.
  EXPECT_EQ(scene.FindComponent<Probe>(), b);
  scene.DestroyNow(b->sceneObject());
  EXPECT_EQ(scene.FindComponent<EarlyProbe>(), nullptr);
  EXPECT_EQ(scene.FindComponent<Probe>(), c);
}

TEST_F(SceneTest, ACloneKeepsItsReferencesInside) {
  SceneObject* source = scene.CreateTemplate("source");
  SceneObject* child = scene.Create("child", source);
  SceneObject* outside = scene.Create("outside");
  Probe* a = source->AddComponent<Probe>();
  Probe* b = child->AddComponent<Probe>();
  a->friend_ = b;
  b->friend_ = a;
  a->number = 7;
  a->objects = {child, outside};
  child->SetLocalEulerAngles({0, 90, 0});
  EXPECT_EQ(Take(), Calls{}) << "templates get no hooks";

  SceneObject* copy = scene.Clone(*source);
  Probe* twin = copy->GetComponent<Probe>();
  EXPECT_EQ(copy->name(), "source");
  EXPECT_EQ(twin->number, 7);
  ASSERT_EQ(copy->childCount(), 1);
  // References to what lies inside the source lead to the counterparts in the copy, while outside,
  // which was not cloned, stays the same object.
  EXPECT_EQ(twin->friend_.get(), copy->child(0)->GetComponent<Probe>());
  EXPECT_EQ(twin->friend_->friend_.get(), twin);
  EXPECT_EQ(twin->objects[0].get(), copy->child(0));
  EXPECT_EQ(twin->objects[1].get(), outside);
  EXPECT_EQ(copy->child(0)->localEulerAngles(), Vector3(0, 90, 0));
  EXPECT_EQ(scene.Find("source"), copy);
}

TEST_F(SceneTest, PosesFollowTheHierarchy) {
  SceneObject* parent = scene.Create("parent");
  parent->SetPosition({10, 0, 0});
  parent->SetLocalEulerAngles({0, 90, 0});
  parent->SetLocalScale({2, 2, 2});
  SceneObject* child = scene.Create("child");
  child->SetPosition({10, 0, -4});
  child->SetParent(parent);
  EXPECT_LT(Vector3::Distance(child->position(), {10, 0, -4}), 1e-4f);
  // The quarter turn points the parent's own x to -z, and its scale of 2 halves the distance, so 4
  // units along -z become 2 along x. The child's local scale has to become 0.5 for its size in the
  // world to stay 1.
  EXPECT_LT(Vector3::Distance(child->localPosition(), {2, 0, 0}), 1e-4f);
  EXPECT_FLOAT_EQ(child->lossyScale().x, 1);
  parent->SetPosition({0, 0, 0});
  EXPECT_LT(Vector3::Distance(child->position(), {0, 0, -4}), 1e-4f);
  child->LookAt({0, 0, 100});
  EXPECT_LT(Vector3::Distance(child->forward(), {0, 0, 1}), 1e-4f);
  EXPECT_FALSE((parent->SetParent(child), parent->parent())) << "no object can hang on its own child";

  // At 90 and 270 around x the other two angles turn around one axis, so more than one reading
  // fits. The cases expect that turn in y with z at 0, and 270 rather than -90.
  for (const Vector3 angles : {Vector3{0, 180, 0}, Vector3{0, 270, 0}, Vector3{30, 40, 50}, Vector3{0, 0, 90}, Vector3{90, 40, 0},
                               Vector3{270, 40, 0}}) {
    const Vector3 read = Quaternion::Euler(angles).EulerAngles();
    EXPECT_LT(Vector3::Distance(read, angles), 1e-3f) << angles.x << " " << angles.y << " " << angles.z;
  }
}

TEST_F(SceneTest, RectanglesHangOnTheirAnchors) {
  SceneObject* panel = scene.Create("panel");
  auto* outer = panel->AddComponent<RectTransform>();
  outer->SetSizeDelta({200, 100});
  SceneObject* object = scene.Create("stretched", panel);
  auto* inner = object->AddComponent<RectTransform>();
  inner->SetAnchors({0, 0}, {1, 1});
  inner->SetSizeDelta({-20, -10});
  EXPECT_EQ(inner->size(), Vector2(180, 90));
  SceneObject* corner = scene.Create("corner", panel);
  auto* pinned = corner->AddComponent<RectTransform>();
  pinned->SetAnchors({1, 1}, {1, 1});
  pinned->SetAnchoredPosition({-5, -5});
  // The panel's upper right corner is at (100, 50) from its middle, less 5 each way. At a width of
  // 400 the corner is at 200, hence 195.
  EXPECT_EQ(corner->localPosition(), Vector3(95, 45, 0));
  outer->SetSizeDelta({400, 100});
  EXPECT_EQ(corner->localPosition(), Vector3(195, 45, 0));
  EXPECT_EQ(inner->size(), Vector2(380, 90));
  corner->SetLocalPosition({0, 0, 0});
  EXPECT_EQ(pinned->anchoredPosition(), Vector2(-200, -50));

  // A new parent changes what hangs on it, in both ways of moving.
  SceneObject* wide = scene.Create("wide");
  wide->AddComponent<RectTransform>()->SetSizeDelta({1000, 100});
  object->SetParent(wide);
  EXPECT_EQ(inner->size(), Vector2(980, 90));
  corner->SetParent(wide);
  EXPECT_EQ(corner->position(), Vector3());
  // SetParent keeps the place in the world, so the anchored position is worked out anew: 0 less
  // the corner at (500, 50). With false the anchored position stays instead: the panel's corner at
  // (200, 50) and (-500, -50) give (-300, 0).
  EXPECT_EQ(pinned->anchoredPosition(), Vector2(-500, -50));
  corner->SetParent(panel, false);
  EXPECT_EQ(corner->localPosition(), Vector3(-300, 0, 0));
}

namespace {
// A routine goes on after the call that made it, so the list passed by pointer has to outlive it.
Routine Count(std::vector<int>* steps) {
  steps->push_back(1);
  co_yield Wait::Frame();
  steps->push_back(2);
  co_yield Wait::Seconds(0.1f);
  steps->push_back(3);
}
Routine Outer(std::vector<int>* steps) {
  co_yield Count(steps);
  steps->push_back(4);
  throw std::runtime_error("lost");
}
}  // namespace

TEST_F(SceneTest, RoutinesWaitAndEndWithTheirComponent) {
  std::string error;
  world.reportError = [&](std::string_view text) { error = text; };
  std::vector<int> steps;
  Probe* probe = scene.Create("owner")->AddComponent<Probe>();
  const RoutineHandle handle = probe->StartRoutine(Outer(&steps));
  // StartRoutine runs at once as far as the first wait, here the one inside the inner routine.
  EXPECT_EQ(steps, std::vector<int>{1});
  world.Step(0, 1);
  EXPECT_EQ(steps.size(), 2u);
  world.Step(0, 2);
  EXPECT_EQ(steps.size(), 2u) << "0.1 seconds are three frames";
  EXPECT_TRUE(handle.running());
  world.Step(0, 1);
  EXPECT_EQ(steps.size(), 4u) << "the outer routine goes on as soon as the inner one has ended";
  EXPECT_FALSE(handle.running());
  EXPECT_NE(error.find("lost"), std::string::npos);

  steps.clear();
  const RoutineHandle second = probe->StartRoutine(Count(&steps));
  // Ends the component and not its object, which is enough to stop the routine: five frames would
  // have been plenty for steps 2 and 3.
  scene.DestroyNow(probe);
  world.Step(0, 5);
  EXPECT_EQ(steps, std::vector<int>{1});
  EXPECT_FALSE(second.running());

  steps.clear();
  Probe* starter = scene.Create("starter")->AddComponent<Probe>();
  starter->react = [&](std::string_view hook) {
    if (hook == "frame" && steps.empty()) starter->StartRoutine(Count(&steps));
  };
  world.Step(0, 1);
  EXPECT_EQ(steps.size(), 1u) << "one that a frame hook starts goes on in the next frame";
  world.Step(0, 1);
  EXPECT_EQ(steps.size(), 2u);
}

TEST_F(SceneTest, TicksFollowScaledTime) {
  // At 30 ticks a second, 15 frames of 1/15 second make one second, and a scale of 3 gives 90
  // ticks. The last case shows the limit for one long frame: 5 seconds would be 150 ticks, but
  // about 6 are expected, worth 0.2 seconds.
  const struct { float scale, seconds; int frames, ticks; } cases[] = {
      {1, 1 / 60.0f, 60, 30}, {3, 1 / 15.0f, 15, 90}, {0.5f, 1 / 30.0f, 30, 15}, {0, 1 / 30.0f, 30, 0}, {1, 5, 1, 6}};
  for (const auto& c : cases) {
    World fresh;
    fresh.clock().timeScale = c.scale;
    for (int i = 0; i < c.frames; i++) fresh.RunFrame(c.seconds);
    EXPECT_NEAR(static_cast<double>(fresh.clock().tickCount()), c.ticks, 1) << c.scale << " " << c.seconds;
    EXPECT_NEAR(fresh.clock().time() * 30, c.ticks, 1) << "what moves with the frames goes as far";
  }
}

TEST_F(SceneTest, RealTimeGoesOnWhileTheGameStandsStill) {
  world.clock().timeScale = 0;
  const float before = world.clock().realtimeSinceStartup();
  world.Step(30, 30);
  EXPECT_NEAR(world.clock().realtimeSinceStartup() - before, 1, 1e-3f);

  scene.Create("waker")->AddComponent<Probe>()->react = [this](std::string_view hook) {
    if (hook == "frame") world.clock().timeScale = 1;
  };
  world.RunFrame(1);
  // The scale was still 0 when this frame's ticks were worked out, and its frame hook raised it
  // afterwards. The second that passed is not made up for: the next frame of 0.1 seconds gives 3
  // ticks.
  EXPECT_EQ(world.clock().tickCount(), 0);
  world.RunFrame(0.1f);
  EXPECT_EQ(world.clock().tickCount(), 3) << "no tick can do it";
}

TEST_F(SceneTest, TextsFindTheirObjectFromAnyThread) {
  scene.Create("WebView")->AddComponent<Probe>();
  Take();
  std::thread([&] { scene.SendText("WebView", "OnLoadFinish", "page"); }).join();
  scene.SendText("nobody", "OnLoadFinish", "");
  world.Step(0, 1);
  // The text waits for the step and arrives between start and frame, so calls is filled by the
  // thread that steps the world and not by the sender. The text for an unknown name is dropped.
  EXPECT_EQ(Take(), (Calls{"WebView start", "OnLoadFinish:page", "WebView frame"}));
}
