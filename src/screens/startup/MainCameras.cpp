/*
 * Sets up what the screens are drawn with. CreateCamera makes the five cameras, gives four of them
 * their render layers and files them all in Work().cameras; CreateBaseSet adds the blur and fade
 * tasks and three transparent covers. OnAwake calls the first; the second follows from LoadData,
 * or from LowStorage when the start found too little space. The order matters, because BlurBase
 * takes over the blur camera.
 */
#include "assets/Resource.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/SystemConfig.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/CameraEffects.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "player/LocalSaveData.h"
#include "screens/startup/Main.h"
#include "ui/BlurBase.h"
#include "ui/FadeBase.h"
#include "ui/MenuSprite.h"
#include "ui/TapEffect.h"

namespace Orvane {

// Five cameras draw everything. A screen chooses among them by the layer of its sprites.

Camera* Main::CreateCamera3D(std::string_view cameraName, int32_t depth) {
  Camera* camera = graphic()->Add3DCamera();
  camera->SetName(cameraName);
  camera->SetDefaultSetting(Camera::TargetMode::Target3D, false);
  // Clearing the depth alone leaves standing what cameras before this one have drawn, so their
  // pictures add up. The pitch camera replaces this with a solid colour.
  camera->SetClearFlag(Camera::ClearFlags::Depth);
  // Begins without a layer, so the camera shows only what CreateCamera() adds to it afterwards.
  camera->ClearRenderLayer();
  camera->SetBackGroundColor(Color::black());
  camera->SetDepth(static_cast<float>(depth));
  camera->SetRenderingPath(Camera::RenderingPath::Forward);
  return camera;
}

Camera* Main::CreateCamera2D(std::string_view cameraName, int32_t depth, engine::SceneObject* cameraObject) {
  Camera* camera = graphic()->AddUICamera(cameraObject);
  camera->SetName(cameraName);
  camera->SetDefaultSetting(Camera::TargetMode::Target2D, false);
  camera->SetClearFlag(Camera::ClearFlags::Depth);
  camera->ClearRenderLayer();
  camera->SetBackGroundColor(Color::black());
  camera->SetDepth(static_cast<float>(depth));
  const engine::Vector2& resolution = systemConfig()->display.resolution;
  // Only the flat cameras are fitted to the configured resolution; CreateCamera3D() has no such
  // step.
  display()->Adjust(camera, resolution.x, resolution.y);
  return camera;
}

void Main::CreateCamera() {
  const auto draw = [](Camera* camera, std::initializer_list<int32_t> renderLayers) {
    for (const int32_t layer : renderLayers) camera->AddRenderLayer(layer);
  };
  const auto smooth = [](Camera* camera) {
    camera->AddEffect<AntialiasingCameraEffect>()->SetVolume(0.25f);
    if (!Work().localSaveData->systemSetting.camera.enabledAntialiasing) camera->DisableEffect(Camera::EffectType::Antialiasing);
  };
  auto& cameras = Work().cameras;

  Camera* pitch = CreateCamera3D("Camera(3D)", Define::CAMERA_DEPTH_OBJECT);
  draw(pitch, {Define::RENDER_LAYER_3D, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_CHARACTER, Define::RENDER_LAYER_BG,
               Define::RENDER_LAYER_GROUND, Define::RENDER_LAYER_CHARACTER_FOCUS});
  pitch->SetPosition({0, 16, -20});
  pitch->SetRotation({30, 0, 0});
  pitch->SetFieldOfView(40);
  pitch->SetClearFlag(Camera::ClearFlags::SolidColor);
  pitch->SetBackGroundColor({127, 196, 236});  // the sky
  // Depth of field is added by its class, because its focus object has to be made along with it.
  // That is why it is missing from the first list below but stands in the second, whose five
  // effects all start switched off.
  pitch->AddEffect<DepthOfFieldCameraEffect>()->CreateFocusObject();
  for (const auto effect :
       {Camera::EffectType::Bloom, Camera::EffectType::Blend, Camera::EffectType::MonoTone, Camera::EffectType::TiltShift})
    pitch->AddEffect(effect);
  for (const auto effect : {Camera::EffectType::DepthOfField, Camera::EffectType::Bloom, Camera::EffectType::Blend,
                            Camera::EffectType::MonoTone, Camera::EffectType::TiltShift})
    pitch->DisableEffect(effect);
  smooth(pitch);
  cameras[Define::CAMERA_OBJECT] = pitch;

  Camera* screens =
      CreateCamera2D("Camera(SubScreen)", Define::CAMERA_DEPTH_SUBSCREEN, graphic()->GetMenuCamera()->sceneObject());
  draw(screens,
       {Define::RENDER_LAYER_UI, Define::RENDER_LAYER_SUBSCREEN, Define::RENDER_LAYER_FOOTER, Define::RENDER_LAYER_HEADER});
  screens->AddEffect(Camera::EffectType::Capture);
  screens->DisableEffect(Camera::EffectType::Capture);
  // Of the five cameras this is the one that hears, and the one that the touch panels are tied to.
  screens->EnableAudioListener();
  for (const auto& panel : input()->touchPanels) panel->SetTargetCamera(screens->GetEngineCamera());
  cameras[Define::CAMERA_UI] = screens;

  // Gets no render layer, unlike the other four. It stays hidden with its effect switched off, and
  // CreateBaseSet() hands it to BlurBase.
  Camera* blur = CreateCamera2D("Camera(Blur)", Define::CAMERA_DEPTH_SUBSCREEN_BASE);
  blur->AddEffect(Camera::EffectType::Blur);
  blur->DisableEffect(Camera::EffectType::Blur);
  blur->Hide();
  cameras[Define::CAMERA_BLUR] = blur;

  Camera* front = CreateCamera2D("Camera(Front)", Define::CAMERA_DEPTH_FRONT_SUBSCREEN);
  // The wipe from OnAwake() lies on RENDER_LAYER_TRANSITION, so it is this camera that shows it,
  // as it does the dialogs.
  draw(front, {Define::RENDER_LAYER_FRONT_SUBSCREEN, Define::RENDER_LAYER_DIALOG, Define::RENDER_LAYER_DIALOG_ON_DIALOG,
               Define::RENDER_LAYER_SCRIPT, Define::RENDER_LAYER_LETTER_BOX, Define::RENDER_LAYER_TRANSITION,
               Define::RENDER_LAYER_NETWORK, Define::RENDER_LAYER_DEBUG, Define::RENDER_LAYER_DEBUG_WINDOW});
  cameras[Define::CAMERA_FRONT] = front;

  Camera* figures = CreateCamera3D("Camera(Figure3D)", Define::CAMERA_DEPTH_FIGURE_VIEW);
  draw(figures, {Define::RENDER_LAYER_FIGUREVIEW});
  figures->SetPosition({0, 0, -55});
  figures->SetFieldOfView(25);
  smooth(figures);
  // Hidden from the start, so nothing on the figure layer is seen until somebody shows this
  // camera.
  figures->Hide();
  cameras[Define::CAMERA_FIGURE_VIEW] = figures;
}

void Main::CreateBaseSet() {
  constexpr std::string_view RAYCAST = "MenuPrefabs/Subs/sub_common_raycast";
  Work().blurBase = AddTask(MakeTask<BlurBase>(Work().cameras[Define::CAMERA_BLUR]));
  Work().fadeBase = AddTask(MakeTask<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 0, false));
  // Loaded here although Boot() has asked the loader for it too, so that the covers below do not
  // depend on how far the loader has come.
  resource()->LoadRsPrefab(RAYCAST, this);
  const auto addCover = [&](int32_t renderLayer, int32_t drawPriority) {
    MenuSprite* cover = graphic()->AddMenuSprite(this);
    cover->SetData(RAYCAST);
    cover->SetRenderLayer(renderLayer);
    cover->SetDrawPriority(drawPriority);
    cover->SetAlpha(0);
    return cover;
  };
  Work().baseMenuSprite = addCover(Define::RENDER_LAYER_UI, 0);
  Work().overMenuSprite = addCover(Define::RENDER_LAYER_NETWORK, 0);
  Work().halfMenuSprite = addCover(Define::RENDER_LAYER_SUBSCREEN, 1999);
  // Only baseMenuSprite is left in place from the start. Whoever needs one of these two has to
  // show it and mark it as existing again.
  for (MenuSprite* hidden : {Work().overMenuSprite.get(), Work().halfMenuSprite.get()}) {
    hidden->Hide();
    hidden->SetExisted(false);
  }
}

}  // namespace Orvane
