/*
 * Runs the event boards in a loop, with result pages in place of the matches. One trial task
 * serves five events, which differ only in the function that makes the board. It waits for the
 * master data, the formations and the trial player, and shows a board until that exits. Then come
 * the result pages in turn, and after the last of them a new board.
 */
#include "backend/requests/GameEnd.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Teams.h"
#include "match/play/PositionInfoData.h"
#include "player/Item.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "rules/Flags.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/convention/MiniConvention.h"
#include "screens/league/LeagueResult.h"
#include "screens/league/RankingBattle.h"
#include "screens/result/ResultExtras.h"
#include "screens/rivalcrest/RivalcrestQualify.h"
#include "screens/scoreattack/ScoreAttack.h"

using namespace Orvane;
using Network::Connector::GameEnd;

namespace {

/// The board of an event. Of a match that is chosen only the result is shown.
class EventTrial final : public TrialMain {
 public:
  using Maker = engine::Own<EventBoard> (*)();
  explicit EventTrial(Maker make) : f_make(make) {}

  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    // Made on the first update after the master data has loaded, and kept for all later rounds.
    if (f_formations == nullptr) {
      f_formations = AddTask(MakeTask<PositionInfoData>());
      f_formations->Load();
    }
    // Passes in two cases: before the first board exists, and after the current one has exited.
    // While a board is open, nothing below runs.
    if (f_formations->IsLoading() || !f_player.IsReady(*this) || (f_board != nullptr && !f_board->IsExited())) return;
    // Runs once, since f_board is never null again after the first round.
    if (f_board == nullptr) {
      Flags().tutorialFinished = true;
      Work().serverSaveData->SetItemInfoList(Data::GetItemInfoList());
      // More points in the league, and in the score attack.
      for (const int32_t boostID : {360700031, 360700032}) Item::Use(boostID);
      AddBars();
    }
    // Each page stays until its phase time reaches 150, and only then is it closed and the next
    // one asked for.
    if (f_result != nullptr && f_result->GetPhaseTime() < RESULT_TIME) return;
    if (f_result != nullptr) f_result->Close();
    // After a board, page 0 is the league result and page 1 the rivals. Page 2 is null, which
    // leads on to a new board and sets the count back to 0. Before the first board no page is
    // made.
    f_result = f_board == nullptr ? nullptr : MakeResult(f_resultNo++);
    if (f_result != nullptr) {
      AddTask(f_result);
      return;
    }
    f_resultNo = 0;
    f_board = f_make();
    AddTask(f_board);
  }

 private:
  static constexpr int32_t RESULT_TIME = 150;

  /// What the match was worth, and what the rivals say. Null after the last page.
  engine::Own<Menu> MakeResult(int32_t no) {
    if (no == 0) {
      f_gameEnd = Network::MakeRequest<GameEnd>(Work().gameInfo, GameEnd::Earned());
      // The total matches the parts given to the result page: 2295 + 300 + 820 + 465 = 3880.
      f_gameEnd->rankingTotalScore = 3880;
      f_gameEnd->rankingRank = 7;
      return MakeTask<LeagueResult>(LeagueScore{.base = 2295, .goals = 300, .specialMoves = 820, .time = 465}, *f_gameEnd);
    }
    // Only page 1 looks for rivals. Any later number, or a boss stage without an enemy team, ends
    // the pages.
    const StageInfo* rivals = no == 1 ? Data::GetRankingBossStageInfo() : nullptr;
    if (rivals == nullptr || rivals->enemyTeamInfo == nullptr) return nullptr;
    return MakeTask<RivalResult>(*rivals, Define::GameResult::Lose, RivalPower{21400, 14980, 26000});
  }

  void Begin() override {
    AddWorldCamera();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  // Called once for each round and not before the tables are loaded, so the makers may read Data
  // freely.
  const Maker f_make;
  engine::Own<EventBoard> f_board;
  // Held as a member so that the request lives on while the result page made from it is shown.
  engine::Own<GameEnd> f_gameEnd;
  engine::Own<Menu> f_result;
  int32_t f_resultNo = 0;
};

}  // namespace

// The inner lambda picks the first ranking in the table, which must not be empty. It runs only
// when a board is due, long after this function has returned.
void BuildLeague(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    return MakeTask<EventTrial>(
        []() -> engine::Own<EventBoard> { return MakeTask<RankingBattle>(Data::GetRankingInfoList().front()->ID); });
  });
}

void BuildScoreAttack(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    return MakeTask<EventTrial>(
        []() -> engine::Own<EventBoard> { return MakeTask<ScoreAttack>(Data::GetScoreAttackInfoList().front()->ID); });
  });
}

void BuildCrest(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    return MakeTask<EventTrial>(
        []() -> engine::Own<EventBoard> { return MakeTask<RivalcrestQualify1st>(*Data::GetLeagueMatchInfoList().front()); });
  });
}

// Differs from BuildCrest in the board and in taking the last league match of the table, not the
// first.
void BuildCrestSecond(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    return MakeTask<EventTrial>(
        []() -> engine::Own<EventBoard> { return MakeTask<RivalcrestQualify2nd>(*Data::GetLeagueMatchInfoList().back()); });
  });
}

void BuildConvention(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    return MakeTask<EventTrial>([]() -> engine::Own<EventBoard> {
      const auto& rankings = Data::GetRankingInfoList();
      // Searches by each ranking's type and takes the first of type Mini. The result is
      // dereferenced at once, so the table must hold one.
      return MakeTask<MiniConvention>((*std::ranges::find(rankings, Define::RankingType::Mini, [](const RankingInfo* ranking) {
                                        return ranking->type;
                                      }))->ID);
    });
  });
}
