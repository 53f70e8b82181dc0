#include "player/GivenNames.h"

#include "engine/Numbers.h"
#include "masterdata/Data.h"

namespace Orvane::GivenNames {

namespace {
/// With its number behind it. The name that a team without any gets begins like it.
constexpr std::string_view TEAM = "チーム", UNNAMED_TEAM = "チーム名";
}  // namespace

std::string TeamName(int32_t teamNo) { return std::string(TEAM) + engine::ToText(teamNo + 1); }

std::string Read(std::string_view name) {
  if (name == PLAYER) return Data::GetText("HOME_PROFILE_GIVEN_NAME", true);
  if (name == UNNAMED_TEAM) return Data::GetText("TEAM_NAME_UNNAMED", true);
  const std::string_view number = name == FIRST_TEAM       ? "1"
                                  : name.starts_with(TEAM) ? name.substr(TEAM.size())
                                                           : std::string_view();
  if (number.empty() || number.find_first_not_of("0123456789") != number.npos) return std::string(name);
  return engine::FormatText(Data::GetText("TEAM_NAME_GIVEN", true), number);
}

}  // namespace Orvane::GivenNames
