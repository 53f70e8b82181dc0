#pragma once

#include "ui/MenuSprite.h"

#include <array>

namespace Orvane {

class CharacterEntity;

/// What a character is worth on the pitch, in the order of the panels: GP, TP and the four step points.
using GrowthValues = std::array<int32_t, 6>;

GrowthValues ReadGrowthValues(const CharacterEntity& character);
/// What gets better stands beside what is there, and `pulses` if the panel wants it.
void ShowGrowthValues(MenuSprite& panel, const GrowthValues& before, const GrowthValues& after, bool pulses = false);
/// A value that is about to change swings between two colours.
void SetPulse(MenuSprite& panel, const PartAddress& text, bool pulses);

}  // namespace Orvane
