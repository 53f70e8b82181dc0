#pragma once

#include <string_view>

namespace engine {
/// The version text that the title screen shows and the backend is told.
std::string_view Version();
}  // namespace engine
