#pragma once

#include "graphics/BaseCameraEffect.h"

namespace Orvane {

/// Keeps one picture of what its camera shows, for wipes and fades: each time it is switched on it takes the next frame and
/// switches itself off.
class CaptureCameraEffect final : public BaseCameraEffect {
 public:
  DECLARE_CLASS()

  void Capture();
  bool IsCaptured() const { return f_captured; }
  std::shared_ptr<engine::Texture> GetCaptureTexture() const { return f_captureTexture; }
  /// At 1 it takes the next frame.
  void SetVolume(float volume) override;

  void HandleAwake() override;
  void HandleImage(const Picture& source, const Picture& target) override;
  bool repeats() const override { return false; }
  void HandleDestroy() override;

 private:
  bool f_captured = false;
  Picture f_captureTexture;
};

}  // namespace Orvane
