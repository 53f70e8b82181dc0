#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/missions/MissionMenu.h"

using namespace Orvane;

namespace {

/// The missions of a new player who has won a match.
class MissionsMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    if (!f_menu) {
      Work().recordManager = std::make_shared<RecordManager>();
      Work().missionChecker = std::make_shared<MissionChecker>();
      const GameInfo game(290000101, Define::DifficultyLevel::Lv1);
      Work().recordManager->RecordScoreUpdated(game, GameShootType::Normal, false);
      Work().recordManager->RecordGameFinished(game, 1, 0, false);
    }
    f_menu = MakeTask<MissionMenu>();
    AddTask(f_menu);
  }

 private:
  void Begin() override {
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Own<MissionMenu> f_menu;
};

}  // namespace

void BuildMissions(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<MissionsMain>(); });
}
