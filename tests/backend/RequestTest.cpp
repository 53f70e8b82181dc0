/*
 * Runs the request queue of NetworkManager against a scripted library and checks what a screen and
 * the player notice: the order of the ends, the silent tries, the dialogs and what is left after a
 * cancel. A test fills errors, queues requests with Ask and steps the world by hand.
 * ScriptedBackend uses up one error for a call and answers through the scene, and the callback
 * notes the result in ends. Waits are therefore counted in steps. The last test swaps in a
 * LocalService to follow saved rows into a database and back.
 */
#include "../ui/MenuFixture.h"
#include "analytics/HadoopLog.h"
#include "backend/data/TransactionSetting.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/MailRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskLibrary.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/LocalService.h"
#include "engine/Device.h"
#include "engine/Scene.h"
#include "engine/Touch.h"
#include "repository/PlayerData.h"
#include "repository/PlayerTables.h"
#include "ui/Dialog.h"

#include <deque>

using namespace KvSystem;
using namespace Orvane::Network;
using namespace Orvane::Network::Connector;
using engine::Json;

namespace {

/// Answers as it is told: with an error, with nothing, or well.
class ScriptedBackend final : public TalliskLibrary {
 public:
  static constexpr const char* SILENCE = "silence";

  bool Initialize(const TalliskLogin&) override { return true; }
  void SetCallbackReceiverName(std::string) override {}
  std::string GetConnectingGameId() const override { return "1"; }
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string&) override {
    calls.emplace_back(entry);
    // One entry is used up for each call, repeats included, and an empty queue means success. A
    // request that is to fail once therefore needs one entry, and its next try goes well.
    const std::string error = errors.empty() ? "" : errors.front();
    if (!errors.empty()) errors.pop_front();
    if (error == SILENCE) return callbackId;
    // An answer is the callback's number, a colon and the body. In an error the body's
    // responseBodyJSON is itself JSON written as a string, hence the second layer of quotes.
    const std::string id = std::to_string(callbackId) + ":";
    engine::Scene& scene = engine::World::Current().scene();
    if (error.empty()) scene.SendText("TalliskManager", "NotifyOnSuccess", id + reply);
    else
      scene.SendText("TalliskManager", "NotifyOnError",
                     id + R"({"responseCode":400,"responseBodyJSON":"{\"error_code\":\")" + error + R"(\"}"})");
    return callbackId;
  }

  std::vector<std::string> calls;
  std::deque<std::string> errors;
  // One reply serves different requests, so it holds the fields of several.
  std::string reply = R"({"is_created":1,"TALLISK_CURRENT_MASTER_REVISION":"7","TALLISK_CURRENT_ASSET_REVISION":"8","TALLISK_CURRENT_DATE_TIME":1600000000})";
};

class RequestTest : public MenuTest {
 protected:
  RequestTest() {
    auto scripted = std::make_unique<ScriptedBackend>();
    // SetCurrent takes the ownership, so this pointer only watches. A test that puts in another
    // library must leave it alone from then on.
    backend = scripted.get();
    TalliskLibrary::SetCurrent(std::move(scripted));
    TalliskManager::CreateInstance();
    network = Add<NetworkManager>();
    Work().network = network;
    world.Step(3, 3);
  }

  /// Queues a request and notes its end as "number success errorType".
  template <class X, class... Args>
  engine::Own<X> Ask(Args&&... args) {
    // Numbers run from 1 in the order of asking, so ends shows which request finished. The last
    // argument is the pause that keeps the back key from the screens.
    return network->RequestToServer(
        [this](bool success, ErrorType errorType, int32_t number) {
          ends.push_back(std::to_string(number) + (success ? " well " : " failed ") +
                         std::to_string(static_cast<int32_t>(errorType)));
        },
        ++lastNumber, MakeRequest<X>(std::forward<Args>(args)...), IconType::Small, true);
  }
  bool Ended(size_t count = 1) {
    // The count is the total since the start of the test, not the new ends. One end too many fails
    // it as well, unless it comes after the loop has stopped.
    for (int i = 0; i < 900 && ends.size() < count; ++i) world.Step(1, 1);
    return ends.size() == count;
  }

  ScriptedBackend* backend;
  engine::Ref<NetworkManager> network;
  int32_t lastNumber = 0;
  std::vector<std::string> ends;
};

TEST_F(RequestTest, RequestsRunInTheirOrderAndTellTheirEnd) {
  Ask<ServerDateTimeGet>();
  Ask<PushNotificationStatusGet>();
  Ask<RevisionCheck>();
  EXPECT_TRUE(Ended(3));
  EXPECT_EQ(ends, (std::vector<std::string>{"1 well 0", "2 well 0", "3 well 0"}));
  EXPECT_EQ(backend->calls, (std::vector<std::string>{"TalliskUserTokenGetPlayerStatus", "TalliskFCMPushNotificationGetFCMTokens",
                                                      "TalliskUserTokenGetPlayerStatus"}));
  // What the last hour has told will do.
  Ask<RevisionCheck>();
  EXPECT_TRUE(Ended(4));
  EXPECT_EQ(backend->calls.size(), 3u);
  EXPECT_FALSE(network->IsConnecting());
}

TEST_F(RequestTest, ThreeSilentTriesThenADialogThatTriesAgain) {
  // One call and its three quiet repeats use up the four errors; the fifth call, made after the
  // button, goes well.
  backend->errors = {"NETWORK_ERROR", "NETWORK_ERROR", "NETWORK_ERROR", "NETWORK_ERROR"};
  Ask<ServerDateTimeGet>();
  // 170 steps, ten short of 30 + 60 + 90, by which the third repeat must not have gone out yet.
  for (int i = 0; i < 30 + 60 + 90 - 10; ++i) world.Step(1, 1);
  EXPECT_LT(backend->calls.size(), 4u);
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(Ended());
  EXPECT_EQ(ends, std::vector<std::string>{"1 well 0"});
  EXPECT_EQ(backend->calls.size(), 5u);
}

TEST_F(RequestTest, ALogThatNobodyAnswersRestsLongerEachTime) {
  backend->errors.assign(8, "NETWORK_ERROR");
  Orvane::HadoopLog::Add(Orvane::HadoopLogType::TutorialClear, {1});
  const auto callsAfter = [this](int ticks) {
    for (int i = 0; i < ticks; ++i) world.Step(1, 1);
    return backend->calls.size();
  };
  EXPECT_EQ(callsAfter(50), 4u) << "one call and three more tries";
  // The second round of four uses up the eight errors. The rest after it must outlast the next 50
  // steps, and the ninth call, which goes well, is not repeated in the 600 that follow.
  EXPECT_EQ(callsAfter(70), 8u);
  EXPECT_EQ(callsAfter(50), 8u);
  EXPECT_EQ(callsAfter(600), 9u) << "it arrives, once";
}

TEST_F(RequestTest, ACanceledRequestsAnswerReachesNobody) {
  const auto canceled = Ask<ServerDateTimeGet>();
  world.Step(1, 0);
  EXPECT_TRUE(network->IsConnecting());
  network->CancelConnect();
  backend->errors = {"INTERNAL_SERVER_ERROR"};
  Ask<PushNotificationStatusGet>();
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(Ended());
  EXPECT_EQ(ends, std::vector<std::string>{"2 well 0"});
  EXPECT_FALSE(canceled->IsSuccess());
}

TEST_F(RequestTest, OneCanBeCalledOffAlone) {
  backend->errors = {ScriptedBackend::SILENCE};
  const auto running = Ask<PushNotificationStatusGet>(), next = Ask<PushNotificationStatusGet>();
  Ask<RevisionCheck>();
  world.Step(1, 0);
  network->CancelConnect(*next);
  network->CancelConnect(*running);
  EXPECT_TRUE(Ended());
  EXPECT_EQ(ends, std::vector<std::string>{"3 well 0"});
  EXPECT_FALSE(running->IsConnecting() || next->IsConnecting());
}

TEST_F(RequestTest, AQuestionGoesWithTheRequestThatAskedIt) {
  backend->errors = {"INTERNAL_SERVER_ERROR", "INTERNAL_SERVER_ERROR"};
  Ask<PushNotificationStatusGet>();
  const auto behind = Ask<RevisionCheck>();
  const auto dialogs = [] {
    return std::ranges::count_if(Work().menuSpriteList, [](const auto& sprite) {
      return sprite && sprite->GetName().starts_with("Network") && sprite->IsShown();
    });
  };
  EXPECT_TRUE(StepUntil([&] { return dialogs() > 0; }));
  // Without an argument this empties the whole queue, so behind ends here too, although it was
  // still waiting its turn.
  network->CancelConnect();
  EXPECT_FALSE(behind->IsConnecting()) << "whoever asks must not wait for ever";
  EXPECT_TRUE(StepUntil([&] { return dialogs() == 0; }));
  // The next failure is shown, and waits for an answer of its own.
  Ask<PushNotificationStatusGet>();
  EXPECT_TRUE(StepUntil([&] { return dialogs() > 0; }));
  EXPECT_TRUE(ends.empty());
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(Ended());
}

TEST_F(RequestTest, TheClockGoesOnWhateverIsGivenUp) {
  network->serverTimeGetInisialized = true;
  backend->errors = {"INTERNAL_SERVER_ERROR"};
  const auto page = Ask<URLGet>(URLGet::Page::Template, "page");
  EXPECT_TRUE(StepUntil([&] { return page->GetFailure() != nullptr; }));
  // The player looks after the network in the phone's settings, comes back, and leaves it at that.
  network->OnSuspend();
  network->OnResume();
  EXPECT_TRUE(Press("button_no"));
  EXPECT_TRUE(StepUntil([] { return Work().timeUpdateEnabled; }));

  // This time nothing fails. The queue is emptied one step after the return, and the clock must
  // come on again all the same.
  network->OnSuspend();
  network->OnResume();
  world.Step(1, 0);
  network->CancelConnect();
  EXPECT_TRUE(StepUntil([] { return Work().timeUpdateEnabled; }));
}

TEST_F(RequestTest, AMatchIsNotInterruptedAndItsClockGoesOnAfterARest) {
  constexpr int64_t REST = 600;
  network->serverTimeGetInisialized = true;
  Ask<ServerDateTimeGet>();
  ASSERT_TRUE(Ended());
  const int64_t before = Work().GetUnixTime();
  // What was asked right before the match fails in it.
  backend->errors = {"ACTIVE_GAME_NOT_FOUND"};
  Ask<ServerDateTimeGet>();
  // The request has to be under way before connecting is disabled, so that its failure falls into
  // the match.
  world.Step(1, 0);
  network->DisableConnect();
  network->OnSuspend();
  // The clock is moved on in microseconds while REST is in seconds. The game's time must have
  // caught up as soon as OnResume returns.
  world.virtualClock()->Advance(REST * 1'000'000);
  network->OnResume();
  EXPECT_TRUE(Work().timeUpdateEnabled);
  EXPECT_NEAR(static_cast<double>(Work().GetUnixTime() - before), REST, 2);
  const size_t calls = backend->calls.size();
  for (int i = 0; i < 300; ++i) world.Step(1, 1);
  EXPECT_FALSE(network->IsConnecting());
  EXPECT_FALSE(Press("button_ok")) << "no question in a match";
  EXPECT_EQ(backend->calls.size(), calls);
  network->EnableConnect();
  EXPECT_TRUE(Ended(2));
  EXPECT_EQ(ends.back(), "2 well 0");
}

TEST_F(RequestTest, SilenceEndsInADialog) {
  backend->errors = {ScriptedBackend::SILENCE};
  Ask<AssetListGet>(AssetListGet::Mode::DifferenceListGet);
  for (int i = 0; i < 15 * 30; ++i) world.Step(1, 1);
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(Ended());
}

TEST_F(RequestTest, AScreenAsksAndIsAnsweredWhileItLives) {
  auto* screen = Add<TestMenu>();
  auto* closed = Add<TestMenu>();
  const auto answered = [this](Menu* menu) {
    // Weak ties the callback to the menu. The menu named closed has left before its answer comes,
    // so its end is missing, while the requests behind it still run.
    return Menu::CallbackMethodConnectEnded::Weak(menu, [this, menu](bool success, ErrorType, int32_t number) {
      ends.push_back(menu->GetName() + (success ? " well " : " failed ") + std::to_string(number));
    });
  };
  closed->SetName("closed");
  screen->SetName("screen");
  closed->ConnectServer(MakeRequest<ServerDateTimeGet>(), answered(closed), 1);
  screen->SavePlayerData(answered(screen), 2, IconType::Small, false);
  screen->ConnectServer(MakeRequest<PushNotificationStatusGet>(), answered(screen), 3);
  closed->Exit();
  EXPECT_TRUE(Ended(2));
  EXPECT_EQ(ends, (std::vector<std::string>{"screen well 2", "screen well 3"}));
}

TEST_F(RequestTest, TheBackKeyLeavesNoScreenThatAwaitsAnAnswer) {
  TestMenu* screen = AddOpenMenu();
  const auto hearsKey = [&] {
    for (int i = 0; i < 30; ++i) world.Step(1, 1);
    // Throws away what the screen noted so far, so that exactly one back stands for the one key
    // posted next.
    screen->Take();
    world.touches().PostBackKey();
    for (int i = 0; i < 3; ++i) world.Step(1, 1);
    return std::ranges::count(screen->Take(), "back") == 1;
  };
  for (const bool pause : {false, true}) {
    backend->errors = {ScriptedBackend::SILENCE};
    const auto request = network->RequestToServer(MakeRequest<PushNotificationStatusGet>(), IconType::Small, pause);
    EXPECT_EQ(hearsKey(), !pause);
    network->CancelConnect(*request);
    EXPECT_TRUE(hearsKey());
  }
}

/// Its first step fails, and it has a row of its own for that.
class Outer final : public ServerConnector {
 public:
  // The row of URLGet decides how a failure is shown, even when the step that failed was a
  // PushNotificationStatusGet.
  explicit Outer(bool tries) : ServerConnector("Outer", ApiType::URLGet), f_tries(tries) {}
  int done = 0;

 private:
  void OnStartConnect() override {
    // TryChild hands the failure of the step to this function, which ends the whole well. With
    // StartChild the failure becomes that of the whole and reaches the dialog.
    if (f_tries) TryChild<PushNotificationStatusGet>(&Outer::OnDone, [this](Failure& failure) {
      EXPECT_EQ(failure.info.code, TalliskErrorId::INTERNAL_SERVER_ERROR);
      SetSuccess();
    });
    else StartChild<PushNotificationStatusGet>(&Outer::OnDone);
  }
  void OnDone(PushNotificationStatusGet& status) {
    EXPECT_TRUE(status.IsSuccess());
    done++;
    SetSuccess();
  }
  const bool f_tries;
};

TEST_F(RequestTest, AFailedStepShowsTheRowOfTheWholeAndRepeatsItself) {
  backend->errors = {"INTERNAL_SERVER_ERROR"};
  const auto outer = Ask<Outer>(false);
  StepUntil([&] { return outer->GetFailure() != nullptr; });
  ASSERT_NE(outer->GetFailure(), nullptr);
  // A row of URLs asks; that of the notifications would only tell.
  EXPECT_EQ(outer->GetFailure()->info.dialogType, DialogType::YesNo);
  EXPECT_TRUE(Press("button_yes"));
  EXPECT_TRUE(Ended());
  EXPECT_EQ(outer->done, 1);
  // The button repeats the failed step, so there are two calls, and OnDone runs once for the good
  // one.
  EXPECT_EQ(backend->calls.size(), 2u);

  backend->errors = {"INTERNAL_SERVER_ERROR"};
  Ask<Outer>(false);
  const auto waiting = Ask<ServerDateTimeGet>();
  EXPECT_TRUE(Press("button_no"));
  EXPECT_TRUE(Ended(3));
  EXPECT_EQ(ends[1], "2 failed 0");
  EXPECT_EQ(ends[2], "3 failed 0") << "the rest of the queue went with it, and a screen may wait for that";
  EXPECT_EQ(backend->calls.size(), 3u);
  EXPECT_FALSE(waiting->IsConnecting());

  backend->errors = {"INTERNAL_SERVER_ERROR"};
  Ask<Outer>(true);
  EXPECT_TRUE(Ended(4));
  EXPECT_EQ(ends.back(), "4 well 0");
}

TEST_F(RequestTest, WhatWasDoneBeforeItsAnswerGotLostIsNoFailure) {
  // The first answer got lost, so the friend may be gone already, and FRIEND_NOT_FOUND on the
  // repeat counts as done. Below, the same error comes at the first try and is a failure with type
  // 1.
  backend->errors = {"NETWORK_ERROR", "FRIEND_NOT_FOUND"};
  Ask<FriendDelete>(7);
  EXPECT_TRUE(Press("button_yes"));
  EXPECT_TRUE(Ended());
  // This time the other one was faster.
  backend->errors = {"FRIEND_NOT_FOUND"};
  Ask<FriendDelete>(7);
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(Ended(2));
  EXPECT_EQ(ends, (std::vector<std::string>{"1 well 0", "2 failed 1"}));
}

TEST_F(RequestTest, AnUnknownErrorRestartsTheGame) {
  backend->errors = {"NOBODY_KNOWS_THIS"};
  Ask<PushNotificationStatusGet>();
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_EQ(ends, std::vector<std::string>{"1 failed 3"});
  EXPECT_TRUE(StepUntil([&] { return !network; }));
}

TEST_F(RequestTest, WhoeverNeedsANewerGameIsLedToItOnceForEachPress) {
  int32_t opened = 0;
  engine::Device::Current().onAction = [&](engine::Device::Action action, const std::string&) {
    opened += action == engine::Device::Action::OpenAddress;
  };
  backend->errors = {"OLDER_REQUIREMENT_CLIENT_VERSION"};
  Ask<PushNotificationStatusGet>();
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_EQ(opened, 1);
  // The dialog must still be there after the first press, and open the address again.
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_EQ(opened, 2);
}

TEST_F(RequestTest, ARestartGoesOnWhateverIsGivenUp) {
  backend->errors = {"NOBODY_KNOWS_THIS"};
  Ask<PushNotificationStatusGet>();
  FindDialog();
  ASSERT_TRUE(dialogSprite);
  for (int i = 0; i < 40; ++i) world.Step(1, 1);
  // Set directly, which takes no steps, so that Ended stops as soon as the request ends and the
  // network still exists. The restart is then pending when the next request is queued and
  // canceled.
  dialogSprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
  EXPECT_TRUE(Ended());
  ASSERT_TRUE(network);
  network->CancelConnect(*Ask<RevisionCheck>());
  EXPECT_TRUE(StepUntil([&] { return !network; }));
}

TEST_F(RequestTest, NewerDataAndANewDayStopRequestsAtTheirStart) {
  // The reply tells of 7, so with 6 in use the first answer makes newer data known. The request
  // after it fails at its start, without a call.
  network->UpdateCurrentMasterRevision("6");
  Ask<ServerDateTimeGet>();
  EXPECT_TRUE(Ended());
  EXPECT_TRUE(network->IsMasterRevisionUpdateExist());
  const auto stopped = Ask<URLGet>(URLGet::Page::Template, "page");
  StepUntil([&] { return stopped->GetFailure() != nullptr; });
  EXPECT_EQ(stopped->GetFailure()->info.code, ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_UPDATE_MASTER_DATA));
  EXPECT_EQ(backend->calls.size(), 1u);
  // An answer that was kept must not bring back the past.
  network->UpdateCurrentMasterRevision("7");
  network->SetLatestRevision("6", "");
  EXPECT_FALSE(network->IsMasterRevisionUpdateExist());
}

TEST_F(RequestTest, AnAnswerThatNobodyCanReadFailsItsRequest) {
  // The call goes well, but the inventory has just an id, so reading the answer fails and the
  // request with it.
  backend->reply = R"({"current_page":1,"next_page":0,"previous_page":0,"inventories":[{"id":1}]})";
  const auto mails = Ask<MailGet>(MailGet::Type::BadgeGet);
  StepUntil([&] { return mails->GetFailure() != nullptr; });
  ASSERT_NE(mails->GetFailure(), nullptr);
  EXPECT_EQ(mails->GetFailure()->info.code, TalliskErrorId::UNKNOWN);
}

TEST_F(RequestTest, ASaveThatIsNotConfirmedFails) {
  // The reply claims a status of 1 but says nothing of inventory 5.
  backend->reply = R"({"data_status":1,"created_at":1600000000})";
  const auto save = Ask<PlayerDataUpdate>(StorableDaoTransaction::Inventories({5}));
  StepUntil([&] { return save->GetFailure() != nullptr; });
  ASSERT_NE(save->GetFailure(), nullptr);
  EXPECT_EQ(save->GetFailure()->info.code, TalliskErrorId::UNKNOWN);
}

struct Counter : Entity {
  // Clears the noted difference, so an entity that was stored does not count as changed again.
  void Store() override { ResetDifferenceInfo(); }
  void Restore() override {}
  int32_t count = 0;
};
/// Keeps a counter in the table of items.
class CounterClient final : public PlayerDataClient {
 public:
  CounterClient() : PlayerDataClient("Item") { entityList.push_back(counter); }
  void Count(Entity::SavePriority priority) {
    counter->count++;
    counter->AddDifference(priority, 1);
    Work().network->playerData().AddRegister(this, false);
  }
  std::shared_ptr<Counter> counter = std::make_shared<Counter>();

 private:
  // Puts the counter's value into the table as a row ID, so each new count adds a row and the
  // final size tells how many counts were saved. Store clears the difference at this point, before
  // anything is sent; from here on the registered row has to carry the change.
  bool OnUpdate(StorableDaoTransaction& transaction, Entity& entity) override {
    auto& items = Work().network->playerData().context->Table<T3K::PlayerData::Item>();
    auto row = items.GetEntry(static_cast<uint32_t>(counter->count));
    if (row == nullptr) {
      row = std::make_shared<T3K::PlayerData::ItemEntry>();
      row->SetID(static_cast<uint32_t>(counter->count));
      items.InsertEntry(row, false);
    }
    entity.Store();
    transaction.Register(row);
    return true;
  }
};

TEST_F(RequestTest, WhatWasNotSentGoesAlongWithTheNextSave) {
  LocalService::SetFile(":memory:");
  auto service = std::make_unique<LocalService>();
  service->Initialize({.talliskGameId = "1"});
  service->SetCallbackReceiverName("TalliskManager");
  TalliskLibrary::SetCurrent(std::move(service));
  TransactionSetting::Instance().useTallisk = true;
  TalliskUserToken::CreatePlayer().Send();
  Ask<PlayerDataSync>();
  ASSERT_TRUE(Ended());

  CounterClient client;
  client.Count(Entity::SavePriority::Low);
  const auto idle = Ask<PlayerDataUpdate>();
  ASSERT_TRUE(Ended(2));
  // A change of low priority starts no save by itself. Its row waits and goes along with the next
  // one.
  EXPECT_FALSE(idle->result.DataStatus);
  client.Count(Entity::SavePriority::High);
  network->UpdateCurrentMasterRevision("0");
  const auto sent = Ask<PlayerDataUpdate>();
  ASSERT_TRUE(Ended(3));
  EXPECT_EQ(sent->result.DataStatus, 1);
  EXPECT_TRUE(network->IsMasterRevisionUpdateExist()) << "the answer to a save tells of newer data";
  // Midnight passes while somebody edits: what he has done is saved before the game begins anew.
  network->UpdateNetxtDayDateTime(1);
  // A next day that began at 1, long past, makes the date count as changed. Two saves in a row
  // must still get through.
  for (size_t ended : {4, 5}) {
    client.Count(Entity::SavePriority::High);
    const auto late = Ask<PlayerDataUpdate>();
    ASSERT_TRUE(Ended(ended));
    EXPECT_EQ(late->result.DataStatus, 1);
    EXPECT_TRUE(network->IsDateChanged());
  }
  network->UpdateNetxtDayDateTime(0);
  network->UpdateCurrentMasterRevision("1");
  // Without a changed row the rest still happens.
  const auto received = Ask<PlayerDataUpdate>(StorableDaoTransaction::Inventories({5}));
  ASSERT_TRUE(Ended(6));
  EXPECT_TRUE(received->result.Balances);
  // A save that never arrived leaves its changes to the next one, though nothing has changed since.
  client.Count(Entity::SavePriority::High);
  // Takes the pending changes, as a save does, and is then dropped unsent. The row must come along
  // with the update after it.
  StorableDaoTransaction lost(false);
  network->playerData().UpdateRegistar(lost);
  const auto next = Ask<PlayerDataUpdate>();
  ASSERT_TRUE(Ended(7));
  EXPECT_EQ(next->result.DataStatus, 1);
  const auto nothing = Ask<PlayerDataUpdate>();
  ASSERT_TRUE(Ended(8));
  EXPECT_FALSE(nothing->result.DataStatus);

  Ask<PlayerDataSync>();
  ASSERT_TRUE(Ended(9));
  // Five counts made rows 1 to 5. Read back from the service, they show that the low one and the
  // one from the lost save arrived too.
  EXPECT_EQ(network->playerData().context->Table<T3K::PlayerData::Item>().size(), 5u);
  // SetFile is static, so the in-memory database would otherwise stay chosen for later tests.
  LocalService::SetFile("");
}

}  // namespace
