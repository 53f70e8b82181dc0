#pragma once

#include "framework/GameTypes.h"
#include "player/CharacterEntity.h"
#include "ui/Menu.h"

namespace Orvane {

/// A figure of the match as a small card: who it is, and what GP and TP it has left. Losses flash and drain, gains fill up.
/// Wherever its owner puts it before its layout is there, it stands once that has come.
class CharacterCard final : public Menu {
 public:
  enum class Button : int32_t { Member, Detail, Num };
  enum class StatusType : int32_t { GP, TP, Num };

  /// Colours of the gauges, by pool: what was there, and what has come.
  static const engine::EnumArray<StatusType, Color> GAUGE_COLORS, GAUGE_BACK_COLORS;
  static const Color GAUGE_DAMAGE_COLOR, GAUGE_RECOVERY_COLOR;

  CharacterCard(std::shared_ptr<CharacterEntity> characterEntity, GameTeam team)
      : f_characterEntity(std::move(characterEntity)), f_team(team) {}

  const std::shared_ptr<CharacterEntity>& GetCharacterEntity() const { return f_characterEntity; }
  void ChangeCharacter(std::shared_ptr<CharacterEntity> characterEntity);
  void ShowCaptain();

  // Place
  void Hook(engine::SceneObject* hookObject);
  engine::SceneObject* GetHookObject() const { return f_hookObject; }
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);
  void EnableRaycastTarget() { SetRaycastTarget(true); }
  void DisableRaycastTarget() { SetRaycastTarget(false); }
  engine::Vector3 GetTransformPosition() const;

  // Numbers or gauges
  void ShowParamNumber() { SetParamNumberShown(true); }
  void HideParamNumber() { SetParamNumberShown(false); }
  void ShowParamGauge() { SetParamGaugeShown(true); }
  void HideParamGauge() { SetParamGaugeShown(false); }

  // Buttons
  using Menu::EnableButton;
  using Menu::DisableButton;
  void EnableButton(Button button) { SetButtonEnabled(button, true); }
  void DisableButton(Button button) { SetButtonEnabled(button, false); }
  void EnableButtons();
  void DisableButtons();
  bool IsButtonEnabled(Button button) const { return f_buttonEnabled[button]; }
  bool IsDecidedAnimating(Button button) const;

  // Status. Moved: the player sees it change.
  void UpdateGP(bool sliderMoved) { UpdateParam(StatusType::GP, sliderMoved); }
  void UpdateTP(bool sliderMoved) { UpdateParam(StatusType::TP, sliderMoved); }
  void UpdateParam(StatusType type, bool sliderMoved);
  void UpdateMaxValue(StatusType type);
  void InitStatus();
  /// Shows the next condition that lies on the character.
  void ChangeStatusCondition();
  static Color GetTextColorOfNumberValue(int32_t value, int32_t maxValue);

  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  enum class ColorStep : int32_t { None, White, Red };
  struct StatusInfo {
    int32_t currentValue = 0, maxValue = 0;
    bool gaugeMoved = true, numberMoved = true;
    /// A tick's share of the bar and of the number.
    float addGaugeValue = 0, addNumberValue = 0;
    float numberValue = 0;
    ColorStep colorStep = ColorStep::None;
    bool gain = false;
  };

  void SetRaycastTarget(bool enabled);
  void SetParamNumberShown(bool shown);
  void SetParamGaugeShown(bool shown);
  void SetButtonEnabled(Button button, bool enabled);
  void ShowCharacter();
  void MoveLoss(StatusType type, StatusInfo& info);
  void MoveGain(StatusType type, StatusInfo& info);
  void MoveNumber(StatusType type, StatusInfo& info);
  void ShowNumber(StatusType type, int32_t value, int32_t maxValue);

  std::shared_ptr<CharacterEntity> f_characterEntity;
  const GameTeam f_team;
  engine::Ref<MenuSprite> f_sprite, f_kavirEffect;
  engine::EnumArray<StatusType, StatusInfo> f_statusInfos;
  engine::Ref<engine::SceneObject> f_hookObject;
  bool f_showed = true, f_paramNumberShowed = false, f_paramGaugeShowed = true;
  engine::EnumArray<Button, bool> f_buttonEnabled;
  int32_t f_drawPriority = 501;
  bool f_raycastEnabled = true;
  int32_t f_statusConditionIndex = 0;
};

}  // namespace Orvane
