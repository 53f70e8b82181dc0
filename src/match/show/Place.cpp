/*
 * Loads and shows the model of the surroundings of the pitch. SetData stores the place and enters
 * the loading phase; OnUpdate then requests the prefab, waits for it, hands it to the model and
 * picks the shader that suits the current render quality. The same shader routine is registered as
 * the model's callback, so later changes of the setting take the same path.
 */
#include "match/show/Place.h"

#include "assets/ResourceLoader.h"
#include "engine/Material.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "player/LocalSaveData.h"

namespace Orvane {

// The file is chosen by the fileID of the place, not by its own ID, so places with the same fileID
// use the same model. An unknown place gives an empty name.
std::string Place::GetResourceName(int32_t placeID) {
  const PlaceInfo* info = Data::GetPlaceInfo(placeID);
  return info == nullptr ? std::string() : "ModelPrefabs/Games/Places/place_" + engine::ToText(info->fileID);
}

void Place::OnAwake() {
  SetName("Place");
  f_placeModel = graphic()->AddModel(this);
  f_placeModel->SetName("Place");
  f_placeModel->Hide();
  f_placeModel->SetRenderLayer(Define::RENDER_LAYER_BG);
  f_placeModel->SetRenderQualityChangedCallback(OnRenderQualityChanged);
}

void Place::SetData(int32_t ID) {
  f_ID = ID;
  f_loading = true;
  f_ready = false;
  SetPhase(PHASE_LOAD, true);
}

void Place::OnUpdate() {
  if (GetPhase() != PHASE_LOAD) return;
  const std::string name = GetResourceName(f_ID);
  // With an empty name nothing is requested, and the steps below run without waiting for a first
  // tick to pass. The place counts as ready then too.
  if (GetPhaseTime() == 0 && !name.empty()) return resourceLoader()->LoadRsPrefab(name, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_placeModel->SetData(name);
  // The callback stands for changes of the setting; freshly loaded materials need the present
  // value applied once by hand.
  OnRenderQualityChanged(f_placeModel, Work().localSaveData->config.renderQuality);
  f_loading = false;
  f_ready = true;
  f_placeModel->SetShown(f_shown);
  SetPhase(PHASE_IDLE);
}

void Place::OnRenderQualityChanged(const Model* model, Define::RenderQuality renderQuality) {
  const auto shader = engine::Shader::Find(renderQuality == Define::RenderQuality::Low ? "Custom/Standard/Standard(Simple)"
                                                                                       : "Custom/Standard/Standard(Fast)");
  if (shader == nullptr) return;
  for (const Model::MaterialInfo& info : model->GetMaterialInfoList()) {
    engine::Material& material = *info.material;
    // Other shaders are left as they are. Both shaders chosen above match this prefix themselves,
    // so the quality can be switched back and forth.
    if (material.shader() == nullptr || !material.shader()->name.starts_with("Custom/Standard/Standard")) continue;
    // Read before the shader changes and put back afterwards, so that the material keeps its place
    // in the drawing order whatever queue the new shader brings.
    const int queue = material.renderQueue;
    material.SetShader(shader);
    material.renderQueue = queue;
  }
}

void Place::Show() {
  f_shown = true;
  if (!f_loading) f_placeModel->Show();
}
void Place::Hide() {
  f_shown = false;
  f_placeModel->Hide();
}

void Place::SetPosition(const Vector3& position) { f_placeModel->SetPosition(position); }
const engine::Vector3& Place::GetPosition() const { return f_placeModel->GetPosition(); }
void Place::SetRotation(const Vector3& rotation) { f_placeModel->SetRotation(rotation); }
const engine::Vector3& Place::GetRotation() const { return f_placeModel->GetRotation(); }
void Place::SetColorOfPlace(const Color& color) { f_placeModel->SetColor(color); }
void Place::MoveColorOfPlace(const Color& color, const MoveTiming& timing) { f_placeModel->MoveColor(color, timing); }

}  // namespace Orvane
