#pragma once

#include "engine/Delegate.h"
#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "graphics/Effect.h"

namespace Orvane {

class ParticleMenuSprite;

/// What a match costs flies from the player's purse to the button that starts it, and bursts there.
class PointConsumptionEffect final : public EffectObject {
 public:
  enum class PointType : int32_t { Stamina, Money, Ticket, TrainingGroundCost };
  using CallbackMethodExit = engine::Delegate<void()>;
  static constexpr int32_t MOVE_POSITION_TIME = 5;
  static constexpr std::string_view DIRECTORY_NAME_ICON_STAMINA = "MenuPrefabs/Effects/effect_common_icon_stamina";
  static constexpr std::string_view DIRECTORY_NAME_ICON_MONEY = "MenuPrefabs/Effects/effect_common_icon_money";
  static constexpr std::string_view DIRECTORY_NAME_ICON_TICKET = "MenuPrefabs/Effects/effect_common_icon_ticket";

  PointConsumptionEffect(PointType pointType, const engine::Vector3& startPosition, const engine::Vector3& endPosition,
                         int32_t renderLayer, CallbackMethodExit callbackMethodExit);
  /// The sound of the burst.
  void SetStartSound(Define::SE startSE) { f_startSE = startSE; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void CreateSprite();
  void Burst();

  std::string_view f_prefabName;
  /// In the place of the layout's own picture.
  std::string f_replaceItemName;
  engine::Vector3 f_position, f_endPosition;
  int32_t f_renderLayer;
  CallbackMethodExit f_callbackMethodExit;
  Define::SE f_startSE = Define::SE::None;
  engine::Ref<ParticleMenuSprite> f_particleMenuSprite;
  bool f_played = false;
};

}  // namespace Orvane
