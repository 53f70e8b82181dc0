/*
 * Shows how an area opens: a banner that loads, plays once and exits, and a table whose box opens
 * under a telop. MapBackGround goes from loading to idle, to playing when PlayAnimation opens the
 * box, and back to idle once the telop has exited. The box's animation sets the pace, as the
 * numbers it reports start the sound and the telop.
 */
#include "screens/map/AreaOpening.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "screens/map/StageBoard.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view BANNER = "MenuPrefabs/Effects/effect_area_telop_open";
constexpr std::string_view BOX_OPEN = "animation_0", BOX_WAIT = "wait";
/// What the box's animation reports.
constexpr int32_t BOX_SHAKES = 0, BANNER_COMES = 5;
}  // namespace

// The banner

void OpenAreaEffect::OnAwake() {
  SetName("OpenAreaEffect");
  resourceLoader()->LoadRsPrefab(BANNER, this);
}

void OpenAreaEffect::OnUpdate() {
  // The sprite marks the state: null while the prefab loads, set once the banner plays.
  if (f_sprite != nullptr) {
    if (f_sprite->IsAnimating()) return;
    OnPlayed();
    return Exit();
  }
  if (resourceLoader()->IsLoading(this)) return;
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(BANNER);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->PlayAnimation("open");
  SOUND::SE().PLAY(Define::SE::AreaOpenTelop);
}

void UnlockAreaTelop::OnAwake() {
  OpenAreaEffect::OnAwake();
  SetName("UnlockAreaTelop");
}

void UnlockAreaTelop::OnPlayed() {
  // The signal goes two levels up, past the owner; if either level is absent, nobody is told.
  if (const Task* owner = GetParentTask(); owner != nullptr && owner->GetParentTask() != nullptr)
    owner->GetParentTask()->Signal(Define::SIGNAL_AREA_TELOP_EXIT);
}

// The box

void MapBackGround::OnAwake() {
  SetName("MapBackGround");
  resourceLoader()->LoadRsPrefab(StageBoard::BackGroundName(f_areaInfo), this);
  resourceLoader()->LoadRsTexture(StageBoard::BoxTextureName(f_areaInfo), this);
  SetPhase(PHASE_LOAD);
}

void MapBackGround::OnUpdate() {
  if (IsLoading() && !resourceLoader()->IsLoading(this)) {
    f_model = StageBoard::AddBackGround(f_areaInfo, *this);
    f_model->SetRenderLayer(Define::RENDER_LAYER_BG);
    f_model->SetRenderLayer(Define::RENDER_LAYER_OBJECT, true, "transform_object");
    f_model->SetAnimationParamReceivedCallback(
        engine::Delegate<void(int32_t)>::Weak(this, [this](int32_t param) { OnAnimationParam(param); }));
    return SetPhase(PHASE_IDLE);
  }
  // The telop is made only when the animation reports BANNER_COMES, so a null one here means it
  // has yet to come, not that it is over.
  if (!IsPlaying() || f_mapTelop == nullptr || !f_mapTelop->IsExited()) return;
  f_mapTelop = nullptr;
  PlayAnimation(AnimationType::Wait);
  SetPhase(PHASE_IDLE);
}

void MapBackGround::PlayAnimation(AnimationType animationType) {
  // A request before the model has loaded is dropped, so callers have to wait until IsLoading is
  // false.
  if (f_model == nullptr) return;
  f_model->PlayAnimation(animationType == AnimationType::Wait ? BOX_WAIT : BOX_OPEN);
  // Its first picture is the closed box.
  if (animationType == AnimationType::BoxClose) f_model->StopAnimation();
  if (animationType == AnimationType::BoxOpen) SetPhase(PHASE_PLAY);
}

void MapBackGround::OnAnimationParam(int32_t param) {
  if (param == BOX_SHAKES) SOUND::SE().PLAY(Define::SE::AreaOpenBoard);
  if (param == BANNER_COMES) f_mapTelop = engine::Own<MapTelop>(AddTask(MakeTask<MapTelop>(MapTelop::Type::AreaOpen)));
}

}  // namespace Orvane
