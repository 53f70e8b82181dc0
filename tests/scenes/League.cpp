#include "backend/requests/GameEnd.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "match/play/CharacterStatus.h"
#include "match/play/PositionInfoData.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/league/LeagueResult.h"
#include "screens/league/RankingBattle.h"

using namespace Orvane;
using Network::Connector::GameEnd;

namespace {

/// The board of a league. Of a match that is chosen only the result is shown.
class LeagueTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_formations == nullptr) {
      f_formations = AddTask(MakeTask<PositionInfoData>());
      f_formations->Load();
    }
    if (f_formations->IsLoading() || !f_player.IsReady(*this) || (f_league != nullptr && !f_league->IsExited())) return;
    if (f_league == nullptr) {
      Work().tutorialFinished = true;
      AddBars();
    }
    if (f_league != nullptr && f_result == nullptr) {
      f_gameEnd = Network::MakeRequest<GameEnd>(Work().gameInfo, GameEnd::Earned());
      f_gameEnd->rankingTotalScore = 3880;
      f_gameEnd->rankingRank = 7;
      f_result = MakeTask<LeagueResult>(LeagueScore{.base = 2295, .goals = 300, .specialMoves = 820, .time = 465}, *f_gameEnd);
      AddTask(f_result);
    }
    if (f_result != nullptr && f_result->GetPhaseTime() < RESULT_TIME) return;
    if (f_result != nullptr) std::exchange(f_result, nullptr)->Close();
    f_league = MakeTask<RankingBattle>(Data::GetRankingInfoList().front()->ID);
    AddTask(f_league);
  }

 private:
  static constexpr int32_t RESULT_TIME = 150;

  void Begin() override {
    AddWorldCamera();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  engine::Own<RankingBattle> f_league;
  engine::Own<GameEnd> f_gameEnd;
  engine::Own<LeagueResult> f_result;
};

}  // namespace

void BuildLeague(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LeagueTrial>(); });
}
