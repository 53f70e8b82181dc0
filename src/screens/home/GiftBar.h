#pragma once

#include "ui/Menu.h"

#include <array>

namespace Orvane {

class CoinSelectDialog;
class GiftUnlockDialog;
struct BannerInfo;

/// Parcels from the fans: on their way for a while, and then to be opened. What is in them goes to the present box. One that
/// is on its way can be hurried. At home, signs beside them lead to the next two events.
class GiftBar final : public Menu {
 public:
  GiftBar();
  ~GiftBar() override;
  static std::string TimeTextTo(int64_t arrivalTime);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEndOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                           int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_OK = 100, CHILD_MENU_ITEM_GET = 200, CHILD_MENU_GIFT_UNLOCK = 210, CHILD_MENU_COIN_SELECT = 260 };

  enum class GiftStatus : int32_t { Idle, Delivering, Delivered };

  void UpdateGifts();
  void UpdateEventSignage();
  void OpenEvent(size_t sign);
  void Receive(size_t index);
  /// Pays for the way that was picked.
  void Express(Define::MoneyType moneyType);
  void OnExpressFailed(Network::ErrorType errorType);

  engine::Ref<MenuSprite> f_sprite;
  /// As they are shown.
  std::array<GiftStatus, 4> f_giftStatuses{};
  /// The event that each sign stands for; null for a sign that is hidden.
  std::array<const BannerInfo*, 2> f_signedEvents{};
  /// Somebody stands in front of the parcels.
  bool f_greets = false;
  size_t f_selectedGift = 0;
  engine::Ref<GiftUnlockDialog> f_giftUnlockDialog;
  /// Until its answer is read.
  engine::Own<CoinSelectDialog> f_coinSelectDialog;
};

}  // namespace Orvane
