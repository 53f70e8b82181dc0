/*
 * Adapts the general team board to a mini convention. The ID given at construction goes into the
 * request, and the ranking that comes back feeds the texts and the count of plays left. The
 * conditions shown by SetBoard and those tested by CheckError come from the same
 * EntryConditions::Find, so the player reads what the team is held to.
 */
#include "screens/convention/MiniConvention.h"

#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "rules/LeagueProgress.h"
#include "screens/convention/EntryConditions.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using namespace Network::Connector;

namespace {
constexpr const char *BOARD = "MenuPrefabs/Subs/sub_mini_ranking_entry",
                     *BACKGROUND = "MenuPrefabs/Subs/sub_mini_ranking_background";
}  // namespace

MiniConvention::MiniConvention(int32_t rankingID) : TeamBoard(BOARD, BACKGROUND), f_receiveID(rankingID) {}

void MiniConvention::OnAwake() {
  TeamBoard::OnAwake();
  SetName("MiniConvention");
  SetPlayGuide(Define::URLType::PlayGuide_Ranking);
}

engine::Own<RankingReadyUp> MiniConvention::MakeReadyUp() { return Network::MakeRequest<RankingReadyUp>(f_receiveID); }

// The board

void MiniConvention::SetBoard() {
  Choices().homeSelectRankingID = f_ranking->ID;
  board().SetText(FormatText("{0:#,0}", f_ranking->score), {"text_point", "text_box_point"});
  std::string conditions;
  for (const MiniConventionEntryInfo* condition : EntryConditions::Find(*f_ranking->info))
    conditions += (conditions.empty() ? "" : "\n") + condition->text;
  board().SetText(conditions, {"text_conditions", "conditions"});
  // An event without conditions hides the whole box and not just its text.
  board().SetShown(!conditions.empty(), "conditions");
}

void MiniConvention::UpdateBoard() {
  TeamBoard::UpdateBoard();
  const RankingRecordEntity& record = RecordManager::GetRankingRecord(f_ranking->ID);
  const int32_t played = record.numRankingMatchPlayesTotal(), wins = record.numRandomMatchWinsTotal();
  // Plays granted up to now, less those already made: 15 granted and 12 made leave 3. Once
  // f_receiveDateFlag is set none are left, whatever the record says.
  const int32_t remaining = f_receiveDateFlag ? 0 : f_ranking->CalcTotalPlayCount(Work().GetUnixTime()) - played;
  board().SetText(FormatText(Data::GetText("MINI_CONVENTION_REMAIN_COUNT", true), std::max(remaining, 0)),
                  {"text_count", BUTTON_PLAY});
  // Here the total is taken at the closing date, so it covers the whole event and can exceed what
  // is granted today. Whatever was not won goes into the last number: 12 played with 7 wins gives
  // 5.
  board().SetText(FormatText(Data::GetText("MINI_CONVENTION_RESULT", true), played,
                             f_ranking->CalcTotalPlayCount(f_ranking->closeDate), f_ranking->score, wins, played - wins),
                  {"text_record", "textbox_record"});
  if (remaining < 1) board().InvalidateButton(true, BUTTON_PLAY);
}

std::optional<std::string> MiniConvention::CheckError() const {
  // The general checks go first, and their error wins. The lines below dereference the team and
  // the stage without a test, so both must exist by then.
  if (auto error = TeamBoard::CheckError()) return error;
  const int32_t teamNo = f_team.teamNo();
  const TeamEntity& team = *Work().serverSaveData->teamDictionary[teamNo];
  const StageInfo& stage = *FindStage();
  // The same sum twice: the first for the members on the pitch, the second, with the flag, for
  // all.
  const int32_t mainPower = LeagueProgress::CalcTeamPower(f_ranking->ID, stage, teamNo),
                teamPower = LeagueProgress::CalcTeamPower(f_ranking->ID, stage, teamNo, true);
  // The first condition that fails ends the search, so the player is told of one at a time.
  for (const MiniConventionEntryInfo* condition : EntryConditions::Find(*f_ranking->info))
    if (!EntryConditions::IsMet(*condition, team, mainPower, teamPower))
      return FormatText(Data::GetText("MINI_CONVENTION_ERROR_ENTRY_CONDITION", true), condition->text);
  return std::nullopt;
}

}  // namespace Orvane
