/*
 * Checks how a layout is fitted to a taller screen. Grow() spreads the added height around a seam:
 * what lies above moves up, what lies below moves down, and what crosses it is stretched. The
 * first two tests compare sizes and places of parts with worked numbers, once with equal halves
 * and once with a smaller rise. The last one opens a menu at two screen heights and counts the
 * rows of its list.
 */
#include "assets/ResourceLoader.h"
#include "engine/RectTransform.h"
#include "framework/Services.h"
#include "graphics/Display.h"
#include "ui/LayoutFixture.h"
#include "ui/MenuFixture.h"
#include "ui/TallLayout.h"

using engine::RectTransform;

using TallLayoutTest = LayoutTest;

TEST_F(TallLayoutTest, PartsMakeRoomOrUseIt) {
  Show(R"({"transform": {"parts": {
    "ground": {"size": [600, 850], "at": [0, -20]},
    "tab": {"size": [100, 80], "at": [0, 300], "parts": {"mark": {"size": [20, 20], "at": [0, -30]}}},
    "bar": {"size": [100, 80], "at": [0, -400]},
    "title": {"anchor": "top", "size": [100, 80], "at": [0, -60]},
    "hanging": {"size": [600, 500], "pivot": [0.5, 1], "at": [0, 200], "parts": {"filling": {"margin": 10}}},
    "page": {"size": [0, 0], "at": [0, 100], "parts": {"head": {"size": [100, 80], "at": [0, 0]}, "rest": {"size": [100, 300], "at": [0, -200]}}},
    "effect": {"size": [0, 0], "at": [0, -100]}
  }}})");
  auto* tall = layout->AddComponent<TallLayout>();
  tall->seam = -40;
  // A negative height is ignored, and the layout keeps its 1136.
  tall->Grow(-100);
  EXPECT_EQ(layout->rectTransform()->size().y, 1136);
  tall->Grow(200);

  // Each half of the 200 goes to one side of the seam at -40. "/hanging" spans 200 to -300 and
  // then 300 to -400, so it is 700 high around -50. "/page" has no size, so its parts are judged
  // one by one: the head moves up by 100 and the rest, which crosses the seam, grows by 200.
  // "/title" gets its 100 from the anchor at the top, 668 - 60 = 608, and is not moved again.
  const struct {
    std::string_view part;
    float height, middle;
  } CASES[] = {{"", 1336, 0}, {"/ground", 1050, -20}, {"/tab", 80, 400}, {"/tab/mark", 20, 370}, {"/bar", 80, -500}, {"/title", 80, 608},
               {"/hanging", 700, -50}, {"/hanging/filling", 680, -50}, {"/page/head", 80, 200}, {"/page/rest", 500, -100}, {"/effect", 0, -200}};
  for (const auto& [part, height, middle] : CASES) {
    SCOPED_TRACE(part);
    const RectTransform* rect = layout->FindPath("transform" + std::string(part))->rectTransform();
    EXPECT_FLOAT_EQ(rect->size().y, height);
    EXPECT_FLOAT_EQ((rect->worldCorners()[0].y + rect->worldCorners()[1].y) / 2, middle);
  }
}

TEST_F(TallLayoutTest, TheUpperPartMayFollowSomethingPlacedByRatio) {
  Show(R"({"tab": {"size": [100, 80], "at": [0, 300]}, "list": {"size": [600, 400]}, "bar": {"size": [100, 80], "at": [0, -400]}})");
  auto* tall = layout->AddComponent<TallLayout>();
  // The upper part rises by 0.5 * 100 = 50 while the lower one still sinks by 100. The list grows
  // by 150, and its middle moves by (50 - 100) / 2 = -25.
  tall->rise = 0.5f;
  tall->Grow(200);
  EXPECT_EQ(layout->FindPath("tab")->localPosition().y, 350);
  EXPECT_EQ(layout->FindPath("list")->rectTransform()->size().y, 550);
  EXPECT_EQ(layout->FindPath("list")->localPosition().y, -25);
  EXPECT_EQ(layout->FindPath("bar")->localPosition().y, -500);
  // The list was 400 high with 8 rows, so at 550 it needs 8 * 550 / 400 = 11.
  EXPECT_EQ(tall->RowsFor(550, 8), 11);
}

TEST_F(MenuTest, AListThatHasGrownIsFilledWithRows) {
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_mailbox", ROW = "MenuPrefabs/Systems/child_scroll_mailbox",
                                    LIST = "scroll_view";
  static constexpr int32_t ROWS = 8, ENTRIES = 50;
  struct Screen : Menu {
    void OnLoad() override { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }
    void OnMenuSpriteSet() override { SetList(*SetData(LAYOUT), ROW, ROWS, ENTRIES); }
  };
  const auto rows = [&](float height) {
    // The height has to be set before the screen is added, as the list is filled when its sprite
    // is set.
    Services::display()->SetRangeAreaSize(640, height);
    Screen* screen = Add<Screen>();
    StepUntil([&] { return !screen->GetMenuSprites().empty(); });
    const float list = screen->GetMenuSprites().front()->GetSize(LIST).y,
                row = screen->GetMenuSprites(Menu::GROUP_LIST).front()->GetSize().y;
    const auto count = static_cast<int32_t>(screen->GetMenuSprites(Menu::GROUP_LIST).size());
    // Even with one row taken away the others are higher than the list, so a row is left to spare
    // for scrolling.
    EXPECT_GT(static_cast<float>(count - 1) * row, list);
    return count;
  };
  EXPECT_EQ(rows(1136), ROWS);
  EXPECT_GT(rows(1422), ROWS);
}
