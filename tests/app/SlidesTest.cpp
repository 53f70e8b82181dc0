// A finger that comes down on one thing and goes up on another means neither, on any screen.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "scenes/Walker.h"
#include "screens/title/Title.h"
#include "ui/Screens.h"

#include <gtest/gtest.h>

using namespace Orvane;

namespace {

/// Where a finger is: on the first button whose name holds that part, or at a place where none is, in pixels, y up.
struct Spot {
  std::string_view button;
  engine::Vector2 place;
};

class SlidesTest : public testing::Test, protected Walker {
 protected:
  engine::Vector2 Find(const Spot& spot) const {
    if (spot.button.empty()) return spot.place;
    const Sight sight = Look();
    const Sight::Button* button = sight.Find(spot.button);
    if (button == nullptr) throw std::runtime_error(std::string(spot.button) + " is not among\n" + sight.ListButtons());
    return button->point;
  }
  void Slide(const Spot& from, const Spot& to) {
    Drag(Find(from), Find(to), 8);
    Wait(40);
  }
  /// The buttons that answer. Texts and whoever speaks them come and go by themselves.
  std::string ListAnswers() {
    std::string all;
    for (const std::string& line : Describe())
      if (line.starts_with("answers: ")) all += line + "\n";
    return all;
  }
  /// Both ways, each of which means nothing.
  void ExpectNothing(const Spot& one, const Spot& other) {
    const std::string before = ListAnswers();
    Slide(one, other);
    EXPECT_EQ(ListAnswers(), before) << "down on " << one.button;
    Slide(other, one);
    EXPECT_EQ(ListAnswers(), before) << "up on " << one.button;
  }
};

}  // namespace

TEST_F(SlidesTest, NothingHappensBetweenTwoThings) {
  constexpr Spot MIDDLE{{}, {320, 500}};
  Launch();
  // One who still holds the finger with which he has opened the game.
  Wait(5);
  world->touches().Post({0, engine::TouchPhase::Began, MIDDLE.place});
  ReachTitle();
  const std::string title = ListAnswers();
  world->touches().Post({0, engine::TouchPhase::Ended, MIDDLE.place});
  Wait(40);
  EXPECT_EQ(ListAnswers(), title) << "down before the title came";
  ExpectNothing({"button_menu", {}}, MIDDLE);
  Begin();
  TypeName("Nell");
  LeaveCard();
  ASSERT_TRUE(ReachHome() && Settle());

  const std::string menu = "press sub_home_footer/transform/button_3";
  const struct {
    /// From home.
    std::vector<std::string> way;
    Spot one, other;
    /// Gone after a tap at `other`, which is heard.
    std::string_view closes;
  } cases[] = {{{menu}, {"sub_home_footer/transform/button_1", {}}, {{}, {320, 900}}, "button_game_story"},
               {{menu}, {"button_game_story", {}}, {{}, {320, 900}}, "button_game_story"},
               {{menu, "press button_game_story", "press button_seriese_0"}, {"button_series", {}}, MIDDLE, {}}};
  for (const auto& [way, one, other, closes] : cases) {
    SCOPED_TRACE(one.button);
    for (const std::string& step : way) ASSERT_TRUE(Follow(step)) << step;
    ExpectNothing(one, other);
    if (!closes.empty()) {
      Tap(static_cast<int>(other.place.x), static_cast<int>(other.place.y));
      Wait(40);
      EXPECT_EQ(Look().Find(closes), nullptr) << "a tap there is heard";
    }
    ASSERT_GE(GoHomeByKey(), 0);
  }
}
