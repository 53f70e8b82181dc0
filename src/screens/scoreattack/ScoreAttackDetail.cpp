/*
 * Shows one level of a score attack before its match and leads the player into it. SetMatch fills
 * the panel with the team, the power limits and the score factor. Play checks the player's team
 * and tickets, then either goes on to the tickets, when this level is already joined, or asks
 * first and joins through the server. Nearly every decision compares participatedRankingID of the
 * shared ScoreAttackEntity with the ranking of this level, where -1 means that no level is joined
 * yet.
 */
#include "screens/scoreattack/ScoreAttackDetail.h"

#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/stage/Opponents.h"
#include "ui/Dialog.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using LeagueProgress::PlayError;
using Network::Connector::RankingParticipation;

namespace {
constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_score_attack_stage_detail_ver2";
}  // namespace

ScoreAttackDetail::ScoreAttackDetail(std::shared_ptr<ScoreAttackEntity> scoreAttack, int32_t level, std::shared_ptr<Ranking> ranking, const StageInfo& stage,
                                     const engine::Vector3& ticketPosition)
    : RankingStageDetail(std::move(ranking), stage, ticketPosition, LAYOUT), f_scoreAttackEntity(std::move(scoreAttack)), f_level(level) {}
ScoreAttackDetail::~ScoreAttackDetail() = default;

void ScoreAttackDetail::OnAwake() {
  RankingStageDetail::OnAwake();
  SetName("ScoreAttackDetail");
}

// Leaves the level and the ranking ID in Choices, which outlives this screen.
void ScoreAttackDetail::SelectStage() {
  RankingStageDetail::SelectStage();
  Choices().scoreAttackLevel = f_level;
  Choices().homeSelectScoreAttackID = f_ranking->ID;
}

// The panel

void ScoreAttackDetail::SetMatch() {
  PrepareTurn();
  const ScoreAttackInfo& info = *f_scoreAttackEntity->info();
  // f_level counts from zero, since it is the index into the limits and magnifications of the
  // info. Only the text keys add one to it.
  const auto level = static_cast<Define::ScoreAttackDifficultyLevel>(f_level);
  f_panel->SetText(f_stage.enemyTeamInfo->name, "text_stage_detail");
  SetTeamPower(info.teamPowerMin[level], info.teamPowerMax[level], "SCORE_ATTACK");
  // The cast to float keeps the fraction: a magnification of 150 gives 1.5, where a division of
  // integers would give 1.
  f_panel->SetText(
      FormatText(Data::GetText("SCORE_ATTACK_MAGNIFICATION", true), static_cast<float>(info.scoreMagnifications[level]) / 100),
      {"text_point", "texts"});
  SetPicture(*f_panel, "Textures/Fields/field_" + ToText(Work().gameInfo->fieldID), "texture_field");
  SetOpponents();
  Opponents::ShowTeam(*this, *f_panel, *f_stage.enemyTeamInfo, *f_opponents);
}

void ScoreAttackDetail::OnOpen(int32_t groupNo) {
  RankingStageDetail::OnOpen(groupNo);
  if (groupNo == 0) SetPlayButton();
}

void ScoreAttackDetail::OnDestroy() {
  RankingStageDetail::OnDestroy();
  // The footer is shared with other screens, so the message has to be taken off it here. It may
  // also be gone already, hence the test.
  if (Footer* footer = Work().footer) footer->HideButton(Footer::Button::Play, "message");
}

// The way to the match

bool ScoreAttackDetail::IsJoined() const { return f_scoreAttackEntity->participatedRankingID == f_ranking->ID; }

// Tickets are counted on the ranking the player has joined, whichever level is being looked at.
// Without such an entity the base class decides.
RankingEntity* ScoreAttackDetail::GetTicketOwner() const {
  const auto* joined = Work().serverSaveData->rankingDictionary.Find(f_scoreAttackEntity->participatedRankingID);
  return joined != nullptr ? joined->get() : RankingStageDetail::GetTicketOwner();
}

/// It tells of a change of the level.
void ScoreAttackDetail::SetPlayButton() {
  Footer& footer = *Work().footer;
  // True just when another level is joined. With none joined, or with this one, the message stays
  // hidden.
  const bool changes = f_scoreAttackEntity->participatedRankingID != -1 && !IsJoined();
  changes ? footer.ShowButton(Footer::Button::Play, "message") : footer.HideButton(Footer::Button::Play, "message");
  // The key ends in the level as players count it: f_level 1 asks for
  // SCORE_ATTACK_CHANGE_BUTTON_LV2.
  if (changes)
    footer.SetButtonLabel(Footer::Button::Play, Data::GetText("SCORE_ATTACK_CHANGE_BUTTON_LV" + ToText(f_level + 1), true), 0,
                          "text_message");
}

PlayError ScoreAttackDetail::CheckError() const {
  const ScoreAttackInfo& info = *f_scoreAttackEntity->info();
  const auto level = static_cast<Define::ScoreAttackDifficultyLevel>(f_level);
  const int32_t teamNo = f_team.teamNo();
  const int32_t power = LeagueProgress::CalcTeamPower(f_ranking->ID, f_stage, teamNo, true);
  const PlayError error = LeagueProgress::CheckTeam(*Work().serverSaveData->teamDictionary[teamNo], power,
                                                    info.teamPowerMin[level], info.teamPowerMax[level]);
  // A fault of the team is reported before a lack of tickets, so the player hears of one reason at
  // a time.
  if (error != PlayError::None) return error;
  RankingEntity* tickets = GetTicketOwner();
  // Without an owner of tickets there is nothing to count, and that does not stop the match.
  return tickets != nullptr && tickets->GetStamina(true) < 1 ? PlayError::ShortageTicket : PlayError::None;
}

void ScoreAttackDetail::Play() {
  const PlayError error = CheckError();
  if (error != PlayError::None) return Refuse(error, "SCORE_ATTACK");
  // Only a level that is not joined yet goes on to the question below. Its wording depends on
  // whether this is the first level or a change from another.
  if (IsJoined()) return ChooseTickets();
  const bool first = f_scoreAttackEntity->participatedRankingID == -1;
  const std::string question =
      Data::GetText((first ? "SCORE_ATTACK_PARTICIPATED_LV" : "SCORE_ATTACK_CHANGE_LV") + ToText(f_level + 1), true);
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(question)), CHILD_MENU_QUESTION);
  f_yesNoDialog->SetOpenSound(Define::SE::Alarm);
}

void ScoreAttackDetail::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo != CHILD_MENU_QUESTION) return RankingStageDetail::OnChildMenuExited(childMenuNo);
  // Any answer but Yes leaves the screen, and no request is sent.
  f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes ? ConnectRankingParticipation() : SubScreen::Leave(EXIT_CODE_CLOSE);
}

void ScoreAttackDetail::ConnectRankingParticipation() {
  f_rankingParticipation =
      Network::MakeRequest<RankingParticipation>(f_scoreAttackEntity->ID(), f_ranking->ID, RankingParticipation::Type::Normal);
  ConnectServer(f_rankingParticipation, CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) {
    if (!success) return SubScreen::Leave(EXIT_CODE_CLOSE);
    // Joining may have changed which level counts as the player's own, so the message on the
    // button is worked out again before the tickets are chosen.
    SetPlayButton();
    ChooseTickets();
  }));
}

}  // namespace Orvane
