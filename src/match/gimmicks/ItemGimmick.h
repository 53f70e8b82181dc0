#pragma once

#include "match/gimmicks/GimmickObject.h"

namespace Orvane {

class ItemGimmickGuide;

/// Lies on the pitch until ball or character touch it in play: then whoever is acting has it.
class ItemGimmick final : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  void Show() override;
  void Hide() override;

  void OnAwake() override;
  void OnReady() override;
  void OnKilling() override;
  void OnUpdatePosition() override;
  void OnUpdateBeforeRender() override;
  void OnHitBall(Ball&, const Contact&) override { ApplyItemEffect(); }
  void OnHitCharacter(Character&, const Contact&) override { ApplyItemEffect(); }

 private:
  void ApplyItemEffect();
  void PickUp(Character& character);

  engine::Ref<ItemGimmickGuide> f_itemGimmickGuide;
};

}  // namespace Orvane
