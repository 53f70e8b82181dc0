/*
 * Steps a world frame by frame without drawing and checks how long particle effects and trails
 * live. The expected counts rest on 30 frames a second and on the fixture's settings of 30
 * particles a second that each live half a second.
 */
#include "engine/Particles.h"
#include "engine/World.h"

using namespace engine;

namespace {

class ParticlesTest : public testing::Test {
 protected:
  ParticleSystem* Add(SceneObject* parent = nullptr) {
    auto* system = world.scene().Create("effect", parent)->AddComponent<ParticleSystem>();
    system->playOnAwake = false;
    system->Stop();
    system->rate = 30;
    system->lifetime = {0.5f, 0.5f};
    return system;
  }
  World world;
};

TEST_F(ParticlesTest, AOneShotEffectEndsByItselfThoughNobodyDrawsIt) {
  ParticleSystem* system = Add();
  system->burst = 5;
  EXPECT_FALSE(system->isPlaying());
  system->Play();
  EXPECT_TRUE(system->isPlaying());
  world.Step(0, 1);
  // Five come from the burst and one from the rate in the first frame.
  EXPECT_EQ(system->particles().size(), 6u);
  // Both counters start at 1 for the frame stepped above.
  int emitting = 1, playing = 1;
  for (; system->isPlaying() && playing < 1000; ++playing) {
    emitting += system->isEmitting();
    EXPECT_TRUE(system->IsAlive());
    world.Step(0, 1);
  }
  // It emits for about 30 frames, and the last particle lives 15 frames more, which makes 45.
  EXPECT_NEAR(emitting, 30, 1);
  EXPECT_NEAR(playing, 45, 2);
  EXPECT_FALSE(system->IsAlive());
}

TEST_F(ParticlesTest, StopPauseAndHide) {
  ParticleSystem* system = Add();
  ParticleSystem* child = Add(system->sceneObject());
  system->loop = child->loop = true;
  system->maxParticles = 4;
  system->Play();
  world.Step(0, 60);
  EXPECT_EQ(system->particles().size(), 4u);
  // Only the parent was told to play, so Play has to reach the children.
  EXPECT_TRUE(child->isEmitting());

  system->Pause();
  const Vector3 place = system->particles()[0].position;
  world.Step(0, 30);
  EXPECT_FALSE(system->isPlaying());
  EXPECT_TRUE(system->IsAlive());
  EXPECT_EQ(system->particles()[0].position, place);
  system->Play();
  EXPECT_TRUE(system->isPlaying());

  system->Stop();
  EXPECT_FALSE(system->isEmitting());
  EXPECT_TRUE(system->isPlaying());
  // 20 frames outlast the 15 that a particle lives, so nothing is left after the stop.
  world.Step(0, 20);
  EXPECT_FALSE(system->IsAlive());

  system->Play();
  world.Step(0, 5);
  system->sceneObject()->SetActive(false);
  EXPECT_FALSE(system->IsAlive()) << "nobody may wait for a hidden effect";
  // Play on a hidden effect must do nothing, or it would count as playing without ever ending.
  system->Play();
  EXPECT_FALSE(system->isPlaying());
}

TEST_F(ParticlesTest, TrailsFollowAndFadeOrFreeze) {
  SceneObject* ball = world.scene().Create("ball");
  auto* trail = ball->AddComponent<TrailRenderer>();
  trail->time = 0.5f;
  const auto roll = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      ball->SetPosition(ball->position() + Vector3(1, 0, 0));
      world.Step(0, 1);
    }
  };
  roll(60);
  // One point is added per frame and each lasts half a second, so about 15 remain.
  EXPECT_NEAR(trail->points().size(), 15, 1);
  EXPECT_EQ(trail->points().back().position, ball->position());
  // With an endless time the points neither fade nor grow in number while the ball rests.
  trail->time = std::numeric_limits<float>::max();
  world.Step(0, 60);
  EXPECT_NEAR(trail->points().size(), 15, 1);
  trail->Clear();
  trail->time = 0.5f;
  world.Step(0, 60);
  EXPECT_LE(trail->points().size(), 1u) << "a ball at rest has no trail";
}

}  // namespace
