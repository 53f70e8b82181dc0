/*
 * Checks where a formation puts its players for either team and who is picked for the kick-off,
 * using small layouts from MakeFormation or the built-in ones that a null formation selects.
 */
#include <gtest/gtest.h>

#include "masterdata/Positions.h"
#include "match/core/Formations.h"

namespace Orvane {
namespace {

using Role = Define::FieldPosition;

FormationPositionInfo MakeFormation(std::initializer_list<CharacterPositionInfo> positions) {
  FormationPositionInfo info;
  info.positions = positions;
  info.characterNum = static_cast<int32_t>(positions.size());
  return info;
}

TEST(FormationsTest, SidesFaceEachOtherAndChangeEnds) {
  const FormationPositionInfo info = MakeFormation({{Role::GK, 0, 0, 32}, {Role::FW, -14, 0, 9}});
  const engine::Vector3 right = Formations::GetPosition(GameTeam::Right, &info, 1, 0, 0);
  const engine::Vector3 left = Formations::GetPosition(GameTeam::Left, &info, 1, 0, 0);
  EXPECT_EQ(right, engine::Vector3(-14, 0, 9));
  // The right team gets the layout's numbers as they stand, and the left team must get what InHalf
  // makes of them for the second half.
  EXPECT_EQ(left, Formations::InHalf(right, GameHalf::Second));
  EXPECT_EQ(Formations::GetRotation(GameTeam::Left, GameHalf::Second), Formations::GetRotation(GameTeam::Right, GameHalf::First));
  // Built-in layouts are mirrored at the centre line only.
  EXPECT_EQ(Formations::GetPosition(GameTeam::Left, nullptr, 1, 0, 0).x,
            Formations::GetPosition(GameTeam::Right, nullptr, 1, 0, 0).x);
  EXPECT_EQ(Formations::GetPosition(GameTeam::Right, nullptr, 5, 0, 0), engine::Vector3());
}

TEST(FormationsTest, TheMostForwardWhoCanActKicksOff) {
  const FormationPositionInfo info = MakeFormation(
      {{Role::GK, 0, 0, 32}, {Role::FW, -10, 0, 9}, {Role::FW, 10, 0, 9}, {Role::MF, 0, 0, 2}, {Role::DF, 0, 0, 1}});
  const struct {
    // Bit n rules out place n. 0b00110 removes both forwards, so the midfielder at place 3 is
    // next, and 0b11110 leaves only the keeper, who is not picked, hence -1. With nobody ruled
    // out, place 2 wins over place 1 at the same z.
    uint32_t unables;
    int32_t place;
  } cases[] = {{0, 2}, {1u << 2, 1}, {0b00110, 3}, {0b01110, 4}, {0b11110, -1}};
  for (const auto& row : cases) EXPECT_EQ(Formations::GetKickOffPlace(info, row.unables), row.place) << row.unables;
}

}  // namespace
}  // namespace Orvane
