/*
 * Shows the tickets and coins of a training ground and sells tickets or stage unlocks.
 * CallItemGetDialog and UnlockStage start a purchase and note its kind in f_category. Both kinds
 * then run through ConnectShop, which fetches the listing, SelectMoney, which asks for the
 * currency, and Purchase, which sends the order. The start calls f_control with false, so each way
 * out, whether cancelled, failed or done, has to pass through EndPurchase. Apart from that,
 * OnUpdate compares the counts with those last shown and redraws what has changed.
 */
#include "screens/training/TrainingGroundHeader.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/home/Header.h"
#include "screens/home/NewsBanner.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Define::MoneyType;
using Define::ShopItemCategory;
using engine::ToText;
using Network::ErrorType;

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_multi_training_ground_header";
constexpr std::string_view TICKET = "training_ground_ticket", COIN = "training_ground_coin", BUTTON_SHOP = "button_shop";
constexpr int32_t PRIORITY_HEADER = 30;
const Color COLOR_NUMBER_FREE(255, 255, 255), COLOR_NUMBER_PAID(255, 238, 0), COLOR_NO_TICKET(255, 255, 255, 0.376f);

}  // namespace

// How many

ChallengeCountAddDialog::ChallengeCountAddDialog(int32_t countMax, std::string ticketTextureName)
    : NumericInputDialog(1, countMax, 1), f_ticketTextureName(std::move(ticketTextureName)) {
  f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_gacha_confirm_ticket";
}

void ChallengeCountAddDialog::OnLoad() {
  NumericInputDialog::OnLoad();
  resourceLoader()->LoadRsTexture(f_ticketTextureName, this);
}

void ChallengeCountAddDialog::OnLoaded() {
  NumericInputDialog::OnLoaded();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(Data::GetText("TRAINING_GROUND_ADD_DIALOG_TITLE", true), {"text_title", "window"});
  sprite.SetText(Data::GetText("TRAINING_GROUND_ADD_DIALOG_MESSAGE", true), "text_message");
  sprite.SetTexture(f_ticketTextureName, {"texture_item", "possession"});
  sprite.Hide("table_b");
}

void ChallengeCountAddDialog::OnCountUpdate(int32_t count) {
  f_menuSprites[SPRITE_DIALOG]->SetText(engine::FormatText("{0} / {1}", count, f_counter.max), {"text_money", "possession"});
}

// The strip

TrainingGroundHeader::TrainingGroundHeader(const AreaInfo& areaInfo, CallbackControl control, CallbackPurchased purchased)
    : f_areaInfo(areaInfo), f_control(std::move(control)), f_purchased(std::move(purchased)) {}

// The entry is found by the ticket's item and not by the area's ID, so areas with the same stamina
// item share one count. The entry has to exist before the strip asks for it.
TrainingGroundEntity& TrainingGroundHeader::ground() const {
  return *Work().serverSaveData->trainingGroundDictionary[f_areaInfo.staminaItemID];
}

void TrainingGroundHeader::OnAwake() {
  Menu::OnAwake();
  SetName("TrainingGroundHeader");
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

/// On the ground it tells of the items that drop everywhere for a while. After a match a sheet would lie over half of that.
void TrainingGroundHeader::OnStart() {
  Menu::OnStart();
  if (Screens().trainingGround == nullptr) return;
  const int64_t now = Work().GetUnixTime();
  const auto& drops = Data::GetGlobalDropInfoList();
  const auto drop = std::ranges::find_if(drops, [now](const GlobalDropInfo* each) {
    return !each->exceptTrainingGround && each->bannerID > 0 && each->CanUse(now);
  });
  // The first drop in the order of the list wins. If none fits, f_banner stays null, which is why
  // its users test it.
  if (drop != drops.end()) f_banner = AddTask(MakeTask<NewsBanner>(NewsBanner::Mode::Story, (*drop)->bannerID, false));
}

void TrainingGroundHeader::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
  resourceLoader()->LoadRsTexture({IconOf(f_areaInfo.staminaItemID), IconOf(Define::ITEM_ID_TRAINING_GROUND_COIN)}, this);
}

void TrainingGroundHeader::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetName("TrainingGroundHeader");
  f_sprite->SetDrawPriority(PRIORITY_HEADER);
  f_sprite->SetAttachMode(AttachMode::Top);
  f_sprite->SetTexture(IconOf(f_areaInfo.staminaItemID), {"texture_item", TICKET});
  f_sprite->SetTexture(IconOf(Define::ITEM_ID_TRAINING_GROUND_COIN), {"texture_item", COIN});
  if (f_banner != nullptr) f_banner->Hook(f_sprite->GetGameObject("null_banner"));
  Idle();
}

void TrainingGroundHeader::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  ShowBanner(true);
}
void TrainingGroundHeader::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  ShowBanner(false);
}
void TrainingGroundHeader::ShowBanner(bool shown) {
  if (f_banner != nullptr) shown ? f_banner->Open() : f_banner->Close();
}

void TrainingGroundHeader::UpdateTicket() {
  const int32_t num = ground().remainingChallenges();
  // The new count is stored and compared in one step. As f_shownTickets starts at -1, the first
  // update draws even a count of 0.
  if (std::exchange(f_shownTickets, num) == num) return;
  f_sprite->SetShown(num > 0, {"text_value_stock", TICKET});
  for (const char* part : {"text_time", "text_index_time"}) f_sprite->SetShown(num < 1, {part, TICKET});
  f_sprite->SetText(ToText(num), {"text_value_stock", TICKET});
  f_sprite->SetColor(ground().paidChallenges > 0 ? COLOR_NUMBER_PAID : COLOR_NUMBER_FREE, {"text_value_stock", TICKET});
  f_sprite->SetColor(num > 0 ? Color::white() : COLOR_NO_TICKET, {"texture_item", TICKET});
  // At the limit the button is invalidated, and EnableButton then settles whether it can be
  // pressed, since its override switches it off again at 99.
  f_sprite->InvalidateButton(num >= MAX_PARCHASE_TICKET, BUTTON_SHOP);
  EnableButton();
}

void TrainingGroundHeader::EnableButton(int32_t groupNo) {
  Menu::EnableButton(groupNo);
  // The base has just enabled all buttons, so this has to come after it. The sprite is null until
  // OnMenuSpriteSet, and a call before that must pass without touching it.
  if (f_sprite != nullptr && ground().remainingChallenges() >= MAX_PARCHASE_TICKET) f_sprite->DisableButton(BUTTON_SHOP);
}

void TrainingGroundHeader::UpdateCoin() {
  const int32_t num = Reward::GetNumPossessions(Define::ITEM_ID_TRAINING_GROUND_COIN);
  if (std::exchange(f_shownCoins, num) != num) f_sprite->SetText(engine::FormatText("{0:N0}", num), {"text_value_stock", COIN});
}

void TrainingGroundHeader::OnUpdate() {
  Menu::OnUpdate();
  if (f_sprite == nullptr) return;
  UpdateTicket();
  UpdateCoin();
  // UpdateTicket has to run first, as it refreshes f_shownTickets. The countdown is only visible,
  // and only worked out, while no ticket is left.
  if (f_shownTickets < 1) UpdateTimer();
}

/// Until midnight.
void TrainingGroundHeader::UpdateTimer() {
  const int64_t now = Work().GetUnixTime();
  // Updates come more often than seconds pass, so the text is written once for each new second.
  if (std::exchange(f_shownTime, now) == now) return;
  const int64_t left = WorkArea::GetUnixTimeOfNextDay(now) - now;
  // With 3725 seconds left, the parts are 3725 / 3600 = 1, 62 % 60 = 2 and 3725 % 60 = 5, which
  // gives 01:02:05.
  f_sprite->SetText(engine::FormatText("{0:D2}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60), {"text_time", TICKET});
}

engine::Vector3 TrainingGroundHeader::GetPositionTicket() const {
  return f_sprite->GetPositionByAbsolute({"texture_item", TICKET});
}

// The counter

void TrainingGroundHeader::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Menu::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == BUTTON_SHOP) CallItemGetDialog();
}

void TrainingGroundHeader::CallItemGetDialog() {
  // With 97 tickets there is room for 2, and that becomes the upper limit of the dialog. Nothing
  // opens when the room is 0 or one of the two dialogs is still there, so two purchases can't
  // share the fields below.
  const int32_t room = MAX_PARCHASE_TICKET - ground().remainingChallenges();
  if (f_challengeAddDialog != nullptr || f_moneySelectDialog != nullptr || room < 1) return;
  f_control(false);
  f_category = ShopItemCategory::TrainingGroundChallengeAdd;
  f_challengeAddDialog = CreateChildMenu(AddTask(MakeTask<ChallengeCountAddDialog>(room, IconOf(f_areaInfo.staminaItemID))),
                                         MENU_CHALLENGE_ADD_DIALOG);
}

// Needs no dialog for the count, since a stage is unlocked once: the number is fixed at 1 and the
// way goes straight to the shop.
void TrainingGroundHeader::UnlockStage(int32_t stageID) {
  f_control(false);
  f_category = ShopItemCategory::TrainingGroundStageUnlock;
  f_stageID = stageID;
  f_parchaseNum = 1;
  ConnectShop();
}

void TrainingGroundHeader::ConnectShop() {
  using Network::Connector::ShopItemGet;
  const engine::Own<ShopItemGet> request = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  // The callback captures the request as well, so that the response still exists when SelectMoney
  // reads it.
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [this, request](bool success, auto&&...) {
    success ? SelectMoney(request->response) : EndPurchase();
  }));
}

void TrainingGroundHeader::SelectMoney(const ShopListing& shop) {
  // Kept in a member because Purchase needs the item after the money dialog has closed. A listing
  // without this category ends the purchase, and with it the block on what lies below.
  f_shopItem = shop.FirstOf(f_category);
  if (f_shopItem == nullptr) return EndPurchase();
  const bool tickets = f_category == ShopItemCategory::TrainingGroundChallengeAdd;
  const char* text = tickets ? "TRAINING_GROUND_MONEY_SELECT_DIALOG" : "TRAINING_GROUND_STAGE_UNLOCK_MONEY_SELECT_DIALOG";
  f_moneySelectDialog = CreateChildMenu(
      AddTask(MakeTask<CoinSelectDialog>(Data::GetText(text, false), *f_shopItem, f_parchaseNum)), MENU_MONEY_SELECT_DIALOG);
}

void TrainingGroundHeader::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  // Only two child menus are opened here, so whatever is not the count dialog is taken for the
  // money dialog.
  if (childMenuNo == MENU_CHALLENGE_ADD_DIALOG) {
    // The count and the button are read before the reference is dropped. It has to be dropped on
    // both ways, or CallItemGetDialog would refuse to open again.
    f_parchaseNum = f_challengeAddDialog->GetCount();
    const bool chosen = f_challengeAddDialog->GetSelectedButton() == Dialog::Button::Yes;
    f_challengeAddDialog = nullptr;
    return chosen ? ConnectShop() : EndPurchase();
  }
  // Clears the member and asks the old dialog in one step. No money chosen counts as cancelling.
  const MoneyType money = std::exchange(f_moneySelectDialog, nullptr)->GetSelectedMoney();
  money == MoneyType::None ? EndPurchase() : Purchase(money);
}

void TrainingGroundHeader::Purchase(MoneyType moneyType) {
  using namespace Network::Connector;
  const auto ended = [this](bool success, ErrorType errorType, int32_t) {
    // Comes first, so that control is already back when the callback or the money shop takes over.
    // It clears f_shopItem but leaves f_category, which f_purchased still needs.
    EndPurchase();
    if (success) {
      SOUND::SE().PLAY(Define::SE::PointConsume);
      if (Work().header) Work().header->Update();
      f_purchased(f_category);
    } else if (Work().header && Network::IsForShop(errorType)) {
      Work().header->CallRealMoneyShop(true);
    }
  };
  // Tickets are ordered for an area and with a number, an unlock for a single stage without one.
  if (f_category == ShopItemCategory::TrainingGroundChallengeAdd)
    ConnectServer(Network::MakeRequest<TrainingGroundChallengeAdd>(f_shopItem, moneyType, f_areaInfo.ID, f_parchaseNum),
                  CallbackMethodConnectEnded::Once(this, ended));
  else
    ConnectServer(Network::MakeRequest<TrainingGroundStageUnlock>(f_shopItem, moneyType, f_stageID),
                  CallbackMethodConnectEnded::Once(this, ended));
}

// Also called before an item has been found, so it must not rely on f_shopItem.
void TrainingGroundHeader::EndPurchase() {
  f_shopItem = nullptr;
  f_control(true);
}

}  // namespace Orvane
