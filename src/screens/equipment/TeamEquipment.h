#pragma once

#include "engine/Vector.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/SubScreen.h"

namespace Orvane {

class Dialog;
class EquipmentSortWindow;

/// What the members of a team wear. Pieces are dragged from the list onto the team's card, from place to place, and off it. The
/// card is borrowed from the screen that opens this one.
class TeamEquipment final : public SubScreen {
 public:
  using Area = EquippedPlayerTeamCard::EquipmentArea;
  using Equipment = EquippedPlayerTeamCard::Equipment;

  /// Where the piece in the player's hand comes from.
  enum class PickupMode : int32_t { None, List, Card };

  /// Rows that exist, for the longest screens, and the pieces in each.
  static constexpr int32_t LIST_SPRITE_NUM = 6, LIST_BUTTON_NUM = 4;
  /// Ticks after which a resting finger takes a piece up.
  static constexpr int32_t TIME_ITEM_MOVE_START = 5;

  TeamEquipment();
  ~TeamEquipment() override;

  /// Of each kind a member wears one piece.
  bool CanItemSet(Area equipmentArea, const Equipment& equipmentEntity) const;
  /// The shown team's, at once. False for no area and for no piece.
  bool SetEquipment(Area equipmentArea, const Equipment& equipmentEntity);
  void ResetEquipment(const Equipment& equipmentEntity);
  /// Small for what the field players wear, then the bench, then what nobody wears; within these as in the catalogue.
  int32_t GetOrder(const Equipment& equipmentEntity) const;
  /// Asks before the piece is taken off. At "Yes" the one in the hand goes where it hangs.
  void OpenYesNoDialog(int32_t itemID);
  /// The bar tells for a while that all is saved.
  void OpenGuideMessage();
  void CloseGuideMessage();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  void OnSignal(int32_t signalCode) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;
  void OnScreenTouchCanceled(const engine::Vector3& touchPosition) override { OnScreenTouchEnded(touchPosition); }
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                             int32_t touchingTime) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  struct EquipmentItem {
    Equipment equipmentEntity;
    int32_t order = 0;
  };
  /// What a finger has taken hold of.
  struct Touch {
    PickupMode mode = PickupMode::None;
    /// Null until it has rested long enough.
    Equipment piece;
    /// On the card: where it began.
    Area from = Area::None;
    int32_t time = 0;
    /// Under the piece.
    Area over = Area::None;
  };

  void BorrowCard();
  void ReturnCard();
  /// Nothing lies over the screen, and the card rests.
  bool CanTouch() const;

  void ResetItemList();
  void SortAsChosen();
  /// From its top.
  void UpdateItemList();
  /// Both, without moving the list.
  void RenewItemList();
  void UpdateItems();
  void ShowItem(MenuSprite& row, std::string_view cell, const EquipmentItem* item);
  Equipment FindItem(int32_t itemIndex, std::string_view buttonName) const;
  void SetCategory(Define::EquipmentCategory category);

  void TakeFromCard();
  void TakeUp();
  void MoveItem(const engine::Vector3& position);
  void Drop();
  void EntryCancelEffect();
  /// What came from the card and has no place yet.
  void PutBack();
  /// Lets go.
  void InitTouch();
  void Save();

  engine::Ref<EquippedPlayerTeamCard> f_card;
  bool f_cardBorrowed = false, f_teamMoving = false, f_saving = false;
  TeamCard::Callbacks f_lastCallbacks;
  engine::Ref<MenuSprite> f_board, f_item, f_cancelEffect, f_sortButton;
  std::vector<EquipmentItem> f_equipmentItemList;
  Define::EquipmentCategory f_equipmentCategory = Define::EquipmentCategory::None;
  engine::Own<EquipmentSortWindow> f_sortWindow;
  engine::Ref<Dialog> f_yesNoDialog;
  int32_t f_guideTimerEventID = -1;
  Touch f_touch;
};

}  // namespace Orvane
