// The team scene of a new player: fingers on the card, and the ways from there and back.
#include "../repository/NewGame.h"
#include "TouchCamera.h"
#include "assets/Resource.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "graphics/Effect.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Positions.h"
#include "match/play/PositionInfoData.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "repository/PlayerData.h"
#include "repository/PlayerTables.h"
#include "rules/Flags.h"
#include "screens/team/BalloonMenu.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/HomeFormationEdit.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "screens/team/TeamEditMenu.h"
#include "script/story/StoryPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

// Puts the team scene into a running world and works it the way a player would, with an automatic
// finger on the card or with direct calls to the button handlers. The constructor only adds the
// tasks, so a test first waits with WaitForTeam, and with WaitForPitch where it needs the
// formation screen. Touches go through Hold and Touch to the shared touch panel, which passes them
// on as the world steps. Results are read from the team entity on the card, from the screens
// registered in Screens(), and from the child menus of the menu kept here.
struct TeamEditTest : NewGame {
  TeamEditTest() {
    AddTouchCamera();
    GiveFirstTeam();
    Work().effect = Work().main->AddTask(MakeTask<Effect>());
    menu = Work().main->AddTask(MakeTask<TeamEditMenu>());
  }

  // Asks before each step, so a condition that already holds costs no time, and gives up after 400
  // steps. The result comes from asking once more after the loop. A condition that also acts, such
  // as one that presses a button, therefore acts again with no step in between and has to be true
  // both times.
  template <class F>
  static bool StepUntil(F done) {
    for (int i = 0; i < 400 && !done(); ++i) engine::World::Current().Step(1, 1);
    return done();
  }
  // The card must be open as well as the menu idle: tests read member positions and touch them
  // right after this.
  bool WaitForTeam() {
    return StepUntil(
        [&] { return !menu->IsBusy() && Screens().teamEdit->CanMenuTouch() && Screens().playerTeamCard->IsOpened(); });
  }
  // The pitch does not exist yet when the first question is asked, hence the null check ahead of
  // IsEnableMenu. The team scene must be up already, as GoTo is called on it at once.
  bool WaitForPitch() {
    Screens().teamEdit->GoTo(TeamEdit::Transition::Formation);
    return StepUntil([&] { return Screens().formationEdit != nullptr && Screens().formationEdit->IsEnableMenu(); });
  }
  // Asks the card anew at each call and keeps nothing, so the place is the one of this moment.
  // Members count from zero.
  static engine::Vector3 Member(int32_t memberNo) { return Screens().playerTeamCard->GetMemberPosition(memberNo, "texture"); }
  /// A finger comes down, goes from place to place, and stays that long at each.
  static void Hold(std::initializer_list<std::pair<engine::Vector3, int>> places) {
    // Neither the mode nor the last place is taken back here. After Hold alone the finger is still
    // down, and the test must go on with Touch or change the control mode itself.
    TouchPanel& panel = *Services::input()->touchPanel();
    panel.SetControlMode(TouchPanel::ControlMode::Auto);
    for (const auto& [place, ticks] : places) {
      panel.SetTouchPositionOfAutoControl(place);
      engine::World::Current().Step(ticks, ticks);
    }
  }
  /// The same, and is lifted.
  static void Touch(std::initializer_list<std::pair<engine::Vector3, int>> places) {
    Hold(places);
    Services::input()->touchPanel()->ResetTouchPositionOfAutoControl();
    // The lift is only noticed while the world runs. Without these steps a test would read the
    // team before the touch had its effect.
    engine::World::Current().Step(15, 15);
  }

  engine::Ref<TeamEditMenu> menu;
};

// Time on the member decides: 3 ticks choose him, 4 to 8 ticks change nothing in the team, and 12
// ticks pick him up so that sliding to another member swaps the two.
TEST_F(TeamEditTest, AMemberOpensABalloonOrChangesPlaces) {
  ASSERT_TRUE(WaitForTeam());
  const TeamEntity& team = *Screens().playerTeamCard->GetTeamEntity();
  // Copies taken before the first touch. The team itself is a reference to the entity on the card,
  // so later reads show what the touches did.
  const int32_t first = team.memberIDs[0], second = team.memberIDs[1];
  Touch({{Member(0), 3}});
  EXPECT_EQ(Screens().teamEdit->GetSelectedCharacterID(), first);
  EXPECT_EQ(Screens().teamEdit->GetCharacterAllInfoList().at(1)->characterInfo->ID, second);
  // Covers the lengths between the short touch above and the long one below. Each round lifts the
  // finger, and the first member has to be in his place again.
  for (int ticks = 4; ticks < 9; ++ticks) {
    Touch({{Member(0), ticks}});
    EXPECT_EQ(team.memberIDs[0], first) << "touched for " << ticks << " ticks";
  }
  Touch({{Member(0), 12}, {Member(1), 3}});
  EXPECT_EQ(team.memberIDs[0], second);
  EXPECT_EQ(team.memberIDs[1], first);
}

TEST_F(TeamEditTest, WhoIsMeantIsDecidedWhereTheFingerComesDown) {
  ASSERT_TRUE(WaitForTeam());
  const TeamEntity& team = *Screens().playerTeamCard->GetTeamEntity();
  const int32_t first = team.memberIDs[0], second = team.memberIDs[1];
  // After the headline this is exactly the path that swaps two members in the test above. Only the
  // place where the finger came down differs, and so nothing may move.
  Touch({{Screens().teamEdit->GetShelf()->GetHeadlinePosition(), 3}, {Member(0), 12}, {Member(1), 3}});
  EXPECT_EQ(team.memberIDs[0], first) << "slid off a button";
  EXPECT_EQ(team.memberIDs[1], second);
  Touch({{Member(0), 1}});
  EXPECT_EQ(Screens().teamEdit->GetSelectedCharacterID(), first) << "as short as can be";
  // A slip of 12 units to the side within three ticks still counts as a touch on the second
  // member.
  Touch({{Member(1), 1}, {Member(1) + engine::Vector3(12, 0, 0), 2}});
  EXPECT_EQ(Screens().teamEdit->GetSelectedCharacterID(), second) << "slipped while pressing";
  // The flicks below are checked with the tutorial marked as finished.
  Flags().tutorialFinished = true;
  // Member 0 is pressed for one tick and member 1 for three, the same lengths that merely choose a
  // member when the finger stays. The 80 units downward make the difference: the member leaves the
  // team and his place holds -1.
  for (const auto& [memberNo, ticks] : {std::pair(0, 1), {1, 3}}) {
    Touch({{Member(memberNo), ticks}, {Member(memberNo) - engine::Vector3(0, 80, 0), 1}});
    EXPECT_EQ(team.memberIDs[memberNo], -1) << "flicked down after " << ticks << " ticks";
  }
}

// A medal held or grabbed while the card turns must not be dropped into either team. Both teams
// hold the same members in opposite order, so a swap written to the wrong one shows up in the
// comparison.
TEST_F(TeamEditTest, ThePitchRestsWhileTheCardTurns) {
  ASSERT_TRUE(WaitForTeam() && WaitForPitch());
  PlayerTeamCard& card = *Screens().playerTeamCard;
  FormationEdit& edit = *Screens().formationEdit;
  // Copies the numbers out, so that a list taken now can be compared with the team after the
  // touches.
  const auto idsOf = [&](int32_t teamNo) {
    std::vector<int32_t> IDs;
    for (const int32_t ID : card.GetTeamEntity(teamNo)->memberIDs) IDs.push_back(ID);
    return IDs;
  };
  // Members a, b, c in the first team become c, b, a in the second. The medals sought by ID thus
  // exist in both, at other places.
  const std::vector<int32_t> first = idsOf(0), second(first.rbegin(), first.rend());
  for (size_t i = 0; i < second.size(); ++i) card.GetTeamEntity(1)->memberIDs[static_cast<int32_t>(i)] = second[i];
  // Calls the handler directly, which leaves the automatic finger free to stay on the pitch during
  // the turn.
  const auto turn = [&] { card.OnButtonDecidedEnd("button_arrow_right", 0, TeamCard::GROUP_CARD_NORMAL); };
  const engine::Vector3 from = edit.GetPositionOfMedal(first[0]), to = edit.GetPositionOfMedal(first[1]);
  // Nobody has told the pitch that the finger was lifted.
  Hold({{from, 3}});
  // A medal in the hand keeps the pitch from being left.
  EXPECT_FALSE(edit.CanExit());
  // The finger is taken away by changing the mode, not by lifting it. The pitch has to let go of
  // the medal on its own before it can be left again.
  Services::input()->touchPanel()->SetControlMode(TouchPanel::ControlMode::Manual);
  ASSERT_TRUE(StepUntil([&] { return edit.CanExit() && edit.CanMenuTouch(); }));
  // In the hand before, and taken up meanwhile.
  for (const int ticks : {3, 0}) {
    // With 3 the medal is already held when the turn begins; with 0 the finger first comes down
    // two ticks into the turn.
    if (ticks > 0) Hold({{from, ticks}});
    turn();
    engine::World::Current().Step(2, 2);
    Touch({{from, 2}, {to, 20}});
    ASSERT_TRUE(StepUntil([&] { return edit.IsEnableMenu() && edit.CanExit() && edit.CanMenuTouch(); }));
    EXPECT_EQ(idsOf(0), first);
    EXPECT_EQ(idsOf(1), second);
  }
  // One turn in each of the two rounds leads from team 0 to team 2.
  EXPECT_EQ(card.GetCurrentTeamNo(), 2);
}

// The arrow is pressed 0 to 4 ticks after the card began to close. The card must still end up
// closed and the pitch usable, whichever tick the press falls on.
TEST_F(TeamEditTest, ACardThatGoesTurnsToNoOtherTeam) {
  ASSERT_TRUE(WaitForTeam() && WaitForPitch());
  PlayerTeamCard& card = *Screens().playerTeamCard;
  for (int ticks = 0; ticks < 5; ++ticks) {
    card.Close();
    engine::World::Current().Step(ticks, ticks);
    card.OnButtonDecidedEnd("button_arrow_right", 0, TeamCard::GROUP_CARD_NORMAL);
    ASSERT_TRUE(StepUntil([&] { return card.IsClosed(); }));
    EXPECT_TRUE(Screens().formationEdit->IsEnableMenu()) << ticks;
    // Opened again and waited for, so that each round starts from the same state.
    card.Open();
    ASSERT_TRUE(StepUntil([&] { return card.IsOpened(); }));
  }
}

TEST_F(TeamEditTest, OneScreenAtATimeWorksOnTheTeam) {
  ASSERT_TRUE(WaitForTeam());
  Screens().teamEdit->GetShelf()->SetShelfScrollValue(60);
  Screens().teamEdit->SetShown(false);
  Screens().teamEdit->SetShown(true);
  EXPECT_EQ(Screens().teamEdit->GetShelf()->GetShelfScrollValue(), 60) << "the shelf stands where it was left";
  using enum TeamEdit::Transition;
  // The three screens are entered and left in turn, and each visit has to end with no transition
  // pending, or the next GoTo would not start from a clean state.
  for (const auto transition : {Profile, Formation, Equipment}) {
    Touch({{Member(2), 3}});
    Screens().teamEdit->GoTo(transition);
    // Two child menus mean that the new screen has been added to the one already there. Only then
    // is the front menu asked whether it is open.
    ASSERT_TRUE(StepUntil([&] { return menu->GetNumChildMenus() == 2; }));
    ASSERT_TRUE(StepUntil([&] { return menu->GetFrontMenu()->IsOpened(); }));
    static_cast<SubScreen*>(menu->GetFrontMenu())->Leave(0);
    ASSERT_TRUE(StepUntil([&] { return menu->GetNumChildMenus() == 1; }));
    EXPECT_EQ(Screens().teamEdit->GetTransition(), None);
  }
}

TEST_F(TeamEditTest, TheShelfSortsAnewOnceTheTrainingIsOver) {
  // Set before the scene is ready, so the shelf already stands in order of level when the first
  // list is read.
  Work().localSaveData->sort.sortType = static_cast<int32_t>(CharacterSortType::Level);
  ASSERT_TRUE(WaitForTeam());
  const auto orderOf = [](const CharacterSortInfoList& list) {
    std::vector<int32_t> IDs;
    for (const auto& entry : list) IDs.push_back(entry->characterInfo->ID);
    return IDs;
  };
  TeamEdit& page = *Screens().teamEdit;
  const std::vector<int32_t> before = orderOf(page.GetCharacterAllInfoList());
  // The last in the list has the longest way to go, so the new order cannot be mistaken for the
  // old one.
  const int32_t trained = before.back();
  session.player.characterDictionary[trained]->SetLevel(20);
  EXPECT_EQ(orderOf(GetShelfOrder(trained)), before) << "while he trains, the same ones stand beside him";
  page.ShowGrowth();
  EXPECT_EQ(page.GetCharacterAllInfoList().front()->characterInfo->ID, trained);
}

TEST_F(TeamEditTest, AShelfHoldsThePicturesOfItsOwnRows) {
  // One of each character fills far more rows than the shelf keeps, so scrolling must let go of
  // pictures as well as fetch them.
  for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
    Reward::Add(RewardRoute::Debug, info->ID, 1);
  ASSERT_TRUE(WaitForTeam());
  const auto& characters = session.player.characterDictionary;
  // Counts owned characters whose thumbnail is loaded at this moment, whichever row asked for it.
  const auto held = [&] {
    return std::ranges::count_if(characters, [](const auto& entry) {
      const std::string& picture = entry.second->info()->figureInfo->GetThumbnailTextureName(Define::TextureSize::X256);
      return Resource::GetInstance()->ExistsRsTexture(picture);
    });
  };
  CharacterShelf& shelf = *Screens().teamEdit->GetShelf();
  // Thrown first, so that most pictures are still on their way when they have to go; then drawn along
  for (const int ticks : {1, 12}) {
    // Seventeen stops, from 0 to 2400 in steps of 150, first with one tick at each and then with
    // twelve.
    for (float value = 0; value <= 2400; value += 150) {
      shelf.SetShelfScrollValue(value);
      engine::World::Current().Step(ticks, ticks);
    }
  }
  // Time for the last loads and releases to finish before anything is counted.
  engine::World::Current().Step(60, 60);
  // The lower bound matters too: with no pictures loaded at all, the upper one would hold just as
  // well.
  EXPECT_GT(held(), ChildShelf::FIGURE_MAX);
  EXPECT_LE(held(), CharacterShelf::SHELF_MAX * ChildShelf::FIGURE_MAX) << "of " << characters.size();
}

TEST_F(TeamEditTest, AnEmptyPlaceKeepsNobodyOnThePitch) {
  ASSERT_TRUE(WaitForTeam());
  TeamEntity& team = *Screens().playerTeamCard->GetTeamEntity();
  // Emptied before the pitch opens, so that it is built with the gap in it.
  team.memberIDs[5] = -1;
  ASSERT_TRUE(WaitForPitch());
  const FormationEdit& edit = *Screens().formationEdit;
  const int32_t first = team.memberIDs[0];
  const engine::Vector3 place = edit.GetPositionOfMedal(first);
  // Pulled 400 units down from his own place, the first member lands in the empty sixth one.
  Touch({{place, 3}, {{place.x, place.y - 400, 0}, 3}});
  EXPECT_EQ(team.memberIDs[5], first);
  EXPECT_TRUE(StepUntil([&] { return edit.CanExit(); }));
}

TEST_F(TeamEditTest, ATeamPlaysByWhatThePlayerChooses) {
  constexpr int32_t FORMATION = 200012000;
  auto* positions = Work().main->AddTask(MakeTask<PositionInfoData>());
  positions->Load();
  ASSERT_TRUE(WaitForTeam() && StepUntil([&] { return !positions->IsLoading(); }));
  // The position data has a loading task of its own, and the formation is looked up without a null
  // check further down.
  ASSERT_NE(Data::GetFormationPositionInfo(FORMATION), nullptr);
  TeamEntity& team = *Screens().playerTeamCard->GetTeamEntity();
  ASSERT_TRUE(WaitForPitch());
  auto& screen = static_cast<HomeFormationEdit&>(*menu->GetFrontMenu());
  FormationEdit& edit = *Screens().formationEdit;
  // Waits until the pitch is at rest before pressing, since a footer button may not be pressed in
  // the middle of a change. A failed wait leaves only this lambda, not the test.
  const auto press = [&](Footer::Button button, int32_t index) {
    ASSERT_TRUE(StepUntil([&] { return edit.CanExit() && edit.CanMenuTouch(); }));
    screen.OnButtonDecidedEndOfFooter(button, index);
  };
  // Whoever would not choose a captain after all goes back to the pitch, and not home.
  edit.OnButtonDecided("button_leader", 0, FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
  // Whatever lies over the pitch meanwhile, the choice goes on, and no other team comes.
  edit.DisableMenu();
  edit.EnableMenu();
  EXPECT_EQ(edit.GetPhase(), FormationEdit::PHASE_LEADER);
  EXPECT_FALSE(Screens().playerTeamCard->GetMenuSprites().front()->IsShown("button_arrow_left"));
  press(Footer::Button::Back, 0);
  EXPECT_EQ(edit.GetPhase(), FormationEdit::PHASE_EDIT);
  EXPECT_TRUE(Screens().playerTeamCard->GetMenuSprites().front()->IsShown("button_arrow_left"));

  // Only a coach who is there can be touched.
  const MenuSprite& coach = *edit.GetMenuSprites(FormationEdit::GROUP_SUPPORTER_CARD).front();
  // No coach has been chosen yet; the same sprite becomes touchable after the choice below.
  EXPECT_FALSE(coach.IsButtonEnabled());
  press(Footer::Button::Custom, 0);
  ASSERT_EQ(edit.GetMode(), FormationEdit::Mode::Coach);
  edit.Choose(110010000);
  press(Footer::Button::Back, 0);
  EXPECT_TRUE(coach.IsButtonEnabled());

  // Finds the place of the goalkeeper by his character data. Every place before his must hold a
  // known character, as the result of the lookup is used directly.
  const auto keeper = [&] {
    const auto place = std::ranges::find_if(
        team.memberIDs, [](int32_t ID) { return Data::GetCharacterInfo(ID)->fieldPosition == Define::FieldPosition::GK; });
    return static_cast<int32_t>(place - team.memberIDs.begin());
  };
  // Puts the goalkeeper where he does not belong, so that the new formation has something to set
  // right. The remainder leads from the last main place back to place 0.
  edit.ExchangeMedal(team.memberIDs[keeper()], team.memberIDs[(keeper() + 1) % Define::TEAM_MEMBER_NUM_MAIN]);
  press(Footer::Button::Custom, 3);
  ASSERT_EQ(edit.GetMode(), FormationEdit::Mode::Formation);
  edit.Choose(FORMATION);
  // The place is looked up again, because choosing the formation may have moved him.
  EXPECT_EQ(Data::GetFormationPositionInfo(FORMATION)->GetFieldPosition(keeper()), Define::FieldPosition::GK)
      << "a new formation finds everybody a place";
  // The first Back only ends the choosing; the second one leaves the pitch.
  press(Footer::Button::Back, 0);
  EXPECT_EQ(edit.GetMode(), FormationEdit::Mode::None);
  press(Footer::Button::Back, 0);
  ASSERT_TRUE(StepUntil([&] { return menu->GetFrontMenu() == nullptr; }));
  // Read from the player tables and not from the entity on the card, which would show the choice
  // even if nothing had been saved.
  const auto* teams = Work().network->playerData().context->Find<T3K::PlayerData::Team>();
  EXPECT_EQ(teams->GetEntry(0)->formationID, FORMATION) << "it is saved on the way out";
}

TEST_F(TeamEditTest, WhoHasLearntEverythingMayLearnMore) {
  ASSERT_TRUE(WaitForTeam());
  CharacterEntity& character = *session.player.GetCharacterEntity(Screens().playerTeamCard->GetTeamEntity()->memberIDs[2]);
  // Full experience first, so that the button for raising the cap can be enabled.
  character.SetExp(character.maxExp());
  Reward::Add(RewardRoute::Init, Define::ITEM_ID_POINT, 1'000'000);
  const int32_t level = character.maxLevel();
  Touch({{Member(2), 3}});
  Screens().teamEdit->GoTo(TeamEdit::Transition::Profile);
  ASSERT_TRUE(StepUntil([&] { return menu->GetFrontMenu() != nullptr && menu->GetFrontMenu()->IsOpened(); }));
  MenuSprite* card = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    // Pressed again at each step until the detail with an enabled cap button turns up, since early
    // presses may come before the screen listens.
    static_cast<SubScreen*>(menu->GetFrontMenu())->OnButtonDecidedEndOfFooter(Footer::Button::Custom, 0);
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite != nullptr && sprite->GetFileName() == "MenuPrefabs/Subs/sub_team_character_detail" &&
          sprite->IsButtonEnabled("button_level_cap"))
        card = sprite;
    return card != nullptr;
  }));
  card->SetButtonStatus(ButtonStatus::Decided, "button_level_cap");
  // Presses yes in the first dialog that offers it. The comma expression sets the button and then
  // reports success.
  ASSERT_TRUE(StepUntil([] {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite != nullptr && sprite->GetName() == "Dialog" && sprite->IsButtonEnabled("button_yes"))
        return sprite->SetButtonStatus(ButtonStatus::Decided, "button_yes"), true;
    return false;
  }));
  EXPECT_TRUE(StepUntil([&] { return character.maxLevel() > level; }));
}

TEST_F(TeamEditTest, SomeHaveAStoryToTell) {
  constexpr int32_t VARO = 100000100;
  session.player.AddCharacter(std::make_shared<CharacterEntity>(VARO, CharacterGrowth(), CharacterEntity::PlayerDataType::Mine));
  // Placed in the team before the scene is waited for, so he can be touched on the card.
  Screens().playerTeamCard->GetTeamEntity()->memberIDs[3] = VARO;
  ASSERT_TRUE(WaitForTeam());
  Touch({{Member(3), 3}});
  // Stands for the choice in the balloon that the touch has opened.
  Screens().teamEdit->OnButtonDecidedEndOfChildMenu(BalloonMenu::MINI_STORY, 0, 0, TeamEdit::CHILD_MENU_BALLOON);
  ASSERT_TRUE(StepUntil([] { return Screens().storyPlayer != nullptr && Screens().storyPlayer->IsPlaying(); }));
  EXPECT_FALSE(Screens().teamEdit->GetMenuSprites(0)[0]->IsCovered()) << "He talks before a bare wall.";
  Screens().storyPlayer->Stop();
  EXPECT_TRUE(StepUntil([] { return Screens().storyPlayer == nullptr; }));
  // Once the story is gone, the scene must take touches again.
  EXPECT_TRUE(WaitForTeam());
}

}  // namespace Orvane
