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
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/league/RankingBattle.h"
#include "ui/InformationBar.h"

using namespace Orvane;

namespace {

/// The board of a league, with the rivals in town. A match that is chosen is left out.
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
      Work().badge = AddTask(MakeTask<Badge>());
      Work().header = AddTask(MakeTask<Header>());
      Work().homeFooter = AddTask(MakeTask<HomeFooter>());
      Work().informationBar = AddTask(MakeTask<InformationBar>());
      Work().homeFooter->SelectMainButton(HomeFooter::MainButton::Game);
    }
    f_league = MakeTask<RankingBattle>(Data::GetRankingInfoList().front()->ID);
    AddTask(f_league);
  }

 private:
  void Begin() override {
    AddWorldCamera();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  engine::Own<RankingBattle> f_league;
};

}  // namespace

void BuildLeague(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LeagueTrial>(); });
}
