#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"

#include <bitset>

namespace Orvane {

class Sprite;

/// The flat ring around a character or the ball that shows how far something reaches. It can carry a name on its rim,
/// blink, flash once, take turns with other rings, and be cut open where an opponent stands. Closed, it costs nothing.
class EffectRange final : public Task {
 public:
  using RangeType = EffectRangeType;
  using Vector3 = engine::Vector3;

  void SetRangeType(RangeType rangeType, bool myTeam);
  void SetPositionCenter(const Vector3& position);
  void SetPositionCenterOffset(const Vector3& offset);
  void SetSize(float size);
  float GetSize() const { return f_size; }
  /// 0 or 180 degrees: the side that the camera looks from.
  void SetRotation(float rotationY);
  void Open();
  void Close();
  bool IsOpened() const { return f_opened; }

  void Blink(bool blinked);
  bool IsBlinking() const { return f_blinking; }
  /// An open one shows itself for half a second more, and closes.
  void Flash();
  bool IsFlashing() const { return f_flashing; }
  /// Shown for 30 ticks of every `loopTime`, from `delayTime` on.
  void Switch(bool switched, int32_t loopTime, int32_t delayTime);
  bool IsSwitching() const { return f_switching; }

  /// The player has chosen other colours.
  void ChangeTeamColorSetting(bool activeMoveColor);
  void ChangeOutColorSetting(bool activeOutColor);

  // Degrees around the ring, 0 along +z, rising towards +x.
  void LackRangeCircle(float startAngle, float endAngle, bool partsVisibleChanged);
  bool IsRangeCircleLacked(float angle) const;
  void ResetRangeCircleLacked(bool partsVisibleChanged);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr size_t CIRCLE_PARTS_NUM = 8;
  struct Look;

  const Look& GetLook() const;
  const char* GetSpriteName() const;
  /// Only once it is seen: a match has more than a hundred rings.
  void SetLayout();
  void ShowParts(bool shown);
  void ShowGuideName();
  void UpdateBlink();
  void UpdateFlash();
  void UpdateSwitch();
  int32_t ToSlice(float angle) const;
  void RoundOffEdgeOfCircle();

  engine::Ref<Sprite> f_sprite, f_nameSprite;
  std::bitset<CIRCLE_PARTS_NUM> f_lackeds;
  RangeType f_rangeType = RangeType::None;
  bool f_myTeam = true, f_ringMoveColorEnabled = false, f_ringOutColorEnabled = false;
  bool f_layoutSet = false, f_opened = false, f_animating = false;
  int32_t f_blinkTime = 0, f_flashTime = 0, f_switchTime = 0, f_switchLoopTime = 0, f_switchDelayTime = 0;
  bool f_blinking = false, f_flashing = false, f_switching = false;
  float f_size = 0, f_rotationY = 0;
};

}  // namespace Orvane
