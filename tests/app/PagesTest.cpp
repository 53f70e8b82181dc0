// What players touch, what they read and what moves, page by page and by finger.
#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "scenes/Scenes.h"
#include "scenes/Training.h"
#include "ui/MenuSprite.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

class PagesTest : public testing::Test {
 protected:
  PagesTest() {
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
    FindTrialScene("controls")->build(world.scene());
    // The touches lie beside this test, and the path to them starts from the content folder. The
    // frame numbers in the test below belong to that file, so both have to be changed together.
    const auto text = engine::Files::ReadText(engine::ContentFolder() + "../tests/app/pages.touch");
    replay = *engine::TouchReplay::Parse(text.value_or(""));
  }

  // Plays up to the given frame without it, and goes on where the last call stopped: PlayUntil(66)
  // plays 0 to 65, then PlayUntil(122) plays 66 to 121. A number that is not higher plays nothing.
  void PlayUntil(int64_t frame) {
    for (; f_frame < frame; ++f_frame) {
      replay.Post(f_frame, world.touches());
      world.Step(1, 1);
    }
    // Null until the first call, so text() can be used only after one.
    screen = static_cast<TrainingMain*>(Work().main.get())->screen;
  }
  std::string text(std::string_view part) const { return screen->text(part); }

  engine::World world;
  engine::TouchReplay replay;
  TrainingScreen* screen = nullptr;

 private:
  int64_t f_frame = 0;
};

}  // namespace

TEST_F(PagesTest, AFileOfTouchesWalksThroughThem) {
  PlayUntil(66);
  EXPECT_EQ(text("text_answer"), "Lights on.");
  PlayUntil(122);
  EXPECT_EQ(text("text_power"), "58%");
  EXPECT_EQ(text("text_goals"), "4") << "held: the press, and after half a second every tenth of one";
  EXPECT_EQ(text("text_answer"), "Greyed buttons answer, too.");
  const MenuSprite& sprite = screen->sprite();
  PlayUntil(140);
  EXPECT_TRUE(sprite.IsShown("page_texts") && !sprite.IsShown("page_touch"));

  PlayUntil(170);
  // Taken when the list is already open, so that only objects made by scrolling could alter the
  // count.
  const int32_t objects = world.scene().objectCount();
  PlayUntil(255);
  EXPECT_EQ(world.scene().objectCount(), objects) << "scrolling makes nothing";
  EXPECT_GT(sprite.GetScrollIndexOfFirstItem(), 5);
  // Rows are matched to their items by index, not by place. Every third item is on: 6 is, 7 and 8
  // are not. A row that kept the state of an item it showed earlier would fail here.
  for (const auto& row : screen->GetMenuSprites(1)) {
    const int32_t index = sprite.GetScrollIndexOfItem(row);
    EXPECT_EQ(row->IsToggleOn(), index % 3 == 0) << index;
  }
  PlayUntil(322);
  EXPECT_EQ(text("text_now"), "シュート Shot");
  PlayUntil(400);
  EXPECT_EQ(text("text_now"), "Ready");
  EXPECT_FLOAT_EQ(sprite.GetFillAmount("ring"), 1 / 3.0f);
}

TEST(PagePicturesTest, NoPageIsEmptyOrLikeAnother) {
  const auto drawing = engine::MakeDrawing({"Test", 160, 284, true, 1});
  ASSERT_TRUE(drawing);
  engine::World world;
  FindTrialScene("controls")->build(world.scene());
  const auto screen = [] { return static_cast<TrainingMain*>(Work().main.get())->screen; };
  // Stops as soon as the screen is open. The null check comes first because the screen may not
  // exist in the first frames.
  for (int i = 0; i < 200 && (screen() == nullptr || !screen()->IsOpened()); ++i) world.Step(1, 1);
  // Only what stands below the tabs.
  const auto difference = [](const engine::Texture2D& a, const engine::Texture2D* b) {
    // Mean difference in red over 136 by 176 pixels, from 0 to 1. Without a second picture it
    // compares with white, so black on a tenth of white paper gives 0.1.
    float sum = 0;
    for (int y = 32; y < 208; ++y)
      for (int x = 12; x < 148; ++x) sum += std::abs(a.GetPixel(x, y).r - (b != nullptr ? b->GetPixel(x, y).r : 1));
    return sum / (176 * 136);
  };
  std::vector<std::shared_ptr<engine::Texture2D>> pictures;
  for (const std::string_view tab : {"tab_touch", "tab_texts", "tab_lists", "tab_moves"}) {
    SCOPED_TRACE(tab);
    // The tab is chosen by a direct call, without a finger. The two steps let the page change
    // before the picture is taken.
    screen()->OnToggleDecided(tab, 0, 0);
    world.Step(2, 2);
    const auto picture = drawing->TakePicture();
    EXPECT_GT(difference(*picture, nullptr), 0.05f) << "white paper";
    // Against all earlier pages, which makes six pairs for the four tabs.
    for (const auto& other : pictures) EXPECT_GT(difference(*picture, other.get()), 0.05f);
    pictures.push_back(picture);
  }
}
