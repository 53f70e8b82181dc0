// The team scene by finger.
#include "engine/Scene.h"
#include "engine/TouchReplay.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "player/ServerSaveData.h"
#include "scenes/Scenes.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/HomeFormationEdit.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "ui/Footer.h"
#include "ui/Screens.h"

#include <gtest/gtest.h>
#include <set>

using namespace Orvane;

namespace {

/// In pixels of the screen, y up.
struct Spot {
  int x, y;
};
/// Places of the card, and figures on the shelf: the first four are in the team.
constexpr Spot FIRST{85, 916}, SECOND{179, 916}, FIFTH{461, 916}, BENCH{555, 916}, NOWHERE{320, 40};
// The shelf has four figures in a row, 145 pixels apart: the fifth is below the first at x 85, and
// the sixth stands at 85 + 145 = 230.
constexpr Spot FIRST_ON_SHELF{85, 586}, FIFTH_ON_SHELF{85, 416}, SIXTH_ON_SHELF{230, 416};

// Builds the team scene alone in a world of its own and plays written touches into it. Tap() and
// Drag() compose the lines, Play() posts them frame by frame and then rests, so the animations
// have run on before a test reads the result. What a test compares comes from Members(), which
// always reads team 0, whichever page the card shows.
class TeamSceneTest : public testing::Test {
 protected:
  TeamSceneTest() {
    // Whatever the world reports as an error fails the test that is running.
    world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
    FindTrialScene("team")->build(world.scene());
    // The scene needs some frames to load. The loop gives up after 400 without a word, so a test
    // that depends on the screen checks it first.
    for (int i = 0; i < 400 && (Screens().teamEdit == nullptr || Screens().teamEdit->IsBusy()); ++i) world.Step(1, 1);
    Rest();
  }

  void Rest() {
    for (int i = 0; i < 30; ++i) world.Step(1, 1);
  }
  void Tap(Spot spot) {
    const std::string place = " " + std::to_string(spot.x) + " " + std::to_string(spot.y) + "\n";
    // Each line is a frame, a finger, a phase and a place. The finger goes up at frame 4.
    Play("1 0 began" + place + "2 0 stationary" + place + "4 0 ended" + place);
  }
  /// The finger rests for so long before it moves.
  void Drag(Spot from, Spot to, int rest = 10) {
    const auto line = [](int frame, const char* phase, Spot spot) {
      return std::to_string(frame) + " 0 " + phase + " " + std::to_string(spot.x) + " " + std::to_string(spot.y) + "\n";
    };
    // With the usual rest of 10 the finger comes down at frame 1, rests until 11, moves from 13 to
    // 18, stands at 20 and goes up at 22. With a rest of 0 it moves almost at once, which the
    // screen takes for scrolling or wiping.
    std::string lines = line(1, "began", from);
    for (int i = 0; i < rest; ++i) lines += line(2 + i, "stationary", from);
    // Multiplied before it is divided, so the sixth step lands exactly on the goal. From x 85 to
    // 461 the first step is 85 + 376 / 6 = 147.
    for (int i = 1; i <= 6; ++i)
      lines += line(2 + rest + i, "moved", {from.x + (to.x - from.x) * i / 6, from.y + (to.y - from.y) * i / 6});
    lines += line(10 + rest, "stationary", to) + line(12 + rest, "ended", to);
    Play(lines);
  }
  void Play(const std::string& lines) {
    auto replay = engine::TouchReplay::Parse(lines);
    ASSERT_TRUE(replay.has_value());
    // The touches of a frame are posted before the step that is to see them, and the last frame is
    // played too.
    for (int64_t frame = 0; frame <= replay->lastFrame(); ++frame) {
      replay->Post(frame, world.touches());
      world.Step(1, 1);
    }
    Rest();
  }
  TeamEntity& Team() { return **Work().serverSaveData->teamDictionary.Find(0); }
  // A copy, so that a test can hold on to the members from before a drag.
  std::vector<int32_t> Members() { return {Team().memberIDs.begin(), Team().memberIDs.end()}; }

  engine::World world;
};

}  // namespace

TEST_F(TeamSceneTest, MembersAreDraggedIntoTheTeamAndOutOfIt) {
  ASSERT_TRUE(Screens().teamEdit != nullptr && !Screens().teamEdit->IsBusy());
  const std::vector<int32_t> start = Members();
  const auto& shelf = Screens().teamEdit->GetShelf()->GetCharacterSortInfoList();
  // The IDs are noted before the first drag, while the places on the shelf are known.
  const int32_t fifth = shelf[4]->characterInfo->ID, sixth = shelf[5]->characterInfo->ID;

  Drag(FIFTH_ON_SHELF, FIFTH);
  // The fifth place was free and takes the figure. An empty place is -1.
  EXPECT_EQ(Members(), (std::vector{start[0], start[1], start[2], start[3], fifth, -1}));
  Drag(FIRST, BENCH);
  EXPECT_EQ(Members(), (std::vector{-1, start[1], start[2], start[3], fifth, start[0]}));
  EXPECT_EQ(Team().captainID, start[1]) << "nobody leads from the bench";
  // A member who is dropped on a figure of the shelf gives his place to that one.
  Drag(SECOND, SIXTH_ON_SHELF);
  EXPECT_EQ(Members(), (std::vector{-1, sixth, start[2], start[3], fifth, start[0]}));
  // Dropped where there is nothing, the member leaves the team and his place stays empty.
  Drag(BENCH, NOWHERE);
  EXPECT_EQ(Members(), (std::vector{-1, sixth, start[2], start[3], fifth, -1}));

  // Who is in the team already stays on the shelf, and so does everybody while the finger scrolls.
  const std::vector<int32_t> before = Members();
  Drag(FIFTH_ON_SHELF, FIRST);
  Drag(FIRST_ON_SHELF, FIRST, 0);
  EXPECT_EQ(Members(), before);
  // A finger that wipes over the card turns the page.
  Drag(FIFTH, SECOND, 0);
  // The card shows the next team, while Members() still reads team 0, which the wipe must not have
  // touched.
  EXPECT_EQ(Screens().playerTeamCard->GetTeamNo(), 1);
  EXPECT_EQ(Members(), before);
}

TEST_F(TeamSceneTest, ATouchOpensABalloonThatTheNextOneCloses) {
  const std::vector<int32_t> members = Members();
  Tap(SECOND);
  EXPECT_TRUE(Screens().teamEdit->IsMenuOpen());
  EXPECT_EQ(Screens().teamEdit->GetSelectedCharacterID(), members[1]);
  Tap(SECOND);
  EXPECT_FALSE(Screens().teamEdit->IsMenuOpen());
  // With the balloon closed, the shelf has to take a drag again.
  Drag(FIFTH_ON_SHELF, FIFTH);
  EXPECT_NE(Members(), members);
}

TEST_F(TeamSceneTest, TheBestTeamHasSomebodyForEachPlace) {
  Screens().teamEdit->SetStrongestTeam();
  const std::vector<int32_t> best = Members();
  EXPECT_EQ(std::ranges::count(best, -1), 0);
  // A set drops doubles, so equal sizes mean that nobody stands in two places.
  EXPECT_EQ(std::set(best.begin(), best.end()).size(), best.size());
  // The captain is one of the first five; the last place is the bench.
  EXPECT_NE(std::ranges::find(best.begin(), best.begin() + 5, Team().captainID), best.begin() + 5);
  Screens().teamEdit->Save();
  EXPECT_EQ(Members(), best);
}

TEST_F(TeamSceneTest, WhatATeamPlaysByIsChosenOverItsCard) {
  // Without an index the button itself is pressed. Otherwise the index counts from 0, so 3 means
  // "button_4". The rests let the bar finish before and after.
  const auto press = [this](Footer::Button button, int32_t buttonIndex = -1) {
    Rest();
    constexpr std::string_view INNER[] = {"button_1", "button_2", "button_3", "button_4"};
    EXPECT_TRUE(Work().footer->ChangeButtonStatusToDecided(button, buttonIndex == -1 ? std::string_view() : INNER[buttonIndex]));
    Rest();
  };
  const std::vector<int32_t> start = Members();
  const int32_t formationID = Team().formationID;
  Screens().teamEdit->GetShelf()->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_plan");
  for (int i = 0; i < 200 && (!Screens().formationEdit || !Screens().formationEdit->IsEnableMenu()); ++i) world.Step(1, 1);
  ASSERT_TRUE(Screens().formationEdit && Screens().formationEdit->IsEnableMenu());
  // Good only until the second Back below, after which the screen is gone.
  FormationEdit& editor = *Screens().formationEdit;
  const auto spotOf = [&editor](int32_t ID) {
    const engine::Vector3 position = editor.GetPositionOfMedal(ID);
    // Medals are placed from the middle of the screen, touches from its corner.
    return Spot{static_cast<int>(position.x) + 320, static_cast<int>(position.y) + 568};
  };
  Drag(spotOf(start[1]), spotOf(start[2]), 1);
  // The two members have changed places, and nobody else has moved.
  EXPECT_EQ(Members(), (std::vector{start[0], start[2], start[1], start[3], start[4], start[5]}));

  press(Footer::Button::Custom, 3);
  ASSERT_EQ(editor.GetMode(), FormationEdit::Mode::Formation);
  // Takes whichever of the two formations is not in use, so that the choice is a change in any
  // case.
  editor.Choose(formationID == 200012000 ? 200004000 : 200012000);
  EXPECT_NE(Team().formationID, formationID);
  press(Footer::Button::Custom, 1);
  editor.Choose(192010000);
  EXPECT_EQ(Team().tacticsID, 192010000);
  press(Footer::Button::Back);
  // The first Back leaves only the choice of tactics; the second closes the editor.
  EXPECT_EQ(editor.GetMode(), FormationEdit::Mode::None);
  press(Footer::Button::Back);
  EXPECT_FALSE(Screens().formationEdit);
  Drag(FIFTH_ON_SHELF, FIFTH);
  EXPECT_NE(Members()[4], start[4]) << "the shelf is back";
}
