/*
 * Drives a new player's first run by itself, pressing the buttons such a player would press until
 * home is free. The guide runs as a task beside Main and keeps no progress of its own. On each of
 * its turns it looks at the shared work area and the open screens, and works out the next press
 * from what is there. It ends itself once home accepts the back key.
 */
#include "engine/Device.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Home.h"
#include "screens/startup/Main.h"
#include "screens/title/Title.h"
#include "ui/Footer.h"
#include "ui/Screens.h"

#include <utility>
#include <vector>

using namespace Orvane;

namespace {

/// Does what a new player does until home waits for the next step.
class HomeGuide final : public Task {
 public:
  void OnAwake() override { SetPauseMask(PAUSE_MASK_SYSTEM); }
  void OnUpdate() override {
    constexpr int32_t REST = 30;
    // Acts when the alive time is a multiple of 30, such as 30, 60 and 90, which gives a screen
    // time to answer one press before the next.
    if (GetAliveTime() % REST != 0) return;
    // The title is tapped only once the save data holds a player ID above 0.
    if (Title* title = Screens().title; title != nullptr && title->IsOpened(1) && Work().serverSaveData->playerID > 0)
      title->OnScreenTapped({});
    engine::Device& device = engine::Device::Current();
    device.typed = "Nell";
    constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {
        {"TermsOfServiceConfirmDialog", "button_yes"}, {"LargeOKDialog", "button_ok"}, {"Q7iDLinkConfirmDialog", "button_no"}, {"UserNameInput", "button_user_name"}, {"UserNameInput", "button_ok"}, {"SetupRenderQualityDialog", "button_ok"}, {"ItemGetDialog", "button_ok"}, {"MenuPrefabs/Subs/sub_webview", "button_close"}};
    // The loop runs over a copy, because a decided button may open or close sprites and so change
    // the list itself.
    for (const auto& sprite : std::vector(Work().menuSpriteList))
      for (const auto& [name, button] : ANSWERS)
        // In a window the player says who he is.
        if (sprite != nullptr && sprite->IsShown() && (sprite->GetName() == name || sprite->GetFileName() == name) &&
            !(device.hasKeys && name == "UserNameInput"))
          sprite->SetButtonStatus(ButtonStatus::Decided, button);
    // The card with the new name.
    if (Work().main->GetPhase() == Main::PHASE_INTIAL_SET_UP && Work().footer)
      Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
    if (Screens().home == nullptr) return;
    // While the tutorial flag is unset, nothing is pressed from here on. The guide waits for a
    // diorama that is not busy, then fills in the player and opens the scene in its place.
    if (!Flags().tutorialFinished) {
      if (Screens().diorama == nullptr || Screens().diorama->IsBusy()) return;
      TrialPlayer::KnowTheGame();
      SendGifts();
      return Screens().home->OpenScene(Home::Scene::Diorama, -1, true);
    }
    if (Screens().home->CanBackKeyReaction()) {
      // The first greeting was lost between the lessons.
      Choices().homeCharacterVoiceInfo = Data::GetHomeCharacterInfoList().front()->voiceInfoList.front();
      return Exit();
    }
    Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
  }

 private:
  /// One that has arrived, and one on its way.
  static void SendGifts() {
    auto& gifts = Work().serverSaveData->club->gifts;
    // Both entries must already exist, since they are changed in place. They share ID 1 and differ
    // only in their dates.
    for (const size_t i : {0, 1}) gifts[i].SetID(1);
    gifts[0].postDate = 1;
    gifts[1].postDate = Work().GetUnixTime();
  }
};

}  // namespace

// The saves are put aside before the trial starts. The guide goes straight to the task manager,
// while Main is handed back as the trial's own task.
void BuildHome(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> {
    TaskManager::GetInstance()->Add(MakeTask<HomeGuide>());
    return MakeTask<Main>();
  });
}
