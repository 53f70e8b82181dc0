/*
 * Shows a character live on two menu sprites by filming its figure into a texture with a camera
 * and a light of its own. Create has to come first, since Begin does nothing without the camera.
 * Begin moves the figure to the focus layer and hands out the texture, Update aims camera and
 * light at the mouth, and End gives the figure its usual layer back and empties the sprites.
 */
#include "match/hud/SpecialMoveCloseUp.h"

#include "engine/Scene.h"
#include "engine/Texture.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Quality.h"
#include "match/core/Ground.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::Vector3;

namespace {

// Camera and light drop their other layers for this one, so a figure gets into the picture only
// while it stands on it.
constexpr int32_t LAYER = Define::RENDER_LAYER_CHARACTER_FOCUS, TEXTURE_SIZE = 512;
/// Degrees beside the way the figure looks, and units from its mouth.
struct View {
  // The height moves the camera against the mouth, heightFocus the point it looks at.
  float rotation, distance, height, heightFocus;
};
// Choosing looks down from 4 above to the mouth itself. Decided stands 4 below the mouth and looks
// at a point 1.5 above it, so it looks up.
constexpr View CHOOSING{40, 35, 4, 0}, DECIDED{20, 22.5f, -4, 1.5f};
constexpr float LIGHT_DISTANCE = 30, LIGHT_HEIGHT = 5, LIGHT_ANGLE_X = 20;
constexpr PartAddress PICTURE{"texture", "figure"};

Vector3 Around(const Vector3& center, float angle, float distance, float height) {
  return Ground::Point(center, angle, distance, center.y + height);
}

}  // namespace

void SpecialMoveCloseUp::Create(Task& owner) {
  using Format = engine::RenderTextureFormat;
  f_camera = Graphic::GetInstance()->Add3DCamera(nullptr, true, &owner);
  f_camera->SetName("Camera(SpecialMoveSelect)");
  f_camera->ClearRenderLayer();
  f_camera->AddRenderLayer(LAYER);
  f_camera->SetClearFlag(Camera::ClearFlags::SolidColor);
  f_camera->SetBackGroundColor({128, 128, 128, 0});
  f_camera->SetFieldOfView(23.5f);
  f_camera->SetNearClipPlane(10);
  const auto [side, samples] = Quality::FinenessOfPicture(TEXTURE_SIZE);
  f_camera->CreateRenderTexture(side, side, samples, 16, Format::ARGB32, engine::RenderTextureReadWrite::Default);
  f_camera->Hide();
  f_faceLight = Graphic::GetInstance()->AddLight(&owner);
  f_faceLight->SetName("FaceLight(SpecialMoveSelect)");
  f_faceLight->SetLightType(Light::LightType::Directional);
  f_faceLight->ClearRenderLayer();
  f_faceLight->AddRenderLayer(LAYER);
  f_faceLight->Hide();
}

void SpecialMoveCloseUp::Begin(Character* character, MenuSprite& bar, MenuSprite& cutin, bool mirrored) {
  // Has to run before f_character and f_sprites are overwritten, or the last figure would stay on
  // the focus layer.
  End();
  if (character == nullptr || character->GetFigure() == nullptr || f_camera == nullptr) return;
  f_character = character;
  f_sprites = {&bar, &cutin};
  f_mirrored = mirrored;
  f_near = false;
  character->GetFigure()->SetRenderLayer(LAYER);
  f_camera->Show();
  f_faceLight->Show();
  for (MenuSprite* sprite : f_sprites)
    sprite->SetTexture(std::shared_ptr<engine::Texture>(f_camera->GetRenderTexture()), PICTURE);
  bar.Show("figure");
}

void SpecialMoveCloseUp::End() {
  if (f_camera) f_camera->Hide();
  if (f_faceLight) f_faceLight->Hide();
  if (f_character) f_character->GetFigure()->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
  f_character = nullptr;
  // Needs the bar in the first slot, which the loop below empties.
  if (f_sprites.front()) f_sprites.front()->Hide("figure");
  for (engine::Ref<MenuSprite>& sprite : f_sprites)
    if (MenuSprite* last = std::exchange(sprite, nullptr)) last->SetTexture("", PICTURE);
}

void SpecialMoveCloseUp::Update() {
  const engine::SceneObject* mouth =
      f_character ? f_character->GetFigure()->GetHookObject(CharacterFigure::HookPoint::Mouth) : nullptr;
  if (mouth == nullptr || f_camera == nullptr) return;
  const Vector3 focus = mouth->position();
  const float angle = f_character->GetRotation().y;
  f_faceLight->SetPosition(Around(f_character->GetPosition(), angle, LIGHT_DISTANCE, LIGHT_HEIGHT));
  f_faceLight->LookAt(focus);
  const View& view = f_near ? DECIDED : CHOOSING;
  // For a figure turned to 90 degrees, the choosing view stands at 130, or at 50 when mirrored.
  f_camera->SetPosition(Around(focus, angle + (f_mirrored ? -view.rotation : view.rotation), view.distance, view.height));
  f_camera->LookAt(focus + Vector3{0, view.heightFocus, 0});
  const Vector3 turned = f_faceLight->GetRotation();
  // Tilts the light 20 degrees beyond the direction to the mouth. This has to follow LookAt, which
  // sets the rotation anew.
  f_faceLight->SetRotation({turned.x + LIGHT_ANGLE_X, turned.y, turned.z});
  if (const Light* sun = Playing().field->GetLight()) ZqStandardSimple::SetLightColorCharacter(*sun, *f_faceLight);
}

}  // namespace Orvane
