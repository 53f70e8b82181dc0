/*
 * Reads six values of a character and writes them to a panel as a comparison of before and after.
 * Values that differ are marked and can be made to pulse.
 */
#include "screens/growth/GrowthValues.h"

#include "engine/Numbers.h"
#include "player/CharacterEntity.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

GrowthValues ReadGrowthValues(const CharacterEntity& character) {
  const CharacterParam& total = character.status().totalParam();
  return {
      total.GP(), total.TP(), total.stepPointKick(), total.stepPointDribble(), total.stepPointBlock(), total.stepPointCatch()};
}

void ShowGrowthValues(MenuSprite& panel, const GrowthValues& before, const GrowthValues& after, bool pulses) {
  // Must keep the order of ReadGrowthValues, as only the index joins a value to its part:
  // before[2] is the kick.
  constexpr std::string_view PARTS[std::tuple_size_v<GrowthValues>] = {"gp", "tp", "kick", "dribble", "block", "catch"};
  for (size_t i = 0; i < before.size(); ++i) {
    panel.SetText(engine::ToText(before[i]), {"text_value", PARTS[i]});
    panel.SetText(engine::ToText(after[i]), {"text_value_limitbreak", PARTS[i]});
    panel.SetShown(after[i] != before[i], {"change", PARTS[i]});
    // A value that stays the same is reset as well, which ends a pulse left from an earlier call.
    if (pulses) SetPulse(panel, {"text_value", PARTS[i]}, after[i] != before[i]);
  }
}

void SetPulse(MenuSprite& panel, const PartAddress& text, bool pulses) {
  // Both can be read on the light ground, on which a value that rests is dark.
  const Color RED(255, 64, 64), AMBER(232, 140, 0), INK(20, 35, 63);
  constexpr int32_t SWING = 8;
  // The swing has no end of its own, so a running one is stopped before the resting colour is set;
  // otherwise it would go on changing it.
  panel.CancelMoveColor(text);
  panel.SetColor(pulses ? RED : INK, text);
  if (pulses) panel.MoveColor(AMBER, {SWING, Interpolation::Mode::InOutSine, Interpolation::LoopType::PingPong}, text);
}

}  // namespace Orvane
