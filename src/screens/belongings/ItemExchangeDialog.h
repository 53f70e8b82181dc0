#pragma once

#include "screens/belongings/BelongingList.h"
#include "ui/CounterDialogs.h"

namespace Orvane {

/// How much of each chosen thing is turned into coins. It changes the counts of the entries themselves, and its owner closes it.
class ItemExchangeDialog final : public Dialog {
 public:
  ItemExchangeDialog(BelongingList::Items items, engine::Delegate<void()> valueChangeCallback);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDowned(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override {
    f_fresh = true;
  }
  void OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void UpdateItems();
  void UpdateOKButton();
  /// Sets all entries back.
  void Reset();

  const BelongingList::Items f_items;
  const engine::Delegate<void()> f_valueChangeCallback;
  /// The finger has just come down.
  bool f_fresh = false;
};

}  // namespace Orvane
