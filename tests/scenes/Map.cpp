/*
 * Opens the map of one area again and again, and writes a win into the save data whenever the map
 * was left for a match. The trial waits for the tables and the trial player, then makes a map and
 * does nothing more until that map exits. The four areas differ only in the ID given to the task.
 */
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/map/Map.h"

using namespace Orvane;

namespace {

/// The map, over and over: a match that is chosen counts as won.
class MapTrial final : public TrialMain {
 public:
  explicit MapTrial(int32_t areaID) : f_areaID(areaID) {}

  void OnUpdate() override {
    TrialMain::OnUpdate();
    // Holds everything back while a map is open. It lets through the first round, which has no map
    // yet, and each round after an exit.
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_map != nullptr && !f_map->IsExited())) return;
    // The recorder, the checker and the bars are set up once and serve all later maps.
    if (f_map == nullptr) {
      AddBars();
      Work().recordManager = std::make_shared<RecordManager>();
      Work().missionChecker = std::make_shared<MissionChecker>();
      Data::LoadGroupOfEventMission({});
      Data::LoadGroupOfProvisionalMission({});
    } else if (f_map->GetExitCode() == Map::EXIT_CODE_GAME) {
      // The stage is the one the map left in the game info. It is marked as cleared, and the
      // stages that it unlocks are opened with the present time as both of their dates.
      const StageInfo& won = *Work().gameInfo->stageInfo();
      StageEntity::Find(won)->firstClearDate = Work().GetUnixTime();
      for (const StageInfo* next : won.unlockStageInfoList) {
        StageEntity& entity = *StageEntity::Find(*next);
        entity.releaseDate = entity.unlockDate = Work().GetUnixTime();
      }
      // Set for the next map, which is made just below, and only if the last one was left for a
      // match.
      Choices().stageFirstCleared = true;
    }
    // Only the first map is given the area. Later ones get -1 in its place.
    f_map = MakeTask<Map>(f_map == nullptr ? f_areaID : -1);
    AddTask(f_map);
  }

 protected:
  void Begin() override {
    AddWorldCamera();
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }

 private:
  const int32_t f_areaID;
  TrialPlayer f_player;
  engine::Own<Map> f_map;
};

// The area is a template parameter because the lambda captures nothing and can still use a
// compile-time constant.
template <int32_t areaID>
void BuildArea(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<MapTrial>(areaID); });
}

}  // namespace

void BuildMap(engine::Scene& scene) { BuildArea<280070100>(scene); }
void BuildEvent(engine::Scene& scene) { BuildArea<285010100>(scene); }
void BuildTeamEvent(engine::Scene& scene) { BuildArea<282010100>(scene); }
void BuildStrongEnemy(engine::Scene& scene) { BuildArea<550000100>(scene); }
