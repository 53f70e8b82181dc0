// The detail of a match, on the starter content.
#include "engine/Touch.h"
#include "masterdata/DataTables.h"
#include "player/HomeEntities.h"
#include "player/StageEntities.h"
#include "player/StarterScreens.h"
#include "player/TeamEntity.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/stage/StageDetail.h"
#include "screens/stage/StageUnlock.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::DifficultyLevel;
using Define::Prohibition;

// Opens the detail of a match and the dialog that unlocks one, and checks what they show, what
// they refuse and what they report back. The constructor enters the area, loads its teams and
// builds a team of the first base characters, which the rule checks rely on. Open waits for the
// footer as well as for the dialog, because Play and Close sit in the footer. Buttons are pressed
// by setting their status to Decided, and the effect is then awaited step by step, since menus
// take time to open and close.
struct StageDetailTest : StarterScreens {
  static constexpr int32_t HARBOUR = 280070100, FIRST_MATCH = 290070101;

  StageDetailTest() {
    Flags().tutorialFinished = true;
    StageProgress::Enter(*Data::GetAreaInfo(HARBOUR));
    Data::LoadGroupOfTeam(StageCategory::Normal, HARBOUR);
    store.Wait();
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
      team->memberIDs[i] =
          (*Data::GetCharacterInfoList(CharacterInfoType::Base, DifficultyLevel::None))[static_cast<size_t>(i)]->ID;
      // The rarity equals the place in the team, so member 0 has rarity 0, member 1 has rarity 1
      // and so on.
      Own(team->memberIDs[i], {.rarity = i});
    }
    player.teamDictionary.Add(0, team);
  }

  StageDetailDialog* Open() {
    auto* detail = store.owner->AddTask(MakeTask<StageDetailDialog>(FIRST_MATCH));
    EXPECT_TRUE(StepUntil([=] { return detail->IsOpened() && !Work().footer->IsOpening(); })) << store.errors;
    return detail;
  }

  /// In the dialog that lies in front.
  bool PressDialog(std::string_view button) {
    for (const auto& sprite : Work().menuSpriteList) {
      // Passes over sprites that are hidden, lie below the dialog layer or do not have the button
      // enabled. The result is false if none is left, so StepUntil can try again until the dialog
      // is ready.
      if (sprite == nullptr || !sprite->IsShown() || sprite->GetRenderLayer() < Define::RENDER_LAYER_DIALOG ||
          !sprite->IsButtonEnabled(button))
        continue;
      sprite->SetButtonStatus(ButtonStatus::Decided, button);
      return true;
    }
    return false;
  }

  // Refers to the master data itself, so a rule or condition that a test writes here is what the
  // dialogs read.
  StageInfo& stage = *Data::GetStageInfo(FIRST_MATCH, DifficultyLevel::Lv1);
  std::shared_ptr<TeamEntity> team = std::make_shared<TeamEntity>(0);
};

TEST_F(StageDetailTest, ItShowsTheMatchAndLeavesItToItsOwner) {
  StageEntity::Find(stage)->clearAchievementDates[0][1] = 1;
  // Holding the dialog here keeps it alive after it has exited, so it can still be asked for the
  // selected button.
  const engine::Own<StageDetailDialog> detail(Open());
  ASSERT_NE(Work().gameInfo, nullptr);
  EXPECT_EQ(Work().gameInfo->stageInfo(), &stage);
  const MenuSprite& panel = *detail->GetMenuSprites().front();
  EXPECT_EQ(panel.GetText("text_stage_detail"), stage.name);
  EXPECT_EQ(panel.GetText({"text_level", "button_membar_1"}), "3");
  EXPECT_EQ(panel.GetText({"text_reward", "button_item_2"}), "×5");
  EXPECT_NE(panel.GetText("text_win_count"), "");

  // Rewards and opponents show their cards.
  for (const std::string_view button : {"button_item_2", "button_membar_3"}) {
    detail->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, button);
    ASSERT_TRUE(StepUntil([&] { return detail->GetNumChildMenus() == 1; })) << button;
    // The card may still be opening, so the press is tried on every step until a button takes it.
    // The child menu has to be gone before the next card is opened, or the count of 1 would be met
    // by the old one.
    ASSERT_TRUE(StepUntil([&] { return PressDialog("button_close"); })) << button;
    ASSERT_TRUE(StepUntil([&] { return detail->GetNumChildMenus() == 0; })) << button;
  }

  Work().footer->ChangeButtonStatusToDecided(Footer::Button::Close);
  ASSERT_TRUE(StepUntil([&] { return detail->IsExited(); }));
  EXPECT_EQ(detail->GetSelectedButton(), StageDetailDialog::Button::Close);
}

TEST_F(StageDetailTest, ATeamThatBreaksARuleCannotPlay) {
  ProhibitionInfo& rule = **Data::tables().f_prohibitionInfoDictionary.Find(1);
  // -1 marks a place without a rule. The one rule stands first, so its result is the first one as
  // well.
  stage.prohibitionIDs = {1, -1, -1};
  const CharacterInfo& first = *Data::GetCharacterInfo(team->memberIDs[0]);
  // The rarities start at 0, so a limit of {0} is broken only because the limit itself is
  // included. The pair {4, 2} and {4, 1} uses the same team: it passes with two such characters
  // allowed and fails with one.
  struct {
    Prohibition type;
    std::array<int32_t, 2> params;
    bool broken;
  } const CASES[]{
      {Prohibition::Tactics, {}, false},
      {Prohibition::Position, {+first.fieldPosition}, true},
      {Prohibition::CharacterOnly, {first.shortID}, true},
      {Prohibition::CharactersBelowTheRarity, {0}, true},
      {Prohibition::CharactersOverTheRarityOfNumberOfPeople, {4, 2}, false},
      {Prohibition::CharactersOverTheRarityOfNumberOfPeople, {4, 1}, true},
      {Prohibition::Coach, {}, false},
  };
  for (const auto& [type, params, broken] : CASES) {
    rule.type = type;
    // Parameters that a case leaves out are 0, so nothing of the previous case stays behind in
    // these two.
    std::ranges::copy(params, rule.typeParams.begin());
    EXPECT_EQ(FindBrokenProhibitions(stage, *team)[0], broken) << +type;
    EXPECT_FALSE(FindBrokenProhibitions(stage, TeamEntity(1))[0]) << "nobody breaks nothing: " << +type;
  }

  // The loop ends on a rule that the team keeps, so a broken one has to be set before the dialog
  // opens.
  rule.type = Prohibition::Position;
  rule.typeParams[0] = +first.fieldPosition;
  const StageDetailDialog* detail = Open();
  EXPECT_TRUE(detail->IsInProhibition());
  // The reference is kept to the end, as the same button is checked again after the rules have
  // been closed.
  const MenuSprite& play = *Work().footer->GetMenuSprites(+Footer::Button::Play).front();
  EXPECT_FALSE(play.IsButtonEnabled());

  // Nor after a look at the rules.
  detail->GetMenuSprites()[1]->SetButtonStatus(ButtonStatus::Decided, "rule_1");
  const auto areRulesShown = [] {
    return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) {
      return sprite && sprite->GetFileName() == "MenuPrefabs/Subs/sub_trekkal_stage_detail_rules";
    });
  };
  ASSERT_TRUE(StepUntil(areRulesShown)) << store.errors;
  LetFingersReachScreens();
  ASSERT_TRUE(StepUntil([&] {
    // A tap begins in one step and ends in the next. It is repeated until the rules are gone, in
    // case they do not take touches yet.
    for (const engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
      store.world.touches().Post({0, phase, {320, 800}});
      store.Step();
    }
    return !areRulesShown();
  })) << store.errors;
  // One more step lets the detail react to the closed rules, which is when the button could come
  // back by mistake.
  store.Step();
  EXPECT_FALSE(play.IsButtonEnabled());
}

TEST_F(StageDetailTest, ALockedMatchNamesItsWaysAndRefusesThoseOutOfReach) {
  using enum Define::UnlockCondition;
  // The figure asked for is one the player owns, but at level 50, and the number of fans asked for
  // is 0.
  stage.unlockConditionInfos = {{{ConsumePoint, {100, -1}}, {HaveFigure, {team->memberIDs[0], 50}}, {NumOfFan, {0, -1}}, {GetHelpedAliance, {}}, {None, {}}}};
  player.home = std::make_shared<HomeEntity>();
  // Empty until the callback runs, which tells "not answered yet" from an answer of false.
  std::optional<bool> unlocked;
  auto* unlock = store.owner->AddTask(
      MakeTask<StageUnlock>(*Data::GetAreaInfo(HARBOUR), [&](bool stageUnlocked) { unlocked = stageUnlocked; }));
  store.Step();
  unlock->OpenConditionDialog(stage);
  UnlockDialog* dialog = nullptr;
  // There is no dialog at first, so the condition fetches it anew on each step and checks for null
  // before asking whether it is open.
  ASSERT_TRUE(StepUntil([&] { return (dialog = unlock->dialog()) != nullptr && dialog->IsOpened(); })) << store.errors;
  const Menu::MenuSprites rows = dialog->GetMenuSprites(UnlockDialog::GROUP_ROWS);
  // Five entries give three rows: None is an unused place, and the help of others is left out.
  ASSERT_EQ(rows.size(), 3u) << "nobody can help yet";
  EXPECT_EQ(rows[0]->GetText("text_point_value"), "100");
  EXPECT_EQ(rows[2]->GetText("text_gauge"), "0/0");

  rows[1]->SetButtonStatus(ButtonStatus::Decided, "button_item");
  // The refusal opens as a second child on top of the condition dialog.
  ASSERT_TRUE(StepUntil([&] { return unlock->GetNumChildMenus() == 2; })) << "the level is too low";
  ASSERT_TRUE(StepUntil([&] { return PressDialog("button_ok"); }));
  // Waits until the message is gone and the close button works again, since a press before that
  // could be lost.
  ASSERT_TRUE(StepUntil(
      [&] { return unlock->GetNumChildMenus() == 1 && dialog->GetMenuSprites().front()->IsButtonEnabled("button_close"); }));
  dialog->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_close");
  ASSERT_TRUE(StepUntil([&] { return unlocked.has_value(); }));
  // Closing without unlocking still has to call back, with false.
  EXPECT_FALSE(*unlocked);
}

}  // namespace Orvane
