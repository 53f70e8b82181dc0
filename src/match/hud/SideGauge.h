#pragma once

#include "framework/GameTypes.h"
#include "framework/Tween.h"
#include "ui/Menu.h"

namespace Orvane {

/// A side's flick points, at its edge of the screen. When they are full, its next turn is played with bare fingers.
class SideGauge final : public Menu {
 public:
  enum class ViewMode : int32_t { Gauge, Number };
  static constexpr int32_t BLINK_TIME = 12;

  /// The own side stands on the left, whichever half it plays in.
  explicit SideGauge(Define::TeamMenuDirection direction) : f_direction(direction) {}

  void SetGaugeValue(int32_t value);
  void AddGaugeValue(int32_t addGaugeValue, bool gaugeAnimationPlayed, bool numberEffectPlayed);
  void SetGaugeValueMax(int32_t max) { f_gaugeValueMax = max; }
  int32_t GetGaugeValueMax() const { return f_gaugeValueMax; }
  /// A full gauge is always seen as a gauge.
  void ChangeViewMode(ViewMode viewMode);
  void StartBlink();
  void StopBlink();
  void ShowGuide();
  void HideGuide();
  bool IsGuideShown() const;
  bool IsTouching(const engine::Vector2& point) const;
  engine::Vector3 GetGaugePosition() const;
  using Menu::Open;
  void Open() override;
  void EnableOpen() { f_openEnabled = true; }
  void DisableOpen() { f_openEnabled = false; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override { Show(); }
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  bool IsLeft() const { return f_direction == Define::TeamMenuDirection::Left; }
  bool IsFull() const { return f_gaugeValue == f_gaugeValueMax; }

  const Define::TeamMenuDirection f_direction;
  engine::Ref<MenuSprite> f_sprite;
  ViewMode f_viewMode = ViewMode::Gauge;
  int32_t f_gaugeValue = 0, f_gaugeValueMax = 0;
  Tween f_tween;
  bool f_moving = false, f_blinking = false;
  int32_t f_blinkTime = 0;
  bool f_openEnabled = true;
};

}  // namespace Orvane
