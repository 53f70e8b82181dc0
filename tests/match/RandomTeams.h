/*
 * Draws a team for a random match out of one seeded generator. Luck turns the generator's numbers
 * into choices, and DrawTeam copies a computer's team, exchanges some members and then draws its
 * captain, formation, tactics and staff. The same seed and data give the same team, and one draw
 * more or less changes what follows.
 */
#pragma once

#include "masterdata/Data.h"
#include "masterdata/Teams.h"

#include <algorithm>
#include <array>
#include <random>

/// What the number of a match decides.
class Luck {
 public:
  explicit Luck(int32_t seed) : f_generator(static_cast<uint32_t>(seed)) {}
  // The count must not be 0, so lists drawn from may not be empty.
  int32_t Below(size_t count) { return static_cast<int32_t>(f_generator() % static_cast<uint32_t>(count)); }
  bool OneIn(int32_t count) { return Below(static_cast<size_t>(count)) == 0; }
  template <class List>
  auto& Of(List& list) { return list[static_cast<size_t>(Below(list.size()))]; }

 private:
  std::mt19937 f_generator;
};

/// The computers that may lead a team.
namespace Computers {
constexpr int32_t USUAL = 21000, CALM = 22000;
constexpr std::array<int32_t, 4> ALL{USUAL, CALM, 24000, 25000};
}  // namespace Computers

/// One of the computer's, with guests from others in the places that they know.
inline void DrawTeam(Luck& luck, Orvane::TeamInfo& team) {
  using namespace Orvane;
  const RecordList<TeamInfo>& teams = *Data::GetTeamInfoList(Define::DifficultyLevel::Lv1);
  team = *luck.Of(teams);
  for (size_t place = 0; place < team.memberIDs.size(); ++place) {
    const TeamInfo& other = *luck.Of(teams);
    // About one place in three gets a guest, unless he is in the team already, so nobody plays
    // twice.
    if (!luck.OneIn(3) || std::ranges::find(team.memberIDs, other.memberIDs[place]) != team.memberIDs.end()) continue;
    team.memberIDs[place] = other.memberIDs[place];
    team.memberInfos[place] = other.memberInfos[place];
  }
  // Drawn after the guests have come, so the captain is one of the final members.
  const auto captain = static_cast<size_t>(luck.Below(Define::TEAM_MEMBER_NUM_MAIN));
  team.captainID = team.memberIDs[captain];
  team.captainInfo = team.memberInfos[captain];
  team.formationID = luck.Of(Data::GetFormationInfoList())->ID;
  team.tacticsID = luck.OneIn(4) ? -1 : luck.Of(Data::GetTacticsInfoList())->ID;
  team.aiIDs.fill(luck.Of(Computers::ALL));
  const TeamInfo& staff = *luck.Of(teams);
  team.coachID = staff.coachID, team.coachInfo = staff.coachInfo, team.coachEntity = staff.coachEntity;
  team.managerID = staff.managerID, team.managerInfo = staff.managerInfo, team.managerEntity = staff.managerEntity;
}
