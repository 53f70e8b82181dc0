/*
 * Feeds the settings of a hole to its shader. Callers and the two tweens write the same public
 * settings; HandleLate compares them with f_sent, the values last written, and passes on what
 * differs. HandleEnable chooses the material and sets f_forceUpdated, which makes the next
 * HandleLate with a material write everything.
 */
#include "ui/UIPinHole.h"

#include "engine/Enum.h"
#include "engine/Material.h"

namespace Orvane {

// The argument only selects the overload. The numbers must match those of the enum.
std::span<const engine::EnumName> NamesOf(PinHoleShapeType) {
  static constexpr engine::EnumName NAMES[] = {{"Circle", 0}, {"Square", 1}, {"Texture", 2}};
  return NAMES;
}

DEFINE_CLASS(UIPinHole, UITexture, "UIPinHole", FIELD(UIPinHole, shapeType), FIELD(UIPinHole, holeSize), FIELD(UIPinHole, blurThick),
             FIELD(UIPinHole, holePosition), FIELD(UIPinHole, maskTexture), FIELD(UIPinHole, maskSize), FIELD(UIPinHole, squareSize),
             FIELD(UIPinHole, holeLineShowed), FIELD(UIPinHole, holeLineSize), FIELD(UIPinHole, holeLineColor),
             FIELD(UIPinHole, holeLineAA))

void UIPinHole::MoveHoleSize(float size, const MoveTiming& timing) {
  // When Move declines, the value is set at once; otherwise HandleLate carries it there. A single
  // number travels in x.
  if (!f_holeSizeTween.Move({holeSize, 0, 0}, {size, 0, 0}, timing)) holeSize = size;
}
void UIPinHole::MoveHolePosition(const engine::Vector2& position, const MoveTiming& timing) {
  if (!f_holePositionTween.Move(holePosition, position, timing)) holePosition = position;
}

void UIPinHole::HandleAwake() {
  Attach(*this);
  // A copy of another curtain must not share its hole.
  GetMaterial();
}

void UIPinHole::HandleEnable() {
  const auto shader = engine::Shader::Find("Custom/Pin Hole Mask");
  if (shader == nullptr) return SetEnabled(false);
  // Without support there is no material, and HandleLate stops before it writes. A material that
  // already has this shader is kept, any other is replaced.
  if (!shader->isSupported) material = nullptr;
  else if (material == nullptr || material->shader() != shader) material = std::make_shared<engine::Material>(shader);
  // A new material knows none of the settings, yet f_sent may equal them, so the comparison alone
  // would skip them.
  f_forceUpdated = true;
}

void UIPinHole::HandleLate() {
  // A pause holds only the tweens; settings changed meanwhile are still sent.
  if (!f_paused) {
    if (f_holeSizeTween.Update()) holeSize = f_holeSizeTween.GetProgress().x;
    if (f_holePositionTween.Update()) holePosition = {f_holePositionTween.GetProgress().x, f_holePositionTween.GetProgress().y};
  }
  // Leaving here keeps f_forceUpdated set, so the full write waits for a material.
  if (material == nullptr) return;
  // The member pointer names the same setting in this object and in f_sent. If holeSize is 0.7 and
  // 0.5 was sent, 0.7 is stored and written; if both are 0.7, nothing happens.
  const auto send = [this](auto PinHole::*setting, auto write) {
    if (!f_forceUpdated && this->*setting == f_sent.*setting) return;
    write(f_sent.*setting = this->*setting);
  };
  const auto number = [this](engine::PropertyId id) { return [this, id](float value) { material->SetFloat(id, value); }; };
  // One vector fills two shader properties; a change in either part writes both.
  const auto pair = [this](engine::PropertyId x, engine::PropertyId y) {
    return [this, x, y](const engine::Vector2& value) { material->SetFloat(x, value.x), material->SetFloat(y, value.y); };
  };
  static const engine::PropertyId SIZE = "_HoleSize", BLUR = "_BlurThick", X = "_HolePosX", Y = "_HolePosY", SQUARE = "_SquareEnable",
                                  MASKED = "_MaskTexEnable", MASK = "_MaskTex", MASK_SIZE = "_MaskSize", WIDTH = "_SquareSizeWidth",
                                  HEIGHT = "_SquareSizeHeight", LINE = "_HoleLineEnable", LINE_SIZE = "_HoleLineSize",
                                  LINE_COLOR = "_HoleLineColor", LINE_AA = "_HoleLineAA";
  send(&PinHole::holeSize, number(SIZE));
  send(&PinHole::blurThick, number(BLUR));
  send(&PinHole::holePosition, pair(X, Y));
  // Square sends 1 and 0, Texture 0 and 1. Circle is what remains when both are 0.
  send(&PinHole::shapeType, [this](ShapeType shape) {
    material->SetFloat(SQUARE, shape == ShapeType::Square);
    material->SetFloat(MASKED, shape == ShapeType::Texture);
  });
  send(&PinHole::maskTexture, [this](const auto& texture) { material->SetTexture(MASK, texture); });
  send(&PinHole::maskSize, number(MASK_SIZE));
  send(&PinHole::squareSize, pair(WIDTH, HEIGHT));
  send(&PinHole::holeLineShowed, number(LINE));
  send(&PinHole::holeLineSize, number(LINE_SIZE));
  send(&PinHole::holeLineColor, [this](const engine::Color& color) { material->SetColor(LINE_COLOR, color); });
  send(&PinHole::holeLineAA, number(LINE_AA));
  f_forceUpdated = false;
}

}  // namespace Orvane
