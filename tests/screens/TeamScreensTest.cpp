// The card of a team and the shelf of characters, on the starter content.
#include "graphics/Display.h"
#include "masterdata/Characters.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "player/LocalSaveData.h"
#include "player/StarterScreens.h"
#include "player/TeamPossessions.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "screens/character/SpecialMoveDetail.h"
#include "screens/items/RewardDetail.h"
#include "screens/items/SpecialMoveSort.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/FormationEdit.h"
#include "screens/team/Overrides.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptText.h"
#include "ui/MenuSprite.h"

namespace Orvane {

// Tests the team card, the shelf, the pitch and the dialogs around them as single menus, without
// the whole team scene. The constructor gives the player every base character and a full set of
// teams, of which only teams 0 and 7 have members. A test adds its menu to the store's task owner,
// steps until it is open, presses buttons on its sprites and then compares texts, child menus and
// player data. Many expected values follow from the order in which the characters were added, so
// changing the constructor changes them.
struct TeamScreensTest : StarterScreens {
  TeamScreensTest() {
    // The number of characters added so far sets both values: the eighth, at index 7, gets rarity
    // 1 and 7 fans. Hence the last one has the most fans, and rarity 5 goes to indices 5, 11, 17
    // and so on.
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))
      IDs.push_back(
          Own(info->ID, {.rarity = static_cast<int32_t>(IDs.size() % 6), .numFans = static_cast<int32_t>(IDs.size())})->ID());
    // Even the empty teams need an entity, as the card can turn to them. Names count from one:
    // team 0 is called "Team 1".
    for (int32_t no = 0; no < TeamCard::TEAM_NUM; ++no) {
      player.teamDictionary[no] = std::make_shared<TeamEntity>(no);
      player.teamDictionary[no]->teamName = "Team " + std::to_string(no + 1);
    }
    player.teamDictionary[0]->memberIDs[0] = IDs[0];
    // Place 5 is the first on the bench. Sprites that count from one name it bench_1 or, in the
    // row of items, number 6.
    player.teamDictionary[0]->memberIDs[5] = IDs[1];
    player.teamDictionary[7]->memberIDs[2] = IDs[2];
  }

  // Extended content and cursor are set before the card opens. The wait uses EXPECT, because
  // ASSERT cannot leave a function that returns a value.
  PlayerTeamCard* OpenCard() {
    PlayerTeamCard* card = CreatePlayerTeamCard(0, Menu::MenuType::SubScreen);
    card->EnableExtendContent();
    card->ShowCursor(true);
    card->Open();
    EXPECT_TRUE(StepUntil([card] { return card->IsOpened(); })) << store.errors;
    return card;
  }
  // Press goes through here too, so the menu handed over must have a sprite in the normal card
  // group.
  static MenuSprite& Front(const Menu& card) { return *card.GetMenuSprites(TeamCard::GROUP_CARD_NORMAL).front(); }
  // Sets the button as decided without a touch and without asking whether it is enabled. The 40
  // steps let the turn or dialog it starts come to its end.
  void Press(Menu& menu, std::string_view button) {
    Front(menu).SetButtonStatus(ButtonStatus::Decided, button);
    for (int i = 0; i < 40; ++i) store.Step();
  }

  std::vector<int32_t> IDs;
};

TEST_F(TeamScreensTest, ACardLeadsFromTeamToTeam) {
  PlayerTeamCard* card = OpenCard();
  EXPECT_EQ(Front(*card).GetText("text_team_name"), "Team 1");
  EXPECT_TRUE(Front(*card).IsShown({"texture", "member_1"}));
  EXPECT_FALSE(Front(*card).IsShown({"texture", "member_2"}));

  std::string told;
  const auto tell = [&](const char* what) {
    // The team number is read when the callback runs, not when it is made; that is how the text
    // shows at which point the number changes.
    return TeamCard::Callback([&told, card, what] { told += what + std::to_string(card->GetTeamNo()) + " "; });
  };
  card->SetMoveOutStartCallback(tell("out"));
  card->SetMoveOutEndedCallback(tell("gone"));
  card->SetMoveInStartCallback(tell("in"));
  card->SetMoveInEndedCallback(tell("there"));
  Press(*card, "button_arrow_left");
  // To the left of team 0 comes the last one, number 9. The number changes after the old card is
  // gone and before the new one moves in.
  EXPECT_EQ(told, "out0 gone0 in9 there9 ");
  Press(*card, "button_arrow_right");
  EXPECT_EQ(card->GetTeamNo(), 0);

  // Without those that have no members, unless one is asked for by its number.
  card->EnableEmptyTeamSkip();
  // Teams 1 to 6 have nobody, so a single press leads from 0 to 7.
  Press(*card, "button_arrow_right");
  EXPECT_EQ(card->GetTeamNo(), 7);
  EXPECT_EQ(Front(*card).GetText("text_team_name"), "Team 8");
  // The next team asked for is empty, so skipping is switched off first.
  card->DisableEmptyTeamSkip();
  card->UpdateContent();
  // Pages count from one: page 4 is team 3.
  Press(*card, "button_page_4");
  EXPECT_EQ(card->GetTeamNo(), 3);
  card->DisableTeamChange();
  Press(*card, "button_page_1");
  // With changes of team disabled the button for page 1 has no effect.
  EXPECT_EQ(card->GetTeamNo(), 3);
}

TEST_F(TeamScreensTest, ACardIsLentFromScreenToScreen) {
  PlayerTeamCard* card = OpenCard();
  int opened = 0, closed = 0;
  card->SetExtendOpenCallback([&] { ++opened; });
  card->SetExtendCloseCallback([&] { ++closed; });
  Press(*card, "button_swich_to_back");
  EXPECT_EQ(card->GetDisplayMode(), TeamCard::DisplayMode::Extend);
  card->Close();
  ASSERT_TRUE(StepUntil([&] { return card->IsClosed(); }));
  // One number for both counts: 11 means opened once and closed once, while 1 would mean that
  // closing the card had not closed its back.
  EXPECT_EQ(opened + 10 * closed, 11);
  EXPECT_FALSE(Front(*card).IsShown("button_arrow_left")) << "it would stay over the screen below";

  // The same pointer comes back: a second request does not build a new card but hands over the
  // existing one, set up for team 7 and another layer.
  EXPECT_EQ(CreatePlayerTeamCard(7, Menu::MenuType::FrontSubScreen), card);
  card->SetPosition({0, -320, 0});
  card->Open();
  ASSERT_TRUE(StepUntil([&] { return card->IsOpened(); }));
  EXPECT_EQ(card->GetMemberNo(IDs[2]), 2);
  // The layer must follow the new menu type, or the card would be drawn as if it still belonged to
  // the first screen.
  EXPECT_EQ(Front(*card).GetRenderLayer(), Menu::GetDefaultRenderLayer(Menu::MenuType::FrontSubScreen));
  // Low on the screen it makes room for its back, and comes home again.
  Display::GetInstance()->SetRangeAreaSize(640, 1136);
  Press(*card, "button_swich_to_back");
  // The card goes up from -320 to somewhere above the middle while its back is out, and the old
  // height has to be remembered for the return.
  EXPECT_GT(card->GetPosition().y, 0);
  Press(*card, "button_swich_to_back");
  EXPECT_EQ(card->GetPosition().y, -320);
  // The back has been opened a second time since, yet the counter stands still: a new loan drops
  // the callbacks of the last one.
  EXPECT_EQ(opened, 1) << "the first screen hears nothing any more";

  // The back key closes the back, and not the screen below as well, though both hear of it.
  Press(*card, "button_swich_to_back");
  // True means that the back has used the key. It stays true while the back is still turning away,
  // so a second listener in the same moment does not close its screen too. Only when the turn is
  // over does it become false.
  EXPECT_TRUE(card->CloseBack());
  EXPECT_EQ(card->GetDisplayMode(), TeamCard::DisplayMode::Normal);
  EXPECT_TRUE(card->CloseBack());
  EXPECT_TRUE(StepUntil([&] { return !card->CloseBack(); }));
}

TEST_F(TeamScreensTest, TheBackTellsWhatACoachDoes) {
  // Set before the card opens, which then shows the coach on its back. The team gets no manager.
  player.teamDictionary[0]->coachID = 110010000;
  PlayerTeamCard* card = OpenCard();
  Press(*card, "button_swich_to_back");
  MenuSprite& back = *card->GetMenuSprites(TeamCard::GROUP_CARD_EXTEND).front();
  back.SetButtonStatus(ButtonStatus::Decided, "button_manager");
  // Something that must not happen needs time too, in which it could have happened.
  for (int i = 0; i < 20; ++i) store.Step();
  EXPECT_EQ(card->GetNumChildMenus(), 0) << "there is none";
  back.SetButtonStatus(ButtonStatus::Decided, "button_coach");
  EXPECT_TRUE(StepUntil([card] { return card->GetNumChildMenus() == 1; })) << store.errors;
}

TEST_F(TeamScreensTest, ACoachHasLearnedSomethingElseInEachTeam) {
  // Static, because make_shared takes it by reference and the lambda below captures nothing.
  static constexpr int32_t COACH = 110010000;
  const auto coach = [](int32_t limitBreakCount) {
    return std::make_shared<CoachEntity>(COACH, CoachEntity::CalcLimitBreakFromLimitBreakExp(limitBreakCount));
  };
  // The player's coach has a count of 3 and the one of the others a count of 1. Both have the same
  // ID, so only the count can make the texts differ.
  player.coachDictionaey[COACH] = coach(3);
  for (const bool ofOthers : {false, true}) {
    const engine::Own<RewardDetailDialog> card = MakeTask<RewardDetailDialog>(COACH);
    store.owner->AddTask(card);
    auto others = std::make_unique<TeamParam>(TeamParam::Owner::Enemy, nullptr);
    others->coachEntity = coach(1);
    // In the first round the dialog gets no team and has to fall back on the player's own coach.
    // In the second the team is handed over before the first step.
    if (ofOthers) card->SetTeamParam(std::move(others));
    ASSERT_TRUE(StepUntil([&] { return card->IsOpened(); })) << store.errors;
    EXPECT_EQ(card->GetMenuSprites().front()->GetText("text_detail"), Data::GetCoachInfo(COACH)->GetReplacedDetail(ofOthers ? 1 : 3));
  }
}

TEST_F(TeamScreensTest, ASideSeesWhatItsMembersPlayTogether) {
  const TeamParam side(0);
  const engine::Own<OverrideDetail> detail = MakeTask<OverrideDetail>(side);
  store.owner->AddTask(detail);
  ASSERT_TRUE(StepUntil([&] { return detail->IsOpened(); })) << store.errors;
  // Guards the calls of front() below, which need at least one move.
  ASSERT_FALSE(GetOverrideMoves(side).empty());
  const MenuSprite& row = *detail->GetMenuSprites(Menu::GROUP_LIST).front();
  // The rows follow the order of GetOverrideMoves, so the first row names the first move.
  EXPECT_EQ(row.GetText("text_special_move"), Data::GetSpecialMoveInfo(GetOverrideMoves(side).front())->name);
  // Row 0 is pressed through the handler; the detail of the move appears as a child at once.
  detail->OnScrollButtonDecidedEnd(0, "button_special", 0, Menu::GROUP_LIST);
  EXPECT_EQ(detail->GetNumChildMenus(), 1);
}

TEST_F(TeamScreensTest, ASideShowsItsMembers) {
  const TeamParam side(0);
  const engine::Own<OverrideDetail> detail = MakeTask<OverrideDetail>(side);
  store.owner->AddTask(detail);
  ASSERT_TRUE(StepUntil([&] { return detail->IsOpened(); })) << store.errors;
  const MenuSprite& card = Front(*detail);
  // Team 0 has members at places 0 and 5 only, which are member_1 and bench_1 here.
  EXPECT_TRUE(card.IsShown({"texture", "member_1"}) && card.IsShown({"texture", "bench_1"}));
  EXPECT_FALSE(card.IsShown({"texture", "member_2"}));
  Press(*detail, "button_member_2");
  EXPECT_EQ(detail->GetNumChildMenus(), 0) << "nobody stands there";

  Press(*detail, "button_bench_1");
  ASSERT_EQ(detail->GetNumChildMenus(), 1);
}

TEST_F(TeamScreensTest, TheBestTeamIsRemembered) {
  player.teamRecord = std::make_shared<TeamRecordEntity>();
  // Team 0 has members with 0 and 1 fans, team 7 has one with 2. Recording team 0 again at the end
  // must not push the better result out.
  for (const int32_t teamNo : {0, 7, 0}) RecordManager::RecordSetTeam(*player.teamDictionary[teamNo]);
  const TeamRecordEntity& record = *player.teamRecord;
  EXPECT_EQ(record.maxFans, 2) << "whoever joined third has two";
  EXPECT_EQ(record.maxFanMemberIDs[2], IDs[2]);
  // The members are kept by place, and the empty places of the best team stay -1 in the record.
  EXPECT_EQ(record.maxFanMemberIDs[0], -1);
  EXPECT_GT(record.maxPowers, 0);
}

TEST_F(TeamScreensTest, MembersWearWhatFitsThem) {
  // The card made by CreatePlayerTeamCard has to be of this derived type for the cast to hold.
  auto* card = static_cast<EquippedPlayerTeamCard*>(OpenCard());
  using Area = EquippedPlayerTeamCard::EquipmentArea;
  const auto piece = std::make_shared<EquipmentEntity>(Data::GetEquipmentInfoList().front()->ID, 0, 77);
  player.equipmentList.push_back(piece);
  card->ChangeExtendMode(EquippedPlayerTeamCard::ExtendMode::Equip);
  // Refused are a piece with no area to go to and an area with no piece to put there.
  EXPECT_FALSE(card->SetEquipment(Area::None, piece) || card->SetEquipment(Area::Bench1_Top, nullptr));
  EXPECT_TRUE(card->SetEquipment(Area::Bench1_Bottom, piece));
  EXPECT_EQ(card->GetEquipmentArea(-1, piece), Area::Bench1_Bottom);
  // The area belongs to the first place on the bench, place 5 of team 0, where the constructor put
  // the second character.
  EXPECT_EQ(card->GetEquippedCharacter(piece)->ID(), IDs[1]);
  // Equipment is asked for by team here, and team 7 wears none of it.
  EXPECT_FALSE(card->IsEquipped(piece, 7));
  const MenuSprite& back = *card->GetMenuSprites(TeamCard::GROUP_CARD_EXTEND).front();
  EXPECT_TRUE(back.IsShown({"texture_item", "button_item_bottom_6"}));
  EXPECT_FALSE(back.IsShown({"texture_item", "button_item_top_6"}));
  // While equipment is shown the turn button is ignored, and the mode stays as it was.
  Press(*card, "button_swich_to_back");
  EXPECT_EQ(card->GetDisplayMode(), TeamCard::DisplayMode::Normal) << "with equipment in sight it cannot turn";
  card->ResetEquipment(piece);
  EXPECT_FALSE(card->IsEquipped(piece));
  card->ChangeExtendMode(EquippedPlayerTeamCard::ExtendMode::Info);
  card->UpdateContent();
}

TEST_F(TeamScreensTest, TheDetailOfACharacterLeadsToTheNext) {
  CharacterDetail::CharacterEntities characters;
  for (size_t i = 0; i < 3; ++i) characters.push_back(player.GetCharacterEntity(IDs[i]));
  // Starts with the last of three, so that going right has to wrap around to the first and going
  // left has to wrap back.
  const engine::Own<CharacterDetail> detail = MakeTask<CharacterDetail>(characters, 2);
  store.owner->AddTask(detail);
  ASSERT_TRUE(StepUntil([&] { return detail->IsOpened(); })) << store.errors;
  const MenuSprite& sprite = Front(*detail);
  EXPECT_EQ(sprite.GetText("text_name"), characters[2]->info()->fullName);
  Press(*detail, "button_cursor_r");
  EXPECT_EQ(sprite.GetText("text_name"), characters[0]->info()->fullName);
  EXPECT_EQ(sprite.GetText({"text_count", "kick"}), std::to_string(characters[0]->status().totalParam().stepPointKick()));
  Press(*detail, "button_cursor_l");
  // Compares the object itself and not just its name, as the changes below must reach the player's
  // own character.
  EXPECT_EQ(&detail->GetCharacterEntity(), characters[2].get());
  // A favourite, one that lists can hide, and neither.
  for (const auto& [favorite, hidden] : {std::pair(true, false), std::pair(false, true), std::pair(false, false)}) {
    Press(*detail, "button_favorite");
    EXPECT_EQ(characters[2]->favorite, favorite);
    EXPECT_EQ(characters[2]->IsFlagEnabled(CharacterEntity::FlagType::FilterHide), hidden);
  }
  Press(*detail, "button_turn");
  EXPECT_EQ(detail->GetSurface(), CharacterDetail::Surface::Back);
  // From the back side the key leaves the dialog; it does not turn to the front first.
  detail->OnBackKey();
  EXPECT_TRUE(StepUntil([&] { return detail->IsExited(); }));
}

TEST_F(TeamScreensTest, AMemberIsShownWithWhatTheTeamOnTheCardGives) {
  player.teamDictionary[0]->captainID = IDs[0];
  // The same character now stands in two teams but is captain in the first only, which makes his
  // power depend on the team last looked at.
  player.teamDictionary[7]->memberIDs[0] = IDs[0];
  const std::shared_ptr<CharacterEntity> captain = player.GetCharacterEntity(IDs[0]);
  PlayerTeamCard* card = OpenCard();
  const int32_t power = TeamParam::CalcCharacterPower(captain.get(), true);
  // As missions do, which look at all teams.
  const TeamParam other(7);
  // Proves that the power really was disturbed; otherwise the last check would pass even if the
  // card restored nothing.
  ASSERT_NE(TeamParam::CalcCharacterPower(captain.get(), true), power);
  // Opening the member must work his values out anew for team 0, the one on the card.
  Press(*card, "button_member_1");
  EXPECT_EQ(TeamParam::CalcCharacterPower(captain.get(), true), power);
}

TEST_F(TeamScreensTest, AMoveTellsWhichSkillsHelpIt) {
  // Looks for the first character who has a skill that strengthens his own first move, and tests
  // with him alone.
  for (const int32_t ID : IDs) {
    const std::shared_ptr<CharacterEntity> character = player.GetCharacterEntity(ID);
    // Skills count only once enabled, so they are switched on before the search.
    for (const CharacterSkillInfo::Skill& skill : character->info()->skillInfo->skillList)
      character->EnableSkill(skill.flagIndex);
    const auto& move = character->specialMoves()[0];
    const CharacterStatus::SpecialMoveSkillData skills = character->status().SearchSpecialMoveSkills(*move);
    if (skills.powerRate == 0) continue;
    for (const bool learnt : {true, false}) {
      // Without a character the dialog shows the move as the master data has it: the plain power
      // and no skill beside it.
      const engine::Own<SpecialMoveDetailDialog> dialog = MakeTask<SpecialMoveDetailDialog>(move, learnt ? character : nullptr);
      store.owner->AddTask(dialog);
      ASSERT_TRUE(StepUntil([&] { return dialog->IsOpened(); })) << store.errors;
      const MenuSprite& card = Front(*dialog);
      EXPECT_EQ(card.GetText("text_name"), move->info->name);
      EXPECT_EQ(card.GetText({"text_tp", "detail/power"}), std::to_string(learnt ? move->CalcPower() : move->info->power));
      EXPECT_EQ(card.IsShown("guide_buff_1"), learnt);
      if (learnt) {
        // With several fitting skills the one with the lowest ID comes first.
        EXPECT_EQ(card.GetText({"text_skill", "guide_buff_1"}),
                  Data::GetSkillInfo(*std::ranges::min_element(skills.skillIDs))->name);
      }
      // Each dialog is closed before the next round opens its own.
      dialog->OnBackKey();
      EXPECT_TRUE(StepUntil([&] { return dialog->IsExited(); }));
    }
    return;
  }
  // Reached only if no character fits, so that the test cannot pass without having checked
  // anything.
  FAIL() << "nobody has such a skill";
}

TEST_F(TeamScreensTest, SomeSkillsAreNobodysUpToRankS) {
  constexpr int32_t SKILL_ID = 1;
  // With the master data as it is, no character brings this skill along.
  EXPECT_FALSE(HasSkillInSomeCharacter(SKILL_ID));
  CharacterInfo& info = *Data::GetCharacterInfo(IDs[0]);
  CharacterSkillInfo skills = *info.skillInfo;
  // The character points to a local copy for a while, so the real skill list stays untouched. The
  // checks below use EXPECT, which does not leave the function, so the old pointer is always put
  // back.
  const CharacterSkillInfo* before = std::exchange(info.skillInfo, &skills);
  for (const auto rank : {Define::Rarity::S, Define::Rarity::SS}) {
    // One skill and nothing else: at rank S it is found, at SS it no longer counts.
    skills.skillList = {{.effectID = SKILL_ID, .rarity = rank}};
    EXPECT_EQ(HasSkillInSomeCharacter(SKILL_ID), rank == Define::Rarity::S);
  }
  // The master data outlives the test while the copy does not; without this line it would point to
  // a dead object.
  info.skillInfo = before;
}

TEST_F(TeamScreensTest, ThePlayerChoosesHowListsAreSorted) {
  CharacterSort& settings = Work().localSaveData->sort;
  const CharacterSort before = settings;
  // The round that ends with no comes first. The second round then finds the old sort type still
  // in place, which shows that nothing was written.
  for (const bool wanted : {false, true}) {
    const engine::Own<TeamSort> dialog = MakeTask<TeamSort>();
    store.owner->AddTask(dialog);
    ASSERT_TRUE(StepUntil([&] { return dialog->IsOpened(); })) << store.errors;
    // The pages lie in the sprite groups behind the front one, so page 0 is group 1.
    const auto choose = [&](TeamSort::Mode page, size_t row, const char* button) {
      dialog->GetMenuSprites(1 + static_cast<int32_t>(page))[row]->SetButtonStatus(ButtonStatus::Decided, button);
      for (int i = 0; i < 20; ++i) store.Step();
    };
    choose(TeamSort::Mode::Sort, 0, "button_2");
    Press(*dialog, "button_switch");
    Press(*dialog, "button_1_tab");
    // Counted before a series is chosen, as that choice shortens the list on the second page.
    const size_t clubs = dialog->GetMenuSprites(1 + +TeamSort::Mode::Filtering2).size();
    choose(TeamSort::Mode::Filtering1, 1, "button_2");
    choose(TeamSort::Mode::Filtering1, 4, "button_1");
    EXPECT_LT(dialog->GetMenuSprites(1 + +TeamSort::Mode::Filtering2).size(), clubs) << "those of one story";
    // Choices stay within the dialog until it is closed with yes.
    EXPECT_EQ(settings.sortType, before.sortType);
    // Moves that the buttons above the list hide are not looked for.
    Press(*dialog, "button_4_tab");
    Press(*dialog, "button_tag_dribble");
    choose(TeamSort::Mode::Filtering4, 0, "button_1");
    Press(*dialog, "button_tag_dribble");
    Press(*dialog, "button_tag_block");
    choose(TeamSort::Mode::Filtering4, 0, "button_1");
    Press(*dialog, "button_2_tab");
    choose(TeamSort::Mode::Filtering2, 0, "button_1");
    // Pressed while the second page is in front, so it clears what was just marked there and
    // leaves the sorting and the first page alone.
    Press(*dialog, "button_tab_reset");
    Front(*dialog).SetButtonStatus(ButtonStatus::Decided, wanted ? "button_yes" : "button_no");
    ASSERT_TRUE(StepUntil([&] { return dialog->IsExited(); }));
    EXPECT_EQ(dialog->GetExitCode(), wanted ? TeamSort::EXIT_CODE_CHANGE : TeamSort::EXIT_CODE_BACK);
  }
  EXPECT_EQ(settings.sortType, +CharacterSortType::Level);
  EXPECT_NE(settings.order, before.order);
  EXPECT_EQ(settings.filter1[0], 1 << +Define::Series::Series7);
  EXPECT_EQ(settings.filter1[1], 1 << +Define::FieldPosition::FW);
  EXPECT_EQ(settings.filter2, before.filter2) << "one page alone was cleared";
  const SpecialMoveSort& moves = Work().localSaveData->specialMoveSort;
  size_t marked = 0;
  // The bits run in step with the list of moves, starting at the first filter bit. The count goes
  // up inside the condition, and so also for moves that are not marked; otherwise bit and move
  // would drift apart.
  for (size_t bit = FIRST_FILTER_BIT; const SpecialMoveInfo* move : GetFilterableSpecialMoves()) {
    if (!HasBit(moves.filter5, bit++)) continue;
    EXPECT_EQ(move->type, Define::SpecialMoveType::Block);
    ++marked;
  }
  // Two moves were marked, but the dribble was out of sight when the dialog closed, so only the
  // block remains.
  EXPECT_EQ(marked, 1u);
}

TEST_F(TeamScreensTest, ThePlayerChoosesWhichMovesAreShown) {
  using Dialog = SpecialMoveSortDialog;
  Dialog::Sort sort = Dialog::GetDefaultSort(Dialog::DisplayMode::Strengthen);
  // Opens a dialog on the same sort each time, makes the choices and ends it with the given
  // button. What was accepted is found in sort afterwards and is where the next dialog starts.
  const auto open = [&](std::initializer_list<std::pair<size_t, const char*>> choices, const char* end) {
    const engine::Own<Dialog> dialog = MakeTask<Dialog>(sort, Dialog::DisplayMode::Strengthen);
    store.owner->AddTask(dialog);
    ASSERT_TRUE(StepUntil([&] { return dialog->IsOpened(); })) << store.errors;
    for (const auto& [row, button] : choices) {
      dialog->GetMenuSprites(2)[row]->SetButtonStatus(ButtonStatus::Decided, button);
      for (int i = 0; i < 20; ++i) store.Step();
    }
    Press(*dialog, end);
    // Resetting asks back first, and only the answer closes the dialog.
    if (std::string_view(end) == "button_reset") Press(*dialog, "button_yes");
    EXPECT_TRUE(StepUntil([&] { return dialog->IsExited(); }));
  };
  using Words = std::array<int32_t, 4>;
  const auto words = [&] { return Words{sort.filter1[0], sort.filter1[1], sort.filter1[2], sort.filter1[3]}; };
  // Counts the moves that the sort lets through: CanFiltered is true for those it removes.
  const auto count = [&] { return std::ranges::count_if(Data::GetSpecialMoveInfoList(), [&](const SpecialMoveInfo* move) { return !Dialog::CanFiltered(*move, sort); }); };
  const auto all = count();
  // What is first stays chosen; long shots take the place of all shots, and "need nobody" that of "need a partner".
  open({{1, "button_1"}, {3, "button_1"}, {5, "button_1"}, {11, "button_2"}, {12, "button_2"}}, "button_yes");
  // One bit is left in the first word, 16, and one in the last, 8. The broader choices made before
  // them in the same group are gone, and the third word keeps its default.
  EXPECT_EQ(words(), (Words{1 << 4, 0, Dialog::PRIORITY_GOT_MOVES, 1 << 3}));
  EXPECT_EQ(count(), 2) << "Rope Swing and Seven Sails";
  open({{3, "button_2"}, {7, "button_1"}}, "button_no");
  // The choices were dropped with no, so the count is the one from before.
  EXPECT_EQ(count(), 2);
  open({{3, "button_2"}}, "button_yes");
  // Another kind in the same row widens the selection instead of narrowing it.
  EXPECT_GT(count(), 2) << "and whoever dribbles";
  open({}, "button_reset");
  // Back to the default, which is not all zeros: the priority in the third word stays.
  EXPECT_EQ(words(), (Words{0, 0, Dialog::PRIORITY_GOT_MOVES, 0}));
  EXPECT_EQ(count(), all);
}

TEST_F(TeamScreensTest, TheShelfShowsWhomThePlayerLooksFor) {
  auto* shelf = store.owner->AddTask(MakeTask<CharacterShelf>(CharacterShelf::Mode::TeamEdit));
  shelf->SetCharacterData();
  ASSERT_TRUE(StepUntil([&] { return shelf->IsShelfEnable() && shelf->IsOpened(); })) << store.errors;
  CharacterSort sort{.order = SortOrder::Descend, .sortType = +CharacterSortType::Fan};
  const auto shown = [&] { return shelf->GetCharacterSortInfoList().size(); };
  const auto first = [&] { return shelf->GetCharacterSortInfoList().front()->characterInfo->ID; };
  shelf->Refresh(sort, {}, true);
  EXPECT_EQ(shown(), IDs.size());
  // Fans rise with the order of joining, so in descending order the last to join stands in front.
  EXPECT_EQ(first(), IDs.back());
  EXPECT_NE(shelf->GetPositionOfCharacter(IDs.back()), engine::Vector3());
  // The zero vector stands for a character with no place in the visible rows.
  EXPECT_EQ(shelf->GetPositionOfCharacter(IDs.front()), engine::Vector3()) << "far below";
  const MenuSprite& count = *shelf->GetMenuSprites()[CharacterShelf::SPRITE_INFOTEXT];
  EXPECT_EQ(count.GetText("text_count"), "60/60");

  // A bit for each rank: nobody of another one stays.
  sort.filter1[3] = 1 << +Define::Rarity::S;
  sort.order = SortOrder::Ascend;
  shelf->Refresh(sort, {}, true);
  // Rarity runs through six values in turn, so a sixth is left: 10 of the 60.
  EXPECT_EQ(shown(), IDs.size() / 6);
  // In ascending order the first with that rank is index 5, with 5 fans; the next would be index
  // 11.
  EXPECT_EQ(first(), IDs[5]);
  sort.filter1[4] = 1 << 3;
  shelf->Refresh(sort, {}, false);
  EXPECT_EQ(shown(), 0u) << "no favourites yet";
  // Index 11 has rarity 5 as well (11 % 6), so it passes both filters, which apply together.
  player.characterDictionary[IDs[11]]->favorite = true;
  shelf->Refresh(sort, {}, false);
  EXPECT_EQ(shown(), 1u);
}

TEST_F(TeamScreensTest, ALessonMovesMembersAndHoldsThem) {
  auto* edit = store.owner->AddTask(MakeTask<FormationEdit>(FormationEdit::Type::Home));
  edit->SetTeam(player.teamDictionary[0]);
  ASSERT_TRUE(StepUntil([edit] { return edit->IsReady(); })) << store.errors;
  edit->Open(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
  ASSERT_TRUE(StepUntil([edit] { return edit->IsEnableMenu(); }));
  // Runs a piece of lesson script to its end. Each # becomes the ID of the first member; the
  // search can begin at the front again, since an ID contains no #.
  const auto run = [&](std::string text) {
    for (size_t at; (at = text.find('#')) != std::string::npos;) text.replace(at, 1, std::to_string(IDs[0]));
    std::vector<std::string> wrong;
    const CompiledScript compiled = CompileScript(text, wrong);
    // The message is only built when the check fails, so front() is not called on an empty list.
    EXPECT_TRUE(wrong.empty()) << wrong.front();
    auto* script = store.owner->AddTask(MakeTask<ScriptPlayer>(-1));
    // The compiled text is read in only when the player has reached its play phase.
    EXPECT_TRUE(StepUntil([script] { return script->GetPhase() == ScriptPlayer::PHASE_PLAY; }));
    script->slot().script.Read(compiled.script);
    EXPECT_TRUE(StepUntil([script] { return !script->IsPlaying(); })) << text;
    script->Exit();
  };
  // Touches the medal and takes a pitch that can no longer be left as the sign that it was picked
  // up. The touch is then cancelled, not ended, so that no member changes place, and 20 steps let
  // the medal settle for the next check.
  const auto canTake = [&] {
    edit->OnScreenTouchBegan(edit->GetPositionOfMedal(IDs[0]));
    const bool taken = !edit->CanExit();
    edit->OnScreenTouchCanceled({});
    for (int i = 0; i < 20; ++i) store.Step();
    return taken;
  };
  EXPECT_TRUE(canTake());

  const engine::Vector3 place = edit->GetPositionOfMedal(IDs[0]);
  // Reads the place, adds 60 to x and starts the move, then loops one wait at a time until the
  // check no longer gives FALSE. The script thus ends only when the medal has arrived.
  run("@FORMATION_EDIT_MEDAL_POSITION_GET # $x $y\n@ADD $x 60\n@FORMATION_EDIT_MEDAL_MOVE # $x $y 5\n"
      "moving:\n@TIME_WAIT 1\n@FORMATION_EDIT_MEDAL_MOVE_CHECK $done #\n@IF $done IF_EQUAL FALSE\n@GOTO moving\n@END_IF\n");
  EXPECT_NEAR(edit->GetPositionOfMedal(IDs[0]).x, place.x + 60, 1);
  // The move is over, yet the medal still belongs to the lesson and ignores the finger.
  EXPECT_FALSE(canTake()) << "the lesson has it";
  run("@FORMATION_EDIT_MEDAL_POSITION_RESET # 5\n@TIME_WAIT 10\n");
  EXPECT_NEAR(edit->GetPositionOfMedal(IDs[0]).x, place.x, 1);
  // The reset brings it home and gives it back to the player.
  EXPECT_TRUE(canTake());
  run("@FORMATION_EDIT_MEDAL_CONTROL_DISABLE #\n");
  EXPECT_FALSE(canTake());
  // Also undoes a lock that was set for a single medal.
  run("@STRATEGY_MEDAL_ENABLE_ALL\n");
  EXPECT_TRUE(canTake());
}

}  // namespace Orvane
