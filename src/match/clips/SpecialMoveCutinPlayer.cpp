/*
 * Films a double of one figure with a camera from the root effect into a square texture, and shows
 * that texture on a banner sprite. The texture ties the steps together: OnAwake makes it,
 * CreateRootEffect gives it to the camera and CreateSubSprite to the banner, and OnCleanUp takes
 * it from both before destroying it. SetData has to run before the parts are created, because it
 * chooses their names and the side. The telop must exist before the banner, on which it is hung.
 */
#include "match/clips/SpecialMoveCutinPlayer.h"

#include "engine/Camera.h"
#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Quality.h"
#include "masterdata/SpecialMoves.h"
#include "match/clips/BaseClipSound.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr int32_t PICTURE_SIZE = 1024, DEPTH_BITS = 16;
constexpr int32_t DRAW_PRIORITY_BANNER = 300, DRAW_PRIORITY_TELOP = 301;
/// Out of sight, until it stands on its place.
constexpr float COPY_HEIGHT = 3000;

}  // namespace

void SpecialMoveCutinPlayer::OnAwake() {
  BaseClipPlayer::OnAwake();
  SetName("SpecialMoveCutinPlayer");
  const auto [side, samples] = Quality::FinenessOfPicture(PICTURE_SIZE);
  f_renderTexture = std::make_shared<engine::RenderTexture>(side, side, DEPTH_BITS, engine::RenderTextureFormat::ARGB32);
  f_renderTexture->antiAliasing = samples;
  f_renderTexture->Create();
}

// Runs from both OnCleanUp and OnDestroy. The exchange empties the member before the texture is
// destroyed, so a second call finds null and does nothing.
void SpecialMoveCutinPlayer::DeleteRenderTexture() {
  if (const auto picture = std::exchange(f_renderTexture, nullptr)) picture->Destroy();
}

void SpecialMoveCutinPlayer::SetData(SpecialMoveClipInfo& specialMoveClipInfo, GameTeam team, const Telop& telop,
                                     CharacterFigure& characterFigure, Define::Direction direction) {
  SetClip(specialMoveClipInfo, telop, direction);
  f_mine = team == Playing().myTeam;
  f_shownLinework = f_disabledMainCamera = false;
  // One word picks all three assets: the own team gets the names ending in "left", the other team
  // those ending in "right".
  const std::string_view side = f_mine ? "left" : "right";
  f_prefabNameRootEffect = std::string("SpritePrefabs/Effects/Games/effect_game_special_cutin_").append(side);
  f_timelineName = std::string("Timelines/Games/Cutins/timeline_game_special_cutin_").append(side);
  f_prefabNameSubSprite = std::string("MenuPrefabs/Effects/effect_game_special_cutin_").append(side);
  f_mainCharacterFigureList.assign(1, &characterFigure);
  // The figure is entered in the list beforehand, since FindVoices asks about the first actor. Of
  // several voices the first is taken; if there is none, SetVoice is not called.
  if (const std::vector<int32_t> voices = FindVoices(); !voices.empty()) SetVoice(voices.front());
}

void SpecialMoveCutinPlayer::CreateRootEffect() {
  BaseClipPlayer::CreateRootEffect();
  if (f_clipRootEffect == nullptr) return;
  const engine::SceneObject* object = f_clipRootEffect->GetGameObject("camera_cutin");
  f_cutinCamera = object != nullptr ? object->GetComponent<engine::Camera>() : nullptr;
  if (f_cutinCamera != nullptr) f_cutinCamera->targetTexture = f_renderTexture;
  f_clipRootEffect->SetRotation({0, f_direction == Define::Direction::TopToBottom ? 180.0f : 0.0f, 0});
}

void SpecialMoveCutinPlayer::CreatePlayCamera() {
  BaseClipPlayer::CreatePlayCamera();
  if (f_camera != nullptr) f_camera->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
}

void SpecialMoveCutinPlayer::CreateLight() {
  const bool turned = Playing().game != nullptr && Playing().game->GetDirectionOfPlayingTeam() == Define::Direction::TopToBottom;
  f_light = graphic()->AddLight(this);
  f_light->SetLightType(Light::LightType::Directional);
  // Cleared first, so that the layer added next is the only one this light is given.
  f_light->ClearRenderLayer();
  f_light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  f_light->SetIntensity(1);
  f_light->SetColor(Color::white());
  // The yaw is 100 degrees for the own side and 80 for the other. Half a turn is added when the
  // playing team goes from top to bottom, which makes 280 or 260; without a game nothing is added.
  f_light->SetRotation({30, (f_mine ? 100.0f : 80.0f) + (turned ? 180.0f : 0.0f), 0});
  f_light->Hide();
}

void SpecialMoveCutinPlayer::CreateEffectTelop() {
  if (f_prefabNameTelopEffect.empty()) return;
  f_effectTelop = graphic()->AddMenuSprite(this);
  f_effectTelop->SetData(f_prefabNameTelopEffect);
  f_effectTelop->SetDrawPriority(DRAW_PRIORITY_TELOP);
  FillTelop(*f_effectTelop);
}

void SpecialMoveCutinPlayer::CreateSubSprite() {
  MenuSprite* banner = graphic()->AddMenuSprite(this);
  banner->SetData(f_prefabNameSubSprite);
  banner->SetDrawPriority(DRAW_PRIORITY_BANNER);
  banner->SetTexture(f_renderTexture, "img");
  if (f_effectTelop != nullptr) f_effectTelop->Hook(banner->GetGameObject("null_special"));
  f_clipSubSprite = banner;
}

/// The match needs all of its figures.
void SpecialMoveCutinPlayer::CreateCopyFigure(Figures& figures, Figures& copies) {
  // The reference writes each copy back into the list, so whoever uses the list afterwards gets
  // the double. Empty places stay empty, which keeps the positions of the others.
  for (engine::Ref<CharacterFigure>& figure : figures) {
    if (figure == nullptr) continue;
    CharacterFigure* copy = CopyFigure(*figure, CharacterFigure::PoseCategory::Game);
    copy->SetPosition({0, COPY_HEIGHT, 0});
    figure = copy;
    copies.emplace_back(copy);
  }
}

void SpecialMoveCutinPlayer::HookCharacters() {
  f_shadowShown = false;
  EachActor(true, [this](int32_t row, Define::ActorType type, int32_t number) {
    if (CharacterFigure* figure = FigureOf(type, number))
      HookCharacter(*figure, type, number, row, Define::RENDER_LAYER_FIGUREVIEW);
  });
}

/// The face stays in the picture, however tall its owner is.
void SpecialMoveCutinPlayer::OnUpdateBeforeRender() {
  if (f_timelinePlayer == nullptr || f_timelinePlayer->IsExited()) return;
  // Set again in every call while the timeline runs, as soon as the figure is ready. Anchor words
  // from the timeline change nothing, because this class ignores them.
  for (CharacterFigure* figure : f_mainCharacterFigureList)
    if (figure != nullptr && figure->IsReady()) figure->SetAnchorPoint(HookPoint::Mouth);
}

void SpecialMoveCutinPlayer::OnPlayTimeline() {
  f_baseClipSound->PlaySE(f_seSound.ID, SPECIAL_MOVE_SOUND_BPM_SPEED);
  f_baseClipSound->PlayVoice(f_voiceSound.ID);
  f_light->Show();
}

void SpecialMoveCutinPlayer::OnCleanUp() {
  f_light->Hide();
  if (f_cutinCamera != nullptr) f_cutinCamera->targetTexture = nullptr;
  // The cast relies on CreateSubSprite, which stores a MenuSprite here.
  if (f_clipSubSprite != nullptr) static_cast<MenuSprite*>(f_clipSubSprite.get())->SetTexture("", "img");
  DeleteRenderTexture();
}

}  // namespace Orvane
