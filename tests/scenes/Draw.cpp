#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "player/Reward.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/gacha/ChanceGame.h"
#include "screens/gacha/Gacha.h"
#include "screens/gacha/GachaClip.h"
#include "ui/Screens.h"

using namespace Orvane;

namespace {

constexpr int32_t GACHA_ID = 1100011;

/// The shows of a draw, one after the other: ten characters of all ranks, then a single one.
class DrawMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_clip != nullptr && !f_clip->IsExited())) return;
    const auto count = Define::GachaDrawCount(f_round % 2 == 0 ? 1 : 0);
    const RecordList<GachaEffectInfo>& effects = *Data::GetGachaEffectInfoList(count);
    std::vector<AcquiredCharacterInfo> characters;
    for (int32_t i = 0; i < (count == Define::GachaDrawCount::Single ? 1 : 10); ++i)
      characters.emplace_back(100000100, Define::Rarity(1 + (i + f_round) % 7));
    f_clip = AddTask(MakeTask<GachaClipDirector>(GACHA_ID, characters, nullptr, nullptr,
                                                 effects[static_cast<size_t>(f_round / 2) % effects.size()]->ID));
    ++f_round;
  }

 private:
  void Begin() override {
    LoadMasterData(*this);
    AddWorldCamera();
    Work().cameras[Define::CAMERA_UI] = graphic()->GetCamera(Define::RENDER_LAYER_UI);
    Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  }

  TrialPlayer f_player;
  engine::Ref<GachaClipDirector> f_clip;
  int32_t f_round = 0;
};

/// The wheel, for a player with a few tickets.
class WheelMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_wheel != nullptr && !f_wheel->IsExited())) return;
    if (!f_wheel) Reward::Add(Reward::Route::Debug, Define::ITEM_ID_CHANCE_GAME_TICKET, 3);
    f_wheel = MakeTask<ChanceGame>(ChanceGame::PlayMode::Pay);
    AddTask(f_wheel);
  }

 private:
  void Begin() override { LoadMasterData(*this); }

  TrialPlayer f_player;
  engine::Own<ChanceGame> f_wheel;
};

/// The window in which draws are sold, in steps that bring more and more.
class LadderMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_gacha != nullptr && !f_gacha->IsExited())) return;
    Screens().gacha = f_gacha = AddTask(MakeTask<Gacha>(FIRST_STEP));
  }

 private:
  static constexpr int32_t FIRST_STEP = 1300001;

  void Begin() override {
    LoadMasterData(*this);
    AddWorldCamera();
    Work().cameras[Define::CAMERA_UI] = graphic()->GetCamera(Define::RENDER_LAYER_UI);
    Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  }

  TrialPlayer f_player;
  engine::Ref<Gacha> f_gacha;
};

}  // namespace

void BuildLadder(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LadderMain>(); });
}

void BuildWheel(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<WheelMain>(); });
}
void BuildDraw(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<DrawMain>(); });
}
