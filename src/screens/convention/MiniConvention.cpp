#include "screens/convention/MiniConvention.h"

#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "match/play/GameInfo.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "screens/convention/EntryConditions.h"
#include "screens/league/LeagueProgress.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using namespace Network::Connector;

namespace {
constexpr const char *BOARD = "MenuPrefabs/Subs/sub_mini_ranking_entry", *BACKGROUND = "MenuPrefabs/Subs/sub_mini_ranking_background";
/// Above the bar of home.
constexpr float TEAM_HEIGHT = -0.225f;
constexpr std::string_view BUTTON_PLAY = "button_play";
}  // namespace

MiniConvention::MiniConvention(int32_t rankingID) : EventBoard(BOARD, BACKGROUND, false), f_receiveID(rankingID) {}

// Life

void MiniConvention::OnAwake() {
  EventBoard::OnAwake();
  SetName("MiniConvention");
  f_team.Prepare(*this);
}

void MiniConvention::OnOpen(int32_t groupNo) {
  EventBoard::OnOpen(groupNo);
  if (groupNo == 0) f_team.Open(TEAM_HEIGHT);
}

void MiniConvention::OnDestroy() {
  EventBoard::OnDestroy();
  f_team.Close();
}

engine::Own<RankingReadyUp> MiniConvention::MakeReadyUp() { return Network::MakeRequest<RankingReadyUp>(f_receiveID); }

int32_t MiniConvention::TakeScene() {
  const RankingInfo& info = *f_ranking->info;
  return EventBoard::TakeScene(*f_rankingEntity, info.scriptIdOfEventStart, info.scriptIdOfEventFinished, f_receiveDateFlag);
}

// The board

void MiniConvention::SetBoard() {
  Work().homeSelectRankingID = f_ranking->ID;
  SetPicture("Textures/" + f_ranking->info->bannerTextureNames[RankingInfo::BannerType::EventStart], "texture_banner");
  board().SetText(FormatText("{0:#,0}", f_ranking->score), {"text_point", "text_box_point"});
  std::string conditions;
  for (const MiniConventionEntryInfo* condition : EntryConditions::Find(*f_ranking->info)) conditions += (conditions.empty() ? "" : "\n") + condition->text;
  board().SetText(conditions, {"text_conditions", "conditions"});
  board().SetShown(!conditions.empty(), "conditions");
}

void MiniConvention::UpdateBoard() {
  const RankingRecordEntity& record = RecordManager::GetRankingRecord(f_ranking->ID);
  const int32_t played = record.numRankingMatchPlayesTotal(), wins = record.numRandomMatchWinsTotal();
  const int32_t remaining = f_ranking->CalcTotalPlayCount(std::min(f_ranking->closeDate, Work().GetUnixTime())) - played;
  board().SetText(FormatText(Data::GetText("MINI_CONVENTION_REMAIN_COUNT", true), std::max(remaining, 0)), {"text_count", BUTTON_PLAY});
  board().SetText(FormatText(Data::GetText("MINI_CONVENTION_RESULT", true), played, f_ranking->CalcTotalPlayCount(f_ranking->closeDate), f_ranking->score, wins, played - wins),
                  {"text_record", "textbox_record"});
  const bool rewarded = f_receiveDateFlag && f_ranking->score > 0;
  board().SetShown(rewarded, "button_center");
  board().SetShown(!rewarded, BUTTON_PLAY);
  board().InvalidateButton(f_receiveDateFlag || remaining < 1, BUTTON_PLAY);
}

void MiniConvention::ShowBoard(bool shown) {
  EventBoard::ShowBoard(shown);
  f_team.SetShown(shown);
}

void MiniConvention::SetControl(bool enabled) {
  EventBoard::SetControl(enabled);
  f_team.SetControl(enabled);
}

// The way to a match

const StageInfo* MiniConvention::FindStage() const { return Data::GetStageInfo(f_ranking->info->stageIDs[0], Define::DifficultyLevel::Lv1); }

std::optional<std::string> MiniConvention::CheckError() const {
  const int32_t teamNo = f_team.teamNo();
  const TeamEntity& team = *Work().serverSaveData->teamDictionary[teamNo];
  if (std::ranges::any_of(team.memberIDs, [](int32_t ID) { return ID == -1; })) return Data::GetText("GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_TEAM", true);
  const StageInfo* stage = FindStage();
  if (f_receiveDateFlag || stage == nullptr) return Data::GetText("NETWORK_ERROR_RIVAL_CREST_CLOSED", true);
  const int32_t mainPower = LeagueProgress::CalcTeamPower(f_ranking->ID, *stage, teamNo), teamPower = LeagueProgress::CalcTeamPower(f_ranking->ID, *stage, teamNo, true);
  for (const MiniConventionEntryInfo* condition : EntryConditions::Find(*f_ranking->info))
    if (!EntryConditions::IsMet(*condition, team, mainPower, teamPower)) return FormatText(Data::GetText("MINI_CONVENTION_ERROR_ENTRY_CONDITION", true), condition->text);
  return std::nullopt;
}

void MiniConvention::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  EventBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == BUTTON_PLAY && GetNumChildMenus() == 0) Play();
}

void MiniConvention::Play() {
  SetControl(false);
  if (const auto error = CheckError()) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(*error)), CHILD_MENU_NOTICE)->SetOpenSound(Define::SE::Alarm);
    return;
  }
  Work().rankingSelectbattle = 0;
  Work().selectedEventID = f_ranking->ID;
  Work().gameInfo = std::make_shared<GameInfo>(f_ranking->info->stageIDs[0], Define::DifficultyLevel::Lv1);
  ConnectGameStart(LeagueProgress::MakeGameStart(f_ranking->ID, f_team.teamNo(), 0));
}

}  // namespace Orvane
