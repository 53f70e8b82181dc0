/*
 * Plays the loading screens without loading any files for them. Once the master data is there, the
 * trial adds one kind of tips, raises its gauge step by step while it is open, and closes it when
 * the gauge is full. When the reference to it is empty again, the next kind follows.
 */
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/show/GameTips.h"
#include "rules/Flags.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "screens/map/StoryTips.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"

using namespace Orvane;

namespace {

/// Shows one kind of tips after another, as if the game loaded for ten seconds each time.
class LoadingTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    if (f_tips == nullptr) {
      if (!Data::IsLoading()) ShowTips();
      return;
    }
    if (!f_tips->IsOpened()) return;
    constexpr int32_t FILES = 240;
    // Counts one step for each update while the tips are open and stops at 240.
    f_loaded = std::min(f_loaded + 1, FILES);
    f_tips->ShowGauge();
    f_tips->SetMessage("The grass is being cut");
    // Turned to float before the division, which would otherwise drop the fraction. Step 60 of 240
    // gives 25 of 100.
    f_tips->SetGauge(100.0f * static_cast<float>(f_loaded) / FILES, 100);
    f_tips->SetCounter(f_loaded, FILES);
    if (f_loaded == FILES) f_tips->Close();
  }

 protected:
  void Begin() override {
    Flags().tutorialFinished = true;
    Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_TRANSITION, MenuSprite::DRAW_PRIORITY_MAX, true));
    Work().wipe->Blank();
    LoadMasterData(*this);
  }

 private:
  void ShowTips() {
    f_loaded = 0;
    // The count goes up with each showing and the remainder picks the kind, so the sixth showing
    // is of the first kind again.
    switch (f_shown++ % 5) {
      case 0: f_tips = AddTask(MakeTask<StoryTips>(Define::TUTORIAL_1_AREA_ID)); break;
      case 1: f_tips = AddTask(MakeTask<WorldViewTips>()); break;
      case 2: f_tips = AddTask(MakeTask<TrainingTips>()); break;
      case 3: f_tips = AddTask(MakeTask<MaximTips>()); break;
      case 4: f_tips = AddTask(MakeTask<GameTips>()); break;
    }
    Work().tips = f_tips;
  }

  // Tested for null to tell whether a new showing is due, so it must not keep closed tips alive.
  engine::Ref<Tips> f_tips;
  int32_t f_loaded = 0;
  int32_t f_shown = 0;
};

}  // namespace

void BuildLoading(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LoadingTrial>(); });
}
