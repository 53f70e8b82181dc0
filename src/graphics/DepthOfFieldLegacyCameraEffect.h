#pragma once

#include "graphics/DepthOfFieldCameraEffect.h"

namespace Orvane {

/// Blurs what lies before and behind the place that the camera is focused on. Comes with cameras of loaded content.
class DepthOfFieldLegacyCameraEffect final : public FocusingCameraEffect {
 public:
  DECLARE_CLASS()
  enum class DofResolution : int32_t { High = 2, Medium, Low };
  enum class DofQualitySetting : int32_t { OnlyBackground = 1, BackgroundAndForeground };
  enum class DofBlurriness : int32_t { Low = 1, High = 2, VeryHigh = 4 };
  /// A bit for each.
  enum class BokehDestination : int32_t { Background = 1, Foreground, BackgroundAndForeground };

  DepthOfFieldLegacyCameraEffect() : FocusingCameraEffect("Custom/ImageEffect/DepthOfField(Legacy)") {}

  DofResolution resolution = DofResolution::Medium;
  DofQualitySetting quality = DofQualitySetting::OnlyBackground;
  /// `focalPoint` and `smoothness` alone tell what is sharp, instead of the distances and curves below them.
  bool simpleTweakMode = true;
  /// Shows what is out of focus in place of the picture.
  bool visualize = false;
  float focalPoint = 1, smoothness = 0.5f;
  float focalZDistance = 0, focalZStartCurve = 1, focalZEndCurve = 1;
  float focalSize = 0;
  DofBlurriness bluriness = DofBlurriness::High;
  float maxBlurSpread = 1.75f;
  /// How far what is near reaches over what lies behind it.
  float foregroundBlurExtrude = 1.15f;

  /// Bright points become spots in the shape of the lens.
  bool bokeh = false;
  BokehDestination bokehDestination = BokehDestination::Background;
  bool bokehSupport = true;
  std::shared_ptr<engine::Texture> bokehTexture;
  float bokehScale = 2.4f, bokehIntensity = 0.15f;
  float bokehThresholdContrast = 0.1f, bokehThresholdLuminance = 0.55f;
  int32_t bokehDownsample = 1;

  bool NeedsDistances() const override { return true; }
  void HandleDisable() override;

 protected:
  bool CheckResources() override;
  void UpdateMaterial() override;
  void Draw(const Picture& source, const Picture& target) override;

 private:
  /// Where the picture is sharp, as a share of the far plane.
  float FocalDistance() const;
  void Blur(const Picture& from, const Picture& to, DofBlurriness iterations, int32_t pass, float spread);
  /// Takes the bright points of `bright` and adds their spots to the picture.
  void AddBokeh(const Picture& bright, const Picture& to);

  std::shared_ptr<engine::Material> f_dofBlurMaterial, f_bokehMaterial;
};

}  // namespace Orvane
