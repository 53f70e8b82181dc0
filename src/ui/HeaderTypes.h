#pragma once

#include <cstdint>

namespace Orvane {

/// `Num` is all of them, with those that a screen has hung up.
enum class HeaderButton : int32_t { Shop, PlayGuide, Filter, Reload, Num };

}  // namespace Orvane
