/*
 * Checks the sound system's channels, fades, volumes, owners and sheet loading without playing
 * anything audible. The fixture writes small sheets whose cues have only a length, loads them for
 * a SoundManager and moves time on by stepping the world. Tests then play through the SOUND facade
 * or the players of the Sound singleton, which answer with a channel number or -1, and ask that
 * channel for its state. A sound ends purely by elapsed time, so most checks sit shortly before
 * and after the moment when something should change.
 */
#include "assets/AssetFile.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/SoundComponents.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "partner/StoredFiles.h"

#include <filesystem>
#include <fstream>

using namespace Orvane;
using FadeMode = SoundObject::FadeMode;

namespace {

/// A game with sheets of its own: silences of a known length.
class SoundSystemTest : public testing::Test {
 protected:
  // The cue numbers of the sheets written in SetUp; both have to agree.
  static constexpr int THEME = 1, MARCH = 2, KICK = 11, CHEER = 12, HELLO = 21, GOAL = 22;

  void SetUp() override {
    // The process number keeps test programs that run side by side out of each other's folder.
    f_folder = std::filesystem::temp_directory_path() / ("sounds" + std::to_string(getpid()));
    std::filesystem::create_directories(f_folder / "Sounds");
    engine::SetContentFolder(f_folder.string());
    world.reportError = [](std::string_view) {};
    Data::CreateInstance();
    auto* config = world.scene().Create("start")->AddComponent<SystemConfig>();
    // The tests rely on these limits: effects use channels 0 to 2, two pieces of music can
    // overlap, and voices end at channel 15.
    config->sound = {.streamMax = 2, .effectMax = 3, .voiceMax = 16};
    Object::SetSystemConfig(config);
    Sound::GetInstance();
    manager = TaskManager::GetInstance()->Add(MakeTask<SoundManager>());
    Write("BGM_Test", R"({"id": 1, "name": "Theme", "length": 10}, {"id": 2, "name": "March", "length": 10})");
    Write("SE_Test", R"({"id": 11, "name": "Kick", "length": 0.5}, {"id": 12, "name": "Cheer", "length": 2})");
    Write("VO_Test", R"({"id": 21, "name": "Hello", "length": 1}, {"id": 22, "name": "Goal", "length": 1})");
    SOUND::Init(manager);
    world.Step(1, 1);
  }
  void TearDown() override {
    // The content folder is a global setting that outlives the test, so it is reset before the
    // folder goes.
    engine::SetContentFolder("");
    std::filesystem::remove_all(f_folder);
  }

  void Write(const std::string& sheet, const std::string& cues) {
    // The stream is a temporary, so the file is closed at the end of this statement and complete
    // when the next one loads it.
    std::ofstream(f_folder / "Sounds" / (sheet + ".acb")) << R"({"cues": [)" << cues << "]}";
    EXPECT_TRUE(Resource::GetInstance()->LoadRsSound("Sounds/" + sheet, manager)) << sheet;
  }
  // Counts in frames of a thirtieth of a second; adding 0.5 rounds to the nearest, so 0.6 seconds
  // make 18 frames whichever way the float errs.
  void Seconds(float seconds) { world.Step(0, static_cast<int>(seconds * 30 + 0.5f)); }
  SoundObject& Effect(int channel) { return *Sound::GetInstance()->effects()[channel]; }
  static int PlayEffect(int number, int priority) {
    // Tests are not tasks, so the sound must not depend on an owner that leaves.
    return Sound::GetInstance()->effect().Play(number, {.priority = priority, .stopWhenExitedOwner = false});
  }
  bool IsLoaded(const std::string& sheet) const { return Resource::GetInstance()->GetRsSound("Sounds/" + sheet) != nullptr; }

  engine::World world;
  engine::Ref<SoundManager> manager;

 private:
  std::filesystem::path f_folder;
};

TEST_F(SoundSystemTest, ADamagedDownloadLeavesItsPlaceToWhatIsBuiltIn) {
  const std::string cached = AssetFile::GetTemporaryCacheDirectoryName(AssetFile::AssetBundleType::Necessary, true) +
                             AssetFile::MakeHashCodeFileName("Sounds/SE_Test") + ".acb";
  // SetUp has already loaded the sheet; without unloading it, the check at the end would prove
  // nothing.
  Resource::GetInstance()->UnloadRsObject("Sounds/SE_Test", manager);
  ASSERT_FALSE(IsLoaded("SE_Test"));
  // The misplaced quote makes this invalid JSON. External files come first in the mode set below,
  // so the damaged one is in line before the built-in sheet.
  KvSystem::StoredFiles::Write(cached, R"({"cues: [])");
  Resource::GetInstance()->SetLoadMode(LoadMode::PrioritizeExternal);
  Resource::GetInstance()->LoadRsObjectAsync(RsType::Sound, "Sounds/SE_Test", manager);
  world.Step(10, 10);
  engine::Files::Delete(cached);
  ASSERT_TRUE(IsLoaded("SE_Test"));
  EXPECT_EQ(PlayEffect(KICK, 100), 0);
}

TEST_F(SoundSystemTest, ChannelsGoByIdlenessThenPriority) {
  EXPECT_EQ(PlayEffect(CHEER, 128), 0);
  EXPECT_EQ(PlayEffect(KICK, 100), 1);
  EXPECT_EQ(PlayEffect(CHEER, 100), 2);
  // All three channels are busy and the lowest priority is 100; an equal one does not displace it.
  // With 101 the next call does, and of channels 1 and 2 it takes the first.
  EXPECT_EQ(PlayEffect(KICK, 100), -1);
  EXPECT_EQ(PlayEffect(KICK, 101), 1) << "the first of the lowest";
  EXPECT_EQ(PlayEffect(99, 500), -1) << "no sheet has the number";
  Seconds(0.6f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(1)) << "ends after its length without a device";
  // An idle channel reports -1 as its sound number.
  EXPECT_EQ(Effect(1).GetSoundNo(), -1);
  EXPECT_EQ(PlayEffect(CHEER, 0), 1) << "an idle channel asks for no priority";
  SOUND::SE().STOP_ALL(2);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING());
}

TEST_F(SoundSystemTest, PlaysAsOftenAsAskedAndAtItsSpeed) {
  // Kick lasts 0.5 seconds, so these take 1 second at half speed, 1.5 seconds for three rounds,
  // and no end at all for a count of -1. The checks fall at 0.9, 1.2 and 2 seconds.
  const int once = SOUND::SE().PLAY(KICK, 1, 0.5f), thrice = SOUND::SE().PLAY(KICK, 3, 1),
            endless = SOUND::SE().PLAY(KICK, -1, 1);
  Seconds(0.9f);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(once)) << "half the speed takes twice the time";
  Seconds(0.3f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(once));
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(thrice));
  Seconds(0.8f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(thrice));
  Seconds(20);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(endless));
  // With a fade the channel still counts as playing until the fade is over, here after half a
  // second.
  SOUND::SE().STOP(endless, 0.5f);
  Seconds(0.4f);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(endless));
  Seconds(0.2f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(endless));
}

TEST_F(SoundSystemTest, LoudnessIsTheProductOfAllLayers) {
  auto* source = Effect(0).GetComponent<engine::CueSource>();
  SOUND::SE().VOLUME_MASTER_SET(0.5f);
  // It has to repeat, as Cheer lasts 2 seconds and the steps below add up to 3.2.
  Sound::GetInstance()->effect().Play(CHEER, {.fadeTime = 0.5f, .playCount = -1});
  EXPECT_EQ(source->volume(), 0);
  Seconds(0.2f);
  // After 0.2 of 0.5 seconds the fade stands at 0.4, and times the master volume of 0.5 that gives
  // 0.2.
  EXPECT_NEAR(source->volume(), 0.2f, 1e-4f);
  Seconds(0.4f);
  EXPECT_NEAR(source->volume(), 0.5f, 1e-4f);
  Effect(0).SetVolume(SoundObject::VolumeType::Mute, 0.2f, 1);
  Seconds(0.5f);
  // Halfway from 1 to 0.2 the mute layer is at 0.6, which the master volume halves to 0.3; at its
  // goal of 0.2 the product is 0.1.
  EXPECT_NEAR(source->volume(), 0.3f, 1e-4f);
  Seconds(1);
  EXPECT_NEAR(source->volume(), 0.1f, 1e-4f);
  Effect(0).Stop(1, FadeMode::Out);
  Seconds(1.1f);
  EXPECT_EQ(source->volume(), 0);
  EXPECT_TRUE(Effect(0).IsPlaying()) << "silent, but not stopped";
}

TEST_F(SoundSystemTest, ASoundIsNotTurnedDownWithTheOneBefore) {
  // The first Kick is over after 0.6 seconds, so the second takes the same channel and must not
  // inherit its volume.
  SOUND::SE().VOLUME_SET(SOUND::SE().PLAY(KICK), 0.5f);
  Seconds(0.6f);
  EXPECT_EQ(Effect(SOUND::SE().PLAY(KICK)).GetVolume(), 1);
}

TEST_F(SoundSystemTest, EndsWithTheTaskThatStartedIt) {
  struct Noisy final : Task {
    // No owner is passed; the sound belongs to the task that is running at the time.
    void OnStart() override { channel = SOUND::SE().PLAY(CHEER, -1, 1); }
    int channel = -1;
  };
  engine::Own<Noisy> task = MakeTask<Noisy>();
  TaskManager::GetInstance()->Add(task);
  world.Step(2, 1);
  EXPECT_EQ(Effect(task->channel).GetOwner(), task.get());
  // The counterpart: equally endless, but told not to end with an owner.
  const int other = Sound::GetInstance()->effect().Play(CHEER, {.playCount = -1, .stopWhenExitedOwner = false});
  task->Exit();
  Seconds(0.4f);
  // The sound outlasts its task for a moment: still there 0.4 seconds after the exit, gone by 0.6.
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(task->channel));
  Seconds(0.2f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(task->channel));
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(other));
}

TEST_F(SoundSystemTest, MusicFadesIntoTheNextAndComesBackWhereItWas) {
  const int first = SOUND::BGM().PLAY(THEME, 0, false);
  // The piece is already playing, so it simply goes on and the call gives -1.
  EXPECT_EQ(SOUND::BGM().PLAY(THEME, 1, false), -1);
  Seconds(3);
  const int second = SOUND::BGM().PLAY(MARCH, 1, false);
  EXPECT_NE(first, second);
  EXPECT_EQ(SOUND::BGM().LAST_PLAYED_BGM_ID_GET(), THEME);
  // During the fade of one second both pieces play, each on a channel of its own.
  EXPECT_EQ(SOUND::BGM().PLAYING_SOUND_NO_GETS(), (std::vector<int32_t>{THEME, MARCH}));
  Seconds(1);
  EXPECT_EQ(SOUND::BGM().PLAYING_SOUND_NO_GET(), MARCH);
  const int again = SOUND::BGM().PLAY(THEME, 0, false);
  // Theme had played 3 seconds when March began, and it resumes there, not at the 4 seconds it had
  // reached when its fade ended. The tolerance of 70 ms covers two frames.
  EXPECT_NEAR(SOUND::BGM().TIME_GET(again), 3000, 70);
  // From 3 seconds on, 8 more pass the length of 10, so it must have started over.
  Seconds(8);
  EXPECT_TRUE(SOUND::BGM().IS_PLAYING(again)) << "music is endless";
  // Three screens within one fade.
  for (const int piece : {MARCH, THEME, MARCH}) {
    // Each change comes 0.3 seconds into a fade of 2 while there are just two channels, so a new
    // piece has to find a place although both may be in use.
    EXPECT_NE(SOUND::BGM().PLAY(piece, 2, false), -1);
    Seconds(0.3f);
  }
  Seconds(2);
  EXPECT_EQ(SOUND::BGM().PLAYING_SOUND_NO_GETS(), (std::vector<int32_t>{MARCH}));
  SOUND::BGM().STOP(0);
  SOUND::BGM().PLAY_HISTORY_CLEAR();
  // Once the history is cleared, Theme starts from the beginning instead of where it was left.
  EXPECT_EQ(SOUND::BGM().TIME_GET(SOUND::BGM().PLAY(THEME, 0, false)), 0);
}

TEST_F(SoundSystemTest, VoicesHaveFixedChannels) {
  AnnouncerVoiceInfo announcer;
  announcer.ID = 5;
  announcer.firstGoalVoiceID = GOAL;
  // The table keeps a pointer to this local, so it must live as long as voices are looked up.
  Data::tables().f_announcerVoiceInfoList.push_back(&announcer);
  EXPECT_EQ(SOUND::VOICE().PLAY(Define::AnnouncerVoice::FirstGoal), -1);
  SOUND::VOICE_ANNOUNCER_GROUP_SET(5, nullptr);
  // The announcer speaks on channel 14 and a voice without a channel number on 15, the last two of
  // 16. Before a group is set there is nothing to look up, hence the -1 above.
  EXPECT_EQ(SOUND::VOICE().PLAY(Define::AnnouncerVoice::FirstGoal), 14);
  EXPECT_EQ(SOUND::VOICE().PLAY(HELLO, 0, false), 15);
  Seconds(0.5f);
  // Hello is only half over, yet the new voice replaces it on the same channel and starts at 0.
  EXPECT_EQ(SOUND::VOICE().PLAY(GOAL, 0, false), 15);
  EXPECT_EQ(SOUND::VOICE().PLAYING_SOUND_NO_GETS(), (std::vector<int32_t>{GOAL, GOAL}));
  EXPECT_EQ(SOUND::VOICE().TIME_GET(15), 0);
  // Channel 40 lies beyond the 16 there are.
  EXPECT_EQ(SOUND::VOICE().PLAY(40, HELLO, 0, false), -1);
  CharacterVoiceInfo character;
  // Only the second home voice has a cue; -1 stands for none, so Home01 cannot be played.
  character.homeVoiceIDs = {-1, HELLO, -1};
  SOUND::VOICE_CHARACTER_GROUP_SET(3, &character);
  EXPECT_EQ(SOUND::VOICE().PLAY(3, Define::CharacterVoice::Home02), 3);
  EXPECT_EQ(SOUND::VOICE().PLAY(3, Define::CharacterVoice::Home01), -1);
}

TEST_F(SoundSystemTest, SheetsOfAGroupStayWhileTheyAreHeardOrShared) {
  std::array<SoundGroupInfo, 2> groups;
  groups[0].ID = 1;
  // Group 2 does not name BGM_Test but shares SE_Test, so the change of groups may release only
  // the first, and not before its music has stopped.
  groups[0].winBGMSheetName = groups[0].loseBGMSheetName = "BGM_Test";
  groups[0].winBGMID = THEME;
  groups[0].goalJingleSheetName = groups[1].goalJingleSheetName = "SE_Test";
  groups[1].ID = 2;
  for (SoundGroupInfo& group : groups) Data::tables().f_soundGroupInfoList.push_back(&group);
  SOUND::SOUND_GROUP_SET(1);
  SOUND::BGM().PLAY(Define::BGM::Win);
  SOUND::SOUND_GROUP_SET(2);
  world.Step(3, 3);
  EXPECT_TRUE(IsLoaded("BGM_Test")) << "the music still plays";
  SOUND::BGM().STOP();
  world.Step(3, 3);
  EXPECT_FALSE(IsLoaded("BGM_Test"));
  EXPECT_TRUE(IsLoaded("SE_Test"));
}

TEST_F(SoundSystemTest, TheBackgroundHoldsAllSound) {
  const int channel = SOUND::SE().PLAY(KICK, 1, 1);
  Seconds(0.2f);
  world.SetPaused(true);
  // Kick has 0.3 seconds left. Had time gone on during the pause it would be long over; it ends
  // only after another 0.4 seconds of running.
  Seconds(5);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(channel));
  world.SetPaused(false);
  Seconds(0.4f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(channel));
}

TEST_F(SoundSystemTest, APausedEffectStartsAnew) {
  const int channel = SOUND::SE().PLAY(KICK);
  Seconds(0.3f);
  SOUND::SE().PAUSE(channel, true);
  Seconds(5);
  EXPECT_TRUE(SOUND::SE().IS_PLAYING(channel));
  SOUND::SE().PAUSE(channel, false);
  // Paused at 0.3 seconds, it goes back to 0 and so needs its full 0.5 again.
  EXPECT_EQ(SOUND::SE().TIME_GET(channel), 0);
  Seconds(0.6f);
  EXPECT_FALSE(SOUND::SE().IS_PLAYING(channel));

  // One that has ended does not.
  const int64_t ended = SOUND::SE().TIME_GET(channel);
  for (const bool paused : {true, false}) SOUND::SE().PAUSE(channel, paused);
  Seconds(0.2f);
  // Had the pause restarted the ended sound, its time would have moved in these 0.2 seconds.
  EXPECT_EQ(SOUND::SE().TIME_GET(channel), ended);
}

}  // namespace
