#pragma once

#include "graphics/Effect.h"
#include "graphics/TransformableObject.h"
#include "screens/gacha/AcquiredCharacterInfo.h"
#include "ui/Menu.h"

namespace Orvane {

class ParticleMenuSprite;

/// Sparks where coins have paid for a draw, and more of them for several. Other draws have none.
class GachaTapLightEffect final : public EffectObject {
 public:
  GachaTapLightEffect(GachaDrawType drawType, const engine::Vector3& position) : f_drawType(drawType), f_position(position) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  const GachaDrawType f_drawType;
  const engine::Vector3 f_position;
  engine::Ref<ParticleMenuSprite> f_sprite;
};

/// The light in which somebody or something new is shown.
class GachaGetItem final : public Menu {
 public:
  enum class Type : int32_t { Figure, Item };

  using Menu::Open;
  void Open(Type type);
  void SetPosition(const engine::Vector3& position);
  void SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;

 private:
  engine::Ref<MenuSprite> f_halo;
};

}  // namespace Orvane
