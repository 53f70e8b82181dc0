/*
 * Builds trial scenes in a World, steps them frame by frame and judges them by what comes out:
 * pixels, sounds and the touches that get through. Pictures come from a small drawing and are
 * either reduced to mean colours by Mean() or compared byte by byte. Where there is a drawing, it
 * is made before the World and so outlives it. Loading takes a varying number of frames, so some
 * tests repeat their steps up to a limit until the result shows.
 */
#include "scenes/Scenes.h"

#include <gtest/gtest.h>

#include "assets/SoundPlayers.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "engine/SceneDrawing.h"
#include "engine/Touch.h"
#include "engine/TypingBox.h"
#include "engine/World.h"
#include "framework/Define.h"

#include <filesystem>

using namespace engine;

namespace {

// Mean colour of a square whose place and size are fractions of the picture. The side is measured
// by the width alone: in 160 by 284 pixels, 0.3, 1/9 and 0.1 give column 48, row 31 and 16 pixels
// each way. The square must lie inside the picture and be at least one pixel wide.
Color Mean(const Texture2D& picture, float x, float y, float size) {
  Color sum = Color::Clear();
  const int left = static_cast<int>(x * static_cast<float>(picture.width())),
            bottom = static_cast<int>(y * static_cast<float>(picture.height())),
            side = static_cast<int>(size * static_cast<float>(picture.width()));
  for (int row = 0; row < side; row++)
    for (int column = 0; column < side; column++) sum = sum + picture.GetPixel(left + column, bottom + row);
  return sum * (1 / static_cast<float>(side * side));
}

}  // namespace

TEST(ScenesTest, EverySceneShowsSomething) {
  const auto drawing = MakeDrawing({"Test", 160, 284, true, 1});
  ASSERT_TRUE(drawing);
  // Read once before the loop, because scenes may move the folder while they run.
  const std::string saves = std::filesystem::path(Files::PersistentFolder()).parent_path();
  for (const TrialScene& scene : TrialScenes()) {
    SCOPED_TRACE(scene.name);
    // Some put the saves aside, each one below the last one's: such paths grow too long.
    Files::SetRootFolder(saves);
    World world;
    std::string errors;
    world.reportError = [&](std::string_view error) { errors.append(error).append("\n"); };
    scene.build(world.scene());
    std::shared_ptr<Texture2D> picture;
    float difference = 0;
    // On a busy machine loading takes more frames.
    for (int round = 0; round < 8 && difference <= 0.1f; round++) {
      for (int frame = 0; frame < scene.frames; frame++) {
        // With 60 frames the scene is seen in 0, 10 and so on to 50, and in 57 to 59. The picture
        // is taken after the last frame, so the end must be among those seen.
        SetSceneSeen(frame % 10 == 0 || frame + 3 >= scene.frames);
        world.Step(1, 1);
      }
      picture = drawing->TakePicture();
      // Each left square is compared with a right one that stands a step lower, so bands across
      // the picture count as well as columns. One colour everywhere adds 0.
      for (int i = 1; i < 8; i++) {
        const Color a = Mean(*picture, 0.3f, static_cast<float>(i) / 9, 0.1f),
                    b = Mean(*picture, 0.6f, static_cast<float>(i - 1) / 9, 0.1f);
        difference += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
      }
    }
    EXPECT_EQ(errors, "");
    EXPECT_GT(difference, 0.1f) << "one colour everywhere";
    if (scene.name != "parts") continue;
    // A wide square from near the bottom and a small one close to the upper edge. Only the scene
    // "parts" is known to have grass and sky there.
    const Color grass = Mean(*picture, 0.1f, 0.05f, 0.8f), sky = Mean(*picture, 0.1f, 0.97f, 0.04f);
    EXPECT_TRUE(grass.g > 1.5f * grass.r && grass.g > 1.5f * grass.b) << grass.r << " " << grass.g << " " << grass.b;
    EXPECT_GT(sky.b, sky.g);
  }
}

TEST(ScenesTest, TheRosterIsHeard) {
  using Orvane::SOUND;
  World world;
  FindTrialScene("roster")->build(world.scene());
  const auto cheers = [] { return SOUND::SE().IS_PLAYING(Orvane::Define::SE::Cheer); };
  for (int frame = 0; frame < 60 && !cheers(); frame++) world.Step(1, 1);
  EXPECT_TRUE(cheers()) << "everybody is there";
  // Long enough for the cheer to end, while the music has to go on.
  world.Step(0, 300);
  EXPECT_FALSE(cheers());
  EXPECT_EQ(SOUND::BGM().PLAYING_SOUND_NO_GET(), +Orvane::Define::BGM::Title);
  EXPECT_NEAR(SOUND::BGM().TIME_GET(0), 10'000, 2'000) << "it has played all the time";
}

TEST(ScenesTest, TypedTextStandsInABox) {
  const auto drawing = MakeDrawing({"Test", 320, 568, true, 1});
  ASSERT_TRUE(drawing);
  World world;
  TypingBox::Show(world.scene());
  Device::Current().hasKeys = true;
  const auto keyboard = Device::Current().OpenKeyboard("サッカー Ball");
  const auto brightness = [&] {
    // The steps let the box change before it is measured. The square covers rows 528 to 559 of
    // 568, around the spot at 545 that is touched below.
    world.Step(0, 2);
    return Mean(*drawing->TakePicture(), 0.1f, 0.93f, 0.1f).r;
  };
  const float shown = brightness();
  // Plain white would be near 1, so the upper bound shows that there are letters, and the lower
  // one that the ground is light.
  EXPECT_TRUE(shown > 0.5f && shown < 0.95f) << "letters on a light ground: " << shown;

  // A finger on the box is none of the game's. One beside it has finished typing, and is held back until the buttons know, and
  // while the game asks its backend about the text.
  bool busy = true;
  world.touches().isBusy = [&] { return busy; };
  EXPECT_FALSE(TypingBox::LetsThrough({160, 545}));
  EXPECT_TRUE(keyboard->visible);
  EXPECT_TRUE(TypingBox::LetsThrough({160, 300}));
  EXPECT_TRUE(keyboard->done && !keyboard->visible);
  world.touches().Post({0, TouchPhase::Began, {160, 300}});
  EXPECT_LT(brightness(), 0.3f);
  // brightness() has already made two steps since the finger was posted, and it is still held
  // back.
  EXPECT_TRUE(world.touches().touches().empty());
  world.Step(0, 5);
  EXPECT_TRUE(world.touches().touches().empty());
  busy = false;
  // One step after the game is free the finger arrives: it was delayed, not lost.
  world.Step(0, 1);
  EXPECT_EQ(world.touches().touches().size(), 1u);
  EXPECT_TRUE(TypingBox::LetsThrough({160, 545})) << "nobody types";
}

TEST(ScenesTest, AMenuThatStandsStillIsNotDrawnAgain) {
  const auto drawing = MakeDrawing({"Test", 160, 284, true, 1});
  ASSERT_TRUE(drawing);
  World world;
  FindTrialScene("menus")->build(world.scene());
  // Lets the menu finish opening, since anything that still moves would be drawn again.
  for (int frame = 0; frame < 100; frame++) world.Step(1, 1);
  drawing->Present();
  const auto repeats = [&] {
    int count = 0;
    // Adds one for each frame that the drawing could repeat, so 10 means that none was drawn anew.
    for (int frame = 0; frame < 10; frame++) world.Step(1, 1), count += drawing->repeated();
    return count;
  };
  EXPECT_EQ(repeats(), 10);
  const auto before = drawing->TakePicture();
  // A finger comes down on a button, which shows it.
  world.touches().Post({0, TouchPhase::Began, {46, 185}});
  EXPECT_LT(repeats(), 10);
  const auto pressed = drawing->TakePicture();
  EXPECT_FALSE(std::ranges::equal(before->bytes(), pressed->bytes()));
}
