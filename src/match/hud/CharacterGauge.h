#pragma once

#include "engine/EnumArray.h"
#include "framework/Task.h"
#include "match/hud/CharacterCard.h"
#include "match/hud/CharacterGaugeTypes.h"

namespace Orvane {

class Character;

/// Pops up over a character when its GP or TP changes: what was lost flashes and drains, what has come fills up. It closes by
/// itself, or waits to be closed.
class CharacterGauge final : public Task {
 public:
  using StatusType = CharacterCard::StatusType;
  using DisplayPosition = GaugeDisplayPosition;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 1, PHASE_ANIMATION = 2, PHASE_CLOSE = 3, PHASE_CLOSE_WAIT = 4;

  explicit CharacterGauge(const Character& character) : f_character(&character) {}

  /// GP and TP opened in one tick move together.
  void Open(StatusType type, int32_t beforeValue, int32_t afterValue, DisplayPosition displayPosition, bool autoClose);
  /// Thirtieths of a second.
  void Close(int32_t delayTime);
  void QuickClose();
  void SetScale(float scale);
  bool IsAnimating() const { return GetPhase() == PHASE_ANIMATION; }
  bool IsCloseWait() const { return GetPhase() == PHASE_CLOSE_WAIT; }
  bool IsNotClose() const;

  void OnAwake() override { SetName("CharacterGauge"); }
  void OnUpdate() override;

 private:
  struct StatusInfo {
    bool animationEnabled = false, gaugeMoved = true, autoClosed = true;
    bool gain = false;
    /// How much the bar gains in a tick.
    float addGaugeValue = 0;
    /// How many of its colours have begun.
    int32_t colorStep = 0;
  };

  void Load();
  void Animate();
  void UpdateClose();
  void MoveGauge(StatusType type, StatusInfo& info);
  void SetPlace(DisplayPosition displayPosition);
  void Follow();
  void MoveAlpha(StatusType type, float alpha, int32_t delayTime);

  const engine::Ref<const Character> f_character;
  engine::Ref<MenuSprite> f_menuSprite;
  engine::EnumArray<StatusType, StatusInfo> f_statusInfos;
  DisplayPosition f_displayPosition = DisplayPosition::CharacterCenter;
  int32_t f_closeDelayTime = 0;
};

}  // namespace Orvane
