// Games far from their server: each has saves of its own and speaks to it over the network, on this machine's loopback.
#include "../TemporaryFolder.h"
#include "backend/data/TransactionSetting.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/BackendFile.h"
#include "backend/service/RemoteService.h"
#include "backend/service/Sessions.h"
#include "engine/Files.h"
#include "engine/WebRequest.h"
#include "engine/World.h"
#include "online/Meeting.h"
#include "server/GameServer.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <ctime>
#include <filesystem>
#include <thread>

namespace {

using namespace KvSystem;
using engine::Json;

// Keeps one server on a database file and one phone at a time. Tests either let the phone speak
// through Ask, with the game's own calls, or build each request themselves with Greet and Post,
// where the members hold what the headers say.
class GameServerTest : public testing::Test {
 public:
  GameServerTest() { Serve(); }
  // The phone goes first, while the server address and the root folder are still those it worked
  // with. The server is the last member, so it is destroyed before the folder that holds its file.
  ~GameServerTest() override {
    phone = nullptr;
    RemoteService::SetServer({});
    engine::Files::SetRootFolder(f_rootBefore);
  }

  /// Anew, at the same port.
  void Serve() {
    // The old server has to let go of the file and the port before the next one opens them. The
    // port is 0 only the first time; later calls pass the one that was given then.
    server = nullptr;
    server = GameServer::Open(file, port);
    ASSERT_NE(server, nullptr);
    port = server->port();
    // Only the first server's word is kept, so after a restart the phones still come with the word
    // they were once told.
    if (word.empty()) word = server->word();
    RemoteService::SetServer(ServerAddress{"127.0.0.1", port, word});
  }
  /// Another phone, or the same one again.
  void TakePhone(const std::string& name) {
    // The old world ends before the root folder changes, so nothing of it runs in the next phone's
    // folder. The name picks the folder, and taking a name again brings back that phone's saves.
    phone = nullptr;
    engine::Files::SetRootFolder(folder.path + name);
    phone = std::make_unique<engine::World>();
    TransactionSetting::Instance().useTallisk = true;
    TalliskManager::CreateInstance();
  }
  /// The answer, or the name of the error.
  Json Ask(const TalliskCall& call) {
    // Either callback fills this while the world is stepped. After 3000 frames without one the
    // result is "silence", a text like the name of an error, so checks for an object or a number
    // fail on it.
    std::optional<Json> answer;
    call.Send([&](const std::string& data) { answer = Json::Parse(data).value(); },
              [&](const TalliskError& error) {
                answer = Json(error.ErrorCode);
                detail = error.ErrorDetailJSON.value_or("");
              });
    for (int frame = 0; frame < 3000 && !answer; ++frame) phone->Step(1, 1);
    return answer.value_or(Json("silence"));
  }
  // Gives an empty string when the save went through and the name of the error otherwise. The
  // points are written into the single row of the table Home, where tests look for them later.
  std::string Save(int points) {
    const std::string tables = R"({"Home":[{"op":"add","path":"/0","value":{"ID":0,"point":)" + std::to_string(points) + "}}]}";
    const Json answer = Ask(TalliskPlayerData::SavePlayerData(std::vector<std::string>{"Home"}, tables, false, {}));
    return answer.IsText() ? answer.AsText() : "";
  }
  // The text goes in straight after FROM, so a caller may add a WHERE clause to the table. The
  // count is read from the file itself, past the server.
  int64_t Count(const std::string& what) { return Database(file).Number("SELECT COUNT(*) FROM " + what); }

  /// A call by hand.
  std::pair<int32_t, Json> Post(const std::string& path, const std::string& number = "", const std::string& body = "") {
    auto request = engine::WebRequest::Post("https://127.0.0.1:" + std::to_string(port) + path, {body.begin(), body.end()});
    request->Trust("");
    // The values come from members, so a test sends a wrong version, device or session by changing
    // the member before it calls.
    const std::pair<const char*, std::string> headers[] = {{ServerRoad::Header::VERSION, version}, {ServerRoad::Header::DEVICE, device},
                                                           {ServerRoad::Header::SESSION, session}, {ServerRoad::Header::STATE, state},
                                                           {ServerRoad::Header::NUMBER, number}};
    for (const auto& [name, value] : headers) request->SetHeader(name, value);
    request->Send();
    while (!request->done()) engine::WebRequest::Advance(0.01);
    // A body that is not JSON becomes null, so a test can look at the code of a refusal without
    // caring about its text.
    return {request->responseCode(), Json::Parse(request->text()).value_or(nullptr)};
  }
  // Has to come before other calls by hand, as they send the session and state that it stores.
  // Calling it again replaces both.
  void Greet() {
    const Json hello = Post("/" + word + "/hello").second;
    session = hello["session"].AsText();
    state = hello["state"].AsText();
  }

  // Members are initialised in the order they are declared, so this is read before the
  // constructor's body or a test moves the root folder.
  const std::string f_rootBefore = std::filesystem::path(engine::Files::PersistentFolder()).parent_path();
  const TemporaryFolder folder;
  const std::string file = folder.path + "players.db";
  uint16_t port = 0;
  std::string word, detail;
  std::string version = std::to_string(ServerRoad::VERSION), device = std::string(64, 'a'), session, state;
  std::unique_ptr<engine::World> phone = std::make_unique<engine::World>();
  std::unique_ptr<GameServer> server;
};

TEST_F(GameServerTest, TwoPhonesBecomeFriendsOverARestart) {
  TakePhone("one");
  EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer())["player_id"].AsInteger(), 1);
  TakePhone("two");
  EXPECT_EQ(Ask(TalliskUserToken::CreatePlayer())["player_id"].AsInteger(), 2);
  EXPECT_TRUE(Ask(TalliskFriend::SendFriendRequest(1, false)).IsObject());
  Serve();
  // Both the phone's session and the request must have outlived the server, since neither was sent
  // again after the restart.
  EXPECT_EQ(Ask(TalliskFriend::GetSentRequests(1, 20))["count"].AsInteger(), 1) << "the game goes on";
  TakePhone("one");
  EXPECT_EQ(Ask(TalliskFriend::GetReceivedRequests(1, 20))["count"].AsInteger(), 1);
  EXPECT_TRUE(Ask(TalliskFriend::AcceptFriendRequest(2)).IsObject());
  TakePhone("two");
  EXPECT_EQ(Ask(TalliskFriend::GetFriends(1, 20))["count"].AsInteger(), 1);
}

TEST_F(GameServerTest, AnotherServerInItsPlaceIsToldNothing) {
  TakePhone("one");
  Ask(TalliskUserToken::CreatePlayer());
  server = nullptr;
  // The side files go with the database, and so does the copy: a server that finds only the copy
  // starts from it, as the test of the repair shows, and would then not be a different server.
  for (const char* part : {"", "-wal", "-shm", ".copy"}) std::filesystem::remove(file + part);
  Serve();
  EXPECT_EQ(Ask(TalliskUserToken::GetPlayerStatus()).AsText(), "BAD_REQUEST");
  EXPECT_EQ(Json::Parse(detail).value()["server"].AsText(), "other");
  // The refusal came before anything was stored: the new file does not even have a session for
  // this phone.
  EXPECT_EQ(Count("session"), 0);
}

TEST_F(GameServerTest, OnlyWhoFitsIsLetIn) {
  const std::string hello = "/" + word + "/hello";
  EXPECT_EQ(Post("/wrong/hello").first, 403);
  EXPECT_EQ(Post("/").first, 403);
  version = "0";
  EXPECT_EQ(Post(hello).first, 426);
  version = std::to_string(ServerRoad::VERSION);
  // An empty name, one that is too short, and one of the right length made of a letter that is not
  // accepted, while 64 times 'a' is.
  for (const std::string& each : {std::string(), std::string("0000"), std::string(64, 'x')}) {
    device = each;
    EXPECT_EQ(Post(hello).first, 400) << each;
  }
  EXPECT_EQ(Count("session"), 0);
}

TEST_F(GameServerTest, WhatIsAskedTwiceIsDoneOnceAndWhatWasGivenUpNever) {
  Greet();
  const std::string calls = "/" + word + "/";
  EXPECT_EQ(Post(calls + "TalliskUserTokenCreatePlayer", "1").first, 200);
  // The call always carries the number 2, so each repetition looks to the server like the same
  // question sent again.
  const auto buy = [&] { return Post(calls + "TalliskPlatformPaymentPurchase", "2", R"({"sku":"coins.handful"})"); };
  const auto answer = buy();
  EXPECT_EQ(answer.first, 200);
  Serve();
  // The answer comes from the file, as the server that gave it first is gone. Equal text and a
  // single payment show that the purchase was not carried out again.
  EXPECT_EQ(buy().second.Write(), answer.second.Write());
  EXPECT_EQ(Count("store_payment"), 1);
  // Paid, and cut off before it was delivered.
  Database(file).Run("UPDATE session SET answer = NULL");
  Database(file).Run("UPDATE store_payment SET delivered_at = NULL");
  // Without a stored answer the call has to run again. It must find the payment that is there and
  // deliver it, not take a second one.
  EXPECT_EQ(buy().first, 200);
  EXPECT_EQ(Count("store_payment"), 1);
  EXPECT_EQ(Count("store_payment WHERE delivered_at IS NULL"), 0);

  // The number 2 has been used already, so 1 is out of date and is refused, not answered or
  // carried out.
  EXPECT_EQ(Post(calls + "TalliskUserTokenClearDeviceLoginData", "1").first, 409);
  const std::string before = session;
  Greet();
  // Only the session is put back to the one before the second greeting. The number 3 would be next
  // in line, yet the replaced session is refused and no payment is added.
  session = before;
  EXPECT_EQ(Post(calls + "TalliskPlatformPaymentPurchase", "3", R"({"sku":"coins.handful"})").first, 409);
  EXPECT_EQ(Count("store_payment"), 1);
}

TEST_F(GameServerTest, ACallThatWasGivenUpStaysUndone) {
  TakePhone("one");
  Ask(TalliskUserToken::CreatePlayer());
  server = nullptr;
  EXPECT_EQ(Save(700), "NETWORK_ERROR");
  Serve();
  // The caller was told that the save of 700 failed, so it may not reach the server later, when
  // the connection is back.
  EXPECT_EQ(Ask(TalliskPlayerData::LoadPlayerData(std::vector<std::string>{"Home"})).Write().find("700"), std::string::npos);
  EXPECT_EQ(Save(800), "");
}

TEST_F(GameServerTest, AfterARepairNobodySavesOverIt) {
  TakePhone("one");
  Ask(TalliskUserToken::GetPlayerStatus());
  Ask(TalliskUserToken::CreatePlayer());
  const std::string copy = file + ".copy", kept = folder.path + "kept.db";
  const auto putBack = [&] {
    server = nullptr;
    for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(file + part);
    // In the first pass nothing has been kept yet, so the server finds no database and must use
    // its own copy. In the second the file is put there by hand before it starts.
    if (std::filesystem::exists(kept)) std::filesystem::copy(kept, file);
    // The refusals that follow are expected, so what the phone reports about them is dropped.
    phone->reportError = [](std::string_view) {};
    Serve();
  };
  for (const bool byHand : {false, true}) {
    SCOPED_TRACE(byHand);
    EXPECT_EQ(Save(700), "");
    // The start of a server makes a copy.
    std::filesystem::remove(copy);
    Serve();
    Ask(TalliskUserToken::GetPlayerStatus());
    // The copy is not there at once when the server starts, so the phone is stepped until it
    // appears, for 500 steps at most.
    for (int tries = 0; tries < 500 && !std::filesystem::exists(copy); ++tries) phone->Step(1, 1);
    // This save comes after the copy was made. Once the copy is back in place the phone is ahead
    // of the server, which is the case under test.
    EXPECT_EQ(Save(800), "");
    if (byHand) std::filesystem::copy(copy, kept);
    putBack();
    // The phone builds on the save of 800, which the server no longer knows. The save must be
    // refused, and the next line makes sure that nothing of it was written.
    EXPECT_EQ(Save(900), "BAD_REQUEST");
    EXPECT_EQ(Count(R"(player_row WHERE name = 'Home' AND json LIKE '%"point":900%')"), 0);
    // It begins anew, and is told once.
    for (const int told : {1, 0}) {
      TalliskManager::CreateInstance();
      EXPECT_EQ(Ask(TalliskUserToken::GetPlayerStatus())["is_restored"].AsInteger(), told);
      EXPECT_EQ(Save(1000), "");
    }
  }
  // The same copy once more.
  putBack();
  // The phone has already accepted this very file once and has saved since. Going back to it must
  // be noticed again, although nothing in the file is new.
  EXPECT_EQ(Save(1100), "BAD_REQUEST");
}

/// From home to home, in three processes.
TEST(ServerMatchTest, TwoGamesMeetAndAgreeOnEveryPlay) {
  const TemporaryFolder folder;
  int told[2];
  ASSERT_EQ(pipe(told), 0);
  // The child becomes the server and never gets back into the test. The parent plays the match
  // against it.
  const pid_t server = fork();
  if (server == 0) {
    // Asks the kernel to end the server if the test dies first, so that none is left running.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    const engine::World world;
    const auto served = GameServer::Open(folder.path + "players.db", 0);
    const std::string address = ServerAddress{"127.0.0.1", served->port(), served->word()}.Write();
    // The address tells the parent where to connect and also that the server is ready. After that
    // the process only has to stay alive until it is killed.
    if (write(told[1], address.data(), address.size()) > 0) pause();
    _exit(1);
  }
  char address[100] = "";
  // Blocks until the child has written. One byte less than the buffer is read, so the text still
  // ends with a zero.
  ASSERT_GT(read(told[0], address, sizeof address - 1), 0);
  const Meeting meeting(5, Trouble::None, address);
  for (const std::string& fault : meeting.faults) ADD_FAILURE() << fault;
  EXPECT_GT(meeting.seen[0].size(), 2u);
  kill(server, SIGTERM);
  // Waits until the server is really gone before its folder is destroyed at the end of the test.
  waitpid(server, nullptr, 0);
  for (const int end : told) close(end);
}

/// While it serves: a copy, then what is no such file, and the copy again.
TEST_F(GameServerTest, AFileThatIsPutInPlaceIsTakenAndABadOneEndsNothing) {
  TakePhone("one");
  phone->reportError = [](std::string_view) {};
  Ask(TalliskUserToken::CreatePlayer());
  EXPECT_EQ(Save(700), "");
  const std::string copy = file + ".copy", kept = folder.path + "kept.db";
  for (int tries = 0; tries < 500 && !std::filesystem::exists(copy); ++tries) phone->Step(1, 1);
  std::filesystem::copy(copy, kept);
  EXPECT_EQ(Save(800), "");
  // The text is written beside the database and then renamed over it, so the path leads to a whole
  // file at every moment while the server goes on running.
  const auto put = [&](const std::string& text) {
    engine::Files::Write(folder.path + "new.db", text);
    std::filesystem::rename(folder.path + "new.db", file);
  };
  put(engine::Files::ReadText(kept).value());
  EXPECT_EQ(Save(900), "BAD_REQUEST");
  // Without the copy there is nothing to fall back on when the bad file comes.
  std::filesystem::remove(copy);
  put(std::string(5000, 'x'));
  TalliskManager::CreateInstance();
  // Text means an error. The second try shows that the server still answers after it has met the
  // bad file once.
  for (int tries = 0; tries < 2; ++tries) EXPECT_TRUE(Ask(TalliskUserToken::GetPlayerStatus()).IsText());
  put(engine::Files::ReadText(kept).value());
  TalliskManager::CreateInstance();
  // The server was never started again, so it must have taken up the good file by itself.
  EXPECT_EQ(Ask(TalliskUserToken::GetPlayerStatus())["player_id"].AsInteger(), 1);
}

/// Whoever mistypes it once still comes without it afterwards.
TEST_F(GameServerTest, OnlyAGoodWordIsRemembered) {
  // The good word comes first and the wrong one after it, so the check fails if the later word
  // replaces the earlier one.
  for (const std::string& each : {word, std::string("mistyped")}) {
    RemoteService::SetServer(ServerAddress{"127.0.0.1", port, each});
    TakePhone("one");
    Ask(TalliskUserToken::GetPlayerStatus());
  }
  // The words lie beside the phone's own folder, not in it, with address and port as the key.
  const Json words = Json::Parse(engine::Files::ReadText(folder.path + "words.json").value_or("")).value_or(nullptr);
  EXPECT_EQ(words["127.0.0.1:" + std::to_string(port)].AsText(), word);
}

/// They go side by side, and again when an answer is late.
TEST(QuestionsTest, ChangeNothing) {
  const engine::World world;
  Backend backend(":memory:", "device", ReadCatalogue());
  constexpr int64_t NOW = 1'700'000'000;
  ASSERT_TRUE(backend.Call("TalliskUserTokenCreatePlayer", "", NOW).success);
  // One object with the parameters of many calls, so that the same text can be given to every
  // handler.
  const std::string parameters = R"({"id":1,"ids":[1],"name":"Home","names":["Home"],"playerIds":[1],"page":1,"ipp":20,"key":"Search_1"})";
  int32_t asked = 0;
  for (const auto& topic : {AccountHandlers(), PlayerDataHandlers(), ShopHandlers(), GiftHandlers(), StoreHandlers(), SocialHandlers(),
                            RankingHandlers(), SiteHandlers(), Q7iDHandlers()}) {
    for (const HandlerEntry& each : topic) {
      if (!IsQuestion(each.name)) continue;
      // Neighbours may do something before the first answer.
      backend.Call(each.name, parameters, NOW);
      // Counted after a first call, so only what the second one changes would show.
      const int64_t changes = backend.database.TotalChanges();
      asked += backend.Call(each.name, parameters, NOW).success;
      EXPECT_EQ(backend.database.TotalChanges(), changes) << each.name;
    }
  }
  // A call that fails changes nothing either, so enough of them must succeed for the comparison to
  // mean something.
  EXPECT_GT(asked, 30);
}

TEST_F(GameServerTest, WhoSaysHalfOrTooMuchHoldsNobodyUp) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  std::vector<int> lines(50);
  for (int& line : lines) {
    line = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    // The beginning of a greeting in TLS.
    ASSERT_EQ(send(line, "\x16\x03\x01\x02\x00\x01", 6, 0), 6);
  }
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  // std::clock counts the processor time of the whole process, the server's threads included. One
  // thread that spins through the 400 ms would use about 0.4 s, twice the limit of 0.2 s.
  const std::clock_t before = std::clock();
  std::this_thread::sleep_for(std::chrono::milliseconds(400));
  EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 5) << "its threads never rest";
  // 3 << 20 is 3,145,728 bytes, more than the server takes. The plain greeting after it must still
  // get through while the fifty lines are open.
  EXPECT_EQ(Post("/" + word + "/hello", "", std::string(3 << 20, 'x')).first, 413);
  EXPECT_EQ(Post("/" + word + "/hello").first, 200);
  for (const int line : lines) close(line);
}

}  // namespace
