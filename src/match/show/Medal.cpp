/*
 * Shows a character's medal on the pitch and keeps its look right while its resources are still on
 * the way. SetData starts the loading phase, OnUpdate runs Load on each tick of that phase, and
 * Load first requests, then waits, then fills the model, the balloon and the cursor. The medal's
 * visibility and colours asked for in the meantime are held in fields, and Load applies them once
 * the model has its data. Positions and rotations go straight to the model, which exists from
 * OnAwake on.
 */
#include "match/show/Medal.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "match/hud/Balloons.h"
#include "match/play/Match.h"

namespace Orvane {

using engine::Vector3;

namespace {

constexpr const char* MEDAL_PREFAB_NAME = "ModelPrefabs/Players/Medals/medal_00";
constexpr const char* SELECTED_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_arrow_3";
constexpr const char* PASS_GUIDE_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_pass_combo";
constexpr const char* DRIBBLE_GUIDE_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_dribble_mode";
constexpr const char* MAIN_TEXTURE_PROPERTY_NAME = "_MainTex";
constexpr const char* TEXTURE_MAIN = "Textures/Players/Medals/medal_00";
constexpr const char* MEDAL_PARTS_NAME = "medal";
constexpr const char* SEAL_PARTS_NAME = "seal";

}  // namespace

void Medal::OnAwake() {
  SetName("Medal");
  f_model = graphic()->AddModel(this);
  f_model->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
  f_model->Hide();
  f_selectedEffect = graphic()->AddSprite(this);
  f_selectedEffect->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
  f_selectedEffect->Hide();
}

// A null result is allowed here: Load then leaves out the seal and its scaling.
void Medal::SetData(int32_t ID) {
  f_characterInfo = Data::GetCharacterInfo(ID);
  f_loading = true;
  SetPhase(PHASE_LOAD);
}

void Medal::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) Load();
}

void Medal::Load() {
  const bool hasSeal = f_characterInfo != nullptr && f_characterInfo->figureInfo != nullptr;
  // One arm of the conditional is a temporary, so the result is one too, and the const reference
  // keeps it alive until Load returns.
  const std::string& seal = hasSeal ? f_characterInfo->figureInfo->GetSealTextureName(Define::TextureSize::X256) : std::string();
  // The first tick of the phase only places the requests and returns; the waiting check below is
  // reached from the next tick on.
  if (GetPhaseTime() == 0) {
    resourceLoader()->LoadRsPrefab(MedalBalloon::PrefabNames(), this);
    // The guides only lie ready for the match.
    resourceLoader()->LoadRsPrefab({MEDAL_PREFAB_NAME, SELECTED_EFFECT_PREFAB_NAME, PASS_GUIDE_EFFECT_PREFAB_NAME,
                                    DRIBBLE_GUIDE_EFFECT_PREFAB_NAME}, this);
    resourceLoader()->LoadRsTexture(TEXTURE_MAIN, this);
    if (!seal.empty()) resourceLoader()->LoadRsTexture(seal, this);
    return;
  }
  if (resourceLoader()->IsLoading(this)) return;
  f_balloon = AddTask(MakeTask<MedalBalloon>());
  // Has to be cleared before UpdateColor below, which returns at once while this flag is set.
  f_loading = false;
  f_model->SetData(MEDAL_PREFAB_NAME);
  f_model->SetName("Medal");
  if (hasSeal) {
    // The cast makes this a floating-point division: a figure one and a half times the default
    // width, with a medalScale of 1, gives 1.5 rather than 1.
    const float scale =
        static_cast<float>(f_characterInfo->figureInfo->sizeInfo->width) / Define::MEDAL_WIDTH_DEFAULT * Match().rules.medalScale;
    f_model->SetScale({scale, scale, scale});
  }
  f_model->SetMaterialPropertyOfTexture(MAIN_TEXTURE_PROPERTY_NAME, TEXTURE_MAIN, 0, MEDAL_PARTS_NAME);
  if (!seal.empty()) f_model->SetMaterialPropertyOfTexture(MAIN_TEXTURE_PROPERTY_NAME, seal, 0, SEAL_PARTS_NAME);
  // Makes up for a Show or Hide that came during loading.
  f_model->SetShown(f_shown);
  UpdateColor();

  f_selectedEffect->SetData(SELECTED_EFFECT_PREFAB_NAME);
  f_selectedEffect->SetName("SelectedEffect");
  for (const char* part : {"pass", "dribble"}) f_selectedEffect->Hide(part);
  f_selectedEffect->Hook(f_model->sceneObject());
  f_selectedEffect->SetPosition({0, 1, 0});
  f_selectedEffect->SetRotation({});
  f_selectedEffect->SetScale({1, 1, 1});
  f_selectedEffect->SetDrawPriority(Define::DRAW_PRIORITY_GAME_MEDAL_SELECT);
  f_selectedEffect->Hide();
  SetPhase(PHASE_IDLE);
}

void Medal::SetPosition(const Vector3& position) {
  f_model->SetPosition(position);
  // The balloon is made at the end of loading, so there may be none yet.
  if (f_balloon != nullptr) f_balloon->SetPosition(position);
}
const Vector3& Medal::GetPosition() const { return f_model->GetPosition(); }
void Medal::SetPositionOffset(const Vector3& offset) { f_model->SetPositionOffset(offset); }
const Vector3& Medal::GetPositionOffset() const { return f_model->GetPositionOffset(); }
void Medal::SetRotation(const Vector3& rotation) { f_model->SetRotation(rotation); }

void Medal::SetTeamColor(const Color& teamColor) {
  f_teamColor = teamColor;
  UpdateColor();
}
void Medal::SetColor(const Color& color) {
  f_color = color;
  UpdateColor();
}
void Medal::UpdateColor() {
  // Without a loaded model there are no parts to colour. The setters have stored their colours by
  // then, and Load calls this again.
  if (f_loading || f_model->GetFileName().empty()) return;
  // Only the body takes the side's colour. With f_color white it shows f_teamColor as it is and
  // the seal stays untinted; a darker f_color dims both.
  f_model->SetColor(f_color.ToMuitiply(f_teamColor), MEDAL_PARTS_NAME);
  f_model->SetColor(f_color, SEAL_PARTS_NAME);
}

void Medal::Show() {
  f_shown = true;
  // While loading, only the wish is noted, so that a model without data is not shown.
  if (f_loading) return;
  f_model->Show();
  UpdateSelectedEffect();
}
// f_selectedEffectShown is left alone, so a selected medal has its cursor back with the next Show.
void Medal::Hide() {
  f_shown = false;
  f_model->Hide();
  if (f_balloon != nullptr) f_balloon->Close();
  f_selectedEffect->Hide();
}
bool Medal::IsShown() const { return f_model->IsShown(); }
void Medal::Select(bool selected) {
  f_selectedEffectShown = selected;
  UpdateSelectedEffect();
}
// Asks the model itself whether it is shown, so this has to run after the model's own Show.
void Medal::UpdateSelectedEffect() { f_selectedEffect->SetShown(f_selectedEffectShown && IsShown()); }

}  // namespace Orvane
