/*
 * Gives the canvas components, their fields and their enumeration values the names they go by, and
 * holds the logic that needs no drawing: which canvas decides the order, how a tint fades, and how
 * a rectangle takes the size of its text. A fade is started once and then advanced step by step; a
 * fitter measures the text beside it and writes the result to the rectangle.
 */
#include "engine/Canvas.h"

#include "engine/Camera.h"
#include "engine/Font.h"
#include "engine/Image.h"
#include "engine/Material.h"

namespace engine {

namespace {
constexpr EnumName IMAGE_TYPES[] = {{"Simple", 0}, {"Sliced", 1}, {"Tiled", 2}, {"Filled", 3}};
constexpr EnumName TEXT_ANCHORS[] = {{"UpperLeft", 0},   {"UpperCenter", 1}, {"UpperRight", 2},
                                     {"MiddleLeft", 3},  {"MiddleCenter", 4}, {"MiddleRight", 5},
                                     {"LowerLeft", 6},   {"LowerCenter", 7}, {"LowerRight", 8}};
// The high byte is the row (1, 2, 4 from the top) and the low byte the column (1, 2, 4 from the
// left): 513 is 2 * 256 + 1, middle row, left. TextMesh::ForceMeshUpdate takes the numbers apart
// this way, so a new value must keep the pattern.
constexpr EnumName TEXT_ALIGNMENTS[] = {{"TopLeft", 257},     {"Top", 258},     {"TopRight", 260},
                                        {"Left", 513},        {"Center", 514},  {"Right", 516},
                                        {"BottomLeft", 1025}, {"Bottom", 1026}, {"BottomRight", 1028}};
constexpr EnumName FITS[] = {{"Unconstrained", 0}, {"MinSize", 1}, {"PreferredSize", 2}};
}  // namespace

// The argument only selects the overload; its value is not used. The spans point to constants and
// stay valid.
std::span<const EnumName> NamesOf(ImageType) { return IMAGE_TYPES; }
std::span<const EnumName> NamesOf(TextAnchor) { return TEXT_ANCHORS; }
std::span<const EnumName> NamesOf(TextAlignment) { return TEXT_ALIGNMENTS; }
std::span<const EnumName> NamesOf(ContentSizeFitter::Fit) { return FITS; }

DEFINE_CLASS(Canvas, Component, "engine.Canvas", FIELD(Canvas, sortingOrder), FIELD(Canvas, overrideSorting),
             FIELD(Canvas, pixelPerfect), FIELD(Canvas, worldCamera))
DEFINE_CLASS(CanvasScaler, Component, "engine.CanvasScaler", FIELD(CanvasScaler, scaleFactor),
             FIELD(CanvasScaler, referencePixelsPerUnit))
DEFINE_CLASS(GraphicRaycaster, Component, "engine.GraphicRaycaster")
DEFINE_CLASS(Graphic, Component, "engine.Graphic", FIELD(Graphic, raycastTarget), FIELD(Graphic, material),
             FIELD_NAMED(Graphic, f_color, "color"))
DEFINE_CLASS(ImageGraphic, Graphic, "engine.Image", FIELD(ImageGraphic, image), FIELD(ImageGraphic, type),
             FIELD(ImageGraphic, preserveAspect), FIELD(ImageGraphic, fillAmount), FIELD(ImageGraphic, fillClockwise),
             FIELD(ImageGraphic, fillOrigin))
DEFINE_CLASS(RawImageGraphic, Graphic, "engine.RawImage", FIELD(RawImageGraphic, texture), FIELD(RawImageGraphic, uvRect))
DEFINE_CLASS(TextGraphic, Graphic, "engine.Text", FIELD(TextGraphic, font), FIELD(TextGraphic, fontSize),
             FIELD(TextGraphic, bold), FIELD(TextGraphic, alignment), FIELD(TextGraphic, lineSpacing),
             FIELD(TextGraphic, wrap), FIELD(TextGraphic, verticalOverflow), FIELD(TextGraphic, richText),
             FIELD_NAMED(TextGraphic, f_text, "text"))
DEFINE_CLASS(TextMesh, Graphic, "engine.TextMesh", FIELD(TextMesh, font), FIELD(TextMesh, fontSize), FIELD(TextMesh, bold),
             FIELD(TextMesh, alignment), FIELD(TextMesh, lineSpacing), FIELD(TextMesh, characterSpacing),
             FIELD(TextMesh, wrap), FIELD(TextMesh, autoSize), FIELD(TextMesh, fontSizeMin), FIELD(TextMesh, fontSizeMax),
             FIELD(TextMesh, cornerColors), FIELD(TextMesh, useCornerColors), FIELD_NAMED(TextMesh, f_text, "text"))
DEFINE_CLASS(Mask, Component, "engine.Mask", FIELD(Mask, showMaskGraphic))
DEFINE_CLASS(ContentSizeFitter, Component, "engine.ContentSizeFitter", FIELD(ContentSizeFitter, horizontalFit),
             FIELD(ContentSizeFitter, verticalFit))

const Canvas* Canvas::sorting() const {
  const Canvas* canvas = this;
  // Each search starts at the parent object, so a canvas cannot find itself again. If no canvas on
  // the way overrides, the topmost one is the result, so it is never null but may have
  // overrideSorting off.
  while (!canvas->overrideSorting) {
    const SceneObject* parent = canvas->sceneObject()->parent();
    const Canvas* above = parent != nullptr ? parent->GetComponentInParent<Canvas>() : nullptr;
    if (above == nullptr) break;
    canvas = above;
  }
  return canvas;
}

void Graphic::CrossFadeColor(const Color& target, float seconds) {
  // Starts from the tint shown now, so a fade that interrupts another does not jump.
  f_fadeFrom = f_tint;
  f_fadeTo = target;
  f_fadeTime = f_fadeLeft = seconds;
  if (seconds <= 0) SetTint(f_fadeTo);
}

void Graphic::AdvanceFade(float seconds) {
  if (f_fadeLeft <= 0) return;
  f_fadeLeft -= seconds;
  // After 0.5 of 2 seconds, 1.5 are left and the share is 1 - 1.5 / 2 = 0.25. The last step
  // assigns the target itself, so no rounding remains. The division is sound because time left
  // implies a fade time above 0.
  f_tint = f_fadeLeft <= 0 ? f_fadeTo : Color::Lerp(f_fadeFrom, f_fadeTo, 1 - f_fadeLeft / f_fadeTime);
}

void ContentSizeFitter::Apply() {
  RectTransform* rect = sceneObject()->rectTransform();
  if (rect == nullptr) return;
  // A text that may be as wide as it likes breaks no line.
  const float width = horizontalFit == Fit::Unconstrained ? rect->size().x : 0;
  Vector2 wanted;
  // TextGraphic goes first if both kinds are present. Without either the rectangle stays as it is.
  if (const auto* text = GetComponent<TextGraphic>()) wanted = text->preferredSize(text->wrap ? width : 0);
  else if (const auto* mesh = GetComponent<TextMesh>()) wanted = mesh->preferredSize(mesh->wrap ? width : 0);
  else return;
  // Each call reads the size afresh and changes one side, so the second keeps what the first has
  // set. MinSize and PreferredSize act alike.
  if (verticalFit != Fit::Unconstrained) rect->SetSize({rect->size().x, wanted.y});
  if (horizontalFit != Fit::Unconstrained) rect->SetSize({wanted.x, rect->size().y});
}

}  // namespace engine
