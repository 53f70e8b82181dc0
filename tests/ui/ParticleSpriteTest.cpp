/*
 * Runs the same tests on a ParticleSprite and a ParticleMenuSprite, to see how their emitters and
 * trails follow draw order, pauses, restarts and turns. The fixture builds a small world with an
 * owner task and a sprite. Show() then puts a JSON layout in a string that a content layer serves,
 * loads it and gives it to the sprite. Parts can be fetched with Get() only after that.
 */
#include "ui/ParticleSprite.h"

#include "assets/Resource.h"
#include "engine/ContentFolder.h"
#include "engine/Particles.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "graphics/Graphic.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::ParticleSystem;
using engine::SceneObject;

namespace {

constexpr std::string_view LAYOUT = "SpritePrefabs/Trials/test";

/// A sprite whose layout a test writes.
template <class T>
class ParticleSpriteTest : public testing::Test {
 protected:
  // The content layer is registered by its member initializer, so it is in place before this body
  // runs. The two kinds of sprite are added through different calls, and if constexpr keeps the
  // unfitting one from being compiled.
  ParticleSpriteTest() {
    SceneObject* start = world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    owner = TaskManager::GetInstance()->Add(MakeTask<Task>());
    if constexpr (std::is_same_v<T, ParticleSprite>) sprite = Graphic::GetInstance()->AddSprite<T>(owner);
    else sprite = Graphic::GetInstance()->AddMenuSprite<T>(owner);
  }
  // The layer's function holds a pointer to this fixture, so it must not outlive it.
  ~ParticleSpriteTest() override { engine::RemoveContentLayer(f_content); }

  // Takes the JSON object of the parts alone and wraps it as a whole layout. The text has to be in
  // place before the load, since the layer hands out whatever f_json holds when it is asked.
  void Show(std::string_view parts) {
    f_json = std::string(R"({"MenuSpriteInfo": {}, "parts": )") + std::string(parts) + "}";
    Resource::GetInstance()->LoadRsPrefab(LAYOUT, owner);
    sprite->SetData(LAYOUT);
  }
  // The part has to exist in the layout shown, as the object found is used at once.
  template <class C = ParticleSystem>
  C* Get(std::string_view part) {
    return sprite->GetGameObject(part)->template GetComponent<C>();
  }

  engine::World world;
  Task* owner;
  T* sprite;

 private:
  std::string f_json;
  // A null content only asks whether the file exists, so the answer is true with nothing written.
  // Declared after f_json, which is therefore built before the function can be asked for it.
  const int f_content = engine::AddContentLayer([this](std::string_view name, std::string* content) {
    if (name != std::string(LAYOUT) + ".json") return false;
    if (content != nullptr) *content = f_json;
    return true;
  });
};
using Kinds = testing::Types<ParticleSprite, ParticleMenuSprite>;
TYPED_TEST_SUITE(ParticleSpriteTest, Kinds);

}  // namespace

TYPED_TEST(ParticleSpriteTest, EmittersDrawRelativeToTheirSprite) {
  this->Show(R"({"spark": {"engine.ParticleSystem": {}, "engine.ParticleRenderer": {"sortingOrder": 5}}})");
  const auto order = [renderer = this->template Get<engine::ParticleRenderer>("spark")] { return renderer->sortingOrder; };
  TypeParam& sprite = *this->sprite;
  sprite.SetDrawPriority(0);
  // The emitter's own order of 5 is taken off, which leaves the base the sprite adds. With
  // priority 100 the order is then band + 100 + 5.
  const int32_t band = order() - 5;
  sprite.SetDrawPriority(100);
  EXPECT_EQ(order(), band + 105);
  EXPECT_EQ(sprite.GetDrawPriority(), 100);
  sprite.SetDrawPriority(3, "spark");
  // A priority given to the part takes the place of its 5 and still counts on top of the sprite's
  // 100.
  EXPECT_EQ(order(), band + 3 + 100);
  EXPECT_EQ(sprite.GetDrawPriority("spark"), 3);
  EXPECT_EQ(sprite.GetDrawPriority("nothing"), 0);
}

TYPED_TEST(ParticleSpriteTest, WhatTheGamePausesOutlastsThePauseOfTheOwner) {
  this->Show(R"({
    "fountain": {"engine.ParticleSystem": {"loop": true}, "parts": {
      "flash": {"engine.ParticleSystem": {"duration": 0.05, "lifetime": {"min": 0.05, "max": 0.05}}}}},
    "held": {"engine.ParticleSystem": {"loop": true}}, "freed": {"engine.ParticleSystem": {"loop": true}},
    "tail": {"engine.TrailRenderer": {"time": 0.5}}})");
  const ParticleSystem *fountain = this->Get("fountain"), *flash = this->Get("flash"), *held = this->Get("held"),
                       *freed = this->Get("freed");
  auto* trail = this->template Get<engine::TrailRenderer>("tail");
  // Long enough for the flash of 0.05 to end while the loops go on. The later checks need one
  // emitter that had stopped by itself before any pause.
  this->world.Step(0, 10);
  ASSERT_TRUE(fountain->isPlaying() && !flash->isPlaying());

  TypeParam& sprite = *this->sprite;
  Graphic* graphic = Graphic::GetInstance();
  sprite.PauseParticleSystem(true, "held");
  sprite.PauseParticleSystem(true, "freed");
  graphic->Pause(true, this->owner);
  EXPECT_FALSE(sprite.IsParticlePlaying());
  EXPECT_EQ(trail->time, GraphicTrailInfo::FROZEN);
  // Lifts the game's own pause while the owner's still holds. The emitter may start only once both
  // are gone.
  sprite.PauseParticleSystem(false, "freed");
  EXPECT_FALSE(freed->isPlaying()) << "not before its owner";
  graphic->Pause(false, this->owner);
  EXPECT_TRUE(fountain->isPlaying());
  EXPECT_TRUE(freed->isPlaying());
  EXPECT_FALSE(held->isPlaying());
  EXPECT_FALSE(flash->isPlaying()) << "it had ended before";
  EXPECT_EQ(trail->time, 0.5f);

  sprite.PauseTrail(true);
  // A value of neither pause, to show that the owner's pause and resume leave a trail held by the
  // game as it was. Releasing it brings back 0.5, the time from before the hold.
  trail->time = 2;
  graphic->Pause(true, this->owner);
  graphic->Pause(false, this->owner);
  EXPECT_EQ(trail->time, 2) << "still held by the game";
  sprite.PauseTrail(false);
  EXPECT_EQ(trail->time, 0.5f);
}

TYPED_TEST(ParticleSpriteTest, PartsAreRestartedAndTurnedByName) {
  this->Show(R"({
    "left": {"parts": {"rocket": {"engine.ParticleSystem": {"loop": true}}, "my_rocket": {"engine.ParticleSystem": {"loop": true}}}},
    "rocket_2": {"engine.ParticleSystem": {"loop": true}}})");
  const ParticleSystem *rocket = this->Get("rocket"), *second = this->Get("rocket_2"), *other = this->Get("my_rocket");
  this->world.Step(0, 20);
  TypeParam& sprite = *this->sprite;
  // Tells for each of the three emitters whether it is empty, so true means that its particles are
  // gone.
  const auto counts = [&] {
    return std::array{rocket->particles().empty(), second->particles().empty(), other->particles().empty()};
  };
  EXPECT_EQ(counts(), (std::array{false, false, false}));
  // The pattern has to match from the start of the name, which leaves out "my_rocket", and the
  // parent "test/left" leaves out "rocket_2". Without the parent, the next call reaches both
  // rockets.
  sprite.PlayParticle({"rocket*", "test/left"});
  EXPECT_EQ(counts(), (std::array{true, false, false}));
  sprite.ClearParticle("rocket*");
  EXPECT_EQ(counts(), (std::array{true, true, false}));
  EXPECT_TRUE(sprite.IsParticleEmitting("rocket"));

  constexpr float RADIANS = 3.14159265f / 180;
  this->sprite->GetGameObject("left")->SetEulerAngles({0, 90, 0});
  // Angles are given in degrees and kept in radians. The part inherits the 90 degrees about y from
  // "left", and after the steps these replace the 45 asked for, while z keeps its 60.
  sprite.SetParticleStartRotation({30, 45, 60}, "*rocket");
  EXPECT_NEAR(rocket->startRotation.y, 45 * RADIANS, 1e-5f);
  this->world.Step(1, 10);
  EXPECT_NEAR(rocket->startRotation.y, 90 * RADIANS, 1e-4f) << "as its object is turned";
  ASSERT_FALSE(rocket->particles().empty());
  EXPECT_NEAR(rocket->particles().back().rotation.z, 60 * RADIANS, 1e-5f);
}
