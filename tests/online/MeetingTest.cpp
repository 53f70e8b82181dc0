// Two players meet: one with the whole game, the other as the relay shows it.
#include "../screens/EventFixture.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/GameStart.h"
#include "backend/sdk/TalliskManager.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"
#include "player/BoardEntity.h"
#include "player/HomeEntities.h"
#include "player/NetworkPlayer.h"
#include "player/StageEntities.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "relay/LoginToken.h"
#include "relay/client/Client.h"
#include "relay/server/RelayServer.h"
#include "repository/MasterData.h"
#include "repository/PublishedTeams.h"
#include "rules/GameInfo.h"
#include "screens/online/EnemyChoice.h"
#include "screens/online/FriendBattle.h"
#include "screens/online/FriendBattleGuest.h"
#include "screens/online/FriendBattleHost.h"

namespace Orvane {

using engine::Json;
using Network::KeloManager;
using Network::MessageEventType;

namespace {

// Runs a whole game session against a relay in the same process. The friend has no game: he is the
// bare client other, logged in as OTHER, and the tests speak for him through Invite, Enter and Say
// and listen for him through Hear. Session and client are watched from one thread while the world
// is stepped, so waiting for anything has to go through Wait; a plain loop would stand still.
struct MeetingTest : EventTest {
  static constexpr int32_t OTHER = 900000001;
  static constexpr int32_t FOR_A_DIALOG = 120;

  MeetingTest() {
    StepUntilLoaded();
    session.Save();
    // He agrees after a while.
    EXPECT_TRUE(session.Send<Network::Connector::FriendRequestSend>(OTHER)->IsSuccess());
    session.Later(120);
    // Game ID, token and address have to be set before Login, which needs all three.
    session.network->gameID = "game";
    session.network->userToken = "token";
    kelo.keloParts().serverDirectoryURL = "enet://127.0.0.1:" + std::to_string(server->port());
    kelo.Login();
    EXPECT_TRUE(Wait([this] { return kelo.keloParts().IsConnected(); }));
    // The friend comes after the player, because his login uses the session's game ID.
    Login(other, OTHER);
    // The screens under test reach footer and wipe through Work(), so both must be there before a
    // test adds a screen.
    Work().footer = session.Add<Footer>();
    Work().wipe = session.Add<Wipe>(Define::RENDER_LAYER_FOOTER, 1, true);
    EXPECT_TRUE(Wait([] { return !Work().footer->IsLoading(); }));
  }

  /// The limit is for hangs: a busy machine may need long.
  template <class F>
  bool Wait(F done, int ticks = 9000) {
    // The condition is asked before each step, so one that already holds costs no time. It is
    // asked once more at the end and must therefore bear being called again after it was true.
    // Tests that show that something does not happen pass a small limit, as they use it up.
    for (int i = 0; i < ticks && !done(); ++i) session.world.Step(1, 1);
    return done();
  }
  void Login(Kelo::Client& client, int32_t playerID) {
    // Takes the session's own game ID, so that both are players of the same game at the relay.
    const auto login = client.Login({"127.0.0.1", server->port()}, {std::to_string(playerID), session.network->gameID},
                                    Kelo::AuthProvider::Tallisk, "other");
    EXPECT_TRUE(Wait([&] { return login->IsDone(); }));
    EXPECT_EQ(login->StatusCode, Kelo::Status::Success);
  }
  // The body goes in as text: a JSON message is written into a string inside the outer JSON, and
  // Hear has to parse twice to get it back. RandomMatch uses the same envelope with a plain word
  // as its body.
  static std::string Envelope(const std::string& body, MessageEventType type) {
    return Json(std::vector<engine::JsonMember>{{"eventType", +type}, {"body", body}}).Write();
  }
  /// The other one's team is the player's own.
  Json RoomMessage(Network::KeloPrivateRoomAdmin::SendStatus status) {
    Json message = std::vector<engine::JsonMember>{{"status", +status}, {"lastUpdate", Work().GetUnixTime()}};
    kelo.WriteBattleTeam(message);
    return message;
  }
  // Sends the player an invitation from the friend. Nothing here makes the stage exist: a test
  // that wants somebody to be found in it has to call Enter as well.
  void Invite(const std::string& stageKey, int32_t ruleID = FriendBattle::RULE_ID_NORMAL) {
    const auto gameInfo = std::make_shared<GameInfo>(FriendBattle::STAGE_ID, Define::DifficultyLevel::Lv1);
    gameInfo->ruleIDs[0] = ruleID;
    Json message =
        kelo.WriteBattleMessage({OTHER, kelo.keloParts().GetCurrentServer(), stageKey, gameInfo, Work().GetUnixTime()});
    // The session's own manager has written the message, so the sender is set afterwards to make
    // it come from the friend.
    message.Set("sentPlayerID", OTHER);
    other.Unicast(std::to_string(session.player.playerID),
                  engine::AsBytes(Envelope(message.Write(), MessageEventType::BattleMessageSend)), 0);
  }
  /// What the other one hears of a kind, or nothing.
  std::optional<Json> Hear(MessageEventType type) {
    // Events of other kinds are dropped while looking, so a test has to hear things in the order
    // in which they are sent. Reading stops at the first match, which leaves later events for the
    // next call.
    std::optional<Json> heard;
    Wait([&] {
      while (!heard && other.CanReceive()) {
        const Kelo::Event event = other.Receive();
        const auto envelope = Json::Parse({reinterpret_cast<const char*>(event.Body.data()), event.Body.size()});
        // An envelope without a type reads as -1 and is passed over, as is anything that is not
        // JSON.
        if (envelope && (*envelope)["eventType"].AsInteger(-1) == +type) heard = Json::Parse((*envelope)["body"].AsText(""));
      }
      return heard.has_value();
    });
    return heard;
  }
  void Enter(const std::string& stageKey) { Enter(stageKey, other); }
  void Enter(const std::string& stageKey, Kelo::Client& client) {
    const auto entered = client.EnterStage(stageKey, Kelo::StageOption{.NotifyPlayerLeave = true, .FindableInWorld = true});
    // A failed ASSERT leaves only this helper; the test itself goes on.
    ASSERT_TRUE(Wait([&] { return entered->IsDone(); }));
  }
  void Say(const std::string& stageKey, const Json& message) {
    other.Broadcast(stageKey, Kelo::BroadcastAreaType::StageCurrent,
                    engine::AsBytes(Envelope(message.Write(), MessageEventType::PrivateRoom)), 0);
  }

  // Port 0 lets the system choose a free one, so that tests can run side by side; server->port()
  // tells which it is. Declared before other, the relay is destroyed after it, and the client can
  // still leave in good order.
  const std::unique_ptr<Kelo::RelayServer> server = Kelo::RelayServer::Open(0);
  KeloManager& kelo = *session.network->kelo;
  Kelo::Client other;
};

}  // namespace

// The guest's way: he decides on the card, enters the friend's stage and announces himself, and
// may play only when the host answers with GamePlay.
TEST_F(MeetingTest, AnInvitationLeadsIntoTheMatch) {
  const std::string stage = "PrivateRoom/test";
  // The friend must be in the stage before the player accepts, or there would be nobody to meet.
  Enter(stage);
  Invite(stage);
  ASSERT_TRUE(Wait([this] { return kelo.battleMessageList().size() == 1; }));
  auto* screen = session.Add<FriendBattleGuest>();
  ASSERT_TRUE(Wait([&] { return screen->IsOpened(); }));
  ASSERT_EQ(screen->GetMenuSprites(Menu::GROUP_LIST).size(), 1u);
  // Sets the status that a press on the card's button would leave behind.
  screen->GetMenuSprites(Menu::GROUP_LIST).front()->SetButtonStatus(ButtonStatus::Decided, "button_vs");
  const auto arrival = Hear(MessageEventType::PrivateRoom);
  ASSERT_TRUE(arrival);
  EXPECT_EQ((*arrival)["status"].AsInteger(), +Network::KeloPrivateRoomAdmin::SendStatus::StageEnter);
  // Having arrived is not enough: the host's answer is still to come.
  EXPECT_FALSE(kelo.CanPlay());
  Say(stage, RoomMessage(Network::KeloPrivateRoomAdmin::SendStatus::GamePlay));
  ASSERT_TRUE(Wait([this] { return kelo.CanPlay(); }));
  EXPECT_TRUE(Wait([] { return Playing().opponent != nullptr; }));
  EXPECT_EQ(Playing().opponent->playerID, OTHER);
  EXPECT_EQ(Work().gameInfo->stageInfo()->ID, FriendBattle::STAGE_ID);
  EXPECT_EQ(Work().gameInfo->battleMatchedType, Define::BattleMatchedType::Reality);
  // An invitation that was followed is used up.
  EXPECT_TRUE(kelo.battleMessageList().empty());
}

// Ending the friendship works both ways in time: the invitation already there goes, and a new one
// is not taken in.
TEST_F(MeetingTest, OnlyFriendsAreHeard) {
  Invite("PrivateRoom/test");
  ASSERT_TRUE(Wait([this] { return kelo.battleMessageList().size() == 1; }));
  ASSERT_TRUE(session.Send<Network::Connector::FriendDelete>(OTHER)->IsSuccess());
  EXPECT_TRUE(kelo.battleMessageList().empty());
  Invite("PrivateRoom/again");
  // Expects silence, so the limit is 300 steps and not the usual 9000, all of which would pass
  // each time.
  EXPECT_FALSE(Wait([this] { return !kelo.battleMessageList().empty(); }, 300));
}

/// The phone's date was put right since the game began.
TEST_F(MeetingTest, ALoginThatHasEndedIsRenewed) {
  // The fixture has already logged in with a plain game ID, so that login has to be gone before
  // another can show anything.
  kelo.Logout();
  ASSERT_TRUE(Wait([this] { return !kelo.keloParts().IsConnected(); }));
  session.network->gameID = KvSystem::TalliskSystem::GetConnectingGameId();
  // Makes sure of the premise: with a game ID that needs no login token, the login below would
  // prove nothing about renewing one.
  ASSERT_TRUE(Kelo::LoginToken::IsNeeded(session.network->gameID));
  session.network->userToken = "1000000000.00";
  kelo.Login();
  EXPECT_TRUE(Wait([this] { return kelo.keloParts().IsConnected(); }));
}

TEST_F(MeetingTest, AnInvitationThatHasBecomeStaleSaysSo) {
  // Nobody has entered this stage, so following the invitation leads to an empty place.
  Invite("PrivateRoom/nobody");
  ASSERT_TRUE(Wait([this] { return kelo.battleMessageList().size() == 1; }));
  auto* screen = session.Add<FriendBattleGuest>();
  ASSERT_TRUE(Wait([&] { return screen->IsOpened(); }));
  screen->GetMenuSprites(Menu::GROUP_LIST).front()->SetButtonStatus(ButtonStatus::Decided, "button_vs");
  // The invitation goes first, then a dialog has to be confirmed. Afterwards the card is gone too,
  // but the screen stays open for other invitations.
  ASSERT_TRUE(Wait([this] { return kelo.battleMessageList().empty(); }));
  EXPECT_TRUE(session.Press("button_ok"));
  EXPECT_FALSE(kelo.CanPlay());
  EXPECT_TRUE(screen->GetMenuSprites(Menu::GROUP_LIST).empty());
  EXPECT_FALSE(screen->IsExited());
}

// The host's way, seen from the friend: he hears the invitation, enters the stage named in it,
// announces himself and is answered with GamePlay. Then it is shown whose leaving ends the match.
TEST_F(MeetingTest, AFriendWhoComesIsPlayed) {
  const auto friend_ =
      std::make_shared<Network::Player>(OTHER, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));
  CharacterEntity& member = *friend_->characters[0];
  // Five different values, so that a rank that was changed or moved would show in the comparison
  // below.
  constexpr KizunaRanks BONDS{3, 2, 1, 0, -1};
  member.UpdateKizunaCorrection(BONDS);
  // The true asks for a match at one common level, which the invitation must carry as its rule.
  auto* screen = session.Add<FriendBattleHost>(friend_, true);
  const auto invitation = Hear(MessageEventType::BattleMessageSend);
  ASSERT_TRUE(invitation);
  EXPECT_EQ((*invitation)["gameInfo"]["ruleIDs"][size_t{0}].AsInteger(), FriendBattle::RULE_ID_LEVEL_SYNC);
  EXPECT_EQ(member.kizunaRanks(), BONDS) << "his card has shown him at the common level";
  // The host chooses the stage, so the key is read from the invitation and not fixed by the test.
  const std::string stage = (*invitation)["stageKey"].AsText("");
  Enter(stage);
  Say(stage, RoomMessage(Network::KeloPrivateRoomAdmin::SendStatus::StageEnter));
  const auto answer = Hear(MessageEventType::PrivateRoom);
  ASSERT_TRUE(answer);
  EXPECT_EQ((*answer)["status"].AsInteger(), +Network::KeloPrivateRoomAdmin::SendStatus::GamePlay);
  EXPECT_TRUE(Wait([this] { return kelo.CanPlay(); }));
  EXPECT_EQ(Playing().opponent->playerID, OTHER);
  EXPECT_FALSE(screen->IsExited());

  // Somebody else looks in and goes.
  Kelo::Client stranger;
  // A third player under the next ID, who is in the same stage but is not the opponent.
  Login(stranger, OTHER + 1);
  Enter(stage, stranger);
  const auto left = stranger.LeaveStage();
  ASSERT_TRUE(Wait([&] { return left->IsDone(); }));
  // His leaving must not end the match. The friend's leaving below gets the same 30 steps and has
  // to be noticed within them, which shows that the limit here is long enough to mean something.
  EXPECT_FALSE(Wait([this] { return !kelo.CanPlay(); }, 30));
  other.LeaveStage();
  EXPECT_TRUE(Wait([this] { return !kelo.CanPlay(); }, 30));
  EXPECT_TRUE(kelo.IsDisconnectedByOpponent());
}

// The player invites the friend while the friend invites him. As long as the two invitations
// differ, the player goes on waiting as host; once they ask for the same match, he gives up his
// own stage and goes to the friend's as a guest.
TEST_F(MeetingTest, OfTwoWhoInviteEachOtherOneGoesToTheOther) {
  using SendStatus = Network::KeloPrivateRoomAdmin::SendStatus;
  const auto friend_ =
      std::make_shared<Network::Player>(OTHER, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));
  const std::string stage = "PrivateRoom/test";
  Enter(stage);
  auto* screen = session.Add<FriendBattleHost>(friend_, false);
  // Taken off the queue first, so that the player's own invitation is known to be out before the
  // friend's arrive.
  ASSERT_TRUE(Hear(MessageEventType::BattleMessageSend));
  // Another match than the player has asked for is his to accept.
  Invite(stage, FriendBattle::RULE_ID_LEVEL_SYNC);
  ASSERT_TRUE(Wait([this] { return kelo.battleMessageList().size() == 1; }));
  // The condition is never true, so this just lets 60 steps pass, time enough for a wrong change
  // of sides to show.
  Wait([] { return false; }, 60);
  EXPECT_TRUE(kelo.keloPrivateRoomMessage().IsRuninng());
  // Now with the normal rule, the match the player has asked for himself.
  Invite(stage);
  // The order counts: he leaves as host before he enters as guest. Hear hands messages over as
  // they came, so the other order would fail at the first one.
  for (const SendStatus status : {SendStatus::StageLeave, SendStatus::StageEnter}) {
    const auto heard = Hear(MessageEventType::PrivateRoom);
    ASSERT_TRUE(heard);
    EXPECT_EQ((*heard)["status"].AsInteger(), +status);
  }
  Say(stage, RoomMessage(SendStatus::GamePlay));
  ASSERT_TRUE(Wait([this] { return kelo.CanPlay() && Playing().opponent != nullptr; }));
  EXPECT_EQ(Playing().opponent->playerID, OTHER);
  // The same screen has turned from host to guest without closing.
  EXPECT_FALSE(Work().gameInfo->host);
  EXPECT_FALSE(screen->IsExited());
}

// The player follows the friend's matching invitation, finds the stage empty, confirms the dialog
// and is host again.
TEST_F(MeetingTest, WhoeverFindsNobodyWhereHeIsAskedToInvitesAgain) {
  const auto friend_ =
      std::make_shared<Network::Player>(OTHER, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));
  auto* screen = session.Add<FriendBattleHost>(friend_, false);
  ASSERT_TRUE(Hear(MessageEventType::BattleMessageSend));
  Invite("PrivateRoom/nobody");
  EXPECT_TRUE(session.Press("button_ok"));
  // The first invitation was taken off the queue above, so this one has to be new.
  EXPECT_TRUE(Hear(MessageEventType::BattleMessageSend));
  EXPECT_TRUE(Wait([this] { return kelo.keloPrivateRoomMessage().IsRuninng(); }));
  EXPECT_TRUE(Work().gameInfo->host);
  EXPECT_FALSE(screen->IsExited());
}

TEST_F(MeetingTest, NobodyWaitsForWhoIsNotThere) {
  // Nobody has logged in at the relay as OTHER + 1, so the invitation finds no receiver.
  const auto friend_ =
      std::make_shared<Network::Player>(OTHER + 1, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));
  // The test keeps its own hold on the screen, so that the exit code can still be read after the
  // screen has ended.
  const auto screen = MakeTask<FriendBattleHost>(friend_, false);
  session.main->AddTask(screen);
  EXPECT_TRUE(session.Press("button_ok"));
  EXPECT_TRUE(Wait([&] { return screen->IsExited(); }));
  EXPECT_EQ(screen->GetExitCode(), FriendBattleHost::EXIT_CODE_CANCEL);
}

// Calling off has three effects: the friend gets a cancellation, the screen ends, and the player
// is out of his stage.
TEST_F(MeetingTest, WhoeverCallsTheMatchOffTellsTheFriend) {
  const auto friend_ =
      std::make_shared<Network::Player>(OTHER, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));
  const auto screen = MakeTask<FriendBattleHost>(friend_, false);
  session.main->AddTask(screen);
  ASSERT_TRUE(Hear(MessageEventType::BattleMessageSend));
  // Called off only once the host is really waiting in his stage; otherwise there might be no
  // stage yet to leave.
  ASSERT_TRUE(Wait([this] { return kelo.keloPrivateRoomMessage().IsRuninng(); }));
  screen->OnButtonDecidedOfFooter(Footer::Button::Center, 0);
  EXPECT_TRUE(Hear(MessageEventType::BattleMessageCancel));
  EXPECT_TRUE(Wait([&] { return screen->IsExited(); }));
  EXPECT_TRUE(kelo.keloParts().GetCurrentStageKey().empty());
}

// Counts a team twice, once from the player's own data and once from what he has published, as the
// other device would. Every member must come out with the same values under both rules, or the two
// games would play different matches.
TEST_F(MeetingTest, BothDevicesCountTheSameStrength) {
  const TeamEntity& team = *session.player.teamDictionary[0];
  const auto board = std::make_shared<BoardEntity>(1);
  session.player.boardDictionary->Add(board->ID, board);
  // Puts the first members on a board, one to a hole, so that the board's correction is part of
  // what is compared.
  for (int32_t hole = 0; hole < PowerUpBoardGearInfo::HOLE_NUM; ++hole)
    board->SetCharacterID(hole, team.memberIDs[static_cast<size_t>(hole)], true);
  session.player.UpdatePowerUpBoardCorrection();
  // Published after the correction is up to date and before the message is read back below, so
  // that it holds the board's effect.
  Network::UpdateMultiBattleDataAll(team, std::array{int32_t{Define::PRIMARY_KEY_LATEST}}, false);
  session.Save();
  const Network::Player published(OTHER, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), RoomMessage({}));

  for (const int32_t ruleID : {FriendBattle::RULE_ID_NORMAL, FriendBattle::RULE_ID_LEVEL_SYNC}) {
    TeamParam own(0), seen(published, nullptr);
    own.EnableFriendBattleRule(ruleID);
    seen.EnableFriendBattleRule(ruleID);
    for (size_t i = 0; i < own.characterEntities.size(); ++i) {
      // Empty places must be the same on both sides; only then may a null be skipped, and the
      // pointers below are known to be set.
      ASSERT_EQ(own.characterEntities[i] == nullptr, seen.characterEntities[i] == nullptr);
      if (own.characterEntities[i] == nullptr) continue;
      EXPECT_EQ(own.characterEntities[i]->status().totalParam().values, seen.characterEntities[i]->status().totalParam().values)
          << "rule " << ruleID << ", member " << i;
    }
    // published is used again for the next rule, so each rule is taken back before another is
    // applied.
    own.DisableFriendBattleRule();
    seen.DisableFriendBattleRule();
  }
}

// Begins a search for any opponent in the stadium. The start of the game has been answered by the
// service before the EnemyChoice screen is added, so each test begins with the cost paid and the
// search about to run.
struct RandomMatchTest : MeetingTest {
  static constexpr int32_t STADIUM = 310000101;

  RandomMatchTest() {
    Data::LoadGroupOfTeam(StageCategory::Stadium, -1);
    StepUntilLoaded();
    Work().gameInfo = std::make_shared<GameInfo>(STADIUM, Define::DifficultyLevel::Lv1);
    // A cost above zero, so that giving it back can be seen in the stamina.
    Work().gameInfo->cost = 1;
    EXPECT_TRUE(
        session.Send<Network::Connector::GameStartStadium>(Work().gameInfo, session.player.teamDictionary[0])->IsSuccess());
    session.main->AddTask(screen);
  }

  // Members are initialised before the constructor's body runs, so this is the stamina from before
  // the game was started and paid for.
  const int32_t before = session.player.home->stamina();
  const engine::Own<EnemyChoice> screen = MakeTask<EnemyChoice>();
};

TEST_F(RandomMatchTest, WithoutAnybodyATeamPlaysInTheirPlace) {
  const auto team = Playing().opponent;
  ASSERT_NE(team, nullptr);
  ASSERT_TRUE(Wait([this] { return screen->IsExited(); }));
  EXPECT_EQ(screen->GetExitCode(), EnemyChoice::EXIT_CODE_GAME);
  EXPECT_EQ(Playing().opponent, team);
  EXPECT_FALSE(kelo.CanPlay());
  EXPECT_EQ(Work().gameInfo->battleMatchedType, Define::BattleMatchedType::Data);
}

// Stops the search by the footer's centre button and expects the way home, the stamina of before
// and no game left open.
TEST_F(RandomMatchTest, WhoeverDoesNotWaitGetsTheCostBack) {
  // Until the footer is open and its button valid, a press would not stand for what a player can
  // do.
  ASSERT_TRUE(Wait([] { return Work().footer->IsOpened() && !Work().footer->IsButtonInvalidated(Footer::Button::Center); }));
  const engine::SceneObject* passer = session.world.scene().Find("null_card_guest_09");
  const engine::Vector3 place = passer->localPosition();
  // Ends as soon as the card moves or the screen exits; the next line tells the two apart.
  Wait([&] { return screen->IsExited() || passer->localPosition() != place; });
  ASSERT_FALSE(screen->IsExited()) << "others pass by until then";
  // A request that has nothing to do with the search and is still under way when it is called off.
  // It must come through all the same.
  const auto behind = session.network->RequestToServer(Network::MakeRequest<Network::Connector::RevisionCheck>(),
                                                       Network::IconType::None, false);
  screen->OnButtonDecidedOfFooter(Footer::Button::Center, 0);
  ASSERT_TRUE(Wait([this] { return screen->IsExited(); }));
  EXPECT_TRUE(behind->IsSuccess()) << "only the search ends";
  EXPECT_EQ(session.player.home->stamina(), before);
  EXPECT_EQ(screen->GetExitCode(), EnemyChoice::EXIT_CODE_HOME);
  EXPECT_EQ(session.player.battle->gameID, -1);
}

// The friend searches at the relay with a wish of his own. Both are put together, meet in a stage
// whose key each can work out from the notice, and tell each other that they are there.
TEST_F(RandomMatchTest, SomebodyWhoWantsTheSameIsMet) {
  // Filled by the callback during Wait. A notice may come without a match, so both the notice and
  // its Match are checked before use.
  std::optional<Kelo::MatchingNotification> found;
  other.Matchmaked.Add([&](const Kelo::MatchingNotification& notice) { found = notice; });
  Kelo::MatchRequest wish;
  // The number from the master data is added to a base: 12 would give 310012. Taking it from there
  // keeps the wish in step with the game's data.
  wish.Version = static_cast<uint32_t>(
      310000 + session.network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionBattle));
  wish.MatchType = 100000;
  wish.PlayerGroup = static_cast<uint32_t>(StageCategory::Stadium);
  wish.MatchMinPlayers = wish.MatchMaxPlayers = 2;
  // The strength of the player's own team, so that the two are equals in the search.
  wish.PlayerAffinity = static_cast<uint32_t>(TeamParam(0).CalcTeamPower(TeamParam::MemberCategory::All, true));
  other.StartMatchmaking(wish, 30);
  ASSERT_TRUE(Wait([&] { return found && found->Match; }));
  // The IDs stand in the order of the notice, not sorted and not own first, so that both sides
  // arrive at the same key.
  const std::string stage = "RamdomMatching/" + found->Match->PlayerIds[0] + "_" + found->Match->PlayerIds[1];
  Enter(stage);
  // The first in the list is the host, and the friend has to announce himself by the role that
  // falls to him.
  const bool host = found->Match->PlayerIds[0] == std::to_string(OTHER);
  // Said again in every step, because the player may enter the stage later than the friend, and a
  // single word spoken before that would not reach him.
  ASSERT_TRUE(Wait([&] {
    other.Broadcast(stage, Kelo::BroadcastAreaType::StageCurrent,
                    engine::AsBytes(Envelope(host ? "IN_STAGE_HOST" : "IN_STAGE_GUEST", MessageEventType::RandomMatch)), 0);
    return kelo.CanPlay();
  }));
  EXPECT_EQ(Playing().opponent->playerID, OTHER);
  ASSERT_TRUE(Wait([this] { return screen->IsExited(); }));
  EXPECT_EQ(screen->GetExitCode(), EnemyChoice::EXIT_CODE_GAME);
}

}  // namespace Orvane
