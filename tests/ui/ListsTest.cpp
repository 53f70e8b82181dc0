/*
 * Drives a scrolling list in which a few row sprites stand for many entries, and checks which row
 * shows which entry, where the list comes to rest and when a finger may move it. A test calls
 * ShowList first, then AddItems, then usually SetScrollItemMax, because the rows need a view to
 * join. The list reports each new assignment through a callback that appends to calls, and most
 * expectations read that string or the scroll value.
 */
#include "Allocations.h"
#include "engine/Camera.h"
#include "engine/Touch.h"
#include "graphics/Graphic.h"
#include "ui/LayoutFixture.h"
#include "ui/MenuSprite.h"
#include "ui/UIScrollView.h"

#include <ranges>

using namespace Orvane;
using engine::SceneObject;
using engine::Vector2;

namespace {

/// A list 400 high on a screen of its own, seen by a camera and touched at places of its layout.
class ListsTest : public LayoutTest {
 protected:
  ListsTest() {
    camera->orthographic = true;
    // Half the pixel height makes one world unit one pixel, so touch positions and row sizes share
    // a scale.
    camera->orthographicSize = camera->pixelRect().height / 2;
    camera->sceneObject()->SetPosition({0, 0, -100});
  }

  void ShowList(const std::string& settings = "", const std::string& list = "",
                const std::string& controller = R"("ItemControllerLimited": {},)") {
    Show(R"({"scroll_view": {
      "size": [300, 400], "UIImage": {}, "UIScrollView": {"viewport": "viewport", "verticalScrollbar": "bar")" + settings + R"(},
      "parts": {
        "viewport": {"anchor": "fill", "pivot": [0, 1], "parts": {"content": {)" + controller + R"("InfiniteScroll": {)" + list + R"(}, "size": [0, 0]}}},
        "bar": {"anchor": "right", "size": [10, 400], "UIScrollBar": {"handleRect": "handle"}, "parts": {"handle": {"UIImage": {}}}}
      }}})");
    layout->AddComponent<engine::Canvas>()->worldCamera = camera;
    layout->AddComponent<engine::GraphicRaycaster>();
    view = Find<UIScrollView>("scroll_view");
    // Each report is the row's name and its new entry: "a8 " says that row a now shows entry 8.
    SetScrollItemCallBack([this](MenuSprite* item, int32_t index) { calls += item->GetName() + std::to_string(index) + " "; });
  }
  // With the default of -1 a list of these rows counts 100 for each, the row's own height; ten
  // entries then make 1000.
  void AddItems(int count, float size = -1) {
    SceneObject* row = engine::Template::Read(*engine::Json::Parse(R"({"size": [300, 100], "pivot": [0, 1], "anchor": "top left", "MenuSpriteInfo": {}, "parts": {"ground": {"UIImage": {}}}})"),
                                              "test", "row")->Instantiate();
    for (int i = 0; i < count; i++) {
      items.push_back(Graphic::GetInstance()->AddMenuSprite<MenuSprite>());
      items.back()->SetDataByMenuSpriteInfo(row->GetComponent<MenuSpriteInfo>());
      // Names start again at 'a' with each call, so a second call in one test gives names that are
      // already taken.
      items.back()->SetName(std::string(1, static_cast<char>('a' + i)));
      AddScrollItem(items.back(), size);
    }
    // The row is only a pattern and goes once the items have been set from it.
    world.scene().DestroyNow(row);
  }
  std::string Scroll(float value) {
    calls.clear();
    SetScrollValue(value);
    // The view is off during the step, so a value beyond the end stays where it was put and the
    // rows are laid out for it.
    view->SetEnabled(false);  // no elastic ends here
    world.Step(0, 1);
    view->SetEnabled(true);
    return calls;
  }
  void Touch(engine::TouchPhase phase, Vector2 at, int32_t finger = 0) {
    const engine::Vector3 screen = camera->WorldToScreenPoint(at);
    world.touches().Post({finger, phase, {screen.x, screen.y}});
    world.Step(1, 1);
  }
  // The finger starts in the middle of the view and climbs by `step` a frame, so Drag(5) covers
  // 100 units.
  void Drag(int frames, float step = 20) {
    Vector2 at;
    Touch(engine::TouchPhase::Began, at);
    for (int i = 0; i < frames; i++) {
      at.y += step;
      Touch(engine::TouchPhase::Moved, at);
    }
    Touch(engine::TouchPhase::Ended, at);
  }

  engine::Camera* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
  UIScrollView* view = nullptr;
  std::vector<MenuSprite*> items;
  std::string calls;
};

}  // namespace

TEST_F(ListsTest, AFewItemsShowALongList) {
  ShowList();
  AddItems(8);
  EXPECT_EQ(calls, "a0 b1 c2 d3 e4 f5 g6 h7 ");
  SetScrollItemMax(10);
  EXPECT_EQ(view->content->size().y, 1000);
  EXPECT_EQ(Scroll(150), "");
  // Row a has left the view at the top and is used again for entry 8, placed at 8 * 100 = 800
  // below the start.
  EXPECT_EQ(Scroll(250), "a8 ");
  EXPECT_EQ(items[0]->GetGameObject()->rectTransform()->anchoredPosition().y, -800);
  EXPECT_EQ(GetScrollIndexOfItem(items[0]), 8);
  EXPECT_EQ(GetScrollIndexOfFirstItem(), 2);
  EXPECT_EQ(Scroll(200), "") << "it turns back later than it went on";
  // Between 200 and 250 row a keeps entry 8; the gap between going and returning keeps a small
  // movement to and fro from reassigning it.
  EXPECT_EQ(Scroll(199), "a0 ");
  // The view is past the end here. Rows a and b take entries 8 and 9, and c stays where it is,
  // since entry 10 does not exist.
  EXPECT_EQ(Scroll(900), "a8 b9 ") << "not beyond the last entry";
}

TEST_F(ListsTest, TheViewIsFullWhereverTheListStands) {
  ShowList();
  // Five rows of 100 in a view of 400 leave a single spare one, the tightest case that can still
  // cover each position.
  AddItems(5);
  SetScrollItemMax(9);
  for (const bool back : {false, true})
    for (int32_t way = 0; way <= 500; way += 20) {
      const int32_t place = back ? 500 - way : way;
      Scroll(static_cast<float>(place));
      // The lowest and highest entry shown must enclose the view. At 120 it spans 120 to 520,
      // which needs entries 1 to 5 and so all five rows.
      const auto [first, last] = std::ranges::minmax(items | std::views::transform([&](MenuSprite* item) { return GetScrollIndexOfItem(item); }));
      EXPECT_LE(first * 100, place) << (back ? "back" : "on");
      EXPECT_GE((last + 1) * 100, place + 400) << place << (back ? " back" : " on");
    }
}

TEST_F(ListsTest, ItemsComeAndGo) {
  ShowList();
  EXPECT_EQ(GetScrollIndexOfItem(nullptr), -1);
  AddItems(8);
  SetScrollItemMax(5);
  world.Step(0, 1);
  EXPECT_FALSE(items[5]->GetGameObject()->activeSelf()) << "there is no sixth entry";
  SetScrollItemMax(30);

  calls.clear();
  RemoveScrollItem(items[3]);
  // The rows behind the removed one move up: e takes entry 3, hence its place at -300 below.
  EXPECT_EQ(calls, "a0 b1 c2 e3 f4 g5 h6 ");
  EXPECT_EQ(items[3]->GetScrollViewToBelong(), nullptr);
  // A removed row hangs under its own sprite again, no longer under the list's content.
  EXPECT_EQ(items[3]->GetGameObject()->parent(), items[3]->sceneObject());
  EXPECT_EQ(items[4]->GetGameObject()->rectTransform()->anchoredPosition().y, -300);
  calls.clear();
  RemoveScrollItem(items[3]);
  EXPECT_EQ(calls, "") << "a stranger";

  Scroll(350);
  // This sprite ends without being taken out of the list first, and scrolling back to 0 has to get
  // by without it.
  Graphic::GetInstance()->RemoveMenuSprite(items[0]);
  world.Step(0, 2);
  Scroll(0);
  ClearScrollItems();
  EXPECT_EQ(view->content->sceneObject()->childCount(), 0);
  EXPECT_EQ(GetScrollValue(), 0);
  EXPECT_EQ(items[7]->GetScrollViewToBelong(), nullptr);
  calls.clear();
  AddScrollItem(items[7], 96, "scroll_view");
  EXPECT_EQ(calls, "h0 ");
  // Entry 2 begins at 2 * 96 = 192, although the row itself is 100 high.
  SetScrollValueByIndex(2);
  EXPECT_EQ(GetScrollValue(), 192) << "a size given by hand holds for all";
}

TEST_F(ListsTest, ARowIsFoundUnderAFinger) {
  ShowList();
  AddItems(2);
  const auto hits = [&](size_t row, float y, const PartAddress& part = {}) {
    const engine::Vector3 screen = camera->WorldToScreenPoint({0, y, 0});
    return items[row]->HitTest(Vector2(screen.x, screen.y), part);
  };
  // The view reaches from 200 down to -200, so row 0 covers 200 to 100 and row 1 covers 100 to 0.
  // The whole row and its "ground" part must give the same answers.
  for (const PartAddress& part : {PartAddress(), PartAddress("ground")}) {
    EXPECT_TRUE(hits(0, 150, part));
    EXPECT_FALSE(hits(1, 150, part)) << "its neighbour";
    EXPECT_TRUE(hits(1, 50, part));
    EXPECT_FALSE(hits(1, -50, part)) << "the list below the rows";
  }
}

TEST_F(ListsTest, OnlyAListLongerThanTheViewFollowsAFinger) {
  ShowList();
  AddItems(4);
  // Four rows of 100 fill the view of 400 exactly, which leaves nothing to scroll.
  SetScrollItemMax(4);
  Drag(5);
  EXPECT_EQ(GetScrollValue(), 0);
  EXPECT_FALSE(static_cast<UIScrollBar*>(view->verticalScrollbar.get())->IsEnabled());
  AddItems(4);
  SetScrollItemMax(50);
  world.Step(0, 1);
  EXPECT_TRUE(static_cast<UIScrollBar*>(view->verticalScrollbar.get())->IsEnabled());
  Drag(5);
  const float dropped = GetScrollValue();
  EXPECT_GT(dropped, 60);
  EXPECT_TRUE(IsScrolling());
  world.Step(0, 3);
  EXPECT_GT(GetScrollValue(), dropped + 20) << "it glides on";
  EXPECT_TRUE(IsScrolling());
  world.Step(0, 300);
  EXPECT_FALSE(IsScrolling()) << "until it rests";

  DisableScroll();
  const float stopped = GetScrollValue();
  world.Step(0, 3);
  Drag(5);
  // The value must match exactly, so neither the rest of a glide nor a new drag may move a stopped
  // list.
  EXPECT_EQ(GetScrollValue(), stopped);
  EnableScroll();
  PauseScroll(true);
  Drag(5);
  EXPECT_EQ(GetScrollValue(), stopped);
  PauseScroll(false);
  Drag(5);
  EXPECT_GT(GetScrollValue(), stopped);
}

TEST_F(ListsTest, LocksAndSingleUse) {
  ShowList();
  AddItems(8);
  SetScrollItemMax(50);
  world.Step(0, 1);
  for (const bool statusInvalidated : {false, true}) {
    // The flag differs only when locking. The release below is the same in both rounds and must
    // bring scrolling back either way.
    UpdateScrollControl(1, true, statusInvalidated);
    Drag(5);
    EXPECT_EQ(GetScrollValue(), 0);
    UpdateScrollControl(1, false, false);
    Drag(5);
    EXPECT_GT(GetScrollValue(), 0) << "after the lock all is as before " << statusInvalidated;
    // The speed goes first, or the glide left by the drag would carry the list away from 0 before
    // the next round.
    SetScrollVelocity(0);
    SetScrollValue(0);
  }
  UpdateScrollControl(2, true, true);
  EXPECT_TRUE(view->enabled()) << "another group's lock";

  SetScrollOperationMode(OperationMode::OnlyOnce);
  Drag(5);
  const float once = GetScrollValue();
  EXPECT_GT(once, 0);
  Drag(5);
  // The single use covers the glide too: the value is still exactly what it was when the finger
  // was lifted.
  EXPECT_EQ(GetScrollValue(), once);
  PauseScroll(true);
  // Ending a pause must not give back a use that is already spent.
  PauseScroll(false);
  EXPECT_FALSE(view->enabled());
}

TEST_F(ListsTest, ComesToRestOnAnItem) {
  ShowList(R"(, "enabledFixedScroll": true)");
  AddItems(8);
  SetScrollItemMax(50);
  // The nearer row wins: 260 goes on to 300, 240 falls back to 200.
  for (const auto& [from, to] : {std::pair{260.0f, 300.0f}, {240.0f, 200.0f}}) {
    SetScrollValue(from);
    world.Step(0, 30);
    EXPECT_NEAR(GetScrollValue(), to, 0.1f);
  }
  Drag(5);
  EXPECT_TRUE(IsScrolling());
  world.Step(0, 150);
  EXPECT_FALSE(IsScrolling());
  // std::remainder measures to the nearest multiple: 299.95 gives -0.05, where fmod would give
  // 99.95 and fail.
  EXPECT_NEAR(std::remainder(GetScrollValue(), 100.0f), 0, 0.1f);

  view->SetItemSize(90);
  SetScrollItemMax(50);
  // 50 * 90 - 400 = 4100 is the end of the list. The nearest row begins at 46 * 90 = 4140, which
  // can be reached only once the ends are lifted below.
  SetScrollValue(4100);
  world.Step(0, 150);
  EXPECT_NEAR(GetScrollValue(), 4100, 0.1f) << "the end, though no item begins there";
  view->movementType = engine::ScrollMovement::Unrestricted;
  world.Step(0, 150);
  EXPECT_NEAR(GetScrollValue(), 4140, 0.1f) << "this one has no end";

  SetScrollValue(260);
  // Without a size there is no nearest row to work out, so the list has to stay where it is.
  view->SetItemSize(0);
  world.Step(0, 2);
  EXPECT_EQ(GetScrollValue(), 260) << "items without a size";
}

TEST_F(ListsTest, HorizontalListsCountAlike) {
  ShowList("", R"("direction": "horizontal")");
  AddItems(8);
  SetScrollItemMax(20);
  EXPECT_EQ(view->content->size().x, 6000);
  calls.clear();
  SetScrollValueByIndex(3);
  world.Step(0, 1);
  EXPECT_EQ(calls, "a8 b9 ");
  // Sideways the value runs negative: entry 3 of rows 300 wide is at -900, and the end is at
  // -(6000 - 300) = -5700.
  EXPECT_EQ(GetScrollValue(), -900);
  EXPECT_EQ(GetScrollIndexOfFirstItem(), 3);
  view->SetScrollValueByRatio(1);
  EXPECT_EQ(GetScrollValue(), -5700);
  EXPECT_EQ(view->GetScrollValueByRatio(), 1);
}

TEST_F(ListsTest, AScrollingListAllocatesNothing) {
  ShowList();
  AddItems(16, 34);
  SetScrollItemMax(5000);
  // The recording callback builds strings and would be counted, so it is taken out.
  SetScrollItemCallBack({});
  int64_t before = 0;
  for (int i = 0; i < 200; i++) {
    // The first 100 rounds let buffers grow to their final size; only the later ones are counted.
    if (i == 100) before = Allocations();
    SetScrollVelocity(-1500);
    world.Step(1, 1);
  }
  EXPECT_EQ(Allocations() - before, 0);
  // Shows that the list really moved: entry 100 begins 3400 units down.
  EXPECT_GT(GetScrollIndexOfFirstItem(), 100);
}
