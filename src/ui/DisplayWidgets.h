#pragma once

#include "engine/Canvas.h"
#include "graphics/TransformableObject.h"
#include "ui/IUIWidget.h"

namespace Orvane {

/// A canvas image whose fill can move, with a material of its own when one is asked for.
class UIImage final : public engine::ImageGraphic {
 public:
  DECLARE_CLASS()

  void SetFillAmount(float value) { fillAmount = value; }
  float GetFillAmount() const { return fillAmount; }
  void MoveFillAmount(float value, const MoveTiming& timing);
  void CancelMoveFillAmount() { f_tweenFillAmount.CancelMove(); }
  bool IsFillAmountMoving() const { return f_tweenFillAmount.IsRunning(); }
  bool IsInCamera() const { return f_cameraIn; }
  void Pause(bool paused) { f_paused = paused; }
  /// Changes to it show on this image alone.
  const std::shared_ptr<engine::Material>& GetMaterial();

  void HandleLate() override;
  void HandleVisible(bool visible) override;

 private:
  Tween f_tweenFillAmount;
  bool f_paused = false;
  bool f_cameraIn = true;
  bool f_materialOwned = false;
};

/// The rectangle takes the size of its text, now and from now on, where the layout has a fitter beside it.
void FitTextArea(const engine::Graphic& text, bool fitted);

class UIText final : public engine::TextGraphic, public IUIWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::Text;

  void EnableTextAreaAutoFitting() { FitTextArea(*this, true); }
  void DisableTextAreaAutoFitting() { FitTextArea(*this, false); }

  WidgetType GetWidgetType() const override { return TYPE; }
  void HandleAwake() override { Attach(*this); }
};

class UITexture : public engine::RawImageGraphic {
 public:
  DECLARE_CLASS()

  const std::shared_ptr<engine::Material>& GetMaterial();
  void HandleVisible(bool visible) override { SetEnabled(visible); }
  void HandleDestroy() override { texture = nullptr; }

 private:
  bool f_materialOwned = false;
};

/// Puts a picture, a second one and up to eleven images of one atlas together in its material.
class UIMultiTexture final : public UITexture {
 public:
  DECLARE_CLASS()
  static constexpr int32_t IMAGE_MAX = 11;

  std::shared_ptr<engine::Texture> rawImage;
  std::array<std::shared_ptr<engine::Image>, IMAGE_MAX> image;

  void HandleLate() override;
};

}  // namespace Orvane
