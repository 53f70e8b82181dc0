/*
 * Plays timelines: a director turns its asset into a graph of clip behaviours and poses, then
 * moves a playhead over it each frame. Advance moves the time, applies the poses, then tells the
 * clips what the playhead entered, crossed or left. Behaviours may call back into the director, so
 * a jump in time is put off while one is being told, and a graph number shows the loops that their
 * graph is gone. Evaluate only queues the director; EvaluateTimelines later builds and poses it
 * without telling any clip.
 */
#include "engine/Timeline.h"

#include "engine/AnimationPose.h"
#include "engine/Motion.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS_ORDERED(TimelineDirector, Component, "engine.TimelineDirector", 10, FIELD(TimelineDirector, asset),
                     FIELD(TimelineDirector, wrapMode))

namespace {

struct Pending {
  std::vector<Ref<TimelineDirector>> directors;
};

std::vector<ClipKind>& ClipKinds() {
  static std::vector<ClipKind> kinds;
  return kinds;
}

}  // namespace

// The first kind of a name wins, so adding the same kinds again changes nothing.
void ClipKind::Add(std::span<const ClipKind> kinds) {
  for (const ClipKind& kind : kinds)
    if (Find(kind.name) == nullptr) ClipKinds().push_back(kind);
}

// The pointer leads into the vector, so a later Add that grows it makes the pointer invalid.
const ClipKind* ClipKind::Find(std::string_view name) {
  for (const ClipKind& kind : ClipKinds())
    if (kind.name == name) return &kind;
  return nullptr;
}

TimelineDirector::TimelineDirector() = default;
TimelineDirector::~TimelineDirector() = default;

// While a behaviour is being told, the time goes to f_nextTime, so that all clips of one update
// see the same playhead.
void TimelineDirector::SetTime(double seconds) {
  (f_telling ? f_nextTime.emplace() : f_time) = std::max(seconds, 0.0);
}

void TimelineDirector::Bind(int32_t track, Object* target) {
  if (track < 0) return;
  const auto index = static_cast<size_t>(track);
  if (f_bindings.size() <= index) f_bindings.resize(index + 1);
  f_bindings[index] = target;
  // The pose was built for the old target's tree; ApplyPose makes a new one for the new target.
  if (index < f_poses.size()) f_poses[index] = nullptr;
}

Object* TimelineDirector::binding(int32_t track) const {
  return track >= 0 && static_cast<size_t>(track) < f_bindings.size() ? f_bindings[track].get() : nullptr;
}

void TimelineDirector::BuildGraph() {
  if (graphValid() || asset == nullptr) return;
  // Holding the asset here keeps it alive, which matters because f_clips points straight into its
  // tracks.
  f_graph = asset;
  ++f_graphNumber;
  f_clips.clear();
  f_poses.clear();
  f_poses.resize(asset->tracks.size());
  for (const TimelineTrack& track : asset->tracks) {
    for (const TimelineClip& clip : track.clips) {
      std::shared_ptr<ClipBehaviour> behaviour = clip.asset != nullptr ? clip.asset->MakeBehaviour(sceneObject()) : nullptr;
      if (behaviour == nullptr) continue;
      behaviour->owner = sceneObject();
      behaviour->director = this;
      behaviour->duration = clip.duration;
      f_clips.push_back({&clip, std::move(behaviour)});
    }
  }
  // Clips with the same start stay in the order of their tracks.
  std::ranges::stable_sort(f_clips,
                   [](const Clip& a, const Clip& b) { return a.clip->start < b.clip->start; });
}

void TimelineDirector::Play() {
  if (!isActiveAndEnabled()) return;
  BuildGraph();
  if (f_graph == nullptr) return;
  if (f_time >= duration()) f_time = 0;
  f_playing = true;
  f_paused = false;
}

void TimelineDirector::Pause() {
  if (!playing()) return;
  f_paused = true;
  // Left clips count as outside, so after Resume the one under the playhead is entered again.
  LeaveClips();
}

void TimelineDirector::Resume() { f_paused = false; }

void TimelineDirector::Stop() {
  if (f_graph == nullptr) return;
  // Must come before the graph is dropped: behaviours get their OnLeave while the director still
  // has its time and graph.
  LeaveClips();
  f_graph = nullptr;
  ++f_graphNumber;
  f_playing = f_paused = false;
  f_time = 0;
}

void TimelineDirector::Evaluate() { World::Current().State<Pending>().directors.emplace_back(this); }

void EvaluateTimelines(Scene& scene) {
  std::vector<Ref<TimelineDirector>>& directors = World::Current().State<Pending>().directors;
  for (TimelineDirector* director : directors) {
    if (director == nullptr) continue;
    // A director queued twice is harmless: the second time the graph is valid and the same pose is
    // applied again.
    director->BuildGraph();
    director->ApplyPose();
  }
  directors.clear();
}

void TimelineDirector::HandleAnimate() {
  if (playing()) Advance(World::Current().clock().deltaTime());
}

void TimelineDirector::Advance(double seconds) {
  // The asset was exchanged during playback, so the old graph ends instead of playing on.
  if (!graphValid()) return Stop();
  const double from = f_time, length = duration();
  // A hair less than the frame: whoever rounds the time up to whole frames must not count one more.
  f_time += seconds * (1 - 1e-7);
  // Makes up for the hair taken off above. After frames that add up to 1 second the time is
  // 0.9999999, and times 1.0000003 that reaches a length of 1.
  const bool ended = f_time * (1 + 3e-7) >= length;
  // A loop keeps what it overshot: 2.7 in a length of 2.5 goes on at 0.2. The max lifts a time
  // just short of the length up to it, so that it wraps to 0 and not to the very end.
  if (ended) f_time = wrapMode == TimelineWrap::Loop && length > 0 ? std::fmod(std::max(f_time, length), length) : length;
  // The pose comes first, so behaviours find the animated objects where this frame puts them.
  ApplyPose();
  UpdateClips(from, static_cast<float>(seconds));
  if (f_nextTime) {
    // What lies behind the end of a loop is not seen for a frame each time round.
    f_time = *std::exchange(f_nextTime, std::nullopt);
    ApplyPose();
  } else if (ended && wrapMode == TimelineWrap::None) {
    Stop();
  }
}

void TimelineDirector::ApplyPose() {
  if (f_graph == nullptr) return;
  for (size_t i = 0; i < f_poses.size(); ++i) {
    const TimelineTrack& track = f_graph->tracks[i];
    auto* animator = Cast<Animator>(binding(static_cast<int32_t>(i)));
    if (animator == nullptr || track.animation.empty()) continue;
    if (f_poses[i] == nullptr) f_poses[i] = std::make_unique<AnimationPose>(*animator->sceneObject(), track.animation);
    f_poses[i]->Apply(static_cast<float>(f_time));
  }
}

bool TimelineDirector::Tell(Clip& clip, void (ClipBehaviour::*hook)()) {
  const uint32_t graph = f_graphNumber;
  // A hook may stop and replay the director, which clears f_clips. This copy keeps the behaviour
  // alive until its hook returns.
  const std::shared_ptr<ClipBehaviour> behaviour = clip.behaviour;
  behaviour->time = std::clamp(f_time - clip.clip->start, 0.0, behaviour->duration);
  // Hooks can nest, for example when one calls Pause and that leaves other clips. Only the
  // outermost call ends the telling.
  const bool outer = std::exchange(f_telling, true);
  try {
    (behaviour.get()->*hook)();
  } catch (const std::exception& error) {
    // The other clips and the end of the timeline must not wait for a broken one.
    World::Current().ReportHookError(clip.clip->name, error.what());
  }
  f_telling = outer;
  // On false the caller must return at once, since its clip and the loop over f_clips may no
  // longer exist.
  return f_graphNumber == graph && alive();
}

void TimelineDirector::UpdateClips(double from, float seconds) {
  // A loop starts at the front again; what lies behind the playhead was passed before.
  const bool wrapped = f_time < from;
  for (Clip& clip : f_clips) {
    const double start = clip.clip->start, end = start + clip.clip->duration;
    const bool inside = start <= f_time && f_time < end;
    if (clip.inside && (!inside || wrapped)) {
      clip.inside = false;
      if (!Tell(clip, &ClipBehaviour::OnLeave)) return;
    }
    // A clip shorter than the frame is not missed. What a behaviour jumps away from is not entered.
    const bool passed = wrapped ? start >= from || start < f_time : start >= from && start < f_time;
    if (!clip.inside && (inside || passed) && !f_nextTime) {
      clip.inside = true;
      if (!Tell(clip, &ClipBehaviour::OnEnter)) return;
      if (!inside) {
        clip.inside = false;
        if (!Tell(clip, &ClipBehaviour::OnLeave)) return;
      }
    }
    if (!clip.inside) continue;
    clip.behaviour->deltaTime = seconds;
    if (!Tell(clip, &ClipBehaviour::OnFrame)) return;
  }
}

void TimelineDirector::LeaveClips() {
  for (Clip& clip : f_clips) {
    // The flag is cleared before the call, so a hook that stops the director does not make this
    // clip leave twice.
    if (std::exchange(clip.inside, false) && !Tell(clip, &ClipBehaviour::OnLeave)) return;
  }
  // A time set by an OnLeave hook is taken over here, as no Advance follows to do it.
  if (f_nextTime) f_time = *std::exchange(f_nextTime, std::nullopt);
}

}  // namespace engine
