// Who greets the player at home, and the stamps that are at hand in a match.
#include "EventFixture.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "player/HomeEntities.h"
#include "player/ProfileEntities.h"
#include "player/StampDecks.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "screens/homecharacter/HomeCharacterPlayer.h"
#include "screens/homecharacter/HomeGreeting.h"
#include "script/ScriptPlayer.h"
#include "ui/Screens.h"

namespace Orvane {

struct GreetingTest : EventTest {
  static constexpr int32_t FIRST = 10001, OTHER = 10002;

  GreetingTest() { Flags().homeCharacterReleased = Flags().tutorialFinished = true; }

  HomeCharacterEntity& Entity() { return *session.player.homeCharacter; }
  /// The number of the line that home has it say, from 1; 0 for silence.
  int32_t ComeHome() {
    // Cleared first, so that a Prepare which chooses nothing counts as silence and not as the line
    // before. The last three digits of the ID are the line's number: an ID ending in 002 gives 2.
    Choices().homeCharacterVoiceInfo = nullptr;
    HomeGreeting::Prepare(*home);
    return Choices().homeCharacterVoiceInfo != nullptr ? Choices().homeCharacterVoiceInfo->ID % 1000 : 0;
  }
  static void Sleep(int64_t days) { Work().SetUnixTime(Work().GetUnixTime() + days * DAY); }

  Menu* home = session.Add<Menu>();
};

TEST_F(GreetingTest, EachDayHasALineOfItsOwn) {
  EXPECT_EQ(ComeHome(), 1);
  EXPECT_EQ(Entity().characterID, FIRST);
  EXPECT_TRUE(HomeGreeting::IsFirstDay());
  EXPECT_EQ(ComeHome(), 0) << "once a day is enough";
  // Clearing this flag brings back the line of the same day, not the next one. A new day needs no
  // clearing, as the following step shows.
  Flags().homeCharacterPlayed = false;
  EXPECT_EQ(ComeHome(), 1) << "the game was started anew";
  Sleep(1);
  EXPECT_EQ(ComeHome(), 2);
  EXPECT_FALSE(HomeGreeting::IsFirstDay());
  EXPECT_EQ(session.player.homeCharacterVoiceDictionary.size(), 2u);

  Entity().nextCharacterID = OTHER;
  EXPECT_EQ(ComeHome(), 0) << "a choice waits for the next day";
  Sleep(1);
  EXPECT_EQ(ComeHome(), 1);
  EXPECT_EQ(Entity().characterID, OTHER);
  Entity().nextCharacterID = FIRST;
  Sleep(1);
  EXPECT_EQ(ComeHome(), 3) << "who comes back goes on";

  // Zero stands for nobody. It is not used up by the first silent day, so the second one is silent
  // too.
  Entity().nextCharacterID = 0;
  Sleep(1);
  EXPECT_EQ(ComeHome(), 0);
  Sleep(1);
  EXPECT_EQ(ComeHome(), 0) << "nobody means nobody until there is another choice";
}

TEST_F(GreetingTest, OnTheFirstDayAChoiceCountsAtOnce) {
  ComeHome();
  // This sets the present character and not nextCharacterID as above, and so the new one speaks on
  // the same day, though FIRST has already greeted.
  Entity().characterID = OTHER;
  EXPECT_EQ(ComeHome(), 1);
  EXPECT_EQ(Choices().homeCharacterInfo->ID, OTHER);
  EXPECT_FALSE(HomeGreeting::IsFirstDay()) << "only the first choice";
}

TEST_F(GreetingTest, ALineIsSaidToItsEnd) {
  ComeHome();
  HomeCharacterPlayer* talk =
      session.Add<HomeCharacterPlayer>(*Choices().homeCharacterVoiceInfo, HomeCharacterPlayer::SceneType::Home);
  Screens().homeCharacterPlayer = talk;
  // The player may vanish while the world steps. This reference then compares equal to nullptr, so
  // it is tested before IsExited, and the plain pointer is not used again.
  const engine::Ref<HomeCharacterPlayer> running(talk);
  bool written = false;
  // The limit of 1200 steps turns a line that never ends into a failure instead of an endless
  // loop.
  for (int i = 0; i < 1200 && running != nullptr && !running->IsExited(); ++i) {
    session.world.Step(1, 1);
    // One step with the whole message in the balloon is enough; the result is kept, as the balloon
    // may be gone by the end.
    for (const auto& sprite : Work().menuSpriteList)
      written |= sprite != nullptr && sprite->GetName() == "HomeCharacterBalloon" &&
                 sprite->GetText("text_talk") == Choices().homeCharacterVoiceInfo->message;
  }
  EXPECT_TRUE(written);
  EXPECT_TRUE(running == nullptr || running->IsExited());
}

TEST_F(GreetingTest, StampsStayWhereThePlayerHasPutThem) {
  StampDecks::Decks decks = StampDecks::Load();
  const auto& stamps = Data::GetStampList();
  EXPECT_EQ(decks[0].front(), stamps.front());
  EXPECT_EQ(decks[0], decks[1]);
  // Makes the first deck differ from the second, which was equal to it. The emptied place must
  // survive saving as nullptr and not be filled up.
  std::swap(decks[0][0], decks[0][7]);
  decks[0][3] = nullptr;
  StampDecks::Save(decks);
  EXPECT_EQ(StampDecks::Load(), decks);
  // After the swap this is the stamp that used to be eighth. Nothing is saved again, so it is Load
  // that leaves out what the player does not own.
  session.player.stampDictionary.Remove(decks[0][0]->ID);
  EXPECT_EQ(StampDecks::Load()[0][0], nullptr) << "whoever plays now has not got it";
}

}  // namespace Orvane
