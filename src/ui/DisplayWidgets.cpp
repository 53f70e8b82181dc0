/*
 * Gives the canvas widgets their own materials, a moving fill and a material put together from
 * several pictures. Callers start a move or set the images, and HandleLate carries the result to
 * the graphic on each late pass. Materials begin as shared ones and are copied when GetMaterial is
 * first called.
 */
#include "ui/DisplayWidgets.h"

#include "engine/Image.h"
#include "engine/Material.h"
#include "engine/Numbers.h"

namespace Orvane {

DEFINE_CLASS(UIImage, ImageGraphic, "UIImage")
DEFINE_CLASS(UIText, TextGraphic, "UIText")
DEFINE_CLASS(UITexture, RawImageGraphic, "UITexture")
DEFINE_CLASS(UIMultiTexture, UITexture, "UIMultiTexture", FIELD(UIMultiTexture, rawImage), FIELD(UIMultiTexture, image))

namespace {
// The exchange sets the flag and tells whether it was set before, so the copy is made once and
// later calls return that same copy.
const std::shared_ptr<engine::Material>& OwnMaterial(std::shared_ptr<engine::Material>& material, bool& owned) {
  if (!std::exchange(owned, true) && material != nullptr) material = std::make_shared<engine::Material>(*material);
  return material;
}
}  // namespace

void UIImage::MoveFillAmount(float value, const MoveTiming& timing) {
  if (!f_tweenFillAmount.Move({fillAmount, 0, 0}, {value, 0, 0}, timing)) SetFillAmount(value);
}
const std::shared_ptr<engine::Material>& UIImage::GetMaterial() { return OwnMaterial(material, f_materialOwned); }

// While paused the tween is not updated at all, so the fill stays where it is and goes on from
// there.
void UIImage::HandleLate() {
  if (!f_paused && f_tweenFillAmount.Update()) SetFillAmount(f_tweenFillAmount.GetProgress().x);
}
void UIImage::HandleVisible(bool visible) {
  f_cameraIn = visible;
  SetEnabled(visible);
}

void FitTextArea(const engine::Graphic& text, bool fitted) {
  auto* fitter = text.GetComponent<engine::ContentSizeFitter>();
  if (fitter == nullptr) return;
  fitter->SetEnabled(fitted);
  if (fitted) fitter->Apply();
}

const std::shared_ptr<engine::Material>& UITexture::GetMaterial() { return OwnMaterial(material, f_materialOwned); }

void UIMultiTexture::HandleLate() {
  if (material == nullptr) return;
  // The names are built once, on the first call, and run from _Image00Rect to _Image10Rect.
  static const engine::PropertyId RAW_IMAGE = "_RawImage0Tex", ATLAS = "_ImageTex";
  static const auto RECTS = [] {
    std::array<engine::PropertyId, IMAGE_MAX> ids;
    for (int32_t i = 0; i < IMAGE_MAX; i++) ids[static_cast<size_t>(i)] = engine::FormatText("_Image{0:D2}Rect", i);
    return ids;
  }();
  material->SetTexture(RAW_IMAGE, rawImage);
  // The first image that is set supplies the atlas for all, so the images have to come from one
  // texture.
  const auto first = std::ranges::find_if(image, [](const auto& i) { return i != nullptr; });
  if (first == image.end()) return;
  material->SetTexture(ATLAS, (*first)->texture);
  for (size_t i = 0; i < image.size(); i++)
    material->SetVector(RECTS[i], image[i] != nullptr ? image[i]->outerUV() : engine::Vector4());
}

}  // namespace Orvane
