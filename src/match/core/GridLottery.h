#pragma once

#include "match/core/MatchState.h"

#include <bitset>
#include <map>

namespace Orvane {

/// The pitch in cells: gimmicks appear at their centres.
namespace Grid {

inline constexpr int32_t COLUMN_NUM = 13, ROW_NUM = 19, CELL_NUM = COLUMN_NUM * ROW_NUM;

engine::Vector3 ToPosition(int32_t cell);
/// What lies beyond the pitch is in the nearest cell.
int32_t ToCell(const engine::Vector3& position);

}  // namespace Grid

/// Draws cells for new gimmicks, away from all that stands on the pitch.
class GridLottery {
 public:
  enum class Area { All, WithoutGoals, Goals };
  struct Margins {
    float ball = 0, others = 0;
  };

  GridLottery(Area area, const Margins& margins) : f_area(area), f_margins(margins) {}

  /// One for each gimmick. Those that have none here take up their own cell and no more.
  std::map<int32_t, float> radii;

  /// Opens the area, but for the cells in which something stands.
  void Update(const MatchState& state);
  void Close(int32_t cell);
  /// -1: there is no room. Cells that were refused stay closed until the next update.
  int32_t Draw(MatchState& state, int32_t gimmickID);

 private:
  bool HasRoom(const MatchState& state, int32_t cell, float radius) const;

  const Area f_area;
  const Margins f_margins;
  std::bitset<Grid::CELL_NUM> f_open;
};

}  // namespace Orvane
