/*
 * Takes one clip through its phases, one OnUpdate at a time: request the files, build the scene
 * hidden, wait, play, fade out, give the figures back and exit. Load starts the requests, and the
 * finished scene rests in PHASE_PLAY_PENDING until Play shows it, hooks the figures and binds the
 * timeline. From there the phases move on by themselves, led by the timeline, the wipe and
 * f_skipped. Several phases use the tick with GetPhaseTime() 0 to start something and the later
 * ticks to wait for it. A clip without a timeline or a wipe still passes through all of them to
 * its end.
 */
#include "match/clips/BaseClipPlayer.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Camera.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/DepthOfFieldCameraEffect.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"
#include "match/clips/BaseClipSound.h"
#include "player/LocalSaveData.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr float FAR_CLIP_PLANE = 4000, SKIP_FADE_TIME = 0.1f;
// The plane has the same number as the default f_wipeDrawPriority of BaseClipDirector.
constexpr int32_t DRAW_PRIORITY_TELOP = 301, DRAW_PRIORITY_PLANE = 1600;

}  // namespace

void BaseClipPlayer::OnAwake() {
  SetName("BaseClipPlayer");
  // Added under Work().main and not under this task, so that noises can go on after the clip has
  // exited.
  f_baseClipSound = AddTask(MakeTask<BaseClipSound>(), Work().main);
}

void BaseClipPlayer::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return _Load();
    case PHASE_PLAY_START: return _PlayStart();
    case PHASE_FADE_IN: return _FadeIn();
    case PHASE_PLAY: return _Play();
    case PHASE_FADE_OUT: return _FadeOut();
    case PHASE_CLEAN_UP: return _CleanUp();
    // PHASE_IDLE and PHASE_PLAY_PENDING have nothing to do here; they wait for Load and Play.
    default: return;
  }
}

/// However early it ends, the figures go back before anything that they hang on.
void BaseClipPlayer::Exit() {
  if (IsExited()) return;
  if (f_timelinePlayer != nullptr) f_timelinePlayer->Release({});
  // _CleanUp clears this flag after its own return of the figures, so a clip that ran to its end
  // does not return them twice.
  if (f_charactersHooked) ReturnCharacters();
  f_charactersHooked = false;
  ShowMainCamera(true);
  if (f_baseClipSound != nullptr) f_baseClipSound->ExitWhenSoundStops();
  Task::Exit();
}

// Building

void BaseClipPlayer::_Load() {
  const auto ready = [](const Figures& figures) {
    return std::ranges::all_of(figures, [](const CharacterFigure* figure) { return figure == nullptr || figure->IsReady(); });
  };
  // The first tick sends out all requests; from the next one on this polls until the files and the
  // copied figures are ready.
  if (GetPhaseTime() == 0) {
    for (const std::string& name : {f_prefabNameRootEffect, f_prefabNameTelopEffect, f_prefabNameSubSprite})
      if (!name.empty()) resourceLoader()->LoadRsPrefab(name, this);
    if (!f_timelineName.empty()) resourceLoader()->LoadRsTimelineClip(f_timelineName, this);
    if (!f_textureNameTelopEffect.empty()) resourceLoader()->LoadRsTexture(f_textureNameTelopEffect, this);
    resourceLoader()->LoadRsPrefab({PREFAB_NAME_EFFECT_LINEWORK, PREFAB_NAME_PLANE_SPRITE}, this);
    // The names of prefabs, timeline and texture have been read by now, but those of the sounds
    // are read on the next line, so a subclass can still set them in OnLoad.
    OnLoad();
    f_baseClipSound->Load(f_seSound.name, f_voiceSound.name);
    CreateCopyFigure(f_mainCharacterFigureList, f_copyMainCharacterFigureList);
    CreateCopyFigure(f_subCharacterFigureList, f_copySubCharacterFigureList);
    return;
  }
  // An empty place among the copies counts as ready, or it would hold up the clip forever.
  if (!ready(f_copyMainCharacterFigureList) || !ready(f_copySubCharacterFigureList) || resourceLoader()->IsLoading(this)) return;
  OnLoaded();
  CreateTimelinePlayer();
  // The root effect comes before the camera, which is looked up among its parts. The other way
  // round the clip would get no camera of its own.
  CreateRootEffect();
  CreatePlayCamera();
  CreateEffectTelop();
  CreateEffectLinework();
  CreatePlaneSprite();
  CreateSubSprite();
  if (f_clipRootEffect != nullptr) f_clipRootEffect->Hide();
  SetPhase(PHASE_PLAY_PENDING);
}

// Without a name or a loaded timeline f_timelinePlayer stays null, and _Play then moves on to the
// fade at its first tick.
void BaseClipPlayer::CreateTimelinePlayer() {
  if (f_timelineName.empty() || resource()->GetRsTimelineClip(f_timelineName) == nullptr) return;
  f_timelinePlayer = AddTask(MakeTask<GameTimelinePlayer>());
  GameTimelinePlayer& player = *f_timelinePlayer;
  player.SetData(f_timelineName);
  // SetPlayMode only stores its value, so it has to be called before loading is done.
  player.SetPlayMode(f_playMode);
  // The hooks are called by their virtual names, so that subclasses answer.
  const auto to = [this]<class Result, class... Args>(Result (BaseClipPlayer::*hook)(Args...)) {
    return engine::Delegate<Result(Args...)>::Weak(this, [this, hook](Args... args) { return (this->*hook)(args...); });
  };
  player.SetSoundEvent(to(&BaseClipPlayer::OnPlaySound));
  player.SetAnimationEvent(to(&BaseClipPlayer::OnPlayAnimation));
  player.SetParamEvent(to(&BaseClipPlayer::OnReceiveParam));
  player.SetLoopStartEvent(to(&BaseClipPlayer::OnLoopStart));
  player.SetLoopingEvent(to(&BaseClipPlayer::OnLooping));
  player.SetLoopEndEvent(to(&BaseClipPlayer::OnLoopEnd));
  player.SetSkipEvent(to(&BaseClipPlayer::OnSkipPoint));
  player.SetCharacterFigureAnchorEvent(to(&BaseClipPlayer::OnSetCharacterFigureAnchor));
  // A label that belongs to no figure is ignored, here and in the two events below.
  player.SetCharacterFigureAnimationEvent([this](Label label, CharacterFigure::PoseCategory poseCategory, int32_t poseNo) {
    if (CharacterFigure* figure = ConvertLabelToCharacterFigure(label)) figure->SetPose(poseCategory, poseNo);
  });
  player.SetCharacterFigureRimLightEvent([this](Label label, const CharacterFigure::RimLight& rimLight) {
    if (CharacterFigure* figure = ConvertLabelToCharacterFigure(label)) figure->SetRimLightParam(rimLight);
  });
  player.SetCharacterFigureColorEvent([this](Label label, const Color& color) {
    if (CharacterFigure* figure = ConvertLabelToCharacterFigure(label)) figure->SetColor(color);
  });
}

void BaseClipPlayer::CreateRootEffect() {
  if (f_prefabNameRootEffect.empty()) return;
  f_clipRootEffect = graphic()->AddModel(this);
  f_clipRootEffect->SetData(f_prefabNameRootEffect);
  f_clipRootEffect->ResetRenderLayer();
}

void BaseClipPlayer::CreatePlayCamera() {
  f_playCameraObject = f_clipRootEffect != nullptr ? f_clipRootEffect->GetGameObject("camera") : nullptr;
  if (f_playCameraObject == nullptr) return;
  Camera* camera = graphic()->Add3DCamera(f_playCameraObject, false, this);
  camera->SetName("camera");
  camera->SetFarClipPlane(FAR_CLIP_PLANE);
  camera->GetEngineCamera()->leastAspect = engine::Camera::PHONE_ASPECT;
  camera->AddRenderLayer(Define::RENDER_LAYER_GROUND);
  CreateCameraEffect(*camera);
  Work().SetRenderQuality(Work().localSaveData->config.renderQuality, camera);
  // Without it, whoever fills the screen has torn edges; four samples a pixel would take twice the time of the whole picture.
  if (auto* smoothing = camera->GetEffect<AntialiasingCameraEffect>(); smoothing != nullptr && Quality::IsSparing())
    smoothing->SetEnabled(smoothing->evenSparing = true);
  f_camera = camera;
}

void BaseClipPlayer::CreateCameraEffect(Camera& camera) {
  const LocalSaveData& settings = *Work().localSaveData;
  // The lens is left out if the player has turned visual effects off, or if the root effect has a
  // part named null_dof.
  if (settings.config.visualEffectEnabled && f_clipRootEffect != nullptr &&
      f_clipRootEffect->GetGameObject("null_dof") == nullptr) {
    auto* lens = camera.AddEffect<DepthOfFieldCameraEffect>();
    lens->focalSize = 1;
    lens->aperture = 0.5f;
    lens->maxBlurSize = 2;
    lens->objectFocus = FindFirstHook();
  }
  if (settings.systemSetting.camera.enabledBloom) camera.AddEffect<BloomCameraEffect>();
  if (settings.systemSetting.camera.enabledAntialiasing) camera.AddEffect<AntialiasingCameraEffect>()->edgeThreshold = 0.25f;
}

// Tries null_player_0, then null_enemy_0, and answers null if neither exists. The root effect must
// exist; CreateCameraEffect checks that before it calls.
engine::SceneObject* BaseClipPlayer::FindFirstHook() const {
  engine::SceneObject* hook = f_clipRootEffect->GetGameObject(std::string(CHARACTER_HOOK_NAME_PLAYER) + "0");
  return hook != nullptr ? hook : f_clipRootEffect->GetGameObject(std::string(CHARACTER_HOOK_NAME_ENEMY) + "0");
}

// The sprites made here stay hidden until Play shows them together with the root effect.
MenuSprite* BaseClipPlayer::AddHiddenSprite(std::string_view layout, int32_t drawPriority) {
  MenuSprite* sprite = graphic()->AddMenuSprite(this);
  sprite->SetData(layout);
  sprite->SetDrawPriority(drawPriority);
  sprite->Hide();
  return sprite;
}

void BaseClipPlayer::CreateEffectTelop() {
  if (f_prefabNameTelopEffect.empty()) return;
  f_effectTelop = AddHiddenSprite(f_prefabNameTelopEffect, DRAW_PRIORITY_TELOP);
  f_effectTelop->SetAttachMode(AttachMode::Bottom, AttachScreenSize::Adjust, true);
}
// The first word found in the label wins, in the order top, center, bottom: "telop_c_1" gives
// AttachMode::Center. A label with none of them leaves the banner where it is.
void BaseClipPlayer::AttachTelop(Label label) {
  if (f_effectTelop == nullptr) return;
  for (const auto& [word, mode] :
       {std::pair{"telop_t", AttachMode::Top}, {"telop_c", AttachMode::Center}, {"telop_b", AttachMode::Bottom}})
    if (label.find(word) != std::string::npos) return f_effectTelop->SetAttachMode(mode);
}
void BaseClipPlayer::CreateEffectLinework() {
  if (f_shownLinework) f_effectLinework = AddHiddenSprite(PREFAB_NAME_EFFECT_LINEWORK, 0);
}
void BaseClipPlayer::CreatePlaneSprite() {
  // The plane is made at the end of loading, so SetWipe has to come before that; a wipe set later
  // gets no plane.
  if (f_wipe == nullptr) return;
  f_planeSprite = AddHiddenSprite(PREFAB_NAME_PLANE_SPRITE, DRAW_PRIORITY_PLANE);
  f_planeSprite->SetColor(Color::black());
}

// Playing

void BaseClipPlayer::ShowMainCamera(bool shown) const {
  // With f_disabledMainCamera off this does nothing in either direction, and the camera of the
  // match stays as it is.
  if (Camera* camera = Work().cameras[Define::CAMERA_OBJECT]; f_disabledMainCamera && camera != nullptr)
    shown ? camera->Show() : camera->Hide();
}

void BaseClipPlayer::Play() {
  ShowMainCamera(false);
  if (f_clipRootEffect != nullptr) f_clipRootEffect->Show();
  for (MenuSprite* sprite : {f_planeSprite.get(), f_effectLinework.get(), f_effectTelop.get()})
    if (sprite != nullptr) sprite->Show();
  for (const Figures* copies : {&f_copyMainCharacterFigureList, &f_copySubCharacterFigureList})
    for (CharacterFigure* figure : *copies) figure->Show();
  HookCharacters();
  // From here on Exit has to return the figures if the clip is broken off.
  f_charactersHooked = true;
  if (f_timelinePlayer != nullptr) {
    // Binding comes before Evaluate, which would otherwise find no objects to act on.
    BindObjects();
    f_timelinePlayer->Evaluate();
  }
  SetPhase(PHASE_PLAY_START);
}

// Connects the keys of the timeline with the objects built during loading; sprites that were not
// made are left out. The key "wipe" means the black plane, not f_wipe, which runs its own fades.
void BaseClipPlayer::BindObjects() {
  const auto bind = [this](std::string_view key, engine::SceneObject* object, bool parentLocked = true) {
    f_timelinePlayer->Bind(key, object, parentLocked);
  };
  const auto bindSprite = [&](std::string_view key, const GraphicObject* sprite, bool parentLocked = true) {
    if (sprite != nullptr) bind(key, sprite->GetGameObject(), parentLocked);
  };
  if (Camera* screens = Work().cameras[Define::CAMERA_UI]) bind("camera_2d", screens->GetGameObject(), false);
  if (f_playCameraObject != nullptr) bind("camera_3d", f_playCameraObject);
  bindSprite("wipe", f_planeSprite.get(), false);
  bindSprite("linework", f_effectLinework.get());
  bindSprite("telop", f_effectTelop.get());
  if (f_clipRootEffect != nullptr) {
    for (const char* key : {"transform_camera_0", "transform_camera_1"}) bind(key, f_clipRootEffect->GetGameObject(key));
    bindSprite("prefab_0", f_clipRootEffect.get());
    bind("prefab_2", nullptr);
  }
  bindSprite("prefab_1", f_clipSubSprite.get());
}

void BaseClipPlayer::_PlayStart() {
  // Leaves at least one tick between Play and the start of the timeline.
  if (GetPhaseTime() == 0) return;
  if (f_timelinePlayer != nullptr) {
    if (!f_timelinePlayer->IsReady()) return;
    // The fade-in starts together with the timeline, so the clip is already moving while the cover
    // lifts.
    WipeFadeIn();
    f_timelinePlayer->Play();
    OnPlayTimeline();
  }
  SetPhase(PHASE_FADE_IN);
}

void BaseClipPlayer::_FadeIn() {
  // f_skipped is not looked at here, so a skip during the fade-in takes effect only once the wipe
  // has finished.
  if (GetPhaseTime() > 0 && !IsWipePlaying()) SetPhase(PHASE_PLAY);
}

void BaseClipPlayer::_Play() {
  if (f_timelinePlayer == nullptr || !f_timelinePlayer->IsPlaying() || f_skipped) SetPhase(PHASE_FADE_OUT);
}

// The first tick starts the fade and later ones wait for it. Without a wipe the second tick moves
// on.
void BaseClipPlayer::_FadeOut() {
  if (GetPhaseTime() == 0) {
    StopSkippedSounds();
    WipeFadeOut();
  } else if (!IsWipePlaying()) {
    SetPhase(PHASE_CLEAN_UP);
  }
}

// A clip that ends by itself lets its sounds ring out. The noise of the skip is played directly
// and not through f_baseClipSound, so the Stop after it does not cut it off.
void BaseClipPlayer::StopSkippedSounds() {
  if (!f_skipped) return;
  if (f_playedSkipSE) SOUND::SE().PLAY(Define::SE::MomentMovement);
  f_baseClipSound->Stop(SKIP_FADE_TIME);
}

// The figures go back on the first tick, before the timeline player exits. Later ticks wait until
// it has gone, and only then do OnCleanUp and Exit follow.
void BaseClipPlayer::_CleanUp() {
  if (GetPhaseTime() == 0) {
    if (f_timelinePlayer != nullptr) f_timelinePlayer->Release({});
    ReturnCharacters();
    f_charactersHooked = false;
    if (f_timelinePlayer != nullptr) f_timelinePlayer->Exit();
    return;
  }
  if (f_timelinePlayer != nullptr && !f_timelinePlayer->IsExited()) return;
  OnCleanUp();
  Exit();
}

// The cover between the match and the clip

void BaseClipPlayer::SetWipe(Wipe* wipe) { f_wipe = wipe; }
// No wipe counts as one that has finished, which lets the fading phases go on.
bool BaseClipPlayer::IsWipePlaying() const { return f_wipe != nullptr && f_wipe->IsPlaying(); }
void BaseClipPlayer::WipeFadeIn() {
  if (f_wipe != nullptr) f_wipe->FadeIn(Wipe::PlayTime::Fast, Color::black());
}
void BaseClipPlayer::WipeFadeOut() {
  if (f_wipe != nullptr) f_wipe->FadeOut(Wipe::PlayTime::Fast, Color::black());
}
void BaseClipPlayer::BlankWipe() {
  if (f_wipe != nullptr) f_wipe->Blank(Work().cameras[Define::CAMERA_UI]);
}

// Only noises are passed on here; a subclass that wants a voice from the timeline has to override
// this.
void BaseClipPlayer::OnPlaySound(SoundType soundType, SoundClip soundClip) {
  if (soundType == SoundType::Se && !f_seSound.name.empty()) f_baseClipSound->PlaySE(+soundClip);
}

}  // namespace Orvane
