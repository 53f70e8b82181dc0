#pragma once

#include <string>
#include <string_view>

/// What players and teams are called until somebody chooses a name. These names are stored and sent as they stand here, in
/// whatever language the game is read.
namespace Orvane::GivenNames {

inline constexpr const char *PLAYER = "ベルクイン", *FIRST_TEAM = "チーム１";

std::string TeamName(int32_t teamNo);
/// As players read it: only names that the game has given are translated, never what somebody typed.
std::string Read(std::string_view name);

}  // namespace Orvane::GivenNames
