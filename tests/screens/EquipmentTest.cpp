// A new player's team is dressed by hand, on a backend that keeps it.
#include "../repository/NewGame.h"
#include "TouchCamera.h"
#include "engine/Touch.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "player/LocalSaveData.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "screens/equipment/EquipmentConsumptionDialog.h"
#include "screens/equipment/EquipmentSortWindow.h"
#include "screens/equipment/TeamEquipment.h"

using namespace Orvane;
using Area = TeamEquipment::Area;

// Owns one piece of each kind and opens the team card together with the equipment screen that
// works on it. Tests either call the screen directly or move a finger over the card.
struct EquipmentTest : NewGame {
  static constexpr int32_t SCHOOL_SHOES = 360140011, RED_RACERS = 360140021, LUCKY_SHELL = 360110011;

  EquipmentTest() {
    AddTouchCamera();
    GiveFirstTeam();
    // One of each, so that Piece() can find a piece by its ID without ambiguity.
    for (const int32_t ID : {SCHOOL_SHOES, RED_RACERS, LUCKY_SHELL}) Reward::Add(RewardRoute::Init, ID, 1);
    session.Save();
  }

  template <class F>
  static bool StepUntil(F done) {
    // Gives up after 300 steps. The condition is asked once more at the end, so one that is met by
    // the last step still counts, and one that is met has to stay so.
    for (int i = 0; i < 300 && !done(); ++i) engine::World::Current().Step(1, 1);
    return done();
  }
  // The card has to be open before the screen is added. A failed ASSERT leaves only this function,
  // not the test that called it.
  void Open() {
    card = static_cast<EquippedPlayerTeamCard*>(CreatePlayerTeamCard(0, Menu::MenuType::SubScreen));
    card->Open();
    ASSERT_TRUE(StepUntil([&] { return card->IsOpened(); }));
    screen = Work().main->AddTask(MakeTask<TeamEquipment>());
    ASSERT_TRUE(StepUntil([&] { return screen->IsOpened(); }));
  }
  void Leave() {
    screen->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
    // The reference turns null once the task is gone, so either sign of leaving is accepted.
    ASSERT_TRUE(StepUntil([&] { return screen == nullptr || screen->IsExited(); }));
  }
  // Reads the result without a check, so the player has to own a piece with this ID.
  std::shared_ptr<EquipmentEntity> Piece(int32_t ID) const {
    return *std::ranges::find_if(session.player.equipmentList, [ID](const auto& piece) { return piece->ID() == ID; });
  }
  /// A finger that comes down on a place of the card, rests, goes on to another, and lets go there. Without the last it ends
  /// beside the card.
  void Drag(Area from, Area to) {
    // Auto control lets the test say where the finger is, in place of a real touch.
    TouchPanel& panel = *Services::input()->touchPanel();
    panel.SetControlMode(TouchPanel::ControlMode::Auto);
    const auto touch = [&](Area area, int ticks) {
      panel.SetTouchPositionOfAutoControl(area != Area::None ? Place(area) : engine::Vector3(0, -500, 0));
      engine::World::Current().Step(ticks, ticks);
    };
    // Rests long enough for the piece to be lifted; a shorter touch would not begin a drag.
    touch(from, 10);
    touch(to, 3);
    // Lifts the finger. The steps after it let the screen deal with the drop before the test
    // looks.
    panel.ResetTouchPositionOfAutoControl();
    engine::World::Current().Step(3, 3);
  }
  // Even areas are the upper places and odd ones the lower, two for each member, with buttons
  // counted from 1. Area 3 gives button_item_bottom_2, area 4 gives button_item_top_3.
  engine::Vector3 Place(Area area) const {
    const auto no = static_cast<int32_t>(area);
    return card->GetMenuSprites(TeamCard::GROUP_CARD_EXTEND)
        .front()
        ->GetPositionByAbsolute((no % 2 == 0 ? "button_item_top_" : "button_item_bottom_") + std::to_string(no / 2 + 1));
  }

  engine::Ref<EquippedPlayerTeamCard> card;
  engine::Ref<TeamEquipment> screen;
};

TEST_F(EquipmentTest, WhatAMemberWearsCountsInTheNextMatch) {
  // Builds the team's values anew at each call, so it sees what is worn at that moment.
  const auto kick = [] { return TeamParam(0).characterEntities[0]->status().totalParam().stepPointKick(); };
  // fieldPositionIndexs leads from a place on the field to an index in memberIDs. This finds
  // whoever stands in the first place, whose kick is measured.
  const int32_t before = kick(),
                member = session.player.teamDictionary[0]->memberIDs[session.player.teamDictionary[0]->fieldPositionIndexs[0]];
  Open();
  // Twice the member's number on the card is that member's upper place: number 2 gives area 4.
  const auto area = static_cast<Area>(2 * card->GetMemberNo(member));
  ASSERT_TRUE(screen->SetEquipment(area, Piece(SCHOOL_SHOES)));
  EXPECT_GT(kick(), before);
  // The test saves nothing itself, so what is loaded next has to have been kept by leaving the
  // screen.
  Leave();
  session.Load();
  // Halving the area gives back the member's number, and 0 is the upper place.
  EXPECT_EQ(session.player.teamDictionary[0]->GetEquipmentUniqueID(static_cast<int32_t>(area) / 2, 0),
            Piece(SCHOOL_SHOES)->uniqueID);
  EXPECT_GT(kick(), before);
}

TEST_F(EquipmentTest, PiecesAreDraggedFromPlaceToPlace) {
  Open();
  const auto shoes = Piece(SCHOOL_SHOES), racers = Piece(RED_RACERS), shell = Piece(LUCKY_SHELL);
  screen->SetEquipment(Area::Member1_Top, shoes);
  screen->SetEquipment(Area::Member2_Top, racers);
  // Tells where shoes, racers and shell are, in this order. None stands for a piece nobody wears.
  const auto wearing = [&] {
    return std::array{card->GetEquipmentArea(-1, shoes), card->GetEquipmentArea(-1, racers), card->GetEquipmentArea(-1, shell)};
  };
  const auto places = [](Area a, Area b, Area c) { return std::array{a, b, c}; };

  Drag(Area::Member1_Top, Area::Member2_Top);
  EXPECT_EQ(wearing(), places(Area::Member2_Top, Area::Member1_Top, Area::None)) << "they change places";
  // To a free place of the same member, so it simply moves.
  Drag(Area::Member2_Top, Area::Member2_Bottom);
  EXPECT_EQ(wearing(), places(Area::Member2_Bottom, Area::Member1_Top, Area::None));

  // Two pairs of shoes are too much.
  Drag(Area::Member1_Top, Area::Member2_Top);
  // The racers were dropped on a member who already wears the shoes below, and a dialog objects.
  ASSERT_EQ(screen->GetNumChildMenus(), 1);
  // Lets the dialog finish opening before the back key is sent to it.
  engine::World::Current().Step(40, 40);
  engine::World::Current().touches().PostBackKey();
  ASSERT_TRUE(StepUntil([&] { return screen->GetNumChildMenus() == 0; }));
  EXPECT_EQ(wearing(), places(Area::Member2_Bottom, Area::Member1_Top, Area::None)) << "it goes back to where it was";

  // Let go beside the card, a piece is taken off.
  Drag(Area::Member1_Top, Area::None);
  EXPECT_EQ(wearing(), places(Area::Member2_Bottom, Area::None, Area::None));
  // From the list, what is worn elsewhere moves. The better racers stand before the shoes, as when the list was opened.
  screen->OnScrollButtonTouched(0, "button_2", 0, Menu::GROUP_LIST, TeamEquipment::TIME_ITEM_MOVE_START);
  // The piece is already in hand from the list, so both ends are the place where it is to be
  // dropped.
  Drag(Area::Bench1_Top, Area::Bench1_Top);
  EXPECT_EQ(wearing(), places(Area::Bench1_Top, Area::None, Area::None));
}

TEST_F(EquipmentTest, TheListPutsInFrontWhatIsWorn) {
  Open();
  const auto shoes = Piece(SCHOOL_SHOES), shell = Piece(LUCKY_SHELL);
  EXPECT_LT(screen->GetOrder(shoes), screen->GetOrder(shell)) << "as in the catalogue";
  int32_t last = screen->GetOrder(shoes);
  // Each place listed here ranks before the one ahead of it, and even the first before a piece
  // that is not worn. The order has to sink strictly with each round.
  for (const Area area : {Area::Bench1_Top, Area::Member1_Top, Area::Member2_Bottom, Area::Member5_Top}) {
    // Taken off first, so that the shell is worn in one place at a time.
    screen->ResetEquipment(shell);
    screen->SetEquipment(area, shell);
    EXPECT_LT(screen->GetOrder(shell), last);
    last = screen->GetOrder(shell);
  }
  // The shell is now worn in this member's upper place. A second one of its kind may not join it
  // below, but the same shell may move there.
  EXPECT_FALSE(screen->CanItemSet(Area::Member5_Bottom, std::make_shared<EquipmentEntity>(LUCKY_SHELL, 0, 99)));
  EXPECT_TRUE(screen->CanItemSet(Area::Member5_Bottom, shell) && screen->CanItemSet(Area::Member5_Bottom, shoes));
  // The first way back only shows everything again.
  screen->OnButtonDecidedEndOfFooter(Footer::Button::Custom, 3);
  screen->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
  // Time enough for the screen to have closed, if the first way back had closed it.
  engine::World::Current().Step(60, 60);
  ASSERT_TRUE(screen != nullptr && screen->IsOpened());
  Leave();
}

TEST_F(EquipmentTest, TheOrderHoldsHoweverItsWindowIsLeft) {
  // A reference to the saved settings, so the checks at the end see what the window has written.
  const EquipmentSort& sort = Work().localSaveData->equipmentSort;
  const engine::Own<EquipmentSortWindow> window = MakeTask<EquipmentSortWindow>();
  Work().main->AddTask(window);
  ASSERT_TRUE(StepUntil([&] { return window->IsOpened(); }));
  window->OnScrollButtonDecided(1, "button_2", 0, Menu::GROUP_LIST);
  window->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_switch");
  engine::World::Current().Step(20, 20);
  // Leaves by No after sorting by name and switching the direction. The exit code says back, yet
  // both choices are kept.
  window->ChangeButtonStatusToDecided(Dialog::Button::No);
  ASSERT_TRUE(StepUntil([&] { return window->IsExited(); }));
  EXPECT_EQ(window->GetExitCode(), EquipmentSortWindow::EXIT_CODE_BACK);
  EXPECT_EQ(sort.sortType, static_cast<int32_t>(EquipmentSortWindow::SortType::Name));
  EXPECT_EQ(sort.order, SortOrder::Ascend);
}

TEST_F(EquipmentTest, WhatIsUsedUpStandsInRowsOfFour) {
  using Item = EquipmentConsumptionDialog::Item;
  // Five entries make 4 + 1, so the second row shows one button, with the 12 of the last entry.
  // Entries of the same ID are not added up: merged, they would be three and fit into one row.
  const engine::Own<EquipmentConsumptionDialog> dialog = MakeTask<EquipmentConsumptionDialog>(
      std::vector<Item>{{SCHOOL_SHOES, 1}, {RED_RACERS, 1}, {LUCKY_SHELL, 1}, {SCHOOL_SHOES, 2}, {RED_RACERS, 12}}, "Recycling",
      "Shall all this go?");
  Work().main->AddTask(dialog);
  ASSERT_TRUE(StepUntil([&] { return dialog->IsOpened(); }));
  const Menu::MenuSprites rows = dialog->GetMenuSprites(Menu::GROUP_LIST);
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_TRUE(rows[0]->IsShown("button_4") && rows[1]->IsShown("button_1"));
  EXPECT_FALSE(rows[1]->IsShown("button_2"));
  EXPECT_EQ(rows[1]->GetText({"text_item_count", "button_1"}), "12");
}
