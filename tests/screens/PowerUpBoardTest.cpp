// A visit to the power-up boards, on the starter content.
#include "engine/Camera.h"
#include "framework/Define.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "player/BoardEntity.h"
#include "player/BoardRules.h"
#include "player/HomeEntities.h"
#include "player/StarterScreens.h"
#include "player/TeamEntity.h"
#include "screens/home/Header.h"
#include "screens/powerup/PowerUpBoard.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "ui/MenuSprite.h"

namespace Orvane {

// Prepares what the board menu expects to find: a camera in the object slot, a home, three teams
// and a full set of base characters at rarity 4, so that there are enough to fill a board.
struct PowerUpBoardTest : StarterScreens {
  PowerUpBoardTest() {
    Work().cameras[Define::CAMERA_OBJECT] = Graphic::GetInstance()->Add3DCamera();
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))
      Own(info->ID, {.rarity = 4});
    player.home = std::make_shared<HomeEntity>();
    for (int32_t no = 0; no < 3; ++no) player.teamDictionary[no] = std::make_shared<TeamEntity>(no);
  }
};

TEST_F(PowerUpBoardTest, ABoardIsFilledAndAnotherOneIsShown) {
  constexpr int32_t FIRST = 1, SECOND = 2;
  // The header is loaded and registered in Work() before the menu exists, because the menu opens
  // its sub header and sets the title there.
  const auto header = store.owner->AddTask(MakeTask<Header>());
  Work().header = header;
  ASSERT_TRUE(StepUntil([&] { return header->IsLoaded(); }));
  const engine::Own<PowerUpBoardMenu> menu = MakeTask<PowerUpBoardMenu>();
  store.owner->AddTask(menu);
  ASSERT_TRUE(StepUntil([&] { return menu->IsReady(); })) << store.errors;
  PowerUpBoard* board = menu->board();
  // Being opened is not enough: while the ignore count is above zero, input is still blocked.
  ASSERT_TRUE(StepUntil([&] { return board->IsOpened() && menu->GetIgnoreHitCount() == 0; }));
  // Fetches the sprite anew on each call, so later checks read what the board shows at that
  // moment.
  const auto detail = [&] { return board->GetMenuSprites().at(1); };
  EXPECT_EQ(detail()->GetText({"text_full_link", "text_gear_1"}), "Kick +0%");
  EXPECT_TRUE(header->IsSubOpened());
  EXPECT_EQ(header->GetTitle(), "Clockwork");

  // With the list in front, the way back leads out of the list alone.
  for (const auto& [button, shown] : {std::pair(Footer::Button::Custom, true), std::pair(Footer::Button::Back, false)}) {
    board->OnButtonDecidedEndOfFooter(button, 0);
    // The explicit copy of shown is needed because a structured binding cannot be captured by
    // default before C++20.
    EXPECT_TRUE(StepUntil([&, shown = shown] { return menu->IsShowBoardSelect() == shown && menu->GetIgnoreHitCount() == 0; }));
  }

  board->OnButtonDecidedEndOfFooter(Footer::Button::Recommend, 0);
  // The holes are filled within the call itself, before any step; only the dialog needs time to
  // appear.
  EXPECT_EQ(CountCharactersOnBoard(GetPowerUpBoard(FIRST)), BoardEntity::HOLE_NUM);
  ASSERT_TRUE(StepUntil([&] { return board->DialogUseCheck(); }));
  EXPECT_EQ(detail()->GetText({"text_full_link", "text_gear_1"}), "Kick +9%");

  // Nobody leaves before having read what was won, and which board is open now.
  board->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
  int32_t presses = 0;
  const auto read = [&] {
    // Counts only the steps in which the notice can be touched and presses OK on every tenth of
    // them. Several notices in a row are read this way, until no dialog is in use.
    if (Dialog* notice = board->GetNotice(); notice != nullptr && notice->CanMenuTouch() && ++presses % 10 == 0)
      notice->ChangeButtonStatusToDecided(Dialog::Button::OK);
    return !board->DialogUseCheck();
  };
  EXPECT_TRUE(StepUntil(read));
  // The Back pressed while the notice was up is dropped, not kept for later, so the menu is still
  // there once everything has been read.
  EXPECT_FALSE(menu->IsExited());

  // The new board starts from its own empty state: the +9% stays with the first one, and the title
  // and the current ID follow the switch.
  menu->RefreshBoardModel(SECOND);
  ASSERT_TRUE(StepUntil([&] { return menu->GetIgnoreHitCount() == 0; }));
  EXPECT_EQ(detail()->GetText({"text_full_link", "text_gear_1"}), "Shots +0%");
  EXPECT_EQ(PowerUpBoardMenu::GetPowerUpBoardId(), SECOND);
  EXPECT_EQ(header->GetTitle(), "Weathervane");

  // The arrow changes the team and Back follows without a step in between; the choice must still
  // have reached the player by the time the menu is gone.
  board->OnButtonDecidedEnd("button_arrow_right", 1, 0);
  board->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
  EXPECT_TRUE(StepUntil([&] { return menu->IsExited(); }));
  EXPECT_EQ(player.GetSelectedTeamNo(), 1);
  // The camera belongs to Work() and outlives the menu, so whatever the menu sets on it has to be
  // undone on the way out.
  EXPECT_EQ(Work().cameras[Define::CAMERA_OBJECT]->GetEngineCamera()->leastAspect, 0) << "matches would look small on long phones";
}

TEST_F(PowerUpBoardTest, BoardsCanBeSeenWhenAllHaveClosed) {
  // Passing true also lists closed boards, while false lists only open ones. A closing time in the
  // past therefore empties the second list, which the next line makes sure of.
  for (PowerUpBoardInfo* info : Data::GetPowerUpBoardInfoList(true, 0)) info->closeTimeText = "2001/01/01 00:00:00";
  ASSERT_TRUE(Data::GetPowerUpBoardInfoList(false, 0).empty());
  const engine::Own<PowerUpBoardMenu> menu = MakeTask<PowerUpBoardMenu>();
  store.owner->AddTask(menu);
  // With no open board left, the menu must still find one to show, accept input and let the player
  // leave.
  ASSERT_TRUE(StepUntil([&] { return menu->IsReady() && menu->board()->IsOpened() && menu->GetIgnoreHitCount() == 0; }))
      << store.errors;
  menu->board()->OnButtonDecidedEndOfFooter(Footer::Button::Back, 0);
  EXPECT_TRUE(StepUntil([&] { return menu->IsExited(); }));
}

}  // namespace Orvane
