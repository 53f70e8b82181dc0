#pragma once

#include "screens/team/SortDialog.h"

namespace Orvane {

/// In which order the player wants to see equipment. The choice belongs to this device and holds however the window is left.
class EquipmentSortWindow final : public SortDialog {
 public:
  enum class SortType : int32_t { Rank, Level, GetDate, Name, Num };

  EquipmentSortWindow();

  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void AddChoices() override;
  void Reset() override;
  void Save() override;
};

}  // namespace Orvane
