/*
 * Hands lists of candidates and a formation of five to RecommendPlaces() and compares whole
 * line-ups. The first five results follow the formation's positions, the sixth is the bench, and
 * -1 is an empty place.
 */
#include "screens/team/FormationRecommend.h"

#include "masterdata/Positions.h"

#include <gtest/gtest.h>

using namespace Orvane;
using enum Define::FieldPosition;

TEST(FormationRecommendTest, PlacesGoToWhoeverSuitsThemBest) {
  FormationPositionInfo formation;
  formation.characterNum = 5;
  for (const Define::FieldPosition position : {GK, DF, MF, FW, FW}) formation.positions.push_back({.fieldPosition = position});
  struct Case {
    std::vector<FormationCandidate> members;
    std::array<int32_t, 6> places;
    const char* why;
  };
  // In the second row nobody is a keeper: member 6 goes in goal with 5 as last value against the 2
  // of member 3, who is the stronger forward.
  const Case CASES[] = {
      {{{1, FW, 9}, {2, FW, 8}, {3, MF, 5}, {4, DF, 5}, {5, GK, 5}, {6, GK, 7}}, {6, 4, 3, 1, 2, 5}, "the better keeper plays, the other one waits"},
      {{{1, FW, 9}, {2, FW, 8}, {3, FW, 7, 0, 0, 0, 2}, {4, DF, 5}, {5, MF, 5}, {6, FW, 6, 0, 0, 0, 5}}, {6, 4, 5, 1, 2, 3}, "hands count in goal"},
      {{{2001, FW, 4}, {1002, FW, 4}, {1003, GK, 1}, {1004, GK, 1}}, {1003, 1004, -1, 2001, 1002, -1}, "a keeper plays in the field when nobody else is left"},
      {{}, {-1, -1, -1, -1, -1, -1}, "nobody"}};
  for (const Case& c : CASES) EXPECT_EQ(RecommendPlaces(c.members, formation), c.places) << c.why;
}
