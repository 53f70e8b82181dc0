#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/play/Ball.h"
#include "match/play/Field.h"
#include "match/play/ZqDynamicWorld.h"
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector3;

namespace {

/// The ball on the pitch of a match: it runs to where the ground is touched.
class PitchScreen final : public TrialScreen {
 public:
  PitchScreen() : TrialScreen("MenuPrefabs/Trials/pitch", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    Camera* camera = graphic()->Add3DCamera();
    for (const int32_t layer : {Define::RENDER_LAYER_BG, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_GROUND}) camera->AddRenderLayer(layer);
    camera->SetFieldOfView(42);
    camera->SetPosition({0, 112, -82});
    camera->LookAt({0, 0, -6});
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({127, 196, 236});
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_field == nullptr) {
      f_field = AddTask(MakeTask<Field>());
      f_ball = AddTask(MakeTask<Ball>(Ball::Type::Normal));
      f_field->SetData(230000001);
      f_ball->SetData(1);
    }
    if (f_field->IsLoading() || f_ball->IsLoading()) return;
    if (!f_field->GetDynamicWorld()->IsEnabled()) {
      f_field->AddFieldObject(f_ball);
      f_field->GetDynamicWorld()->Enable();
      f_ball->SetPosition(0, f_ball->GetRadius(), 0);
      f_ball->SetMode(Ball::Mode::Roll);
    }
    const TouchPanel* panel = input()->touchPanel();
    if (panel->GetTouchStatus() != TouchPanel::TouchStatus::Began) return;
    const Vector3 touched = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
    const Vector3 way = f_field->TouchPointToGroundTouchPosition({touched.x, touched.y}) - f_ball->GetPosition();
    f_ball->GetRigidBody()->SetForce({way.x * 2, 0, way.z * 2});
  }

 private:
  engine::Ref<Field> f_field;
  engine::Ref<Ball> f_ball;
};

class PitchMain final : public TrialMain {
  void Begin() override {
    Data::CreateInstance();
    Data::SetOwner(this);
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    AddTask(MakeTask<PitchScreen>());
  }
};

}  // namespace

void BuildPitch(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<PitchMain>(); });
}
