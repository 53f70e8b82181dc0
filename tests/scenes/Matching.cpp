/*
 * Lets a player meet a friend and a chance opponent on a relay that runs in the same program.
 * Frame after frame OnUpdate passes a chain of gates: game data, formations and teams, the player,
 * then the request made by Prepare and the invitation sent by Meet. Behind the last gate Next
 * hands out one screen after another, each once the one before has exited. The player and the
 * friend are two clients of f_relay, so the invitation really travels from one to the other.
 */
#include "backend/requests/FriendRequests.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/ReplyCache.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "match/play/Playing.h"
#include "match/play/PositionInfoData.h"
#include "online/KeloManager.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "relay/client/Client.h"
#include "relay/server/RelayServer.h"
#include "rules/GameInfo.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/online/EnemyChoice.h"
#include "screens/online/FriendBattle.h"
#include "screens/online/FriendBattleGuest.h"
#include "screens/online/FriendBattleHost.h"

using namespace Orvane;
using Network::KeloManager;
using Network::MessageEventType;

namespace {

constexpr int32_t FRIEND = 900000001, STADIUM = 310000101;

/// How players meet, on a relay of the trial's own: a friend's invitation, one for the friend, and somebody by chance.
class MatchingTrial final : public TrialMain {
 public:
  // A gate that is still closed ends the frame, and the next frame asks again from the top. What
  // must happen once is guarded by a null pointer or by a flag that std::exchange sets in passing.
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_formations == nullptr) (f_formations = AddTask(MakeTask<PositionInfoData>()))->Load();
    if (!std::exchange(f_teamsLoaded, true)) return Data::LoadGroupOfTeam(StageCategory::Stadium, -1);
    if (f_formations->IsLoading() || !f_player.IsReady(*this)) return;
    if (f_start == nullptr) return Prepare();
    // f_screen is null before the first screen, so only later ones wait for an exit.
    if (f_start->IsConnecting() || !Meet() || (f_screen != nullptr && !f_screen->IsExited())) return;
    f_screen = Next();
    AddTask(f_screen);
  }

 private:
  void Begin() override {
    AddWorldCamera();
    AddBlur();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().effect = AddTask(MakeTask<Effect>());
    LoadMasterData(*this);
  }
  // Dereferences the network and its kelo, so it may be called only once f_player is ready, as
  // Prepare and Meet are.
  static KeloManager& Kelo() { return *Work().network->kelo; }

  void Prepare() {
    AddBars();
    // Nobody signs for the friend.
    Work().network->gameID = "trial";
    // The relay was opened with port 0, so its real port has to be asked for, and the address must
    // stand before Login.
    Kelo().keloParts().serverDirectoryURL = "enet://127.0.0.1:" + engine::ToText(f_relay->port());
    Kelo().Login();
    Work().gameInfo = std::make_shared<GameInfo>(STADIUM, Define::DifficultyLevel::Lv1);
    f_start = Work().network->RequestToServer(
        Network::MakeRequest<Network::Connector::GameStartStadium>(Work().gameInfo, Work().serverSaveData->teamDictionary[0]),
        Network::IconType::Small, false);
  }
  /// The friend comes, and invites the player.
  bool Meet() {
    if (!Kelo().keloParts().IsConnected()) return false;
    if (f_login == nullptr)
      f_login = f_friend.Login({"127.0.0.1", f_relay->port()}, {engine::ToText(FRIEND), Work().network->gameID},
                               Kelo::AuthProvider::Tallisk, "friend");
    if (!f_login->IsDone()) return false;
    // The first pass goes on to send the invitation, later ones wait for it to arrive. Once a
    // screen has been shown the answer stays true, even if the list of messages is empty again.
    if (std::exchange(f_invited, true)) return !Kelo().battleMessageList().empty() || f_screen != nullptr;
    auto message = Kelo().WriteBattleMessage({FRIEND, Kelo().keloParts().GetCurrentServer(), "PrivateRoom/trial",
                                              std::make_shared<GameInfo>(FriendBattle::STAGE_ID, Define::DifficultyLevel::Lv1),
                                              Work().GetUnixTime()});
    message.Set("sentPlayerID", FRIEND);
    // As if the list of friends had been read before he calls again.
    using Network::Connector::FriendGet;
    // The id in this text repeats FRIEND by hand, so both change together.
    Network::ReplyCache::Current().Keep(
        KvSystem::TalliskFriend::GetFriends(1, FriendGet::PAGE_ITEM_NUM), Work().GetUnixTime(),
        std::make_shared<engine::Json>(*engine::Json::Parse(R"({"friends": [{"player": {"id": 900000001}}]})")));
    const auto envelope = engine::Json(std::vector<engine::JsonMember>{{"eventType", +MessageEventType::BattleMessageUpdate},
                                                                       {"body", message.Write()}})
                              .Write();
    f_friend.Unicast(engine::ToText(Work().serverSaveData->playerID), engine::AsBytes(envelope), 0);
    return false;
  }
  engine::Own<SubScreen> Next() {
    // The opponent is taken over once and kept for later rounds. Steps 0, 1 and 2 give guest, host
    // and choice, and step 3 is the guest again, as 3 % 3 is 0.
    if (f_opponent == nullptr) (f_opponent = Playing().opponent)->playerID = FRIEND;
    const int32_t step = f_step++ % 3;
    if (step == 0) return MakeTask<FriendBattleGuest>();
    if (step == 1) return MakeTask<FriendBattleHost>(f_opponent, true);
    // Opponent and game are set anew, so that nothing the two friend screens left there counts in
    // the stadium.
    Playing().opponent = f_opponent;
    Work().gameInfo = std::make_shared<GameInfo>(STADIUM, Define::DifficultyLevel::Lv1);
    return MakeTask<EnemyChoice>();
  }

  // Declared before f_friend and therefore destroyed after it: the relay outlives its client.
  const std::unique_ptr<Kelo::RelayServer> f_relay = Kelo::RelayServer::Open(0);
  Kelo::Client f_friend;
  std::shared_ptr<Kelo::Request<Kelo::LoginResult>> f_login;
  bool f_invited = false, f_teamsLoaded = false;
  int32_t f_step = 0;
  std::shared_ptr<Network::Player> f_opponent;
  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  engine::Own<Network::ServerConnector> f_start;
  engine::Own<SubScreen> f_screen;
};

}  // namespace

void BuildMatching(engine::Scene& scene) {
  // Before the scene is built, so that the trial's player never starts on the real saves.
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<MatchingTrial>(); });
}
