#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/play/CharacterStatus.h"
#include "match/play/Game.h"
#include "match/play/GameInfo.h"
#include "match/play/PositionInfoData.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "scenes/Menus.h"

#include <cstdio>

using namespace Orvane;

namespace {

/// A whole match between two computers. The score goes to the console.
class MatchMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (!f_positions) {
      Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
      f_positions = AddTask(MakeTask<PositionInfoData>());
      return f_positions->Load();
    }
    if (f_positions->IsLoading() || Work().game) return;
    if (!f_began) {
      Work().serverSaveData->EndLoad();
      CharacterStatus::totalParamAutoCalculated = true;
    } else {
      const auto score = [](GameTeam team) { return Match().side(team).points.score(); };
      std::printf("%d : %d\n", score(GameTeam::Left), score(GameTeam::Right));
    }
    f_began = true;
    Work().gameInfo = std::make_shared<GameInfo>(290000101, Define::DifficultyLevel::Lv1);
    // A story would wait for the player for ever.
    Work().gameInfo->stageInfo()->category = StageCategory::DayOfWeek;
    WorkArea::SetGamePlayMode(GamePlayMode::AutoPlayOn);
    Work().game = AddTask(MakeTask<Game>());
  }

 private:
  void Begin() override {
    Data::CreateInstance();
    Data::SetOwner(this);
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    Camera* camera = graphic()->Add3DCamera();
    for (const int32_t layer : {Define::RENDER_LAYER_3D, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER, Define::RENDER_LAYER_BG,
                                Define::RENDER_LAYER_GROUND}) {
      camera->AddRenderLayer(layer);
    }
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({127, 196, 236});
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
    Work().effect = AddTask(MakeTask<Effect>());
    Work().localSaveData->systemSetting.playMode = GamePlayMode::AutoPlayOn;
  }

  engine::Ref<PositionInfoData> f_positions;
  bool f_began = false;
};

}  // namespace

void BuildMatch(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<MatchMain>(); });
}
