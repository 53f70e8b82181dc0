/*
 * Picks free cells of the pitch for new gimmicks. `Update` opens the cells of the wanted area and
 * closes those in use; `Draw` then picks among the open ones and checks the real distances,
 * closing what has no room. `radii` has to be filled and `Update` called before the first draw,
 * and again once objects have moved.
 */
#include "match/core/GridLottery.h"

#include "framework/Mathf.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr int32_t CELL_SIZE = 4, LEFT = -24, TOP = 36;

// Three rows at either end, columns 3 to 9: centres from x -12 to 12.
bool IsInGoalArea(int32_t cell) {
  const int32_t row = cell / Grid::COLUMN_NUM, column = cell % Grid::COLUMN_NUM;
  return (row < 3 || row >= Grid::ROW_NUM - 3) && column >= 3 && column <= 9;
}

// Circles that just touch do not overlap.
bool Overlap(const Vector3& a, const Vector3& b, float distance) {
  const float x = a.x - b.x, z = a.z - b.z;
  return x * x + z * z < distance * distance;
}

float RadiusOf(const MatchState& state, ObjectNo no) {
  const RigidBody* body = state.BodyOf(no);
  return body == nullptr ? 0 : body->shape.radius;
}

}  // namespace

Vector3 Grid::ToPosition(int32_t cell) {
  // Cell 123 is row 9, column 6, which is x 0, z 0.
  return {static_cast<float>(CELL_SIZE * (cell % COLUMN_NUM) + LEFT), 0,
          static_cast<float>(TOP - CELL_SIZE * (cell / COLUMN_NUM))};
}

int32_t Grid::ToCell(const Vector3& position) {
  // Half a cell is added before the division cuts off the rest. For x 5, z 5 that gives column 31
  // / 4 = 7 and row 33 / 4 = 8, cell 111 with its centre at 4, 4.
  const int32_t column = (Mathf::RoundToInt(position.x + CELL_SIZE / 2) - LEFT) / CELL_SIZE,
                row = (TOP - Mathf::RoundToInt(position.z - CELL_SIZE / 2)) / CELL_SIZE;
  return std::clamp(row, 0, ROW_NUM - 1) * COLUMN_NUM + std::clamp(column, 0, COLUMN_NUM - 1);
}

void GridLottery::Update(const MatchState& state) {
  for (int32_t cell = 0; cell < Grid::CELL_NUM; ++cell) {
    // Opening rewrites every cell, so it has to come before the closing below.
    f_open[static_cast<size_t>(cell)] = f_area == Area::All || IsInGoalArea(cell) == (f_area == Area::Goals);
  }
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    if (state.character(no).ID != -1) Close(Grid::ToCell(state.object(no).position));
  }
  Close(Grid::ToCell(state.object(BALL_NO).position));
  for (ObjectNo no = FIRST_GIMMICK_NO; no < OBJECT_NUM; ++no) {
    if (state.gimmick(no).ID != -1) Close(Grid::ToCell(state.object(no).position));
  }
}

void GridLottery::Close(int32_t cell) {
  // `reset` throws beyond the end of the bitset.
  if (cell >= 0 && cell < Grid::CELL_NUM) f_open.reset(static_cast<size_t>(cell));
}

int32_t GridLottery::Draw(MatchState& state, int32_t gimmickID) {
  const auto radius = radii.find(gimmickID);
  if (radius == radii.end()) return -1;
  // From the cell that is drawn on, the first one with room is taken. When there is none, those before it have their turn.
  for (auto rounds = f_open.count(); rounds > 0; --rounds) {
    const int32_t drawn = state.gimmickRandom.NextInt(static_cast<int32_t>(f_open.count()), 0);
    int32_t place = 0;
    for (int32_t cell = 0; cell < Grid::CELL_NUM; ++cell) {
      if (!f_open[static_cast<size_t>(cell)] || ++place < drawn) continue;
      if (HasRoom(state, cell, radius->second)) return cell;
      Close(cell);
    }
  }
  return -1;
}

bool GridLottery::HasRoom(const MatchState& state, int32_t cell, float radius) const {
  const Vector3 position = Grid::ToPosition(cell);
  if (Overlap(position, state.object(BALL_NO).position, radius + f_margins.ball + RadiusOf(state, BALL_NO))) return false;
  // With radius 2, margin 1 and a character of radius 1.5, centres less than 4.5 apart are
  // refused.
  const float reach = radius + f_margins.others;
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    if (state.character(no).ID != -1 && Overlap(position, state.object(no).position, reach + RadiusOf(state, no))) return false;
  }
  for (ObjectNo no = FIRST_GIMMICK_NO; no < OBJECT_NUM; ++no) {
    // Gimmicks are measured by their entry in `radii`, not by their body.
    const auto other = radii.find(state.gimmick(no).ID);
    if (other != radii.end() && Overlap(position, state.object(no).position, reach + other->second)) return false;
  }
  return true;
}

}  // namespace Orvane
