/*
 * Tests a pager, which lays menu sprites side by side and turns them by swipe, arrow or call, and
 * the swipe and counting helpers beside it. All pages hang on one hook object that moves left as
 * the page number rises, so page 2 at a spacing of 400 rests at -800. AddPager makes the pages and
 * records the pager's callbacks, Touch posts a finger in world units, and Rest waits until the
 * turn is over. Prefabs have to be loaded before the pager or a page asks for them.
 */
#include "ui/Pager.h"

#include "MenuFixture.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Touch.h"
#include "framework/Input.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/Swipe.h"
#include "ui/UpDownValue.h"

using engine::TouchPhase;

namespace {

class PagerTest : public MenuTest {
 protected:
  PagerTest() {
    camera->orthographic = true;
    camera->orthographicSize = camera->pixelRect().height / 2;
    // The touch panel has to use the camera with which Touch converts its positions, or the two
    // would not agree.
    Input::GetInstance()->touchPanel()->SetTargetCamera(camera);
    Load("MenuPrefabs/Systems/button_arrow_left");
    Load("MenuPrefabs/Systems/button_arrow_right");
    Load("MenuPrefabs/Systems/child_page");
  }
  void Load(std::string_view name) {
    ResourceLoader::GetInstance()->LoadRsPrefab(name, main);
    // Loading takes several steps, so the wait is part of Load and the prefab can be used right
    // after it.
    EXPECT_TRUE(StepUntil([&] { return Resource::GetInstance()->GetRsPrefab(name) != nullptr; }));
  }
  void AddPager(int count, float spacing, Pager::Mode mode) {
    for (int i = 0; i < count; i++) pages.push_back(Graphic::GetInstance()->AddMenuSprite(main));
    pager = Add<Pager>(pages, spacing, 0.0f, engine::Vector2(), mode, [this] { events += "start "; }, [this] { events += "stop "; },
                       [this](float rate) { rates.push_back(rate); });
    world.Step(3, 3);
  }
  /// Pages that are a button each.
  void AddBanners() {
    Load("MenuPrefabs/Systems/child_scroll_banner");
    AddPager(3, 600, Pager::Mode::Loop);
    for (MenuSprite* page : pages) {
      page->SetData("MenuPrefabs/Systems/child_scroll_banner");
      // Without the test's camera on its canvas, a page would not be met at the places that Touch
      // aims for.
      page->GetGameObject()->GetComponent<engine::Canvas>()->worldCamera = camera;
    }
    world.Step(20, 20);
  }
  float X() const { return pager->GetPositionOfHookObject().x; }
  /// Where each page stands on the screen.
  std::vector<int> Places() const {
    std::vector<int> places;
    for (const MenuSprite* page : pages) places.push_back(static_cast<int>(std::lround(page->sceneObject()->position().x)));
    return places;
  }
  void Touch(TouchPhase phase, float x, float y = 0) {
    const engine::Vector3 screen = camera->WorldToScreenPoint({x, y, 0});
    world.touches().Post({0, phase, {screen.x, screen.y}});
    world.Step(0, 1);
    world.Step(1, 0);
  }
  /// They were made after the pages, the left one first.
  MenuSprite* Arrow(int side) const {
    // Counts on the sprite list starting with the pages, so a test must not make other sprites
    // before it calls AddPager.
    return static_cast<MenuSprite*>(Graphic::GetInstance()->GetMenuSpriteList()[pages.size() + static_cast<size_t>(side)].get());
  }
  bool IsArrowShown(int side) const { return Arrow(side)->IsShown(); }
  // Returns false if the page is still turning after the steps StepUntil allows.
  bool Rest() {
    world.Step(1, 1);
    return StepUntil([this] { return !pager->IsPageMoving(); });
  }

  engine::Camera* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
  std::vector<MenuSprite*> pages;
  Pager* pager = nullptr;
  std::string events;
  std::vector<float> rates;
};

}  // namespace

TEST_F(PagerTest, ASwipeTurnsAPage) {
  AddPager(3, 400, Pager::Mode::NotLoop);
  EXPECT_FALSE(IsArrowShown(0));
  EXPECT_TRUE(IsArrowShown(1));
  Touch(TouchPhase::Began, 100);
  Touch(TouchPhase::Moved, 71);
  // 29 units are still no swipe. At 40 the turn starts and covers a quarter of the spacing in its
  // first step.
  EXPECT_EQ(X(), 0);
  Touch(TouchPhase::Moved, 60);
  EXPECT_NEAR(X(), -100, 0.1f);
  EXPECT_EQ(events, "start ");
  EXPECT_EQ(pager->GetCurrentPage(), 1) << "where it turns to";
  EXPECT_FALSE(pager->IsCurrentPage(1));
  Touch(TouchPhase::Moved, -200);
  Touch(TouchPhase::Ended, -200);
  ASSERT_TRUE(Rest());
  // The finger went 300 units in all, but the turn began early on, and the rest of the way does
  // not start another.
  EXPECT_EQ(X(), -400) << "one swipe, one page";
  EXPECT_EQ(events, "start stop ");
  // The reported progress may pause but must not run backwards.
  EXPECT_TRUE(std::ranges::is_sorted(rates));
  EXPECT_TRUE(IsArrowShown(0));

  pager->SetCurrentPage(2);
  EXPECT_TRUE(pager->IsLastPage());
  EXPECT_FALSE(IsArrowShown(1));
  pager->MoveToNextPage(true, false);
  pager->SetPositionXOfHookObject(100);
  world.Step(1, 1);
  // One step takes back an eighth of the distance: 100 - 100 / 8 = 87.5.
  EXPECT_EQ(X(), 87.5f) << "pulled back from beyond the end";
  ASSERT_TRUE(Rest());
  EXPECT_TRUE(pager->IsCurrentPage(0));

  // Outside its area, and with something over it, no swipe reaches it.
  pager->SetTouchArea(-300, -100, 300, 100);
  const auto swipe = [&](float y) {
    Touch(TouchPhase::Began, 100, y);
    Touch(TouchPhase::Moved, 0, y);
    Touch(TouchPhase::Ended, 0, y);
    return pager->IsPageMoving();
  };
  EXPECT_FALSE(swipe(150));
  Work().overMenuSprite = Graphic::GetInstance()->AddMenuSprite(main);
  EXPECT_FALSE(swipe(0));
  Work().overMenuSprite->Hide();
  // The same swipe passes once the covering sprite is hidden, so only a visible one blocks.
  EXPECT_TRUE(swipe(0));
}

TEST_F(PagerTest, TheArrowsTurnPages) {
  Display::GetInstance()->SetRangeAreaSize(600, 1000);
  AddPager(2, 400, Pager::Mode::NotLoop);
  world.Step(20, 20);
  // The right arrow comes first because the left one is hidden on the first page. The side is also
  // the page it leads to: 1 forward, 0 back.
  for (const int side : {1, 0}) {
    Arrow(side)->GetGameObject()->GetComponent<engine::Canvas>()->worldCamera = camera;
    const engine::Vector3 at = Arrow(side)->GetGameObject("button_box")->position();
    // Swiping is off here, so only the arrow can have turned the page.
    pager->DisableScroll();
    Touch(TouchPhase::Began, at.x);
    Touch(TouchPhase::Ended, at.x);
    ASSERT_TRUE(Rest());
    EXPECT_TRUE(pager->IsCurrentPage(side));
  }

  // Whoever slides off one turns no page.
  pager->EnableScroll();
  const float arrow = Arrow(1)->GetGameObject("button_box")->position().x;
  Touch(TouchPhase::Began, arrow);
  // 150 units would be ample for a swipe, and there is a next page, but the touch began on the
  // arrow.
  Touch(TouchPhase::Moved, arrow - 150);
  EXPECT_FALSE(pager->IsPageMoving());
  Touch(TouchPhase::Ended, arrow - 150);
}

TEST_F(PagerTest, AWipePressesNothingEvenWhileAPageTurns) {
  AddBanners();
  // Equal places make a tap, different ones a wipe. The result tells whether any page's button was
  // decided in the end.
  const auto press = [&](float from, float to) {
    Touch(TouchPhase::Began, from);
    Touch(TouchPhase::Moved, to);
    Touch(TouchPhase::Ended, to);
    const auto isDecided = [](const MenuSprite* page) { return page->IsButtonDecidedEnd("button"); };
    return StepUntil([&] { return std::ranges::any_of(pages, isDecided); });
  };
  EXPECT_TRUE(press(50, 50));
  world.Step(20, 20);
  pager->MoveToNextPage(true, false);
  // The wipe begins while the turn is still running.
  world.Step(6, 6);
  EXPECT_FALSE(press(50, -20));
}

TEST_F(PagerTest, ATalkGoesOnAtATouchOnPagesThatSleep) {
  AddBanners();
  const auto goesOn = [this] {
    Touch(TouchPhase::Began, 50);
    Touch(TouchPhase::Ended, 50);
    return Input::GetInstance()->touchPanel()->IsTapped();
  };
  EXPECT_FALSE(goesOn()) << "it presses the page";
  Graphic::GetInstance()->DisableButton(false);
  // With the buttons disabled no page takes the touch, so it counts as a tap on the screen.
  EXPECT_TRUE(goesOn());
}

TEST_F(PagerTest, ARingGoesRound) {
  AddPager(4, 100, Pager::Mode::Loop);
  // The ring is 400 long, and pages are put into the half on either side of the middle, so page 2
  // stands at -200 instead of 200.
  EXPECT_EQ(Places(), (std::vector{0, 100, -200, -100}));
  pager->SetCurrentPage(3);
  pager->MoveToNextPage(true, false);
  world.Step(1, 1);
  EXPECT_EQ(X(), -325);
  EXPECT_EQ(pager->GetCurrentPage(), 0);
  // At -325 page 0 would stand at -325. One ring length further it is at 75 and comes in from the
  // right.
  EXPECT_EQ(Places(), (std::vector{75, 175, -125, -25}));
  ASSERT_TRUE(Rest());
  // The full turn would end at -400, which is brought back to 0.
  EXPECT_EQ(X(), 0);
  EXPECT_TRUE(pager->IsFirstPage());
  pager->MoveToPrevPage(true, false);
  ASSERT_TRUE(Rest());
  EXPECT_TRUE(pager->IsCurrentPage(3));
  pager->MoveToPage(1);
  world.Step(1, 1);
  EXPECT_EQ(pager->GetCurrentPage(), 1);
  ASSERT_TRUE(Rest());
  EXPECT_TRUE(pager->IsCurrentPage(1));

  pager->SetPositionXOfHookObject(-220);
  // Page 2 rests at -200, so a distance of 20 still counts as near and 21 does not.
  EXPECT_TRUE(pager->IsNearlyCurrentPage(2));
  pager->SetPositionXOfHookObject(-221);
  EXPECT_FALSE(pager->IsNearlyCurrentPage(2));
}

TEST_F(PagerTest, TwoPagesGoRoundWithoutAGap) {
  AddPager(2, 100, Pager::Mode::Loop);
  pager->MoveToNextPage(true, false);
  world.Step(1, 1);
  EXPECT_EQ(Places(), (std::vector{-25, 75}));
  ASSERT_TRUE(Rest());
  pager->MoveToNextPage(true, false);
  world.Step(1, 1);
  // The ring is 200 long. At -125 page 0 is moved on to 75, so the page that just left on the left
  // follows on the right.
  EXPECT_EQ(Places(), (std::vector{75, -25}));
}

TEST_F(PagerTest, HiddenItStaysAway) {
  AddPager(3, 100, Pager::Mode::Loop);
  pager->SetPageIndex({0, -50, 0}, 9, 1);
  // Asked twice: the second call has to replace the first dots, or six would be found.
  pager->SetPageIndex({0, -50, 0}, 9, 1);
  world.Step(0, 1);
  std::vector<int> dots;
  for (const auto& sprite : Graphic::GetInstance()->GetMenuSpriteList())
    if (sprite && sprite->GetFileName() == "MenuPrefabs/Systems/child_page")
      dots.push_back(static_cast<int>(sprite->GetPosition().x));
  EXPECT_EQ(dots, (std::vector{-30, 0, 30})) << "each page has one dot";
  pager->SetCurrentPage(2);
  pager->Hide();
  world.Step(30, 30);
  // The hook is parked far outside the screen, and the pager's own pull must not bring it back
  // while it is hidden.
  EXPECT_EQ(X(), 10000);
  pager->Show();
  world.Step(1, 1);
  EXPECT_TRUE(pager->IsCurrentPage(2));
}

TEST_F(PagerTest, AValueCountsUpAndDown) {
  Load("MenuPrefabs/Dialogs/dialog_1_ok");
  auto* sprite = Graphic::GetInstance()->AddMenuSprite(main);
  sprite->SetData("MenuPrefabs/Dialogs/dialog_1_ok");
  UpDownValue value(1000, sprite, "text_message", "", Define::SE::None, Define::SE::None, true, "x");
  const auto update = [&](int times, bool forced = false) {
    for (int i = 0; i < times; i++) value.Update(forced);
    return sprite->GetText("text_message");
  };
  update(1, true);
  value.Add(100, 1100);
  // The value climbs by 3 per update: 33 updates make 1,099, and the last adds only the 1 that is
  // missing.
  EXPECT_EQ(update(1), "x+1,003");
  EXPECT_EQ(update(32), "x+1,099");
  EXPECT_EQ(update(1), "x+1,100");
  value.Add(-1105, -5);
  // At 3 per update 40 would cover only 120 of these 1105, so the step has to grow with the
  // distance.
  EXPECT_EQ(update(40), "x-5");
}

TEST_F(PagerTest, EachFingerTurnsOnePageAndNoneGoesOnWhereTheLastOneWas) {
  struct Book final : TestMenu {
    void OnScreenTouchBegan(const engine::Vector3& position) override { swipe.Begin(position, true); }
    void OnScreenTouching(const engine::Vector3& position) override { page += swipe.Drag(position, 100); }

    Swipe swipe;
    int32_t page = 0;
  };
  const Book* book = Add<Book>();
  ASSERT_TRUE(StepUntil([book] { return book->sprite != nullptr; }));
  world.Step(2, 2);
  Touch(TouchPhase::Began, 0);
  Touch(TouchPhase::Moved, -150);
  Touch(TouchPhase::Moved, -300);
  Touch(TouchPhase::Ended, -300);
  // The finger passes 100 units twice over but may turn only one page before it is lifted.
  EXPECT_EQ(book->page, 1);
  Touch(TouchPhase::Began, 0);
  Touch(TouchPhase::Ended, 0);
  // Just inside the right edge, far from where the last finger was. Measured from there, the short
  // move of 20 would count as a swipe.
  const float edge = camera->pixelRect().width / 2 - 2;
  Touch(TouchPhase::Began, edge);
  Touch(TouchPhase::Moved, edge - 20);
  Touch(TouchPhase::Ended, edge - 20);
  EXPECT_EQ(book->page, 1);
}

TEST_F(PagerTest, WhoeverSlidesOffAButtonTurnsNoPageUnlessItBelongsToThat) {
  AddBanners();
  constexpr std::array<std::string_view, 1> BANNER{"button"};
  // Gives a fresh Swipe a touch that begins on the banner's button and slides 150 units, more than
  // the 100 needed. `buttonsOfPage` names the buttons from which a swipe may still start.
  const auto turns = [this](std::span<const std::string_view> buttonsOfPage) {
    const auto place = [] { return Input::GetInstance()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::View); };
    Swipe swipe;
    Touch(TouchPhase::Began, 50);
    swipe.Begin(place(), true, buttonsOfPage);
    Touch(TouchPhase::Moved, -100);
    const int32_t step = swipe.Drag(place(), 100);
    Touch(TouchPhase::Ended, -100);
    // The pager may follow the same finger, so it has to settle before the next try.
    Rest();
    return step != 0;
  };
  EXPECT_FALSE(turns({}));
  EXPECT_TRUE(turns(BANNER));
}
