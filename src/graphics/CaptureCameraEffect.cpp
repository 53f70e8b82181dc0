/*
 * Copies one frame of a camera into a texture borrowed at HandleAwake and held until
 * HandleDestroy. Capture clears the captured flag and enables the effect; the next HandleImage
 * copies, disables it and sets the flag. SetVolume(1) enables it too, but leaves the flag as it
 * was.
 */
#include "graphics/CaptureCameraEffect.h"

#include "engine/Drawing.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::RenderTexture;

DEFINE_CLASS(CaptureCameraEffect, BaseCameraEffect, "CaptureCameraEffect")

void CaptureCameraEffect::HandleAwake() {
  if (const auto* camera = GetComponent<engine::Camera>()) {
    const engine::Rect pixels = camera->pixelRect();
    // Clearing the lowest bit rounds odd sides down to even ones: 1001 becomes 1000.
    f_captureTexture = RenderTexture::GetTemporary(Mathf::RoundToInt(pixels.width) & ~1, Mathf::RoundToInt(pixels.height) & ~1,
                                                   0, engine::RenderTextureFormat::RGB565);
  }
  SetEnabled(false);
}

void CaptureCameraEffect::Capture() {
  f_captured = false;
  SetEnabled(true);
}

void CaptureCameraEffect::SetVolume(float volume) {
  if (volume == 1) SetEnabled(true);
}

void CaptureCameraEffect::HandleImage(const Picture& source, const Picture&) {
  if (f_captureTexture != nullptr) Copy(source, f_captureTexture);
  SetEnabled(false);
  f_captured = true;
}

void CaptureCameraEffect::HandleDestroy() {
  if (f_captureTexture == nullptr) return;
  // Whoever still shows it shows nothing, and not the next borrower's picture.
  f_captureTexture->Destroy();
  RenderTexture::ReleaseTemporary(std::exchange(f_captureTexture, nullptr));
}

}  // namespace Orvane
