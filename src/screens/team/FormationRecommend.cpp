/*
 * Fills the places of a formation greedily and takes each chosen candidate off the list, so an
 * entry is used once. The first pass gives places only to those whose own position it is, the
 * strongest there first. The second fills the gaps by the power that suits the place, and an
 * earlier choice is not revised.
 */
#include "screens/team/FormationRecommend.h"

#include "masterdata/Positions.h"

#include <algorithm>

namespace Orvane {

using Define::FieldPosition;

std::array<int32_t, Define::TEAM_MEMBER_NUM> RecommendPlaces(std::vector<FormationCandidate> candidates,
                                                             const FormationPositionInfo& formation) {
  using Candidate = FormationCandidate;
  std::array<int32_t, Define::TEAM_MEMBER_NUM> members;
  members.fill(-1);
  // Takes out the best of those who may; -1 for nobody.
  const auto take = [&candidates](auto may, auto value) {
    // Those who may come first, then the higher value, then the lower ID within its thousand: at
    // equal value 2005 beats 1010, as 5 is below 10.
    const auto better = [&](const Candidate& a, const Candidate& b) {
      if (may(a) != may(b)) return may(a);
      return value(a) != value(b) ? value(a) > value(b) : a.ID % 1000 < b.ID % 1000;
    };
    const auto best = std::ranges::min_element(candidates, better);
    // The list can be empty, and the best of it can still be somebody who may not.
    if (best == candidates.end() || !may(*best)) return -1;
    const int32_t ID = best->ID;
    candidates.erase(best);
    return ID;
  };
  const auto fill = [&](FieldPosition position, auto may, auto value) {
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM_MAIN; ++i) {
      int32_t& member = members[static_cast<size_t>(i)];
      if (formation.GetFieldPosition(i) == position && member == -1) member = take(may, value);
    }
  };

  for (const FieldPosition position : {FieldPosition::GK, FieldPosition::FW, FieldPosition::DF, FieldPosition::MF})
    fill(
        position, [=](const Candidate& c) { return c.fieldPosition == position; },
        [](const Candidate& c) { return c.positionCorrectionPower; });

  const auto anybody = [](const Candidate&) { return true; };
  // Keepers play in the field when nobody else is left.
  const auto fillField = [&](FieldPosition position, auto value) {
    fill(position, [](const Candidate& c) { return c.fieldPosition != FieldPosition::GK; }, value);
    fill(position, anybody, value);
  };
  fill(FieldPosition::GK, anybody, [](const Candidate& c) { return c.catchPower; });
  fillField(FieldPosition::FW, [](const Candidate& c) { return c.kickPower; });
  fillField(FieldPosition::DF, [](const Candidate& c) { return c.blockPower; });
  fillField(FieldPosition::MF, [](const Candidate& c) { return c.dribblePower; });
  // Erasing keeps the order, so this is the first of the rest in the list as given; others are
  // dropped.
  if (!candidates.empty()) members.back() = candidates.front().ID;
  return members;
}

}  // namespace Orvane
