/*
 * Asks whether the opponent should be weakened, fetches the shop item for it, lets the player pick
 * the coins and sends the purchase. Each step starts from the end of the one before: a child menu
 * that exits or a server answer. f_shopItem carries the item from the first request to the coin
 * dialog and the purchase. The way ends in one of the three exit codes.
 */
#include "screens/result/WeakenOffer.h"

#include "backend/requests/ShopRequests.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "rules/GameInfo.h"
#include "screens/home/Header.h"
#include "ui/Dialog.h"
#include "ui/MoneyDialogs.h"

namespace Orvane {

using Network::ErrorType;

void WeakenOffer::OnAwake() {
  Menu::OnAwake();
  SetName("WeakenOffer");
  DisableBase();
}

void WeakenOffer::OnStart() {
  Menu::OnStart();
  f_yesNoDialog =
      CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText("GAME_ENEMY_WEAKEN_ALERT", false))), CHILD_MENU_QUESTION);
}

void WeakenOffer::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_QUESTION)
    return f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes ? ConnectShopItemGet() : Exit(EXIT_CODE_DECLINED);
  // What is left is the coin dialog. MoneyType::None means that no coin was picked and ends in
  // EXIT_CODE_NOT_PAID, whereas a No to the question ends in EXIT_CODE_DECLINED.
  const Define::MoneyType money = f_coinSelectDialog->GetSelectedMoney();
  money == Define::MoneyType::None ? Exit(EXIT_CODE_NOT_PAID) : ConnectShopItemPurchase(money);
}

void WeakenOffer::ConnectShopItemGet() {
  using Network::Connector::ShopItemGet;
  const engine::Own<ShopItemGet> request = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  // The callback holds the request too, since it reads the response after this method has
  // returned.
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this, request](bool success, ErrorType, int32_t) {
                  f_shopItem = success ? request->response.FirstOf(Define::ShopItemCategory::COMDifficultyLevel) : nullptr;
                  f_shopItem == nullptr ? Exit(EXIT_CODE_NOT_PAID) : SelectMoney();
                }));
}

void WeakenOffer::SelectMoney() {
  // Dereferences f_shopItem, so ConnectShopItemGet has to have found one before.
  f_coinSelectDialog = CreateChildMenu(
      AddTask(MakeTask<CoinSelectDialog>(Data::GetText("GAME_ENEMY_WEAKEN_SELECT_COIN", false), *f_shopItem)), CHILD_MENU_COINS);
}

void WeakenOffer::ConnectShopItemPurchase(Define::MoneyType moneyType) {
  using Network::Connector::OpponentWeakening;
  ConnectServer(Network::MakeRequest<OpponentWeakening>(f_shopItem, moneyType, *Work().gameInfo->stageInfo()),
                CallbackMethodConnectEnded::Once(this, [this](bool success, ErrorType errorType, int32_t) {
                  Header* header = Work().header;
                  if (success) {
                    if (header != nullptr) header->Update();
                    return Exit(EXIT_CODE_WEAKENED);
                  }
                  // With more coins the player chooses anew.
                  if (Network::IsForShop(errorType) && header != nullptr)
                    return header->CallRealMoneyShop(true, Header::Callback::Weak(this, [this] { SelectMoney(); }));
                  // An Update error fetches the item afresh and leads back to the coin dialog; the
                  // failures left over end the offer as declined.
                  errorType == ErrorType::Update ? ConnectShopItemGet() : Exit(EXIT_CODE_DECLINED);
                }));
}

}  // namespace Orvane
