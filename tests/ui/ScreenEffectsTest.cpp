// Ripples under the finger, costs that fly, bars and curtains.
#include "MenuFixture.h"
#include "assets/Resource.h"
#include "engine/Camera.h"
#include "engine/Drawing.h"
#include "engine/Events.h"
#include "engine/Touch.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "graphics/Camera.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "graphics/PlaneSprite.h"
#include "ui/LetterBoxMask.h"
#include "ui/ParticleSprite.h"
#include "ui/PointConsumptionEffect.h"
#include "ui/TapEffect.h"

namespace {

using Side = LetterBoxMask::Direction;

/// Taller than any picture of the game.
struct TallScreen {
  engine::NullDrawing drawing{640, 1600};
};
// TallScreen comes first among the bases, so the drawing of 640 x 1600 exists before the world of
// MenuTest is built and is destroyed after it.
class ScreenEffectsTest : private TallScreen, public MenuTest {
 protected:
  // Hidden components are found as well, which lets a test hold the ripples before one of them has
  // been shown.
  template <class T>
  std::vector<T*> All() {
    std::vector<T*> all;
    world.scene().CollectAll(all);
    return all;
  }
};

}  // namespace

TEST_F(ScreenEffectsTest, FiveRipplesPlayAtOnce) {
  Input::GetInstance()->touchPanel()->SetTargetCamera(
      Graphic::GetInstance()->Add2DCamera(nullptr, true, main)->GetEngineCamera());
  TapEffect* effect = Add<TapEffect>();
  world.Step(3, 3);
  const std::vector<Sprite*> ripples = All<Sprite>();
  ASSERT_EQ(ripples.size(), 5u);
  const auto shown = [&] { return std::ranges::count_if(ripples, [](const Sprite* ripple) { return ripple->IsShown(); }); };
  // Began and Ended each get a step of their own, so that they arrive as two separate states of
  // the finger. The third step leaves time for the answer to show.
  const auto tap = [&] {
    for (const engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
      world.touches().Post({0, phase, {320, 800}});
      world.Step(1, 1);
    }
    world.Step(1, 1);
  };
  tap();
  EXPECT_EQ(shown(), 0) << "hidden at first";
  effect->Show();
  // At double time a ripple has to run at 1 / 2 = 0.5 to look as fast as before, since 2 * 0.5 =
  // 1.
  world.clock().timeScale = 2;
  // The sixth tap finds all five ripples busy, so the count stays at min(6, 5) = 5.
  for (int taps = 1; taps <= 6; ++taps) {
    tap();
    EXPECT_EQ(shown(), std::min(taps, 5));
    for (Sprite* ripple : ripples) {
      if (taps == 1 && ripple->IsShown()) {
        EXPECT_EQ(ripple->GetAnimationSpeed(), 0.5f) << "no faster than the player";
      }
      // Slowed almost to a halt, so that the earlier ripples are still playing when the later taps
      // come. This has to follow the check of the speed, which it overwrites.
      ripple->SetAnimationSpeed(0.01f);
    }
  }
  // Hiding the effect does not cut off ripples under way. The next step sets their speed for
  // normal time again, replacing the 0.01, and so they can reach their end.
  effect->Hide();
  world.clock().timeScale = 1;
  world.Step(1, 1);
  EXPECT_EQ(ripples[0]->GetAnimationSpeed(), 1);
  EXPECT_TRUE(StepUntil([&] { return shown() == 0; })) << "they play to their end";
}

TEST_F(ScreenEffectsTest, WhatIsSpentFliesToTheButtonAndBursts) {
  Effect* effects = Add<Effect>();
  for (const auto type : {PointConsumptionEffect::PointType::Stamina, PointConsumptionEffect::PointType::Money,
                          PointConsumptionEffect::PointType::Ticket}) {
    int calls = 0;
    // The Ref turns false once the task is gone, which is checked below. The callback writes to a
    // local of this round, so the effect has to finish before the round does.
    engine::Ref<PointConsumptionEffect> effect = effects->Entry(MakeTask<PointConsumptionEffect>(
        type, engine::Vector3{-100, 50, 0}, engine::Vector3{200, -400, 0}, 24, [&calls] { ++calls; }));
    ASSERT_TRUE(StepUntil([&] { return All<ParticleMenuSprite>().size() == 1; }));
    ParticleMenuSprite* sprite = All<ParticleMenuSprite>()[0];
    // Seen soon after it appears, the sprite is still on the left half, near its start at x =
    // -100.
    EXPECT_LT(sprite->GetPosition().x, 0);
    EXPECT_EQ(sprite->GetRenderLayer(), 24);
    EXPECT_EQ(sprite->GetDrawPriority(), 1000);
    EXPECT_TRUE(sprite->IsShown("symbol") && !sprite->IsShown("burst"));
    EXPECT_TRUE(StepUntil([&] { return sprite->IsShown("burst"); }));
    EXPECT_EQ(sprite->GetPosition(), engine::Vector3(200, -400, 0));
    EXPECT_FALSE(sprite->IsShown("symbol"));
    int ticks = 0;
    // Stops at the first callback, or after 100 steps if none comes, so that a missing call fails
    // the test instead of hanging it.
    for (; calls == 0 && ticks < 100; ++ticks) world.Step(1, 1);
    EXPECT_GT(ticks, 10) << "it bursts for a while";
    // Two more steps show that the callback is not repeated and that sprite and task are cleared
    // away. The next round relies on this when it takes the first sprite it finds.
    world.Step(2, 2);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(effect);
    EXPECT_TRUE(All<ParticleMenuSprite>().empty());
    EXPECT_EQ(effects->GetNumOfPlayingEffects(), 0);
  }
}

TEST_F(ScreenEffectsTest, BarsCoverWhatLiesOutsideThePicture) {
  LetterBoxMask* mask = Add<LetterBoxMask>();
  const auto bar = [this](std::string_view name) { return world.scene().Find(name)->GetComponent<PlaneSprite>(); };
  const engine::Vector2 whole = mask->GetSize(Side::Top);
  EXPECT_EQ(mask->GetSize(Side::None), engine::Vector2());
  EXPECT_EQ(bar("MaskTop")->GetPosition(), engine::Vector3(0, whole.y, 0));
  EXPECT_EQ(bar("MaskLeft")->GetPosition(), engine::Vector3(-whole.x, 0, 0));

  std::vector<engine::RaycastHit2> hits;
  // Asks at the middle of the width, with y counted from the bottom of the 1600 high screen: 5
  // lies in the lower bar, 800 in the picture and 1595 in the upper bar.
  const auto isTaken = [&](float y) {
    Graphic::GetInstance()->GetEventSystem()->RaycastAll({320, y}, hits);
    return !hits.empty();
  };
  EXPECT_TRUE(isTaken(5) && isTaken(1595));
  EXPECT_FALSE(isTaken(800));
  // Only the upper bar stops taking touches. Show() without a side brings it back for what
  // follows.
  mask->Hide(Side::Top);
  EXPECT_TRUE(isTaken(5) && !isTaken(1595));
  mask->Show();

  mask->SetSize({whole.x, whole.y / 2}, Side::Top);
  // No side is meant by None, so none of the bars takes this size, and the bottom one still has
  // its whole size below.
  mask->SetSize({1, 1}, Side::None);
  // The inner edge stays at half of whole.y and the bar reaches out from there, so its middle is
  // at 0.5 + 0.25 = 0.75 of whole.y. At full height that gives 0.5 + 0.5 = 1, as before.
  EXPECT_EQ(bar("MaskTop")->GetPosition(), engine::Vector3(0, whole.y * 0.75f, 0)) << "still at the edge";
  EXPECT_EQ(mask->GetSize(Side::Bottom), whole);
  // Fitting the bars to a picture of 640 x 1136 discards the size set by hand.
  mask->Adjust(640, 1136);
  EXPECT_EQ(mask->GetSize(Side::Top), whole);
  EXPECT_EQ(bar("MaskTop")->GetPosition(), engine::Vector3(0, whole.y, 0));
}

TEST_F(ScreenEffectsTest, ACurtainFadesOnceEachWay) {
  auto* curtain = Add<Transition>();
  Camera* camera = Graphic::GetInstance()->Add2DCamera(nullptr, true, main);
  // Hidden beforehand, so that its being shown later can only come from the curtain, which shows
  // its camera while it covers the screen.
  camera->Hide();
  curtain->SetCamera(camera);
  const auto finish = [&] { return StepUntil([curtain] { return !curtain->IsPlaying(); }); };
  world.Step(2, 2);
  curtain->FadeIn(5);
  EXPECT_FALSE(curtain->IsPlaying()) << "open already";
  curtain->FadeOut(5);
  EXPECT_TRUE(curtain->IsPlaying() && finish());
  EXPECT_TRUE(curtain->IsBlank() && camera->IsShown());
  // A curtain that is closed already has nothing to do, just like the FadeIn on the open one
  // above.
  curtain->FadeOut(5);
  EXPECT_FALSE(curtain->IsPlaying());
  curtain->FadeIn(5);
  EXPECT_TRUE(curtain->IsPlaying() && finish());
  EXPECT_FALSE(curtain->IsBlank() || camera->IsShown());
  curtain->FadeOut(5);
  world.Step(2, 2);
  // Breaks off a fade under way. The further steps make sure that it neither goes on nor ends in a
  // blank screen.
  curtain->Hide();
  world.Step(9, 9);
  EXPECT_FALSE(curtain->IsPlaying() || curtain->IsBlank());
}
