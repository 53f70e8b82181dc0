#include "player/ServerSaveData.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "scenes/TrialPlayer.h"
#include "screens/coinshop/RealMoneyShop.h"
#include "screens/shop/Shop.h"
#include "ui/Loading.h"

using namespace Orvane;

namespace {

/// One shop after the other, for a new player.
template <class Screen, auto ARGUMENT>
class ShopMain final : public TrialMain {
 public:
  void OnUpdate() override {
    TrialMain::OnUpdate();
    if (Data::IsLoading() || !f_player.IsReady(*this) || (f_shop && !f_shop->IsExited())) return;
    Work().serverSaveData->SetItemInfoList(Data::GetItemInfoList());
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

template <class Screen, auto ARGUMENT>
void Build(engine::Scene& scene) {
  TrialPlayer::PutSavesAside();
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ShopMain<Screen, ARGUMENT>>(); });
}

}  // namespace

void BuildBookShop(engine::Scene& scene) { Build<Shop, Define::SHOP_ID_HIHOUDO>(scene); }
void BuildCoinShop(engine::Scene& scene) { Build<RealMoneyShop, true>(scene); }
