// What the player does at a stage: choose a difficulty and a team, read, and go on or back.
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/BattleRecords.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/TrainingProgress.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/result/EnearnedWinEffect.h"
#include "screens/stage/Opponents.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/stage/RepeatPlay.h"
#include "screens/stage/SkipTicket.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/CounterDialogs.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

using enum StageCategory;
using Define::DifficultyLevel;

namespace {
// The order is that of DifficultyLevel, because OnButtonDecided() casts the position found:
// "button_tab_hard" is at 2 and becomes the level with the value 2.
constexpr std::array<std::string_view, 3> DIFFICULTY_BUTTONS{"button_tab_easy", "button_tab_normal", "button_tab_hard"};
constexpr std::array<std::string_view, 3> STAR_BUTTONS{"button_star_1", "button_star_2", "button_star_3"};
constexpr std::array<std::string_view, 2> REWARD_TABS{"button_tab_reward_1", "button_tab_reward_2"};
constexpr std::string_view FRIEND_BUTTON = "button_character_";
constexpr int32_t SPRITE_DIALOG_BASE = 0;
/// Ticks in which a press cannot be followed by another.
constexpr int32_t TOUCH_REST = 30;

template <size_t SIZE>
int32_t IndexOf(const std::array<std::string_view, SIZE>& names, std::string_view name) {
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? -1 : static_cast<int32_t>(found - names.begin());
}

bool LacksTicket(const StageInfo& stage, const TrainingGroundEntity* ground) {
  // A stage that costs nothing never lacks a ticket. A training ground without an entry counts as
  // one with no challenges left.
  return TrainingProgress::GetCost(stage) > 0 && (ground == nullptr || ground->remainingChallenges() == 0);
}
}  // namespace

void StageDetailDialog::SetButtonSounds() {
  // Set for the whole panel first; the calls with a button's name then make exceptions to it.
  f_base->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  if (f_category == Tutorial) return;
  // ChangeDifficulty() plays the sound for these buttons itself, since only there is it known
  // whether a press turns the page, meets a lock or does nothing.
  for (const std::string_view button : DIFFICULTY_BUTTONS)
    if (f_category != TrainingGround) f_base->SetButtonSound({}, ButtonStatus::Decided, button);
  f_base->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, "button_turn");
}

void StageDetailDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (groupNo != GROUP_DIALOG) return;
  // The copy over the panel serves the rules alone, so the button's name is not looked at.
  if (spriteIndex != SPRITE_DIALOG_BASE) return OpenProhibitions();
  if (const int32_t difficulty = IndexOf(DIFFICULTY_BUTTONS, buttonName); difficulty != -1)
    return ChangeDifficulty(DifficultyLevel(difficulty));
  if (const int32_t star = IndexOf(STAR_BUTTONS, buttonName); star != -1) return ShowAchievement(star);
  if (const int32_t tab = IndexOf(REWARD_TABS, buttonName); tab != -1) return SelectRewardTab(tab);
  if (const int32_t member = IndexOf(PartsNameMembers, buttonName); member != -1) return OpenCharacterDetail(member);
  if (buttonName == "button_turn") return Turn();
  if (buttonName == SkipTicket::BUTTON) return ConfirmSkip();
  if (buttonName == "button_switching") return SetMode(f_mode == Mode::Reward ? Mode::Achievement : Mode::Reward);
  // What no test above has taken is tried as a reward or the leader of the other team. A name that
  // FindReward() cannot place gives -1, which OpenRewardDetail() ignores.
  OpenRewardDetail(FindReward(buttonName), buttonName.starts_with(FRIEND_BUTTON));
  // Who leads the others does for them what he has learned there.
  if (f_rewardDetail != nullptr && f_enemyTeamParam != nullptr && Opponents::FindLeader(*f_stageInfo->enemyTeamInfo, buttonName) != -1)
    f_rewardDetail->SetTeamParam(std::make_unique<TeamParam>(TeamParam::Owner::Enemy, f_stageInfo));
}

void StageDetailDialog::ChangeDifficulty(DifficultyLevel difficultyLevel) {
  // While a game exists, `gameInfo` belongs to it and must not be exchanged.
  if (Playing().game) return;
  // Lv1 is never locked. The higher levels are, until WorkArea says otherwise.
  if (difficultyLevel != DifficultyLevel::Lv1 && !WorkArea::CanPlayHardMode(f_stageID)) {
    SOUND::SE().PLAY(Define::SE::Dialog);
    std::string text = Data::GetText("MAP_DIFFICULTY_LOCKED_TEXT_SECRET", true);
    if (const StageInfo* release = Data::GetStageInfo(f_stageInfo->difficultyReleaseStageID, DifficultyLevel::Lv1))
      text = engine::FormatText(text, release->name);
    // Further presses while the text is open make no second dialog; OnChildMenuExited() clears the
    // field for the next one.
    if (f_okDialog == nullptr) f_okDialog = CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_DIALOG);
    return;
  }
  StageInfo* stage = Data::GetStageInfo(f_stageID, difficultyLevel);
  // Stands before the sound and the saving, so a level that the stage lacks, or the one already
  // shown, changes nothing at all.
  if (stage == nullptr || stage == f_stageInfo) return;
  SOUND::SE().PLAY(Define::SE::PageTurn);
  WorkArea::SetDifficultyLevel(f_stageID, difficultyLevel);
  Work().localSaveData->Save(true);
  // `gameInfo` and `f_stageInfo` have to change together and before Init() fills the panel.
  // UpdatePlayButton() comes last because the repeat button is judged by the cost found in the new
  // `gameInfo`.
  Work().gameInfo = std::make_shared<GameInfo>(f_stageID, difficultyLevel);
  f_stageInfo = stage;
  Init();
  Work().footer->SetButtonLabel(Footer::Button::Play, std::to_string(stage->cost));
  UpdatePlayButton();
}

void StageDetailDialog::Turn() {
  f_surface = !f_surface;
  PlayAnimation(f_surface ? "turn_to_front" : "turn_to_back", GROUP_DIALOG);
}

void StageDetailDialog::SelectRewardTab(int32_t index) {
  for (int32_t i = 0; i < std::ssize(REWARD_TABS); ++i) {
    // The parts count from 1: index 0 shows "reward_1" and hides "reward_2".
    f_base->SetShown(i == index, "reward_" + std::to_string(i + 1));
    f_base->SetImage(i == index ? "button_tab_base_on" : "button_tab_base_off", {"base_1", REWARD_TABS[static_cast<size_t>(i)]});
  }
}

int32_t StageDetailDialog::FindReward(std::string_view buttonName) const {
  // Gives -1 for another stem and also for a rest that is no number, so the caller goes on to the
  // next stem. "button_item_2" with the stem "button_item_" gives 2.
  const auto numberAfter = [buttonName](std::string_view stem) {
    return buttonName.starts_with(stem) ? engine::ParseNumber<int32_t>(buttonName.substr(stem.size())).value_or(-1) : -1;
  };
  // A number beyond the list gives -1 instead of reading past its end.
  const auto entry = [](const auto& items, int32_t index) {
    return index >= 0 && index < std::ssize(items) ? items[static_cast<size_t>(index)].ID : -1;
  };
  if (const int32_t number = numberAfter("button_item_"); number != -1) {
    if (f_category == Tutorial) return entry(f_stageInfo->firstClearItems, number);
    if (f_category == DayOfWeek) return entry(f_stageInfo->dropItems, number);
    constexpr int32_t COMPLETE = StageInfo::ACHIEVEMENT_COMPLETE_ITEM_NUM;
    // One row of buttons shows two lists. Numbers below COMPLETE belong to the first; the button
    // with the number COMPLETE itself becomes entry 0 of the second.
    return number < COMPLETE ? entry(f_stageInfo->achievementCompleteItems, number)
                             : entry(f_stageInfo->firstClearItems, number - COMPLETE);
  }
  // The longer stem goes first, as "button_reward_drop_3" begins with the next one as well.
  if (const int32_t number = numberAfter("button_reward_drop_"); number != -1) return entry(f_dropItems, number);
  if (const int32_t number = numberAfter("button_reward_"); number != -1) return entry(f_stageInfo->victoryRewardInfos, number);
  if (const int32_t number = numberAfter(FRIEND_BUTTON); number != -1)
    return f_stageInfo->probabilityIncreaseCharacterIDs.at(static_cast<size_t>(number));
  return f_stageInfo->enemyTeamInfo == nullptr ? -1 : Opponents::FindLeader(*f_stageInfo->enemyTeamInfo, buttonName);
}

void StageDetailDialog::OpenRewardDetail(int32_t rewardID, bool ofFriend) {
  // IDs below 1 include the -1 for nothing found. The return has to come before DisableTeamCard():
  // the card is enabled again when a child menu exits, and without a child that would not happen.
  if (rewardID < 1 || f_rewardDetail != nullptr) return;
  DisableTeamCard();
  f_rewardDetail = CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(rewardID, ofFriend)), CHILD_MENU_ITEM);
}

/// Strong enemies do not let themselves be looked at.
void StageDetailDialog::OpenCharacterDetail(int32_t member) {
  if (f_stageInfo->enemyTeamInfo == nullptr || f_characterDetail != nullptr || f_category == StrongEnemy) return;
  // In a match they are as it has left them.
  const TeamParam& team = IsPause() ? *Playing().game->GetTeamParam(Work().GetEnemyTeam()) : *f_enemyTeamParam;
  // `memberIDs` is read in the order of PartsNameMembers, so "button_bench_1" stands for index 5.
  const int32_t ID = f_stageInfo->enemyTeamInfo->memberIDs[static_cast<size_t>(member)];
  const auto detail = CharacterDetail::OfTeam(team.characterEntities, ID);
  // The team card is still enabled here, so a member who is not found leaves the panel as it was.
  if (detail == nullptr) return;
  DisableTeamCard();
  f_characterDetail = CreateChildMenu(AddTask(detail), CHILD_MENU_DETAIL);
}

void StageDetailDialog::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // The number is tested first, so the question is taken out of its field only when it is the one
  // that ended. On Yes the card stays disabled for the effect that follows; any other answer goes
  // on to EnableTeamCard() below.
  if (childMenuNo == CHILD_MENU_SKIP_CONFIRM &&
      std::exchange(f_skipQuestion, nullptr)->GetSelectedButton() == Dialog::Button::Yes)
    return Skip();
  if (childMenuNo == CHILD_MENU_SKIP) {
    // Replaces the one that Skip() made, so that nothing of the skipped match carries over into
    // the next.
    Work().gameInfo = std::make_shared<GameInfo>(f_stageID, f_stageInfo->difficultyLevel);
    // What was won shows at once, and the members may have risen.
    Init();
    if (PlayerTeamCard* card = teamCard()) card->UpdateContent();
    if (f_category == TrainingGround) UpdateFooterOfTrainingGround();
    // Comes after the refresh, as it decides anew which buttons may be pressed, and undoes the
    // DisableAllButton() in Skip().
    EnableAllButton();
  }
  if (childMenuNo == CHILD_MENU_REPEAT_PLAY) {
    // The field is emptied, but the dialog itself lives until Take() has read the answer. Enabling
    // afterwards writes the new number on the button.
    RepeatPlay::Take(*std::exchange(f_repeatPlay, nullptr));
    EnableAllButton();
  }
  if (childMenuNo == CHILD_MENU_DIALOG) f_okDialog = nullptr;
  if (childMenuNo == CHILD_MENU_ITEM) f_rewardDetail = nullptr;
  if (childMenuNo == CHILD_MENU_DETAIL) f_characterDetail = nullptr;
  EnableTeamCard();
  // Last, so that the shop is reached from a panel that is already up to date and answers again.
  if (childMenuNo == CHILD_MENU_SKIP) f_skip->LeadToShop();
}

// Won without a match

void StageDetailDialog::ConfirmSkip() {
  // Any open child blocks the question, not only an earlier one of its own kind.
  if (GetNumChildMenus() > 0) return;
  DisableTeamCard();
  f_skipQuestion = SkipTicket::Ask();
  CreateChildMenu(AddTask(f_skipQuestion), CHILD_MENU_SKIP_CONFIRM);
}

/// What is won is shown over the panel, which rests meanwhile.
void StageDetailDialog::Skip() {
  DisableAllButton();
  // The effect is made without arguments, so the team and a fresh `gameInfo` have to be in place
  // before it.
  WorkArea::SelectTeam(f_selectedTeamNo);
  Work().gameInfo = std::make_shared<GameInfo>(f_stageID, f_stageInfo->difficultyLevel);
  f_skip = CreateChildMenu(AddTask(MakeTask<EnearnedWinEffect>()), CHILD_MENU_SKIP);
}

// The rules

void StageDetailDialog::OpenProhibitions() {
  if (f_prohibitionMenu != nullptr) return;
  DisableButton();
  // Added as a task and not as a child menu, so OnChildMenuExited() does not hear of its end.
  // OnUpdate() watches for that and enables the buttons again.
  f_prohibitionMenu = AddTask(MakeTask<ProhibitionMenu>(*f_stageInfo, f_inProhibition));
}

// The bar

void StageDetailDialog::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  // A press comes in two calls. This one closes everything against further input, and
  // OnButtonDecidedEndOfFooter() acts. Close and Auto need no such rest and pass by.
  if (Playing().game ||
      (button != Footer::Button::Play && button != Footer::Button::Team && button != Footer::Button::RepeatPlay))
    return;
  // On a locked stage Play asks for the unlocking, which is the owner's part, so the panel stays
  // usable.
  if (button == Footer::Button::Play && f_category == TrainingGround && !CanPlay()) return;
  DisableMenuTouch();
  // Touch returns by itself after 30 ticks. The buttons and the card stay off until
  // EnableAllButton(), called when the repeat dialog exits or by an owner that could not begin the
  // match.
  EntryTimerEvent([] { EnableMenuTouch(); }, TOUCH_REST);
  Work().footer->DisableAllButton();
  DisableTeamCard();
  DisableButton();
  if (button == Footer::Button::Play) WorkArea::SelectTeam(f_selectedTeamNo);
}

void StageDetailDialog::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  switch (button) {
    case Footer::Button::Back:
    case Footer::Button::Close: return Leave();
    // Without this the next panel would take itself for one returned to from the team screen.
    case Footer::Button::Play: Choices().interruptedStageID = Choices().interruptedAreaID = -1; return;
    case Footer::Button::Team: return GoToTeam();
    case Footer::Button::RepeatPlay:
      // Kept in the field because the answer is read only when the dialog has exited.
      f_repeatPlay = RepeatPlay::Ask();
      CreateChildMenu(AddTask(f_repeatPlay), CHILD_MENU_REPEAT_PLAY);
      return;
    case Footer::Button::Auto: return WorkArea::ChangePlayMode(!Playing().game || !Playing().networkPlayed);
    default: return;
  }
}

void StageDetailDialog::Leave() {
  // The first call finds None, stores Close and goes on. A second one finds Close and returns, so
  // the panel is not closed twice.
  if (std::exchange(f_selectedButton, Button::Close) == Button::Close) return;
  Choices().interruptedStageID = Choices().interruptedAreaID = -1;
  CloseTeamCard();
  SetExitCode(EXIT_CODE_CLOSE);
  Close(true);
}

/// The player comes back to this stage.
void StageDetailDialog::GoToTeam() {
  Home* home = Screens().home;
  // Tested before the IDs are written: left behind without a change of scene, they would make a
  // later panel look like a return.
  if (home == nullptr) return;
  Choices().interruptedStageID = f_stageID;
  Choices().interruptedAreaID = f_stageInfo->areaID;
  home->OpenScene(Home::Scene::Team, -1, true, true);
}

// Training ground

TrainingGroundEntity* StageDetailDialog::trainingGround() const {
  const AreaInfo* area = Data::GetAreaInfo(Choices().areaIDInTrainingGround);
  // Training grounds are keyed by the item that pays for them. A missing area or entry gives null,
  // which LacksTicket() takes for no tickets left and CanSkipTraining() for a refusal.
  const auto* ground = area == nullptr ? nullptr : Work().serverSaveData->trainingGroundDictionary.Find(area->staminaItemID);
  return ground == nullptr ? nullptr : ground->get();
}

// A stage without an entry is locked, just like one whose date is 0.
bool StageDetailDialog::CanPlay() const { return f_stageEntity != nullptr && f_stageEntity->unlockDate > 0; }

bool StageDetailDialog::CanSkipTraining() const {
  // CanPlay() has to stand before the date is read, since it is what proves `f_stageEntity` not
  // null. A stage already won today cannot be skipped again.
  if (Work().network == nullptr || f_retry || IsPause() || IsInProhibition() || !CanPlay() || f_stageEntity->firstClearDate > 0)
    return false;
  const TrainingGroundEntity* ground = trainingGround();
  // `firstClearDate` is forgotten each day, so an earlier win is looked up in the total record
  // instead.
  const auto* record = Work().serverSaveData->totalBattleRecordDictionary.Find(f_stageID);
  return ground != nullptr && ground->remainingChallenges() >= TrainingProgress::GetCost(*f_stageInfo) && record != nullptr &&
         (*record)->numWins() > 0;
}

/// One of the stages before this one was won today, so that it can be unlocked.
bool StageDetailDialog::ClearedLastStage() const {
  if (f_stageInfo->type == Define::StageType::Item && f_stageEntity != nullptr && f_stageEntity->firstClearDate > 0) return false;
  // One stage won is enough. An empty list of conditions gives false.
  return std::ranges::any_of(f_stageInfo->releaseConditionInfos, [](const StageReleaseConditionInfo& condition) {
    const auto stage = StageEntity::Find(condition.releaseStageID);
    return stage != nullptr && stage->firstClearDate > 0;
  });
}

void StageDetailDialog::SetFooterControl() {
  // Broken rules are left to UpdatePlayButton(), which greys Play for them.
  if (f_category != TrainingGround || IsInProhibition()) return;
  const bool cleared = f_stageEntity != nullptr && f_stageEntity->firstClearDate > 0;
  // A locked stage whose condition is met gets past this line, so that Play can still be pressed
  // to unlock it.
  if (cleared || (!CanPlay() && !ClearedLastStage())) return AllowButtonOfFooter(false, Footer::Button::Play);
  // Without a ticket it is grey, but still answers: with the way to the shop.
  InvalidateButtonOfFooter(CanPlay() && LacksTicket(*f_stageInfo, trainingGround()), Footer::Button::Play);
}

void StageDetailDialog::UpdateUnlockPlayButton() {
  using enum Footer::Button;
  Footer& footer = *Work().footer;
  // These three were put up by UpdateFooterOfTrainingGround() while the stage was locked, and
  // would otherwise stay on the button.
  footer.HideButton(Play, "icon_message");
  footer.HideButton(Play, "message");
  footer.HideButtonGuide(Play);
  AllowButtonOfFooter(true, Play);
  footer.SetButtonLabel(Play, "0");
}

void StageDetailDialog::UpdateFooterOfTrainingGround() {
  using enum Footer::Button;
  Footer& footer = *Work().footer;
  // Written into `gameInfo` because ShowStageCost() reads it there; with 0 no ticket flies.
  Work().gameInfo->cost = TrainingProgress::GetCost(*f_stageInfo);
  if (Work().gameInfo->cost == 0) footer.SetButtonLabel(Play, "0");

  std::string_view message;
  // The order decides when several hold: a stage won today says so even if the tickets have run
  // out too.
  if (f_stageEntity != nullptr && f_stageEntity->firstClearDate > 0) message = "MAP_FOOTER_TRAINING_GROUND_CLEARED";
  else if (!CanPlay() && !ClearedLastStage()) message = "MAP_FOOTER_TRAINING_GROUND_UNLOCKED";
  else if (CanPlay() && LacksTicket(*f_stageInfo, trainingGround()))
    message = "MAP_FOOTER_TRAINING_GROUND_NO_TICKET";
  message.empty() ? footer.HideButton(Play, "message") : footer.ShowButton(Play, "message");
  // Called before the returns below, so that the button's state is set with or without a message.
  SetFooterControl();
  if (!message.empty()) return footer.SetButtonText(Play, Data::GetText(message, true), "text_message");
  // With no message and no right to play, one case is left: the stage is locked but its condition
  // is met. Play then offers the unlocking.
  if (CanPlay()) return;
  footer.ShowButton(Play, "icon_message");
  footer.SetButtonLabel(Play, Data::GetText("MAP_STAGEDETAIL_UNLOCK", true), 0, "text_message");
  footer.ShowButtonGuide(Play, Data::GetText("TRAINING_GROUND_STAGE_DETAIL_BALLOON", true));
}

}  // namespace Orvane
