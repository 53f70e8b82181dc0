#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Camera.h"

namespace engine {
class Texture2D;
}

namespace Orvane {

class Camera;

/// Copies what a camera shows into a texture, for one or more frames, and saves it or parts of it.
class ScreenCapture : public engine::ImageEffect {
 public:
  DECLARE_CLASS()
  static constexpr const char* CAPTURE_DIRECTORY_PATH = "Documents/";

  /// Further frames than the first are saved by themselves, each under the time at which it was taken.
  static ScreenCapture* Capture(engine::Camera* targetCamera, int32_t targetCaptureFrame = 1);
  static ScreenCapture* Capture(Camera* targetCamera, int32_t targetCaptureFrame = 1);
  void SetTargetCamera(engine::Camera* camera) { f_targetCamera = camera; }
  void SetTargetCaptureFrame(int32_t frames) { f_targetCaptureFrame = frames; }

  void HandleImage(const std::shared_ptr<engine::RenderTexture>& source,
                   const std::shared_ptr<engine::RenderTexture>& target) override;
  void HandleDestroy() override;

  bool IsCaptured() const { return f_captured && f_captureCount >= f_targetCaptureFrame; }
  bool IsSaved() const { return f_captureSaved; }
  const std::shared_ptr<engine::Texture2D>& GetTexture() const { return f_screenTexture; }
  int32_t GetTextureWidth() const;
  int32_t GetTextureHeight() const;

  /// Writes a part of the texture, or all of it, under the name with ".png".
  void Save(const std::string& imageName, int32_t startX, int32_t startY, int32_t width, int32_t height, bool keptTexture);
  void Save(const std::string& imageName);
  /// The part that was saved last, if it was kept.
  const std::shared_ptr<engine::Texture2D>& GetSavedTexture() const { return f_savedTexture; }
  int32_t GetSavedTextureWidth() const;
  int32_t GetSavedTextureHeight() const;
  std::vector<uint8_t> TextureToBuffer() const;
  std::string GetFilePath() const;

  /// Takes the component off its camera.
  void Exit();

 private:
  void MakeTexture();

  engine::Ref<engine::Camera> f_targetCamera;
  std::shared_ptr<engine::Texture2D> f_screenTexture;
  int32_t f_targetCaptureFrame = 1;
  int32_t f_captureCount = 0;
  std::string f_fileImageName;
  bool f_captureSaved = false, f_captured = false;
  std::shared_ptr<engine::Texture2D> f_savedTexture;
};

}  // namespace Orvane
