/*
 * Keeps a news window open over a blurred screen. Once master data is loaded and the player is
 * ready, OnUpdate makes an Information task, and makes a new one as soon as the last has exited.
 */
#include "masterdata/Data.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/news/Information.h"
#include "ui/Loading.h"

using namespace Orvane;

namespace {

class NewsMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    // f_news is null before the first window, so the exit check is skipped then.
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_news && !f_news->IsExited())) return;
    f_news = MakeTask<Information>();
    AddTask(f_news);
  }

 private:
  void Begin() override {
    AddBlur();
    Work().loading = AddTask(MakeTask<Loading>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Own<Information> f_news;
};

}  // namespace

void BuildNews(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<NewsMain>(); });
}
