/*
 * Shows the stadium screen again and again for a player whose save is changed beforehand. Begin
 * starts loading the master data, OnUpdate then loads the formations and waits for the player, and
 * only after that are fans, trophies and gifts written, since they change entries that must
 * already exist.
 */
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "match/play/PositionInfoData.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/stadium/StadiumBattle.h"

using namespace Orvane;

namespace {

/// The stadiums, for a team with some fans that has just won trophies there.
class StadiumTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_formations == nullptr) {
      f_formations = AddTask(MakeTask<PositionInfoData>());
      f_formations->Load();
    }
    // Holds everything back until formations and player are there and the last screen has exited.
    // f_stadiums is null only before the first screen, so the block below runs once.
    if (f_formations->IsLoading() || !f_player.IsReady(*this) || (f_stadiums != nullptr && !f_stadiums->IsExited())) return;
    if (f_stadiums == nullptr) {
      Flags().tutorialFinished = true;
      AddBars();
      Work().serverSaveData->characterDictionary.begin()->second->numFans = 250;
      // With 90 trophies now and 60 as the old number, 30 have been added. Both are set before
      // StadiumBattle is made.
      Work().serverSaveData->trophyDictionary[TrophyEntity::STADIUM_COMMON_ID]->num = 90;
      Choices().oldTrophyNumber = 60;
      // One of the fans' parcels has arrived, another is on its way.
      auto& gifts = Work().serverSaveData->club->gifts;
      gifts[0].SetID(1);
      gifts[0].postDate = 1;
      gifts[1].SetID(5);
      gifts[1].postDate = Work().GetUnixTime();
    }
    f_stadiums = MakeTask<StadiumBattle>();
    AddTask(f_stadiums);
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
  engine::Own<StadiumBattle> f_stadiums;
};

}  // namespace

void BuildStadium(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<StadiumTrial>(); });
}
