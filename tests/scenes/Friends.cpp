#include "backend/requests/FriendRequests.h"
#include "engine/Clock.h"
#include "engine/World.h"
#include "masterdata/Data.h"
#include "match/play/CharacterStatus.h"
#include "match/play/PositionInfoData.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/friends/Friend.h"
#include "screens/home/Header.h"
#include "ui/Footer.h"

using namespace Orvane;

namespace {

/// The friends of somebody who has asked five others. They agree after a minute, at once where time is not the real one.
class FriendsTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_formations == nullptr) (f_formations = AddTask(MakeTask<PositionInfoData>()))->Load();
    if (f_formations->IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    if (f_asked == nullptr) return AskNeighbours();
    if (f_asked->IsConnecting() || !Work().header->IsLoaded() || Work().footer->IsLoading()) return;
    if (auto* clock = dynamic_cast<engine::VirtualClock*>(&engine::World::Current().clock().source()); clock != nullptr && !f_menu) clock->Advance(LATER);
    Work().header->Open();
    f_menu = MakeTask<Friend>();
    AddTask(f_menu);
  }

 private:
  static constexpr int32_t FIRST_NEIGHBOUR = 900000001, ASKED = 5;
  static constexpr int64_t LATER = 7'200'000'000;

  void Begin() override {
    AddWorldCamera();
    AddBlur();
    LoadMasterData(*this);
  }
  void AskNeighbours() {
    CharacterStatus::totalParamAutoCalculated = true;
    Work().header = AddTask(MakeTask<Header>());
    Work().footer = AddTask(MakeTask<Footer>());
    for (int32_t i = 0; i < ASKED; ++i)
      f_asked = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::FriendRequestSend>(FIRST_NEIGHBOUR + i), Network::IconType::Small, false);
  }

  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  engine::Own<Network::ServerConnector> f_asked;
  engine::Own<Friend> f_menu;
};

}  // namespace

void BuildFriends(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<FriendsTrial>(); });
}
