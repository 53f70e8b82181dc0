#pragma once

#include "match/gimmicks/GimmickObject.h"

namespace Orvane {

class ItemGimmickGuide;

/// Lies on the pitch until ball or character touch it in play: then whoever is acting has it.
class ItemGimmick : public GimmickObject {
 public:
  using GimmickObject::GimmickObject;

  /// As which kind it is counted when the player's side has it; `Num` for those that nobody counts.
  static Define::GameItem ToGameItem(Define::GimmickSkill skill);
  static std::string GetIconTextureFileName(int32_t itemID);
  /// What one is worth to an event. It can name two.
  static bool IsAvailableEventBonus(const GimmickInfo& item, int32_t eventID);
  static int32_t GetEventBonusValue(const GimmickInfo& item, int32_t eventID, Define::ItemBonusType itemBonusType);

  void Show() override;
  void Hide() override;

  void OnAwake() override;
  void OnReady() override;
  void OnKilling() override;
  void OnUpdatePosition() override;
  void OnUpdateBeforeRender() override;
  void OnHitBall(Ball&, const Contact&) override { ApplyItemEffect(); }
  void OnHitCharacter(Character&, const Contact&) override { ApplyItemEffect(); }

 protected:
  /// Null when it cannot be had: after tactics nobody acts.
  Character* GetItemGetCharacter() const;
  /// Nothing touches it any more.
  void Vanish();

 private:
  virtual void ApplyItemEffect();

  /// Some have none.
  engine::Ref<ItemGimmickGuide> f_itemGimmickGuide;
};

/// Is worth points in matches that are about them. All kinds look alike.
class PointItemGimmick final : public ItemGimmick {
 public:
  using ItemGimmick::ItemGimmick;

  void OnAwake() override;

 private:
  int32_t GetFigureID() const override { return 240010401; }
  void ApplyItemEffect() override;
};

}  // namespace Orvane
