/*
 * Implements the drawing side of the camera's image effects and registers each class with the
 * fields it exposes. Simple effects only push their settings into the material, after the base
 * class has done its share. The others override the draw step and pass the source through reduced
 * temporary pictures and numbered shader passes before the target is written. Blend, one-shot blur
 * and motion blur also hold a picture from frame to frame, which has to be dropped when it is no
 * longer wanted. Colour correction draws nothing here and only bakes its curves into lookup
 * textures.
 */
#include "graphics/CameraEffects.h"

#include "engine/Drawing.h"
#include "engine/Enum.h"
#include "framework/Mathf.h"
#include "graphics/Quality.h"

namespace Orvane {

using ::operator+;
using engine::PropertyId;
using engine::RenderTexture;
using engine::Vector4;

// The class name is also passed on as a string, so renaming a class changes the name it is
// registered under.
#define EFFECT(Self, ...) DEFINE_CLASS(Self, BaseCameraEffect, #Self, __VA_ARGS__)

EFFECT(MosaicCameraEffect, FIELD(MosaicCameraEffect, size))
EFFECT(OutlineCameraEffect, FIELD(OutlineCameraEffect, size))
EFFECT(RasterScrollCameraEffect, FIELD(RasterScrollCameraEffect, color), FIELD(RasterScrollCameraEffect, frequency),
       FIELD(RasterScrollCameraEffect, power), FIELD(RasterScrollCameraEffect, speed), FIELD(RasterScrollCameraEffect, angle))
EFFECT(MonoToneCameraEffect, FIELD(MonoToneCameraEffect, power), FIELD(MonoToneCameraEffect, blurThick),
       FIELD(MonoToneCameraEffect, holePositionX), FIELD(MonoToneCameraEffect, holePositionY),
       FIELD(MonoToneCameraEffect, reversed), FIELD(MonoToneCameraEffect, holed))
EFFECT(AntialiasingCameraEffect, FIELD(AntialiasingCameraEffect, edgeThresholdMin),
       FIELD(AntialiasingCameraEffect, edgeThreshold), FIELD(AntialiasingCameraEffect, edgeSharpness))
EFFECT(BlendCameraEffect, FIELD(BlendCameraEffect, color), FIELD(BlendCameraEffect, power), FIELD(BlendCameraEffect, resolution))
EFFECT(BlurCameraEffect, FIELD(BlurCameraEffect, blurSize), FIELD(BlurCameraEffect, blurIterations),
       FIELD(BlurCameraEffect, resolution), FIELD(BlurCameraEffect, color))
EFFECT(BloomCameraEffect, FIELD(BloomCameraEffect, threshold), FIELD(BloomCameraEffect, intensity),
       FIELD(BloomCameraEffect, blurSize), FIELD(BloomCameraEffect, blurIterations), FIELD(BloomCameraEffect, resolution))
EFFECT(TiltShiftCameraEffect, FIELD(TiltShiftCameraEffect, mode), FIELD(TiltShiftCameraEffect, quality),
       FIELD(TiltShiftCameraEffect, blurArea), FIELD(TiltShiftCameraEffect, blurSize), FIELD(TiltShiftCameraEffect, downsample))
EFFECT(MotionBlurCameraEffect, FIELD(MotionBlurCameraEffect, blurAmount), FIELD(MotionBlurCameraEffect, extraBlur))
EFFECT(ColorCorrectionCameraEffect, FIELD(ColorCorrectionCameraEffect, useDepthCorrection),
       FIELD(ColorCorrectionCameraEffect, saturation), FIELD(ColorCorrectionCameraEffect, selectiveCc),
       FIELD(ColorCorrectionCameraEffect, selectiveFromColor), FIELD(ColorCorrectionCameraEffect, selectiveToColor),
       FIELD(ColorCorrectionCameraEffect, mode))

namespace {

// These strings have to match the property names in the shaders.
const PropertyId ANGLE("_Angle"), HOLE("_Hole"), HOLE_X("_HolePosX"), HOLE_Y("_HolePosY"), REVERSE("_Reverse"),
    BLEND_TEXTURE("_BlendTex"), PARAMETER("_Parameter"), BLOOM("_Bloom"), BLUR_SIZE("_BlurSize"), BLURRED("_Blurred"),
    ACCUMULATED("_Accumulated"), ACCUMULATE("_AccumOrig");

/// What a width in pixels of the source comes to after it has been halved so many times.
float Halved(float size, BaseCameraEffect::Resolution resolution) {
  // Relies on the numeric value of the enumerator being the number of halvings: a value of 2
  // divides by 4, so a width of 8 becomes 2.
  return size / static_cast<float>(1 << static_cast<int32_t>(resolution));
}

}  // namespace

void RasterScrollCameraEffect::UpdateMaterial() {
  BaseCameraEffect::UpdateMaterial();
  // Degrees become radians here, so 90 is handed over as about 1.571.
  f_material->SetFloat(ANGLE, angle * 3.14159274f / 180);
}

// Smoothing counts only where the target has at most one sample a pixel; without a usable target
// texture the screen's own setting decides. When quality is sparing, `evenSparing` must be set as
// well.
bool AntialiasingCameraEffect::ChangesPicture() const {
  const engine::RenderTexture* target = engine::Usable(GetComponent<engine::Camera>()->targetTexture);
  return (evenSparing || !Quality::IsSparing()) &&
         (target != nullptr ? target : engine::Drawing::Current().screen().get())->antiAliasing <= 1;
}

void MonoToneCameraEffect::UpdateMaterial() {
  BaseCameraEffect::UpdateMaterial();
  f_material->SetFloat(HOLE_X, holePositionX);
  f_material->SetFloat(HOLE_Y, holePositionY);
  // The flags reach the shader as 0 or 1.
  f_material->SetFloat(REVERSE, reversed);
  f_material->SetFloat(HOLE, holed);
}

// Blend

void BlendCameraEffect::ClearCapture() {
  // The material lets go of the picture before it is released, so it never points at one that may
  // be handed out again. The exchange then leaves the member null, so a second call cannot release
  // the same picture twice.
  if (f_material != nullptr) f_material->SetTexture(BLEND_TEXTURE, nullptr);
  RenderTexture::ReleaseTemporary(std::exchange(f_renderTexture, nullptr));
}

void BlendCameraEffect::Draw(const Picture& source, const Picture& target) {
  // Reading the flag also clears it, so one request keeps exactly one frame. `source` is copied
  // before the blend, so on that frame the picture is blended with itself.
  if (std::exchange(f_startCapture, false)) {
    ClearCapture();
    f_renderTexture = Reduced(source, resolution).Keep();
    Copy(source, f_renderTexture);
  }
  f_material->SetTexture(BLEND_TEXTURE, f_renderTexture);
  Copy(source, target, -1);
}

// Blur and bloom: a small copy is blurred across and along, a little wider each time.

void BlurCameraEffect::ResetRenderTexture() { RenderTexture::ReleaseTemporary(std::exchange(f_renderTexture, nullptr)); }

void BlurCameraEffect::Draw(const Picture& source, const Picture& target) {
  enum Pass : int32_t { Tint, Reduce, Across, Along, AcrossOld, AlongOld };
  const bool once = f_mode == Mode::OnceOnly;
  // Once a frame has been kept, later frames only copy it, until `ResetRenderTexture` drops it.
  if (once && f_renderTexture != nullptr) return Copy(f_renderTexture, target);
  if (resolution == Resolution::Full && blurIterations == 0) {
    if (color.a > 0) Copy(source, target, Tint);
    return;
  }
  // Devices with this in their name use the second pair of blur passes.
  const bool old = engine::Drawing::Current().deviceName().find("SGX") != std::string_view::npos;
  Temporary picture = Reduced(source, resolution), half = Reduced(source, resolution);
  Copy(source, picture, resolution == Resolution::Full ? Tint : Reduce);
  for (int32_t i = 0; i < blurIterations; i++) {
    // The width grows by one with each round: a `blurSize` of 4, halved once, gives 2, 3 and 4
    // over three iterations.
    f_material->SetFloat(PARAMETER, Halved(blurSize, resolution) + static_cast<float>(i));
    Copy(picture, half, old ? AcrossOld : Across);
    // Each round ends back in `picture`, so the result is there whatever the number of iterations,
    // even none.
    Copy(half, picture, old ? AlongOld : Along);
  }
  Copy(picture, target);
  // Kept beyond this call, so the effect itself must release it later, through
  // `ResetRenderTexture`.
  if (once) f_renderTexture = picture.Keep();
}

void BloomCameraEffect::Draw(const Picture& source, const Picture& target) {
  enum Pass : int32_t { Combine, Threshold, Across, Along };
  // Width, threshold and intensity share one vector, so all of it is written again whenever the
  // width changes.
  const auto setWidth = [&](float more) {
    f_material->SetVector(PARAMETER, {Halved(blurSize, resolution) + more, 0, threshold, intensity});
  };
  // Needed before the threshold pass, which runs ahead of the loop that sets the vector again.
  setWidth(0);
  Temporary glow = Reduced(source, resolution), half = Reduced(source, resolution);
  Copy(source, glow, Threshold);
  for (int32_t i = 0; i < blurIterations; i++) {
    setWidth(static_cast<float>(i));
    Copy(glow, half, Across);
    Copy(half, glow, Along);
  }
  f_material->SetTexture(BLOOM, *glow);
  Copy(source, target, Combine);
}

// Tilt shift

void TiltShiftCameraEffect::UpdateMaterial() {
  BaseCameraEffect::UpdateMaterial();
  // A negative size counts as 0.
  f_material->SetFloat(BLUR_SIZE, Mathf::Max(0, blurSize));
}

void TiltShiftCameraEffect::Draw(const Picture& source, const Picture& target) {
  constexpr int32_t COMBINE = 8;
  // Passes come in pairs for each quality, the second for the aperture mode: `High` with
  // `ApertureMode` is 3 * 2 + 1 = 7, the last before `COMBINE`.
  const int32_t pass = +quality * 2 + (mode == TiltShiftMode::ApertureMode);
  if (downsample < 1) return Copy(source, target, pass);
  // Each step halves both sides: with a `downsample` of 2, 1920 by 1080 becomes 480 by 270.
  const Temporary blurred(source->width() >> downsample, source->height() >> downsample, source->format);
  Copy(source, blurred, pass);
  f_material->SetTexture(BLURRED, *blurred);
  Copy(source, target, COMBINE);
}

// Motion blur

void MotionBlurCameraEffect::HandleDisable() {
  BaseCameraEffect::HandleDisable();
  // Dropped so that the effect starts with a fresh picture when it is enabled again, not with an
  // old trail.
  f_accumTexture = nullptr;
}

void MotionBlurCameraEffect::Draw(const Picture& source, const Picture& target) {
  // A change of size starts the trail over. The new picture is filled with the current frame, so
  // the first mix never reads undefined contents.
  if (f_accumTexture == nullptr || f_accumTexture->width() != source->width() || f_accumTexture->height() != source->height()) {
    f_accumTexture = std::make_shared<RenderTexture>(source->width(), source->height(), 0);
    Copy(source, f_accumTexture);
  }
  if (extraBlur) {
    // Shrinking the trail to a quarter of each side and stretching it back is what blurs it.
    const Temporary small(source->width() / 4, source->height() / 4, source->format);
    Copy(f_accumTexture, small);
    Copy(small, f_accumTexture);
  }
  // Passing the field through its own setter limits values that were assigned directly to at most
  // 0.92.
  SetVolume(blurAmount);
  f_material->SetTexture(ACCUMULATED, f_accumTexture);
  // The remainder goes to the new frame: 0.8 gives 0.2.
  f_material->SetFloat(ACCUMULATE, 1 - blurAmount);
  // The mix needs a picture of its own, because the material reads `f_accumTexture` while drawing
  // and it must not be written at the same time. The result then becomes the trail for the next
  // frame.
  const Temporary mixed = Reduced(source, Resolution::Full);
  Copy(source, mixed, -1);
  Copy(mixed, f_accumTexture);
  Copy(mixed, target);
}

// Colour correction

void ColorCorrectionCameraEffect::UpdateParameters() {
  // If one of the three main curves has no keys, nothing is baked and all lookups stay as they
  // were.
  if (redChannel.keys.empty() || greenChannel.keys.empty() || blueChannel.keys.empty()) return;
  const auto bake = [](Lookup& lookup, int32_t height, std::initializer_list<const Curve*> curves) {
    constexpr int32_t WIDTH = 256;
    // Created on the first bake and written over by later ones, so holders of the texture see the
    // new curves.
    if (lookup == nullptr) lookup = std::make_shared<engine::Texture2D>(WIDTH, height);
    int32_t row = 0;
    for (const Curve* curve : curves) {
      for (int32_t x = 0; x < WIDTH; x++) {
        // Dividing by 255 makes the first pixel sample the curve at 0 and the last at exactly 1.
        // Curves can overshoot between their keys, hence the clamp.
        const float value = std::clamp(curve->Evaluate(static_cast<float>(x) / (WIDTH - 1)), 0.0f, 1.0f);
        lookup->SetPixel(x, row, {value, value, value, 1});
      }
      row++;
    }
    lookup->Apply();
  };
  bake(f_rgbChannelTex, 4, {&redChannel, &greenChannel, &blueChannel});
  bake(f_zCurveTex, 1, {&zCurve});
  bake(f_rgbDepthChannelTex, 4, {&depthRedChannel, &depthGreenChannel, &depthBlueChannel});
}

}  // namespace Orvane
