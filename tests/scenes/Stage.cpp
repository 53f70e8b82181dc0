/*
 * Opens the detail dialog of one fixed match, and again each time it exits. The first update after
 * the master data has loaded makes a player by hand and asks for the teams of the area; the dialog
 * follows on a later update.
 */
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/PositionInfoData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "screens/stage/StageDetail.h"

using namespace Orvane;

namespace {

/// The detail of a match, again and again.
class StageTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (!f_begun || Data::IsLoading() || (f_detail != nullptr && !f_detail->IsExited())) return;
    // std::exchange gives back the old value, so this block runs once. It returns at the end so
    // that IsLoading is asked again before the first dialog is made.
    if (!std::exchange(f_playerMade, true)) {
      MakePlayer();
      Work().positionInfoData = AddTask(MakeTask<PositionInfoData>());
      Work().positionInfoData->Load();
      StageProgress::Enter(*Data::GetAreaInfo(AREA));
      Data::LoadGroupOfTeam(StageCategory::Normal, AREA);
      return;
    }
    f_detail = MakeTask<StageDetailDialog>(STAGE);
    AddTask(f_detail);
  }

 protected:
  void Begin() override {
    LoadMasterData(*this);
    // A fixed time keeps whatever depends on the clock the same in each run.
    Work().SetUnixTime(1'600'000'000);
    f_begun = true;
  }

 private:
  static void MakePlayer() {
    ServerSaveData& player = *Work().serverSaveData;
    player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    Flags().tutorialFinished = true;
    auto team = std::make_shared<TeamEntity>(0);
    // The test for a full team comes before the character is added, so place never runs past the
    // last seat. Each character goes to both the player and the team, and the first becomes
    // captain.
    for (int32_t place = 0;
         CharacterInfo * character : *Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None)) {
      if (place == Define::TEAM_MEMBER_NUM) break;
      player.AddCharacter(
          std::make_shared<CharacterEntity>(character->ID, CharacterGrowth{}, CharacterEntity::PlayerDataType::Mine));
      team->memberIDs[place++] = character->ID;
    }
    team->captainID = team->memberIDs[0];
    player.teamDictionary.Add(0, team);
  }

  static constexpr int32_t AREA = 280070100, STAGE = 290070101;

  bool f_begun = false, f_playerMade = false;
  engine::Own<StageDetailDialog> f_detail;
};

}  // namespace

void BuildStage(engine::Scene& scene) {
  StartTrial(scene, [] { return engine::Own<Task>(MakeTask<StageTrial>()); });
}
