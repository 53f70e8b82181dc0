#pragma once

#include "engine/Animator.h"

namespace engine {

class TimelineDirector;

/// What a clip of a timeline does. Made anew for each graph.
class ClipBehaviour {
 public:
  virtual ~ClipBehaviour() = default;

  /// The object that carries the director.
  Ref<SceneObject> owner;
  Ref<TimelineDirector> director;
  double time = 0, duration = 0;

  /// The playhead enters, or playback starts inside.
  virtual void OnEnter() {}
  virtual void OnFrame(float deltaTime) {}
  /// The playhead leaves, or playback pauses or stops inside.
  virtual void OnLeave() {}
};

/// A clip as content describes it. Game code derives its kinds from it.
class ClipAsset : public Asset {
 public:
  virtual std::shared_ptr<ClipBehaviour> MakeBehaviour(SceneObject* owner) const = 0;
};

struct TimelineClip {
  double start = 0, duration = 0;
  std::string name;
  std::shared_ptr<ClipAsset> asset;
};

struct TimelineTrack {
  enum class Target : int32_t { None, Animator, AudioSource };

  /// What game code binds objects by.
  std::string streamName;
  Target target = Target::None;
  /// Played on the bound animator over the whole timeline.
  std::vector<AnimationTrack> animation;
  std::vector<TimelineClip> clips;
};

class TimelineAsset final : public Asset {
 public:
  std::string_view kind() const override { return "TimelineAsset"; }

  double duration = 0;
  std::vector<TimelineTrack> tracks;
};

enum class TimelineWrap : int32_t { Hold = 0, Loop = 1, None = 2 };

/// Plays a timeline on scaled frame time; never by itself.
class TimelineDirector final : public Component {
 public:
  DECLARE_CLASS()

  std::shared_ptr<TimelineAsset> asset;
  TimelineWrap wrapMode = TimelineWrap::None;

  double time() const { return f_time; }
  /// Inside an evaluation it takes effect at the next one; never below 0.
  void SetTime(double seconds);
  double duration() const { return asset != nullptr ? asset->duration : 0; }
  bool playing() const { return f_playing && !f_paused; }
  /// There is a graph: since play or evaluate, until stop or the end of a timeline that is not held.
  bool graphValid() const { return f_graphValid; }

  /// By index of the track.
  void Bind(int32_t track, Object* target);
  Object* binding(int32_t track) const;

  void Play();
  void Stop();
  void Pause();
  void Resume();
  /// At the frame's end: the graph exists, and the pose at the present time is applied without firing a clip.
  void Evaluate() { f_evaluate = true; }

  void Advance(float seconds);
  void EvaluateNow();
  bool evaluationDue() const { return f_evaluate; }
  void HandleDisable() override;
  void HandleDestroy() override;

 private:
  struct Clip;

  void BuildGraph();
  void DropGraph();
  void UpdateClips(float seconds, bool inside);
  void ApplyPose();

  std::vector<Ref<Object>> f_bindings;
  std::vector<std::shared_ptr<Clip>> f_clips;
  std::vector<std::shared_ptr<void>> f_poses;
  double f_time = 0;
  double f_nextTime = -1;
  bool f_playing = false, f_paused = false, f_graphValid = false, f_evaluate = false, f_evaluating = false;
};

}  // namespace engine
