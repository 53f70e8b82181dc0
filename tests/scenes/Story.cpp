/*
 * Plays one fixed story over and over: when it has ended, the callback tells the player to exit,
 * and OnUpdate makes a new one once Screens().storyPlayer is null.
 */
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "script/story/StoryPlayer.h"
#include "ui/Screens.h"

using namespace Orvane;

namespace {

/// A short story, over and over.
class StoryTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    // f_begun keeps the story from starting before Begin has asked for the master data, when
    // IsLoading may not yet hold it back.
    if (!f_begun || Data::IsLoading() || Screens().storyPlayer != nullptr) return;
    Screens().storyPlayer = AddTask(
        MakeTask<StoryPlayer>(std::deque{STORY}, StoryPlayer::CallbackMethodPlayEnded([] { Screens().storyPlayer->Exit(); })));
  }

 protected:
  void Begin() override {
    TrialMain::Begin();
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
    f_begun = true;
  }

 private:
  static constexpr int32_t STORY = 229900010;

  bool f_begun = false;
};

}  // namespace

void BuildStory(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, [] { return engine::Own<Task>(MakeTask<StoryTrial>()); });
}
