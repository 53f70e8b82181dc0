#pragma once

#include "engine/RectTransform.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

class Camera;
class Font;
class Image;
class Material;
class TextLayout;
class Texture;
struct TextStyle;

enum class CanvasRenderMode : int32_t { ScreenOverlay = 0, ScreenCamera = 1, World = 2 };

/// The root of a layout, in world space. Every camera whose mask holds the object's layer draws it; the camera it names
/// serves the hit tests.
class Canvas final : public Component {
 public:
  DECLARE_CLASS()

  /// Sixteen bits with a sign. Read back as set: bands of 2048 carry the logical layer of a menu.
  int32_t sortingOrder = 0;
  /// Sorted by its own order instead of inside the canvas around it.
  bool overrideSorting = false;
  bool pixelPerfect = false;
  CanvasRenderMode renderMode = CanvasRenderMode::World;
  Ref<Camera> worldCamera;

  /// The canvas whose order counts: itself, or the nearest above while this one does not sort for itself.
  const Canvas* sorting() const;
};

class CanvasScaler final : public Component {
 public:
  DECLARE_CLASS()

  float scaleFactor = 1;
  float referencePixelsPerUnit = 100;
};

/// Lets touches find the graphics of its canvas.
class GraphicRaycaster final : public Component {
 public:
  DECLARE_CLASS()
};

/// Base of everything visible on a canvas.
class Graphic : public Component {
 public:
  DECLARE_CLASS()

  /// Transparent graphics catch touches too.
  bool raycastTarget = true;
  std::shared_ptr<Material> material;

  const Color& color() const { return f_color; }
  virtual void SetColor(const Color& color) { f_color = color; }
  /// Fades a second tint, over unscaled seconds; `color()` stays what it was.
  void CrossFadeColor(const Color& target, float seconds);
  const Color& tint() const { return f_tint; }
  void SetTint(const Color& tint) { f_tint = tint, f_fadeLeft = 0; }
  RectTransform* rectTransform() const { return sceneObject()->rectTransform(); }
  Canvas* canvas() const { return GetComponentAbove(); }
  /// Further rule of a hit: a shaped button refuses touches beside its shape. A point in its own space.
  virtual bool IsHit(Vector2 point) const { return true; }

  /// Called by the canvas once a frame while a fade runs.
  void AdvanceFade(float seconds);

 protected:
  Color f_color;

 private:
  Canvas* GetComponentAbove() const { return sceneObject()->GetComponentInParent<Canvas>(); }

  Color f_tint, f_fadeFrom, f_fadeTo;
  float f_fadeTime = 0, f_fadeLeft = 0;
};

enum class ImageType : int32_t { Simple = 0, Sliced = 1, Tiled = 2, Filled = 3 };
std::span<const EnumName> NamesOf(ImageType);

class ImageGraphic : public Graphic {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Image> image;
  ImageType type = ImageType::Simple;
  bool preserveAspect = false;
  /// How much of a full turn from the top the filled type draws, clockwise or not.
  float fillAmount = 1;
  bool fillClockwise = true;
  int32_t fillOrigin = 2;

};

class RawImageGraphic : public Graphic {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Texture> texture;
  Rect uvRect{0, 0, 1, 1};
};

/// Row by row: upper left 0 to lower right 8.
enum class TextAnchor : int32_t {
  UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight
};

std::span<const EnumName> NamesOf(TextAnchor);

/// For which size the letters of a text are drawn, in pixels a unit. A text that grows or shrinks gets new ones only
/// when it rests, or in large steps.
class LetterScale {
 public:
  float Choose(float wanted) {
    const bool rests = std::abs(wanted - f_wanted) <= wanted * 0.01f;
    f_wanted = wanted;
    if (rests) f_chosen = wanted;
    else if (wanted > f_chosen * 1.25f) f_chosen = f_chosen > 0 ? wanted * 1.6f : wanted;
    return f_chosen;
  }

 private:
  float f_chosen = 0, f_wanted = 0;
};

class TextGraphic : public Graphic {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Font> font;
  int32_t fontSize = 14;
  bool bold = false;
  TextAnchor alignment = TextAnchor::UpperLeft;
  float lineSpacing = 1;
  bool wrap = true;
  /// Text that does not fit is drawn all the same.
  bool verticalOverflow = true;
  /// Reads the tags colour, bold and size.
  bool richText = true;
  /// A line behind the last letter, where the next one goes.
  bool caret = false;

  const std::string& text() const { return f_text; }
  /// A content-size fitter beside it is served at once.
  virtual void SetText(std::string_view text);
  /// With lines that break at `width`; 0 for nowhere.
  Vector2 preferredSize(float width = 0) const;

 protected:
  std::string f_text;

 private:
  friend class SceneDrawer;

  TextStyle StyleNow(float width) const;
  TextLayout& Layout();

  std::shared_ptr<TextLayout> f_layout;
  LetterScale f_letterScale;
};

/// A letter of a laid-out text, for those who move it by hand.
struct TextCharacter {
  /// The 16-bit unit.
  char16_t unit = 0;
  bool visible = false;
  int32_t materialIndex = 0;
  /// The first of its four vertices: bottom left, top left, top right, bottom right.
  int32_t vertexIndex = 0;
  float baseline = 0;
  /// In the text's own space.
  Vector2 bottomLeft, topRight;
  int32_t line = 0;
};

enum class TextAlignment : int32_t {
  TopLeft = 257, Top = 258, TopRight = 260, Left = 513, Center = 514, Right = 516, BottomLeft = 1025, Bottom = 1026,
  BottomRight = 1028
};

std::span<const EnumName> NamesOf(TextAlignment);

/// A text whose letters are a mesh that game code may edit. Tags: color, b, size (number or %), space, voffset, mspace;
/// lengths in em of the size in force at that place.
class TextMesh : public Graphic {
 public:
  DECLARE_CLASS()

  std::shared_ptr<Font> font;
  float fontSize = 36;
  bool bold = false;
  TextAlignment alignment = TextAlignment::TopLeft;
  /// Hundredths of a line more between lines, and hundredths of an em more between letters.
  float lineSpacing = 0;
  float characterSpacing = 0;
  bool wrap = true;
  /// Shrinks the letters until they fit.
  bool autoSize = false;
  float fontSizeMin = 10, fontSizeMax = 72;
  /// Top left, top right, bottom left, bottom right.
  std::array<Color, 4> cornerColors{};
  bool useCornerColors = false;

  const std::string& text() const { return f_text; }
  void SetText(std::string_view text);
  /// A text, size or rectangle has changed since the mesh was made. Its own colour needs no new one.
  bool havePropertiesChanged() const;
  void SetPropertiesChanged() { f_changed = true; }
  void ForceMeshUpdate();

  const std::vector<TextCharacter>& characters() const { return f_characters; }
  /// Edited vertices show after `UpdateVertices`, until the mesh is made anew.
  std::vector<Vector3>& vertices() { return f_vertices; }
  void UpdateVertices() { ++f_vertexVersion; }
  /// Around the visible letters.
  Rect textBounds() const { return f_bounds; }
  /// With lines that break at `width`; 0 for nowhere.
  Vector2 preferredSize(float width = 0) const;

 protected:
  /// Each time the letters were laid out anew: the moment to move their vertices.
  virtual void OnMeshMade() {}

 private:
  friend class SceneDrawer;

  TextStyle StyleNow(float size, float width) const;
  /// What the letters are placed by besides their style.
  using Fit = std::tuple<TextAlignment, bool, bool, float, float>;
  Fit FitNow() const { return {alignment, useCornerColors, autoSize, fontSizeMin, fontSizeMax}; }

  std::string f_text;
  std::shared_ptr<TextLayout> f_layout;
  /// The size of the letters: the text's own, or what makes it fit.
  float f_size = 0;
  LetterScale f_letterScale;
  std::vector<TextCharacter> f_characters;
  std::vector<Vector3> f_vertices;
  std::vector<Color> f_colors;
  Rect f_bounds;
  uint32_t f_vertexVersion = 1;
  uint32_t f_rectVersion = 0;
  Fit f_madeFit;
  bool f_changed = true;
};

/// Shows its children only inside its own rectangle or image.
class Mask final : public Component {
 public:
  DECLARE_CLASS()

  bool showMaskGraphic = true;
};

/// Gives the rectangle the size that its text wants, at once after a text change.
class ContentSizeFitter final : public Component {
 public:
  DECLARE_CLASS()

  enum class Fit : int32_t { Unconstrained = 0, MinSize = 1, PreferredSize = 2 };
  friend std::span<const EnumName> NamesOf(Fit);
  Fit horizontalFit = Fit::Unconstrained;
  Fit verticalFit = Fit::Unconstrained;

  void Apply();
};

}  // namespace engine
