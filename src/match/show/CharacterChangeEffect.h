/*
 * Plays a single change of characters, with the team and both IDs fixed at construction and the
 * phases running in ascending order.
 */
#pragma once

#include "framework/GameTypes.h"
#include "graphics/Effect.h"

namespace Orvane {

class MenuSprite;

/// A card that turns over: who goes, and who comes on instead.
class CharacterChangeEffect final : public EffectObject {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_OPEN = 1, PHASE_WAIT = 2, PHASE_CLOSE = 3;

  CharacterChangeEffect(GameTeam team, int32_t outgoingID, int32_t incomingID)
      : f_team(team), f_outgoingID(outgoingID), f_incomingID(incomingID) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Load();
  void ShowCharacter(std::string_view side, std::string_view namePart, int32_t characterID);

  const GameTeam f_team;
  const int32_t f_outgoingID, f_incomingID;
  // Null during PHASE_LOAD; the later phases rely on it.
  engine::Ref<MenuSprite> f_card;
};

}  // namespace Orvane
