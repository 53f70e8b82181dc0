// The stadium: which places stand open, who may play there, and what a match brings.
#include "../repository/NewGame.h"
#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/NetworkPlayer.h"
#include "player/NewPlayer.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "rules/StadiumProgress.h"
#include "screens/home/GiftBar.h"

namespace Orvane {

using StadiumProgress::TeamError;

// Checks the stadium's rules from the list of places to the rewards of a match. The constructor
// gives the first team and steps the world until the stadium's teams are loaded, for at most 900
// steps, as matches need opponents. Stage gives the master data of a place and Entity the player's
// own progress there. Tests call CreateList before they use Entity, which dereferences the entry
// at once. Fans, wins and dates are written straight into the player's data, so no match has to be
// played for them.
struct StadiumTest : NewGame {
  static constexpr int32_t HARBOUR = 310000101, KICK_ABOUT = 310000102, FANS_ONLY = 310000103;

  StadiumTest() {
    GiveFirstTeam();
    Data::LoadGroupOfTeam(StageCategory::Stadium, -1);
    for (int i = 0; i < 900 && Data::IsLoading(); ++i) session.world.Step(1, 1);
  }

  static const StageInfo& Stage(int32_t ID) { return *Data::GetStageInfo(ID, Define::DifficultyLevel::Lv1); }
  StageEntity& Entity(int32_t ID) { return *session.player.stageDictionary[ID][Define::DifficultyLevel::Lv1]; }
  TeamEntity& Team() { return *session.player.teamDictionary[0]; }
};

TEST_F(StadiumTest, FansOpenStadiums) {
  StadiumProgress::Listing list = StadiumProgress::CreateList();
  ASSERT_EQ(list.infoList.size(), 4u);
  EXPECT_TRUE(list.unlockStageIDs.empty());
  EXPECT_GT(Entity(HARBOUR).unlockDate, 0) << "asks for nothing";
  EXPECT_EQ(Entity(FANS_ONLY).unlockDate, 0);

  session.player.characterDictionary.begin()->second->numFans = 200;
  StadiumProgress::FindUnlocked(list);
  // The second call on the same list must not enter FANS_ONLY twice.
  StadiumProgress::FindUnlocked(list);
  EXPECT_EQ(list.unlockStageIDs, std::vector{FANS_ONLY}) << "a match was skipped, and the list is still open";
  list = StadiumProgress::CreateList();
  ASSERT_EQ(list.unlockStageIDs, std::vector{FANS_ONLY});
  EXPECT_EQ(Entity(FANS_ONLY).unlockDate, 0) << "the player has still to see it";
  // Listing a place leaves it new; Unlock is what settles it, and the next list has nothing more
  // to report.
  StadiumProgress::Unlock(list.infoList[2]);
  EXPECT_TRUE(StadiumProgress::CreateList().unlockStageIDs.empty());
}

TEST_F(StadiumTest, AChainOfVictoriesEnds) {
  StadiumProgress::CreateList();
  StageEntity& stage = Entity(KICK_ABOUT);
  const int64_t now = Work().GetUnixTime();
  // Each case holds the wins, the seconds since the last boost and the expected factor. One win
  // doubles and two give four; the chain still holds at 299 seconds and is over at exactly 300,
  // and a third win ends it too.
  struct { int32_t numWins; int64_t age; int32_t magnification; } constexpr CASES[] = {{1, 0, 2}, {2, 299, 4}, {2, 300, 1}, {3, 10, 1}, {0, 0, 1}};
  for (const auto& [numWins, age, magnification] : CASES) {
    stage.numWins = numWins;
    stage.boostDate = now - age;
    // Has to run before the factor is read, because this is where a chain that is over gets ended.
    StadiumProgress::UpdateBoost(stage);
    EXPECT_EQ(StadiumProgress::GetMagnification(stage), magnification) << numWins << " wins, " << age << " s ago";
    // An ended chain loses its date. Without any wins there is no chain to end, so the date stays
    // although the factor is 1.
    EXPECT_EQ(stage.boostDate > 0, magnification > 1 || numWins == 0);
  }
}

TEST_F(StadiumTest, ATeamHasToFit) {
  const int32_t power = StadiumProgress::CalcTeamPower(Stage(FANS_ONLY), TeamParam(0));
  EXPECT_EQ(StadiumProgress::CheckTeam(Stage(HARBOUR), Team(), power), TeamError::None);
  EXPECT_EQ(StadiumProgress::CheckTeam(Stage(FANS_ONLY), Team(), power), TeamError::ShortageTeamPower);
  // The power is passed in and not worked out from the team, so the same members get in once it is
  // high enough.
  EXPECT_EQ(StadiumProgress::CheckTeam(Stage(FANS_ONLY), Team(), 24000), TeamError::None);
  const auto range = StadiumProgress::GetMatchingRange(Stage(HARBOUR), power);
  EXPECT_TRUE(range.min <= power && power <= range.max);
  // The power is unchanged and was enough for this place before, so the empty member place alone
  // causes the refusal.
  Team().memberIDs[5] = -1;
  EXPECT_EQ(StadiumProgress::CheckTeam(Stage(HARBOUR), Team(), power), TeamError::ShortageMainTeam);
}

TEST_F(StadiumTest, AMatchFindsAnOpponentOfTheSameStrength) {
  using Network::Connector::GameStartStadium;
  for (const int32_t ID : {HARBOUR, KICK_ABOUT}) {
    const auto game = std::make_shared<GameInfo>(ID, Define::DifficultyLevel::Lv1);
    game->cost = Stage(ID).cost;
    // Set anew for both matches, so that the cost of the first cannot get in the way of the
    // second.
    session.player.home->point = 500;
    ASSERT_TRUE(session.Send<GameStartStadium>(game, GameStartStadium::TeamOf(*game))->IsSuccess()) << ID;
    ASSERT_NE(Playing().opponent, nullptr);
    const int32_t power = StadiumProgress::CalcTeamPower(Stage(ID), TeamParam(0)),
                  other = StadiumProgress::CalcTeamPower(Stage(ID), TeamParam(*Playing().opponent, nullptr));
    const auto range = StadiumProgress::GetMatchingRange(Stage(ID), power);
    EXPECT_TRUE(range.min <= other && other <= range.max) << power << " against " << other;
    // Cleared so that the check in the next round cannot pass on the opponent of this one.
    Playing().opponent = nullptr;
  }
}

TEST_F(StadiumTest, AVictoryBringsTrophiesFansAndWhatTheStadiumPromises) {
  // The first of its special rewards asks for three victories.
  Work().SetUnixTime(1'600'000'000);
  StadiumProgress::CreateList();
  Entity(HARBOUR).specialRewardID = Data::GetCanUsedSpecialRewardInfo(HARBOUR)->uniqueID;
  TrophyEntity& trophy = *session.player.trophyDictionary[TrophyEntity::STADIUM_COMMON_ID];
  Work().gameInfo = std::make_shared<GameInfo>(HARBOUR, Define::DifficultyLevel::Lv1);
  const TeamParam team(0);
  // Settles a match without playing it. The special reward counts the victory first; then
  // experience, clear data and items are granted in that order. A match that is not cleared counts
  // as a draw with a score of 2 and as a defeat otherwise.
  const auto play = [&](bool cleared, int32_t score) {
    Playing().specialRewardChecker = SpecialRewardChecker::Create(Stage(HARBOUR));
    if (cleared) Playing().specialRewardChecker->ProcessGameClear(team);
    Playing().specialRewardChecker->DetermineSpecialReawerdCount();
    AchievementChecker achievements(Stage(HARBOUR));
    auto rewards = std::make_unique<MatchRewards>(
        MatchRewards::Match{Stage(HARBOUR), team, 5000, cleared, achievements, 6000, score, !cleared && score == 2});
    rewards->GrantExperience();
    rewards->SaveClearData();
    rewards->GrantItems();
    return rewards;
  };
  const auto brings = [](const MatchRewards& rewards, int32_t itemID) {
    return std::ranges::count(rewards.getItemList, itemID, &ResultReward::itemID);
  };
  const int32_t special = Data::GetCanUsedSpecialRewardInfo(HARBOUR)->item.ID;

  const auto first = play(true, 3);
  EXPECT_EQ(trophy.num, 50 + 30) << "somebody of the same class";
  EXPECT_GT(first->newFanNum, first->oldFanNum);
  EXPECT_TRUE(first->presentGet);
  EXPECT_EQ(brings(*first, Define::ITEM_ID_POINT), 1);
  EXPECT_EQ(brings(*first, special), 0);
  play(true, 1);
  // The first victory brought 80 and the second brings 70, which makes 150.
  EXPECT_EQ(trophy.num, 99 + 51) << "a higher class";
  // Each call of play is one more victory: this is the third, which earns the special item, and
  // the next is the fourth, which does not.
  EXPECT_EQ(brings(*play(true, 1), special), 1) << "the third victory";
  EXPECT_EQ(brings(*play(true, 1), special), 0) << "once";

  const int32_t before = trophy.num;
  const auto drawn = play(false, 2), lost = play(false, 0);
  // Of the two matches only the defeat costs trophies, 10 of them.
  EXPECT_EQ(trophy.num, before - 10) << "a draw costs nothing";
  // The draw costs no trophies, but it still counts towards the row of matches without a victory.
  EXPECT_EQ(trophy.numConsecutiveLosses, 2);
  EXPECT_EQ(lost->newFanNum, lost->oldFanNum);
}

TEST_F(StadiumTest, AParcelOfTheFansArrivesAndIsOpenedOnce) {
  ClubEntity::Gift& gift = session.player.club->gifts[1];
  gift.SetID(2);
  // Posted a day ago, 86,400 seconds, so that the parcel has arrived by now.
  gift.postDate = Work().GetUnixTime() - 86400;
  auto* bar = session.Add<GiftBar>();
  ASSERT_TRUE(session.StepUntil([bar] { return bar->IsOpened(); }));
  const size_t mails = session.player.mailList.size();
  const auto press = [&] {
    bar->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_gift_1");
    session.world.Step(40, 40);
  };
  press();
  EXPECT_EQ(gift.ID(), -1);
  EXPECT_EQ(session.player.mailList.size(), mails + 1);
  // The place is empty after the first press, with an ID of -1, so pressing the same button again
  // must not send another mail.
  press();
  EXPECT_EQ(session.player.mailList.size(), mails + 1);
}

}  // namespace Orvane
