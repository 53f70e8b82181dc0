/*
 * Draws a character's figure into a render texture that exists from construction on, through a
 * camera of its own. The constructors only note what to show; the first update of the load phase
 * adds the camera and starts the figure, later ones wait until it is ready, show it and go on to
 * the run phase, where it may turn. Setters store their value and pass it on if the figure or
 * camera is there already, and Load applies the stored values to a new figure. A change of figure
 * goes back to the load phase but keeps texture, camera and place.
 */
#include "figures/FigureTexturer.h"

#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/Mathf.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"

namespace Orvane {

using engine::Vector3;

namespace {

constexpr int32_t TEXTURE_SIZE = 512, TEXTURE_DEPTH = 16, TEXTURE_ANTI_ALIASING = 8;
constexpr int32_t PLACES = 1024;
/// All stand in a row along z, each out of the others' sight.
constexpr float ROW_X = 1000, FIGURE_Y = 0.3f, PLACE_DEPTH = 50, SIGHT = 10;

std::shared_ptr<engine::RenderTexture> MakeTexture() {
  auto texture =
      std::make_shared<engine::RenderTexture>(TEXTURE_SIZE, TEXTURE_SIZE, TEXTURE_DEPTH, engine::RenderTextureFormat::ARGB32);
  texture->antiAliasing = TEXTURE_ANTI_ALIASING;
  return texture;
}

/// The place that this world gave last.
struct LastPlace {
  int32_t index = 0;
};

}  // namespace

FigureTexturer::FigureTexturer(int32_t characterID, Define::Rarity rarity, float drawingAreaSize)
    : f_renderTexture(MakeTexture()), f_drawingAreaSize(drawingAreaSize) {
  SetCharacter(Data::GetCharacterInfo(characterID), rarity);
}
FigureTexturer::FigureTexturer(const CharacterEntity& characterEntity, float drawingAreaSize)
    : FigureTexturer(characterEntity.ID(), characterEntity.rarity(), drawingAreaSize) {}

void FigureTexturer::SetCharacter(const CharacterInfo* characterInfo, Define::Rarity rarity) {
  // Without data nothing is changed: a new texturer stays without a figure, and after Change() the
  // former character is loaded again.
  if (characterInfo == nullptr) return;
  f_characterID = characterInfo->ID;
  f_figureInfo = characterInfo->figureInfo;
  f_fieldPosition = characterInfo->fieldPosition;
  f_captain = characterInfo->captain;
  f_attribute = characterInfo->attribute;
  // None takes the rarity that the character has in the master data.
  f_rarity = rarity == Define::Rarity::None ? static_cast<Define::Rarity>(characterInfo->rarity) : rarity;
}

void FigureTexturer::ChangeFigure(int32_t characterID, Define::Rarity rarity) {
  if (characterID != f_characterID || rarity != f_rarity) Change(Data::GetCharacterInfo(characterID), rarity);
}
void FigureTexturer::ChangeFigure(const CharacterEntity& characterEntity) {
  if (characterEntity.ID() != f_characterID) Change(Data::GetCharacterInfo(characterEntity.ID()), characterEntity.rarity());
}
void FigureTexturer::Change(const CharacterInfo* characterInfo, Define::Rarity rarity) {
  if (f_characterFigure != nullptr) f_characterFigure->Exit();
  f_characterFigure = nullptr;
  SetCharacter(characterInfo, rarity);
  // OnUpdate calls Load while the phase time is 0, so the new figure is started there and not
  // here.
  SetPhase(PHASE_LOAD, true);
}

void FigureTexturer::OnAwake() {
  SetName("CaptureFigure");
  int32_t& last = ProgramState<LastPlace>().index;
  // Counts from 1 to 1023 and then on from 0, so the 1025th texturer of a world gets the place of
  // the first.
  f_index = last = (last + 1) % PLACES;
}

void FigureTexturer::Exit() {
  // The camera lets go of the texture first, so that it is not left with one that has been
  // released.
  if (f_camera != nullptr) f_camera->SetRenderTexture(nullptr);
  f_renderTexture->Release();
  Task::Exit();
}

void FigureTexturer::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) {
    if (GetPhaseTime() == 0) return Load();
    // Without figure info Load makes no figure, and the phase stays at loading.
    if (f_characterFigure == nullptr || !f_characterFigure->IsReady()) return;
    f_characterFigure->Show();
    return SetPhase(PHASE_RUN, true);
  }
  if (!f_rotationEnabled) return;
  float y = f_figureRotation.y + f_rotationSpeed;
  // One correction is enough from an angle within 0 to 360 and for speeds up to a full turn:
  // 359.75 + 0.5 gives 360.25, which becomes 0.25.
  if (y > 360) y -= 360;
  if (y < 0) y += 360;
  SetFigureRotation({f_figureRotation.x, y, f_figureRotation.z});
}

void FigureTexturer::Load() {
  if (f_camera == nullptr) AddCamera();
  if (f_figureInfo == nullptr) return;
  f_characterFigure = AddTask(MakeTask<CharacterFigure>());
  f_characterFigure->SetData(f_figureInfo, CharacterFigure::PoseCategory::Default, f_poseNo);
  f_characterFigure->SetFieldPosition(f_fieldPosition);
  f_characterFigure->SetCaptain(f_captain);
  f_characterFigure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Default);
  f_characterFigure->SetAttribute(f_attribute);
  f_characterFigure->SetRarity(f_rarity);
  // The new figure has none of what was set earlier. The last call also fits the camera's height
  // to the width of this figure.
  PlaceFigure();
  SetPedestalShown(f_pedestalShowned);
  SetFigureRotation(f_figureRotation);
  SetCameraRotation(f_cameraRotation);
}

void FigureTexturer::AddCamera() {
  f_camera = graphic()->Add2DCamera(nullptr, true, this);
  f_camera->ClearRenderLayer();
  f_camera->AddRenderLayer(Define::RENDER_LAYER_CHARACTER);
  f_camera->SetOrthographicSize(f_drawingAreaSize);
  f_camera->SetRenderingPath(Camera::RenderingPath::Forward);
  f_camera->SetClearFlag(Camera::ClearFlags::SolidColor);
  f_camera->SetBackGroundColor({0, 0, 0, 0});
  // The size is half the visible height, so the lower edge is at 0: with 6 the picture shows 0 to
  // 12.
  f_camera->SetPosition({ROW_X, f_drawingAreaSize, PLACE_DEPTH * static_cast<float>(f_index)});
  // Camera and figure share x and z, so it has to see behind itself too. At place 2 it stands at z
  // 100 and, unrotated, sees 90 to 110; the neighbours are at 50 and 150.
  f_camera->SetNearClipPlane(-SIGHT);
  f_camera->SetFarClipPlane(SIGHT);
  f_camera->SetRenderTexture(f_renderTexture);
}

void FigureTexturer::PlaceFigure() {
  if (f_characterFigure != nullptr) f_characterFigure->SetPosition({ROW_X, FIGURE_Y, PLACE_DEPTH * static_cast<float>(f_index)});
}
void FigureTexturer::SetPedestalShown(bool shown) {
  f_pedestalShowned = shown;
  if (f_characterFigure == nullptr) return;
  shown ? f_characterFigure->ShowPedestal() : f_characterFigure->HidePedestal();
}
void FigureTexturer::SetPose(int32_t poseNo) {
  f_poseNo = poseNo;
  if (f_characterFigure != nullptr) f_characterFigure->SetPose(CharacterFigure::PoseCategory::Default, poseNo);
}
void FigureTexturer::SetFigureRotation(const Vector3& rotation) {
  f_figureRotation = rotation;
  // The half turn is added only on the way to the figure. If it were stored, each tick of OnUpdate
  // would add it again.
  if (f_characterFigure != nullptr) f_characterFigure->SetRotation({rotation.x, rotation.y + 180, rotation.z});
}
void FigureTexturer::SetCameraRotation(const Vector3& rotation) {
  f_cameraRotation = rotation;
  if (f_camera == nullptr) return;
  f_camera->SetRotation(rotation);
  UpdateCameraPosition();
}
void FigureTexturer::SetDrawingAreaSize(float drawingAreaSize) {
  f_drawingAreaSize = std::max(drawingAreaSize, 1.0f);
  if (f_camera == nullptr) return;
  f_camera->SetOrthographicSize(f_drawingAreaSize);
  UpdateCameraPosition();
  PlaceFigure();
}
/// The lower edge of the picture stays at the figure's feet; who looks down stands lower.
void FigureTexturer::UpdateCameraPosition() {
  if (f_figureInfo == nullptr || f_figureInfo->sizeInfo == nullptr) return;
  const Vector3& position = f_camera->GetPosition();
  const float width = static_cast<float>(f_figureInfo->sizeInfo->width) * 0.01f;
  f_camera->SetPosition({position.x, f_drawingAreaSize - width * Mathf::Sin(f_cameraRotation.x), position.z});
}

}  // namespace Orvane
