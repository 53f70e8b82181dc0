/*
 * Plays small timelines frame by frame and checks the graph, the pose, the wrap at the end and the
 * enter and leave calls of clips, then reads a timeline from JSON. The fixture binds an animator
 * to track 0 and leaves track 1 for clips that write to one shared list. A test adds clips, starts
 * the director, steps the world and takes the list, which empties it for the next check. A frame
 * lasts 1/30 of a second.
 */
#include "engine/TimelineReader.h"
#include "engine/World.h"

using namespace engine;

namespace {

std::vector<std::string> calls;
std::vector<std::string> Take() { return std::exchange(calls, {}); }
using Calls = std::vector<std::string>;

/// Notes its calls, and answers each as a test wants.
struct NotingClip final : ClipAsset {
  struct Behaviour final : ClipBehaviour {
    void Note(const char* what) {
      // Noted before the reaction runs, so whatever the reaction sets off, such as a leave caused
      // by Stop, stands behind this call in the list.
      calls.push_back(clip->name + " " + what);
      if (clip->react) clip->react(*this, what);
    }
    void OnEnter() override { Note("enter"); }
    // Counted on the asset and not noted, so the number can still be read when the behaviour is
    // gone.
    void OnFrame() override { ++clip->frames; }
    void OnLeave() override { Note("leave"); }
    NotingClip* clip;
  };

  std::string_view kind() const override { return "NotingClip"; }
  std::shared_ptr<ClipBehaviour> MakeBehaviour(SceneObject* owner) const override {
    auto behaviour = std::make_shared<Behaviour>();
    // The method is const but the behaviour counts frames on the asset, hence the cast. The
    // pointer is raw: the track's shared pointer must keep the asset alive.
    behaviour->clip = const_cast<NotingClip*>(this);
    return behaviour;
  }
  std::function<void(ClipBehaviour&, std::string_view)> react;
  int frames = 0;
};

class TimelineTest : public testing::Test {
 protected:
  void SetUp() override {
    // The list is global, and a clip still running when the world of an earlier test ended may
    // have added to it.
    calls.clear();
    asset->duration = 1;
    TimelineTrack track{"camera", TimelineTrack::Target::Animator};
    // x runs from 0 at second 0 to 30 at second 1, so time 0.5 gives 15 and 0.4 gives 12.
    track.animation = {{"", AnimationTrack::Target::Position, "", "", {Curve::Linear(0, 0, 1, 30)}}};
    asset->tracks = {track, {"events"}};
    object->AddComponent<Animator>();
    director = scene.Create("director")->AddComponent<TimelineDirector>();
    director->asset = asset;
    director->Bind(0, object->GetComponent<Animator>());
  }
  NotingClip& AddClip(const char* name, double start, double duration) {
    auto clip = std::make_shared<NotingClip>();
    clip->name = name;
    // The clip lives behind a shared pointer, so the returned reference stays good when the vector
    // grows. Index 1 is the events track from SetUp.
    asset->tracks[1].clips.push_back({start, duration, name, clip});
    return *clip;
  }

  World world;
  Scene& scene = world.scene();
  std::shared_ptr<TimelineAsset> asset = std::make_shared<TimelineAsset>();
  SceneObject* object = scene.Create("bound");
  TimelineDirector* director = nullptr;
};

TEST_F(TimelineTest, EvaluateBuildsTheGraphAndThePoseAtTheFramesEnd) {
  AddClip("a", 0, 1);
  director->SetTime(0.5);
  director->Evaluate();
  // Evaluate leaves the work to the next frame, so there is no graph yet.
  EXPECT_FALSE(director->graphValid());
  world.Step(0, 1);
  EXPECT_TRUE(director->graphValid());
  EXPECT_FALSE(director->playing());
  EXPECT_EQ(director->time(), 0.5);
  EXPECT_FLOAT_EQ(object->localPosition().x, 15);
  EXPECT_EQ(Take(), Calls()) << "no clip fires";
}

TEST_F(TimelineTest, TheEndFollowsTheWrapMode) {
  director->wrapMode = TimelineWrap::Hold;
  asset->duration = 10;
  director->Play();
  // 300 frames make the 10 seconds. Rounding up accepts a time that falls a little short of frame
  // / 30 but none beyond it, and the end must not come before the last frame.
  for (int frame = 1; frame <= 300; ++frame) {
    ASSERT_NE(director->time(), asset->duration);
    world.Step(0, 1);
    ASSERT_EQ(std::ceil(director->time() * 30), frame);
  }
  EXPECT_EQ(director->time(), asset->duration);
  world.Step(0, 5);
  EXPECT_TRUE(director->playing());
  EXPECT_EQ(director->time(), asset->duration);
  // The curve's last key lies at second 1, and its value holds for the rest of the timeline.
  EXPECT_FLOAT_EQ(object->localPosition().x, 30);

  director->wrapMode = TimelineWrap::None;
  // Starts over from 0 although the time was held at the end; otherwise the director could not
  // still be playing after 299 frames.
  director->Play();
  world.Step(0, 299);
  EXPECT_TRUE(director->playing());
  world.Step(0, 1);
  EXPECT_FALSE(director->playing());
  EXPECT_FALSE(director->graphValid());

  director->wrapMode = TimelineWrap::Loop;
  director->Play();
  // 315 frames are 10.5 seconds; less the duration of 10 that leaves 0.5.
  world.Step(0, 315);
  EXPECT_TRUE(director->playing());
  EXPECT_NEAR(director->time(), 0.5, 1e-4);
}

TEST_F(TimelineTest, NobodyWaitsForAHiddenTimeline) {
  AddClip("a", 0, 1);
  director->Play();
  world.Step(0, 1);
  // Hiding the object leaves the clip at once, with no further frame, and Play has no effect until
  // it is active again.
  director->sceneObject()->SetActive(false);
  EXPECT_FALSE(director->playing());
  EXPECT_EQ(Take(), (Calls{"a enter", "a leave"}));
  director->Play();
  EXPECT_FALSE(director->playing());
}

TEST_F(TimelineTest, ClipsAreEnteredAndLeft) {
  NotingClip& a = AddClip("a", 0, 0.5);
  AddClip("b", 0.5, 0.5);
  // Falls between the frames at 0.2 and 0.2333, so no frame lands in it, yet it must be entered
  // and left.
  AddClip("short", 0.21, 0.001);
  director->Play();
  EXPECT_EQ(Take(), Calls());
  world.Step(0, 10);
  EXPECT_EQ(Take(), (Calls{"a enter", "short enter", "short leave"}));
  EXPECT_EQ(a.frames, 10);
  // Pausing at a third of a second leaves the clip. Resuming enters it again, and the next ten
  // frames pass 0.5, where a gives way to b.
  director->Pause();
  world.Step(0, 10);
  EXPECT_EQ(Take(), Calls{"a leave"});
  director->Resume();
  world.Step(0, 10);
  EXPECT_EQ(Take(), (Calls{"a enter", "a leave", "b enter"}));
  director->Stop();
  EXPECT_EQ(Take(), Calls{"b leave"});
  EXPECT_FALSE(director->graphValid());
}

TEST_F(TimelineTest, ABehaviourHoldsPlaybackInItsClipOrJumpsOverIt) {
  bool leave = false;
  AddClip("loop", 0.2, 0.2).react = [&](ClipBehaviour& clip, std::string_view what) {
    // Going back by the clip's length leads from its end at 0.4 to its start at 0.2, until the
    // flag lets playback through.
    if (what == "leave" && !leave) clip.director->SetTime(clip.director->time() - clip.duration);
  };
  AddClip("after", 0.4, 0.1).react = [&](ClipBehaviour& clip, std::string_view what) {
    if (what == "enter") clip.director->SetTime(clip.director->time() + 0.3);
  };
  AddClip("never", 0.5, 0.1);
  director->Play();
  // Six frames lead up to the clip and six make one pass. At 0.4 x would be 12, so staying below
  // it means that the jump comes before the pose is taken.
  for (int frame = 0; frame < 6 + 6 * 3; ++frame) {
    world.Step(0, 1);
    EXPECT_LT(object->localPosition().x, 12) << "what lies behind the loop is not seen";
  }
  EXPECT_EQ(Take(), (Calls{"loop enter", "loop leave", "loop enter", "loop leave", "loop enter"}));
  // Now "after" jumps from 0.4 to 0.7, over "never" at 0.5. A jump does not enter what it skips,
  // unlike frames that step across a short clip.
  leave = true;
  world.Step(0, 12);
  EXPECT_EQ(Take(), (Calls{"loop leave", "after enter", "after leave"}));
}

TEST_F(TimelineTest, ABehaviourMayEndItAll) {
  // Both clips are due together. Stop leaves a while its enter is still running and Play begins
  // again at 0, so b must not be entered from the old run. The test for "enter" keeps the leave
  // from restarting it again.
  AddClip("a", 0.1, 0.1).react = [&](ClipBehaviour& clip, std::string_view what) {
    if (what != "enter") return;
    clip.director->Stop();
    clip.director->Play();
  };
  AddClip("b", 0.1, 0.1);
  director->Play();
  world.Step(0, 4);
  EXPECT_EQ(Take(), (Calls{"a enter", "a leave"}));
  EXPECT_EQ(director->time(), 0);
  director->Stop();
  // Destroying the owner on enter brings the leave, whose reaction asks for the destruction again
  // from within the first. Two frames end before 0.1, so a and b stay out of the list.
  AddClip("c", 0, 1).react = [&](ClipBehaviour& clip, std::string_view what) { scene.DestroyNow(clip.owner); };
  director->Play();
  world.Step(0, 2);
  EXPECT_EQ(Take(), (Calls{"c enter", "c leave"}));
}

struct LabelClip final : ClipAsset {
  static std::span<const Field> Fields() {
    // Static because the returned span points into it.
    static const std::vector<Field> fields{FIELD(LabelClip, label), FIELD(LabelClip, value)};
    return fields;
  }
  std::string_view kind() const override { return "LabelClip"; }
  std::shared_ptr<ClipBehaviour> MakeBehaviour(SceneObject*) const override { return nullptr; }
  std::string label;
  int32_t value = 0;
};

TEST_F(TimelineTest, ABrokenClipStopsNoOther) {
  // The broken clip throws once more when the world ends.
  const auto errors = std::make_shared<int>();
  // The handler holds a share of the counter, so it can still count after the test's body has
  // returned.
  world.reportError = [errors](std::string_view) { ++*errors; };
  AddClip("broken", 0, 0.5).react = [](ClipBehaviour&, std::string_view) { throw std::runtime_error("broken"); };
  AddClip("sound", 0, 0.5);
  director->Play();
  world.Step(1, 1);
  EXPECT_EQ(Take(), (Calls{"broken enter", "sound enter"}));
  EXPECT_EQ(*errors, 1);
  director->SetTime(0.25);
  EXPECT_EQ(director->time(), 0.25);
}

TEST_F(TimelineTest, IsReadFromContent) {
  const ClipKind kinds[] = {ClipKind::Of<LabelClip>("LabelClip")};
  // The kind has to be registered before reading, since a clip's key in the JSON names its kind.
  ClipKind::Add(kinds);
  const auto json = Json::Parse(R"({"outputs": [
    {"name": "camera", "binds": "Animator", "tracks": {".": {"position": [[0, [0, 1, 0]], [2, [0, 4, 0]]]}}},
    {"name": "events", "clips": [{"at": 2.5, "length": 0.5, "LabelClip": {"label": "kick", "value": 3}},
                                 {"at": 1, "Unheard": {}}]}
  ]})");
  std::vector<std::string> errors;
  world.reportError = [&](std::string_view text) { errors.emplace_back(text); };
  ContentReader reader("clip.timeline.json");
  const auto timeline = ReadTimeline(reader, *json);
  // The last clip ends at 2.5 + 0.5, later than the camera's last key at 2.
  EXPECT_EQ(timeline->duration, 3);
  ASSERT_EQ(timeline->tracks.size(), 2u);
  EXPECT_EQ(timeline->tracks[0].target, TimelineTrack::Target::Animator);
  EXPECT_EQ(timeline->tracks[0].animation.size(), 1u);
  const auto* clip = dynamic_cast<LabelClip*>(timeline->tracks[1].clips[0].asset.get());
  ASSERT_NE(clip, nullptr);
  EXPECT_EQ(clip->label, "kick");
  EXPECT_EQ(clip->value, 3);
  ASSERT_EQ(errors.size(), 2u);
  // The unregistered kind "Unheard" stands in the fourth line of the text, and the message has to
  // lead there.
  EXPECT_NE(errors[0].find("clip.timeline.json:4"), std::string::npos) << errors[0];
}

}  // namespace
