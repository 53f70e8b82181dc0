#pragma once

#include "match/core/ShotPaths.h"
#include "match/play/Arrow.h"

namespace Orvane {

/// A path on the pitch: a trail of dots that a finger can take hold of, and marks for what happens along it.
class ArrowShotLine final : public Task {
 public:
  enum class ColorType : int32_t { None = -1, Shot, Pass, Dribble, Num };

  /// With the guide that tells how to bend the path.
  explicit ArrowShotLine(bool rotateGuideShowed) : f_rotateGuideShowed(rotateGuideShowed) {}

  void SetColorType(ColorType colorType);
  void SetData(const ShotPath::Line& path);
  void Show();
  void Hide();
  bool IsShown() const { return f_showed; }
  void ResetPointScale();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t POINT_NUM = 80;

  void SetShown(bool shown);
  /// The first ones.
  void ShowPoints(int32_t num);

  const bool f_rotateGuideShowed;
  std::array<engine::Ref<Sprite>, POINT_NUM> f_points;
  engine::Ref<Sprite> f_reflectPoint, f_rotateGuide, f_jumpPoint, f_penguinPoint;
  int32_t f_shownPointNum = POINT_NUM;
  bool f_showed = true;
  /// The groups of dots that grow and shrink next.
  int32_t f_pointScaleUpIndex = 0, f_pointScaleDownIndex = 0;
  ColorType f_colorType = ColorType::None;
};

/// Where a script wants the shot to be pulled to: a second knob. It may have a force that takes the place of the shot's own.
class ArrowShotGuide final : public SlingArrow {
 public:
  enum class AnimationType : int32_t { Signal, Satisfy };

  void SetForce(const Vector3& force) { f_force = force; }
  const Vector3& GetForce() const { return f_force; }
  void PlayAnimation(AnimationType animationType);
  void Show() override;
  void Hide() override;

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  void OnLoad() override;
  void OnLoaded() override;
  void OnPulled() override;

 private:
  Vector3 f_force;
};

/// Where a script wants a pass to go. It is never drawn.
class ArrowPassGuide final : public PassArrow {
 public:
  void Use(bool used) { f_used = used; }
  bool CanUse() const { return f_used; }
  using PassArrow::Pull;
  void Pull(float angle, float distance, float maxPowerCorrectionRate);
  void Show() override {}
  void GetAngleAndDistance(float& angle, float& distance) const;
  Vector3 CalcForceMax() const;

  void OnAwake() override;

 private:
  bool f_used = false;
  float f_maxPowerCorrectionRate = 1;
};

}  // namespace Orvane
