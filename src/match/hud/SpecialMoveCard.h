#pragma once

#include "player/CharacterEntity.h"
#include "ui/Menu.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

/// One special move of a character as a card to touch: its name and kind, what it costs, how strong it is. A plain action
/// and an empty slot look alike. Whatever is set before its layout is there holds once it has come.
class SpecialMoveCardBase : public Menu {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;
  using SpecialMovePtr = std::shared_ptr<SpecialMove>;
  using CharacterPtr = std::shared_ptr<CharacterEntity>;
  enum class BGColor : int32_t {
    None = -1, Shoot, Dribble, Block, Keeper, LongShoot, NormalShoot, NormalDribble, NormalBlock, NormalKeeper, Num
  };
  enum class TPColorType : int32_t { Default, Red };
  /// Why a move cannot be used.
  enum class UsedCondition : int32_t { Active, Disable, NotExistsCondition, NotMemberCondition, ShortageGP };

  /// Takes a slot of the character's list.
  SpecialMoveCardBase(CharacterPtr characterEntity, int32_t specialMoveIndex);
  SpecialMoveCardBase(CharacterPtr characterEntity, SpecialMovePtr specialMove);

  // What it shows
  void ChangeSpecialMove(CharacterPtr characterEntity, int32_t specialMoveIndex);
  /// A total power of -1 is worked out.
  virtual void ChangeSpecialMove(CharacterPtr characterEntity, SpecialMovePtr specialMove, int32_t totalPower);
  virtual void ChangeNormal(BGColor bgColor, std::string_view name, int32_t power, bool totalPowerShowed);
  virtual void SetUsedCondition(UsedCondition usedCondition);
  void SetTPColor(TPColorType tpColorType);
  void ShowTPAndPower() { SetTPAndPowerShown(true); }
  void HideTPAndPower() { SetTPAndPowerShown(false); }
  void HideIcons();
  void ShowLimitBreakExpGauge() { SetLimitBreakExpGaugeShown(true); }
  void HideLimitBreakExpGauge() { SetLimitBreakExpGaugeShown(false); }
  void ShowCursor() { SetCursorShown(true); }
  void HideCursor() { SetCursorShown(false); }
  void ShowOverrideEffect() { SetOverrideEffectShown(true); }
  void HideOverrideEffect() { SetOverrideEffectShown(false); }

  // Growth
  void SetLimitBreakExp(int32_t limitBreakExp);
  /// Without a time at once, and without a sound.
  void AddLimitBreakExp(int32_t addLimitBreakExp, int32_t time);
  /// At its end value.
  void CancelMoveLimitBreakExpGauge();
  bool IsLimitBreakExpGaugeMoving() const { return f_gaugeMove.moving; }
  /// The gauge shows beside what was there what would come.
  void StartStrengthenMode();
  void EndStrengthenMode();
  /// What a move costs now and would cost then; a change blinks.
  void SetUpdateTPValue(std::string_view beforeValue, std::string_view afterValue);
  void SetTPValueBefore(std::string_view beforeValue);
  void SetTPValueAfter(std::string_view afterValue);
  void ShowUpdateTPValue();
  void HideUpdateTPValue();

  // Place and touch
  void InvalidateButton(bool invalidated);
  void SetControlMask(uint32_t controlMask);
  void SetDrawPriority(int32_t drawPriority);
  void SetRenderLayer(int32_t renderLayer);
  void Hook(engine::SceneObject* hookGameObject);
  void EnableRaycastTarget() { SetRaycastTarget(true); }
  void DisableRaycastTarget() { SetRaycastTarget(false); }
  void SetButtonStatus(ButtonStatus buttonStatus);
  void SetButtonSound(Define::SE se, ButtonStatus buttonStatus);
  bool IsButtonDecidedEnd();
  bool IsButtonInvalidated() const;
  void ResetButtonEnable();

  const SpecialMovePtr& GetSpecialMove() const { return f_specialMove; }
  const CharacterPtr& GetCharacterEntity() const { return f_characterEntity; }
  engine::SceneObject* GetEffectHookGameObject() const;
  engine::Vector3 GetTransformPosition() const;

  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override { f_buttonDecided = true; }

 protected:
  virtual std::string_view GetMenuPrefab() const = 0;
  /// For a move with a record.
  virtual void SetStatusConditionIcon(const SpecialMove& specialMove) = 0;
  /// Null for an empty slot.
  virtual void SetupCategory(const SpecialMove* specialMove) {}
  virtual void ShowTotalPower() {}
  virtual void HideTotalPower() {}
  virtual void SetTotalPowerText(int32_t power) {}
  /// The picture of the condition that the move inflicts, under names that begin so.
  void ShowStatusCondition(const SpecialMove& specialMove, std::string_view imagePrefix);
  void ShowLevelCap(int32_t limitBreakCount);

  engine::Ref<MenuSprite> f_sprite;
  CharacterPtr f_characterEntity;
  SpecialMovePtr f_specialMove;

 private:
  void ShowUnset();
  void ShowKind(const SpecialMoveInfo& info);
  void SetTPAndPowerShown(bool shown);
  void SetLimitBreakExpGaugeShown(bool shown);
  void ShowGaugeParts(bool shown);
  void SetCursorShown(bool shown);
  void SetOverrideEffectShown(bool shown);
  void SetRaycastTarget(bool enabled);
  void MoveGauge();
  /// The present and the coming values change colour in turn.
  void Blink(bool up);
  void StopBlink();

  struct NormalCard {
    BGColor bgColor = BGColor::None;
    std::string name;
    int32_t power = 0;
    bool totalPowerShowed = true;
  };
  struct GaugeMove {
    int32_t start = 0, end = 0, time = 0, updateTime = 0;
    bool moving = false;
    int32_t soundChannel = -1;
  };
  NormalCard f_normal;
  int32_t f_totalPower = -1;
  bool f_buttonDecided = false, f_showed = true, f_cursorShowed = false, f_limitBreakGaugeShowed = true;
  bool f_overrideEffectShowed = false, f_updateTpValueShowed = false;
  engine::Ref<engine::SceneObject> f_hookGameObject;
  bool f_buttonInvalidated = false, f_raycastTargetEnabled = true;
  uint32_t f_controlMask = 1;
  int32_t f_drawPriority = 501;
  int32_t f_limitBreakCount = 0, f_limitBreakExp = 0;
  GaugeMove f_gaugeMove;
  std::string f_beforeString;
  int32_t f_timerEventID = -1;
  bool f_strengthen = false;
  int32_t f_oldLimitBreakCount = 0, f_oldLimitBreakExp = 0;
};

/// The card of menus and of the footer of a match.
class SpecialMoveCard final : public SpecialMoveCardBase {
 public:
  using SpecialMoveCardBase::SpecialMoveCardBase;

 protected:
  std::string_view GetMenuPrefab() const override { return "MenuPrefabs/Systems/child_special_card"; }
  void SetStatusConditionIcon(const SpecialMove& specialMove) override { ShowStatusCondition(specialMove, "status_icon_"); }
  void SetupCategory(const SpecialMove* specialMove) override;
};

/// The card on which a player of a match chooses a move. An override move shows who takes part.
class GameSpecialMoveCard final : public SpecialMoveCardBase {
 public:
  using SpecialMoveCardBase::SpecialMoveCardBase;
  static constexpr int32_t OVERRIDE_CHARACTER_ICON_MAX = 6;

  using SpecialMoveCardBase::ChangeSpecialMove;
  void ChangeSpecialMove(CharacterPtr characterEntity, SpecialMovePtr specialMove, int32_t totalPower) override;
  void ChangeNormal(BGColor bgColor, std::string_view name, int32_t power, bool totalPowerShowed) override;
  void SetUsedCondition(UsedCondition usedCondition) override;
  void SetupOverrideCharacter();
  void HideOverrideCharacter();
  /// Draws in the order of the bar on which it hangs.
  void Setup();

  void OnAwake() override;

 protected:
  std::string_view GetMenuPrefab() const override { return "MenuPrefabs/Systems/child_special_card_game"; }
  void SetStatusConditionIcon(const SpecialMove& specialMove) override { ShowStatusCondition(specialMove, "status_text_"); }
  void SetupCategory(const SpecialMove* specialMove) override;
  void ShowTotalPower() override;
  void HideTotalPower() override;
  void SetTotalPowerText(int32_t power) override;
};

}  // namespace Orvane
