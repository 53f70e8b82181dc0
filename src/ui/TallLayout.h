#pragma once

#include "engine/Scene.h"

namespace Orvane {

/// On the root of a layout that uses the whole height of tall phones. It is pulled apart at its seam: what stands above
/// goes up, what stands below goes down, and the panels and lists that reach across grow.
class TallLayout final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// From the middle of the layout, where only things lie that may grow.
  float seam = 0;
  /// How far the upper part goes along with the edge of the screen; less than 1 below something that is placed by ratio.
  float rise = 1;

  /// Grows by all that the screen has over the height for which layouts are drawn.
  void Grow(float height);
  /// How many rows fill a list of this height, if `rows` did before it grew.
  int32_t RowsFor(float listHeight, int32_t rows) const;

 private:
  float f_listGrowth = 0;
};

}  // namespace Orvane
