#pragma once

#include "framework/Tween.h"
#include "graphics/Effect.h"

#include <functional>

namespace Orvane {

class Character;
class MenuSprite;

/// An item that was picked up pops out of the pitch and flies to whoever has it: to the card, or out over the score board.
class ItemGotEffect final : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_GOT = 0, PHASE_FALL = 1;

  /// The callback comes when it has arrived with the player's own side.
  ItemGotEffect(int32_t itemID, const Vector3& position, Character* character, std::function<void()> onCompleted);

  void OnAwake() override { SetName("ItemGotEffect"); }
  void OnStart() override;
  void OnUpdate() override;

 private:
  /// The card or the board may be on their way.
  Vector3 GetTargetPosition() const;

  const int32_t f_itemID;
  const Vector3 f_position;
  const engine::Ref<Character> f_character;
  const std::function<void()> f_onCompleted;
  engine::Ref<MenuSprite> f_icon;
  Tween f_tween;
};

}  // namespace Orvane
