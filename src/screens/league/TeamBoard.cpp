/*
 * Runs an event board with a single match and the choice of the team that plays it. Opening group
 * 0 opens that choice and shows the bonus members, which are shown again whenever the choice
 * reports a change. The play button passes CheckError first, then sets the stage and asks the
 * server for a start; control, switched off on the press, comes back when the start is refused or
 * the player returns.
 */
#include "screens/league/TeamBoard.h"

#include "backend/requests/ServerConnector.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"
#include "screens/items/RewardDetail.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using LeagueProgress::PlayError;

namespace {
/// Above the bar of home.
constexpr float TEAM_HEIGHT = -0.225f;
}  // namespace

void TeamBoard::OnAwake() {
  EventBoard::OnAwake();
  f_team.Prepare(*this, TeamChoice::Changed::Weak(this, [this] { ShowBonusMembers(); }));
}

void TeamBoard::OnOpen(int32_t groupNo) {
  EventBoard::OnOpen(groupNo);
  if (groupNo != 0) return;
  f_team.Open(TEAM_HEIGHT);
  f_team.SetShown(IsTeamShown());
  f_bonusMembers.Find(f_ranking->ID);
  ShowBonusMembers();
}

void TeamBoard::OnDestroy() {
  EventBoard::OnDestroy();
  f_team.Close();
}

int32_t TeamBoard::TakeScene() {
  return EventBoard::TakeScene(*f_rankingEntity, *f_ranking->info, f_receiveDateFlag);
}

void TeamBoard::UpdateBoard() {
  // With the flag set and a score of 0 there is no reward: the play button stays in view, but is
  // invalidated.
  const bool rewarded = f_receiveDateFlag && f_ranking->score > 0;
  board().SetShown(rewarded, "button_center");
  board().SetShown(!rewarded, BUTTON_PLAY);
  board().InvalidateButton(f_receiveDateFlag, BUTTON_PLAY);
}

void TeamBoard::ShowBoard(bool shown) {
  EventBoard::ShowBoard(shown);
  f_team.SetShown(shown && IsTeamShown());
}

void TeamBoard::SetControl(bool enabled) {
  EventBoard::SetControl(enabled);
  f_team.SetControl(enabled);
}

void TeamBoard::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  EventBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() > 0) return;
  if (buttonName == BUTTON_PLAY) return Play();
  // Any other button is offered to the bonus members; null means it is none of theirs, and control
  // stays on.
  const engine::Own<Dialog> bonus = f_bonusMembers.MakeDialog(buttonName, f_team.teamNo());
  if (bonus == nullptr) return;
  SetControl(false);
  CreateChildMenu(AddTask(bonus), CHILD_MENU_BONUS_MEMBER);
}

const StageInfo* TeamBoard::FindStage() const {
  return Data::GetStageInfo(f_ranking->info->stageIDs[0], Define::DifficultyLevel::Lv1);
}

std::optional<std::string> TeamBoard::CheckError() const {
  // The team is checked first, so its own error wins over a closed event or a missing stage, which
  // share one text.
  const PlayError error = LeagueProgress::CheckTeam(*Work().serverSaveData->teamDictionary[f_team.teamNo()], 0, 0, 0);
  if (error != PlayError::None) return LeagueProgress::GetErrorText(error, nullptr);
  if (f_receiveDateFlag || FindStage() == nullptr) return Data::GetText("NETWORK_ERROR_RIVAL_CREST_CLOSED", true);
  return std::nullopt;
}

void TeamBoard::Play() {
  SetControl(false);
  if (const auto error = CheckError()) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(*error)), CHILD_MENU_NOTICE)->SetOpenSound(Define::SE::Alarm);
    return;
  }
  // The choice and the game info are set before the request goes out.
  Choices().rankingSelectbattle = 0;
  Work().gameInfo = std::make_shared<GameInfo>(f_ranking->info->stageIDs[0], Define::DifficultyLevel::Lv1);
  ConnectGameStart(LeagueProgress::MakeGameStart(f_ranking->ID, f_team.teamNo(), 0));
}

/// What the event makes stronger counts from now on.
void TeamBoard::OnGameStarted() { Choices().selectedEventID = f_ranking->ID; }

}  // namespace Orvane
