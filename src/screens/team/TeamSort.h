#pragma once

#include "screens/team/SortDialog.h"

namespace Orvane {

/// How the player wants to see lists of characters. Its settings are those of this device.
class TeamSort final : public SortDialog {
 public:
  TeamSort();

 private:
  void AddChoices() override;
  void Reset() override;
  void Save() override;
};

}  // namespace Orvane
