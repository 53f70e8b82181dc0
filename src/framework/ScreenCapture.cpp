/*
 * Reads a camera's rendered frames back into an RGB texture and writes it, or a block of it, as
 * PNG. Capture attaches the component to the camera's object and prepares the texture; HandleImage
 * then refills that one texture for each frame it is given and switches the component off when the
 * wanted count is reached. With more than one frame wanted, each is saved as it arrives, because
 * the next overwrites it; a single frame waits for the caller to call Save.
 */
#include "framework/ScreenCapture.h"

#include "engine/DateTime.h"
#include "engine/Texture.h"
#include "engine/World.h"
#include "graphics/Camera.h"
#include "player/File.h"

namespace Orvane {

using engine::Texture2D;

DEFINE_CLASS(ScreenCapture, engine::ImageEffect, "ScreenCapture")

namespace {

/// Encoders of films and pictures want even sides.
constexpr int32_t Even(int32_t size) { return size & ~1; }

/// The block at (x, y); what lies outside the picture stays clear.
std::shared_ptr<Texture2D> CopyBlock(const Texture2D& from, int32_t x, int32_t y, int32_t width, int32_t height) {
  // The block has at least one pixel each way, so a width or height of 0 still gives a valid
  // texture.
  auto block = std::make_shared<Texture2D>(std::max(width, 1), std::max(height, 1), from.format());
  const int32_t bytes = from.bytesPerPixel();
  // Columns are clipped to the picture. With x = -2, a block width of 4 and a picture width of 10,
  // left is 0 and right is 2, so picture columns 0 and 1 land in block columns 2 and 3.
  const int32_t left = std::max(x, 0), right = std::min(x + block->width(), from.width());
  for (int32_t row = std::max(y, 0); left < right && row < std::min(y + block->height(), from.height()); row++)
    std::copy_n(from.bytes().begin() + (row * from.width() + left) * bytes, (right - left) * bytes,
                block->bytes().begin() + ((row - y) * block->width() + left - x) * bytes);
  block->Apply();
  return block;
}

int32_t WidthOf(const std::shared_ptr<Texture2D>& texture) { return texture ? texture->width() : 0; }
int32_t HeightOf(const std::shared_ptr<Texture2D>& texture) { return texture ? texture->height() : 0; }

}  // namespace

// The camera must be set before MakeTexture, which returns without a texture when it has none.
ScreenCapture* ScreenCapture::Capture(engine::Camera* targetCamera, int32_t targetCaptureFrame) {
  auto* capture = targetCamera->sceneObject()->AddComponent<ScreenCapture>();
  capture->SetTargetCamera(targetCamera);
  capture->SetTargetCaptureFrame(targetCaptureFrame);
  capture->MakeTexture();
  return capture;
}

ScreenCapture* ScreenCapture::Capture(Camera* targetCamera, int32_t targetCaptureFrame) {
  return Capture(targetCamera->GetEngineCamera(), targetCaptureFrame);
}

void ScreenCapture::MakeTexture() {
  if (!f_targetCamera) return;
  // An odd size loses one pixel, 1081 becoming 1080, and the floor of 2 keeps a tiny view from
  // ending at 0.
  f_screenTexture = std::make_shared<Texture2D>(std::max(Even(f_targetCamera->pixelWidth()), 2),
                                                std::max(Even(f_targetCamera->pixelHeight()), 2), engine::TextureFormat::RGB24);
  f_captureSaved = false;
  f_captureCount = 0;
}

void ScreenCapture::HandleImage(const std::shared_ptr<engine::RenderTexture>& source,
                                const std::shared_ptr<engine::RenderTexture>&) {
  if (!f_screenTexture) MakeTexture();
  if (f_screenTexture) {
    const auto before = engine::RenderTexture::active();
    // ReadPixels takes its pixels from the active target, so the source is made active for the
    // read and the former one is put back afterwards.
    engine::RenderTexture::SetActive(source);
    f_screenTexture->ReadPixels(
        {0, 0, static_cast<float>(f_screenTexture->width()), static_cast<float>(f_screenTexture->height())}, 0, 0);
    f_screenTexture->Apply();
    engine::RenderTexture::SetActive(before);
    f_captured = true;
  }
  f_captureCount++;
  if (f_targetCaptureFrame > 1) {
    engine::Clock& clock = engine::World::Current().clock();
    const auto now = engine::DateTime(clock.utcTicks()) + engine::TimeSpan::FromSeconds(clock.source().UtcOffsetSeconds());
    // The time goes down to the minute only, so the frame count keeps names apart within it:
    // "0314_1530_1", then "0314_1530_2".
    Save(now.ToText("MMdd_HHmm") + "_" + std::to_string(f_captureCount));
  }
  if (f_captureCount >= f_targetCaptureFrame) SetEnabled(false);
}

int32_t ScreenCapture::GetTextureWidth() const { return WidthOf(f_screenTexture); }
int32_t ScreenCapture::GetTextureHeight() const { return HeightOf(f_screenTexture); }
int32_t ScreenCapture::GetSavedTextureWidth() const { return WidthOf(f_savedTexture); }
int32_t ScreenCapture::GetSavedTextureHeight() const { return HeightOf(f_savedTexture); }

void ScreenCapture::Save(const std::string& imageName, int32_t startX, int32_t startY, int32_t width, int32_t height,
                         bool keptTexture) {
  if (!f_screenTexture) return;
  // The sides are cut to even numbers here too: a width of 101 saves 100 columns.
  f_savedTexture = CopyBlock(*f_screenTexture, startX, startY, Even(width), Even(height));
  f_fileImageName = imageName;
  File::Write(imageName + ".png", CAPTURE_DIRECTORY_PATH, f_savedTexture->EncodeToPng());
  if (!keptTexture) f_savedTexture = nullptr;
  f_captureSaved = true;
}

void ScreenCapture::Save(const std::string& imageName) { Save(imageName, 0, 0, GetTextureWidth(), GetTextureHeight(), false); }

std::vector<uint8_t> ScreenCapture::TextureToBuffer() const {
  return f_screenTexture ? f_screenTexture->EncodeToPng() : std::vector<uint8_t>();
}

// Names the file of the latest Save, as the image name is stored there.
std::string ScreenCapture::GetFilePath() const {
  return File::GetCurrentDirectory() + CAPTURE_DIRECTORY_PATH + f_fileImageName + ".png";
}

void ScreenCapture::Exit() { scene().Destroy(this); }

void ScreenCapture::HandleDestroy() {
  if (f_screenTexture) f_screenTexture->Destroy();
}

}  // namespace Orvane
