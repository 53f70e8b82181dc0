#pragma once

#include "ui/DisplayWidgets.h"

namespace Orvane {

/// The hole in a curtain, in the units of its shader.
struct PinHole {
  PinHoleShapeType shapeType = PinHoleShapeType::Circle;
  float holeSize = 1;
  float blurThick = 0;
  engine::Vector2 holePosition;
  /// Gives the hole the shape of a texture.
  std::shared_ptr<engine::Texture> maskTexture;
  float maskSize = 1;
  engine::Vector2 squareSize;
  bool holeLineShowed = false;
  float holeLineSize = 0;
  engine::Color holeLineColor;
  float holeLineAA = 0;
};

/// A curtain over the screen with a hole that shows one spot.
class UIPinHole final : public UITexture, public IUIWidget, public PinHole {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::PinHole;
  using ShapeType = PinHoleShapeType;

  void MoveHoleSize(float size, const MoveTiming& timing);
  void CancelMoveHoleSize() { f_holeSizeTween.CancelMove(); }
  bool IsHoleSizeMoving() const { return f_holeSizeTween.IsRunning(); }
  void MoveHolePosition(const engine::Vector2& position, const MoveTiming& timing);
  void CancelMoveHolePosition() { f_holePositionTween.CancelMove(); }
  bool IsHolePositionMoving() const { return f_holePositionTween.IsRunning(); }
  /// Moves stand still; what is set still shows.
  void Pause(bool paused) { f_paused = paused; }

  WidgetType GetWidgetType() const override { return TYPE; }
  /// Its object keeps the name that animations know.
  void SetName(std::string_view name) override { f_name = name; }

  void HandleAwake() override;
  void HandleEnable() override;
  void HandleDisable() override { material = nullptr; }
  void HandleLate() override;

 private:
  /// What the material has been told.
  PinHole f_sent;
  bool f_forceUpdated = true;
  bool f_paused = false;
  Tween f_holeSizeTween, f_holePositionTween;
};

std::span<const engine::EnumName> NamesOf(PinHoleShapeType);

}  // namespace Orvane
