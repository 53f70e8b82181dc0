// Somebody plays on trial for as long as an event lasts.
#include "../repository/NewGame.h"
#include "backend/requests/LoginRequests.h"
#include "masterdata/DataTables.h"
#include "player/BoardEntity.h"
#include "player/BoardRules.h"
#include "player/CharacterEntity.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/NewPlayer.h"
#include "player/ProfileEntities.h"
#include "player/ProvisionalContracts.h"
#include "player/Reward.h"
#include "player/TeamEntity.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "screens/contract/ProvisionalContract.h"
#include "screens/missions/MissionMenu.h"
#include "screens/news/EventInformation.h"
#include "script/story/StoryPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

// Each test begins with the guest already granted on trial. From there it moves the contract's
// closing time, logs in, and checks two results: the effect the login leaves in Choices() and the
// story home plays for it.
struct ContractTest : NewGame {
  // Contracts and rewards go by COPY, while the player's characters are looked up by GUEST, so the
  // two cannot be exchanged.
  static constexpr int32_t COPY = 100001600, GUEST = 490001600, EVENT = 400030100;

  ContractTest() {
    GiveFirstTeam();
    Work().recordManager = std::make_shared<RecordManager>();
    Work().missionChecker = std::make_shared<MissionChecker>();
    Data::LoadGroupOfProvisionalMission({});
    EXPECT_TRUE(session.StepUntil([] { return !Data::IsLoading(); }));
    contract = records::Find(Data::tables().f_provisionalContractInfoList, COPY, &ProvisionalContractInfo::characterID);
    // The row belongs to the shared master data. Its text is kept here and put back by the
    // destructor, or later tests would find a trial that ends in 2099.
    end = contract->closeTimeText;
    contract->closeTimeText = "2099/01/01 00:00:00";
    Reward::Add(RewardRoute::ProvisionalContract, COPY, 1, EVENT);
    Work().missionChecker->CheckMission();
    // Saved so that a later session.Load() comes back to a player who already has the guest.
    session.Save();
  }
  ~ContractTest() override { contract->closeTimeText = end; }

  // Backdating the last login makes this one count as the first of a new day, while the clock
  // stays where it is. Both choices are emptied first, so what is returned comes from this login
  // and not from the one before.
  ProvisionalContractEffect LogInTomorrow() {
    Choices().provisionalContractInfo = nullptr;
    Choices().provisionalContractEffectType = -1;
    session.player.login->lastUpdateDate = 1;
    EXPECT_TRUE(session.Send<Network::Connector::Login>()->IsSuccess());
    return static_cast<ProvisionalContractEffect>(Choices().provisionalContractEffectType);
  }
  /// What home tells next.
  int32_t ListenAtHome() {
    // Stays -1 when no story is played, so a test that waits for a script also fails when home is
    // silent. If several are played, the last one is returned.
    int32_t told = -1;
    const engine::Own<EventInformation> news = MakeTask<EventInformation>(1);
    session.main->AddTask(news);
    const auto listen = [&] {
      StoryPlayer* story = Screens().storyPlayer;
      // The ID is read before Stop(), because a stopped player can vanish from Screens().
      if (story != nullptr && story->IsPlaying()) {
        told = story->GetID();
        story->Stop();
      }
      // Who stays for good is presented, until somebody touches the screen.
      for (const auto& sprite : Work().menuSpriteList)
        if (auto* demo = sprite ? dynamic_cast<CharacterGetDemo*>(sprite->GetOwner()) : nullptr) demo->OnScreenTapped({});
      return news->IsExited();
    };
    // One StepUntil() may give up before a long presentation is over. The chain allows up to three
    // times its patience and ends at the first call that sees the task exit.
    EXPECT_TRUE(session.StepUntil(listen) || session.StepUntil(listen) || session.StepUntil(listen));
    return told;
  }
  bool IsHere() { return session.player.characterDictionary.Contains(GUEST); }

  ProvisionalContractInfo* contract = nullptr;
  TimeText end;
};

// Follows one guest through two days of tips, the forfeit, a kill before it is told, a second
// meeting and at last a draw. The steps build on each other and cannot be reordered.
TEST_F(ContractTest, WhoeverDoesNotDoWhatWasAskedForLosesTheGuest) {
  ASSERT_TRUE(IsHere());
  TeamEntity& team = *session.player.teamDictionary.begin()->second;
  // She is placed wherever something can refer to her, as member, as captain and on a board, since
  // the forfeit has to clear each of these.
  team.memberIDs[0] = team.captainID = GUEST;
  BoardEntity& board = GetPowerUpBoard(Data::GetPowerUpBoardInfoList(false, 0)[0]->ID);
  board.SetCharacterID(0, GUEST, true);
  // An empty place answers -1. Without this check, the -1 after the forfeit would prove nothing.
  EXPECT_NE(board.GetCharactaerRarity(0), -1);
  for (const auto tip : {ProvisionalContractInfo::ScriptType::Common_1, ProvisionalContractInfo::ScriptType::Common_2}) {
    EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::Tips);
    EXPECT_EQ(ListenAtHome(), contract->scriptIDs[tip]) << "each is told once";
  }
  // An end in the past, with the missions not done, turns the next login into a forfeit.
  contract->closeTimeText = "2001/01/01 00:00:00";
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::Forfeit);
  EXPECT_FALSE(IsHere());
  EXPECT_EQ(team.memberIDs[0], -1);
  EXPECT_EQ(team.captainID, -1);
  EXPECT_EQ(board.GetCharactaerRarity(0), -1);
  // The game is killed before home can tell it, and starts again on the same day.
  session.Load();
  // A killed process loses its choices, so they are emptied by hand. Unlike in LogInTomorrow(),
  // lastUpdateDate is left alone: a second login on the same day must still lead to the story.
  Choices().provisionalContractInfo = nullptr;
  Choices().provisionalContractEffectType = -1;
  EXPECT_TRUE(session.Send<Network::Connector::Login>()->IsSuccess());
  EXPECT_EQ(ListenAtHome(), contract->scriptIDs[ProvisionalContractInfo::ScriptType::Forfeit]);
  session.Save();
  session.Load();
  EXPECT_FALSE(IsHere());
  // Once told and saved, the forfeit is not announced again.
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::None);

  // Whoever meets her years later has as many days with her.
  contract->closeTimeText = end;
  Reward::Add(RewardRoute::ProvisionalContract, COPY, 1, EVENT);
  const auto guest = session.player.GetCharacterEntity(GUEST);
  // Acquired before the contract closes, she stays until the closing time itself.
  EXPECT_EQ(GetEndOfTrial(*contract, *guest), contract->closeUnixTime());
  // Now she is acquired 90 days after the contract has closed, so the closing time can no longer
  // be her end.
  const int64_t later = guest->latestAcquisitionDate = contract->closeUnixTime() + 90 * 86400;
  // The end is counted from her acquisition: 61 * 86400 - 1 = 5270399 seconds later, the last
  // second of the sixty-first day.
  EXPECT_EQ(GetEndOfTrial(*contract, *guest), later + 61 * 86400 - 1);
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::Tips);
  // Taken away so that the draw below brings her anew instead of meeting a guest on trial. That
  // case is in the next test.
  session.player.characterDictionary.Remove(GUEST);

  // Drawn later, she is the player's own.
  Reward::Add(RewardRoute::Gacha, COPY, 1);
  session.Save();
  session.Load();
  EXPECT_TRUE(IsHere());
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::None);
}

TEST_F(ContractTest, WhoeverDoesItOrDrawsHerKeepsHer) {
  const auto& progress = session.player.eventMissionDictionaey;
  // Progress is set directly, which spares the test from playing what the missions ask for.
  for (const MissionInfo* mission : contract->GetMissionInfoList()) (*progress.Find(mission->ID))->achieved = true;
  auto* screen = session.Add<ProvisionalContract>(COPY);
  ASSERT_TRUE(session.StepUntil([screen] { return screen->IsOpened(); }));
  EXPECT_TRUE(screen->GetMenuSprites(1).front()->IsShown("base_achieved"));
  screen->Exit();

  // The same past date that led to a forfeit above leads to Get here, because the missions are
  // achieved.
  contract->closeTimeText = "2001/01/01 00:00:00";
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::Get);
  session.Save();
  session.Load();
  ASSERT_TRUE(IsHere());
  // -1 marks a character without a trial. It is read after saving and loading, so it has to be
  // part of the save.
  EXPECT_EQ(session.player.GetCharacterEntity(GUEST)->provisionalContractEventID, -1);
  // Killed before home could tell it.
  Choices().provisionalContractInfo = nullptr;
  Choices().provisionalContractEffectType = -1;
  EXPECT_TRUE(session.Send<Network::Connector::Login>()->IsSuccess());
  EXPECT_EQ(ListenAtHome(), contract->scriptIDs[ProvisionalContractInfo::ScriptType::Contract]);
  EXPECT_EQ(LogInTomorrow(), ProvisionalContractEffect::None);

  const auto guest = session.player.GetCharacterEntity(GUEST);
  // Puts her back on trial by hand. The draw must then clear the mark on this same entity, which
  // the test still holds.
  guest->provisionalContractEventID = EVENT;
  Reward::Add(RewardRoute::Gacha, COPY, 1);
  EXPECT_EQ(guest->provisionalContractEventID, -1);
}

TEST_F(ContractTest, AnEventHasMissionsOfItsOwnAndTheLastWaitsForTheOthers) {
  constexpr int32_t AREA = 285010100, FIRST = 100600101, SECOND = 100600102;
  using Type = MissionChecker::Type;
  Data::LoadGroupOfEventMission({});
  ASSERT_TRUE(session.StepUntil([] { return Data::GetMissionInfoList(DataMissionType::Event, true, 0).size() == 4; }));
  const auto check = [] {
    Work().missionChecker->CheckMission();
    return Work().missionChecker->GetMissionDatas(Type::Event);
  };
  ASSERT_EQ(check().size(), 4u);
  const auto& progress = session.player.eventMissionDictionaey;
  for (const int32_t mission : {FIRST, SECOND}) (*progress.Find(mission))->achieved = true;
  // check() counts anew, so it sees the two missions just achieved. The last of the four waits for
  // the other three, hence 2 of 3.
  const MissionChecker::MissionData last = check().back();
  EXPECT_EQ(last.count, 2);
  EXPECT_EQ(last.countMax, 3);

  auto* menu = session.Add<MissionMenu>(Type::Event, AREA);
  ASSERT_TRUE(session.StepUntil([menu] { return menu->IsOpened(); }));
  menu->OnScrollButtonDecidedEnd(0, "button_card", 0, 0);
  // Searches again at each call, as the list changes while menus open and an iterator kept from an
  // earlier step could be stale.
  const auto question = [] { return std::ranges::find_if(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->IsShown() && sprite->IsButtonEnabled("button_yes"); }); };
  ASSERT_TRUE(session.StepUntil([&] { return question() != Work().menuSpriteList.end(); }));
  (*question())->SetButtonStatus(ButtonStatus::Decided, "button_yes");
  ASSERT_TRUE(session.StepUntil([&] { return (*progress.Find(FIRST))->clearDate > 0 && menu->GetNumChildMenus() > 0; }));
  // Nothing is saved before this, so the clear date has to survive through what confirming the
  // card has stored.
  session.Load();
  EXPECT_GT((*progress.Find(FIRST))->clearDate, 0);
  // Achieved is not yet cleared: the second mission has met its goal, but its card was not
  // pressed.
  EXPECT_EQ((*progress.Find(SECOND))->clearDate, 0);
}

}  // namespace Orvane
