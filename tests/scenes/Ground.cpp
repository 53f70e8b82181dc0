/*
 * Shows a stage selection again and again, and between two rounds writes down a victory that was
 * never played. GroundTrial opens one of two screens, depending on f_daily, and waits for it to
 * exit; BuildGround() and BuildDaily() choose which.
 */
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "player/Item.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/training/DailyStageSelect.h"
#include "screens/training/TrainingGround.h"

using namespace Orvane;

namespace {

/// The training ground or the matches of the day, over and over: a match that is chosen counts as won.
class GroundTrial final : public TrialMain {
 public:
  explicit GroundTrial(bool daily) : f_daily(daily) {}

  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_ground != nullptr && !f_ground->IsExited())) return;
    // Null only in the first round, when no stage has been chosen yet.
    if (f_ground == nullptr) {
      Flags().tutorialFinished = true;
      Item::Use(TEAM_PHOTO);
      AddBars();
    } else {
      // The screen that has just exited has to have left the chosen stage in gameInfo.
      const StageInfo& stage = *Work().gameInfo->stageInfo();
      StageEntity::Find(stage)->firstClearDate = Work().GetUnixTime();
      for (const StageInfo* next : stage.unlockStageInfoList) {
        // What the victory unlocks gets both dates at once, before the next screen is made below.
        StageEntity& entity = *StageEntity::Find(*next);
        entity.releaseDate = entity.unlockDate = Work().GetUnixTime();
      }
      Choices().stageFirstCleared = true;
    }
    // Each round makes a new screen, and f_ground keeps it so that later updates can ask whether
    // it has exited.
    if (f_daily) f_ground = MakeTask<DailyStageSelect>();
    else f_ground = MakeTask<TrainingGround>(*Data::GetAreaInfo(GROUND));
    AddTask(f_ground);
  }

 private:
  static constexpr int32_t GROUND = 530000100, TEAM_PHOTO = 360700051;

  void Begin() override {
    AddWorldCamera();
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  const bool f_daily;
  engine::Own<SubScreen> f_ground;
};

}  // namespace

void BuildGround(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<GroundTrial>(false); });
}
void BuildDaily(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<GroundTrial>(true); });
}
