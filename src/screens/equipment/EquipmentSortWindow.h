#pragma once

#include "player/LocalSaveData.h"
#include "ui/Dialog.h"

namespace Orvane {

/// In which order the player wants to see equipment. The choice belongs to this device and holds at once, however the window is
/// left.
class EquipmentSortWindow final : public Dialog {
 public:
  enum class SortType : int32_t { Rank, Level, GetDate, Name, Num };
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGE = 1;

  EquipmentSortWindow();

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void UpdateImages();

  EquipmentSort& f_sort;
};

}  // namespace Orvane
