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
  /// Seconds since the clip's start, and its length.
  double time = 0, duration = 0;
  /// How long the frame takes.
  float deltaTime = 0;

  /// The playhead enters, or playback starts inside.
  virtual void OnEnter() {}
  /// Every frame in which the playhead is inside.
  virtual void OnFrame() {}
  /// The playhead leaves, or playback pauses or stops inside.
  virtual void OnLeave() {}
};

/// A clip as content describes it. Game code derives its kinds from it.
class ClipAsset : public Asset {
 public:
  virtual std::shared_ptr<ClipBehaviour> MakeBehaviour(SceneObject* owner) const = 0;
};

/// A kind of clip that content may name. The game adds its own when a world starts.
struct ClipKind {
  std::string_view name;
  std::shared_ptr<ClipAsset> (*make)();
  std::span<const Field> (*fields)();

  template <class T>
  static ClipKind Of(std::string_view name) {
    return {name, []() -> std::shared_ptr<ClipAsset> { return std::make_shared<T>(); }, &T::Fields};
  }
  static void Add(std::span<const ClipKind> kinds);
  /// Null when unknown.
  static const ClipKind* Find(std::string_view name);
};

struct TimelineClip {
  double start = 0, duration = 0;
  std::string name;
  std::shared_ptr<ClipAsset> asset;
};

struct TimelineTrack {
  enum class Target : int32_t { None = 0, Animator = 1, AudioSource = 2 };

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
  TimelineDirector();
  ~TimelineDirector() override;

  std::shared_ptr<TimelineAsset> asset;
  TimelineWrap wrapMode = TimelineWrap::None;

  /// A held timeline stands at exactly its duration in the end.
  double time() const { return f_time; }
  /// Never below 0. What a clip's behaviour sets takes effect after the evaluation that it was called in.
  void SetTime(double seconds);
  double duration() const { return asset != nullptr ? asset->duration : 0; }
  bool playing() const { return f_playing && !f_paused; }
  /// There is a graph: since play or evaluate, until stop or the end of a timeline that is not held.
  bool graphValid() const { return f_graph != nullptr && f_graph == asset; }

  /// Binds a track by its index: to an animator, whose tree the track then moves, or to an audio source. Null ends the binding.
  void Bind(int32_t track, Object* target);
  Object* binding(int32_t track) const;

  /// Goes on from the present time; a timeline at its end starts anew.
  void Play();
  void Stop();
  void Pause();
  void Resume();
  /// At the frame's end: the graph exists, and the pose at the present time is applied without firing a clip.
  void Evaluate();

  void HandleAnimate() override;
  /// A hidden one would never reach its end, and whoever waits for that would wait for ever.
  void HandleDisable() override { Stop(); }
  void HandleDestroy() override { Stop(); }

 private:
  friend void EvaluateTimelines(Scene& scene);
  struct Clip {
    const TimelineClip* clip;
    std::shared_ptr<ClipBehaviour> behaviour;
    bool inside = false;
  };

  void Advance(double seconds);
  void BuildGraph();
  void ApplyPose();
  void UpdateClips(double from, float seconds);
  void LeaveClips();
  /// Calls a behaviour; false when it has ended the graph.
  bool Tell(Clip& clip, void (ClipBehaviour::*hook)());

  std::shared_ptr<TimelineAsset> f_graph;
  /// Tells a behaviour that ends or replaces the graph it is called from.
  uint32_t f_graphNumber = 0;
  /// In order of their start.
  std::vector<Clip> f_clips;
  std::vector<Ref<Object>> f_bindings;
  std::vector<std::unique_ptr<AnimationPose>> f_poses;
  double f_time = 0;
  std::optional<double> f_nextTime;
  bool f_playing = false, f_paused = false, f_telling = false;
};

}  // namespace engine
