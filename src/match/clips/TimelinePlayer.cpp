/*
 * Plays one timeline on objects bound to its tracks by name and puts those objects back
 * afterwards. SetData has to come before Bind, because Bind looks the name up among the tracks of
 * the present asset and does nothing without one. Play only sets the phase: the next OnUpdate
 * lends the bound objects to the timeline's own object and starts the director, and later ticks
 * wait for its end, restore the objects and go idle. The bind records tie these steps together, as
 * they keep each object's home until Release. Clips speak to the receiver component, which passes
 * their words to the player's callbacks.
 */
#include "match/clips/TimelinePlayer.h"

#include "assets/Resource.h"
#include "engine/RectTransform.h"
#include "engine/SoundComponents.h"
#include "framework/SystemConfig.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::SceneObject;
using engine::TimelineTrack;

DEFINE_CLASS(PlayableAssetReceiver, engine::Component, "PlayableAssetReceiver")
DEFINE_CLASS(GamePlayableAssetReceiver, PlayableAssetReceiver, "GamePlayableAssetReceiver")

namespace {

/// Layouts place themselves on the screen.
bool IsOfScreen(const SceneObject& object) { return object.GetComponent<engine::RectTransform>() != nullptr; }

}  // namespace

void TimelinePlayer::OnAwake() {
  SetName("TimelinePlayer");
  f_gameObject = CreateGameObject("TimelinePlayer", this);
  f_playableDirector = f_gameObject->AddComponent<engine::TimelineDirector>();
  // The creation is virtual, so a derived player gets its own kind of receiver. It needs
  // f_gameObject, which therefore has to exist first.
  CreatePlayableAssetReceiver()->SetTimelinePlayer(this);
}

PlayableAssetReceiver* TimelinePlayer::CreatePlayableAssetReceiver() {
  return f_gameObject->AddComponent<PlayableAssetReceiver>();
}

void TimelinePlayer::Exit() {
  // The bound objects go home before the task ends. If there is no director yet, Release returns
  // at once.
  Release({});
  Task::Exit();
}

// An empty name takes the timeline away, since the null pointer is then stored as the asset. A
// failed load returns before anything is changed, so the bindings survive it too.
void TimelinePlayer::SetData(std::string_view fileName) {
  std::shared_ptr<engine::TimelineAsset> timeline;
  if (!fileName.empty()) {
    const auto loaded = resource()->GetRsTimelineClip(fileName);
    if (loaded == nullptr) return;
    timeline = loaded->GetTimelineClip();
  }
  // This drops the records without restoring anything, and the saved places go with them.
  f_bindObjectInfos.clear();
  f_playableDirector->asset = std::move(timeline);
}

// A begun tick counts as a whole one: at 30 ticks a second, 1.01 seconds are 30.3 and give 31.
// Before OnAwake the answer is 0.
int32_t TimelinePlayer::GetTime() const {
  return f_playableDirector == nullptr ? 0 : static_cast<int32_t>(std::ceil(f_playableDirector->time() * systemConfig()->fps));
}
int32_t TimelinePlayer::GetDuration() const {
  return f_playableDirector == nullptr ? 0
                                       : static_cast<int32_t>(std::ceil(f_playableDirector->duration() * systemConfig()->fps));
}

// Bindings

std::vector<std::string> TimelinePlayer::GetKeyNames() const {
  // One name per track in track order, so a name shared by two tracks comes twice.
  std::vector<std::string> names;
  if (f_playableDirector->asset == nullptr) return names;
  for (const TimelineTrack& track : f_playableDirector->asset->tracks) names.push_back(track.streamName);
  return names;
}

void TimelinePlayer::Bind(std::string_view keyName, SceneObject* gameObject, bool parentLocked) {
  if (gameObject == nullptr) return Release(keyName);
  if (f_playableDirector->asset == nullptr) return;
  const std::vector<TimelineTrack>& tracks = f_playableDirector->asset->tracks;
  const auto track = std::ranges::find(tracks, keyName, &TimelineTrack::streamName);
  if (track == tracks.end()) return;
  const auto index = static_cast<int32_t>(track - tracks.begin());
  if (track->target == TimelineTrack::Target::Animator) {
    auto* animator = gameObject->GetComponent<engine::Animator>();
    if (animator == nullptr) animator = gameObject->AddComponent<engine::Animator>();
    // Nothing but the timeline leads it from now on.
    animator->SetController(nullptr);
    f_playableDirector->Bind(index, animator);
  } else if (track->target == TimelineTrack::Target::AudioSource) {
    // Unlike the animator, a missing audio source is not added. The object still gets its record
    // below, and so is lent and restored like the others.
    if (auto* source = gameObject->GetComponent<engine::AudioSource>()) f_playableDirector->Bind(index, source);
  }
  auto info = std::ranges::find(f_bindObjectInfos, keyName, &BindObjectInfo::keyName);
  if (info == f_bindObjectInfos.end()) info = f_bindObjectInfos.insert(info, {.keyName = std::string(keyName)});
  info->gameObject = gameObject;
  info->parentLocked = parentLocked;
  // The first look at the timeline moves it already.
  info->Save();
}

void TimelinePlayer::Release(std::string_view keyName) {
  if (f_playableDirector == nullptr || f_playableDirector->asset == nullptr) return;
  const std::vector<TimelineTrack>& tracks = f_playableDirector->asset->tracks;
  // Bind takes the first track of a name, but this clears every track that bears it.
  for (size_t i = 0; i < tracks.size(); ++i)
    if (keyName.empty() || tracks[i].streamName == keyName) f_playableDirector->Bind(static_cast<int32_t>(i), nullptr);
  for (BindObjectInfo& info : f_bindObjectInfos) {
    if (!keyName.empty() && info.keyName != keyName) continue;
    // A layout that has been through a finished play is no longer marked as saved, so it is
    // unbound but not moved.
    if (info.saved) info.Restore();
    info.gameObject = nullptr;
  }
  // The null set above marks the records to drop. Erasing waits until the loop is over, so the
  // loop's iterators stay valid.
  std::erase_if(f_bindObjectInfos, [](const BindObjectInfo& info) { return info.gameObject == nullptr; });
}

// Only the first call stores the place; later ones do nothing until `saved` is cleared. So the
// call in Lend cannot replace the home noted at Bind with a place the timeline has moved the
// object to.
void TimelinePlayer::BindObjectInfo::Save() {
  if (std::exchange(saved, true)) return;
  parent = gameObject->parent();
  position = gameObject->localPosition();
  rotation = gameObject->localRotation();
  scale = gameObject->localScale();
}

void TimelinePlayer::BindObjectInfo::Lend(SceneObject& newParent) {
  if (gameObject == nullptr) return;
  Save();
  // Locked objects and layouts keep their parent and place, but the place has been noted by now,
  // as the timeline may still move them.
  if (parentLocked || IsOfScreen(*gameObject)) return;
  gameObject->SetParent(&newParent, false);
  gameObject->SetLocalPosition({});
  gameObject->SetLocalRotation({});
  gameObject->SetLocalScale(engine::Vector3::One());
}

// `saved` stays set, so a later play or release still knows the same home. The parent goes first
// because the local values are relative to it.
void TimelinePlayer::BindObjectInfo::Restore() const {
  if (gameObject == nullptr) return;
  gameObject->SetParent(parent, false);
  gameObject->SetLocalPosition(position);
  gameObject->SetLocalRotation(rotation);
  gameObject->SetLocalScale(scale);
}

// Playing

void TimelinePlayer::OnUpdate() {
  if (GetPhase() == PHASE_PLAY) _Play();
}

void TimelinePlayer::_Play() {
  // The first tick of the phase: the objects must hang below the timeline's object before the
  // director starts.
  if (GetPhaseTime() == 0) {
    for (BindObjectInfo& info : f_bindObjectInfos) info.Lend(*f_gameObject);
    return f_playableDirector->Play();
  }
  if (f_systemPaused || !HasEnded()) return;
  // A held timeline still leads them: their places are kept for the release. Layouts stay where they are.
  for (BindObjectInfo& info : f_bindObjectInfos) {
    // With the mark gone, the next line passes the layout over, a later Release does too, and the
    // next play notes its new place as home.
    if (info.gameObject != nullptr && IsOfScreen(*info.gameObject)) info.saved = false;
    if (info.saved) info.Restore();
  }
  SetPhase(PHASE_IDLE);
}

// There are two ways to end. A holding director keeps playing but stands exactly at its duration;
// any other has stopped and lost its graph. One that is not playing but still has its graph has
// not ended, so the phase goes on.
bool TimelinePlayer::HasEnded() const {
  const engine::TimelineDirector& director = *f_playableDirector;
  if (director.playing()) return director.wrapMode == PlayMode::Hold && director.time() == director.duration();
  return !director.graphValid();
}

// f_paused is the caller's wish and f_stoped is what the director was last told. During a system
// pause only the wish is noted, and the director is called only when its state has to change.
void TimelinePlayer::Pause(bool paused) {
  f_paused = paused;
  if (f_systemPaused || paused == f_stoped) return;
  f_stoped = paused;
  paused ? f_playableDirector->Pause() : f_playableDirector->Resume();
}

void TimelinePlayer::OnPause(bool paused) {
  Task::OnPause(paused);
  if (paused == f_systemPaused) return;
  const bool wanted = f_paused;
  // Pause ignores the director while this is set, so it is cleared for the one call. Example: the
  // caller paused, then the system pauses and resumes. The calls are Pause(true) and Pause(false
  // || true), so the director stays stopped both times. Without the caller's wish the second is
  // Pause(false), and it resumes.
  f_systemPaused = false;
  Pause(paused || wanted);
  f_systemPaused = paused;
  // Pause has overwritten the wish with the combined state, so the caller's own is put back.
  f_paused = wanted;
}

void GameTimelinePlayer::OnAwake() {
  // The base builds the objects and sets its own name, so the new name has to follow it.
  TimelinePlayer::OnAwake();
  SetName("GameTimelinePlayer");
}

PlayableAssetReceiver* GameTimelinePlayer::CreatePlayableAssetReceiver() {
  return f_gameObject->AddComponent<GamePlayableAssetReceiver>();
}

// The receivers. Without a player, or a callback, the answer is no.

void PlayableAssetReceiver::OnReceiveParam(Label label, int32_t value) const {
  if (f_timelinePlayer != nullptr) f_timelinePlayer->GetParamEvent()(label, value);
}
void PlayableAssetReceiver::OnPlayAnimation(Label label, TimelinePlayer::AnimationClip animationClip) const {
  if (f_timelinePlayer != nullptr) f_timelinePlayer->GetAnimationEvent()(label, animationClip);
}
void PlayableAssetReceiver::OnPlaySound(TimelinePlayer::SoundType soundType, TimelinePlayer::SoundClip soundClip) const {
  if (f_timelinePlayer != nullptr) f_timelinePlayer->GetSoundEvent()(soundType, soundClip);
}
void PlayableAssetReceiver::OnLoopStart(Label label) const {
  if (f_timelinePlayer != nullptr) f_timelinePlayer->GetLoopStartEvent()(label);
}
bool PlayableAssetReceiver::OnLooping(Label label) const {
  return f_timelinePlayer != nullptr && f_timelinePlayer->GetLoopingEvent()(label);
}
// The loop point of a clip is answered by the loop end callback.
bool PlayableAssetReceiver::OnLoopPoint(Label label) const {
  return f_timelinePlayer != nullptr && f_timelinePlayer->GetLoopEndEvent()(label);
}
bool PlayableAssetReceiver::OnSkipPoint(Label label) const {
  return f_timelinePlayer != nullptr && f_timelinePlayer->GetSkipEvent()(label);
}

void GamePlayableAssetReceiver::OnPlayCharacterFigureAnimation(Label label, CharacterFigure::PoseCategory poseCategory,
                                                               int32_t poseNo) const {
  // player() casts without a check. That holds as long as this receiver is given a
  // GameTimelinePlayer, which is the class that creates it.
  if (player() != nullptr) player()->GetCharacterFigureAnimationEvent()(label, poseCategory, poseNo);
}
void GamePlayableAssetReceiver::OnSetCharacterFigureAnchor(Label label, CharacterFigure::HookPoint anchorPoint) const {
  if (player() != nullptr) player()->GetCharacterFigureAnchorEvent()(label, anchorPoint);
}
void GamePlayableAssetReceiver::OnSetCharacterFigureRimLight(Label label, const CharacterFigure::RimLight& rimLight) const {
  if (player() != nullptr) player()->GetCharacterFigureRimLightEvent()(label, rimLight);
}
void GamePlayableAssetReceiver::OnSetCharacterFigureColor(Label label, const Color& color) const {
  if (player() != nullptr) player()->GetCharacterFigureColorEvent()(label, color);
}

}  // namespace Orvane
