/*
 * Leads one clip from loading to its end as a chain of phases, one step per update. After loading,
 * it may capture the screen with the wipe, then plays, may run an additional effect, and closes
 * with a fade-in or at once. The start callback runs before play and the end callback in Close;
 * both run even when there is no clip to show. The wipe and the music are shared with other
 * screens, so what is changed on them is undone at the end or in OnDestroy.
 */
#include "match/clips/BaseClipDirector.h"

#include "assets/Resource.h"
#include "assets/SoundPlayers.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "match/clips/BaseClipPlayer.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "ui/Wipe.h"

#include <utility>

namespace Orvane {

using Define::ActorType;

BaseClipDirector::BaseClipDirector(int32_t ID, GameTeam team, Figures characterFigureList, Define::Direction direction,
                                   CallbackMethod onStartCallbackMethod, CallbackMethod onEndCallbackMethod)
    : f_ID(ID),
      f_characterFigureList(std::move(characterFigureList)),
      f_direction(direction),
      f_team(team),
      f_onStartCallbackMethod(std::move(onStartCallbackMethod)),
      f_onEndCallbackMethod(std::move(onEndCallbackMethod)) {}

void BaseClipDirector::OnAwake() {
  SetName("BaseClipDirector");
  if (f_captureWipeEnabled) f_wipe = Work().wipe;
  SetPhase(PHASE_LOAD);
}

void BaseClipDirector::OnDestroy() {
  ClearPositionDictionary();
  // Whoever leaves before the clip has ended hears his music all the same.
  if (f_musicMuted) MuteMusic(false);
  GiveWipeBack();
}

void BaseClipDirector::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return _Load();
    case PHASE_CAPTURE: return _Capture();
    case PHASE_PLAY: return _Play();
    case PHASE_FADE_IN: return _FadeIn();
    case PHASE_ADDITIONAL_EFFECT: return _AdditionalEffect();
    default: return;
  }
}

bool BaseClipDirector::IsReady() const { return f_clipPlayer != nullptr && f_clipPlayer->IsReady(); }
int32_t BaseClipDirector::GetTime() const { return f_clipPlayer != nullptr ? f_clipPlayer->GetTime() : 0; }
int32_t BaseClipDirector::GetDuration() const { return f_clipPlayer != nullptr ? f_clipPlayer->GetDuration() : 0; }

void BaseClipDirector::Stop() {
  // Only skips the player. The end callback and the clean-up follow when _Play sees that the
  // player has exited.
  if (f_clipPlayer != nullptr) f_clipPlayer->Skip();
}

void BaseClipDirector::SetAdditionalEffectCallback(CallbackMethod onStart, CallbackMethod onUpdate) {
  f_onStartAdditionalEffectCallbackMethod = std::move(onStart);
  f_onUpdateAdditionalEffectCallbackMethod = std::move(onUpdate);
}

void BaseClipDirector::SetWipeProperty(int32_t renderLayer, int32_t drawPriority) {
  f_wipeRenderLayer = renderLayer;
  f_wipeDrawPriority = drawPriority;
}

// Actors

void BaseClipDirector::SetActorInfos(const BaseClipInfo& clipInfo, int32_t numOfPlayingActors) {
  const auto& rows = clipInfo.clipActorInfoList;
  // The count is clamped to the rows there are: 10 of 8 rows gives 8, and a negative count gives
  // none.
  f_actorInfos.assign(rows.begin(), rows.begin() + std::clamp<ptrdiff_t>(numOfPlayingActors, 0, std::ssize(rows)));
}

// mainFirst decides only which type is cast first. The lists are filled in row order either way.
void BaseClipDirector::CastActors(bool mainFirst) {
  const auto cast = [this](ActorType type) {
    return GetCharacterListThatMatchedCondition(f_actorInfos, f_characterFigureList, f_selectedCharacterFigure, f_team,
                                                f_specialMovePartnerConditionInfo, type);
  };
  Cast main = mainFirst ? cast(ActorType::Main) : Cast(), sub = cast(ActorType::Sub);
  if (!mainFirst) main = cast(ActorType::Main);
  for (Figures* list : {&f_mainCharacterFigureList, &f_subCharacterFigureList, &f_actorCharacterFigureList}) list->clear();
  for (int32_t row = 0; row < std::ssize(f_actorInfos); ++row) {
    // If a row was cast in both types, the main actor comes before the sub actor in the common
    // list.
    for (const auto& [actors, list] : {std::pair{&main, &f_mainCharacterFigureList}, {&sub, &f_subCharacterFigureList}}) {
      const auto actor = actors->find(row);
      if (actor == actors->end()) continue;
      list->emplace_back(actor->second);
      f_actorCharacterFigureList.emplace_back(actor->second);
    }
  }
}

// The way of a clip

void BaseClipDirector::_Load() {
  // The first update prepares the clip; later ones wait until the player is ready. The player has
  // to exist by the time OnLoad returns, or the clip counts as having nothing to show.
  if (GetPhaseTime() == 0) {
    InitClip();
    OnLoad();
    // Nothing to be shown: whoever waits for the clip gets its answer all the same.
    if (f_clipPlayer == nullptr) {
      std::exchange(f_onStartCallbackMethod, {})();
      std::exchange(f_onEndCallbackMethod, {})();
      Exit();
    }
    return;
  }
  if (!IsReady()) return;
  // On this way the start callback waits until the capture is done.
  if (f_captureWipeEnabled && Work().wipe != nullptr) return Capture();
  std::exchange(f_onStartCallbackMethod, {})();
  Play();
}

void BaseClipDirector::Capture() {
  Work().wipe->Blank(Work().cameras[Define::CAMERA_UI]);
  SetPhase(PHASE_CAPTURE);
}

void BaseClipDirector::_Capture() {
  Wipe& wipe = *Work().wipe;
  if (wipe.IsPlaying()) return;
  std::exchange(f_onStartCallbackMethod, {})();
  if (f_bgmVolumeMuteEnabled) MuteMusic(true);
  // Marks the layer and priority as changed, so that GiveWipeBack knows there is something to
  // undo.
  f_wipeTaken = true;
  wipe.SetRenderLayer(f_wipeRenderLayer);
  wipe.SetDrawPriority(f_wipeDrawPriority);
  Play();
}

void BaseClipDirector::Play() {
  OnClipPlayStart();
  f_clipPlayer->Play();
  SetPhase(PHASE_PLAY);
}

void BaseClipDirector::_Play() {
  if (f_clipPlayer == nullptr || f_clipPlayer->IsExited()) {
    if (!f_additionalEffectEnabled) return Close();
    // Let go before FreeUnused, so the director no longer holds the player when unused assets are
    // unloaded.
    f_clipPlayer = nullptr;
    FreeUnused();
    return SetPhase(PHASE_ADDITIONAL_EFFECT);
  }
  if (f_skipEnabled && input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::Began) f_clipPlayer->Skip();
}

void BaseClipDirector::_AdditionalEffect() {
  // The start callback takes the first update of the phase. With an update callback the phase goes
  // on until something else ends it; without one, Close follows on the second update.
  if (GetPhaseTime() == 0) return f_onStartAdditionalEffectCallbackMethod();
  if (f_onUpdateAdditionalEffectCallbackMethod) return f_onUpdateAdditionalEffectCallbackMethod();
  Close();
}

void BaseClipDirector::Close() {
  OnClipPlayEnd();
  // Straight after play the callback can still ask for the clip's time. After an additional effect
  // the player is already gone, and GetTime gives 0.
  std::exchange(f_onEndCallbackMethod, {})();
  f_clipPlayer = nullptr;
  if (f_bgmVolumeMuteEnabled) MuteMusic(false);
  FreeUnused();
  f_captureWipeEnabled && Work().wipe != nullptr ? FadeIn() : Exit();
}

void BaseClipDirector::FreeUnused() const {
  if (f_captureWipeEnabled) Resource::UnloadUnusedAssets();
}

void BaseClipDirector::FadeIn() {
  Work().wipe->FadeIn(Wipe::PlayTime::EvenFast, Wipe::Type::ScreenCapture);
  SetPhase(PHASE_FADE_IN);
}

void BaseClipDirector::_FadeIn() {
  if (Work().wipe->IsPlaying()) return;
  GiveWipeBack();
  Exit();
}

/// It covers other screens as well, and keeps touches from them.
void BaseClipDirector::GiveWipeBack() {
  Wipe* wipe = Work().wipe;
  // Clearing the flag makes this work once, so OnDestroy does nothing more after a finished
  // fade-in.
  if (!std::exchange(f_wipeTaken, false) || wipe == nullptr) return;
  wipe->ResetRenderLayer();
  wipe->ResetDrawPriority();
  wipe->EnableRaycast();
}

// For subclasses

void BaseClipDirector::MuteMusic(bool muted) {
  // Remembered so that OnDestroy can bring the music back when the clip is left early.
  f_musicMuted = muted;
  SOUND::BGM().VOLUME_MUTE_SET(muted ? BGM_VOLUME_MUTE : BGM_VOLUME_DEFAULT, BGM_FADE_TIME);
}

void BaseClipDirector::SetGoalShown(GameTeam team, bool shown) const {
  Field* field = Playing().field;
  if (field == nullptr || (team != GameTeam::Left && team != GameTeam::Right)) return;
  // The sides swap at half-time: Left has the bottom goal in the first half and the top one
  // afterwards, and Right the opposite. Other team values were turned away above.
  const FieldGoal goal = (team == GameTeam::Left) == (f_gameHalf == GameHalf::First) ? FieldGoal::Bottom : FieldGoal::Top;
  shown ? field->ShowGoal(goal) : field->HideGoal(goal);
}

}  // namespace Orvane
