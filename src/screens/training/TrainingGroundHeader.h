#pragma once

#include "player/ShopListing.h"
#include "ui/CounterDialogs.h"

namespace Orvane {

class CoinSelectDialog;
class NewsBanner;
class TrainingGroundEntity;
struct AreaInfo;

/// How many matches the player wants to buy.
class ChallengeCountAddDialog final : public NumericInputDialog {
 public:
  ChallengeCountAddDialog(int32_t countMax, std::string ticketTextureName);

  void OnLoad() override;
  void OnLoaded() override;

 protected:
  void OnCountUpdate(int32_t count) override;

 private:
  const std::string f_ticketTextureName;
};

/// The strip above a training ground: the tickets of today, and when there are new ones. More of them are sold there, and the
/// keys of stages that are closed today.
class TrainingGroundHeader final : public Menu {
 public:
  /// False while something is being bought, and whatever lies below rests.
  using CallbackControl = engine::Delegate<void(bool enabled)>;
  using CallbackPurchased = engine::Delegate<void(Define::ShopItemCategory category)>;

  static constexpr int32_t MAX_PARCHASE_TICKET = 99;

  TrainingGroundHeader(const AreaInfo& areaInfo, CallbackControl control, CallbackPurchased purchased);

  /// Where the ticket of a match flies off.
  engine::Vector3 GetPositionTicket() const;
  /// Opens the purchase of more matches.
  void CallItemGetDialog();
  void UnlockStage(int32_t stageID);
  /// It hangs where the detail of a match opens.
  void ShowBanner(bool shown);

  /// All but the one that sells more, when there is no room for any.
  void EnableButton(int32_t groupNo = -1) override;
  void OnAwake() override;
  void OnStart() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { MENU_MONEY_SELECT_DIALOG, MENU_CHALLENGE_ADD_DIALOG };

  TrainingGroundEntity& ground() const;
  /// Both change wherever a match is won or paid for.
  void UpdateTicket();
  void UpdateCoin();
  void UpdateTimer();
  void ConnectShop();
  void SelectMoney(const ShopListing& shop);
  void Purchase(Define::MoneyType moneyType);
  void EndPurchase();

  const AreaInfo& f_areaInfo;
  const CallbackControl f_control;
  const CallbackPurchased f_purchased;
  engine::Ref<MenuSprite> f_sprite;
  engine::Ref<NewsBanner> f_banner;
  int64_t f_shownTime = -1;
  int32_t f_shownTickets = -1, f_shownCoins = -1;

  // What is being bought
  Define::ShopItemCategory f_category{};
  int32_t f_parchaseNum = 0, f_stageID = -1;
  std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  engine::Ref<ChallengeCountAddDialog> f_challengeAddDialog;
  engine::Ref<CoinSelectDialog> f_moneySelectDialog;
};

}  // namespace Orvane
