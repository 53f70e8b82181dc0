/*
 * Draws pictures from lists of shapes on the processor and hands the pixels out as textures, or as
 * images on shared pages. A picture is first copied into a `Sketch` on the calling thread, which
 * works out outlines and takes letters' ink from the font, so that drawing itself can run on a
 * worker. `Order` reads the world's `Studio` state to choose between drawing at once and going
 * through the executor, then passes the pixels to a texture or to a `Patch` that copies them into
 * its page. A token held by the work in progress tells `PicturesAtWork` when it has ended.
 */
#include "engine/Picture.h"

#include "engine/Executor.h"
#include "engine/Font.h"
#include "engine/Image.h"
#include "engine/MakeLater.h"
#include "engine/Text.h"
#include "engine/World.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <thread>
#include <tuple>

namespace engine {

// The numbers repeat the order of the enumerators in `ShapeKind`, so a kind inserted there shifts
// the later ones and this table must follow. The unnamed argument only selects the overload.
std::span<const EnumName> NamesOf(ShapeKind) {
  static constexpr EnumName NAMES[] = {
      {"box", 0},   {"circle", 1}, {"polygon", 2}, {"star", 3},  {"arrow", 4}, {"triangle", 5},
      {"check", 6}, {"cross", 7},  {"plus", 8},    {"minus", 9}, {"path", 10}, {"line", 11},
      {"text", 12},
  };
  return NAMES;
}

// The list is built at the first call and lives until the program ends, so the returned span stays
// valid.
std::span<const Field> Shape::Fields() {
  static const std::vector<Field> fields{
      FIELD(Shape, shape), FIELD(Shape, at),   FIELD(Shape, size),    FIELD(Shape, inset), FIELD(Shape, radius),
      FIELD(Shape, line),  FIELD(Shape, turn), FIELD(Shape, soft),    FIELD(Shape, corners), FIELD(Shape, depth),
      FIELD(Shape, color), FIELD(Shape, colors), FIELD(Shape, points), FIELD(Shape, text),  FIELD(Shape, clipped),
  };
  return fields;
}

std::span<const Field> Picture::Fields() {
  static const std::vector<Field> fields{
      FIELD(Picture, name), FIELD(Picture, size), FIELD(Picture, border), FIELD(Picture, pivot),
      FIELD(Picture, tiled), FIELD(Picture, coarse), FIELD(Picture, shapes),
  };
  return fields;
}

namespace {

/// A shape ready for its distances: points in layout pixels around its centre.
struct Outline {
  // A reference, not a copy: the shape has to outlive its outline. `Sketch` ensures this by
  // keeping both.
  const Shape& shape;
  Vector2 half;
  std::vector<Vector2> points;
  bool closed = true;
  float stroke = 0;  // of an open line
  float sine, cosine;

  Outline(const Shape& shape, Vector2 whole) : shape(shape) {
    // Only a size of zero on both axes takes the whole picture. The inset comes off an explicit
    // size too: 64 by 64 with an inset of 4 leaves a half of 28 by 28.
    half = (shape.size == Vector2() ? whole : shape.size) * 0.5f - Vector2(shape.inset, shape.inset);
    // An inset greater than the half size leaves nothing instead of turning the shape inside out.
    half = {std::max(half.x, 0.0f), std::max(half.y, 0.0f)};
    const float turn = shape.turn * std::numbers::pi_v<float> / 180;
    sine = std::sin(turn), cosine = std::cos(turn);
    MakePoints();
    // `Distance` grows closed outlines by the radius, so their points are drawn in by as much
    // first: with a half of 20 and a radius of 4 a point at 1 lies at 16 and grows back to 20.
    // Open lines keep their points. `closed` is only known after `MakePoints`.
    const float grown = closed ? shape.radius : 0;
    for (Vector2& p : points) p = {p.x * std::max(half.x - grown, 0.0f), p.y * std::max(half.y - grown, 0.0f)};
  }

  void MakePoints() {
    switch (shape.shape) {
      case ShapeKind::Box:
      case ShapeKind::Circle:
      case ShapeKind::Text: break;
      case ShapeKind::Polygon:
      case ShapeKind::Star: {
        const int corners = std::clamp(shape.corners, 3, 64);
        const int steps = shape.shape == ShapeKind::Star ? corners * 2 : corners;
        // Starts at the top and goes round with the clock. A star has twice as many steps, and its
        // odd ones are the notches: five corners and a depth of 0.5 give ten points, alternately
        // at 1 and 0.5 from the centre.
        for (int i = 0; i < steps; ++i) {
          const float angle = 2 * std::numbers::pi_v<float> * i / steps;
          const float reach = shape.shape == ShapeKind::Star && i % 2 == 1 ? 1 - shape.depth : 1;
          points.push_back({std::sin(angle) * reach, std::cos(angle) * reach});
        }
        break;
      }
      case ShapeKind::Arrow:
        points = {{1, 0}, {0, 1}, {0, 0.42f}, {-1, 0.42f}, {-1, -0.42f}, {0, -0.42f}, {0, -1}};
        break;
      case ShapeKind::Triangle: points = {{1, 0}, {-1, 1}, {-1, -1}}; break;
      case ShapeKind::Check: Stroke({{-0.8f, 0}, {-0.2f, -0.65f}, {0.8f, 0.65f}}); break;
      // One unbroken line that goes back to the centre before the second bar. The part passed
      // twice does not show, since only the distance to the nearest piece counts.
      case ShapeKind::Cross: Stroke({{-0.7f, -0.7f}, {0.7f, 0.7f}, {0, 0}, {-0.7f, 0.7f}, {0.7f, -0.7f}}); break;
      case ShapeKind::Plus: Stroke({{-0.8f, 0}, {0.8f, 0}, {0, 0}, {0, 0.8f}, {0, -0.8f}}); break;
      case ShapeKind::Minus: Stroke({{-0.8f, 0}, {0.8f, 0}}); break;
      case ShapeKind::Path: points = shape.points; break;
      case ShapeKind::Line: Stroke(shape.points); break;
    }
  }
  // Needs `half` to be set already: without a line width the stroke is 0.36 of the smaller half,
  // which is 7.2 for a half of 20.
  void Stroke(std::vector<Vector2> line) {
    points = std::move(line);
    closed = false;
    stroke = shape.line > 0 ? shape.line : std::min(half.x, half.y) * 0.36f;
  }

  /// Below 0 inside.
  float Distance(Vector2 p) const {
    // The place is moved and turned back into the shape's own frame, so the points never have to
    // be turned. At a turn of 90 the place (0, 1) becomes (1, 0): the shape's right side shows at
    // the top.
    p = p - shape.at;
    p = {p.x * cosine + p.y * sine, p.y * cosine - p.x * sine};
    float distance;
    if (shape.shape == ShapeKind::Box) {
      // A radius beyond the smaller half would leave no straight side to measure from; limited, it
      // makes a pill.
      const float radius = std::min({shape.radius, half.x, half.y});
      const Vector2 q{std::abs(p.x) - half.x + radius, std::abs(p.y) - half.y + radius};
      // The first part measures outside the corner's centre, the second inside. With a half of 20
      // by 10 and a radius of 4, the place (20, 0) gives q (4, -6) and 4 + 0 - 4 = 0, on the edge;
      // the middle gives q (-16, -6) and 0 - 6 - 4 = -10.
      distance = Vector2(std::max(q.x, 0.0f), std::max(q.y, 0.0f)).Length() + std::min(std::max(q.x, q.y), 0.0f) - radius;
    } else if (shape.shape == ShapeKind::Circle) {
      const float smaller = std::max(std::min(half.x, half.y), 0.01f);
      // Exact for a circle, an estimate for an ellipse: with a half of 20 by 10 the place (30, 0)
      // gives 5, though the edge is 10 away. It is never more than the true distance, which the
      // skipping in `DrawOutline` relies on.
      distance = (Vector2(p.x / std::max(half.x, 0.01f), p.y / std::max(half.y, 0.01f)).Length() - 1) * smaller;
    } else {
      distance = closed ? ToEdge(p) - shape.radius : ToEdge(p) - stroke * 0.5f;
    }
    // Turns a filled shape into a band inside its edge. For a line of 2, distances of 0 and -2
    // both become 0, -1 stays -1, and -3 becomes 1, which is outside. Open lines have used the
    // width as their stroke already.
    return shape.line > 0 && closed ? std::abs(distance + shape.line * 0.5f) - shape.line * 0.5f : distance;
  }
  float ToEdge(Vector2 p) const {
    // Without points the edge is so far away that nothing gets covered.
    if (points.empty()) return 1e9f;
    const auto square = [](Vector2 way) { return Vector2::Dot(way, way); };
    float nearest = square(p - points[0]);
    bool inside = false;
    // A closed outline also has the piece from the last point back to the first; an open line
    // begins with its second point. A line of one point skips the loop and becomes a dot.
    for (size_t i = closed ? 0 : 1; i < points.size(); ++i) {
      const Vector2 a = points[i], b = points[i == 0 ? points.size() - 1 : i - 1];
      const Vector2 along = b - a, to = p - a;
      const float length = Vector2::Dot(along, along);
      // Two equal points make a piece without length, which must not be divided by.
      const float t = length > 0 ? std::clamp(Vector2::Dot(to, along) / length, 0.0f, 1.0f) : 0;
      nearest = std::min(nearest, square(to - along * t));
      // Counts the edges crossed to the right of the place; an odd number means inside. The first
      // test also keeps `along.y` from being 0 in the division.
      if ((a.y > p.y) != (b.y > p.y) && p.x < along.x * (p.y - a.y) / along.y + a.x) inside = !inside;
    }
    return closed && inside ? -std::sqrt(nearest) : std::sqrt(nearest);
  }

  /// Half the size of the box around `shape.at` beyond which nothing is covered.
  Vector2 Reach(float edge) const {
    Vector2 reach = half;
    float more = edge * 0.5f;
    if (shape.shape == ShapeKind::Circle) {
      // An ellipse's distance is scaled by its smaller half, so a soft edge spreads further along
      // the longer axis. For a half of 20 by 10 and an edge of 4 the factor is 1 + 2 / 10, giving
      // 24 by 12 before the margin is added.
      reach = reach * (1 + more / std::max(std::min(half.x, half.y), 0.01f));
    } else if (shape.shape != ShapeKind::Box) {
      reach = {};
      for (const Vector2 p : points) reach = {std::max(reach.x, std::abs(p.x)), std::max(reach.y, std::abs(p.y))};
      more += closed ? shape.radius : stroke * 0.5f;
    }
    reach = reach + Vector2(more, more);
    // The upright box around the turned one: at 90 degrees width and height change places.
    return {std::abs(cosine) * reach.x + std::abs(sine) * reach.y, std::abs(sine) * reach.x + std::abs(cosine) * reach.y};
  }

  Color ColorAt(float y) const {
    const std::vector<Color>& colors = shape.colors;
    if (colors.size() < 2) return colors.empty() ? shape.color : colors[0];
    // Measured up and down the picture whatever the shape's turn, with 0 at its top and 1 at its
    // bottom.
    const float down = half.y > 0 ? std::clamp((shape.at.y + half.y - y) / (2 * half.y), 0.0f, 1.0f) : 0;
    const float place = down * static_cast<float>(colors.size() - 1);
    // Stops one short of the last colour so that `first + 1` exists. With three colours the bottom
    // has place 2, so `first` is 1 and the blend is 1, which is the last colour.
    const size_t first = std::min(static_cast<size_t>(place), colors.size() - 2);
    return Color::Lerp(colors[first], colors[first + 1], place - static_cast<float>(first));
  }
};

/// A letter's ink, taken from the font for a worker: fonts belong to the main thread.
struct Glyph {
  Rect box;             // in the picture's pixels
  Vector2 start, size;  // of the box in the ink
  int width, height;
  std::vector<uint8_t> ink;

  Glyph(const Rect& box, const Font::Picture& picture) : box(box) {
    const Texture2D& sheet = *picture.texture;
    // Whole numbers are the middles of the sheet's pixels here. On a side of 100, 0.1 becomes 9.5,
    // halfway between pixels 9 and 10.
    const auto place = [](float at, int side) { return at * side - 0.5f; };
    const float left = place(picture.uv.x, sheet.width()), bottom = place(picture.uv.y, sheet.height());
    const int x = static_cast<int>(std::floor(left)), y = static_cast<int>(std::floor(bottom));
    start = {left - x, bottom - y};
    size = {(picture.uv.z - picture.uv.x) * sheet.width(), (picture.uv.w - picture.uv.y) * sheet.height()};
    // Room for the right and upper neighbours that `Cover` mixes in. A start of 0.5 and a size of
    // 8 end at 8.5, between columns 8 and 9, so ten columns are kept.
    width = static_cast<int>(start.x + size.x) + 2, height = static_cast<int>(start.y + size.y) + 2;
    ink.resize(static_cast<size_t>(width) * height);
    for (int row = 0; row < height; ++row) {
      // Places beyond the sheet take its outermost pixels, so ink at its border can be read like
      // any other.
      const size_t from = static_cast<size_t>(std::clamp(y + row, 0, sheet.height() - 1)) * sheet.width();
      for (int column = 0; column < width; ++column)
        ink[static_cast<size_t>(row) * width + column] = sheet.bytes()[from + std::clamp(x + column, 0, sheet.width() - 1)];
    }
  }

  /// At a place in the box, from 0 to 1.
  float Cover(float u, float v) const {
    const float s = start.x + size.x * u, t = start.y + size.y * v;
    // Leaves a neighbour to the right and above even at u or v of 1.
    const int x = std::min(static_cast<int>(s), width - 2), y = std::min(static_cast<int>(t), height - 2);
    const float right = s - x, up = t - y;
    const uint8_t *low = &ink[static_cast<size_t>(y) * width + x], *high = low + width;
    return ((low[0] * (1 - right) + low[1] * right) * (1 - up) + (high[0] * (1 - right) + high[1] * right) * up) / 255;
  }
};

std::vector<Glyph> TakeGlyphs(const Shape& shape, Vector2 half, Vector2 whole, float scale) {
  Font& font = *Font::BuiltIn(true);
  // The text is measured in ems first, as the letter size depends on its length. With a half of 50
  // by 10 and a scale of 2, 4 ems get letters of 40 pixels; 10 ems get 20, which fills the 200
  // pixels of width.
  float length = 0;
  for (size_t i = 0; i < shape.text.size();) length += font.Get(NextCharacter(shape.text, i)).advance;
  // Words too long for the width are written smaller.
  const float em = std::min(half.y, half.x / std::max(length, 0.1f)) * 2 * scale;
  // Capitals and digits stand in the middle.
  float pen = (shape.at.x + whole.x * 0.5f) * scale - length * em * 0.5f;
  const float baseline = (shape.at.y + whole.y * 0.5f) * scale - em * 0.36f;
  std::vector<Glyph> glyphs;
  for (size_t i = 0; i < shape.text.size();) {
    const char32_t letter = NextCharacter(shape.text, i);
    const auto [advance, ink] = font.Get(letter);
    const Font::Picture& picture = font.GetPicture(letter, em);
    const Rect box{pen + ink.x * em, baseline + ink.y * em, ink.width * em, ink.height * em};
    // Moves on for letters without ink too, such as spaces, and only after the box has used the
    // old place.
    pen += advance * em;
    if (picture.texture && box.width > 0 && box.height > 0) glyphs.emplace_back(box, picture);
  }
  return glyphs;
}

/// How much letters cover each pixel of a picture, within the box around them.
struct Letters {
  int left = 0, bottom = 0, right = 0, top = 0;
  std::vector<float> cover;

  Letters() = default;
  // Left and bottom start at the far side so that the first glyph pulls them in. Without glyphs
  // they stay there, and the test below finds the box empty.
  Letters(const std::vector<Glyph>& glyphs, int width, int height) : left(width), bottom(height) {
    // One past the last pixel touched, kept within the picture: an edge at 10.3 ends at 11.
    const auto end = [](float edge, int side) { return std::min(side, static_cast<int>(edge) + 1); };
    for (const Glyph& glyph : glyphs) {
      left = std::min(left, std::max(0, static_cast<int>(glyph.box.x))),
      bottom = std::min(bottom, std::max(0, static_cast<int>(glyph.box.y)));
      right = std::max(right, end(glyph.box.xMax(), width)), top = std::max(top, end(glyph.box.yMax(), height));
    }
    if (left >= right || bottom >= top) {
      *this = {};
      return;
    }
    cover.resize(static_cast<size_t>(right - left) * (top - bottom));
    for (const Glyph& glyph : glyphs) {
      const Rect& box = glyph.box;
      for (int y = std::max(0, static_cast<int>(box.y)); y < end(box.yMax(), height); ++y)
        for (int x = std::max(0, static_cast<int>(box.x)); x < end(box.xMax(), width); ++x) {
          const float u = (x + 0.5f - box.x) / box.width, v = (y + 0.5f - box.y) / box.height;
          if (u < 0 || u > 1 || v < 0 || v > 1) continue;
          float& pixel = cover[static_cast<size_t>(y - bottom) * (right - left) + x - left];
          // Where the boxes of neighbouring letters overlap, the stronger ink wins, so an empty
          // corner of one does not wipe out the other.
          pixel = std::max(pixel, glyph.Cover(u, v));
        }
    }
  }

  // Only for pixels within the box; an empty one has none, and the loops of `DrawLetters` then do
  // not run.
  float At(int x, int y) const { return cover[static_cast<size_t>(y - bottom) * (right - left) + x - left]; }
};

std::pair<int, int> PixelSize(const Picture& picture) {
  const auto side = [&](float length) {
    // The limit applies to layout pixels, before scaling: a side of 64 gives 128 pixels at scale
    // 2, and the largest gives 4096.
    return static_cast<int>(std::lround(std::clamp(length, 1.0f, 2048.0f) * picture.scale()));
  };
  return {side(picture.size.x), side(picture.size.y)};
}

/// A picture ready to be drawn by any thread.
class Sketch {
 public:
  explicit Sketch(const Picture& picture) : f_shapes(picture.shapes), f_size(picture.size), f_scale(picture.scale()) {
    std::tie(width, height) = PixelSize(picture);
    // Goes over the sketch's own copy, since outlines keep references to its shapes. Texts take
    // their glyphs here, on the thread that makes the sketch. `f_glyphs` gets an entry for other
    // kinds as well, so that one index serves both lists.
    for (const Shape& shape : f_shapes) {
      const Outline& outline = f_outlines.emplace_back(shape, f_size);
      f_glyphs.emplace_back();
      if (shape.shape == ShapeKind::Text) f_glyphs.back() = TakeGlyphs(shape, outline.half, f_size, f_scale);
    }
  }
  // A copy's outlines would still refer to the shapes of the first sketch.
  Sketch(const Sketch&) = delete;

  int width, height;

  /// Red, green, blue and alpha of each pixel, row 0 at the bottom.
  std::vector<uint8_t> Draw(int threads) const;

 private:
  void DrawRows(std::vector<uint8_t>& bytes, int first, int end, std::vector<Color>& sums,
                const std::vector<Letters>& texts) const;
  void DrawOutline(const Outline& outline, int first, int end, std::vector<Color>& sums) const;
  void DrawLetters(const Outline& outline, const Letters& letters, int first, int end, std::vector<Color>& sums) const;
  /// A shape's colour over a pixel that it covers in part.
  static void Lay(Color& sum, const Color& color, float cover, const Shape& shape);
  /// The middle of a row, from the middle of the picture.
  float PlaceOf(int row) const { return (row + 0.5f) / f_scale - f_size.y * 0.5f; }

  // Must not change or move once the outlines refer to its elements.
  const std::vector<Shape> f_shapes;
  const Vector2 f_size;
  const float f_scale;
  std::vector<Outline> f_outlines;
  std::vector<std::vector<Glyph>> f_glyphs;
};

void Sketch::DrawRows(std::vector<uint8_t>& bytes, int first, int end, std::vector<Color>& sums,
                      const std::vector<Letters>& texts) const {
  sums.assign(static_cast<size_t>(width) * (end - first), Color::Clear());  // multiplied by their alpha
  // In the order of the list, so later shapes lie over earlier ones.
  for (size_t i = 0; i < f_outlines.size(); ++i) {
    if (f_outlines[i].shape.shape == ShapeKind::Text) DrawLetters(f_outlines[i], texts[i], first, end, sums);
    else DrawOutline(f_outlines[i], first, end, sums);
  }
  uint8_t* byte = &bytes[static_cast<size_t>(first) * width * 4];
  for (const Color& sum : sums) {
    // Takes the alpha out of the colour again: a sum of red 0.25 and alpha 0.5 is stored as red
    // 128 and alpha 128. Clear pixels stay 0 instead of being divided by 0.
    const float whole = sum.a > 0 ? 1 / sum.a : 0;
    for (float channel : {sum.r * whole, sum.g * whole, sum.b * whole, sum.a})
      *byte++ = static_cast<uint8_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
  }
}

void Sketch::DrawOutline(const Outline& outline, int first, int end, std::vector<Color>& sums) const {
  // At least one drawn pixel wide, so that hard shapes get smooth edges too.
  const float scale = f_scale, edge = std::max(outline.shape.soft, 1 / scale);
  // Most shapes are small, and distances are dear.
  const Vector2 middle = (outline.shape.at + f_size * 0.5f) * scale, reach = outline.Reach(edge) * scale;
  const auto within = [](float place, int low, int high) {
    return static_cast<int>(std::clamp(place, static_cast<float>(low), static_cast<float>(high)));
  };
  const int left = within(middle.x - reach.x - 1, 0, width), right = within(middle.x + reach.x + 2, 0, width);
  // Kept within this band of rows, as `sums` holds no others.
  const int bottom = within(middle.y - reach.y - 1, first, end), top = within(middle.y + reach.y + 2, first, end);
  for (int y = bottom; y < top; ++y) {
    const float placeY = PlaceOf(y);
    const Color color = outline.ColorAt(placeY);
    Color* const row = &sums[static_cast<size_t>(y - first) * width];
    for (int x = left; x < right;) {
      const float distance = outline.Distance({(x + 0.5f) / scale - f_size.x * 0.5f, placeY});
      // Half on the edge itself, running from 1 to 0 across the edge's width: at a width of 0.5,
      // -0.25 gives 1 and 0.25 gives 0.
      const float cover = std::clamp(0.5f - distance / edge, 0.0f, 1.0f);
      // Nothing changes before the edge can have been reached.
      const float away = std::min((std::abs(distance) - edge * 0.5f) * scale, static_cast<float>(width));
      // The distance changes by at most 1 for each layout pixel walked, so the cover stays as it
      // is until the edge could begin. At scale 2, an edge of 0.5 and a distance of 10, (10 -
      // 0.25) * 2 = 19.5 lets the next 19 pixels go unmeasured. Within the edge it moves on by
      // one.
      const int known = x + 1 + std::max(0, static_cast<int>(away));
      if (cover > 0)
        for (; x < std::min(known, right); ++x) Lay(row[x], color, cover, outline.shape);
      x = known;
    }
  }
}

void Sketch::DrawLetters(const Outline& outline, const Letters& letters, int first, int end, std::vector<Color>& sums) const {
  for (int y = std::max(first, letters.bottom); y < std::min(end, letters.top); ++y) {
    const Color color = outline.ColorAt(PlaceOf(y));
    Color* const row = &sums[static_cast<size_t>(y - first) * width];
    for (int x = letters.left; x < letters.right; ++x) Lay(row[x], color, letters.At(x, y), outline.shape);
  }
}

void Sketch::Lay(Color& sum, const Color& color, float cover, const Shape& shape) {
  // A clipped shape is held back by the alpha laid so far, so it leaves clear pixels clear and
  // depends on the shapes before it.
  float part = shape.clipped ? cover * sum.a : cover;
  if (part <= 0) return;
  // Eases both ends of a soft edge: 0.25 becomes 0.156, while 0, 0.5 and 1 stay.
  if (shape.soft > 0) part = part * part * (3 - 2 * part);
  const float alpha = color.a * part;
  // Both sides are multiplied by their alpha. Opaque white at half cover over a clear pixel gives
  // 0.5 in all four channels.
  sum = sum * (1 - alpha) + Color{color.r * alpha, color.g * alpha, color.b * alpha, alpha};
}

std::vector<uint8_t> Sketch::Draw(int threads) const {
  std::vector<uint8_t> bytes(static_cast<size_t>(width) * height * 4);
  if (f_shapes.empty()) return bytes;
  std::vector<Letters> texts;
  // Made once before the threads start, which then only read it.
  for (const std::vector<Glyph>& glyphs : f_glyphs) texts.emplace_back(glyphs, width, height);
  // So few rows at a time that they stay in the processor's cache.
  const auto draw = [&](int first, int end) {
    std::vector<Color> sums;
    for (int row = first; row < end; row += 16) DrawRows(bytes, row, std::min(row + 16, end), sums, texts);
  };
  std::vector<std::jthread> others;
  // Neighbouring bands share their bounds, so no row is left out or drawn twice: 100 rows on 3
  // threads split at 33 and 66. The threads write to separate rows of `bytes` and need no lock.
  for (int i = 1; i < threads; ++i) others.emplace_back(draw, height * i / threads, height * (i + 1) / threads);
  draw(0, height / threads);
  // Joins the threads. `SpreadColors` gets the whole picture, so none may still be writing.
  others.clear();
  SpreadColors(bytes, width, height);
  return bytes;
}

/// What workers draw, and whether they do.
struct Studio {
  bool later = false, leftClear = false;
  // Weak, so that this list does not itself keep an order at work.
  std::vector<std::weak_ptr<const void>> orders;
};

/// At work as long as somebody holds it.
std::shared_ptr<const void> TakeOrder() {
  auto& orders = World::Current().State<Studio>().orders;
  // Dropping ended orders here keeps the list from growing with each picture made.
  std::erase_if(orders, [](const auto& each) { return each.expired(); });
  const std::shared_ptr<const void> order = std::make_shared<char>();
  orders.push_back(order);
  return order;
}

/// Hands what `make` makes to `show`: at once, or when a worker has made it.
template <class Make, class Show>
void Order(Make make, Show show) {
  // A null order tells `show` that nothing was left to a worker, which `Patch::Lay` depends on.
  if (!World::Current().State<Studio>().later) return show(make(), nullptr);
  const std::shared_ptr<const void> order = TakeOrder();
  World::Current().executor().Run(std::move(make),
                                  [show, order](std::vector<uint8_t> pixels) { show(std::move(pixels), order); });
}

/// Whoever waits for a large picture has all processors for it. A thread wants some work, or its start costs more than it saves.
int ThreadsFor(const Sketch& sketch) {
  // The drawing runs on a worker already, next to others.
  if (World::Current().State<Studio>().later && World::Current().executor().mode() == Executor::Mode::Threaded) return 1;
  // One thread for each 200,000 pixels: 1024 by 1024 gets 5 if there are as many processors.
  // `hardware_concurrency` may return 0, hence the lower limit of 1.
  return std::clamp(static_cast<int>(static_cast<size_t>(sketch.width) * sketch.height / 200'000), 1,
                    std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, 8));
}

/// So many pixels around a picture repeat its outermost ones: mixed with a neighbour's they would show as a line. Where a
/// picture is drawn smaller and covers a part of the screen's pixel, that pixel's middle lies this far outside.
constexpr int EDGE = 3;

std::vector<uint8_t> RepeatEdges(const std::vector<uint8_t>& pixels, int width, int height) {
  const int wideWidth = width + 2 * EDGE, wideHeight = height + 2 * EDGE;
  std::vector<uint8_t> wide(static_cast<size_t>(wideWidth) * wideHeight * 4);
  uint8_t* to = wide.data();
  for (int y = 0; y < wideHeight; ++y) {
    // Rows below the picture take its first row and rows above it the last, so the corners are
    // filled as well.
    const uint8_t* from = &pixels[static_cast<size_t>(std::clamp(y - EDGE, 0, height - 1)) * width * 4];
    for (int i = 0; i < EDGE; ++i) to = std::copy_n(from, 4, to);
    to = std::copy_n(from, width * 4, to);
    for (int i = 0; i < EDGE; ++i) to = std::copy_n(from + (width - 1) * 4, 4, to);
  }
  return wide;
}

/// Textures that drawn pictures share, filled row by row.
struct PicturePages {
  static constexpr int SIDE = 1024;
  // Comes to 506, which with its edges is 512, so four of the largest fill a page exactly.
  static constexpr int LARGEST =
      SIDE / 2 - 2 * EDGE;  // larger pictures would have a page to themselves, and get a texture of their size

  static constexpr size_t BYTES = static_cast<size_t>(SIDE) * SIDE * 4;

  std::shared_ptr<Texture2D> page;
  // The next free corner, and the height of the tallest picture in the current row.
  int x = 0, y = 0, rowHeight = 0;

  /// Where the picture's bottom left corner may lie; there is room around it for its repeated edge.
  std::pair<int, int> Take(int pictureWidth, int pictureHeight) {
    const int width = pictureWidth + 2 * EDGE, height = pictureHeight + 2 * EDGE;
    // Begins a new row above the tallest picture of the last one: at x 900 a width of 134 would
    // end at 1034, past the side.
    if (x + width > SIDE) x = 0, y += rowHeight, rowHeight = 0;
    if (page == nullptr || y + height > SIDE) {
      page = Texture2D::WithoutPixels(SIDE, SIDE);
      page->name = "pictures";
      page->colorsSpread = true;
      // Fresh memory of that size takes longer than a frame may.
      if (!World::Current().State<Studio>().leftClear)
        Order([] { return std::vector<uint8_t>(BYTES); }, [page = page](std::vector<uint8_t> bytes, const auto&) {
          // A patch may have given the page its memory in the meantime; fresh bytes would wipe out
          // what it laid.
          if (page->blank()) page->TakeBytes(std::move(bytes));
        });
      x = y = rowHeight = 0;
    }
    const std::pair<int, int> place{x + EDGE, y + EDGE};
    x += width;
    rowHeight = std::max(rowHeight, height);
    return place;
  }
};

/// A picture with its repeated edge, on the way to its place on a page.
struct Patch {
  std::shared_ptr<Texture2D> page;
  int left, bottom, width, height;

  /// An order waits for a page that is still being made.
  void Lay(std::vector<uint8_t> pixels, const std::shared_ptr<const void>& order) const {
    // The page may have been destroyed while the drawing was under way.
    if (page->destroyed()) return;
    if (page->blank()) {
      if (order != nullptr) {
        // Posts itself again until the page has its bytes. The order goes along, so the picture
        // still counts as at work while it waits.
        auto again = [patch = *this, pixels = std::move(pixels), order]() mutable { patch.Lay(std::move(pixels), order); };
        return World::Current().executor().Post(std::move(again));
      }
      // Drawn at once, the picture has no order to wait with, so the page gets its memory here.
      // The page's own order then finds it no longer blank.
      page->TakeBytes(std::vector<uint8_t>(PicturePages::BYTES));
    }
    const size_t row = static_cast<size_t>(width) * 4;
    for (int y = 0; y < height; ++y)
      std::copy_n(&pixels[y * row], row, &page->bytes()[(static_cast<size_t>(bottom + y) * PicturePages::SIDE + left) * 4]);
    // Only the rows just written are passed on, not the whole page.
    page->ApplyRows(bottom, bottom + height);
  }
};

}  // namespace

void MakeLater(std::function<void()> make, std::function<void()> show) {
  // `show` never uses the order; holding it keeps the work counted until the executor lets go of
  // the function.
  if (World::Current().State<Studio>().later)
    return World::Current().executor().Run(std::move(make), [show = std::move(show), order = TakeOrder()] { show(); });
  make();
  show();
}

void LeavePicturesClear() { World::Current().State<Studio>().leftClear = true; }

// Keeps the former value for the destructor, so that one of these inside another does not end the
// outer one's effect.
DrawPicturesLater::DrawPicturesLater() : f_before(std::exchange(World::Current().State<Studio>().later, true)) {}
DrawPicturesLater::~DrawPicturesLater() { World::Current().State<Studio>().later = f_before; }

// Orders taken after this call are not part of the result.
PicturesAtWork PicturesAtWork::Now() {
  PicturesAtWork now;
  for (const auto& order : World::Current().State<Studio>().orders)
    if (!order.expired()) now.f_orders.push_back(order);
  return now;
}
bool PicturesAtWork::done() const {
  // Forgets ended orders as it looks, so once it has returned true it keeps doing so.
  std::erase_if(f_orders, [](const auto& order) { return order.expired(); });
  return f_orders.empty();
}

std::shared_ptr<Texture2D> Picture::MakeTexture(std::string name) const {
  const auto [width, height] = PixelSize(*this);
  std::shared_ptr<Texture2D> texture = Texture2D::WithoutPixels(width, height);
  texture->name = std::move(name);
  texture->colorsSpread = true;
  if (tiled) texture->wrap = TextureWrap::Repeat;
  // It reads as clear all the same.
  if (World::Current().State<Studio>().leftClear) return texture;
  // Shared because `draw` is copied, once for the order and once to go to the texture with the
  // pixels, and a sketch cannot be.
  const auto sketch = std::make_shared<const Sketch>(*this);
  const auto draw = [sketch, threads = ThreadsFor(*sketch)] { return sketch->Draw(threads); };
  Order(draw, [texture, draw](std::vector<uint8_t> pixels, const auto&) { texture->TakeBytes(std::move(pixels), draw); });
  return texture;
}

std::shared_ptr<Image> Picture::MakeImage(std::string name) const {
  const auto [width, height] = PixelSize(*this);
  std::shared_ptr<Texture2D> texture;
  Rect rect{0, 0, static_cast<float>(width), static_cast<float>(height)};
  // Measured without the repeated edge, which `LARGEST` has already taken off.
  if (std::max(width, height) > PicturePages::LARGEST) {
    texture = MakeTexture(name);
  } else {
    auto& pages = World::Current().State<PicturePages>();
    const auto [left, bottom] = pages.Take(width, height);
    // Read only after `Take`, which may have begun a new page.
    texture = pages.page;
    rect.x = static_cast<float>(left), rect.y = static_cast<float>(bottom);
    if (!World::Current().State<Studio>().leftClear) {
      const auto sketch = std::make_shared<const Sketch>(*this);
      // The patch starts `EDGE` pixels before the picture's corner and is wider by both edges,
      // matching what `RepeatEdges` returns; the image's rect leaves the edges out.
      Order([sketch, threads = ThreadsFor(*sketch)] { return RepeatEdges(sketch->Draw(threads), sketch->width, sketch->height); },
            [patch = Patch{texture, left - EDGE, bottom - EDGE, width + 2 * EDGE, height + 2 * EDGE}](
                std::vector<uint8_t> pixels, const auto& order) { patch.Lay(std::move(pixels), order); });
    }
  }
  auto image = std::make_shared<Image>(std::move(texture), rect, pivot, 100 * scale());
  image->name = std::move(name);
  // From layout pixels to drawn ones, like the rect: a border of 8 is 16 at scale 2.
  image->border = {border.x * scale(), border.y * scale(), border.z * scale(), border.w * scale()};
  return image;
}

}  // namespace engine
