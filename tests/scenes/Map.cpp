#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "match/play/GameInfo.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "screens/map/Map.h"
#include "screens/map/StageProgress.h"

using namespace Orvane;

namespace {

/// The map, over and over: a match that is chosen counts as won.
class MapTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (!f_begun || Data::IsLoading() || (f_map != nullptr && !f_map->IsExited())) return;
    if (f_map == nullptr) {
      Work().serverSaveData->EndLoad();
      Work().tutorialFinished = true;
      Work().serverSaveData->home = std::make_shared<HomeEntity>();
      AddBars();
    } else if (f_map->GetExitCode() == Map::EXIT_CODE_GAME) {
      StageProgress::FindEntity(*Work().gameInfo->stageInfo())->firstClearDate = Work().GetUnixTime();
    }
    f_map = MakeTask<Map>(f_map == nullptr ? FIRST_AREA : -1);
    AddTask(f_map);
  }

 protected:
  void Begin() override {
    AddWorldCamera();
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
    Work().SetUnixTime(1'700'000'000);
    f_begun = true;
  }

 private:
  static constexpr int32_t FIRST_AREA = 280070100;

  bool f_begun = false;
  engine::Own<Map> f_map;
};

}  // namespace

void BuildMap(engine::Scene& scene) {
  StartTrial(scene, [] { return engine::Own<Task>(MakeTask<MapTrial>()); });
}
