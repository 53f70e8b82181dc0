#pragma once

#include "engine/Vector.h"
#include "graphics/Effect.h"

namespace Orvane {

class MenuSprite;

/// Shines around the place of a team over which a figure is held. It ends by itself once it has been closed.
class TeamOverEffect final : public EffectObject {
 public:
  enum : int32_t { PHASE_OPEN = 1, PHASE_WAIT, PHASE_CLOSE };
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_team_over";

  TeamOverEffect(const engine::Vector3& position, int32_t drawPriority) : f_position(position), f_drawPriority(drawPriority) {}
  void Open() { Play(PHASE_OPEN, "open"); }
  void Close() { Play(PHASE_CLOSE, "close"); }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Play(int32_t phase, std::string_view animation);

  engine::Ref<MenuSprite> f_menuSprite;
  const engine::Vector3 f_position;
  const int32_t f_drawPriority;
};

}  // namespace Orvane
