/*
 * Checks how singletons are created on demand, replaced and taken down by their manager. Prepared
 * supplies singletons whose preparation ends only when the test finishes their request, which lets
 * a test hold the manager between two steps of its work. The names gathered in prepared show whom
 * the manager has asked and in what order.
 */
#include <gmock/gmock.h>

#include "partner/Singleton.h"

using namespace KvSystem;

namespace {

std::vector<std::string> prepared;

class PlainSingleton : public Singleton<PlainSingleton> {
 public:
  DECLARE_CLASS()
};
DEFINE_CLASS(PlainSingleton, GameBehaviour, "PlainSingleton")

template <class T, int PRIORITY, bool SURVIVES> class Prepared : public Singleton<T>, public IDestroyPrepareable {
 public:
  int32_t PrepareDestroyPriority() const override { return PRIORITY; }
  bool IsIgnoredReBootDestroy() const override { return SURVIVES; }
  // The request is still open when it is returned, unless a test has finished it beforehand, so
  // the manager has to wait for it.
  std::shared_ptr<IWaitObject<>> PrepareDestroy(bool) override {
    prepared.emplace_back(this->classInfo().name);
    return request;
  }
  std::shared_ptr<PrepareDestroyRequest> request = std::make_shared<PrepareDestroyRequest>();
};
class First : public Prepared<First, 0, false> {
 public:
  DECLARE_CLASS()
};
DEFINE_CLASS(First, GameBehaviour, "First")
class Last : public Prepared<Last, 100, true> {
 public:
  DECLARE_CLASS()
};
DEFINE_CLASS(Last, GameBehaviour, "Last")

struct SingletonTest : testing::Test {
  SingletonTest() { prepared.clear(); }
  engine::World world;
};

}  // namespace

TEST_F(SingletonTest, LivesOnAnObjectOfItsOwnUntilThatIsDestroyed) {
  EXPECT_FALSE(PlainSingleton::IsInstanceExist());
  auto& instance = PlainSingleton::Instance();
  EXPECT_EQ(&PlainSingleton::Instance(), &instance);
  EXPECT_EQ(instance.name(), "PlainSingleton");
  EXPECT_EQ(instance.sceneObject()->parent()->name(), "SingletonManager");

  auto* second = world.scene().Create("second");
  second->AddComponent<PlainSingleton>();
  // A Ref turns false once its object is destroyed; the plain pointer could not be asked after the
  // step.
  const engine::Ref<engine::SceneObject> duplicate = second;
  int destroyed = 0;
  // Adds one only if the event passes this very instance, so a call for the duplicate would not
  // count.
  instance.DestroyEvent.Add([&](GameBehaviour& component) { destroyed += &component == &instance; });
  world.Step(0, 1);
  EXPECT_FALSE(duplicate);

  world.scene().DestroyNow(instance.sceneObject());
  EXPECT_EQ(destroyed, 1);
  EXPECT_FALSE(PlainSingleton::IsInstanceExist());
  PlainSingleton::Instance();
  EXPECT_TRUE(PlainSingleton::IsInstanceExist());
}

TEST_F(SingletonTest, TheManagerPreparesInOrderAndThenDestroys) {
  // The reboot comes first: it spares Last and the manager, and the second round then removes them
  // too.
  for (const bool isReboot : {true, false}) {
    prepared.clear();
    PlainSingleton::Instance();
    auto& last = Last::Instance();
    // Last survives the first round with a finished request and needs a new one. First is created
    // anew and brings its own.
    last.request = std::make_shared<PrepareDestroyRequest>();
    auto& first = First::Instance();
    auto& manager = *world.scene().FindComponent<SingletonManager>();
    const auto request = manager.DestroySingletons(isReboot);
    world.Step(0, 5);
    // Last was created earlier but has priority 100 against 0, so it is not asked until First is
    // ready.
    EXPECT_THAT(prepared, testing::ElementsAre("First"));
    first.request->Finalized(nullptr);
    world.Step(0, 5);
    EXPECT_THAT(prepared, testing::ElementsAre("First", "Last"));
    EXPECT_FALSE(request->IsDone());
    last.request->Finalized(nullptr);
    world.Step(0, 5);
    EXPECT_TRUE(request->IsSuccess());
    EXPECT_FALSE(First::IsInstanceExist() || PlainSingleton::IsInstanceExist());
    EXPECT_EQ(Last::IsInstanceExist(), isReboot);
    EXPECT_EQ(world.scene().Find("SingletonManager") != nullptr, isReboot);
  }
}

TEST_F(SingletonTest, OneThatCannotPrepareKeepsThemAll) {
  const auto error = std::make_shared<SimpleErrorObject>("busy", "still saving");
  // Fails before the manager asks. The request of Last stays open, yet the manager ends with this
  // error and destroys nothing.
  First::Instance().request->Finalized(error);
  Last::Instance();
  const auto request = world.scene().FindComponent<SingletonManager>()->DestroySingletons(false);
  world.Step(0, 5);
  EXPECT_TRUE(request->IsDone() && !request->IsSuccess());
  EXPECT_EQ(request->ErrorObj(), error);
  EXPECT_TRUE(First::IsInstanceExist() && Last::IsInstanceExist());
}
