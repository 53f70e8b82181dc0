// Cards of missions and the book of characters: what is done is rewarded once.
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/MissionClear.h"
#include "masterdata/Missions.h"
#include "match/play/CharacterStatus.h"
#include "match/play/GameInfo.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/NewPlayer.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "screens/missions/BeginnerGuide.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::MissionClear;

struct CardsTest : testing::Test {
  CardsTest() {
    session.player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    CreateNewPlayer(Work().GetUnixTime());
    GiveFirstTeam();
    Work().recordManager = std::make_shared<RecordManager>();
    Work().missionChecker = std::make_shared<MissionChecker>();
  }
  ~CardsTest() override { CharacterStatus::totalParamAutoCalculated = false; }

  MenuSprite* FindSprite(std::string_view name) {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->GetName() == name && sprite->IsShown()) return sprite;
    return nullptr;
  }
  /// Through all rewards that are shown, until the screen rests.
  void TakeAll(const BeginnerGuide& guide) {
    for (int step = 0; step < 3000 && !rests(guide); ++step) {
      session.world.Step(1, 1);
      MenuSprite* dialog = FindSprite("ItemGetDialog");
      if (dialog != nullptr && step % 30 == 0) dialog->SetButtonStatus(ButtonStatus::Decided, "button_ok");
    }
  }
  static bool rests(const BeginnerGuide& guide) { return guide.IsOpened() && guide.IsResting(); }

  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
};

TEST_F(CardsTest, AFullCardGivesSomethingMore) {
  MissionChecker& missions = *Work().missionChecker;
  missions.CheckMission();
  ASSERT_EQ(session.player.beginnerGuideDictionary.size(), 3u);
  BeginnersGuideEntity& card = *session.player.beginnerGuideDictionary.begin()->second;
  // All but the last, which a match brings.
  for (size_t place = 1; place < card.missions.size(); ++place) card.missions[place].achieved = true;
  ASSERT_FALSE(card.missions[0].achieved);
  const GameInfo game(290070101, Define::DifficultyLevel::Lv1);
  Work().recordManager->RecordGameStarted();
  Work().recordManager->RecordGameFinished(game, 0, 1, false);

  const size_t mails = session.player.mailList.size();
  auto* guide = session.Add<BeginnerGuide>();
  TakeAll(*guide);
  ASSERT_TRUE(rests(*guide));
  EXPECT_EQ(session.player.mailList.size(), mails + 10) << "nine missions and the card";
  EXPECT_GT(card.completedDate, 0);
  EXPECT_EQ(missions.GetClearedBeginnersGuideNum(), 0);
  guide->Leave(0);
  EXPECT_TRUE(session.StepUntil([guide = engine::Ref<Task>(guide)] { return guide == nullptr || guide->IsExited(); }));

  // It is saved, and nothing waits a second time.
  session.Load();
  EXPECT_EQ(session.player.mailList.size(), mails + 10);
  auto* again = session.Add<BeginnerGuide>();
  ASSERT_TRUE(session.StepUntil([again] { return rests(*again); }));
  EXPECT_EQ(session.player.mailList.size(), mails + 10);
}

TEST_F(CardsTest, WhoeverIsMetFillsAPageOfTheBook) {
  MissionChecker::CheckCharacterBookMission();
  std::vector<MissionInfo*> waiting;
  for (const auto& [ID, page] : session.player.characterBookMissionDictionary)
    if (page->achieved) waiting.push_back(Data::GetMissionInfo(DataMissionType::NormalCharacterBook, ID));
  ASSERT_EQ(waiting.size(), session.player.characterDictionary.size());
  const auto clear = session.Send<MissionClear>(MissionClear::OperationType::Single, std::vector{waiting.front()});
  ASSERT_TRUE(clear->IsSuccess());
  EXPECT_EQ(clear->receivedItems.size(), 1u);
  session.Load();
  EXPECT_GT((*session.player.characterBookMissionDictionary.Find(waiting.front()->ID))->clearDate, 0);
}

}  // namespace Orvane
