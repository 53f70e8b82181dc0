/*
 * Shows the levels of a score attack and opens the detail of the one chosen. The constructor puts
 * the entity into the work area and its info into the choices, and the other methods build on that
 * entity. Opening a level takes several steps: ChooseLevel notes it in f_chosenLevel and starts
 * loading the boss team, OnUpdate waits for the data, and OpenLevel takes the level out again and
 * makes the detail. The ranking behind the board is the one the player has joined, or else that of
 * Lv1.
 */
#include "screens/scoreattack/ScoreAttack.h"

#include "backend/requests/NetworkManager.h"
#include "backend/requests/RankingRequests.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "screens/league/RankingBoard.h"
#include "screens/league/RankingRewardDisp.h"
#include "screens/scoreattack/ScoreAttackDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using namespace Network::Connector;
using Level = Define::ScoreAttackDifficultyLevel;

namespace {

constexpr const char *BOARD = "MenuPrefabs/Subs/sub_score_attack_board_ver2",
                     *BACKGROUND = "MenuPrefabs/Subs/sub_score_attack_background";
constexpr std::string_view BUTTON_BATTLE = "button_battle_";

}  // namespace

ScoreAttack::ScoreAttack(int32_t scoreAttackID) : EventBoard(BOARD, BACKGROUND, true) {
  auto& entity = Work().serverSaveData->scoreAttackDictionary[scoreAttackID];
  if (entity == nullptr) entity = std::make_shared<ScoreAttackEntity>(scoreAttackID);
  // The dictionary, the work area and this screen share one entity, so a level joined through any
  // of them shows up here.
  f_scoreAttackEntity = Work().scoreAttackEntity = entity;
  Choices().scoreAttackInfo = entity->info();
}
ScoreAttack::~ScoreAttack() = default;

void ScoreAttack::OnAwake() {
  EventBoard::OnAwake();
  SetName("ScoreAttack");
  SetPlayGuide(Define::URLType::PlayGuide_TimeAttack);
}

/// The first level stands for all as long as the player has entered none.
engine::Own<RankingReadyUp> ScoreAttack::MakeReadyUp() {
  return Network::MakeRequest<RankingReadyUp>(f_scoreAttackEntity->participatedRankingID,
                                              f_scoreAttackEntity->info()->rankingIDs[Level::Lv1]);
}

std::shared_ptr<Ranking> ScoreAttack::FindRanking() {
  // Keeps the joined ID even when the ranking falls back to Lv1. SetBoard marks the joined level
  // by it, and OnChildMenuExited compares it later.
  f_shownRankingID = f_scoreAttackEntity->participatedRankingID;
  const auto joined = Ranking::Find(f_shownRankingID);
  return joined != nullptr ? joined : Ranking::Find(f_scoreAttackEntity->info()->rankingIDs[Level::Lv1]);
}

int32_t ScoreAttack::soundSetID() const { return f_scoreAttackEntity->info()->soundSetID; }

int32_t ScoreAttack::TakeScene() {
  return EventBoard::TakeScene(*f_scoreAttackEntity, *f_scoreAttackEntity->info(), f_receiveDateFlag);
}

// The board

void ScoreAttack::SetBoard() {
  const ScoreAttackInfo& info = *f_scoreAttackEntity->info();
  const auto& rank = f_rankingReadyUp->rank;
  board().SetText(FormatText("{0:#,0}", f_rankingReadyUp->totalScore), {"text_value_total_score", "total_score"});
  board().SetText(FormatText("{0:#,0}", rank ? rank->score : 0), {"text_value_best_score", "best_score"});
  for (int32_t i = 0; i < std::ssize(info.rankingIDs); ++i) {
    const auto level = static_cast<Level>(i);
    // The buttons count from 0 as the levels do, and OnButtonDecidedEnd reads the same number back
    // out of the name.
    const std::string button = std::string(BUTTON_BATTLE) + ToText(i);
    const int32_t min = info.teamPowerMin[level];
    // Magnifications are kept in hundredths: 150 shows as ×1.5.
    board().SetText(FormatText("×{0:f1}", static_cast<float>(info.scoreMagnifications[level]) / 100), {"text_point", button});
    // A minimum of 12000 shows as 12,000+, and 0 as a dash.
    board().SetText(min > 0 ? FormatText("{0:#,0}+", min) : std::string("-"), {"text_team_power", button});
    board().SetText(Data::GetText("SCORE_ATTACK_CHALLENGE_NOW", true), {"text_message", button});
    board().SetShown(info.rankingIDs[level] == f_shownRankingID, {"joined", button});
  }
}

void ScoreAttack::UpdateBoard() {
  for (int32_t i = 0; i < +Level::Num; ++i) board().SetShown(!f_receiveDateFlag, std::string(BUTTON_BATTLE) + ToText(i));
  board().SetShown(f_receiveDateFlag, "button_center");
}

// The levels

void ScoreAttack::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  EventBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() > 0 || f_receiveDateFlag || !buttonName.starts_with(BUTTON_BATTLE)) return;
  ChooseLevel(engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_BATTLE.size())).value_or(-1));
}

void ScoreAttack::OnReturned(int32_t) { ChooseLevel(Choices().scoreAttackLevel); }

void ScoreAttack::ChooseLevel(int32_t level) {
  const int32_t* rankingID = f_scoreAttackEntity->info()->rankingIDs.At(static_cast<Level>(level));
  // A level without a ranking is ignored, and so is a second choice while the first is still
  // loading.
  if (rankingID == nullptr || f_chosenLevel != -1) return;
  SetControl(false);
  f_chosenLevel = level;
  const auto* entity = Work().serverSaveData->rankingDictionary.Find(*rankingID);
  // bossWonCount goes into the load as well; a ranking without an entry in the save data counts as
  // 0.
  Data::LoadGroupOfRankingBossTeam(*rankingID, entity == nullptr ? 0 : (*entity)->bossWonCount.value());
}

void ScoreAttack::OnUpdate() {
  EventBoard::OnUpdate();
  // The level opens on the first update that finds the loading finished, not in the call that
  // chose it.
  if (f_chosenLevel != -1 && !Data::IsLoading()) OpenLevel();
}

void ScoreAttack::OpenLevel() {
  // Cleared before anything else, so that the next update does not open the level again and a new
  // choice is possible if this one fails.
  const int32_t level = std::exchange(f_chosenLevel, -1);
  const auto ranking = Ranking::Find(f_scoreAttackEntity->info()->rankingIDs[static_cast<Level>(level)]);
  const StageInfo* stage = Data::GetRankingBossStageInfo();
  // ChooseLevel has taken control away, so it has to be given back when there is nothing to open.
  if (ranking == nullptr || stage == nullptr || stage->enemyTeamInfo == nullptr) return SetControl(true);
  OpenDetail(MakeTask<ScoreAttackDetail>(f_scoreAttackEntity, level, ranking, *stage, GetTicketPosition()));
}

// The ID noted by FindRanking tells whether another level was joined while the child menu was
// open; if so, the ready-up runs again.
void ScoreAttack::OnChildMenuExited(int32_t childMenuNo) {
  EventBoard::OnChildMenuExited(childMenuNo);
  // Another level has other places and points.
  if (!IsExited() && f_scoreAttackEntity->participatedRankingID != f_shownRankingID) ConnectRankingReadyUp();
}

// The lists, by level

engine::Own<SubScreen> ScoreAttack::MakeRanking() { return MakeTask<RankingBoard>(f_ranking->ID, f_scoreAttackEntity->info()); }
// Like the ranking list, this one starts from f_ranking, so it shows the joined level or else Lv1.
engine::Own<SubScreen> ScoreAttack::MakeRewards() { return MakeTask<RankingRewardDisp>(f_ranking, f_scoreAttackEntity->info()); }

}  // namespace Orvane
