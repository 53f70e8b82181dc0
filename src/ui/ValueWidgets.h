#pragma once

#include "framework/Color.h"
#include "framework/Tween.h"
#include "ui/IUIWidget.h"

#include <array>

namespace Orvane {

class Sprite;
class UIImage;

/// A number from 0 up, of one image for each digit.
class UINumber final : public engine::Component, public IUIWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::Number;
  using AlignmentType = Orvane::AlignmentType;

  /// Something beside the digits, such as a unit.
  struct Mark {
    enum class Location : int32_t { Fixed, LeftDigit, RightDigit };
    friend std::span<const engine::EnumName> NamesOf(Location);
    static std::span<const engine::Field> Fields();

    engine::Ref<engine::SceneObject> gameObject;
    /// From the digit that it follows.
    engine::Vector3 offsetPosition;
    Location location = Location::Fixed;
  };

  AlignmentType alignmentType = AlignmentType::Right;
  bool zeroPadding = false;
  /// "number_@", or "number_" alike.
  std::string numberImageName;
  /// From the ones on.
  std::vector<engine::Ref<engine::SceneObject>> numberObjects;
  bool showCommas = false;
  /// From the one left of the hundreds on.
  std::vector<engine::Ref<engine::SceneObject>> commaObjects;
  std::vector<Mark> marks;

  /// Takes the places of the digits from the layout. The sprite owns their images.
  void Init(BaseMenuSprite* menuSprite) { InitFor(menuSprite); }
  void Init(Sprite* sprite) { InitFor(sprite); }
  void Init();

  // `updated` false leaves the digits as they are until the next change.
  /// Held between 0 and what the digits can show.
  void SetVolume(int64_t volume, bool updated = true);
  void SetAlignmentType(AlignmentType type, bool updated = true);
  void EnableZeroPadding(bool updated = true) { SetZeroPadding(true, updated); }
  void DisableZeroPadding(bool updated = true) { SetZeroPadding(false, updated); }
  void MoveVolume(int64_t volume, const MoveTiming& timing);
  void CancelMoveVolume() { f_volumeTween.CancelMove(); }
  bool IsVolumeMoving() const { return f_volumeTween.IsRunning(); }
  /// Digits at random, new ones in every frame, after a delay in frames. -1: as many as the number has. The number itself
  /// stays, and shows again when it is set.
  void PlayDrumRoll(int32_t digits, int32_t delayTime);
  void StopDrumRoll();
  bool IsDrumRolling() const { return f_playingDrumRoll; }
  void Pause(bool paused) { f_paused = paused; }

  WidgetType GetWidgetType() const override { return TYPE; }
  void Bind(BaseMenuSprite* menuSprite) override { Init(menuSprite); }
  bool IsError() const override;
  void HandleAwake() override { Attach(*this); }
  /// Its sprite knows the images of a new layout only now.
  void HandleStart() override { UpdateNumber(); }
  void HandleLate() override;

 private:
  template <class Owner>
  void InitFor(Owner* owner);
  void SetZeroPadding(bool padding, bool updated);
  void UpdateNumber();

  int64_t f_volume = 0, f_volumeMax = 0;
  // Where the layout has the digits at both ends, and how far each digit and comma lies to the left of the ones.
  float f_leftPoint = 0, f_rightPoint = 0;
  std::vector<float> f_numberOffsets, f_commaOffsets;
  engine::Delegate<void(uint32_t imageHashCode, int32_t instanceID)> f_setImage;
  std::array<uint32_t, 10> f_numberImageNameHashCodes{};
  bool f_paused = false;
  Tween f_volumeTween;
  int64_t f_startMoveVolume = 0, f_endMoveVolume = 0;
  bool f_playingDrumRoll = false;
  int32_t f_drumRollDigits = 1, f_drumRollTime = 0, f_drumRollDelayTime = 0;
};

std::span<const engine::EnumName> NamesOf(AlignmentType);

/// Shares of a whole, each in its colour, clockwise from the top.
class UIPieChart final : public engine::Component, public IUIWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::PieChart;

  /// A radially filled image that each element copies; never seen itself.
  engine::Ref<UIImage> baseChartElementImage;

  /// Answers its index, or -1 without an image to copy.
  int32_t AddElement(float volume, const Color& color);
  void RemoveElement(int32_t index);
  void RemoveLastElement() { RemoveElement(GetNumOfElements() - 1); }
  void ClearElements();
  int32_t GetNumOfElements() const { return static_cast<int32_t>(f_chartElementInfos.size()); }
  void SetElementColor(int32_t index, const Color& color);
  /// White for an index that it has not.
  Color GetElementColor(int32_t index) const;
  void SetElementVolume(int32_t index, float volume);
  float GetElementVolume(int32_t index) const;

  WidgetType GetWidgetType() const override { return TYPE; }
  void HandleAwake() override { Attach(*this); }

 private:
  struct ChartElementInfo {
    engine::Ref<UIImage> uiImage;
    float volume = 0;
  };

  const ChartElementInfo* Find(int32_t index) const;
  void UpdateChart();

  std::vector<ChartElementInfo> f_chartElementInfos;
};

}  // namespace Orvane
