#include "screens/growth/GrowthValues.h"

#include "engine/Numbers.h"
#include "player/CharacterEntity.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

GrowthValues ReadGrowthValues(const CharacterEntity& character) {
  const CharacterParam& total = character.status().totalParam();
  return {total.GP(), total.TP(), total.stepPointKick(), total.stepPointDribble(), total.stepPointBlock(), total.stepPointCatch()};
}

void ShowGrowthValues(MenuSprite& panel, const GrowthValues& before, const GrowthValues& after) {
  constexpr std::string_view PARTS[std::tuple_size_v<GrowthValues>] = {"gp", "tp", "kick", "dribble", "block", "catch"};
  for (size_t i = 0; i < before.size(); ++i) {
    panel.SetText(engine::ToText(before[i]), {"text_value", PARTS[i]});
    panel.SetText(engine::ToText(after[i]), {"text_value_limitbreak", PARTS[i]});
    panel.SetShown(after[i] != before[i], {"change", PARTS[i]});
  }
}

}  // namespace Orvane
