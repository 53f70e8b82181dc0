// Cards of missions and the book of characters: what is done is rewarded once.
#include "../repository/NewGame.h"
#include "backend/requests/MissionClear.h"
#include "masterdata/Missions.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/NewPlayer.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/RankingEntities.h"
#include "rules/GameInfo.h"
#include "screens/book/CharacterBook.h"
#include "screens/book/Record.h"
#include "screens/missions/BeginnerGuide.h"
#include "screens/profile/CharacterProfile.h"
#include "script/story/StoryPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::MissionClear;

// The tests put the player's missions and records into a known state, then work the screens by
// pressing buttons and stepping the world. The record manager and mission checker are set up here
// because the tests reach them through Work().
struct CardsTest : NewGame {
  CardsTest() {
    GiveFirstTeam();
    Work().recordManager = std::make_shared<RecordManager>();
    Work().missionChecker = std::make_shared<MissionChecker>();
  }

  // Null when no visible sprite has the name. TakeAll() asks anew at each step, since dialogs come
  // and go.
  MenuSprite* FindSprite(std::string_view name) {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->GetName() == name && sprite->IsShown()) return sprite;
    return nullptr;
  }
  /// Through all rewards that are shown, until the screen rests.
  void TakeAll(const BeginnerGuide& guide) {
    // The limit keeps a screen that never rests from hanging the test. Reaching it is not reported
    // here, so the caller has to check rests() afterwards.
    for (int step = 0; step < 3000 && !rests(guide); ++step) {
      session.world.Step(1, 1);
      MenuSprite* dialog = FindSprite("ItemGetDialog");
      // Pressed only at every thirtieth step, which leaves a dialog time to react before it could
      // be pressed again.
      if (dialog != nullptr && step % 30 == 0) dialog->SetButtonStatus(ButtonStatus::Decided, "button_ok");
    }
  }
  /// Presses a part of whatever shows one by that name.
  bool Press(const PartAddress& button) {
    // A copy is walked, because the steps taken inside the loop may change the list itself.
    for (const auto& sprite : std::vector(Work().menuSpriteList)) {
      if (!sprite || !sprite->IsShown() || !sprite->IsButtonEnabled(button)) continue;
      sprite->SetButtonStatus(ButtonStatus::Decided, button);
      // The press is given time to take effect, so that the next call already finds the dialog it
      // opened.
      for (int i = 0; i < 60; ++i) session.world.Step(1, 1);
      return true;
    }
    return false;
  }
  template <class Screen>
  Screen* Open() {
    auto* screen = session.Add<Screen>();
    // EXPECT rather than ASSERT, since ASSERT can only be used in functions that return nothing.
    EXPECT_TRUE(session.StepUntil([screen] { return screen->IsOpened(); }));
    for (int i = 0; i < 60; ++i) session.world.Step(1, 1);
    return screen;
  }
  static bool rests(const BeginnerGuide& guide) { return guide.IsOpened() && guide.IsResting(); }
};

TEST_F(CardsTest, AFullCardGivesSomethingMore) {
  MissionChecker& missions = *Work().missionChecker;
  // This fills the dictionary of cards, so it has to come before the first of them is taken.
  missions.CheckMission();
  ASSERT_EQ(session.player.beginnerGuideDictionary.size(), 3u);
  BeginnersGuideEntity& card = *session.player.beginnerGuideDictionary.begin()->second;
  // All but the last, which a match brings.
  for (size_t place = 1; place < card.missions.size(); ++place) card.missions[place].achieved = true;
  ASSERT_FALSE(card.missions[0].achieved);
  const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
  // The one mission still open is left to the records: a match is started and finished, and its
  // place is filled without touching the card.
  Work().recordManager->RecordGameStarted();
  Work().recordManager->RecordGameFinished(game, 0, 1, false);

  // Counted before the guide opens, because the guide hands out the rewards: nine for the missions
  // and a tenth for the full card.
  const size_t mails = session.player.mailList.size();
  auto* guide = session.Add<BeginnerGuide>();
  TakeAll(*guide);
  ASSERT_TRUE(rests(*guide));
  EXPECT_EQ(session.player.mailList.size(), mails + 10) << "nine missions and the card";
  EXPECT_GT(card.completedDate, 0);
  // Zero although a card has just been completed, so what has been collected no longer counts.
  EXPECT_EQ(missions.GetClearedBeginnersGuideNum(), 0);
  guide->Leave(0);
  // The task may be destroyed once it has left. The Ref then turns null, where the plain pointer
  // would dangle.
  EXPECT_TRUE(session.StepUntil([guide = engine::Ref<Task>(guide)] { return guide == nullptr || guide->IsExited(); }));

  // It is saved, and nothing waits a second time.
  session.Load();
  EXPECT_EQ(session.player.mailList.size(), mails + 10);
  auto* again = session.Add<BeginnerGuide>();
  ASSERT_TRUE(session.StepUntil([again] { return rests(*again); }));
  EXPECT_EQ(session.player.mailList.size(), mails + 10);
}

TEST_F(CardsTest, ACardCountsWhatIsDoneOnIt) {
  constexpr int32_t LANTERN_CUP = 390010100, WELCOME = 390010200;
  MissionChecker& missions = *Work().missionChecker;
  missions.CheckMission();
  auto& cards = session.player.eventCardMissionDictionaey;
  for (size_t place = 0; place < 8; ++place) cards[WELCOME]->missions[place].achieved = true;
  // The first eight places were filled by hand. This second check finds them and marks the ninth,
  // but only on the card they belong to, so the other card's ninth stays open.
  missions.CheckMission();
  EXPECT_TRUE(cards[WELCOME]->missions[8].achieved);
  EXPECT_FALSE(cards[LANTERN_CUP]->missions[8].achieved);
}

TEST_F(CardsTest, WhoeverIsMetFillsAPageOfTheBook) {
  MissionChecker::CheckCharacterBookMission();
  std::vector<MissionInfo*> waiting;
  for (const auto& [ID, page] : session.player.characterBookMissionDictionary)
    if (page->achieved) waiting.push_back(Data::GetMissionInfo(DataMissionType::NormalCharacterBook, ID));
  // Each character the player has makes exactly one page ready.
  ASSERT_EQ(waiting.size(), session.player.characterDictionary.size());
  const auto clear = session.Send<MissionClear>(MissionClear::OperationType::Single,
                                                std::vector{MissionClear::Prize{waiting.front(), &waiting.front()->item}});
  ASSERT_TRUE(clear->IsSuccess());
  EXPECT_EQ(clear->receivedItems.size(), 1u);
  session.Load();
  // The page is looked up again after loading, so the date comes from what was saved.
  EXPECT_GT((*session.player.characterBookMissionDictionary.Find(waiting.front()->ID))->clearDate, 0);
}

TEST_F(CardsTest, TheBookPaysForAMeetingAndKeepsItsOwnOrder) {
  // Kept for the last line: switching the order in the book must leave the saved sort type alone.
  const auto order = Work().localSaveData->sort.sortType;
  auto* book = Open<CharacterBook>();
  const int32_t points = session.player.home->point;
  ASSERT_TRUE(Press("button_card_1"));
  ASSERT_NE(Screens().characterProfile, nullptr);
  // Each of these presses needs the dialog that the one before it has opened.
  ASSERT_TRUE(Press("button_get_reward"));
  ASSERT_TRUE(Press("button_yes"));
  ASSERT_TRUE(Press("button_ok"));
  EXPECT_EQ(session.player.home->point, points + 200);
  EXPECT_FALSE(Press("button_get_reward")) << "only once";
  Screens().characterProfile->Leave(0);
  // The profile must be gone before the filter opens, or the later count of child menus would not
  // show that the filter has closed.
  EXPECT_TRUE(session.StepUntil([book] { return book->GetNumChildMenus() == 0; }));

  // The button itself hangs in the header.
  book->OnButtonDecidedEnd("button_filter", 1, 0);
  // The button was triggered directly and not through Press(), so the steps that let the dialog
  // open are taken here.
  for (int i = 0; i < 90; ++i) session.world.Step(1, 1);
  ASSERT_TRUE(Press("button_switch"));
  ASSERT_TRUE(Press("button_yes"));
  EXPECT_EQ(book->GetNumChildMenus(), 0);
  EXPECT_EQ(Work().localSaveData->sort.sortType, order);
}

TEST_F(CardsTest, RecordsTellALeagueOnceMore) {
  constexpr int32_t LEAGUE = 500010100;
  const auto league = std::make_shared<RankingEntity>(LEAGUE);
  league->EnableFlag(RankingEntity::FlagType::FirstMoviePlayed);
  // Entered before the screen is opened, so that Record finds the league when it builds its tabs.
  session.player.rankingDictionary[LEAGUE] = league;
  auto* records = Open<Record>();
  ASSERT_TRUE(Press("button_tab_1"));
  ASSERT_TRUE(Press("button_banner"));
  EXPECT_EQ(records->GetNumChildMenus(), 1);
  ASSERT_TRUE(Press("button_1"));
  ASSERT_NE(Screens().storyPlayer, nullptr);
  Screens().storyPlayer->Stop();
  // Stopping takes effect only in later steps. The menu with the banner's choices is still open
  // after that and is closed on its own.
  EXPECT_TRUE(session.StepUntil([] { return Screens().storyPlayer == nullptr; }));
  ASSERT_TRUE(Press("button_close"));
  EXPECT_EQ(records->GetNumChildMenus(), 0);
}

}  // namespace Orvane
