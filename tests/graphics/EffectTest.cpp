/*
 * Tests how Effect manages a limited number of EffectObject tasks. Entry puts a task into a free
 * slot or returns null, and lookups and Cancel match the exact class. Exits and cancellations free
 * their slots when the world steps, so the counts are read after a step.
 */
#include "graphics/Effect.h"

#include "engine/World.h"
#include "framework/TaskManager.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

struct Balloon : EffectObject {};
struct BigBalloon : Balloon {};

}  // namespace

TEST(EffectTest, EffectsLiveInSlotsAndAreKnownByTheirClass) {
  engine::World world;
  auto* effect = TaskManager::GetInstance()->Add(MakeTask<Effect>());
  EXPECT_EQ(effect->GetName(), "Effect");
  world.Step(3, 0);
  auto* big = effect->Entry(MakeTask<BigBalloon>());
  EXPECT_EQ(effect->GetEffectObject<Balloon>(), nullptr) << "a subclass is another class";
  Balloon* balloon = effect->Entry(MakeTask<Balloon>());
  // Two slots are taken already, so 48 more balloons fill all 50.
  for (int i = 2; i < Effect::DEFAULT_EFFECT_OBJECT_MAX; ++i) EXPECT_NE(effect->Entry(MakeTask<Balloon>()), nullptr);
  // Held by the test itself, because a refused task gets no slot and could not be examined
  // otherwise.
  const engine::Own<Balloon> late = MakeTask<Balloon>();
  EXPECT_EQ(effect->Entry(late), nullptr);
  world.Step(1, 0);
  EXPECT_EQ(late->GetParentTask(), nullptr) << "it never starts";
  EXPECT_EQ(effect->GetNumOfPlayingEffects(), 50);
  EXPECT_EQ(effect->GetEffectObjects<Balloon>().size(), 49u);

  big->Exit();
  // An exited effect still occupies its slot until the next step, but can no longer be fetched.
  EXPECT_TRUE(effect->IsPlaying<BigBalloon>());
  EXPECT_EQ(effect->GetEffectObject<BigBalloon>(), nullptr);
  world.Step(1, 0);
  EXPECT_FALSE(effect->IsPlaying<BigBalloon>());
  EXPECT_EQ(effect->GetNumOfPlayingEffects(), 49);
  EXPECT_EQ(effect->GetEffectObject<Balloon>(), balloon);

  effect->Cancel<Balloon>();
  effect->Cancel(nullptr);
  world.Step(1, 0);
  EXPECT_EQ(effect->GetNumOfPlayingEffects(), 0);
  const engine::Own<Balloon> last(effect->Entry(MakeTask<Balloon>()));
  // Lowering the limit ends the running effect at once and leaves a single slot.
  effect->SetEffectObjectMax(1);
  EXPECT_TRUE(last->IsExited());
  EXPECT_NE(effect->Entry(MakeTask<Balloon>()), nullptr);
  EXPECT_EQ(effect->Entry(MakeTask<Balloon>()), nullptr);
}
