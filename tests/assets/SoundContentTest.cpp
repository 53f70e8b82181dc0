/*
 * Reads every sound sheet in the content folder, gathers the cues by number, and then checks that
 * the numbers the game's enums name are among them.
 */
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/SoundSheet.h"
#include "framework/Define.h"

using namespace Orvane;

/// What the game plays by a fixed number is in the starter content, each number once.
TEST(SoundContent, EveryFixedNumberHasItsCue) {
  std::map<int32_t, std::string> cues;
  std::vector<std::string> errors;
  for (const std::string& file : engine::Files::List(engine::ContentFolder() + "Sounds")) {
    const auto sheet = engine::SoundSheet::Read(file, errors);
    ASSERT_NE(sheet, nullptr) << file;
    for (const engine::SoundCue& cue : sheet->cues()) {
      // This number may turn up twice; for any other, emplace returns false on the second cue and
      // the check fails.
      const bool shared = cue.id == +Define::CommonVoice::Config;  // an effect and a voice
      EXPECT_TRUE(cues.emplace(cue.id, cue.name).second || shared) << file << " " << cue.id;
    }
  }
  // Read adds to the same list for each sheet, so one check covers them all.
  EXPECT_EQ(errors, std::vector<std::string>());
  using enum Define::SE;
  for (auto se : {Cancel, Decide, Error, Select, BallIsKicked01, Cheer, Goal, Whistle, TelopCountershoot, EmotionHappy,
                  MessageBoy, FiguregetChance})
    EXPECT_TRUE(cues.contains(+se)) << +se;
  using Define::BGM, Define::Jingle;
  for (BGM bgm : {BGM::Title, BGM::Tutorial, BGM::HalfTime, BGM::Tournament, BGM::Gacha})
    EXPECT_TRUE(cues.contains(+bgm)) << +bgm;
  // Counts through the numbers, so the twelve must be consecutive.
  for (int32_t eyecatch = +Jingle::Eyecatch01; eyecatch <= +Jingle::Eyecatch12; ++eyecatch) EXPECT_TRUE(cues.contains(eyecatch));
}
