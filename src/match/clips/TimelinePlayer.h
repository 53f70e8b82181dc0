#pragma once

#include "engine/Delegate.h"
#include "engine/Timeline.h"
#include "figures/CharacterFigure.h"
#include "framework/Task.h"

#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

class PlayableAssetReceiver;

/// Plays a timeline on objects that are bound to its tracks by name. While it plays they stand below the timeline's own
/// object; then each goes back to its place. What the clips of the timeline say comes as events, outside of any task's tick.
class TimelinePlayer : public Task {
 public:
  using PlayMode = engine::TimelineWrap;
  enum class AnimationClip : int32_t { A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z };
  enum class SoundType : int32_t { Bgm, Se, Voice };
  enum class SoundClip : int32_t { A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P };

  using Label = const std::string&;
  using ReceiveParamCallback = engine::Delegate<void(Label, int32_t value)>;
  using PlayAnimationCallback = engine::Delegate<void(Label, AnimationClip)>;
  using PlaySoundCallback = engine::Delegate<void(SoundType, SoundClip)>;
  using LoopStartCallback = engine::Delegate<void(Label)>;
  /// Whether to leave the loop at once, to play it again from its end, or to jump over a part.
  using LoopingCallback = engine::Delegate<bool(Label)>;
  using LoopEndCallback = LoopingCallback;
  using SkipCallback = LoopingCallback;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1;

  /// Takes a loaded timeline; one that is not loaded leaves the present one. All bindings are forgotten: release them before.
  void SetData(std::string_view fileName);
  void SetPlayMode(PlayMode playMode) { f_playableDirector->wrapMode = playMode; }
  PlayMode GetPlayMode() const { return f_playableDirector->wrapMode; }
  /// At the next tick.
  void Play() { SetPhase(PHASE_PLAY); }
  void Stop() { f_playableDirector->Stop(); }
  /// Shows the present moment at the end of the frame. From then on it is ready.
  void Evaluate() { f_playableDirector->Evaluate(); }
  bool IsReady() const { return f_playableDirector != nullptr && f_playableDirector->graphValid(); }
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }
  /// Outlasts a pause of the whole game.
  void Pause(bool paused);
  // In ticks.
  int32_t GetTime() const;
  int32_t GetDuration() const;

  std::vector<std::string> GetKeyNames() const;
  /// To the first track of that name, if there is one. `parentLocked` keeps the object where it hangs; null releases.
  void Bind(std::string_view keyName, engine::SceneObject* gameObject, bool parentLocked);
  /// An empty name means all.
  void Release(std::string_view keyName);
  engine::TimelineDirector* GetPlayableDirector() const { return f_playableDirector; }

  void SetParamEvent(ReceiveParamCallback callback) { f_receiveParamCallback = std::move(callback); }
  void SetAnimationEvent(PlayAnimationCallback callback) { f_playAnimationCallback = std::move(callback); }
  void SetSoundEvent(PlaySoundCallback callback) { f_playSoundCallBack = std::move(callback); }
  void SetLoopStartEvent(LoopStartCallback callback) { f_loopStartCallback = std::move(callback); }
  void SetLoopingEvent(LoopingCallback callback) { f_loopingCallback = std::move(callback); }
  void SetLoopEndEvent(LoopEndCallback callback) { f_loopEndCallback = std::move(callback); }
  void SetSkipEvent(SkipCallback callback) { f_skipCallback = std::move(callback); }
  const ReceiveParamCallback& GetParamEvent() const { return f_receiveParamCallback; }
  const PlayAnimationCallback& GetAnimationEvent() const { return f_playAnimationCallback; }
  const PlaySoundCallback& GetSoundEvent() const { return f_playSoundCallBack; }
  const LoopStartCallback& GetLoopStartEvent() const { return f_loopStartCallback; }
  const LoopingCallback& GetLoopingEvent() const { return f_loopingCallback; }
  const LoopEndCallback& GetLoopEndEvent() const { return f_loopEndCallback; }
  const SkipCallback& GetSkipEvent() const { return f_skipCallback; }

  using Task::Exit;
  void Exit() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnPause(bool paused) override;

 protected:
  virtual PlayableAssetReceiver* CreatePlayableAssetReceiver();

  engine::Ref<engine::SceneObject> f_gameObject;

 private:
  struct BindObjectInfo {
    std::string keyName;
    engine::Ref<engine::SceneObject> gameObject;
    bool parentLocked = false;
    /// The place below is where it belongs.
    bool saved = false;
    engine::Ref<engine::SceneObject> parent;
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Vector3 scale{1, 1, 1};

    void Save();
    void Lend(engine::SceneObject& newParent);
    void Restore() const;
  };

  void _Play();
  bool HasEnded() const;

  engine::Ref<engine::TimelineDirector> f_playableDirector;
  bool f_systemPaused = false, f_paused = false;
  /// As the director was told last.
  bool f_stoped = false;
  std::vector<BindObjectInfo> f_bindObjectInfos;
  ReceiveParamCallback f_receiveParamCallback;
  PlayAnimationCallback f_playAnimationCallback;
  PlaySoundCallback f_playSoundCallBack;
  LoopStartCallback f_loopStartCallback;
  LoopingCallback f_loopingCallback;
  LoopEndCallback f_loopEndCallback;
  SkipCallback f_skipCallback;
};

/// With events for the figures that act in it.
class GameTimelinePlayer final : public TimelinePlayer {
 public:
  using PlayCharacterFigureAnimationCallback = engine::Delegate<void(Label, CharacterFigure::PoseCategory, int32_t poseNo)>;
  using SetCharacterFigureAnchorCallback = engine::Delegate<void(Label, CharacterFigure::HookPoint)>;
  using SetCharacterFigureRimLightCallback = engine::Delegate<void(Label, const CharacterFigure::RimLight&)>;
  using SetCharacterFigureColorCallback = engine::Delegate<void(Label, const Color&)>;

  void SetCharacterFigureAnimationEvent(PlayCharacterFigureAnimationCallback callback) {
    f_playCharacterFigureAnimationCallback = std::move(callback);
  }
  void SetCharacterFigureAnchorEvent(SetCharacterFigureAnchorCallback callback) {
    f_setCharacterFigureAnchorCallback = std::move(callback);
  }
  void SetCharacterFigureRimLightEvent(SetCharacterFigureRimLightCallback callback) {
    f_setCharacterFigureRimLightCallback = std::move(callback);
  }
  void SetCharacterFigureColorEvent(SetCharacterFigureColorCallback callback) {
    f_setCharacterFigureColorCallback = std::move(callback);
  }
  const PlayCharacterFigureAnimationCallback& GetCharacterFigureAnimationEvent() const {
    return f_playCharacterFigureAnimationCallback;
  }
  const SetCharacterFigureAnchorCallback& GetCharacterFigureAnchorEvent() const { return f_setCharacterFigureAnchorCallback; }
  const SetCharacterFigureRimLightCallback& GetCharacterFigureRimLightEvent() const {
    return f_setCharacterFigureRimLightCallback;
  }
  const SetCharacterFigureColorCallback& GetCharacterFigureColorEvent() const { return f_setCharacterFigureColorCallback; }

  void OnAwake() override;

 protected:
  PlayableAssetReceiver* CreatePlayableAssetReceiver() override;

 private:
  PlayCharacterFigureAnimationCallback f_playCharacterFigureAnimationCallback;
  SetCharacterFigureAnchorCallback f_setCharacterFigureAnchorCallback;
  SetCharacterFigureRimLightCallback f_setCharacterFigureRimLightCallback;
  SetCharacterFigureColorCallback f_setCharacterFigureColorCallback;
};

/// Stands on the timeline's object, where its clips look for it, and hands on what they say.
class PlayableAssetReceiver : public engine::Component {
 public:
  DECLARE_CLASS()
  using Label = TimelinePlayer::Label;

  void SetTimelinePlayer(TimelinePlayer* timelinePlayer) { f_timelinePlayer = timelinePlayer; }
  TimelinePlayer* GetTimelinePlayer() const { return f_timelinePlayer; }

  void OnReceiveParam(Label label, int32_t value) const;
  void OnPlayAnimation(Label label, TimelinePlayer::AnimationClip animationClip) const;
  void OnPlaySound(TimelinePlayer::SoundType soundType, TimelinePlayer::SoundClip soundClip) const;
  void OnLoopStart(Label label) const;
  bool OnLooping(Label label) const;
  bool OnLoopPoint(Label label) const;
  bool OnSkipPoint(Label label) const;

 private:
  engine::Ref<TimelinePlayer> f_timelinePlayer;
};

class GamePlayableAssetReceiver final : public PlayableAssetReceiver {
 public:
  DECLARE_CLASS()

  void OnPlayCharacterFigureAnimation(Label label, CharacterFigure::PoseCategory poseCategory, int32_t poseNo) const;
  void OnSetCharacterFigureAnchor(Label label, CharacterFigure::HookPoint anchorPoint) const;
  void OnSetCharacterFigureRimLight(Label label, const CharacterFigure::RimLight& rimLight) const;
  void OnSetCharacterFigureColor(Label label, const Color& color) const;

 private:
  const GameTimelinePlayer* player() const { return static_cast<const GameTimelinePlayer*>(GetTimelinePlayer()); }
};

}  // namespace Orvane
