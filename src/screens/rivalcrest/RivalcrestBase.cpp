/*
 * Runs the screen of one tournament round, which moves between gate, field and stands. SetBoard
 * picks the first place by the player's score, buttons lead on from there, and GoTo shows the
 * place. What the gate offers is left to the subclasses through CheckEntranceGate. Cheering uses
 * one CheeredPlayers object shared with CheerSetting: ranks of players chosen earlier come from
 * the server page by page before the stands appear, and changes are saved when that child menu
 * exits. Once f_receiveDateFlag is set, the choice is fixed and its reward can be fetched.
 */
#include "screens/rivalcrest/RivalcrestBase.h"

#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "player/NetworkPlayer.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "rules/Choices.h"
#include "screens/friends/FriendDetail.h"
#include "screens/rivalcrest/CheerSetting.h"
#include "screens/rivalcrest/CheeredPlayers.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::FormatText;
using Network::ErrorType;
using namespace Network::Connector;

namespace {

constexpr const char* BACKGROUND = "MenuPrefabs/Subs/sub_rival_crest_background";
/// Cheered players are looked for among the best, fifty a page.
constexpr int32_t CHEER_PAGE_NUM = 4;

std::string DayOf(int64_t unixTime) {
  const engine::DateTime time = Date::UnixTimeToDateTime(unixTime);
  // Only hour and minute are padded: hour 9 and minute 5 read 09:05, while month 3 stays 3.
  return FormatText("{0} {1}/{2} {3:D2}:{4:D2}", time.year(), time.month(), time.day(), time.hour(), time.minute());
}

}  // namespace

// Only a reference to league is kept, so it has to outlive the screen. rankingIDs[0] is used here,
// in MakeReadyUp and in FindRanking alike, so that the board and the cheering belong to the same
// round.
RivalcrestBase::RivalcrestBase(const LeagueMatchInfo& league, std::string_view layout)
    : TeamBoard(layout, BACKGROUND), f_league(league), f_cheered(std::make_shared<CheeredPlayers>(league.rankingIDs[0])) {}
RivalcrestBase::~RivalcrestBase() = default;

void RivalcrestBase::OnAwake() {
  TeamBoard::OnAwake();
  SetName("RankingBattle");
  SetPlayGuide(Define::URLType::PlayGuide_Ranking);
}

engine::Own<RankingReadyUp> RivalcrestBase::MakeReadyUp() { return Network::MakeRequest<RankingReadyUp>(f_league.rankingIDs[0]); }
std::shared_ptr<Ranking> RivalcrestBase::FindRanking() { return Ranking::Find(f_league.rankingIDs[0]); }

// The board

void RivalcrestBase::SetBoard() {
  Choices().homeSelectRankingID = f_ranking->ID;
  board().SetText(f_league.name, "text_subtitle");
  const std::string period =
      FormatText(Data::GetText("RIVAL_CREST_PERIOD", true), DayOf(f_ranking->openDate), DayOf(f_ranking->closeDate));
  board().SetText(
      FormatText("{0}\n{1:#,0}{2}", period, f_league.qualifyScore, Data::GetText("RIVAL_CREST_MAIN_DETAIL_QUALIFY", true)),
      "text_detail");
  const int32_t score = f_rankingEntity->lastUpdatedScore;
  board().SetText(FormatText("{0:#,0}", score), {"text_point", "point"});
  board().SetShown(score >= f_league.qualifyScore, "guide_complete");
  // Any points at all lead past the gate, qualified or not: with a qualifyScore of 1000, 999
  // points open the field but leave guide_complete hidden.
  GoTo(score > 0 ? Place::Field : Place::Gate);
}

void RivalcrestBase::GoTo(Place place) {
  // Has to be set before the last line, where IsTeamShown reads it.
  f_place = place;
  board().SetShown(place == Place::Gate, "gate");
  board().SetShown(place == Place::Field, "field");
  board().SetShown(place == Place::Stands, "stands");
  if (place == Place::Stands) f_cheered->Show(*this, board(), !f_receiveDateFlag);
  f_team.SetShown(IsTeamShown());
}

void RivalcrestBase::UpdateBoard() {
  TeamBoard::UpdateBoard();
  // The pass may come from a shop, and the round end, in front of the gate.
  const bool admitted = f_league.admissionTicketID == -1 || Reward::GetNumPossessions(f_league.admissionTicketID) > 0;
  const char* message = f_receiveDateFlag ? "RIVAL_CREST_OVER" : admitted ? "RIVAL_CREST_POSSIBLE" : "RIVAL_CREST_NOT_POSSIBLE";
  board().SetText(Data::GetText(message, true), {"text_label", "message"});
  // Both subclasses write text_message in here, so the text for a finished round has to come after
  // this call to replace theirs.
  CheckEntranceGate(admitted);
  if (f_receiveDateFlag) board().SetText(Data::GetText("RIVAL_CREST_OVER_FOOTER_MESSAGE", true), {"text_message", "message"});
  board().SetShown(!f_receiveDateFlag, "button_cheer_setting");
  board().SetShown(IsCheerRewardWaiting(), "button_reward_get");
}

bool RivalcrestBase::IsCheerRewardWaiting() const {
  return f_receiveDateFlag && f_cheered->IsAny() && !LeagueSupportRewardGet::IsReceived(f_ranking->ID);
}

/// A player may have entered the field since he cheered: the reward lies in the stands.
void RivalcrestBase::OnTold() { IsCheerRewardWaiting() ? ConnectCheerRankGet(1) : TeamBoard::OnTold(); }

// What the player does

void RivalcrestBase::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The base class sees the button first; if a child menu is open after that, the check below ends
  // the matter.
  TeamBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // With a pass one plays, without one cheers.
  if (GetNumChildMenus() > 0 || board().IsButtonInvalidated(buttonName)) return;
  if (buttonName == "button_entry") return GoTo(Place::Field);
  if (buttonName == "button_reward_get") return ConnectLeagueSupportRewardSend();
  if (buttonName == "button_cheer") {
    // Players already chosen need their ranks first, and ConnectCheerRankGet opens the stands when
    // it is through. With nobody chosen there is nothing to fetch, and the list opens at once.
    if (f_cheered->IsAny()) return ConnectCheerRankGet(1);
    GoTo(Place::Stands);
    return OpenCheerSetting();
  }
  // A remove button on this board removes nobody by itself; it opens the list, where that can be
  // done.
  if (buttonName == "button_cheer_setting" || CheeredPlayers::GetRemoved(buttonName) >= 0) return OpenCheerSetting();
  const auto* rank = f_cheered->GetRank(buttonName);
  if (rank == nullptr || rank->player == nullptr || rank->player->team == nullptr) return;
  OpenList(MakeTask<FriendDetail>(rank->player, FriendDetail::ButtonDispKind::AllHide), CHILD_MENU_USER);
}

void RivalcrestBase::OnChildMenuExited(int32_t childMenuNo) {
  TeamBoard::OnChildMenuExited(childMenuNo);
  if (childMenuNo != CHILD_MENU_CHEER_SETTING) return;
  // CheerSetting has worked on the same f_cheered, so only the redraw and the save are left to do.
  f_cheered->Show(*this, board(), !f_receiveDateFlag);
  SaveRanking();
}

// Cheering

void RivalcrestBase::ConnectCheerRankGet(int32_t page) {
  SetControl(false);
  f_rankingCheerGet = Network::MakeRequest<RankingTopRankGet>(f_ranking->ID, page);
  ConnectServer(f_rankingCheerGet, CallbackMethodConnectEnded::Weak(this, [this, page](bool success, ErrorType, int32_t) {
    // Find comes before the page check, so the ranks of the last page are taken in as well. The
    // chain starts at page 1 and stops when nobody is missing, on an error or after page 4; in
    // each case the stands open with whatever is known by then.
    if (success && f_cheered->Find(f_rankingCheerGet->ranks) && page < CHEER_PAGE_NUM) return ConnectCheerRankGet(page + 1);
    GoTo(Place::Stands);
    SetControl(true);
  }));
}

/// Until the round is over.
void RivalcrestBase::OpenCheerSetting() {
  if (!f_receiveDateFlag) OpenList(MakeTask<CheerSetting>(f_ranking->ID, f_cheered), CHILD_MENU_CHEER_SETTING);
}

void RivalcrestBase::ConnectLeagueSupportRewardSend() {
  SetControl(false);
  f_leagueSupportRewardGet = Network::MakeRequest<LeagueSupportRewardGet>(
      f_ranking->ID, std::vector<LeagueSupportRewardGet::ExpectedResult>{{LeagueSupportRewardInfo::ReawrdType::Many, -1}});
  ConnectServer(f_leagueSupportRewardGet, CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType, int32_t) {
    if (!success) f_leagueSupportRewardGet->TakeBack();
    UpdateTime();
    if (!success) return SetControl(true);
    // Somebody with points returns from the stands to the field; without points the place stays as
    // it is.
    if (f_rankingEntity->lastUpdatedScore > 0) GoTo(Place::Field);
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("RANKING_BATTLE_DIALOG_MAIL_DETAIL", true))), CHILD_MENU_REWARD);
  }));
}

}  // namespace Orvane
