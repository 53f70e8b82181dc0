#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/growth/CharacterStrengthening.h"

using namespace Orvane;

namespace {

/// A new player's first character, and the training plans that he begins with. The second has reached his highest level.
class GrowthMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    const auto first = Work().serverSaveData->characterDictionary.begin();
    if (!f_menu) {
      Work().missionChecker = std::make_shared<MissionChecker>();
      CharacterEntity& second = *(*std::next(first)).second;
      second.SetExp(second.maxExp());
    }
    f_menu = MakeTask<CharacterStrengthening>((*first).second->ID());
    AddTask(f_menu);
  }

 private:
  void Begin() override {
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Own<CharacterStrengthening> f_menu;
};

}  // namespace

void BuildGrowth(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<GrowthMain>(); });
}
