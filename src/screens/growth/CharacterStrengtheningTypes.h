#pragma once

#include <cstdint>

namespace Orvane {

/// What a character can grow in, a tab each.
enum class CharacterStrengtheningMode : int32_t { Strengthen, Skill, SpecialMove, LimitBreak, Num };

}  // namespace Orvane
