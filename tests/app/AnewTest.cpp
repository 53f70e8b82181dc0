// Games that begin in the middle of something: in the program of the one before, for another player, or after he has played on
// another device.
#include "backend/data/Operations.h"
#include "backend/requests/GachaRequests.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "backend/service/Backend.h"
#include "engine/Light.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "graphics/Camera.h"
#include "masterdata/Data.h"
#include "match/play/Game.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/AccountSaveData.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/Ranking.h"
#include "repository/PlayerData.h"
#include "rules/StageProgress.h"
#include "scenes/Walker.h"
#include "screens/map/Map.h"
#include "screens/map/MapSelect.h"
#include "screens/map/StageBoard.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Orvane;
using KvSystem::TalliskCall;
using Network::MakeRequest;
using Network::Connector::GachaPurchasedCountGet;
using Network::Connector::PlayerDataUpdate;

namespace {

// Drives the running game by taps and steps. The tests begin from home, end the game with
// StartAnew(), Launch() or a refused save, and look at what the next one still has.
class AnewTest : public testing::Test, protected Walker {
 protected:
  AnewTest() { Start(); }

  void ComeBack() {
    ReachTitle();
    Tap(320, 500);
    // A failure here leaves only ComeBack(); the calling test goes on.
    ASSERT_TRUE(ReachHome());
  }
  /// Past the queue of requests, as another part of the game might.
  engine::Json Ask(const TalliskCall& call) {
    const auto reply = KvSystem::TalliskApiSteps::Send(call);
    EXPECT_TRUE(StepUntil([&] { return reply->IsCompleted(); }));
    return reply->IsRanToCompletion() ? *reply->Result() : engine::Json();
  }
  auto Save() {
    Work().network->playerData().highSavePriorityUpdated = true;
    return Work().network->RequestToServer(MakeRequest<PlayerDataUpdate>(), Network::IconType::None, false);
  }
};

}  // namespace

TEST_F(AnewTest, WhateverWasOpenIsGoneAndCanBeOpenedAgain) {
  using enum Home::Scene;
  EXPECT_FALSE(Ranking::List().empty());
  for (const Home::Scene scene : {League, Gacha, Story, Team}) {
    SCOPED_TRACE(+scene);
    const int32_t points = Work().serverSaveData->home->point;
    Screens().home->OpenScene(scene);
    // A fixed time, not Settle(): the scene may be cut off in the middle of its work. Only after
    // the restart must it settle.
    Wait(100);
    // A lesson that is cut off has locked both.
    Input::GetInstance()->touchPanel()->Disable();
    TaskManager::GetInstance()->DisableBackKey();
    StartAnew();
    EXPECT_TRUE(Ranking::List().empty()) << "they point into master data that are gone";
    ComeBack();
    EXPECT_EQ(Work().serverSaveData->home->point, points);
    Screens().home->OpenScene(scene);
    ASSERT_TRUE(Settle());
    EXPECT_GE(GoHomeByKey(), 0);
  }
}

TEST_F(AnewTest, AMatchThatIsCutOffLeavesNobodyOnThePitch) {
  const auto bodies = [] {
    // Slots of the array can be empty, so its size would not tell how many bodies there are.
    const auto& all = RunningMatch::GetInstance().rigidBodies;
    return std::ranges::count_if(all, [](const ZqRigidBody* body) { return body != nullptr; });
  };
  ASSERT_EQ(bodies(), 0);
  Screens().home->OpenScene(Home::Scene::Story);
  // A tip or a wipe that still covers the screen would catch the tap below, so both have to be
  // gone.
  Await("the map", [] { return Screens().map && !Screens().map->IsBusy() && !Work().tips && Work().wipe->GetPlayMode() == Wipe::PlayMode::None; });
  Wait(60);
  MapSelect& map = *Screens().map->GetMapSelect();
  const int32_t stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(Screens().map->GetAreaID()), Define::DifficultyLevel::Lv1);
  map.MoveCamera(stageID);
  Wait(60);
  // Taken only after the camera has had time to move, since the tap needs the place where the
  // square is on the screen then.
  const engine::Vector3 square = map.board()->GetCamera()->WorldToScreenPosition(map.board()->GetPositionStage(stageID));
  Tap(static_cast<int>(square.x), static_cast<int>(square.y));
  // The condition also does the pressing: once the stage is open, each check tries to decide the
  // Play button, and the wait ends when that works.
  Await("the stage", [&map] { return map.child() && map.child()->IsOpened() && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play); });
  Await("the match", [] { return Playing().game && Playing().game->GetPhase() == Game::PHASE_PLAY; });
  EXPECT_GT(bodies(), 11);
  StartAnew();
  EXPECT_EQ(bodies(), 0);
}

TEST_F(AnewTest, AnotherPlayerFindsNothingOfTheFirst) {
  const int32_t first = Work().serverSaveData->playerID;
  constexpr int32_t DRAWS = 1100011;
  const auto counts =
      Work().network->RequestToServer(MakeRequest<GachaPurchasedCountGet>(std::vector{DRAWS}), Network::IconType::None, false);
  ASSERT_TRUE(StepUntil([&] { return !counts->IsConnecting(); }));
  // Adds a count that must not pass to the next player; asserted above 0, so the 0 after the
  // restart means something.
  GachaPurchasedCountGet::AddPurchase(DRAWS);
  ASSERT_GT(GachaPurchasedCountGet::GetGachaPurchasedCount(DRAWS), 0);
  LocalSaveData& settings = *Work().localSaveData;
  // Values unlike those expected for a new player. The volume belongs to the device and stays;
  // team and sort order belong to the player and fall back to 0 and 3.
  settings.config.bgmVolume = 40;
  settings.team.selectedHomeTeamNo = 3;
  settings.sort.sortType = 5;
  settings.Save(true);
  Work().loginTimeSaveData->loginTime = 3000;
  Work().loginTimeSaveData->Save(true);

  // The backend takes the device for a new one.
  Ask(KvSystem::TalliskUserToken::ClearDeviceLoginData());
  StartAnew();
  ReachTitle();
  EXPECT_EQ(engine::SceneLook::Current().ambientLight.g, engine::SceneLook().ambientLight.g) << "maps would lie in the light of home";
  EXPECT_NE(Work().serverSaveData->playerID, first);
  EXPECT_EQ(GachaPurchasedCountGet::GetGachaPurchasedCount(DRAWS), 0);
  const LocalSaveData& now = *Work().localSaveData;
  EXPECT_EQ(now.systemSetting.playerID, Work().serverSaveData->playerID);
  EXPECT_EQ(now.config.bgmVolume, 40) << "the device is as loud as before";
  EXPECT_EQ(now.team.selectedHomeTeamNo, 0);
  EXPECT_EQ(now.sort.sortType, 3);
  EXPECT_EQ(now.area.selectedAreaIDs[0], now.area.productionAreaID) << "home would have no music";
  EXPECT_EQ(Work().loginTimeSaveData->loginTime, 0);
  // Read from storage again: a reset in memory alone would bring the first player's time back at
  // the next start.
  LoginTimeSaveData saved;
  EXPECT_TRUE(saved.Load());
  EXPECT_EQ(saved.loginTime, 0);
}

TEST_F(AnewTest, TheOlderOfTwoDevicesIsToldAndGoesOnFromTheNewerOne) {
  const auto passphrase = Ask(KvSystem::TalliskPassphrase::GetPassphrase())["passphrase"].AsText();
  // A second backend on the same database, under another device name, plays the other device; its
  // calls pass by the game's own network.
  KvSystem::Backend other(engine::Files::PersistentFolder() + "/backend.db", "another device", KvSystem::Catalogue({}));
  const auto call = [&](const TalliskCall& each) {
    const auto answer = other.Call(each.entry, each.json, world->clock().unixTime());
    EXPECT_TRUE(answer.success) << answer.json;
  };
  call(KvSystem::TalliskUserToken::CreatePlayerFromPassphraseWithPlayerId(Work().serverSaveData->playerID, passphrase, true));
  // Saves 777 points as the other device, which makes the game's own copy the older one.
  call(KvSystem::TalliskPlayerData::SavePlayerData(std::vector<std::string>{"Home"},
                                                   R"({"Home":[{"op":"replace","path":"/0","value":{"ID":0,"point":777}}]})", false, {}));

  // Must lose: the save is refused, the game falls back to the title, and 777 comes from the
  // backend instead of 5.
  Work().serverSaveData->home->point = 5;
  const auto save = Save();
  Press("NetworkOKDialog", "button_ok");
  ASSERT_TRUE(StepUntil([] { return Phase() == Main::PHASE_TITLE; }));
  EXPECT_FALSE(save->IsSuccess());
  ComeBack();
  EXPECT_EQ(Work().serverSaveData->home->point, 777);
  const auto again = Save();
  ASSERT_TRUE(StepUntil([&] { return !again->IsConnecting(); }));
  EXPECT_TRUE(again->IsSuccess()) << "now this is the newer one";
}

TEST_F(AnewTest, WhatTheNextSaveWouldTakeAlongOutlivesAGameThatIsPutAwayAndEnded) {
  Screens().home->OpenScene(Home::Scene::Team);
  ASSERT_TRUE(Settle());
  // Looks the team up at each call, as the data are loaded anew after Launch().
  const auto team = [] { return Work().serverSaveData->teamDictionary[0]; };
  const int32_t captain = team()->memberIDs[2];
  // Were this member captain already, the last check would pass without anything having been kept.
  ASSERT_NE(team()->captainID, captain);
  team()->captainID = captain;
  // No save is asked for, so the change has to be kept by the pause, the last thing the game sees
  // before Launch().
  world->SetPaused(true);
  Launch();
  ComeBack();
  EXPECT_EQ(team()->captainID, captain);
}
