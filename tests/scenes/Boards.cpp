/*
 * Opens the power-up board menu with one of every defined character, and opens a new one whenever
 * the last has exited. Everything happens in OnUpdate, which returns early until the data, the
 * player and then the header are ready.
 */
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "player/strength/CharacterStatus.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/home/Header.h"
#include "screens/powerup/PowerUpBoardMenu.h"

using namespace Orvane;

namespace {

/// The power-up boards, over and over.
class BoardsTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    // The missing header marks the first round. Later rounds skip this block, so the characters
    // are granted only once.
    if (Work().header == nullptr) {
      CharacterStatus::totalParamAutoCalculated = true;
      for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
        Reward::Add(RewardRoute::Init, info->ID, 1);
      Work().header = AddTask(MakeTask<Header>());
    }
    // The header was perhaps added just now and loads over several updates, so the menu waits for
    // it.
    if (!Work().header->IsLoaded()) return;
    Work().header->Open();
    // Owned here as well as added as a task, so that IsExited can still be asked once the menu is
    // over.
    f_menu = MakeTask<PowerUpBoardMenu>();
    AddTask(f_menu);
  }

 private:
  void Begin() override {
    AddWorldCamera();
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Own<PowerUpBoardMenu> f_menu;
};

}  // namespace

void BuildBoards(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<BoardsTrial>(); });
}
