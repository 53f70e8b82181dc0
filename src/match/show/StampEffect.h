#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "graphics/Effect.h"

#include <string>

namespace Orvane {

class MenuSprite;

/// A stamp in a speech balloon: it opens, stays for a while and closes.
class StampEffect final : public EffectObject {
 public:
  /// At the upper or the lower edge of the screen: the other looks towards its speaker.
  enum class BalloonType : int32_t { Top, Bottom };

  /// The position is in percents of the way to the edges.
  StampEffect(GameTeam team, int32_t stampID, BalloonType balloonType, const engine::Vector2& position, int32_t delayTime);

  /// One side shows it to the other. A player may have said that the opponent's are not to be seen.
  static void Play(GameTeam team, int32_t stampID, int32_t delayTime);
  /// What the side shows at the moment, or null.
  static StampEffect* Find(GameTeam team);
  /// It has opened: the next one may take its place.
  bool IsAnimatingWait() const;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Build();

  const GameTeam f_team;
  const std::string_view f_prefabName;
  const std::string f_textureName;
  const engine::Vector2 f_position;
  int32_t f_delayTime, f_waitFrame = 0;
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
