#include "script/story/StoryPlayer.h"
#include "ui/Screens.h"

#include "ui/MenuFixture.h"

using StoryPlayerTest = MenuTest;

TEST_F(StoryPlayerTest, StoriesFollowOneAnotherWhileTheRestStandsStill) {
  constexpr int32_t STORY = 229900010;
  int ended = 0;
  const Task* other = Add<Task>();
  auto* story = Add<StoryPlayer>(std::deque{STORY, STORY}, StoryPlayer::CallbackMethodPlayEnded([&ended] { ++ended; }));
  Screens().storyPlayer = story;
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
