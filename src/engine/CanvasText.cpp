/*
 * Lays out the two kinds of canvas text, and for TextMesh turns the letters into editable
 * vertices. A style is built from the fields and handed with the text to a layout: a shared one
 * for measuring, the component's own for what is shown. TextMesh also records what its mesh was
 * made from, so that a later comparison can tell whether it is out of date.
 */
#include "engine/Canvas.h"

#include "engine/Font.h"
#include "engine/TextLayout.h"

namespace engine {

namespace {

/// Measures texts that nobody draws yet.
TextLayout& Scratch() {
  // One layout serves all measurements, so a size must be read before the next Update, and two
  // threads must not measure at once.
  static TextLayout layout;
  return layout;
}

}  // namespace

void TextGraphic::SetText(std::string_view text) {
  if (f_text == text) return;
  f_text = text;
  // Runs after f_text is stored, because the fitter measures the stored text.
  if (auto* fitter = GetComponent<ContentSizeFitter>(); fitter != nullptr && fitter->enabled()) fitter->Apply();
}

TextStyle TextGraphic::StyleNow(float width) const {
  return {.font = font,
          .size = static_cast<float>(fontSize),
          .bold = bold,
          .width = width,
          .lineSpacing = lineSpacing,
          .tags = richText};
}

Vector2 TextGraphic::preferredSize(float width) const {
  Scratch().Update(f_text, StyleNow(width));
  return Scratch().size();
}

TextLayout& TextGraphic::Layout() {
  if (f_layout == nullptr) f_layout = std::make_shared<TextLayout>();
  const RectTransform* rect = rectTransform();
  f_layout->Update(f_text, StyleNow(wrap && rect != nullptr ? rect->size().x : 0));
  return *f_layout;
}

void TextMesh::SetText(std::string_view text) {
  if (f_text != text) f_text = text, f_changed = true;
  // The same text may have got another size of letters.
  if (auto* fitter = GetComponent<ContentSizeFitter>(); fitter != nullptr && fitter->enabled()) fitter->Apply();
}

// The size is a parameter because the search for a fitting size tries several. A lineSpacing of 20
// gives a factor of 1.2.
TextStyle TextMesh::StyleNow(float size, float width) const {
  return {.font = font, .size = size, .bold = bold, .width = width, .lineSpacing = 1 + lineSpacing / 100,
          .letterSpacing = characterSpacing / 100};
}

bool TextMesh::havePropertiesChanged() const {
  const RectTransform* rect = rectTransform();
  if (f_changed || f_layout == nullptr || (rect != nullptr && rect->version() != f_rectVersion)) return true;
  if (FitNow() != f_madeFit) return true;
  // With autoSize the size found last time is compared, so fontSize alone does not count; the
  // limits of the search are part of FitNow.
  return f_layout->style() != StyleNow(autoSize ? f_size : fontSize, wrap && rect != nullptr ? rect->size().x : 0);
}

Vector2 TextMesh::preferredSize(float width) const {
  Scratch().Update(f_text, StyleNow(fontSize, width));
  return Scratch().size();
}

void TextMesh::ForceMeshUpdate() {
  const RectTransform* transform = rectTransform();
  const Rect rect = transform != nullptr ? transform->rect() : Rect();
  const float width = wrap ? rect.width : 0;
  if (f_layout == nullptr) f_layout = std::make_shared<TextLayout>();
  f_size = fontSize;
  if (autoSize) {
    // Half units are near enough, and keep the number of tries small.
    float fits = fontSizeMin, fails = fontSizeMax + 0.5f;
    // Halves the range between a size taken to fit and one taken to fail; neither end is tried.
    // From 10 to 72.5 this takes seven tries. If nothing fits, fontSizeMin remains; if everything
    // does, fits ends just above 72 and the minimum below brings it back to 72.
    while (fails - fits > 0.5f) {
      const float middle = (fits + fails) * 0.5f;
      Scratch().Update(f_text, StyleNow(middle, width));
      const Vector2 size = Scratch().size();
      (size.x <= rect.width + 0.01f && size.y <= rect.height + 0.01f ? fits : fails) = middle;
    }
    f_size = std::min(fits, fontSizeMax);
  }
  f_layout->Update(f_text, StyleNow(f_size, width));

  const int32_t across = static_cast<int32_t>(alignment) & 0xFF, down = static_cast<int32_t>(alignment) >> 8;
  // BottomLeft, 1025, has column 1 and row 4, which gives {0, 1}.
  const Vector2 place{across == 1 ? 0 : across == 4 ? 1 : 0.5f, down == 1 ? 0 : down == 4 ? 1 : 0.5f};
  f_characters.clear(), f_vertices.clear(), f_colors.clear();
  Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
  for (const TextLayout::Line& line : f_layout->lines()) {
    const Vector2 offset = f_layout->Offset(line, rect, place);
    for (size_t i = line.first; i < line.end; ++i) {
      const TextLayout::Letter& letter = f_layout->letters()[i];
      const Vector2 pen = letter.pen + offset;
      TextCharacter character;
      // Above 16 bits only the first unit of the surrogate pair is kept: 0x1F600 gives 0xD7C0 +
      // 0x7D = 0xD83D.
      character.unit = letter.character < 0x10000 ? char16_t(letter.character) : char16_t(0xD7C0 + (letter.character >> 10));
      character.visible = letter.visible;
      // An invisible letter has no vertices, and its index is that of the next visible one, so
      // check `visible` before using it.
      character.vertexIndex = static_cast<int32_t>(f_vertices.size());
      character.baseline = pen.y;
      character.line = letter.line;
      character.bottomLeft = pen + Vector2{letter.box.x, letter.box.y};
      character.topRight = pen + Vector2{letter.box.xMax(), letter.box.yMax()};
      f_characters.push_back(character);
      if (!letter.visible) continue;
      const Vector2 a = character.bottomLeft, b = character.topRight;
      f_vertices.insert(f_vertices.end(), {{a.x, a.y}, {a.x, b.y}, {b.x, b.y}, {b.x, a.y}});
      low = {std::min(low.x, a.x), std::min(low.y, a.y)}, high = {std::max(high.x, b.x), std::max(high.y, b.y)};
      // Only tag and corner colours go in here; the text's own colour stays out of the mesh.
      const Color color = letter.colored ? letter.color : Color();
      // Top left, top right, bottom left, bottom right against bottom left, top left, top right, bottom right.
      for (const int corner : {2, 0, 1, 3}) f_colors.push_back(useCornerColors ? color * cornerColors[corner] : color);
    }
  }
  // Without visible letters low and high are still infinite, hence the empty rectangle.
  f_bounds = f_vertices.empty() ? Rect() : Rect{low.x, low.y, high.x - low.x, high.y - low.y};
  f_rectVersion = transform != nullptr ? transform->version() : 0;
  f_madeFit = FitNow();
  // Cleared before OnMeshMade, so that an override may ask for another mesh.
  f_changed = false;
  ++f_vertexVersion;
  OnMeshMade();
}

}  // namespace engine
