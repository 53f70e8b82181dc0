/*
 * Shows one model in a lit 3D scene under the menu camera. All of it is set up once in Begin, and
 * nothing here runs per frame.
 */
#include "engine/Resources.h"
#include "engine/Template.h"
#include "framework/Define.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "scenes/Menus.h"

using namespace Orvane;

namespace {

class ViewerMain final : public TrialMain {
  void Begin() override {
    Camera* camera = graphic()->Add3DCamera();
    camera->AddRenderLayer(Define::RENDER_LAYER_3D);
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({70, 110, 140});
    camera->SetFieldOfView(20);
    camera->SetPosition({0, 5, -32});
    Light* light = graphic()->AddLight(this);
    light->SetLightType(Light::LightType::Directional);
    light->SetRotation({40, -20, 0});
    // The menu camera clears depth alone, so the colour picture that the 3D camera has drawn stays
    // visible behind it.
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
    const auto viewer = engine::Resources::Get().Load<engine::Template>("ModelPrefabs/Trials/viewer");
    // Without the template the scene keeps its camera, light and background, and no empty stage
    // object is made.
    if (viewer == nullptr) return;
    engine::SceneObject* stage = CreateGameObject("viewer", this);
    // Its face comes first.
    stage->SetLocalEulerAngles({0, 180, 0});
    viewer->Instantiate(stage);
  }
};

}  // namespace

void BuildViewer(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ViewerMain>(); });
}
