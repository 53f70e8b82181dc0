/*
 * Draws a picture whose background, and on request foreground, is blurred by distance from the
 * focus. CheckResources makes the materials, UpdateMaterial hands over the focus and curves, and
 * Draw runs the passes through borrowed textures. The background is finished first; the foreground
 * then reuses the same small textures, so the order of the steps matters. Bright points can be
 * added on top as spots of light.
 */
#include "graphics/DepthOfFieldLegacyCameraEffect.h"

#include "engine/Drawing.h"

namespace Orvane {

using engine::Material;
using engine::PropertyId;
using engine::RenderTextureFormat;
using engine::Vector3;

#define SETTING(name) FIELD(DepthOfFieldLegacyCameraEffect, name)
DEFINE_CLASS(DepthOfFieldLegacyCameraEffect, FocusingCameraEffect, "DepthOfFieldLegacyCameraEffect", SETTING(resolution),
             SETTING(quality), SETTING(simpleTweakMode), SETTING(visualize), SETTING(focalPoint), SETTING(smoothness),
             SETTING(focalZDistance), SETTING(focalZStartCurve), SETTING(focalZEndCurve), SETTING(focalSize),
             SETTING(bluriness), SETTING(maxBlurSpread), SETTING(foregroundBlurExtrude), SETTING(bokeh),
             SETTING(bokehDestination), SETTING(bokehSupport), SETTING(bokehTexture), SETTING(bokehScale),
             SETTING(bokehIntensity), SETTING(bokehThresholdContrast), SETTING(bokehThresholdLuminance),
             SETTING(bokehDownsample))
#undef SETTING

namespace {

const PropertyId TAP_LOW("_TapLow"), TAP_MEDIUM("_TapMedium"), TAP_BACKGROUND("_TapLowBackground"),
    TAP_FOREGROUND("_TapLowForeground"), THRESHOLD("_Threshhold"), CURVES("_CurveParams"), DISTANCES("_Distances"),
    OFFSETS("offsets"), LENS("_Lens"), SPOT_SIZE("_ArScale"), INTENSITY("_Intensity");

// The values are pass numbers handed to Copy, so they must match the order of passes in the
// shader; the gaps are passes not used here.
enum Pass : int32_t {
  Background, ShowForeground, ShowBackground, SoftBehind, Foreground, SoftBefore, Reduce, AddSpots = 8, BrightPoints = 11
};
// Pass numbers of f_dofBlurMaterial, a separate count from Pass above.
enum BlurPass : int32_t { BackgroundLow, ForegroundLow, ForegroundMedium, Combine, BackgroundMedium };

/// Blurs are as wide as on a picture of so many pixels.
constexpr float BASE_SIZE = 512;
constexpr float BOKEH_EXTRA_BLUR = 2;

void CopyThrough(const Material& material, const BaseCameraEffect::Picture& from, const BaseCameraEffect::Picture& to,
                 int32_t pass) {
  engine::Drawing::Current().Copy(from.get(), to.get(), &material, pass);
}

}  // namespace

// Makes missing materials only, so it can be called repeatedly. Without the blur material, depth
// textures or half floats the effect turns itself off; without the bokeh material Draw merely
// leaves out the spots.
bool DepthOfFieldLegacyCameraEffect::CheckResources() {
  const auto& abilities = engine::Drawing::Current().abilities();
  if (f_dofBlurMaterial == nullptr) f_dofBlurMaterial = MakeMaterial("Custom/ImageEffect/DepthOfFieldBlur(Legacy)");
  if (bokeh && f_bokehMaterial == nullptr) f_bokehMaterial = MakeMaterial("Custom/ImageEffect/DepthOfFieldBokeh(Legacy)");
  if (f_dofBlurMaterial != nullptr && abilities.depthTextures && abilities.halfFloat)
    return FocusingCameraEffect::CheckResources();
  SetEnabled(false);
  return false;
}

void DepthOfFieldLegacyCameraEffect::HandleDisable() {
  FocusingCameraEffect::HandleDisable();
  // CheckResources makes both again when they are next needed.
  f_dofBlurMaterial = f_bokehMaterial = nullptr;
}

float DepthOfFieldLegacyCameraEffect::FocalDistance() const {
  const auto& camera = *GetComponent<engine::Camera>();
  // A focus object comes before both settings. With focalPoint 10 and a far plane at 100 the
  // result is 0.1.
  const float distance = objectFocus ? camera.WorldToViewportPoint(objectFocus->position()).z
                                     : simpleTweakMode ? focalPoint : focalZDistance;
  return distance / camera.farClipPlane;
}

void DepthOfFieldLegacyCameraEffect::UpdateMaterial() {
  FocusingCameraEffect::UpdateMaterial();
  const auto& camera = *GetComponent<engine::Camera>();
  smoothness = std::max(smoothness, 0.1f);
  // Writes to the setting itself: once support is missing, bokeh stays off until someone sets it
  // again.
  bokeh &= bokehSupport;
  // A distance of 0.1 and smoothness 0.5 give a curve of 20. The lower bound keeps a focus at or
  // behind the camera from dividing by zero or turning the curve negative.
  const float distance = FocalDistance(), curve = 1 / std::max(distance * smoothness, 1e-6f);
  f_material->SetTexture(DISTANCES, camera.distances);
  f_material->SetVector(CURVES, {simpleTweakMode ? curve : focalZStartCurve, simpleTweakMode ? curve : focalZEndCurve,
                                 focalSize / (camera.farClipPlane - camera.nearClipPlane) * 0.5f, distance});
}

void DepthOfFieldLegacyCameraEffect::Draw(const Picture& source, const Picture& target) {
  // Dividers of the picture's sides for medium and low: 1 and 2 at High, 2 and 2 at Medium, 2 and
  // 4 at Low. At Low, 1920x1080 gives 960x540 and 480x270.
  const int32_t medium = resolution == DofResolution::High ? 1 : 2,
                low = resolution == DofResolution::Medium ? medium : medium * 2;
  const auto make = [&](int32_t divider) {
    return Temporary(source->width() / divider, source->height() / divider, RenderTextureFormat::ARGB32);
  };
  const Temporary sharp = make(1), mediumRez = make(medium), lowRez = make(low), defocus = make(medium);
  // At least 1, so a setting of 0 or less cannot make the divider zero.
  const Temporary bright = make(low * std::max(bokehDownsample, 1));
  const bool spots = bokeh && f_bokehMaterial != nullptr;
  const bool nearSpots = spots && bokehDestination != BokehDestination::Background;

  // From `sharp` to a soft picture of it in `lowRez`.
  const auto soften = [&](int32_t mediumPass, int32_t lowPass, bool withSpots, const engine::Vector4& threshold) {
    // Each call overwrites mediumRez, lowRez and, with spots, bright. What the last call left
    // there must be used before the next.
    Copy(sharp, mediumRez, Reduce);
    Blur(mediumRez, mediumRez, DofBlurriness::Low, mediumPass, maxBlurSpread);
    if (withSpots) {
      f_material->SetVector(THRESHOLD, threshold);
      Copy(mediumRez, bright, BrightPoints);
    }
    Copy(mediumRez, lowRez, Reduce);
    Blur(lowRez, lowRez, bluriness, lowPass, maxBlurSpread * (withSpots ? 2 : 1));
  };

  Copy(source, sharp, SoftBehind);
  soften(BackgroundMedium, BackgroundLow, spots, {bokehThresholdContrast, bokehThresholdLuminance, 0.95f, 0});
  f_dofBlurMaterial->SetTexture(TAP_LOW, *lowRez);
  f_dofBlurMaterial->SetTexture(TAP_MEDIUM, *mediumRez);
  CopyThrough(*f_dofBlurMaterial, lowRez, defocus, Combine);
  // The spots join the blurred background before it is blended with the sharp picture.
  if (spots) AddBokeh(bright, defocus);
  f_material->SetTexture(TAP_BACKGROUND, *defocus);
  const bool nearBlur =
      quality == DofQualitySetting::BackgroundAndForeground && focalPoint > GetComponent<engine::Camera>()->nearClipPlane;
  const int32_t background = visualize ? ShowBackground : Background;
  if (!nearBlur) return Copy(sharp, target, background);

  // `sharp` cannot be read and written in one copy, so the picture with its finished background
  // waits here while `sharp` takes the input for the foreground.
  const Temporary behind = make(1);
  Copy(sharp, behind, background);
  Copy(behind, sharp, SoftBefore);
  soften(ForegroundMedium, ForegroundLow, nearSpots, {bokehThresholdContrast * 0.5f, bokehThresholdLuminance, 0, 0});
  f_material->SetTexture(TAP_FOREGROUND, *lowRez);
  Copy(sharp, target, visualize ? ShowForeground : Foreground);
  if (nearSpots) AddBokeh(bright, target);
}

void DepthOfFieldLegacyCameraEffect::Blur(const Picture& from, const Picture& to, DofBlurriness iterations, int32_t pass,
                                          float spread) {
  // `side` is narrowed by the shape of the picture so that both steps cover equally many pixels:
  // at 1920x1080 and spread 1.75 about 3.7 each way.
  const float up = spread / BASE_SIZE, side = up * static_cast<float>(to->height()) / static_cast<float>(to->width());
  // Every step goes to or from this texture, so `from` and `to` may be the same picture, as they
  // are in Draw.
  const Temporary between(to->width(), to->height(), to->format);
  const auto step = [&](const Picture& a, const Picture& b, float x, float y) {
    f_dofBlurMaterial->SetVector(OFFSETS, {x, y, 0, 0});
    CopyThrough(*f_dofBlurMaterial, a, b, pass);
  };
  // Steps come in pairs that end in `to`: Low stops after two, High after four, VeryHigh after
  // six.
  step(from, between, 0, up);
  step(between, to, side, 0);
  if (iterations == DofBlurriness::Low) return;
  // Along the other two sides of a hexagon.
  step(to, between, side, up);
  step(between, to, side, -up);
  if (iterations == DofBlurriness::High) return;
  step(to, between, 0, up);
  step(between, to, side, 0);
}

void DepthOfFieldLegacyCameraEffect::AddBokeh(const Picture& bright, const Picture& to) {
  const float width = static_cast<float>(bright->width()), height = static_cast<float>(bright->height());
  // With the default settings and a width of 960 this is 2 / 960 + 8.4 / 512, about 0.0185.
  const float size = 2 / width + bokehScale * maxBlurSpread * BOKEH_EXTRA_BLUR / BASE_SIZE;
  f_bokehMaterial->SetTexture(LENS, bokehTexture);
  // The height is stretched by the shape of the picture so that spots are as high as wide: 0.0185
  // becomes about 0.033 at 960x540.
  f_bokehMaterial->SetVector(SPOT_SIZE, {size, size * width / height, 0, 0});
  f_bokehMaterial->SetFloat(INTENSITY, bokehIntensity);
  // The spots are drawn apart first and then added to `to` by the AddSpots pass.
  const Temporary spots(bright->width(), bright->height(), RenderTextureFormat::ARGB32);
  CopyThrough(*f_bokehMaterial, bright, spots, 0);
  Copy(spots, to, AddSpots);
}

}  // namespace Orvane
