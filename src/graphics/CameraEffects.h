#pragma once

#include "engine/Animator.h"
#include "framework/Color.h"
#include "graphics/BaseCameraEffect.h"

namespace Orvane {

/// The picture in blocks of `size` pixels.
class MosaicCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  MosaicCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Mosaic", &size) {}

  float size = 0;
};

/// Dark lines of `size` pixels around everything that stands out.
class OutlineCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  OutlineCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Outline", &size) {}

  float size = 0;
};

/// Lines of the picture swing along a wave that moves.
class RasterScrollCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  RasterScrollCameraEffect() : BaseCameraEffect("Custom/ImageEffect/RasterScroll", &power) {}

  engine::Color color;
  float frequency = 1, power = 0.1f, speed = 1;
  /// Which way the wave runs, in degrees.
  float angle = 0;

 protected:
  void UpdateMaterial() override;
};

/// Takes the colours away, but for a hole around one place; or only there.
class MonoToneCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  MonoToneCameraEffect() : BaseCameraEffect("Custom/ImageEffect/MonoTone", &power) {}

  float power = 0, blurThick = 0;
  float holePositionX = 0, holePositionY = 0;
  bool reversed = false, holed = false;

 protected:
  void UpdateMaterial() override;
};

/// Smooths the stairs along edges, where the picture has only one sample a pixel.
class AntialiasingCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  AntialiasingCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Antialiasing/FXAA III", &edgeThreshold) {}

  float edgeThresholdMin = 0.05f, edgeThreshold = 0.2f, edgeSharpness = 4;
  /// Also where pixels are dear, and most cameras go without.
  bool evenSparing = false;

  bool ChangesPicture() const override;
};

/// An earlier frame shows through the present one.
class BlendCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  BlendCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Blend") {}

  engine::Color color;
  /// From 0 to 1.
  float power = 0;
  /// How fine the frame is that is kept.
  Resolution resolution = Resolution::Full;

  void SetVolume(float volume) override { power = std::clamp(volume, 0.0f, 1.0f); }
  /// Keeps the next frame in place of the one before.
  void StartCapture() { f_startCapture = true; }
  void ClearCapture();

  void HandleDestroy() override { ClearCapture(); }

 protected:
  void Draw(const Picture& source, const Picture& target) override;

 private:
  bool f_startCapture = false;
  Picture f_renderTexture;
};

/// Blurs and tints.
class BlurCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  BlurCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Blur", &blurSize) {}

  /// Every frame, or one frame that is then shown instead of all others.
  enum class Mode : int32_t { Normal, OnceOnly };

  float blurSize = 0;
  int32_t blurIterations = 1;
  Resolution resolution = Resolution::Full;
  /// Its alpha is the strength of the tint.
  engine::Color color{1, 1, 1, 0};

  void SetMode(Mode mode) { f_mode = mode; }
  /// The one frame has to be drawn.
  bool repeats() const override { return f_mode == Mode::Normal || f_renderTexture != nullptr; }
  /// The next frame is blurred anew.
  void ResetRenderTexture();
  bool IsNullRenderTexture() const { return f_renderTexture == nullptr; }
  void SetColor(const Color& tint) { color = tint.ToEngineColor(); }
  Color GetColor() const { return Color(color); }

  void HandleDestroy() override { ResetRenderTexture(); }

 protected:
  void Draw(const Picture& source, const Picture& target) override;

 private:
  Mode f_mode = Mode::Normal;
  Picture f_renderTexture;
};

/// Bright places glow.
class BloomCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  BloomCameraEffect() : BaseCameraEffect("Custom/ImageEffect/Bloom", &blurSize) {}

  /// Where brightness begins, and how strongly it glows.
  float threshold = 0.25f, intensity = 0.75f;
  float blurSize = 1;
  int32_t blurIterations = 1;
  Resolution resolution = Resolution::Full;

 protected:
  void Draw(const Picture& source, const Picture& target) override;
};

/// Only a band across the picture, or its middle, stays sharp, as if everything were small.
class TiltShiftCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  TiltShiftCameraEffect() : BaseCameraEffect("Custom/ImageEffect/TiltShift", &blurSize) {}

  enum class TiltShiftMode : int32_t { TiltShiftMode, ApertureMode };
  enum class TiltShiftQuality : int32_t { Preview, Low, Normal, High };

  TiltShiftMode mode = TiltShiftMode::TiltShiftMode;
  TiltShiftQuality quality = TiltShiftQuality::Normal;
  float blurArea = 1, blurSize = 5;
  /// The blurred part is halved so many times.
  int32_t downsample = 0;

 protected:
  void UpdateMaterial() override;
  void Draw(const Picture& source, const Picture& target) override;
};

/// What moves leaves a trail.
class MotionBlurCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  MotionBlurCameraEffect() : BaseCameraEffect("Custom/ImageEffect/MotionBlur") {}

  /// The share of the frames before, up to 0.92.
  float blurAmount = 0.8f;
  /// The trail itself is blurred.
  bool extraBlur = false;

  void SetVolume(float volume) override { blurAmount = std::clamp(volume, 0.0f, 0.92f); }
  /// What was there fades from picture to picture.
  bool repeats() const override { return false; }
  void HandleDisable() override;

 protected:
  void Draw(const Picture& source, const Picture& target) override;

 private:
  Picture f_accumTexture;
};

/// Colour curves for whoever grades pictures. They are baked into textures; the picture itself stays as it is.
class ColorCorrectionCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()
  using Curve = engine::Curve;
  using Lookup = std::shared_ptr<engine::Texture2D>;
  enum class Mode : int32_t { Simple, Advanced };

  /// From 0 to 1, flat at both ends. A curve without keys is missing.
  static inline const Curve DEFAULT_CURVE{{{0, 0, 0, 0}, {1, 1, 0, 0}}};
  Curve redChannel = DEFAULT_CURVE, greenChannel = DEFAULT_CURVE, blueChannel = DEFAULT_CURVE;
  bool useDepthCorrection = false;
  Curve zCurve = DEFAULT_CURVE;
  Curve depthRedChannel = DEFAULT_CURVE, depthGreenChannel = DEFAULT_CURVE, depthBlueChannel = DEFAULT_CURVE;
  float saturation = 1;
  bool selectiveCc = false;
  engine::Color selectiveFromColor, selectiveToColor;
  Mode mode = Mode::Simple;

  /// Bakes the curves, one row for each, red first.
  void UpdateParameters();
  const Lookup& GetRgbChannelTexture() const { return f_rgbChannelTex; }

  void HandleAwake() override {}
  bool ChangesPicture() const override { return false; }

 private:
  Lookup f_rgbChannelTex, f_rgbDepthChannelTex, f_zCurveTex;
};

}  // namespace Orvane
