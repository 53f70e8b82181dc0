/*
 * Lets clients talk to a real relay over the loopback address and checks what each of them is
 * told. A call returns a request at once; `Wait` steps the world until a condition holds, and
 * `End` does so for one request and gives its status. `Login` and `Enter` are the steps that most
 * conversations begin with, in this order. Some tests go round `Client` and use ENet through
 * `Packets`, to send what a client would not or to fall silent without a goodbye. The relay
 * belongs to the fixture, and tests that need another one, or none, replace or drop `server`.
 */
#include <enet/protocol.h>
#include <gmock/gmock.h>
#include <netinet/in.h>

#include "engine/World.h"
#include "partner/Singleton.h"
#include "relay/LoginToken.h"
#include "relay/client/Client.h"
#include "relay/client/ServerDirectory.h"
#include "relay/server/Packets.h"
#include "relay/server/RelayServer.h"

using namespace Kelo;
using testing::ElementsAre;

namespace {

// Notes one word for each error, so a test can compare both the kinds and their order.
struct ErrorList : IErrorHandler {
  void OnError(const std::exception& error) override { names.push_back("general"); }
  void OnError(const SocketTimeoutError& error) override { names.push_back("lost"); }
  void OnError(const UvError& error) override { names.push_back("loop"); }
  void OnError(const TooLargeMessageError& error) override { names.push_back("large"); }
  void OnError(const MessageContentVerifyError& error) override { names.push_back("garbled"); }
  std::vector<std::string> names;
};

/// A relay in this process, and the games that meet there.
class ClientTest : public testing::Test {
 protected:
  /// The limit is for hangs: a busy machine may need long.
  template <class Condition>
  bool Wait(Condition condition) {
    // The condition is tried before each step and again for the result, so it may run twice after
    // it has come true and must not use anything up. It may step the world itself, as conditions
    // that call `End` do.
    for (int i = 0; i < 9000 && !condition(); i++) world.Step(0, 1);
    return condition();
  }
  template <class Pending>
  Status End(const Pending& request) {
    // `Waiting` as a result means that the time ran out, so a hang shows as an ordinary wrong
    // status.
    return Wait([&] { return request->IsDone(); }) ? request->StatusCode : Status::Waiting;
  }
  Status Login(Client& client, const std::string& player, const std::string& token = "token") {
    return End(client.Login({"127.0.0.1", server->port()}, {player, "game"}, AuthProvider::Tallisk, token));
  }
  Status Enter(Client& client, const std::string& stage, bool create = true) {
    return End(client.EnterStage(stage, option, {}, create));
  }
  static MatchRequest Wish(uint32_t affinity, uint32_t min, uint32_t max) {
    MatchRequest wish;
    // Asks for exactly two players. The other two limits say which affinity the partner may have.
    wish.MatchMinPlayers = wish.MatchMaxPlayers = 2;
    wish.PlayerAffinity = affinity;
    wish.MatchMinPlayerAffinity = min;
    wish.MatchMaxPlayerAffinity = max;
    return wish;
  }

  /// Somebody who is nothing but a line to the relay.
  Packets::Host Visit(ENetPeer*& relay) {
    // The peer handed out through `relay` belongs to the returned host, so it can be used only
    // while that host lives.
    ENetAddress address{};
    enet_address_set_host_ip(&address, "127.0.0.1");
    address.port = server->port();
    auto visitor = Packets::Open(nullptr, 1);
    relay = enet_host_connect(visitor.get(), &address, 1, 0);
    ENetEvent event;
    // Waits up to a second for the connection to stand. It is no `ASSERT`, because that cannot be
    // used in a function with a result.
    EXPECT_GT(enet_host_service(visitor.get(), &event, 1000), 0);
    return visitor;
  }
  // Logs in as player "2" of the same game the clients use, so they can reach the visitor under
  // that name. No token is set.
  static engine::Bytes LoginOfVisitor() {
    Native::Protocol::LoginRequestT login;
    login.player_id = "2";
    login.app_id = "game";
    Native::Protocol::BridgeRequestT request;
    request.body.Set(std::move(login));
    return Packets::Pack(request);
  }

  engine::World world;
  // Port 0 lets the system pick a free one, and `port()` tells which. Declared after `world`, so
  // the relay is destroyed before it.
  std::unique_ptr<RelayServer> server = RelayServer::Open(0);
  // The first test needs both: it looks for the stage in the whole world, and it waits for the
  // notice that the guest has left.
  const StageOption option{.NotifyPlayerLeave = true, .FindableInWorld = true};
};

// This is only a view. A temporary string passed in lives until the end of the full expression,
// which covers the call it is meant for.
std::span<const uint8_t> Text(std::string_view text) { return engine::AsBytes(text); }

}  // namespace

TEST_F(ClientTest, TwoGamesFindEachOtherTalkInOrderAndNoticeTheEnd) {
  Client host;
  auto guest = std::make_unique<Client>();
  EXPECT_FALSE(host.IsCreated());
  const auto first = Login(host, "1"), second = Login(*guest, "2");
  ASSERT_EQ(first, Status::Success);
  ASSERT_EQ(second, Status::Success);
  EXPECT_TRUE(host.IsConnected());

  std::vector<MatchingNotification> found;
  const auto keep = [&](const MatchingNotification& notice) { found.push_back(notice); };
  host.Matchmaked.Add(keep);
  guest->Matchmaked.Add(keep);
  // The wishes fit each other: the host's 50 lies within the guest's 0 to 50, and the guest's 45
  // within the host's 40 to 60.
  ASSERT_EQ(End(host.StartMatchmaking(Wish(50, 40, 60), 5)), Status::Success);
  ASSERT_EQ(End(guest->StartMatchmaking(Wish(45, 0, 50), 5)), Status::Success);
  ASSERT_TRUE(Wait([&] { return found.size() == 2; }));
  for (const auto& notice : found) {
    EXPECT_EQ(notice.TimeoutSec, 0u);
    EXPECT_EQ(notice.MatchServerHostport, "127.0.0.1:" + std::to_string(server->port()));
    ASSERT_TRUE(notice.Match);
    EXPECT_THAT(notice.Match->PlayerIds, ElementsAre("1", "2"));  // who waited longer is the host
  }

  ASSERT_EQ(Enter(host, "1_2"), Status::Success);
  // Must not create the stage, so it succeeds only because the host has made it one line before.
  ASSERT_EQ(Enter(*guest, "1_2", false), Status::Success);
  const auto stages = host.GetStagesInWorld({"1_2"}, {}, 100);
  ASSERT_EQ(End(stages), Status::Success);
  ASSERT_EQ(stages->Response->StageWithServers.size(), 1u);
  EXPECT_EQ(stages->Response->StageWithServers[0].Stage.NumPlayers, 2u);

  // Long ones travel in pieces, some wait longer than others, and still nothing overtakes.
  ASSERT_TRUE(host.SetEmulationProfile({0, 20}));
  for (int i = 0; i < 100; i++) {
    // Every tenth message is padded with 20'000 spaces behind its number. `atoi` stops at the
    // first space, so the number can be read from both sorts.
    const std::string text = std::to_string(i) + std::string(i % 10 == 0 ? 20'000 : 0, ' ');
    if (i % 2) host.Unicast("2", Text(text), i);
    else host.Broadcast("1_2", BroadcastAreaType::StageCurrent, Text(text), i);
  }
  for (int i = 0; i < 100; i++) {
    ASSERT_TRUE(Wait([&] { return guest->CanReceive(); }));
    const Event event = guest->Receive();
    EXPECT_EQ(event.SenderId, "1");
    EXPECT_EQ(event.EventType, i);
    EXPECT_EQ(std::atoi(std::string(event.Body.begin(), event.Body.end()).c_str()), i);
  }
  // The broadcasts do not come back to their sender.
  EXPECT_FALSE(host.CanReceive());
  // With nothing left, `Receive` gives an empty event instead of waiting.
  EXPECT_TRUE(guest->Receive().Body.empty());
  // Odd numbers went by `Unicast`, which makes 50 of the 100. Their answers may come in later than
  // the messages reach the guest, hence the wait.
  EXPECT_TRUE(Wait([&] { return host.GetStatistics().operations[kelo::protocol::Operation::Unicast].managed_rtt.count >= 50; }));

  std::vector<std::string> left;
  host.PlayerLeftStage.Add([&](const StagePlayer& player) { left.push_back(player.StageId + " " + player.PlayerId); });
  guest.reset();
  ASSERT_TRUE(Wait([&] { return !left.empty(); }));
  EXPECT_THAT(left, ElementsAre("1_2 2"));
  EXPECT_EQ(End(host.LeaveStage()), Status::Success);
  // The first call has already taken the host out, so there is no stage left to leave.
  EXPECT_EQ(End(host.LeaveStage()), Status::NotFound);
  EXPECT_EQ(End(host.Logout()), Status::Success);
  EXPECT_FALSE(host.IsConnected());
  EXPECT_EQ(End(host.Ping()), Status::RejectedByClient);
}

TEST_F(ClientTest, APlayerSaysOnlyWhatItsPlaceAllows) {
  const auto errors = std::make_shared<ErrorList>();
  Client one({}, errors), other;
  // Without a login there is no line, so the client refuses the call itself.
  EXPECT_EQ(End(one.Ping()), Status::RejectedByClient);
  ASSERT_EQ(Login(one, "1"), Status::Success);
  ASSERT_EQ(Login(other, "2"), Status::Success);
  EXPECT_EQ(Enter(one, "missing", false), Status::NotFound);
  EXPECT_EQ(End(one.EnterStage("private", StageOption{.Capacity = 1, .Passphrase = "word"})), Status::Success);
  // The stage is already full here too, yet the answer is about the missing passphrase: that is
  // checked before the room. With the right word, the next call learns that it is full.
  EXPECT_EQ(Enter(other, "private"), Status::Unauthorized);
  EXPECT_EQ(End(other.EnterStage("private", {}, "word")), Status::NotAllowed);  // full
  // Who is in no stage at all gets `NotFound`; two lines on, from inside another stage, the same
  // broadcast is `NotAllowed`.
  EXPECT_EQ(End(other.Broadcast("private", BroadcastAreaType::StageCurrent, Text("hello"), 0)), Status::NotFound);
  ASSERT_EQ(Enter(other, "open"), Status::Success);
  EXPECT_EQ(End(other.Broadcast("private", BroadcastAreaType::StageCurrent, Text("hello"), 0)), Status::NotAllowed);
  EXPECT_EQ(End(other.Unicast("3", Text("hello"), 0)), Status::NotFound);
  EXPECT_EQ(End(other.SetObjectMetadata(ObjectId::CurrentStage(), {}, true)), Status::InvalidMessage);
  // Stopped for its size and reported to the handler too. The 200'000 bytes used further down do
  // pass.
  EXPECT_EQ(End(one.Unicast("2", Text(std::string(300'000, 'x')), 0)), Status::InvalidMessage);
  EXPECT_THAT(errors->names, ElementsAre("large"));
  // None of the refused messages may have got through.
  EXPECT_FALSE(other.CanReceive());

  // A name belongs to who has it; the same player may come back by another way.
  Client third;
  // The other token does not match the one that "1" came with, and the attempt must leave the
  // first line alone, as the ping shows. With the same token the newcomer takes over, and the old
  // client learns that its line is lost.
  EXPECT_EQ(Login(third, "1", "stolen"), Status::Unauthorized);
  EXPECT_EQ(End(one.Ping()), Status::Success);
  EXPECT_EQ(Login(third, "1"), Status::Success);
  ASSERT_TRUE(Wait([&] { return errors->names.size() == 2; }));
  EXPECT_EQ(errors->names[1], "lost");
  EXPECT_EQ(End(one.Ping()), Status::RejectedByClient);
}

TEST_F(ClientTest, PlacesInStagesAreKeptForWhoAskedFirst) {
  using Area = kelo::protocol::StageAreaType;
  Client one, two;
  ASSERT_EQ(Login(one, "1"), Status::Success);
  ASSERT_EQ(Login(two, "2"), Status::Success);
  // Making the stage keeps its single place for the maker, who is not inside yet. That is why "2"
  // is turned away now while "1" can still enter below.
  ASSERT_EQ(End(one.NewStage("final", StageOption{.Capacity = 1})), Status::Success);
  EXPECT_EQ(End(two.NewStage("final")), Status::AlreadyExists);
  EXPECT_EQ(Enter(two, "final"), Status::NotAllowed);
  // Moving needs a stage to move from, and "2" is in none until it enters the hall.
  EXPECT_EQ(End(two.MoveStage("final")), Status::NotFound);  // from nowhere
  ASSERT_EQ(Enter(two, "hall"), Status::Success);
  ASSERT_EQ(Enter(one, "final"), Status::Success);
  ASSERT_EQ(End(one.SetStageOption({.Capacity = 2})), Status::Success);
  const auto option = one.GetStageOption();
  ASSERT_EQ(End(option), Status::Success);
  EXPECT_EQ(option->Response->Capacity, 2u);

  // Asked from the hall: the siblings are the stages beside it, without the hall itself. The
  // option in the second call works as a filter, and the hall does not have a capacity of 9, so
  // nothing is counted.
  const auto beside = two.GetStages(Area::Siblings, {}), here = two.GetStages(Area::Current, {}, StageOption{.Capacity = 9});
  ASSERT_EQ(End(beside), Status::Success);
  ASSERT_EQ(beside->Response->Stages.size(), 1u);
  EXPECT_EQ(beside->Response->Stages[0].Id, "final");
  ASSERT_EQ(End(here), Status::Success);
  EXPECT_EQ(here->Response->Count, 0u);
  // The order matters: "2" gets its place before the stage is locked, and so may still move in
  // afterwards.
  ASSERT_EQ(End(two.ReserveStage("final")), Status::Success);
  ASSERT_EQ(End(one.SetStageOption({.Locked = true})), Status::Success);
  ASSERT_EQ(End(two.MoveStage("final")), Status::Success);
  // Being inside is not enough to change the options; "1" made this stage.
  EXPECT_EQ(End(two.SetStageOption({.FindableInWorld = false})), Status::NotAllowed);
  const auto players = one.GetPlayers(Area::Current);
  ASSERT_EQ(End(players), Status::Success);
  EXPECT_THAT(players->Response->Players, testing::UnorderedElementsAre("1", "2"));

  std::vector<std::string> gone;
  two.PlayerLogout.Add([&](const StagePlayer& player) { gone.push_back(player.StageId + " " + player.PlayerId); });
  // Has to come before the logout, since it settles that the players of the current stage are told
  // of it.
  ASSERT_EQ(End(one.SetPlayerOption({Area::Current})), Status::Success);
  ASSERT_EQ(End(one.Logout()), Status::Success);
  ASSERT_TRUE(Wait([&] { return !gone.empty(); }));
  EXPECT_THAT(gone, ElementsAre("final 1"));
}

TEST_F(ClientTest, PlayersShareTopicsAvatarsNotesAndLocks) {
  auto one = std::make_unique<Client>();
  Client two;
  ASSERT_EQ(Login(*one, "1"), Status::Success);
  ASSERT_EQ(Login(two, "2"), Status::Success);

  std::vector<std::string> readers;
  two.TopicSubscribed.Add([&](const TopicPlayer& player) { readers.push_back(player.TopicId + " " + player.PlayerId); });
  // Nobody reads the topic yet, so there is no one to publish to.
  EXPECT_EQ(End(one->Publish("news", Text("goal"), 7)), Status::NotFound);
  // "2" subscribes first, so that it hears of "1" joining. Its own subscription is not told to it,
  // as the single entry in `readers` shows.
  ASSERT_EQ(End(two.Subscribe("news")), Status::Success);
  ASSERT_EQ(End(one->Subscribe("news")), Status::Success);
  ASSERT_EQ(End(one->Publish("news", Text("goal"), 7)), Status::Success);
  ASSERT_TRUE(Wait([&] { return two.CanReceive() && !readers.empty(); }));
  const Event event = two.Receive();
  EXPECT_EQ(event.ChannelType, EventChannelType::Topic);
  EXPECT_EQ(event.ChannelId, "news");
  EXPECT_EQ(event.EventType, 7);
  EXPECT_THAT(readers, ElementsAre("news 1"));
  // The publisher reads the topic as well but does not get its own message.
  EXPECT_FALSE(one->CanReceive());

  std::vector<std::string> seen;
  two.AvatarChanged.Add([&](const AvatarEvents& events) {
    for (const auto& change : events.ChangeSets) {
      // Puts a change into one line: the name, the place, "gone" if the avatar was deleted, then
      // the changed keys. An example is "kai 70000,-300 colour number".
      std::string text = std::to_string(change.X) + "," + std::to_string(change.Y) + (change.Deleted ? " gone" : "");
      for (const std::string& key : change.UpdatedMetadataKeys) text += " " + key;
      seen.push_back(change.AvatarId + " " + text);
    }
  });
  // Looks at the newest change only. Await each change before causing the next, or the expected
  // text may be covered by a later one.
  const auto sees = [&](const std::string& text) { return Wait([&] { return !seen.empty() && seen.back() == text; }); };
  ASSERT_EQ(End(one->EnterStage("pitch", StageOption{.AvatarEventPublishCycle = 10})), Status::Success);
  ASSERT_EQ(Enter(two, "pitch"), Status::Success);
  const auto avatar = one->NewAvatar("kai", 3, 4);
  ASSERT_EQ(End(avatar), Status::Success);
  EXPECT_TRUE(sees("kai 3,4"));
  const Handle handle = avatar->Response->Handle.value();
  EXPECT_EQ(End(two.MoveAvatar(handle, 0, 0)), Status::NotAllowed);
  // 70'000 does not fit into 16 bits and -300 needs its sign, so a narrower or unsigned coordinate
  // would show here.
  ASSERT_EQ(End(one->MoveAvatar(handle, 70'000, -300)), Status::Success);
  EXPECT_TRUE(sees("kai 70000,-300"));

  const ObjectId kai = ObjectId::Avatar("kai");
  // The last argument says whether missing keys may be added. With `false` the unknown "colour" is
  // refused; the owner's call with `true` below adds it.
  EXPECT_EQ(End(one->SetObjectMetadata(kai, {{"colour", {1}}}, false)), Status::NotFound);
  EXPECT_EQ(End(two.SetObjectMetadata(kai, {{"colour", {1}}}, true)), Status::NotAllowed);
  ASSERT_EQ(End(one->SetObjectMetadata(handle, {{"colour", {1}}, {"number", {2}}}, true)), Status::Success);
  EXPECT_TRUE(sees("kai 70000,-300 colour number"));
  ASSERT_EQ(End(one->DeleteObjectMetadata(kai, Texts{"number"})), Status::Success);
  // "rin" does not exist and is simply left out of the answer, which is no error. For "kai" one
  // key remains after "number" was deleted.
  const auto notes = two.GetObjectMetadatas(ObjectType::Avatar, {"kai", "rin"}, {});
  ASSERT_EQ(End(notes), Status::Success);
  ASSERT_EQ(notes->Response->size(), 1u);
  EXPECT_EQ(notes->Response->begin()->second.size(), 1u);

  int32_t first = 0;
  two.AvatarInitialized.Add([&](const AvatarSet& set) { first = set.Avatars.at(0).X; });
  // Leaves and comes back, because on entering a player is given the avatars already there, at
  // their latest place.
  ASSERT_EQ(Enter(two, "hall"), Status::Success);
  ASSERT_EQ(Enter(two, "pitch"), Status::Success);
  EXPECT_TRUE(Wait([&] { return first == 70'000; }));

  ASSERT_EQ(End(one->MutexInit("ball")), Status::Success);
  EXPECT_EQ(End(two.MutexInit("ball")), Status::AlreadyExists);
  ASSERT_EQ(End(one->MutexTryLock("ball")), Status::Success);
  // A lock that is taken answers at once with `Again`. Only its holder may open it, so the unlock
  // that follows is refused.
  EXPECT_EQ(End(two.MutexTryLock("ball")), Status::Again);
  EXPECT_EQ(End(two.MutexUnlock("ball")), Status::NotAllowed);
  // The semaphore begins with one seat. "2" takes it, "1" has to try again later, and the post by
  // "2" frees it for "1".
  ASSERT_EQ(End(one->SemOpen("seat")), Status::Success);
  EXPECT_EQ(End(two.SemTryWait("seat")), Status::Success);
  EXPECT_EQ(End(one->SemTryWait("seat")), Status::Again);
  EXPECT_EQ(End(two.SemPost("seat")), Status::Success);
  EXPECT_EQ(End(one->SemTryWait("seat")), Status::Success);
  EXPECT_EQ(End(one->SemClose("seat")), Status::Success);
  EXPECT_EQ(End(two.SemPost("seat")), Status::NotFound);

  // What a player who goes has left lying about is cleared away.
  one.reset();
  EXPECT_TRUE(sees("kai 70000,-300 gone"));
  // "1" held this lock when it went. "2" can take it now, so it was released along with its owner.
  EXPECT_EQ(End(two.MutexTryLock("ball")), Status::Success);
  EXPECT_EQ(End(two.MutexDestroy("ball")), Status::Success);
}

TEST_F(ClientTest, NoCallWaitsForEver) {
  Client client;
  const auto early = client.Ping();
  client.Dispose();
  // No frame has been stepped since the call, so `Dispose` itself has to end what is pending. A
  // call made after it is ended at once too.
  EXPECT_EQ(early->StatusCode, Status::CanceledByClient);
  EXPECT_EQ(client.Ping()->StatusCode, Status::CanceledByClient);
  world.Step(0, 5);
  EXPECT_FALSE(client.IsCreated());

  // The first answer is told while the others still wait to be sent.
  auto impatient = std::make_unique<Client>();
  const auto refused = impatient->SetObjectMetadata(ObjectId::CurrentStage(), {}, true), unsent = impatient->Ping();
  // Destroys the client from inside the callback of one of its own requests. The requests are held
  // here as well, so their status can be read after the client is gone, and the unsent ping must
  // still be told its end.
  refused->Done.Add([&](IRequest&) { impatient.reset(); });
  EXPECT_EQ(End(unsent), Status::CanceledByClient);
  EXPECT_EQ(refused->StatusCode, Status::InvalidMessage);

  Client seeker;
  ASSERT_EQ(Login(seeker, "1"), Status::Success);
  std::vector<uint32_t> waited;
  seeker.Matchmaked.Add([&](const MatchingNotification& notice) { waited.push_back(notice.TimeoutSec); });
  ASSERT_EQ(End(seeker.StartMatchmaking(Wish(1, 0, 9), 1)), Status::Success);
  ASSERT_TRUE(Wait([&] { return !waited.empty(); }));
  // Nobody else is looking, so after its one second the search ends with a notice that names this
  // limit. A found match says 0 instead, as the first test expects.
  EXPECT_THAT(waited, ElementsAre(1u));

  const auto late = seeker.Ping();
  server.reset();
  // Which status it gets depends on how far the ping had come, so any end will do.
  EXPECT_NE(End(late), Status::Waiting);
  // The client needs some time to notice the loss, so new pings are sent until it refuses one
  // itself.
  EXPECT_TRUE(Wait([&] { return End(seeker.Ping()) == Status::RejectedByClient; }));
}

TEST_F(ClientTest, ARelayForManyTakesEachLoginOfItsOwnPlayersOnce) {
  const std::string secret = LoginToken::MakeSecret(), foreign = LoginToken::MakeSecret();
  const std::string key = LoginToken::ToGameKey(secret), gameKey = LoginToken::AddGreeting(key, secret), game = "1" + gameKey;
  // The relay is opened anew with the key of its game, so logins have to ask for the port again
  // instead of keeping the old one.
  server = RelayServer::Open(0, RelayHouse{gameKey, {}});
  const int64_t end = std::time(nullptr) + 60;
  const std::string good = LoginToken::Make(secret, "7", end);
  // The order matters. Showing the token of "7" as "8" fails without using it up, so the next case
  // succeeds with it. The same token is then refused, while one that ends a second later counts as
  // another and is taken.
  const struct {
    std::string player, game, token;
    Status expected;
  } cases[] = {
      // Strangers are not heard.
      {"7", "1", "token", Status::ConnectionRefused},
      {"7", "1" + key, good, Status::ConnectionRefused},
      {"7", "1" + LoginToken::AddGreeting(LoginToken::ToGameKey(foreign), foreign), LoginToken::Make(foreign, "7", end), Status::ConnectionRefused},
      {"8", game, good, Status::Unauthorized},
      {"7", game, good, Status::Success},
      // Somebody has listened.
      {"7", game, good, Status::Unauthorized},
      {"7", game, LoginToken::Make(secret, "7", end + 1), Status::Success},
  };
  for (const auto& each : cases) {
    // A refused stranger gets no answer and has to run into the time limit, so the limit is short
    // where that is expected. The client goes at the end of each round, which frees the name "7"
    // for the next.
    Client client({.ConnectionTimeout = engine::TimeSpan::FromSeconds(each.expected == Status::ConnectionRefused ? 1 : 5)});
    const auto login = client.Login({"127.0.0.1", server->port()}, {each.player, each.game}, AuthProvider::Tallisk, each.token);
    EXPECT_EQ(End(login), each.expected) << each.player << " " << each.game;
  }
}

TEST_F(ClientTest, ARelayMakesNothingOfWhatStrangersClaim) {
  // Builds a datagram by hand: the header without its `sentTime`, a ping, then the command in
  // question. With the ping in front, a check that looks at the first command alone would miss the
  // one that matters.
  const auto isBearable = [](auto command, uint8_t kind, uint32_t greeting) {
    // To a line that stands, or none yet. Another one may come first.
    engine::Bytes packet(offsetof(ENetProtocolHeader, sentTime) + sizeof(ENetProtocolPing));
    packet.back() = 0;
    // Index 2 is where the ping begins, behind the two bytes of the peer's number.
    reinterpret_cast<ENetProtocolPing&>(packet[2]).header.command = ENET_PROTOCOL_COMMAND_PING;
    command.header.command = kind;
    const auto bytes = reinterpret_cast<const uint8_t*>(&command);
    packet.insert(packet.end(), bytes, bytes + sizeof command);
    // Just the received bytes are filled in. There is no socket and no peer, so the decision has
    // to be made from the datagram alone.
    ENetHost host{};
    host.receivedData = packet.data();
    host.receivedDataLength = packet.size();
    return Packets::IsBearable(host, greeting);
  };
  ENetProtocolConnect begins{};
  begins.data = htonl(7);
  EXPECT_TRUE(isBearable(begins, ENET_PROTOCOL_COMMAND_CONNECT, 7));
  // An expected greeting of 0 lets a caller with any other number in, here 7. Otherwise the two
  // have to be equal, as the next line shows with 8.
  EXPECT_TRUE(isBearable(begins, ENET_PROTOCOL_COMMAND_CONNECT, 0));
  EXPECT_FALSE(isBearable(begins, ENET_PROTOCOL_COMMAND_CONNECT, 8));
  ENetProtocolSendFragment part{};
  // Changes only the number of pieces that is announced; no content follows. The count that the
  // largest message needs at 500 bytes a piece is borne, a million is not.
  part.fragmentCount = htonl(Packets::SIZE_MAX_BYTES / 500);
  EXPECT_TRUE(isBearable(part, ENET_PROTOCOL_COMMAND_SEND_FRAGMENT, 7));
  part.fragmentCount = htonl(1'000'000);
  EXPECT_FALSE(isBearable(part, ENET_PROTOCOL_COMMAND_SEND_FRAGMENT, 7));
}

TEST_F(ClientTest, NobodyFillsTheMemoryOrCallsAGame) {
  ENetAddress address{};
  enet_address_set_host_ip(&address, "127.0.0.1");
  // The game's host has room for two lines and uses one, so the stranger's call further down
  // cannot fail for want of a place.
  const auto relay = Packets::Open(&address, 1), game = Packets::Open(nullptr, 2), stranger = Packets::Open(nullptr, 1);
  ENetEvent event;
  const auto call = [&](ENetHost& from, uint16_t port, ENetHost& to) {
    address.port = port;
    const ENetPeer* line = enet_host_connect(&from, &address, 1, 0);
    // Both ends have to be served in turn for the handshake to go on. After 20 rounds of up to 2
    // ms for each host, the state of the line tells whether it was accepted.
    for (int i = 0; i < 20; ++i)
      for (ENetHost* host : {&from, &to}) Packets::Serve(*host, event, 2);
    return line->state == ENET_PEER_STATE_CONNECTED;
  };
  ASSERT_TRUE(call(*game, relay->address.port, *relay));
  ENetAddress own;
  // The host was opened without an address, so the port the system gave it has to be asked from
  // the socket.
  enet_socket_get_address(game->socket, &own);
  EXPECT_FALSE(call(*stranger, own.port, *game));
  // From now on it takes nothing.
  int sent = 0;
  while (sent < 100 && Packets::Send(relay->peers, engine::Bytes(200'000))) ++sent;
  // Neither host is served any longer, so nothing is acknowledged and what is sent piles up. At
  // 200'000 bytes a piece, `Send` has to refuse before 2 MB are waiting.
  EXPECT_LT(sent, 10);
}

TEST_F(ClientTest, NobodyFillsTheLineOfAnotherOne) {
  ENetPeer* relay = nullptr;
  const auto visitor = Visit(relay);
  /// How much comes next.
  const auto hear = [&](uint32_t milliseconds) {
    ENetEvent event;
    // The visitor takes in data only while this runs; between calls it is silent. A result of 0
    // means that nothing came in time or that it was no message.
    if (enet_host_service(visitor.get(), &event, milliseconds) <= 0 || event.type != ENET_EVENT_TYPE_RECEIVE) return size_t{0};
    const size_t length = event.packet->dataLength;
    enet_packet_destroy(event.packet);
    return length;
  };
  Packets::Send(relay, LoginOfVisitor());
  ASSERT_GT(hear(5000), 0u);
  Client flooder;
  ASSERT_EQ(Login(flooder, "1"), Status::Success);
  ASSERT_EQ(Enter(flooder, "1_2"), Status::Success);
  // The visitor has no `Client`, so its request to enter the stage is put together by hand. From
  // then on it is told of those who come and go there.
  kelo::protocol::EnterStageT place;
  place.stage_id = "1_2";
  Native::Protocol::KeloRequestT call;
  call.body = std::make_unique<kelo::protocol::RpcRequestT>();
  call.body->op.Set(std::move(place));
  Native::Protocol::BridgeRequestT request;
  request.body.Set(std::move(call));
  Packets::Send(relay, Packets::Pack(request));
  // Awaits the answer, so that the visitor stands in the stage before the flood begins.
  ASSERT_GT(hear(5000), 0u);

  // He takes nothing for a moment.
  for (int i = 0; i < 30; ++i) ASSERT_EQ(End(flooder.Unicast("2", engine::Bytes(200'000), 0)), Status::Success);
  for (int i = 0; i < 4000; ++i) {
    const auto left = flooder.LeaveStage();
    flooder.EnterStage("1_2");
    // Waiting for an answer now and then lets the world step, so that the calls are really sent
    // and do not just gather in the client.
    if (i % 500 == 0) {
      ASSERT_EQ(End(left), Status::Success);
    }
  }
  size_t kept = 0;
  while (const size_t length = hear(100)) kept += length;
  // Far less than the 6 MB sent may have been kept. The line itself must have survived, so a small
  // message still arrives afterwards.
  EXPECT_LT(kept, 1'000'000u);
  ASSERT_EQ(End(flooder.Unicast("2", Text("hello"), 0)), Status::Success);
  EXPECT_GT(hear(5000), 0u);
}

TEST_F(ClientTest, TheFirstGameOpensTheRelayItself) {
  const std::string port = std::to_string(server->port());
  // Frees the port, which was read just before, so that the directory can open a relay of its own
  // there.
  server.reset();
  struct {
    std::string address;
    ServerDirectoryError expected;
  } const cases[] = {
      {"enet://127.0.0.1:" + port, ServerDirectoryError::Success},
      {"enet://127.0.0.1:" + port + "/", ServerDirectoryError::Success},
      {"enet://127.0.0.1:99999", ServerDirectoryError::CannotConnect},
      {"https://relay.example", ServerDirectoryError::CannotConnect},
      {"", ServerDirectoryError::CannotConnect},
  };
  for (const auto& each : cases) {
    // The directory is a temporary and gone at the end of this statement, so its request has to
    // finish without it.
    const auto request = ServerDirectory({each.address, "game", 30000}).StageServers();
    ASSERT_TRUE(Wait([&] { return request->IsDone(); })) << each.address;
    EXPECT_EQ(request->StatusCode, static_cast<int32_t>(each.expected)) << each.address;
    // There is a result exactly when the status is `Success`.
    EXPECT_EQ(request->Result.has_value(), each.expected == ServerDirectoryError::Success) << each.address;
    if (!request->Result) continue;
    ASSERT_EQ(request->Result->size(), 1u);
    EXPECT_EQ(request->Result->at(0).Host, "127.0.0.1");
    EXPECT_EQ(std::to_string(request->Result->at(0).Port), port);
  }
}

TEST_F(ClientTest, ARestartOfTheGameBeginsAnew) {
  auto before = std::make_unique<Client>();
  ASSERT_EQ(Login(*before, "1"), Status::Success);
  // Takes the singletons away while a client is logged in, and the pings that follow are made on
  // that client. They may fail, but each has to end.
  world.scene().FindComponent<KvSystem::SingletonManager>()->DestroySingletons(true);
  std::vector<Client::Done> calls;
  for (int i = 0; i < 10; i++) {
    calls.push_back(before->Ping());
    world.Step(0, 1);
  }
  for (const auto& call : calls) EXPECT_NE(End(call), Status::Waiting);
  Client after, other;
  // The name "1" comes with another token here. The relay would refuse that while the old line
  // still held the name, so it must have let go of it.
  ASSERT_EQ(Login(after, "1", "another token"), Status::Success);
  ASSERT_EQ(Login(other, "2"), Status::Success);
  // The old client is destroyed only after the new one has logged in under the same name, and its
  // end must not cut off the newcomer.
  before.reset();
  EXPECT_EQ(End(other.Unicast("1", Text("hello"), 0)), Status::Success);
  // Outside of a stage frames do not wait for others to speak. The answer to this comes behind what the other has said.
  EXPECT_EQ(End(after.Ping()), Status::Success);
  EXPECT_TRUE(after.CanReceive());
}

TEST_F(ClientTest, AGameThatEndsWithoutAWordIsMissedAtOnce) {
  Client client;
  ASSERT_EQ(Login(client, "1"), Status::Success);
  ENetPeer* relay = nullptr;
  auto other = Visit(relay);
  ASSERT_TRUE(Packets::Send(relay, LoginOfVisitor()));
  // Nothing serves the visitor from here on, so without the flush the login would stay in its
  // queue.
  enet_host_flush(other.get());
  const auto tell = [&] { return End(client.Unicast("2", Text("hello"), 0)); };
  // The visitor's login is not awaited directly. Messages to it fail until the relay knows the
  // name, so they are repeated.
  ASSERT_TRUE(Wait([&] { return tell() == Status::Success; }));
  // Resets the peer without telling the other side, and then the socket is closed. The relay gets
  // no goodbye and has to find out by itself.
  enet_peer_reset(relay);
  other.reset();
  EXPECT_TRUE(Wait([&] { return tell() == Status::NotFound; }));
}

TEST_F(ClientTest, AGameThatHasSleptKnowsThatItsLineIsLost) {
  Client client;
  ASSERT_EQ(Login(client, "1"), Status::Success);
  // Turns the milliseconds into microseconds; the `ll` makes the product 64 bits wide. The clock
  // jumps by the whole span in which a line may be silent, and one step has to be enough to notice
  // it.
  world.virtualClock()->Advance(Packets::SILENCE_MS * 1000ll);
  world.Step(0, 1);
  EXPECT_EQ(End(client.Ping()), Status::RejectedByClient);
}

TEST_F(ClientTest, TheRelaySurvivesNonsense) {
  namespace Bridge = Native::Protocol;
  const engine::Bytes whole = LoginOfVisitor();
  // Names an operation that is not there.
  flatbuffers::FlatBufferBuilder builder;
  // FlatBuffers are built from the inside outwards, so the operation comes first. It gets a type
  // but no content.
  const auto operation = kelo::protocol::CreateRpcRequest(builder, 0, kelo::protocol::Operation::EnterStage);
  const auto call = Bridge::CreateKeloRequest(builder, 0, operation).Union();
  const auto hollow =
      FinishMessage(builder, Bridge::CreateBridgeRequest(builder, 1, Bridge::BridgeRequestBody::KeloRequest, call));
  for (size_t size = 0; size <= whole.size(); size += 4) {
    ENetPeer* relay = nullptr;
    const auto stranger = Visit(relay);
    ENetEvent event;
    // Keeps the first `size` bytes of a valid login and fills the rest with 0xFF. Size 0 is thus
    // nothing but 0xFF, and each round has four more correct bytes.
    engine::Bytes cut(whole.begin(), whole.begin() + size);
    cut.resize(whole.size(), 0xFF);
    ASSERT_TRUE(Packets::Send(relay, cut) && Packets::Send(relay, hollow));
    // An answer or the end of the line will both do, but the relay has to react within a second.
    ASSERT_GT(enet_host_service(stranger.get(), &event, 1000), 0) << size;
    if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
  }
  // After all the rounds, an ordinary player must still be able to log in.
  Client client;
  EXPECT_EQ(Login(client, "1"), Status::Success);
}
