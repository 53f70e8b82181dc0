#pragma once

#include "framework/Task.h"
#include "match/core/GridLottery.h"

namespace Orvane {

class GimmickObject;

/// Base of the rules that bring items onto the pitch. Each needs room for its outline, in a cell that is drawn.
class ItemLottery : public Task {
 public:
  explicit ItemLottery(const GridLottery& lottery) : f_lottery(lottery) {}

  bool IsLoading() const;
  /// Once all has loaded.
  void Setup();
  /// To another cell, if it is one of these items.
  void ResetItemGimmickPosition(GimmickObject& itemGimmick);

 protected:
  /// From now on it can be drawn for.
  void LoadItem(int32_t gimmickID);
  /// Opens the cells that are free now.
  virtual void UpdateLottery();
  /// Into a drawn cell, which it answers; -1 when there is no room.
  int32_t Enter(int32_t gimmickID);

  GridLottery f_lottery;
};

}  // namespace Orvane
