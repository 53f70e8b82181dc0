/*
 * Opens one shop screen again and again for a trial player who has buttons to spend. Build puts
 * the saves aside and starts a ShopMain, whose Begin loads the master data; OnUpdate then waits
 * for the data and the player before it makes the screen. The three builders differ only in the
 * screen's type and the argument it is made with.
 */
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/coinshop/RealMoneyShop.h"
#include "screens/shop/Shop.h"
#include "ui/Loading.h"

using namespace Orvane;

namespace {

/// What a box full of buttons buys.
constexpr int32_t BUTTONS[] = {360300101, 360300131, 360300141};

/// One shop after the other, for a new player.
template <class Screen, auto ARGUMENT>
class ShopMain final : public TrialMain {
 public:
  // Opens the next shop as soon as the last one has exited. A null f_shop marks the first round,
  // so the 50 pieces of each button are added once and not with each new shop.
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_shop && !f_shop->IsExited())) return;
    Work().serverSaveData->SetItemInfoList(Data::GetItemInfoList());
    if (f_shop == nullptr) {
      for (const int32_t button : BUTTONS) Reward::Add(Reward::Route::Debug, button, 50);
      // What the backend counts has room once it has told of it.
      Work().network->RequestToServer(Network::MakeRequest<Network::Connector::GameMoneyGet>(), Network::IconType::None, false);
    }
    f_shop = MakeTask<Screen>(ARGUMENT);
    AddTask(f_shop);
  }

 private:
  void Begin() override {
    AddBlur();
    Work().loading = AddTask(MakeTask<Loading>());
    LoadMasterData(*this);
  }

  TrialPlayer f_player;
  engine::Own<Screen> f_shop;
};

// ARGUMENT is part of the type, so the lambda needs no capture.
template <class Screen, auto ARGUMENT>
void Build(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ShopMain<Screen, ARGUMENT>>(); });
}

}  // namespace

void BuildBookShop(engine::Scene& scene) { Build<Shop, Define::SHOP_ID_HIHOUDO>(scene); }
void BuildButtonShop(engine::Scene& scene) { Build<Shop, Define::SHOP_ID_RECYCLE>(scene); }
void BuildCoinShop(engine::Scene& scene) { Build<RealMoneyShop, true>(scene); }
