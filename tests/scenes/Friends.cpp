/*
 * Leads through four friend menus in an endless round, after sending friend requests to five
 * players. OnUpdate() is a chain of gates that returns until a stage is done: master data,
 * formations and player first, then AskNeighbours() once, then its answer with header and footer,
 * and from then on a new menu whenever the last one has exited.
 */
#include "backend/requests/FriendRequests.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "masterdata/Data.h"
#include "match/play/PositionInfoData.h"
#include "player/FriendEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "player/strength/CharacterStatus.h"
#include "rules/Flags.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendDialogs.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/home/Header.h"
#include "screens/online/FriendBattle.h"
#include "ui/Footer.h"

using namespace Orvane;

namespace {

/// The friends of somebody who has asked five others. They agree after a minute, at once where time is not the real one. One of them
/// has invited the player: behind the friends come the campaign, who is too strong for a fair team, and what another friend asks.
class FriendsTrial final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading()) return;
    if (f_formations == nullptr) (f_formations = AddTask(MakeTask<PositionInfoData>()))->Load();
    if (f_formations->IsLoading() || !f_player.IsReady(*this) || (f_menu && !f_menu->IsExited())) return;
    if (f_asked == nullptr) return AskNeighbours();
    if (f_asked->IsConnecting() || !Work().header->IsLoaded() || Work().footer->IsLoading()) return;
    // The cast gives null unless the time source is a virtual one, and only that can be moved.
    // While there is no menu yet, this is the first round, so time jumps once.
    if (auto* clock = dynamic_cast<engine::VirtualClock*>(&engine::World::Current().clock().source());
        clock != nullptr && !f_menu)
      clock->Advance(LATER);
    Work().header->Open();
    AddTask(f_menu = Next());
  }

 private:
  static constexpr int32_t FIRST_NEIGHBOUR = 900000001, ASKED = 5;
  static constexpr int64_t LATER = 7'200'000'000;

  void Begin() override {
    AddWorldCamera();
    AddBlur();
    LoadMasterData(*this);
  }
  // Put together here, without asking the server; the ID is the one that AskNeighbours() sets as
  // support player.
  static std::shared_ptr<Network::Player> Neighbour() {
    const auto player =
        std::make_shared<Network::Player>(FIRST_NEIGHBOUR, Define::PRIMARY_KEY_LATEST, Work().GetUnixTime(), engine::Json());
    player->playerName = "Petra";
    player->stickerID = Work().serverSaveData->profile->selectedStickerID;
    return player;
  }
  engine::Own<Menu> Next() {
    // The remainder brings the fifth menu back to the Friend screen.
    switch (f_step++ % 4) {
      case 0: return MakeTask<Friend>();
      case 1: return MakeTask<FriendInvitationMenu>();
      case 2: return MakeTask<PowerSyncDialog>();
      default: return MakeTask<FriendInvitationRequestGetDialog>(Neighbour(), FriendInvitationMessageEntity());
    }
  }
  // Has to leave f_asked set, as OnUpdate() comes back here while it is null. Flags, support
  // player, header and footer are set before the requests go out.
  void AskNeighbours() {
    CharacterStatus::totalParamAutoCalculated = true;
    Flags().friendInviteReleased = true;
    Work().missionChecker = std::make_shared<MissionChecker>();
    Work().serverSaveData->friendInvitation->supportPlayerID = FIRST_NEIGHBOUR;
    Work().header = AddTask(MakeTask<Header>());
    Work().footer = AddTask(MakeTask<Footer>());
    // IDs 900000001 to 900000005. Each request replaces the one before in f_asked, so OnUpdate()
    // waits for the last.
    for (int32_t i = 0; i < ASKED; ++i)
      f_asked = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::FriendRequestSend>(FIRST_NEIGHBOUR + i),
                                                Network::IconType::Small, false);
  }

  TrialPlayer f_player;
  PositionInfoData* f_formations = nullptr;
  engine::Own<Network::ServerConnector> f_asked;
  engine::Own<Menu> f_menu;
  int32_t f_step = 0;
};

}  // namespace

void BuildFriends(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<FriendsTrial>(); });
}
