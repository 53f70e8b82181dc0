/*
 * Starts the game's data and network on a local backend, so that a test can send real requests and
 * then look at the player's data. Construction loads the master data, registers player and device
 * and fetches what the backend holds; Begin then makes a new player, and Send steps the world
 * until a request is done. A second Session on the same file, opened after the first is gone,
 * plays a restart after a kill.
 */
#pragma once

#include "../ui/MenuFixture.h"
#include "backend/data/TransactionSetting.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "backend/service/LocalService.h"
#include "framework/BannedWord.h"
#include "match/play/PositionInfoData.h"
#include "player/NewPlayer.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "repository/PlayerData.h"
#include "scenes/MasterData.h"

namespace Orvane::Network {

/// A run of the game from its start to its kill, on a backend that stays.
class Session final : public MenuTest {
 public:
  explicit Session(const std::string& file) {
    LoadMasterData(*main);
    PositionInfoData* positions = Add<PositionInfoData>();
    positions->Load();
    for (int i = 0; i < 3000 && (Data::IsLoading() || positions->IsLoading()); ++i) world.Step(1, 1);
    Work().SetUnixTime(1'700'000'000);
    Work().bannedWord = std::make_shared<BannedWord>();

    KvSystem::LocalService::SetFile(file);
    KvSystem::TransactionSetting::Instance().useTallisk = true;
    KvSystem::TalliskManager::CreateInstance();
    network = Add<NetworkManager>();
    Work().network = network;
    world.Step(3, 3);
    KvSystem::TalliskUserToken::CreatePlayer().Send();
    KvSystem::TalliskUserToken::ActivateDevice().Send();
    Load();
  }
  // File and flag are shared by the whole process and would otherwise reach the next test.
  ~Session() override {
    KvSystem::LocalService::SetFile("");
    CharacterStatus::totalParamAutoCalculated = false;
  }
  // The base is a test fixture with an abstract body, which must exist before a Session can be
  // made as a plain object.
  void TestBody() override {}
  using MenuTest::Add, MenuTest::Press, MenuTest::StepUntil, MenuTest::main, MenuTest::world;

  /// The player begins, with the characters that everybody gets.
  void Begin(int64_t unixTime = Work().GetUnixTime()) {
    Work().SetUnixTime(unixTime);
    player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    CreateNewPlayer(unixTime);
  }
  /// So much time passes at once.
  void Later(int64_t seconds) {
    // The virtual clock counts microseconds and Work() seconds; both move by the same time, or
    // they would drift apart.
    static_cast<engine::VirtualClock&>(world.clock().source()).Advance(seconds * 1'000'000);
    Work().SetUnixTime(Work().GetUnixTime() + seconds);
  }
  void Load() {
    Ask<Connector::PlayerDataSync>();
    network->playerData().SyncData(SyncDataType::Important);
    network->playerData().SyncData(SyncDataType::Common);
  }
  /// Runs the request until it has ended, or waits for an answer to its failure.
  template <class Request, class... Args>
  engine::Own<Request> Send(Args&&... args) {
    // A failed request goes on connecting until its failure is answered, so the failure ends the
    // loop as well. After 900 steps the request comes back unfinished, and the caller has to check
    // it.
    const auto request = network->RequestToServer(MakeRequest<Request>(std::forward<Args>(args)...), IconType::Small, true);
    for (int i = 0; i < 900 && request->IsConnecting() && request->GetFailure() == nullptr; ++i) world.Step(1, 1);
    return request;
  }
  void Save() { Ask<Connector::PlayerDataUpdate>(); }

  engine::Ref<NetworkManager> network;
  ServerSaveData& player = *Work().serverSaveData;

 private:
  template <class Request>
  void Ask() {
    EXPECT_TRUE(Send<Request>()->IsSuccess());
  }
};

}  // namespace Orvane::Network
