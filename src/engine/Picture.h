#pragma once

#include "engine/Field.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

class Image;
class Texture2D;

enum class ShapeKind : int32_t {
  Box, Circle, Polygon, Star, Arrow, Triangle, Check, Cross, Plus, Minus, Path, Line, Text,
};
std::span<const EnumName> NamesOf(ShapeKind);

/// One plain shape of a picture. Measures are layout pixels from the picture's centre, y up.
struct Shape {
  ShapeKind shape = ShapeKind::Box;
  Vector2 at;
  /// Zero fills the picture, less the inset on every side.
  Vector2 size;
  float inset = 0;
  /// Rounds corners: of a box exactly, of others by growing them.
  float radius = 0;
  /// Above 0: only a line of this width along the inside of the edge.
  float line = 0;
  float turn = 0;  // degrees, against the clock
  /// Width of a soft edge, for shadows and glows.
  float soft = 0;
  int32_t corners = 5;  // of a polygon or a star
  float depth = 0.5f;   // how far a star's notches reach to its centre
  Color color;
  /// Two or more run from top to bottom.
  std::vector<Color> colors;
  /// The corners of a path (closed) or a line (open), from -1 to 1 over the size.
  std::vector<Vector2> points;
  /// Letters as high as the size, in the middle of it.
  std::string text;
  /// Only on what is drawn so far.
  bool clipped = false;

  static std::span<const Field> Fields();
};

/// A picture drawn from shapes, so that content needs no image file for its panels, buttons and signs.
struct Picture {
  /// Needed by collections, whose images are asked for by name.
  std::string name;
  /// Layout pixels.
  Vector2 size{64, 64};
  /// How much keeps its size at the left, bottom, right and top when the picture is stretched.
  Vector4 border;
  Vector2 pivot{0.5f, 0.5f};
  /// As a texture it repeats beyond its edges, for grounds that scroll.
  bool tiled = false;
  /// For large things that shine, turn or lie far away: a quarter of the memory, and edges that are soft.
  bool coarse = false;
  std::vector<Shape> shapes;

  static std::span<const Field> Fields();

  /// Pixels drawn for each layout pixel: two, so that edges stay crisp on large screens.
  float scale() const { return coarse ? 1 : 2; }
  /// As an image that shares its texture with other drawn pictures, which saves draw calls.
  std::shared_ptr<Image> MakeImage(std::string name) const;
  std::shared_ptr<Texture2D> MakeTexture(std::string name) const;
};

/// From now on this world's pictures have their sizes but stay clear, for programs whose screen nobody sees.
void LeavePicturesClear();

/// While one lives, pictures that are made leave their drawing to workers and stay clear until then.
class DrawPicturesLater {
 public:
  DrawPicturesLater();
  ~DrawPicturesLater();
  DrawPicturesLater(const DrawPicturesLater&) = delete;

 private:
  const bool f_before;
};

/// The pictures that workers are drawing at some moment.
class PicturesAtWork {
 public:
  static PicturesAtWork Now();
  bool done() const;

 private:
  mutable std::vector<std::weak_ptr<const void>> f_orders;
};

}  // namespace engine
