/*
 * Plays stories from a queue in the world of the menu fixture and checks what StoryPlayer does to
 * everything around it: other tasks pause, the callback runs at the end, and the flags of the
 * shown bases are put right afterwards.
 */
#include "script/story/StoryPlayer.h"
#include "ui/Dialog.h"
#include "ui/Screens.h"

#include "ui/MenuFixture.h"

using StoryPlayerTest = MenuTest;

TEST_F(StoryPlayerTest, StoriesFollowOneAnotherWhileTheRestStandsStill) {
  constexpr int32_t STORY = 229900010;
  int ended = 0;
  const Task* other = Add<Task>();
  auto* story = Add<StoryPlayer>(std::deque{STORY, STORY}, StoryPlayer::CallbackMethodPlayEnded([&ended] { ++ended; }));
  Screens().storyPlayer = story;
  // Stop ends just the story that is playing. The queue holds two, so the second pass waits for
  // the next one, and the callback has to stay silent in both.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(StepUntil([story] { return story->IsPlaying(); }));
    world.Step(5, 5);
    EXPECT_TRUE(other->IsPausing());
    EXPECT_EQ(ended, 0);
    story->Stop();
  }
  EXPECT_TRUE(StepUntil([&ended] { return ended == 1; }));
  EXPECT_FALSE(other->IsPausing());
  world.Step(5, 5);
  EXPECT_EQ(ended, 1);
}

TEST_F(StoryPlayerTest, OnlyADialogThatIsStillOpenLiesOverEverythingAfterwards) {
  auto* dialog = Add<OKDialog>("That did not work");
  EXPECT_TRUE(StepUntil([dialog] { return dialog->IsOpened(); }));
  const int32_t bases = Work().baseShownFlags;
  EXPECT_NE(bases, 0);
  for (const bool answered : {false, true}) {
    auto* story = Add<StoryPlayer>(std::deque{229900010}, StoryPlayer::CallbackMethodPlayEnded());
    EXPECT_TRUE(StepUntil([story] { return story->IsPlaying(); }));
    // It still closes when the story ends.
    if (answered) dialog->Close();
    world.Step(1, 1);
    story->Exit();
    world.Step(1, 1);
    // The flags must follow the dialog as it is now, not as it was when the story began.
    EXPECT_EQ(Work().baseShownFlags, answered ? 0 : bases);
  }
}
