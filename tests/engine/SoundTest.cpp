/*
 * Checks sound from the written tone line up to what a device would play. Tone lines are rendered
 * to samples and measured by zero crossings and loudness, and sheets of cues are read from a file
 * or made in memory. Players take their cue from a sheet on a SoundStage and move only when the
 * stage is advanced, so the tests count frames instead of waiting. The recording tests write the
 * mixed sound to a file and read its peak back, and the last one runs through OpenAL with a silent
 * driver.
 */
#include "engine/SoundComponents.h"
#include "engine/SoundTone.h"
#include "engine/World.h"

#include <filesystem>
#include <fstream>
#include <thread>

namespace engine {
namespace {

// A line that does not parse fails the test here and gives no samples, so callers that index the
// result need a line that parses.
std::vector<int16_t> Render(const char* line) {
  std::string error;
  auto tone = SoundTone::Parse(line, error);
  EXPECT_TRUE(tone) << line << ": " << error;
  return tone ? tone->Render() : std::vector<int16_t>();
}

// Counts the steps from below zero to zero or above, one for each period of a plain wave. The
// samples must reach up to `to`. A wave that starts at zero has no negative sample before it, so
// its first period may go uncounted.
int Crossings(const std::vector<int16_t>& samples, size_t from, size_t to) {
  int count = 0;
  for (size_t i = from + 1; i < to; ++i) count += samples[i - 1] < 0 && samples[i] >= 0;
  return count;
}

TEST(SoundTone, NotesHaveTheirPitchAndLength) {
  // A note without a length lasts one beat, and a beat is a second unless the tempo says
  // otherwise: tempo=30 makes it 2 seconds. In the fifth case half a second of rest and half a
  // second at 200 give 100 periods, and three repeats last 3 seconds. In the last one, two beats
  // at tempo 120 are a silent second before the half-second note, hence 1.5 seconds and no
  // periods.
  struct {
    const char* line;
    double seconds;
    int periods;  // within the first second
  } cases[] = {
      {"sine A4", 1, 440},
      {"triangle 100:2", 2, 100},
      {"square A3 tempo=30", 2, 220},
      {"saw C#5 release=0", 1, 554},
      {"sine -:0.5 200:0.5 repeat=3", 3, 100},
      {"sine 100>400", 1, 216},  // falls or rises by equal shares: (400 - 100) / ln 4
      {"sine 300 | sine -:4", 4, 300},
      {"sine 50 start=2 tempo=120", 1.5, 0},
  };
  for (const auto& c : cases) {
    auto samples = Render(c.line);
    EXPECT_EQ(samples.size(), static_cast<size_t>(c.seconds * SoundTone::RATE)) << c.line;
    // The tolerance of two covers a period cut off at either end of the second.
    EXPECT_NEAR(Crossings(samples, 0, SoundTone::RATE), c.periods, 2) << c.line;
  }
}

TEST(SoundTone, EveryWaveIsHeardAndDecayDiesAway) {
  for (const char* line : {"sine C4", "triangle C4", "square C4", "saw C4", "noise 800", "noise 800 band=1", "noise 9000"}) {
    double loud = 0, late = 0;
    // The second rendering differs only in its decay, so silence in its later half comes from that
    // and not from the wave.
    auto steady = Render(line), dying = Render((std::string(line) + " decay=0.3").c_str());
    for (size_t i = 0; i < steady.size(); ++i) loud += std::pow(steady[i] / 32767.0, 2);
    for (size_t i = dying.size() / 2; i < dying.size(); ++i) late += std::pow(dying[i] / 32767.0, 2);
    // The notes last one second, so dividing the sum of squares by RATE gives the mean square, and
    // the root is the loudness as a share of full scale.
    EXPECT_GT(std::sqrt(loud / SoundTone::RATE), 0.1) << line;
    EXPECT_LT(std::sqrt(late / SoundTone::RATE), 0.01) << line;
  }
}

TEST(SoundTone, SaysWhatWasExpected) {
  // These include a length of zero, one far too long and a volume that reads as a number but is
  // not one. Whatever the fault, the message has to say what was expected.
  for (const char* line : {"", "flute C4", "sine", "sine H4", "sine C", "sine C4:x", "sine C4:0", "sine C4 volume=loud",
                           "sine C4 colour=1", "sine C4 | ", "sine 5:999999", "sine C4 volume=nan"}) {
    std::string error;
    EXPECT_FALSE(SoundTone::Parse(line, error)) << line;
    EXPECT_NE(error.find("expected"), std::string::npos) << line;
  }
}

TEST(SoundSheet, LeavesOutWhatIsWrongAndNamesTheLine) {
  // The process id keeps test runs at the same time out of each other's folder.
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("sheet" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  std::string path = folder / "SE_Test.acb";
  // The stream is a temporary, so it is closed at the end of this statement and the sheet below
  // reads a complete file.
  std::ofstream(path) << R"({"cues": [
    {"id": 7, "name": "Click", "tone": "square C6:0.05"},
    {"id": 8, "name": "Broken", "tone": "square X"},
    {"id": 9, "name": "Lost", "file": "nowhere.ogg"},
    {"id": 10, "name": "Breath", "length": 0.5},
    {"id": 11, "name": "Endless", "length": 1e12}
  ]})";
  SoundStage stage;
  std::vector<std::string> errors;
  // A sheet with faulty cues still counts as added, while a file that is not there gives false.
  // Both report: three cues and the absent file make four errors.
  EXPECT_TRUE(stage.AddSheet("SE_Test", path, errors));
  EXPECT_FALSE(stage.AddSheet("None", folder / "None.acb", errors));
  ASSERT_EQ(errors.size(), 4u);
  EXPECT_NE(errors[0].find("SE_Test.acb:3: expected a note"), std::string::npos) << errors[0];
  EXPECT_NE(errors[1].find("SE_Test.acb:4: expected a sound file"), std::string::npos) << errors[1];
  EXPECT_NE(errors[2].find("SE_Test.acb:6: expected"), std::string::npos) << errors[2];
  const SoundSheet* sheet = stage.FindSheet("SE_Test");
  ASSERT_EQ(sheet->cues().size(), 2u);
  EXPECT_EQ(sheet->Find("Breath")->id, 10);
  // The file gives no length for this cue, so it comes from the tone: 0.05 of a one-second beat.
  EXPECT_FLOAT_EQ(sheet->Find("Click")->length, 0.05f);
  EXPECT_EQ(sheet->Find("Lost"), nullptr);
  stage.RemoveSheet("SE_Test");
  EXPECT_EQ(stage.FindSheet("SE_Test"), nullptr);
  std::filesystem::remove_all(folder);
}

class SoundPlayerTest : public testing::Test {
 protected:
  using Status = SoundPlayer::Status;
  static constexpr float FRAME = 0.03125f;  // 32 frames a second, exact in binary

  void SetUp() override {
    // The stage gets no device, so the time of a player comes from Advance alone.
    stage.AddSheet("Test", SoundSheet::Make({{1, "Second", "sine A4", "", 1}, {2, "Breath", "", "", 0.25f}}));
    player.SetCue(stage.FindSheet("Test")->Find("Second"));
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) stage.Advance(FRAME);
  }

  // The stage is declared before the player that refers to it, so it is built first and destroyed
  // last.
  SoundStage stage;
  SoundPlayer player{stage};
};

TEST_F(SoundPlayerTest, EndsAfterItsLengthWithoutADevice) {
  EXPECT_EQ(player.status(), Status::Stopped);
  player.Play();
  EXPECT_EQ(player.status(), Status::Preparing);
  // The first frame only turns Preparing into Playing. The other 31 count 31 * 31.25 = 968.75 ms,
  // which time() cuts to 968, and one more frame reaches the full second.
  Frames(1 + 31);
  EXPECT_EQ(player.status(), Status::Playing);
  EXPECT_EQ(player.time(), 968);
  Frames(1);
  EXPECT_EQ(player.status(), Status::PlayEnded);
  Frames(100);
  EXPECT_EQ(player.status(), Status::PlayEnded);
  player.Play();
  EXPECT_TRUE(player.IsPlaying());
  player.Stop();
  EXPECT_EQ(player.status(), Status::Stopped);
  EXPECT_EQ(player.time(), 0);
}

TEST_F(SoundPlayerTest, PitchLoopAndStartTime) {
  player.SetPitch(2);
  player.Play();
  // At double pitch the one-second cue is over after 16 counted frames, half of its usual 32.
  Frames(1 + 16);
  EXPECT_EQ(player.status(), Status::PlayEnded);

  player.SetPitch(1);
  player.SetLoop(true);
  // The start lies beyond the cue of 1000 ms, so a loop wraps it to 1250 - 1000 = 250. Five whole
  // rounds later the time is 250 again.
  player.SetStartTime(1250);
  player.Play();
  EXPECT_EQ(player.time(), 250);
  Frames(1 + 32 * 5);
  EXPECT_EQ(player.status(), Status::Playing);
  EXPECT_EQ(player.time(), 250);

  player.SetLoop(false);
  player.Play();
  Frames(2);
  EXPECT_EQ(player.status(), Status::PlayEnded) << "a start behind the end still ends";
}

TEST_F(SoundPlayerTest, APauseHoldsTheTimeAndAPlayEndsThePause) {
  player.Play();
  // Eight counted frames are a quarter of a second. The fifty paused ones add nothing, and the
  // status stays Playing throughout.
  Frames(1 + 8);
  player.Pause(true);
  Frames(50);
  EXPECT_EQ(player.status(), Status::Playing);
  EXPECT_EQ(player.time(), 250);
  player.Pause(false);
  Frames(8);
  EXPECT_EQ(player.time(), 500);
  player.Pause(true);
  player.Play();
  EXPECT_FALSE(player.paused());
  EXPECT_EQ(player.time(), 0);
}

TEST_F(SoundPlayerTest, OutlivesItsSheetAndItsStage) {
  player.Play();
  // Taking away the cue and then its sheet must not cut off a sound that has begun. The missing
  // cue matters only for the next Play, which leaves the status as it was.
  player.SetCue(nullptr);
  stage.RemoveSheet("Test");
  Frames(1 + 32);
  EXPECT_EQ(player.status(), Status::PlayEnded);
  player.Play();
  EXPECT_EQ(player.status(), Status::PlayEnded) << "nothing to play";

  auto shortLived = std::make_unique<SoundStage>();
  SoundPlayer orphan(*shortLived);
  // The stage goes first here, so Play and Stop must cope without one.
  shortLived.reset();
  orphan.Play();
  orphan.Stop();
}

TEST(CueSource, PlaysInTheSceneWhateverTheGamesTime) {
  World world;
  Sounds().AddSheet("Test", SoundSheet::Make({{1, "Whistle", "sine 2000", "", 0.5f}}));
  auto* source = world.scene().Create("channel")->AddComponent<CueSource>();
  source->cueSheet = "Test";
  source->cueName = "Missing";
  source->Play();
  EXPECT_EQ(source->status(), SoundPlayer::Status::Stopped);
  source->cueName = "Whistle";
  // The cue of half a second now lasts a whole one. After the starting frame, 29 frames fall short
  // of that and 31 pass it, which fits steps of about a thirtieth of a second.
  source->SetTimeStretch(2);
  source->Play();
  // A stopped game clock must not hold up the sound.
  world.clock().timeScale = 0;
  world.Step(0, 1 + 29);
  EXPECT_EQ(source->status(), SoundPlayer::Status::Playing) << "half the speed takes twice the time";
  world.Step(0, 2);
  EXPECT_EQ(source->status(), SoundPlayer::Status::PlayEnded);
}

/// Listens to what would come out of a loudspeaker.
class SoundRecordingTest : public testing::Test {
 protected:
  static constexpr float FRAME = 0.03f;  // three periods of the cue: two of them add up in whatever frame they begin
  using Players = std::vector<std::unique_ptr<SoundPlayer>>;

  void TearDown() override { std::filesystem::remove(f_path); }

  /// The loudest sample from frame `from` on, of ten frames before each of which `act` may do something.
  int Peak(const std::function<void(int frame, Players& players)>& act, int from = 0) const {
    SoundStage stage;
    // Each call has a stage and a recording of its own, so peaks from different calls can be
    // compared.
    stage.SetDevice(RecordSound(f_path));
    stage.AddSheet("Test", SoundSheet::Make({{1, "Box", "sine 100 volume=0.3", "", 1}}));
    Players players;
    for (int i = 0; i < 10; ++i) {
      players.push_back(std::make_unique<SoundPlayer>(stage));
      players.back()->SetCue(stage.FindSheet("Test")->Find("Box"));
    }
    for (int frame = 0; frame < 10; ++frame) {
      // The action comes before the advance, so a Play belongs to the sound of the same frame.
      act(frame, players);
      stage.Advance(FRAME);
    }
    // The recording has to be finished before it is measured and read below, so the device goes
    // first.
    stage.SetDevice(nullptr);
    SoundCue recorded{.file = f_path};
    EXPECT_EQ(recorded.Measure(), "");
    EXPECT_NEAR(recorded.length, 10 * FRAME, 0.001f);
    const SoundSamples samples = SoundSamples::Of(recorded);
    int peak = 0;
    // The ten frames are equally long, so a tenth of the samples times `from` is where that frame
    // begins.
    for (size_t i = samples.data.size() / 10 * static_cast<size_t>(from); i < samples.data.size(); ++i)
      peak = std::max(peak, std::abs(samples.data[i]));
    return peak;
  }

 private:
  const std::string f_path = std::filesystem::temp_directory_path() / ("recording" + std::to_string(getpid()) + ".wav");
};

TEST_F(SoundRecordingTest, ACueThatBeginsSeveralTimesInAFrameIsHeardOnce) {
  const int once = Peak([](int frame, Players& players) {
    if (frame == 0) players[0]->Play();
  });
  EXPECT_GT(once, 5000);
  const int together = Peak([](int frame, Players& players) {
    for (auto& player : players)
      if (frame == 0) player->Play();
  });
  EXPECT_NEAR(together, once, 10);
  const int again = Peak([](int frame, Players& players) {
    for (int i = 0; i < 3; ++i)
      if (frame == 0) players[0]->Play();
  });
  EXPECT_NEAR(again, once, 10) << "by the same player, whose sound before rings out";
  // The starts are one frame apart, which is three whole periods, so the two waves run in step and
  // their peaks add up.
  const int apart = Peak([](int frame, Players& players) {
    if (frame < 2) players[static_cast<size_t>(frame)]->Play();
  });
  EXPECT_NEAR(apart, once * 2, 100) << "one after the other they are two";

  // Of two starts in the same frame the louder one counts: 0.5 gives half the peak, where a sum
  // would give three quarters and the first player alone a quarter.
  const int loudest = Peak([](int frame, Players& players) {
    players[0]->SetVolume(0.25f);
    players[1]->SetVolume(0.5f);
    for (size_t i = 0; i < 2; ++i)
      if (frame == 0) players[i]->Play();
  });
  EXPECT_NEAR(loudest, once / 2, 10);
  // Listening begins at frame 5, after the first player has stopped, so what is heard must belong
  // to the second.
  const int left = Peak(
      [](int frame, Players& players) {
        for (size_t i = 0; i < 2; ++i)
          if (frame == 0) players[i]->Play();
        if (frame == 3) players[0]->Stop();
      },
      5);
  EXPECT_NEAR(left, once, 10) << "the second one goes on when the first one ends";
}

// The library's own silent driver runs everything but the loudspeaker.
TEST(SoundDevice, PlaysThroughOpenAL) {
  // OpenAL Soft picks its driver from this variable when it starts up, so it must be set before
  // the device is opened.
  setenv("ALSOFT_DRIVERS", "null", 1);
  SoundStage stage;
  stage.SetDevice(OpenSoundDevice());
  stage.AddSheet("Test", SoundSheet::Make({{1, "Click", "square C6:0.05", "", 0.05f}, {2, "Tune", "sine C4 E4 G4", "", 3}}));
  std::vector<std::unique_ptr<SoundPlayer>> players;
  // Odd players click and even ones play the tune. Only multiples of four loop, so 20 of the 80 go
  // on for good.
  for (int i = 0; i < 80; ++i) {
    players.push_back(std::make_unique<SoundPlayer>(stage));
    players.back()->SetCue(stage.FindSheet("Test")->Find(i % 2 != 0 ? "Click" : "Tune"));
    players.back()->SetLoop(i % 4 == 0);
    players.back()->Play();
  }
  auto starting = [&] {
    return std::ranges::any_of(players, [](auto& p) { return p->status() == SoundPlayer::Status::Preparing; });
  };
  // Unlike the tests above, this one lets real time pass too, and goes on only when no player is
  // still Preparing.
  while (starting()) {
    stage.Advance(0.001f);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  for (auto& player : players) {
    player->SetVolume(0.5f);
    player->Pause(true);
    // Play starts the paused players afresh, as the loop at the end relies on.
    player->Play();
  }
  stage.RemoveSheet("Test");
  // Each step is longer than the tune of 3 seconds. Two are taken because the first one after a
  // Play may do no more than start the sound.
  stage.Advance(10);
  stage.Advance(10);
  for (int i = 0; i < 80; ++i) EXPECT_EQ(players[i]->IsPlaying(), i % 4 == 0) << i;
  stage.SetDevice(nullptr);
  // Most players go while the stage remains but its device is gone. The last ten go at the end of
  // the test, still before the stage.
  players.resize(10);
}

}  // namespace
}  // namespace engine
