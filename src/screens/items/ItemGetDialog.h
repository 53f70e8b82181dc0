#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// Shows what the player has just received: one thing on a card, or several in a list. A touch on it tells more.
class ItemGetDialog : public Dialog {
 public:
  struct GotItemInfo {
    int32_t ID = -1, num = 0;
  };

  /// Without a message and a title it has its own. `listTypeForced` shows even a single thing in a list.
  explicit ItemGetDialog(std::vector<GotItemInfo> gotItemInfoList, std::string_view message = {}, std::string_view title = {},
                         bool listTypeForced = false);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnClose(int32_t groupNo) override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  enum : int32_t { GROUP_DIALOG, GROUP_ROWS };

  void SetItem(MenuSprite& sprite, const GotItemInfo& item);
  void OpenItemDetailDialog(int32_t itemID);

  const std::vector<GotItemInfo> f_gotItemInfoList;
  const bool f_list;
};

/// Tells what has just come into a shop.
class NewItemAddDialog final : public ItemGetDialog {
 public:
  NewItemAddDialog(std::vector<GotItemInfo> gotItemInfoList, std::string_view title);
};

/// Asks whether the player wants to take one thing now.
class ItemGetConfirmDialog final : public Dialog {
 public:
  /// Without a message and a title it has its own.
  ItemGetConfirmDialog(int32_t itemID, int32_t num, std::string detail, std::string_view message = {},
                       std::string_view title = {});

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  const int32_t f_itemID, f_num;
  const std::string f_detail;
};

}  // namespace Orvane
