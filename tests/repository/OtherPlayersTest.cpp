/*
 * Checks how other players' teams and friends reach the game through backend requests. Each test
 * opens a session on a database file in a folder of its own. The two opponent tests save in one
 * session and open a second on the same file, so what they find there has passed through the file;
 * team power tells whether the team is still the same. The friends test stays in one session and
 * moves its clock forward to let others answer. The last test builds players straight from JSON,
 * to see what damaged rows turn into.
 */
#include "../TemporaryFolder.h"
#include "Session.h"
#include "backend/requests/FriendRequests.h"
#include "backend/service/Backend.h"
#include "masterdata/Rankings.h"
#include "masterdata/Teams.h"
#include "match/play/Playing.h"
#include "player/HomeEntities.h"
#include "player/MissionEntities.h"
#include "player/MultiBattleEntities.h"
#include "player/NewPlayer.h"
#include "player/ProfileEntities.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "repository/PublishedTeams.h"

using namespace Orvane;
using Network::Connector::PlayerDataGet;
using Network::Connector::PlayerDataSearch;

namespace {

// Only LATEST is an array, because the update below takes a list of keys; HARBOUR is a plain
// number.
constexpr int32_t LATEST[] = {Define::PRIMARY_KEY_LATEST}, HARBOUR = 310000101;

// Every comparison goes through the same arguments, so two powers differ only if the teams do.
int32_t PowerOf(const Network::Player& player) {
  return TeamParam(player, nullptr).CalcTeamPower(TeamParam::MemberCategory::All, true);
}

TEST(OtherPlayersTest, ATeamIsPublishedFoundAndKeptAsOpponent) {
  const TemporaryFolder folder;
  // Declared outside both blocks, so the second session can compare with what the first one saw.
  int32_t power = 0;
  {
    // The block closes this session before the next one opens the same file.
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    GiveFirstTeam();
    session.player.profile->name = "Ada";
    TeamEntity& team = *session.player.teamDictionary[0];
    // Published under the same key that the request below asks for.
    Network::UpdateMultiBattleDataAll(team, LATEST, false);
    session.Save();

    // What others see is the team as it is.
    const auto own =
        session.Send<PlayerDataGet>(PlayerDataGet::Type::MultiBattle, Define::PRIMARY_KEY_LATEST, std::vector<int32_t>{1});
    ASSERT_EQ(own->playerList.size(), 1u);
    // A reference into the answer: `own` has to live until the opponent is stored further down.
    const Network::Player& seen = *own->playerList[0];
    EXPECT_FALSE(seen.falsified);
    EXPECT_EQ(seen.playerName, "Ada");
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
      // Has to be an ASSERT, as the next line reads through the pointer.
      ASSERT_NE(seen.characters[static_cast<size_t>(i)], nullptr) << i;
      EXPECT_EQ(seen.characters[static_cast<size_t>(i)]->ID(), team.memberIDs[i]);
    }
    power = PowerOf(seen);
    EXPECT_GT(power, 1000);

    const auto found = session.Send<PlayerDataSearch>("Search_Friend_Recommendation_ver1", "friend 0",
                                                      PlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, 1, 30);
    ASSERT_GE(found->playerList.size(), 10u) << "others play as well";
    for (const auto& player : found->playerList) {
      EXPECT_FALSE(player->playerName.empty());
      EXPECT_GT(PowerOf(*player), 1000) << player->playerName;
    }
    // The team just seen becomes the opponent, and the save after it puts it where the second
    // session can find it.
    Network::UpdateEnemySaveData(seen);
    session.Save();
  }
  {
    Network::Session session(folder.path + "backend.db");
    // Neither Begin nor a request comes first: opening the session has to be enough to bring the
    // opponent back.
    ASSERT_NE(Playing().opponent, nullptr) << "a match that was cut short finds its opponent again";
    EXPECT_EQ(Playing().opponent->playerName, "Ada");
    EXPECT_EQ(PowerOf(*Playing().opponent), power);
  }
}

TEST(OtherPlayersTest, ATeamOfTheStadiumIsKeptAsOpponentToo) {
  const TemporaryFolder folder;
  // Loading goes on over several steps, so the world is stepped until it is done. ASSERT_TRUE
  // needs a function without a result, hence a lambda that returns nothing.
  const auto loadTeams = [](Network::Session& session) {
    Data::LoadGroupOfTeam(StageCategory::Stadium, -1);
    ASSERT_TRUE(session.StepUntil([] { return !Data::IsLoading(); }));
  };
  int32_t power = 0;
  {
    Network::Session session(folder.path + "backend.db");
    loadTeams(session);
    const auto& teams = Data::GetMultiDummyTeamInfo(HARBOUR)->teamInfos;
    // The list can have null entries, so the first real one is taken. One star reads the iterator,
    // the other the pointer in it.
    const Network::Player dummy(**std::ranges::find_if(teams, [](const TeamInfo* team) { return team != nullptr; }));
    power = PowerOf(dummy);
    EXPECT_GT(power, 100);
    Network::UpdateEnemySaveData(dummy);
    session.Save();
  }
  Network::Session session(folder.path + "backend.db");
  loadTeams(session);
  // The saved characters are applied before the player is built from them; only then can the power
  // match.
  Network::ApplyCharacters();
  EXPECT_EQ(PowerOf(*Network::CreateNetworkPlayer()), power);
}

TEST(OtherPlayersTest, FriendsAreFoundAskedAndSendStamina) {
  using namespace Network::Connector;
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  // A fixed first day, so that what happens depends only on the steps of Later below, which count
  // in seconds.
  session.Begin(KvSystem::Backend::FIRST_DAY);
  session.Save();

  const auto named = session.Send<FriendSearchName>("Petra");
  ASSERT_EQ(named->playerList.size(), 1u);
  const int32_t petra = named->playerList[0]->playerID;
  EXPECT_EQ(session.Send<FriendSearchID>(petra)->playerList.size(), 1u);

  ASSERT_TRUE(session.Send<FriendRequestSend>(petra)->IsSuccess());
  EXPECT_TRUE(session.Send<FriendGet>(false, true)->friendList.empty());
  EXPECT_EQ(session.Send<FriendSentRequestGet>(1)->friendRequestList.size(), 1u);
  session.Later(120);
  EXPECT_EQ(session.Send<FriendGet>(false, true)->friendList.size(), 1u) << "she has agreed, and no kept list says otherwise";
  session.Later(7200);
  const auto received = session.Send<FriendReceivedRequestGet>(1, true);
  // The exact number matters, as entries 0 and 1 are used next: one is accepted, the other
  // refused.
  ASSERT_EQ(received->friendRequestList.size(), 2u) << "two others have asked meanwhile";
  ASSERT_TRUE(session.Send<FriendRequestAccept>(received->friendRequestList[0]->playerID)->IsSuccess());
  ASSERT_TRUE(session.Send<FriendRequestRefuse>(received->friendRequestList[1]->playerID)->IsSuccess());
  const auto friends = session.Send<FriendGet>(true, true);
  // Petra and the accepted player; the refused one is not among them.
  ASSERT_EQ(friends->friendList.size(), 2u);

  const auto present = session.Send<FriendStaminaPresent>(friends->friendList);
  EXPECT_EQ(present->numSents, 2);
  // Reads the player anew without a Save before it, so the count of 2 must have been stored by the
  // request itself.
  session.Load();
  EXPECT_EQ(RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumSendBall).count, 2)
      << "counted in the same save";
  session.Later(86400);
  // Taken before the presents are collected. The first call adds 2, the second finds nothing left
  // and gives 0.
  const int32_t stamina = session.player.home->stamina();
  EXPECT_EQ(session.Send<FriendReadyUp>()->stamina, 2);
  EXPECT_EQ(session.player.home->stamina(), stamina + 2);
  EXPECT_EQ(session.Send<FriendReadyUp>()->stamina, 0);

  ASSERT_TRUE(session.Send<BlackListRegister>(petra)->IsSuccess());
  EXPECT_EQ(session.Send<BlackListGet>(1, BlackListGet::Type::Default)->playerList.size(), 1u);
  EXPECT_TRUE(session.Send<FriendSearchName>("Petra")->playerList.empty());
  ASSERT_TRUE(session.Send<BlackListRemove>(petra)->IsSuccess());
  ASSERT_TRUE(session.Send<FriendDelete>(petra)->IsSuccess());
  EXPECT_EQ(session.Send<FriendGet>(false, true)->friendList.size(), 1u) << "the kept list is out of date";
  // This list was fetched before Petra was deleted and still has her in it. So she counts as one
  // of the two, and sending to her once more on the same day fails.
  const auto again = session.Send<FriendStaminaPresent>(friends->friendList);
  EXPECT_EQ(again->numSents, 2) << "a new day";
  EXPECT_EQ(session.Send<FriendStaminaPresent>(petra)->GetFailure()->info.textID, "NETWORK_ERROR_ALREADY_STAMINA_SENT");
}

TEST(OtherPlayersTest, ADamagedTeamIsStillOneToShow) {
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  const auto read = [](const char* json, int64_t loginDate = 0) {
    // Text that can't be parsed becomes a JSON null instead of ending the test here.
    return Network::Player(5, 9000, loginDate, engine::Json::Parse(json).value_or(nullptr));
  };
  const int64_t now = Work().GetUnixTime();
  // A login that lies 601 seconds ahead of the clock isn't believed: it comes out as 30 days ago,
  // 2,592,000 seconds before now.
  const Network::Player nothing = read("{}", now + 601);
  EXPECT_TRUE(nothing.falsified);
  EXPECT_FALSE(nothing.playerName.empty());
  EXPECT_EQ(nothing.loginDate, now - 30 * 86400);
  EXPECT_EQ(nothing.characters, Network::Player::Characters());

  // From here on each report has to name the board, which is a bare 5 in both rows below. A report
  // about anything else fails the test.
  engine::World::Current().reportError = [](std::string_view text) {
    EXPECT_NE(text.find("MultiBattleBoard"), text.npos) << text;
  };
  const Network::Player odd = read(
      R"({"MultiBattle":{"0":{"ID":9000,"playerName":"Eve","fieldPositionIndexs":[0,1,2,3,3],"tacticsID":5}},)"
      R"("MultiBattleCharacter":{"0":{"ID":9000,"characterID":[100000300,7],"rarity":[9],"specialMoveIDs":[[1,2,3]]}},"MultiBattleBoard":[5]})");
  EXPECT_TRUE(odd.falsified);
  EXPECT_EQ(odd.playerName, "Eve");
  // The row has place 3 twice, as 0, 1, 2, 3, 3; the last entry comes out as 4, so that each place
  // is there once.
  EXPECT_EQ(odd.team->fieldPositionIndexs[4], 4);
  ASSERT_NE(odd.characters[0], nullptr);
  EXPECT_EQ(odd.characters[1], nullptr) << "nobody has this number";
  // A name of 100,000 letters is cut to 64.
  const std::string endless = R"({"MultiBattle":{"0":{"ID":9000,"playerName":")" + std::string(100'000, 'x') + R"("}},"MultiBattleBoard":[5]})";
  EXPECT_EQ(read(endless.c_str()).playerName.size(), 64u);
}

}  // namespace
