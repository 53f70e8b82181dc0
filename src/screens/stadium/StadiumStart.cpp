// From the detail of a stadium to the kick-off.
#include "backend/requests/GameStart.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/result/EnearnedWinEffect.h"
#include "screens/stadium/StadiumDetail.h"
#include "screens/stage/RepeatPlay.h"
#include "screens/stage/SkipTicket.h"
#include "ui/Dialog.h"

#include <algorithm>

namespace Orvane {

using StadiumProgress::TeamError;

namespace {

/// Nothing that fans send now would find a place.
bool IsFullOfGifts() {
  // A place is free while its postDate is not above 0. A club without any places counts as full,
  // since all_of is true for an empty list.
  return std::ranges::all_of(Work().serverSaveData->club->gifts, [](const ClubEntity::Gift& gift) { return gift.postDate > 0; });
}

/// The list of stadiums compares what the player had when he last saw it.
void RememberTrophies() {
  // What was remembered first stays until StadiumBattle::ShowNext has used it up. After several
  // matches or tickets in a row, the list therefore compares with the state before the first of
  // them.
  if (Choices().oldTrophyNumber >= 0) return;
  const ServerSaveData& player = *Work().serverSaveData;
  const int32_t most = player.teamRecord->maxTrophies;
  const ClassInfo* highest = Data::GetClassInfoByNumTrophy(most);
  Choices().oldTrophyNumber = (*player.trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID))->num;
  Choices().oldTrophyHighScore = most;
  // The rank belongs to the record, not to the present number. Somebody who fell and regains an
  // old class is thus not congratulated again. Without a class it is 0.
  Choices().oldTrophyRank = highest == nullptr ? 0 : highest->number;
}

}  // namespace

// Shows the refusal itself, so a caller has only to return when this is false.
bool StadiumDetail::CanPlay() {
  const TeamEntity& team = *Work().serverSaveData->teamDictionary[f_team.teamNo()];
  const TeamError error =
      StadiumProgress::CheckTeam(f_stage, team, StadiumProgress::CalcTeamPower(f_stage, TeamParam(f_team.teamNo())));
  if (error == TeamError::None) return true;
  const bool battle = StadiumProgress::IsSoccerBattle(f_stage);
  // Whatever is neither a missing member nor a prohibition ends in a text about power, and a
  // soccer battle has its own wording for that.
  const char* text = error == TeamError::ShortageMainTeam ? "GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_TEAM"
                     : error == TeamError::Prohibition    ? "STADIUM_CANNOT_PLAY_STADIAM"
                     : battle                             ? "STADIUM_SHORTAGE_STARTMEMBER_POWER"
                                                          : "STADIUM_SHORTAGE_TEAM_POWER";
  Refuse(Data::GetText(text, true), error == TeamError::ShortageMainTeam ? Define::SE::Alarm : Define::SE::Error);
  return false;
}

void StadiumDetail::OnOpened(int32_t groupNo) {
  MatchDetail::OnOpened(groupNo);
  if (groupNo != 0) return;
  // Taken out and set to 0, so that opening the page again does not start another match by itself.
  const int32_t left = std::exchange(f_numMatches, 0);
  if (left < 1) return;
  SetControl(false);
  if (!CanPlay()) return;
  // The match that begins now is not counted as a restart: with 3 to play, 2 remain. It must be
  // set before ConnectStadiumGameStart, which reads it.
  Work().gameInfo->autoRestartCount = left - 1;
  ConnectStadiumGameStart();
}

void StadiumDetail::EnableAllButton() {
  MatchDetail::EnableAllButton();
  // Follows the base, so that the repeat button ends with its own state and not the general one.
  RepeatPlay::UpdateButton(*this);
}

/// The player may have bought what several matches cost.
void StadiumDetail::OnSignal(int32_t signalCode) {
  MatchDetail::OnSignal(signalCode);
  if (signalCode == Define::SIGNAL_SHOP_END && IsOpened()) RepeatPlay::UpdateButton(*this);
}

void StadiumDetail::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button != Footer::Button::RepeatPlay) return MatchDetail::OnButtonDecidedEndOfFooter(button, buttonIndex);
  // Only one child menu at a time; a second press while one is open is ignored.
  if (GetNumChildMenus() > 0) return;
  f_repeatPlay = RepeatPlay::Ask();
  CreateChildMenu(AddTask(f_repeatPlay), CHILD_MENU_REPEAT_PLAY);
}

// The team is checked before the question about gifts, so nobody confirms a match that is then
// refused. With a free place for gifts there is no question.
void StadiumDetail::Play() {
  if (!CanPlay()) return;
  if (!IsFullOfGifts()) return ConnectStadiumGameStart();
  f_yesNoDialog =
      CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText("STADIUM_FULL_OF_PRESENT", true))), CHILD_MENU_GIFTS);
  f_yesNoDialog->SetOpenSound(Define::SE::Alarm);
}

void StadiumDetail::ConfirmSkip() {
  if (GetNumChildMenus() > 0) return;
  SetControl(false);
  if (!CanPlay()) return;
  f_yesNoDialog = CreateChildMenu(AddTask(SkipTicket::Ask()), CHILD_MENU_SKIP_CONFIRM);
}

void StadiumDetail::Skip() {
  // Has to come before the win is credited, otherwise the list would find no difference. For a
  // played match ShowCost does the same.
  RememberTrophies();
  ChooseMatch();
  f_skip = CreateChildMenu(AddTask(MakeTask<EnearnedWinEffect>()), CHILD_MENU_SKIP);
}

/// The members have risen, and fans and trophies have come.
void StadiumDetail::OnSkipped() {
  SkipTicket::UpdateButton(*f_panel, true);
  SetSpecialReward();
  f_team.Update();
  OnTeamChanged();
  f_won();
}

void StadiumDetail::OnChildMenuExited(int32_t childMenuNo) {
  // The reference may still point to an earlier question, so the answer is used only together with
  // the number of one of the two question menus.
  const bool agreed = f_yesNoDialog != nullptr && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes;
  // After a yes the way leads on at once and the base is not told of the exit. A no falls through
  // to the base like the other menus.
  if (childMenuNo == CHILD_MENU_GIFTS && agreed) return ConnectStadiumGameStart();
  if (childMenuNo == CHILD_MENU_SKIP_CONFIRM && agreed) return Skip();
  if (childMenuNo == CHILD_MENU_SKIP) OnSkipped();
  // The dialog is released here, once its settings have been taken.
  if (childMenuNo == CHILD_MENU_REPEAT_PLAY) RepeatPlay::Take(*std::exchange(f_repeatPlay, nullptr));
  MatchDetail::OnChildMenuExited(childMenuNo);
  // Comes after the base has dealt with the exit.
  if (childMenuNo == CHILD_MENU_SKIP) f_skip->LeadToShop();
}

/// What is counted for a special reward belongs to that reward alone.
void StadiumDetail::SelectStage() {
  MatchDetail::SelectStage();
  StageEntity& stage = *f_info.stageEntity;
  StadiumProgress::UpdateBoost(stage);
  const SpecialRewardInfo* reward = Data::GetCanUsedSpecialRewardInfo(f_stage.ID);
  // The same reward keeps its count. If the stage holds reward 7 with a count of 3 and reward 8 is
  // now on offer, it becomes 8 with count and date back at 0.
  if (reward == nullptr || stage.specialRewardID == reward->uniqueID) return;
  stage.specialRewardID = reward->uniqueID;
  stage.specialRewardCount = 0;
  stage.specialRewardReceiveDate = 0;
}

// Shared by match and ticket: both need stage, team and cost in the work area before they go on.
void StadiumDetail::ChooseMatch() {
  SelectStage();
  WorkArea::SelectTeam(f_team.teamNo());
  Work().gameInfo->cost = f_stage.cost;
}

void StadiumDetail::ConnectStadiumGameStart() {
  // The number of restarts is carried across ChooseMatch, so that selecting the stage cannot lose
  // it. The game info is fetched again afterwards for the same reason.
  const int32_t repeats = Work().gameInfo->autoRestartCount;
  ChooseMatch();
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  game->autoRestartCount = repeats;
  using Network::Connector::GameStartStadium;
  ConnectGameStart(Network::MakeRequest<GameStartStadium>(game, GameStartStadium::TeamOf(*game)));
}

void StadiumDetail::OnGameStartRefused(Network::ErrorType errorType) {
  // Ends the series. Otherwise the remaining number would be carried into the next start, since
  // ConnectStadiumGameStart keeps it.
  Work().gameInfo->autoRestartCount = 0;
  MatchDetail::OnGameStartRefused(errorType);
  if (errorType == Network::ErrorType::TransitionGameMoneyShop) Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
}

/// The match has begun.
bool StadiumDetail::ShowCost(PointConsumptionEffect::CallbackMethodExit ended) {
  // Done here and not on pressing play, so a refused start leaves nothing remembered.
  RememberTrophies();
  Choices().selectedEventID = f_stage.eventID;
  return MatchDetail::ShowCost(std::move(ended));
}

}  // namespace Orvane
